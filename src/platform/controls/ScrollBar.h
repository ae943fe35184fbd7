// A scroll bar that stands by itself. The parent gets WM_VSCROLL or WM_HSCROLL with the window in lParam, and moves it
// with SetScrollInfo and SB_CTL.
#pragma once

#include "platform/user/User.h"

constexpr LPCWSTR WC_SCROLLBARW = L"ScrollBar";
constexpr DWORD SBS_HORZ = 0, SBS_VERT = 1;
constexpr DWORD SBS_SIZEBOX = 8, SBS_SIZEGRIP = 0x10;  // the corner that a person drags to resize the window
