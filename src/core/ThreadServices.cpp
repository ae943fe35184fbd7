/*
 * Fills, swaps and empties the set of objects that one thread's viewer works with.
 * ConstructCoreObjects runs in an order that lets the new frame be handed the hub and the
 * processor, and DestroyServices takes the frame away first. Between the two, the Replace methods
 * exchange single slots. The getters give out raw pointers, so one fetched before an exchange or
 * the teardown dangles afterwards.
 */
#include "core/ThreadServices.h"

#include "core/Command.h"
#include "core/EventHub.h"
#include "core/FileTypeRegistry.h"
#include "core/Makers.h"
#include "core/PluginManager.h"
#include "core/SceneContext.h"
#include "core/ThreadState.h"
#include "core/UsageRecorder.h"
#include "core/ViewerModule.h"
#include "platform/user/User.h"

CThreadServices::CThreadServices() = default;
CThreadServices::~CThreadServices() = default;

void CThreadServices::ConstructCoreObjects(bool flagA, bool flagB, bool flagC, CThreadState* existing) {
    if (existing && !m_threadState)
        m_threadState = existing;
    // A failed registration leaves the flag false, so the next call tries again and
    // DestroyServices does not unregister.
    if (!m_threadState && !m_registered)
        m_registered = GetViewerModule().Register(this);
    if (!m_plugins)
        m_plugins = std::make_unique<CPluginManager>(flagA, flagB, flagC);
    if (!m_eventHub)
        m_eventHub = std::make_unique<CEventHub>();
    if (!m_commandProcessor)
        m_commandProcessor = std::make_unique<CCommandProcessor>();
    if (!m_fileTypes)
        m_fileTypes = std::make_unique<CFileTypeRegistry>();
    if (!m_usageRecorder)
        m_usageRecorder = std::make_unique<CUsageRecorder>();
    if (!m_viewerContext)
        m_viewerContext = std::make_unique<CSceneContext>();
    if (!m_threadState && GetMakers().makeFrame) {
        // m_mainFrame owns the frame and m_threadState only borrows it; a thread state passed in
        // by the caller is therefore not deleted here.
        m_mainFrame.reset(GetMakers().makeFrame(m_eventHub.get(), m_commandProcessor.get()));
        m_threadState = m_mainFrame.get();
    }
    if (!m_transition)
        m_transition = std::make_unique<CTransitionService>();
}

// The context goes before the entry in the registry, so that nobody finds a dead one; hub and processor go after it,
// since the frame and the context may still use them in their destructors.
void CThreadServices::DestroyServices() {
    if (m_mainFrame) {
        // DestroyWindow sends its messages before it returns, so the frame and m_threadState must
        // still be there for the handlers.
        if (const HWND window = m_mainFrame->GetWindowHandle(); IsWindow(window))
            DestroyWindow(window);
        m_threadState = nullptr;
        m_mainFrame.reset();
    }
    m_transition.reset();
    m_plugins.reset();
    m_usageRecorder.reset();
    m_viewerContext.reset();
    if (m_registered)
        GetViewerModule().Unregister(this);
    m_registered = false;
    m_commandProcessor.reset();
    m_eventHub.reset();
    m_fileTypes.reset();
}

void CThreadServices::ReplaceViewerContext(std::unique_ptr<CViewerContext> context) {
    if (context == m_viewerContext)
        return;
    // Must come before the move below, which deletes the old context and its m_carried.
    if (context && m_viewerContext)
        context->m_carried = m_viewerContext->m_carried;
    m_viewerContext = std::move(context);
}

void CThreadServices::ReplaceUsageRecorder(std::unique_ptr<CUsageRecorder> recorder) {
    m_usageRecorder = std::move(recorder);
}
