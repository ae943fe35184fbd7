/*
 * Checks the two pictures of a layer: drawing goes to the back one, and Publish makes it the front
 * one that CopyFront reads. Changes follow the same path, since TakeChanges reports a marked part
 * after it was published and then forgets it.
 */
#include "platform/display/Layer.h"

#include <gtest/gtest.h>

namespace {

// Draws in layer units with a colour written as 0xRRGGBB and marks the part as changed, but leaves
// publishing to the test.
void Paint(CLayer& layer, const RECT& rect, uint32_t colour) {
    cairo_t* cr = cairo_create(layer.GetBack());
    cairo_set_source_rgb(cr, (colour >> 16 & 255) / 255.0, (colour >> 8 & 255) / 255.0,
                         (colour & 255) / 255.0);
    cairo_rectangle(cr, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
    cairo_fill(cr);
    cairo_destroy(cr);
    layer.MarkChanged(rect);
}

// Reads one pixel without its top byte. Its coordinates count real pixels, so at scale 2 they are
// twice those given to Paint.
uint32_t FrontPixel(const CLayer& layer, int x, int y) {
    uint32_t pixel = 0;
    layer.CopyFront({x, y, x + 1, y + 1}, &pixel, 1);
    return pixel & 0xFFFFFF;
}

}  // namespace

TEST(Layer, ShowsOnlyWhatWasPublished) {
    CLayer layer(10, 10, 2);
    Paint(layer, {0, 0, 10, 10}, 0xFF0000);
    layer.Publish();
    // Forgets the first picture's changes, so the later checks see the green square alone.
    layer.TakeChanges();
    Paint(layer, {4, 4, 6, 6}, 0x00FF00);
    EXPECT_EQ(FrontPixel(layer, 9, 9), 0xFF0000u);
    EXPECT_TRUE(layer.TakeChanges().IsEmpty());
    layer.Publish();
    // Units 4 to 6 are pixels 8 to 12 at scale 2, so pixel 8 is green and pixel 7 still red.
    EXPECT_EQ(FrontPixel(layer, 8, 8), 0x00FF00u);
    EXPECT_EQ(FrontPixel(layer, 7, 8), 0xFF0000u);
    EXPECT_EQ(layer.TakeChanges(), CRegion(RECT{4, 4, 6, 6}));
}

TEST(Layer, KeepsTheOldPictureUntilTheResizedOneIsDrawn) {
    CLayer layer(10, 10, 1);
    Paint(layer, {0, 0, 10, 10}, 0x0000FF);
    layer.Publish();
    layer.Resize(20, 5);
    EXPECT_EQ(FrontPixel(layer, 9, 9), 0x0000FFu);
    EXPECT_EQ(FrontPixel(layer, 19, 2), 0x0000FFu) << "the edge goes on where no picture is yet";
    // Draws the right half alone. The left half must keep its blue from before the resize.
    Paint(layer, {10, 0, 20, 5}, 0x00FF00);
    layer.Publish();
    EXPECT_EQ(FrontPixel(layer, 5, 4), 0x0000FFu);
    EXPECT_EQ(FrontPixel(layer, 19, 4), 0x00FF00u);
}

TEST(Layer, TurnsPicturesOfOpenGlViews) {
    CLayer layer(2, 2, 1);
    std::vector<uint32_t> pixels{1, 2, 3, 4};  // bottom row first
    layer.ExchangePicture(pixels, 2, 2);
    uint32_t shown[4] = {};
    layer.CopyFront({0, 0, 2, 2}, shown, 2);
    EXPECT_EQ(std::vector<uint32_t>(shown, shown + 4), (std::vector<uint32_t>{3, 4, 1, 2}));
    // Three pixels cannot fill 2 by 2, so the call must leave the shown picture as it was.
    std::vector<uint32_t> tooSmall(3);
    layer.ExchangePicture(tooSmall, 2, 2);
    EXPECT_EQ(FrontPixel(layer, 0, 0), 3u);
    Paint(layer, {1, 0, 2, 1}, 0x00FF00);
    layer.Publish();
    EXPECT_EQ(FrontPixel(layer, 1, 0), 0x00FF00u);
    // Publishing a partial drawing must not lose the exchanged picture around it.
    EXPECT_EQ(FrontPixel(layer, 0, 0), 3u);
}
