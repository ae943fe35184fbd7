/*
 * Keeps one X window in step with the window tree's record of it, and reports back what the server
 * and the window manager do to it. Update compares the new traits with the last ones and sends
 * only the differences; the handlers for server events mostly just note what happened, and
 * FeedOpenPlacement later tells the tree. TakeFed then recognises the tree's answer, so a place
 * does not travel in circles. ShowPicture does the painting, and also maps a waiting window and
 * moves a pending resize handshake forward. A zero m_id means that there is no X window at the
 * moment.
 */
#include "platform/display/X11Window.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr uint32_t kFaceColour = 0x00F4F5F7;  // where a window has grown and nothing is drawn yet
// A window appears with its first picture, or without one when that takes too long.
constexpr auto kLongestWaitForPicture = std::chrono::milliseconds(60);
// Counted from the moment the picture has reached the new size, not from the window manager's
// request.
constexpr auto kLongestWaitForResize = std::chrono::milliseconds(12);
// Hosts often take the keyboard back right after a click into a window that is not theirs.
constexpr auto kFocusFight = std::chrono::milliseconds(300);

constexpr uint32_t kEvents =
    XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_FOCUS_CHANGE |
    XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE |
    XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION |
    XCB_EVENT_MASK_ENTER_WINDOW | XCB_EVENT_MASK_LEAVE_WINDOW;

bool IsSame(const RECT& a, const RECT& b) {
    return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
}

}  // namespace

// No X window is made here; Update does that when the traits first say visible, or AttachTo when
// there is a host.
CX11Window::CX11Window(CX11Connection& connection, int scale, HWND window)
    : m_connection(connection), m_scale(scale), m_handle(window), m_pixels(connection) {}

CX11Window::~CX11Window() {
    Destroy();
}

void CX11Window::Create(xcb_window_t parent) {
    const RECT& rect = m_traits.rect;
    // Inside a host the place is relative to the host's window, so it starts at its corner.
    m_x = m_host ? 0 : rect.left * m_scale;
    m_y = m_host ? 0 : rect.top * m_scale;
    // X refuses a window without width or height, so an empty rectangle still becomes one pixel.
    m_width = std::max<int>((rect.right - rect.left) * m_scale, 1);
    m_height = std::max<int>((rect.bottom - rect.top) * m_scale, 1);
    m_id = xcb_generate_id(m_connection);
    // Border and colours are always given: a host whose window has transparency refuses ours otherwise.
    const uint32_t values[] = {kFaceColour,      0,       XCB_GRAVITY_NORTH_WEST,
                               m_traits.passing, kEvents, m_connection.GetColormap()};
    // The server reads the values in the order of the mask bits, lowest first, whatever the order
    // of the flags in the call. A new attribute has to go into the array at the place of its bit.
    xcb_create_window(m_connection, m_connection.GetDepth(), m_id, parent, static_cast<int16_t>(m_x),
                      static_cast<int16_t>(m_y), static_cast<uint16_t>(m_width),
                      static_cast<uint16_t>(m_height), 0, XCB_WINDOW_CLASS_INPUT_OUTPUT,
                      m_connection.GetVisual(),
                      XCB_CW_BACK_PIXEL | XCB_CW_BORDER_PIXEL | XCB_CW_BIT_GRAVITY |
                          XCB_CW_OVERRIDE_REDIRECT | XCB_CW_EVENT_MASK | XCB_CW_COLORMAP,
                      values);
    m_context = xcb_generate_id(m_connection);
    const uint32_t quiet = 0;  // no event for each copy
    xcb_create_gc(m_connection, m_context, m_id, XCB_GC_GRAPHICS_EXPOSURES, &quiet);
    // The window manager learns of this counter through SetKind and watches it during a resize;
    // AnswerSyncRequest sets it.
    m_syncCounter = xcb_generate_id(m_connection);
    xcb_sync_create_counter(m_connection, m_syncCounter, {});
    // Exposed parts noted for an earlier window mean nothing here; the new one is drawn in full.
    // Damage is in logical pixels, so the size is not scaled.
    m_exposed.Clear();
    m_damage.Add(RECT{0, 0, rect.right - rect.left, rect.bottom - rect.top});
}

// With no window this sends nothing and only resets the flags. Traits and host stay, so that
// AttachTo can build a new window from them.
void CX11Window::Destroy() {
    if (m_id) {
        xcb_free_gc(m_connection, m_context);
        xcb_sync_destroy_counter(m_connection, m_syncCounter);
        xcb_destroy_window(m_connection, m_id);
    }
    m_id = 0;
    m_isMapped = m_wantsMap = false;
}

// --- What the window tree changes ---

void CX11Window::Update(const CTopLevelTraits& traits, xcb_window_t owner) {
    // The new traits are kept even when no window is made, because AttachTo may need them before
    // the window has ever been visible.
    const CTopLevelTraits before = std::exchange(m_traits, traits);
    const bool isNew = !m_id;
    if (isNew) {
        if (!traits.visible || m_isLost)
            return;
        Create(m_connection.GetRoot());
        // Both states start as the tree has them, since SetInitialState passes on the same wish.
        // Later a difference from these members means that the server has to be asked.
        m_isMaximised = traits.maximised;
        m_isMinimised = traits.minimised;
        GetHints().SetInitialState(traits);
    }
    if (isNew || traits.title != before.title)
        GetHints().SetTitle(traits.title);
    // Kind, icon, place and states are matters between a window and the window manager; a hosted
    // window has none of that.
    if (!m_host)
        UpdateOnDesktop(before, owner, isNew);
    // Showing only notes the wish. ShowPicture calls Map once there is something to see or the
    // wait is over, so that no empty window flashes up.
    if (traits.visible && !m_isMapped && !m_wantsMap) {
        m_wantsMap = true;
        m_shownAt = Clock::now();
        m_isStale = true;
    } else if (!traits.visible && (m_isMapped || m_wantsMap)) {
        Unmap();
    }
}

// What differs from the tree's own last record is the program's wish; what equals the server's record came from there.
void CX11Window::UpdateOnDesktop(const CTopLevelTraits& before, xcb_window_t owner, bool isNew) {
    CX11Hints hints = GetHints();
    if (isNew || m_traits.style != before.style || m_traits.exStyle != before.exStyle ||
        m_traits.owner != before.owner || m_traits.modal != before.modal)
        hints.SetKind(m_traits, owner, m_syncCounter);
    if (isNew || m_traits.icon != before.icon)
        hints.SetIcon(m_traits.icon);
    if (isNew || m_traits.smallest.cx != before.smallest.cx || m_traits.smallest.cy != before.smallest.cy ||
        m_traits.largest.cx != before.largest.cx || m_traits.largest.cy != before.largest.cy)
        hints.SetPlace(m_traits, m_x, m_y, m_width, m_height);
    if (isNew)
        return;
    // TakeFed changes its list, so it is asked only when the rectangle really differs. If the
    // person moves the window, the new rectangle was fed to the tree and comes back here: it is
    // found and nothing is sent. A rectangle that the program chose is not found and goes to
    // Configure.
    if (!IsSame(m_traits.rect, before.rect) && !TakeFed(m_traits.rect))
        Configure(m_traits.rect);
    // Both tests are needed: the first sees that the tree changed its mind, the second that the
    // server does not already have that state.
    if (m_traits.maximised != before.maximised && m_traits.maximised != m_isMaximised)
        hints.RequestMaximised(m_traits.maximised);
    if (m_traits.minimised != before.minimised && m_traits.minimised != m_isMinimised)
        hints.RequestMinimised(m_traits.minimised);
    hints.RequestStates(before, m_traits);
}

// The members take the new place at once, before the server has confirmed it. HandleConfigured
// relies on m_lastConfigure to skip events that still describe the old one.
void CX11Window::Configure(const RECT& rect) {
    const int x = rect.left * m_scale, y = rect.top * m_scale;
    const int width = std::max<int>((rect.right - rect.left) * m_scale, 1);
    const int height = std::max<int>((rect.bottom - rect.top) * m_scale, 1);
    if (x == m_x && y == m_y && width == m_width && height == m_height)
        return;
    m_x = x;
    m_y = y;
    m_width = width;
    m_height = height;
    GetHints().SetPlace(m_traits, x, y, width, height);
    // A negative coordinate keeps its bit pattern in the unsigned value, and the server reads it
    // as signed again.
    const uint32_t values[] = {static_cast<uint32_t>(x), static_cast<uint32_t>(y),
                               static_cast<uint32_t>(width), static_cast<uint32_t>(height)};
    m_lastConfigure = xcb_configure_window(m_connection, m_id,
                                           XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y |
                                               XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT,
                                           values)
                          .sequence;
    m_isStale = true;
}

// m_isMapped says that mapping was requested, not that the server has done it; HandleMapped hears
// of that. Where no window manager takes care of the stacking, the window is raised first.
void CX11Window::Map() {
    m_wantsMap = false;
    m_isMapped = true;
    if (m_traits.passing || !m_connection.HasWindowManager()) {
        const uint32_t above = XCB_STACK_MODE_ABOVE;
        xcb_configure_window(m_connection, m_id, XCB_CONFIG_WINDOW_STACK_MODE, &above);
    }
    xcb_map_window(m_connection, m_id);
}

void CX11Window::Unmap() {
    m_isMapped = m_wantsMap = m_wantsFocus = false;
    xcb_unmap_window(m_connection, m_id);
    // The window manager does not manage these windows, so it needs no second notice.
    if (m_host || m_traits.passing)
        return;
    // The window manager lets go of a window only when it hears of it twice.
    xcb_unmap_notify_event_t event{};
    event.response_type = XCB_UNMAP_NOTIFY;
    event.event = m_connection.GetRoot();
    event.window = m_id;
    xcb_send_event(m_connection, 0, m_connection.GetRoot(),
                   XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                   reinterpret_cast<const char*>(&event));
}

// Takes one of three ways: a window that is not mapped yet remembers the wish for HandleMapped, a
// managed one asks the window manager, and the others set the focus themselves. Focus on an
// unmapped window would be an error in X.
void CX11Window::Activate(xcb_timestamp_t time, bool hasManager) {
    if (!m_id || m_traits.passing)
        return;
    if (!m_isMapped) {
        m_wantsFocus = true;
        return;
    }
    if (hasManager && !m_host) {
        m_connection.SendToManager(m_id, "_NET_ACTIVE_WINDOW", {1, time, 0});
        return;
    }
    // A hosted window keeps its place in the host's stack and only takes the keyboard.
    if (!m_host) {
        const uint32_t above = XCB_STACK_MODE_ABOVE;
        xcb_configure_window(m_connection, m_id, XCB_CONFIG_WINDOW_STACK_MODE, &above);
    }
    xcb_set_input_focus(m_connection, XCB_INPUT_FOCUS_PARENT, m_id, XCB_CURRENT_TIME);
    // Starts the time in which HandleFocus takes the keyboard back from a host.
    m_focusedAt = Clock::now();
}

// --- The picture ---

bool CX11Window::ShowPicture() {
    if (!m_id)
        return true;
    if (m_isStale) {
        CTopLevelPicture next;
        // The picture stays stale when it can't be collected, so the next call tries again.
        if (!CollectTopLevelPicture(m_handle, &next))
            return true;
        // Compares the old picture with the new one, so it has to run before m_picture is
        // replaced.
        m_damage.Add(FindMovedParts(m_picture, next));
        m_picture = std::move(next);
        m_isStale = false;
    }
    const CRegion published = TakePictureChanges(m_picture);
    // Changes are added to the damage before any early return below; a call that has to wait loses
    // none of them.
    m_damage.Add(published);
    if (m_wantsMap) {
        // For a window shown at 0 ms, a call at 20 ms without a picture returns here, and one at
        // 60 ms maps it anyway.
        if (published.IsEmpty() && Clock::now() < m_shownAt + kLongestWaitForPicture)
            return true;
        Map();
    }
    // Relies on the order of ESync: only Resized and Followed are above Asked. It comes before the
    // test for damage, because the handshake must go on even when there is nothing to draw.
    if (m_sync > ESync::Asked)
        FollowSyncRequest(!published.IsEmpty());
    if (m_damage.IsEmpty() && m_exposed.IsEmpty())
        return true;
    // Composing now would change pixels that the server is still reading. Damage and exposed parts
    // stay for the next call.
    if (m_pixels.IsBusy())
        return false;
    const RECT& rect = m_picture.rect;
    // After a change of the buffer's size the old damage is not enough, and everything is drawn
    // again.
    if (m_pixels.Resize((rect.right - rect.left) * m_scale, (rect.bottom - rect.top) * m_scale))
        m_damage.Add(RECT{0, 0, rect.right - rect.left, rect.bottom - rect.top});
    ComposePicture(m_picture, m_scale, m_damage, m_pixels.GetView());
    // Exposed parts are device pixels that are already in the buffer and only need sending. Damage
    // is logical and is scaled up first: at scale 2, (10, 5, 20, 15) becomes (20, 10, 40, 30).
    CRegion parts = std::exchange(m_exposed, CRegion());
    for (const RECT& part : m_damage.GetRects())
        parts.Add(RECT{part.left * m_scale, part.top * m_scale, part.right * m_scale, part.bottom * m_scale});
    m_damage.Clear();
    m_pixels.Send(m_id, m_context, parts);
    return true;
}

void CX11Window::HandleExpose(const xcb_expose_event_t& event) {
    m_exposed.Add(RECT{event.x, event.y, event.x + event.width, event.y + event.height});
}

// The event names only the shared memory segment, so each window has to check whether it is its
// own.
void CX11Window::HandlePictureRead(xcb_shm_seg_t segment) {
    if (m_pixels.OwnsSegment(segment))
        m_pixels.SetRead();
}

// --- What the server and the window manager change ---

void CX11Window::HandleMapped(bool isMapped) {
    if (isMapped && m_wantsFocus) {
        // Cleared before the call, because Activate may set it again.
        m_wantsFocus = false;
        Activate(XCB_CURRENT_TIME, m_connection.HasWindowManager());
    }
}

// The server has already removed the window, so m_id is dropped without a request. The exchange
// gives back the old value of m_isLost: true is returned the first time, false after that.
bool CX11Window::HandleDestroyed() {
    m_id = 0;
    m_isMapped = m_wantsMap = false;
    return !std::exchange(m_isLost, true);
}

// The signed difference keeps the order when the serial wraps around: with a last request of
// 0xFFFFFFFE, serial 2 gives 4 and counts as newer, while serial 5 after request 9 gives -4 and is
// skipped. The event's position is not used, since it can be relative to a frame; FindOrigin asks
// for the real one.
void CX11Window::HandleConfigured(const xcb_configure_notify_event_t& event, uint32_t serial) {
    // Sent before the server knew our own last wish.
    if (static_cast<int32_t>(serial - m_lastConfigure) < 0)
        return;
    const bool isResized = event.width != m_width || event.height != m_height;
    m_width = event.width;
    m_height = event.height;
    m_isPlacementOpen = true;
    if (m_sync == ESync::Asked) {
        m_sync = ESync::Resized;
        // Without a new size no new picture will come, so the window manager gets its answer at
        // once.
        if (!isResized)
            AnswerSyncRequest();
    }
}

// Only notes the request. The answer waits for the configure event that follows, and then for the
// picture.
void CX11Window::HandleSyncRequest(xcb_sync_int64_t value) {
    m_syncValue = value;
    m_sync = ESync::Asked;
}

// The tree has the new size first, and its picture soon after; a window that became smaller may have nothing to paint.
void CX11Window::FollowSyncRequest(bool isPainted) {
    const RECT& rect = m_picture.rect;
    // Goes on only when the picture has the window's size, rounded up to whole logical pixels. At
    // scale 2 and a width of 301, only 151 passes: 150 covers just 300, and with 152 even one
    // column less would do.
    if ((rect.right - rect.left - 1) * m_scale >= m_width || (rect.right - rect.left) * m_scale < m_width ||
        (rect.bottom - rect.top - 1) * m_scale >= m_height || (rect.bottom - rect.top) * m_scale < m_height)
        return;
    // Happens once for each request, so that later calls don't start the wait anew.
    if (m_sync == ESync::Resized) {
        m_sync = ESync::Followed;
        m_followedAt = Clock::now();
    }
    if (isPainted || Clock::now() > m_followedAt + kLongestWaitForResize)
        AnswerSyncRequest();
}

void CX11Window::AnswerSyncRequest() {
    m_sync = ESync::None;
    xcb_sync_set_counter(m_connection, m_syncCounter, m_syncValue);
}

// Waits for the server's reply, so it costs a round trip. When the request fails, the last known
// corner stays.
void CX11Window::FindOrigin() {
    const CReply<xcb_translate_coordinates_reply_t> reply(xcb_translate_coordinates_reply(
        m_connection, xcb_translate_coordinates(m_connection, m_id, m_connection.GetRoot(), 0, 0), nullptr));
    if (!reply || (reply->dst_x == m_x && reply->dst_y == m_y))
        return;
    m_x = reply->dst_x;
    m_y = reply->dst_y;
    m_isPlacementOpen = true;
}

// Rounds outwards. At scale 2, x = -3 gives -2, where integer division would give -1, and a width
// of 301 gives 151.
RECT CX11Window::GetLogicalRect() const {
    const auto up = [this](int size) { return (size + m_scale - 1) / m_scale; };
    const LONG left = static_cast<LONG>(std::floor(double(m_x) / m_scale));
    const LONG top = static_cast<LONG>(std::floor(double(m_y) / m_scale));
    return {left, top, left + up(m_width), top + up(m_height)};
}

void CX11Window::FeedOpenPlacement() {
    if (!m_isPlacementOpen || !m_id)
        return;
    FindOrigin();
    // Cleared after FindOrigin, which may set it again.
    m_isPlacementOpen = false;
    const bool wasMaximised = m_isMaximised, wasMinimised = m_isMinimised;
    if (!m_host && !m_traits.passing && m_connection.HasWindowManager()) {
        const std::vector<uint32_t> states = m_connection.GetNumbers(m_id, "_NET_WM_STATE");
        const auto has = [&](const char* name) {
            return std::find(states.begin(), states.end(), m_connection.GetAtom(name)) != states.end();
        };
        // A window that is maximised in one direction only does not count.
        m_isMaximised = has("_NET_WM_STATE_MAXIMIZED_HORZ") && has("_NET_WM_STATE_MAXIMIZED_VERT");
        const std::vector<uint32_t> state = m_connection.GetNumbers(m_id, "WM_STATE");
        // 3 is the iconic state in WM_STATE; the property is missing while the window is
        // withdrawn.
        m_isMinimised = !state.empty() && state[0] == 3;
    }
    const RECT rect = GetLogicalRect();
    // The tree may not have answered yet, so the last place fed to it counts before its own
    // record.
    const RECT& known = m_fed.empty() ? m_traits.rect : m_fed.back();
    if (IsSame(rect, known) && wasMaximised == m_isMaximised && wasMinimised == m_isMinimised)
        return;
    // A place that the tree already has brings no change in Update, so it would wait in the list
    // for nothing. The others are listed before they are fed, so that the answer is recognised
    // however soon it comes. The oldest is dropped above 32.
    if (!IsSame(rect, m_traits.rect)) {
        m_fed.push_back(rect);
        if (m_fed.size() > 32)
            m_fed.pop_front();
    }
    FeedPlacement(m_handle, rect, m_isMaximised, m_isMinimised);
}

// True when the tree has taken over a place that came from the server. Older ones are done with then, too.
bool CX11Window::TakeFed(const RECT& rect) {
    const auto found =
        std::find_if(m_fed.begin(), m_fed.end(), [&rect](const RECT& fed) { return IsSame(fed, rect); });
    // The tree wants a place of its own, so the answers still expected no longer matter.
    if (found == m_fed.end()) {
        m_fed.clear();
        return false;
    }
    // With A, B and C in the list, an answer of B removes A and B, and C is still expected.
    m_fed.erase(m_fed.begin(), found + 1);
    return true;
}

void CX11Window::HandleFocus(bool hasFocus) {
    // Clearing the time makes this happen once for each activation; a second loss is reported to
    // the tree. The first is not, so the program doesn't notice the quarrel.
    if (!hasFocus && m_host && Clock::now() - m_focusedAt < kFocusFight) {
        m_focusedAt = {};
        xcb_set_input_focus(m_connection, XCB_INPUT_FOCUS_PARENT, m_id, XCB_CURRENT_TIME);
        return;
    }
    FeedActivation(m_handle, hasFocus);
}

// --- Inside a window of another program ---

bool CX11Window::AttachTo(xcb_window_t host) {
    // Asked before anything is changed: when the host does not exist, the present window stays as
    // it was.
    const CReply<xcb_get_geometry_reply_t> geometry(
        xcb_get_geometry_reply(m_connection, xcb_get_geometry(m_connection, host), nullptr));
    if (!geometry)
        return false;
    Destroy();
    // Has to be set before Create, which places the window differently inside a host.
    m_host = host;
    // Its size, and its end: not every server takes our window away with it.
    const uint32_t events = XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    xcb_change_window_attributes(m_connection, host, XCB_CW_EVENT_MASK, &events);
    Create(host);
    GetHints().SetTitle(m_traits.title);
    // Create took the size from the traits; this gives the window the host's size and leaves the
    // placement open to be fed to the tree.
    HandleHostConfigured(geometry->width, geometry->height);
    if (m_traits.visible) {
        m_wantsMap = true;
        m_shownAt = Clock::now();
    }
    m_isStale = true;
    return true;
}

void CX11Window::HandleHostConfigured(int width, int height) {
    if (!m_id)
        return;
    m_isPlacementOpen = true;  // it may have moved
    if (width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    const uint32_t values[] = {static_cast<uint32_t>(width), static_cast<uint32_t>(height)};
    // Recorded as in Configure, so that events about the former size are skipped.
    m_lastConfigure =
        xcb_configure_window(m_connection, m_id, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, values)
            .sequence;
}

void CX11Window::ReturnFocusToHost() {
    if (!m_host || !m_id)
        return;
    const CReply<xcb_get_input_focus_reply_t> focus(
        xcb_get_input_focus_reply(m_connection, xcb_get_input_focus(m_connection), nullptr));
    // Otherwise HandleFocus would take this loss for the host's doing and grab the keyboard back.
    m_focusedAt = {};
    // The keyboard is handed over only if this window has it, so that it isn't taken from somebody
    // else.
    if (!focus || focus->focus != m_id)
        return;
    // Programs read their keys at the window that the window manager knows.
    xcb_window_t window = m_host;
    // Climbs from the host until a window carries WM_STATE, is a direct child of the root, or
    // can't be queried. From a host inside a panel inside a managed window it takes two steps up.
    for (;;) {
        const CReply<xcb_query_tree_reply_t> tree(
            xcb_query_tree_reply(m_connection, xcb_query_tree(m_connection, window), nullptr));
        if (!tree || !tree->parent || tree->parent == tree->root ||
            !m_connection.GetNumbers(window, "WM_STATE").empty())
            break;
        window = tree->parent;
    }
    xcb_set_input_focus(m_connection, XCB_INPUT_FOCUS_PARENT, window, XCB_CURRENT_TIME);
}
