// Two small arrows that count a number up and down, usually beside a field (its buddy).
#pragma once

#include "platform/user/User.h"

constexpr LPCWSTR UPDOWN_CLASSW = L"msctls_updown32";

// Styles.
constexpr DWORD UDS_WRAP = 0x1;
constexpr DWORD UDS_SETBUDDYINT = 0x2;   // the number is written into the buddy, and read from it
constexpr DWORD UDS_ALIGNRIGHT = 0x4, UDS_ALIGNLEFT = 0x8;  // sits inside the buddy's edge
constexpr DWORD UDS_AUTOBUDDY = 0x10;    // the buddy is the window before it
constexpr DWORD UDS_ARROWKEYS = 0x20, UDS_HORZ = 0x40, UDS_NOTHOUSANDS = 0x80, UDS_HOTTRACK = 0x100;

// Messages.
constexpr UINT UDM_SETRANGE = 0x465, UDM_GETRANGE = 0x466;  // lParam: largest in the low word, smallest in the high
constexpr UINT UDM_SETPOS = 0x467;
constexpr UINT UDM_GETPOS = 0x468;       // low word: position; high word: not 0 when the buddy holds no number in range
constexpr UINT UDM_SETBUDDY = 0x469, UDM_GETBUDDY = 0x46A, UDM_SETACCEL = 0x46B, UDM_GETACCEL = 0x46C;
constexpr UINT UDM_SETRANGE32 = 0x46F, UDM_GETRANGE32 = 0x470, UDM_SETPOS32 = 0x471, UDM_GETPOS32 = 0x472;

struct UDACCEL {
    UINT nSec, nInc;  // after so many seconds, steps of that size
};

// Before each step; an answer other than 0 forbids it. iDelta may be changed. After the step the parent gets
// WM_VSCROLL (WM_HSCROLL with UDS_HORZ) with SB_THUMBPOSITION, and SB_ENDSCROLL when the button is let go.
constexpr UINT UDN_DELTAPOS = static_cast<UINT>(-722);
struct NMUPDOWN {
    NMHDR hdr;
    int iPos, iDelta;
};
