// The pixels of an X11 window on our side, and their way to the server: through shared memory where the
// server runs on this machine, else in strips.
#pragma once

#include <xcb/shm.h>

#include <vector>

#include "platform/display/Composer.h"
#include "platform/display/X11Connection.h"

class CX11Picture {
public:
    explicit CX11Picture(CX11Connection& connection) : m_connection(connection) {}
    ~CX11Picture() { Free(); }
    CX11Picture(const CX11Picture&) = delete;
    CX11Picture& operator=(const CX11Picture&) = delete;

    // Device pixels. True when the old pixels are lost. Must not be called while the server reads.
    bool Resize(int width, int height);
    CPixelView GetView() const { return {m_pixels, m_width, m_height, m_stride}; }
    // True while the server reads: nothing may be written then.
    bool IsBusy() const { return m_isBusy; }
    // Sends the parts (device pixels) to the window.
    void Send(xcb_window_t window, xcb_gcontext_t context, const CRegion& parts);
    // The server has read the picture, or refused it.
    bool OwnsSegment(xcb_shm_seg_t segment) const { return m_segment && segment == m_segment; }
    void SetRead() { m_isBusy = false; }

private:
    void Free();
    bool AllocateShared(size_t bytes);
    void SendStrips(xcb_window_t window, xcb_gcontext_t context, const RECT& rect);

    CX11Connection& m_connection;
    uint32_t* m_pixels = nullptr;
    int m_width = 0, m_height = 0;
    int m_stride = 0, m_rows = 0;  // room for a window that grows
    xcb_shm_seg_t m_segment = 0;   // 0: the pixels lie in m_own
    std::vector<uint32_t> m_own;
    bool m_isBusy = false;
};
