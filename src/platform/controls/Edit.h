// The text field, with one line or many. Text of any script; lines end with CR LF in what callers see.
#pragma once

#include "platform/kernel/Types.h"

constexpr LPCWSTR WC_EDITW = L"Edit";

// Styles.
constexpr DWORD ES_LEFT = 0, ES_CENTER = 1, ES_RIGHT = 2, ES_MULTILINE = 4;
constexpr DWORD ES_UPPERCASE = 0x8, ES_LOWERCASE = 0x10;
constexpr DWORD ES_PASSWORD = 0x20;  // shows dots; never gives its text to the clipboard
constexpr DWORD ES_AUTOVSCROLL = 0x40, ES_AUTOHSCROLL = 0x80;
constexpr DWORD ES_NOHIDESEL = 0x100;  // the selection shows without the focus too
constexpr DWORD ES_READONLY = 0x800;
constexpr DWORD ES_WANTRETURN = 0x1000;  // Enter makes a new line, not a click on the default button
constexpr DWORD ES_NUMBER = 0x2000;      // typing takes digits only

// Messages.
constexpr UINT EM_GETSEL = 0xB0;  // wParam, lParam: DWORD* start, end, or null; answers both in two words
constexpr UINT EM_SETSEL = 0xB1;  // 0, -1: everything; -1: nothing
constexpr UINT EM_GETRECT = 0xB2, EM_SETRECT = 0xB3;
constexpr UINT EM_LINESCROLL = 0xB6, EM_SCROLLCARET = 0xB7;
constexpr UINT EM_GETMODIFY = 0xB8, EM_SETMODIFY = 0xB9;
constexpr UINT EM_GETLINECOUNT = 0xBA, EM_LINEINDEX = 0xBB, EM_LINELENGTH = 0xC1;
constexpr UINT EM_REPLACESEL = 0xC2;  // wParam: can be undone; lParam: text
constexpr UINT EM_GETLINE = 0xC4;     // lParam: buffer, whose first 16-bit word tells its length
constexpr UINT EM_LIMITTEXT = 0xC5, EM_SETLIMITTEXT = 0xC5;  // for typing and pasting; 0: the largest
constexpr UINT EM_CANUNDO = 0xC6, EM_UNDO = 0xC7, EM_EMPTYUNDOBUFFER = 0xCD;
constexpr UINT EM_LINEFROMCHAR = 0xC9, EM_GETFIRSTVISIBLELINE = 0xCE;
constexpr UINT EM_SETPASSWORDCHAR = 0xCC, EM_GETPASSWORDCHAR = 0xD2;
constexpr UINT EM_SETREADONLY = 0xCF;
constexpr UINT EM_SETMARGINS = 0xD3, EM_GETMARGINS = 0xD4;
constexpr UINT EM_GETLIMITTEXT = 0xD5, EM_POSFROMCHAR = 0xD6, EM_CHARFROMPOS = 0xD7;
constexpr UINT EM_SETCUEBANNER = 0x1501, EM_GETCUEBANNER = 0x1502;  // the soft text of an empty field
constexpr WPARAM EC_LEFTMARGIN = 1, EC_RIGHTMARGIN = 2;

// Notifications: the high word of WM_COMMAND.
constexpr UINT EN_SETFOCUS = 0x100, EN_KILLFOCUS = 0x200;
constexpr UINT EN_CHANGE = 0x300;  // the text is new and drawn
constexpr UINT EN_UPDATE = 0x400;  // the text is new and not drawn yet
constexpr UINT EN_ERRSPACE = 0x500, EN_MAXTEXT = 0x501;
constexpr UINT EN_HSCROLL = 0x601, EN_VSCROLL = 0x602;
