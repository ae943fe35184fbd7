/*
 * Checks bitmaps with caller-visible bits: conversion between depths, row order, shared memory,
 * and the refusal of damaged headers. The tests describe the bits with a header built by MakeDib
 * and passed on through Info, and mostly draw on or compare with a CCanvas. Conversions at 8 bits
 * and below also use the colour table behind the header, so the same CDib must go with the bytes
 * from reading to writing.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <vector>

#include "platform/gdi/Canvas.h"

namespace {

// The table follows the header directly, as in a BITMAPINFO but with room for the 256 entries that
// 8 bits can need. For BI_BITFIELDS its first three entries hold the colour masks.
struct CDib {
    BITMAPINFOHEADER header;
    uint32_t colours[256];
};

// A negative height means that the top row comes first. The table starts out black.
CDib MakeDib(int width, int height, WORD bits) {
    CDib dib{};
    dib.header = {sizeof(BITMAPINFOHEADER), width, height, 1, bits, BI_RGB};
    return dib;
}
// Points into the given object, which must outlive the use of the result.
BITMAPINFO* Info(CDib& dib) {
    return reinterpret_cast<BITMAPINFO*>(&dib.header);
}

TEST(Bitmaps, SurviveEveryDepthBothWays) {
    for (const WORD bits : {1, 4, 8, 16, 24, 32})
        for (const int sign : {1, -1}) {
            const CCanvas canvas(5, 3);
            // Colours that every depth has.
            canvas.Fill({1, 0, 2, 2}, 0);
            // The black parts are not symmetrical, so a picture that is mirrored or upside down
            // would be noticed.
            canvas.Fill({4, 2, 5, 3}, 0);
            if (bits > 1)
                canvas.Fill({2, 1, 4, 2}, RGB(255, 0, 0));
            CDib dib = MakeDib(5, 3 * sign, bits);
            // Rows are padded to 4 bytes: 5 pixels of 24 bits are 120 bits, which take 16 bytes,
            // or 48 for three rows.
            std::vector<uint8_t> bytes((5 * bits + 31) / 32 * 4 * 3, 0xEE);
            // At 8 bits and below this also fills the colour table that SetDIBits and
            // StretchDIBits read next.
            ASSERT_EQ(GetDIBits(canvas.dc, canvas.bitmap, 0, 3, bytes.data(), Info(dib), DIB_RGB_COLORS), 3);
            const CCanvas other(5, 3);
            EXPECT_EQ(SetDIBits(other.dc, other.bitmap, 0, 3, bytes.data(), Info(dib), DIB_RGB_COLORS), 3);
            EXPECT_EQ(other.GetPixels(), canvas.GetPixels()) << bits << " bits";
            const CCanvas third(5, 3);
            StretchDIBits(third.dc, 0, 0, 5, 3, 0, 0, 5, 3, bytes.data(), Info(dib), DIB_RGB_COLORS, SRCCOPY);
            EXPECT_EQ(third.GetPixels(), canvas.GetPixels()) << bits << " bits";
        }
}

TEST(Bitmaps, RowsBeginAtTheBottomUnlessTheHeightIsNegative) {
    const CCanvas canvas(2, 2);
    canvas.Fill({0, 0, 2, 1}, RGB(1, 2, 3));
    CDib dib = MakeDib(2, 2, 24);
    uint8_t bytes[16];
    GetDIBits(canvas.dc, canvas.bitmap, 0, 2, bytes, Info(dib), DIB_RGB_COLORS);
    // The lower row is white and comes first.
    EXPECT_EQ(bytes[0], 255);
    const uint8_t upper[] = {3, 2, 1, 3, 2, 1, 0, 0};  // blue first, padded
    // Two pixels take 6 bytes, padded to 8, so the upper row begins at byte 8. The comparison
    // includes the two padding bytes, which must be written as zeros.
    EXPECT_EQ(std::memcmp(bytes + 8, upper, 8), 0);
    dib = MakeDib(2, -2, 24);
    GetDIBits(canvas.dc, canvas.bitmap, 0, 1, bytes, Info(dib), DIB_RGB_COLORS);
    EXPECT_EQ(std::memcmp(bytes, upper, 8), 0);
}

TEST(Bitmaps, SectionsShareTheirBitsWithTheCaller) {
    for (const WORD bits : {8, 24, 32}) {
        CDib dib = MakeDib(3, 2, bits);
        dib.colours[1] = 0x0000FF;  // blue
        dib.colours[2] = 0xFF0000;  // red
        uint8_t* bytes = nullptr;
        const HBITMAP bitmap = CreateDIBSection(nullptr, Info(dib), DIB_RGB_COLORS,
                                                reinterpret_cast<void**>(&bytes), nullptr, 0);
        ASSERT_TRUE(bitmap && bytes);
        const HDC dc = CreateCompatibleDC(nullptr);
        SelectObject(dc, bitmap);
        // With 8 bits the byte is an index into the table, otherwise it is the blue part of the
        // pixel. The rest of the pixel is still zero from the creation.
        bytes[0] = bits == 8 ? 1 : 0xFF;  // the lower left pixel, blue
        EXPECT_EQ(GetPixel(dc, 0, 1), RGB(0, 0, 255));
        SetPixel(dc, 0, 0, RGB(255, 0, 0));
        // Three pixels take 4 bytes at 8 bits, 9 padded to 12 at 24 bits, and 12 at 32 bits. The
        // second row in memory is the upper one.
        const uint8_t* upper = bytes + (bits == 32 ? 12 : bits == 24 ? 12 : 4);
        EXPECT_EQ(bits == 8 ? upper[0] : upper[2], bits == 8 ? 2 : 0xFF);

        DIBSECTION section;
        EXPECT_EQ(GetObjectW(bitmap, sizeof section, &section), static_cast<int>(sizeof section));
        EXPECT_EQ(section.dsBm.bmBitsPixel, bits);
        EXPECT_EQ(section.dsBm.bmBits, bytes);
        // The bitmap is still selected, so the device context has to go first.
        DeleteDC(dc);
        DeleteObject(bitmap);
    }
}

TEST(Bitmaps, DamagedHeadersAreRefused) {
    const uint8_t bits[64] = {};
    // Tries one header with both ways of creating a bitmap and requires that they agree. The 64
    // bytes are enough for the valid case, which needs four rows of 12.
    const auto works = [&](const CDib& given) {
        CDib dib = given;
        void* memory = nullptr;
        const HBITMAP section = CreateDIBSection(nullptr, Info(dib), DIB_RGB_COLORS, &memory, nullptr, 0);
        const HBITMAP bitmap =
            CreateDIBitmap(nullptr, &dib.header, CBM_INIT, bits, Info(dib), DIB_RGB_COLORS);
        EXPECT_EQ(section != nullptr, bitmap != nullptr);
        DeleteObject(section);
        DeleteObject(bitmap);
        return section != nullptr;
    };
    EXPECT_TRUE(works(MakeDib(4, 4, 24)));
    EXPECT_FALSE(works(MakeDib(0, 4, 24)));
    EXPECT_FALSE(works(MakeDib(-4, 4, 24)));
    EXPECT_FALSE(works(MakeDib(4, 0, 24)));
    // INT32_MIN has no positive counterpart, so negating it cannot give a height.
    EXPECT_FALSE(works(MakeDib(4, INT32_MIN, 24)));
    // 0x40000001 times 32 is 0x800000020; cut to 32 bits it would be 32 bits, a harmless-looking
    // row of 4 bytes.
    EXPECT_FALSE(works(MakeDib(0x40000001, 4, 32)));  // the row's size overflows 32 bits
    EXPECT_FALSE(works(MakeDib(4, 4, 7)));
    CDib dib = MakeDib(4, 4, 24);
    // Shorter than the header that the other fields belong to.
    dib.header.biSize = 12;
    EXPECT_FALSE(works(dib));
    dib = MakeDib(4, 4, 8);
    dib.header.biCompression = BI_RLE8;
    EXPECT_FALSE(works(dib));
    dib = MakeDib(4, 4, 16);
    dib.header.biCompression = BI_BITFIELDS;
    dib.colours[0] = 0x5;  // bits with a gap
    dib.colours[1] = dib.colours[2] = 0xFF;
    EXPECT_FALSE(works(dib));
}

TEST(Bitmaps, PackedBitsAreCheckedAgainstTheirBuffer) {
    CDib dib = MakeDib(4, 4, 8);
    dib.header.biClrUsed = 2;
    // 40 bytes of header, 2 colours of 4 bytes and 4 rows of 4 bytes: the pixels begin at 48 and
    // end at 64.
    std::vector<uint8_t> packed(sizeof(BITMAPINFOHEADER) + 2 * 4 + 16);
    std::memcpy(packed.data(), &dib.header, sizeof dib.header);
    const void* bits = nullptr;
    EXPECT_TRUE(FindPackedDibBits(packed.data(), packed.size(), &bits));
    EXPECT_EQ(bits, packed.data() + 48);
    // Each length below 64 cuts off something that the header promises, even if it is one byte of
    // the last row.
    for (size_t size = 0; size < packed.size(); ++size) {
        const std::vector<uint8_t> cut(packed.begin(), packed.begin() + size);
        EXPECT_FALSE(FindPackedDibBits(cut.data(), cut.size(), &bits)) << size;
    }
    // Four times this number wraps around in 32 bits, so the table's size must be checked before
    // it is added.
    dib.header.biClrUsed = 0xFFFFFFFF;
    std::memcpy(packed.data(), &dib.header, sizeof dib.header);
    EXPECT_FALSE(FindPackedDibBits(packed.data(), packed.size(), &bits));
}

TEST(Bitmaps, TurnByAQuarter) {
    const CCanvas canvas(3, 2);
    // The picture is "##." above "...". Clockwise its upper row becomes the right column, the
    // other way it becomes the left one, read from the bottom.
    canvas.Fill({0, 0, 2, 1}, 0);
    for (const bool clockwise : {true, false}) {
        const HBITMAP turned = CreateTurnedBitmap(canvas.bitmap, clockwise);
        const CCanvas shown(2, 3);
        const HDC dc = CreateCompatibleDC(nullptr);
        SelectObject(dc, turned);
        BitBlt(shown.dc, 0, 0, 2, 3, dc, 0, 0, SRCCOPY);
        EXPECT_EQ(shown.Show(), clockwise ? ".#\n.#\n..\n" : "..\n#.\n#.\n");
        DeleteDC(dc);
        DeleteObject(turned);
    }
}

TEST(Bitmaps, ACompatibleBitmapTellsItsHeader) {
    // The temporary canvas lives until the end of this statement, long enough to lend its depth of
    // 32 bits.
    const HBITMAP bitmap = CreateCompatibleBitmap(CCanvas(1, 1).dc, 7, 5);
    CDib dib{};
    dib.header.biSize = sizeof(BITMAPINFOHEADER);
    // With no buffer and a bit count of 0, the call fills in the header and copies no pixels.
    EXPECT_EQ(GetDIBits(nullptr, bitmap, 0, 0, nullptr, Info(dib), DIB_RGB_COLORS), 5);
    EXPECT_EQ(dib.header.biWidth, 7);
    EXPECT_EQ(dib.header.biHeight, 5);
    EXPECT_EQ(dib.header.biBitCount, 32);
    DeleteObject(bitmap);
}

}  // namespace
