// Viewers inside windows of a host program.
#include <gtest/gtest.h>

#include <random>

#include "control/ViewerHost.h"
#include "core/ViewerModule.h"
#include "frame/Viewer.h"
#include "platform/user/User.h"

TEST(Host, ShowsADocumentInsideItsWindow) {
    const HWND window = MakeHostWindow();
    {
        CViewerHost host;
        ASSERT_TRUE(host.Start(window));
        ASSERT_TRUE(host.OpenDocument(FromUtf8(GetSample("assembly.vd2").string())));
        // The viewer starts in a thread of its own, as the check of thread ids below shows, so the
        // host goes on serving its messages while it waits, for 1000 rounds at most.
        for (int i = 0; i < 1000 && !host.IsViewerWindowReady(); ++i)
            Serve(10);
        EXPECT_TRUE(host.IsViewerWindowReady());
        EXPECT_TRUE(IsChild(window, host.GetFrameWindow()));
        EXPECT_NE(GetWindowThreadProcessId(host.GetFrameWindow(), nullptr), GetCurrentThreadId());
        SetWindowPos(window, nullptr, 0, 0, 900, 600, SWP_NOMOVE | SWP_NOZORDER);
        // The host has to pass on its new size itself; the frame must fit as soon as this returns.
        host.OnSize();
        RECT outer, inner;
        GetClientRect(window, &outer);
        GetClientRect(host.GetFrameWindow(), &inner);
        // Client areas start at 0, 0, so right and bottom are width and height.
        EXPECT_EQ(outer.right, inner.right);
        EXPECT_EQ(outer.bottom, inner.bottom);
        Serve(300);
        // Saves a picture to look at if the variable names a file.
        if (const char* const picture = getenv("HOST_PICTURE"))
            SaveWindowPicture(window, FromUtf8(picture));
    }
    // Ending the host must have taken its frame out of the window.
    EXPECT_EQ(GetWindow(window, GW_CHILD), nullptr);
    DestroyWindow(window);
}

TEST(Host, MayEndAtAnyMoment) {
    constexpr int kRounds = 30;
    // A fixed seed, though the moments still vary with the threads.
    std::mt19937 random(7);
    const HWND windows[2] = {MakeHostWindow(), MakeHostWindow()};
    for (int round = 0; round < kRounds; ++round) {
        // Both hosts end with each round, whatever their viewers are doing, while the two windows
        // serve all rounds.
        CViewerHost hosts[2];
        for (int i = 0; i < 2; ++i) {
            ASSERT_TRUE(hosts[i].Start(windows[i]));
            if (random() % 3)
                hosts[i].OpenDocument(FromUtf8(GetSample("assembly.vd2").string()));
        }
        Serve(static_cast<int>(random() % 40));
        // Sometimes the person closes the frame first.
        if (const HWND frame = hosts[0].GetFrameWindow(); frame && random() % 2)
            PostMessageW(frame, WM_CLOSE, 0, 0);
    }
    for (const HWND window : windows) {
        EXPECT_EQ(GetWindow(window, GW_CHILD), nullptr);
        DestroyWindow(window);
    }
}

TEST(Host, AnswersWithoutAViewer) {
    CViewerHost host;
    // Nothing was started, so this has to answer and not wait.
    EXPECT_FALSE(host.WaitForFrame());
    EXPECT_FALSE(host.IsViewerWindowReady());
    EXPECT_FALSE(host.OpenDocument(L"a.stl"));
    host.SetOptions(STATE_NO_VIEWER);
    EXPECT_FALSE(host.Start(nullptr));
}
