// A field of all colours: across the hue, upwards the saturation, and a bar beside it for the brightness.
// Tells its parent by WM_COMMAND with CPN_CHANGED.
#pragma once

#include "platform/kernel/Types.h"

constexpr LPCWSTR WC_COLOURPICKERW = L"ColourPicker";
constexpr UINT CPM_GETCOLOUR = 0x1600, CPM_SETCOLOUR = 0x1601;  // wParam: the colour
constexpr UINT CPN_CHANGED = 1;

void RegisterColourPicker();
