/*
 * Runs a small dialog built in memory and checks its keyboard navigation, default button, radio
 * group, mnemonics and number reading. Run queues steps on the owner window's timer and then
 * enters the modal call, whose message loop carries them out one at a time. Procedure notes each
 * clicked id in a shared list and ends the dialog on OK or Cancel, so the steps of a run have to
 * lead to one of these or the call does not return.
 */
#include <gmock/gmock.h>

#include "Hand.h"
#include "platform/controls/Button.h"
#include "platform/controls/Edit.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/DialogTemplate.h"

namespace {

using testing::ElementsAre;

enum EItem { kName = 100, kCount, kFirst, kSecond, kThird, kApply, kPlace };

// Procedure has no pointer to the fixture, so the record is shared; the fixture's constructor
// empties it for each test.
std::vector<int> commands;

INT_PTR CALLBACK Procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
    if (message == WM_INITDIALOG) {
        // TRUE leaves the initial focus to the dialog manager, which picks the first tab stop,
        // kName.
        return TRUE;
    }
    // Edit fields send WM_COMMAND too, so the notification code in the high word has to be checked
    // before an id counts as a click.
    if (message == WM_COMMAND && HIWORD(wParam) == BN_CLICKED) {
        commands.push_back(LOWORD(wParam));
        if (LOWORD(wParam) == IDOK || LOWORD(wParam) == IDCANCEL) {
            // The offset shows that the value given to EndDialog comes back, not the bare button
            // id: IDOK is 1 and gives 41.
            EndDialog(dialog, LOWORD(wParam) + 40);
        }
        return TRUE;
    }
    return FALSE;
}

SDialogTemplate MakeTemplate() {
    SDialogTemplate data;
    data.size = {200, 120};
    constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP;
    // The order of the items is also the order of Tab and of the groups. The label must stand
    // right before its field, and the radio group runs from kFirst until the WS_GROUP of kApply
    // ends it.
    data.items = {{WC_STATICW, L"&Name:", -1, WS_VISIBLE, {8, 8, 40, 9}},
                  {WC_EDITW, L"Gear", kName, kStop | WS_BORDER, {50, 8, 100, 14}},
                  {WC_EDITW, L"12", kCount, kStop | WS_BORDER, {50, 26, 100, 14}},
                  {WC_BUTTONW, L"One", kFirst, kStop | WS_GROUP | BS_AUTORADIOBUTTON, {8, 44, 60, 10}},
                  {WC_BUTTONW, L"Two", kSecond, WS_VISIBLE | BS_AUTORADIOBUTTON, {8, 56, 60, 10}},
                  {WC_BUTTONW, L"Three", kThird, WS_VISIBLE | BS_AUTORADIOBUTTON, {8, 68, 60, 10}},
                  {WC_BUTTONW, L"&Apply", kApply, kStop | WS_GROUP, {8, 90, 50, 14}},
                  {WC_BUTTONW, L"OK", IDOK, kStop | BS_DEFPUSHBUTTON, {62, 90, 50, 14}}};
    return data;
}

class DialogTest : public testing::Test {
protected:
    DialogTest() {
        commands.clear();
        m_hand.SetPumping(false);
    }
    INT_PTR Run(std::vector<std::function<void()>> steps) {
        // The steps have to be queued first, because the modal call on the next line returns only
        // after the dialog has ended.
        m_window.Then(std::move(steps));
        return RunDialogOf(MakeTemplate(), nullptr, m_window.GetWindow(), Procedure, 0);
    }
    static int GetFocusId() { return GetDlgCtrlID(GetFocus()); }

    CTestWindow m_window{500, 400};
    CHand m_hand{m_window.GetWindow()};
};

TEST_F(DialogTest, MovesWithTabAndEndsWithEnter) {
    std::vector<int> focus;
    const auto tab = [&] {
        // The focus is noted before the key is fed, so the first entry is where the dialog
        // started.
        focus.push_back(GetFocusId());
        m_hand.Key(VK_TAB);
    };
    // The fifth Tab wraps from OK back to the name field, so Enter is pressed in a field and
    // reaches the default button.
    EXPECT_EQ(Run({tab, tab, tab, tab, tab, [&] { m_hand.Key(VK_RETURN); }}), IDOK + 40);
    EXPECT_THAT(focus, ElementsAre(kName, kCount, kFirst, kApply, IDOK));
}

TEST_F(DialogTest, EnterPressesTheButtonWithTheFocusElseTheDefault) {
    EXPECT_EQ(Run({[&] { m_hand.Key(VK_RETURN); }}), IDOK + 40) << "from a field";
    commands.clear();
    // Two steps back from the name field wrap to OK and then Apply. Apply does not end the dialog,
    // so Escape does, giving IDCANCEL although the template has no such button.
    Run({[&] { m_hand.Key(VK_TAB, {VK_SHIFT}); }, [&] { m_hand.Key(VK_TAB, {VK_SHIFT}); },
         [&] { m_hand.Key(VK_RETURN); }, [&] { m_hand.Key(VK_ESCAPE); }});
    EXPECT_THAT(commands, ElementsAre(kApply, IDCANCEL));
}

TEST_F(DialogTest, ArrowsChooseWithinAGroup) {
    std::vector<int> focus;
    const auto down = [&] {
        // The key takes effect only after the step has returned, so the id noted next is still the
        // focus from before the arrow. The two presses in a row therefore note kFirst and kSecond,
        // and a step of its own notes kThird.
        m_hand.Key(VK_DOWN);
        focus.push_back(GetFocusId());
    };
    bool checked = false;
    HWND dialog = nullptr;
    Run({[&] { m_hand.Key(VK_TAB); }, [&] { m_hand.Key(VK_TAB); }, down, down,
         [&] { focus.push_back(GetFocusId()); }, down,
         [&] {
             focus.push_back(GetFocusId());
             dialog = GetParent(GetFocus());
             // The checks have to be read while the dialog is still open; its controls are gone
             // once Run returns.
             checked = IsDlgButtonChecked(dialog, kFirst) == BST_CHECKED &&
                       IsDlgButtonChecked(dialog, kThird) == BST_UNCHECKED;
             m_hand.Key(VK_ESCAPE);
         }});
    EXPECT_THAT(focus, ElementsAre(kFirst, kSecond, kThird, kThird, kFirst));
    EXPECT_TRUE(checked);
}

TEST_F(DialogTest, LettersGoToTheirControls) {
    std::vector<int> focus;
    Run({[&] { m_hand.Key('A', {VK_MENU}); }, [&] { m_hand.Key('N', {VK_MENU}); },
         [&] { focus.push_back(GetFocusId()); }, [&] { m_hand.Key(VK_ESCAPE); }});
    EXPECT_THAT(commands, ElementsAre(kApply, IDCANCEL));
    EXPECT_THAT(focus, ElementsAre(kName)) << "a text names the field behind it";
}

TEST_F(DialogTest, ReadsNumbersStrictly) {
    const HWND dialog = CreateDialogOf(MakeTemplate(), nullptr, m_window.GetWindow(), Procedure, 0);
    // Blanks around the digits are accepted, but text behind them is not. 4294967295 fits 32 bits
    // only without a sign, so the signed reading has to fail with 0 instead of wrapping to -1.
    const struct {
        const wchar_t* text;
        bool isSigned, good;
        int value;
    } cases[] = {{L"12", false, true, 12},        {L" 7 ", false, true, 7},
                 {L"-3", true, true, -3},         {L"-3", false, false, 0},
                 {L"3 mm", false, false, 0},      {L"99999999999", false, false, 0},
                 {L"4294967295", true, false, 0}, {L"", false, false, 0}};
    for (const auto& one : cases) {
        SetDlgItemTextW(dialog, kCount, one.text);
        // Neither TRUE nor FALSE, so a call that leaves the flag unwritten fails the check below.
        BOOL good = -1;
        EXPECT_EQ(static_cast<int>(GetDlgItemInt(dialog, kCount, &good, one.isSigned)), one.value)
            << one.text;
        EXPECT_EQ(good, one.good) << one.text;
    }
    DestroyWindow(dialog);
}

TEST_F(DialogTest, AMissingTemplateMakesNoWindow) {
    // Failure is null from the modeless call but -1 from the modal one.
    EXPECT_EQ(CreateDialogParamW(nullptr, MAKEINTRESOURCEW(0xBAD), nullptr, Procedure, 0), nullptr);
    EXPECT_EQ(DialogBoxParamW(nullptr, MAKEINTRESOURCEW(0xBAD), nullptr, Procedure, 0), -1);
}

}  // namespace
