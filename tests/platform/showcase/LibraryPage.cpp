// Every dialog of the viewer, as it stands in the resource library. Those that are part of a window are shown on the
// page, the others open beside the list.
#include "showcase/LibraryPage.h"

#include <cstdio>
#include <string>
#include <vector>

#include "platform/controls/ListBox.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/Look.h"
#include "platform/kernel/Modules.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/kernel/Resources.h"
#include "platform/user/User.h"
#include "showcase/Page.h"

namespace {

constexpr int kList = 401, kWidth = 190;

// The dialog to open along with the page. 0 stands for none.
int g_first;
// The dialog on show, or null. ShowDialog closes it before it opens another, so the handle must be
// cleared wherever the dialog goes away by itself.
HWND g_dialog;
// What the page did before Procedure was put in front of it.
WNDPROC g_pageProcedure;

// Colour buttons are drawn by the program; here they are plain fields.
INT_PTR CALLBACK DialogProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_DRAWITEM) {
        const auto& item = *reinterpret_cast<const DRAWITEMSTRUCT*>(lParam);
        look::RoundBox(item.hDC, item.rcItem, look::kSelected, look::kBorder);
        return TRUE;
    }
    // The dialog is modeless, so it is closed with DestroyWindow and not with EndDialog.
    if (message == WM_COMMAND && (LOWORD(wParam) == IDOK || LOWORD(wParam) == IDCANCEL)) {
        DestroyWindow(dialog);
        g_dialog = nullptr;
        return TRUE;
    }
    // TRUE for WM_INITDIALOG lets the system set the first focus. FALSE for the rest leaves the
    // message to the default handling.
    return message == WM_INITDIALOG;
}

void ShowDialog(HWND page, int id) {
    if (g_dialog)
        DestroyWindow(g_dialog);
    g_dialog = CreateDialogParamW(GetViewerLibrary(), MAKEINTRESOURCEW(id), page, DialogProcedure, 0);
    // Dialogs made as child windows are part of some larger window and go to the right of the
    // list, at 190 + 40 = 230. The list ends at 210. The others keep the position they were
    // created with.
    if (GetWindowLongPtrW(g_dialog, GWL_STYLE) & WS_CHILD) {
        SetWindowPos(g_dialog, nullptr, kWidth + 40, 40, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
        // Lets the Tab key go from the page into the controls of the dialog.
        SetWindowLongPtrW(g_dialog, GWL_EXSTYLE,
                          GetWindowLongPtrW(g_dialog, GWL_EXSTYLE) | WS_EX_CONTROLPARENT);
    }
    ShowWindow(g_dialog, SW_SHOW);
}

// Stands in front of the page's own procedure and passes each message on, so a change of the
// selection is still written to the output.
LRESULT CALLBACK Procedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_COMMAND && LOWORD(wParam) == kList && HIWORD(wParam) == LBN_SELCHANGE) {
        const HWND list = GetDlgItem(page, kList);
        const LRESULT row = SendMessageW(list, LB_GETCURSEL, 0, 0);
        ShowDialog(page, static_cast<int>(SendMessageW(list, LB_GETITEMDATA, static_cast<WPARAM>(row), 0)));
    }
    if (message == WM_DESTROY)
        g_dialog = nullptr;  // goes with the page
    return CallWindowProcW(g_pageProcedure, page, message, wParam, lParam);
}

HWND CreateLibraryPage(HWND parent) {
    const HWND page = CreatePageWindow(parent);
    AddHeading(page, L"Dialogs of the viewer", 20, 16);
    const HWND list = AddControl(page, WC_LISTBOXW, L"", WS_TABSTOP | WS_BORDER | WS_VSCROLL | LBS_NOTIFY, 20,
                                 40, kWidth, 600, kList);
    // Asks for each number that a resource can have and leaves out those without a dialog. The
    // counter is an int because a 16-bit one could not get past 0xFFFF to end the loop.
    for (int id = 0; id <= 0xFFFF; ++id) {
        CDialogTemplate dialog;
        if (!ReadDialogTemplate(GetViewerLibrary(), MAKEINTRESOURCEW(id), &dialog))
            continue;
        wchar_t number[16];
        std::swprintf(number, 16, L"0x%X  ", id);
        const LRESULT row =
            SendMessageW(list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>((number + dialog.title).c_str()));
        // The row keeps its id as item data, from which Procedure learns what to open.
        SendMessageW(list, LB_SETITEMDATA, static_cast<WPARAM>(row), id);
        // Setting the selection by message sends no LBN_SELCHANGE, hence the call of ShowDialog
        // further down.
        if (id == g_first)
            SendMessageW(list, LB_SETCURSEL, static_cast<WPARAM>(row), 0);
    }
    g_pageProcedure = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(page, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&Procedure)));
    if (g_first)
        ShowDialog(page, g_first);
    return page;
}

const CPage page(L"Viewer dialogs", 50, CreateLibraryPage);

}  // namespace

HMODULE GetViewerLibrary() {
    // Loaded at the first call and kept, so later calls get the same handle.
    static const HMODULE library = [] {
        wchar_t path[MAX_PATH];
        // The call fills path while the arguments are worked out, before the string copies from
        // it, and its result is the length to copy.
        std::wstring folder(path, GetModuleFileNameW(nullptr, path, MAX_PATH));
        // Keeps the folder with its last backslash: C:\tools\showcase.exe leads to
        // C:\tools\viewer.res. Without a backslash, rfind gives npos, npos + 1 is 0, and the bare
        // name is left.
        return LoadLibraryW((folder.substr(0, folder.rfind(L'\\') + 1) + L"viewer.res").c_str());
    }();
    return library;
}

// Takes effect when the page is made, so it has to be called before that.
void ChooseLibraryDialog(int id) {
    g_first = id;
}
