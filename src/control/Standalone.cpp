#include "control/Standalone.h"

#include "control/ViewerThread.h"
#include "core/ModelViewHost.h"
#include "frame/MainFrame.h"
#include "platform/display/Display.h"

namespace {

constexpr int kRestTime = 400, kLongestWait = 120000;  // milliseconds

// When the document is there and nothing has happened for a while.
bool TakePicture(CViewerThread& viewer, const CTextString& path) {
    constexpr int kStep = 10;
    int rest = 0;
    for (int time = 0; rest < kRestTime && time < kLongestWait; time += kStep) {
        if (!viewer.ServeMessages())
            return false;
        const CModelViewHost* const view = viewer.GetFrame().GetActiveViewState();
        rest = view && view->GetDocumentLocked()->m_isBusy ? 0 : rest + kStep;
        Sleep(kStep);
    }
    return SaveWindowPicture(viewer.GetFrame().GetWindow(), path.GetString());
}

}  // namespace

int RunStandaloneViewer(const CStandaloneOptions& options) {
    CViewerThread viewer;
    if (!viewer.IsValid())
        return 1;
    if (!options.path.IsEmpty())
        viewer.GetFrame().OpenDocument(options.path);
    if (!options.picture.IsEmpty())
        return TakePicture(viewer, options.picture) ? 0 : 1;
    return viewer.Run();
}

int RunStandaloneViewer(const wchar_t* path) {
    CStandaloneOptions options;
    options.path = path;
    return RunStandaloneViewer(options);
}
