// OpenGL for windows: version 2.1 with the fixed functions, and everything newer that the driver has.
//
// A context draws into a picture that belongs to the window of the device context, never into a framebuffer
// 0: that one does not exist. Drawing code that switches to a framebuffer object of its own goes back to the
// one that was bound before (GL_FRAMEBUFFER_BINDING), and leaves glDrawBuffer alone. SwapBuffers shows the
// picture in the window, also when the window is hidden or has another size by now.
//
// All contexts of one thread share their objects; contexts of two threads share nothing. Objects are deleted
// while a context of their thread is current, and a thread lets go of its context before it ends.
#pragma once

#include "platform/kernel/Types.h"

struct PIXELFORMATDESCRIPTOR {
    WORD nSize, nVersion;
    DWORD dwFlags;
    BYTE iPixelType, cColorBits;
    BYTE cRedBits, cRedShift, cGreenBits, cGreenShift, cBlueBits, cBlueShift, cAlphaBits, cAlphaShift;
    BYTE cAccumBits, cAccumRedBits, cAccumGreenBits, cAccumBlueBits, cAccumAlphaBits;
    BYTE cDepthBits, cStencilBits, cAuxBuffers, iLayerType, bReserved;
    DWORD dwLayerMask, dwVisibleMask, dwDamageMask;
};

constexpr DWORD PFD_DOUBLEBUFFER = 0x1, PFD_STEREO = 0x2, PFD_DRAW_TO_WINDOW = 0x4, PFD_DRAW_TO_BITMAP = 0x8;
constexpr DWORD PFD_SUPPORT_GDI = 0x10, PFD_SUPPORT_OPENGL = 0x20, PFD_GENERIC_FORMAT = 0x40;
constexpr BYTE PFD_TYPE_RGBA = 0, PFD_TYPE_COLORINDEX = 1, PFD_MAIN_PLANE = 0;

// There is one format: 32 bits of colour, 24 of depth, 8 of stencil, two buffers. ChoosePixelFormat answers 0
// where OpenGL cannot be used, or when the request asks for colour indices or stereo.
int ChoosePixelFormat(HDC dc, const PIXELFORMATDESCRIPTOR* wanted);
BOOL SetPixelFormat(HDC dc, int format, const PIXELFORMATDESCRIPTOR* description);
// Answers the number of formats; the description may be null.
int DescribePixelFormat(HDC dc, int format, UINT size, PIXELFORMATDESCRIPTOR* description);
// The current context must draw into this window.
BOOL SwapBuffers(HDC dc);

HGLRC wglCreateContext(HDC dc);
// A context is current on one thread at a time. (null, null) lets go of it. FALSE leaves the former one
// current.
BOOL wglMakeCurrent(HDC dc, HGLRC context);
BOOL wglDeleteContext(HGLRC context);
HGLRC wglGetCurrentContext();
HDC wglGetCurrentDC();
// TRUE for two contexts of one thread, which share from the start; FALSE across threads.
BOOL wglShareLists(HGLRC first, HGLRC second);
// The framebuffer object that stands for the window in the current context; 0 without one.
UINT GetWindowFramebuffer();
// Null for a name that the driver does not know.
using PROC = void (*)();
PROC wglGetProcAddress(LPCSTR name);
