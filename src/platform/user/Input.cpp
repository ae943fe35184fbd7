// From devices to messages; focus, activation and capture.
//
// The display puts raw events into the queue of the thread whose window lies under the pointer. They become messages
// when that thread takes them: only then is it known who has the focus.

#include <algorithm>
#include <cstdlib>

#include "platform/display/Display.h"
#include "platform/gdi/Images.h"
#include "platform/user/DisplaySource.h"
#include "platform/user/WindowRecord.h"

namespace {

// Shared by all threads that have windows on this desktop; under the process lock.
struct CDesktopInput {
    HWND active = nullptr;   // top-level window
    // May name a window that no longer exists, so FindTarget and TranslatePointer look it up
    // before they go by it.
    HWND capture = nullptr;
    HWND tracked = nullptr;  // wants one WM_MOUSELEAVE
    // Changed as soon as a device reports, for GetAsyncKeyState. The keys in a thread's queue
    // change only when that thread takes the event, so GetKeyState fits the message being handled.
    BYTE keys[256] = {};     // now
    // This and the three fields below describe the last press for IsDoubleClick. Null after a
    // double click.
    HWND lastPressed = nullptr;
    UINT lastButton = 0;
    DWORD lastPressTime = 0;
    POINT lastPressPoint{};
};

// Allocated once and not deleted, so that it outlives the destructors of static objects when the
// program ends.
CDesktopInput& GetInput() {
    static auto* const input = new CDesktopInput;
    return *input;
}

constexpr DWORD kDoubleClickTime = 500;

// Callers hold the process lock, since the queue may belong to another thread.
void PushInput(CWindowRecord& window, const CInputEvent& event) {
    auto& input = window.thread->queue->input;
    // Of moves in a row only the last one counts.
    if (event.kind == CInputEvent::Move && !input.empty() && input.back().kind == CInputEvent::Move) {
        // Only a move at the very end is replaced. One that a press or a key has followed stays,
        // so these keep their place in the order.
        input.back() = event;
    } else {
        input.push_back(event);
    }
    WakeQueue(*window.thread, event.kind == CInputEvent::Key ? QS_KEY : QS_MOUSE);
}

// The window that a pointer event is for: the one with the capture, else what lies there.
CWindowRecord* FindTarget(HWND topLevel, POINT desktop) {
    if (const auto capture = FindWindowRecord(GetInput().capture))
        return capture.get();
    const auto top = FindWindowRecord(topLevel);
    // A disabled top-level window, such as one behind a modal dialog, gets no pointer events
    // unless there is a capture. Both callers hold the process lock while they use the raw
    // pointer.
    return top && !(top->style & WS_DISABLED) ? FindDeepestAt(*top, desktop, true) : nullptr;
}

void FeedPointer(HWND topLevel, CInputEvent event) {
    // Set before a target is sought, so GetCursorPos is right even when no window takes the event.
    SetPointerPosition(event.desktop);
    const CProcessLock lock = LockProcess();
    event.topLevel = topLevel;
    event.time = GetTickCount();
    if (CWindowRecord* const target = FindTarget(topLevel, event.desktop)) {
        event.window = target->handle;
        PushInput(*target, event);
    }
}

// The top bit of a key's byte says that it is down. The bytes come from the thread's queue, so the
// flags fit the moment of the event and not the present.
WPARAM GetMouseKeys(const BYTE* keys) {
    const auto bit = [&](int key, WPARAM flag) { return keys[key] & 0x80 ? flag : 0; };
    return bit(VK_LBUTTON, MK_LBUTTON) | bit(VK_RBUTTON, MK_RBUTTON) | bit(VK_MBUTTON, MK_MBUTTON) |
           bit(VK_SHIFT, MK_SHIFT) | bit(VK_CONTROL, MK_CONTROL);
}

// Keeps the low 16 bits of each coordinate. A negative one survives, because GET_X_LPARAM extends
// the sign: -5 is packed as 0xFFFB and read back as -5.
LPARAM PackPoint(POINT point) {
    return MAKELPARAM(static_cast<unsigned>(point.x), static_cast<unsigned>(point.y));
}

// The messages of each button follow one another, down, up and double click, first left, then
// right, then middle. Two comparisons are therefore enough, provided a button message is passed.
int GetButtonKey(UINT message) {
    return message <= WM_LBUTTONDBLCLK ? VK_LBUTTON : message <= WM_RBUTTONDBLCLK ? VK_RBUTTON : VK_MBUTTON;
}

// Double clicks are left out, since they are made from presses only later, in TranslatePointer.
bool IsPress(UINT message) {
    return message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN || message == WM_MBUTTONDOWN;
}

// Asks the windows at a point who takes the mouse; some let it through to what lies below.
std::shared_ptr<CWindowRecord> HitTest(std::shared_ptr<CWindowRecord> window, POINT desktop, LRESULT* hit) {
    // Each round asks one window, without the process lock, because its procedure may run any
    // code. On HTTRANSPARENT the next one is a sibling further back at the same point, or the
    // parent when no sibling takes it.
    for (;;) {
        *hit = SendMessageW(window->handle, WM_NCHITTEST, 0, PackPoint(desktop));
        if (*hit != HTTRANSPARENT)
            return window;
        HWND below = nullptr;
        {
            const CProcessLock lock = LockProcess();
            if (!window->parent)
                return window;
            const auto& siblings = window->parent->children;
            const POINT client = GetClientOrigin(*window->parent);
            const POINT inside{desktop.x - client.x, desktop.y - client.y};
            // The window may have left its parent's list while it was being asked; the search then
            // finds nothing and goes on with the parent.
            auto at = std::find(siblings.begin(), siblings.end(), window.get());
            below = window->parent->handle;
            for (at = at == siblings.end() ? at : at + 1; at != siblings.end(); ++at)
                if (((*at)->style & (WS_VISIBLE | WS_DISABLED)) == WS_VISIBLE && PtInRect(&(*at)->rect, inside)) {
                    below = FindDeepestAt(**at, desktop, true)->handle;
                    break;
                }
        }
        // Looked up by handle again, as the window may be gone once the lock is released.
        window = FindWindowRecord(below);
        if (!window)
            return nullptr;
    }
}

// Visible as soon as its top-level window is.
bool IsShownInside(HWND window) {
    const HWND top = GetAncestor(window, GA_ROOT);
    // The top-level window itself isn't tested. That lets a dialog give the focus to one of its
    // controls before it is shown.
    while (window && window != top && (GetWindowLongW(window, GWL_STYLE) & static_cast<LONG>(WS_VISIBLE)))
        window = GetAncestor(window, GA_PARENT);
    return window && window == top;
}

// News of focus and activation. Another thread hears it when it gets there: it may be waiting for this one.
void Tell(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    SendNotifyMessageW(window, message, wParam, lParam);
}

void SendLeave(HWND except) {
    HWND left = nullptr;
    {
        const CProcessLock lock = LockProcess();
        CDesktopInput& input = GetInput();
        // The request is cleared as it is answered, so each one yields a single WM_MOUSELEAVE.
        // Null as the exception reaches whichever window is tracked.
        if (input.tracked && input.tracked != except)
            left = std::exchange(input.tracked, nullptr);
    }
    if (left)
        PostMessageW(left, WM_MOUSELEAVE, 0, 0);
}

// What a press does before the window hears of it. False when the press is eaten.
bool PrepareForPress(CWindowRecord& window, LRESULT hit, UINT message, POINT desktop) {
    const HWND handle = window.handle;
    const HWND top = GetAncestor(handle, GA_ROOT);
    // Each window above the pressed one, up to the top-level one, hears of the press in its own
    // client coordinates.
    for (HWND at = handle; at && at != top; at = GetAncestor(at, GA_PARENT)) {
        const HWND parent = GetAncestor(at, GA_PARENT);
        POINT client = desktop;
        ScreenToClient(parent, &client);
        SendMessageW(parent, WM_PARENTNOTIFY, message, PackPoint(client));
    }
    const LRESULT answer =
        SendMessageW(handle, WM_MOUSEACTIVATE, reinterpret_cast<WPARAM>(top),
                     MAKELPARAM(static_cast<unsigned>(hit), message));
    // The four answers combine two choices, whether to activate and whether to eat the press. Any
    // other answer, such as 0, activates and lets the press through.
    if (answer != MA_NOACTIVATE && answer != MA_NOACTIVATEANDEAT)
        ActivateTopLevel(top, WA_CLICKACTIVE);
    return answer != MA_ACTIVATEANDEAT && answer != MA_NOACTIVATEANDEAT;
}

bool IsDoubleClick(HWND window, UINT message, POINT desktop, DWORD time, bool note) {
    CDesktopInput& input = GetInput();
    // The unsigned difference stays right when the tick count wraps around: from 0xFFFFFFF0 to
    // 0x10 it is 32 milliseconds.
    const bool again = input.lastPressed == window && input.lastButton == message &&
                       time - input.lastPressTime <= kDoubleClickTime &&
                       std::abs(desktop.x - input.lastPressPoint.x) <= GetSystemMetrics(SM_CXDOUBLECLK) &&
                       std::abs(desktop.y - input.lastPressPoint.y) <= GetSystemMetrics(SM_CYDOUBLECLK);
    // False while a message is only peeked at. Otherwise the later removal of the same press would
    // be compared with itself and pass for a double click.
    if (note) {
        input.lastPressed = again ? nullptr : window;  // a third press is a first one again
        input.lastButton = message;
        input.lastPressTime = time;
        input.lastPressPoint = desktop;
    }
    return again;
}

bool TranslatePointer(const CInputEvent& event, bool remove, MSG* message) {
    // A leave event makes no message here. SendLeave posts WM_MOUSELEAVE, which arrives later like
    // any posted message.
    if (event.kind == CInputEvent::Leave) {
        if (remove)
            SendLeave(nullptr);
        return false;
    }
    CMessageQueue& queue = GetThisQueue();
    // Done before the message is built, so that WM_LBUTTONDOWN carries MK_LBUTTON and WM_LBUTTONUP
    // doesn't. A click while Alt is held also means that Alt was not pressed alone.
    if (event.kind == CInputEvent::Button && remove) {
        BYTE& key = queue.keys[GetButtonKey(event.message)];
        key = event.down ? 0x80 : 0;
        queue.altAlone = false;
    }

    HWND captureHandle;
    std::shared_ptr<CWindowRecord> window;
    {
        const CProcessLock lock = LockProcess();
        captureHandle = GetInput().capture;
        const auto capture = FindWindowRecord(captureHandle);
        if (!capture)
            captureHandle = nullptr;
        // Sought again rather than taken from the event, because the capture or the windows may
        // have changed while it waited. When the target now belongs to another thread, the event
        // moves to that thread's queue, but only if it is being removed here.
        CWindowRecord* const target = FindTarget(event.topLevel, event.desktop);
        window = target ? FindWindowRecord(target->handle) : nullptr;
        if (window && !IsOfThisThread(*window)) {
            if (remove)
                PushInput(*window, event);
            return false;
        }
    }
    if (!window)
        return false;
    LRESULT hit = HTCLIENT;
    // With a capture nobody is asked and the hit stays HTCLIENT, so the window gets client
    // messages even while the pointer is far outside of it.
    if (!captureHandle) {
        window = HitTest(window, event.desktop, &hit);
        if (!window || !IsOfThisThread(*window))
            return false;
    }

    const HWND handle = window->handle;
    UINT number = event.kind == CInputEvent::Move ? WM_MOUSEMOVE : event.kind == CInputEvent::Wheel ? WM_MOUSEWHEEL : event.message;
    *message = {handle, number, GetMouseKeys(queue.keys), 0, event.time, event.desktop};
    // The wheel goes to the window under the pointer, not to the one with the focus. Its position
    // stays in desktop coordinates, and it neither activates the window nor sets the cursor.
    if (event.kind == CInputEvent::Wheel) {
        message->wParam = MAKEWPARAM(static_cast<unsigned>(message->wParam), static_cast<unsigned>(event.delta));
        message->lParam = PackPoint(event.desktop);
        return true;
    }
    // Peeking must have no side effects, so leave, activation and cursor wait until the message is
    // really taken. With a capture they are skipped altogether.
    if (remove && !captureHandle) {
        SendLeave(handle);
        const bool press = IsPress(number);
        if (press && !PrepareForPress(*window, hit, number, event.desktop))
            return false;
        // The handlers of the activation messages may have closed the window; the same holds after
        // WM_SETCURSOR.
        if (!IsWindow(handle))
            return false;
        SendMessageW(handle, WM_SETCURSOR, reinterpret_cast<WPARAM>(handle),
                     MAKELPARAM(static_cast<unsigned>(hit), number));
        if (!IsWindow(handle))
            return false;
    }
    if (IsPress(number)) {
        const CProcessLock lock = LockProcess();
        // Parts outside the client area get double clicks whatever the class asks for. Where none
        // are wanted, IsDoubleClick isn't called and the last press stays as noted.
        const bool wantsDouble = (window->windowClass->info.style & CS_DBLCLKS) || hit != HTCLIENT;
        // The double click of each button is numbered two above its press: 0x201 becomes 0x203.
        if (wantsDouble && IsDoubleClick(handle, number, event.desktop, event.time, remove))
            number += 2;
    }
    if (hit != HTCLIENT) {
        // The two series of messages run in parallel, so the distance carries over:
        // WM_LBUTTONDOWN, 0x201, becomes WM_NCLBUTTONDOWN, 0xA1. The hit goes into wParam and the
        // point stays in desktop coordinates, as DefaultFrameMessage reads them.
        message->message = number - WM_MOUSEMOVE + WM_NCMOUSEMOVE;
        message->wParam = static_cast<WPARAM>(hit);
        message->lParam = PackPoint(event.desktop);
        return true;
    }
    POINT client = event.desktop;
    ScreenToClient(handle, &client);
    message->message = number;
    message->lParam = PackPoint(client);
    return true;
}

bool TranslateKey(const CInputEvent& event, bool remove, MSG* message) {
    HWND target;
    {
        const CProcessLock lock = LockProcess();
        const auto top = FindWindowRecord(event.topLevel);
        if (!top || (top->style & WS_DISABLED)) {
            // Let go after its window was closed or has opened a dialog, the key is up all the same.
            if (remove && !event.down)
                GetThisQueue().keys[event.key & 0xFF] &= 1;
            return false;
        }
        // The focus counts as it is now, not as it was when the key was pressed, so typing ahead
        // reaches a window that has only just got the focus. Without one the top-level window gets
        // the key.
        const auto focus = FindWindowRecord(top->focus);
        const auto window = focus ? focus : top;
        if (!IsOfThisThread(*window)) {
            if (remove)
                PushInput(*window, event);
            return false;
        }
        target = window->handle;
    }
    CMessageQueue& queue = GetThisQueue();
    // Read before the byte changes below, as both the toggle and bit 30 of lParam need the earlier
    // state.
    const bool wasDown = (queue.keys[event.key & 0xFF] & 0x80) != 0;
    if (remove) {
        BYTE& key = queue.keys[event.key & 0xFF];
        // The low bit is the toggle and flips on the first press only, not on repeats. Caps Lock
        // goes from 0 to 0x81, stays there while it repeats, and is 1 after it is let go; the next
        // press gives 0x80 and the release 0.
        key = event.down ? static_cast<BYTE>(0x80 | ((key & 1) ^ (wasDown ? 0 : 1))) : static_cast<BYTE>(key & 1);
        queue.lastKey = event.key;
        // Any other key pressed after Alt clears this, so Alt with a letter doesn't count as Alt
        // alone.
        if (event.down)
            queue.altAlone = event.key == VK_MENU;
        // Kept for TranslateMessage and ToAscii, since MSG has no field for the character.
        queue.lastCharacter = event.character;
    }
    // Alt together with Ctrl is how AltGr arrives, and that has to stay an ordinary key. Alt's own
    // release is tested separately below, because its byte is already cleared by then.
    const bool alt = (queue.keys[VK_MENU] & 0x80) && !(queue.keys[VK_CONTROL] & 0x80);
    const bool system = alt || event.key == VK_F10 || (event.key == VK_MENU && !(queue.keys[VK_CONTROL] & 0x80));
    const UINT number = event.down ? (system ? WM_SYSKEYDOWN : WM_KEYDOWN) : (system ? WM_SYSKEYUP : WM_KEYUP);
    // Repeat count 1, the scan code from bit 16, then Alt, previously down, and let go. Scan code
    // 0x1E gives 0x001E0001 on its first press and 0xC01E0001 on its release.
    const auto bits = static_cast<uint32_t>(1 | (event.scanCode & 0xFF) << 16 | (alt ? 1u << 29 : 0) |
                                            (wasDown ? 1u << 30 : 0) | (event.down ? 0 : 1u << 31));
    *message = {target, number, event.key, static_cast<LPARAM>(static_cast<int32_t>(bits)), event.time, event.desktop};
    return true;
}

}  // namespace

bool TranslateInput(CProcessLock& lock, const CInputEvent& event, bool remove, MSG* message) {
    // Translation sends messages and takes the lock itself, so it can't run under it. Other
    // threads may change the queue meanwhile, so the event must not be a reference into it.
    lock.unlock();
    const bool made =
        event.kind == CInputEvent::Key ? TranslateKey(event, remove, message) : TranslatePointer(event, remove, message);
    lock.lock();
    return made;
}

BOOL TranslateMessage(const MSG* message) {
    if (message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN)
        return FALSE;
    const CMessageQueue& queue = GetThisQueue();
    // The queue knows the character of the last key taken and no other. A key without one, such as
    // an arrow, ends here.
    if (queue.lastKey != message->wParam || !queue.lastCharacter)
        return FALSE;
    // In front of what waits already, so that keys keep their order.
    const auto window = FindWindowRecord(message->hwnd);
    const CProcessLock lock = LockProcess();
    if (!window)
        return FALSE;
    auto& posted = window->thread->queue->posted;
    posted.push_front({message->hwnd, message->message == WM_KEYDOWN ? WM_CHAR : WM_SYSCHAR,
                       static_cast<WPARAM>(queue.lastCharacter), message->lParam, message->time, message->pt});
    WakeQueue(*window->thread, QS_POSTMESSAGE);
    return TRUE;
}

int ToAscii(UINT key, UINT, const BYTE*, WORD* character, UINT) {
    const CMessageQueue& queue = GetThisQueue();
    // The keyboard state passed in is not used: the answer is the character that came with the
    // last key, and only if it fits into one byte.
    if (key != queue.lastKey || !queue.lastCharacter || queue.lastCharacter > 0xFF)
        return 0;
    *character = static_cast<WORD>(queue.lastCharacter);
    return 1;
}

// --- What the devices do ---

void FeedPointerMove(HWND topLevel, POINT desktop) {
    CInputEvent event;
    event.desktop = desktop;
    FeedPointer(topLevel, event);
}

void FeedPointerButton(HWND topLevel, POINT desktop, EPointerButton button, bool down) {
    CInputEvent event;
    event.kind = CInputEvent::Button;
    event.desktop = desktop;
    event.down = down;
    // The release of each button is numbered one above its press.
    event.message = (button == EPointerButton::Left    ? WM_LBUTTONDOWN
                     : button == EPointerButton::Right ? WM_RBUTTONDOWN
                                                       : WM_MBUTTONDOWN) +
                    (down ? 0 : 1);
    {
        const CProcessLock lock = LockProcess();
        GetInput().keys[GetButtonKey(event.message)] = down ? 0x80 : 0;
    }
    FeedPointer(topLevel, event);
}

void FeedPointerWheel(HWND topLevel, POINT desktop, int delta) {
    CInputEvent event;
    event.kind = CInputEvent::Wheel;
    event.desktop = desktop;
    event.delta = delta;
    FeedPointer(topLevel, event);
}

void FeedPointerLeave(HWND) {
    const CProcessLock lock = LockProcess();
    // The event goes to the thread of the window that asked for WM_MOUSELEAVE; when none has
    // asked, nothing is queued.
    if (const auto tracked = FindWindowRecord(GetInput().tracked)) {
        CInputEvent event;
        event.kind = CInputEvent::Leave;
        event.window = tracked->handle;
        event.time = GetTickCount();
        PushInput(*tracked, event);
    }
}

void FeedKey(HWND topLevel, UINT key, UINT scanCode, bool down, wchar_t character) {
    CInputEvent event;
    event.kind = CInputEvent::Key;
    event.topLevel = topLevel;
    event.key = key;
    event.scanCode = scanCode;
    event.down = down;
    event.character = character;
    event.desktop = GetPointerPosition();
    event.time = GetTickCount();
    const CProcessLock lock = LockProcess();
    BYTE& state = GetInput().keys[key & 0xFF];
    // Noted before the window is looked up, so a release counts even if its window is gone.
    state = down ? static_cast<BYTE>(0x80 | ((state & 1) ^ 1)) : static_cast<BYTE>(state & 1);
    const auto top = FindWindowRecord(topLevel);
    if (!top)
        return;
    const auto focus = FindWindowRecord(top->focus);
    // This only picks the thread that gets the event. TranslateKey decides on the window when the
    // key is taken.
    PushInput(focus ? *focus : *top, event);
}

// Which keys are let go while another program is active, only that program hears.
static void ReleaseKeys() {
    CMessageQueue& queue = GetThisQueue();
    const CProcessLock lock = LockProcess();
    // Starts behind the mouse buttons, whose codes are lower. Masking with 1 lets go of the keys
    // but keeps toggles such as Caps Lock.
    for (int key = VK_BACK; key < 256; ++key) {
        GetInput().keys[key] &= 1;
        queue.keys[key] &= 1;
    }
    queue.altAlone = false;
}

void FeedActivation(HWND topLevel, bool active) {
    if (const auto window = FindWindowRecord(topLevel))
        PostToThread(window->thread, [topLevel, active] {
            if (active) {
                // Runs on the window's own thread, because ReleaseKeys clears the queue of the
                // thread it runs on. A deactivation counts only while this window is still the
                // active one; if another has taken over meanwhile, it is ignored.
                ActivateTopLevel(topLevel, WA_ACTIVE);
            } else if (GetForegroundWindow() == topLevel) {
                ReleaseKeys();
                ActivateTopLevel(nullptr, WA_ACTIVE);
            }
        });
}

void FeedCloseRequest(HWND topLevel) {
    // A window disabled by a modal dialog can't be closed from outside until the dialog has ended.
    if (IsWindowEnabled(topLevel))
        PostMessageW(topLevel, WM_SYSCOMMAND, SC_CLOSE, 0);
}

// --- Activation and focus ---

void ActivateTopLevel(HWND handle, int how) {
    const auto window = FindWindowRecord(handle);
    // The rest has to run on the window's own thread. From another thread it is only posted, so
    // the activation may not have happened yet when this returns.
    if (window && !IsOfThisThread(*window)) {
        PostToThread(window->thread, [=] { ActivateTopLevel(handle, how); });
        return;
    }
    if (window && ((window->style & WS_DISABLED) || (window->exStyle & WS_EX_NOACTIVATE)))
        return;
    HWND old, oldFocus = nullptr;
    {
        const CProcessLock lock = LockProcess();
        // Exchanged before any message goes out, so a handler that activates the same window again
        // finds it done and doesn't start a second round.
        old = std::exchange(GetInput().active, handle);
        if (old == handle)
            return;
        if (const auto before = FindWindowRecord(old)) {
            // The old window gives up its focus but remembers it, so the same control gets it back
            // when the window is activated again. With no focus to save, the earlier memory stays.
            oldFocus = std::exchange(before->focus, nullptr);
            if (oldFocus)
                before->lastFocus = oldFocus;
        }
    }
    if (IsWindow(old)) {
        Tell(old, WM_NCACTIVATE, FALSE, 0);
        Tell(old, WM_ACTIVATE, WA_INACTIVE, reinterpret_cast<LPARAM>(handle));
        if (IsWindow(oldFocus))
            Tell(oldFocus, WM_KILLFOCUS, 0, 0);
    }
    // True for null, which means that no window is to be active, and also when a handler above has
    // destroyed the window.
    if (!IsWindow(handle))
        return;
    DisplayActivateWindow(handle);
    Tell(handle, WM_NCACTIVATE, TRUE, 0);
    Tell(handle, WM_ACTIVATE, static_cast<WPARAM>(how), reinterpret_cast<LPARAM>(old));
    SetWindowPos(handle, HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    // A handler may have activated another window or set the focus itself, and that choice stands.
    if (GetForegroundWindow() == handle && !GetFocus()) {
        // A dialog chooses before it is shown itself.
        HWND focus = FindWindowRecord(handle) ? window->lastFocus : nullptr;
        if (!IsShownInside(focus) || !IsWindowEnabled(focus))
            focus = handle;
        SetFocus(focus);
    }
}

HWND GetForegroundWindow() {
    const CProcessLock lock = LockProcess();
    return GetInput().active;
}

HWND GetActiveWindow() {
    return GetForegroundWindow();
}

HWND SetActiveWindow(HWND window) {
    const HWND old = GetActiveWindow();
    ActivateTopLevel(GetAncestor(window, GA_ROOT), WA_ACTIVE);
    return old;
}

BOOL SetForegroundWindow(HWND window) {
    SetActiveWindow(window);
    return IsWindow(window);
}

HWND GetFocus() {
    const CProcessLock lock = LockProcess();
    const auto active = FindWindowRecord(GetInput().active);
    // The focus belongs to the active top-level window, so there is none while no window is active
    // or when its focus window is gone.
    return active && FindWindowRecord(active->focus) ? active->focus : nullptr;
}

HWND SetFocus(HWND handle) {
    const HWND old = GetFocus();
    if (old == handle)
        return old;
    const HWND top = handle ? GetAncestor(handle, GA_ROOT) : GetForegroundWindow();
    if (handle && (!top || !IsWindowEnabled(handle)))
        return old;
    if (handle && GetForegroundWindow() != top) {
        // The window takes the focus with its activation.
        if (const auto window = FindWindowRecord(top)) {
            const CProcessLock lock = LockProcess();
            window->lastFocus = handle;
        }
        // ActivateTopLevel picks the focus from lastFocus, so setting it here as well would send
        // the messages twice.
        ActivateTopLevel(top, WA_ACTIVE);
        return old;
    }
    {
        const auto window = FindWindowRecord(top);
        const CProcessLock lock = LockProcess();
        // Stored before the messages below, so that GetFocus already gives the new window while
        // the old one handles WM_KILLFOCUS.
        if (window)
            window->focus = handle;
    }
    if (old && IsWindow(old))
        Tell(old, WM_KILLFOCUS, reinterpret_cast<WPARAM>(handle), 0);
    // The old one may have passed the focus on.
    if (handle && GetFocus() == handle)
        Tell(handle, WM_SETFOCUS, reinterpret_cast<WPARAM>(old), 0);
    return old;
}

void LoseFocusAndCapture(CWindowRecord& window) {
    const HWND handle = window.handle;
    const HWND capture = GetCapture();
    if (capture == handle || IsChild(handle, capture))
        ReleaseCapture();
    HWND owner = nullptr;
    bool wasActive;
    {
        const CProcessLock lock = LockProcess();
        CDesktopInput& input = GetInput();
        if (input.tracked == handle)
            input.tracked = nullptr;
        CWindowRecord* const top = GetTopLevel(&window);
        wasActive = input.active == handle;
        owner = window.owner;
        const auto focus = FindWindowRecord(top->focus);
        // True when the focus is in this window or anywhere below it, since either way it would be
        // left in a window that can't keep it.
        bool isBelow = false;
        for (const CWindowRecord* at = focus.get(); at; at = at->parent)
            isBelow |= at == &window;
        if (top != &window && isBelow) {
            // The nearest window above that can still take it.
            top->focus = nullptr;
            // From here on owner holds the window that is to take the focus: the parent for a
            // child, the owner for a top-level window.
            owner = window.parent ? window.parent->handle : nullptr;
        } else if (!wasActive) {
            return;
        }
    }
    if (!wasActive) {
        // The focus moves only within the active top-level window; SetFocus would otherwise
        // activate an inactive one.
        if (IsWindow(owner) && GetForegroundWindow() == GetAncestor(owner, GA_ROOT))
            SetFocus(owner);
        return;
    }
    // Another top-level window comes to the front: the owner, else the next one.
    if (!IsWindow(owner) || !IsWindowVisible(owner)) {
        owner = nullptr;
        const CProcessLock lock = LockProcess();
        for (const CWindowRecord* other : GetTopLevels())
            if (other != &window && IsShown(*other) && !(other->style & WS_DISABLED) &&
                !(other->exStyle & (WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW)) && other->thread == window.thread) {
                owner = other->handle;
                break;
            }
    }
    // Null when no window qualifies, and then none is active.
    ActivateTopLevel(owner, WA_ACTIVE);
}

// --- Capture ---

HWND GetCapture() {
    const CProcessLock lock = LockProcess();
    return GetInput().capture;
}

HWND SetCapture(HWND window) {
    HWND old;
    {
        const CProcessLock lock = LockProcess();
        old = std::exchange(GetInput().capture, window);
    }
    DisplaySetCapture(window ? GetAncestor(window, GA_ROOT) : nullptr);
    // Sent after the exchange and outside the lock, so the old window already sees the new
    // capture. Loops that test GetCapture, as in DragDetect, end by this.
    if (old && old != window && IsWindow(old))
        SendMessageW(old, WM_CAPTURECHANGED, 0, reinterpret_cast<LPARAM>(window));
    return old;
}

BOOL ReleaseCapture() {
    if (!GetCapture())
        return TRUE;
    // Takes the capture from whichever window has it, so callers compare it with their own handle
    // first.
    SetCapture(nullptr);
    // What lies under the pointer now may want to know.
    return TRUE;
}

// --- Keys, pointer, cursor ---

SHORT GetKeyState(int key) {
    const BYTE state = GetThisQueue().keys[key & 0xFF];
    // Bit 15 makes the result negative while the key is down; the low bit is the toggle. A byte of
    // 0x81 gives 0x8001.
    return static_cast<SHORT>((state & 0x80 ? 0x8000 : 0) | (state & 1));
}

SHORT GetAsyncKeyState(int key) {
    const CProcessLock lock = LockProcess();
    return static_cast<SHORT>(GetInput().keys[key & 0xFF] & 0x80 ? 0x8000 : 0);
}

BOOL GetKeyboardState(BYTE* keys) {
    std::copy_n(GetThisQueue().keys, 256, keys);
    return TRUE;
}

BOOL TrackMouseEvent(TRACKMOUSEEVENT* event) {
    const CProcessLock lock = LockProcess();
    // There is one request for the whole desktop, and a new one replaces that of another window. A
    // cancel counts only from the window that made the request.
    HWND& tracked = GetInput().tracked;
    if (event->dwFlags & TME_CANCEL)
        tracked = tracked == event->hwndTrack ? nullptr : tracked;
    else if (event->dwFlags & TME_LEAVE)
        tracked = event->hwndTrack;
    return TRUE;
}

BOOL GetCursorPos(POINT* desktop) {
    *desktop = GetPointerPosition();
    return TRUE;
}

BOOL SetCursorPos(int x, int y) {
    SetPointerPosition({x, y});
    return TRUE;
}

HCURSOR SetCursor(HCURSOR cursor) {
    // Each thread's queue keeps its own cursor, while the display is told at once.
    const HCURSOR old = std::exchange(GetThisQueue().cursor, cursor);
    DisplaySetCursor(cursor);
    return old;
}

HCURSOR GetCursor() {
    return GetThisQueue().cursor;
}

UINT GetDoubleClickTime() {
    return kDoubleClickTime;
}

BOOL DragDetect(HWND window, POINT start) {
    const int dx = GetSystemMetrics(SM_CXDRAG), dy = GetSystemMetrics(SM_CYDRAG);
    SetCapture(window);
    BOOL dragged = FALSE;
    for (MSG message; GetCapture() == window && GetDragMessage(&message);) {
        if (message.message == WM_LBUTTONUP || message.message == WM_RBUTTONUP ||
            (message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE))
            break;
        if (message.message == WM_MOUSEMOVE) {
            // The pointer has to go beyond the limit: with one of 4 pixels, 4 is still a click and
            // 5 is a drag. Letting go, Escape or a lost capture before that gives FALSE.
            if (std::abs(message.pt.x - start.x) > dx || std::abs(message.pt.y - start.y) > dy) {
                dragged = TRUE;
                break;
            }
            continue;
        }
        DispatchMessageW(&message);
    }
    if (GetCapture() == window)
        ReleaseCapture();
    return dragged;
}

BOOL MessageBeep(UINT) {
    return TRUE;
}
