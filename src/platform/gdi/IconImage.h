// What the display shows for an icon or a cursor.
#pragma once

#include <vector>

#include "platform/kernel/Types.h"

struct CIconImage {
    // Of a system cursor (IDC_ARROW ...): the desktop's own picture is shown. 0 for all others.
    unsigned systemCursor = 0;
    int width = 0, height = 0, scale = 1;  // pixels, and how many of them make a logical one
    POINT hotSpot{};                       // in pixels
    std::vector<uint32_t> pixels;          // premultiplied, 0xAARRGGBB, top row first
};

// May be called from any thread. size: the wanted side in pixels, for icons that hold several pictures; 0 for
// the largest icon, or the cursor that fits the display's scale. False when there is no such icon.
bool GetIconImage(HICON icon, int size, CIconImage* out);
