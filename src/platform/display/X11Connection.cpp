/*
 * Opens the connection to the X server and wraps the requests that the display needs: atoms,
 * window properties, messages to the window manager, and questions about monitors and resolution.
 * Open finds the screen and a visual that matches the pixel layout of the layers, and fails
 * without one. The readers of properties wait for the server's answer and return an empty result
 * on failure, and the functions built on them fall back to a default then.
 */
#include "platform/display/X11Connection.h"

#include <xcb/randr.h>
#include <xcb/shm.h>

#include <algorithm>

std::unique_ptr<CX11Connection> CX11Connection::Open() {
    std::unique_ptr<CX11Connection> connection(new CX11Connection);
    // A null name makes xcb use the DISPLAY variable. xcb_connect does not return null on failure,
    // so the error has to be asked for; the object has to be disconnected even then, which the
    // destructor does on the early returns.
    connection->m_connection = xcb_connect(nullptr, &connection->m_screenNumber);
    if (xcb_connection_has_error(connection->m_connection))
        return nullptr;
    auto screens = xcb_setup_roots_iterator(xcb_get_setup(connection->m_connection));
    // Stops at the last screen if the number is larger than the list.
    for (int i = 0; i < connection->m_screenNumber && screens.rem > 1; ++i)
        xcb_screen_next(&screens);
    connection->m_screen = screens.data;
    if (!connection->FindVisual())
        return nullptr;
    // This reply belongs to xcb's cache and must not be freed.
    const xcb_query_extension_reply_t* shm = xcb_get_extension_data(connection->m_connection, &xcb_shm_id);
    connection->m_hasSharedMemory = shm && shm->present;
    return connection;
}

CX11Connection::~CX11Connection() {
    xcb_disconnect(m_connection);
}

// Pictures are sent as they lie in memory: 8 bits of blue, green and red, and 8 unused.
bool CX11Connection::FindVisual() {
    // Blue first in memory is a little-endian 0xRRGGBB; a server with the other byte order would
    // show wrong colours.
    if (xcb_get_setup(m_connection)->image_byte_order != XCB_IMAGE_ORDER_LSB_FIRST)
        return false;
    for (auto depths = xcb_screen_allowed_depths_iterator(m_screen); depths.rem; xcb_depth_next(&depths)) {
        if (depths.data->depth != 24)
            continue;
        for (auto visuals = xcb_depth_visuals_iterator(depths.data); visuals.rem;
             xcb_visualtype_next(&visuals)) {
            const xcb_visualtype_t& visual = *visuals.data;
            if (visual._class != XCB_VISUAL_CLASS_TRUE_COLOR || visual.red_mask != 0xFF0000 ||
                visual.green_mask != 0xFF00 || visual.blue_mask != 0xFF)
                continue;
            // The first match is kept unless the root window's own visual matches as well; that
            // one is preferred because it needs no colormap of its own.
            if (!m_visual || visual.visual_id == m_screen->root_visual)
                m_visual = visual.visual_id;
            m_depth = 24;
        }
    }
    if (!m_visual)
        return false;
    m_colormap = m_screen->default_colormap;
    // A window's colormap must belong to the window's visual, and the default one belongs to the
    // root's.
    if (m_visual != m_screen->root_visual) {
        m_colormap = xcb_generate_id(m_connection);
        xcb_create_colormap(m_connection, XCB_COLORMAP_ALLOC_NONE, m_colormap, m_screen->root, m_visual);
    }
    return true;
}

// Asks the server once for each name and waits for the answer; afterwards the map replies. The 0
// in the request lets the server create an unknown atom. A failed request is remembered as
// XCB_ATOM_NONE.
xcb_atom_t CX11Connection::GetAtom(const std::string& name) {
    const auto known = m_atoms.find(name);
    if (known != m_atoms.end())
        return known->second;
    const CReply<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(
        m_connection, xcb_intern_atom(m_connection, 0, static_cast<uint16_t>(name.size()), name.data()),
        nullptr));
    return m_atoms[name] = reply ? reply->atom : xcb_atom_t{XCB_ATOM_NONE};
}

void CX11Connection::SetText(xcb_window_t window, const char* property, const char* type,
                             std::string_view text) {
    // Format 8 means that the length counts bytes; the text goes without a terminating zero.
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, window, GetAtom(property), GetAtom(type), 8,
                        static_cast<uint32_t>(text.size()), text.data());
}

void CX11Connection::SetNumbers(xcb_window_t window, const char* property, const char* type,
                                const std::vector<uint32_t>& values) {
    // With format 32 the length counts numbers, not bytes.
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, window, GetAtom(property), GetAtom(type), 32,
                        static_cast<uint32_t>(values.size()), values.data());
}

void CX11Connection::SetAtoms(xcb_window_t window, const char* property,
                              const std::vector<const char*>& names) {
    std::vector<uint32_t> atoms;
    for (const char* name : names)
        atoms.push_back(GetAtom(name));
    SetNumbers(window, property, "ATOM", atoms);
}

std::vector<uint32_t> CX11Connection::GetNumbers(xcb_window_t window, const char* property) {
    const CReply<xcb_get_property_reply_t> reply(xcb_get_property_reply(
        m_connection, xcb_get_property(m_connection, 0, window, GetAtom(property), XCB_ATOM_ANY, 0, 1024),
        nullptr));
    // A property that does not exist comes back with format 0 and so gives an empty list as well.
    if (!reply || reply->format != 32)
        return {};
    const auto* values = static_cast<const uint32_t*>(xcb_get_property_value(reply.get()));
    // xcb reports the length in bytes: 16 bytes are 4 numbers.
    return {values, values + xcb_get_property_value_length(reply.get()) / 4};
}

std::string CX11Connection::GetText(xcb_window_t window, const char* property) {
    const CReply<xcb_get_property_reply_t> reply(xcb_get_property_reply(
        m_connection, xcb_get_property(m_connection, 0, window, GetAtom(property), XCB_ATOM_ANY, 0, 65536),
        nullptr));
    if (!reply || reply->format != 8)
        return {};
    // The value has no terminating zero, hence the explicit length.
    return {static_cast<const char*>(xcb_get_property_value(reply.get())),
            static_cast<size_t>(xcb_get_property_value_length(reply.get()))};
}

void CX11Connection::SendToManager(xcb_window_t window, const char* message,
                                   const std::vector<uint32_t>& values) {
    xcb_client_message_event_t event{};
    event.response_type = XCB_CLIENT_MESSAGE;
    event.format = 32;
    event.window = window;
    event.type = GetAtom(message);
    // The event has room for five numbers: further ones are dropped, missing ones stay 0 from the
    // initialization.
    std::copy_n(values.begin(), std::min<size_t>(values.size(), 5), event.data.data32);
    // Sent to the root window with these masks, because that is where a window manager listens.
    // The window concerned is named inside the event.
    xcb_send_event(m_connection, 0, GetRoot(),
                   XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                   reinterpret_cast<const char*>(&event));
}

bool CX11Connection::HasWindowManager() {
    const std::vector<uint32_t> check = GetNumbers(GetRoot(), "_NET_SUPPORTING_WM_CHECK");
    // The property of a manager that has ended stays; its window does not.
    return !check.empty() && GetNumbers(check[0], "_NET_SUPPORTING_WM_CHECK") == check;
}

RECT CX11Connection::GetMonitor() {
    // The whole screen, for servers without RandR or without a usable monitor.
    RECT monitor{0, 0, m_screen->width_in_pixels, m_screen->height_in_pixels};
    const xcb_query_extension_reply_t* randr = xcb_get_extension_data(m_connection, &xcb_randr_id);
    if (!randr || !randr->present)
        return monitor;
    const CReply<xcb_randr_get_monitors_reply_t> reply(xcb_randr_get_monitors_reply(
        m_connection, xcb_randr_get_monitors(m_connection, GetRoot(), 1), nullptr));
    if (!reply)
        return monitor;
    bool isFirst = true;
    for (auto i = xcb_randr_get_monitors_monitors_iterator(reply.get()); i.rem;
         xcb_randr_monitor_info_next(&i)) {
        // The first monitor is taken until a primary one turns up and replaces it; those without
        // an area are passed over.
        if ((isFirst || i.data->primary) && i.data->width && i.data->height)
            monitor = {i.data->x, i.data->y, i.data->x + i.data->width, i.data->y + i.data->height};
        isFirst = false;
    }
    return monitor;
}

RECT CX11Connection::GetWorkArea() {
    RECT area = GetMonitor();
    const std::vector<uint32_t> told = GetNumbers(GetRoot(), "_NET_WORKAREA");
    if (told.size() < 4)
        return area;
    // The property holds x, y, width and height for each virtual desktop; the first four numbers
    // are used. {0, 27, 3840, 1053} becomes the rectangle {0, 27, 3840, 1080}.
    const RECT free{static_cast<LONG>(told[0]), static_cast<LONG>(told[1]),
                    static_cast<LONG>(told[0] + told[2]), static_cast<LONG>(told[1] + told[3])};
    // The told area can span several monitors, so it is cut to the chosen one: with a monitor of
    // 1920 x 1080 the example leaves {0, 27, 1920, 1080}.
    const RECT both{std::max(area.left, free.left), std::max(area.top, free.top),
                    std::min(area.right, free.right), std::min(area.bottom, free.bottom)};
    // If the two do not overlap, the whole monitor counts.
    return both.right > both.left && both.bottom > both.top ? both : area;
}

int CX11Connection::GetDotsPerInch() {
    const std::string settings = GetText(GetRoot(), "RESOURCE_MANAGER");
    constexpr std::string_view name = "Xft.dpi:";
    const size_t at = settings.find(name);
    // atoi skips the blanks after the colon and stops at the end of the number, so "Xft.dpi: 192"
    // gives 192. A missing or unreadable entry gives 0 and ends as 96.
    const int dots = at == std::string::npos ? 0 : std::atoi(settings.c_str() + at + name.size());
    return dots > 0 ? dots : 96;
}
