#include "platform/user/Queue.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <string>

#include "platform/user/WindowRecord.h"

namespace {

// Whether a message passes the filter of GetMessage and PeekMessage. A window stands for its children, too.
bool Fits(HWND wanted, UINT first, UINT last, HWND window, UINT message) {
    if ((first || last) && (message < first || message > last))
        return false;
    if (!wanted || wanted == window)
        return true;
    const auto record = FindWindowRecord(window);
    for (const CWindowRecord* at = record.get(); at; at = at->parent)
        if (at->handle == wanted)
            return true;
    return false;
}

LRESULT HandleSent(const CSentMessage& message) {
    if (message.work) {
        message.work();
        return 0;
    }
    const auto window = FindWindowRecord(message.window);
    return window && IsOfThisThread(*window) ? CallWindow(*window, message.message, message.wParam, message.lParam) : 0;
}

// Handles the oldest message that another thread has sent. False when there is none.
bool ServeSent(CProcessLock& lock, CMessageQueue& queue) {
    if (queue.sent.empty())
        return false;
    CSentMessage* const message = queue.sent.front();
    queue.sent.pop_front();
    ++queue.sendDepth;
    lock.unlock();
    const LRESULT result = HandleSent(*message);
    lock.lock();
    --queue.sendDepth;
    if (!message->sender) {
        delete message;
        return true;
    }
    // Under the lock: from then on the record, and perhaps the thread of its sender, are gone.
    message->result = result;
    message->done = true;
    message->sender->wake.notify_all();
    return true;
}

// Waits for an answer, and goes on answering others.
LRESULT SendAndWait(const std::shared_ptr<CThreadRecord>& thread, CSentMessage& message) {
    CThreadRecord& self = GetThisThread();
    message.sender = GetThisThreadPointer();
    CProcessLock lock = LockProcess();
    if (thread->ended)
        return 0;
    thread->queue->sent.push_back(&message);
    WakeQueue(*thread, QS_SENDMESSAGE);
    while (!message.done)
        if (!ServeSent(lock, *self.queue))
            self.wake.wait(lock);
    return message.result;
}

bool TakePosted(CMessageQueue& queue, HWND window, UINT first, UINT last, bool remove, MSG* message) {
    const auto found = std::find_if(queue.posted.begin(), queue.posted.end(), [&](const MSG& posted) {
        return posted.message == WM_QUIT || Fits(window, first, last, posted.hwnd, posted.message);
    });
    if (found == queue.posted.end())
        return false;
    *message = *found;
    if (remove)
        queue.posted.erase(found);
    return true;
}

UINT GuessMessage(const CInputEvent& event) {
    switch (event.kind) {
        case CInputEvent::Move: return WM_MOUSEMOVE;
        case CInputEvent::Button: return event.message;
        case CInputEvent::Wheel: return WM_MOUSEWHEEL;
        case CInputEvent::Leave: return WM_MOUSELEAVE;
        default: return event.down ? WM_KEYDOWN : WM_KEYUP;
    }
}

bool TakeInput(CProcessLock& lock, CMessageQueue& queue, HWND window, UINT first, UINT last, bool remove,
               MSG* message) {
    for (size_t i = 0; i < queue.input.size();) {
        const CInputEvent event = queue.input[i];
        const bool anyKind = !first && !last;
        const UINT guess = GuessMessage(event);
        // Presses become double clicks, and keys system keys, only when they are translated.
        if (!anyKind && !(guess >= first && guess <= last) && !(guess + 2 >= first && guess <= last) &&
            !(event.kind == CInputEvent::Key && WM_SYSKEYDOWN >= first && WM_KEYFIRST <= last) &&
            !(first <= WM_NCMBUTTONDBLCLK && last >= WM_NCMOUSEMOVE)) {
            ++i;
            continue;
        }
        queue.input.erase(queue.input.begin() + static_cast<ptrdiff_t>(i));
        if (!TranslateInput(lock, event, remove, message)) {
            i = 0;
            continue;
        }
        const bool fits = Fits(window, first, last, message->hwnd, message->message);
        if (!fits || !remove)
            queue.input.insert(queue.input.begin() + static_cast<ptrdiff_t>(std::min(i, queue.input.size())), event);
        if (fits)
            return true;
        ++i;
    }
    return false;
}

// The next message that fits, without waiting. Serves sent messages first.
bool TakeMessage(CProcessLock& lock, HWND window, UINT first, UINT last, bool remove, MSG* message) {
    CThreadRecord& thread = GetThisThread();
    CMessageQueue& queue = *thread.queue;
    queue.unseen = 0;
    const POINT point = queue.messagePoint;
    *message = {nullptr, 0, 0, 0, GetTickCount(), point};
    for (;;) {
        while (ServeSent(lock, queue)) {
        }
        if (TakePosted(queue, window, first, last, remove, message))
            return true;
        if (TakeInput(lock, queue, window, first, last, remove, message))
            return true;
        if (!queue.sent.empty())
            continue;
        break;
    }
    if (Fits(nullptr, first, last, nullptr, WM_PAINT)) {
        if (CWindowRecord* const painted = FindWindowToPaint(thread, window)) {
            *message = {painted->handle, WM_PAINT, 0, 0, GetTickCount(), point};
            if (remove)
                TakeInvalidPart(*painted);
            return true;
        }
    }
    return TakeDueTimer(queue, window, first, last, remove, message);
}

void NoteTaken(const MSG& message) {
    CMessageQueue& queue = GetThisQueue();
    queue.messageTime = message.time;
    queue.messagePoint = message.pt;
}

bool HasWork(const CMessageQueue& queue, DWORD mask, bool onlyUnseen) {
    if ((mask & QS_SENDMESSAGE) && !queue.sent.empty())
        return true;
    const DWORD present = (queue.posted.empty() ? 0 : QS_POSTMESSAGE) | (queue.input.empty() ? 0 : QS_INPUT) |
                          (queue.invalid.empty() ? 0 : QS_PAINT);
    if (mask & present & (onlyUnseen ? queue.unseen : ~DWORD{0}))
        return true;
    return (mask & QS_TIMER) && GetNextTimer(queue) <= GetTickCount64();
}

}  // namespace

std::unique_ptr<CMessageQueue> CreateMessageQueue(CThreadRecord&) {
    return std::make_unique<CMessageQueue>();
}

void CloseMessageQueue(CThreadRecord& thread) {
    for (CSentMessage* message : thread.queue->sent) {
        if (!message->sender) {
            delete message;
            continue;
        }
        message->done = true;
        message->sender->wake.notify_all();
    }
    thread.queue->sent.clear();
    thread.queue->posted.clear();
    thread.queue->input.clear();
}

CMessageQueue& GetThisQueue() {
    return *GetThisThread().queue;
}

void WakeQueue(CThreadRecord& thread, DWORD bits) {
    thread.queue->unseen |= bits;
    thread.wake.notify_all();
}

bool RunOnThread(const std::shared_ptr<CThreadRecord>& thread, std::function<void()> work) {
    if (thread.get() == &GetThisThread()) {
        work();
        return true;
    }
    bool ran = false;
    CSentMessage message;
    message.work = [&] {
        work();
        ran = true;
    };
    SendAndWait(thread, message);
    return ran;
}

void PostToThread(const std::shared_ptr<CThreadRecord>& thread, std::function<void()> work) {
    const CProcessLock lock = LockProcess();
    if (thread->ended)
        return;
    auto message = std::make_unique<CSentMessage>();
    message->work = std::move(work);
    thread->queue->sent.push_back(message.release());
    WakeQueue(*thread, QS_SENDMESSAGE);
}

void PublishDrawings() {
    auto touched = std::exchange(GetThisQueue().touched, {});
    for (const auto& layer : touched)
        layer->Publish();
}

// --- Sending and posting ---

LRESULT SendMessageW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return 0;
    if (IsOfThisThread(*window))
        return CallWindow(*window, message, wParam, lParam);
    CSentMessage sent;
    sent.window = handle;
    sent.message = message;
    sent.wParam = wParam;
    sent.lParam = lParam;
    return SendAndWait(window->thread, sent);
}

BOOL SendNotifyMessageW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    if (IsOfThisThread(*window))
        CallWindow(*window, message, wParam, lParam);
    else
        PostToThread(window->thread, [=] { SendMessageW(handle, message, wParam, lParam); });
    return TRUE;
}

BOOL PostMessageW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    if (!handle)
        return PostThreadMessageW(GetCurrentThreadId(), message, wParam, lParam);
    const auto window = FindWindowRecord(handle);
    const CProcessLock lock = LockProcess();
    if (!window || window->thread->ended || window->destroying) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return FALSE;
    }
    window->thread->queue->posted.push_back({handle, message, wParam, lParam, GetTickCount(), {}});
    WakeQueue(*window->thread, QS_POSTMESSAGE);
    return TRUE;
}

BOOL PostThreadMessageW(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam) {
    GetThisThread();
    const CProcessLock lock = LockProcess();
    const auto thread = FindThread(threadId);
    if (!thread || thread->ended) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return FALSE;
    }
    thread->queue->posted.push_back({nullptr, message, wParam, lParam, GetTickCount(), {}});
    WakeQueue(*thread, QS_POSTMESSAGE);
    return TRUE;
}

void PostQuitMessage(int exitCode) {
    PostThreadMessageW(GetCurrentThreadId(), WM_QUIT, static_cast<WPARAM>(exitCode), 0);
}

UINT RegisterWindowMessageW(LPCWSTR name) {
    static auto* const numbers = new std::map<std::wstring, UINT>;
    const CProcessLock lock = LockProcess();
    return numbers->emplace(name, 0xC000 + static_cast<UINT>(numbers->size())).first->second;
}

// --- Receiving ---

BOOL PeekMessageW(MSG* message, HWND window, UINT first, UINT last, UINT remove) {
    {
        CProcessLock lock = LockProcess();
        if (!TakeMessage(lock, window, first, last, (remove & PM_REMOVE) != 0, message)) {
            lock.unlock();
            PublishDrawings();
            return FALSE;
        }
    }
    if (remove & PM_REMOVE) {
        NoteTaken(*message);
        CallHooks(WH_GETMESSAGE, HC_ACTION, PM_REMOVE, reinterpret_cast<LPARAM>(message));
    }
    return TRUE;
}

BOOL GetMessageW(MSG* message, HWND window, UINT first, UINT last) {
    CThreadRecord& thread = GetThisThread();
    CProcessLock lock = LockProcess();
    while (!TakeMessage(lock, window, first, last, true, message)) {
        if (!thread.queue->touched.empty()) {
            lock.unlock();
            PublishDrawings();
            lock.lock();
            continue;
        }
        // What lies there and does not fit the filter must not keep the thread awake.
        const bool timers = Fits(nullptr, first, last, nullptr, WM_TIMER);
        const auto nextTimer = [&] { return timers ? GetNextTimer(*thread.queue) : ~ULONGLONG{0}; };
        WaitForObjects(
            lock, {}, false, INFINITE,
            [&] { return thread.queue->unseen || !thread.queue->sent.empty() || nextTimer() <= GetTickCount64(); },
            nextTimer);
    }
    lock.unlock();
    NoteTaken(*message);
    CallHooks(WH_GETMESSAGE, HC_ACTION, PM_REMOVE, reinterpret_cast<LPARAM>(message));
    return message->message != WM_QUIT;
}

bool GetDragMessage(MSG* message) {
    if (GetMessageW(message, nullptr, 0, 0))
        return true;
    PostQuitMessage(static_cast<int>(message->wParam));
    return false;
}

bool HasQueuedInput(HWND window, UINT first, UINT last, MSG* message) {
    const CMessageQueue& queue = GetThisQueue();
    const HWND focus = GetFocus();  // takes the lock itself
    const CProcessLock lock = LockProcess();
    for (const MSG& posted : queue.posted)
        if (posted.message != WM_QUIT && Fits(window, first, last, posted.hwnd, posted.message)) {
            if (message)
                *message = posted;
            return true;
        }
    for (const CInputEvent& event : queue.input) {
        const HWND target = event.window ? event.window : focus;
        if (Fits(window, first, last, target, GuessMessage(event))) {
            if (message)
                *message = {target, GuessMessage(event), event.key, 0, event.time, event.desktop};
            return true;
        }
    }
    return false;
}

LRESULT DispatchMessageW(const MSG* message) {
    if (message->message == WM_TIMER && message->lParam) {
        reinterpret_cast<TIMERPROC>(message->lParam)(message->hwnd, WM_TIMER, message->wParam, GetTickCount());
        return 0;
    }
    const auto window = FindWindowRecord(message->hwnd);
    if (!window || !IsOfThisThread(*window))
        return 0;
    if (message->message == WM_PAINT) {
        PaintNow(*window);
        return 0;
    }
    return CallWindow(*window, message->message, message->wParam, message->lParam);
}

DWORD MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL all, DWORD milliseconds, DWORD wakeMask) {
    std::vector<std::shared_ptr<CKernelObject>> objects;
    for (DWORD i = 0; i < count; ++i) {
        objects.push_back(FindKernelObject(handles[i]));
        if (!objects.back())
            return WAIT_FAILED;
    }
    PublishDrawings();
    const CMessageQueue& queue = GetThisQueue();
    CProcessLock lock = LockProcess();
    return WaitForObjects(
        lock, objects, all != FALSE, milliseconds, [&] { return HasWork(queue, wakeMask, true); },
        [&] { return wakeMask & QS_TIMER ? GetNextTimer(queue) : ~ULONGLONG{0}; });
}

BOOL WaitMessage() {
    MsgWaitForMultipleObjects(0, nullptr, FALSE, INFINITE, QS_ALLINPUT);
    return TRUE;
}

LONG GetMessageTime() {
    return static_cast<LONG>(GetThisQueue().messageTime);
}

DWORD GetMessagePos() {
    const POINT point = GetThisQueue().messagePoint;
    return MAKELONG(static_cast<unsigned>(point.x), static_cast<unsigned>(point.y));
}

BOOL InSendMessage() {
    return GetThisQueue().sendDepth > 0;
}

// --- Timers ---

UINT_PTR SetTimer(HWND window, UINT_PTR id, UINT milliseconds, TIMERPROC procedure) {
    std::shared_ptr<CThreadRecord> thread = GetThisThreadPointer();
    if (window) {
        const auto record = FindWindowRecord(window);
        if (!record)
            return 0;
        thread = record->thread;
    }
    const CProcessLock lock = LockProcess();
    CMessageQueue& queue = *thread->queue;
    if (!window)
        id = ++queue.lastTimerId;
    milliseconds = std::max(milliseconds, 1u);
    const CTimer timer{window, id, milliseconds, GetTickCount64() + milliseconds, procedure};
    const auto running = std::find_if(queue.timers.begin(), queue.timers.end(),
                                      [&](const CTimer& other) { return other.window == window && other.id == id; });
    if (running == queue.timers.end())
        queue.timers.push_back(timer);
    else
        *running = timer;
    thread->wake.notify_all();
    return id ? id : 1;
}

BOOL KillTimer(HWND window, UINT_PTR id) {
    const auto record = FindWindowRecord(window);
    const CProcessLock lock = LockProcess();
    auto& timers = (record ? record->thread.get() : &GetThisThread())->queue->timers;
    const auto found = std::find_if(timers.begin(), timers.end(), [&](const CTimer& timer) {
        return timer.window == window && timer.id == id;
    });
    if (found == timers.end())
        return FALSE;
    timers.erase(found);
    return TRUE;
}

void RemoveTimersOf(HWND window) {
    const CProcessLock lock = LockProcess();
    auto& timers = GetThisQueue().timers;
    timers.erase(std::remove_if(timers.begin(), timers.end(), [&](const CTimer& t) { return t.window == window; }),
                 timers.end());
}

// Of several due timers the one that is due longest comes first, else a quick one would starve the others.
bool TakeDueTimer(CMessageQueue& queue, HWND window, UINT first, UINT last, bool remove, MSG* message) {
    const ULONGLONG now = GetTickCount64();
    CTimer* oldest = nullptr;
    for (CTimer& timer : queue.timers)
        if (timer.due <= now && (!oldest || timer.due < oldest->due) &&
            Fits(window, first, last, timer.window, WM_TIMER))
            oldest = &timer;
    if (!oldest)
        return false;
    *message = {oldest->window,   WM_TIMER, oldest->id, reinterpret_cast<LPARAM>(oldest->procedure), GetTickCount(),
                queue.messagePoint};
    if (remove)
        oldest->due = std::max(oldest->due + oldest->period, now + 1);
    return true;
}

ULONGLONG GetNextTimer(const CMessageQueue& queue) {
    ULONGLONG next = ~ULONGLONG{0};
    for (const CTimer& timer : queue.timers)
        next = std::min(next, timer.due);
    return next;
}

// --- Hooks ---

HHOOK SetWindowsHookExW(int kind, HOOKPROC procedure, HINSTANCE, DWORD) {
    static std::atomic<uintptr_t> lastHook{0x10000};
    const auto hook = reinterpret_cast<HHOOK>(++lastHook);
    auto& hooks = GetThisQueue().hooks;
    hooks.insert(hooks.begin(), {hook, kind, procedure});
    return hook;
}

BOOL UnhookWindowsHookEx(HHOOK hook) {
    auto& hooks = GetThisQueue().hooks;
    const auto found = std::find_if(hooks.begin(), hooks.end(), [&](const CHook& other) { return other.handle == hook; });
    if (found == hooks.end())
        return FALSE;
    hooks.erase(found);
    return TRUE;
}

LRESULT CallHooks(int kind, int code, WPARAM wParam, LPARAM lParam) {
    const auto& hooks = GetThisQueue().hooks;
    const auto found = std::find_if(hooks.begin(), hooks.end(), [&](const CHook& hook) { return hook.kind == kind; });
    return found == hooks.end() ? 0 : found->procedure(code, wParam, lParam);
}

LRESULT CallNextHookEx(HHOOK hook, int code, WPARAM wParam, LPARAM lParam) {
    const auto& hooks = GetThisQueue().hooks;
    auto at = std::find_if(hooks.begin(), hooks.end(), [&](const CHook& other) { return other.handle == hook; });
    if (at == hooks.end())
        return 0;
    const int kind = at->kind;
    at = std::find_if(at + 1, hooks.end(), [&](const CHook& other) { return other.kind == kind; });
    return at == hooks.end() ? 0 : at->procedure(code, wParam, lParam);
}
