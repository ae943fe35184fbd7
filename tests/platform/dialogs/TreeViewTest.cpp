/*
 * Exercises a tree view through its window messages and a simulated hand, and checks the handles,
 * states and notifications that come back. The fixture's helpers wrap the messages for inserting,
 * walking, expanding and locating items. Notifications gather in the parent window until
 * TakeNotifications fetches them, so a test takes them after one step to judge the next alone.
 * Some tests also answer notifications while the tree is still handling a click or an expansion,
 * by changing its items from inside the handler.
 */
#include "platform/controls/TreeView.h"

#include <gmock/gmock.h>

#include <chrono>

#include "Hand.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TreeViewTest : public testing::Test {
protected:
    // Appends an item as the last child of its parent. With children set to 1 the item claims to
    // have children before one exists, which lets a branch be filled later.
    HTREEITEM Insert(HTREEITEM parent, const wchar_t* text, int children = 0, UINT state = 0) {
        TVINSERTSTRUCTW data = {};
        data.hParent = parent;
        data.hInsertAfter = TVI_LAST;
        data.item.mask = TVIF_TEXT | TVIF_CHILDREN | TVIF_STATE;
        data.item.pszText = const_cast<LPWSTR>(text);
        data.item.cChildren = children;
        data.item.state = state;
        // The mask equals the state, so a state of 0 leaves the item's bits alone.
        data.item.stateMask = state;
        return reinterpret_cast<HTREEITEM>(
            SendMessageW(m_tree, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&data)));
    }
    HTREEITEM Get(WPARAM relation, HTREEITEM item = nullptr) const {
        return reinterpret_cast<HTREEITEM>(
            SendMessageW(m_tree, TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(item)));
    }
    bool Expand(HTREEITEM item, WPARAM how) const {
        return SendMessageW(m_tree, TVM_EXPAND, how, reinterpret_cast<LPARAM>(item)) != 0;
    }
    // Starts from a zeroed structure and ignores the result of the message, so a handle that the
    // tree no longer knows yields 0.
    UINT GetState(HTREEITEM item) const {
        TVITEMW data = {};
        data.mask = TVIF_STATE;
        data.hItem = item;
        SendMessageW(m_tree, TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&data));
        return data.state;
    }
    POINT GetLabel(HTREEITEM item) const {
        RECT rect;
        // TVM_GETITEMRECT expects the item's handle in the first bytes of the rectangle that it
        // then overwrites with its answer. Copying the bytes avoids writing a handle through a
        // RECT pointer.
        memcpy(&rect, &item, sizeof item);
        // TRUE asks for the rectangle of the text alone, not of the whole row.
        EXPECT_TRUE(SendMessageW(m_tree, TVM_GETITEMRECT, TRUE, reinterpret_cast<LPARAM>(&rect)));
        return {rect.left + 4, (rect.top + rect.bottom) / 2};
    }
    // The button stands before the label.
    POINT GetButton(HTREEITEM item) const {
        const POINT label = GetLabel(item);
        // GetLabel points 4 pixels into the text, so this lands 8 pixels before the text begins.
        return {label.x - 12, label.y};
    }

    CTestWindow m_window{300, 300};
    CHand m_hand{m_window.GetWindow()};
    // The last argument, 9, is the number by which the tests fetch this tree's notifications.
    const HWND m_tree =
        m_window.Add(WC_TREEVIEWW, L"", WS_TABSTOP | TVS_HASBUTTONS | TVS_LINESATROOT, {10, 10, 210, 260}, 9);
};

TEST_F(TreeViewTest, FillsABranchWhenItOpensForTheFirstTime) {
    const HTREEITEM item = Insert(TVI_ROOT, L"Assembly", 1);
    // The child is inserted while the tree is still asking whether it may expand, so it must look
    // for children after this call. Returning 0 permits the expansion.
    m_window.onNotify = [&](const NMHDR& header) -> LRESULT {
        if (header.code == TVN_ITEMEXPANDINGW) {
            Insert(reinterpret_cast<const NMTREEVIEWW&>(header).itemNew.hItem, L"Part");
        }
        return 0;
    };
    EXPECT_TRUE(Expand(item, TVE_EXPAND));
    EXPECT_THAT(m_window.TakeNotifications(9), ElementsAre(TVN_ITEMEXPANDINGW, TVN_ITEMEXPANDEDW));
    EXPECT_NE(Get(TVGN_CHILD, item), nullptr);
    // The first expansion has marked the item as opened once. Closing and reopening it by message
    // then sends nothing, which is why the list stays empty below.
    EXPECT_TRUE(Expand(item, TVE_COLLAPSE));
    EXPECT_TRUE(Expand(item, TVE_TOGGLE));
    EXPECT_THAT(m_window.TakeNotifications(9), IsEmpty()) << "later messages tell nobody";

    // Without this the handler could insert a second child if the click were to expand the item.
    m_window.onNotify = nullptr;
    m_hand.Click(m_tree, GetButton(item));
    EXPECT_THAT(m_window.TakeNotifications(9), ElementsAre(TVN_ITEMEXPANDINGW, TVN_ITEMEXPANDEDW))
        << "clicks always do";
    // The toggle had left the branch open, so the click on its button closes it.
    EXPECT_FALSE(GetState(item) & TVIS_EXPANDED);
}

TEST_F(TreeViewTest, TellsOfTheClickBeforeTheSelectionChanges) {
    const HTREEITEM first = Insert(TVI_ROOT, L"First"), second = Insert(TVI_ROOT, L"Second");
    m_hand.Click(m_tree, GetLabel(second));
    // NM_CLICK has to come first, because a parent may still change the tree before the selection
    // moves.
    EXPECT_THAT(m_window.TakeNotifications(9), ElementsAre(NM_CLICK, TVN_SELCHANGINGW, TVN_SELCHANGEDW));
    EXPECT_EQ(Get(TVGN_CARET), second);
    EXPECT_TRUE(GetState(second) & TVIS_SELECTED);
    // A selection made by message reports the same two changes, but no click.
    SendMessageW(m_tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(first));
    EXPECT_THAT(m_window.TakeNotifications(9), ElementsAre(TVN_SELCHANGINGW, TVN_SELCHANGEDW));
}

TEST_F(TreeViewTest, MayBeRefilledInsideTheClick) {
    const HTREEITEM old = Insert(TVI_ROOT, L"Old");
    HTREEITEM fresh = nullptr;
    m_window.onNotify = [&](const NMHDR& header) -> LRESULT {
        if (header.code == NM_CLICK) {
            // The clicked item disappears while the tree is still handling the click on it. The
            // tree must look again afterwards instead of going on with the handle it found before.
            SendMessageW(m_tree, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(TVI_ROOT));
            fresh = Insert(TVI_ROOT, L"New");
        }
        return 0;
    };
    m_hand.Click(m_tree, GetLabel(old));
    // If the new item got the old handle, the rest of the click would select it, and a stale
    // handle would seem alive.
    EXPECT_NE(fresh, old);
    EXPECT_EQ(Get(TVGN_ROOT), fresh);
    EXPECT_EQ(Get(TVGN_CARET), nullptr);
    EXPECT_EQ(GetState(old), 0u) << "a dead handle answers nothing";
}

TEST_F(TreeViewTest, ShowsSeveralItemsAsSelected) {
    const HTREEITEM items[] = {Insert(TVI_ROOT, L"A"), Insert(TVI_ROOT, L"B"), Insert(TVI_ROOT, L"C")};
    for (const HTREEITEM item : items) {
        TVITEMW data = {};
        data.mask = TVIF_STATE;
        data.hItem = item;
        // Sets the selected bit directly and does not move the caret, so three items can carry it
        // together.
        data.state = data.stateMask = TVIS_SELECTED;
        SendMessageW(m_tree, TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&data));
    }
    // There was no caret before, so no item loses its selected bit when the second one receives
    // the caret.
    SendMessageW(m_tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(items[1]));
    EXPECT_TRUE(GetState(items[0]) & TVIS_SELECTED);
    EXPECT_TRUE(GetState(items[2]) & TVIS_SELECTED);
}

TEST_F(TreeViewTest, IsUsedWithKeys) {
    const HTREEITEM frame = Insert(TVI_ROOT, L"Frame", 1), wheel = Insert(TVI_ROOT, L"Wheel"),
                    window = Insert(TVI_ROOT, L"Window");
    const HTREEITEM bolt = Insert(frame, L"Bolt");
    SetFocus(m_tree);
    // With no caret yet, the first Down goes to the first row.
    m_hand.Key(VK_DOWN);
    EXPECT_EQ(Get(TVGN_CARET), frame);
    m_hand.Key(VK_RIGHT);
    // The first Right opens Frame and the second steps to its child.
    m_hand.Key(VK_RIGHT);
    EXPECT_EQ(Get(TVGN_CARET), bolt);
    m_hand.Key(VK_LEFT);
    // The way back mirrors it: the first Left goes from Bolt to its parent, the second closes the
    // parent.
    m_hand.Key(VK_LEFT);
    EXPECT_FALSE(GetState(frame) & TVIS_EXPANDED);
    m_hand.Type(L"w");
    EXPECT_EQ(Get(TVGN_CARET), wheel);
    // Typed at once after the first, this must not be searched for as "ww", which would match
    // nothing; it moves from Wheel to the next item with a w.
    m_hand.Type(L"w");
    EXPECT_EQ(Get(TVGN_CARET), window) << "the same letter goes on";
    m_hand.Key(VK_HOME);
    EXPECT_EQ(Get(TVGN_CARET), frame);
}

TEST_F(TreeViewTest, GivesTheSelectionToTheNeighbourOfADeletedItem) {
    const HTREEITEM first = Insert(TVI_ROOT, L"A"), second = Insert(TVI_ROOT, L"B"),
                    third = Insert(TVI_ROOT, L"C");
    SendMessageW(m_tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(second));
    SendMessageW(m_tree, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(second));
    // The caret goes to the following sibling, not back to the first item.
    EXPECT_EQ(Get(TVGN_CARET), third);
    EXPECT_EQ(Get(TVGN_NEXT, first), third);
}

TEST_F(TreeViewTest, BeginsADrag) {
    const HTREEITEM item = Insert(TVI_ROOT, L"View");
    m_hand.Press(m_tree, GetLabel(item));
    m_hand.MoveTo(m_tree, {100, 100});
    // The button is still down here. Moving far enough starts the drag, and neither a click nor a
    // change of selection is reported along with it.
    EXPECT_THAT(m_window.TakeNotifications(9), ElementsAre(TVN_BEGINDRAGW));
    m_hand.Release();
    EXPECT_THAT(m_window.TakeNotifications(9), IsEmpty()) << "a drag is no click";
}

TEST_F(TreeViewTest, WalksRowsInBothDirections) {
    // Item a is marked as expanded before it has a child, so a1 becomes a row as soon as it is
    // inserted. Item b stays closed and hides b1.
    const HTREEITEM a = Insert(TVI_ROOT, L"a", 1, TVIS_EXPANDED), b = Insert(TVI_ROOT, L"b", 1);
    const HTREEITEM a1 = Insert(a, L"a1"), hidden = Insert(b, L"b1"), c = Insert(TVI_ROOT, L"c");
    std::vector<HTREEITEM> down, up;
    for (HTREEITEM item = Get(TVGN_ROOT); item; item = Get(TVGN_NEXTVISIBLE, item)) {
        down.push_back(item);
    }
    for (HTREEITEM item = c; item; item = Get(TVGN_PREVIOUSVISIBLE, item)) {
        // Inserting at the front turns the upward walk around, so both lists can be compared
        // directly.
        up.insert(up.begin(), item);
    }
    EXPECT_THAT(down, ElementsAre(a, a1, b, c));
    EXPECT_EQ(up, down);
    SendMessageW(m_tree, TVM_ENSUREVISIBLE, 0, reinterpret_cast<LPARAM>(hidden));
    EXPECT_EQ(Get(TVGN_NEXTVISIBLE, b), hidden) << "what must be seen opens what hides it";
}

}  // namespace
