// Cursors of the X server, each made once: the desktop's own pictures for system cursors, pixels for the
// rest.
#pragma once

#include <xcb/render.h>
#include <xcb/xcb_cursor.h>

#include <map>

#include "platform/display/X11Connection.h"

class CX11Cursors {
public:
    CX11Cursors(CX11Connection& connection, int scale);
    ~CX11Cursors();
    CX11Cursors(const CX11Cursors&) = delete;
    CX11Cursors& operator=(const CX11Cursors&) = delete;

    // Null gives a cursor that cannot be seen.
    xcb_cursor_t Get(HCURSOR cursor);

private:
    xcb_cursor_t Create(HCURSOR cursor);
    xcb_cursor_t CreateFromPixels(int width, int height, POINT hotSpot, const uint32_t* pixels);

    CX11Connection& m_connection;
    const int m_scale;
    xcb_cursor_context_t* m_themes = nullptr;
    xcb_render_pictformat_t m_format = 0;  // 32 bits with transparency
    std::map<HCURSOR, xcb_cursor_t> m_cursors;
};
