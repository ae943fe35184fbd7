/*
 * Turns cursor handles into cursors of the X server and remembers the result for each handle. Get
 * looks in the map first and calls Create on a miss; Create then picks one of three ways: one
 * clear pixel for a null handle, a theme cursor for a system cursor, or the icon's own pixels. The
 * two ways that use pixels end in CreateFromPixels, which needs the picture format that the
 * constructor looked for. Whatever fails gives XCB_CURSOR_NONE.
 */
#include "platform/display/X11Cursors.h"

#include <algorithm>
#include <iterator>

#include "platform/gdi/IconImage.h"

namespace {

struct CSystemCursor {
    unsigned id;
    const char* names[2];  // as cursor themes call it, the newer name first
};

// The first entry doubles as the fallback in Create for an id that is not listed, so the plain
// arrow has to stay on top.
constexpr CSystemCursor kSystemCursors[] = {
    {0x7F00, {"default", "left_ptr"}},
    {0x7F01, {"text", "xterm"}},
    {0x7F02, {"wait", "watch"}},
    {0x7F03, {"crosshair", "cross"}},
    {0x7F82, {"nwse-resize", "size_fdiag"}},
    {0x7F83, {"nesw-resize", "size_bdiag"}},
    {0x7F84, {"ew-resize", "sb_h_double_arrow"}},
    {0x7F85, {"ns-resize", "sb_v_double_arrow"}},
    {0x7F86, {"move", "fleur"}},
    {0x7F88, {"not-allowed", "crossed_circle"}},
    {0x7F89, {"pointer", "hand2"}},
    {0x7F8A, {"progress", "left_ptr_watch"}},
};

}  // namespace

CX11Cursors::CX11Cursors(CX11Connection& connection, int scale) : m_connection(connection), m_scale(scale) {
    // Without a theme context Create finds no system cursors, but cursors made of pixels still
    // work.
    if (xcb_cursor_context_new(m_connection, m_connection.GetScreen(), &m_themes) < 0)
        m_themes = nullptr;
    const CReply<xcb_render_query_pict_formats_reply_t> formats(xcb_render_query_pict_formats_reply(
        m_connection, xcb_render_query_pict_formats(m_connection), nullptr));
    if (!formats)
        return;
    for (auto i = xcb_render_query_pict_formats_formats_iterator(formats.get()); i.rem;
         xcb_render_pictforminfo_next(&i)) {
        // These shifts describe a 32-bit value with alpha in the top byte, then red, green and
        // blue, which lets pixels go to the server unconverted. With no match m_format stays 0 and
        // CreateFromPixels gives up.
        const xcb_render_directformat_t& direct = i.data->direct;
        if (i.data->type == XCB_RENDER_PICT_TYPE_DIRECT && i.data->depth == 32 && direct.alpha_mask == 0xFF &&
            direct.alpha_shift == 24 && direct.red_shift == 16 && direct.blue_shift == 0)
            m_format = i.data->id;
    }
}

CX11Cursors::~CX11Cursors() {
    if (m_themes)
        xcb_cursor_context_free(m_themes);
}

xcb_cursor_t CX11Cursors::Get(HCURSOR cursor) {
    const auto known = m_cursors.find(cursor);
    // A failure is stored as well, so a handle that gave XCB_CURSOR_NONE is not tried again.
    return known != m_cursors.end() ? known->second : m_cursors[cursor] = Create(cursor);
}

xcb_cursor_t CX11Cursors::Create(HCURSOR cursor) {
    const uint32_t nothing = 0;
    CIconImage image;
    // The single pixel is 0, so its alpha is 0 too and nothing is drawn.
    if (!cursor)
        return CreateFromPixels(1, 1, {}, &nothing);
    if (!GetIconImage(cursor, 0, &image))
        return XCB_CURSOR_NONE;
    if (!image.systemCursor) {
        // The loop below reads width * height pixels, so a shorter buffer must be turned away
        // here.
        if (image.width <= 0 || image.height <= 0 || image.pixels.size() < size_t(image.width) * image.height)
            return XCB_CURSOR_NONE;
        // A picture for a smaller scale is enlarged by a whole number, so that it stays sharp.
        const int factor = std::max(1, m_scale / std::max(1, image.scale));
        // With m_scale 4 and a picture for scale 2 the factor is 2: 32x32 becomes 64x64 and a hot
        // spot at (5, 3) moves to (10, 6). With m_scale 3 the division gives 1 and the size stays.
        const int width = image.width * factor, height = image.height * factor;
        std::vector<uint32_t> large(size_t(width) * height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                large[size_t(y) * width + x] = image.pixels[size_t(y / factor) * image.width + x / factor];
        return CreateFromPixels(width, height, {image.hotSpot.x * factor, image.hotSpot.y * factor},
                                large.data());
    }
    const auto* system =
        std::find_if(std::begin(kSystemCursors), std::end(kSystemCursors),
                     [&image](const CSystemCursor& entry) { return entry.id == image.systemCursor; });
    if (system == std::end(kSystemCursors))
        system = kSystemCursors;
    xcb_cursor_t found = XCB_CURSOR_NONE;
    // The second name is tried when the theme lacks the first.
    for (const char* name : system->names)
        if (m_themes && !found)
            found = xcb_cursor_load_cursor(m_themes, name);
    return found;
}

xcb_cursor_t CX11Cursors::CreateFromPixels(int width, int height, POINT hotSpot, const uint32_t* pixels) {
    if (!m_format)
        return XCB_CURSOR_NONE;
    const auto columns = static_cast<uint16_t>(width), rows = static_cast<uint16_t>(height);
    const xcb_pixmap_t pixmap = xcb_generate_id(m_connection);
    const xcb_gcontext_t context = xcb_generate_id(m_connection);
    const xcb_render_picture_t picture = xcb_generate_id(m_connection);
    const xcb_cursor_t cursor = xcb_generate_id(m_connection);
    // The depth must be 32, as in m_format and in the image sent below.
    xcb_create_pixmap(m_connection, 32, pixmap, m_connection.GetRoot(), columns, rows);
    xcb_create_gc(m_connection, context, pixmap, 0, nullptr);
    xcb_put_image(m_connection, XCB_IMAGE_FORMAT_Z_PIXMAP, pixmap, context, columns, rows, 0, 0, 0, 32,
                  uint32_t(columns) * rows * 4, reinterpret_cast<const uint8_t*>(pixels));
    xcb_render_create_picture(m_connection, picture, pixmap, m_format, 0, nullptr);
    xcb_render_create_cursor(m_connection, cursor, picture, static_cast<uint16_t>(hotSpot.x),
                             static_cast<uint16_t>(hotSpot.y));
    // The server's cursor does not depend on the picture or pixmap once it is made, so these
    // helpers can go at once.
    xcb_render_free_picture(m_connection, picture);
    xcb_free_gc(m_connection, context);
    xcb_free_pixmap(m_connection, pixmap);
    return cursor;
}
