// A picture to draw on and to look at.
#pragma once

#include <string>

#include "platform/gdi/Gdi.h"

// Owns a device context and the bitmap selected into it. Copying is forbidden, since both copies
// would delete the same handles.
class CCanvas {
public:
    CCanvas(int width, int height, COLORREF ground = RGB(255, 255, 255)) : m_width(width), m_height(height) {
        // The negative height puts the top row first, and rows of 32-bit pixels need no padding,
        // so a pixel is found at y * width + x.
        BITMAPINFO info{{sizeof(BITMAPINFOHEADER), width, -height, 1, 32, BI_RGB}, {}};
        dc = CreateCompatibleDC(nullptr);
        bitmap =
            CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, reinterpret_cast<void**>(&bits), nullptr, 0);
        SelectObject(dc, bitmap);
        Fill({0, 0, width, height}, ground);
    }
    ~CCanvas() {
        // A bitmap cannot be deleted while it is selected, so the context goes first.
        DeleteDC(dc);
        DeleteObject(bitmap);
    }
    CCanvas(const CCanvas&) = delete;
    CCanvas& operator=(const CCanvas&) = delete;

    void Fill(const RECT& rect, COLORREF colour) const {
        const HBRUSH brush = CreateSolidBrush(colour);
        FillRect(dc, &rect, brush);
        DeleteObject(brush);
    }
    // The point must lie inside the picture. Memory holds red above green above blue, a COLORREF
    // the reverse; RGB cuts its arguments to one byte.
    COLORREF Get(int x, int y) const {
        const uint32_t pixel = bits[y * m_width + x];
        return RGB(pixel >> 16, pixel >> 8, pixel);
    }
    // One letter a pixel: '.' for white, '#' for black, '+' for all others.
    std::string Show() const {
        std::string text;
        for (int y = 0; y < m_height; ++y, text += '\n')
            for (int x = 0; x < m_width; ++x) {
                const COLORREF colour = Get(x, y);
                text += colour == RGB(255, 255, 255) ? '.' : colour == 0 ? '#' : '+';
            }
        return text;
    }
    // All pixels, to compare two pictures.
    std::u32string GetPixels() const {
        // Includes the top byte of each pixel, which Get leaves out.
        return {reinterpret_cast<char32_t*>(bits), static_cast<size_t>(m_width) * m_height};
    }

    HDC dc;
    HBITMAP bitmap;
    // Belongs to the bitmap and ends with it.
    uint32_t* bits = nullptr;

private:
    int m_width, m_height;
};
