// The line at the lower edge of a window: parts with texts and icons, or one simple text.
#pragma once

#include "platform/controls/Toolbar.h"

inline constexpr const wchar_t* STATUSCLASSNAMEW = L"msctls_statusbar32";
constexpr DWORD SBARS_SIZEGRIP = 0x100, SBARS_TOOLTIPS = 0x800, SBT_TOOLTIPS = 0x800;
constexpr UINT SBT_NOBORDERS = 0x100, SBT_POPOUT = 0x200, SBT_OWNERDRAW = 0x1000;
constexpr UINT SB_SETPARTS = 0x404, SB_GETPARTS = 0x406, SB_GETBORDERS = 0x407, SB_SETMINHEIGHT = 0x408, SB_SIMPLE = 0x409,
               SB_GETRECT = 0x40A, SB_SETTEXTW = 0x40B, SB_GETTEXTLENGTHW = 0x40C, SB_GETTEXTW = 0x40D, SB_ISSIMPLE = 0x40E,
               SB_SETICON = 0x40F, SB_SETTIPTEXTW = 0x411, SB_GETTIPTEXTW = 0x413, SB_GETICON = 0x414;
constexpr int SB_SIMPLEID = 255;
HWND CreateStatusWindowW(LONG style, LPCWSTR text, HWND parent, UINT id);
