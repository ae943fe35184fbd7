/*
 * Exercises a list view in report mode: sorting, selecting, check boxes, text buffers, column
 * widths, and a parent that interferes during a notification. The fixture makes a control with one
 * column, and its helpers wrap the LVM messages. The tests click at places which the control
 * itself reports, or at fixed points in its header and empty area. Some of them install onNotify,
 * which runs in the middle of the click that causes it.
 */
#include "platform/controls/ListView.h"

#include <gmock/gmock.h>

#include "Hand.h"

namespace {

using testing::ElementsAre;

class ListViewTest : public testing::Test {
protected:
    // The body runs after the members are initialized, so m_list exists by now. The width of 120
    // matters to the resizing test, which grabs the column's border at x = 120.
    ListViewTest() {
        LVCOLUMNW column = {LVCF_WIDTH | LVCF_TEXT, 0, 120, const_cast<LPWSTR>(L"Name"), 0, 0};
        Send(LVM_INSERTCOLUMNW, 0, &column);
    }
    // The pointer parameter also carries plain numbers, such as LVNI_SELECTED cast to a pointer,
    // since both travel as LPARAM.
    LRESULT Send(UINT message, WPARAM wParam, const void* data = nullptr) const {
        return SendMessageW(m_list, message, wParam, reinterpret_cast<LPARAM>(data));
    }
    void Insert(int place, const wchar_t* text, LPARAM value = 0) const {
        LVITEMW item = {};
        item.mask = LVIF_TEXT | LVIF_PARAM;
        item.iItem = place;
        item.pszText = const_cast<LPWSTR>(text);
        item.lParam = value;
        Send(LVM_INSERTITEMW, 0, &item);
    }
    std::wstring GetItemText(int item) const {
        wchar_t text[64];
        LVITEMW data = {};
        data.pszText = text;
        data.cchTextMax = 64;
        Send(LVM_GETITEMTEXTW, static_cast<WPARAM>(item), &data);
        return text;
    }
    std::vector<std::wstring> GetTexts() const {
        std::vector<std::wstring> texts;
        for (int i = 0; i < Send(LVM_GETITEMCOUNT, 0); ++i) {
            texts.push_back(GetItemText(i));
        }
        return texts;
    }
    std::vector<int> GetSelected() const {
        std::vector<int> items;
        // LVM_GETNEXTITEM looks behind the item it is given, so -1 lets the search begin with item
        // 0; the answer -1 ends the loop.
        for (auto i = Send(LVM_GETNEXTITEM, static_cast<WPARAM>(-1), reinterpret_cast<void*>(LVNI_SELECTED));
             i >= 0;
             i = Send(LVM_GETNEXTITEM, static_cast<WPARAM>(i), reinterpret_cast<void*>(LVNI_SELECTED))) {
            items.push_back(static_cast<int>(i));
        }
        return items;
    }
    POINT GetPlaceOf(int item, int part = LVIR_LABEL) const {
        // LVM_GETITEMRECT reads the wanted part from rect.left and then overwrites the whole
        // structure with the rectangle. The result is a point 3 pixels inside the left edge,
        // halfway down the row.
        RECT rect = {part, 0, 0, 0};
        Send(LVM_GETITEMRECT, static_cast<WPARAM>(item), &rect);
        return {rect.left + 3, (rect.top + rect.bottom) / 2};
    }
    UINT GetState(int item) const {
        // The last argument is a mask of the wanted bits; 0xFFFF includes bits 12 to 15, which
        // hold the number of the state image.
        return static_cast<UINT>(SendMessageW(m_list, LVM_GETITEMSTATE, static_cast<WPARAM>(item), 0xFFFF));
    }

    CTestWindow m_window{300, 300};
    CHand m_hand{m_window.GetWindow()};
    // Declared last because its initializer calls m_window. The id 4 is the one that
    // TakeNotifications is asked for.
    const HWND m_list = m_window.Add(WC_LISTVIEWW, L"", WS_TABSTOP | LVS_REPORT, {10, 10, 210, 210}, 4);
};

// Some callers' compare functions know only "before" and "behind".
int CALLBACK NeverEqual(LPARAM first, LPARAM second, LPARAM) {
    // Two equal values give 1 in either order, so each claims to belong behind the other. A sort
    // must neither loop for ever nor leave its range over such answers.
    return first < second ? -1 : 1;
}

TEST_F(ListViewTest, SortsWithACompareFunctionThatIsNeverEqual) {
    for (int i = 0; i < 300; ++i) {
        // Spreads the values 0 to 9 evenly, 30 items each, in the order 0, 9, 8, 7 and so on, so
        // the sort meets many equal pairs.
        Insert(i, std::to_wstring(i).c_str(), (i * 7919) % 10);
    }
    // The compare function gets the lParam values of two items, not their indexes; the 0 is its
    // third argument, which it ignores.
    Send(LVM_SORTITEMS, 0, reinterpret_cast<const void*>(&NeverEqual));
    LPARAM last = 0;
    for (int i = 0; i < 300; ++i) {
        LVITEMW item = {};
        item.mask = LVIF_PARAM;
        item.iItem = i;
        ASSERT_TRUE(Send(LVM_GETITEMW, 0, &item));
        EXPECT_GE(item.lParam, last);
        last = item.lParam;
    }
}

TEST_F(ListViewTest, SelectsLikeEveryList) {
    for (int i = 0; i < 5; ++i) {
        Insert(i, std::to_wstring(i).c_str());
    }
    m_hand.Click(m_list, GetPlaceOf(1));
    EXPECT_THAT(GetSelected(), ElementsAre(1));
    // The click made item 1 the anchor; each Shift+Down extends the range by one row, to 2 and
    // then to 3.
    m_hand.Key(VK_DOWN, {VK_SHIFT});
    m_hand.Key(VK_DOWN, {VK_SHIFT});
    EXPECT_THAT(GetSelected(), ElementsAre(1, 2, 3));
    m_hand.Click(m_list, GetPlaceOf(2));
    EXPECT_THAT(GetSelected(), ElementsAre(2)) << "a click on one of several leaves that one";
    m_hand.Type(L"4");
    EXPECT_THAT(GetSelected(), ElementsAre(4));
    // Five rows do not reach down to y = 180, so this click hits the empty area and clears the
    // selection.
    m_hand.Click(m_list, {20, 180});
    EXPECT_TRUE(GetSelected().empty());
}

TEST_F(ListViewTest, ChecksWithoutSelecting) {
    SendMessageW(m_list, LVM_SETEXTENDEDLISTVIEWSTYLE, 0, LVS_EX_CHECKBOXES | LVS_EX_FULLROWSELECT);
    Insert(0, L"Covers");
    // The state image number sits in bits 12 to 15: image 1 (0x1000) is an empty box, image 2
    // (0x2000) a checked one.
    EXPECT_EQ(GetState(0) & LVIS_STATEIMAGEMASK, 0x1000u);
    // The parent finds out by the pointer what was clicked.
    UINT flags = 0;
    m_window.onNotify = [&](const NMHDR& header) -> LRESULT {
        if (header.code == LVN_ITEMCHANGED) {
            LVHITTESTINFO hit = {};
            GetCursorPos(&hit.pt);
            ScreenToClient(m_list, &hit.pt);
            Send(LVM_HITTEST, 0, &hit);
            flags = hit.flags;
        }
        return 0;
    };
    // x = 10 lies in the check box, left of the label. Even with LVS_EX_FULLROWSELECT the click
    // there must toggle the box and select nothing.
    m_hand.Click(m_list, {10, GetPlaceOf(0).y});
    EXPECT_EQ(GetState(0) & LVIS_STATEIMAGEMASK, 0x2000u);
    EXPECT_EQ(flags, LVHT_ONITEMSTATEICON);
    EXPECT_TRUE(GetSelected().empty());
}

TEST_F(ListViewTest, FillsTextBuffersUpToTheirLength) {
    Insert(0, L"Transmission");
    wchar_t text[8];
    LVITEMW item = {};
    item.pszText = text;
    // The limit counts the terminator: 6 leaves room for the five characters of "Trans", and 5 is
    // the length returned.
    item.cchTextMax = 6;
    EXPECT_EQ(Send(LVM_GETITEMTEXTW, 0, &item), 5);
    EXPECT_STREQ(text, L"Trans");
}

TEST_F(ListViewTest, MayLoseItsItemsInsideTheClick) {
    Insert(0, L"A");
    Insert(1, L"B");
    m_window.onNotify = [&](const NMHDR& header) -> LRESULT {
        if (header.code == LVN_ITEMCHANGED) {
            // The control is still handling the click when its items vanish, so after a
            // notification it must not rely on an index or item it held before.
            Send(LVM_DELETEALLITEMS, 0);
        }
        return 0;
    };
    m_hand.Click(m_list, GetPlaceOf(1));
    EXPECT_EQ(Send(LVM_GETITEMCOUNT, 0), 0);
}

TEST_F(ListViewTest, ResizesColumnsAndTellsOfClicksOnTheirTitles) {
    // Grabs the right border of the title at x = 120; dragging it by 30 makes the column 150 wide.
    m_hand.Press(m_list, {120, 10});
    m_hand.MoveTo(m_list, {150, 10});
    m_hand.Release();
    EXPECT_EQ(Send(LVM_GETCOLUMNWIDTH, 0), 150);
    // Drops what the dragging reported, so that only the click's own code is left to compare.
    m_window.TakeNotifications(4);
    m_hand.Click(m_list, {50, 10});
    EXPECT_THAT(m_window.TakeNotifications(4), ElementsAre(LVN_COLUMNCLICK));
}

TEST_F(ListViewTest, TakesTheWidthOfItsTexts) {
    Insert(0, L"short");
    Insert(1, L"a much longer text than that");
    SendMessageW(m_list, LVM_SETCOLUMNWIDTH, 0, LVSCW_AUTOSIZE);
    const LRESULT text = Send(LVM_GETSTRINGWIDTHW, 0, L"a much longer text than that");
    // The automatic width follows the longest text and adds some space, but less than 40 pixels.
    EXPECT_GT(Send(LVM_GETCOLUMNWIDTH, 0), text);
    EXPECT_LT(Send(LVM_GETCOLUMNWIDTH, 0), text + 40);
}

}  // namespace
