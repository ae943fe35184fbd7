// A knob on a line. The parent gets WM_HSCROLL (WM_VSCROLL with TBS_VERT) with the codes below and the window in
// lParam.
#pragma once

#include "platform/kernel/Types.h"

constexpr LPCWSTR TRACKBAR_CLASSW = L"msctls_trackbar32";

// Styles.
constexpr DWORD TBS_HORZ = 0, TBS_AUTOTICKS = 0x1, TBS_VERT = 0x2, TBS_TOP = 0x4, TBS_BOTH = 0x8,
                TBS_NOTICKS = 0x10;

// Messages.
constexpr UINT TBM_GETPOS = 0x400, TBM_GETRANGEMIN = 0x401, TBM_GETRANGEMAX = 0x402, TBM_SETPOS = 0x405;
constexpr UINT TBM_SETRANGE = 0x406;  // lParam: smallest in the low word, largest in the high
constexpr UINT TBM_SETRANGEMIN = 0x407, TBM_SETRANGEMAX = 0x408, TBM_SETTICFREQ = 0x414;
constexpr UINT TBM_SETPAGESIZE = 0x415, TBM_GETPAGESIZE = 0x416, TBM_SETLINESIZE = 0x417,
               TBM_GETLINESIZE = 0x418;
constexpr UINT TBM_GETTHUMBRECT = 0x419;

constexpr int TB_LINEUP = 0, TB_LINEDOWN = 1, TB_PAGEUP = 2, TB_PAGEDOWN = 3, TB_THUMBPOSITION = 4,
              TB_THUMBTRACK = 5;
constexpr int TB_TOP = 6, TB_BOTTOM = 7, TB_ENDTRACK = 8;
