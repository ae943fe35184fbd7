/*
 * Draws the shared shapes of controls: boxes, focus rings and glyphs smoothly with cairo, straight
 * lines as solid brush fills. For a smooth shape a CPicture opens the context's cairo, converts
 * the rectangle to the context's pixels and reports that area as drawn when it is destroyed, so
 * the drawing has to happen while it lives. CGlyph works on top of it and places strokes, dots and
 * bars around a centre. When the context is not found, nothing is drawn.
 */
#include "platform/gdi/Look.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

#include "platform/gdi/Blit.h"

namespace {

// A drawing in the context's pixels, smooth, that tells the context what has changed.
class CPicture {
public:
    // On failure cairo stays null, and callers must check it before they use any other method. A
    // pixel size of 2 makes pixel 0.5, so one pixel of the display is half a pixel of the context.
    CPicture(HDC dc, const RECT& rect) : m_context(FindContext(dc)) {
        if (!m_context)
            return;
        cairo = m_context->BeginCairo();
        box = m_context->GetMapping().ToPixels(rect);
        pixel = 1.0 / m_context->GetPixelSize();
    }
    ~CPicture() {
        if (cairo)
            m_context->Drawn(box);
    }
    CPicture(const CPicture&) = delete;
    CPicture& operator=(const CPicture&) = delete;

    void SetColour(COLORREF colour, double opacity = 1) const {
        cairo_set_source_rgba(cairo, GetRValue(colour) / 255.0, GetGValue(colour) / 255.0,
                              GetBValue(colour) / 255.0, opacity);
    }
    // The rectangle with round corners, moved inwards.
    void AddBox(double inset, double radius) const {
        const double left = box.left + inset, top = box.top + inset;
        const double width = box.right - box.left - 2 * inset, height = box.bottom - box.top - 2 * inset;
        // The path stays as it was, so a fill or stroke that follows has nothing to draw.
        if (width <= 0 || height <= 0)
            return;
        // The radius shrinks with the inset so that nested outlines keep a common corner centre:
        // radius 3 at inset 0.5 becomes 2.5. Half the shorter side is the limit, or opposite arcs
        // would overlap.
        radius = std::clamp(radius - inset, 0.0, std::min(width, height) / 2);
        if (radius == 0) {
            cairo_rectangle(cairo, left, top, width, height);
            return;
        }
        // Without a new sub-path cairo would draw a line from the current point to the first arc.
        // The arcs run clockwise from the top right; cairo links them with straight edges, and
        // closing the path adds the top one.
        cairo_new_sub_path(cairo);
        cairo_arc(cairo, left + width - radius, top + radius, radius, -M_PI / 2, 0);
        cairo_arc(cairo, left + width - radius, top + height - radius, radius, 0, M_PI / 2);
        cairo_arc(cairo, left + radius, top + height - radius, radius, M_PI / 2, M_PI);
        cairo_arc(cairo, left + radius, top + radius, radius, M_PI, M_PI * 3 / 2);
        cairo_close_path(cairo);
    }

    cairo_t* cairo = nullptr;
    RECT box{};
    double pixel = 1;  // one of the display's, in the context's

private:
    // Keeps the context alive until the destructor has reported the drawn area.
    std::shared_ptr<CDeviceContext> m_context;
};

// An offset from the centre of the glyph; y grows downwards.
struct CSpot {
    double x, y;
};

// One glyph around a centre. Places are in the context's pixels.
class CGlyph {
public:
    // Keeps a reference to the picture, which must outlive the glyph. The round caps and joins set
    // here hold for all its strokes.
    CGlyph(const CPicture& picture, double x, double y)
        : m_picture(picture), m_cairo(picture.cairo), m_x(x), m_y(y) {
        cairo_set_line_cap(m_cairo, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_join(m_cairo, CAIRO_LINE_JOIN_ROUND);
    }

    // The stroke before has cleared the path, so the first cairo_line_to only sets the starting
    // point. Two calls therefore give two separate lines, as the cross of Close needs.
    void Stroke(std::initializer_list<CSpot> spots, double weight = 1.5) const {
        for (const CSpot& spot : spots)
            cairo_line_to(m_cairo, m_x + spot.x, m_y + spot.y);
        cairo_set_line_width(m_cairo, weight);
        cairo_stroke(m_cairo);
    }
    void Dot(double x, double y, double radius) const {
        cairo_new_sub_path(m_cairo);
        cairo_arc(m_cairo, m_x + x, m_y + y, radius, 0, 2 * M_PI);
        cairo_fill(m_cairo);
    }
    // Edges on whole pixels of the display.
    void Bar(double x, double y, double width, double height) const {
        // Only the corner is snapped; width and height are taken as they are. In a box 21 wide the
        // centre is 10.5, so a bar at -4 would start at 6.5; with pixel 1 it moves to 7, with
        // pixel 0.5 it stays.
        const double left = Snap(m_x + x), top = Snap(m_y + y);
        cairo_rectangle(m_cairo, left, top, width, height);
        cairo_fill(m_cairo);
    }
    void Frame(double x, double y, double side) const {
        Bar(x, y, side, 1);
        Bar(x, y + side - 1, side, 1);
        // The upright bars leave out the corners, which the level ones have already painted: a
        // side of 10 gives uprights 8 high.
        Bar(x, y + 1, 1, side - 2);
        Bar(x + side - 1, y + 1, 1, side - 2);
    }

private:
    double Snap(double place) const { return std::floor(place / m_picture.pixel + 0.5) * m_picture.pixel; }

    const CPicture& m_picture;
    cairo_t* m_cairo;
    double m_x, m_y;
};

}  // namespace

void look::RoundBox(HDC dc, const RECT& rect, COLORREF fill, COLORREF border, int radius) {
    const CPicture picture(dc, rect);
    if (!picture.cairo)
        return;
    const bool framed = border != CLR_INVALID;
    if (fill != CLR_INVALID) {
        // With a border the filling ends under the middle of the line, so its smooth edge does not
        // show outside the border.
        picture.AddBox(framed ? 0.5 : 0, radius);
        picture.SetColour(fill);
        cairo_fill(picture.cairo);
    }
    if (framed) {
        // A line of width 1 is centred on its path; at inset 0.5 it covers exactly the outermost
        // pixel.
        picture.AddBox(0.5, radius);
        picture.SetColour(border);
        cairo_set_line_width(picture.cairo, 1);
        cairo_stroke(picture.cairo);
    }
}

void look::FocusRing(HDC dc, const RECT& rect, int radius) {
    const CPicture picture(dc, rect);
    if (!picture.cairo)
        return;
    cairo_set_line_width(picture.cairo, 1);
    // The faint ring covers the second pixel from the edge, the full one below the first. For
    // radius 3 their corners get 1.5 and 2.5.
    picture.AddBox(1.5, radius);
    picture.SetColour(kAccent, 0.3);
    cairo_stroke(picture.cairo);
    picture.AddBox(0.5, radius);
    picture.SetColour(kAccent);
    cairo_stroke(picture.cairo);
}

void look::Glyph(HDC dc, const RECT& rect, EGlyph glyph, COLORREF colour) {
    const CPicture picture(dc, rect);
    if (!picture.cairo)
        return;
    picture.SetColour(colour);
    const RECT& box = picture.box;
    const CGlyph draw(picture, (box.left + box.right) / 2.0, (box.top + box.bottom) / 2.0);
    switch (glyph) {
        case EGlyph::Check:
            draw.Stroke({{-3.75, 0.25}, {-1.25, 2.75}, {3.75, -2.75}}, 1.75);
            break;
        case EGlyph::Radio:
            draw.Dot(0, 0, 3);
            break;
        case EGlyph::Dash:
            draw.Bar(-4, -1, 8, 2);
            break;
        case EGlyph::ChevronLeft:
            draw.Stroke({{1.75, -3.5}, {-1.75, 0}, {1.75, 3.5}});
            break;
        case EGlyph::ChevronRight:
            draw.Stroke({{-1.75, -3.5}, {1.75, 0}, {-1.75, 3.5}});
            break;
        case EGlyph::ChevronUp:
            draw.Stroke({{-3.5, 1.75}, {0, -1.75}, {3.5, 1.75}});
            break;
        case EGlyph::ChevronDown:
            draw.Stroke({{-3.5, -1.75}, {0, 1.75}, {3.5, -1.75}});
            break;
        case EGlyph::Close:
            draw.Stroke({{-3.5, -3.5}, {3.5, 3.5}}, 1.25);
            draw.Stroke({{-3.5, 3.5}, {3.5, -3.5}}, 1.25);
            break;
        case EGlyph::Minimise:
            draw.Bar(-5, 0, 10, 1);
            break;
        case EGlyph::Maximise:
            draw.Frame(-5, -5, 10);
            break;
        case EGlyph::Restore:
            // The front window is a whole frame. Of the one behind it only the top and right edges
            // show, and the two single squares lead their ends down and left to the front frame.
            draw.Frame(-5, -3, 8);
            draw.Bar(-3, -5, 8, 1);
            draw.Bar(4, -4, 1, 7);
            draw.Bar(-3, -4, 1, 1);
            draw.Bar(3, 2, 1, 1);
            break;
        case EGlyph::Grip:
            // Row 0 has one square, row 1 two and row 2 three, all flush right: a triangle in the
            // lower right corner.
            for (int row = 0; row < 3; ++row)
                for (int column = 2 - row; column < 3; ++column)
                    draw.Bar(column * 3 - 4, row * 3 - 4, 2, 2);
            break;
        case EGlyph::More:
            // The squares start at -5, -1 and 3 from the centre. They are stacked when the box is
            // higher than wide; a square box gets a row.
            for (int i = -1; i <= 1; ++i)
                if (box.bottom - box.top > box.right - box.left)
                    draw.Bar(-1, i * 4 - 1, 2, 2);
                else
                    draw.Bar(i * 4 - 1, -1, 2, 2);
            break;
    }
}

void look::HorizontalLine(HDC dc, int left, int right, int y, COLORREF colour) {
    if (const std::shared_ptr<CDeviceContext> context = FindContext(dc)) {
        RECT line = context->GetMapping().ToPixels({left, y, right, y});
        // The thickness is set after the mapping, so it is one pixel of the context whatever the
        // scale.
        line.bottom = line.top + 1;
        CombineWithBrush(*context, line, PATCOPY, CBrush(BS_SOLID, colour));
    }
}

void look::VerticalLine(HDC dc, int x, int top, int bottom, COLORREF colour) {
    if (const std::shared_ptr<CDeviceContext> context = FindContext(dc)) {
        RECT line = context->GetMapping().ToPixels({x, top, x, bottom});
        // Both x values map to the same column, so the width has to be added here.
        line.right = line.left + 1;
        CombineWithBrush(*context, line, PATCOPY, CBrush(BS_SOLID, colour));
    }
}
