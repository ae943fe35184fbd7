/*
 * Combines a source picture, a brush and the pixels already there into a rectangle of a device
 * context, and answers the drawing calls built on that. A call finds its contexts and turns its
 * units into pixels; mirroring is passed on as a negative width or height of the source. The
 * raster operation becomes a truth table of 8 bits, which tells which of the three inputs are
 * read. CombineAll then chooses the way: row by row on the pixels, through cairo where a plain
 * copy needs smoothing, or as a finished picture for recordings and pages, which have no pixels.
 * Whatever painted reports its rectangle to Drawn.
 */
#include "platform/gdi/Blit.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>

#include "platform/gdi/Bitmap.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/PixelContext.h"

namespace {

// Each bit of a table is the result for one combination of pattern (4), source (2) and target (1).
// 0xCC has the bits set where the source is 1 and 0xF0 those where the pattern is 1, so these two
// are plain copies and need no CombineRow.
constexpr uint8_t kCopySource = 0xCC, kCopyPattern = 0xF0;
constexpr int kHatchSide = 8;

// Takes a place within one tile, so x and y go from 0 to 7. The falling line holds places like (3,
// 3), the rising one places like (2, 5). A hatch that is not listed is drawn as crossed diagonals.
bool IsOnHatch(int hatch, int x, int y) {
    const bool horizontal = y == kHatchSide / 2, vertical = x == kHatchSide / 2;
    const bool falling = x == y, rising = x + y == kHatchSide - 1;
    switch (hatch) {
        case HS_HORIZONTAL:
            return horizontal;
        case HS_VERTICAL:
            return vertical;
        case HS_FDIAGONAL:
            return falling;
        case HS_BDIAGONAL:
            return rising;
        case HS_CROSS:
            return horizontal || vertical;
        default:
            return falling || rising;
    }
}

// Which column (or row) of the source each device pixel of the target shows.
std::vector<int> MapPixels(int targetSize, int sourceStart, int sourceSize, int limit) {
    std::vector<int> map(targetSize);
    for (int i = 0; i < targetSize; ++i) {
        // Takes the source pixel under the middle of each target pixel, in 64 bits so that the
        // product does not overflow. From 2 to 4 pixels the steps are 0, 0, 1, 1; from 4 to 2 they
        // are 1 and 3.
        const int64_t step = (int64_t{2} * i + 1) * std::abs(int64_t{sourceSize}) / (int64_t{2} * targetSize);
        // With a negative size, sourceStart is the edge behind the last pixel. A start of 40
        // therefore reads 39 first and then goes down.
        const int64_t place = sourceSize < 0 ? sourceStart - 1 - step : sourceStart + step;
        // Places outside the source show its nearest edge pixel, so the maps never lead out of the
        // picture.
        map[i] = static_cast<int>(std::clamp<int64_t>(place, 0, limit - 1));
    }
    return map;
}

// Enlarged by whole numbers, or not at all: the pixels stay sharp.
bool IsWholeFactor(int target, int source) {
    // A mirrored source has a negative size, but only the factor counts here. From 4 pixels, 12 is
    // a whole factor, while 10 and 2 are not.
    source = std::abs(source);
    return source > 0 && target >= source && target % source == 0;
}

// The part of the target that an unstretched source covers with pixels that exist.
RECT GetCovered(const RECT& device, const CSource& source) {
    // With the target at 100 and source.left at -5, pixels exist only from 105 on. With
    // source.left at 20 and a picture 50 wide, they end at 100 + 50 - 20 = 130.
    return {std::max(device.left, device.left - source.left), std::max(device.top, device.top - source.top),
            std::min(device.right, device.left + source.pixels.width - source.left),
            std::min(device.bottom, device.top + source.pixels.height - source.top)};
}

// The taken part of a source, as pixels of its own.
struct CCopy {
    // The pixels of source point into this, so its size must not change after construction, and
    // source must not be used longer than the copy lives.
    std::vector<uint32_t> memory;
    CSource source;

    explicit CCopy(const CSource& from) : source(from) {
        // Sorting the two edges handles mirrored sources, and clamping leaves out what lies
        // outside the picture.
        const int left = std::clamp(std::min(from.left, from.left + from.width), 0, from.pixels.width);
        const int right = std::clamp(std::max(from.left, from.left + from.width), 0, from.pixels.width);
        const int top = std::clamp(std::min(from.top, from.top + from.height), 0, from.pixels.height);
        const int bottom = std::clamp(std::max(from.top, from.top + from.height), 0, from.pixels.height);
        source.pixels.width = right - left;
        source.pixels.height = bottom - top;
        source.pixels.stride = right - left;
        // The start is now counted from the copy, while width and height stay as asked, so the
        // stretching does not change. A left of -5 with width 20 keeps 15 columns and stays at -5;
        // a mirrored left of 40 with width -30 keeps columns 10 to 39 and becomes 30.
        source.left -= left;
        source.top -= top;
        memory.resize(size_t(right - left) * (bottom - top));
        for (int row = top; row < bottom; ++row)
            std::copy(from.pixels.Row(row) + left, from.pixels.Row(row) + right,
                      memory.begin() + size_t(row - top) * (right - left));
        source.pixels.data = memory.data();
    }
};

// Changes between two colours and all colours, where source and target differ in that.
void ConvertRow(const CDeviceContext& target, const CSource& source, uint32_t* row, int count) {
    // Between two contexts of the same kind the pixels are left as they are.
    if (source.mono == target.IsMono())
        return;
    if (source.mono) {
        // Black pixels of a two-colour source take the target's text colour and white ones its
        // background colour. The lowest bit is enough to tell them apart.
        const uint32_t ink = ToPixel(target.state.textColour), ground = ToPixel(target.state.backColour);
        std::transform(row, row + count, row, [=](uint32_t pixel) { return pixel & 1 ? ground : ink; });
    } else {
        // In the other direction, the background colour of the source context becomes white and
        // everything else black. Opacity takes no part in the comparison.
        const uint32_t ground = ToPixel(source.backColour) & 0xFFFFFF;
        std::transform(row, row + count, row, [=](uint32_t pixel) {
            return (pixel & 0xFFFFFF) == ground ? 0xFFFFFFFFu : 0xFF000000u;
        });
    }
}

void CombineDevicePixels(CDeviceContext& target, const RECT& rect, uint8_t table, const CBrush& brush,
                         const CSource* source) {
    const CPixels pixels = target.GetPixels();
    // The rectangle comes in the context's pixels; from here on, places count in pixels of the
    // surface, which can be finer.
    const RECT device = target.ToDevice(rect);
    const bool needsPattern = ReadsPattern(table);
    // A mirrored source counts as stretched too, since its negative size never equals that of the
    // target. It then goes through the maps, which know how to read backwards.
    const bool stretched = source && (source->width != device.right - device.left ||
                                      source->height != device.bottom - device.top);
    std::vector<int> columns, rows;
    RECT covered = device;
    if (stretched) {
        columns = MapPixels(device.right - device.left, source->left, source->width, source->pixels.width);
        rows = MapPixels(device.bottom - device.top, source->top, source->height, source->pixels.height);
    } else if (source) {
        // Without maps the source is read directly, so the target is cut down to where source
        // pixels exist. With maps every place is valid and the whole rectangle is covered.
        covered = GetCovered(device, *source);
    }
    const CTile tile = needsPattern ? MakeTile(target, brush) : CTile{};
    // A tile of one pixel is the same everywhere, so its row is filled once for each part of the
    // clip and not again for every line.
    const bool solid = tile.pixels.size() == 1;
    // Where patterns begin, in the surface.
    const RECT zero = target.ToDevice({target.state.brushOrigin.x, target.state.brushOrigin.y, 0, 0});

    std::vector<uint32_t> sourceRow, patternRow;
    // The source row has to be built anew when pixels are picked through the maps or change their
    // colours. Otherwise it is read in place.
    const bool converted = source && (stretched || source->mono != target.IsMono());
    const std::optional<CRegion> clip = target.GetClip();
    // Without a clip the rectangle itself is the only part.
    for (const RECT& part : clip ? clip->GetRects() : std::vector<RECT>{rect}) {
        RECT inside = target.ToDevice(part);
        const RECT all = pixels.GetRect();
        if (!IntersectRect(&inside, &inside, &covered) || !IntersectRect(&inside, &inside, &all))
            continue;
        // How far this part lies from the left edge of the whole rectangle; the maps and the
        // source are counted from there.
        const int count = inside.right - inside.left, column = inside.left - device.left;
        if (needsPattern)
            patternRow.assign(count, solid ? tile.pixels[0] : 0);
        if (converted)
            sourceRow.resize(count);
        for (int y = inside.top; y < inside.bottom; ++y) {
            uint32_t* row = pixels.Row(y) + inside.left;
            const uint32_t* from = nullptr;
            if (source) {
                from = source->pixels.Row(stretched ? rows[y - device.top] : source->top + y - device.top);
                if (!stretched)
                    from += source->left + column;
            }
            // Stretching comes first and the change of colours second, so only pixels that are
            // shown are converted.
            if (converted) {
                for (int i = 0; i < count; ++i)
                    sourceRow[i] = from[stretched ? columns[column + i] : i];
                ConvertRow(target, *source, sourceRow.data(), count);
                from = sourceRow.data();
            }
            if (needsPattern && !solid)
                for (int i = 0; i < count; ++i) {
                    // Counted from the brush origin and not from the rectangle, so the patterns of
                    // neighbouring fills join without a seam.
                    const uint32_t pixel = tile.Get(inside.left + i - zero.left, y - zero.top);
                    // A tile pixel of 0 is a gap, as between hatch lines without a background. The
                    // target's own pixel stands in for it, so a pattern copy leaves it unchanged.
                    patternRow[i] = pixel ? pixel : row[i];
                }
            // The source's upper 8 bits are copied only if they are opacity or the target has
            // none. Otherwise they are set to opaque, as they could hold anything. The source is
            // not null here when the table reads it, because CombineAll refuses that case.
            if (table == kCopyPattern) {
                std::copy_n(patternRow.begin(), count, row);
            } else if (table == kCopySource && (source->alpha || !target.HasAlpha())) {
                std::copy_n(from, count, row);
            } else if (table == kCopySource) {
                std::transform(from, from + count, row, [](uint32_t p) { return p | 0xFF000000; });
            } else {
                CombineRow(table, row, from, needsPattern ? patternRow.data() : nullptr, count);
            }
        }
    }
    target.Drawn(rect);
}

// Paints the source's part over a rectangle of the context's pixels.
void PaintSource(CDeviceContext& target, const RECT& rect, const CSource& source, double opacity,
                 bool alpha) {
    // A recording or page may accept an opaque picture of unchanged size through JoinPicture, and
    // then nothing else has to be painted.
    if (!alpha && opacity == 1 && !target.GetPixels() && rect.right - rect.left == source.width &&
        rect.bottom - rect.top == source.height &&
        target.JoinPicture(rect, source.pixels, source.left, source.top)) {
        target.Drawn(rect);
        return;
    }
    cairo_t* cairo = target.BeginCairo();
    // Drawing a picture costs memory by the size that it is stretched to. No page is as large as this.
    constexpr LONG kLargest = 100000;
    // A source without width or height would also lead to a division by zero in the scale below.
    if (!cairo || !source.width || !source.height || rect.right - rect.left > kLargest || rect.bottom - rect.top > kLargest)
        return;
    const cairo_format_t format = alpha ? CAIRO_FORMAT_ARGB32 : CAIRO_FORMAT_RGB24;
    // On pixels the drawing is done at once, so sharing is enough. A recording or page may read
    // the picture later, when the source's pixels are gone, and gets a copy.
    cairo_surface_t* picture = target.GetPixels() ? CreateSharedSurface(source.pixels, format)
                                                  : CreateCopiedSurface(source.pixels, format);
    const double width = rect.right - rect.left, height = rect.bottom - rect.top;
    cairo_save(cairo);
    // Painting fills everything within the clip, and the padding set below has no end, so the
    // rectangle must be the clip.
    cairo_rectangle(cairo, rect.left, rect.top, width, height);
    cairo_clip(cairo);
    cairo_translate(cairo, rect.left, rect.top);
    // From here on one unit is one source pixel, and the source is shifted so that its taken part
    // starts in the corner.
    cairo_scale(cairo, width / source.width, height / source.height);
    cairo_set_source_surface(cairo, picture, -source.left, -source.top);
    // At the edges, smoothing mixes in pixels from beyond the picture. Repeating the outermost
    // ones keeps the edges from turning transparent.
    cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD);
    // The factor is judged in device pixels. A source of 16 pixels drawn 16 wide at scale 2 covers
    // 32 of them, which is a factor of 2 and stays sharp unless HALFTONE asks for smoothing.
    const bool sharp = target.state.stretchMode != HALFTONE &&
                       IsWholeFactor((rect.right - rect.left) * target.GetScale(), source.width) &&
                       IsWholeFactor((rect.bottom - rect.top) * target.GetScale(), source.height);
    cairo_pattern_set_filter(cairo_get_source(cairo), sharp ? CAIRO_FILTER_NEAREST : CAIRO_FILTER_GOOD);
    cairo_paint_with_alpha(cairo, opacity);
    cairo_restore(cairo);
    cairo_set_source_rgb(cairo, 0, 0, 0);  // lets go of the picture before its pixels end
    // Finishing cuts a shared surface off from the pixels, which belong to the caller.
    cairo_surface_finish(picture);
    cairo_surface_destroy(picture);
    target.Drawn(rect);
}

// On a recording or a page: the result is worked out first, then painted.
bool CombineWithoutPixels(CDeviceContext& target, const RECT& rect, uint8_t table, const CBrush& brush,
                          const CSource* source) {
    // What has already been drawn cannot be read back here, so operations that need it fail.
    if (ReadsTarget(table))
        return false;
    const bool pattern = ReadsPattern(table);
    if (!source || !ReadsSource(table)) {
        cairo_t* cairo = target.BeginCairo();
        if (!cairo)
            return false;
        // A table that reads none of the inputs is all zeros or all ones, and so black or white.
        if (!pattern)
            cairo_set_source_rgb(cairo, table ? 1 : 0, table ? 1 : 0, table ? 1 : 0);
        else if (!SetBrushSource(cairo, target, brush))
            return true;
        cairo_rectangle(cairo, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
        cairo_fill(cairo);
        target.Drawn(rect);
        return true;
    }
    // Rows are converted and combined in place, which must not touch the pixels of the source
    // context.
    CCopy copy(*source);
    const CPixels& pixels = copy.source.pixels;
    const CTile tile = pattern ? MakeTile(target, brush) : CTile{};
    std::vector<uint32_t> patternRow(pixels.width);
    for (int y = 0; y < pixels.height; ++y) {
        ConvertRow(target, *source, pixels.Row(y), pixels.width);
        for (int x = 0; pattern && x < pixels.width; ++x)
            patternRow[x] = tile.Get(x, y);
        if (table != kCopySource) {
            // CombineRow writes into the row that held the source, so the source is read from a
            // copy. The row also stands in as the target, whose values do not matter because
            // tables that read it were refused above.
            const std::vector<uint32_t> from(pixels.Row(y), pixels.Row(y) + pixels.width);
            CombineRow(table, pixels.Row(y), from.data(), patternRow.data(), pixels.width);
        }
    }
    PaintSource(target, rect, copy.source, 1, false);
    return true;
}

bool CombineAll(CDeviceContext& target, const RECT& rect, DWORD rop, const CBrush& brush,
                const CSource* source) {
    const uint8_t table = GetTruthTable(rop);
    // Nothing to draw counts as success, and later steps can rely on sizes that are not zero.
    if (IsRectEmpty(&rect) || (source && (!source->width || !source->height)))
        return true;
    // The functions below use the source without asking whether it is there, so a table that reads
    // a missing one stops here.
    if (!source && ReadsSource(table))
        return false;
    if (!target.GetPixels())
        return CombineWithoutPixels(target, rect, table, brush, source);
    // Only a plain copy between contexts of all colours may be smoothed. Mixed colours would make
    // no sense to bitwise operations or to two-colour pictures.
    if (source && table == kCopySource && !source->mono && !target.IsMono()) {
        const RECT device = target.ToDevice(rect);
        const int width = device.right - device.left, height = device.bottom - device.top;
        const bool mirrored = source->width < 0 || source->height < 0;
        const bool sharp = IsWholeFactor(width, source->width) && IsWholeFactor(height, source->height);
        const bool same = width == source->width && height == source->height;
        // From 100 to 150 pixels is smoothed, from 100 to 200 only with HALFTONE. Mirrored copies
        // and those of equal size go row by row.
        if (!mirrored && !same && (!sharp || target.state.stretchMode == HALFTONE)) {
            PaintSource(target, rect, *source, 1, false);
            return true;
        }
    }
    CombineDevicePixels(target, rect, table, brush, source);
    return true;
}

// What a context offers as a source. Null pixels when it has none.
CSource GetSource(CDeviceContext& context, int x, int y, int width, int height) {
    CSource source;
    source.pixels = context.GetPixels();
    const CMapping mapping = context.GetMapping();
    // The corners are not put in order, so a mirroring mapping can give a negative width or
    // height, which is then read as a mirrored source.
    const POINT start = mapping.ToPixels(x, y), end = mapping.ToPixels(double(x) + width, double(y) + height);
    const RECT device = context.ToDevice({start.x, start.y, end.x, end.y});
    source.left = device.left;
    source.top = device.top;
    source.width = device.right - device.left;
    source.height = device.bottom - device.top;
    source.alpha = context.HasAlpha();
    source.mono = context.IsMono();
    // Needed when the pixels are turned into two colours: this is the colour that becomes white.
    source.backColour = context.state.backColour;
    return source;
}

// A rectangle of units that may be mirrored: answers it in order, and turns the source instead.
RECT GetTarget(const CDeviceContext& context, int x, int y, int width, int height, CSource* source) {
    const CMapping mapping = context.GetMapping();
    const POINT a = mapping.ToPixels(x, y), b = mapping.ToPixels(double(x) + width, double(y) + height);
    // The source must be filled in before. Left 10 and width 30 become 40 and -30; if the source
    // was mirrored already, 40 and -30 become 10 and 30, so that two mirrorings cancel out.
    if (source && b.x < a.x) {
        source->left += source->width;
        source->width = -source->width;
    }
    if (source && b.y < a.y) {
        source->top += source->height;
        source->height = -source->height;
    }
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

}  // namespace

CTile MakeTile(const CDeviceContext& context, const CBrush& brush) {
    if (brush.style == BS_HATCHED) {
        const int scale = context.GetScale(), side = kHatchSide * scale;
        // 0 marks the gaps between the lines as see-through when the background is not to be
        // painted.
        const uint32_t ground = context.state.backMode == OPAQUE ? ToPixel(context.state.backColour) : 0;
        CTile tile{side, side, std::vector<uint32_t>(size_t(side) * side, ground)};
        // Dividing by the scale makes the lines as thick as a logical pixel. At scale 2, the
        // vertical line lies in columns 8 and 9.
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x)
                if (IsOnHatch(brush.hatch, x / scale, y / scale))
                    tile.pixels[size_t(y) * side + x] = ToPixel(brush.colour);
        return tile;
    }
    if (brush.style == BS_PATTERN && brush.pattern) {
        const CBitmap& pattern = *brush.pattern;
        const CPixels pixels = pattern.GetPixels();
        const int scale = context.GetScale();
        CTile tile{pattern.GetWidth() * scale, pattern.GetHeight() * scale, {}};
        // Brings the pattern from its own scale to that of the context. A pattern 8 wide at scale
        // 1 gives 16 columns at scale 2, each pixel twice.
        const std::vector<int> columns = MapPixels(tile.width, 0, pixels.width, pixels.width);
        const std::vector<int> rows = MapPixels(tile.height, 0, pixels.height, pixels.height);
        tile.pixels.reserve(size_t(tile.width) * tile.height);
        for (const int row : rows)
            for (const int column : columns) {
                // Two-colour patterns take the context's colours at the time of drawing. Others
                // are made opaque, so that none of their pixels is 0 and taken for a gap.
                const uint32_t pixel = pixels.Row(row)[column];
                tile.pixels.push_back(!pattern.IsMono() ? pixel | 0xFF000000u
                                      : pixel & 1       ? ToPixel(context.state.backColour)
                                                        : ToPixel(context.state.textColour));
            }
        return tile;
    }
    // Every other brush, including a pattern brush without a picture, is a single pixel, which
    // callers recognise as a solid colour.
    return {1, 1, {ToPixel(GetBrushColour(context, brush))}};
}

bool SetBrushSource(cairo_t* cairo, const CDeviceContext& context, const CBrush& brush) {
    // False tells the caller that there is nothing to paint, not that something failed.
    if (brush.style == BS_NULL)
        return false;
    if (brush.style == BS_SOLID) {
        const COLORREF colour = GetBrushColour(context, brush);
        cairo_set_source_rgb(cairo, GetRValue(colour) / 255.0, GetGValue(colour) / 255.0,
                             GetBValue(colour) / 255.0);
        return true;
    }
    CTile tile = MakeTile(context, brush);
    // The tile ends with this function while cairo still holds the pattern, so the surface needs a
    // copy of the pixels.
    cairo_surface_t* picture =
        CreateCopiedSurface({tile.pixels.data(), tile.width, tile.height, tile.width}, CAIRO_FORMAT_ARGB32);
    cairo_pattern_t* pattern = cairo_pattern_create_for_surface(picture);
    const double scale = context.GetScale();
    cairo_matrix_t matrix;
    // The matrix leads from the context's pixels to those of the tile. At scale 2 with the origin
    // at 5, place 7 shows tile column 7 * 2 - 5 * 2 = 4.
    cairo_matrix_init(&matrix, scale, 0, 0, scale, -context.state.brushOrigin.x * scale,
                      -context.state.brushOrigin.y * scale);
    cairo_pattern_set_matrix(pattern, &matrix);
    cairo_pattern_set_extend(pattern, CAIRO_EXTEND_REPEAT);
    cairo_pattern_set_filter(pattern, CAIRO_FILTER_NEAREST);
    cairo_set_source(cairo, pattern);
    // The context holds its own reference to the pattern, and the pattern one to the picture, so
    // both can be let go here.
    cairo_pattern_destroy(pattern);
    cairo_surface_destroy(picture);
    return true;
}

bool Combine(CDeviceContext& target, const RECT& rect, DWORD rop, const CSource* source) {
    // What lies in the same pixels is read as it was before.
    if (source && target.GetPixels() && source->pixels.data == target.GetPixels().data) {
        // Copied only when both share the same pixels; otherwise rows written early could be read
        // again as source further on. The selected brush must exist in either case, even if the
        // operation does not read it.
        const CCopy copy(*source);
        return CombineAll(target, rect, rop, *target.state.brush.object, &copy.source);
    }
    return CombineAll(target, rect, rop, *target.state.brush.object, source);
}

bool CombineWithBrush(CDeviceContext& target, const RECT& rect, DWORD rop, const CBrush& brush) {
    // An empty brush draws nothing and still succeeds.
    return brush.style == BS_NULL || CombineAll(target, rect, rop, brush, nullptr);
}

void DrawAlpha(CDeviceContext& target, const RECT& rect, const CSource& source, double opacity) {
    PaintSource(target, rect, source, opacity, source.alpha);
}

void DrawPicture(CDeviceContext& target, const RECT& units, const CBitmap& picture, double opacity) {
    const CPixels pixels = picture.GetPixels();
    // The source is measured in the picture's own pixels and the target in units, so a bitmap of a
    // higher scale is fitted into the same place.
    CSource source{pixels, 0, 0, pixels.width, pixels.height};
    source.alpha = picture.HasAlpha();
    DrawAlpha(target, target.GetMapping().ToPixels(units), source, opacity);
}

BOOL PatBlt(HDC dc, int x, int y, int width, int height, DWORD rop) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    return context && Combine(*context, GetTarget(*context, x, y, width, height, nullptr), rop, nullptr);
}

BOOL BitBlt(HDC dc, int x, int y, int width, int height, HDC from, int xSource, int ySource, DWORD rop) {
    // Both sizes are the same in units, but the pixels can still be stretched when the two
    // contexts differ in mapping or scale.
    return StretchBlt(dc, x, y, width, height, from, xSource, ySource, width, height, rop);
}

BOOL StretchBlt(HDC dc, int x, int y, int width, int height, HDC from, int xSource, int ySource,
                int sourceWidth, int sourceHeight, DWORD rop) {
    // Operations that do not read a source work without a second context, so from may be null for
    // them.
    if (!ReadsSource(GetTruthTable(rop)))
        return PatBlt(dc, x, y, width, height, rop);
    const std::shared_ptr<CDeviceContext> context = FindContext(dc), other = FindContext(from);
    if (!context || !other)
        return FALSE;
    CSource source = GetSource(*other, xSource, ySource, sourceWidth, sourceHeight);
    if (!source.pixels)
        return FALSE;
    // GetTarget may turn the source around, so it has to run before the source is used.
    const RECT rect = GetTarget(*context, x, y, width, height, &source);
    return Combine(*context, rect, rop, &source);
}

BOOL AlphaBlend(HDC dc, int x, int y, int width, int height, HDC from, int xSource, int ySource,
                int sourceWidth, int sourceHeight, BLENDFUNCTION blend) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc), other = FindContext(from);
    if (!context || !other || blend.BlendOp != AC_SRC_OVER || width < 0 || height < 0)
        return FALSE;
    CSource source = GetSource(*other, xSource, ySource, sourceWidth, sourceHeight);
    if (!source.pixels || source.width < 0 || source.height < 0)
        return FALSE;
    // Opacity of single pixels counts only if the source has it and the caller asks for it. The
    // constant opacity applies in both cases.
    source.alpha = source.alpha && (blend.AlphaFormat & AC_SRC_ALPHA);
    DrawAlpha(*context, GetTarget(*context, x, y, width, height, nullptr), source,
              blend.SourceConstantAlpha / 255.0);
    return TRUE;
}

BOOL TransparentBlt(HDC dc, int x, int y, int width, int height, HDC from, int xSource, int ySource,
                    int sourceWidth, int sourceHeight, COLORREF transparent) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc), other = FindContext(from);
    if (!context || !other)
        return FALSE;
    const CSource source = GetSource(*other, xSource, ySource, sourceWidth, sourceHeight);
    if (!source.pixels || source.width <= 0 || source.height <= 0)
        return FALSE;
    // The key colour is cleared in a copy, so the source context keeps its pixels.
    CCopy copy(source);
    const uint32_t key = ToPixel(transparent) & 0xFFFFFF;
    // Pixels of the key colour become 0, fully transparent, and all others opaque. The comparison
    // leaves out the upper 8 bits.
    for (uint32_t& pixel : copy.memory)
        pixel = (pixel & 0xFFFFFF) == key ? 0 : pixel | 0xFF000000u;
    // Without this the upper 8 bits would be ignored and the key colour would show as black.
    copy.source.alpha = true;
    DrawAlpha(*context, GetTarget(*context, x, y, width, height, nullptr), copy.source, 1);
    return TRUE;
}

BOOL DrawBitmap(HDC dc, int x, int y, HBITMAP handle) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const std::shared_ptr<CBitmap> bitmap = FindGdi<CBitmap>(handle);
    if (!context || !bitmap)
        return FALSE;
    // The size is that in logical pixels, so a bitmap takes the same room in units whatever its
    // scale.
    const RECT units{x, y, x + bitmap->GetWidth(), y + bitmap->GetHeight()};
    DrawPicture(*context, units, *bitmap, 1);
    return TRUE;
}
