// A viewer inside a window of a host program. The host's thread calls it; the frame and all below it live on a thread of
// their own, so that neither waits for the other's work.
#pragma once

#include <atomic>

#include "core/StateFlags.h"
#include "libs/foundation/TextString.h"
#include "platform/kernel/Kernel.h"

class CHostNotifier;

class CViewerHost {
public:
    // notifier hears what happens in the viewer, on the viewer's thread; null for nobody.
    explicit CViewerHost(CHostNotifier* notifier = nullptr);
    ~CViewerHost();
    CViewerHost(const CViewerHost&) = delete;
    CViewerHost& operator=(const CViewerHost&) = delete;

    // STATE_ bits. Those for bars count for the next start.
    void SetOptions(DWORD bits);
    DWORD GetOptions() const { return m_options; }

    // Starts the viewer in a window. False when it could not be started.
    bool Start(HWND window);
    // The window has another size.
    void OnSize() const;
    // Ends the viewer and waits until it is gone. May be called inside one of its events; then it does not wait.
    void Shutdown();

    // False when there is no viewer, or when it ends.
    bool WaitForFrame(bool noWait = false) const;
    // A document is shown and nothing is being loaded.
    bool IsViewerWindowReady(bool noWait = false) const;
    HWND GetFrameWindow() const { return m_frameWindow; }

    // Held while an event is told to the host.
    class CEventScope {
    public:
        explicit CEventScope(CViewerHost& host) : m_host(host) { ++m_host.m_firingEvent; }
        ~CEventScope() { --m_host.m_firingEvent; }

    private:
        CViewerHost& m_host;
    };

    bool OpenDocument(const CTextString& path);
    const CTextString& GetDocumentPath() const { return m_currentPath; }

private:
    static DWORD WINAPI ViewerUiThreadProc(void* self);
    void RunViewer();

    CHostNotifier* m_notifier;
    HWND m_window = nullptr;
    std::atomic<HWND> m_frameWindow{nullptr};
    HANDLE m_viewerThread = nullptr;
    DWORD m_viewerThreadId = 0;
    HANDLE m_frameReady, m_stopRequested;
    std::atomic<DWORD> m_options{STATE_BARS};
    std::atomic<bool> m_shutDown{false};
    std::atomic<int> m_firingEvent{0};  // events nest
    CTextString m_currentPath;
};
