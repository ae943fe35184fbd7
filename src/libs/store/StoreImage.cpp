/*
 * Holds a picture as rows of four bytes a pixel, red, green, blue and opacity, without padding,
 * and uses gdk-pixbuf to decode, scale and encode it. Load reads a file and hands it to
 * LoadFromMemory, which copies the decoded picture into this form. Resize and LoadFromMemory build
 * a new image first and then move it over this one, keeping only the name.
 */
#include "libs/store/StoreImage.h"

#include <gdk-pixbuf/gdk-pixbuf.h>

#include <memory>

#include "platform/kernel/Files.h"

namespace {

constexpr int kLargest = 32768;  // pixels on a side
// Both limits count: 16384 by 16384 is just allowed, 32768 by 32768 is four times too much, though
// each side fits.
constexpr size_t kMostPixels = 1u << 28;

struct CUnref {
    void operator()(void* object) const { g_object_unref(object); }
};
using CPixbufPointer = std::unique_ptr<GdkPixbuf, CUnref>;

// Decoders ask for memory as soon as they know the size, so it is looked at before.
void CheckSize(GdkPixbufLoader* loader, int width, int height, gpointer) {
    if (width > kLargest || height > kLargest || static_cast<size_t>(width) * static_cast<size_t>(height) > kMostPixels)
        gdk_pixbuf_loader_set_size(loader, 1, 1);
}

CPixbufPointer ToPixbuf(const BYTE* pixels, int width, int height) {
    // The pixbuf borrows the pixels and frees nothing, so the buffer must outlive it and must not
    // be resized meanwhile. Writing to the pixbuf writes to the buffer.
    return CPixbufPointer(
        gdk_pixbuf_new_from_data(pixels, GDK_COLORSPACE_RGB, TRUE, 8, width, height, width * 4, nullptr, nullptr));
}

}  // namespace

CStoreImage::CStoreImage(int width, int height) {
    // A size out of range makes an image without pixels instead of an error.
    if (width <= 0 || height <= 0 || width > kLargest || height > kLargest ||
        static_cast<size_t>(width) * static_cast<size_t>(height) > kMostPixels)
        return;
    m_width = width;
    m_height = height;
    m_pixels.resize(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
}

void CStoreImage::SetPixel(int x, int y, COLORREF colour, BYTE opacity) {
    if (x < 0 || y < 0 || x >= m_width || y >= m_height)
        return;
    // With a width of 10, the pixel at x 3, y 2 begins at byte (2 * 10 + 3) * 4 = 92.
    BYTE* const pixel = &m_pixels[(static_cast<size_t>(y) * m_width + x) * 4];
    pixel[0] = GetRValue(colour);
    pixel[1] = GetGValue(colour);
    pixel[2] = GetBValue(colour);
    pixel[3] = opacity;
}

COLORREF CStoreImage::GetPixel(int x, int y, BYTE* opacity) const {
    // Outside the picture everything is black with opacity 0, so callers may read over the edge.
    if (x < 0 || y < 0 || x >= m_width || y >= m_height) {
        if (opacity)
            *opacity = 0;
        return 0;
    }
    const BYTE* const pixel = &m_pixels[(static_cast<size_t>(y) * m_width + x) * 4];
    if (opacity)
        *opacity = pixel[3];
    return RGB(pixel[0], pixel[1], pixel[2]);
}

void CStoreImage::MakeClear(COLORREF colour) {
    // Only exact matches lose their opacity; their colour bytes stay.
    for (size_t i = 0; i < m_pixels.size(); i += 4)
        if (RGB(m_pixels[i], m_pixels[i + 1], m_pixels[i + 2]) == colour)
            m_pixels[i + 3] = 0;
}

void CStoreImage::Resize(int width, int height) {
    // A size that is not allowed leaves an empty image with the old name.
    CStoreImage result(width, height);
    if (HasData() && result.HasData()) {
        const CPixbufPointer source = ToPixbuf(m_pixels.data(), m_width, m_height);
        const CPixbufPointer target = ToPixbuf(result.m_pixels.data(), width, height);
        gdk_pixbuf_scale(source.get(), target.get(), 0, 0, width, height, 0, 0, static_cast<double>(width) / m_width,
                         static_cast<double>(height) / m_height, GDK_INTERP_BILINEAR);
    }
    result.m_name = m_name;
    *this = std::move(result);
}

bool CStoreImage::LoadFromMemory(const BYTE* bytes, size_t size) {
    const std::unique_ptr<GdkPixbufLoader, CUnref> loader(gdk_pixbuf_loader_new());
    g_signal_connect(loader.get(), "size-prepared", G_CALLBACK(CheckSize), nullptr);
    const bool written = gdk_pixbuf_loader_write(loader.get(), bytes, size, nullptr);
    // Only closing shows whether the data was complete, so the picture counts when both steps
    // succeed.
    const bool closed = gdk_pixbuf_loader_close(loader.get(), nullptr);
    GdkPixbuf* const raw = written && closed ? gdk_pixbuf_loader_get_pixbuf(loader.get()) : nullptr;
    CStoreImage result;
    if (raw) {
        // The loader keeps raw, while this is a reference of its own. Turning may swap width and
        // height, so they are taken from the turned picture.
        const CPixbufPointer picture(gdk_pixbuf_apply_embedded_orientation(raw));
        result = CStoreImage(gdk_pixbuf_get_width(picture.get()), gdk_pixbuf_get_height(picture.get()));
        const int channels = gdk_pixbuf_get_n_channels(picture.get()), row = gdk_pixbuf_get_rowstride(picture.get());
        const guint8* const source = gdk_pixbuf_read_pixels(picture.get());
        for (int y = 0; y < result.m_height; ++y)
            for (int x = 0; x < result.m_width; ++x) {
                // Rows may be padded, so the step is the row stride and not width times channels.
                // Without a fourth channel a pixel is opaque.
                const guint8* const from = source + static_cast<size_t>(y) * row + static_cast<size_t>(x) * channels;
                result.SetPixel(x, y, RGB(from[0], from[1], from[2]), channels == 4 ? from[3] : 255);
            }
    }
    // Reached after a failure, too: the old picture is then replaced by an empty one.
    result.m_name = m_name;
    *this = std::move(result);
    return HasData();
}

bool CStoreImage::Load(const CTextString& path) {
    std::string content;
    // An unreadable file counts as empty data, so it also clears the image.
    if (!ReadWholeFile(path.GetString(), &content))
        content.clear();
    return LoadFromMemory(reinterpret_cast<const BYTE*>(content.data()), content.size());
}

bool CStoreImage::Save(const CTextString& path) const {
    if (!HasData())
        return false;
    const CTextString ending = path.Mid(path.FindReverse(L'.') + 1).GetFolded();
    // Any other ending is written as PNG.
    const char* const format = ending == "jpg" || ending == "jpeg" ? "jpeg" : ending == "bmp" ? "bmp" : "png";
    const CPixbufPointer picture = ToPixbuf(m_pixels.data(), m_width, m_height);
    gchar* bytes = nullptr;
    gsize size = 0;
    // Encoded in memory first, so a failure here leaves an existing file untouched.
    if (!gdk_pixbuf_save_to_bufferv(picture.get(), &bytes, &size, format, nullptr, nullptr, nullptr))
        return false;
    const std::string content(bytes, size);
    g_free(bytes);
    return WriteWholeFile(path.GetString(), content);
}
