/*
 * Runs the viewer as a program, in one of two ways. Without a picture path it opens the document,
 * if there is one, and stays in the message loop until the thread is told to end. With a picture
 * path it serves messages in short rounds until the document has come to rest, saves the window,
 * prints the texts of message boxes and ends.
 */
#include "control/Standalone.h"

#include <cstdio>

#include "control/ViewerThread.h"
#include "core/ModelViewHost.h"
#include "frame/MainFrame.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/display/Display.h"

namespace {

constexpr int kRestTime = 400, kLongestWait = 120000;  // milliseconds

// When the document is there and nothing has happened for a while.
bool TakePicture(CViewerThread& viewer, const CTextString& path) {
    constexpr int kStep = 10;
    int rest = 0;
    // Needs 40 quiet rounds of 10 ms in a row, since one busy round sets rest back to 0. Only the
    // sleeps are counted in time, so serving messages makes the real limit longer. At the limit
    // the picture is taken all the same.
    for (int time = 0; rest < kRestTime && time < kLongestWait; time += kStep) {
        if (!viewer.ServeMessages())
            return false;
        // Asked anew in each round, because the messages just served may have changed the active
        // view. Having no view counts as rest, so a start without a document ends too.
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
    // Nobody is there to read a message while a picture is taken: it is printed.
    const bool isAlone = !options.picture.IsEmpty();
    // Must come before OpenDocument, so that a message box raised while opening is already
    // answered.
    if (isAlone)
        AnswerMessageBox(L"", IDOK);
    if (!options.path.IsEmpty())
        viewer.GetFrame().OpenDocument(options.path);
    if (!isAlone)
        return viewer.Run();
    const bool isTaken = TakePicture(viewer, options.picture);
    const std::vector<std::wstring> messages = TakeMessageBoxTexts();
    for (const std::wstring& message : messages)
        std::fprintf(stderr, "%s\n", CTextString(message).GetNarrowText());
    ClearMessageBoxAnswers();
    // A saved picture is not enough: one message makes the status 1.
    return isTaken && messages.empty() ? 0 : 1;
}

int RunStandaloneViewer(const wchar_t* path) {
    CStandaloneOptions options;
    options.path = path;
    return RunStandaloneViewer(options);
}
