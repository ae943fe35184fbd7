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

// Bars follow their parent's edge: the place for one of this height, by its CCS_ style. False when it keeps the place it
// was given.
bool GetBarPlace(HWND bar, int height, RECT* place);
