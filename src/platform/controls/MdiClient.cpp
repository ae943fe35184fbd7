/*
 * Runs the document windows inside a frame: a client window keeps track of the active document,
 * the shared maximised state and the list in the window menu. Documents and frame pass their
 * messages to DefMDIChildProcW and DefFrameProcW, which turn clicks, system commands and menu
 * choices into WM_MDI messages for the client. Nearly every change ends in Activate, which raises
 * a document, tells the old and the new one, and refreshes the menu. The control id of a listed
 * document doubles as its menu command, so RefreshMenu must run before a choice can find its
 * document.
 */
#include "platform/controls/MdiClient.h"

#include <algorithm>
#include <vector>

#include "platform/controls/BarControls.h"
#include "platform/controls/ControlWindow.h"
#include "platform/gdi/Look.h"
#include "platform/user/MenuRecord.h"

namespace {

constexpr int kCascadeStep = 26, kListed = 9, kIconWidth = 200;
// Private to this file, because the public messages used here have one for maximising and one for
// restoring but none for minimising.
constexpr UINT kMinimise = WM_USER + 1;  // from a document to its client: wParam is the document
constexpr UINT kNormalFrame = SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED;

class CMdiClient : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override {
        const HBRUSH back = CreateSolidBrush(look::kWorkspace);
        FillRect(dc, &client, back);
        DeleteObject(back);
    }

    // Returns a copy, so that callers can raise, restore or move documents while they walk through
    // it, although each of these may change the order of the windows.
    std::vector<HWND> GetChildren() const {  // topmost first
        std::vector<HWND> children;
        for (HWND child = GetWindow(m_window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
            children.push_back(child);
        return children;
    }
    HWND Create(const MDICREATESTRUCTW& wanted);
    void Activate(HWND child);
    void Destroy(HWND child);
    void Maximise(HWND child);
    void Restore(HWND child);
    void Minimise(HWND child);
    void ArrangeIcons() const;
    void Fit(HWND child) const;  // a maximised one
    void Cascade();
    void Tile(bool isHorizontal);
    void RefreshMenu();
    void ChildGone(HWND child);

    // Set before any document hears of a change, so a handler that asks with WM_MDIGETACTIVE gets
    // the new one.
    HWND m_active = nullptr;
    // Belongs to the application, which may destroy it; RefreshMenu therefore tests it each time.
    HMENU m_windowMenu = nullptr;
    // The command of the first listed document; the others follow it without gaps.
    UINT m_firstId = 0xFF00;
    // The maximised state belongs to the client as a whole and passes from document to document.
    // The second flag is set while Activate raises and maximises, to turn away nested calls.
    bool m_isMaximised = false, m_isActivating = false;
    // Counts for two purposes, the position of a new document and its provisional id, so it is not
    // the number of documents.
    int m_created = 0;
};

HWND CMdiClient::Create(const MDICREATESTRUCTW& wanted) {
    const RECT client = GetClient();
    // The offset starts again after ten steps and thus stays between 0 and 9 * 26 = 234.
    const int offset = m_created++ % 10 * kCascadeStep;
    const auto choose = [](int value, int other) { return value == CW_USEDEFAULT ? other : value; };
    // Without MDIS_ALLCHILDSTYLES a document gets the full frame whatever it asked for; with it,
    // only the child, clipping and visible bits are added.
    const DWORD style = (HasStyle(MDIS_ALLCHILDSTYLES) ? wanted.style : wanted.style | WS_OVERLAPPEDWINDOW) | WS_CHILD | WS_CLIPSIBLINGS;
    // The document finds this copy through its creation parameters. It lives only until this
    // method returns, so a document must not keep the pointer.
    MDICREATESTRUCTW create = wanted;
    return CreateWindowExW(WS_EX_MDICHILD, wanted.szClass, wanted.szTitle, style | WS_VISIBLE, choose(wanted.x, offset), choose(wanted.y, offset),
                           choose(wanted.cx, client.right * 3 / 4), choose(wanted.cy, client.bottom * 3 / 4), m_window, nullptr, wanted.hOwner, &create);
}

void CMdiClient::Activate(HWND child) {
    // Null is let through and leaves no document active. A call for the document that is already
    // active ends here, which also stops the echo when SetFocus below makes the document report
    // itself again.
    if (child == m_active || m_isActivating || (child && !IsChild(m_window, child)))
        return;
    // Raising and maximising can make the documents send WM_MDIACTIVATE back to this client; until
    // the flag is cleared, those calls do nothing.
    m_isActivating = true;
    const HWND before = IsWindow(m_active) ? m_active : nullptr;
    m_active = child;
    if (child) {
        SetWindowPos(child, HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
        // The next document takes over the state of the last one.
        if (m_isMaximised && !IsZoomed(child))
            ShowWindow(child, SW_MAXIMIZE);
    }
    // Cleared before the documents are told, so that a handler may activate another one.
    m_isActivating = false;
    for (const HWND told : {before, child})
        if (told) {
            SendMessageW(told, WM_NCACTIVATE, told == child, 0);
            SendMessageW(told, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(before), reinterpret_cast<LPARAM>(child));
        }
    if (IsAlive()) {
        RefreshMenu();
        // A handler above may have chosen another document, hence the first test. The focus moves
        // only from the client, from inside it or from the top window itself; a control elsewhere
        // in the frame keeps it.
        if (m_active == child && child && (GetFocus() == m_window || IsChild(m_window, GetFocus()) || GetFocus() == GetAncestor(m_window, GA_ROOT)))
            SetFocus(child);
        // A title bar tells where the focus is, which has moved only now.
        for (const HWND told : {before, child})
            if (IsWindow(told))
                SendMessageW(told, WM_NCPAINT, 1, 0);
    }
}

// Only destroys direct children of this client. The active document is replaced in ChildGone, when
// WM_PARENTNOTIFY reports the end of the window.
void CMdiClient::Destroy(HWND child) {
    if (GetParent(child) == m_window)
        DestroyWindow(child);
}

// Chooses the successor of an active document that is being destroyed. The window can still be
// among the children at this point, so the search for the topmost visible one skips it.
void CMdiClient::ChildGone(HWND child) {
    if (child != m_active)
        return;
    const std::vector<HWND> children = GetChildren();
    const auto next = std::find_if(children.begin(), children.end(), [&](HWND other) { return other != child && IsWindowVisible(other); });
    // Cleared first, so that Activate finds no predecessor and the dying document gets its
    // WM_MDIACTIVATE just once, from here.
    m_active = nullptr;
    const HWND chosen = next == children.end() ? nullptr : *next;
    SendMessageW(child, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(child), reinterpret_cast<LPARAM>(chosen));
    if (chosen)
        Activate(chosen);
    else
        m_isMaximised = false;
    RefreshMenu();
}

// The frame of a maximised document lies outside of the client area.
void CMdiClient::Fit(HWND child) const {
    RECT rect = GetClient();
    // Grows the rectangle by the frame of this document. With a border of 4 and a title bar of 20,
    // the window would start at -4, -24 and its inside would fill the client exactly.
    AdjustWindowRectEx(&rect, static_cast<DWORD>(GetWindowLongW(child, GWL_STYLE)), FALSE, static_cast<DWORD>(GetWindowLongW(child, GWL_EXSTYLE)));
    SetWindowPos(child, nullptr, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, SWP_NOZORDER | SWP_NOACTIVATE);
}

void CMdiClient::Maximise(HWND child) {
    // Set before Activate, which then maximises the document as part of the switch. If the
    // document was active already, Activate returns at once and the call below does the work.
    m_isMaximised = true;
    Activate(child);
    if (!IsZoomed(child))
        ShowWindow(child, SW_MAXIMIZE);
}

// Ends the maximised state for all documents, not just this one, since a zoomed one left in the
// background would contradict the flag. The given document is also restored if it was minimised.
void CMdiClient::Restore(HWND child) {
    m_isMaximised = false;
    for (const HWND each : GetChildren())
        if (each == child || IsZoomed(each))
            ShowWindow(each, SW_RESTORE);
}

void CMdiClient::Minimise(HWND child) {
    ShowWindow(child, SW_SHOWMINNOACTIVE);
    ArrangeIcons();
    // Hands over to the topmost document that is still open. Activate changes m_active, so the
    // first test stops further switches; if nothing else is open, the minimised one stays active.
    for (const HWND each : GetChildren())
        if (child == m_active && IsWindowVisible(each) && !IsIconic(each))
            Activate(each);
    RefreshMenu();
}

// Minimised documents are title bars at the bottom.
void CMdiClient::ArrangeIcons() const {
    const RECT client = GetClient();
    // At least 1, because the place is divided by it below. A client 650 wide takes 3 in a row, so
    // the fourth, with place 3, starts the second row from the bottom at the left.
    const int perRow = std::max<int>(client.right / kIconWidth, 1);
    int place = 0;
    for (const HWND child : GetChildren()) {
        if (!IsIconic(child))
            continue;
        // An empty rectangle grown by the frame leaves just the height of title bar and borders.
        RECT frame{};
        AdjustWindowRectEx(&frame, static_cast<DWORD>(GetWindowLongW(child, GWL_STYLE)), FALSE, static_cast<DWORD>(GetWindowLongW(child, GWL_EXSTYLE)));
        const int height = frame.bottom - frame.top;
        SetWindowPos(child, nullptr, place % perRow * kIconWidth, client.bottom - (place / perRow + 1) * height, kIconWidth, height,
                     SWP_NOZORDER | SWP_NOACTIVATE);
        ++place;
    }
}

void CMdiClient::Cascade() {
    const std::vector<HWND> children = GetChildren();
    const RECT client = GetClient();
    if (m_isMaximised)
        Restore(m_active);
    int offset = 0;
    // Goes from the bottom window to the top one, so that each lies over the one before and the
    // topmost ends up furthest down with every title bar showing.
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (!IsWindowVisible(*child) || IsIconic(*child))
            continue;
        SetWindowPos(*child, nullptr, offset, offset, client.right * 3 / 4, client.bottom * 3 / 4, SWP_NOZORDER | SWP_NOACTIVATE);
        // In a client 600 high the offsets run 0, 26 and so on to 130, then 156 % 150 = 6. Kept
        // below a quarter of the height, a window of three quarters still ends inside. The lower
        // limit avoids a division by 0 in a tiny client.
        offset = (offset + kCascadeStep) % std::max<int>(client.bottom / 4, kCascadeStep);
    }
}

// Lays the open documents out in a grid; hidden and minimised ones are left out and keep their
// place.
void CMdiClient::Tile(bool isHorizontal) {
    std::vector<HWND> children;
    for (const HWND child : GetChildren())
        if (IsWindowVisible(child) && !IsIconic(child))
            children.push_back(child);
    if (children.empty())
        return;
    if (m_isMaximised)
        Restore(m_active);
    const RECT client = GetClient();
    const auto count = static_cast<int>(children.size());
    // The smallest square grid that holds them all: 5 documents give 3 columns. The horizontal
    // kind halves this to 1 for wider windows. Up to 3 documents are simply stacked or put side by
    // side.
    int columns = 1;
    while (columns * columns < count)
        ++columns;
    if (isHorizontal)
        columns = count <= 3 ? 1 : columns / 2;
    else if (count <= 3)
        columns = count;
    int done = 0;
    for (int column = 0; column < columns; ++column) {
        // Each column takes its share of what is left, so 5 documents in 3 columns give 1, 2 and 2
        // rows, and the last column takes the rest. Multiplying before dividing makes neighbours
        // share an edge: 1000 wide splits at 333 and 666 without a gap.
        const int rows = (count - done) / (columns - column), left = client.right * column / columns, right = client.right * (column + 1) / columns;
        for (int row = 0; row < rows; ++row, ++done) {
            const int top = client.bottom * row / rows, bottom = client.bottom * (row + 1) / rows;
            SetWindowPos(children[static_cast<size_t>(done)], nullptr, left, top, right - left, bottom - top, SWP_NOZORDER | SWP_NOACTIVATE);
        }
    }
}

// The documents stand at the end of the window menu.
void CMdiClient::RefreshMenu() {
    // The frame shows the buttons only for an active document that is maximised. This comes before
    // the menu test, as it is needed without a window menu too.
    ShowDocumentButtons(GetParent(m_window), m_active && IsZoomed(m_active) ? m_active : nullptr);
    if (!IsMenu(m_windowMenu))
        return;
    // Backwards, because deleting an entry moves the later ones up.
    for (int i = GetMenuItemCount(m_windowMenu); i-- > 0;) {
        const UINT id = GetMenuItemID(m_windowMenu, i);
        if (id >= m_firstId && id <= m_firstId + kListed)
            DeleteMenu(m_windowMenu, static_cast<UINT>(i), MF_BYPOSITION);
    }
    // Takes away the separator that the last refresh put before the documents, or separators would
    // pile up.
    const int count = GetMenuItemCount(m_windowMenu);
    if (count > 0 && (GetMenuState(m_windowMenu, static_cast<UINT>(count) - 1, MF_BYPOSITION) & MF_SEPARATOR))
        DeleteMenu(m_windowMenu, static_cast<UINT>(count) - 1, MF_BYPOSITION);
    std::vector<HWND> children = GetChildren();
    // In the order of their creation, so that a number stays with its document.
    std::sort(children.begin(), children.end(), [](HWND a, HWND b) { return GetDlgCtrlID(a) < GetDlgCtrlID(b); });
    UINT number = 0;
    for (const HWND child : children) {
        if (!IsWindowVisible(child) || number >= kListed)
            continue;
        if (number == 0)
            AppendMenuW(m_windowMenu, MF_SEPARATOR, 0, nullptr);
        std::wstring title;
        // A single ampersand would underline the next letter: the title R&D in first place becomes
        // &1 R&&D.
        for (const wchar_t c : GetTextOf(child))
            title += c == L'&' ? std::wstring(L"&&") : std::wstring(1, c);
        AppendMenuW(m_windowMenu, child == m_active ? MF_CHECKED : 0, m_firstId + number, (L"&" + std::to_wstring(number + 1) + L" " + title).c_str());
        // The id now equals the menu command, which is how WM_COMMAND finds the document. If the
        // second of three is closed, the third moves up to number 2 at the next refresh.
        SetWindowLongPtrW(child, GWLP_ID, static_cast<LONG_PTR>(m_firstId + number));
        ++number;
    }
}

LRESULT CMdiClient::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // Only meaningful for messages that carry a window in wParam; the other cases must not use it.
    const auto child = reinterpret_cast<HWND>(wParam);
    switch (message) {
        case WM_CREATE: {
            const auto* const create = reinterpret_cast<const CREATESTRUCTW*>(lParam);
            // Without creation data the client has no window menu and keeps 0xFF00 as its first
            // id.
            if (const auto* const info = create ? static_cast<const CLIENTCREATESTRUCT*>(create->lpCreateParams) : nullptr) {
                m_windowMenu = info->hWindowMenu;
                m_firstId = info->idFirstChild;
            }
            break;
        }
        case WM_SIZE:
            // Maximised documents follow the new size, and minimised ones move because they are
            // placed from the bottom edge.
            for (const HWND each : GetChildren())
                if (IsZoomed(each))
                    Fit(each);
            ArrangeIcons();
            Invalidate();
            return 0;
        case WM_PARENTNOTIFY:
            if (LOWORD(wParam) == WM_DESTROY)
                ChildGone(reinterpret_cast<HWND>(lParam));
            else if (LOWORD(wParam) == WM_CREATE && HIWORD(wParam) == 0)
                SetWindowLongPtrW(reinterpret_cast<HWND>(lParam), GWLP_ID, static_cast<LONG_PTR>(0xFFF00 + m_created++));
            return 0;
        case WM_SETFOCUS:
            if (m_active)
                SetFocus(m_active);
            return 0;
        case WM_MDICREATE:
            return lParam ? reinterpret_cast<LRESULT>(Create(*reinterpret_cast<const MDICREATESTRUCTW*>(lParam))) : 0;
        case WM_MDIDESTROY:
            Destroy(child);
            return 0;
        case WM_MDIACTIVATE:
            Activate(child);
            return 0;
        case WM_MDIGETACTIVE:
            if (lParam)
                *reinterpret_cast<BOOL*>(lParam) = m_active && IsZoomed(m_active);
            return reinterpret_cast<LRESULT>(m_active);
        case WM_MDIMAXIMIZE:
            Maximise(child);
            return 0;
        case WM_MDIRESTORE:
            Restore(child);
            return 0;
        case WM_MDINEXT: {
            // From the order A, B, C with A active, onwards raises B and sends A to the back,
            // giving B, C, A. Going back raises the last one, A, and restores A, B, C.
            const std::vector<HWND> children = GetChildren();
            if (children.size() < 2)
                return 0;
            const auto at = std::find(children.begin(), children.end(), child ? child : m_active);
            const auto index = at == children.end() ? size_t{0} : static_cast<size_t>(at - children.begin());
            // Onwards, the present one goes to the end, so that all come by.
            const HWND next = children[lParam ? children.size() - 1 : (index + 1) % children.size()];
            const HWND present = m_active;
            Activate(next);
            // The documents were told of the switch in between, and one of them may have destroyed
            // the earlier one.
            if (!lParam && IsWindow(present))
                SetWindowPos(present, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
            return 0;
        }
        case WM_MDICASCADE:
            Cascade();
            return TRUE;
        case WM_MDITILE:
            Tile(wParam & MDITILE_HORIZONTAL);
            return TRUE;
        case WM_MDIICONARRANGE:
            ArrangeIcons();
            return 0;
        case kMinimise:
            Minimise(child);
            return 0;
        case WM_MDISETMENU: {
            const HWND frame = GetParent(m_window);
            const HMENU before = ::GetMenu(frame);
            // Only a top window gets the menu bar; a frame that is itself a child keeps what it
            // has. The menu from before goes back to the caller, who still owns it.
            if (wParam && GetAncestor(frame, GA_ROOT) == frame)
                SetMenu(frame, reinterpret_cast<HMENU>(wParam));
            if (lParam)
                m_windowMenu = reinterpret_cast<HMENU>(lParam);
            RefreshMenu();
            return reinterpret_cast<LRESULT>(before);
        }
        case WM_MDIREFRESHMENU:
            RefreshMenu();
            return 0;
        case WM_COMMAND:
            // Expects the bare id in wParam, without a notification code in the upper half;
            // DefFrameProcW cuts it off.
            if (wParam >= m_firstId && wParam < m_firstId + kListed) {
                for (const HWND each : GetChildren())
                    if (GetDlgCtrlID(each) == static_cast<int>(wParam)) {
                        // Restored first, since activating alone would leave a minimised document
                        // as a title bar.
                        if (IsIconic(each))
                            ShowWindow(each, SW_RESTORE);
                        Activate(each);
                        break;
                    }
                return 0;
            }
            break;
        default:
            break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

HWND GetActiveChild(HWND client) {
    return reinterpret_cast<HWND>(SendMessageW(client, WM_MDIGETACTIVE, 0, 0));
}

}  // namespace

void RegisterMdiClient() {
    CControlWindow::Register<CMdiClient>(MDICLIENT_CLASSW);
}

// The default handling for a frame. Until its client exists, or once it is gone, the frame behaves
// like a plain window.
LRESULT DefFrameProcW(HWND frame, HWND client, UINT message, WPARAM wParam, LPARAM lParam) {
    if (!IsWindow(client))
        return DefWindowProcW(frame, message, wParam, lParam);
    switch (message) {
        case WM_COMMAND: {
            const HWND active = GetActiveChild(client);
            // Comes before the test for system commands, so that ids of documents are never taken
            // for one. An id in this range that the client does not know ends there and does not
            // return to the frame.
            if (LOWORD(wParam) >= 0xFF00)
                return SendMessageW(client, message, LOWORD(wParam), lParam);
            // The buttons of a maximised document lie in the frame.
            if (active && IsSystemCommand(LOWORD(wParam)))
                return SendMessageW(active, WM_SYSCOMMAND, wParam, lParam);
            break;
        }
        case WM_SETFOCUS:
            SetFocus(client);
            return 0;
        case WM_SIZE: {
            RECT rect;
            GetClientRect(frame, &rect);
            // Gives the client the whole inside of the frame. A frame with bars of its own has to
            // place the client itself and not pass WM_SIZE on.
            MoveWindow(client, 0, 0, rect.right, rect.bottom, TRUE);
            return 0;
        }
        default:
            break;
    }
    return DefWindowProcW(frame, message, wParam, lParam);
}

// The default handling for a document. Most cases only report to the client and then go on to
// DefWindowProcW; those that return at once have been dealt with by the client in full.
LRESULT DefMDIChildProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const HWND client = GetParent(window);
    switch (message) {
        case WM_MOUSEACTIVATE:
        case WM_CHILDACTIVATE:
            SendMessageW(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(window), 0);
            break;
        case WM_NCLBUTTONDOWN:
            SendMessageW(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(window), 0);
            break;
        case WM_SETFOCUS:
            SendMessageW(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(window), 0);
            break;
        case WM_SIZE:
            // A document in the background must not change the buttons, which belong to the active
            // one.
            if (GetActiveChild(client) == window)
                ShowDocumentButtons(GetParent(client), wParam == SIZE_MAXIMIZED ? window : nullptr);
            break;
        case WM_CLOSE:
            // The client destroys the window, so DefWindowProcW must not see this message and do
            // it again.
            SendMessageW(client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(window), 0);
            return 0;
        case WM_SETTEXT: {
            // The new title has to be stored first, because the refresh reads it back for the
            // menu.
            const LRESULT result = DefWindowProcW(window, message, wParam, lParam);
            SendMessageW(client, WM_MDIREFRESHMENU, 0, 0);
            return result;
        }
        case WM_SHOWWINDOW:
            // wParam is 0 when the window is being hidden. A disabled document is shown without
            // becoming active.
            if (wParam && !(GetWindowLongW(window, GWL_STYLE) & static_cast<LONG>(WS_DISABLED)))
                SendMessageW(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(window), 0);
            break;
        case WM_GETMINMAXINFO: {
            auto* const info = reinterpret_cast<MINMAXINFO*>(lParam);
            RECT rect;
            GetClientRect(client, &rect);
            // The same calculation as in Fit, so that a document is maximised to the very place
            // where later size changes keep it.
            AdjustWindowRectEx(&rect, static_cast<DWORD>(GetWindowLongW(window, GWL_STYLE)), FALSE, static_cast<DWORD>(GetWindowLongW(window, GWL_EXSTYLE)));
            info->ptMaxPosition = {rect.left, rect.top};
            info->ptMaxSize = {rect.right - rect.left, rect.bottom - rect.top};
            return 0;
        }
        case WM_SYSCOMMAND:
            // The system uses the lowest four bits itself, so they are masked off. Size commands
            // go by way of the client, because it has to keep its shared maximised state in step.
            switch (wParam & 0xFFF0) {
                case SC_MAXIMIZE:
                    SendMessageW(client, WM_MDIMAXIMIZE, reinterpret_cast<WPARAM>(window), 0);
                    return 0;
                case SC_RESTORE:
                    SendMessageW(client, WM_MDIRESTORE, reinterpret_cast<WPARAM>(window), 0);
                    return 0;
                case SC_MINIMIZE:
                    SendMessageW(client, kMinimise, reinterpret_cast<WPARAM>(window), 0);
                    return 0;
                case SC_NEXTWINDOW:
                case SC_PREVWINDOW:
                    SendMessageW(client, WM_MDINEXT, reinterpret_cast<WPARAM>(window), (wParam & 0xFFF0) == SC_PREVWINDOW);
                    return 0;
                default:
                    break;
            }
            break;
        default:
            break;
    }
    return DefWindowProcW(window, message, wParam, lParam);
}

// Belongs in the message loop. TRUE means that the key has been used and the message must not be
// dispatched as well.
BOOL TranslateMDISysAccel(HWND client, MSG* message) {
    // A negative key state means that the key is down: Ctrl has to be held and Alt must not be.
    if ((message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN) || GetKeyState(VK_CONTROL) >= 0 || GetKeyState(VK_MENU) < 0)
        return FALSE;
    const HWND active = GetActiveChild(client);
    if (!active)
        return FALSE;
    if (message->wParam == VK_F4) {
        // Sent as a system command, so that the document gets its usual WM_CLOSE and can ask or
        // refuse.
        SendMessageW(active, WM_SYSCOMMAND, SC_CLOSE, 0);
        return TRUE;
    }
    if (message->wParam == VK_F6 || message->wParam == VK_TAB) {
        // With Shift held, lParam is 1 and the client goes backwards.
        SendMessageW(client, WM_MDINEXT, reinterpret_cast<WPARAM>(active), GetKeyState(VK_SHIFT) < 0);
        return TRUE;
    }
    return FALSE;
}
