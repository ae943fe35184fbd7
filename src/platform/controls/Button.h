// Buttons: push, check, radio, owner-drawn, and the frame around a group. They tell their parent by WM_COMMAND.
#pragma once

#include "platform/kernel/Types.h"

constexpr LPCWSTR WC_BUTTONW = L"Button";

// Styles. The low four bits are the type.
constexpr DWORD BS_PUSHBUTTON = 0x0, BS_DEFPUSHBUTTON = 0x1, BS_CHECKBOX = 0x2, BS_AUTOCHECKBOX = 0x3;
constexpr DWORD BS_RADIOBUTTON = 0x4, BS_3STATE = 0x5, BS_AUTO3STATE = 0x6, BS_GROUPBOX = 0x7;
constexpr DWORD BS_AUTORADIOBUTTON = 0x9, BS_OWNERDRAW = 0xB, BS_TYPEMASK = 0xF;
constexpr DWORD BS_LEFTTEXT = 0x20;  // the mark stands to the right of the text
constexpr DWORD BS_TEXT = 0, BS_ICON = 0x40, BS_BITMAP = 0x80;
constexpr DWORD BS_LEFT = 0x100, BS_RIGHT = 0x200, BS_CENTER = 0x300;
constexpr DWORD BS_TOP = 0x400, BS_BOTTOM = 0x800, BS_VCENTER = 0xC00;
constexpr DWORD BS_PUSHLIKE = 0x1000;  // a check or radio button that looks like a push button
constexpr DWORD BS_MULTILINE = 0x2000;
constexpr DWORD BS_NOTIFY = 0x4000;  // also tell of focus and double clicks
constexpr DWORD BS_FLAT = 0x8000;    // no border until the pointer is there

// Messages.
constexpr UINT BM_GETCHECK = 0xF0, BM_SETCHECK = 0xF1;  // BST_UNCHECKED, BST_CHECKED, BST_INDETERMINATE
constexpr UINT BM_GETSTATE = 0xF2, BM_SETSTATE = 0xF3;  // the look "pressed"
constexpr UINT BM_SETSTYLE = 0xF4;
constexpr UINT BM_CLICK = 0xF5;
constexpr UINT BM_GETIMAGE = 0xF6,
               BM_SETIMAGE = 0xF7;  // wParam: IMAGE_BITMAP or IMAGE_ICON; answers the old one

constexpr LRESULT BST_UNCHECKED = 0, BST_CHECKED = 1, BST_INDETERMINATE = 2, BST_PUSHED = 4, BST_FOCUS = 8;

// Notifications: the high word of WM_COMMAND.
constexpr UINT BN_CLICKED = 0, BN_DOUBLECLICKED = 5, BN_SETFOCUS = 6, BN_KILLFOCUS = 7;
