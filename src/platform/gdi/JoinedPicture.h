// Large pictures come in tiles. On a page or in a recording each tile would be a picture of its own, and fine lines
// would show between them; so neighbours are put together first and become one.
#pragma once

#include <cairo.h>

#include <memory>

#include "platform/gdi/Raster.h"
#include "platform/gdi/Region.h"

class CJoinedPicture {
public:
    // What the tiles lie on, in pixels of the context.
    CJoinedPicture(int width, int height);
    ~CJoinedPicture();

    // False when the tile does not lie inside.
    bool Add(const RECT& place, const CPixels& tile, int left, int top);
    // cairo counts in pixels of the context.
    void Paint(cairo_t* cairo) const;

private:
    struct CFree {
        void operator()(uint32_t* memory) const;
    };
    const int m_width, m_height;
    std::unique_ptr<uint32_t, CFree> m_memory;  // 0 where there is no tile
    CRegion m_covered;
};
