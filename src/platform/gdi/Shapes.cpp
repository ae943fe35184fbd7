// Lines, rectangles and curves: outlines with the pen, insides with the brush.
#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/gdi/Blit.h"

namespace {

// By cairo's default miter limit of 10, the corner of a line one pixel wide reaches at most 5
// pixels from its path, so 6 covers it.
constexpr double kWidestPen = 10000, kSharpestCorner = 6;  // in pixels

struct CPoint {
    double x, y;
};

// One shape on a context. Places are given in units; cairo counts in the context's pixels.
class CShape {
public:
    // Callers must test the shape before they use it: without a context, m_cairo stays null and
    // the other methods would fail. The usual order is to build a path on GetCairo, then Fill,
    // then Stroke, so that the outline lies over the inside. Both keep the path. What they touch
    // is reported when the shape goes out of scope.
    explicit CShape(HDC dc) : m_context(FindContext(dc)) {
        if (!m_context)
            return;
        m_cairo = m_context->BeginCairo();
        m_mapping = m_context->GetMapping();
        const CPen& pen = *m_context->state.pen.object;
        // Only the horizontal factor counts for the width. A pen of 3 at factor 0.5 gives 1.5 and
        // so 2 pixels; a pen of 0 still draws one pixel.
        m_penWidth = std::clamp(std::round(pen.width * std::abs(m_mapping.xFactor)), 1.0, kWidestPen);
        m_hasPen = pen.style != PS_NULL;
        // Half the pen, by which the path moves inwards so that the outline stays within the
        // frame: 2 pixels for a pen of 5.
        m_inset = pen.style == PS_INSIDEFRAME ? std::floor(m_penWidth / 2) : 0;
        // The middle of the pen: through the middle of pixels when its width is odd.
        m_middle = std::fmod(m_penWidth, 2) == 1 ? 0.5 : 0;
    }
    explicit operator bool() const { return m_cairo != nullptr; }
    cairo_t* GetCairo() const { return m_cairo; }
    CDeviceContext& GetContext() const { return *m_context; }
    bool HasPen() const { return m_hasPen; }

    CPoint ToPixels(double x, double y) const {
        // The limit keeps far places within a range that can still be turned into whole numbers
        // later.
        const auto limit = [](double value) { return std::clamp<double>(value, -kFarthest, kFarthest); };
        const CPoint exact{limit(x * m_mapping.xFactor + m_mapping.dx),
                           limit(y * m_mapping.yFactor + m_mapping.dy)};
        // Whole pixels keep edges sharp; an exact context keeps the fractions.
        return m_context->IsExact() ? exact : CPoint{std::round(exact.x), std::round(exact.y)};
    }
    // Where the pen goes for a point.
    CPoint ToPath(POINT point) const {
        const CPoint pixels = ToPixels(point.x, point.y);
        // A pen of 1 at pixel 10 runs along 10.5 and fills just that pixel. A pen of 2 runs along
        // 10 and covers pixels 9 and 10.
        return {pixels.x + m_middle, pixels.y + m_middle};
    }
    // The path of the pen inside a rectangle, whose right and bottom edge stay free.
    struct CBox {
        double left, top, width, height;
    };
    // The corners may come in any order. From 0 to 10 with a pen of 1, the path runs from 0.5 to
    // 9.5 and the outline covers pixels 0 to 9. Without a pen the box goes from 0 to 9.
    CBox ToBox(int left, int top, int right, int bottom) const {
        const CPoint a = ToPixels(left, top), b = ToPixels(right, bottom);
        // One pixel less: the right and the bottom edge are outside.
        const CBox box{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x) - 1,
                       std::abs(b.y - a.y) - 1};
        const double inset = m_hasPen ? m_middle + m_inset : 0;
        // With PS_INSIDEFRAME and a pen of 5, the same 0 to 10 gives a path from 2.5 to 7.5, whose
        // outline again covers 0 to 10. When the pen leaves no room, the size stops at 0.
        return {box.left + inset, box.top + inset, std::max(0.0, box.width - 2 * m_inset),
                std::max(0.0, box.height - 2 * m_inset)};
    }

    void Fill() {
        const CBrush& brush = *m_context->state.brush.object;
        // Set on the context itself, because CombineMask copies the rule from there.
        cairo_set_fill_rule(m_cairo, m_context->state.polyFillMode == WINDING ? CAIRO_FILL_RULE_WINDING
                                                                              : CAIRO_FILL_RULE_EVEN_ODD);
        if (brush.style == BS_NULL)
            return;
        // Marked before drawing, while the path is certain to be there. Other modes than
        // R2_COPYPEN need the old pixels and go through CombineMask.
        Mark(false);
        if (m_context->state.rop2 != R2_COPYPEN)
            CombineMask(GetBrushColour(*m_context, brush), false);
        else if (SetBrushSource(m_cairo, *m_context, brush))
            cairo_fill_preserve(m_cairo);
    }
    void Stroke() {
        if (!m_hasPen)
            return;
        const CPen& pen = *m_context->state.pen.object;
        // Width, join and cap are set before the branch for other modes, since CombineMask takes
        // them over from this context.
        cairo_set_line_width(m_cairo, m_penWidth);
        cairo_set_line_join(m_cairo, m_penWidth > 1 ? CAIRO_LINE_JOIN_ROUND : CAIRO_LINE_JOIN_MITER);
        cairo_set_line_cap(m_cairo, m_penWidth > 1 ? CAIRO_LINE_CAP_ROUND : CAIRO_LINE_CAP_BUTT);
        Mark(true);
        if (m_context->state.rop2 != R2_COPYPEN) {
            CombineMask(GetPenColour(*m_context), true);
            return;
        }
        // The style is the index, from PS_SOLID at 0 to PS_DASHDOTDOT at 4, so the order must
        // stay. Lengths alternate between line and gap: 9, 3, 2, 3 is a dash of 9, a gap of 3, a
        // dot of 2 and a gap of 3.
        static const std::vector<double> dashes[] = {{}, {9, 3}, {2, 2}, {9, 3, 2, 3}, {9, 3, 2, 3, 2, 3}};
        const bool dashed = pen.style >= PS_DASH && pen.style <= PS_DASHDOTDOT && m_penWidth == 1 && CanBeDashed();
        // An opaque background shows in the gaps: a full line in that colour goes below the
        // dashes. Otherwise the gaps leave what was there.
        if (dashed && m_context->state.backMode == OPAQUE) {
            SetColour(m_context->state.backColour);
            cairo_stroke_preserve(m_cairo);
        }
        if (dashed)
            cairo_set_dash(m_cairo, dashes[pen.style].data(), static_cast<int>(dashes[pen.style].size()), 0);
        SetColour(GetPenColour(*m_context));
        cairo_stroke_preserve(m_cairo);
        // The cairo context belongs to the device context and outlives this shape, so the dashes
        // must not stay behind for the next one.
        cairo_set_dash(m_cairo, nullptr, 0, 0);
    }

    // Every dash takes memory, and a stored picture may hold lines of any length. Nobody sees the gaps of such a one.
    bool CanBeDashed() const {
        constexpr double kLongest = 1e5;  // pixels
        double length = 0;
        CPoint last{};
        // Curves arrive here as short straight pieces, so adding up distances is enough. A line
        // from 0, 0 to 300, 400 adds 500.
        cairo_path_t* const path = cairo_copy_path_flat(m_cairo);
        // The length in a header counts the header too. An entry below 2 has no point: it closes a
        // figure, and that closing side is not added.
        for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
            if (path->data[i].header.length < 2)
                continue;
            const CPoint point{path->data[i + 1].point.x, path->data[i + 1].point.y};
            // A move sets the place from which the next piece is measured, but adds no length
            // itself.
            if (path->data[i].header.type == CAIRO_PATH_LINE_TO)
                length += std::hypot(point.x - last.x, point.y - last.y);
            last = point;
        }
        cairo_path_destroy(path);
        return length < kLongest;
    }

    // An open line. It begins with its first pixel and ends before its last one.
    void AddLine(const POINT* points, int count) const {
        for (int i = 0; i < count; ++i) {
            CPoint point = ToPath(points[i]);
            // Thin lines have flat ends, so both ends move back by half a pixel against the
            // direction of the line. From 0, 0 to 10, 0 the path goes from 0 to 10 instead of 0.5
            // to 10.5, and covers pixels 0 to 9. Wider pens have round ends and stay as they are.
            if (m_penWidth == 1 && count > 1 && (i == 0 || i == count - 1)) {
                const CPoint other = ToPath(points[i == 0 ? 1 : i - 1]);
                const double sign = i == 0 ? 1 : -1;
                const double dx = (other.x - point.x) * sign, dy = (other.y - point.y) * sign;
                // The longer of the two distances, so that the move is exactly half a pixel along
                // the main direction, also on a diagonal.
                const double length = std::max(std::abs(dx), std::abs(dy));
                // Two equal points have no direction, and dividing by 0 must not happen.
                if (length > 0) {
                    point.x -= dx / length / 2;
                    point.y -= dy / length / 2;
                }
            }
            // Without a current point cairo takes the first call as a move, so no cairo_move_to is
            // needed.
            cairo_line_to(m_cairo, point.x, point.y);
        }
    }

private:
    void SetColour(COLORREF colour) const {
        cairo_set_source_rgb(m_cairo, GetRValue(colour) / 255.0, GetGValue(colour) / 255.0,
                             GetBValue(colour) / 255.0);
    }
    // Collects the area for the destructor, so that an inside and its outline are reported as one
    // rectangle.
    void Mark(bool stroke) const {
        const RECT bounds = GetBounds(stroke);
        if (!IsRectEmpty(&bounds))
            m_changed = IsRectEmpty(&m_changed) ? bounds : Union(m_changed, bounds);
    }
    static RECT Union(const RECT& a, const RECT& b) {
        RECT both;
        UnionRect(&both, &a, &b);
        return both;
    }
    RECT GetBounds(bool stroke) const {
        double x1, y1, x2, y2;
        // These extents ignore the width of the pen, which is why it is added below. A path from
        // 10.5 to 20.5 with a reach of 6 gives 4 to 27, rounded outwards.
        cairo_path_extents(m_cairo, &x1, &y1, &x2, &y2);
        // The pen reaches over its path, the thin one most where lines meet at a small angle.
        const double over = stroke ? std::max(m_penWidth, kSharpestCorner) : 0;
        // Limited before the cast: a double that does not fit into LONG has no defined result.
        const auto limit = [](double value) {
            return static_cast<LONG>(std::clamp<double>(value, -kFarthest, kFarthest));
        };
        return {limit(std::floor(x1 - over)), limit(std::floor(y1 - over)), limit(std::ceil(x2 + over)),
                limit(std::ceil(y2 + over))};
    }

    // Mixes the shape with what is there: drawn as a mask first, then through the raster routine.
    void CombineMask(COLORREF colour, bool stroke) const {
        const CPixels pixels = m_context->GetPixels();
        const std::optional<CRegion> clip = m_context->GetClip();
        RECT bounds = GetBounds(stroke);
        const RECT limits = clip ? clip->GetBounds() : bounds;
        // Cutting to the clip first keeps the mask small, even for a shape far larger than the
        // visible part.
        if (!pixels || !clip || !IntersectRect(&bounds, &bounds, &limits))
            return;
        const int scale = m_context->GetScale();
        // The bounds count in the context's pixels, the mask in those of the device: 10 wide at
        // scale 2 makes 20.
        const int width = (bounds.right - bounds.left) * scale, height = (bounds.bottom - bounds.top) * scale;
        cairo_surface_t* mask = cairo_image_surface_create(CAIRO_FORMAT_A8, width, height);
        cairo_t* cairo = cairo_create(mask);
        // cairo applies the later call first: a place is moved by the corner of the bounds, then
        // scaled. The corner therefore lands on 0, 0 of the mask.
        cairo_scale(cairo, scale, scale);
        cairo_translate(cairo, -bounds.left, -bounds.top);
        // The copied path is in user coordinates, so the matrix of the mask applies to it when it
        // is appended.
        cairo_path_t* path = cairo_copy_path(m_cairo);
        cairo_append_path(cairo, path);
        cairo_path_destroy(path);
        // A raster code cannot be applied by half, so a pixel is either in the mask or not.
        cairo_set_antialias(cairo, CAIRO_ANTIALIAS_NONE);
        cairo_set_fill_rule(cairo, cairo_get_fill_rule(m_cairo));
        cairo_set_line_width(cairo, cairo_get_line_width(m_cairo));
        cairo_set_line_join(cairo, cairo_get_line_join(m_cairo));
        cairo_set_line_cap(cairo, cairo_get_line_cap(m_cairo));
        stroke ? cairo_stroke(cairo) : cairo_fill(cairo);
        cairo_destroy(cairo);
        // cairo requires this before the bytes are read directly.
        cairo_surface_flush(mask);

        // The mode's table has bit 2 * pen + target; the pen is a pattern to the raster routine.
        const int mode = m_context->state.rop2 - 1;
        // The modes count from 1, so mode - 1 is a table of four bits. It is spread over eight,
        // with the same result for both values of the source. R2_XORPEN is 7: 6 is binary 0110,
        // and the loop makes 0x5A of it, pattern XOR target.
        uint8_t table = 0;
        for (int bit = 0; bit < 8; ++bit)
            table |= (mode >> ((bit >> 2) * 2 + (bit & 1)) & 1) << bit;
        const uint32_t pen = ToPixel(colour);
        const unsigned char* data = cairo_image_surface_get_data(mask);
        const int stride = cairo_image_surface_get_stride(mask);
        const RECT origin = m_context->ToDevice(bounds);
        // As the parts do not overlap, a pixel is combined once; a second XOR would undo the
        // first.
        for (const RECT& part : clip->GetRects()) {
            RECT inside = m_context->ToDevice(part);
            const RECT all = pixels.GetRect();
            // The first cut keeps x and y inside the mask, the second inside the pixels of the
            // context.
            if (!IntersectRect(&inside, &inside, &origin) || !IntersectRect(&inside, &inside, &all))
                continue;
            // The mask begins at the corner of origin, so that is subtracted to find its byte. The
            // source may be null because the table does not depend on it.
            for (int y = inside.top; y < inside.bottom; ++y)
                for (int x = inside.left; x < inside.right; ++x)
                    if (data[size_t(y - origin.top) * stride + x - origin.left])
                        CombineRow(table, pixels.Row(y) + x, nullptr, &pen, 1);
        }
        cairo_surface_destroy(mask);
    }

    std::shared_ptr<CDeviceContext> m_context;
    cairo_t* m_cairo = nullptr;
    CMapping m_mapping;
    double m_penWidth = 1, m_middle = 0.5, m_inset = 0;
    bool m_hasPen = true;
    mutable RECT m_changed{};

public:
    // Reports once, after all drawing on the shape. A function that returns before Fill or Stroke
    // has marked nothing and so reports nothing.
    ~CShape() {
        if (m_context && !IsRectEmpty(&m_changed))
            m_context->Drawn(m_changed);
    }
    CShape(const CShape&) = delete;
    CShape& operator=(const CShape&) = delete;
};

// Adds a piece of an ellipse to the path, from one angle down to the other, which is anticlockwise
// on the screen because y grows downwards. If the path already has a current point, cairo joins it
// to the start of the arc with a straight line; RoundRect and the pie build on that.
void AddEllipse(cairo_t* cairo, const CShape::CBox& box, double from, double to) {
    // A scale of 0 cannot be inverted and would put the cairo context into an error state for
    // good.
    if (box.width <= 0 || box.height <= 0)
        return;
    cairo_save(cairo);
    cairo_translate(cairo, box.left + box.width / 2, box.top + box.height / 2);
    cairo_scale(cairo, box.width / 2, box.height / 2);
    cairo_arc_negative(cairo, 0, 0, 1, from, to);
    // The path stays, but the scale must go before the stroke, or the pen would be stretched with
    // the ellipse.
    cairo_restore(cairo);
}

enum class EArc { Open, Chord, Pie };

// The start and the end need not lie on the ellipse: just their direction from the middle counts.
// The arc runs anticlockwise between them. A box without room draws nothing, yet succeeds.
BOOL DrawArc(HDC dc, const RECT& rect, POINT start, POINT end, EArc kind) {
    CShape shape(dc);
    if (!shape)
        return FALSE;
    const CShape::CBox box = shape.ToBox(rect.left, rect.top, rect.right, rect.bottom);
    if (box.width <= 0 || box.height <= 0)
        return TRUE;
    // The rays are straight lines: their middle goes through whole pixels.
    const double x = std::floor(box.left + box.width / 2) + 0.5,
                 y = std::floor(box.top + box.height / 2) + 0.5;
    // Dividing by the size of the box turns the place into an angle on the circle that AddEllipse
    // stretches. In a box of 200 x 100, a point 100 to the right and 50 above the middle gives
    // -0.5 and 0.5, so -45 degrees.
    const auto angle = [&](POINT point) {
        const CPoint to = shape.ToPixels(point.x, point.y);
        return std::atan2((to.y - y) / box.height, (to.x - x) / box.width);
    };
    double from = angle(start), to = angle(end);
    // Equal angles would give an arc of no length. When the end is the greater angle, cairo itself
    // takes off full turns until it is below the start.
    if (from == to)
        to -= 2 * M_PI;  // the whole ellipse
    cairo_t* cairo = shape.GetCairo();
    // Starting in the middle makes cairo draw the first ray to the arc; closing the path draws the
    // second one back. A chord has no such start, so closing joins its two ends.
    if (kind == EArc::Pie)
        cairo_move_to(cairo, x, y);
    AddEllipse(cairo, box, from, to);
    if (kind != EArc::Open) {
        cairo_close_path(cairo);
        shape.Fill();
    }
    shape.Stroke();
    return TRUE;
}

}  // namespace

BOOL LineTo(HDC dc, int x, int y) {
    const POINT end{x, y};
    return PolylineTo(dc, &end, 1);
}

// Draws from the current position and moves it to the last point, but just when drawing has
// worked. That last pixel stays free, so a following line can begin with it and no pixel is drawn
// twice at the joint.
BOOL PolylineTo(HDC dc, const POINT* points, int count) {
    POINT start;
    if (!points || count < 1 || !GetCurrentPositionEx(dc, &start))
        return FALSE;
    std::vector<POINT> all{start};
    all.insert(all.end(), points, points + count);
    return Polyline(dc, all.data(), static_cast<int>(all.size())) &&
           MoveToEx(dc, all.back().x, all.back().y, nullptr);
}

BOOL Polyline(HDC dc, const POINT* points, int count) {
    CShape shape(dc);
    if (!shape || !points || count < 2)
        return FALSE;
    shape.AddLine(points, count);
    shape.Stroke();
    return TRUE;
}

BOOL Polygon(HDC dc, const POINT* points, int count) {
    return PolyPolygon(dc, points, &count, 1);
}

// The points of the polygons follow one another in one array: counts of 3 and 4 read seven points.
// All become one path, so with the alternate rule a polygon inside another one makes a hole.
BOOL PolyPolygon(HDC dc, const POINT* points, const int* counts, int polygons) {
    CShape shape(dc);
    if (!shape || !points || !counts)
        return FALSE;
    for (int polygon = 0; polygon < polygons; ++polygon) {
        // Nothing has been drawn yet at this point, since filling waits for the last polygon.
        if (counts[polygon] < 2)
            return FALSE;
        // Without this the first point would be joined to the polygon before.
        cairo_new_sub_path(shape.GetCairo());
        for (int i = 0; i < counts[polygon]; ++i) {
            const CPoint point = shape.ToPath(*points++);
            cairo_line_to(shape.GetCairo(), point.x, point.y);
        }
        cairo_close_path(shape.GetCairo());
    }
    shape.Fill();
    shape.Stroke();
    return TRUE;
}

BOOL PolyBezier(HDC dc, const POINT* points, DWORD count) {
    CShape shape(dc);
    // One start and three points for each curve, two to steer and one to end: 4, 7 or 10 points
    // are right, 6 are not. The end of a curve is the start of the next.
    if (!shape || !points || count < 4 || count % 3 != 1)
        return FALSE;
    const CPoint start = shape.ToPath(points[0]);
    cairo_move_to(shape.GetCairo(), start.x, start.y);
    for (DWORD i = 1; i + 2 < count; i += 3) {
        const CPoint a = shape.ToPath(points[i]), b = shape.ToPath(points[i + 1]),
                     c = shape.ToPath(points[i + 2]);
        cairo_curve_to(shape.GetCairo(), a.x, a.y, b.x, b.y, c.x, c.y);
    }
    shape.Stroke();
    return TRUE;
}

BOOL Rectangle(HDC dc, int left, int top, int right, int bottom) {
    CShape shape(dc);
    if (!shape)
        return FALSE;
    const CShape::CBox box = shape.ToBox(left, top, right, bottom);
    cairo_rectangle(shape.GetCairo(), box.left, box.top, box.width, box.height);
    shape.Fill();
    shape.Stroke();
    return TRUE;
}

BOOL RoundRect(HDC dc, int left, int top, int right, int bottom, int cornerWidth, int cornerHeight) {
    CShape shape(dc);
    if (!shape)
        return FALSE;
    const CShape::CBox box = shape.ToBox(left, top, right, bottom);
    const CMapping mapping = shape.GetContext().GetMapping();
    // The size given is that of the whole corner ellipse, so the radius is half of it. It can be
    // no larger than the box; at that size the corners meet and the result is an ellipse.
    const double width = std::min(std::abs(cornerWidth * mapping.xFactor), box.width);
    const double height = std::min(std::abs(cornerHeight * mapping.yFactor), box.height);
    // Without round corners it is a plain rectangle. This shape has marked nothing, so just the
    // inner call reports a change.
    if (width <= 0 || height <= 0)
        return Rectangle(dc, left, top, right, bottom);
    cairo_t* cairo = shape.GetCairo();
    // Where the boxes of the right and lower corners begin: in a box 100 wide at 0, a corner of 20
    // starts at 80.
    const double x2 = box.left + box.width - width, y2 = box.top + box.height - height;
    // The corners must follow in this order, anticlockwise from the upper right, each a quarter
    // turn. cairo adds the straight sides between them by itself, and closing the path adds the
    // right one.
    AddEllipse(cairo, {x2, box.top, width, height}, 0, -M_PI / 2);
    AddEllipse(cairo, {box.left, box.top, width, height}, -M_PI / 2, -M_PI);
    AddEllipse(cairo, {box.left, y2, width, height}, M_PI, M_PI / 2);
    AddEllipse(cairo, {x2, y2, width, height}, M_PI / 2, 0);
    cairo_close_path(cairo);
    shape.Fill();
    shape.Stroke();
    return TRUE;
}

BOOL Ellipse(HDC dc, int left, int top, int right, int bottom) {
    CShape shape(dc);
    if (!shape)
        return FALSE;
    // A full turn downwards from 2 pi to 0. An empty box leaves the path empty, and the call still
    // succeeds.
    AddEllipse(shape.GetCairo(), shape.ToBox(left, top, right, bottom), 2 * M_PI, 0);
    cairo_close_path(shape.GetCairo());
    shape.Fill();
    shape.Stroke();
    return TRUE;
}

BOOL Arc(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd) {
    return DrawArc(dc, {left, top, right, bottom}, {xStart, yStart}, {xEnd, yEnd}, EArc::Open);
}
BOOL Chord(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd) {
    return DrawArc(dc, {left, top, right, bottom}, {xStart, yStart}, {xEnd, yEnd}, EArc::Chord);
}
BOOL Pie(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd) {
    return DrawArc(dc, {left, top, right, bottom}, {xStart, yStart}, {xEnd, yEnd}, EArc::Pie);
}

// --- Whole pixels ---

COLORREF SetPixel(HDC dc, int x, int y, COLORREF colour) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || !PtVisible(dc, x, y))
        return CLR_INVALID;
    const POINT pixel = context->GetMapping().ToPixels(x, y);
    // A rectangle of one pixel with a brush made for this call; the pen and the drawing mode play
    // no part.
    CombineWithBrush(*context, {pixel.x, pixel.y, pixel.x + 1, pixel.y + 1}, PATCOPY,
                     CBrush(BS_SOLID, colour));
    // Without the upper 8 bits the result cannot be mistaken for CLR_INVALID, which has them all
    // set.
    return colour & 0xFFFFFF;
}

COLORREF GetPixel(HDC dc, int x, int y) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const CPixels pixels = context ? context->GetPixels() : CPixels{};
    if (!pixels || !PtVisible(dc, x, y))
        return CLR_INVALID;
    const POINT pixel = context->GetMapping().ToPixels(x, y);
    const RECT device = context->ToDevice({pixel.x, pixel.y, pixel.x + 1, pixel.y + 1});
    const RECT all = pixels.GetRect();
    // One pixel of the context can cover several of the device; the upper left one answers. The
    // test keeps the access inside the pixels.
    return PtInRect(&all, {device.left, device.top}) ? ToColour(pixels.Row(device.top)[device.left])
                                                     : CLR_INVALID;
}

int FillRect(HDC dc, const RECT* rect, HBRUSH brush) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const std::shared_ptr<const CBrush> paint = FindBrush(brush);
    // Paints up to the right and bottom edge without an outline, whatever brush, pen and mode are
    // selected.
    return context && paint && rect &&
           CombineWithBrush(*context, context->GetMapping().ToPixels(*rect), PATCOPY, *paint);
}

int FrameRect(HDC dc, const RECT* rect, HBRUSH brush) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const std::shared_ptr<const CBrush> paint = FindBrush(brush);
    if (!context || !paint || !rect)
        return FALSE;
    const RECT r = context->GetMapping().ToPixels(*rect);
    if (IsRectEmpty(&r))
        return FALSE;
    // One pixel thick whatever the mapping. The left and right side leave out the rows of the top
    // and bottom: for 0 to 10 they cover rows 1 to 8.
    for (const RECT& side :
         {RECT{r.left, r.top, r.right, r.top + 1}, RECT{r.left, r.bottom - 1, r.right, r.bottom},
          RECT{r.left, r.top + 1, r.left + 1, r.bottom - 1},
          RECT{r.right - 1, r.top + 1, r.right, r.bottom - 1}})
        CombineWithBrush(*context, side, PATCOPY, *paint);
    return TRUE;
}

BOOL InvertRect(HDC dc, const RECT* rect) {
    // PatBlt wants a size instead of the far corner and gets plain units, so nothing is mapped
    // here. A second call brings the old pixels back.
    return rect &&
           PatBlt(dc, rect->left, rect->top, rect->right - rect->left, rect->bottom - rect->top, DSTINVERT);
}

BOOL FillRgn(HDC dc, HRGN region, HBRUSH brush) {
    const std::shared_ptr<CRegionObject> area = FindGdi<CRegionObject>(region);
    if (!area)
        return FALSE;
    // The region counts in units, and FillRect maps its rectangles one by one. The first failure
    // ends the work, but what was painted before stays. An empty region succeeds without looking
    // at the context or the brush.
    for (const RECT& rect : area->region.GetRects())
        if (!FillRect(dc, &rect, brush))
            return FALSE;
    return TRUE;
}
