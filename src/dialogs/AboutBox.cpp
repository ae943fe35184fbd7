/*
 * Shows the modal about dialog and supplies the window placement it uses. When the dialog starts,
 * AboutProcedure places it, loads the main text and lets ShowVersionText replace the key names in
 * the template with values.
 */
#include "dialogs/AboutBox.h"

#include <algorithm>

#include "core/ResourceIds.h"
#include "libs/foundation/ResourceLibrary.h"
#include "platform/dialogs/Dialogs.h"

namespace {

// The texts of the template that name a value of the program.
constexpr struct {
    const wchar_t* name;
    const wchar_t* value;  // null: the program's name
} kValues[] = {{L"ProductName", nullptr}, {L"FileVersion", L"Version 1.0"}, {L"LegalCopyright", L""}};

void ShowVersionText(HWND dialog) {
    // Visits the direct children of the dialog. A control counts as a placeholder when its whole
    // text equals a key, so renaming a key means changing the template too.
    for (HWND child = GetWindow(dialog, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        wchar_t text[64];
        GetWindowTextW(child, text, 64);
        for (const auto& entry : kValues)
            if (std::wstring_view(text) == entry.name)
                SetWindowTextW(child, entry.value ? entry.value : LoadTextResource(IDS_PROGRAM_NAME).GetText());
    }
}

INT_PTR CALLBACK AboutProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
    if (message == WM_INITDIALOG) {
        PlaceWindow(dialog);
        SetDlgItemTextW(dialog, IDC_ABOUT_TEXT, LoadTextResource(IDS_ABOUT_TEXT).GetText());
        ShowVersionText(dialog);
        return TRUE;
    }
    // Escape and the close button arrive as IDCANCEL. Other messages yield 0, which leaves them to
    // the dialog manager.
    return message == WM_COMMAND && (LOWORD(wParam) == IDOK || LOWORD(wParam) == IDCANCEL) && EndDialog(dialog, LOWORD(wParam));
}

}  // namespace

void PlaceWindow(HWND window) {
    RECT area, centre, own;
    SystemParametersInfoW(SPI_GETWORKAREA, 0, &area, 0);
    const HWND owner = GetWindow(window, GW_OWNER);
    if (!owner || !IsWindowVisible(owner) || IsIconic(owner) || !GetWindowRect(owner, &centre))
        centre = area;
    GetWindowRect(window, &own);
    // Centres, then clamps to the work area. With an owner from 1800 to 2000, a size of 200 and an
    // area from 0 to 1920, the centred 1800 becomes 1720. The outer max wins, so a window larger
    // than the area keeps its left and top edges in view.
    const auto place = [](LONG low, LONG high, LONG least, LONG most, LONG size) { return std::max(least, std::min((low + high - size) / 2, most - size)); };
    SetWindowPos(window, nullptr, place(centre.left, centre.right, area.left, area.right, own.right - own.left),
                 place(centre.top, centre.bottom, area.top, area.bottom, own.bottom - own.top), 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void ShowAboutBox(HWND owner) { DialogBoxParamW(GetResourceLibrary(), MAKEINTRESOURCEW(IDD_ABOUT), owner, AboutProcedure, 0); }
