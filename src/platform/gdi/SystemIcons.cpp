// The icons of message boxes, drawn at every size that is shown.
#include <cmath>

#include "platform/gdi/Icon.h"
#include "platform/gdi/Look.h"

namespace {

// Renders the message box icons from vector drawings, once for each size in kSizes, so that no
// size is a stretched copy of another. MakeSystemIcon clears a bitmap, lays a cairo surface over
// its pixels, scales the 32-unit field to it and lets Draw paint the picture chosen by the id.
// Colour, line width and path live in the cairo context and carry over from one helper to the
// next, so the order of calls inside Draw matters.
constexpr int kSizes[] = {16, 32, 48, 64, 96, 128};

constexpr COLORREF kError = RGB(0xD9, 0x36, 0x3E), kWarning = RGB(0xF5, 0xA6, 0x23);

void SetColour(cairo_t* cairo, COLORREF colour) {
    cairo_set_source_rgb(cairo, GetRValue(colour) / 255.0, GetGValue(colour) / 255.0,
                         GetBValue(colour) / 255.0);
}

// Leaves the source colour at kAccentText, so the symbol that follows is painted in it.
void FillDisc(cairo_t* cairo, COLORREF colour) {
    cairo_arc(cairo, 16, 16, 14.5, 0, 2 * M_PI);
    SetColour(cairo, colour);
    cairo_fill(cairo);
    SetColour(cairo, look::kAccentText);
}

// Uses the current colour. The path must be empty beforehand, because cairo_arc joins its start to
// an open path with a line.
void Dot(cairo_t* cairo, double x, double y, double radius) {
    cairo_arc(cairo, x, y, radius, 0, 2 * M_PI);
    cairo_fill(cairo);
}

// All pictures lie on a field of 32 x 32.
void Draw(cairo_t* cairo, unsigned id) {
    cairo_set_line_cap(cairo, CAIRO_LINE_CAP_ROUND);
    cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_width(cairo, 3);
    switch (id) {
        case 0x7F01:  // error
            FillDisc(cairo, kError);
            cairo_move_to(cairo, 11, 11);
            cairo_line_to(cairo, 21, 21);
            cairo_move_to(cairo, 21, 11);
            cairo_line_to(cairo, 11, 21);
            cairo_stroke(cairo);
            break;
        case 0x7F02:  // question
            FillDisc(cairo, look::kAccent);
            // Angles grow clockwise here: the hook starts at the left (-171 degrees), passes over
            // the top and ends 36 degrees below the right, where the curve takes over.
            cairo_arc(cairo, 16, 12.2, 4.2, -M_PI * 0.95, M_PI * 0.2);
            cairo_curve_to(cairo, 18.2, 16.4, 16, 16.2, 16, 19);
            cairo_stroke(cairo);
            Dot(cairo, 16, 23.6, 1.9);
            break;
        case 0x7F03:  // warning
            cairo_move_to(cairo, 16, 4.5);
            cairo_line_to(cairo, 29, 27);
            cairo_line_to(cairo, 3, 27);
            cairo_close_path(cairo);
            SetColour(cairo, kWarning);
            // The path is kept for a stroke in the same colour, whose round joins soften the
            // corners.
            cairo_fill_preserve(cairo);
            cairo_stroke(cairo);
            SetColour(cairo, look::kText);
            cairo_move_to(cairo, 16, 12);
            cairo_line_to(cairo, 16, 18.5);
            cairo_stroke(cairo);
            Dot(cairo, 16, 23.4, 1.9);
            break;
        case 0x7F04:  // information
            FillDisc(cairo, look::kAccent);
            Dot(cairo, 16, 9.4, 2);
            cairo_move_to(cairo, 16, 15);
            cairo_line_to(cairo, 16, 22.5);
            cairo_stroke(cairo);
            break;
        default:  // a program without an icon of its own: a window
            cairo_rectangle(cairo, 4, 6, 24, 20);
            SetColour(cairo, look::kSurface);
            cairo_fill_preserve(cairo);
            SetColour(cairo, look::kTextSoft);
            cairo_set_line_width(cairo, 2);
            cairo_stroke(cairo);
            cairo_rectangle(cairo, 4, 6, 24, 6);
            SetColour(cairo, look::kAccent);
            cairo_fill(cairo);
            break;
    }
}

}  // namespace

std::shared_ptr<CIcon> MakeSystemIcon(unsigned id) {
    // 0x7F00 has no case of its own in Draw and gets the default window picture.
    if (id < 0x7F00 || id > 0x7F04)
        return nullptr;
    auto icon = std::make_shared<CIcon>();
    icon->wanted = {32, 32};
    for (const int size : kSizes) {
        const std::shared_ptr<CBitmap> bitmap = CBitmap::Create(size, size, 1);
        const CPixels pixels = bitmap->GetPixels();
        std::fill_n(pixels.data, size_t(size) * size, 0);
        cairo_surface_t* surface = CreateSharedSurface(pixels, CAIRO_FORMAT_ARGB32);
        cairo_t* cairo = cairo_create(surface);
        // For size 48 the factor is 1.5, so the disc's radius of 14.5 becomes 21.75 pixels.
        cairo_scale(cairo, size / 32.0, size / 32.0);
        Draw(cairo, id);
        cairo_destroy(cairo);
        cairo_surface_destroy(surface);
        bitmap->SetAlpha(true);
        icon->pictures.push_back({bitmap, {size / 2, size / 2}});
    }
    return icon;
}
