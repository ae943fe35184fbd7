/*
 * Draws the EFileIcon pictures side by side on a clear strip and gives the strip to an image list,
 * which cuts it into icons. CreateFileIcons moves the origin along the strip, Draw chooses the
 * shapes, and Fill and Box paint them with cairo. An icon's index in the list is its enum value,
 * so callers can cast EFileIcon to an image number.
 */
#include "platform/dialogs/FileIcons.h"

#include <algorithm>

#include "platform/display/Display.h"
#include "platform/gdi/Bitmap.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"

namespace {

constexpr int kSide = 16;
constexpr COLORREF kFolderBack = RGB(0x4C, 0x8D, 0xDB), kFolderFront = RGB(0x7F, 0xB2, 0xEE);

struct SSpot {
    double x, y;
};

// A shape with corners that are a little round.
void Fill(cairo_t* cairo, std::initializer_list<SSpot> spots, COLORREF colour) {
    // With no current point the first cairo_line_to only starts the path. That works because
    // cairo_stroke below clears the path of the shape before.
    for (const SSpot& spot : spots) {
        cairo_line_to(cairo, spot.x, spot.y);
    }
    cairo_close_path(cairo);
    cairo_set_source_rgb(cairo, GetRValue(colour) / 255.0, GetGValue(colour) / 255.0,
                         GetBValue(colour) / 255.0);
    // The outline in the same colour adds half a line width on each side and rounds the corners: a
    // box from 1.5 to 14.5 covers 1 to 15, so its edges fall on whole units.
    cairo_fill_preserve(cairo);
    cairo_stroke(cairo);
}

void Box(cairo_t* cairo, double left, double top, double right, double bottom, COLORREF colour) {
    Fill(cairo, {{left, top}, {right, top}, {right, bottom}, {left, bottom}}, colour);
}

void Draw(cairo_t* cairo, EFileIcon icon) {
    cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_width(cairo, 1);
    switch (icon) {
        case EFileIcon::Folder:
            Fill(cairo, {{1.5, 3.5}, {6, 3.5}, {7.5, 5.5}, {14.5, 5.5}, {14.5, 13.5}, {1.5, 13.5}},
                 kFolderBack);
            Box(cairo, 1.5, 7.5, 14.5, 13.5, kFolderFront);
            break;
        case EFileIcon::File:
            Fill(cairo, {{3.5, 1.5}, {9.5, 1.5}, {12.5, 4.5}, {12.5, 14.5}, {3.5, 14.5}}, look::kTextSoft);
            // The hairline keeps the second sheet from growing over the first, which stays visible
            // as a rim. The corner from 9 to 12 and from 2 to 5 is left out as the fold.
            cairo_set_line_width(cairo, 0.01);
            Fill(cairo, {{4, 2}, {9, 2}, {9, 5}, {12, 5}, {12, 14}, {4, 14}}, look::kSurface);
            break;
        case EFileIcon::Home:
            Fill(cairo, {{8, 2}, {14.5, 8}, {1.5, 8}}, kFolderBack);
            Box(cairo, 3.5, 8.5, 12.5, 13.5, kFolderFront);
            Box(cairo, 7, 10.5, 9, 13.5, kFolderBack);
            break;
        case EFileIcon::Desktop:
            Box(cairo, 1.5, 3.5, 14.5, 10.5, kFolderBack);
            Box(cairo, 3, 5, 13, 9, kFolderFront);
            Box(cairo, 5, 13, 11, 13.5, kFolderBack);
            break;
        case EFileIcon::Drive:
            Box(cairo, 1.5, 5.5, 14.5, 11.5, look::kTextSoft);
            Box(cairo, 2.5, 6.5, 13.5, 7.5, look::kBorder);
            Box(cairo, 11.5, 9.8, 12.5, 10.2, RGB(0x6F, 0xD0, 0x8C));
            break;
        case EFileIcon::Count:
            break;
    }
}

}  // namespace

HIMAGELIST CreateFileIcons() {
    constexpr int kCount = static_cast<int>(EFileIcon::Count);
    const std::shared_ptr<CBitmap> strip = CBitmap::Create(kSide * kCount, kSide, GetDisplayScale());
    const CPixels pixels = strip->GetPixels();
    // Zero is fully transparent in ARGB32, so what Draw leaves out stays clear.
    std::fill_n(pixels.data, static_cast<size_t>(pixels.width) * pixels.height, 0);
    cairo_surface_t* surface = CreateSharedSurface(pixels, CAIRO_FORMAT_ARGB32);
    cairo_t* cairo = cairo_create(surface);
    cairo_scale(cairo, GetDisplayScale(), GetDisplayScale());
    for (int i = 0; i < kCount; ++i) {
        cairo_save(cairo);
        cairo_translate(cairo, i * kSide, 0);
        Draw(cairo, static_cast<EFileIcon>(i));
        cairo_restore(cairo);
    }
    // Cairo paints straight into the strip's pixels, so it has to be finished before the strip is
    // used as a bitmap.
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    strip->SetAlpha(true);
    const HIMAGELIST icons = ImageList_Create(kSide, kSide, ILC_COLOR32, kCount, 1);
    const HGDIOBJ bitmap = AddGdiObject(strip);
    ImageList_Add(icons, static_cast<HBITMAP>(bitmap), nullptr);
    // ImageList_Add copies the pictures, so the bitmap can go and only the list is left to the
    // caller.
    DeleteObject(bitmap);
    return icons;
}
