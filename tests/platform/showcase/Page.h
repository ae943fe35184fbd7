// A page of the showcase. To add one, write a file with a function that makes its window, and an entry:
//
//     static HWND CreateButtonsPage(HWND parent) { ... }
//     static const CPage page(L"Buttons", 20, CreateButtonsPage);
//
// The showcase sizes the window to fill the page's place, and sends WM_SIZE as usual. CreatePageWindow makes
// one that only holds controls.
#pragma once

#include <string>
#include <vector>

#include "platform/kernel/Types.h"

class CPage {
public:
    using Create = HWND (*)(HWND parent);

    // Pages stand in the order of their places.
    CPage(const wchar_t* title, int place, Create create);
    CPage(const CPage&) = delete;
    CPage& operator=(const CPage&) = delete;

    const std::wstring& GetTitle() const { return m_title; }
    HWND MakeWindow(HWND parent) const { return m_create(parent); }

    static std::vector<const CPage*> GetAll();

private:
    const std::wstring m_title;
    const int m_place;
    const Create m_create;
};

// A plain child window with the background of a dialog. Notifications of its controls are written to the
// output, so that tests which use the mouse and the keys can read what came of it.
HWND CreatePageWindow(HWND parent);
// A control on a page, at pixels of the page, with the font of the program.
HWND AddControl(HWND page, const wchar_t* windowClass, const wchar_t* text, DWORD style, int x, int y,
                int width, int height, int id = 0, DWORD exStyle = 0);
// A small heading above a group.
void AddHeading(HWND page, const wchar_t* text, int x, int y);
