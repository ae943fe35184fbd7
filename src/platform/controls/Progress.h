// How far some work has come.
#pragma once

#include "platform/user/User.h"

inline constexpr const wchar_t* PROGRESS_CLASSW = L"msctls_progress32";
constexpr DWORD PBS_SMOOTH = 1, PBS_VERTICAL = 4, PBS_MARQUEE = 8;
// Message numbers just above WM_USER (0x400) belong to the window class, so other classes may use
// the same ones differently.
constexpr UINT PBM_SETRANGE = 0x401, PBM_SETPOS = 0x402, PBM_DELTAPOS = 0x403, PBM_SETSTEP = 0x404, PBM_STEPIT = 0x405,
               PBM_SETRANGE32 = 0x406, PBM_GETPOS = 0x408, PBM_SETMARQUEE = 0x40A;
