// The window of one open menu: where its items lie, and how they look.
#pragma once

#include <vector>

#include "platform/user/MenuRecord.h"

class CMenuPopup {
public:
    static void Register();

    // Measures the menu, asks the owner about items that it draws, and shows the window beside anchor on the side that
    // has room. anchor is not covered.
    CMenuPopup(HMENU menu, HWND owner, const RECT& anchor, bool beside, UINT flags);
    ~CMenuPopup();
    CMenuPopup(const CMenuPopup&) = delete;
    CMenuPopup& operator=(const CMenuPopup&) = delete;

    HMENU GetMenu() const { return m_menu; }
    HWND GetWindow() const { return m_window; }
    int GetHot() const { return m_hot; }
    void SetHot(int item);  // -1: none
    bool Contains(POINT desktop) const;
    int FindItem(POINT desktop) const;  // -1 for none
    RECT GetItemRect(int item) const;   // on the desktop
    // The next item that can be selected, from the hot one on.
    int FindNext(int step) const;
    void Scroll(int pixels);
    // The pointer rests on one of the arrows of a menu that is higher than the screen.
    int GetScrollStep(POINT desktop) const;

private:
    struct CPlace {
        RECT rect;  // in the whole menu
        int textLeft;
    };

    static LRESULT CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    void Measure();
    void Paint(HDC dc) const;
    void PaintItem(HDC dc, const CMenuItem& item, RECT rect, bool isHot) const;
    void DrawByOwner(HDC dc, const CMenuItem& item, const RECT& rect, bool isHot) const;
    bool NeedsScrolling() const { return m_size.cy > m_height; }

    const HMENU m_menu;
    const HWND m_owner;
    HWND m_window = nullptr;
    std::vector<RECT> m_places;
    SIZE m_size{};     // of the whole menu
    int m_height = 0;  // that is seen
    int m_offset = 0;
    int m_gutter = 0, m_shortcuts = 0;  // widths
    int m_hot = -1;
};
