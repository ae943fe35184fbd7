// Bringing pixels and patterns onto a device context.
#pragma once

#include <cairo.h>

#include <vector>

#include "platform/gdi/DeviceContext.h"

// A brush as a small picture that repeats, in device pixels. Transparent where a hatch lets the ground
// through.
struct CTile {
    int width = 1, height = 1;
    std::vector<uint32_t> pixels;

    uint32_t Get(int x, int y) const {
        const int column = x % width, row = y % height;
        return pixels[size_t(row < 0 ? row + height : row) * width + (column < 0 ? column + width : column)];
    }
};
CTile MakeTile(const CDeviceContext& context, const CBrush& brush);
// For shapes. False for a brush that paints nothing.
bool SetBrushSource(cairo_t* cairo, const CDeviceContext& context, const CBrush& brush);

struct CSource {
    CPixels pixels;
    // The part that is taken, in those pixels; mirrored when a size is negative.
    int left = 0, top = 0, width = 0, height = 0;
    bool alpha = false;  // the upper 8 bits mean something
    // Pixels of two colours become the target's text colour (black) and background colour (white). The other
    // way round, what has the source's background colour becomes white, all else black.
    bool mono = false;
    COLORREF backColour = RGB(255, 255, 255);
};

// All raster codes. rect is in the context's pixels. False when the code reads a target that has no pixels.
bool Combine(CDeviceContext& target, const RECT& rect, DWORD rop, const CSource* source);
// The same with another brush than the selected one.
bool CombineWithBrush(CDeviceContext& target, const RECT& rect, DWORD rop, const CBrush& brush);

// Draws with the opacity of the pixels, which the colours are multiplied with, times opacity.
void DrawAlpha(CDeviceContext& target, const RECT& rect, const CSource& source, double opacity);
// A whole bitmap into a rectangle of units.
void DrawPicture(CDeviceContext& target, const RECT& units, const CBitmap& picture, double opacity);
