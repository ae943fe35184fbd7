// What the bars share. RegisterBarControls calls each of these once.
#pragma once

#include "platform/kernel/Types.h"

void RegisterToolTip();
void RegisterToolbar();
void RegisterRebar();
void RegisterStatusBar();
void RegisterProgress();
void RegisterTab();
void RegisterMdiClient();

// Moves a bar of this height to its parent's edge, unless its CCS_ style keeps it where it is. isPlacing is true while it
// moves, and a call from the bar's own WM_SIZE then does nothing.
void FitBarToParent(HWND bar, int height, bool* isPlacing);
