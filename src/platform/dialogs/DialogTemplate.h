// What a dialog is made of. Comes from a resource, or is written down by the dialogs of this folder.
#pragma once

#include <string>
#include <vector>

#include "platform/dialogs/Dialogs.h"
#include "platform/user/User.h"

struct SDialogItem {
    std::wstring className;
    std::wstring text;
    int id;
    DWORD style;  // WS_CHILD and WS_VISIBLE are added
    RECT place;   // left, top, width, height in dialog units
    DWORD extendedStyle = 0;
};

struct SDialogTemplate {
    std::wstring title;
    DWORD style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME;
    SIZE size = {200, 100};  // in dialog units
    std::vector<SDialogItem> items;
    DWORD extendedStyle = 0;
    POINT place = {0, 0};
};

// False when the module has no such dialog, or a damaged one.
bool LoadDialogTemplate(HINSTANCE module, LPCWSTR name, SDialogTemplate* data);
// Null when the window could not be made.
HWND CreateDialogOf(const SDialogTemplate& data, HINSTANCE module, HWND parent, DLGPROC procedure,
                    LPARAM parameter);
// -1 when the window could not be made.
INT_PTR RunDialogOf(const SDialogTemplate& data, HINSTANCE module, HWND owner, DLGPROC procedure,
                    LPARAM parameter);
// One horizontal dialog unit is this many quarters of a pixel, a vertical one this many eighths.
SIZE GetDialogBase();
