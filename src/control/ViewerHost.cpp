/*
 * Keeps a viewer on a thread of its own and lets the host's thread steer it by window messages.
 * Start creates the thread, RunViewer builds the frame there and runs its loop, and Shutdown ends
 * it. Two events join the threads: m_frameReady says that the attempt to make the frame is over,
 * m_stopRequested that the viewer is ending or gone.
 */
#include "control/ViewerHost.h"

#include <memory>

#include "control/ViewerThread.h"
#include "core/FrameMessages.h"
#include "core/HostNotifier.h"
#include "core/OpenRequest.h"
#include "core/ThreadWait.h"
#include "frame/MainFrame.h"
#include "platform/user/User.h"

// Both events are reset by hand, so a wait does not use them up and WaitForFrame can test them
// again.
CViewerHost::CViewerHost(CHostNotifier* notifier)
    : m_notifier(notifier), m_frameReady(CreateEventW(nullptr, TRUE, FALSE, nullptr)), m_stopRequested(CreateEventW(nullptr, TRUE, FALSE, nullptr)) {}

CViewerHost::~CViewerHost() {
    Shutdown();
    CloseHandle(m_frameReady);
    CloseHandle(m_stopRequested);
}

void CViewerHost::SetOptions(DWORD bits) {
    // Stored first, for a viewer that starts later. A running frame gets the bits by SendMessageW,
    // which returns when the frame's thread has handled them.
    m_options = bits;
    if (const HWND frame = m_frameWindow)
        SendMessageW(frame, FRM_SET_STATE_FLAGS, 0, static_cast<LPARAM>(bits));
}

bool CViewerHost::Start(HWND window) {
    // While the handle is kept, a second call ignores its window and answers true. A viewer that
    // ended by itself keeps its handle until Shutdown, so call that before starting again.
    if (m_viewerThread || (m_options & STATE_NO_VIEWER))
        return m_viewerThread != nullptr;
    m_window = window;
    // Signals left from an earlier run must be gone before the new thread can look at or set them.
    ResetEvent(m_stopRequested);
    ResetEvent(m_frameReady);
    m_shutDown = false;
    m_viewerThread = CreateThread(nullptr, 0, ViewerUiThreadProc, this, 0, &m_viewerThreadId);
    return m_viewerThread != nullptr;
}

DWORD WINAPI CViewerHost::ViewerUiThreadProc(void* self) {
    static_cast<CViewerHost*>(self)->RunViewer();
    return 0;
}

void CViewerHost::RunViewer() {
    CViewerThread viewer(m_window, m_options);
    if (viewer.IsValid()) {
        viewer.GetFrame().SetHostNotifier(m_notifier);
        m_frameWindow = viewer.GetFrame().GetWindow();
    }
    // Set after a failure too, or those who wait for the frame would not wake.
    SetEvent(m_frameReady);
    // Shutdown may have been asked for while the frame was being made.
    if (viewer.IsValid() && !m_shutDown)
        viewer.Run();
    m_frameWindow = nullptr;
    m_shutDown = true;
    SetEvent(m_stopRequested);
}

void CViewerHost::OnSize() const {
    RECT client;
    if (const HWND frame = m_frameWindow; frame && GetClientRect(m_window, &client))
        SetWindowPos(frame, nullptr, 0, 0, client.right, client.bottom, SWP_NOZORDER | SWP_NOACTIVATE);
}

void CViewerHost::Shutdown() {
    m_shutDown = true;
    SetEvent(m_stopRequested);
    // A thread that waited here for its own end would wait forever.
    if (!m_viewerThread || GetCurrentThreadId() == m_viewerThreadId)
        return;
    // The thread may have ended by itself, when the person closed the frame.
    if (m_firingEvent == 0)
        WaitWithMessageLoop({m_frameReady, m_viewerThread});
    if (const HWND frame = m_frameWindow)
        PostMessageW(frame, WM_CLOSE, 0, 0);
    // Ends the loop even if WM_CLOSE does not; the 2 becomes the result of Run, which RunViewer
    // ignores.
    PostThreadMessageW(m_viewerThreadId, WM_QUIT, 2, 0);
    if (m_firingEvent > 0)
        return;  // the viewer waits for this call; the next one, at the latest that of the destructor, sees it end
    // Messages are served meanwhile, since closing a child window can send some to the host's
    // thread. Clearing the handle afterwards lets Start work again.
    WaitWithMessageLoop({m_viewerThread});
    CloseHandle(m_viewerThread);
    m_viewerThread = nullptr;
}

bool CViewerHost::WaitForFrame(bool noWait) const {
    if (!m_viewerThread)
        return false;
    if (!noWait)
        WaitWithMessageLoop({m_frameReady, m_stopRequested});
    // Zero timeouts only look at the events. After the viewer has ended both are set, so the
    // answer is false.
    return WaitForSingleObject(m_frameReady, 0) == WAIT_OBJECT_0 && WaitForSingleObject(m_stopRequested, 0) != WAIT_OBJECT_0;
}

bool CViewerHost::IsViewerWindowReady(bool noWait) const {
    int32_t state = 0;
    if (WaitForFrame(noWait))
        SendMessageW(m_frameWindow, FRM_QUERY_DOCUMENT_STATE, 0, reinterpret_cast<LPARAM>(&state));
    return state > 1;
}

bool CViewerHost::OpenDocument(const CTextString& path) {
    if (path.IsEmpty() || !WaitForFrame())
        return false;
    auto request = std::make_unique<CDocumentOpenRequest>();
    request->m_path = path;
    if (!PostMessageW(m_frameWindow, FRM_OPEN_DOCUMENT, reinterpret_cast<WPARAM>(request.get()), 0))
        return false;
    // The posted message now carries the request, so it must not be freed here; after a failed
    // post unique_ptr frees it. The path is kept once the request is posted, before the document
    // is known to open.
    request.release();
    m_currentPath = path;
    return true;
}
