// A small frame as programs have one: bars in a rebar, documents, tabs, a status line. Right-click for a menu.
#include <cstdio>
#include <cwchar>
#include <string>

#include "platform/controls/MdiClient.h"
#include "platform/controls/Progress.h"
#include "platform/controls/Rebar.h"
#include "platform/controls/StatusBar.h"
#include "platform/controls/Tab.h"
#include "platform/controls/ToolTip.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/Look.h"
#include "showcase/Cube.h"
#include "showcase/Page.h"

namespace {

// Builds a page from stock Windows controls: a rebar with three toolbars on top, tabs at the side
// and below, an MDI client with two documents between them and a status bar at the bottom.
// CreateBarsPage makes them with fixed ids; on WM_SIZE Arrange finds them by those ids and shares
// out the space. Toolbar buttons and menu entries come back to PageProcedure as WM_COMMAND, which
// prints the id. The documents have a window class of their own, and ChildProcedure fills them
// with a cube view. The image list and the menu are made once and then shared.
constexpr int kStatus = 0xE801, kRebar = 0xE800, kClient = 0xE900, kTabs = 0x6F, kSide = 0x67;

// Simple coloured shapes stand for pictures.
HIMAGELIST MakeImages(int size) {
    const HDC screen = GetDC(nullptr), dc = CreateCompatibleDC(screen);
    constexpr int kCount = 8;
    const HBITMAP strip = CreateCompatibleBitmap(screen, size * kCount, size);
    const HGDIOBJ old = SelectObject(dc, strip);
    const RECT all{0, 0, size * kCount, size};
    // This grey is the key colour that ImageList_AddMasked makes transparent below, so a shape
    // drawn in it would vanish.
    const HBRUSH mask = CreateSolidBrush(RGB(0xC0, 0xC0, 0xC0));
    FillRect(dc, &all, mask);
    DeleteObject(mask);
    for (int i = 0; i < kCount; ++i) {
        const COLORREF colours[] = {look::kAccent, RGB(0x2E, 0x9E, 0x5B), RGB(0xD9, 0x8A, 0x1C), look::kTextSoft};
        // Neighbours share a colour, and an odd index passes CLR_INVALID as the third argument.
        // With size 20 and i = 5 the box runs from x = 102 to 118 in colours[2].
        look::RoundBox(dc, {i * size + 2, 2, (i + 1) * size - 2, size - 2}, i % 2 ? CLR_INVALID : colours[i / 2], colours[i / 2], i * size / 16);
    }
    // The strip must leave the device context before the image list can read it.
    SelectObject(dc, old);
    const HIMAGELIST images = ImageList_Create(size, size, ILC_COLOR32 | ILC_MASK, kCount, 4);
    // The strip is cut by the width of the list: 160 pixels at size 20 give 8 images. The list
    // holds its own copy, so the strip can be deleted.
    ImageList_AddMasked(images, strip, RGB(0xC0, 0xC0, 0xC0));
    DeleteObject(strip);
    DeleteDC(dc);
    ReleaseDC(nullptr, screen);
    return images;
}

HMENU MakeMenu() {
    const HMENU menu = CreatePopupMenu(), views = CreatePopupMenu();
    AppendMenuW(menu, MF_STRING, 1, L"&Open...\tCtrl+O");
    AppendMenuW(menu, MF_STRING, 2, L"&Save\tCtrl+S");
    AppendMenuW(menu, MF_GRAYED, 3, L"&Print...\tCtrl+P");
    AppendMenuW(menu, MF_SEPARATOR, 0, nullptr);
    for (UINT i = 0; i < 4; ++i)
        AppendMenuW(views, i == 1 ? MF_CHECKED | MFT_RADIOCHECK : 0, 10 + i, (L"View &" + std::to_wstring(i + 1)).c_str());
    // From here on the submenu belongs to the menu and would be destroyed with it.
    AppendMenuW(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(views), L"&Views");
    AppendMenuW(menu, MF_CHECKED, 4, L"Show &edges");
    AppendMenuW(menu, MF_DEFAULT, 5, L"&Fit to window");
    return menu;
}

// Fills the bar with count buttons whose command ids start at 100. The image index is the button
// number, and MakeImages draws eight pictures, so count may be at most 8.
HWND MakeToolbar(HWND parent, DWORD style, int count) {
    static const HIMAGELIST images = MakeImages(20);
    const HWND bar = CreateWindowExW(0, TOOLBARCLASSNAMEW, L"", WS_CHILD | WS_VISIBLE | CCS_NORESIZE | CCS_NODIVIDER | TBSTYLE_FLAT | TBSTYLE_TOOLTIPS | style,
                                     0, 0, 0, 0, parent, nullptr, nullptr, nullptr);
    SendMessageW(bar, TB_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(images));
    // With this style the arrow of a drop-down button is a part of its own; clicking it sends
    // TBN_DROPDOWN, while the rest of the button sends its command.
    SendMessageW(bar, TB_SETEXTENDEDSTYLE, 0, TBSTYLE_EX_DRAWDDARROWS);
    for (int i = 0; i < count; ++i) {
        // The second button drops down, the third is a checked toggle, and the fifth has no
        // TBSTATE_ENABLED and so is grey. An iString of -1 means no text.
        TBBUTTON button{i, 100 + i, static_cast<BYTE>(i == 4 ? 0 : TBSTATE_ENABLED | (i == 2 ? TBSTATE_CHECKED : 0)),
                        static_cast<BYTE>(i == 1 ? BTNS_DROPDOWN : i == 2 ? BTNS_CHECK : BTNS_BUTTON), 0, -1};
        const std::wstring text = L"Tool " + std::to_wstring(i + 1);
        if (style & TBSTYLE_LIST)
            button.iString = reinterpret_cast<INT_PTR>(text.c_str());
        SendMessageW(bar, TB_ADDBUTTONSW, 1, reinterpret_cast<LPARAM>(&button));
        if (i == 2) {
            // The separator takes an index in the bar too, so from the fourth button on index and
            // id drift apart: id 103 sits at index 4.
            const TBBUTTON separator{0, 0, 0, BTNS_SEP, 0, 0};
            SendMessageW(bar, TB_ADDBUTTONSW, 1, reinterpret_cast<LPARAM>(&separator));
        }
    }
    return bar;
}

// The bar must have its buttons already, because the band takes its smallest size from them.
void AddBand(HWND rebar, HWND bar, UINT id, bool isNewRow) {
    SIZE size{};
    SendMessageW(bar, TB_GETMAXSIZE, 0, reinterpret_cast<LPARAM>(&size));
    REBARBANDINFOW band{};
    band.cbSize = sizeof band;
    band.fMask = RBBIM_STYLE | RBBIM_CHILD | RBBIM_CHILDSIZE | RBBIM_SIZE | RBBIM_ID;
    band.fStyle = RBBS_GRIPPERALWAYS | (isNewRow ? RBBS_BREAK : 0);
    band.hwndChild = bar;
    band.cxMinChild = static_cast<UINT>(size.cx);
    band.cyMinChild = static_cast<UINT>(size.cy);
    // The extra 20 pixels leave room for the gripper beside the buttons.
    band.cx = static_cast<UINT>(size.cx) + 20;
    band.wID = id;
    // Index -1 appends, so bands appear in the order of the calls.
    SendMessageW(rebar, RB_INSERTBANDW, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(&band));
}

void Arrange(HWND page) {
    const HWND rebar = GetDlgItem(page, kRebar), status = GetDlgItem(page, kStatus);
    // On WM_SIZE both bars fit themselves to the page and settle their own height, so this has to
    // come before their rectangles are read.
    SendMessageW(rebar, WM_SIZE, 0, 0);
    SendMessageW(status, WM_SIZE, 0, 0);
    RECT client, top, bottom;
    GetClientRect(page, &client);
    GetClientRect(rebar, &top);
    GetClientRect(status, &bottom);
    // Client rectangles start at 0, so bottom is a height. In a page of 800 x 600 with bars of 60
    // and 22 this gives 518: the documents get 771 x 491 at (29, 60), and the lower tabs start at
    // 551 and end at 578, where the status bar begins.
    const int height = client.bottom - top.bottom - bottom.bottom;
    MoveWindow(GetDlgItem(page, kSide), 0, top.bottom, 29, height, TRUE);
    MoveWindow(GetDlgItem(page, kClient), 29, top.bottom, client.right - 29, height - 27, TRUE);
    MoveWindow(GetDlgItem(page, kTabs), 29, top.bottom + height - 27, client.right - 29, 27, TRUE);
}

// A document shows a cube, which the documents above it cover.
LRESULT CALLBACK ChildProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // CreateCubeView returns a hidden window without size, so it is shown here and sized by
    // WM_SIZE.
    if (message == WM_CREATE)
        ShowWindow(CreateCubeView(window), SW_SHOW);
    if (message == WM_SIZE)
        MoveWindow(GetTopWindow(window), 0, 0, LOWORD(lParam), HIWORD(lParam), TRUE);
    // WM_SIZE and WM_CREATE must also arrive here, since the MDI default procedure does its own
    // work on them, such as for maximised documents.
    return DefMDIChildProcW(window, message, wParam, lParam);
}

LRESULT CALLBACK PageProcedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    static const HMENU menu = MakeMenu();
    switch (message) {
        case WM_SIZE:
            Arrange(page);
            return 0;
        case WM_CONTEXTMENU:
            TrackPopupMenu(menu, TPM_RIGHTBUTTON, GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam), 0, page, nullptr);
            return 0;
        case WM_COMMAND:
            std::printf("command %d\n", LOWORD(wParam));
            std::fflush(stdout);
            return 0;
        case WM_NOTIFY: {
            auto* const header = reinterpret_cast<NMHDR*>(lParam);
            if (header->code == TTN_GETDISPINFOW)
                swprintf(reinterpret_cast<NMTTDISPINFOW*>(lParam)->szText, 80, L"What tool %d does", static_cast<int>(header->idFrom) - 99);
            if (header->code == TBN_DROPDOWN) {
                RECT rect = reinterpret_cast<NMTOOLBARW*>(lParam)->rcButton;
                // The button rectangle is relative to the toolbar, but menus are placed on the
                // screen. The rectangle is converted as two points, its corners.
                MapWindowPoints(header->hwndFrom, nullptr, reinterpret_cast<POINT*>(&rect), 2);
                // Names the button as an area to keep clear, so the menu moves elsewhere when
                // there is no room below it.
                TPMPARAMS free{sizeof free, rect};
                TrackPopupMenuEx(menu, TPM_VERTICAL, rect.left, rect.bottom, page, &free);
            }
            return 0;
        }
        default:
            return DefWindowProcW(page, message, wParam, lParam);
    }
}

void RegisterClassOf(LPCWSTR name, WNDPROC procedure) {
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    entry.lpfnWndProc = procedure;
    entry.hbrBackground = GetSysColorBrush(COLOR_3DFACE);
    entry.lpszClassName = name;
    RegisterClassExW(&entry);
}

// The size given here is a placeholder, as Arrange sets the real one.
HWND AddTabs(HWND page, int id, DWORD style, std::initializer_list<const wchar_t*> texts) {
    const HWND tabs = AddControl(page, WC_TABCONTROLW, L"", style, 0, 0, 10, 10, id);
    for (const wchar_t* const text : texts) {
        TCITEMW item{};
        item.mask = TCIF_TEXT;
        item.pszText = const_cast<wchar_t*>(text);
        // An index beyond the last tab appends, which keeps the order of the list.
        SendMessageW(tabs, TCM_INSERTITEMW, 0xFFFF, reinterpret_cast<LPARAM>(&item));
    }
    return tabs;
}

HWND CreateBarsPage(HWND parent) {
    RegisterClassOf(L"ShowcaseBars", PageProcedure);
    RegisterClassOf(L"ShowcaseDocument", ChildProcedure);
    const HWND page = CreateWindowExW(0, L"ShowcaseBars", L"", WS_CHILD | WS_CLIPCHILDREN, 0, 0, 0, 0, parent, nullptr, nullptr, nullptr);
    const HWND rebar = AddControl(page, REBARCLASSNAMEW, L"", CCS_TOP | CCS_NODIVIDER | RBS_VARHEIGHT | RBS_BANDBORDERS | WS_CLIPCHILDREN, 0, 0, 0, 0, kRebar);
    AddBand(rebar, MakeToolbar(rebar, TBSTYLE_LIST, 5), 1, false);
    AddBand(rebar, MakeToolbar(rebar, 0, 8), 2, true);
    AddBand(rebar, MakeToolbar(rebar, 0, 4), 3, false);
    const HWND status = AddControl(page, STATUSCLASSNAMEW, L"", CCS_BOTTOM | SBARS_SIZEGRIP | WS_CLIPCHILDREN, 0, 0, 0, 0, kStatus);
    // These are right edges, not widths: the middle part runs from 300 to 460, and -1 extends the
    // last one to the border.
    const int parts[] = {300, 460, -1};
    SendMessageW(status, SB_SETPARTS, 3, reinterpret_cast<LPARAM>(parts));
    SendMessageW(status, SB_SETTEXTW, 0, reinterpret_cast<LPARAM>(L"Ready"));
    SendMessageW(status, SB_SETTEXTW, 2, reinterpret_cast<LPARAM>(L"1,234 triangles"));
    RECT place;
    SendMessageW(status, SB_GETRECT, 1, reinterpret_cast<LPARAM>(&place));
    // The progress bar is a child of the status bar and lies over its middle part, which gets no
    // text. With 8 pixels of margin and a width of 140 it ends about 12 before the edge at 460.
    const HWND progress = AddControl(status, PROGRESS_CLASSW, L"", PBS_SMOOTH, place.left + 8, 4, 140, 17);
    SendMessageW(progress, PBM_SETPOS, 60, 0);
    // Document windows get ids from 0xFF00 upwards, which keeps them clear of the control ids
    // above.
    CLIENTCREATESTRUCT create{nullptr, 0xFF00};
    const HWND client = CreateWindowExW(0, MDICLIENT_CLASSW, L"", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, 0, 0, 600, 400, page,
                                        reinterpret_cast<HMENU>(static_cast<uintptr_t>(kClient)), nullptr, &create);
    AddTabs(page, kTabs, TCS_BOTTOM, {L"Sheet 1", L"Sheet 2", L"A longer name"});
    AddTabs(page, kSide, TCS_VERTICAL, {L"Model", L"Views"});
    for (const wchar_t* const title : {L"bracket.stl", L"engine.glb"}) {
        MDICREATESTRUCTW document{L"ShowcaseDocument", title, nullptr, CW_USEDEFAULT, CW_USEDEFAULT, 420, 260, 0, 0};
        // The client creates the document itself, so that it can manage it; the later one ends up
        // in front.
        SendMessageW(client, WM_MDICREATE, 0, reinterpret_cast<LPARAM>(&document));
    }
    return page;
}

const CPage page(L"Bars", 40, CreateBarsPage);

}  // namespace
