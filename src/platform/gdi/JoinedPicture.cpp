/*
 * Gathers picture tiles in one pixel buffer as large as the context and later draws them as a
 * single picture. Add copies a tile to its place and notes the area in a region; Paint takes the
 * bounds of that region, so it draws nothing while no tile has been added.
 */
#include "platform/gdi/JoinedPicture.h"

#include <algorithm>
#include <cstdlib>

#include "platform/gdi/Bitmap.h"

void CJoinedPicture::CFree::operator()(uint32_t* memory) const {
    std::free(memory);
}

CJoinedPicture::CJoinedPicture(int width, int height)
    : m_width(width),
      m_height(height),
      // Only the parts that are used take real memory.
      m_memory(static_cast<uint32_t*>(std::calloc(size_t(std::max(width, 0)) * std::max(height, 0), 4))) {}

CJoinedPicture::~CJoinedPicture() = default;

bool CJoinedPicture::Add(const RECT& place, const CPixels& tile, int left, int top) {
    const int width = place.right - place.left, height = place.bottom - place.top;
    if (!m_memory || place.left < 0 || place.top < 0 || place.right > m_width || place.bottom > m_height ||
        left < 0 || top < 0 || left + width > tile.width || top + height > tile.height)
        return false;
    for (int row = 0; row < height; ++row) {
        const uint32_t* from = tile.Row(top + row) + left;
        // Opacity is forced to 0xFF because 0 means no tile here: a black pixel 0x00000000 is
        // stored as 0xFF000000.
        std::transform(from, from + width, m_memory.get() + size_t(place.top + row) * m_width + place.left,
                       [](uint32_t pixel) { return pixel | 0xFF000000; });
    }
    m_covered.Add(place);
    return true;
}

void CJoinedPicture::Paint(cairo_t* cairo) const {
    const RECT box = m_covered.GetBounds();
    if (IsRectEmpty(&box))
        return;
    const CPixels pixels{m_memory.get() + size_t(box.top) * m_width + box.left, box.right - box.left,
                         box.bottom - box.top, m_width};
    // A single rectangle fills its own bounds, so opacity can be ignored. Several may leave gaps,
    // which stay transparent only in ARGB32.
    const bool whole = m_covered.GetRectCount() == 1;
    cairo_surface_t* picture = CreateCopiedSurface(pixels, whole ? CAIRO_FORMAT_RGB24 : CAIRO_FORMAT_ARGB32);
    cairo_set_source_surface(cairo, picture, box.left, box.top);
    cairo_rectangle(cairo, box.left, box.top, pixels.width, pixels.height);
    cairo_fill(cairo);
    cairo_set_source_rgb(cairo, 0, 0, 0);
    cairo_surface_destroy(picture);
}
