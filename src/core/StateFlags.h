// The control's option bits, which are the frame's state flags at the same time.
#pragma once

#include "platform/kernel/Types.h"

constexpr DWORD STATE_NO_CONTEXT_MENU = 0x1;
constexpr DWORD STATE_SAVE_LOCKED = 0x8;        // in single-document mode
constexpr DWORD STATE_BARS = 0x10;              // border, menu, bars and document tabs
constexpr DWORD STATE_LAYOUT_SINGLE = 0x20;     // start with layout mode 1, else 2
constexpr DWORD STATE_OPEN_SWITCH = 0x40;       // third switch of the start-up open
constexpr DWORD STATE_NO_OPEN_IN_VIEW = 0x200;
constexpr DWORD STATE_NO_PRINT_ENTRY = 0x400;
constexpr DWORD STATE_BUTTON_LABELS = 0x800;
constexpr DWORD STATE_NO_COMMAND_BAR = 0x1000;
constexpr DWORD STATE_EDIT_MODE = 0x2000;
constexpr DWORD STATE_EXTENDED = 0x4000;        // on-screen buttons
constexpr DWORD STATE_BUILT_IN_BACKGROUND = 0x8000;
constexpr DWORD STATE_NO_GRADIENT = 0x10000;
constexpr DWORD STATE_NO_BACKGROUND_COLOUR = 0x20000;
constexpr DWORD STATE_NO_VIEWER = 0x40000;      // the control never starts a viewer thread
constexpr DWORD STATE_NO_TOOLBARS = 0x80000;
constexpr DWORD STATE_NO_STATUS_BAR = 0x100000;
constexpr DWORD STATE_ONE_SIDE_PAGE = 0x200000;
constexpr DWORD STATE_SERVICES_ARGUMENT = 0x80000000;
// Copied into each open request.
constexpr DWORD STATE_OPEN_REQUEST_BITS = 0x2 | 0x4 | 0x80 | 0x100;
