// Two small arrows that count a number up and down, alone or at the edge of a field (its buddy).
#pragma once

#include "platform/user/User.h"

constexpr LPCWSTR UPDOWN_CLASSW = L"msctls_updown32";

// Styles.
constexpr DWORD UDS_WRAP = 0x1;
constexpr DWORD UDS_SETBUDDYINT = 0x2;  // the number is written into the buddy, and read from it
constexpr DWORD UDS_ALIGNRIGHT = 0x4, UDS_ALIGNLEFT = 0x8;  // takes its place from the buddy's
constexpr DWORD UDS_AUTOBUDDY = 0x10;                       // the buddy is the window before it
constexpr DWORD UDS_ARROWKEYS = 0x20;                       // up and down in the buddy count too
constexpr DWORD UDS_HORZ = 0x40, UDS_NOTHOUSANDS = 0x80;

// Messages. Counting up leads from the first end of the range to the second, also when that is the smaller
// number.
constexpr UINT UDM_SETRANGE = 0x465,
               UDM_GETRANGE = 0x466;  // lParam: second end in the low word, first in the high
constexpr UINT UDM_SETPOS = 0x467;
constexpr UINT UDM_GETPOS = 0x468;  // low word: position; high word not 0: the buddy holds no number in range
constexpr UINT UDM_SETBUDDY = 0x469, UDM_GETBUDDY = 0x46A;
constexpr UINT UDM_SETRANGE32 = 0x46F;  // wParam: first end, lParam: second
constexpr UINT UDM_SETPOS32 = 0x471;
constexpr UINT UDM_GETPOS32 = 0x472;  // lParam: BOOL*, set when the buddy holds no number in range

// Before each step; an answer other than 0 forbids it, and iDelta may be changed. After the step the parent
// gets WM_VSCROLL (WM_HSCROLL with UDS_HORZ) with SB_THUMBPOSITION and the window, and SB_ENDSCROLL at the
// end.
constexpr int UDN_DELTAPOS = -722;
struct NMUPDOWN {
    NMHDR hdr;
    int iPos, iDelta;
};
