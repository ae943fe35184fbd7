/*
 * Keeps the list of pages and gives them a common window to put controls on. Page objects enter
 * themselves in the list as they are constructed, and GetAll hands out a sorted copy for the menu
 * and the list at the left. A page's function first makes the plain window, then adds headings and
 * controls as its children. What these report to their parent arrives in PageProcedure, which
 * prints it as one line of text.
 */
#include "showcase/Page.h"

#include <algorithm>
#include <cstdio>

#include "platform/gdi/Gdi.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"
#include "platform/user/User.h"

namespace {

constexpr wchar_t kPageClass[] = L"ShowcasePage";

// Page objects are globals in several files, and the order in which files set up their globals is
// not fixed. A static inside the function exists as soon as the first of them asks for it.
std::vector<const CPage*>& GetList() {
    static std::vector<const CPage*> pages;
    return pages;
}

void PrintNotification(const char* kind, int id, int code) {
    std::printf("%s %d %d\n", kind, id, code);
    // Output to a pipe or file is held back in a buffer, so without this a waiting reader would
    // see the line late.
    std::fflush(stdout);
}

LRESULT CALLBACK PageProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        // The class has no background brush, so the page fills itself. The 1 says that this is
        // done.
        case WM_ERASEBKGND: {
            RECT rect;
            GetClientRect(window, &rect);
            FillRect(reinterpret_cast<HDC>(wParam), &rect, GetSysColorBrush(COLOR_BTNFACE));
            return 1;
        }
        case WM_COMMAND:
            // The low half holds the id and the high half the code: a new selection in list 401
            // prints "command 401 1".
            PrintNotification("command", LOWORD(wParam), HIWORD(wParam));
            return 0;
        case WM_NOTIFY: {
            const auto* header = reinterpret_cast<const NMHDR*>(lParam);
            // The code is unsigned in the header, but the common controls use negative numbers: a
            // click is printed as -2.
            PrintNotification("notify", static_cast<int>(header->idFrom), static_cast<int>(header->code));
            return 0;
        }
        default:
            return DefWindowProcW(window, message, wParam, lParam);
    }
}

}  // namespace

CPage::CPage(const wchar_t* title, int place, Create create)
    : m_title(title), m_place(place), m_create(create) {
    // The list holds the address, so a page has to live as long as the list is used. Globals do.
    GetList().push_back(this);
}

std::vector<const CPage*> CPage::GetAll() {
    std::vector<const CPage*> pages = GetList();
    // Pages with equal places keep the order in which they were entered.
    std::stable_sort(pages.begin(), pages.end(),
                     [](const CPage* a, const CPage* b) { return a->m_place < b->m_place; });
    return pages;
}

HWND CreatePageWindow(HWND parent) {
    // The class is registered at the first call. If that fails, each call returns null.
    static const ATOM registered = [] {
        WNDCLASSEXW page{};
        page.cbSize = sizeof page;
        page.lpfnWndProc = PageProcedure;
        page.hCursor = LoadCursorW(nullptr, IDC_ARROW);
        page.lpszClassName = kPageClass;
        return RegisterClassExW(&page);
    }();
    // Made without WS_VISIBLE: the showcase shows the window once it has its size.
    return registered ? CreateWindowExW(WS_EX_CONTROLPARENT, kPageClass, L"", WS_CHILD | WS_CLIPCHILDREN, 0,
                                        0, 0, 0, parent, nullptr, nullptr, nullptr)
                      : nullptr;
}

HWND AddControl(HWND page, const wchar_t* windowClass, const wchar_t* text, DWORD style, int x, int y,
                int width, int height, int id, DWORD exStyle) {
    const HWND control =
        CreateWindowExW(exStyle, windowClass, text, WS_CHILD | WS_VISIBLE | style, x, y, width, height, page,
                        reinterpret_cast<HMENU>(static_cast<uintptr_t>(id)), nullptr, nullptr);
    // A new control starts with the old system font until it is told otherwise.
    SendMessageW(control, WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)), FALSE);
    return control;
}

void AddHeading(HWND page, const wchar_t* text, int x, int y) {
    AddControl(page, L"Static", text, 0, x, y, 300, 18);
}
