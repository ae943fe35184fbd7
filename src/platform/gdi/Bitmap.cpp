/*
 * Holds the pixels of bitmaps and hands them to drawing code as 32-bit pixels, whatever their own
 * format is. Plain and monochrome bitmaps are stored that way; a section keeps its bits in the
 * program's format and, unless that layout matches, has a 32-bit copy beside them. Callers take
 * GetPixels, draw, and then report the rectangle to PixelsChanged, which reduces monochrome pixels
 * to two colours or writes the copy back into the section. The functions at the end prepare alpha
 * and connect such pixels with cairo surfaces.
 */
#include "platform/gdi/Bitmap.h"

#include <algorithm>
#include <cstring>
#include <new>

namespace {

constexpr int kLargestSide = 32767;
// At four bytes for each pixel this is 1 GiB. The side limit alone is not enough: 32767 by 32767
// would be over a thousand million pixels.
constexpr int64_t kMostPixels = int64_t{1} << 28;

bool Fits(int64_t width, int64_t height) {
    return width > 0 && height > 0 && width <= kLargestSide && height <= kLargestSide &&
           width * height <= kMostPixels;
}

// The weights add up to 100, so the limit 12800 is a grey of 128: grey 128 becomes white and 127
// black. Pure red gives 7650 and turns black, pure green 15045 and turns white. The result is
// opaque.
uint32_t ToBlackOrWhite(uint32_t pixel) {
    const uint32_t light = (pixel >> 16 & 0xFF) * 30 + (pixel >> 8 & 0xFF) * 59 + (pixel & 0xFF) * 11;
    return light >= 12800 ? 0xFFFFFFFF : 0xFF000000;
}

}  // namespace

CBitmap::CBitmap(int width, int height, int scale)
    : CGdiObject(kKind), m_width(width), m_height(height), m_scale(scale) {}

CBitmap::~CBitmap() = default;

// Width and height are logical, the memory is in device pixels. The product is made in 64 bits, so
// that a huge size is refused and does not wrap. Returns null for a bad size or when there is no
// memory for the pixels; new pixels are opaque black.
std::shared_ptr<CBitmap> CBitmap::Create(int width, int height, int scale) {
    const int64_t columns = int64_t{width} * scale, rows = int64_t{height} * scale;
    if (!Fits(columns, rows))
        return nullptr;
    std::shared_ptr<CBitmap> bitmap(new CBitmap(width, height, scale));
    bitmap->m_memory.reset(new (std::nothrow) uint32_t[columns * rows]);
    if (!bitmap->m_memory)
        return nullptr;
    std::fill_n(bitmap->m_memory.get(), columns * rows, 0xFF000000);
    bitmap->m_pixels = {bitmap->m_memory.get(), static_cast<int>(columns), static_cast<int>(rows),
                        static_cast<ptrdiff_t>(columns)};
    return bitmap;
}

// Still uses 32 bits for each pixel; only the flag makes PixelsChanged keep them black or white.
std::shared_ptr<CBitmap> CBitmap::CreateMono(int width, int height) {
    std::shared_ptr<CBitmap> bitmap = Create(width, height, 1);
    if (bitmap)
        bitmap->m_mono = true;
    return bitmap;
}

std::shared_ptr<CBitmap> CBitmap::CreateSection(const CDibFormat& format) {
    if (!Fits(format.width, format.height))
        return nullptr;
    // With these masks the section's bits already are the pixels that drawing uses, so both can
    // share one memory.
    const bool direct = format.bits == 32 && format.masks[0] == 0xFF0000 && format.masks[1] == 0xFF00 &&
                        format.masks[2] == 0xFF;
    std::shared_ptr<CBitmap> bitmap(new CBitmap(format.width, format.height, 1));
    bitmap->m_bits.reset(new (std::nothrow) uint8_t[format.GetImageBytes()]());
    if (!bitmap->m_bits)
        return nullptr;
    bitmap->m_format = std::make_unique<CDibFormat>(format);
    bitmap->m_direct = direct;
    if (direct) {
        // A bottom-up image is walked backwards. With 4 by 3 pixels the top row starts at pixel 8
        // and the stride is -4, so the next rows are at 4 and 0.
        const ptrdiff_t stride = format.topDown ? format.width : -ptrdiff_t{format.width};
        bitmap->m_pixels = {reinterpret_cast<uint32_t*>(bitmap->m_bits.get() + format.GetRowOffset(0)),
                            format.width, format.height, stride};
    } else {
        // Left unfilled, because GetPixels decodes every row into it before handing it out.
        bitmap->m_memory.reset(new (std::nothrow) uint32_t[size_t(format.width) * format.height]);
        if (!bitmap->m_memory)
            return nullptr;
        bitmap->m_pixels = {bitmap->m_memory.get(), format.width, format.height, format.width};
    }
    return bitmap;
}

// Decodes the whole section on each call, as the program may have written to its bits meanwhile.
// Drawing that was not reported to PixelsChanged is lost by that.
CPixels CBitmap::GetPixels() const {
    if (m_format && !m_direct)
        for (int row = 0; row < m_pixels.height; ++row)
            m_format->Decode(m_bits.get() + m_format->GetRowOffset(row), 0, m_pixels.width,
                             m_pixels.Row(row));
    return m_pixels;
}

void CBitmap::PixelsChanged(const RECT& rect) {
    if (!m_mono && (!m_format || m_direct))
        return;
    RECT inside;
    const RECT all = m_pixels.GetRect();
    // Callers may pass a rectangle that reaches over the edge; only the part inside is touched. It
    // is in device pixels, like m_pixels.
    if (!IntersectRect(&inside, &rect, &all))
        return;
    const int count = inside.right - inside.left;
    for (int row = inside.top; row < inside.bottom; ++row) {
        uint32_t* pixels = m_pixels.Row(row) + inside.left;
        if (m_mono)
            std::transform(pixels, pixels + count, pixels, ToBlackOrWhite);
        else
            m_format->Encode(pixels, inside.left, count, m_bits.get() + m_format->GetRowOffset(row));
    }
}

void CBitmap::SetPalette(size_t first, const std::vector<uint32_t>& colours) {
    if (!m_format)
        return;
    // Colours past the end of the palette are dropped: four colours from index 14 in a palette of
    // 16 set only 14 and 15.
    for (size_t i = 0; i < colours.size() && first + i < m_format->palette.size(); ++i)
        m_format->palette[first + i] = colours[i];
}

// The copy of a section is a plain bitmap with memory of its own, without format or palette. It
// goes row by row, because the stride of the source may differ or be negative.
std::shared_ptr<CBitmap> CBitmap::Copy() const {
    std::shared_ptr<CBitmap> copy = Create(m_width, m_height, m_scale);
    if (!copy)
        return nullptr;
    copy->m_mono = m_mono;
    copy->m_alpha = m_alpha;
    const CPixels from = GetPixels();
    for (int row = 0; row < from.height; ++row)
        std::copy_n(from.Row(row), from.width, copy->m_pixels.Row(row));
    return copy;
}

DIBSECTION CBitmap::Describe() const {
    DIBSECTION section{};
    const int bits = m_format ? m_format->bits : m_mono ? 1 : 32;
    // Without a format, rows are rounded up to 16 bits: 17 monochrome pixels take 4 bytes, 16 take
    // 2. The numbers describe the logical size, not the memory behind it.
    const size_t rowBytes = m_format ? m_format->GetRowBytes() : (size_t(m_width) * bits + 15) / 16 * 2;
    section.dsBm = {0,           m_width, m_height, static_cast<LONG>(rowBytes), 1, static_cast<WORD>(bits),
                    m_bits.get()};
    section.dsBmih = {sizeof(BITMAPINFOHEADER),
                      m_width,
                      m_height,
                      1,
                      static_cast<WORD>(bits),
                      BI_RGB,
                      static_cast<DWORD>(m_format ? m_format->GetImageBytes() : rowBytes * m_height),
                      0,
                      0,
                      0,
                      0};
    if (m_format) {
        // A negative height in this header means that the top row comes first; dsBm keeps the
        // positive one.
        if (m_format->topDown)
            section.dsBmih.biHeight = -m_height;
        std::copy_n(m_format->masks, 3, section.dsBitfields);
    }
    return section;
}

// Returns true when the alpha matters, with the colours multiplied by it afterwards. If all pixels
// are opaque nothing changes. If every alpha is zero, the picture is taken to have none and is
// made opaque. Otherwise one colour value above its alpha shows that the picture is not multiplied
// yet, and then all pixels are.
bool NormaliseAlpha(const CPixels& pixels) {
    uint32_t all = 0xFF000000, any = 0;
    bool multiplied = true;
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            const uint32_t pixel = pixels.Row(y)[x], alpha = pixel >> 24;
            all &= pixel;
            any |= pixel;
            multiplied = multiplied && (pixel >> 16 & 0xFF) <= alpha && (pixel >> 8 & 0xFF) <= alpha &&
                         (pixel & 0xFF) <= alpha;
        }
    if (all >> 24 == 0xFF)
        return false;
    const bool opaque = any >> 24 == 0;
    // Pixels that are multiplied already skip this pass; a second multiplication would darken
    // them.
    for (int y = 0; (opaque || !multiplied) && y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            uint32_t& pixel = pixels.Row(y)[x];
            if (opaque) {
                pixel |= 0xFF000000;
                continue;
            }
            const uint32_t alpha = pixel >> 24;
            const auto multiply = [&](int shift) {
                // Adding 127 rounds to the nearest value: 200 at alpha 128 gives 25727 / 255 =
                // 100.
                return ((pixel >> shift & 0xFF) * alpha + 127) / 255 << shift;
            };
            pixel = alpha << 24 | multiply(16) | multiply(8) | multiply(0);
        }
    return !opaque;
}

// The surface uses the pixels without copying them, so they have to outlive it. Cairo counts the
// stride in bytes, CPixels in pixels.
cairo_surface_t* CreateSharedSurface(const CPixels& pixels, cairo_format_t format) {
    return cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data), format,
                                               pixels.width, pixels.height,
                                               static_cast<int>(pixels.stride) * 4);
}

CPixels GetSurfacePixels(cairo_surface_t* image) {
    return {reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(image)),
            cairo_image_surface_get_width(image), cairo_image_surface_get_height(image),
            cairo_image_surface_get_stride(image) / 4};
}

cairo_surface_t* CreateCopiedSurface(const CPixels& pixels, cairo_format_t format) {
    cairo_surface_t* surface = cairo_image_surface_create(format, pixels.width, pixels.height);
    // Cairo returns an error surface, not null, when it fails; it has no data, so the copying is
    // skipped and the caller gets that surface.
    if (const CPixels copy = GetSurfacePixels(surface)) {
        for (int row = 0; row < pixels.height; ++row)
            std::copy_n(pixels.Row(row), pixels.width, copy.Row(row));
        // Cairo has to be told about pixels that were written without it.
        cairo_surface_mark_dirty(surface);
    }
    return surface;
}
