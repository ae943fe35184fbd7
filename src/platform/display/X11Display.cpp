/*
 * Runs the display on a thread of its own. Calls from other threads queue a task under m_lock and
 * wake the thread through an eventfd; Run then carries out the tasks, reads the server's events,
 * shows stale pictures at a limited rate and sleeps in poll until something new comes. Events go
 * to the keyboard and the selection first, then by type to the handlers, which find the window and
 * pass the news to the window tree through the Feed functions. The window list, capture, cursor
 * and last event time have no lock, because they belong to the display thread while it runs.
 */
#include "platform/display/X11Display.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <future>

#include "platform/display/Display.h"

namespace {
// The least time between two rounds of ShowPictures, just under a sixtieth of a second.
constexpr auto kFrame = std::chrono::microseconds(16600);
// While a window appears or is resized, so that its picture keeps up with its frame.
constexpr auto kShortFrame = std::chrono::milliseconds(4);
// One notch of the wheel; HandleButton makes it negative for turning down.
constexpr int kWheelStep = 120;
}  // namespace

std::unique_ptr<CX11Display> CX11Display::Start(int scale) {
    std::unique_ptr<CX11Connection> connection = CX11Connection::Open();
    if (!connection)
        return nullptr;
    // Adding 48 rounds to the nearest whole scale: 120 dots per inch give 168 / 96 = 1, 144 give
    // 192 / 96 = 2. A scale passed by the caller is not clamped.
    if (scale <= 0)
        scale = std::clamp((connection->GetDotsPerInch() + 48) / 96, 1, 4);
    return std::unique_ptr<CX11Display>(new CX11Display(std::move(connection), scale));
}

CX11Display::CX11Display(std::unique_ptr<CX11Connection> connection, int scale)
    : m_connection(std::move(connection)),
      m_scale(scale),
      m_keyboard(*m_connection),
      m_cursors(*m_connection, scale),
      m_selection(*m_connection),
      m_drop(*m_connection, m_selection, scale) {
    // The server hands out the event numbers of extensions at run time. Completion is the first
    // event of this one; 0 means that no such event is expected.
    if (m_connection->HasSharedMemory())
        m_sharedMemoryEvent = xcb_get_extension_data(*m_connection, &xcb_shm_id)->first_event;
    // Property changes on the root tell of a new work area, structure changes of a new screen
    // size. HandleProperty and HandleConfigured answer both with ReadDesktop.
    const uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    xcb_change_window_attributes(*m_connection, m_connection->GetRoot(), XCB_CW_EVENT_MASK, &events);
    // Read before the thread starts, so that GetDesktopRect and GetWorkArea have values as soon as
    // Start returns.
    ReadDesktop();
    // Non-blocking, because HandleLost reads after each poll, even one that a signal cut short
    // with nothing to read.
    m_signal = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    // Comes last: the thread uses the members set up above from its first moment.
    m_thread = std::thread([this] { Run(); });
}

CX11Display::~CX11Display() {
    // The flag must be set before the signal, or the thread could wake, see no reason to end and
    // sleep again. The windows are cleared after the join, when nobody else uses them, and while
    // the connection still exists.
    m_isEnding = true;
    Signal();
    m_thread.join();
    m_windows.clear();
    close(m_signal);
}

// --- Notes from other threads ---

void CX11Display::Signal() {
    // One write is enough until the thread has read it; further signals in between find the flag
    // set and cost no system call.
    if (m_isSignalled.exchange(true))
        return;
    const uint64_t one = 1;
    [[maybe_unused]] const ssize_t written = write(m_signal, &one, sizeof one);
}

void CX11Display::Post(std::function<void()> task) {
    {
        // The task is in the list before Signal is called, so a thread that wakes finds it. The
        // lock covers just the list.
        std::lock_guard lock(m_lock);
        m_tasks.push_back(std::move(task));
    }
    Signal();
}

void CX11Display::Wake() {
    // Many layers published before the next round lead to one signal and one frame.
    if (!m_isPublished.exchange(true))
        Signal();
}

void CX11Display::WindowChanged(HWND window) {
    Post([this, window] {
        // The traits are asked for when the task runs, not when it was posted. A window that has
        // none by then gets no CX11Window; otherwise Get makes one on the first change.
        CTopLevelTraits traits;
        if (GetTopLevelTraits(window, &traits))
            Update(Get(window));
    });
}

void CX11Display::WindowDestroyed(HWND window) {
    Post([this, window] {
        // This is where a CX11Window is taken out of the list. As it happens in a task, loops over
        // m_windows in the event handlers are not disturbed when a Feed call leads to
        // WindowDestroyed.
        m_windows.erase(std::remove_if(m_windows.begin(), m_windows.end(),
                                       [window](const auto& known) { return known->GetHandle() == window; }),
                        m_windows.end());
    });
}

void CX11Display::ActivateWindow(HWND window) {
    Post([this, window] {
        // m_time is the time of the last input event seen, which goes along with the request for
        // activation.
        if (CX11Window* known = Find(window))
            known->Activate(m_time, m_connection->HasWindowManager());
    });
}

void CX11Display::PictureChanged(HWND window) {
    Post([this, window] {
        if (CX11Window* known = Find(window)) {
            known->SetStale();
            m_needsFrame = true;
        }
    });
}

void CX11Display::SetCursor(HCURSOR cursor) {
    Post([this, cursor] {
        // Kept in m_cursor, so that HandleCrossing can apply it again to windows that did not
        // exist yet.
        m_cursor = m_cursors.Get(cursor);
        ApplyCursor();
    });
}

void CX11Display::SetCapture(HWND window) {
    Post([this, window] {
        // The wish is kept even if the grab fails now; ShowPictures tries again.
        m_capture = window;
        UpdateGrab();
    });
}

bool CX11Display::AttachForeignWindow(HWND window, xcb_window_t host) {
    // Shared, because std::function needs a task that can be copied and a promise cannot be. The
    // caller blocks until the task has run, so calling this on the display thread would wait for
    // itself.
    auto answer = std::make_shared<std::promise<bool>>();
    std::future<bool> attached = answer->get_future();
    Post([this, window, host, answer] {
        CTopLevelTraits traits;
        bool isAttached = GetTopLevelTraits(window, &traits);
        if (isAttached) {
            CX11Window& own = Get(window);
            own.Update(traits, 0);
            isAttached = own.AttachTo(host);
            m_needsFrame = true;
        }
        answer->set_value(isAttached);
    });
    // A display that is lost drops its notes.
    try {
        return attached.get();
    } catch (const std::future_error&) {
        return false;
    }
}

void CX11Display::ForeignFocusTaken(HWND window) {
    Post([this, window] {
        if (CX11Window* known = Find(window))
            known->ReturnFocusToHost();
    });
}

void CX11Display::SetClipboardText(std::string text) {
    Post([this, text = std::move(text)] { m_selection.SetText(text, m_time); });
}

std::string CX11Display::GetClipboardText() {
    auto answer = std::make_shared<std::promise<std::string>>();
    std::future<std::string> text = answer->get_future();
    Post([this, answer] {
        // The callback holds the promise too, so an answer that comes after the time limit still
        // has a place to go, though nobody reads it.
        m_selection.AskForText([answer](const std::string& found) { answer->set_value(found); });
    });
    // A program that owns the text may be slow or hang; after a second the caller gets an empty
    // string.
    if (text.wait_for(std::chrono::seconds(1)) != std::future_status::ready)
        return {};
    try {
        return text.get();
    } catch (const std::future_error&) {
        return {};
    }
}

RECT CX11Display::GetDesktopRect() const {
    // Returns a copy under the lock, as ReadDesktop may be writing the four numbers at this
    // moment.
    std::lock_guard lock(m_lock);
    return m_desktop;
}

RECT CX11Display::GetWorkArea() const {
    std::lock_guard lock(m_lock);
    return m_workArea;
}

// --- The thread ---

void CX11Display::Run() {
    while (!m_isEnding) {
        RunTasks();
        if (!ReadEvents()) {
            HandleLost();
            return;
        }
        // The flag is taken back before the pictures are shown, so a layer published meanwhile
        // sets it again and gets another frame.
        if (m_isPublished.exchange(false))
            m_needsFrame = true;
        // -1 lets poll sleep until an event or a signal comes.
        int timeout = -1;
        if (m_needsFrame) {
            const bool isWaiting = std::any_of(m_windows.begin(), m_windows.end(), [](const auto& window) {
                return window->IsWaitingForPicture();
            });
            // If the last frame was 10 ms ago, 6.6 ms are left and the timeout is rounded up to 7.
            // Rounding down would turn the last fraction of a millisecond into 0 and make the loop
            // spin. A window that waits for its picture shortens the gap to 4 ms for all.
            const auto due = m_lastFrame + (isWaiting ? kShortFrame : kFrame) - Clock::now();
            if (due <= Clock::duration::zero())
                ShowPictures();
            else
                timeout = static_cast<int>(std::chrono::ceil<std::chrono::milliseconds>(due).count());
        }
        // ShowPictures has run but left work behind. Without this limit poll could sleep on with
        // the picture still missing.
        if (m_needsFrame && timeout < 0)  // a window that waits for its first picture
            timeout = 5;
        // xcb collects requests in a buffer; they have to leave before the thread sleeps.
        xcb_flush(*m_connection);
        // Replies that were waited for may have brought events along.
        if (xcb_generic_event_t* queued = xcb_poll_for_queued_event(*m_connection)) {
            // Events that xcb has already read into its queue no longer show on the descriptor, so
            // poll could sleep while they wait. The loop goes round until the queue is empty.
            HandleEvent(*queued);
            std::free(queued);
            continue;
        }
        // The state of the connection is not looked at after poll, since ReadEvents asks it in
        // every round anyway.
        pollfd sources[] = {{xcb_get_file_descriptor(*m_connection), POLLIN, 0}, {m_signal, POLLIN, 0}};
        poll(sources, 2, timeout);
        if (sources[1].revents) {
            uint64_t count;
            [[maybe_unused]] const ssize_t size = read(m_signal, &count, sizeof count);
            // Must follow the read. The other way round, a signal between the two would be
            // swallowed while the flag stayed set, and later calls to Signal would write nothing.
            m_isSignalled = false;
        }
    }
}

void CX11Display::RunTasks() {
    std::vector<std::function<void()>> tasks;
    {
        std::lock_guard lock(m_lock);
        // The list is swapped out so that tasks run without the lock: they may call Post
        // themselves, and other threads need not wait. What is posted meanwhile runs in the next
        // round, in the order it came.
        tasks.swap(m_tasks);
    }
    for (const std::function<void()>& task : tasks)
        task();
}

// False when the server is gone.
bool CX11Display::ReadEvents() {
    while (const CReply<xcb_generic_event_t> event{xcb_poll_for_event(*m_connection)})
        HandleEvent(*event);
    // Done after the queue is drained, so a burst of events leads to one call for each window.
    for (const auto& window : m_windows)
        window->FeedOpenPlacement();
    // xcb_poll_for_event gives null both for an empty queue and for a broken connection, so the
    // error has to be asked for separately.
    return !xcb_connection_has_error(*m_connection);
}

void CX11Display::HandleLost() {
    std::fputs("The display was lost. The windows are closed.\n", stderr);
    for (const auto& window : m_windows)
        FeedCloseRequest(window->GetHandle());
    // What comes now is dropped, and whoever waits for an answer gets one.
    while (!m_isEnding) {
        {
            std::lock_guard lock(m_lock);
            // Dropped instead of run, as tasks would talk to a connection that no longer works.
            m_tasks.clear();
        }
        pollfd source{m_signal, POLLIN, 0};
        poll(&source, 1, -1);
        uint64_t count;
        [[maybe_unused]] const ssize_t size = read(m_signal, &count, sizeof count);
        // Without this the Signal of the destructor could find the flag set and write nothing, and
        // the poll above, which has no time limit, would not end.
        m_isSignalled = false;
    }
}

void CX11Display::ShowPictures() {
    // Cleared first, then set again by any window that could not show its picture or still waits
    // for one. The loop does not stop at such a window, so the others get their turn.
    m_needsFrame = false;
    for (const auto& window : m_windows)
        if (!window->ShowPicture() || window->IsWaitingForPicture())
            m_needsFrame = true;
    m_lastFrame = Clock::now();
    // A capture may be asked for before any window is on the screen; the grab is tried again after
    // each frame until it succeeds.
    if (m_capture && !m_isGrabbed)
        UpdateGrab();
}

void CX11Display::ReadDesktop() {
    const auto logical = [this](const RECT& rect) {
        return RECT{rect.left / m_scale, rect.top / m_scale, rect.right / m_scale, rect.bottom / m_scale};
    };
    // The server is asked before the lock is taken, so that callers of GetDesktopRect do not wait
    // for its replies. Device pixels become logical ones: 3840 at scale 2 gives 1920.
    const RECT desktop = logical(m_connection->GetMonitor()), workArea = logical(m_connection->GetWorkArea());
    std::lock_guard lock(m_lock);
    m_desktop = desktop;
    m_workArea = workArea;
}

CX11Window* CX11Display::Find(HWND window) {
    for (const auto& known : m_windows)
        if (known->GetHandle() == window)
            return known.get();
    return nullptr;
}

CX11Window* CX11Display::Find(xcb_window_t id) {
    // An id of 0 matches nothing, so a CX11Window without a window on the server is not found by
    // mistake.
    for (const auto& known : m_windows)
        if (id && known->GetId() == id)
            return known.get();
    return nullptr;
}

CX11Window& CX11Display::Get(HWND window) {
    if (CX11Window* known = Find(window))
        return *known;
    // The vector holds pointers, so the reference returned stays good when the vector grows, until
    // the window is erased.
    m_windows.push_back(std::make_unique<CX11Window>(*m_connection, m_scale, window));
    return *m_windows.back();
}

void CX11Display::Update(CX11Window& window) {
    CTopLevelTraits traits;
    if (!GetTopLevelTraits(window.GetHandle(), &traits))
        return;
    // An owner that is not in the list yet counts as none.
    const CX11Window* owner = traits.owner ? Find(traits.owner) : nullptr;
    window.Update(traits, owner ? owner->GetId() : 0);
    window.SetStale();
    m_needsFrame = true;
}

// --- Events ---

void CX11Display::HandleEvent(const xcb_generic_event_t& event) {
    // The top bit marks events that another client sent, such as messages from the window manager;
    // without the mask they would match no case below.
    const uint8_t type = event.response_type & 0x7F;
    if (type == 0)  // an error: mostly about a window that is gone, whose end is told by an event of its own
        return;
    // An event that either of them claims goes no further.
    if (m_keyboard.HandleEvent(&event) || m_selection.HandleEvent(&event))
        return;
    // The number is known at run time only, so it cannot be a case of the switch. All windows are
    // told, with the segment that the server has finished reading.
    if (m_sharedMemoryEvent && type == m_sharedMemoryEvent) {
        const auto& read = reinterpret_cast<const xcb_shm_completion_event_t&>(event);
        for (const auto& window : m_windows)
            window->HandlePictureRead(read.shmseg);
        return;
    }
    switch (type) {
        case XCB_BUTTON_PRESS:
        case XCB_BUTTON_RELEASE:
            HandleButton(reinterpret_cast<const xcb_button_press_event_t&>(event), type == XCB_BUTTON_PRESS);
            break;
        case XCB_KEY_PRESS:
        case XCB_KEY_RELEASE:
            HandleKey(reinterpret_cast<const xcb_key_press_event_t&>(event), type == XCB_KEY_PRESS);
            break;
        case XCB_MOTION_NOTIFY:
            HandleMotion(reinterpret_cast<const xcb_motion_notify_event_t&>(event));
            break;
        case XCB_ENTER_NOTIFY:
        case XCB_LEAVE_NOTIFY:
            HandleCrossing(reinterpret_cast<const xcb_enter_notify_event_t&>(event),
                           type == XCB_ENTER_NOTIFY);
            break;
        case XCB_FOCUS_IN:
        case XCB_FOCUS_OUT:
            HandleFocus(reinterpret_cast<const xcb_focus_in_event_t&>(event), type == XCB_FOCUS_IN);
            break;
        case XCB_EXPOSE: {
            const auto& expose = reinterpret_cast<const xcb_expose_event_t&>(event);
            if (CX11Window* window = Find(expose.window)) {
                window->HandleExpose(expose);
                m_needsFrame = true;
            }
            break;
        }
        case XCB_MAP_NOTIFY:
        case XCB_UNMAP_NOTIFY: {
            // Map and unmap events have the same layout up to the window, so one type serves to
            // read both. Comparing the two ids leaves out reports that were delivered through a
            // parent.
            const auto& map = reinterpret_cast<const xcb_map_notify_event_t&>(event);
            if (CX11Window* window = Find(map.window); window && map.event == map.window)
                window->HandleMapped(type == XCB_MAP_NOTIFY);
            break;
        }
        case XCB_CONFIGURE_NOTIFY:
            // The full sequence is xcb's 32-bit count of requests; the 16-bit number in the event
            // itself wraps after 65,536.
            HandleConfigured(reinterpret_cast<const xcb_configure_notify_event_t&>(event),
                             event.full_sequence);
            break;
        case XCB_PROPERTY_NOTIFY:
            HandleProperty(reinterpret_cast<const xcb_property_notify_event_t&>(event));
            break;
        case XCB_DESTROY_NOTIFY:
            HandleDestroyed(reinterpret_cast<const xcb_destroy_notify_event_t&>(event).window);
            break;
        case XCB_CLIENT_MESSAGE:
            HandleMessage(reinterpret_cast<const xcb_client_message_event_t&>(event));
            break;
        default:
            break;
    }
}

// --- Mouse and keys ---

POINT CX11Display::GetDesktopPoint(const CX11Window& window, int x, int y) const {
    // Of the window's own corner, as the tree knows it: a host may have moved it since.
    if (window.IsForeign()) {
        const RECT& rect = window.GetTraits().rect;
        return {rect.left + x / m_scale, rect.top + y / m_scale};
    }
    // Rounded down and not towards zero, because points left of or above the origin are negative:
    // -3 at scale 2 gives -2, where integer division would give -1.
    const POINT origin = window.GetOrigin();
    return {static_cast<LONG>(std::floor(double(origin.x + x) / m_scale)),
            static_cast<LONG>(std::floor(double(origin.y + y) / m_scale))};
}

void CX11Display::HandleMotion(const xcb_motion_notify_event_t& event) {
    m_time = event.time;
    if (const CX11Window* window = Find(event.event)) {
        const POINT point = GetDesktopPoint(*window, event.event_x, event.event_y);
        // Set before the feed, so that the position is already current when the tree handles the
        // move.
        SetPointerPosition(point);
        FeedPointerMove(window->GetHandle(), point);
    }
}

// Grabs let the pointer leave and enter without a move.
void CX11Display::HandleCrossing(const xcb_enter_notify_event_t& event, bool isInside) {
    CX11Window* window = Find(event.event);
    // Crossings caused by a grab that starts or ends are not real movements of the pointer.
    if (!window || event.mode != XCB_NOTIFY_MODE_NORMAL)
        return;
    if (!isInside) {
        FeedPointerLeave(window->GetHandle());
        return;
    }
    // A window inside a host gets no event of its own when the host is moved, so its origin is
    // looked up afresh.
    if (window->IsForeign()) {
        window->FindOrigin();
        window->FeedOpenPlacement();
    }
    ApplyCursor();  // the window may be newer than the cursor
    // Entering counts as a move, as no motion event need follow if the pointer then rests.
    const POINT point = GetDesktopPoint(*window, event.event_x, event.event_y);
    SetPointerPosition(point);
    FeedPointerMove(window->GetHandle(), point);
}

void CX11Display::HandleButton(const xcb_button_press_event_t& event, bool down) {
    m_time = event.time;
    CX11Window* window = Find(event.event);
    if (!window)
        return;
    const POINT point = GetDesktopPoint(*window, event.event_x, event.event_y);
    SetPointerPosition(point);
    const HWND handle = window->GetHandle();
    // X reports the wheel as buttons 4 (up) and 5 (down), with a press and a release for each
    // notch; counting the press alone avoids doubling it.
    const bool isWheel = event.detail == XCB_BUTTON_INDEX_4 || event.detail == XCB_BUTTON_INDEX_5;
    if (isWheel) {
        if (down)
            FeedPointerWheel(handle, point, event.detail == XCB_BUTTON_INDEX_4 ? kWheelStep : -kWheelStep);
        return;
    }
    // Nobody else gives the keyboard to a window inside a host, or where there is no window manager.
    if (down && !m_capture && (window->IsForeign() || !m_connection->HasWindowManager()))
        window->Activate(event.time, false);
    // Buttons beyond the third, other than the wheel, are not passed on.
    if (event.detail == XCB_BUTTON_INDEX_1)
        FeedPointerButton(handle, point, EPointerButton::Left, down);
    else if (event.detail == XCB_BUTTON_INDEX_2)
        FeedPointerButton(handle, point, EPointerButton::Middle, down);
    else if (event.detail == XCB_BUTTON_INDEX_3)
        FeedPointerButton(handle, point, EPointerButton::Right, down);
}

void CX11Display::HandleKey(const xcb_key_press_event_t& event, bool down) {
    m_time = event.time;
    const CX11Window* window = Find(event.event);
    const CKeyMeaning meaning = m_keyboard.Translate(event.detail, event.state, down);
    // A key that means neither a key code nor a character is dropped. The server's own key number
    // goes along with the meaning.
    if (window && (meaning.key || meaning.character))
        FeedKey(window->GetHandle(), meaning.key, event.detail, down, meaning.character);
}

// --- Windows ---

void CX11Display::HandleFocus(const xcb_focus_in_event_t& event, bool hasFocus) {
    CX11Window* window = Find(event.event);
    // A keyboard grab, such as a window manager's shortcut, takes focus away and gives it back
    // without a real change. The pointer detail is for a window that is merely under the pointer.
    if (window && event.mode != XCB_NOTIFY_MODE_GRAB && event.mode != XCB_NOTIFY_MODE_UNGRAB &&
        event.detail != XCB_NOTIFY_DETAIL_POINTER)
        window->HandleFocus(hasFocus);
}

void CX11Display::HandleConfigured(const xcb_configure_notify_event_t& event, uint32_t serial) {
    // The root changes size when the screen does.
    if (event.window == m_connection->GetRoot()) {
        ReadDesktop();
        return;
    }
    if (CX11Window* window = Find(event.window))
        window->HandleConfigured(event, serial);
    // The event may be about a host, which need not be in our list, and several windows may share
    // one.
    for (const auto& window : m_windows)
        if (window->HasHost(event.window))
            window->HandleHostConfigured(event.width, event.height);
}

void CX11Display::HandleProperty(const xcb_property_notify_event_t& event) {
    const auto is = [&](const char* name) { return event.atom == m_connection->GetAtom(name); };
    if (event.window == m_connection->GetRoot()) {
        if (is("_NET_WORKAREA"))
            ReadDesktop();
    } else if (CX11Window* window = Find(event.window)) {
        // Both are watched: the first belongs to the newer desktop conventions, the second to the
        // older ones.
        if (is("_NET_WM_STATE") || is("WM_STATE"))
            window->HandleStateChanged();
    }
}

void CX11Display::HandleDestroyed(xcb_window_t id) {
    // HandleDestroyed is asked just for a window that is itself gone or has lost its host, and its
    // answer decides whether the tree hears of a close. The entry stays in the list until
    // WindowDestroyed is called.
    for (const auto& window : m_windows)
        if ((window->GetId() == id || window->HasHost(id)) && window->HandleDestroyed())
            FeedCloseRequest(window->GetHandle());
}

void CX11Display::HandleMessage(const xcb_client_message_event_t& event) {
    CX11Window* window = Find(event.window);
    // Drag and drop gets the first look. What remains matters only as WM_PROTOCOLS, where the
    // first number names the protocol.
    if (!window || m_drop.HandleMessage(*window, event) ||
        event.type != m_connection->GetAtom("WM_PROTOCOLS"))
        return;
    if (event.data.data32[0] == m_connection->GetAtom("WM_DELETE_WINDOW")) {
        FeedCloseRequest(window->GetHandle());
    } else if (event.data.data32[0] == m_connection->GetAtom("_NET_WM_SYNC_REQUEST")) {
        // The counter value comes in two halves, low in [2] and high in [3], while the struct
        // wants the high one first: high 1 and low 5 mean 4294967301.
        window->HandleSyncRequest({static_cast<int32_t>(event.data.data32[3]), event.data.data32[2]});
    } else if (event.data.data32[0] == m_connection->GetAtom("_NET_WM_PING")) {
        // The manager checks whether the program still responds. The answer is its own message
        // sent back, with the root in place of the window; silence may make it treat the window as
        // hung.
        xcb_client_message_event_t answer = event;
        answer.response_type = XCB_CLIENT_MESSAGE;
        answer.window = m_connection->GetRoot();
        xcb_send_event(*m_connection, 0, m_connection->GetRoot(),
                       XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                       reinterpret_cast<const char*>(&answer));
    }
}

// While a window has the capture, clicks into other programs come here too. The grab needs a window that is
// on the screen; the events of our other windows go on coming to them.
void CX11Display::UpdateGrab() {
    if (!m_capture) {
        if (m_isGrabbed)
            xcb_ungrab_pointer(*m_connection, XCB_CURRENT_TIME);
        m_isGrabbed = false;
        return;
    }
    const CX11Window* window = Find(m_capture);
    if (!window || !window->IsMapped()) {  // a menu that is about to appear: another one serves as well
        const auto mapped = std::find_if(m_windows.begin(), m_windows.end(),
                                         [](const auto& known) { return known->IsMapped(); });
        // Nothing to grab with yet; ShowPictures comes back to it.
        if (mapped == m_windows.end())
            return;
        window = mapped->get();
    }
    const CReply<xcb_grab_pointer_reply_t> reply(xcb_grab_pointer_reply(
        *m_connection,
        xcb_grab_pointer(
            *m_connection, 1, window->GetId(),
            XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION,
            XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC, XCB_NONE, XCB_NONE, XCB_CURRENT_TIME),
        nullptr));
    // Another program may hold the pointer. Then this stays false, and the next frame tries again.
    m_isGrabbed = reply && reply->status == XCB_GRAB_STATUS_SUCCESS;
}

void CX11Display::ApplyCursor() {
    // A window without an id has nothing on the server to change. If m_cursor is 0, the window
    // shows its parent's cursor.
    for (const auto& window : m_windows)
        if (window->GetId())
            xcb_change_window_attributes(*m_connection, window->GetId(), XCB_CW_CURSOR, &m_cursor);
}
