/*
 * Turns drawing calls given in units of a square field into cairo paths whose lines and edges
 * mostly fall on whole pixels. The methods share the one path of the cairo context: it is laid out
 * in pixels, Paint fills it, and StrokePath draws its line and clears it. Each drawing call leaves
 * the path empty, and methods such as Dots and Fill start on that empty path. StrokePath takes its
 * width from m_line, which Stroke and HollowSign change for the length of a call.
 */
#include "Canvas.h"

#include <algorithm>
#include <cmath>

#include "GridFit.h"
#include "SignFont.h"

namespace {

constexpr double kLine = 1.5;  // units

uint32_t GetColour(EColour colour) {
    switch (colour) {
        case EColour::Ink:
            return 0x414B5A;
        case EColour::Soft:
            return 0x9AA4B2;
        case EColour::Accent:
            return 0x1F6FEB;
        case EColour::Tint:
            return 0xC3D9FC;
        case EColour::Paper:
            return 0xFFFFFF;
        case EColour::Face:
            return 0xE9ECF1;
        case EColour::Warm:
            return 0xF5A623;
        case EColour::Alarm:
            return 0xD9363E;
        default:
            return 0;
    }
}

}  // namespace

CCanvas::CCanvas(cairo_t* cairo, double left, double top, double size)
    : m_cairo(cairo),
      m_left(left),
      m_top(top),
      m_unit(size / kField),
      m_line(std::max(1.0, std::round(kLine * m_unit))) {}

CCanvas CCanvas::Part(double x, double y, double size) const {
    // The constructor would derive a thinner line from the smaller field. At 2 pixels a unit, a
    // part of 12 units would get lines of 2 pixels beside the 3 of the whole.
    CCanvas part(m_cairo, m_left + x * m_unit, m_top + y * m_unit, size * m_unit);
    part.m_line = m_line;
    return part;
}

// With a field of 16 pixels, 4.4 units are 2.93 pixels, which become 3 and go back as 4.5 units. A
// short length never falls below one pixel.
double CCanvas::Whole(double length) const {
    return std::max(1.0, std::round(length * m_unit)) / m_unit;
}

CPoint CCanvas::Fit(const CPoint& point, bool isEdge) const {
    // What must lie on a pixel border is the side of a line, not its middle, so the half width is
    // taken off before rounding and added back after. With m_line 1, 3.2 becomes 3.5 and the line
    // covers the pixel from 3 to 4; as an edge, 3.2 becomes 3.
    const double shift = isEdge ? 0 : m_line / 2;
    const auto fit = [&](double pixels) { return std::round(pixels - shift) + shift; };
    return {fit(m_left + point.x * m_unit), fit(m_top + point.y * m_unit)};
}

void CCanvas::Trace(const CPoints& points, bool closed, bool isEdge) {
    cairo_new_path(m_cairo);
    for (const CPoint& point : points) {
        const CPoint fitted = Fit(point, isEdge);
        cairo_line_to(m_cairo, fitted.x, fitted.y);
    }
    if (closed)
        cairo_close_path(m_cairo);
}

void CCanvas::Choose(EColour colour) {
    const uint32_t value = GetColour(colour);
    cairo_set_source_rgb(m_cairo, (value >> 16) / 255.0, (value >> 8 & 0xFF) / 255.0, (value & 0xFF) / 255.0);
}

void CCanvas::Paint(EColour colour, bool keep) {
    if (colour != EColour::None) {
        Choose(colour);
        cairo_fill_preserve(m_cairo);
    }
    if (!keep)
        cairo_new_path(m_cairo);
}

void CCanvas::StrokePath(EColour colour) {
    if (colour != EColour::None) {
        Choose(colour);
        cairo_set_line_width(m_cairo, m_line);
        cairo_set_line_join(m_cairo, CAIRO_LINE_JOIN_ROUND);
        cairo_stroke_preserve(m_cairo);
    }
    cairo_new_path(m_cairo);
}

void CCanvas::Line(const CPoints& points, EColour colour) {
    Trace(points, false);
    // Square caps reach half a line width past the fitted ends, so the ends of level and upright
    // lines also lie on pixel borders.
    cairo_set_line_cap(m_cairo, CAIRO_LINE_CAP_SQUARE);
    StrokePath(colour);
}

void CCanvas::Dashes(const CPoints& points, EColour colour) {
    cairo_set_line_cap(m_cairo, CAIRO_LINE_CAP_BUTT);
    for (size_t i = 0; i < points.size(); ++i) {
        const CPoint from = Fit(points[i]), to = Fit(points[(i + 1) % points.size()]);
        // Whole dashes with gaps of the same length, one dash at each corner.
        const double length = std::hypot(to.x - from.x, to.y - from.y) + m_line;
        // An odd number of pieces lets a side begin and end with a dash. A distance of 19 pixels
        // with m_line 1 gives length 20, ten pieces raised to 11 by the lowest bit, and dashes of
        // 1.82 pixels.
        const int pieces = std::max(3, static_cast<int>(std::round(length / (m_line * 2))) | 1);
        const double dash = length / pieces, gap = dash;
        const double pattern[2] = {dash, gap};
        // Half a line width along the side. Moving both ends out by it gives the m_line that was
        // added to length, and fills the corners.
        const double x = (to.x - from.x) / (length - m_line) * m_line / 2,
                     y = (to.y - from.y) / (length - m_line) * m_line / 2;
        cairo_new_path(m_cairo);
        cairo_move_to(m_cairo, from.x - x, from.y - y);
        cairo_line_to(m_cairo, to.x + x, to.y + y);
        cairo_set_dash(m_cairo, pattern, 2, 0);
        StrokePath(colour);
    }
    // The pattern stays set in the context and would break up the lines drawn next.
    cairo_set_dash(m_cairo, nullptr, 0, 0);
}

void CCanvas::Dots(const CPoints& points, EColour colour) {
    Choose(colour);
    for (size_t i = 0; i < points.size(); ++i) {
        const CPoint from = Fit(points[i]), to = Fit(points[(i + 1) % points.size()]);
        // The longer direction sets the number of dots, so that they are about two line widths
        // apart along it, on slopes too. With m_line 1, 12 pixels give 6 steps of 2 pixels.
        const double length = std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
        const double steps = std::max(1.0, std::round(length / (2 * m_line)));
        // The end point is left out, because the next side begins with it.
        for (double step = 0; step < steps; ++step) {
            const double x = from.x + (to.x - from.x) * step / steps,
                         y = from.y + (to.y - from.y) * step / steps;
            cairo_rectangle(m_cairo, std::round(x - m_line / 2), std::round(y - m_line / 2), m_line, m_line);
        }
    }
    cairo_fill(m_cairo);
}

void CCanvas::Shape(const CPoints& points, EColour fill, EColour line) {
    // Without a line the corners go to pixel borders. With one they go to the middle of the line,
    // which then covers the rim of the filling.
    Trace(points, true, line == EColour::None);
    Paint(fill, true);
    StrokePath(line);
}

void CCanvas::Box(double left, double top, double right, double bottom, EColour fill, EColour line) {
    Shape({{left, top}, {right, top}, {right, bottom}, {left, bottom}}, fill, line);
}

void CCanvas::Circle(double x, double y, double radius, EColour fill, EColour line) {
    // Its four outer points lie on whole pixels.
    const CPoint low = Fit({x - radius, y - radius}), high = Fit({x + radius, y + radius});
    cairo_new_path(m_cairo);
    // A unit circle is stretched between the fitted points. The scale is taken back before
    // StrokePath, as it would stretch the line width too; the path itself outlasts the restore.
    cairo_save(m_cairo);
    cairo_translate(m_cairo, (low.x + high.x) / 2, (low.y + high.y) / 2);
    cairo_scale(m_cairo, (high.x - low.x) / 2, (high.y - low.y) / 2);
    cairo_arc(m_cairo, 0, 0, 1, 0, 2 * M_PI);
    cairo_close_path(m_cairo);
    cairo_restore(m_cairo);
    Paint(fill, true);
    StrokePath(line);
}

void CCanvas::Arc(double x, double y, double radius, double from, double to, EColour colour) {
    cairo_new_path(m_cairo);
    const CPoint low = Fit({x - radius, y - radius}), high = Fit({x + radius, y + radius});
    cairo_arc(m_cairo, (low.x + high.x) / 2, (low.y + high.y) / 2, (high.x - low.x) / 2, from * M_PI / 180,
              to * M_PI / 180);
    cairo_set_line_cap(m_cairo, CAIRO_LINE_CAP_BUTT);
    StrokePath(colour);
}

void CCanvas::RoundBox(double left, double top, double right, double bottom, double radius, EColour fill,
                       EColour line) {
    const CPoint low = Fit({left, top}), high = Fit({right, bottom});
    const double r = radius * m_unit;
    cairo_new_path(m_cairo);
    cairo_arc(m_cairo, low.x + r, low.y + r, r, M_PI, 1.5 * M_PI);
    cairo_arc(m_cairo, high.x - r, low.y + r, r, 1.5 * M_PI, 2 * M_PI);
    cairo_arc(m_cairo, high.x - r, high.y - r, r, 0, 0.5 * M_PI);
    cairo_arc(m_cairo, low.x + r, high.y - r, r, 0.5 * M_PI, M_PI);
    cairo_close_path(m_cairo);
    Paint(fill, true);
    StrokePath(line);
}

void CCanvas::Sector(double x, double y, double inner, double outer, double from, double to, EColour fill,
                     EColour line) {
    const CPoint middle = Fit({x, y});
    cairo_new_path(m_cairo);
    cairo_arc(m_cairo, middle.x, middle.y, outer * m_unit, from * M_PI / 180, to * M_PI / 180);
    // The inner arc runs back from the end angle to the start, so that one path goes round the
    // piece.
    cairo_arc_negative(m_cairo, middle.x, middle.y, inner * m_unit, to * M_PI / 180, from * M_PI / 180);
    cairo_close_path(m_cairo);
    Paint(fill, true);
    StrokePath(line);
}

void CCanvas::Shade(double left, double top, double right, double bottom, uint32_t above, uint32_t below) {
    cairo_pattern_t* shade = cairo_pattern_create_linear(0, m_top + top * m_unit, 0, m_top + bottom * m_unit);
    for (const auto& [place, colour] : {std::pair{0.0, above}, std::pair{1.0, below}})
        cairo_pattern_add_color_stop_rgb(shade, place, (colour >> 16) / 255.0, (colour >> 8 & 0xFF) / 255.0,
                                         (colour & 0xFF) / 255.0);
    cairo_set_source(m_cairo, shade);
    cairo_rectangle(m_cairo, m_left + left * m_unit, m_top + top * m_unit, (right - left) * m_unit,
                    (bottom - top) * m_unit);
    cairo_fill(m_cairo);
    cairo_pattern_destroy(shade);
}

void CCanvas::Fill(double left, double top, double right, double bottom, EColour colour) {
    // The width is the difference of two rounded edges, not a rounded width, so rectangles that
    // share an edge meet without gap or overlap.
    const double x = std::round(m_left + left * m_unit), y = std::round(m_top + top * m_unit);
    cairo_rectangle(m_cairo, x, y, std::round(m_left + right * m_unit) - x,
                    std::round(m_top + bottom * m_unit) - y);
    Paint(colour);
}

void CCanvas::Text(double x, double baseline, double size, const char* text, EColour colour) {
    cairo_select_font_face(m_cairo, "DejaVu Sans", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(m_cairo, size * m_unit);
    cairo_move_to(m_cairo, m_left + x * m_unit, m_top + baseline * m_unit);
    Choose(colour);
    cairo_show_text(m_cairo, text);
    cairo_new_path(m_cairo);
}

void CCanvas::Stroke(const CPoints& points, double width, EColour colour) {
    cairo_new_path(m_cairo);
    for (const CPoint& point : points)
        cairo_line_to(m_cairo, m_left + point.x * m_unit, m_top + point.y * m_unit);
    // StrokePath knows no other width than m_line, so the member is replaced and put back. Neither
    // this width nor the points are rounded.
    const double line = m_line;
    m_line = width * m_unit;
    cairo_set_line_cap(m_cairo, CAIRO_LINE_CAP_ROUND);
    StrokePath(colour);
    m_line = line;
}

void CCanvas::TraceSign(const char* name) {
    const cairo_path_t& outline = CSignFont::GetOutline(name);
    // The outline goes in unscaled, for the tests with cairo_in_fill. The path to be drawn is
    // built afterwards from fitted points.
    cairo_new_path(m_cairo);
    cairo_append_path(m_cairo, &outline);
    // Straight up or down, and level: pieces of lines, and the handles at the sides of round shapes.
    std::vector<CEdge> upright, level;
    CPoint last{};
    const auto compare = [&](const cairo_path_data_t& from, const cairo_path_data_t& to) {
        constexpr double kShortest = 0.9, kSame = 0.02, kBeside = 0.2;
        const double width = std::abs(to.point.x - from.point.x),
                     height = std::abs(to.point.y - from.point.y);
        const double x = (from.point.x + to.point.x) / 2, y = (from.point.y + to.point.y) / 2;
        // A piece counts as an edge if it is straight and long enough. A probe just to the right
        // of it tells whether the shape begins or ends there, which CGridFit needs to find
        // strokes.
        if (width < kSame && height > kShortest)
            upright.push_back({x, cairo_in_fill(m_cairo, x + kBeside, y) != 0});
        if (height < kSame && width > kShortest)
            level.push_back({y, cairo_in_fill(m_cairo, x, y + kBeside) != 0});
    };
    const auto visit = [&](const auto& go) {
        for (int i = 0; i < outline.num_data; i += outline.data[i].header.length)
            go(&outline.data[i]);
    };
    visit([&](const cairo_path_data_t* data) {
        if (data->header.type == CAIRO_PATH_CLOSE_PATH)
            return;
        cairo_path_data_t from;
        from.point = {last.x, last.y};
        const cairo_path_data_t& end = data[data->header.length - 1];
        if (data->header.type == CAIRO_PATH_LINE_TO)
            compare(from, end);
        if (data->header.type == CAIRO_PATH_CURVE_TO) {
            compare(from, data[1]);
            compare(data[2], end);
        }
        last = {end.point.x, end.point.y};
    });
    const CGridFit x(upright, m_left, m_unit, m_line), y(level, m_top, m_unit, m_line);
    cairo_new_path(m_cairo);
    visit([&](const cairo_path_data_t* data) {
        // Handles go through the same mapping as points, so whatever shared an x or y still does,
        // and upright tangents stay upright.
        const auto fit = [&](int i) { return CPoint{x(data[i].point.x), y(data[i].point.y)}; };
        if (data->header.type == CAIRO_PATH_CLOSE_PATH) {
            cairo_close_path(m_cairo);
        } else if (data->header.type == CAIRO_PATH_CURVE_TO) {
            const CPoint first = fit(1), second = fit(2), end = fit(3);
            cairo_curve_to(m_cairo, first.x, first.y, second.x, second.y, end.x, end.y);
        } else {
            const CPoint end = fit(1);
            (data->header.type == CAIRO_PATH_MOVE_TO ? cairo_move_to : cairo_line_to)(m_cairo, end.x, end.y);
        }
    });
}

void CCanvas::Sign(const char* name, EColour colour) {
    TraceSign(name);
    Paint(colour);
}

void CCanvas::HollowSign(const char* name, EColour fill, EColour line) {
    TraceSign(name);
    Paint(fill, true);
    cairo_save(m_cairo);
    // TraceSign has put the straight edges on pixel borders, so a line is sharp there if it lies
    // wholly inside them. The restore below lifts the clip.
    cairo_clip_preserve(m_cairo);
    const double width = m_line;
    m_line = 2 * width;  // the outer half is cut off
    StrokePath(line);
    m_line = width;
    cairo_restore(m_cairo);
}

void CCanvas::BeginHalo() {
    // Drawing goes to a group of its own until EndHalo takes it off, so the calls must come in
    // pairs.
    cairo_push_group(m_cairo);
}

void CCanvas::EndHalo(EColour colour) {
    cairo_pattern_t* drawn = cairo_pop_group(m_cairo);
    cairo_save(m_cairo);
    // This operator removes what lies below wherever the mask covers it. Choose turns None into
    // black, which serves here just as an opaque source.
    if (colour == EColour::None)
        cairo_set_operator(m_cairo, CAIRO_OPERATOR_DEST_OUT);
    Choose(colour);
    const double reach = std::max(1.0, std::round(m_unit));
    // Sixteen copies, 22.5 degrees apart, widen the drawing by reach on all sides: 1 pixel at a
    // field of 16, 2 at 48.
    for (int i = 0; i < 16; ++i) {
        cairo_save(m_cairo);
        cairo_translate(m_cairo, reach * std::cos(i * M_PI / 8), reach * std::sin(i * M_PI / 8));
        cairo_mask(m_cairo, drawn);
        cairo_restore(m_cairo);
    }
    cairo_restore(m_cairo);
    cairo_set_source(m_cairo, drawn);
    cairo_paint(m_cairo);
    cairo_pattern_destroy(drawn);
}
