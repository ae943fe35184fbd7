/*
 * Drives the viewer's frame window from outside, as a user or a host program would, and checks
 * what comes of it. The tests open sample documents, feed pointer, wheel, key and command input
 * through the helpers of the ViewerTest fixture, and then compare cameras, selections, window
 * states or whole pictures. Pictures are compared pixel for pixel, so a highlight or a camera
 * shift left behind makes a test fail. Answers to message boxes and file dialogs are queued before
 * the action that brings them up, because the dialog runs inside that call.
 */
#include "frame/Viewer.h"

#include <fstream>

#include "core/CommandIds.h"
#include "core/FrameMessages.h"
#include "core/OptionIds.h"
#include "core/ResourceIds.h"
#include "platform/controls/Tab.h"
#include "platform/controls/TreeView.h"

namespace {

float Distance(const CVector3& a, const CVector3& b) { return (a - b).Length(); }

}  // namespace

// Turning shows in three facts together: the eye has moved, the target has not, and the distance
// between them is the same. The limits are parts of that distance, so they do not depend on the
// size of the model.
TEST_F(ViewerTest, AMiddleDragTurnsTheModelAboutItsCentre) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    const CViewCamera before = Camera();
    const std::vector<uint32_t> picture = Pixels();
    Drag(EPointerButton::Middle, At(0.5, 0.5), At(0.7, 0.45));
    const CViewCamera after = Camera();
    EXPECT_GT(Distance(before.eye, after.eye), 0.1f * Distance(before.eye, before.target));
    EXPECT_LT(Distance(before.target, after.target), 1e-4f * Distance(before.eye, before.target));
    EXPECT_NEAR(Distance(after.eye, after.target), Distance(before.eye, before.target), 1e-3f * Distance(before.eye, before.target));
    EXPECT_NE(picture, Pixels());
}

TEST_F(ViewerTest, WhatIsGrabbedStaysUnderThePointer) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    CViewState* const view = View().GetViewState();
    // At gives screen coordinates, while GetWorldPoint is asked in those of the view's window.
    const auto toClient = [&](POINT point) {
        ScreenToClient(Document()->GetView()->GetWindow(), &point);
        return point;
    };
    const POINT from = At(0.5, 0.55), to = At(0.62, 0.4);
    const CVector3 grabbed = view->GetWorldPoint(toClient(from));
    // With Control held the middle drag carries the model along instead of turning it, so the
    // grabbed world point must end up at the pointer's new place, within a hundredth of the view's
    // width.
    Key(VK_CONTROL, true);
    Drag(EPointerButton::Middle, from, to);
    Key(VK_CONTROL, false);
    EXPECT_LT(Distance(view->GetWorldPoint(toClient(to)), grabbed), 0.01f * Camera().width);
    // The wheel keeps what lies under it, and comes back to where it was.
    const CViewCamera before = Camera();
    // Negative steps zoom in: the width must shrink below 0.8 of what it was while the point under
    // the pointer keeps its place.
    Wheel(to, -3);
    EXPECT_LT(Camera().width, 0.8f * before.width);
    EXPECT_LT(Distance(view->GetWorldPoint(toClient(to)), grabbed), 0.01f * before.width);
    Wheel(to, 3);
    EXPECT_LT(Distance(Camera().eye, before.eye), 0.01f * before.width);
}

TEST_F(ViewerTest, ToolsComeAndGo) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    Command(CMD_TOOL_BOX_ZOOM);
    EXPECT_FALSE(View().GetViewToolStack().IsEmpty());
    const CViewCamera before = Camera();
    // Over empty space nothing happens; over a part it fills the view.
    Drag(EPointerButton::Left, At(0.9, 0.05), At(0.97, 0.12));
    EXPECT_EQ(Camera().width, before.width);
    // The drag over nothing may or may not have ended the tool, so the command is given again only
    // if the stack is empty.
    if (View().GetViewToolStack().IsEmpty())
        Command(CMD_TOOL_BOX_ZOOM);
    // The rectangle spans a tenth of the view across and 0.15 of it down, so filling the view with
    // it must at least halve the width.
    Drag(EPointerButton::Left, At(0.45, 0.45), At(0.55, 0.6));
    EXPECT_LT(Camera().width, 0.5f * before.width);
    Command(CMD_TOOL_PAN);
    EXPECT_FALSE(View().GetViewToolStack().IsEmpty());
    Key(VK_ESCAPE, true);
    Key(VK_ESCAPE, false);
    EXPECT_TRUE(View().GetViewToolStack().IsEmpty());
}

TEST_F(ViewerTest, PartsArePickedHiddenAndShown) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    const std::vector<uint32_t> untouched = Pixels();
    // A tool that is still on the stack could take the click, so the stack is emptied before a
    // part is picked.
    Command(CMD_POP_ALL_TOOLS);
    Click(At(0.5, 0.55));
    ASSERT_EQ(View().GetSelection().GetItems().size(), 1u);
    // The pointer is moved away to a corner, so that the picture compared next shows the selection
    // and not an effect of hovering over the part.
    FeedPointerMove(Frame().GetWindow(), At(0.95, 0.05));
    Settle();
    EXPECT_NE(Pixels(), untouched);
    Command(CMD_HIDE_SELECTED);
    // Hiding also empties the selection, which is why showing everything again can give back the
    // very first picture, without a mark.
    EXPECT_TRUE(View().GetSelection().GetItems().empty());
    EXPECT_NE(Pixels(), untouched);
    Command(CMD_SHOW_ALL);
    EXPECT_EQ(Pixels(), untouched);
}

TEST_F(ViewerTest, AModelIsSavedAsADocumentAndOpensAgainTheSame) {
    const std::filesystem::path saved = m_folder / "copy.vd2";
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    // Taken before the click, so the comparison at the end also fails if the mark of the selection
    // gets into the file.
    const std::vector<uint32_t> picture = Pixels();
    Command(CMD_POP_ALL_TOOLS);
    Click(At(0.5, 0.55));  // what is only selected is not saved
    ASSERT_FALSE(View().GetSelection().GetItems().empty());
    AnswerFileDialog(saved.wstring());
    Command(CMD_FILE_SAVE_AS);
    ASSERT_TRUE(std::filesystem::exists(saved));
    // Saving under a new name makes the open document belong to the new file.
    EXPECT_EQ(Document()->GetDocument()->GetFileRecord()->FileNamePart(), "copy.vd2");
    // The document is closed first; opening a file that is still open would ask a question instead
    // of reading the file again.
    Command(CMD_WINDOW_CLOSE);
    EXPECT_EQ(Document(), nullptr);
    ASSERT_TRUE(Open(saved));
    EXPECT_EQ(Pixels(), picture);
}

TEST_F(ViewerTest, WhatCannotBeOpenedGivesOneMessageAndChangesNothing) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    const CDocumentWindow* const shown = Document();
    // Each stream is a temporary that closes at the end of its statement, so the text is on disk
    // before Open reads it. The face in broken.obj names three points, though the file holds none.
    std::ofstream(m_folder / "notes.xyz") << "text";
    std::ofstream(m_folder / "broken.vd2") << "no document";
    std::ofstream(m_folder / "broken.obj") << "f 1 2 3\n";
    for (const char* const name : {"missing.stl", "notes.xyz", "broken.vd2", "broken.obj"}) {
        AnswerMessageBox(L"", IDOK);
        Open(m_folder / name);
        // Taking the texts also clears them: the count is one for each name, not one more each
        // time round.
        EXPECT_EQ(TakeMessageBoxTexts().size(), 1u) << name;
        EXPECT_EQ(Document(), shown) << name;
        // No window follows the first one, so the failed file has not left an empty document
        // behind.
        EXPECT_EQ(Frame().GetNextDocumentWindow(Frame().GetFirstDocumentWindow()), nullptr) << name;
    }
}

TEST_F(ViewerTest, AFileThatIsOpenIsNotOpenedTwice) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    ASSERT_TRUE(Open(GetSample("configurations.vd2")));
    const CDocumentWindow* const second = Document();
    // No leaves the document in front where it is, Yes brings another one to the front. Open
    // reports success both times, since the file is open in either case.
    AnswerMessageBox(L"assembly", IDNO);
    EXPECT_TRUE(Open(GetSample("assembly.vd2")));
    EXPECT_EQ(Document(), second);
    AnswerMessageBox(L"assembly", IDYES);
    EXPECT_TRUE(Open(GetSample("assembly.vd2")));
    EXPECT_NE(Document(), second);
}

TEST_F(ViewerTest, ChangesAreAskedForBeforeTheyAreLost) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    ASSERT_TRUE(Open(GetSample("configurations.vd2")));
    Document()->GetDocument()->MarkModified();
    AnswerMessageBox(L"configurations", IDCANCEL);
    // SendMessageW returns only after the close has been handled, question included, so the window
    // can be examined at once.
    SendMessageW(Frame().GetWindow(), WM_CLOSE, 0, 0);
    EXPECT_TRUE(IsWindow(Frame().GetWindow()));
    EXPECT_EQ(TakeMessageBoxTexts().size(), 1u);  // the other one is unchanged
    // No gives up the changes and lets the close go on, whereas Cancel stopped it for the whole
    // frame.
    AnswerMessageBox(L"configurations", IDNO);
    SendMessageW(Frame().GetWindow(), WM_CLOSE, 0, 0);
    EXPECT_FALSE(IsWindow(Frame().GetWindow()));
}

TEST_F(ViewerTest, PagesAreShownOneAtATime) {
    ASSERT_TRUE(Open(GetSample("pages.vd1")));
    EXPECT_TRUE(View().GetViewToolStack().IsEmpty());  // models begin with the tool that turns them, pages do not
    const HWND tabs = GetDlgItem(Document()->GetWindow(), 0x6F);
    ASSERT_EQ(SendMessageW(tabs, TCM_GETITEMCOUNT, 0, 0), 3);
    const std::vector<uint32_t> first = Pixels();
    RECT tab;
    // Tabs count from 0, so 2 is the third and last one. The rectangle comes in the coordinates of
    // the tab control and its middle has to be turned into screen coordinates for Click.
    SendMessageW(tabs, TCM_GETITEMRECT, 2, reinterpret_cast<LPARAM>(&tab));
    POINT point{(tab.left + tab.right) / 2, (tab.top + tab.bottom) / 2};
    ClientToScreen(tabs, &point);
    Click(point);
    EXPECT_EQ(SendMessageW(tabs, TCM_GETCURSEL, 0, 0), 2);
    EXPECT_NE(Pixels(), first);
    // On a sheet, the drag that turns a model moves it.
    const CViewCamera before = Camera();
    Drag(EPointerButton::Middle, At(0.5, 0.5), At(0.6, 0.4));
    // Moving shifts eye and target by the same amount, so the vector between them stays; turning
    // would change it.
    EXPECT_LT(((Camera().eye - Camera().target) - (before.eye - before.target)).Length(), 1e-3f * before.width);
}

TEST_F(ViewerTest, TheStoredViewsComeOneByOne) {
    ASSERT_TRUE(Open(GetSample("animation.vd2")));
    const CViewCamera before = Camera();
    Command(CMD_TOUR_FORWARD);
    const CViewCamera first = Camera();
    Command(CMD_TOUR_FORWARD);
    // The second view must differ from the first, or the step back below would prove nothing.
    EXPECT_GT((Camera().eye - first.eye).Length(), 1);
    Command(CMD_TOUR_BACKWARD);
    EXPECT_LT((Camera().eye - first.eye).Length(), 1e-3f * before.width);
}

TEST_F(ViewerTest, AMaximisedDocumentHasItsButtonsInTheMenuLine) {
    constexpr int kButton = 26;
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    ASSERT_TRUE(Open(GetSample("configurations.vd2")));
    const HWND document = Document()->GetWindow();
    ASSERT_TRUE(IsZoomed(document));
    const auto press = [&](int fromRight) {
        RECT client;
        GetClientRect(Frame().GetWindow(), &client);
        // The buttons lie in the menu line above the client area, hence the negative y. Counted
        // from the right with 26 pixels each, button 1 has its middle 13 pixels from the edge and
        // button 2 has it 39 pixels away.
        POINT point{client.right - fromRight * kButton + kButton / 2, -kButton / 2};
        ClientToScreen(Frame().GetWindow(), &point);
        // The frame follows the pointer by itself until the button is let go.
        for (const bool down : {true, false})
            FeedPointerButton(Frame().GetWindow(), point, EPointerButton::Left, down);
        Settle();
    };
    // The second button from the right restores the document. After that the menu line has no
    // document buttons, so the next press must leave the window alone.
    press(2);
    EXPECT_FALSE(IsZoomed(document));
    press(1);  // is gone
    EXPECT_TRUE(IsWindow(document));
    SendMessageW(document, WM_SYSCOMMAND, SC_MINIMIZE, 0);
    EXPECT_TRUE(IsIconic(document));
    // With this document minimised, the other open one counts as the current document.
    EXPECT_NE(Document()->GetWindow(), document);
    SendMessageW(document, WM_SYSCOMMAND, SC_MAXIMIZE, 0);
    EXPECT_EQ(Document()->GetWindow(), document);
    press(1);
    EXPECT_FALSE(IsWindow(document));
}

TEST_F(ViewerTest, TheTreeAndThePictureShareOneSelection) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    HWND tree = nullptr;
    // GetDlgItem looks only at direct children, so the panes of the frame are walked until one of
    // them holds the tree.
    for (HWND pane = GetWindow(Frame().GetWindow(), GW_CHILD); pane && !tree; pane = GetWindow(pane, GW_HWNDNEXT))
        tree = GetDlgItem(pane, IDC_TREE);
    ASSERT_TRUE(tree);
    const auto next = [&](WPARAM which, LRESULT item) { return SendMessageW(tree, TVM_GETNEXTITEM, which, item); };
    // Reads a row's lParam, which holds the number of the store item that the selection uses too,
    // and whether the row is marked as selected.
    const auto getItem = [&](LRESULT row) {
        TVITEMW item{};
        item.mask = TVIF_PARAM | TVIF_STATE | TVIF_HANDLE;
        item.hItem = reinterpret_cast<HTREEITEM>(row);
        item.stateMask = TVIS_SELECTED;
        SendMessageW(tree, TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&item));
        return item;
    };
    // From the tree: the first part below the assembly.
    const LRESULT part = next(TVGN_CHILD, next(TVGN_ROOT, 0));
    ASSERT_TRUE(part);
    SendMessageW(tree, TVM_SELECTITEM, TVGN_CARET, part);
    EXPECT_EQ(View().GetSelection().GetItems(), std::vector<int>{static_cast<int>(getItem(part).lParam)});
    // From the picture: a wheel, whose row is made for it.
    Command(CMD_POP_ALL_TOOLS);
    Click(At(0.62, 0.88));
    ASSERT_EQ(View().GetSelection().GetItems().size(), 1u);
    // The caret must have moved to the row of the clicked part, and the row chosen before must
    // have lost its mark.
    const TVITEMW marked = getItem(next(TVGN_CARET, 0));
    EXPECT_EQ(marked.lParam, View().GetSelection().GetItems().front());
    EXPECT_TRUE(marked.state & TVIS_SELECTED);
    EXPECT_FALSE(getItem(part).state & TVIS_SELECTED);
    Command(CMD_WINDOW_CLOSE);
    EXPECT_EQ(next(TVGN_ROOT, 0), 0);
}

TEST_F(ViewerTest, OptionsCountAtOnceAndAreKept) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    const std::vector<uint32_t> before = Pixels();
    // The dialog runs its own loop: the timer works in it as a person would.
    static bool isDone;
    isDone = false;
    SetTimer(nullptr, 0, 20, [](HWND, UINT, UINT_PTR timer, DWORD) {
        const HWND sheet = GetActiveWindow();
        // Ticks that come before the sheet is up are passed over, and so are those still in the
        // queue after the work is done, since KillTimer does not remove them.
        if (isDone || !GetDlgItem(sheet, ID_SHEET_TABS))
            return;
        isDone = true;
        KillTimer(nullptr, timer);
        const HWND page = reinterpret_cast<HWND>(SendMessageW(sheet, PSM_GETCURRENTPAGEHWND, 0, 0));
        EXPECT_EQ(IsDlgButtonChecked(page, IDC_GRADIENT), 1u);
        // CheckDlgButton sends no notification; the page's own state is what counts when the sheet
        // is confirmed.
        CheckDlgButton(page, IDC_GRADIENT, 0);
        AnswerColorDialog(true, RGB(10, 20, 30));
        // BN_CLICKED is 0, so the bare control number as WPARAM already means a click on the
        // colour button.
        SendMessageW(page, WM_COMMAND, IDC_COLOUR_BACKGROUND, reinterpret_cast<LPARAM>(GetDlgItem(page, IDC_COLOUR_BACKGROUND)));
        if (const char* const picture = getenv("OPTIONS_PICTURE"))
            SaveWindowPicture(sheet, FromUtf8(picture));
        // Posted rather than sent, so that this procedure has returned before the sheet closes.
        PostMessageW(sheet, WM_COMMAND, IDOK, 0);
    });
    // Returns only when the sheet has closed, so isDone tells whether the timer ever found it.
    Command(CMD_OPTIONS);
    ASSERT_TRUE(isDone);
    EXPECT_EQ(Frame().GetOptions()->m_colour2, static_cast<COLORREF>(RGB(10, 20, 30)));
    EXPECT_NE(Pixels(), before);
    const COptions again(nullptr);  // as the next start reads them
    EXPECT_EQ(again.m_colour2, static_cast<COLORREF>(RGB(10, 20, 30)));
    EXPECT_FALSE(again.m_flag2);
}

TEST_F(ViewerTest, AnAnimationPlaysAndLeavesNothingBehind) {
    ASSERT_TRUE(Open(GetSample("animation.vd2")));
    const std::vector<uint32_t> before = Pixels();
    Command(CMD_TOUR_PLAY);
    ASSERT_TRUE(View().GetViewState()->IsPlaying());
    // The animation moves on only while messages are served, so they are pumped about every 5 ms
    // for one second.
    for (const ULONGLONG end = GetTickCount64() + 1000; GetTickCount64() < end; Sleep(5))
        m_viewer->ServeMessages();
    EXPECT_NE(Pixels(), before);
    Command(CMD_TOUR_STOP);
    EXPECT_FALSE(View().GetViewState()->IsPlaying());
    EXPECT_EQ(Pixels(), before);
}

TEST_F(ViewerTest, HostsReadAndWriteTheCameraByNumber) {
    // The answer is 0 when the option was read or written, and 1 when it could not be.
    const auto ask = [&](int index, void* value) { return SendMessageW(Frame().GetWindow(), FRM_GET_SET_OPTION, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(value)); };
    double record[12] = {};
    EXPECT_EQ(ask(OPT_CAMERA, record), 1);  // there is no document
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    EXPECT_EQ(ask(OPT_CAMERA, record), 0);
    EXPECT_NEAR(record[9], Camera().width, 1e-3);
    // Element 9 is the view's width, as checked above; 9 and 10 are doubled together so that the
    // proportions stay.
    record[9] *= 2;
    record[10] *= 2;
    record[11] = CAMERA_PARALLEL;
    // The number after OPT_CAMERA writes what OPT_CAMERA reads.
    EXPECT_EQ(ask(OPT_CAMERA + 1, record), 0);
    EXPECT_NEAR(Camera().width, record[9], 1e-2);
    int32_t isParallel = 0;
    EXPECT_EQ(ask(OPT_HOST_VALUE, &isParallel), 0);
    EXPECT_EQ(isParallel, 1);
}

TEST_F(ViewerTest, TheSidePaneFoldsByItsButton) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    const LONG open = At(0, 0).x;
    // The button is met 15 pixels left of the pane's right edge and 15 pixels above the document
    // area, so the caller has to give the present width of the pane.
    const auto pressFold = [&](LONG paneWidth) {
        POINT corner{0, 0};
        ClientToScreen(GetParent(Document()->GetWindow()), &corner);
        // The title of the pane stands beside the tabs.
        POINT point{paneWidth - 15, 0};
        ClientToScreen(Frame().GetWindow(), &point);
        Click({point.x, corner.y - 15});
    };
    pressFold(250);
    EXPECT_LT(At(0, 0).x, open - 200);
    // Folded, the pane is a strip 30 pixels wide. The view had moved left by more than 200 pixels,
    // and must now be back at exactly its old edge.
    pressFold(30);
    EXPECT_EQ(At(0, 0).x, open);
}
