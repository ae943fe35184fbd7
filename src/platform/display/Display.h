// Shows the top-level windows and reads the devices. One display thread per process; where there is a
// display, each top-level window is one X11 window, else the desktop exists in memory only. All calls may
// come from any thread and return at once, except where said otherwise.
#pragma once

#include <cairo.h>

#include <memory>
#include <string>

#include "platform/kernel/Types.h"

// --- For the window tree ---
// The scale of new layers: a whole number (1, 2, 3).
int GetDisplayScale();
RECT GetDesktopRect();
RECT GetDesktopWorkArea();
// A top-level window came, went, moved, changed its title, style, icon, owner or place in the Z order.
void DisplayWindowChanged(HWND topLevel);
void DisplayWindowDestroyed(HWND topLevel);
void DisplayActivateWindow(HWND topLevel);
// Something below the window was published, moved, shown or hidden; the next picture is put together again.
void DisplayPictureChanged(HWND topLevel);
void DisplaySetCursor(HCURSOR cursor);
// A window in this top-level window has the capture: it hears of clicks into other programs too, as open
// menus must. Null when the capture ends.
void DisplaySetCapture(HWND topLevel);
POINT GetPointerPosition();
// For input that did not come from the devices.
void SetPointerPosition(POINT desktop);

// --- For hosts whose own windows are X11 windows ---
// Makes the X11 window the parent of the top-level window's picture, which then fills it.
bool AttachForeignWindow(HWND topLevel, uint32_t x11Window);
// The host says that a field of its own has the keyboard now.
void ForeignFocusTaken(HWND topLevel);

// --- For tests and for runs without a display ---
// True when there is no display: everything works, and pictures are taken with CaptureWindow.
bool IsDisplayInMemory();
// Chooses the kind before the first window is made. The environment variable VIEWER_DISPLAY=memory does the
// same; VIEWER_SCALE sets the scale.
void UseMemoryDisplay(int width, int height, int scale);
// The pixels of the whole window as a person sees them: what was painted so far, without windows that lie
// above it. The caller destroys the surface; null when the window is gone or hidden.
cairo_surface_t* CaptureWindow(HWND topLevel);
// All windows of this process in a part of the desktop, with open menus, lists and tips.
cairo_surface_t* CaptureDesktop(const RECT& part);
// As PNG. False when there is no window or the file cannot be written.
bool SaveWindowPicture(HWND topLevel, const std::wstring& path);
bool SaveDesktopPicture(const RECT& part, const std::wstring& path);
