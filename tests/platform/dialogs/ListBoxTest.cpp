/*
 * Drives a list box and combo boxes with simulated mouse and key input, and compares their
 * selection, their text and the WM_COMMAND codes that reach the parent. The tests create their
 * control with id 3 in the fixture's window and fill it through Add, then ask the control itself
 * by messages. TakeCommands also empties the record for an id, so a check sees only what came
 * since the call before it.
 */
#include "platform/controls/ListBox.h"

#include <gmock/gmock.h>

#include "Hand.h"
#include "platform/controls/ComboBox.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ListBoxTest : public testing::Test {
protected:
    static void Add(HWND list, UINT message, const wchar_t* text) {
        SendMessageW(list, message, 0, reinterpret_cast<LPARAM>(text));
    }

    // Must stay in front of m_hand, which is built from this window's handle; members are
    // initialized in the order of their declaration.
    CTestWindow m_window{300, 300};
    CHand m_hand{m_window.GetWindow()};
};

TEST_F(ListBoxTest, KeepsItsOrderAndItsSelection) {
    const HWND list = m_window.Add(WC_LISTBOXW, L"", LBS_NOTIFY | LBS_SORT, {10, 10, 150, 150}, 3);
    for (const wchar_t* text : {L"gear", L"Axle", L"wheel"}) {
        Add(list, LB_ADDSTRING, text);
    }
    // LBS_SORT has put the rows in the order Axle, gear, wheel, so the click on the second row
    // selects index 1, "gear".
    m_hand.Click(list, {20, 30});
    EXPECT_THAT(m_window.TakeCommands(3), ElementsAre(LBN_SETFOCUS, LBN_SELCHANGE));
    EXPECT_EQ(SendMessageW(list, LB_GETCURSEL, 0, 0), 1);
    // "bolt" sorts between "Axle" and "gear", which moves "gear" from index 1 to 2; the selection
    // has to move along. LB_GETTEXT answers the length without the terminator, 4.
    Add(list, LB_ADDSTRING, L"bolt");
    wchar_t text[16];
    EXPECT_EQ(SendMessageW(list, LB_GETTEXT, static_cast<WPARAM>(SendMessageW(list, LB_GETCURSEL, 0, 0)),
                           reinterpret_cast<LPARAM>(text)),
              4);
    EXPECT_STREQ(text, L"gear") << "the selection stays with its text";
    SetFocus(m_window.GetWindow());
    EXPECT_THAT(m_window.TakeCommands(3), ElementsAre(LBN_KILLFOCUS));
    EXPECT_EQ(SendMessageW(list, LB_GETCURSEL, 0, 0), 2) << "also without the focus";
    // A selection set by message sends no LBN_SELCHANGE, unlike the click above.
    SendMessageW(list, LB_SETCURSEL, 0, 0);
    EXPECT_THAT(m_window.TakeCommands(3), IsEmpty());
    EXPECT_EQ(SendMessageW(list, LB_GETTEXTLEN, 99, 0), LB_ERR);
}

TEST_F(ListBoxTest, ComboBoxChoosesFromItsList) {
    const HWND combo = m_window.Add(WC_COMBOBOXW, L"", CBS_DROPDOWNLIST | WS_TABSTOP, {10, 10, 150, 150}, 3);
    for (const wchar_t* text : {L"Millimetres", L"Metres", L"Inches"}) {
        Add(combo, CB_ADDSTRING, text);
    }
    RECT place;
    GetWindowRect(combo, &place);
    EXPECT_LT(place.bottom - place.top, 40) << "the template's height is that of the open list";

    m_hand.Click(combo);
    ASSERT_TRUE(SendMessageW(combo, CB_GETDROPPEDSTATE, 0, 0));
    // The point counts from the combo box's client area although y = 57 lies below its closed
    // field, which is less than 40 high.
    m_hand.Click(combo, {30, 24 + 33});  // the second row below the field
    EXPECT_FALSE(SendMessageW(combo, CB_GETDROPPEDSTATE, 0, 0));
    EXPECT_EQ(GetText(combo), L"Metres");
    EXPECT_THAT(m_window.TakeCommands(3),
                ElementsAre(CBN_SETFOCUS, CBN_DROPDOWN, CBN_CLOSEUP, CBN_SELCHANGE));

    m_hand.Key(VK_DOWN);
    EXPECT_EQ(GetText(combo), L"Inches");
    // The search starts behind the current entry and wraps round: from Inches at index 2 it goes
    // on to index 0, Millimetres, and does not reach Metres.
    m_hand.Type(L"m");
    EXPECT_EQ(GetText(combo), L"Millimetres");
    // Drops the codes of the two key steps, so that the next check sees only what CB_SETCURSEL
    // causes.
    m_window.TakeCommands(3);
    SendMessageW(combo, CB_SETCURSEL, 2, 0);
    EXPECT_THAT(m_window.TakeCommands(3), IsEmpty()) << "what the program chooses tells nobody";
}

TEST_F(ListBoxTest, EscapeAndClicksElsewhereCloseTheListWithoutAChoice) {
    const HWND combo = m_window.Add(WC_COMBOBOXW, L"", CBS_DROPDOWNLIST | WS_TABSTOP, {10, 10, 150, 150}, 3);
    Add(combo, CB_ADDSTRING, L"A");
    Add(combo, CB_ADDSTRING, L"B");
    m_hand.Click(combo);
    // In the open list this moves only a provisional choice. Escape has to drop it, which the
    // CB_ERR at the end proves.
    m_hand.Key(VK_DOWN);
    m_hand.Key(VK_ESCAPE);
    EXPECT_FALSE(SendMessageW(combo, CB_GETDROPPEDSTATE, 0, 0));
    m_hand.Click(combo);
    m_hand.Click(m_window.GetWindow(), {250, 250});
    EXPECT_FALSE(SendMessageW(combo, CB_GETDROPPEDSTATE, 0, 0));
    EXPECT_EQ(SendMessageW(combo, CB_GETCURSEL, 0, 0), CB_ERR);
}

TEST_F(ListBoxTest, ComboBoxWithAFieldTakesAnyText) {
    const HWND combo = m_window.Add(WC_COMBOBOXW, L"", CBS_DROPDOWN | WS_TABSTOP, {10, 10, 150, 150}, 3);
    Add(combo, CB_ADDSTRING, L"100 %");
    SetFocus(combo);
    m_hand.Type(L"75 %");
    EXPECT_EQ(GetText(combo), L"75 %");
    EXPECT_EQ(SendMessageW(combo, CB_GETCURSEL, 0, 0), CB_ERR);
    // The typed text matched no entry, so nothing is selected and Down begins with the first one.
    m_hand.Key(VK_DOWN);
    EXPECT_EQ(GetText(combo), L"100 %");
}

}  // namespace
