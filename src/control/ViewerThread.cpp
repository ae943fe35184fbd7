/*
 * Sets up all that a viewer needs on the current thread and pumps its messages. The constructor
 * prepares the process once, then builds the thread's services and the frame window. After that
 * the caller either stays in Run or calls ServeMessages again and again between its own steps;
 * both pass messages through Dispatch.
 */
#include "control/ViewerThread.h"

#include <mutex>

#include "core/Makers.h"
#include "dialogs/AboutBox.h"
#include "dialogs/OptionsSheet.h"
#include "document/DocumentHolder.h"
#include "frame/MainFrame.h"
#include "libs/foundation/ResourceLibrary.h"
#include "libs/support/FilePath.h"
#include "panes/SidePane.h"
#include "platform/kernel/Kernel.h"
#include "platform/kernel/Modules.h"

namespace {

constexpr ULONGLONG kLongestService = 100;  // milliseconds

// Once in the process; the library stays, since windows of any thread may still use it.
void PrepareModule() {
    static std::once_flag once;
    std::call_once(once, [] {
        // These functions must be in place before ConstructCoreObjects, as core code makes frames,
        // documents and panes through them.
        CMakers& makers = GetMakers();
        makers.makeFrame = CMainFrame::Make;
        makers.makeDocumentHolder = [] { return new CDocumentHolder; };
        makers.makeSidePane = MakeSidePane;
        makers.showOptions = ShowOptions;
        makers.showAbout = ShowAboutBox;
        makers.destroyDocumentHolder = [](CDocumentHolder* holder) { delete holder; };
        const CTextString path = GetBaseDirectory() + L"viewer.res";
        // Loaded as data: its resources can be read, but none of its code runs.
        ExchangeResourceLibrary(LoadLibraryExW(path.GetText(), nullptr, LOAD_LIBRARY_AS_DATAFILE));
    });
}

}  // namespace

CViewerThread::CViewerThread(HWND parent, DWORD flags) {
    PrepareModule();
    m_services.ConstructCoreObjects(false, false, false);
    // The test for a thread state comes first because GetFrame dereferences it unchecked.
    m_isValid = m_services.GetThreadState() && GetFrame().CreateFrameWindow(parent, flags);
}

CMainFrame& CViewerThread::GetFrame() const { return static_cast<CMainFrame&>(*m_services.GetThreadState()); }

void CViewerThread::Dispatch(MSG* message) {
    // A message the frame has taken goes no further, or it would be handled twice.
    if (GetFrame().FilterMessage(message))
        return;
    TranslateMessage(message);
    DispatchMessageW(message);
}

int CViewerThread::Run() {
    MSG message;
    // GetMessageW answers 0 for WM_QUIT, whose wParam is the exit status.
    while (GetMessageW(&message, nullptr, 0, 0)) {
        Dispatch(&message);
        GetFrame().OnIdle();
    }
    return static_cast<int>(message.wParam);
}

bool CViewerThread::ServeMessages() {
    // Timers of something that moves may always be due again.
    const ULONGLONG end = GetTickCount64() + kLongestService;
    // Dispatch is the loop's step, so it runs after the test for WM_QUIT. Time is checked between
    // messages only: one slow handler can exceed the 100 ms.
    for (MSG message; GetTickCount64() < end && PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE); Dispatch(&message))
        if (message.message == WM_QUIT)
            return false;
    GetFrame().OnIdle();
    return true;
}
