// A picture in memory that can be drawn into.
#pragma once

#include <cairo.h>

#include <memory>
#include <vector>

#include "platform/gdi/Dib.h"
#include "platform/gdi/Objects.h"
#include "platform/gdi/Raster.h"

class CBitmap : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::Bitmap;

    // Black. The size is in logical pixels; there are scale times as many in each direction. Null when it is
    // empty or too large.
    static std::shared_ptr<CBitmap> Create(int width, int height, int scale);
    // Holds only black and white: 1 bit a pixel as far as callers can tell.
    static std::shared_ptr<CBitmap> CreateMono(int width, int height);
    // The caller reads and writes the bits as well.
    static std::shared_ptr<CBitmap> CreateSection(const CDibFormat& format);
    ~CBitmap() override;

    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }
    int GetScale() const { return m_scale; }
    bool IsMono() const { return m_mono; }
    // The upper 8 bits of the pixels are their opacity, which the colours are multiplied with.
    bool HasAlpha() const { return m_alpha; }
    void SetAlpha(bool alpha) { m_alpha = alpha; }

    // Up to date with the bits of a section. After writing, PixelsChanged must be told which ones.
    CPixels GetPixels() const;
    void PixelsChanged(const RECT& rect);
    uint8_t* GetBits() const { return m_bits.get(); }
    const CDibFormat* GetFormat() const { return m_format.get(); }
    void SetPalette(size_t first, const std::vector<uint32_t>& colours);

    std::shared_ptr<CBitmap> Copy() const;
    DIBSECTION Describe() const;

private:
    CBitmap(int width, int height, int scale);

    const int m_width, m_height, m_scale;
    bool m_mono = false, m_alpha = false;
    std::unique_ptr<uint8_t[]> m_bits;  // of a section, in its own format
    std::unique_ptr<CDibFormat> m_format;
    bool m_direct = false;  // the bits are the pixels
    std::unique_ptr<uint32_t[]> m_memory;
    CPixels m_pixels;
};

// Pixels of 32 bits from elsewhere may hold no opacity at all, or colours that are not multiplied with it. Afterwards
// they are as ours; answers whether any of them is not opaque.
bool NormaliseAlpha(const CPixels& pixels);

// The pixels of an image; none when it is broken.
CPixels GetSurfacePixels(cairo_surface_t* image);
// A surface that shares the pixels. It must go before they do.
cairo_surface_t* CreateSharedSurface(const CPixels& pixels, cairo_format_t format);
// One with a copy of its own, for recordings and pages.
cairo_surface_t* CreateCopiedSurface(const CPixels& pixels, cairo_format_t format);
