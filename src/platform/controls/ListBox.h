// The simple list of texts, of which one can be chosen.
#pragma once

#include "platform/kernel/Types.h"

constexpr LPCWSTR WC_LISTBOXW = L"ListBox";

// Styles.
constexpr DWORD LBS_NOTIFY = 0x1;  // tells of choices and double clicks
constexpr DWORD LBS_SORT = 0x2;
constexpr DWORD LBS_HASSTRINGS = 0x40, LBS_NOINTEGRALHEIGHT = 0x100;  // accepted; it is always so
constexpr DWORD LBS_STANDARD = 0xA00003;  // sorted, notifying, with border and scroll bar

// Messages. LB_ERR is the answer to an index that does not exist.
constexpr UINT LB_ADDSTRING = 0x180, LB_INSERTSTRING = 0x181, LB_DELETESTRING = 0x182,
               LB_RESETCONTENT = 0x184;
constexpr UINT LB_SETCURSEL = 0x186, LB_GETCURSEL = 0x188;
constexpr UINT LB_GETTEXT = 0x189, LB_GETTEXTLEN = 0x18A, LB_GETCOUNT = 0x18B;
constexpr UINT LB_SELECTSTRING = 0x18C, LB_FINDSTRING = 0x18F,
               LB_FINDSTRINGEXACT = 0x1A2;  // wParam: after this one
constexpr UINT LB_GETTOPINDEX = 0x18E, LB_SETTOPINDEX = 0x197, LB_GETITEMRECT = 0x198;
constexpr UINT LB_GETITEMDATA = 0x199, LB_SETITEMDATA = 0x19A, LB_GETITEMHEIGHT = 0x1A1;
constexpr UINT LB_ITEMFROMPOINT = 0x1A9;  // high word not 0: the point is outside
constexpr LRESULT LB_OKAY = 0, LB_ERR = -1;

// Notifications: the high word of WM_COMMAND.
constexpr UINT LBN_SELCHANGE = 1, LBN_DBLCLK = 2, LBN_SETFOCUS = 4, LBN_KILLFOCUS = 5;
