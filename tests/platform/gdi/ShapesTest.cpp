/*
 * Draws lines, rectangles and fills on small canvases and compares exact pixels, then checks
 * clipping, mapped units, contexts on a scaled layer and refused handles. The expected pictures
 * rest on the rule that right and bottom edges are not part of a rectangle. Mapping and clipping
 * are state of the context, so the order of the calls that set them matters.
 */
#include <gtest/gtest.h>

#include "platform/gdi/Canvas.h"
#include "platform/gdi/SurfaceDC.h"

namespace {

TEST(Shapes, LinesAndRectanglesCoverWholePixels) {
    const CCanvas canvas(12, 6);
    Rectangle(canvas.dc, 0, 0, 5, 5);
    MoveToEx(canvas.dc, 6, 0, nullptr);
    LineTo(canvas.dc, 10, 0);  // without its last pixel
    MoveToEx(canvas.dc, 10, 2, nullptr);
    // The end point is left out in this direction too: going from x = 10 to 6 sets 10, 9, 8 and 7.
    LineTo(canvas.dc, 6, 2);
    MoveToEx(canvas.dc, 11, 5, nullptr);
    LineTo(canvas.dc, 11, 2);
    const RECT frame{6, 3, 10, 6};
    FrameRect(canvas.dc, &frame, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    EXPECT_EQ(canvas.Show(),
              "#####.####..\n"
              "#...#.......\n"
              "#...#..####.\n"
              "#...#.####.#\n"
              "#####.#..#.#\n"
              "......####.#\n");
}

TEST(Shapes, WidePensLieAroundTheirPath) {
    const CCanvas canvas(7, 5);
    const HPEN pen = CreatePen(PS_SOLID, 3, 0);
    SelectObject(canvas.dc, pen);
    SelectObject(canvas.dc, GetStockObject(NULL_BRUSH));
    // Both ends lie outside the canvas, so only the width counts: 3 rows around y = 2.
    MoveToEx(canvas.dc, -5, 2, nullptr);
    LineTo(canvas.dc, 12, 2);
    EXPECT_EQ(canvas.Show(), ".......\n#######\n#######\n#######\n.......\n");
    DeleteObject(pen);
}

TEST(Shapes, ClippingAddsUpAndComesBack) {
    const CCanvas canvas(6, 3);
    const RECT all{0, 0, 6, 3};
    const int state = SaveDC(canvas.dc);
    EXPECT_EQ(IntersectClipRect(canvas.dc, 1, 0, 5, 2), SIMPLEREGION);
    // Leaves columns 1, 3 and 4 of the first two rows, which no single rectangle can describe.
    EXPECT_EQ(ExcludeClipRect(canvas.dc, 2, 0, 3, 3), COMPLEXREGION);
    FillRect(canvas.dc, &all, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    EXPECT_EQ(canvas.Show(), ".#.##.\n.#.##.\n......\n");
    EXPECT_TRUE(RestoreDC(canvas.dc, state));
    Ellipse(canvas.dc, -20, -20, 30, 30);  // covers all, through cairo's clipping
    EXPECT_EQ(canvas.Show(), "......\n......\n......\n");
    // The first restore has used up the saved state.
    EXPECT_FALSE(RestoreDC(canvas.dc, state));
}

TEST(Shapes, UnitsCanBeMovedScaledAndTurned) {
    const CCanvas canvas(8, 8);
    // The extents set next take effect only in a mode that lets them be chosen, so the mode comes
    // first.
    SetMapMode(canvas.dc, MM_ANISOTROPIC);
    SetWindowExtEx(canvas.dc, 4, 4, nullptr);
    SetViewportExtEx(canvas.dc, 8, -8, nullptr);  // y counts upwards
    SetViewportOrgEx(canvas.dc, 0, 8, nullptr);
    // One unit is 2 pixels: x goes to 2 * x and y to 8 - 2 * y. The rectangle therefore covers
    // columns 2 to 5 and rows 6 and 7.
    const RECT rect{1, 0, 3, 1};
    FillRect(canvas.dc, &rect, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    SetMapMode(canvas.dc, MM_TEXT);
    SetViewportOrgEx(canvas.dc, 0, 0, nullptr);
    EXPECT_EQ(canvas.Get(2, 7), 0u);
    EXPECT_EQ(canvas.Get(5, 6), 0u);
    EXPECT_NE(canvas.Get(2, 5), 0u);
    EXPECT_NE(canvas.Get(6, 7), 0u);
}

TEST(Shapes, AWindowContextStaysInItsPart) {
    const auto layer = std::make_shared<CLayer>(10, 10, 2);
    layer->Publish();
    layer->TakeChanges();
    const HDC dc = CreateSurfaceDC(layer, {4, 4}, CRegion(RECT{4, 4, 8, 8}), reinterpret_cast<HWND>(5));
    EXPECT_EQ(GetWindowFromDC(dc), reinterpret_cast<HWND>(5));
    // Reaches far beyond the region of 4 x 4 units, which at scale 2 covers pixels 8 to 15 in both
    // directions.
    const RECT rect{-10, -10, 20, 20};
    FillRect(dc, &rect, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    // Cairo may hold drawing back, so it has to be flushed before the pixels are read directly.
    cairo_surface_flush(layer->GetBack());
    const auto* pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(layer->GetBack()));
    const int stride = cairo_image_surface_get_stride(layer->GetBack()) / 4;
    const auto isBlack = [&](int x, int y) { return (pixels[y * stride + x] & 0xFFFFFF) == 0; };
    EXPECT_TRUE(isBlack(8, 8) && isBlack(15, 15));
    EXPECT_FALSE(isBlack(7, 8) || isBlack(16, 15));

    // The pointer and stride above belong to the surface before this call and must not be used
    // after it.
    layer->Resize(20, 20);  // the context goes on with the new pixels
    SetPixel(dc, 0, 0, RGB(255, 0, 0));
    EXPECT_EQ(GetPixel(dc, 0, 0), RGB(255, 0, 0));
    DeleteSurfaceDC(dc);
    EXPECT_FALSE(FillRect(dc, &rect, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH))));
}

TEST(Shapes, DeadAndWrongHandlesAreRefused) {
    const HBRUSH brush = CreateSolidBrush(0);
    // Made while the brush still lives, so the canvas cannot be given the freed handle.
    const CCanvas canvas(2, 2);
    EXPECT_TRUE(DeleteObject(brush));
    EXPECT_FALSE(DeleteObject(brush));
    EXPECT_EQ(SelectObject(canvas.dc, brush), nullptr);
    const RECT rect{0, 0, 2, 2};
    EXPECT_FALSE(FillRect(canvas.dc, &rect, brush));
    EXPECT_FALSE(FillRect(canvas.dc, &rect, reinterpret_cast<HBRUSH>(canvas.dc)));
    EXPECT_FALSE(FillRect(nullptr, &rect, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH))));
    EXPECT_EQ(GetObjectType(brush), 0u);
    EXPECT_FALSE(DeleteDC(reinterpret_cast<HDC>(GetStockObject(BLACK_PEN))));
}

}  // namespace
