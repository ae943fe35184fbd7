/*
 * Works buttons and static texts with a simulated mouse and keyboard, then checks their check
 * state, pushed state, focus, capture and the codes sent to their parent. Each test makes the
 * parent window first, binds a hand to it, and adds controls whose ids later pick their entries
 * from the parent's record. Reading that record empties it, so a second look shows only what
 * happened since the first.
 */
#include "platform/controls/Button.h"

#include <gmock/gmock.h>

#include "Hand.h"
#include "platform/controls/Static.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

LRESULT GetCheck(HWND button) {
    return SendMessageW(button, BM_GETCHECK, 0, 0);
}

TEST(Button, ClicksWhenTheMouseIsLetGoOverIt) {
    CTestWindow window(300, 200);
    CHand hand(window.GetWindow());
    const HWND button = window.Add(WC_BUTTONW, L"Go", WS_TABSTOP, {10, 10, 90, 34}, 5);
    hand.Click(button);
    EXPECT_THAT(window.TakeCommands(5), ElementsAre(BN_CLICKED));
    EXPECT_EQ(GetFocus(), button);

    hand.Press(button, {5, 5});
    EXPECT_EQ(GetCapture(), button);
    EXPECT_TRUE(SendMessageW(button, BM_GETSTATE, 0, 0) & BST_PUSHED);
    // The button is 80 by 24, so y = 100 lies below it. The move still reaches the button because
    // it holds the capture, which it keeps until the release even while it no longer looks pushed.
    hand.MoveTo(button, {5, 100});
    EXPECT_FALSE(SendMessageW(button, BM_GETSTATE, 0, 0) & BST_PUSHED);
    hand.Release();
    EXPECT_THAT(window.TakeCommands(5), IsEmpty());
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST(Button, LosingTheMouseInTheMiddleIsNoClick) {
    CTestWindow window(300, 200);
    CHand hand(window.GetWindow());
    const HWND button = window.Add(WC_BUTTONW, L"Go", 0, {10, 10, 90, 34}, 5);
    hand.Press(button, {5, 5});
    // The parent takes the capture in mid-press, which has to cancel the press at once, so that
    // the later release completes nothing.
    SetCapture(window.GetWindow());
    EXPECT_FALSE(SendMessageW(button, BM_GETSTATE, 0, 0) & BST_PUSHED);
    ReleaseCapture();
    hand.Release();
    EXPECT_THAT(window.TakeCommands(5), IsEmpty());
}

TEST(Button, SpaceClicks) {
    CTestWindow window(300, 200);
    CHand hand(window.GetWindow());
    const HWND button = window.Add(WC_BUTTONW, L"Shaded", WS_TABSTOP | BS_AUTOCHECKBOX, {10, 10, 90, 34}, 5);
    SetFocus(button);
    // One Key call feeds both the press and the release, so each is a whole click and toggles the
    // box once.
    hand.Key(VK_SPACE);
    EXPECT_EQ(GetCheck(button), BST_CHECKED);
    hand.Key(VK_SPACE);
    EXPECT_EQ(GetCheck(button), BST_UNCHECKED);
    EXPECT_THAT(window.TakeCommands(5), ElementsAre(BN_CLICKED, BN_CLICKED));
}

TEST(Button, RadioButtonsClearTheirGroupOnly) {
    CTestWindow window(300, 200);
    CHand hand(window.GetWindow());
    // WS_GROUP starts a group that runs up to the next control with that style: A and B belong
    // together, C stands alone.
    const HWND first = window.Add(WC_BUTTONW, L"A", BS_AUTORADIOBUTTON | WS_GROUP, {10, 10, 90, 30}, 1);
    const HWND second = window.Add(WC_BUTTONW, L"B", BS_AUTORADIOBUTTON, {10, 30, 90, 50}, 2);
    const HWND other = window.Add(WC_BUTTONW, L"C", BS_AUTORADIOBUTTON | WS_GROUP, {10, 50, 90, 70}, 3);
    SendMessageW(other, BM_SETCHECK, BST_CHECKED, 0);
    hand.Click(first);
    hand.Click(second);
    EXPECT_EQ(GetCheck(first), BST_UNCHECKED);
    EXPECT_EQ(GetCheck(second), BST_CHECKED);
    EXPECT_EQ(GetCheck(other), BST_CHECKED);
    EXPECT_TRUE(GetWindowLongW(second, GWL_STYLE) & static_cast<LONG>(WS_TABSTOP))
        << "Tab goes to the chosen one";
}

TEST(Button, MayDestroyItsWindowInsideTheClick) {
    CTestWindow window(300, 200);
    CHand hand(window.GetWindow());
    const HWND button = window.Add(WC_BUTTONW, L"Close", BS_AUTOCHECKBOX, {10, 10, 90, 34}, 5);
    // This runs while the button is still handling its own click, so whatever the control does
    // after notifying has to cope with its window being gone.
    window.onCommand = [&](int, UINT) { DestroyWindow(button); };
    hand.Click(button);
    EXPECT_FALSE(IsWindow(button));
}

TEST(Static, LetsThePointerThroughUnlessItNotifies) {
    CTestWindow window(300, 200);
    CHand hand(window.GetWindow());
    const HWND plain = window.Add(WC_STATICW, L"Text", 0, {10, 10, 90, 34}, 5);
    const HWND telling = window.Add(WC_STATICW, L"Text", SS_NOTIFY, {10, 50, 90, 74}, 6);
    hand.Click(plain);
    EXPECT_THAT(window.TakeCommands(5), IsEmpty());
    // STN_CLICKED has the same value as BN_CLICKED, so only the id 6 tells whose click this was.
    hand.Click(telling);
    EXPECT_THAT(window.TakeCommands(6), ElementsAre(STN_CLICKED));
}

}  // namespace
