#include "control/Standalone.h"

#include "core/Makers.h"
#include "core/ThreadServices.h"
#include "core/ThreadState.h"
#include "document/DocumentHolder.h"
#include "frame/MainFrame.h"
#include "libs/foundation/ResourceLibrary.h"
#include "libs/support/FilePath.h"
#include "platform/display/Display.h"
#include "platform/kernel/Modules.h"
#include "view/ViewState.h"

namespace {

constexpr DWORD kLongestWait = 120000;  // for a picture, in milliseconds

void FillMakers() {
    CMakers& makers = GetMakers();
    makers.makeFrame = CMainFrame::Make;
    makers.makeDocumentHolder = [] { return new CDocumentHolder; };
    makers.destroyDocumentHolder = [](CDocumentHolder* holder) { delete holder; };
}

// Serves one message if there is one.
bool ServeMessage(CMainFrame& frame, MSG* message) {
    if (!PeekMessageW(message, nullptr, 0, 0, PM_REMOVE))
        return false;
    if (message->message != WM_QUIT && !frame.FilterMessage(message)) {
        TranslateMessage(message);
        DispatchMessageW(message);
    }
    return true;
}

bool TakePicture(CMainFrame& frame, const CTextString& path) {
    const ULONGLONG start = GetTickCount64();
    int quiet = 0;
    for (MSG message; quiet < 40 && GetTickCount64() - start < kLongestWait;) {
        while (ServeMessage(frame, &message)) {
        }
        const CModelViewHost* const view = frame.GetActiveViewState();
        const bool isReady = !view || !view->GetDocumentLocked()->m_isBusy;
        quiet = isReady ? quiet + 1 : 0;
        Sleep(10);
    }
    return SaveWindowPicture(frame.GetWindow(), path.GetString());
}

}  // namespace

int RunStandaloneViewer(const CStandaloneOptions& options) {
    const HINSTANCE library = LoadLibraryExW((GetBaseDirectory() + L"viewer.res").GetText(), nullptr, LOAD_LIBRARY_AS_DATAFILE);
    ExchangeResourceLibrary(library);
    FillMakers();
    int status = 0;
    {
        CThreadServices services;
        services.ConstructCoreObjects(false, false, false);
        auto& frame = static_cast<CMainFrame&>(*services.GetThreadState());
        if (!frame.CreateFrameWindow(nullptr))
            return 1;
        if (!options.path.IsEmpty())
            frame.OpenDocument(options.path);
        if (!options.picture.IsEmpty()) {
            status = TakePicture(frame, options.picture) ? 0 : 1;
        } else {
            for (MSG message; GetMessageW(&message, nullptr, 0, 0);) {
                if (!frame.FilterMessage(&message)) {
                    TranslateMessage(&message);
                    DispatchMessageW(&message);
                }
                frame.OnIdle();
            }
        }
        services.DestroyServices();
    }
    ExchangeResourceLibrary(nullptr);
    FreeLibrary(library);
    return status;
}

int RunStandaloneViewer(const wchar_t* path) {
    CStandaloneOptions options;
    options.path = path;
    return RunStandaloneViewer(options);
}
