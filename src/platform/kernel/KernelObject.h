// What stands behind a HANDLE, and how threads wait. Internal to the system layer.
//
// One lock guards waitable objects, message queues and the window tree of the process. Each thread has one condition
// variable, which everything that can end a wait notifies. No window procedure runs under the lock.
#pragma once

#include <algorithm>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/kernel/HandleTable.h"
#include "platform/kernel/Kernel.h"

std::mutex& GetProcessLock();
using CProcessLock = std::unique_lock<std::mutex>;
inline CProcessLock LockProcess() { return CProcessLock(GetProcessLock()); }

struct CThreadRecord;

class CKernelObject {
public:
    virtual ~CKernelObject() = default;
    // Both under the process lock. What cannot be waited for is always ready.
    virtual bool IsSignalled(const CThreadRecord&) const { return true; }
    // The wait of a thread ends with this object. Answers 0, or WAIT_ABANDONED.
    virtual DWORD Take(CThreadRecord&) { return 0; }

    // Under the process lock: who waits shall look again.
    void WakeWaiters();
    std::vector<CThreadRecord*> m_waiters;
};

// Null when the handle is dead or of another kind. 0 when the table is full.
HANDLE AddKernelObject(std::shared_ptr<CKernelObject> object);
std::shared_ptr<CKernelObject> FindKernelObject(HANDLE handle);
template <class T>
std::shared_ptr<T> FindKernelObject(HANDLE handle) {
    return std::dynamic_pointer_cast<T>(FindKernelObject(handle));
}

struct CMessageQueue;

struct CThreadRecord : CKernelObject {
    CThreadRecord();
    ~CThreadRecord() override;
    bool IsSignalled(const CThreadRecord&) const override { return ended; }

    DWORD id = 0;
    std::condition_variable wake;
    bool ended = false;
    DWORD exitCode = STILL_ACTIVE;
    std::vector<std::shared_ptr<CKernelObject>> ownedMutexes;
    std::unique_ptr<CMessageQueue> queue;  // from the first moment to the last
};

// The calling thread's own; made at the first question for threads that somebody else has started.
CThreadRecord& GetThisThread();
std::shared_ptr<CThreadRecord> GetThisThreadPointer();
// Null when no living thread has the id. Under the process lock.
std::shared_ptr<CThreadRecord> FindThread(DWORD id);

// Waits until an object is ready (or all of them), or the extra condition holds, or time is over. Answers like
// WaitForMultipleObjects; WAIT_OBJECT_0 + count for the condition. wakeAt: when the condition may hold by itself.
DWORD WaitForObjects(CProcessLock& lock, const std::vector<std::shared_ptr<CKernelObject>>& objects, bool all,
                     DWORD milliseconds, const std::function<bool()>& condition = nullptr,
                     const std::function<ULONGLONG()>& wakeAt = nullptr);

// What the window tree does with a thread's queue at its beginning and end.
std::unique_ptr<CMessageQueue> CreateMessageQueue(CThreadRecord& thread);
// On the thread: destroys its windows with their last messages.
void CloseThreadWindows();
// Under the process lock: answers everybody who waits for the thread.
void CloseMessageQueue(CThreadRecord& thread);
