/*
 * Sends messages with both parameters zero to one control of each listed class, and expects the
 * window to survive. A zero here stands for a null pointer as well as for an index or handle of 0,
 * so a handler must check before it uses either. A second test passes null to the common dialog
 * functions and expects their failure values.
 */
#include <gtest/gtest.h>

#include <set>

#include "platform/controls/MdiClient.h"
#include "platform/controls/Progress.h"
#include "platform/controls/Rebar.h"
#include "platform/controls/StatusBar.h"
#include "platform/controls/Tab.h"
#include "platform/controls/ToolTip.h"

#include "Hand.h"
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListBox.h"
#include "platform/controls/ListView.h"
#include "platform/controls/ScrollBar.h"
#include "platform/controls/Slider.h"
#include "platform/controls/Static.h"
#include "platform/controls/TreeView.h"
#include "platform/controls/UpDown.h"
#include "platform/dialogs/CommonDialogs.h"

namespace {

// Every message that a control knows, and many that it does not, with nothing in it.
class NullTest : public testing::TestWithParam<const wchar_t*> {};

TEST_P(NullTest, MessagesWithoutTheirPointersDoNoHarm) {
    CTestWindow window(300, 200);
    const HWND control = window.Add(GetParam(), L"text", WS_TABSTOP, {10, 10, 200, 100}, 5);
    // Ends the test here if the window class cannot be created, since the messages would otherwise
    // go to no window.
    ASSERT_NE(control, nullptr);
    // What only windows themselves send, what ends them or the program, and what waits for a person.
    const std::set<UINT> others = {
        WM_CLOSE,         WM_QUIT,        WM_NCCREATE,          WM_NCDESTROY,
        WM_GETMINMAXINFO, WM_NCCALCSIZE,  WM_WINDOWPOSCHANGING, WM_WINDOWPOSCHANGED,
        WM_STYLECHANGING, WM_STYLECHANGED,
        WM_CONTEXTMENU,   WM_RBUTTONUP};
    // Starting at WM_SIZE (5) leaves out WM_CREATE and WM_DESTROY. The end lies above the ranges
    // that begin at WM_USER (0x400), LVM_FIRST (0x1000) and TVM_FIRST (0x1100).
    for (UINT message = WM_SIZE; message < 0x1700; ++message) {
        if (!others.count(message)) {
            SendMessageW(control, message, 0, 0);
        }
    }
    // The mouse messages among those sent can leave the control with the capture, which would
    // still hold when the next class is tested.
    ReleaseCapture();
    // Handles what the control has posted to itself or its parent, so trouble that comes later
    // still falls into this test.
    Pump();
    EXPECT_TRUE(IsWindow(control));
}

INSTANTIATE_TEST_SUITE_P(Controls, NullTest,
                         testing::Values(WC_BUTTONW, WC_STATICW, WC_EDITW, WC_LISTBOXW, WC_COMBOBOXW,
                                         WC_TREEVIEWW, WC_LISTVIEWW, UPDOWN_CLASSW, TRACKBAR_CLASSW,
                                         WC_SCROLLBARW, WC_DIALOGW, TOOLBARCLASSNAMEW, REBARCLASSNAMEW,
                                         STATUSCLASSNAMEW, PROGRESS_CLASSW, WC_TABCONTROLW, TOOLTIPS_CLASSW,
                                         MDICLIENT_CLASSW));

TEST(CommonDialogs, FailWithoutTheirStructure) {
    EXPECT_FALSE(GetOpenFileNameW(nullptr));
    EXPECT_FALSE(GetSaveFileNameW(nullptr));
    EXPECT_FALSE(ChooseColorW(nullptr));
    EXPECT_FALSE(ChooseFontW(nullptr));
    EXPECT_FALSE(PrintDlgW(nullptr));
    EXPECT_FALSE(PageSetupDlgW(nullptr));
    // Failure is -1 here, because 0 is the answer for a cancelled sheet.
    EXPECT_EQ(PropertySheetW(nullptr), -1);
    EXPECT_EQ(CreatePropertySheetPageW(nullptr), nullptr);
    EXPECT_FALSE(IsDialogMessageW(nullptr, nullptr));
    // A buffer of length 0 has no room even for a terminator, so nothing may be written.
    EXPECT_EQ(GetDlgItemTextW(nullptr, 1, nullptr, 0), 0u);
}

}  // namespace
