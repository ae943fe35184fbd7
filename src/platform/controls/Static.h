// Texts, pictures, lines and frames.
#pragma once

#include "platform/kernel/Types.h"

constexpr LPCWSTR WC_STATICW = L"Static";

// Styles. The low five bits are the type.
constexpr DWORD SS_LEFT = 0x0, SS_CENTER = 0x1, SS_RIGHT = 0x2, SS_ICON = 0x3;
constexpr DWORD SS_BLACKRECT = 0x4, SS_GRAYRECT = 0x5, SS_WHITERECT = 0x6;
constexpr DWORD SS_BLACKFRAME = 0x7, SS_GRAYFRAME = 0x8, SS_WHITEFRAME = 0x9;
constexpr DWORD SS_SIMPLE = 0xB, SS_LEFTNOWORDWRAP = 0xC, SS_OWNERDRAW = 0xD, SS_BITMAP = 0xE,
                SS_ENHMETAFILE = 0xF;
constexpr DWORD SS_ETCHEDHORZ = 0x10, SS_ETCHEDVERT = 0x11, SS_ETCHEDFRAME = 0x12, SS_TYPEMASK = 0x1F;
constexpr DWORD SS_REALSIZECONTROL = 0x40;  // the picture is scaled to the control
constexpr DWORD SS_NOPREFIX = 0x80;         // "&" is a character like any other
constexpr DWORD SS_NOTIFY = 0x100;          // tells of clicks; else the pointer falls through to the parent
constexpr DWORD SS_CENTERIMAGE = 0x200;     // pictures and single lines stand in the middle
constexpr DWORD SS_RIGHTJUST = 0x400, SS_REALSIZEIMAGE = 0x800, SS_SUNKEN = 0x1000;
constexpr DWORD SS_ENDELLIPSIS = 0x4000, SS_PATHELLIPSIS = 0x8000, SS_WORDELLIPSIS = 0xC000,
                SS_ELLIPSISMASK = 0xC000;

// Messages. Pictures stay the caller's; setting one answers the old one.
constexpr UINT STM_SETICON = 0x170, STM_GETICON = 0x171, STM_SETIMAGE = 0x172, STM_GETIMAGE = 0x173;

// Notifications: the high word of WM_COMMAND.
constexpr UINT STN_CLICKED = 0, STN_DBLCLK = 1, STN_ENABLE = 2, STN_DISABLE = 3;
