/*
 * Tests windows, painting, input and message queues by making real windows whose messages are
 * noted in a CProbe. MakeWindow hands the probe to ProbeProcedure through the creation data, and a
 * test then reads the list or installs an answer that steps in before the default handling. Input
 * is fed in by the Feed functions and stays in the queue until Pump, or a loop of the test, takes
 * it out, so checks on posted input follow a pump. Painting is checked by the pixels of a captured
 * picture.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "platform/display/Display.h"
#include "platform/gdi/Gdi.h"
#include "platform/user/DisplaySource.h"
#include "platform/user/User.h"

namespace {

// Notes what a window hears, and lets a test say what it answers.
struct CProbe {
    std::vector<UINT> heard;
    // Returns true when it has dealt with the message, and *result is then the answer; after false
    // the default procedure goes on.
    std::function<bool(HWND, UINT, WPARAM, LPARAM, LRESULT*)> answer;

    int Count(UINT message) const { return static_cast<int>(std::count(heard.begin(), heard.end(), message)); }
};

// The probe's address comes with WM_NCCREATE and is kept in the window's user data, so noting
// begins with that message. A message before it finds no probe and gets the default handling. The
// probe must live as long as its window.
LRESULT CALLBACK ProbeProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_NCCREATE)
        SetWindowLongPtrW(window, GWLP_USERDATA,
                          reinterpret_cast<LONG_PTR>(reinterpret_cast<CREATESTRUCTW*>(lParam)->lpCreateParams));
    auto* const probe = reinterpret_cast<CProbe*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    LRESULT result = 0;
    if (probe) {
        // Noted before the answer is asked for, so messages that the answer itself causes stand
        // after this one in the list.
        probe->heard.push_back(message);
        if (probe->answer && probe->answer(window, message, wParam, lParam, &result))
            return result;
    }
    return DefWindowProcW(window, message, wParam, lParam);
}

HWND MakeWindow(CProbe* probe, HWND parent = nullptr, RECT rect = {0, 0, 200, 100}, DWORD style = 0) {
    // A static local is set up once even when two threads arrive together, as they may in the test
    // that sends between threads. CS_DBLCLKS is needed for WM_LBUTTONDBLCLK to come at all.
    static const ATOM registered = [] {
        WNDCLASSEXW info{};
        info.style = CS_DBLCLKS;
        info.lpfnWndProc = ProbeProcedure;
        info.lpszClassName = L"Probe";
        info.hbrBackground = reinterpret_cast<HBRUSH>(COLOR_WINDOW + 1);
        return RegisterClassExW(&info);
    }();
    EXPECT_TRUE(registered);
    // The class was registered as "Probe"; names of classes are compared without regard to case. A
    // window with a parent becomes a child, and rect then counts from the parent's client area.
    return CreateWindowExW(0, L"probe", L"Title", style | WS_VISIBLE | (parent ? WS_CHILD : WS_OVERLAPPEDWINDOW),
                           rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, parent, nullptr, nullptr,
                           probe);
}

// Ends when the queue is empty. WM_PAINT keeps coming while a part of a window is invalid, so an
// answer that takes WM_PAINT has to call BeginPaint, or this loop would not end.
void Pump() {
    for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

uint32_t PixelAt(HWND top, int x, int y) {
    cairo_surface_t* const picture = CaptureWindow(top);
    // The stride is in bytes, so the row is found before the cast to pixels. The mask drops the
    // top byte and leaves 0xRRGGBB, the reverse of a COLORREF: RGB(255, 0, 0) reads back as
    // 0xFF0000.
    const auto* const row = cairo_image_surface_get_data(picture) + y * cairo_image_surface_get_stride(picture);
    const uint32_t pixel = reinterpret_cast<const uint32_t*>(row)[x] & 0xFFFFFF;
    cairo_surface_destroy(picture);
    return pixel;
}

}  // namespace

TEST(Window, LivesFromFirstMessageToLast) {
    CProbe probe;
    const HWND window = MakeWindow(&probe);
    ASSERT_TRUE(window);
    EXPECT_EQ(probe.heard.front(), WM_NCCREATE);
    EXPECT_EQ(probe.Count(WM_SIZE), 1);
    EXPECT_TRUE(DestroyWindow(window));
    EXPECT_EQ(probe.heard.back(), WM_NCDESTROY);
    EXPECT_FALSE(IsWindow(window));
    EXPECT_EQ(SendMessageW(window, WM_GETTEXTLENGTH, 0, 0), 0);
    EXPECT_FALSE(PostMessageW(window, WM_USER, 0, 0));

    CProbe refusing;
    // An answer of -1 to WM_CREATE calls the creation off, and CreateWindowExW returns null. The
    // result is set for other messages, too, but counts only where true is returned.
    refusing.answer = [](HWND, UINT message, WPARAM, LPARAM, LRESULT* result) {
        *result = -1;
        return message == WM_CREATE;
    };
    EXPECT_FALSE(MakeWindow(&refusing));
}

TEST(Window, PaintsOnlyWhatIsInvalidAndKeepsTheRest) {
    CProbe probe;
    std::vector<RECT> painted;
    probe.answer = [&](HWND window, UINT message, WPARAM, LPARAM, LRESULT*) {
        if (message != WM_PAINT)
            return false;
        PAINTSTRUCT paint;
        const HDC dc = BeginPaint(window, &paint);
        painted.push_back(paint.rcPaint);
        // Red the first time and blue from then on, over the whole area. What stays red after the
        // second paint was therefore kept out by the clipping and not by the drawing.
        const HBRUSH brush = CreateSolidBrush(painted.size() == 1 ? RGB(255, 0, 0) : RGB(0, 0, 255));
        const RECT all{0, 0, 200, 100};
        FillRect(dc, &all, brush);
        DeleteObject(brush);
        EndPaint(window, &paint);
        return true;
    };
    const HWND window = MakeWindow(&probe);
    Pump();
    ASSERT_EQ(painted.size(), 1u);
    EXPECT_EQ(PixelAt(window, 50, 50), 0xFF0000u);
    const RECT part{10, 10, 30, 30};
    InvalidateRect(window, &part, FALSE);
    Pump();
    ASSERT_EQ(painted.size(), 2u);
    EXPECT_TRUE(EqualRect(&painted[1], &part));
    EXPECT_EQ(PixelAt(window, 20, 20), 0x0000FFu);
    EXPECT_EQ(PixelAt(window, 50, 50), 0xFF0000u);
    // A window that grows paints what is new.
    RECT rect;
    GetWindowRect(window, &rect);
    MoveWindow(window, rect.left, rect.top, 260, 100, TRUE);
    Pump();
    ASSERT_EQ(painted.size(), 3u);
    // The window went from 200 to 260 wide, so the invalid part begins at 200 and the old picture
    // is not painted again.
    EXPECT_EQ(painted[2].left, 200);
    DestroyWindow(window);
}

TEST(Window, InputReachesWhatLiesUnderThePointer) {
    CProbe outer, inner;
    const HWND top = MakeWindow(&outer, nullptr, {100, 100, 400, 300});
    const HWND child = MakeWindow(&inner, top, {50, 50, 150, 100});
    Pump();
    POINT at{10, 10};
    ClientToScreen(child, &at);
    POINT heard{};
    // Returns false, so the probe only listens. The second press arrives as a double click and
    // leaves heard as the first one set it.
    inner.answer = [&](HWND, UINT message, WPARAM, LPARAM lParam, LRESULT*) {
        if (message == WM_LBUTTONDOWN)
            heard = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
        return false;
    };
    // Two quick clicks on one spot: the second press comes as WM_LBUTTONDBLCLK in place of
    // WM_LBUTTONDOWN, which is why both are counted once below.
    for (int i = 0; i < 2; ++i) {
        FeedPointerButton(top, at, EPointerButton::Left, true);
        FeedPointerButton(top, at, EPointerButton::Left, false);
    }
    Pump();
    EXPECT_EQ(heard.x, 10);
    EXPECT_EQ(heard.y, 10);
    EXPECT_EQ(inner.Count(WM_LBUTTONDOWN), 1);
    EXPECT_EQ(inner.Count(WM_LBUTTONDBLCLK), 1);
    EXPECT_EQ(outer.Count(WM_LBUTTONDOWN), 0);

    // With the capture, the window hears from outside, too; losing it is told.
    SetCapture(child);
    FeedPointerMove(top, {-500, -500});
    Pump();
    EXPECT_EQ(inner.Count(WM_MOUSEMOVE), 1);
    // The old holder is told during the call itself, so no Pump is needed before the check.
    SetCapture(top);
    EXPECT_EQ(inner.Count(WM_CAPTURECHANGED), 1);
    ReleaseCapture();

    // Keys go to the focus at the time they are taken.
    SetFocus(child);
    FeedKey(top, 'A', 38, true, L'a');
    // The key was fed while the child had the focus but is taken from the queue after this, so it
    // belongs to the top window.
    SetFocus(top);
    Pump();
    EXPECT_EQ(inner.Count(WM_KEYDOWN), 0);
    EXPECT_EQ(outer.Count(WM_KEYDOWN), 1);
    EXPECT_EQ(outer.Count(WM_CHAR), 1);

    // One message for each time the window has asked.
    TRACKMOUSEEVENT track{sizeof(track), TME_LEAVE, child, 0};
    TrackMouseEvent(&track);
    FeedPointerMove(top, at);
    FeedPointerMove(top, {101, 101});
    Pump();
    FeedPointerMove(top, {102, 101});
    Pump();
    EXPECT_EQ(inner.Count(WM_MOUSELEAVE), 1);
    DestroyWindow(top);
}

TEST(Messages, ThreadsThatSendToEachOtherNeverWaitForEver) {
    constexpr int kLevels = 1000;
    CProbe here, there;
    std::atomic<int> deepest{0};
    HWND windows[2] = {};
    // level counts the hops and side names the window for the next one. Level 1000 answers 0 and
    // each level below adds 1, so level 1 answers 999. The two threads take turns, each waiting
    // inside SendMessageW while it serves the other's call.
    const auto bounce = [&](HWND, UINT message, WPARAM level, LPARAM side, LRESULT* result) {
        if (message != WM_USER)
            return false;
        // Reading and storing are two steps here, which is enough because one thread waits while
        // the other runs this.
        deepest = std::max<int>(deepest, static_cast<int>(level));
        *result = level < kLevels ? SendMessageW(windows[side], WM_USER, level + 1, 1 - side) + 1 : 0;
        return true;
    };
    here.answer = there.answer = bounce;
    windows[0] = MakeWindow(&here);
    std::atomic<bool> ready{false};
    DWORD otherId = 0;
    std::thread other([&] {
        windows[1] = MakeWindow(&there);
        otherId = GetCurrentThreadId();
        // Set after the handle and the id, so the main thread finds both filled in once it sees
        // true.
        ready = true;
        for (MSG message; GetMessageW(&message, nullptr, 0, 0);)
            DispatchMessageW(&message);
    });
    while (!ready)
        std::this_thread::yield();
    EXPECT_EQ(SendMessageW(windows[1], WM_USER, 1, 0), kLevels - 1);
    EXPECT_EQ(deepest, kLevels);
    // PostQuitMessage would end the caller's own loop; this puts WM_QUIT into the other thread's
    // queue, where GetMessageW returns 0 for it.
    PostThreadMessageW(otherId, WM_QUIT, 2, 0);
    other.join();
    // The thread has taken its window along.
    EXPECT_FALSE(IsWindow(windows[1]));
    EXPECT_EQ(SendMessageW(windows[1], WM_USER, 1, 0), 0);
    DestroyWindow(windows[0]);
}

TEST(Keys, AreUpWhenTheyWereLetGoElsewhere) {
    CProbe probe;
    const HWND window = MakeWindow(&probe);
    SetFocus(window);
    FeedKey(window, VK_CONTROL, 37, true, 0);
    Pump();
    // The sign bit of the state means that the key is down. The state follows the messages taken
    // from the queue, so a Pump stands before each check.
    EXPECT_LT(GetKeyState(VK_CONTROL), 0);
    // As when the key has opened a dialog.
    EnableWindow(window, FALSE);
    // The window is disabled and cannot take the key, yet the state has to change.
    FeedKey(window, VK_CONTROL, 37, false, 0);
    Pump();
    EXPECT_GE(GetKeyState(VK_CONTROL), 0);
    EnableWindow(window, TRUE);
    // As when the person goes to another program.
    SetActiveWindow(window);
    FeedKey(window, VK_MENU, 64, true, 0);
    Pump();
    EXPECT_LT(GetKeyState(VK_MENU), 0);
    // No release is fed for this key. Losing the activation alone must let it up.
    FeedActivation(window, false);
    Pump();
    EXPECT_GE(GetKeyState(VK_MENU), 0);
    DestroyWindow(window);
}

TEST(Messages, ComeInTheirOrder) {
    CProbe probe;
    const HWND window = MakeWindow(&probe);
    Pump();
    // Forgets what the creation brought, since the list is compared as a whole below.
    probe.heard.clear();
    SetTimer(window, 0, 1, nullptr);
    AdvanceClock(5);
    // FALSE asks for no erasing, so no WM_ERASEBKGND gets into the list.
    InvalidateRect(window, nullptr, FALSE);
    FeedKey(window, VK_F2, 0, true, 0);
    PostMessageW(window, WM_USER + 1, 0, 0);
    PostMessageW(window, WM_USER + 2, 0, 0);
    for (int i = 0; i < 5; ++i) {
        MSG message;
        ASSERT_TRUE(PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) << i;
        DispatchMessageW(&message);
    }
    // The test set things off in nearly the opposite order: timer, paint, key, posts. Posted
    // messages come first, in the order of posting, then input, then painting, and timers last.
    const std::vector<UINT> expected{WM_USER + 1, WM_USER + 2, WM_KEYDOWN, WM_PAINT, WM_TIMER};
    EXPECT_EQ(probe.heard, expected);
    DestroyWindow(window);
}

TEST(Window, TenThousandLeaveNothingBehind) {
    CProbe probe;
    const HWND top = MakeWindow(&probe);
    for (int i = 0; i < 10000; ++i)
        ASSERT_TRUE(DestroyWindow(MakeWindow(&probe, top)));
    // The parent's list of children must be empty again after the ten thousand.
    EXPECT_FALSE(GetWindow(top, GW_CHILD));
    DestroyWindow(top);
}
