/*
 * Builds enhanced metafiles as raw bytes, loads them and checks the pixels they play back. The
 * constructor of CStored writes the header, Add appends one record after another, and a record of
 * kind kEnd has to come last. MakePicture gives the well-formed recording that one test plays and
 * another cuts short; the tiles are recorded through the API instead.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <vector>

#include "platform/gdi/Canvas.h"

namespace {

// A recording as other programs store it.
class CStored {
public:
    CStored() {
        // Bounds, a frame of 96 pixels, signature, version, sizes, 4 objects, no description, the device.
        Add(1, {0, 0, 95, 95, 0, 0, 2540, 2540, 0x464D4520, 0x10000, 0, 0, 4, 0, 0, 0, 1920, 1080, 508, 286});
    }
    // Puts the kind and the size in bytes before the fields. The size counts these two as well, so
    // three fields give (3 + 2) * 4 = 20.
    void Add(uint32_t kind, std::vector<int> fields) {
        fields.insert(fields.begin(), {static_cast<int>(kind), static_cast<int>(fields.size() + 2) * 4});
        const auto* data = reinterpret_cast<const BYTE*>(fields.data());
        bytes.insert(bytes.end(), data, data + fields.size() * 4);
    }
    HENHMETAFILE Load() const { return SetEnhMetaFileBits(static_cast<UINT>(bytes.size()), bytes.data()); }

    std::vector<BYTE> bytes;
};

constexpr uint32_t kEnd = 14;

CStored MakePicture() {
    CStored stored;
    stored.Add(39, {1, BS_SOLID, 0x0000FF, 0});  // a red brush
    stored.Add(37, {1});                         // selected
    stored.Add(37, {static_cast<int>(0x80000000 | NULL_PEN)});
    stored.Add(43, {0, 0, 49, 97});  // fills the left half
    stored.Add(24, {0});
    stored.Add(18, {TRANSPARENT});
    // "Hi" at (60, 10), placed by its own widths
    stored.Add(84, {0, 0, 95, 95, 1, 0, 0, 60, 10, 2, 76, 0, 0, 0, 0, 0, 80, 'H' | 'i' << 16, 12, 4});
    // A picture of 2 x 1 pixels over (50, 50) to (90, 90)
    stored.Add(81,
               {0,  0, 95, 95,           50, 50, 0, 0, 2, 1, 80,       40,  120, 8, 0, SRCCOPY, 40, 40,  //
                40, 2, 1,  1 | 24 << 16, 0,  8,  0, 0, 0, 0, 0x00FF00, 0xFF});
    stored.Add(kEnd, {0, 0, 20});
    return stored;
}

TEST(StoredMetafiles, ShowWhatOthersHaveDrawn) {
    const HENHMETAFILE metafile = MakePicture().Load();
    ASSERT_TRUE(metafile);
    const CCanvas canvas(96, 96);
    const RECT all{0, 0, 96, 96};
    PlayEnhMetaFile(canvas.dc, metafile, &all);
    EXPECT_EQ(canvas.Get(20, 50), RGB(255, 0, 0));
    EXPECT_EQ(canvas.Get(60, 70), RGB(0, 255, 0));
    int ink = 0;
    for (int y = 10; y < 30; ++y)
        for (int x = 60; x < 80; ++x)
            ink += canvas.Get(x, y) != RGB(255, 255, 255);
    EXPECT_GT(ink, 20);
    DeleteEnhMetaFile(metafile);
}

// Played at 71 / 96 of its size, the tile edge at 16 falls at about 11.8, inside a pixel, where
// tiles blended one by one would let the ground show through.
TEST(Metafiles, ShowNoLinesBetweenTheTilesOfAPicture) {
    const RECT frame{0, 0, 2540, 2540};
    const HDC recording = CreateEnhMetaFileW(nullptr, nullptr, &frame, nullptr);
    const CCanvas tile(16, 16, RGB(20, 40, 60));
    for (int y = 0; y < 96; y += 16)
        for (int x = 0; x < 96; x += 16)
            BitBlt(recording, x, y, 16, 16, tile.dc, 0, 0, SRCCOPY);
    const RECT dot{40, 40, 56, 56};  // comes after the picture, so it lies above
    FillRect(recording, &dot, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    const HENHMETAFILE metafile = CloseEnhMetaFile(recording);
    const CCanvas canvas(71, 71);
    const RECT all{0, 0, 71, 71};
    PlayEnhMetaFile(canvas.dc, metafile, &all);
    EXPECT_EQ(canvas.Get(35, 35), 0u);
    for (int i = 1; i < 70; ++i)
        EXPECT_EQ(canvas.Get(i, 5), RGB(20, 40, 60)) << i;
    DeleteEnhMetaFile(metafile);
}

TEST(StoredMetafiles, AreRefusedWhenDamaged) {
    const CStored whole = MakePicture();
    // A cut between two records has to fail as well, since the end record is then missing.
    for (size_t size = 0; size < whole.bytes.size(); size += 4) {
        const std::vector<BYTE> cut(whole.bytes.begin(), whole.bytes.begin() + static_cast<ptrdiff_t>(size));
        EXPECT_FALSE(SetEnhMetaFileBits(static_cast<UINT>(size), cut.data())) << size;
    }
    CStored pointsOutside;
    // Claims 0x40000000 points of 8 bytes each, a size that wraps to 0 in 32 bits.
    pointsOutside.Add(4, {0, 0, 0, 0, 0x40000000, 1, 2});
    pointsOutside.Add(kEnd, {0, 0, 20});
    EXPECT_FALSE(pointsOutside.Load());
    CStored endless;
    endless.Add(99, {});
    // Clears the low byte of the size 8; a reader that steps by the size would never get past this
    // record.
    endless.bytes[endless.bytes.size() - 4] = 0;  // a record without a size
    endless.Add(kEnd, {0, 0, 20});
    EXPECT_FALSE(endless.Load());
}

}  // namespace
