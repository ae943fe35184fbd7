/*
 * Works the controls the way a person does, with mouse and keys sent to the screen, and checks
 * what the windows make of it. Each test opens a frame window, adds controls with ids, waits for
 * the window and settles before the first input. Input takes effect only while messages are
 * handled, so results are awaited with RunUntil or WaitFor and not read at once. The log holds
 * what the frame was told, as "command" or "notify" with the id of the control and a code.
 */
#include <cstring>

#include "ScreenFixture.h"
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListBox.h"
#include "platform/controls/TreeView.h"
#include "platform/dialogs/Dialogs.h"

namespace {

HTREEITEM AddItem(HWND tree, HTREEITEM parent, const wchar_t* text) {
    TVINSERTSTRUCTW insert{};
    insert.hParent = parent;
    // Each new item goes behind its siblings, so the tree keeps the order of the calls.
    insert.hInsertAfter = TVI_LAST;
    insert.item.mask = TVIF_TEXT;
    insert.item.pszText = const_cast<wchar_t*>(text);
    return reinterpret_cast<HTREEITEM>(
        SendMessageW(tree, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&insert)));
}

// The message expects the item handle in the first bytes of the very RECT that it fills with the
// answer, hence the memcpy. TRUE asks for the text alone, so a click in its middle hits the label
// and not the button that opens the item.
POINT GetMiddle(HWND tree, HTREEITEM item) {
    RECT rect{};
    std::memcpy(&rect, &item, sizeof item);
    SendMessageW(tree, TVM_GETITEMRECT, TRUE, reinterpret_cast<LPARAM>(&rect));
    return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
}

}  // namespace

TEST_F(ScreenTest, ButtonsArePressedByMouseAndKeys) {
    const HWND window = Open({100, 100, 500, 400}, L"Frame");
    const HWND first = Add(window, WC_BUTTONW, L"&First", 0, {20, 20, 120, 44}, 1);
    const HWND box = Add(window, WC_BUTTONW, L"&Check", BS_AUTOCHECKBOX, {20, 60, 120, 80}, 2);
    GetScreen().WaitForWindow("Frame");
    Settle();
    ClickInto(first, 10, 10);
    EXPECT_TRUE(WaitFor("command 1 0"));
    GetScreen().Keys({"Tab"});
    // The click gave the focus to the first button, so Tab moves on to the box.
    EXPECT_TRUE(RunUntil([&] { return GetFocus() == box; }));
    GetScreen().Keys({"space"});
    EXPECT_TRUE(WaitFor("command 2 0"));
    // BS_AUTOCHECKBOX switches its mark by itself; the frame does nothing for it.
    EXPECT_EQ(SendMessageW(box, BM_GETCHECK, 0, 0), BST_CHECKED);
    // The & in "&First" makes F its Alt key, which works although the box has the focus.
    GetScreen().Keys({"Alt_L", "f"});
    EXPECT_TRUE(WaitFor("command 1 0"));
    // Pressed, but let go elsewhere: no click.
    m_log.clear();
    GetScreen().Drag(130, 130, 400, 380);
    // That something does not happen cannot be awaited, so the messages are worked off before the
    // log is read.
    Settle();
    EXPECT_FALSE(HasLogged("command 1 0"));
}

TEST_F(ScreenTest, TextIsTypedSelectedAndCopied) {
    const HWND window = Open({100, 100, 500, 400}, L"Frame");
    const HWND from = Add(window, WC_EDITW, L"", WS_BORDER | ES_AUTOHSCROLL, {20, 20, 220, 44}, 1);
    const HWND to = Add(window, WC_EDITW, L"", WS_BORDER | ES_AUTOHSCROLL, {20, 60, 220, 84}, 2);
    GetScreen().WaitForWindow("Frame");
    Settle();
    ClickInto(from, 20, 10);
    GetScreen().Type("Gear 12.5");
    // Waits for the whole text before editing. BackSpace then takes the 5, and Home with Delete
    // takes the G, which leaves "ear 12.".
    EXPECT_TRUE(RunUntil([&] { return GetText(from) == L"Gear 12.5"; }));
    GetScreen().Keys({"BackSpace"});
    GetScreen().Keys({"Home"});
    GetScreen().Keys({"Delete"});
    EXPECT_TRUE(RunUntil([&] { return GetText(from) == L"ear 12."; }));
    GetScreen().Keys({"Control_L", "a"});
    GetScreen().Keys({"Control_L", "c"});
    GetScreen().Keys({"Tab"});
    GetScreen().Type("x");
    GetScreen().Keys({"Control_L", "v"});
    // The x was typed before the paste, and the copied text goes in behind it.
    EXPECT_TRUE(RunUntil([&] { return GetText(to) == L"xear 12."; }));
}

TEST_F(ScreenTest, FastKeysAfterTabGoToTheNextField) {
    const HWND window = Open({100, 100, 500, 400}, L"Frame");
    const HWND one = Add(window, WC_EDITW, L"", WS_BORDER, {20, 20, 220, 44}, 1);
    const HWND two = Add(window, WC_EDITW, L"", WS_BORDER, {20, 60, 220, 84}, 2);
    GetScreen().WaitForWindow("Frame");
    Settle();
    ClickInto(one, 20, 10);
    // Everything is in the queue before the first key is read.
    GetScreen().Type("ab\tcd");
    // Each key has to go to the field that has the focus when its turn comes. So "ab" lands in the
    // first field and "cd" in the second, then Tab leads back to the first, where "e" replaces the
    // selected "ab".
    GetScreen().Keys({"Tab"});
    GetScreen().Type("e");
    EXPECT_TRUE(RunUntil([&] { return GetText(one) == L"e"; })) << "back again, where all is selected";
    EXPECT_EQ(GetText(two), L"cd");
}

TEST_F(ScreenTest, TreesOpenAndSelect) {
    const HWND window = Open({100, 100, 500, 400}, L"Frame");
    const HWND tree = Add(window, WC_TREEVIEWW, L"", TVS_HASBUTTONS, {20, 20, 220, 220}, 3);
    const HTREEITEM root = AddItem(tree, TVI_ROOT, L"Gearbox");
    const HTREEITEM child = AddItem(tree, root, L"Housing");
    GetScreen().WaitForWindow("Frame");
    Settle();
    const POINT onRoot = GetMiddle(tree, root);
    // Selects the root and gives the tree the focus that the keys below need.
    ClickInto(tree, onRoot.x, onRoot.y);
    EXPECT_TRUE(WaitFor("notify 3 " + std::to_string(TVN_SELCHANGEDW)));
    GetScreen().Keys({"Right"});
    EXPECT_TRUE(WaitFor("notify 3 " + std::to_string(TVN_ITEMEXPANDEDW)));
    // The child can be reached only because Right has opened the root before.
    GetScreen().Keys({"Down"});
    EXPECT_TRUE(RunUntil([&] {
        return SendMessageW(tree, TVM_GETNEXTITEM, TVGN_CARET, 0) == reinterpret_cast<LRESULT>(child);
    }));
}

TEST_F(ScreenTest, AListIsScrolledByTheWheelAndDropsFromItsField) {
    const HWND window = Open({100, 100, 500, 400}, L"Frame");
    const HWND list = Add(window, WC_LISTBOXW, L"", WS_VSCROLL | LBS_NOTIFY, {20, 20, 170, 120}, 4);
    const HWND combo = Add(window, WC_COMBOBOXW, L"", CBS_DROPDOWNLIST, {200, 20, 350, 200}, 5);
    // Fifty rows are far more than the list can show, so there is something to scroll.
    for (int i = 0; i < 50; ++i) {
        const std::wstring text = L"Row " + std::to_wstring(i);
        SendMessageW(list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.c_str()));
        SendMessageW(combo, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.c_str()));
    }
    GetScreen().WaitForWindow("Frame");
    Settle();
    // The pointer is over the list, and a negative turn moves towards the end, so the top row is
    // no longer row 0.
    GetScreen().Wheel(150, 150, -2);
    EXPECT_TRUE(RunUntil([&] { return SendMessageW(list, LB_GETTOPINDEX, 0, 0) > 0; }));
    ClickInto(combo, 20, 10);
    EXPECT_TRUE(RunUntil([&] { return SendMessageW(combo, CB_GETDROPPEDSTATE, 0, 0) != 0; }));
    Settle();
    // This point is below the field, in the second row of the dropped list, whose index is 1.
    ClickInto(combo, 20, 24 + 33);
    EXPECT_TRUE(WaitFor("command 5 " + std::to_string(CBN_SELCHANGE)));
    EXPECT_EQ(SendMessageW(combo, CB_GETCURSEL, 0, 0), 1);
    // A click beside the list closes it, also into another program.
    ClickInto(combo, 20, 10);
    EXPECT_TRUE(RunUntil([&] { return SendMessageW(combo, CB_GETDROPPEDSTATE, 0, 0) != 0; }));
    Settle();
    // This point lies outside the frame, so the click does not fall on one of its controls.
    GetScreen().Click(950, 650);
    EXPECT_TRUE(RunUntil([&] { return SendMessageW(combo, CB_GETDROPPEDSTATE, 0, 0) == 0; }));
}
