// Short texts that appear where the pointer rests.
#pragma once

#include "platform/user/User.h"

inline constexpr const wchar_t* TOOLTIPS_CLASSW = L"tooltips_class32";
constexpr DWORD TTS_ALWAYSTIP = 1, TTS_NOPREFIX = 2;
constexpr UINT TTF_IDISHWND = 1, TTF_CENTERTIP = 2, TTF_SUBCLASS = 0x10, TTF_TRACK = 0x20, TTF_ABSOLUTE = 0x80,
               TTF_TRANSPARENT = 0x100, TTF_DI_SETITEM = 0x8000;
// Not a real address, so it must be compared before the text is read. The cast rules out
// constexpr.
inline const LPWSTR LPSTR_TEXTCALLBACKW = reinterpret_cast<LPWSTR>(-1);
// Here hwnd and uId together name the tool. The rectangle is in client coordinates of hwnd and is
// not used with TTF_IDISHWND.
struct TOOLINFOW {
    UINT cbSize, uFlags;
    HWND hwnd;
    UINT_PTR uId;
    RECT rect;
    HINSTANCE hinst;
    LPWSTR lpszText;  // a text, the number of a string, or LPSTR_TEXTCALLBACKW: the window is asked
    LPARAM lParam;
};
// The header comes first because the receiver of WM_NOTIFY gets a pointer to an NMHDR and casts it
// by the code.
struct NMTTDISPINFOW {
    NMHDR hdr;
    LPWSTR lpszText;
    WCHAR szText[80];
    HINSTANCE hinst;
    UINT uFlags;
    LPARAM lParam;
};
// The same for windows that answer with narrow text.
struct NMTTDISPINFOA {
    NMHDR hdr;
    LPSTR lpszText;
    char szText[80];
    HINSTANCE hinst;
    UINT uFlags;
    LPARAM lParam;
};
// These numbers are an interface with the programs that send them and must stay as Windows defines
// them.
constexpr UINT TTM_ACTIVATE = 0x401, TTM_SETDELAYTIME = 0x403, TTM_RELAYEVENT = 0x407, TTM_GETTOOLCOUNT = 0x40D,
               TTM_TRACKACTIVATE = 0x411, TTM_TRACKPOSITION = 0x412, TTM_SETMAXTIPWIDTH = 0x418, TTM_POP = 0x41C,
               TTM_UPDATE = 0x41D, TTM_ADDTOOLW = 0x432, TTM_ADDTOOL = 0x432, TTM_DELTOOLW = 0x433, TTM_NEWTOOLRECTW = 0x434,
               TTM_GETTOOLINFOW = 0x435, TTM_SETTOOLINFOW = 0x436, TTM_GETTEXTW = 0x438, TTM_UPDATETIPTEXTW = 0x439;
constexpr int TTN_GETDISPINFOA = -520, TTN_SHOW = -521, TTN_POP = -522, TTN_GETDISPINFOW = -530, TTN_GETDISPINFO = -530,
              TTN_NEEDTEXTW = -530;
