/*
 * Drives menus, MDI documents and rebar bands with real mouse and key input and checks the
 * commands, places and rows that result. Menus and drags run message loops of their own inside a
 * dispatched message. Menu input is therefore queued beforehand, while drags come from a second
 * thread as the test thread serves messages. The results are then read from the log or asked from
 * the windows.
 */
#include <thread>

#include "ScreenFixture.h"
#include "platform/controls/MdiClient.h"
#include "platform/controls/Rebar.h"
#include "platform/user/Menu.h"

namespace {

// The numbers 11, 12 and 21 come back in the log as "command 12 0" and the like. The popups take
// no number: with MF_POPUP that argument is the handle.
HMENU MakeBar() {
    const HMENU bar = CreateMenu(), file = CreatePopupMenu(), view = CreatePopupMenu();
    AppendMenuW(file, MF_STRING, 11, L"&Open");
    AppendMenuW(file, MF_STRING, 12, L"&Save");
    AppendMenuW(view, MF_STRING, 21, L"&Fit");
    AppendMenuW(bar, MF_POPUP, reinterpret_cast<UINT_PTR>(file), L"&File");
    AppendMenuW(bar, MF_POPUP, reinterpret_cast<UINT_PTR>(view), L"&View");
    return bar;
}

}  // namespace

TEST_F(ScreenTest, MenusOpenByMouseAndKeys) {
    const HWND window = Open({100, 100, 500, 400}, L"Frame");
    SetMenu(window, MakeBar());
    GetScreen().WaitForWindow("Frame");
    Settle();
    // A menu runs a loop of its own, so all input is there before it opens.
    GetScreen().Click(115, 112);
    // After the click on File nothing is chosen yet, so the first Down goes to Open and the second
    // to Save, which is 12.
    GetScreen().Keys({"Down"});
    GetScreen().Keys({"Down"});
    GetScreen().Keys({"Return"});
    EXPECT_TRUE(WaitFor("command 12 0"));
    // Alt with v opens View, and the letter f then picks Fit at once, without Return.
    GetScreen().Keys({"Alt_L", "v"});
    GetScreen().Type("f");
    EXPECT_TRUE(WaitFor("command 21 0"));
    // F10 starts at File, Right goes on to View, and Down and Return choose Fit. WaitFor has
    // removed the earlier "command 21 0", so this one must be new.
    GetScreen().Keys({"F10"});
    GetScreen().Keys({"Right"});
    GetScreen().Keys({"Down"});
    GetScreen().Keys({"Return"});
    EXPECT_TRUE(WaitFor("command 21 0"));
}

TEST_F(ScreenTest, DocumentsAreMovedAndMaximisedByTheirTitles) {
    const HWND window = Open({100, 100, 800, 600}, L"Frame", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN);
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    entry.lpfnWndProc = DefMDIChildProcW;
    entry.lpszClassName = L"ScreenTestDocument";
    RegisterClassExW(&entry);
    // The client reads this through the last argument of its creation. It has no window menu, and
    // its documents are numbered from 0xFF00.
    CLIENTCREATESTRUCT create{nullptr, 0xFF00};
    const HWND client = CreateWindowExW(0, MDICLIENT_CLASSW, L"", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, 0,
                                        0, 700, 500, window, nullptr, nullptr, &create);
    MDICREATESTRUCTW place{L"ScreenTestDocument", L"One", nullptr, 20, 20, 300, 200, 0, 0};
    const auto document =
        reinterpret_cast<HWND>(SendMessageW(client, WM_MDICREATE, 0, reinterpret_cast<LPARAM>(&place)));
    GetScreen().WaitForWindow("Frame");
    Settle();
    const auto getRect = [&] {
        RECT rect;
        GetWindowRect(document, &rect);
        return rect;
    };
    // The frame's 100, the client's 0 and the document's own 20 add up to 120 on the screen.
    EXPECT_EQ(getRect().left, 120);
    // The drag has a loop of its own as well: the mouse moves while this thread serves it.
    std::thread hand([] { GetScreen().Drag(200, 134, 260, 184); });
    // The drag goes 60 to the right and 50 down, which takes the corner from 120,120 to 180,170.
    EXPECT_TRUE(RunUntil([&] { return getRect().left == 180 && getRect().top == 170; }));
    // Must be reached on failure as well: a thread that is destroyed before it is joined ends the
    // process. That is why the check above is an EXPECT, which goes on.
    hand.join();
    Settle();
    // The title has moved with the document, so this is the same spot in it where the drag began,
    // 80,14 from its corner.
    GetScreen().DoubleClick(260, 184);
    EXPECT_TRUE(RunUntil([&] { return IsZoomed(document) != FALSE; }));
}

TEST_F(ScreenTest, BarsAreDraggedToOtherPlaces) {
    const HWND window = Open({100, 100, 800, 600}, L"Frame", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN);
    const HWND rebar =
        CreateWindowExW(0, REBARCLASSNAMEW, L"", WS_CHILD | WS_VISIBLE | RBS_VARHEIGHT | CCS_NODIVIDER, 0, 0,
                        700, 30, window, nullptr, nullptr, nullptr);
    for (UINT id = 1; id <= 2; ++id) {
        REBARBANDINFOW band{};
        band.cbSize = sizeof band;
        band.fMask = RBBIM_STYLE | RBBIM_CHILD | RBBIM_CHILDSIZE | RBBIM_SIZE | RBBIM_ID;
        band.fStyle = RBBS_GRIPPERALWAYS;
        // A window with a parent is not kept in the fixture's list. It goes when the frame above
        // it is destroyed.
        band.hwndChild = Open({0, 0, 10, 10}, L"", WS_CHILD, rebar);
        band.cxMinChild = 60;
        band.cyMinChild = 24;
        band.cx = 200;
        band.wID = id;
        // The index -1 appends, so band 1 gets index 0 and band 2 index 1.
        SendMessageW(rebar, RB_INSERTBANDW, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(&band));
    }
    GetScreen().WaitForWindow("Frame");
    Settle();
    EXPECT_EQ(SendMessageW(rebar, RB_IDTOINDEX, 2, 0), 1);
    RECT second;
    SendMessageW(rebar, RB_GETRECT, 1, reinterpret_cast<LPARAM>(&second));
    // Takes the second band 3 pixels from its left edge, on its gripper, and pulls it from 14 to
    // 50 pixels below the top of the bar, past the row it was in.
    std::thread hand([&] { GetScreen().Drag(100 + second.left + 3, 114, 100 + second.left + 3, 150); });
    EXPECT_TRUE(RunUntil([&] { return SendMessageW(rebar, RB_GETROWCOUNT, 0, 0) == 2; }))
        << "into a row of its own";
    hand.join();
    Settle();
}
