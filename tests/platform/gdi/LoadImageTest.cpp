/*
 * Checks how pictures are decoded from PNG data and loaded from a resource file. MakePng draws the
 * test pictures, and the fixture packs them into a temporary file that it loads as a module; the
 * tests then ask for them by number through the usual loading calls. Damaged and absent pictures
 * are requested as well, and must give null rather than a partial result.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "platform/gdi/Bitmap.h"
#include "platform/gdi/Canvas.h"
#include "platform/gdi/IconImage.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Png.h"
#include "platform/kernel/Modules.h"
#include "platform/kernel/ResourceFile.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/kernel/Resources.h"
#include "platform/kernel/Utf8.h"

namespace {

// In one colour, half transparent on its left side.
std::string MakePng(int width, int height, double red) {
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t* cairo = cairo_create(surface);
    cairo_set_source_rgba(cairo, red, 0, 0, 0.5);
    cairo_rectangle(cairo, 0, 0, width / 2, height);
    cairo_fill(cairo);
    cairo_set_source_rgb(cairo, red, 0, 0);
    // Reaches beyond the right edge, where cairo clips it.
    cairo_rectangle(cairo, width / 2, 0, width, height);
    cairo_fill(cairo);
    std::string png;
    cairo_surface_write_to_png_stream(
        surface,
        [](void* out, const unsigned char* data, unsigned length) {
            static_cast<std::string*>(out)->append(reinterpret_cast<const char*>(data), length);
            return CAIRO_STATUS_SUCCESS;
        },
        &png);
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    return png;
}

TEST(Png, ChoosesItsScaleAndRefusesDamage) {
    const std::string file = MakePng(8, 4, 1);
    const std::shared_ptr<CBitmap> bitmap = DecodePng(file, 2);
    ASSERT_TRUE(bitmap);
    // 8 pixels at scale 2 are 4 units wide, while the rows still hold all 8 pixels; index 7 is the
    // last of them.
    EXPECT_EQ(bitmap->GetWidth(), 4);
    EXPECT_EQ(bitmap->GetPixels().Row(0)[7], 0xFFFF0000);
    EXPECT_EQ(bitmap->GetPixels().Row(0)[0] >> 24, 0x80u);
    // Neither 8 nor 4 pixels can be divided by 3.
    EXPECT_FALSE(DecodePng(file, 3));
    for (size_t size = 0; size + 12 < file.size(); ++size)  // without its last chunk it may be whole
        EXPECT_FALSE(DecodePng(file.substr(0, size), 1)) << size;
    std::string vast = file;
    // Width and height stand at bytes 16 and 20 with their highest byte first, so each becomes
    // more than two thousand million.
    vast[16] = vast[20] = 0x7F;
    EXPECT_FALSE(DecodePng(vast, 1));
}

// Writes its resource file anew for each test and removes it afterwards. The process number in the
// name keeps parallel runs apart.
class Pictures : public testing::Test {
protected:
    Pictures()
        : path(std::filesystem::temp_directory_path() / ("pictures-" + std::to_string(getpid()) + ".res")) {
        // A bitmap, a damaged one, a cursor and an icon.
        const std::string strip = WritePicture({0, 0, {MakePng(4, 2, 0.2)}});
        // The cursor's hot spot of (5, 99) lies below its 32 rows on purpose.
        const std::string data[] = {WritePicture({5, 99, {MakePng(32, 32, 1), MakePng(64, 64, 1)}}), strip,
                                    strip.substr(0, strip.size() / 2),
                                    WritePicture({0, 0, {MakePng(16, 16, 0.2), MakePng(32, 32, 1)}})};
        // Type and number of each entry, in the same order as data: 1 is a cursor, 2 a bitmap and
        // 3 an icon. Number 7 occurs with three types, so a lookup has to compare both.
        const uint32_t keys[][2] = {{1, 7}, {2, 7}, {2, 8}, {3, 7}};
        std::ofstream file(path, std::ios::binary);
        const uint32_t head[] = {kResourceMark, kResourceVersion, 4};
        file.write(reinterpret_cast<const char*>(head), sizeof head);
        // The data begins behind the head and the four entries. Each offset then grows by the size
        // of the data before it, so the data must be written in the order of the table.
        uint32_t offset = sizeof head + 4 * sizeof(CResourceEntry);
        for (int i = 0; i < 4; ++i) {
            const CResourceEntry entry{keys[i][0], keys[i][1], offset, static_cast<uint32_t>(data[i].size())};
            file.write(reinterpret_cast<const char*>(&entry), sizeof entry);
            offset += entry.size;
        }
        for (const std::string& bytes : data)
            file << bytes;
        // The bytes have to be in the file before it is loaded.
        file.close();
        module = LoadLibraryExW(FromUtf8(path.string()).c_str(), nullptr, LOAD_LIBRARY_AS_DATAFILE);
    }
    ~Pictures() override {
        // The module is released before its file disappears.
        FreeLibrary(module);
        std::filesystem::remove(path);
    }

    const std::filesystem::path path;
    HMODULE module = nullptr;
};

TEST_F(Pictures, ComeFromTheResources) {
    ASSERT_TRUE(module);
    // The picture is 4 pixels wide and is cut into images of 2, so there are two. Image 1 is the
    // opaque half.
    const HIMAGELIST list =
        ImageList_LoadImageW(module, MAKEINTRESOURCEW(7), 2, 1, CLR_NONE, IMAGE_BITMAP, LR_CREATEDIBSECTION);
    EXPECT_EQ(ImageList_GetImageCount(list), 2);
    const CCanvas canvas(2, 2, 0);
    ImageList_Draw(list, 1, canvas.dc, 0, 0, ILD_NORMAL);
    // Red 0.2 of 255 is 51.
    EXPECT_EQ(canvas.Get(0, 0), RGB(51, 0, 0));
    ImageList_Destroy(list);

    CIconImage image;
    const HCURSOR cursor = LoadCursorW(module, MAKEINTRESOURCEW(7));
    ASSERT_TRUE(GetIconImage(cursor, 0, &image));
    EXPECT_EQ(image.width, 32);
    EXPECT_EQ(image.hotSpot.x, 5);
    // The 99 from the file is held to the last row, 31.
    EXPECT_EQ(image.hotSpot.y, 31);
    ASSERT_TRUE(GetIconImage(LoadIconW(module, MAKEINTRESOURCEW(7)), 0, &image));
    // Of the sizes 16 and 32, an icon loaded without a wish gets 32.
    EXPECT_EQ(image.width, 32);

    // Number 8 is cut off in the middle and 9 does not exist. Without a module, number 7 must not
    // be found in the one loaded here.
    EXPECT_FALSE(LoadBitmapW(module, MAKEINTRESOURCEW(8)));
    EXPECT_FALSE(LoadBitmapW(module, MAKEINTRESOURCEW(9)));
    EXPECT_FALSE(LoadBitmapW(nullptr, MAKEINTRESOURCEW(7)));
    EXPECT_FALSE(ImageList_LoadImageW(module, MAKEINTRESOURCEW(9), 2, 1, CLR_NONE, IMAGE_BITMAP, 0));
}

TEST_F(Pictures, CanBeCopiedInAnotherSize) {
    // The stored picture is 4 by 2, so 8 by 4 doubles it.
    const auto bitmap = static_cast<HBITMAP>(LoadImageW(module, MAKEINTRESOURCEW(7), IMAGE_BITMAP, 8, 4, 0));
    BITMAP size;
    ASSERT_TRUE(GetObjectW(bitmap, sizeof size, &size));
    EXPECT_EQ(size.bmWidth, 8);
    const CCanvas canvas(8, 4, 0);
    DrawBitmap(canvas.dc, 0, 0, bitmap);
    // The last pixel comes from the opaque half, so scaling must leave its colour unchanged.
    EXPECT_EQ(canvas.Get(7, 3), RGB(51, 0, 0));
    DeleteObject(bitmap);
}

}  // namespace
