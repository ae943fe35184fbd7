// The pixels of a window that stay. Layers of their own have only top-level windows, children whose parent
// belongs to another thread, and OpenGL views; every other window paints into the layer that holds it.
//
// A layer has a back image, which only the window's thread touches, and a front image, which the display
// reads. The lock between them is held only while a changed rectangle is copied.
#pragma once

#include <cairo.h>

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <vector>

#include "platform/gdi/Region.h"

class CLayer {
public:
    // Sizes and rectangles are logical pixels; the images hold scale times as many in each direction.
    CLayer(int width, int height, int scale);
    ~CLayer();
    CLayer(const CLayer&) = delete;
    CLayer& operator=(const CLayer&) = delete;

    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }
    int GetScale() const { return m_scale; }

    // --- For the thread of the window ---
    // Keeps the old pixels at the upper left.
    void Resize(int width, int height);
    // Called at the end of each Resize, on the same thread. An OpenGL view fits its buffers then.
    void SetResizeListener(std::function<void()> listener) { m_resizeListener = std::move(listener); }
    // The image to draw into (CAIRO_FORMAT_RGB24, device scale set). Stays valid until the next Resize.
    cairo_surface_t* GetBack() const { return m_back; }
    // Remembers that a part of the back image has changed.
    void MarkChanged(const RECT& rect);
    void MarkChanged(const CRegion& region);
    // Brings the changed parts to the front image and wakes the display. Cheap when nothing has changed.
    void Publish();
    // An OpenGL view hands over a whole picture: width x height device pixels of 4 bytes (B, G, R, unused),
    // bottom row first. The vector comes back as a spare one to read the next picture into.
    void ExchangePicture(std::vector<uint32_t>& pixels, int deviceWidth, int deviceHeight);

    // --- For the display thread ---
    // Copies a rectangle (device pixels of this layer) to target, whose rows are stride pixels apart.
    void CopyFront(const RECT& deviceRect, uint32_t* target, int stride) const;
    // Takes the parts that were published since the last call.
    CRegion TakeChanges();
    // Called on the publishing thread whenever any layer has a new picture. It must return at once.
    static void SetPublishListener(void (*listener)());

private:
    void AddPublished(const CRegion& region);

    int m_width, m_height;
    const int m_scale;
    cairo_surface_t* m_back = nullptr;
    CRegion m_changed;
    bool m_resized = false;  // since the last Publish
    std::function<void()> m_resizeListener;

    mutable std::mutex m_frontLock;
    std::vector<uint32_t> m_front;
    int m_frontWidth = 0, m_frontHeight = 0;
    bool m_frontBottomUp = false;
    CRegion m_published;
};
