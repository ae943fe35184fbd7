/*
 * Keeps one table for the process that pairs thread ids with service objects, and answers lookups
 * from it. Register and Unregister touch the calling thread's entries, while lookups take the id
 * of whichever thread is meant. The accessors by thread id hand a getter to Get, which searches
 * and calls it under a single lock. The table holds bare pointers and deletes none of them, so
 * services must be unregistered before they are destroyed.
 */
#include "core/ViewerModule.h"

#include <algorithm>

#include "core/ThreadServices.h"
#include "core/ThreadState.h"

CViewerModule::CViewerModule() { InitializeCriticalSection(&m_lock); }

CViewerModule::~CViewerModule() { DeleteCriticalSection(&m_lock); }

// Built by the first call; C++ makes other threads that arrive meanwhile wait until the
// constructor, and with it the lock, is ready.
CViewerModule& GetViewerModule() {
    static CViewerModule module;
    return module;
}

bool CViewerModule::Register(CThreadServices* services) {
    const CLock lock(m_lock);
    // Appended without a search for an earlier entry, so a second registration stays behind the
    // first until that one is removed.
    m_entries.push_back({GetCurrentThreadId(), services});
    return true;
}

bool CViewerModule::Unregister(const CThreadServices* services) {
    const CLock lock(m_lock);
    const DWORD threadId = GetCurrentThreadId();
    const auto found = std::find_if(m_entries.begin(), m_entries.end(), [&](const CEntry& entry) {
        // With null services the thread id alone decides. If thread 7 registered A and then B,
        // Unregister() removes A and B answers from then on, while Unregister(B) leaves A
        // answering.
        return entry.threadId == threadId && (!services || entry.services == services);
    });
    if (found == m_entries.end())
        return false;
    m_entries.erase(found);
    return true;
}

// The lock is released before the caller uses the pointer, unlike in Get, where the getter still
// runs under it.
CThreadServices* CViewerModule::Lookup(DWORD threadId) const {
    const CLock lock(m_lock);
    return Find(threadId);
}

BOOL RegisterThreadEntry(CThreadServices* services) { return GetViewerModule().Register(services); }
BOOL UnregisterThreadEntry() { return GetViewerModule().Unregister(); }
CThreadServices* LookupThreadServices(DWORD threadId) { return GetViewerModule().Lookup(threadId); }

CThreadState* GetThreadStateById(DWORD threadId) {
    return GetViewerModule().Get(threadId, &CThreadServices::GetThreadState);
}
CEventHub* GetEventHub(DWORD threadId) { return GetViewerModule().Get(threadId, &CThreadServices::GetEventHub); }
CCommandProcessor* GetCommandProcessor(DWORD threadId) {
    return GetViewerModule().Get(threadId, &CThreadServices::GetCommandProcessor);
}
CViewerContext* GetViewerContext(DWORD threadId) {
    return GetViewerModule().Get(threadId, &CThreadServices::GetViewerContext);
}
CUsageRecorder* GetUsageRecorder(DWORD threadId) {
    return GetViewerModule().Get(threadId, &CThreadServices::GetUsageRecorder);
}
CFileTypeRegistry* GetFileTypeRegistry(DWORD threadId) {
    return GetViewerModule().Get(threadId, &CThreadServices::GetFileTypeRegistry);
}
CPluginManager* GetAddInManager(DWORD threadId) {
    return GetViewerModule().Get(threadId, &CThreadServices::GetPluginManager);
}
CTransitionService* GetTransitionService(DWORD threadId) {
    return GetViewerModule().Get(threadId, &CThreadServices::GetTransitionService);
}

CThreadState* GetThreadState() { return GetThreadStateById(GetCurrentThreadId()); }
CViewerContext* GetViewerContext() { return GetViewerContext(GetCurrentThreadId()); }
COptions* GetOptions() {
    const CThreadState* state = GetThreadState();
    return state ? state->GetOptions() : nullptr;
}
