// The area in which document windows lie, and the default procedures of its frame and of the documents. The order from
// top to bottom is the order of the documents; the active one lies on top.
#pragma once

#include "platform/user/Menu.h"

inline constexpr const wchar_t* MDICLIENT_CLASSW = L"MDICLIENT";
constexpr DWORD MDIS_ALLCHILDSTYLES = 1;
struct CLIENTCREATESTRUCT {
    HMENU hWindowMenu;
    UINT idFirstChild;
};
struct MDICREATESTRUCTW {
    LPCWSTR szClass, szTitle;
    HINSTANCE hOwner;
    int x, y, cx, cy;
    DWORD style;
    LPARAM lParam;
};
constexpr UINT WM_MDICREATE = 0x220, WM_MDIDESTROY = 0x221, WM_MDIACTIVATE = 0x222, WM_MDIRESTORE = 0x223, WM_MDINEXT = 0x224,
               WM_MDIMAXIMIZE = 0x225, WM_MDITILE = 0x226, WM_MDICASCADE = 0x227, WM_MDIICONARRANGE = 0x228,
               WM_MDIGETACTIVE = 0x229, WM_MDISETMENU = 0x230, WM_MDIREFRESHMENU = 0x234;
constexpr WPARAM MDITILE_VERTICAL = 0, MDITILE_HORIZONTAL = 1;
LRESULT DefFrameProcW(HWND frame, HWND client, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT DefMDIChildProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
BOOL TranslateMDISysAccel(HWND client, MSG* message);
