/*
 * Checks block transfers pixel by pixel: raster codes, inverting, overlap, one-bit masks,
 * stretching, source edges and recordings. Results are compared as raw pixels, as single colours
 * or as the text from Show, with '.' for white and '#' for black. Scatter supplies repeatable
 * noise where varied bits are needed.
 */
#include <gtest/gtest.h>

#include <random>

#include "platform/gdi/Canvas.h"
#include "platform/gdi/SurfaceDC.h"

namespace {

// Any pixels, the same at each run.
void Scatter(const CCanvas& canvas, int count, unsigned seed) {
    std::mt19937 random(seed);
    for (int i = 0; i < count; ++i)
        canvas.bits[i] = random() | 0xFF000000;
}

TEST(Raster, EveryCodeFollowsItsTruthTable) {
    constexpr int kWidth = 19, kHeight = 3;  // neither a multiple of a vector
    const CCanvas source(kWidth, kHeight), target(kWidth, kHeight);
    // A COLORREF holds red in its lowest byte, a pixel holds it in bits 16 to 23, hence two
    // spellings of one colour.
    const COLORREF pattern = RGB(0x5A, 0x0F, 0x33);
    const uint32_t patternPixel = 0x5A0F33;
    const HBRUSH brush = CreateSolidBrush(pattern);
    SelectObject(target.dc, brush);
    for (unsigned table = 0; table < 256; ++table) {
        // Both are filled anew for each code, because the blit overwrites the target.
        Scatter(source, kWidth * kHeight, 1);
        Scatter(target, kWidth * kHeight, 2);
        const std::u32string from = source.GetPixels(), before = target.GetPixels();
        ASSERT_TRUE(BitBlt(target.dc, 0, 0, kWidth, kHeight, source.dc, 0, 0, table << 16));
        const std::u32string after = target.GetPixels();
        for (size_t i = 0; i < after.size(); ++i)
            for (int bit = 0; bit < 24; ++bit) {
                // Pattern, source and old target bit form the row of the table. SRCCOPY has the
                // table 0xCC, binary 11001100, which is set in rows 2, 3, 6 and 7, just where the
                // source bit is 1.
                const unsigned row =
                    (patternPixel >> bit & 1) * 4 + (from[i] >> bit & 1) * 2 + (before[i] >> bit & 1);
                ASSERT_EQ(after[i] >> bit & 1, table >> row & 1) << "code " << table << ", pixel " << i;
            }
    }
    DeleteObject(brush);
}

TEST(Raster, InvertingTwiceGivesBackTheSamePixels) {
    for (const int scale : {1, 2}) {
        const auto layer = std::make_shared<CLayer>(40, 20, scale);
        const HDC dc = CreateSurfaceDC(layer, {3, 2}, CRegion(RECT{3, 2, 30, 18}), nullptr);
        const CCanvas noise(40, 20);
        Scatter(noise, 800, 3);
        BitBlt(dc, 0, 0, 40, 20, noise.dc, 0, 0, SRCCOPY);
        const size_t bytes = size_t(cairo_image_surface_get_stride(layer->GetBack())) *
                             cairo_image_surface_get_height(layer->GetBack());
        const auto picture = [&] {
            return std::string(reinterpret_cast<char*>(cairo_image_surface_get_data(layer->GetBack())),
                               bytes);
        };
        const std::string before = picture();
        const HBRUSH dots = CreateHatchBrush(HS_DIAGCROSS, RGB(90, 90, 90));
        SelectObject(dc, dots);
        const RECT rect{5, 5, 22, 14};
        const auto draw = [&] {
            PatBlt(dc, 1, 1, 30, 4, PATINVERT);
            DrawFocusRect(dc, &rect);
            // Inverts whatever lies under the line, so a second pass undoes it like the two XOR
            // calls above.
            SetROP2(dc, R2_NOT);
            MoveToEx(dc, 2, 3, nullptr);
            LineTo(dc, 25, 12);
        };
        draw();
        EXPECT_NE(picture(), before);
        draw();
        EXPECT_EQ(picture(), before);
        DeleteSurfaceDC(dc);
        DeleteObject(dots);
    }
}

TEST(Raster, CopiesWithinOnePictureReadWhatWasThereBefore) {
    const CCanvas canvas(6, 1);
    for (uint32_t i = 0; i < 6; ++i)
        canvas.bits[i] = 0xFF000000 | i;
    // Copying in place from left to right would spread pixel 0 over the whole row; the result has
    // to be 0, 0, 1, 2, 3, 4.
    BitBlt(canvas.dc, 1, 0, 5, 1, canvas.dc, 0, 0, SRCCOPY);
    for (uint32_t i = 1; i < 6; ++i)
        EXPECT_EQ(canvas.bits[i], 0xFF000000 | (i - 1));
}

TEST(Raster, AMaskOfTwoColoursCutsOutAPicture) {
    // The classic way to draw without the ground: a mask by the background colour, then AND and paint.
    const CCanvas picture(4, 1, RGB(255, 0, 255)), target(4, 1, RGB(10, 20, 30));
    picture.Fill({1, 0, 3, 1}, RGB(200, 100, 50));
    const HDC mask = CreateCompatibleDC(nullptr);
    const HBITMAP bits = CreateBitmap(4, 1, 1, 1, nullptr);
    SelectObject(mask, bits);
    SetBkColor(picture.dc, RGB(255, 0, 255));
    // Pixels that equal the background colour of the source context become white in the mask and
    // the others black, so that colour has to be set first.
    BitBlt(mask, 0, 0, 4, 1, picture.dc, 0, 0, SRCCOPY);
    EXPECT_EQ(GetPixel(mask, 0, 0), RGB(255, 255, 255));
    EXPECT_EQ(GetPixel(mask, 1, 0), RGB(0, 0, 0));

    // On the way back to colour, black mask bits take the text colour of the destination and white
    // ones its background colour. These settings keep the figure and blacken the ground. The
    // target has the default black on white, which does the opposite, so the final OR adds the
    // figure to a black hole.
    SetTextColor(picture.dc, RGB(255, 255, 255));
    SetBkColor(picture.dc, RGB(0, 0, 0));
    BitBlt(picture.dc, 0, 0, 4, 1, mask, 0, 0, SRCAND);  // the ground becomes black
    BitBlt(target.dc, 0, 0, 4, 1, mask, 0, 0, SRCAND);
    BitBlt(target.dc, 0, 0, 4, 1, picture.dc, 0, 0, SRCPAINT);
    EXPECT_EQ(target.Get(0, 0), RGB(10, 20, 30));
    EXPECT_EQ(target.Get(1, 0), RGB(200, 100, 50));
    EXPECT_EQ(target.Get(3, 0), RGB(10, 20, 30));
    DeleteDC(mask);
    DeleteObject(bits);
}

TEST(Raster, StretchesSharplyByWholeNumbersAndMirrors) {
    const CCanvas source(2, 1, 0), target(6, 1);
    source.Fill({0, 0, 1, 1}, RGB(255, 255, 255));
    EXPECT_TRUE(StretchBlt(target.dc, 0, 0, 6, 1, source.dc, 0, 0, 2, 1, SRCCOPY));
    EXPECT_EQ(target.Show(), "...###\n");
    // A negative width runs leftwards from 6 and so covers the same pixels 0 to 5 in reverse.
    EXPECT_TRUE(StretchBlt(target.dc, 6, 0, -6, 1, source.dc, 0, 0, 2, 1, SRCCOPY));
    EXPECT_EQ(target.Show(), "###...\n");
}

TEST(Raster, PartsOutsideOfTheSourceAreLeftAlone) {
    const CCanvas source(2, 2, 0), target(5, 2);
    // Target x reads source x - 1 one row further down, so only x = 1 and 2 in the first row find
    // a pixel.
    BitBlt(target.dc, 0, 0, 5, 2, source.dc, -1, 1, SRCCOPY);
    EXPECT_EQ(target.Show(), ".##..\n.....\n");
}

TEST(Raster, RecordingsRefuseCodesThatNeedPixels) {
    const HDC dc = CreateEnhMetaFileW(nullptr, nullptr, nullptr, nullptr);
    const CCanvas source(2, 2);
    // These two codes combine with pixels already there, which a recording does not have; SRCCOPY
    // and BLACKNESS need none.
    EXPECT_FALSE(PatBlt(dc, 0, 0, 2, 2, PATINVERT));
    EXPECT_FALSE(BitBlt(dc, 0, 0, 2, 2, source.dc, 0, 0, SRCAND));
    EXPECT_TRUE(BitBlt(dc, 0, 0, 2, 2, source.dc, 0, 0, SRCCOPY));
    EXPECT_TRUE(PatBlt(dc, 0, 0, 2, 2, BLACKNESS));
    DeleteEnhMetaFile(CloseEnhMetaFile(dc));
}

}  // namespace
