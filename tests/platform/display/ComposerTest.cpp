/*
 * Builds a small window picture from two single-coloured layers and checks how it is composed into
 * pixels and how differences between two pictures are found. Layers and regions are measured in
 * window units, while the composed output is measured in pixels, that is, units times the scale.
 */
#include "platform/display/Composer.h"

#include <gtest/gtest.h>

namespace {

std::shared_ptr<CLayer> MakeLayer(int width, int height, int scale, double red, double green, double blue) {
    auto layer = std::make_shared<CLayer>(width, height, scale);
    cairo_t* cr = cairo_create(layer->GetBack());
    cairo_set_source_rgb(cr, red, green, blue);
    cairo_paint(cr);
    cairo_destroy(cr);
    // The drawing reaches the front picture through these two calls: the first names the changed
    // part in unscaled units, the second publishes it.
    layer->MarkChanged(RECT{0, 0, width, height});
    layer->Publish();
    return layer;
}

struct CComposed {
    explicit CComposed(int width, int height) : width(width), pixels(size_t(width) * height) {}
    // Borrows the vector's memory, so the view must not outlive this object. The height follows
    // from the number of pixels.
    CPixelView View() { return {pixels.data(), width, static_cast<int>(pixels.size()) / width, width}; }
    // Drops the top byte, so the tests compare colours alone.
    uint32_t At(int x, int y) const { return pixels[size_t(y) * width + x] & 0xFFFFFF; }
    int width;
    std::vector<uint32_t> pixels;
};

// A red frame with a green view at (2, 2), whose right half another window covers.
CTopLevelPicture MakePicture(int scale) {
    CTopLevelPicture picture;
    picture.rect = {100, 100, 110, 108};
    CRegion frame(RECT{0, 0, 10, 8});
    // Regions are in window coordinates and do not overlap: what the view shows is cut out of the
    // frame.
    frame.Subtract(RECT{2, 2, 4, 6});
    picture.layers.push_back({MakeLayer(10, 8, scale, 1, 0, 0), {0, 0}, frame});
    picture.layers.push_back({MakeLayer(4, 4, scale, 0, 1, 0), {2, 2}, CRegion(RECT{2, 2, 4, 6})});
    return picture;
}

}  // namespace

TEST(Composer, ShowsOnlyTheVisiblePartOfEachLayer) {
    const CTopLevelPicture picture = MakePicture(2);
    CComposed composed(20, 16);
    ComposePicture(picture, 2, CRegion(RECT{0, 0, 10, 8}), composed.View());
    // At scale 2 the visible green part, 2 to 4 by 2 to 6, covers pixels 4 to 8 by 4 to 12. The
    // four points lie on both sides of its edges.
    EXPECT_EQ(composed.At(3, 4), 0xFF0000u);
    EXPECT_EQ(composed.At(4, 4), 0x00FF00u);
    EXPECT_EQ(composed.At(7, 11), 0x00FF00u);
    EXPECT_EQ(composed.At(8, 11), 0xFF0000u);
}

TEST(Composer, InvertsMarksOverAllLayersOnceHoweverOftenItDraws) {
    CTopLevelPicture picture = MakePicture(1);
    picture.inverted.push_back({0, 0, 10, 3});
    CComposed composed(10, 8);
    // The second part draws (2, 2) again. Its layers must be redrawn before the inversion, or
    // inverting twice would bring back plain green.
    for (const CRegion& part : {CRegion(RECT{0, 0, 10, 8}), CRegion(RECT{1, 1, 5, 5})})
        ComposePicture(picture, 1, part, composed.View());
    EXPECT_EQ(composed.At(0, 0), 0x00FFFFu);
    EXPECT_EQ(composed.At(2, 2), 0xFF00FFu);
    EXPECT_EQ(composed.At(2, 3), 0x00FF00u);
}

TEST(Composer, FindsWhatMovedAndWhatWasPublished) {
    const CTopLevelPicture before = MakePicture(1);
    CTopLevelPicture after = before;
    // Empties the changes left by MakePicture. The copy points to the same layers, so they are
    // gone for both pictures.
    TakePictureChanges(before);
    EXPECT_TRUE(FindMovedParts(before, after).IsEmpty());
    after.layers[1].visible = CRegion(RECT{2, 2, 6, 6});
    after.layers[0].visible.Subtract(RECT{2, 2, 6, 6});
    // The view showed columns 2 to 4 and now shows 2 to 6, so just columns 4 to 6 have a new
    // owner.
    EXPECT_EQ(FindMovedParts(before, after), CRegion(RECT{4, 2, 6, 6}));
    CTopLevelPicture without = before;
    without.layers.pop_back();
    EXPECT_EQ(FindMovedParts(before, without), CRegion(RECT{2, 2, 4, 6})) << "what lies below it shows again";
    after.layers[1].layer->MarkChanged(RECT{3, 3, 4, 4});
    after.layers[1].layer->Publish();
    // The change at (3, 3) in the layer moves by the view's offset of (2, 2) to (5, 5), which the
    // enlarged visible part includes.
    EXPECT_EQ(TakePictureChanges(after), CRegion(RECT{5, 5, 6, 6}));
}
