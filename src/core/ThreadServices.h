// The services of one viewer thread: built on that thread before any window exists, shared with the viewer's workers
// through the registry, and taken down on the same thread after its message loop, when the workers have ended.
#pragma once

#include <memory>
#include <vector>

class CCommandProcessor;
class CDocumentHolder;
class CEventHub;
class CFileTypeRegistry;
class CPluginManager;
class CThreadState;
class CTransitionService;
class CUsageRecorder;
class CViewerContext;

class CThreadServices {
public:
    CThreadServices();
    virtual ~CThreadServices();
    CThreadServices(const CThreadServices&) = delete;
    CThreadServices& operator=(const CThreadServices&) = delete;

    virtual CThreadState* GetThreadState() const { return m_threadState; }
    virtual CEventHub* GetEventHub() const { return m_eventHub.get(); }
    virtual CCommandProcessor* GetCommandProcessor() const { return m_commandProcessor.get(); }
    virtual CUsageRecorder* GetUsageRecorder() const { return m_usageRecorder.get(); }
    virtual CViewerContext* GetViewerContext() const { return m_viewerContext.get(); }
    virtual CFileTypeRegistry* GetFileTypeRegistry() const { return m_fileTypes.get(); }
    virtual CPluginManager* GetPluginManager() const { return m_plugins.get(); }
    virtual CTransitionService* GetTransitionService() const { return m_transition.get(); }

    // Makes what does not exist yet, so a second call completes a set that was built in part. With a thread state
    // given, that one is used and no frame is made.
    void ConstructCoreObjects(bool flagA, bool flagB, bool flagC, CThreadState* existing = nullptr);
    void DestroyServices();

    // The new context takes over what the old one carries; the old one is deleted.
    void ReplaceViewerContext(std::unique_ptr<CViewerContext> context);
    void ReplaceUsageRecorder(std::unique_ptr<CUsageRecorder> recorder);

    std::vector<CDocumentHolder*> m_documents;  // open ones, the active last; kept by CAppObject

private:
    CThreadState* m_threadState = nullptr;
    std::unique_ptr<CThreadState> m_mainFrame;
    bool m_registered = false;
    std::unique_ptr<CEventHub> m_eventHub;
    std::unique_ptr<CCommandProcessor> m_commandProcessor;
    std::unique_ptr<CFileTypeRegistry> m_fileTypes;
    std::unique_ptr<CUsageRecorder> m_usageRecorder;
    std::unique_ptr<CViewerContext> m_viewerContext;
    std::unique_ptr<CPluginManager> m_plugins;
    std::unique_ptr<CTransitionService> m_transition;
};
