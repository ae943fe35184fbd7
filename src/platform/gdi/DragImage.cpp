// The image that follows the pointer during a drag. It is drawn over the window, whose pixels come back afterwards.
#include "platform/gdi/ImageList.h"
#include "platform/user/User.h"

namespace {

constexpr BYTE kOpacity = 180;

// m_shown is true exactly while the image is on the window and m_below holds the pixels it covers.
// Hide finds that spot again from m_window, m_place and m_hotSpot, so each method that changes one
// of them calls Hide first.
class CDragImage {
public:
    static CDragImage& Get() {
        // One image per thread: a drag begun on one thread is unknown to calls on another.
        static thread_local CDragImage image;
        return image;
    }

    bool Begin(HIMAGELIST list, int index, POINT hotSpot) {
        // Comes before the checks, so a failed Begin also ends the drag before it.
        End();
        int width = 0, height = 0;
        if (!ImageList_GetIconSize(list, &width, &height) || index < 0 ||
            index >= ImageList_GetImageCount(list))
            return false;
        // The drag owns this copy until End, so the caller may destroy its list meanwhile.
        m_images = ImageList_Duplicate(list);
        m_index = index;
        m_size = {width, height};
        m_hotSpot = hotSpot;
        return true;
    }
    void End() {
        Hide();
        ImageList_Destroy(m_images);
        m_images = nullptr;
        m_window = nullptr;
    }

    bool Enter(HWND window, POINT place) {
        Hide();
        m_window = window ? window : GetDesktopWindow();
        m_place = place;
        return Show();
    }
    bool Move(POINT place) {
        // An image that is hidden stays hidden and only takes the new place; that counts as
        // success.
        const bool shown = m_shown;
        Hide();
        m_place = place;
        return !shown || Show();
    }
    bool Leave(HWND window) {
        if (m_window != (window ? window : GetDesktopWindow()))
            return false;
        Hide();
        m_window = nullptr;
        return true;
    }

    bool Show() {
        // Already shown answers true; without images or a window it answers false.
        if (m_shown || !m_images || !m_window)
            return m_shown;
        const HDC dc = GetWindowDC(m_window);
        if (!dc)
            return false;
        m_below = CreateCompatibleDC(dc);
        m_belowPixels = CreateCompatibleBitmap(dc, m_size.cx, m_size.cy);
        SelectObject(m_below, m_belowPixels);
        // The hot spot stays under the pointer: place (50, 40) with hot spot (8, 8) puts the
        // corner at (42, 32).
        const int x = m_place.x - m_hotSpot.x, y = m_place.y - m_hotSpot.y;
        // The ground must be saved before anything is drawn over it, or Hide would put the image
        // itself back.
        BitBlt(m_below, 0, 0, m_size.cx, m_size.cy, dc, x, y, SRCCOPY);
        // The ground shows through: the image goes onto a copy of it, which then covers it in part.
        const HDC picture = CreateCompatibleDC(dc);
        const HBITMAP pixels = CreateCompatibleBitmap(dc, m_size.cx, m_size.cy);
        SelectObject(picture, pixels);
        BitBlt(picture, 0, 0, m_size.cx, m_size.cy, m_below, 0, 0, SRCCOPY);
        ImageList_Draw(m_images, m_index, picture, 0, 0, ILD_TRANSPARENT);
        // Where the image is transparent, picture equals the ground, so blending the two leaves it
        // unchanged.
        AlphaBlend(dc, x, y, m_size.cx, m_size.cy, picture, 0, 0, m_size.cx, m_size.cy,
                   {AC_SRC_OVER, 0, kOpacity, 0});
        DeleteDC(picture);
        DeleteObject(pixels);
        ReleaseDC(m_window, dc);
        m_shown = true;
        return true;
    }
    void Hide() {
        if (!m_shown)
            return;
        // Without a context nothing can be put back, but the saved pixels are still freed and the
        // state reset.
        if (const HDC dc = GetWindowDC(m_window)) {
            BitBlt(dc, m_place.x - m_hotSpot.x, m_place.y - m_hotSpot.y, m_size.cx, m_size.cy, m_below, 0, 0,
                   SRCCOPY);
            ReleaseDC(m_window, dc);
        }
        DeleteDC(m_below);
        DeleteObject(m_belowPixels);
        m_shown = false;
    }

private:
    HIMAGELIST m_images = nullptr;
    int m_index = 0;
    SIZE m_size{};
    POINT m_hotSpot{}, m_place{};
    HWND m_window = nullptr;
    bool m_shown = false;
    HDC m_below = nullptr;  // what the image covers
    HBITMAP m_belowPixels = nullptr;
};

}  // namespace

BOOL ImageList_BeginDrag(HIMAGELIST list, int index, int xHotSpot, int yHotSpot) {
    return CDragImage::Get().Begin(list, index, {xHotSpot, yHotSpot});
}

BOOL ImageList_DragEnter(HWND window, int x, int y) {
    return CDragImage::Get().Enter(window, {x, y});
}

BOOL ImageList_DragMove(int x, int y) {
    return CDragImage::Get().Move({x, y});
}

BOOL ImageList_DragShowNolock(BOOL show) {
    if (show)
        return CDragImage::Get().Show();
    CDragImage::Get().Hide();
    return TRUE;
}

BOOL ImageList_DragLeave(HWND window) {
    return CDragImage::Get().Leave(window);
}

void ImageList_EndDrag() {
    CDragImage::Get().End();
}
