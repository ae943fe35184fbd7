/*
 * Checks that a change in one control repaints that control and nothing else. The test alters
 * something, then TakeChanges lets the windows paint, collects the picture of the whole top-level
 * window and returns the parts published since the previous call.
 */
#include <gtest/gtest.h>

#include "platform/controls/Button.h"
#include "platform/controls/TreeView.h"
#include "platform/display/Composer.h"
#include "platform/user/User.h"

namespace {

// Runs until the queue is empty. WM_PAINT arrives here too, as long as a window has an invalid
// part, so all painting is done on return.
void ServeMessages() {
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
        DispatchMessageW(&message);
}

// What a person would see change since the last call.
CRegion TakeChanges(HWND window) {
    ServeMessages();
    CTopLevelPicture picture;
    EXPECT_TRUE(CollectTopLevelPicture(window, &picture));
    return TakePictureChanges(picture);
}

HWND Add(HWND parent, const wchar_t* windowClass, const RECT& rect) {
    return CreateWindowExW(0, windowClass, L"Text", WS_CHILD | WS_VISIBLE, rect.left, rect.top,
                           rect.right - rect.left, rect.bottom - rect.top, parent, nullptr, nullptr, nullptr);
}

}  // namespace

TEST(Repaint, PaintsOnlyWhatHasChanged) {
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    entry.lpfnWndProc = DefWindowProcW;
    entry.lpszClassName = L"RepaintTest";
    RegisterClassExW(&entry);
    // WS_CLIPCHILDREN keeps the parent from painting over its children. At position (0, 0) and
    // without a border, screen and client coordinates are the same.
    const HWND window = CreateWindowExW(0, L"RepaintTest", L"", WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, 0, 0,
                                        400, 300, nullptr, nullptr, nullptr, nullptr);
    const HWND button = Add(window, WC_BUTTONW, {10, 10, 90, 34});
    Add(window, WC_TREEVIEWW, {10, 50, 200, 280});
    // The first call takes the initial painting; the second proves that nothing goes on painting
    // by itself.
    EXPECT_FALSE(TakeChanges(window).IsEmpty());
    EXPECT_TRUE(TakeChanges(window).IsEmpty());

    FeedPointerMove(window, {20, 20});  // the button becomes hot
    EXPECT_EQ(TakeChanges(window), CRegion(RECT{10, 10, 90, 34}));
    // Still inside the button, which is hot already, so there is nothing new to paint.
    FeedPointerMove(window, {30, 20});
    EXPECT_TRUE(TakeChanges(window).IsEmpty());
    SetWindowTextW(button, L"Other");
    EXPECT_EQ(TakeChanges(window), CRegion(RECT{10, 10, 90, 34}));
    DestroyWindow(window);
}
