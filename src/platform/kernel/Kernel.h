// Threads, waits, locks and clocks.
//
// Events are manual-reset or not as the caller says; a signal before the wait is not lost. Names hold within the
// process. WaitForSingleObject serves no messages: a thread with windows waits with MsgWaitForMultipleObjects and looks
// at its messages, or host and viewer wait for each other for ever.
#pragma once

#include <pthread.h>

#include "platform/kernel/Types.h"

// --- Last error: one for each thread ---
constexpr DWORD ERROR_SUCCESS = 0, ERROR_FILE_NOT_FOUND = 2, ERROR_PATH_NOT_FOUND = 3, ERROR_ACCESS_DENIED = 5,
                ERROR_INVALID_HANDLE = 6, ERROR_NOT_ENOUGH_MEMORY = 14, ERROR_OUTOFMEMORY = 14, ERROR_INVALID_DATA = 13,
                ERROR_SHARING_VIOLATION = 0x20, ERROR_INVALID_PARAMETER = 87, ERROR_INSUFFICIENT_BUFFER = 122,
                ERROR_INVALID_NAME = 123, ERROR_ALREADY_EXISTS = 183, ERROR_TOO_MANY_POSTS = 298,
                ERROR_INVALID_WINDOW_HANDLE = 1400;
DWORD GetLastError();
void SetLastError(DWORD error);

// --- Clocks ---
DWORD GetTickCount();  // milliseconds since the process began
ULONGLONG GetTickCount64();
// For tests: moves the clock of GetTickCount, timers and double clicks forward.
void AdvanceClock(DWORD milliseconds);

constexpr DWORD INFINITE = 0xFFFFFFFF;
void Sleep(DWORD milliseconds);
// Waits that the program has by design carry a name, so that tests can shorten them.
void SleepNamed(const char* name, DWORD milliseconds);
void SetNamedSleep(const char* name, DWORD milliseconds);

// --- Threads ---
using LPTHREAD_START_ROUTINE = DWORD(WINAPI*)(void*);
DWORD GetCurrentThreadId();  // counts up from 1 and never comes back
// The thread has its message queue before this returns.
HANDLE CreateThread(void* security, SIZE_T stackSize, LPTHREAD_START_ROUTINE start, void* parameter, DWORD flags,
                    DWORD* threadId);
uintptr_t _beginthreadex(void* security, unsigned stackSize, unsigned (*start)(void*), void* parameter, unsigned flags,
                         unsigned* threadId);
constexpr DWORD STILL_ACTIVE = 259;
BOOL GetExitCodeThread(HANDLE thread, DWORD* code);
BOOL CloseHandle(HANDLE handle);

// --- Waitable objects ---
HANDLE CreateEventW(void* security, BOOL manualReset, BOOL signalled, LPCWSTR name);
BOOL SetEvent(HANDLE event);
BOOL ResetEvent(HANDLE event);
HANDLE CreateMutexW(void* security, BOOL owned, LPCWSTR name);
BOOL ReleaseMutex(HANDLE mutex);
HANDLE CreateSemaphoreW(void* security, LONG initial, LONG maximum, LPCWSTR name);
// False, and nothing changed, when the count would pass the maximum.
BOOL ReleaseSemaphore(HANDLE semaphore, LONG count, LONG* previous);

constexpr DWORD WAIT_OBJECT_0 = 0, WAIT_ABANDONED = 0x80, WAIT_ABANDONED_0 = 0x80, WAIT_TIMEOUT = 258,
                WAIT_FAILED = 0xFFFFFFFF, MAXIMUM_WAIT_OBJECTS = 64;
DWORD WaitForSingleObject(HANDLE object, DWORD milliseconds);
DWORD WaitForMultipleObjects(DWORD count, const HANDLE* objects, BOOL all, DWORD milliseconds);

// --- Locks ---
// May be taken again by the thread that holds it.
struct CRITICAL_SECTION {
    pthread_mutex_t mutex;
};
void InitializeCriticalSection(CRITICAL_SECTION* section);
BOOL InitializeCriticalSectionAndSpinCount(CRITICAL_SECTION* section, DWORD spinCount);
inline void EnterCriticalSection(CRITICAL_SECTION* section) { pthread_mutex_lock(&section->mutex); }
inline BOOL TryEnterCriticalSection(CRITICAL_SECTION* section) { return pthread_mutex_trylock(&section->mutex) == 0; }
inline void LeaveCriticalSection(CRITICAL_SECTION* section) { pthread_mutex_unlock(&section->mutex); }
inline void DeleteCriticalSection(CRITICAL_SECTION* section) { pthread_mutex_destroy(&section->mutex); }

// Leaves the section also when an exception passes.
class CCriticalSectionLock {
public:
    explicit CCriticalSectionLock(CRITICAL_SECTION& section) : m_section(section) { EnterCriticalSection(&section); }
    ~CCriticalSectionLock() { LeaveCriticalSection(&m_section); }
    CCriticalSectionLock(const CCriticalSectionLock&) = delete;
    CCriticalSectionLock& operator=(const CCriticalSectionLock&) = delete;

private:
    CRITICAL_SECTION& m_section;
};

inline LONG InterlockedIncrement(volatile LONG* value) { return __atomic_add_fetch(value, 1, __ATOMIC_SEQ_CST); }
inline LONG InterlockedDecrement(volatile LONG* value) { return __atomic_sub_fetch(value, 1, __ATOMIC_SEQ_CST); }
inline LONG InterlockedExchange(volatile LONG* value, LONG with) {
    return __atomic_exchange_n(value, with, __ATOMIC_SEQ_CST);
}
