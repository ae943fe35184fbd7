// The module object, and the registry in which every thread finds its services. Callers ask with their own thread id
// at each use and keep nothing. A thread that no viewer has registered gets null from every function here.
#pragma once

#include <vector>

#include "platform/kernel/Kernel.h"

class CCommandProcessor;
class CEventHub;
class CFileTypeRegistry;
class COptions;
class CPluginManager;
class CThreadServices;
class CThreadState;
class CTransitionService;
class CUsageRecorder;
class CViewerContext;

class CViewerModule {
public:
    CViewerModule();
    ~CViewerModule();
    CViewerModule(const CViewerModule&) = delete;
    CViewerModule& operator=(const CViewerModule&) = delete;

    // For the calling thread. A thread may be registered twice; the first entry answers.
    bool Register(CThreadServices* services);
    // Takes away the calling thread's first entry, or the one that holds the given services.
    bool Unregister(const CThreadServices* services = nullptr);
    CThreadServices* Lookup(DWORD threadId) const;

    // The result of a getter of the thread's services. Runs under the registry's lock, so the getter may ask the
    // registry again, but never wait for another thread.
    template <class Service>
    Service* Get(DWORD threadId, Service* (CThreadServices::*getter)() const) const {
        const CLock lock(m_lock);
        CThreadServices* services = Find(threadId);
        return services ? (services->*getter)() : nullptr;
    }

private:
    struct CEntry {
        DWORD threadId;
        CThreadServices* services;
    };
    struct CLock {
        explicit CLock(CRITICAL_SECTION& section) : section(section) { EnterCriticalSection(&section); }
        ~CLock() { LeaveCriticalSection(&section); }
        CRITICAL_SECTION& section;
    };
    CThreadServices* Find(DWORD threadId) const {
        for (const CEntry& entry : m_entries)
            if (entry.threadId == threadId)
                return entry.services;
        return nullptr;
    }

    std::vector<CEntry> m_entries;
    mutable CRITICAL_SECTION m_lock;
};

// One in the process, from the loading of the module to its unloading.
CViewerModule& GetViewerModule();

BOOL RegisterThreadEntry(CThreadServices* services);
BOOL UnregisterThreadEntry();
CThreadServices* LookupThreadServices(DWORD threadId);

CThreadState* GetThreadStateById(DWORD threadId);
CEventHub* GetEventHub(DWORD threadId);
CCommandProcessor* GetCommandProcessor(DWORD threadId);
CViewerContext* GetViewerContext(DWORD threadId);
CUsageRecorder* GetUsageRecorder(DWORD threadId);
CFileTypeRegistry* GetFileTypeRegistry(DWORD threadId);
CPluginManager* GetAddInManager(DWORD threadId);
CTransitionService* GetTransitionService(DWORD threadId);

// For the calling thread.
CThreadState* GetThreadState();
CViewerContext* GetViewerContext();
COptions* GetOptions();
