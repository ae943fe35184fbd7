/*
 * Types, clicks and pastes in an edit control and checks its text, selection, clipboard use and
 * notifications. MakeEdit creates the control with id 7, gives it the focus and discards what it
 * has reported so far, so that a test counts only its own actions. Selections are offsets into the
 * text, in which a line end takes two places.
 */
#include "platform/controls/Edit.h"

#include <gmock/gmock.h>

#include "Hand.h"
#include "platform/display/Clipboard.h"

namespace {

using testing::ElementsAre;

class EditTest : public testing::Test {
protected:
    HWND MakeEdit(DWORD style = ES_AUTOHSCROLL) {
        const HWND edit = m_window.Add(WC_EDITW, L"", style | WS_TABSTOP, {10, 10, 210, 34}, 7);
        SetFocus(edit);
        m_window.TakeCommands(7);
        return edit;
    }
    static std::pair<DWORD, DWORD> GetSelection(HWND edit) {
        DWORD start, end;
        SendMessageW(edit, EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
        return {start, end};
    }
    // Where a character stands, a little to its right.
    static POINT GetPlaceOf(HWND edit, int index) {
        // The message packs both coordinates into 16-bit halves. The macros keep their sign, which
        // matters for a character scrolled out to the left, whose x is negative.
        const LRESULT at = SendMessageW(edit, EM_POSFROMCHAR, static_cast<WPARAM>(index), 0);
        return {GET_X_LPARAM(at) + 1, GET_Y_LPARAM(at) + 5};
    }

    CTestWindow m_window{300, 200};
    CHand m_hand{m_window.GetWindow()};
};

TEST_F(EditTest, TakesTypingAndKeys) {
    const HWND edit = MakeEdit();
    m_hand.Type(L"side view");
    // Nine characters, the blank included, each give one EN_CHANGE; other codes may stand between
    // them.
    EXPECT_THAT(std::vector(m_window.TakeCommands(7)), testing::Contains(EN_CHANGE).Times(9));
    // From the end at 9 this goes to the start of "view" at 5, where the x lands. Shift+Home then
    // selects from 6 back to 0, and undoing the deletion has to restore that selection along with
    // the text.
    m_hand.Key(VK_LEFT, {VK_CONTROL});
    m_hand.Type(L"x");
    EXPECT_EQ(GetText(edit), L"side xview");
    m_hand.Key(VK_HOME, {VK_SHIFT});
    m_hand.Key(VK_DELETE);
    EXPECT_EQ(GetText(edit), L"view");
    m_hand.Key('Z', {VK_CONTROL});
    EXPECT_EQ(GetText(edit), L"side xview");
    EXPECT_EQ(GetSelection(edit), (std::pair<DWORD, DWORD>{0, 6}));
    m_hand.Key(VK_END);
    m_hand.Key(VK_BACK, {VK_CONTROL});
    EXPECT_EQ(GetText(edit), L"side ");
}

TEST_F(EditTest, SelectsWithTheMouse) {
    const HWND edit = MakeEdit();
    SetWindowTextW(edit, L"fix bolt here");
    m_hand.DoubleClick(edit, GetPlaceOf(edit, 5));
    // "bolt" fills 4 to 7 and the end is exclusive; the blank at 8 is not taken along.
    EXPECT_EQ(GetSelection(edit), (std::pair<DWORD, DWORD>{4, 8}));
    m_hand.Press(edit, GetPlaceOf(edit, 11));
    // The drag runs backwards from 11 to 2, yet the smaller offset is reported first.
    m_hand.MoveTo(edit, GetPlaceOf(edit, 2));
    m_hand.Release();
    EXPECT_EQ(GetSelection(edit), (std::pair<DWORD, DWORD>{2, 11}));
    m_hand.MoveTo(edit, {150, 5});
    EXPECT_EQ(GetSelection(edit), (std::pair<DWORD, DWORD>{2, 11})) << "the button is up";
}

TEST_F(EditTest, CopiesAndPastes) {
    const HWND edit = MakeEdit();
    m_hand.Type(L"abc");
    m_hand.Key('A', {VK_CONTROL});
    m_hand.Key('C', {VK_CONTROL});
    EXPECT_EQ(GetClipboardText(), L"abc");
    // End drops the selection, so the paste appends; with everything still selected it would
    // replace the text and leave "abc".
    m_hand.Key(VK_END);
    m_hand.Key('V', {VK_CONTROL});
    EXPECT_EQ(GetText(edit), L"abcabc");
    SetClipboardText(L"one\r\ntwo");
    m_hand.Key('A', {VK_CONTROL});
    m_hand.Key('V', {VK_CONTROL});
    EXPECT_EQ(GetText(edit), L"one") << "one line ends at the line end";
}

TEST_F(EditTest, KeepsPasswordsOutOfTheClipboard) {
    const HWND edit = MakeEdit(ES_PASSWORD);
    // A known text on the clipboard makes an unwanted copy or cut visible.
    SetClipboardText(L"before");
    m_hand.Type(L"secret");
    m_hand.Key('A', {VK_CONTROL});
    m_hand.Key('C', {VK_CONTROL});
    m_hand.Key('X', {VK_CONTROL});
    EXPECT_EQ(GetClipboardText(), L"before");
    EXPECT_EQ(GetText(edit), L"secret");
}

TEST_F(EditTest, TellsWhenTheLimitIsReached) {
    const HWND edit = MakeEdit();
    SendMessageW(edit, EM_LIMITTEXT, 3, 0);
    m_hand.Type(L"abc");
    // Discards the notifications of the three accepted letters, so that the refused fourth is seen
    // to give EN_MAXTEXT and no EN_CHANGE.
    m_window.TakeCommands(7);
    m_hand.Type(L"d");
    EXPECT_THAT(m_window.TakeCommands(7), ElementsAre(EN_MAXTEXT));
    EXPECT_EQ(GetText(edit), L"abc");
    SetWindowTextW(edit, L"the program may write more");
    EXPECT_EQ(GetText(edit), L"the program may write more");
}

// A password field takes a blank away again, inside the notification of the blank itself.
TEST_F(EditTest, MayBeChangedInsideItsNotification) {
    const HWND edit = MakeEdit();
    // After "ab " this selects 2 to 3 and clears it, which changes the text and can notify again
    // from inside the first call. The nested call finds "ab" without a blank at its end and does
    // nothing, so the recursion stops. The caret is left at 2, where the c then goes.
    m_window.onCommand = [&](int, UINT code) {
        const std::wstring text = GetText(edit);
        if (code == EN_CHANGE && !text.empty() && text.back() == L' ') {
            SendMessageW(edit, EM_SETSEL, text.size() - 1, static_cast<LPARAM>(text.size()));
            SendMessageW(edit, EM_SCROLLCARET, 0, 0);
            SendMessageW(edit, WM_CLEAR, 0, 0);
        }
    };
    m_hand.Type(L"ab c");
    EXPECT_EQ(GetText(edit), L"abc");
}

TEST_F(EditTest, ReadOnlyTextCanBeReadAndCopied) {
    const HWND edit = MakeEdit(ES_MULTILINE | ES_READONLY);
    SetWindowTextW(edit, L"Length  12 mm\r\nWidth  5 mm");
    m_hand.Type(L"x");
    m_hand.Key(VK_DELETE);
    EXPECT_EQ(GetText(edit), L"Length  12 mm\r\nWidth  5 mm");
    EXPECT_EQ(SendMessageW(edit, EM_GETLINECOUNT, 0, 0), 2);
    m_hand.Key(VK_HOME, {VK_CONTROL});
    // From the start of the first line this extends to the start of the second, offset 15, so the
    // copy includes the line end.
    m_hand.Key(VK_DOWN, {VK_SHIFT});
    m_hand.Key('C', {VK_CONTROL});
    EXPECT_EQ(GetClipboardText(), L"Length  12 mm\r\n");
}

TEST_F(EditTest, MovesThroughLines) {
    const HWND edit = MakeEdit(ES_MULTILINE | ES_WANTRETURN);
    m_hand.Type(L"ab");
    m_hand.Key(VK_RETURN);
    m_hand.Type(L"c");
    EXPECT_EQ(GetText(edit), L"ab\r\nc");
    // The caret goes from behind the c, offset 5, to behind the a, offset 1. End moves it to 2,
    // and Right passes both characters of the line end to reach 4; Backspace there removes both
    // again.
    m_hand.Key(VK_UP);
    EXPECT_EQ(GetSelection(edit).first, 1u);
    m_hand.Key(VK_END);
    m_hand.Key(VK_RIGHT);
    EXPECT_EQ(GetSelection(edit).first, 4u) << "a line end is one step";
    m_hand.Key(VK_BACK);
    EXPECT_EQ(GetText(edit), L"abc");
}

TEST_F(EditTest, ScrollsToTheCaret) {
    const HWND edit = MakeEdit();
    // The text is far wider than the control's 200 pixels, so both End and Home have to scroll.
    SetWindowTextW(edit, std::wstring(200, L'm').c_str());
    m_hand.Key(VK_END);
    RECT client;
    GetClientRect(edit, &client);
    const int end = GetPlaceOf(edit, 200).x;
    // The caret must be visible, but the text must not be scrolled so far that it stands in the
    // left half.
    EXPECT_GT(end, client.right / 2);
    EXPECT_LE(end, client.right);
    m_hand.Key(VK_HOME);
    EXPECT_GE(GetPlaceOf(edit, 0).x, 0);
}

}  // namespace
