// The bars and menus of the viewer, as they stand in the resource library.
#include <string>

#include "core/ResourceIds.h"
#include "platform/controls/Button.h"
#include "platform/controls/Toolbar.h"
#include "platform/gdi/ImageList.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/kernel/Resources.h"
#include "platform/user/Menu.h"
#include "showcase/LibraryPage.h"
#include "showcase/Page.h"

namespace {

// The numbers are resource ids that AddBar loads from the viewer's library. "Stored items" gives
// the id of its bar for the pictures, too: a toolbar and a bitmap are different types of resource
// and may share a number. The small bars at the foot of the page rely on the same.
constexpr struct {
    const wchar_t* title;
    int bar, largePictures, labels;
} kBars[] = {{L"Standard", IDR_BAR_STANDARD, IDB_STANDARD_LARGE, IDS_LABELS_STANDARD},
             {L"Tools", IDR_BAR_TOOLS, IDB_TOOLS_LARGE, IDS_LABELS_TOOLS},
             {L"Views", IDR_BAR_VIEWS, IDB_VIEWS_LARGE, IDS_LABELS_VIEWS},
             {L"Model", IDR_BAR_MODEL, IDB_MODEL_LARGE, IDS_LABELS_MODEL},
             {L"Page tree", IDR_BAR_PAGE_TREE, IDB_PAGE_TREE_LARGE, IDS_LABELS_PAGE_TREE},
             {L"Stored items", IDR_BAR_STORED_ITEMS, IDR_BAR_STORED_ITEMS, IDS_LABELS_STORED_ITEMS},
             {L"Lists", IDR_BAR_LIST, IDB_LIST_LARGE, IDS_LABELS_LIST}};
constexpr struct {
    const wchar_t* title;
    int menu;
} kMenus[] = {{L"Menu &without a document", IDR_FRAME},
              {L"Menu of a &document", IDR_DOCUMENT},
              {L"Menu of the &view", IDR_VIEW_MENU}};
// The menu buttons have the ids 501 to 503, so an id less kFirstMenu is an index into kMenus: 502
// opens kMenus[1]. The 3 in Procedure and in CreateViewerBarsPage must follow the length of
// kMenus.
constexpr int kFirstMenu = 501;

WNDPROC g_pageProcedure;

// size: of the pictures. labels: one for each button, 0 for none.
void AddBar(HWND page, int id, int pictures, int size, int labels, int top) {
    CToolbarTemplate bar;
    if (!ReadToolbarTemplate(GetViewerLibrary(), MAKEINTRESOURCEW(id), &bar))
        return;
    const HWND window =
        AddControl(page, TOOLBARCLASSNAMEW, L"",
                   CCS_NORESIZE | CCS_NODIVIDER | TBSTYLE_FLAT | TBSTYLE_TOOLTIPS, 20, top, 900, 50);
    SendMessageW(
        window, TB_SETIMAGELIST, 0,
        reinterpret_cast<LPARAM>(ImageList_LoadImageW(GetViewerLibrary(), MAKEINTRESOURCEW(pictures), size, 1,
                                                      RGB(0xC0, 0xC0, 0xC0), IMAGE_BITMAP, 0)));
    std::wstring text = labels ? LoadStringResource(GetViewerLibrary(), static_cast<UINT>(labels)) : L"";
    // Counts buttons and not separators, since the strip has no picture for a gap: the commands 7,
    // 0, 9 take picture 0, none, and picture 1.
    int picture = 0;
    for (const WORD command : bar.commands) {
        TBBUTTON button{picture, command, TBSTATE_ENABLED, command ? BTNS_BUTTON : BTNS_SEP, 0, -1};
        // Declared out here because button.iString points into it until the button has been sent.
        std::wstring label;
        if (command) {
            ++picture;
            // With "Open|Save" the first button takes "Open" and erases five characters, which
            // leaves "Save". For the last label find gives npos, so substr takes the whole rest
            // and erase stops at the end.
            label = text.substr(0, text.find(L'|'));
            text.erase(0, label.size() + 1);
            if (labels)
                button.iString = reinterpret_cast<INT_PTR>(label.c_str());
        } else {
            button.iBitmap = 0;
        }
        SendMessageW(window, TB_ADDBUTTONSW, 1, reinterpret_cast<LPARAM>(&button));
    }
}

void OpenMenu(HWND page, int item) {
    const HMENU menu = LoadMenuW(GetViewerLibrary(), MAKEINTRESOURCEW(kMenus[item - kFirstMenu].menu));
    // A menu that has one part only is that part.
    const HMENU shown = GetMenuItemCount(menu) == 1 ? GetSubMenu(menu, 0) : menu;
    // Both GetWindowRect and TrackPopupMenu use screen coordinates, so the menu opens right below
    // its button without any conversion.
    RECT button;
    GetWindowRect(GetDlgItem(page, item), &button);
    TrackPopupMenu(shown, TPM_LEFTALIGN, button.left, button.bottom, 0, page, nullptr);
    // Destroys the submenus along with the menu, so shown needs no call of its own.
    DestroyMenu(menu);
}

LRESULT CALLBACK Procedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    const int item = LOWORD(wParam);
    // A control puts its window handle in lParam, while a command chosen from the open menu comes
    // with 0 there. Without that test a menu command numbered 501 to 503 would open another menu.
    if (message == WM_COMMAND && lParam && item >= kFirstMenu && item < kFirstMenu + 3)
        OpenMenu(page, item);
    return CallWindowProcW(g_pageProcedure, page, message, wParam, lParam);
}

HWND CreateViewerBarsPage(HWND parent) {
    const HWND page = CreatePageWindow(parent);
    for (int i = 0; i < 3; ++i)
        AddControl(page, WC_BUTTONW, kMenus[i].title, WS_TABSTOP, 20 + i * 200, 12, 190, 24, kFirstMenu + i);
    int top = 46;
    for (const auto& bar : kBars) {
        AddHeading(page, bar.title, 20, top);
        AddBar(page, bar.bar, bar.largePictures, 24, bar.labels, top + 18);
        top += 76;
    }
    AddHeading(page, L"Small, as in menus", 20, top);
    // The first five bars again, with the pictures stored under the bar's own id and with no
    // labels.
    for (int i = 0; i < 5; ++i)
        AddBar(page, kBars[i].bar, kBars[i].bar, 16, 0, top + 18 + i * 28);
    // Comes last, so that what the page hears while its controls are added goes straight to its
    // old procedure; Procedure has nothing to call until g_pageProcedure is set.
    g_pageProcedure = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(page, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&Procedure)));
    return page;
}

const CPage page(L"Viewer bars", 51, CreateViewerBarsPage);

}  // namespace
