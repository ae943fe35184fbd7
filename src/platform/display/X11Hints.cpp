/*
 * Turns the traits of a top-level window into the properties and messages that an X11 window
 * manager understands. Before the window is shown, its kind, place and first states are written as
 * properties on the window itself. Once it is shown, the manager owns the state, so changes are
 * asked for by messages and the manager decides. Sizes in the traits are in the program's units
 * and are multiplied by m_scale, while the place passed to SetPlace is in device pixels already.
 */
#include "platform/display/X11Hints.h"

#include <unistd.h>

#include <algorithm>

#include "platform/display/Display.h"
#include "platform/gdi/IconImage.h"
#include "platform/kernel/Utf8.h"
#include "platform/user/User.h"

namespace {

// WS_CAPTION is made of two bits, so a window with only a border does not count as having a
// caption. The window may reach beyond the desktop, but must cover it on all four sides.
bool IsFullScreen(const CTopLevelTraits& traits) {
    const RECT desktop = GetDesktopRect();
    return !traits.passing && (traits.style & WS_CAPTION) != WS_CAPTION && traits.rect.left <= desktop.left &&
           traits.rect.top <= desktop.top && traits.rect.right >= desktop.right &&
           traits.rect.bottom >= desktop.bottom;
}

}  // namespace

void CX11Hints::SetTitle(const std::wstring& title) {
    const std::string text = ToUtf8(title);
    m_connection.SetText(m_window, "_NET_WM_NAME", "UTF8_STRING", text);
    // STRING stands for Latin-1, so other text is marked as UTF-8. Where char is signed, the bytes
    // of letters beyond ASCII are negative and fail this test just as control characters do.
    const bool isPlain = std::all_of(text.begin(), text.end(), [](char letter) { return letter >= ' '; });
    m_connection.SetText(m_window, "WM_NAME", isPlain ? "STRING" : "UTF8_STRING", text);
}

void CX11Hints::SetIcon(HICON icon) {
    CIconImage image;
    // An icon that cannot be read leaves the property as it was. The size is tested because the
    // manager takes width * height pixels after the two leading numbers.
    if (!icon || !GetIconImage(icon, 0, &image) || image.width <= 0 || image.height <= 0 ||
        image.pixels.size() < size_t(image.width) * image.height)
        return;
    std::vector<uint32_t> values{static_cast<uint32_t>(image.width), static_cast<uint32_t>(image.height)};
    for (const uint32_t pixel : image.pixels) {
        const uint32_t alpha = pixel >> 24;
        // The property wants colours that are not multiplied by alpha, so alpha is divided out: 64
        // at alpha 128 becomes 64 * 255 / 128 = 127. The limit of 255 keeps a colour larger than
        // its alpha from spilling into the next channel, and alpha 0 gives 0 instead of a division
        // by zero.
        const auto plain = [pixel, alpha](int shift) {
            return alpha ? std::min(((pixel >> shift) & 0xFF) * 255 / alpha, 255u) << shift : 0;
        };
        values.push_back(alpha << 24 | plain(16) | plain(8) | plain(0));
    }
    m_connection.SetNumbers(m_window, "_NET_WM_ICON", "CARDINAL", values);
}

void CX11Hints::SetKind(const CTopLevelTraits& traits, xcb_window_t owner, uint32_t counter) {
    const bool hasCaption = (traits.style & WS_CAPTION) == WS_CAPTION;
    const char* kind = "_NET_WM_WINDOW_TYPE_NORMAL";
    // The first match wins: a tool window that has an owner is a utility, not a dialog.
    if (traits.passing)
        kind = "_NET_WM_WINDOW_TYPE_POPUP_MENU";
    else if (traits.exStyle & WS_EX_TOOLWINDOW)
        kind = "_NET_WM_WINDOW_TYPE_UTILITY";
    else if (traits.owner)
        kind = "_NET_WM_WINDOW_TYPE_DIALOG";
    m_connection.SetAtoms(m_window, "_NET_WM_WINDOW_TYPE", {kind});
    // Names the messages this window answers, so that closing arrives as a request instead of the
    // connection being cut.
    m_connection.SetAtoms(m_window, "WM_PROTOCOLS",
                          {"WM_DELETE_WINDOW", "_NET_WM_PING", "_NET_WM_SYNC_REQUEST"});
    m_connection.SetNumbers(m_window, "_NET_WM_SYNC_REQUEST_COUNTER", "CARDINAL", {counter});
    m_connection.SetNumbers(m_window, "XdndAware", "ATOM", {5});  // takes files that are dragged here
    m_connection.SetNumbers(m_window, "_NET_WM_PID", "CARDINAL", {static_cast<uint32_t>(getpid())});
    // Two strings, each with its own ending zero. The length of 14 is given because a plain C
    // string would stop after the first.
    m_connection.SetText(m_window, "WM_CLASS", "STRING", std::string_view("viewer\0Viewer\0", 14));
    // Input and initial state: takes the keyboard, and starts as a normal window.
    m_connection.SetNumbers(m_window, "WM_HINTS", "WM_HINTS",
                            {3, 1, traits.minimised ? 3u : 1u, 0, 0, 0, 0, 0, 0});
    if (owner)
        m_connection.SetNumbers(m_window, "WM_TRANSIENT_FOR", "WINDOW", {owner});
    // Functions: resize 2, move 4, minimise 8, maximise 16, close 32. Decorations: all, or none.
    uint32_t functions = 4 | 32;
    if (traits.style & WS_THICKFRAME)
        functions |= 2;
    if (traits.style & WS_MINIMIZEBOX)
        functions |= 8;
    if (traits.style & WS_MAXIMIZEBOX)
        functions |= 16;
    // The leading 3 says that both functions and decorations are filled in. A resizable window
    // with a minimise box has 4 + 32 + 2 + 8 = 46 as its functions.
    m_connection.SetNumbers(m_window, "_MOTIF_WM_HINTS", "_MOTIF_WM_HINTS",
                            {3, functions, hasCaption ? 1u : 0u, 0, 0});
}

// WM_NORMAL_HINTS: which fields hold something, and the fields.
void CX11Hints::SetPlace(const CTopLevelTraits& traits, int x, int y, int width, int height) {
    enum : uint32_t { UserPosition = 1, Position = 4, Size = 8, Smallest = 16, Largest = 32, Gravity = 512 };
    // The property has 18 fields; those left at 0 are ignored, as their flags are not set.
    std::vector<uint32_t> hints(18);
    hints[0] = Position | Size | Gravity;
    if (traits.owner)  // dialogs come where the program puts them
        hints[0] |= UserPosition;
    hints[1] = static_cast<uint32_t>(x);
    hints[2] = static_cast<uint32_t>(y);
    hints[3] = static_cast<uint32_t>(width);
    hints[4] = static_cast<uint32_t>(height);
    SIZE smallest = traits.smallest, largest = traits.largest;
    // Without a sizing frame both limits are the present size, which is how X11 says that a window
    // cannot be resized. At a scale of 2, 400 by 300 becomes 800 by 600 in both. A full-screen
    // window is spared, since a fixed size can keep a manager from filling the screen.
    if (!(traits.style & WS_THICKFRAME) && !IsFullScreen(traits))
        smallest = largest = {traits.rect.right - traits.rect.left, traits.rect.bottom - traits.rect.top};
    if (smallest.cx > 0 && smallest.cy > 0) {
        hints[0] |= Smallest;
        hints[5] = static_cast<uint32_t>(smallest.cx * m_scale);
        hints[6] = static_cast<uint32_t>(smallest.cy * m_scale);
    }
    if (largest.cx > 0 && largest.cy > 0) {
        hints[0] |= Largest;
        hints[7] = static_cast<uint32_t>(largest.cx * m_scale);
        hints[8] = static_cast<uint32_t>(largest.cy * m_scale);
    }
    hints[17] = XCB_GRAVITY_STATIC;  // the place is that of the pixels, not of the frame around them
    m_connection.SetNumbers(m_window, "WM_NORMAL_HINTS", "WM_SIZE_HINTS", hints);
}

// Writing the property directly works only until the window is mapped; later changes go through
// Request.
void CX11Hints::SetInitialState(const CTopLevelTraits& traits) {
    std::vector<const char*> states;
    if (traits.maximised) {
        states.push_back("_NET_WM_STATE_MAXIMIZED_HORZ");
        states.push_back("_NET_WM_STATE_MAXIMIZED_VERT");
    }
    if (IsFullScreen(traits))
        states.push_back("_NET_WM_STATE_FULLSCREEN");
    if (traits.exStyle & WS_EX_TOPMOST)
        states.push_back("_NET_WM_STATE_ABOVE");
    if (traits.modal)
        states.push_back("_NET_WM_STATE_MODAL");
    if (traits.exStyle & WS_EX_TOOLWINDOW)
        states.push_back("_NET_WM_STATE_SKIP_TASKBAR");
    m_connection.SetAtoms(m_window, "_NET_WM_STATE", states);
}

// The fields are 1 to add or 0 to remove, up to two states, and 1 for a request by an ordinary
// program. Both directions of maximising travel in one message, so they change together.
void CX11Hints::Request(bool add, const char* first, const char* second) {
    m_connection.SendToManager(
        m_window, "_NET_WM_STATE",
        {add, m_connection.GetAtom(first), second ? m_connection.GetAtom(second) : xcb_atom_t{0}, 1});
}

void CX11Hints::RequestMaximised(bool isMaximised) {
    Request(isMaximised, "_NET_WM_STATE_MAXIMIZED_HORZ", "_NET_WM_STATE_MAXIMIZED_VERT");
}

// The 3 is the iconic state. There is no message for the way back: mapping the window again
// restores it.
void CX11Hints::RequestMinimised(bool isMinimised) {
    if (isMinimised)
        m_connection.SendToManager(m_window, "WM_CHANGE_STATE", {3});
    else
        xcb_map_window(m_connection, m_window);
}

// Sends only what differs, so that unchanged states are not asked for again. Both sides are
// measured against the desktop as it is now.
void CX11Hints::RequestStates(const CTopLevelTraits& before, const CTopLevelTraits& now) {
    if (IsFullScreen(now) != IsFullScreen(before))
        Request(IsFullScreen(now), "_NET_WM_STATE_FULLSCREEN");
    if (now.modal != before.modal)
        Request(now.modal, "_NET_WM_STATE_MODAL");
    if ((now.exStyle ^ before.exStyle) & WS_EX_TOPMOST)
        Request(now.exStyle & WS_EX_TOPMOST, "_NET_WM_STATE_ABOVE");
}
