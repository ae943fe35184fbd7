// Arithmetic of scrolling, for controls that scroll in pixels.
#pragma once

#include "platform/user/User.h"

// Shows the bar when the content is larger than the view, else takes it away.
void SetBar(HWND window, int bar, int content, int view, int position);
// Where a WM_VSCROLL or WM_HSCROLL with this code leads; the caller keeps it in bounds.
int GetScrollTarget(HWND window, int bar, UINT code, int line);
// Lines for a turn of the wheel. What is not enough for a line is kept for the next turn.
int TakeWheelSteps(int* rest, int delta);
