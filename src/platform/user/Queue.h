// A thread's messages. Internal to the system layer; everything here is guarded by the process lock.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "platform/display/Layer.h"
#include "platform/kernel/KernelObject.h"
#include "platform/user/User.h"

struct CWindowRecord;

// A message, or work, that another thread has sent. While the sender waits, this lies on its stack.
struct CSentMessage {
    HWND window = nullptr;
    UINT message = 0;
    WPARAM wParam = 0;
    LPARAM lParam = 0;
    std::function<void()> work;  // in place of a message
    LRESULT result = 0;
    bool done = false;
    std::shared_ptr<CThreadRecord> sender;  // null: nobody waits, and the receiver frees it
};

// What a device has done. It becomes a message only when it is taken from the queue: then it is known who has the
// focus, and what lies under the pointer.
struct CInputEvent {
    enum EKind { Move, Button, Wheel, Leave, Key };
    EKind kind = Move;
    HWND topLevel = nullptr;
    HWND window = nullptr;  // where it was found; null for keys
    POINT desktop{};
    UINT message = 0;    // of a button: the WM_ number of the press or release
    int delta = 0;       // of the wheel
    UINT key = 0, scanCode = 0;
    bool down = false;
    wchar_t character = 0;
    DWORD time = 0;
};

struct CTimer {
    HWND window;
    UINT_PTR id;
    UINT period;
    ULONGLONG due;
    TIMERPROC procedure;
};

struct CHook {
    HHOOK handle;
    int kind;
    HOOKPROC procedure;
};

struct CMessageQueue {
    std::deque<CSentMessage*> sent;
    std::deque<MSG> posted;  // WM_QUIT stands in its place
    std::deque<CInputEvent> input;
    std::vector<CWindowRecord*> invalid;  // windows with something to paint
    std::vector<CTimer> timers;
    DWORD unseen = 0;  // QS_ bits that came since somebody looked

    // Only touched by the thread itself.
    BYTE keys[256] = {};  // at the message that is being handled
    DWORD messageTime = 0;
    POINT messagePoint{};
    UINT lastKey = 0;
    bool altAlone = false;  // nothing else was pressed since Alt went down
    wchar_t lastCharacter = 0;
    int sendDepth = 0;  // messages of other threads that are being handled
    HCURSOR cursor = nullptr;
    std::vector<std::shared_ptr<CLayer>> touched;  // drawn on since the last time they were shown
    std::vector<CHook> hooks;                      // newest first
    UINT_PTR lastTimerId = 0;
};

// --- Between the files of the window tree ---
CMessageQueue& GetThisQueue();
// Runs work on a thread and waits for it, serving what is sent to this thread meanwhile. False when the thread has
// ended before it came to that.
bool RunOnThread(const std::shared_ptr<CThreadRecord>& thread, std::function<void()> work);
// The same without waiting.
void PostToThread(const std::shared_ptr<CThreadRecord>& thread, std::function<void()> work);
// Under the process lock: something new lies in the queue.
void WakeQueue(CThreadRecord& thread, DWORD bits);
// Shows what was drawn. The thread is about to wait, or has painted all there was.
void PublishDrawings();

// Makes a message of an input event. False when it was used up on the way. lock is given back while windows are asked.
bool TranslateInput(CProcessLock& lock, const CInputEvent& event, bool remove, MSG* message);
// Under the process lock.
bool TakeDueTimer(CMessageQueue& queue, HWND window, UINT first, UINT last, bool remove, MSG* message);
ULONGLONG GetNextTimer(const CMessageQueue& queue);
CWindowRecord* FindWindowToPaint(CThreadRecord& thread, HWND filter);
void TakeInvalidPart(CWindowRecord& window);
