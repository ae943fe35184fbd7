/*
 * Checks message boxes in two ways: answered in advance by a part of their text, and shown for
 * real and operated with keys. MessageBoxW returns only when the box is closed, so the input is
 * queued as steps before the call and runs inside the box's own loop. The last test turns this
 * round: the box blocks a second thread while the test's thread keeps handling messages.
 */
#include <gmock/gmock.h>

#include "Hand.h"
#include "platform/dialogs/Dialogs.h"

namespace {

using testing::ElementsAre;

TEST(MessageBox, IsAnsweredByTextInTests) {
    // Empties the record of texts first, so that the comparison below sees just the two questions
    // of this test.
    TakeMessageBoxTexts();
    AnswerMessageBox(L"save", IDNO);
    // Two answers for the same text are used up in the order they were given: IDNO first, then
    // IDCANCEL.
    AnswerMessageBox(L"save", IDCANCEL);
    EXPECT_EQ(MessageBoxW(nullptr, L"Do you want to save it?", L"", MB_YESNOCANCEL), IDNO);
    EXPECT_EQ(MessageBoxW(nullptr, L"Do you want to save it?", L"", MB_YESNOCANCEL), IDCANCEL);
    EXPECT_THAT(TakeMessageBoxTexts(), ElementsAre(L"Do you want to save it?", L"Do you want to save it?"));
    AnswerMessageBox(L"never asked", IDOK);
    // Returns how many answers were never used; here that is the one for "never asked".
    EXPECT_EQ(ClearMessageBoxAnswers(), 1);
}

class MessageBoxTest : public testing::Test {
protected:
    int Ask(UINT type, std::vector<std::function<void()>> steps) {
        // The box's loop has to handle the keys; if the hand pumped as well, the input would be
        // handled in a loop nested in the step.
        m_hand.SetPumping(false);
        m_window.Then(std::move(steps));
        return MessageBoxW(m_window.GetWindow(), L"Replace the file?", L"Test", type);
    }

    CTestWindow m_window{400, 300};
    CHand m_hand{m_window.GetWindow()};
};

TEST_F(MessageBoxTest, IsAnsweredWithKeys) {
    EXPECT_EQ(Ask(MB_YESNOCANCEL, {[&] { m_hand.Key(VK_RETURN); }}), IDYES);
    EXPECT_EQ(Ask(MB_YESNOCANCEL | MB_DEFBUTTON2, {[&] { m_hand.Key(VK_RETURN); }}), IDNO);
    EXPECT_EQ(Ask(MB_YESNOCANCEL, {[&] { m_hand.Key(VK_ESCAPE); }}), IDCANCEL);
    // Tab and Space are separate steps, so the focus has reached the second button before Space
    // presses it.
    EXPECT_EQ(Ask(MB_YESNO, {[&] { m_hand.Key(VK_TAB); }, [&] { m_hand.Key(VK_SPACE); }}), IDNO);
    EXPECT_EQ(Ask(MB_YESNO, {[&] { m_hand.Key('N'); }}), IDNO);
    // With OK as the only button, Escape counts as OK.
    EXPECT_EQ(Ask(MB_OK, {[&] { m_hand.Key(VK_ESCAPE); }}), IDOK);
}

TEST_F(MessageBoxTest, BlocksItsOwnerOnly) {
    CTestWindow other(100, 100);
    // Both start with the opposite of what is expected, so the test also fails if the step never
    // runs.
    bool ownerEnabled = true, otherEnabled = false;
    Ask(MB_OK, {[&] {
            ownerEnabled = IsWindowEnabled(m_window.GetWindow());
            otherEnabled = IsWindowEnabled(other.GetWindow());
            m_hand.Key(VK_RETURN);
        }});
    EXPECT_FALSE(ownerEnabled);
    EXPECT_TRUE(otherEnabled);
    EXPECT_TRUE(IsWindowEnabled(m_window.GetWindow()));

    Ask(MB_OK | MB_TASKMODAL, {[&] {
            otherEnabled = IsWindowEnabled(other.GetWindow());
            m_hand.Key(VK_RETURN);
        }});
    EXPECT_FALSE(otherEnabled);
    EXPECT_TRUE(IsWindowEnabled(other.GetWindow()));
}

TEST_F(MessageBoxTest, KeepsTheEndOfTheProgramForTheLoopOutside) {
    // The WM_QUIT posted in the first step must not end the box, which waits for Enter in the
    // second. It is kept, with its code 7, for the loop below.
    EXPECT_EQ(Ask(MB_OKCANCEL, {[] { PostQuitMessage(7); }, [&] { m_hand.Key(VK_RETURN); }}), IDOK);
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0)) {
    }
    EXPECT_EQ(message.wParam, 7u);
}

TEST_F(MessageBoxTest, EndsWithItsOwner) {
    auto* owner = new CTestWindow(200, 100);
    // The step belongs to m_window because it destroys the other window while the box over it is
    // open; MessageBoxW then returns 0, which is no button's id.
    m_window.Then({[&] { delete owner; }});
    EXPECT_EQ(MessageBoxW(owner->GetWindow(), L"Still there?", L"Test", MB_YESNO), 0);
}

// The viewer asks over the window of its host, which runs on another thread.
TEST_F(MessageBoxTest, BlocksAnOwnerOfAnotherThread) {
    struct SAsk {
        HWND owner;
        int answer;
    } ask = {m_window.GetWindow(), 0};
    const HANDLE thread = CreateThread(
        nullptr, 0,
        [](void* parameter) -> DWORD {
            auto& data = *static_cast<SAsk*>(parameter);
            data.answer = MessageBoxW(data.owner, L"Replace the file?", L"Test", MB_YESNO | MB_DEFBUTTON2);
            return 0;
        },
        &ask, 0, nullptr);
    bool blocked = false;
    // The owner belongs to this thread, so the box can need it to answer messages; a plain wait
    // could lock both threads. The timeout of 5 ms lets the loop look for the box even when no
    // message comes.
    while (MsgWaitForMultipleObjects(1, &thread, FALSE, 5, QS_ALLINPUT) != WAIT_OBJECT_0) {
        Pump();
        // Waits until another visible window is in front, then notes whether the owner is disabled
        // and presses Enter. MB_DEFBUTTON2 makes that IDNO.
        if (!blocked && GetForegroundWindow() != m_window.GetWindow() &&
            IsWindowVisible(GetForegroundWindow())) {
            blocked = !IsWindowEnabled(m_window.GetWindow());
            m_hand.Key(VK_RETURN);
        }
    }
    CloseHandle(thread);
    EXPECT_TRUE(blocked);
    EXPECT_EQ(ask.answer, IDNO);
    EXPECT_TRUE(IsWindowEnabled(m_window.GetWindow()));
}

}  // namespace
