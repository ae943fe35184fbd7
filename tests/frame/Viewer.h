// The whole viewer in memory, used as a person uses it: with the mouse, the keys and its dialogs.
#pragma once

#include <gtest/gtest.h>

#include <unistd.h>

#include <filesystem>

#include "control/ViewerThread.h"
#include "core/Makers.h"
#include "document/DocumentHolder.h"
#include "frame/DocumentWindow.h"
#include "frame/MainFrame.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/display/Display.h"
#include "platform/kernel/Utf8.h"
#include "platform/user/DisplaySource.h"
#include "view/DocumentView.h"
#include "view/ViewObject.h"
#include "view/ViewState.h"
#include "view/ViewToolStack.h"

inline std::filesystem::path GetSample(const char* name) {
    return std::filesystem::path(VIEWER_BINARY_DIR) / "bin/samples" / name;
}

// Nothing of what a test does stays with the person who runs it. Set before anything asks for it.
inline const std::filesystem::path kRegistry = [] {
    // An inline variable exists once in the program, however many tests include this header, so
    // they share one folder, named after the process.
    const std::filesystem::path path = std::filesystem::temp_directory_path() / ("viewer-registry-" + std::to_string(getpid()));
    setenv("VIEWER_REGISTRY", path.c_str(), 1);
    std::atexit([] { std::filesystem::remove_all(kRegistry); });
    return path;
}();

// Runs the viewer without a message loop of its own: nothing moves until a helper calls
// ServeMessages, so a test sees each state it has led to. Helpers that end with Settle return when
// the viewer has come to rest.
class ViewerTest : public testing::Test {
protected:
    void SetUp() override {
        m_folder = std::filesystem::temp_directory_path() / ("viewer-test-" + std::to_string(getpid()));
        std::filesystem::create_directories(m_folder);
        m_viewer = std::make_unique<CViewerThread>();
        ASSERT_TRUE(m_viewer->IsValid());
        // The result is dropped, so that a test sees only texts of its own.
        TakeMessageBoxTexts();
    }
    void TearDown() override {
        // The viewer ends before its folder is removed, as it may still use files there.
        m_viewer.reset();
        std::filesystem::remove_all(m_folder);
        // A test that leaves prepared answers behind fails here.
        EXPECT_EQ(ClearMessageBoxAnswers(), 0);
    }

    CMainFrame& Frame() { return m_viewer->GetFrame(); }
    CDocumentWindow* Document() { return static_cast<CDocumentWindow*>(Frame().GetActiveDocumentWindow()); }
    // Needs an open document, which is why Settle asks for Document() first.
    CViewObject& View() { return *Document()->GetView()->GetViewObject(); }
    CViewCamera Camera() {
        CViewCamera camera;
        View().GetViewState()->GetCamera(&camera);
        return camera;
    }
    // Until documents are there and pictures drawn.
    void Settle() {
        // Wants three quiet rounds in a row. A round with a file still loading or a camera still
        // flying sets rest to -1, and the loop counts from 0 again. There is no time limit.
        for (int rest = 0; rest < 3; ++rest) {
            m_viewer->ServeMessages();
            if ((Document() && Document()->GetFile().IsRunning()) || (Document() && View().GetViewState()->IsFlying()))
                rest = -1;
            Sleep(2);
        }
    }
    bool Open(const std::filesystem::path& path) {
        // Tells only whether opening began well; loading may go on until Settle returns.
        const bool result = Frame().OpenDocument(FromUtf8(path.string()));
        Settle();
        return result;
    }
    void Command(UINT command) {
        SendMessageW(Frame().GetWindow(), WM_COMMAND, command, 0);
        Settle();
    }
    // Shares of the view's width and height.
    POINT At(double x, double y) {
        RECT client;
        GetClientRect(Document()->GetView()->GetWindow(), &client);
        // In a view of 800 by 600, At(0.5, 0.25) is 400, 150, then moved to screen coordinates,
        // which the pointer functions take.
        POINT point{static_cast<LONG>(client.right * x), static_cast<LONG>(client.bottom * y)};
        ClientToScreen(Document()->GetView()->GetWindow(), &point);
        return point;
    }
    void Drag(EPointerButton button, POINT from, POINT to) {
        const HWND top = Frame().GetWindow();
        // The pointer arrives before the button goes down, and messages are served after each
        // step, so the viewer sees a path and not one jump.
        FeedPointerMove(top, from);
        m_viewer->ServeMessages();
        FeedPointerButton(top, from, button, true);
        constexpr int kSteps = 8;
        for (int i = 1; i <= kSteps; ++i) {
            // Multiplying before dividing makes the last step end exactly at the target: a way of
            // 100 goes 12, 25, 37 and so on up to 100.
            FeedPointerMove(top, {from.x + (to.x - from.x) * i / kSteps, from.y + (to.y - from.y) * i / kSteps});
            m_viewer->ServeMessages();
        }
        FeedPointerButton(top, to, button, false);
        Settle();
    }
    void Click(POINT point) {
        // A drag that stays where it is.
        Drag(EPointerButton::Left, point, point);
    }
    void Wheel(POINT point, int steps) {
        // The sign gives the direction and the amount the number of notches, each of which settles
        // before the next.
        for (int i = 0; i < std::abs(steps); ++i) {
            FeedPointerMove(Frame().GetWindow(), point);
            FeedPointerWheel(Frame().GetWindow(), point, steps > 0 ? WHEEL_DELTA : -WHEEL_DELTA);
            Settle();
        }
    }
    void Key(UINT key, bool down) {
        // Press and release are separate calls, so a key can be held during a drag.
        FeedKey(Frame().GetWindow(), key, 0, down, 0);
        m_viewer->ServeMessages();
    }
    std::vector<uint32_t> Pixels() {
        std::vector<uint32_t> pixels;
        // A fixed size, independent of the window, so that pictures can be compared pixel by
        // pixel.
        EXPECT_TRUE(View().GetViewState()->DrawToPixels(400, 300, &pixels));
        return pixels;
    }

    std::filesystem::path m_folder;
    std::unique_ptr<CViewerThread> m_viewer;
};

// --- A host program's side ---
inline HWND MakeHostWindow() {
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    entry.lpfnWndProc = DefWindowProcW;
    entry.lpszClassName = L"HostWindow";
    // Fails when the class is there from an earlier call, which does no harm: the window is then
    // made from that one.
    RegisterClassExW(&entry);
    return CreateWindowExW(0, L"HostWindow", L"Host", WS_OVERLAPPEDWINDOW | WS_VISIBLE | WS_CLIPCHILDREN, 20, 20, 700, 500, nullptr, nullptr, nullptr, nullptr);
}

inline void Serve(int milliseconds) {
    // Goes in steps of 5 ms, rounded up, so 7 means two rounds and 0 none. Only the pauses count,
    // so it may take longer.
    for (int time = 0; time < milliseconds; time += 5) {
        for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);)
            DispatchMessageW(&message);
        Sleep(5);
    }
}
