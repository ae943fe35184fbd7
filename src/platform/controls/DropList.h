// The list that drops down from a field. The focus stays with the field, which hands keys on by moving the
// choice.
#pragma once

#include "platform/controls/ListTexts.h"
#include "platform/controls/ScrolledWindow.h"

class CDropList : public CScrolledWindow {
public:
    // Hears what the mouse does. Either call may close the list.
    class CListener {
    public:
        virtual void OnListChosen(int index) = 0;
        virtual void OnListDismissed() = 0;

    protected:
        ~CListener() = default;
    };

    struct SOpening {
        HWND field;
        RECT place;  // of the field, on the screen: the list opens below or above it
        HFONT font;
        const CListTexts* items;  // must stay as they are while the list is open
        int choice;
        CListener* listener;
        bool holdsMouse;  // a click anywhere else dismisses the list
    };
    static CDropList* Open(const SOpening& opening);
    void Close();

    int GetChoice() const { return m_choice; }
    void SetChoice(int choice);
    int GetPageSize() const;

private:
    friend class CControlWindow;
    CDropList() = default;
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;
    SIZE GetContentSize() override { return {0, m_items ? m_items->GetCount() * GetRowHeight() : 0}; }
    int FindRow(POINT point) const;
    void OnPress(POINT point);

    struct SCreation {
        const SOpening* opening;
        CDropList* list;
    };
    const CListTexts* m_items = nullptr;
    CListener* m_listener = nullptr;
    int m_choice = -1;
    bool m_holdsMouse = false, m_scrolling = false;
};
