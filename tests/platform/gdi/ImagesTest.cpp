/*
 * Checks image lists, icons, cursors and metafiles by drawing them on small canvases and reading
 * single pixels. The pictures have few, clearly different colours, so a pixel tells whether the
 * image, its mask or the ground is showing. Handles are also used after their destruction, where
 * the calls are expected to fail instead of touching freed objects.
 */
#include <gtest/gtest.h>

#include "platform/gdi/Canvas.h"
#include "platform/gdi/IconImage.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/SurfaceDC.h"

namespace {

constexpr COLORREF kMagenta = RGB(255, 0, 255), kGreen = RGB(0, 200, 0), kGround = RGB(10, 20, 30);

TEST(ImageLists, CutStripsAndMaskAColour) {
    const CCanvas strip(7, 2, kMagenta), target(2, 2, kGround);  // three images, and a rest
    // Column 3 is the right column of the second image, which covers columns 2 and 3.
    strip.Fill({3, 0, 4, 2}, kGreen);
    const HIMAGELIST list = ImageList_Create(2, 2, ILC_COLOR24 | ILC_MASK, 0, 4);
    // CLR_DEFAULT takes the colour of the first pixel, magenta, as the transparent one. The result
    // is the index of the first image added.
    EXPECT_EQ(ImageList_AddMasked(list, strip.bitmap, CLR_DEFAULT), 0);
    // CLR_NONE masks nothing, so images 3 to 5 keep their magenta. Six images also exceed the
    // initial room, so the list has to grow.
    EXPECT_EQ(ImageList_AddMasked(list, strip.bitmap, CLR_NONE), 3);
    EXPECT_EQ(ImageList_GetImageCount(list), 6);
    EXPECT_TRUE(ImageList_Draw(list, 1, target.dc, 0, 0, ILD_NORMAL));
    EXPECT_EQ(target.Get(0, 0), kGround);
    EXPECT_EQ(target.Get(1, 0), kGreen);
    // Image 4 is the same piece of the strip as image 1, but without transparency.
    EXPECT_TRUE(ImageList_Draw(list, 4, target.dc, 0, 0, ILD_NORMAL));
    EXPECT_EQ(target.Get(0, 0), kMagenta);
    // The indices end at 5.
    EXPECT_FALSE(ImageList_Draw(list, 6, target.dc, 0, 0, ILD_NORMAL));
    EXPECT_TRUE(ImageList_Replace(list, 4, strip.bitmap, nullptr));
    EXPECT_TRUE(ImageList_Remove(list, 0));
    EXPECT_EQ(ImageList_GetImageCount(list), 5);
    EXPECT_TRUE(ImageList_Destroy(list));
    EXPECT_FALSE(ImageList_Destroy(list));
}

TEST(ImageLists, TakeAMaskBitmap) {
    const CCanvas strip(2, 1, kGreen), target(2, 1, kGround);
    // In memory the low byte comes first, so the row begins with 0x80, whose highest bit belongs
    // to the first pixel. A set bit is transparent.
    const WORD row = 0x0080;  // the first pixel shows the ground
    const HBITMAP mask = CreateBitmap(2, 1, 1, 1, &row);
    const HIMAGELIST list = ImageList_Create(2, 1, ILC_COLOR32 | ILC_MASK, 0, 4);
    EXPECT_EQ(ImageList_Add(list, strip.bitmap, mask), 0);
    ImageList_Draw(list, 0, target.dc, 0, 0, ILD_NORMAL);
    EXPECT_EQ(target.Get(0, 0), kGround);
    EXPECT_EQ(target.Get(1, 0), kGreen);
    ImageList_Destroy(list);
    DeleteObject(mask);
}

TEST(ImageLists, TakeOpacityAsItComes) {
    // No opacity at all: an old picture. Colours above their opacity: not multiplied yet.
    const struct {
        uint32_t pixels[2];
        COLORREF first;
    } cases[] = {{{0x00FF0000, 0x0000FF00}, RGB(255, 0, 0)},
                 {{0x80FF0000, 0xFF00FF00}, RGB(128, 0, 0)},
                 {{0x80800000, 0xFF00FF00}, RGB(128, 0, 0)}};
    for (const auto& example : cases) {
        // On a black ground the drawn colour is the multiplied one, with nothing added from below.
        const CCanvas strip(2, 1), target(2, 1, 0);
        std::copy_n(example.pixels, 2, strip.bits);
        const HIMAGELIST list = ImageList_Create(2, 1, ILC_COLOR32, 0, 4);
        ImageList_Add(list, strip.bitmap, nullptr);
        ImageList_Draw(list, 0, target.dc, 0, 0, ILD_NORMAL);
        // Multiplying may round either way.
        EXPECT_NEAR(GetRValue(target.Get(0, 0)), GetRValue(example.first), 1);
        EXPECT_EQ(target.Get(1, 0), RGB(0, 255, 0));
        ImageList_Destroy(list);
    }
}

TEST(Icons, KeepHotSpotMaskAndColours) {
    const CCanvas colours(4, 4, kGreen);
    // The first byte in memory is 0xF0, four set bits for the four pixels of the upper row.
    const WORD rows[4] = {0x00F0, 0, 0, 0};  // the upper row shows the ground
    const HBITMAP mask = CreateBitmap(4, 4, 1, 1, rows);
    // FALSE makes it a cursor, for which the hot spot at (3, 1) counts.
    const ICONINFO info{FALSE, 3, 1, mask, colours.bitmap};
    const HICON cursor = CreateIconIndirect(&info);
    ASSERT_TRUE(cursor);
    CIconImage image;
    ASSERT_TRUE(GetIconImage(cursor, 0, &image));
    EXPECT_EQ(image.width, 4);
    EXPECT_EQ(image.hotSpot.x, 3);
    EXPECT_EQ(image.hotSpot.y, 1);
    // A masked pixel loses its colour too, not just its opacity. Index 4 begins the second row,
    // which is opaque; green 200 is 0xC8.
    EXPECT_EQ(image.pixels[0], 0u);
    EXPECT_EQ(image.pixels[4], 0xFF00C800);
    ICONINFO back;
    ASSERT_TRUE(GetIconInfo(cursor, &back));
    EXPECT_FALSE(back.fIcon);
    EXPECT_EQ(back.xHotspot, 3u);
    // GetIconInfo hands out new bitmaps that the caller has to delete.
    DeleteObject(back.hbmMask);
    DeleteObject(back.hbmColor);
    DeleteObject(mask);
    EXPECT_TRUE(DestroyIcon(cursor));
    EXPECT_FALSE(GetIconImage(cursor, 0, &image));
}

TEST(Icons, SystemOnesAreSharedAndStay) {
    const HCURSOR arrow = LoadCursorW(nullptr, IDC_ARROW);
    EXPECT_EQ(LoadCursorW(nullptr, IDC_ARROW), arrow);
    CIconImage image;
    EXPECT_TRUE(GetIconImage(arrow, 0, &image));
    EXPECT_EQ(image.systemCursor, 0x7F00u);
    // Destroying a shared cursor reports success but must leave it usable, since others hold the
    // same handle.
    EXPECT_TRUE(DestroyCursor(arrow));
    EXPECT_TRUE(GetIconImage(arrow, 0, &image));
    EXPECT_TRUE(LoadIconW(nullptr, IDI_WARNING));
    EXPECT_EQ(LoadIconW(nullptr, MAKEINTRESOURCEW(77)), nullptr);
}

TEST(Metafiles, ScaleWithoutLoss) {
    // The frame is in hundredths of a millimetre: 2540 are one inch.
    const RECT frame{0, 0, 2540, 2540};  // 96 pixels
    const HDC recording = CreateEnhMetaFileW(nullptr, nullptr, &frame, nullptr);
    const RECT half{0, 0, 48, 96};
    FillRect(recording, &half, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    const HENHMETAFILE metafile = CloseEnhMetaFile(recording);
    ASSERT_TRUE(metafile);
    // Closing ends the recording context, so drawing on it has to fail.
    EXPECT_FALSE(FillRect(recording, &half, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH))));
    const CCanvas large(400, 4), small(6, 2);
    // The black half ends at 48 of 96. Enlarged to 400 it ends at column 200; reduced to columns 1
    // to 5 it ends at column 3.
    const RECT enlarged{0, 0, 400, 400}, reduced{1, 0, 5, 1};
    EXPECT_TRUE(PlayEnhMetaFile(large.dc, metafile, &enlarged));
    EXPECT_EQ(large.Get(198, 2), 0u);
    EXPECT_EQ(large.Get(201, 2), RGB(255, 255, 255));
    EXPECT_TRUE(PlayEnhMetaFile(small.dc, metafile, &reduced));
    EXPECT_EQ(small.Get(0, 0), RGB(255, 255, 255));
    EXPECT_EQ(small.Get(2, 0), 0u);
    EXPECT_GT(GetRValue(small.Get(3, 0)), 240);  // the edge may be smooth
    EXPECT_TRUE(DeleteEnhMetaFile(metafile));
    EXPECT_FALSE(PlayEnhMetaFile(small.dc, metafile, &reduced));
}

}  // namespace
