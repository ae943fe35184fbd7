/*
 * Keeps two images of a layer so that painting and showing do not wait for each other. The
 * window's thread draws into the back image and collects rectangles in m_changed; Publish copies
 * these to the front image, adds them to m_published and calls the listener. The display side then
 * fetches the region with TakeChanges and the pixels with CopyFront. An OpenGL view skips the back
 * image and swaps in a whole front picture. Everything about the front is guarded by m_frontLock;
 * regions are in logical pixels, the images in device pixels.
 */
#include "platform/display/Layer.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace {

constexpr int kLargestSide = 32767;          // of an image that cairo can draw into
constexpr uint32_t kUnpainted = 0xFFF4F5F7;  // shown where a window has grown and nothing is drawn yet
constexpr size_t kManyRects = 64;            // beyond this a region costs more than the pixels it saves

// Shared by all layers and atomic, since it is read on whichever thread publishes. Null means that
// nobody listens.
std::atomic<void (*)()> publishListener{nullptr};

cairo_surface_t* CreateBack(int width, int height, int scale) {
    // The cap can make the image smaller than the logical size asks for: 20000 at scale 2 wants
    // 40000 and gets 32767. Code that copies must go by the size of the image, not by width times
    // scale.
    cairo_surface_t* image = cairo_image_surface_create(
        CAIRO_FORMAT_RGB24, std::min(width * scale, kLargestSide), std::min(height * scale, kLargestSide));
    auto* pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(image));
    if (pixels)
        std::fill_n(pixels,
                    size_t(cairo_image_surface_get_stride(image)) / 4 * cairo_image_surface_get_height(image),
                    kUnpainted);
    cairo_surface_mark_dirty(image);
    // Lets painters draw in logical pixels; cairo multiplies by the scale.
    cairo_surface_set_device_scale(image, scale, scale);
    return image;
}

RECT Scaled(const RECT& rect, int scale) {
    return {rect.left * scale, rect.top * scale, rect.right * scale, rect.bottom * scale};
}

}  // namespace

void CLayer::SetPublishListener(void (*listener)()) {
    publishListener = listener;
}

CLayer::CLayer(int width, int height, int scale)
    : m_width(std::max(width, 0)), m_height(std::max(height, 0)), m_scale(std::max(scale, 1)) {
    m_back = CreateBack(m_width, m_height, m_scale);
    // Makes the first Publish that has changes allocate the front image, which is empty until
    // then.
    m_resized = true;
}

CLayer::~CLayer() {
    cairo_surface_destroy(m_back);
}

void CLayer::Resize(int width, int height) {
    width = std::max(width, 0);
    height = std::max(height, 0);
    if (width == m_width && height == m_height)
        return;
    cairo_surface_t* old = m_back;
    m_back = CreateBack(width, height, m_scale);
    // Finishes pending drawing, so that the memory read below holds it.
    cairo_surface_flush(old);
    const unsigned char* from = cairo_image_surface_get_data(old);
    unsigned char* to = cairo_image_surface_get_data(m_back);
    if (from && to) {
        const int fromStride = cairo_image_surface_get_stride(old),
                  toStride = cairo_image_surface_get_stride(m_back);
        const int rows =
            std::min(cairo_image_surface_get_height(old), cairo_image_surface_get_height(m_back));
        const int columns =
            std::min(cairo_image_surface_get_width(old), cairo_image_surface_get_width(m_back));
        // Row by row, because images of different width have different strides.
        for (int row = 0; row < rows; ++row)
            std::memcpy(to + size_t(row) * toStride, from + size_t(row) * fromStride, size_t(columns) * 4);
        cairo_surface_mark_dirty(m_back);
    }
    cairo_surface_destroy(old);
    m_width = width;
    m_height = height;
    // Changes beyond the new edge have no pixels any more. The front image is left alone until the
    // next Publish, so the display goes on with the last picture.
    m_changed.Intersect(RECT{0, 0, width, height});
    m_resized = true;
    // Last, so that the listener already sees the new size and back image.
    if (m_resizeListener)
        m_resizeListener();
}

void CLayer::MarkChanged(const RECT& rect) {
    // Publish limits just the right and bottom edges, so it relies on this clipping to keep left
    // and top from being negative.
    const RECT inside{std::max<LONG>(rect.left, 0), std::max<LONG>(rect.top, 0),
                      std::min<LONG>(rect.right, m_width), std::min<LONG>(rect.bottom, m_height)};
    m_changed.Add(inside);
}

void CLayer::MarkChanged(const CRegion& region) {
    CRegion inside = region;
    inside.Intersect(RECT{0, 0, m_width, m_height});
    m_changed.Add(inside);
}

void CLayer::Publish() {
    if (m_changed.IsEmpty())
        return;
    cairo_surface_flush(m_back);
    const auto* back = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(m_back));
    // cairo could not create the back image: there is nothing to copy, and the changes are
    // dropped.
    if (!back) {
        m_changed.Clear();
        return;
    }
    const int stride = cairo_image_surface_get_stride(m_back) / 4;
    {
        std::lock_guard lock(m_frontLock);
        // A picture of an OpenGL view keeps its size until the view has drawn the next one.
        if (m_resized && !m_frontBottomUp) {
            m_frontWidth = cairo_image_surface_get_width(m_back);
            m_frontHeight = cairo_image_surface_get_height(m_back);
            m_front.resize(size_t(m_frontWidth) * m_frontHeight);
            // With another width the old front pixels lie in the wrong rows, so the whole layer is
            // copied again.
            m_changed.Add(RECT{0, 0, m_width, m_height});
            m_resized = false;
        }
        for (const RECT& logical : m_changed.GetRects()) {
            // At scale 2 the logical rectangle {10, 5, 20, 8} becomes rows 10 to 15 and 20 pixels
            // from column 20, 80 bytes a row.
            const RECT rect = Scaled(logical, m_scale);
            const int right = std::min(rect.right, m_frontWidth),
                      bottom = std::min(rect.bottom, m_frontHeight);
            if (right <= rect.left)
                continue;
            for (int row = rect.top; row < bottom; ++row) {
                // A front image from an OpenGL view has its bottom row first: at height 100, row 0
                // goes to stored row 99.
                const int target = m_frontBottomUp ? m_frontHeight - 1 - row : row;
                std::memcpy(&m_front[size_t(target) * m_frontWidth + rect.left],
                            back + size_t(row) * stride + rect.left, size_t(right - rect.left) * 4);
            }
        }
        // Under the same lock as the copy, so the display cannot take a change whose pixels have
        // not arrived.
        AddPublished(m_changed);
    }
    m_changed.Clear();
    // Called after the lock is released, so a display that wakes at once need not wait for this
    // thread.
    if (auto* listener = publishListener.load())
        listener();
}

void CLayer::ExchangePicture(std::vector<uint32_t>& pixels, int deviceWidth, int deviceHeight) {
    if (deviceWidth <= 0 || deviceHeight <= 0 || pixels.size() < size_t(deviceWidth) * deviceHeight)
        return;
    {
        std::lock_guard lock(m_frontLock);
        // Swapping moves no pixels, which keeps the lock short. The caller gets the former front
        // buffer, whose size may differ from what it handed in.
        m_front.swap(pixels);
        m_frontWidth = deviceWidth;
        m_frontHeight = deviceHeight;
        m_frontBottomUp = true;
        AddPublished(CRegion(RECT{0, 0, m_width, m_height}));
    }
    if (auto* listener = publishListener.load())
        listener();
}

// The caller holds m_frontLock. Falling back to the bounding box reports more than has changed,
// which costs some extra drawing but loses nothing.
void CLayer::AddPublished(const CRegion& region) {
    m_published.Add(region);
    if (m_published.GetRectCount() > kManyRects)
        m_published = CRegion(m_published.GetBounds());
}

// Leaves target untouched while no picture has been published. The left edge must not be negative;
// rows are clamped at both ends.
void CLayer::CopyFront(const RECT& deviceRect, uint32_t* target, int stride) const {
    std::lock_guard lock(m_frontLock);
    const int columns = deviceRect.right - deviceRect.left;
    if (columns <= 0 || m_frontWidth <= 0 || m_frontHeight <= 0)
        return;
    // A window that has just grown is larger than its last picture: the edge goes on until the next one
    // comes.
    const int inside = std::clamp<int>(m_frontWidth - deviceRect.left, 0, columns);
    for (int row = deviceRect.top; row < deviceRect.bottom; ++row, target += stride) {
        const int shown = std::clamp(row, 0, m_frontHeight - 1);
        const uint32_t* source =
            &m_front[size_t(m_frontBottomUp ? m_frontHeight - 1 - shown : shown) * m_frontWidth];
        if (inside > 0)
            std::memcpy(target, source + deviceRect.left, size_t(inside) * 4);
        std::fill(target + inside, target + columns, source[m_frontWidth - 1]);
    }
}

CRegion CLayer::TakeChanges() {
    std::lock_guard lock(m_frontLock);
    CRegion changes;
    // Swapping with an empty region takes and clears in one step, so no change is reported twice.
    std::swap(changes, m_published);
    return changes;
}
