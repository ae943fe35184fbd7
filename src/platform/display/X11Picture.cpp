/*
 * Keeps the pixels of a window and sends changed parts of them to the X server. Resize provides
 * the memory, shared with the server if that can be had and private otherwise, and a non-zero
 * m_segment tells which. From a shared picture the server reads later, so Send marks it busy until
 * SetRead is called; private pixels go out as copies and never make it busy.
 */
#include "platform/display/X11Picture.h"

#include <sys/ipc.h>
#include <sys/shm.h>

#include <algorithm>
#include <cstring>

namespace {
constexpr int kGrowth = 256;  // a window that is being dragged larger gets a new memory only now and then
// 257 becomes 512, while 256 stays as it is.
int RoundUp(int size) {
    return (size + kGrowth - 1) / kGrowth * kGrowth;
}
}  // namespace

bool CX11Picture::Resize(int width, int height) {
    width = std::max(width, 1);
    height = std::max(height, 1);
    // A smaller window keeps its memory, and the stride stays, so old pixels remain where they
    // were. From 800 by 600 there is room for 1024 by 768, and a width of 1025 needs new memory.
    if (m_pixels && width <= m_stride && height <= m_rows) {
        m_width = width;
        m_height = height;
        return false;
    }
    Free();
    m_width = width;
    m_height = height;
    m_stride = RoundUp(width);
    m_rows = RoundUp(height);
    const size_t count = size_t(m_stride) * m_rows;
    if (!m_connection.HasSharedMemory() || !AllocateShared(count * 4)) {
        m_own.assign(count, 0);
        m_pixels = m_own.data();
    }
    // Fills the spare room too, so that a window growing into it finds a defined colour.
    std::fill_n(m_pixels, count, 0x00F4F5F7);
    return true;
}

// On failure m_segment is 0 and no memory is left behind, so that Resize can fall back to m_own.
bool CX11Picture::AllocateShared(size_t bytes) {
    const int id = shmget(IPC_PRIVATE, bytes, IPC_CREAT | 0600);
    if (id < 0)
        return false;
    void* memory = shmat(id, nullptr, 0);
    bool isAttached = false;
    // shmat reports failure as -1, not as null.
    if (memory != reinterpret_cast<void*>(-1)) {
        m_segment = xcb_generate_id(m_connection);
        // Waits for the server's answer, as a server on another machine can only refuse here. The
        // segment must not be marked for removal before this, since attaching to a marked one
        // fails on some systems.
        const CReply<xcb_generic_error_t> error(xcb_request_check(
            m_connection, xcb_shm_attach_checked(m_connection, m_segment, static_cast<uint32_t>(id), 0)));
        isAttached = !error;
        if (!isAttached)
            shmdt(memory);
    }
    // Lives on until both sides have let go.
    shmctl(id, IPC_RMID, nullptr);
    if (!isAttached) {
        m_segment = 0;
        return false;
    }
    m_pixels = static_cast<uint32_t*>(memory);
    return true;
}

// Leaves the object without pixels, so Resize must give it new ones before the next use.
void CX11Picture::Free() {
    if (m_segment) {
        xcb_shm_detach(m_connection, m_segment);
        shmdt(m_pixels);
        m_segment = 0;
    }
    m_own = {};
    m_pixels = nullptr;
    m_isBusy = false;
}

void CX11Picture::Send(xcb_window_t window, xcb_gcontext_t context, const CRegion& parts) {
    // The region may reach beyond the window. If nothing is left of it, nothing is sent and the
    // picture does not become busy.
    CRegion inside = parts;
    inside.Intersect(RECT{0, 0, m_width, m_height});
    const std::vector<RECT> rects = inside.GetRects();
    for (size_t i = 0; i < rects.size(); ++i) {
        const RECT& rect = rects[i];
        if (!m_segment) {
            SendStrips(window, context, rect);
            continue;
        }
        // Only the last part asks for an event. The server works in order, so that one event means
        // all parts have been read.
        const bool isLast = i + 1 == rects.size();
        xcb_shm_put_image(m_connection, window, context, static_cast<uint16_t>(m_stride),
                          static_cast<uint16_t>(m_rows), static_cast<uint16_t>(rect.left),
                          static_cast<uint16_t>(rect.top), static_cast<uint16_t>(rect.right - rect.left),
                          static_cast<uint16_t>(rect.bottom - rect.top), static_cast<int16_t>(rect.left),
                          static_cast<int16_t>(rect.top), m_connection.GetDepth(), XCB_IMAGE_FORMAT_Z_PIXMAP,
                          isLast, m_segment, 0);
        m_isBusy = true;
    }
}

void CX11Picture::SendStrips(xcb_window_t window, xcb_gcontext_t context, const RECT& rect) {
    const int columns = rect.right - rect.left;
    // The largest request, counted in 4 bytes, less its own head.
    const size_t room = xcb_get_maximum_request_length(m_connection) - 8;
    // A pixel is one unit of 4 bytes, so room counts pixels. With 65527 units and 1000 columns a
    // strip has 65 rows, and 200 rows go as 65, 65, 65 and 5. The rectangle must not be empty, or
    // this divides by zero.
    const int most = static_cast<int>(std::clamp<size_t>(room / columns, 1, size_t(rect.bottom - rect.top)));
    std::vector<uint32_t> strip;
    for (int top = rect.top; top < rect.bottom; top += most) {
        const int rows = std::min<int>(most, rect.bottom - top);
        strip.resize(size_t(columns) * rows);
        // Rows are packed closely, because the request has no field for a stride.
        for (int row = 0; row < rows; ++row)
            std::memcpy(&strip[size_t(row) * columns], m_pixels + size_t(top + row) * m_stride + rect.left,
                        size_t(columns) * 4);
        xcb_put_image(m_connection, XCB_IMAGE_FORMAT_Z_PIXMAP, window, context,
                      static_cast<uint16_t>(columns), static_cast<uint16_t>(rows),
                      static_cast<int16_t>(rect.left), static_cast<int16_t>(top), 0, m_connection.GetDepth(),
                      static_cast<uint32_t>(strip.size() * 4),
                      reinterpret_cast<const uint8_t*>(strip.data()));
    }
}
