// A viewer on the thread that makes it: services, frame, and the loop that serves them.
#pragma once

#include "core/ThreadServices.h"
#include "platform/user/User.h"

class CMainFrame;

class CViewerThread {
public:
    // parent: the window of a host program, or null. flags: STATE_ bits. Without a frame the viewer is not valid.
    explicit CViewerThread(HWND parent = nullptr, DWORD flags = 0);
    ~CViewerThread() { m_services.DestroyServices(); }
    CViewerThread(const CViewerThread&) = delete;
    CViewerThread& operator=(const CViewerThread&) = delete;

    bool IsValid() const { return m_isValid; }
    CMainFrame& GetFrame() const;
    // Until the thread is told to end; answers its exit status.
    int Run();
    // What waits, for a short while at most. False when the thread is told to end.
    bool ServeMessages();

private:
    void Dispatch(MSG* message);

    CThreadServices m_services;
    bool m_isValid = false;
};
