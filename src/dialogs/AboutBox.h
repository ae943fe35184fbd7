// What program this is.
#pragma once

#include "platform/kernel/Types.h"

void ShowAboutBox(HWND owner);

// Centred over its owner, inside the screen.
void PlaceWindow(HWND window);
