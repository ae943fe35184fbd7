/*
 * Works an up-down, a slider and a scroll bar with a simulated hand inside a parent window, then
 * checks the positions they hold and the scroll codes they report. The fixture's handler appends
 * what the parent hears to one list. Take hands that list out and leaves it empty, so a later Take
 * shows just what came after the earlier one.
 */
#include <gmock/gmock.h>

#include "Hand.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ScrollBar.h"
#include "platform/controls/Slider.h"
#include "platform/controls/UpDown.h"

namespace {

using testing::ElementsAre;
using testing::Pair;

class RangeControlsTest : public testing::Test {
protected:
    RangeControlsTest() {
        m_window.onScroll = [this](UINT code, int position) { m_scrolls.emplace_back(code, position); };
    }
    std::vector<std::pair<UINT, int>> Take() { return std::exchange(m_scrolls, {}); }

    CTestWindow m_window{300, 300};
    // Built from m_window, so it has to be declared after it.
    CHand m_hand{m_window.GetWindow()};
    std::vector<std::pair<UINT, int>> m_scrolls;
};

TEST_F(RangeControlsTest, UpDownCountsInItsField) {
    // UDS_AUTOBUDDY picks the window that comes before the arrows, so the field must be added
    // first.
    const HWND field = m_window.Add(WC_EDITW, L"", WS_BORDER, {10, 10, 90, 34}, 1);
    const HWND arrows =
        m_window.Add(UPDOWN_CLASSW, L"", UDS_AUTOBUDDY | UDS_ALIGNRIGHT | UDS_SETBUDDYINT, {}, 2);
    SendMessageW(arrows, UDM_SETRANGE32, 1, 20);
    SetWindowTextW(field, L"19");
    m_hand.Click(arrows, {5, 4});
    // This click would lead to 21, but the range ends at 20.
    m_hand.Click(arrows, {5, 4});
    EXPECT_EQ(GetText(field), L"20") << "from what a person typed, up to the end";
    m_hand.Click(arrows, {5, 20});
    EXPECT_EQ(SendMessageW(arrows, UDM_GETPOS, 0, 0), 19);
    SetWindowTextW(field, L"200");
    // UDM_GETPOS reports failure in its high word; 200 lies above the range of 1 to 20.
    EXPECT_NE(HIWORD(static_cast<uintptr_t>(SendMessageW(arrows, UDM_GETPOS, 0, 0))), 0)
        << "no number in range";
}

TEST_F(RangeControlsTest, UpDownTellsItsParent) {
    const HWND arrows = m_window.Add(UPDOWN_CLASSW, L"", UDS_HORZ, {10, 10, 50, 30}, 2);
    SendMessageW(arrows, UDM_SETRANGE32, 0, 10);
    // In the right half of the 40 pixels, so the position goes from 0 to 1.
    m_hand.Click(arrows, {30, 10});
    EXPECT_THAT(Take(), ElementsAre(Pair(SB_THUMBPOSITION, 1), Pair(SB_ENDSCROLL, 1)));
    // A nonzero answer to UDN_DELTAPOS forbids the step.
    m_window.onNotify = [](const NMHDR& header) -> LRESULT { return header.code == UDN_DELTAPOS; };
    m_hand.Click(arrows, {30, 10});
    EXPECT_EQ(SendMessageW(arrows, UDM_GETPOS, 0, 0), 1) << "forbidden by the parent";
}

TEST_F(RangeControlsTest, SliderFollowsTheMouseAndTheKeys) {
    const HWND slider =
        m_window.Add(TRACKBAR_CLASSW, L"", WS_TABSTOP, {10, 10, 226, 40}, 3);  // 200 pixels of way
    RECT knob;
    SendMessageW(slider, TBM_GETTHUMBRECT, 0, reinterpret_cast<LPARAM>(&knob));
    m_hand.Press(slider, {knob.left + 8, knob.top + 8});
    // The press took the knob by its middle. Moving 100 of the 200 pixels is half of the default
    // range of 0 to 100, hence 50. The y of 100 lies below the slider, so the drag has to go on
    // outside it.
    m_hand.MoveTo(slider, {knob.left + 108, 100});
    EXPECT_EQ(SendMessageW(slider, TBM_GETPOS, 0, 0), 50);
    m_hand.Release();
    EXPECT_EQ(Take().back().first, static_cast<UINT>(TB_ENDTRACK));
    m_hand.Key(VK_RIGHT);
    EXPECT_EQ(SendMessageW(slider, TBM_GETPOS, 0, 0), 51);
    m_hand.Key(VK_END);
    EXPECT_EQ(SendMessageW(slider, TBM_GETPOS, 0, 0), 100);
}

TEST_F(RangeControlsTest, ScrollBarGoesByPagesAndByItsThumb) {
    const HWND bar = m_window.Add(WC_SCROLLBARW, L"", SBS_VERT, {10, 10, 22, 210}, 4);
    const SCROLLINFO info = {sizeof info, SIF_RANGE | SIF_PAGE | SIF_POS, 0, 199, 50, 0, 0};
    SetScrollInfo(bar, SB_CTL, &info, TRUE);
    // Nobody answers SB_PAGEDOWN with a new position, so the thumb is still at the top for the
    // press that follows.
    m_hand.Click(bar, {5, 150});
    EXPECT_THAT(Take(), ElementsAre(Pair(SB_PAGEDOWN, 0), Pair(SB_ENDSCROLL, 0)));
    m_hand.Press(bar, {5, 10});
    // The thumb fills 50 of the 200 pixels. The other 150 stand for positions 0 to 150, so 75
    // pixels give 75.
    m_hand.MoveTo(bar, {5, 85});
    m_hand.Release();
    EXPECT_THAT(Take(),
                ElementsAre(Pair(SB_THUMBTRACK, 75), Pair(SB_THUMBPOSITION, 75), Pair(SB_ENDSCROLL, 0)));
}

}  // namespace
