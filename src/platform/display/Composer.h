// Puts the layers of a top-level window together.
#pragma once

#include <cstdint>

#include "platform/user/DisplaySource.h"

// Device pixels, 4 bytes each (B, G, R, unused), top row first; stride counts pixels.
struct CPixelView {
    uint32_t* pixels;
    int width, height, stride;
};

// Draws the part (logical pixels of the top-level window) of the picture. target begins at the window's
// corner.
void ComposePicture(const CTopLevelPicture& picture, int scale, const CRegion& part,
                    const CPixelView& target);

// What differs between two pictures of one window because layers came, went, moved or were uncovered. The
// changes inside the layers are not counted.
CRegion FindMovedParts(const CTopLevelPicture& before, const CTopLevelPicture& after);

// Takes what was published in the layers since the last call, as a part of the top-level window.
CRegion TakePictureChanges(const CTopLevelPicture& picture);
