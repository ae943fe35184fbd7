#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "platform/controls/MdiClient.h"
#include "platform/controls/Rebar.h"
#include "platform/controls/StatusBar.h"
#include "platform/controls/Tab.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/kernel/ResourceFormats.h"

#include "Hand.h"

namespace {

using testing::ElementsAre;

HMENU MakeMenu() {
    const HMENU menu = CreatePopupMenu(), more = CreatePopupMenu();
    AppendMenuW(menu, MF_STRING, 11, L"&Open\tCtrl+O");
    AppendMenuW(menu, MF_GRAYED, 12, L"&Print");
    AppendMenuW(menu, MF_SEPARATOR, 0, nullptr);
    AppendMenuW(more, MF_STRING, 21, L"&One");
    AppendMenuW(more, MF_STRING, 22, L"&Two");
    AppendMenuW(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(more), L"&More");
    return menu;
}

int Track(CTestWindow& window, HMENU menu, std::vector<std::function<void()>> steps) {
    window.Then(std::move(steps));
    return TrackPopupMenu(menu, TPM_RETURNCMD, 40, 40, 0, window.GetWindow(), nullptr);
}

TEST(Menu, FollowsKeysAndLetters) {
    CTestWindow window(300, 300);
    CHand hand(window.GetWindow());
    hand.SetPumping(false);
    const HMENU menu = MakeMenu();
    const struct {
        std::vector<UINT> keys;
        int result;
    } cases[] = {
        {{VK_DOWN, VK_RETURN}, 11},
        {{VK_UP, VK_RIGHT, VK_DOWN, VK_RETURN}, 22},
        {{'M', 'T'}, 22},
        {{VK_DOWN, VK_DOWN, VK_RETURN, VK_ESCAPE}, 0},               // a disabled item does nothing
        {{'M', VK_ESCAPE, VK_HOME, VK_RETURN}, 11},                  // Escape closes one menu at a time
        {{VK_UP, VK_RIGHT, VK_LEFT, VK_DOWN, VK_RETURN}, 11},
    };
    for (const auto& each : cases) {
        std::vector<std::function<void()>> steps;
        for (const UINT key : each.keys)
            steps.push_back([&hand, key] { hand.Key(key); });
        EXPECT_EQ(Track(window, menu, steps), each.result);
    }
    DestroyMenu(menu);
}

TEST(Menu, MayBeDestroyedWhileItIsOpen) {
    CTestWindow window(300, 300);
    const HMENU menu = MakeMenu();
    EXPECT_EQ(Track(window, menu, {[&] { DestroyMenu(menu); }, [] { EndMenu(); }}), 0);
    EXPECT_FALSE(IsMenu(menu));
}

// The loop of the menu sleeps while the message comes.
TEST(Menu, ClosesWhenAnotherThreadAsks) {
    CTestWindow window(300, 300);
    const HMENU menu = MakeMenu();
    std::thread other;
    const int chosen = Track(window, menu, {[&] {
        other = std::thread([&] {
            Sleep(50);
            SendMessageW(window.GetWindow(), WM_CANCELMODE, 0, 0);
        });
    }});
    other.join();
    EXPECT_EQ(chosen, 0);
    DestroyMenu(menu);
}

// What a bar sees that opens its own menus and moves on to the neighbour's by arrow keys.
struct CFollower {
    HWND owner = nullptr;
    std::vector<HWND> open;
    int moves = 0;
} follower;

LRESULT CALLBACK FollowMessages(int code, WPARAM removed, LPARAM lParam) {
    const auto& message = *reinterpret_cast<const MSG*>(lParam);
    HWND at = message.hwnd;
    while (at && at != follower.owner)
        at = GetParent(at);
    if (removed == PM_REMOVE && at && !follower.open.empty()) {
        follower.moves += message.message == WM_MOUSEMOVE;
        if (message.message == WM_KEYDOWN && message.wParam == VK_LEFT && follower.open.size() == 1)
            PostMessageW(follower.open[0], WM_KEYDOWN, VK_ESCAPE, 0);
    }
    return CallNextHookEx(nullptr, code, removed, lParam);
}

LRESULT CALLBACK FollowWindows(int code, WPARAM wParam, LPARAM lParam) {
    wchar_t name[16] = {};
    GetClassNameW(reinterpret_cast<HWND>(wParam), name, 16);
    if (std::wstring(name) == L"#32768") {
        if (code == HCBT_CREATEWND)
            follower.open.push_back(reinterpret_cast<HWND>(wParam));
        else if (code == HCBT_DESTROYWND)
            follower.open.pop_back();
    }
    return CallNextHookEx(nullptr, code, wParam, lParam);
}

TEST(Menu, CanBeFollowedAndClosedByTheProgram) {
    CTestWindow window(300, 300);
    CHand hand(window.GetWindow());
    hand.SetPumping(false);
    follower = {window.GetWindow(), {}, 0};
    const HHOOK messages = SetWindowsHookExW(WH_GETMESSAGE, FollowMessages, nullptr, GetCurrentThreadId());
    const HHOOK windows = SetWindowsHookExW(WH_CBT, FollowWindows, nullptr, GetCurrentThreadId());
    const HMENU menu = MakeMenu();
    size_t levels = 0;
    EXPECT_EQ(Track(window, menu, {
        [&] { hand.MoveTo(window.GetWindow(), {200, 200}); },
        [&] { hand.Key('M'); },
        [&] {
            levels = follower.open.size();
            hand.Key(VK_ESCAPE);
        },
        [&] { hand.Key(VK_LEFT); },
    }), 0);
    EXPECT_EQ(levels, 2u);
    EXPECT_TRUE(follower.open.empty());
    EXPECT_GT(follower.moves, 0);
    UnhookWindowsHookEx(windows);
    UnhookWindowsHookEx(messages);
    DestroyMenu(menu);
}

int keyMenus = 0;  // how often a key asked for the menu line
WNDPROC procedureBefore = nullptr;

LRESULT CALLBACK CountKeyMenus(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    keyMenus += message == WM_SYSCOMMAND && (wParam & 0xFFF0) == SC_KEYMENU;
    return CallWindowProcW(procedureBefore, window, message, wParam, lParam);
}

TEST(Menu, TheKeyThatClosesItDoesNotOpenAnother) {
    CTestWindow window(300, 300);
    procedureBefore = reinterpret_cast<WNDPROC>(SetWindowLongPtrW(window.GetWindow(), GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&CountKeyMenus)));
    CHand hand(window.GetWindow());
    const HMENU menu = MakeMenu();
    for (const UINT key : {VK_MENU, VK_F10}) {
        hand.SetPumping(true);
        keyMenus = 0;
        hand.Key(key);
        EXPECT_EQ(keyMenus, 1);
        hand.SetPumping(false);
        EXPECT_EQ(Track(window, menu, {[&] { hand.Key(key); }}), 0);
        Pump();
        EXPECT_EQ(keyMenus, 1);
    }
    DestroyMenu(menu);
}

// The open menu that lies furthest to the right.
HWND FindSubmenu() {
    HWND found = nullptr;
    LONG furthest = 0;
    for (HWND window = GetWindow(GetDesktopWindow(), GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        wchar_t name[16] = {};
        GetClassNameW(window, name, 16);
        RECT rect;
        GetWindowRect(window, &rect);
        if (std::wstring(name) == L"#32768" && rect.left > furthest) {
            found = window;
            furthest = rect.left;
        }
    }
    return found;
}

TEST(Menu, TheWayToASubmenuMayCrossOtherItems) {
    CTestWindow window(300, 300);
    CHand hand(window.GetWindow());
    hand.SetPumping(false);
    const HMENU menu = MakeMenu();
    HWND submenu = nullptr;
    const int chosen = Track(window, menu, {
        [&] { hand.Key('M'); },
        [&] {
            submenu = FindSubmenu();
            hand.MoveTo(submenu, {-60, -30});  // the first item of the menu
        },
        [&] { hand.MoveTo(submenu, {30, 40}); },
        [&] { hand.Key(VK_LEFT); },  // back to the item that has opened it
        [&] { hand.Key(VK_RIGHT); },
        [&] { hand.Key(VK_RETURN); },
    });
    EXPECT_NE(submenu, nullptr);
    EXPECT_EQ(chosen, 21);
    DestroyMenu(menu);
}

TEST(Menu, FindsCommandsInSubmenusAndInsertsBehindTheEnd) {
    const HMENU menu = MakeMenu();
    EXPECT_EQ(EnableMenuItem(menu, 22, MF_GRAYED), MF_ENABLED);
    EXPECT_TRUE(GetMenuState(menu, 22, MF_BYCOMMAND) & MF_GRAYED);
    EXPECT_EQ(EnableMenuItem(menu, 99, MF_GRAYED), -1);
    EXPECT_TRUE(InsertMenuW(menu, 500, MF_BYPOSITION, 0xFF00, L"Last"));
    EXPECT_EQ(GetMenuItemID(menu, 4), 0xFF00u);
    const HMENU more = GetSubMenu(menu, 3);
    RemoveMenu(menu, 3, MF_BYPOSITION);
    EXPECT_TRUE(IsMenu(more));
    DestroyMenu(menu);
    DestroyMenu(more);
}

TEST(Toolbar, KnowsItsPlacesBeforeItIsPaintedAndTellsClicks) {
    CTestWindow window(400, 200);
    const HWND bar = window.Add(TOOLBARCLASSNAMEW, L"", TBSTYLE_LIST | CCS_NORESIZE, {0, 0, 400, 30}, 7);
    const TBBUTTON buttons[] = {{I_IMAGENONE, 1, TBSTATE_ENABLED, BTNS_BUTTON, 0, reinterpret_cast<INT_PTR>(L"First")},
                                {20, 0, 0, BTNS_SEP, 0, 0},
                                {I_IMAGENONE, 2, 0, BTNS_BUTTON, 0, reinterpret_cast<INT_PTR>(L"&Second")},
                                {I_IMAGENONE, 3, TBSTATE_ENABLED, BTNS_CHECK, 0, reinterpret_cast<INT_PTR>(L"Third")}};
    SendMessageW(bar, TB_ADDBUTTONSW, 4, reinterpret_cast<LPARAM>(buttons));
    RECT first, separator, second, third;
    for (const auto& [index, rect] : {std::pair(0, &first), {1, &separator}, {2, &second}, {3, &third}})
        SendMessageW(bar, TB_GETITEMRECT, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(rect));
    EXPECT_EQ(separator.right - separator.left, 20);
    EXPECT_EQ(second.left, separator.right);
    std::vector<int> commands;
    window.onCommand = [&](int id, UINT) { commands.push_back(id); };
    CHand hand(window.GetWindow());
    for (const RECT& rect : {first, second, third})
        hand.Click(bar, {rect.left + 5, rect.top + 5});
    EXPECT_THAT(commands, ElementsAre(1, 3));  // a disabled one is silent
    EXPECT_TRUE(SendMessageW(bar, TB_ISBUTTONCHECKED, 3, 0));
    EXPECT_EQ(SendMessageW(bar, TB_GETHOTITEM, 0, 0), 3);
    SendMessageW(bar, WM_NCMOUSEMOVE, HTBORDER, 0);
    EXPECT_EQ(SendMessageW(bar, TB_GETHOTITEM, 0, 0), -1);
    UINT command = 0;
    EXPECT_TRUE(SendMessageW(bar, TB_MAPACCELERATORW, 's', reinterpret_cast<LPARAM>(&command)));
    EXPECT_EQ(command, 2u);
}

TEST(Toolbar, TextsMayComeAfterTheirButtons) {
    CTestWindow window(400, 200);
    const HWND bar = window.Add(TOOLBARCLASSNAMEW, L"", CCS_NORESIZE, {0, 0, 400, 30}, 7);
    const TBBUTTON buttons[] = {{I_IMAGENONE, 1, TBSTATE_ENABLED, BTNS_BUTTON, 0, 0},
                                {I_IMAGENONE, 2, TBSTATE_ENABLED, BTNS_BUTTON, 0, 1},
                                {I_IMAGENONE, 3, TBSTATE_ENABLED, BTNS_BUTTON, 0, -1}};
    SendMessageW(bar, TB_ADDBUTTONSW, 3, reinterpret_cast<LPARAM>(buttons));
    RECT before, after;
    SendMessageW(bar, TB_GETITEMRECT, 1, reinterpret_cast<LPARAM>(&before));
    EXPECT_EQ(SendMessageW(bar, TB_ADDSTRINGW, 0, reinterpret_cast<LPARAM>(L"Open\0A longer text\0")), 0);
    wchar_t text[20] = {};
    EXPECT_EQ(SendMessageW(bar, TB_GETBUTTONTEXTW, 2, reinterpret_cast<LPARAM>(text)), 13);
    EXPECT_STREQ(text, L"A longer text");
    EXPECT_EQ(SendMessageW(bar, TB_GETBUTTONTEXTW, 3, 0), 0);
    SendMessageW(bar, TB_GETITEMRECT, 1, reinterpret_cast<LPARAM>(&after));
    EXPECT_GT(after.right - after.left, before.right - before.left);
}

TEST(Toolbar, TakesTheSizeOfItsImagesFromTheirRow) {
    CTestWindow window(400, 200);
    const HWND bar = window.Add(TOOLBARCLASSNAMEW, L"", CCS_NORESIZE, {0, 0, 400, 30}, 7);
    const HBITMAP row = CreateBitmap(3 * 24, 22, 1, 32, nullptr);
    const TBADDBITMAP images{nullptr, reinterpret_cast<UINT_PTR>(row)};
    EXPECT_EQ(SendMessageW(bar, TB_ADDBITMAP, 3, reinterpret_cast<LPARAM>(&images)), 0);
    SendMessageW(bar, TB_SETBITMAPSIZE, 0, MAKELPARAM(24, 22));
    const auto list = reinterpret_cast<HIMAGELIST>(SendMessageW(bar, TB_GETIMAGELIST, 0, 0));
    EXPECT_EQ(ImageList_GetImageCount(list), 3);
    DeleteObject(row);
}

TEST(Toolbar, IsUsedByKeys) {
    CTestWindow window(400, 200);
    const HWND bar = window.Add(TOOLBARCLASSNAMEW, L"", CCS_NORESIZE, {0, 0, 400, 30}, 7);
    const TBBUTTON buttons[] = {{I_IMAGENONE, 1, TBSTATE_ENABLED, BTNS_BUTTON, 0, reinterpret_cast<INT_PTR>(L"First")},
                                {20, 0, 0, BTNS_SEP, 0, 0},
                                {I_IMAGENONE, 2, 0, BTNS_BUTTON, 0, reinterpret_cast<INT_PTR>(L"Second")},
                                {I_IMAGENONE, 3, TBSTATE_ENABLED, BTNS_DROPDOWN, 0, reinterpret_cast<INT_PTR>(L"Third")}};
    SendMessageW(bar, TB_ADDBUTTONSW, 4, reinterpret_cast<LPARAM>(buttons));
    std::vector<int> commands;
    window.onCommand = [&](int id, UINT) { commands.push_back(id); };
    CHand hand(window.GetWindow());
    SetFocus(bar);
    hand.Key(VK_SPACE);
    hand.Key(VK_RIGHT);
    EXPECT_EQ(SendMessageW(bar, TB_GETHOTITEM, 0, 0), 3);
    hand.Key(VK_DOWN);
    EXPECT_THAT(window.TakeNotifications(7), testing::Contains(TBN_DROPDOWN));
    hand.Key(VK_RIGHT);
    hand.Key(VK_SPACE);
    EXPECT_THAT(commands, ElementsAre(1, 1));
}

TEST(Rebar, KeepsThePlaceOfHiddenBandsAndMovesThemToNewRows) {
    CTestWindow window(600, 300);
    const HWND bar = window.Add(REBARCLASSNAMEW, L"", CCS_TOP, {0, 0, 600, 10}, 8);
    for (UINT id = 1; id <= 3; ++id) {
        REBARBANDINFOW band{};
        band.cbSize = sizeof band;
        band.fMask = RBBIM_STYLE | RBBIM_CHILD | RBBIM_CHILDSIZE | RBBIM_ID;
        band.fStyle = RBBS_GRIPPERALWAYS;
        band.hwndChild = CreateWindowExW(0, L"Static", L"", WS_CHILD, 0, 0, 0, 0, bar, nullptr, nullptr, nullptr);
        band.cxMinChild = 100;
        band.cyMinChild = 24;
        band.wID = id;
        SendMessageW(bar, RB_INSERTBANDW, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(&band));
    }
    EXPECT_EQ(SendMessageW(bar, RB_GETROWCOUNT, 0, 0), 1);
    const LRESULT height = SendMessageW(bar, RB_GETBARHEIGHT, 0, 0);
    SendMessageW(bar, RB_SHOWBAND, 1, FALSE);
    EXPECT_EQ(SendMessageW(bar, RB_IDTOINDEX, 2, 0), 1);
    SendMessageW(bar, RB_SHOWBAND, 1, TRUE);
    RECT second;
    SendMessageW(bar, RB_GETRECT, 1, reinterpret_cast<LPARAM>(&second));
    CHand hand(window.GetWindow());
    hand.Press(bar, {second.left + 3, second.top + 10});
    hand.MoveTo(bar, {second.left + 3, second.top + 60});
    hand.Release();
    EXPECT_EQ(SendMessageW(bar, RB_GETROWCOUNT, 0, 0), 2);
    EXPECT_EQ(SendMessageW(bar, RB_IDTOINDEX, 2, 0), 2);
    EXPECT_GT(SendMessageW(bar, RB_GETBARHEIGHT, 0, 0), height);
    EXPECT_THAT(window.TakeNotifications(8), testing::Contains(RBN_ENDDRAG));
}

TEST(Rebar, ANewBandShowsAllOfItsChild) {
    CTestWindow window(600, 300);
    const HWND bar = window.Add(REBARCLASSNAMEW, L"", CCS_TOP, {0, 0, 600, 10}, 8);
    HWND children[2];
    for (HWND& child : children) {
        REBARBANDINFOW band{};
        band.cbSize = sizeof band;
        band.fMask = RBBIM_STYLE | RBBIM_CHILD | RBBIM_CHILDSIZE | RBBIM_SIZE | RBBIM_IDEALSIZE;
        band.fStyle = RBBS_GRIPPERALWAYS;
        band.hwndChild = child = CreateWindowExW(0, L"Static", L"", WS_CHILD, 0, 0, 0, 0, bar, nullptr, nullptr, nullptr);
        band.cyMinChild = 24;
        band.cx = band.cxIdeal = 150;
        SendMessageW(bar, RB_INSERTBANDW, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(&band));
    }
    for (const HWND child : children) {
        RECT client;
        GetClientRect(child, &client);
        EXPECT_GE(client.right, 150);
    }
    // A stored style brings a hidden band back with its child.
    REBARBANDINFOW stored{};
    stored.cbSize = sizeof stored;
    stored.fMask = RBBIM_STYLE;
    stored.fStyle = RBBS_GRIPPERALWAYS;
    SendMessageW(bar, RB_SHOWBAND, 0, FALSE);
    EXPECT_FALSE(IsWindowVisible(children[0]));
    SendMessageW(bar, RB_SETBANDINFOW, 0, reinterpret_cast<LPARAM>(&stored));
    EXPECT_TRUE(IsWindowVisible(children[0]));
    // Bands without ids are told apart, too.
    RECT second;
    SendMessageW(bar, RB_GETRECT, 1, reinterpret_cast<LPARAM>(&second));
    CHand hand(window.GetWindow());
    hand.Press(bar, {second.left + 3, second.top + 10});
    hand.MoveTo(bar, {second.left + 43, second.top + 10});
    hand.Release();
    RECT moved;
    SendMessageW(bar, RB_GETRECT, 1, reinterpret_cast<LPARAM>(&moved));
    EXPECT_EQ(moved.left, second.left + 40);
}

TEST(Tab, OnlyPersonsAreReported) {
    CTestWindow window(400, 100);
    const HWND tabs = window.Add(WC_TABCONTROLW, L"", 0, {0, 0, 400, 30}, 9);
    for (const wchar_t* const text : {L"One", L"Two", L"Three"}) {
        TCITEMW item{};
        item.mask = TCIF_TEXT | TCIF_PARAM;
        item.pszText = const_cast<wchar_t*>(text);
        item.lParam = text[0];
        SendMessageW(tabs, TCM_INSERTITEMW, 99, reinterpret_cast<LPARAM>(&item));
    }
    SendMessageW(tabs, TCM_SETCURSEL, 1, 0);
    EXPECT_THAT(window.TakeNotifications(9), testing::Not(testing::Contains(TCN_SELCHANGE)));
    RECT third;
    SendMessageW(tabs, TCM_GETITEMRECT, 2, reinterpret_cast<LPARAM>(&third));
    CHand(window.GetWindow()).Click(tabs, {third.left + 4, third.top + 4});
    EXPECT_EQ(SendMessageW(tabs, TCM_GETCURSEL, 0, 0), 2);
    EXPECT_THAT(window.TakeNotifications(9), testing::Contains(TCN_SELCHANGE));
}

std::vector<std::pair<HWND, HWND>> activations;  // who hears, who becomes active

LRESULT CALLBACK DocumentProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_MDIACTIVATE)
        activations.emplace_back(window, reinterpret_cast<HWND>(lParam));
    return DefMDIChildProcW(window, message, wParam, lParam);
}

TEST(MdiClient, DocumentsFollowEachOther) {
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    entry.lpfnWndProc = DocumentProcedure;
    entry.lpszClassName = L"TestDocument";
    RegisterClassExW(&entry);
    CTestWindow window(500, 400);
    const HMENU menu = CreatePopupMenu();
    CLIENTCREATESTRUCT create{menu, 0xFF00};
    const HWND client = CreateWindowExW(0, MDICLIENT_CLASSW, L"", WS_CHILD | WS_VISIBLE, 0, 0, 500, 400, window.GetWindow(), nullptr, nullptr, &create);
    const auto open = [&](const wchar_t* title) {
        MDICREATESTRUCTW document{L"TestDocument", title, nullptr, CW_USEDEFAULT, CW_USEDEFAULT, 200, 150, 0, 0};
        return reinterpret_cast<HWND>(SendMessageW(client, WM_MDICREATE, 0, reinterpret_cast<LPARAM>(&document)));
    };
    const auto getActive = [&] { return reinterpret_cast<HWND>(SendMessageW(client, WM_MDIGETACTIVE, 0, 0)); };
    const HWND first = open(L"First"), second = open(L"Second");
    EXPECT_EQ(getActive(), second);
    activations.clear();
    SendMessageW(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(first), 0);
    EXPECT_THAT(activations, ElementsAre(std::pair(second, first), std::pair(first, first)));
    EXPECT_EQ(GetWindow(client, GW_CHILD), first);  // the order of the windows is the order of the documents
    EXPECT_EQ(GetMenuItemCount(menu), 3);           // a line, and both documents

    SendMessageW(client, WM_MDIMAXIMIZE, reinterpret_cast<WPARAM>(first), 0);
    RECT inner;
    GetClientRect(first, &inner);
    EXPECT_EQ(inner.right, 500);
    EXPECT_EQ(inner.bottom, 400);
    const HWND third = open(L"Third");
    EXPECT_TRUE(IsZoomed(third));
    SendMessageW(third, WM_CLOSE, 0, 0);
    EXPECT_FALSE(IsWindow(third));
    EXPECT_EQ(getActive(), first);
    SendMessageW(client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(first), 0);
    activations.clear();
    SendMessageW(client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(second), 0);
    EXPECT_THAT(activations, ElementsAre(std::pair(second, static_cast<HWND>(nullptr))));
    EXPECT_EQ(getActive(), nullptr);
    EXPECT_EQ(GetMenuItemCount(menu), 0);
    DestroyMenu(menu);
}

TEST(StatusBar, ASimpleTextHidesThePartsForAWhile) {
    CTestWindow window(500, 100);
    const HWND bar = CreateStatusWindowW(WS_CHILD | WS_VISIBLE, L"Ready", window.GetWindow(), 5);
    const int edges[] = {100, 200, -1};
    SendMessageW(bar, SB_SETPARTS, 3, reinterpret_cast<LPARAM>(edges));
    const HWND child = CreateWindowExW(0, L"Static", L"", WS_CHILD | WS_VISIBLE, 100, 0, 50, 10, bar, nullptr, nullptr, nullptr);
    SendMessageW(bar, SB_SIMPLE, TRUE, 0);
    EXPECT_FALSE(IsWindowVisible(child));
    SendMessageW(bar, SB_SIMPLE, FALSE, 0);
    EXPECT_TRUE(IsWindowVisible(child));
    RECT place, client;
    GetWindowRect(bar, &place);
    GetClientRect(window.GetWindow(), &client);
    EXPECT_EQ(place.right - place.left, client.right);
    SendMessageW(bar, SB_GETRECT, 2, reinterpret_cast<LPARAM>(&place));
    EXPECT_EQ(place.left, 200);
    EXPECT_EQ(place.right, client.right);
}

}  // namespace
