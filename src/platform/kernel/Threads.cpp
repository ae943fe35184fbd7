/*
 * Puts threads, handles, last errors, the clock and critical sections on top of POSIX threads and
 * the C++ library. Each thread has a CThreadRecord: CreateThread makes it before the start,
 * GetThisThreadPointer on the first call from any other thread. The thread-local keeper holds it,
 * while the thread map refers to it only weakly. EndThread marks the record as ended and wakes
 * those who wait for it. The process lock guards the thread map, the named sleeps and the end of a
 * record; it is not recursive.
 */
#include <atomic>
#include <chrono>
#include <map>
#include <string>
#include <thread>

#include "platform/kernel/KernelObject.h"
#include "platform/user/Queue.h"

namespace {

CHandleTable<CKernelObject, 1>& GetHandles() {
    static auto* const table = new CHandleTable<CKernelObject, 1>;  // other threads may outlive static destruction
    return *table;
}

// Weak references, so the map keeps no record alive. Guarded by the process lock.
std::map<DWORD, std::weak_ptr<CThreadRecord>>& GetThreads() {
    static auto* const threads = new std::map<DWORD, std::weak_ptr<CThreadRecord>>;
    return *threads;
}

std::atomic<ULONGLONG> clockAdvance{0};
thread_local DWORD lastError = 0;

// Runs twice for a thread from CreateThread: from RunThread with the real exit code, then from the
// keeper with 0. The second pass finds ended set and leaves the code alone. Call it without the
// process lock, which it takes itself.
void EndThread(CThreadRecord& thread, DWORD exitCode) {
    CloseThreadWindows();
    const CProcessLock lock = LockProcess();
    if (thread.ended)
        return;
    // Set before the wake-ups: a mutex counts as free once its owner has ended, and this flag is
    // what the woken threads check.
    thread.ended = true;
    thread.exitCode = exitCode;
    CloseMessageQueue(thread);
    // Whoever waits for a mutex of this thread gets it, and is told.
    for (const auto& mutex : thread.ownedMutexes)
        mutex->WakeWaiters();
    thread.WakeWaiters();
    GetThreads().erase(thread.id);
}

// Keeps the record of a thread, and ends it when the thread goes without CreateThread's help.
struct CThreadKeeper {
    std::shared_ptr<CThreadRecord> record;
    ~CThreadKeeper() {
        if (record)
            EndThread(*record, 0);
    }
};
thread_local CThreadKeeper keeper;

struct CStart {
    LPTHREAD_START_ROUTINE start;
    void* parameter;
    std::shared_ptr<CThreadRecord> record;
};

void* RunThread(void* argument) {
    const std::unique_ptr<CStart> start(static_cast<CStart*>(argument));
    // Set before the start routine runs, so that GetThisThread finds the record CreateThread
    // registered and makes no second one.
    keeper.record = start->record;
    const DWORD code = start->start(start->parameter);
    EndThread(*start->record, code);
    return nullptr;
}

std::map<std::string, DWORD>& GetNamedSleeps() {
    static auto* const sleeps = new std::map<std::string, DWORD>;
    return *sleeps;
}

}  // namespace

std::mutex& GetProcessLock() {
    static auto* const lock = new std::mutex;
    return *lock;
}

HANDLE AddKernelObject(std::shared_ptr<CKernelObject> object) {
    return reinterpret_cast<HANDLE>(GetHandles().Add(std::move(object)));
}

std::shared_ptr<CKernelObject> FindKernelObject(HANDLE handle) {
    return GetHandles().Find(reinterpret_cast<uintptr_t>(handle));
}

BOOL CloseHandle(HANDLE handle) {
    if (GetHandles().Remove(reinterpret_cast<uintptr_t>(handle)))
        return TRUE;
    SetLastError(ERROR_INVALID_HANDLE);
    return FALSE;
}

CThreadRecord::CThreadRecord() {
    static std::atomic<DWORD> lastId{0};
    id = ++lastId;
    queue = CreateMessageQueue(*this);
}

CThreadRecord::~CThreadRecord() = default;

// The first call on a thread takes the process lock, so code that holds the lock may call this
// only when the record exists already.
std::shared_ptr<CThreadRecord> GetThisThreadPointer() {
    if (!keeper.record) {
        keeper.record = std::make_shared<CThreadRecord>();
        const CProcessLock lock = LockProcess();
        GetThreads()[keeper.record->id] = keeper.record;
    }
    return keeper.record;
}

CThreadRecord& GetThisThread() {
    return keeper.record ? *keeper.record : *GetThisThreadPointer();
}

// Takes no lock itself, so the caller has to hold the process lock. Null for an unknown id and for
// a record that is already gone.
std::shared_ptr<CThreadRecord> FindThread(DWORD id) {
    const auto found = GetThreads().find(id);
    return found == GetThreads().end() ? nullptr : found->second.lock();
}

DWORD GetCurrentThreadId() {
    return GetThisThread().id;
}

HANDLE CreateThread(void*, SIZE_T stackSize, LPTHREAD_START_ROUTINE start, void* parameter, DWORD, DWORD* threadId) {
    auto record = std::make_shared<CThreadRecord>();
    {
        const CProcessLock lock = LockProcess();
        // Registered before the thread starts, so that its id can be found at once.
        GetThreads()[record->id] = record;
    }
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setdetachstate(&attributes, PTHREAD_CREATE_DETACHED);
    // Requests up to 1 MiB keep the default size; larger ones are rounded up to steps of 64 KiB,
    // so 0x100001 becomes 0x110000.
    if (stackSize > 0x100000)
        pthread_attr_setstacksize(&attributes, (stackSize + 0xFFFF) & ~SIZE_T{0xFFFF});
    auto argument = std::make_unique<CStart>(CStart{start, parameter, record});
    pthread_t thread;
    const int failed = pthread_create(&thread, &attributes, RunThread, argument.get());
    pthread_attr_destroy(&attributes);
    if (failed) {
        const CProcessLock lock = LockProcess();
        GetThreads().erase(record->id);
        SetLastError(ERROR_NOT_ENOUGH_MEMORY);
        return nullptr;
    }
    // From here on RunThread owns and frees the argument; after a failed start the unique_ptr
    // does.
    argument.release();
    if (threadId)
        *threadId = record->id;
    return AddKernelObject(record);
}

uintptr_t _beginthreadex(void* security, unsigned stackSize, unsigned (*start)(void*), void* parameter, unsigned flags,
                         unsigned* threadId) {
    return reinterpret_cast<uintptr_t>(CreateThread(security, stackSize, start, parameter, flags, threadId));
}

BOOL GetExitCodeThread(HANDLE thread, DWORD* code) {
    const auto record = FindKernelObject<CThreadRecord>(thread);
    if (!record)
        return FALSE;
    const CProcessLock lock = LockProcess();
    *code = record->exitCode;
    return TRUE;
}

DWORD GetLastError() {
    return lastError;
}

void SetLastError(DWORD error) {
    lastError = error;
}

ULONGLONG GetTickCount64() {
    static const auto start = std::chrono::steady_clock::now();
    const auto passed = std::chrono::steady_clock::now() - start;
    return static_cast<ULONGLONG>(std::chrono::duration_cast<std::chrono::milliseconds>(passed).count()) + clockAdvance;
}

DWORD GetTickCount() {
    return static_cast<DWORD>(GetTickCount64());
}

void AdvanceClock(DWORD milliseconds) {
    // Added before the wake-ups, so that woken waits reckon with the new time. A wait holds the
    // lock from reading the clock until it sleeps, so taking the lock here makes sure that the
    // notification reaches it.
    clockAdvance += milliseconds;
    const CProcessLock lock = LockProcess();
    for (const auto& [id, thread] : GetThreads())
        if (const auto record = thread.lock())
            record->wake.notify_all();
}

void Sleep(DWORD milliseconds) {
    if (milliseconds == 0)
        std::this_thread::yield();
    else
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

void SleepNamed(const char* name, DWORD milliseconds) {
    {
        // The lock ends with this block, so that nobody is held up during the sleep.
        const CProcessLock lock = LockProcess();
        const auto chosen = GetNamedSleeps().find(name);
        if (chosen != GetNamedSleeps().end())
            milliseconds = chosen->second;
    }
    Sleep(milliseconds);
}

void SetNamedSleep(const char* name, DWORD milliseconds) {
    const CProcessLock lock = LockProcess();
    GetNamedSleeps()[name] = milliseconds;
}

void InitializeCriticalSection(CRITICAL_SECTION* section) {
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    // Lets the thread that is inside enter again; it has to leave as often as it entered.
    pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE);
    pthread_mutex_init(&section->mutex, &attributes);
    pthread_mutexattr_destroy(&attributes);
}

BOOL InitializeCriticalSectionAndSpinCount(CRITICAL_SECTION* section, DWORD) {
    InitializeCriticalSection(section);
    return TRUE;
}
