/*
 * Builds and runs the main window of a viewer, either on its own or as a child of a host's window.
 * CreateFrameWindow stores the mode and flags, then makes the window, and OnCreate fills it with
 * menus, bars, the client and the side pane while that call is still running. After that OnMessage
 * is the centre: it sends commands, notifications and requests to their handlers and leaves the
 * rest to the default frame procedure. UpdateFrameLayout divides the window among the parts, and
 * m_documents decides whether tabs or the empty picture are shown.
 */
#include "frame/MainFrame.h"

#include <algorithm>

#include "core/CommandIds.h"
#include "core/FrameMessages.h"
#include "core/Makers.h"
#include "core/ResourceIds.h"
#include "frame/DocumentWindow.h"
#include "libs/foundation/ResourceLibrary.h"
#include "platform/controls/MdiClient.h"
#include "platform/controls/Progress.h"
#include "platform/controls/Rebar.h"
#include "platform/controls/StatusBar.h"
#include "platform/controls/Tab.h"
#include "platform/controls/ToolTip.h"
#include "platform/display/Display.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"
#include "platform/user/DroppedFiles.h"
#include "view/DocumentView.h"

namespace {

// Windows numbers the MDI children upward from kFirstChild, so command ids from 0xFF00 on mean
// entries of the window list. OnMessage and ShowMenuHelp rely on this.
constexpr UINT kStatusId = 0xE801, kClientId = 0xE900, kFirstChild = 0xFF00, kTabsId = 0x6F;
constexpr int kTabHeight = 30, kLeastSide = 120, kFoldedSide = 30, kLeastClient = 200, kParts = 6;
constexpr int kProgressPart = 5;
constexpr COLORREF kEmptyColour = RGB(0x83, 0x83, 0x83);  // as the picture in it
constexpr const char* kPlacePrefix = "Frame";

// The parts that say something short get their width first; the text gets what is left.
void ComputeStatusBarParts(int width, int edges[kParts]) {
    // Parts are served in this order, not from left to right. With a width of 600, parts 3, 4, 2
    // and 5 take 315, part 0 takes 200 and part 1 gets the remaining 85 of its 400.
    constexpr struct {
        int part, wanted;
    } order[] = {{3, 25}, {4, 25}, {2, 155}, {5, 110}, {0, 200}, {1, 400}};
    int widths[kParts]{};
    for (const auto& entry : order) {
        widths[entry.part] = std::min(entry.wanted, width);
        width -= widths[entry.part];
    }
    // What is left once the wishes are met goes to the first part. With a width of 1000, 85 are
    // left and part 0 grows from 200 to 285.
    widths[0] += width;
    // The status bar wants right edges, not widths, so the widths are summed up. The last edge
    // equals the full width.
    int edge = 0;
    for (int i = 0; i < kParts; ++i)
        edges[i] = edge += widths[i];
}

// Where the window stood last, as far as the screen still has that place.
RECT GetLastPlace() {
    const int width = GetSystemMetrics(SM_CXSCREEN), height = GetSystemMetrics(SM_CYSCREEN);
    const int w = std::min(1280, width * 9 / 10), h = std::min(820, height * 9 / 10);
    const RECT screen{0, 0, width, height};
    RECT place, seen;
    // The intersection equals the place only if the place lies wholly on the screen. A window that
    // stood partly outside gets the default place instead.
    if (LoadRectFromRegistry(kPlacePrefix, &place) && IntersectRect(&seen, &place, &screen) && EqualRect(&seen, &place))
        return place;
    // Nine tenths of the screen, at most 1280 by 820, in the middle. On a screen of 1920 by 1080
    // this gives 320, 130, 1600, 950.
    return {(width - w) / 2, (height - h) / 2, (width + w) / 2, (height + h) / 2};
}

HICON LoadFrameIcon(int size) {
    return static_cast<HICON>(LoadImageW(GetResourceLibrary(), MAKEINTRESOURCEW(IDR_FRAME), IMAGE_ICON, size, size, 0));
}

// Expects the window menu to be the last but one, so a menu resource with another order would get
// the list of documents in the wrong place.
HMENU FindWindowMenu(HMENU menu) { return GetSubMenu(menu, GetMenuItemCount(menu) - 2); }

}  // namespace

CMainFrame::CMainFrame(CEventHub* hub, CCommandProcessor*) : m_eventSender(hub) {
    // Manual reset and not signalled at the start: once set, it stays set until somebody resets
    // it.
    m_frameEvent = CreateEventW(nullptr, TRUE, FALSE, nullptr);
}

CMainFrame::~CMainFrame() {
    // The window goes first, while the members its closing messages use still exist.
    if (m_window)
        DestroyWindow(m_window);
    // Windows destroys the menu that is attached to a window together with it. IsMenu finds out
    // which of the two handles is still valid.
    for (const HMENU menu : {m_frameMenu, m_documentMenu})
        if (IsMenu(menu))
            DestroyMenu(menu);
    if (m_emptyArea)
        DeleteObject(m_emptyArea);
    CloseHandle(m_frameEvent);
}

bool CMainFrame::CreateFrameWindow(HWND parent, DWORD flags) {
    // Both members must be set before MakeWindow, because WM_CREATE arrives during that call and
    // OnCreate reads them to choose the bars.
    m_isEmbedded = parent != nullptr;
    m_stateFlags = flags;
    RECT place{};
    if (parent)
        GetClientRect(parent, &place);
    else
        place = GetLastPlace();
    const DWORD style = parent ? WS_CHILD : WS_OVERLAPPEDWINDOW;
    if (!MakeWindow(L"ViewerFrame", 0, parent ? 0 : WS_EX_APPWINDOW, LoadTextResource(IDR_FRAME),
                    style | WS_CLIPCHILDREN | WS_CLIPSIBLINGS, place, parent))
        return false;
    ShowWindow(m_window, SW_SHOW);
    m_eventSender.Send(EVT_FRAME_CREATED);
    return true;
}

// --- Parts of the window ---

void CMainFrame::OnCreate() {
    // The options come first, since the toolbars below are built from one of their flags.
    m_options = std::make_unique<COptions>(this);
    m_frameMenu = LoadMenuW(GetResourceLibrary(), MAKEINTRESOURCEW(IDR_FRAME));
    m_documentMenu = LoadMenuW(GetResourceLibrary(), MAKEINTRESOURCEW(IDR_DOCUMENT));
    m_frameKeys = LoadAcceleratorsW(GetResourceLibrary(), MAKEINTRESOURCEW(IDR_FRAME));
    m_documentKeys = LoadAcceleratorsW(GetResourceLibrary(), MAKEINTRESOURCEW(IDR_DOCUMENT));
    // The pictures must be loaded before AddTo, which looks up the commands of the menus among
    // them.
    for (const UINT bar : {IDR_BAR_STANDARD, IDR_BAR_TOOLS, IDR_BAR_VIEWS, IDR_BAR_MODEL, IDR_BAR_PAGE_TREE})
        m_menuPictures.LoadCommandImages(bar);
    m_menuPictures.AddTo(m_frameMenu);
    m_menuPictures.AddTo(m_documentMenu);
    // 1 stands for the large icon and 0 for the small one.
    SendMessageW(m_window, WM_SETICON, 1, reinterpret_cast<LPARAM>(LoadFrameIcon(32)));
    SendMessageW(m_window, WM_SETICON, 0, reinterpret_cast<LPARAM>(LoadFrameIcon(16)));
    // An embedded frame without STATE_BARS gets no bars, no status bar and no side pane, whatever
    // the other flags say.
    const bool hasBars = AreDocumentTabsEnabled();
    if (hasBars)
        m_bars.Create(m_window, m_isEmbedded && !HasState(STATE_NO_COMMAND_BAR), !HasState(STATE_NO_TOOLBARS));
    if (hasBars && !HasState(STATE_NO_STATUS_BAR))
        CreateStatusBar();
    // The client must exist before SwitchMenu, which sends it a message, and before
    // UpdateFrameLayout, which does nothing without it.
    CreateClient();
    if (hasBars && GetMakers().makeSidePane)
        m_sidePane = GetMakers().makeSidePane(m_window);
    if (m_sidePane)
        m_splitter.Create(m_window, [this](int x) {
            // Dragging the splitter unfolds the pane. The raw position is stored, and
            // UpdateFrameLayout brings it into range.
            m_isSideFolded = false;
            m_sideWidth = x;
            UpdateFrameLayout();
        });
    SwitchMenu(false);
    m_bars.BuildToolbars(m_options->m_flag20);
    m_recentFiles.ReadRecentFiles();
    DragAcceptFiles(m_window, TRUE);
    UpdateCommandStates();
    UpdateFrameLayout();
}

void CMainFrame::CreateStatusBar() {
    m_status = CreateWindowExW(0, STATUSCLASSNAMEW, LoadTextResource(IDS_READY).GetText(),
                               WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | WS_CLIPSIBLINGS | SBARS_SIZEGRIP | SBT_TOOLTIPS | CCS_BOTTOM, 0, 0, 0, 0,
                               m_window, reinterpret_cast<HMENU>(static_cast<uintptr_t>(kStatusId)), nullptr, nullptr);
    // A child of the status bar, so it moves with it. It starts hidden and without a size;
    // UpdateFrameLayout puts it over its part.
    m_progressBar = CreateWindowExW(0, PROGRESS_CLASSW, L"", WS_CHILD | WS_CLIPSIBLINGS | PBS_SMOOTH, 0, 0, 0, 0, m_status,
                                    reinterpret_cast<HMENU>(static_cast<uintptr_t>(0x6A)), nullptr, nullptr);
    m_updateUI.UISetCheck(kStatusId, true);
}

void CMainFrame::CreateClient() {
    m_emptyArea = static_cast<HBITMAP>(LoadImageW(GetResourceLibrary(), MAKEINTRESOURCEW(IDB_EMPTY_AREA), IMAGE_BITMAP, 0, 0, 0));
    // TCS_FOCUSNEVER leaves the keyboard with the document when a tab is clicked.
    m_tabs = CreateWindowExW(0, WC_TABCONTROLW, L"", WS_CHILD | WS_CLIPSIBLINGS | TCS_HOTTRACK | TCS_FOCUSNEVER | TCS_TOOLTIPS, 0, 0, 0, 0, m_window,
                             reinterpret_cast<HMENU>(static_cast<uintptr_t>(kTabsId)), nullptr, nullptr);
    // No window menu yet; SwitchMenu names it later with WM_MDISETMENU.
    CLIENTCREATESTRUCT create{nullptr, kFirstChild};
    m_client = CreateWindowExW(0, MDICLIENT_CLASSW, L"", WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | MDIS_ALLCHILDSTYLES, 0, 0, 1, 1,
                               m_window, reinterpret_cast<HMENU>(static_cast<uintptr_t>(kClientId)), nullptr, &create);
    // The pointer must be stored before the procedure is replaced, since ClientProcedure reads the
    // frame from it at the very first message.
    SetWindowLongPtrW(m_client, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
    m_clientProcedure = reinterpret_cast<WNDPROC>(SetWindowLongPtrW(m_client, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&ClientProcedure)));
}

LRESULT CALLBACK CMainFrame::ClientProcedure(HWND client, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto* const frame = reinterpret_cast<const CMainFrame*>(GetWindowLongPtrW(client, GWLP_USERDATA));
    // Painting is taken over only while no document is open and the picture was loaded. Everything
    // else goes to the procedure the client had before.
    if (message == WM_PAINT && frame->m_emptyArea && frame->m_documents.empty()) {
        frame->PaintEmptyArea(client);
        return 0;
    }
    return CallWindowProcW(frame->m_clientProcedure, client, message, wParam, lParam);
}

void CMainFrame::PaintEmptyArea(HWND client) const {
    PAINTSTRUCT paint;
    const HDC dc = BeginPaint(client, &paint);
    RECT area;
    GetClientRect(client, &area);
    const HBRUSH back = CreateSolidBrush(kEmptyColour);
    FillRect(dc, &area, back);
    DeleteObject(back);
    BITMAP size{};
    GetObjectW(m_emptyArea, sizeof size, &size);
    const HDC picture = CreateCompatibleDC(dc);
    const HGDIOBJ old = SelectObject(picture, m_emptyArea);
    // Half of the difference on both sides centres the picture: in a client 800 wide, a picture of
    // 300 starts at 250. If the client is smaller, the start is negative and both edges are cut
    // alike.
    BitBlt(dc, (area.right - size.bmWidth) / 2, (area.bottom - size.bmHeight) / 2, size.bmWidth, size.bmHeight, picture, 0, 0, SRCCOPY);
    // The picture must leave the device context before that is deleted, so that it can be selected
    // again at the next painting.
    SelectObject(picture, old);
    DeleteDC(picture);
    EndPaint(client, &paint);
}

// Starts with the whole client area and cuts strips from it in turn: bars at the top, status bar
// at the bottom, side pane and splitter at the left, tabs above the documents. The MDI client gets
// what remains, so the order of these steps decides who reaches the edges.
void CMainFrame::UpdateFrameLayout() {
    RECT area, bar;
    GetClientRect(m_window, &area);
    // A minimised window has no width, and during creation sizes can arrive before there is a
    // client.
    if (area.right <= 0 || !m_client)
        return;
    if (m_bars.GetRebar()) {
        // The bar resizes itself on this message and may change its height, so it is measured
        // afterwards.
        SendMessageW(m_bars.GetRebar(), WM_SIZE, 0, 0);
        GetWindowRect(m_bars.GetRebar(), &bar);
        area.top += bar.bottom - bar.top;
    }
    // Asks for the style bit and not IsWindowVisible, which would also be false while the frame
    // itself is still hidden, as it is during OnCreate.
    if (m_status && (GetWindowLongW(m_status, GWL_STYLE) & static_cast<LONG>(WS_VISIBLE))) {
        SendMessageW(m_status, WM_SIZE, 0, 0);
        GetWindowRect(m_status, &bar);
        area.bottom -= bar.bottom - bar.top;
        int edges[kParts];
        ComputeStatusBarParts(area.right, edges);
        SendMessageW(m_status, SB_SETPARTS, kParts, reinterpret_cast<LPARAM>(edges));
        RECT place;
        // Must follow SB_SETPARTS, because the rectangle comes from the new edges.
        SendMessageW(m_status, SB_GETRECT, kProgressPart, reinterpret_cast<LPARAM>(&place));
        InflateRect(&place, -6, -5);
        MoveWindow(m_progressBar, place.left, place.top, place.right - place.left, place.bottom - place.top, TRUE);
    }
    const int height = area.bottom - area.top;
    if (m_sidePane) {
        // In an area 1000 wide the limits are 120 and 800, so 900 becomes 800. The inner max keeps
        // the upper limit from falling below the lower one, which clamp does not allow: at a width
        // of 250 both are 120.
        m_sideWidth = std::clamp(m_sideWidth, kLeastSide, std::max<int>(area.right - kLeastClient, kLeastSide));
        // Folding leaves m_sideWidth alone, so unfolding brings the old width back.
        const int width = m_isSideFolded ? kFoldedSide : m_sideWidth;
        MoveWindow(m_sidePane, 0, area.top, width, height, TRUE);
        MoveWindow(m_splitter.GetWindow(), width, area.top, CSplitterBar::kWidth, height, TRUE);
        area.left = width + CSplitterBar::kWidth;
    }
    const bool hasTabs = !m_documents.empty() && AreDocumentTabsEnabled();
    if (hasTabs) {
        MoveWindow(m_tabs, area.left, area.top, area.right - area.left, kTabHeight, TRUE);
        area.top += kTabHeight;
    }
    ShowWindow(m_tabs, hasTabs ? SW_SHOWNA : SW_HIDE);
    MoveWindow(m_client, area.left, area.top, area.right - area.left, area.bottom - area.top, TRUE);
}

void CMainFrame::SwitchMenu(bool forDocument) {
    const HMENU menu = forDocument ? m_documentMenu : m_frameMenu;
    m_bars.GetCommandBar().BindMenu(menu);
    // A child window cannot have a menu of its own, so an embedded frame shows it in the command
    // bar alone. The message also tells the client which submenu lists the documents.
    if (!m_isEmbedded && GetMenu(m_window) != menu)
        SendMessageW(m_client, WM_MDISETMENU, reinterpret_cast<WPARAM>(menu), reinterpret_cast<LPARAM>(FindWindowMenu(menu)));
}

void CMainFrame::SetStatusText(const CTextString& text) const {
    SendMessageW(m_status, SB_SETTEXTW, 0, reinterpret_cast<LPARAM>(text.GetText()));
}

void CMainFrame::ShowMenuHelp(UINT item, UINT flags, HMENU menu) const {
    // These two values together mean that the menu was closed, so the bar goes back to its parts.
    if (flags == 0xFFFF && !menu) {
        SendMessageW(m_status, SB_SIMPLE, FALSE, 0);
        return;
    }
    CTextString text;
    if (!(flags & MF_POPUP)) {
        // System commands start at 0xF000 and are 16 apart, so SC_CLOSE, 0xF060, takes the sixth
        // text after the first. Recent files and listed windows share one text per group; other
        // commands use their own id.
        const UINT id = IsSystemCommand(item)                                         ? IDS_HELP_SYSTEM_FIRST + (item - 0xF000) / 16
                        : item >= CMD_FILE_MRU_FIRST && item <= CMD_FILE_MRU_LAST ? IDS_HELP_RECENT_FILE
                        : item >= kFirstChild                                         ? IDS_HELP_WINDOW_LIST
                                                                                      : item;
        text = LoadTextResource(id);
        // A text resource holds the help before the line break and the tooltip after it, which
        // GiveTooltip takes.
        text = text.Left(text.Find(L'\n'));
    }
    SendMessageW(m_status, SB_SIMPLE, TRUE, 0);
    SendMessageW(m_status, SB_SETTEXTW, SB_SIMPLEID | SBT_NOBORDERS, reinterpret_cast<LPARAM>(text.GetText()));
}

bool CMainFrame::GiveTooltip(NMHDR* header) const {
    auto* const tip = reinterpret_cast<NMTTDISPINFOW*>(header);
    const CTextString text = LoadTextResource(static_cast<UINT>(header->idFrom));
    const int line = text.Find(L'\n');
    if (line < 0)
        return false;
    // Cut to one character less than the buffer, which leaves room for the closing null that the
    // copy includes.
    const CTextString shown = text.Mid(line + 1, static_cast<int>(std::size(tip->szText)) - 1);
    std::copy_n(shown.GetText(), shown.GetLength() + 1, tip->szText);
    return true;
}

// --- Messages ---

LRESULT CMainFrame::CallDefault(UINT message, WPARAM wParam, LPARAM lParam) {
    return DefFrameProcW(m_window, m_client, message, wParam, lParam);
}

// The first taker wins: command bar, keys of the frame, keys of the document, MDI keys, then the
// view. A key defined for both frame and document therefore goes to the frame. Messages for
// windows outside the frame are left alone.
bool CMainFrame::FilterMessage(MSG* message) {
    if (message->hwnd != m_window && !IsChild(m_window, message->hwnd))
        return false;
    const CDocumentWindow* const document = GetActiveDocument();
    if (m_bars.GetCommandBar().PreTranslateMessage(*message))
        return true;
    if (TranslateAcceleratorW(m_window, m_frameKeys, message) || (document && TranslateAcceleratorW(m_window, m_documentKeys, message)))
        return true;
    return TranslateMDISysAccel(m_client, message) || (document && document->GetView()->PreTranslateKey(*message));
}

LRESULT CMainFrame::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            OnCreate();
            return 0;
        case WM_SIZE:
            if (wParam != SIZE_MINIMIZED)
                UpdateFrameLayout();
            return 0;
        case WM_ERASEBKGND:
            // Claims the background is erased, which avoids flicker under the children that cover
            // it.
            return 1;
        case WM_COMMAND:
            // Set before the command is handled, since the paths below return early.
            m_isStale = true;
            if (OnCommand(LOWORD(wParam)))
                return 0;
            // What the frame does not know goes to the active document, except system commands and
            // ids of the window list. Those must reach the default procedure, which carries them
            // out.
            if (LOWORD(wParam) < 0xF000 || (LOWORD(wParam) >= 0xF1F0 && LOWORD(wParam) < kFirstChild))
                if (CDocumentWindow* const document = GetActiveDocument())
                    return SendMessageW(document->GetWindow(), message, wParam, lParam);
            break;
        case WM_INITMENUPOPUP:
            // The file entries are put in first, so that UpdateMenu already sees them.
            m_recentFiles.UpdateRecentFileMenu(reinterpret_cast<HMENU>(wParam));
            m_updateUI.UpdateMenu(reinterpret_cast<HMENU>(wParam));
            return 0;
        case WM_MENUSELECT:
            ShowMenuHelp(LOWORD(wParam), HIWORD(wParam), reinterpret_cast<HMENU>(lParam));
            break;
        case WM_NOTIFY: {
            auto* const header = reinterpret_cast<NMHDR*>(lParam);
            if (m_bars.GetCommandBar().OnNotify(header) || (header->code == TTN_GETDISPINFOW && GiveTooltip(header)))
                return 0;
            if (header->code == RBN_HEIGHTCHANGE)
                UpdateFrameLayout();
            if (header->hwndFrom == m_tabs && header->code == TCN_SELCHANGE) {
                const auto tab = static_cast<size_t>(SendMessageW(m_tabs, TCM_GETCURSEL, 0, 0));
                // Tabs stand in the order of m_documents. Without a selection the control gives
                // -1, which becomes a huge number here and fails the test.
                if (tab < m_documents.size()) {
                    const HWND document = m_documents[tab]->GetWindow();
                    // Activation alone would leave a minimised document minimised.
                    if (IsIconic(document))
                        SendMessageW(document, WM_SYSCOMMAND, SC_RESTORE, 0);
                    SendMessageW(m_client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(document), 0);
                }
                return 0;
            }
            break;
        }
        case WM_DROPFILES:
            OnDropFiles(reinterpret_cast<HDROP>(wParam));
            return 0;
        case WM_CLOSE:
            // The default procedure is not called, as it would destroy the window even when a
            // document refused.
            CloseFrame();
            return 0;
        case WM_DESTROY:
            PostQuitMessage(0);  // the thread has no other task
            break;
        case FRM_LOAD_STEP:
            OnLoadStep(reinterpret_cast<HWND>(wParam));
            return 0;
        case FRM_ACTIVATE_CHILD:
            SendMessageW(m_client, WM_MDIACTIVATE, wParam, 0);
            return 0;
        case FRM_FIRE_POSTED_EVENT: {
            // The poster hands the event over; it is freed here after it was sent.
            const std::unique_ptr<CEvent> event(reinterpret_cast<CEvent*>(lParam));
            if (event)
                m_eventSender.SendEvent(*event);
            return 0;
        }
        default:
            // Requests lie in 0x500 to 0x7FF. One that OnRequest does not know falls through to
            // the default.
            if (LRESULT result = 0; message >= 0x500 && message < 0x800 && OnRequest(message, wParam, lParam, &result))
                return result;
            break;
    }
    return CallDefault(message, wParam, lParam);
}

void CMainFrame::CloseFrame() {
    // A copy, so that the loop stays valid if m_documents changes while a document is being asked.
    const std::vector<CDocumentWindow*> documents = m_documents;
    // Asks the documents before anything is destroyed, so one refusal leaves the frame and its
    // documents open.
    for (CDocumentWindow* const document : documents)
        if (!document->MayClose())
            return;
    // The size of a maximised or minimised window is no use as a normal place, so the one saved
    // earlier stays for GetLastPlace.
    if (!m_isEmbedded && !IsZoomed(m_window) && !IsIconic(m_window)) {
        RECT place;
        GetWindowRect(m_window, &place);
        SaveRectToRegistry(kPlacePrefix, &place);
    }
    DestroyWindow(m_window);
}
