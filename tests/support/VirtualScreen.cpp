/*
 * Starts an Xvfb server and plays mouse, keyboard and onlooker on it through one xcb connection.
 * The constructor connects and copies the keyboard table, which FindKey later searches to turn
 * symbols into key codes. If the server or the connection fails, m_connection is not set, and the
 * methods that use it must not be called. Input goes through Send, which returns only after the
 * server has handled it; what a program does in answer comes later, so ReadQuiet and WaitForWindow
 * poll with WaitUntil.
 */
#include "support/VirtualScreen.h"

#include <cairo.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <xcb/xtest.h>
#include <xkbcommon/xkbcommon.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <thread>

namespace {

using namespace std::chrono_literals;

// xcb hands out replies from malloc, so they have to go back through free and not through delete.
struct CFree {
    void operator()(void* memory) const { std::free(memory); }
};
template <class T>
std::unique_ptr<T, CFree> Own(T* reply) {
    return std::unique_ptr<T, CFree>(reply);
}

// The server chooses a free number and writes it to the pipe.
pid_t StartServer(int width, int height, std::string* name) {
    int ends[2];
    if (pipe(ends) != 0)
        return -1;
    // With 24 bits of depth a pixel takes 32 bits in an image, which Read and ReadPixel count on.
    const std::string size = std::to_string(width) + "x" + std::to_string(height) + "x24";
    // The child inherits the writing end under the same number, so it must stay open there; only
    // the reading end is closed.
    const std::string numberPipe = std::to_string(ends[1]);
    const pid_t server = fork();
    if (server == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        close(ends[0]);
        if (!freopen("/dev/null", "w", stderr))
            _exit(127);
        // With -noreset the server does not start afresh when its last client leaves.
        execlp("Xvfb", "Xvfb", "-displayfd", numberPipe.c_str(), "-screen", "0", size.c_str(), "-nolisten",
               "tcp", "-ac", "-noreset", nullptr);
        _exit(127);
    }
    // Has to come before the loop: with this end open, a server that fails to start would leave
    // read waiting forever.
    close(ends[1]);
    std::string number;
    char digit;
    // Stops at the line break after the number, or at the end of the pipe when there is no server.
    // Then the name stays empty, which the constructor takes as failure.
    while (server > 0 && read(ends[0], &digit, 1) == 1 && digit != '\n')
        number += digit;
    close(ends[0]);
    if (!number.empty())
        *name = ":" + number;
    return server;
}

}  // namespace

int CScreenPicture::CountDifferences(const CScreenPicture& other, int left, int top, int right,
                                     int bottom) const {
    int count = 0;
    // The right and bottom edges are not part of the area, so 0 to 10 compares ten pixels.
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x)
            count += At(x, y) != other.At(x, y);
    return count;
}

bool CScreenPicture::Save(const std::string& path) const {
    // cairo works on the pixels in place, four bytes each and without gaps between rows, so they
    // have to outlive the surface. The const is cast away only because the call wants a writable
    // pointer.
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(const_cast<uint32_t*>(pixels.data())), CAIRO_FORMAT_RGB24, width,
        height, width * 4);
    const bool isSaved = cairo_surface_write_to_png(surface, path.c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(surface);
    return isSaved;
}

CVirtualScreen::CVirtualScreen(int width, int height) {
    m_server = StartServer(width, height, &m_name);
    if (m_name.empty())
        return;
    xcb_connection_t* connection = xcb_connect(m_name.c_str(), nullptr);
    // xcb_connect does not return null on failure but a connection in error, which still has to be
    // released.
    if (xcb_connection_has_error(connection)) {
        xcb_disconnect(connection);
        return;
    }
    m_connection = connection;
    m_screen = xcb_setup_roots_iterator(xcb_get_setup(connection)).data;
    const xcb_setup_t* setup = xcb_get_setup(connection);
    // Both ends of the range count, hence the 1: codes 8 to 255 are 248 keys.
    const auto map = Own(xcb_get_keyboard_mapping_reply(
        connection,
        xcb_get_keyboard_mapping(connection, setup->min_keycode,
                                 static_cast<uint8_t>(setup->max_keycode - setup->min_keycode + 1)),
        nullptr));
    if (map) {
        const xcb_keysym_t* symbols = xcb_get_keyboard_mapping_keysyms(map.get());
        // Copied because the symbols lie inside the reply, which is freed at the end of the
        // constructor. Each key has m_symbolsPerKey entries in a row.
        m_symbols.assign(symbols, symbols + xcb_get_keyboard_mapping_keysyms_length(map.get()));
        m_symbolsPerKey = map->keysyms_per_keycode;
    }
}

CVirtualScreen::~CVirtualScreen() {
    if (m_connection)
        xcb_disconnect(m_connection);
    if (m_server > 0) {
        kill(m_server, SIGTERM);
        waitpid(m_server, nullptr, 0);
    }
}

void CVirtualScreen::Send(uint8_t type, uint8_t detail, int x, int y) {
    // For a motion the detail 0 means that x and y are absolute; for buttons and keys it is their
    // number.
    xcb_test_fake_input(m_connection, type, detail, XCB_CURRENT_TIME, m_screen->root, static_cast<int16_t>(x),
                        static_cast<int16_t>(y), 0);
    // Waits until the server has taken it.
    Own(xcb_get_input_focus_reply(m_connection, xcb_get_input_focus(m_connection), nullptr));
}

void CVirtualScreen::MoveTo(int x, int y) {
    Send(XCB_MOTION_NOTIFY, 0, x, y);
}
void CVirtualScreen::Press(int button) {
    Send(XCB_BUTTON_PRESS, static_cast<uint8_t>(button));
}
void CVirtualScreen::Release(int button) {
    Send(XCB_BUTTON_RELEASE, static_cast<uint8_t>(button));
}

void CVirtualScreen::Click(int x, int y, int button) {
    MoveTo(x, y);
    Press(button);
    // Leaves the program a moment in which the button is down.
    std::this_thread::sleep_for(10ms);
    Release(button);
}

void CVirtualScreen::DoubleClick(int x, int y) {
    Click(x, y);
    std::this_thread::sleep_for(30ms);
    Click(x, y);
}

void CVirtualScreen::Drag(int fromX, int fromY, int toX, int toY, int button) {
    constexpr int steps = 12;
    MoveTo(fromX, fromY);
    Press(button);
    // Many small moves, as a hand makes them. Multiplying before dividing lands exactly on the
    // target: from 0 to 100 the first step is 100 * 1 / 12 = 8 and the last 100 * 12 / 12 = 100.
    for (int i = 1; i <= steps; ++i) {
        std::this_thread::sleep_for(8ms);
        MoveTo(fromX + (toX - fromX) * i / steps, fromY + (toY - fromY) * i / steps);
    }
    std::this_thread::sleep_for(8ms);
    Release(button);
}

void CVirtualScreen::Wheel(int x, int y, int steps) {
    MoveTo(x, y);
    for (int i = 0; i < std::abs(steps); ++i) {
        // X reports the wheel as buttons, 4 for up and 5 for down, with one click for each notch.
        Press(steps > 0 ? 4 : 5);
        Release(steps > 0 ? 4 : 5);
    }
}

std::pair<xcb_keycode_t, bool> CVirtualScreen::FindKey(uint32_t symbol) const {
    // Searches all keys without Shift before any with it, so Shift is asked for only when needed.
    // With seven symbols per key and a lowest code of 8, index 14 is key 8 + 14 / 7 = 10. Code 0
    // means that no key has the symbol.
    for (const int level : {0, 1})
        for (size_t i = 0; i + m_symbolsPerKey <= m_symbols.size(); i += m_symbolsPerKey)
            if (level < m_symbolsPerKey && m_symbols[i + level] == symbol)
                return {static_cast<xcb_keycode_t>(xcb_get_setup(m_connection)->min_keycode +
                                                   i / m_symbolsPerKey),
                        level == 1};
    return {0, false};
}

void CVirtualScreen::PressSymbol(uint32_t symbol, bool down) {
    // A symbol that the keyboard lacks sends nothing.
    if (const xcb_keycode_t code = FindKey(symbol).first)
        Send(down ? XCB_KEY_PRESS : XCB_KEY_RELEASE, code);
}

void CVirtualScreen::KeyDown(const std::string& name) {
    PressSymbol(xkb_keysym_from_name(name.c_str(), XKB_KEYSYM_NO_FLAGS), true);
}

void CVirtualScreen::KeyUp(const std::string& name) {
    PressSymbol(xkb_keysym_from_name(name.c_str(), XKB_KEYSYM_NO_FLAGS), false);
}

void CVirtualScreen::Keys(const std::vector<std::string>& names) {
    for (const std::string& name : names)
        KeyDown(name);
    // Let go in reverse order, so that in a combination such as Control_L and c the modifier is
    // held until the letter is up.
    for (auto name = names.rbegin(); name != names.rend(); ++name)
        KeyUp(*name);
}

void CVirtualScreen::Type(const std::string& text) {
    for (const char letter : text) {
        // Each byte is taken as one character, and the cast keeps those from 0x80 up from turning
        // negative.
        const uint32_t symbol = xkb_utf32_to_keysym(static_cast<unsigned char>(letter));
        // Shift goes around the letter only when its symbol is on the second level, as for "A" but
        // not for "a".
        const bool needsShift = FindKey(symbol).second;
        if (needsShift)
            KeyDown("Shift_L");
        PressSymbol(symbol, true);
        PressSymbol(symbol, false);
        if (needsShift)
            KeyUp("Shift_L");
    }
}

CScreenPicture CVirtualScreen::Read() const {
    CScreenPicture picture;
    const auto reply =
        Own(xcb_get_image_reply(m_connection,
                                xcb_get_image(m_connection, XCB_IMAGE_FORMAT_Z_PIXMAP, m_screen->root, 0, 0,
                                              m_screen->width_in_pixels, m_screen->height_in_pixels, ~0u),
                                nullptr));
    // Without a reply the picture comes back without pixels.
    if (!reply)
        return picture;
    picture.width = m_screen->width_in_pixels;
    picture.height = m_screen->height_in_pixels;
    const auto* pixels = reinterpret_cast<const uint32_t*>(xcb_get_image_data(reply.get()));
    picture.pixels.assign(pixels, pixels + size_t(picture.width) * picture.height);
    // The top byte carries no colour; clearing it lets pixels be compared as plain 0xRRGGBB
    // numbers.
    for (uint32_t& pixel : picture.pixels)
        pixel &= 0xFFFFFF;
    return picture;
}

uint32_t CVirtualScreen::ReadPixel(int x, int y) const {
    const auto reply =
        Own(xcb_get_image_reply(m_connection,
                                xcb_get_image(m_connection, XCB_IMAGE_FORMAT_Z_PIXMAP, m_screen->root,
                                              static_cast<int16_t>(x), static_cast<int16_t>(y), 1, 1, ~0u),
                                nullptr));
    // A failed read gives 0, which cannot be told from black.
    return reply ? *reinterpret_cast<const uint32_t*>(xcb_get_image_data(reply.get())) & 0xFFFFFF : 0;
}

CScreenPicture CVirtualScreen::ReadQuiet() const {
    // Quiet means four comparisons in a row without a change, at least 100 ms; any change starts
    // the count again. The result of WaitUntil is not used, so a screen that keeps moving still
    // gives its last picture after ten seconds.
    CScreenPicture last = Read();
    int quiet = 0;
    WaitUntil([&] {
        std::this_thread::sleep_for(25ms);
        CScreenPicture next = Read();
        quiet = next.pixels == last.pixels ? quiet + 1 : 0;
        last = std::move(next);
        return quiet >= 4;
    });
    return last;
}

std::vector<CScreenWindow> CVirtualScreen::GetWindows() const {
    std::vector<CScreenWindow> windows;
    const auto tree =
        Own(xcb_query_tree_reply(m_connection, xcb_query_tree(m_connection, m_screen->root), nullptr));
    if (!tree)
        return windows;
    const xcb_window_t* children = xcb_query_tree_children(tree.get());
    // The server lists the windows from the bottom of the stack to the top, and the result keeps
    // that order.
    for (int i = 0; i < xcb_query_tree_children_length(tree.get()); ++i) {
        const xcb_window_t id = children[i];
        const auto attributes = Own(xcb_get_window_attributes_reply(
            m_connection, xcb_get_window_attributes(m_connection, id), nullptr));
        const auto place =
            Own(xcb_get_geometry_reply(m_connection, xcb_get_geometry(m_connection, id), nullptr));
        // A window may vanish between the list and these requests; its replies are then null and
        // it is left out, as are windows that are not shown.
        if (!attributes || !place || attributes->map_state != XCB_MAP_STATE_VIEWABLE)
            continue;
        const auto title = Own(xcb_get_property_reply(
            m_connection, xcb_get_property(m_connection, 0, id, XCB_ATOM_WM_NAME, XCB_ATOM_ANY, 0, 1024),
            nullptr));
        CScreenWindow window{id, {}, place->x, place->y, place->width, place->height};
        // The property has no closing zero, so its length has to be given.
        if (title)
            window.title.assign(static_cast<const char*>(xcb_get_property_value(title.get())),
                                static_cast<size_t>(xcb_get_property_value_length(title.get())));
        windows.push_back(std::move(window));
    }
    return windows;
}

CScreenWindow CVirtualScreen::WaitForWindow(const std::string& title) const {
    CScreenWindow found;
    WaitUntil([&] {
        // The loop goes on after a match, so of several windows with the same title the topmost is
        // taken.
        for (const CScreenWindow& window : GetWindows())
            if (window.title == title)
                found = window;
        // An id of 0 stands for no window, so that is what the caller has to test for after a
        // timeout.
        return found.id != 0;
    });
    return found;
}

bool CVirtualScreen::WaitUntil(const std::function<bool()>& isTrue) {
    const auto end = std::chrono::steady_clock::now() + 10s;
    // The condition is tested before the clock, so it runs at least once, and a slow one may go
    // past the ten seconds.
    while (!isTrue()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(5ms);
    }
    return true;
}
