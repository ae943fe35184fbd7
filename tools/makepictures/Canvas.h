// Draws a sign on a field of 24 x 24 units, at any size. Lines have one weight and lie on whole pixels, so
// that a sign is sharp at 16 pixels as well as at 48.
#pragma once

#include <cairo.h>

#include <cstdint>
#include <vector>

struct CPoint {
    double x, y;
};
using CPoints = std::vector<CPoint>;

// All colours that there are. They read well on white and on the grey of the bars.
enum class EColour {
    None,
    Ink,     // lines and solid signs
    Soft,    // what is hidden, off or only hinted at
    Accent,  // what the sign is about
    Tint,    // filled faces
    Paper,
    Face,  // the grey of the bars
    Warm,  // marks
    Alarm  // what is crossed out
};

class CCanvas {
public:
    static constexpr double kField = 24;

    // left, top: of the field, in pixels; size: of the field.
    CCanvas(cairo_t* cairo, double left, double top, double size);
    // A smaller field inside this one, whose lines are as thick.
    CCanvas Part(double x, double y, double size) const;

    // The length of so many whole pixels as come next to this one. Slopes made of it have even steps.
    double Whole(double length) const;

    void Line(const CPoints& points, EColour colour = EColour::Ink);
    // Around a shape: for level and upright sides, and for slopes.
    void Dashes(const CPoints& points, EColour colour = EColour::Ink);
    void Dots(const CPoints& points, EColour colour = EColour::Ink);
    void Shape(const CPoints& points, EColour fill, EColour line = EColour::Ink);
    void Box(double left, double top, double right, double bottom, EColour fill, EColour line = EColour::Ink);
    void Circle(double x, double y, double radius, EColour fill, EColour line = EColour::Ink);
    // Angles in degrees, clockwise from the right.
    void Arc(double x, double y, double radius, double from, double to, EColour colour = EColour::Ink);
    void RoundBox(double left, double top, double right, double bottom, double radius, EColour fill,
                  EColour line);
    // A piece of a ring.
    void Sector(double x, double y, double inner, double outer, double from, double to, EColour fill,
                EColour line);
    // From one colour (0xRRGGBB) above to another below.
    void Shade(double left, double top, double right, double bottom, uint32_t above, uint32_t below);
    // A rectangle whose edges lie on whole pixels.
    void Fill(double left, double top, double right, double bottom, EColour colour);
    void Text(double x, double baseline, double size, const char* text, EColour colour);
    // A round-ended line of its own width.
    void Stroke(const CPoints& points, double width, EColour colour);

    // A sign of the icon font, by its name there.
    void Sign(const char* name, EColour colour = EColour::Ink);
    // The same as lines around a filled shape.
    void HollowSign(const char* name, EColour fill = EColour::Tint, EColour line = EColour::Ink);

    // Everything drawn in between gets an edge of this colour, or a gap around it, so that it stands out from
    // what lies below.
    void BeginHalo();
    void EndHalo(EColour colour = EColour::None);

private:
    // In pixels: the middle of a line, or an edge without one.
    CPoint Fit(const CPoint& point, bool isEdge = false) const;
    void Trace(const CPoints& points, bool closed, bool isEdge = false);
    void TraceSign(const char* name);
    void Choose(EColour colour);
    void Paint(EColour colour, bool keep = false);
    void StrokePath(EColour colour);

    cairo_t* m_cairo;
    double m_left, m_top, m_unit;  // pixels
    double m_line;                 // width of lines in pixels, whole
};
