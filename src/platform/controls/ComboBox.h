// A field with a list that drops down.
#pragma once

#include "platform/kernel/Types.h"

constexpr LPCWSTR WC_COMBOBOXW = L"ComboBox";

// Styles. The low two bits are the type. The height that a template gives is that of the open list; the field
// has a height of its own.
constexpr DWORD CBS_DROPDOWN = 0x2;      // with a text field
constexpr DWORD CBS_DROPDOWNLIST = 0x3;  // only what the list holds can be chosen
constexpr DWORD CBS_AUTOHSCROLL = 0x40, CBS_HASSTRINGS = 0x200, CBS_NOINTEGRALHEIGHT = 0x400;  // accepted
constexpr DWORD CBS_SORT = 0x100;

// Messages. CB_ERR is the answer to an index that does not exist.
constexpr UINT CB_LIMITTEXT = 0x141;
constexpr UINT CB_ADDSTRING = 0x143, CB_DELETESTRING = 0x144, CB_INSERTSTRING = 0x14A,
               CB_RESETCONTENT = 0x14B;
constexpr UINT CB_GETCOUNT = 0x146, CB_GETCURSEL = 0x147, CB_SETCURSEL = 0x14E;
constexpr UINT CB_GETLBTEXT = 0x148, CB_GETLBTEXTLEN = 0x149;
constexpr UINT CB_FINDSTRING = 0x14C, CB_SELECTSTRING = 0x14D,
               CB_FINDSTRINGEXACT = 0x158;  // wParam: after this one
constexpr UINT CB_SHOWDROPDOWN = 0x14F, CB_GETDROPPEDSTATE = 0x157;
constexpr UINT CB_GETITEMDATA = 0x150, CB_SETITEMDATA = 0x151;
constexpr LRESULT CB_OKAY = 0, CB_ERR = -1;

// Notifications: the high word of WM_COMMAND. What the program changes tells nobody.
constexpr UINT CBN_SELCHANGE = 1, CBN_SETFOCUS = 3, CBN_KILLFOCUS = 4, CBN_EDITCHANGE = 5;
constexpr UINT CBN_DROPDOWN = 7, CBN_CLOSEUP = 8;
