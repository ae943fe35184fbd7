/*
 * Turns a PNG file in memory into a bitmap with opacity. DecodePng reads the size from the head of
 * the file and turns down what does not fit before cairo unpacks anything. ReadMore then hands the
 * bytes to cairo, and the picture is painted into the bitmap's own pixels.
 */
#include "platform/gdi/Png.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr std::string_view kStart = "\x89PNG\r\n\x1A\n";
constexpr size_t kSizePlace = 16;  // the first chunk begins with the size
constexpr uint64_t kMostPixels = uint64_t{1} << 26;

// The caller sees to it that four bytes are there. 00 00 01 02 gives 258.
uint32_t ReadBigEndian(std::string_view bytes, size_t offset) {
    uint32_t value = 0;
    for (const char c : bytes.substr(offset, 4))
        value = value << 8 | static_cast<uint8_t>(c);
    return value;
}

cairo_status_t ReadMore(void* closure, unsigned char* data, unsigned length) {
    auto& rest = *static_cast<std::string_view*>(closure);
    // A request is met in full or fails; there are no short reads.
    if (length > rest.size())
        return CAIRO_STATUS_READ_ERROR;
    std::memcpy(data, rest.data(), length);
    rest.remove_prefix(length);
    return CAIRO_STATUS_SUCCESS;
}

}  // namespace

std::shared_ptr<CBitmap> DecodePng(std::string_view file, int scale) {
    if (file.substr(0, kStart.size()) != kStart || file.size() < kSizePlace + 8 || scale < 1)
        return nullptr;
    const uint64_t width = ReadBigEndian(file, kSizePlace), height = ReadBigEndian(file, kSizePlace + 4);
    // Both sides are below 2^32, so the 64-bit product cannot overflow. 8192 x 8192 is just
    // allowed; at scale 2 a width of 33 is refused.
    if (width % scale || height % scale || width * height > kMostPixels)
        return nullptr;
    const std::shared_ptr<CBitmap> bitmap =
        CBitmap::Create(static_cast<int>(width / scale), static_cast<int>(height / scale), scale);
    cairo_surface_t* picture = cairo_image_surface_create_from_png_stream(ReadMore, &file);
    const bool whole = bitmap && cairo_surface_status(picture) == CAIRO_STATUS_SUCCESS;
    if (whole) {
        const CPixels pixels = bitmap->GetPixels();
        // Painting lays the picture over what is there, so the ground must be transparent first.
        std::fill_n(pixels.data, size_t(pixels.width) * pixels.height, 0);
        cairo_surface_t* surface = CreateSharedSurface(pixels, CAIRO_FORMAT_ARGB32);
        cairo_t* cairo = cairo_create(surface);
        cairo_set_source_surface(cairo, picture, 0, 0);
        cairo_paint(cairo);
        cairo_destroy(cairo);
        cairo_surface_destroy(surface);
        bitmap->SetAlpha(true);
    }
    cairo_surface_destroy(picture);
    return whole ? bitmap : nullptr;
}
