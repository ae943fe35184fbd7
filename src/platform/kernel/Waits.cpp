/*
 * Implements events, mutexes and semaphores and the wait that serves them all. Each kind answers
 * IsSignalled and changes its state in Take when a wait succeeds; a change that may satisfy a wait
 * calls WakeWaiters. Nothing is handed over there: a woken thread checks its objects again in
 * WaitForObjects and takes them itself. All this happens under the process lock, so no change can
 * slip in between a check and the sleep that follows.
 */
#include <chrono>
#include <map>
#include <string>

#include "platform/kernel/KernelObject.h"

namespace {

class CEventObject : public CKernelObject {
public:
    CEventObject(bool manual, bool signalled) : m_manual(manual), m_signalled(signalled) {}
    bool IsSignalled(const CThreadRecord&) const override { return m_signalled; }
    DWORD Take(CThreadRecord&) override {
        // A manual event stays set; the other kind falls back, so one Set lets a single wait
        // through.
        m_signalled = m_manual;
        return 0;
    }
    void Set(bool signalled) {
        m_signalled = signalled;
        if (signalled)
            WakeWaiters();
    }

private:
    const bool m_manual;
    bool m_signalled;
};

class CMutexObject : public CKernelObject, public std::enable_shared_from_this<CMutexObject> {
public:
    bool IsSignalled(const CThreadRecord& thread) const override {
        return !m_owner || m_owner.get() == &thread || m_owner->ended;
    }
    // thread must be the calling thread, as the owner is stored from GetThisThreadPointer. Its
    // record must exist already, because the process lock is held here. When the owner takes the
    // mutex again only the count rises: two takes need two releases.
    DWORD Take(CThreadRecord& thread) override {
        const bool abandoned = m_owner && m_owner->ended;
        if (m_owner.get() != &thread) {
            m_owner = std::static_pointer_cast<CThreadRecord>(GetThisThreadPointer());
            m_count = 0;
            thread.ownedMutexes.push_back(shared_from_this());
        }
        ++m_count;
        return abandoned ? WAIT_ABANDONED : 0;
    }
    bool Release(CThreadRecord& thread) {
        if (m_owner.get() != &thread)
            return false;
        if (--m_count == 0) {
            m_owner.reset();
            auto& owned = thread.ownedMutexes;
            owned.erase(std::remove(owned.begin(), owned.end(), shared_from_this()), owned.end());
            WakeWaiters();
        }
        return true;
    }

private:
    std::shared_ptr<CThreadRecord> m_owner;
    int m_count = 0;
};

class CSemaphoreObject : public CKernelObject {
public:
    CSemaphoreObject(LONG count, LONG maximum) : m_count(count), m_maximum(maximum) {}
    bool IsSignalled(const CThreadRecord&) const override { return m_count > 0; }
    DWORD Take(CThreadRecord&) override {
        --m_count;
        return 0;
    }
    bool Release(LONG count, LONG* previous) {
        // All or nothing: at 3 of 5 a release of 3 is refused, as only 2 fit. Subtracting avoids
        // the overflow that m_count + count could have.
        if (count <= 0 || count > m_maximum - m_count)
            return false;
        if (previous)
            *previous = m_count;
        m_count += count;
        WakeWaiters();
        return true;
    }

private:
    LONG m_count;
    const LONG m_maximum;
};

// An object with a name is the same for everybody in the process, as long as somebody holds a handle.
template <class T, class... Arguments>
HANDLE CreateNamed(LPCWSTR name, Arguments... arguments) {
    // Each kind of object has its own map, so an event and a mutex may bear the same name. The
    // references are weak: once the object is gone, the next call with its name makes a new one.
    static auto* const named = new std::map<std::wstring, std::weak_ptr<T>>;
    // Cleared first, because ERROR_ALREADY_EXISTS is how CreateMutexW tells an old object from a
    // new one.
    SetLastError(ERROR_SUCCESS);
    if (!name || !*name)
        return AddKernelObject(std::make_shared<T>(arguments...));
    std::shared_ptr<T> object;
    {
        const CProcessLock lock = LockProcess();
        auto& known = (*named)[name];
        object = known.lock();
        if (object)
            SetLastError(ERROR_ALREADY_EXISTS);
        else
            known = object = std::make_shared<T>(arguments...);
    }
    return AddKernelObject(object);
}

template <class T, class Change>
BOOL ChangeObject(HANDLE handle, const Change& change) {
    // Keeps the object alive through the change, even if another thread closes the handle
    // meanwhile.
    const auto object = FindKernelObject<T>(handle);
    if (!object) {
        SetLastError(ERROR_INVALID_HANDLE);
        return FALSE;
    }
    const CProcessLock lock = LockProcess();
    return change(*object);
}

}  // namespace

void CKernelObject::WakeWaiters() {
    for (CThreadRecord* thread : m_waiters)
        thread->wake.notify_all();
}

// The caller holds the lock and has it again on return; only the sleep gives it up. The answer is
// the index of the object taken, the number of objects when condition held instead, or
// WAIT_TIMEOUT.
DWORD WaitForObjects(CProcessLock& lock, const std::vector<std::shared_ptr<CKernelObject>>& objects, bool all,
                     DWORD milliseconds, const std::function<bool()>& condition,
                     const std::function<ULONGLONG()>& wakeAt) {
    CThreadRecord& thread = GetThisThread();
    const ULONGLONG deadline = milliseconds == INFINITE ? ~ULONGLONG{0} : GetTickCount64() + milliseconds;
    const auto takeReady = [&]() -> DWORD {
        const auto isReady = [&](const auto& object) { return object->IsSignalled(thread); };
        if (all && !objects.empty()) {
            // Nothing is taken until all are ready, so a wait that times out has changed no
            // object.
            if (!std::all_of(objects.begin(), objects.end(), isReady))
                return WAIT_TIMEOUT;
            DWORD answer = WAIT_OBJECT_0;
            for (const auto& object : objects)
                answer |= object->Take(thread);
            return answer;
        }
        const auto ready = std::find_if(objects.begin(), objects.end(), isReady);
        // The index plus what Take says: an abandoned mutex at index 2 gives WAIT_ABANDONED + 2.
        if (ready != objects.end())
            return static_cast<DWORD>(ready - objects.begin()) + (*ready)->Take(thread);
        return condition && condition() ? WAIT_OBJECT_0 + static_cast<DWORD>(objects.size()) : WAIT_TIMEOUT;
    };

    DWORD answer = takeReady();
    if (answer != WAIT_TIMEOUT || milliseconds == 0)
        return answer;
    for (const auto& object : objects)
        object->m_waiters.push_back(&thread);
    while (answer == WAIT_TIMEOUT) {
        const ULONGLONG now = GetTickCount64();
        if (now >= deadline)
            break;
        // wakeAt is asked anew in each round. With now at 1000, deadline 5000 and wakeAt 1200 the
        // thread sleeps at most 200 ms, checks, and goes on waiting. A time already past skips the
        // sleep.
        const ULONGLONG until = std::min(deadline, wakeAt ? wakeAt() : ~ULONGLONG{0});
        if (until == ~ULONGLONG{0})
            thread.wake.wait(lock);
        else if (until > now)
            thread.wake.wait_for(lock, std::chrono::milliseconds(until - now));
        answer = takeReady();
    }
    // The entries are bare pointers and must not outlive the wait. One goes for each that was
    // added, so an object listed twice comes out right.
    for (const auto& object : objects) {
        auto& waiters = object->m_waiters;
        waiters.erase(std::find(waiters.begin(), waiters.end(), &thread));
    }
    return answer;
}

DWORD WaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL all, DWORD milliseconds) {
    // These references keep the objects alive if a handle is closed during the wait.
    std::vector<std::shared_ptr<CKernelObject>> objects;
    for (DWORD i = 0; i < count; ++i) {
        objects.push_back(FindKernelObject(handles[i]));
        if (!objects.back()) {
            SetLastError(ERROR_INVALID_HANDLE);
            return WAIT_FAILED;
        }
    }
    GetThisThread();  // takes the lock itself when this is the thread's first call
    CProcessLock lock = LockProcess();
    return WaitForObjects(lock, objects, all != FALSE, milliseconds);
}

DWORD WaitForSingleObject(HANDLE object, DWORD milliseconds) {
    return WaitForMultipleObjects(1, &object, FALSE, milliseconds);
}

HANDLE CreateEventW(void*, BOOL manualReset, BOOL signalled, LPCWSTR name) {
    return CreateNamed<CEventObject>(name, manualReset != FALSE, signalled != FALSE);
}

BOOL SetEvent(HANDLE event) {
    return ChangeObject<CEventObject>(event, [](CEventObject& object) {
        object.Set(true);
        return TRUE;
    });
}

BOOL ResetEvent(HANDLE event) {
    return ChangeObject<CEventObject>(event, [](CEventObject& object) {
        object.Set(false);
        return TRUE;
    });
}

HANDLE CreateMutexW(void*, BOOL owned, LPCWSTR name) {
    GetThisThread();  // whose record a named mutex needs under the lock
    const HANDLE mutex = CreateNamed<CMutexObject>(name);
    // A new mutex is free, so a wait of 0 ms takes it. For one that existed already, owned has no
    // effect.
    if (owned && GetLastError() != ERROR_ALREADY_EXISTS)
        WaitForSingleObject(mutex, 0);
    return mutex;
}

BOOL ReleaseMutex(HANDLE mutex) {
    CThreadRecord& thread = GetThisThread();
    return ChangeObject<CMutexObject>(mutex, [&](CMutexObject& object) { return object.Release(thread); });
}

HANDLE CreateSemaphoreW(void*, LONG initial, LONG maximum, LPCWSTR name) {
    // These limits keep m_maximum - m_count in Release from going negative.
    if (initial < 0 || maximum < 1 || initial > maximum) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    return CreateNamed<CSemaphoreObject>(name, initial, maximum);
}

BOOL ReleaseSemaphore(HANDLE semaphore, LONG count, LONG* previous) {
    return ChangeObject<CSemaphoreObject>(
        semaphore, [&](CSemaphoreObject& object) -> BOOL { return object.Release(count, previous); });
}
