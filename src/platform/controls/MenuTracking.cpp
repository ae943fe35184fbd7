// Following the pointer and the keys through open menus.
#include <algorithm>
#include <cstdlib>
#include <cwctype>

#include "platform/controls/MenuPopup.h"
#include "platform/display/Display.h"

namespace {

constexpr int kStaysOpen = 5;  // pixels that a click may move

// Runs open menus until something is chosen or they close. Run opens the first menu and reads the
// messages itself; its handlers change m_levels, which holds the open menus from the outermost to
// the deepest, and set m_isOver to finish. Submenus open by a click, a key or the time in
// m_openAt. Messages to the owner can change the menus, end the tracking or start another one, so
// what was looked up before such a message must be checked again or copied.
class CTracking {
public:
    // The newest tracking of a thread is the current one, and the destructor gives the place back
    // to the outer one. So they must end in reverse order, as locals do.
    explicit CTracking(const CMenuStart& start) : m_start(start), m_outer(s_current) { s_current = this; }
    ~CTracking() { s_current = m_outer; }
    CTracking(const CTracking&) = delete;
    CTracking& operator=(const CTracking&) = delete;

    UINT Run();
    // Only sets a flag in the innermost tracking; its loop closes the menus when it next looks.
    // False means that none was running.
    static bool End() {
        if (s_current)
            s_current->m_isOver = true;
        return s_current != nullptr;
    }

private:
    using CPopupPointer = std::unique_ptr<CMenuPopup>;

    CMenuPopup& GetTop() { return *m_levels.back(); }
    const CMenuItem* GetItem(const CMenuPopup& popup, int item) const;
    void Open(HMENU menu, const RECT& anchor, bool beside, int position, UINT flags);
    void CloseTo(size_t count);
    void Select(size_t level, int item);
    void OpenSubmenu(size_t level, bool byKey);
    void OpenLineItem(int item, bool byKey);
    void Choose(size_t level, int item);

    void OnMove(POINT desktop);
    bool OnPress(const MSG& message);  // false: the click belongs to somebody else
    void OnRelease(POINT desktop);
    void OnKey(UINT key);
    void OnCharacter(wchar_t character);
    int FindLineItem(POINT desktop) const { return FindMenuLineItem(m_start.line, desktop); }
    int FindLevel(POINT desktop) const;
    void MarkWayTo(size_t level);
    bool IsOnWayToSubmenu(size_t level, POINT desktop) const;

    CMenuStart m_start;
    CTracking* m_outer;
    std::vector<CPopupPointer> m_levels;
    int m_lineItem = -1;
    bool m_isOver = false, m_isQuitting = false;
    int m_exitCode = 0;
    UINT m_chosen = 0;
    UINT m_closingKey = 0;      // is down, and closes the menu when it comes up
    POINT m_first{};            // where the pointer was when the menu opened
    POINT m_last{};             // and at its last move
    bool m_hasMoved = false;    // since then
    ULONGLONG m_openAt = 0;     // when the submenu under the pointer opens; 0: not at all
    static thread_local CTracking* s_current;
};
thread_local CTracking* CTracking::s_current = nullptr;

// The pointer leads into the menu's own items and is good until they change, so read what you need
// before a message goes to the owner. It is null for -1, for a number past the end and for a menu
// without a record.
const CMenuItem* CTracking::GetItem(const CMenuPopup& popup, int item) const {
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(popup.GetMenu());
    return menu && item >= 0 && item < static_cast<int>(menu->items.size()) ? &menu->items[static_cast<size_t>(item)] : nullptr;
}

void CTracking::Open(HMENU menu, const RECT& anchor, bool beside, int position, UINT flags) {
    // Comes before anything is measured, so the owner may still fill the menu. It may also destroy
    // it or call EndMenu, hence the check that follows.
    if (!(m_start.flags & TPM_NONOTIFY))
        SendMessageW(m_start.owner, WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(menu), MAKELPARAM(static_cast<unsigned>(position), 0));
    if (!IsMenu(menu) || m_isOver)
        return;
    m_levels.push_back(std::make_unique<CMenuPopup>(menu, m_start.owner, anchor, beside, flags));
    // The first window holds the capture for all levels, and Run stops when that window loses it.
    // Moving along the line opens a new first level, which takes the capture again.
    if (m_levels.size() == 1)
        SetCapture(GetTop().GetWindow());
}

void CTracking::CloseTo(size_t count) {
    while (m_levels.size() > count) {
        // Read before pop_back destroys the popup; the owner hears of the closing when the window
        // is gone.
        const HMENU menu = GetTop().GetMenu();
        m_levels.pop_back();
        if (!(m_start.flags & TPM_NONOTIFY))
            SendMessageW(m_start.owner, WM_UNINITMENUPOPUP, reinterpret_cast<WPARAM>(menu), 0);
    }
}

void CTracking::Select(size_t level, int item) {
    CMenuPopup& popup = *m_levels[level];
    if (popup.GetHot() == item)
        return;
    popup.SetHot(item);
    // Cancels a submenu that was waiting for the former item. OnMove sets a new time after this
    // call.
    m_openAt = 0;
    const CMenuItem* const selected = GetItem(popup, item);
    if (!selected || (m_start.flags & TPM_NONOTIFY))
        return;
    // An item with a submenu is reported by its position, others by their id. A disabled one with
    // a submenu gets MF_HILITE, MF_POPUP, MF_GRAYED and MF_MOUSESELECT, together 0x8091.
    const UINT flags = MF_HILITE | (selected->submenu ? MF_POPUP : 0) | (selected->IsEnabled() ? 0 : MF_GRAYED) |
                       (selected->state & MFS_CHECKED) | (selected->type & MFT_SEPARATOR) | MF_MOUSESELECT;
    SendMessageW(m_start.owner, WM_MENUSELECT, MAKEWPARAM(selected->submenu ? static_cast<unsigned>(item) : selected->id, flags),
                 reinterpret_cast<LPARAM>(popup.GetMenu()));
}

void CTracking::OpenSubmenu(size_t level, bool byKey) {
    m_openAt = 0;
    const CMenuPopup& popup = *m_levels[level];
    const CMenuItem* const item = GetItem(popup, popup.GetHot());
    if (!item || !item->submenu || !item->IsEnabled())
        return;
    // The submenu is already open as the deepest level, so it stays as it is.
    if (m_levels.size() == level + 2 && GetTop().GetMenu() == item->submenu)
        return;
    const HMENU submenu = item->submenu;  // whoever hears that a menu closes may change the items
    CloseTo(level + 1);
    Open(submenu, popup.GetItemRect(popup.GetHot()), true, popup.GetHot(), 0);
    // Open may have refused, so the new level is checked before an item in it is selected. Opened
    // by the pointer, a submenu starts with no hot item.
    if (byKey && m_levels.size() == level + 2)
        Select(level + 1, GetTop().FindNext(1));
}

void CTracking::OpenLineItem(int item, bool byKey) {
    const std::vector<RECT> rects = GetMenuLineRects(m_start.line);
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(m_start.menu);
    if (!menu || item < 0 || item >= static_cast<int>(rects.size()))
        return;
    CloseTo(0);
    m_lineItem = item;
    SetOpenLineItem(m_start.line, item);
    const CMenuItem entry = menu->items[static_cast<size_t>(item)];
    if (!entry.submenu) {
        m_chosen = entry.id;
        m_isOver = true;
        return;
    }
    Open(entry.submenu, rects[static_cast<size_t>(item)], false, item, 0);
    if (byKey && !m_levels.empty())
        Select(0, GetTop().FindNext(1));
}

// A disabled item, or -1 from a point on no item, does nothing and leaves the menus open.
void CTracking::Choose(size_t level, int number) {
    const CMenuItem* const item = GetItem(*m_levels[level], number);
    if (!item || !item->IsEnabled())
        return;
    if (item->submenu) {
        Select(level, number);
        OpenSubmenu(level, false);
        return;
    }
    m_chosen = item->id;
    m_isOver = true;
}

int CTracking::FindLevel(POINT desktop) const {
    // From the deepest level outwards, because a submenu overlaps its parent and lies on top.
    for (size_t level = m_levels.size(); level-- > 0;)
        if (m_levels[level]->Contains(desktop))
            return static_cast<int>(level);
    return -1;
}

// The items that lead to this menu are marked, whatever the pointer has crossed; what lies behind it is not.
void CTracking::MarkWayTo(size_t level) {
    for (size_t i = 0; i < level; ++i) {
        const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(m_levels[i]->GetMenu());
        for (size_t item = 0; menu && item < menu->items.size(); ++item)
            if (menu->items[item].submenu == m_levels[i + 1]->GetMenu())
                m_levels[i]->SetHot(static_cast<int>(item));
    }
    for (size_t i = level + 1; i < m_levels.size(); ++i)
        m_levels[i]->SetHot(-1);
}

bool CTracking::IsOnWayToSubmenu(size_t level, POINT desktop) const {
    RECT submenu;
    if (level + 1 >= m_levels.size() || !GetWindowRect(m_levels[level + 1]->GetWindow(), &submenu))
        return false;
    // The horizontal distance to the submenu, 0 within its width. With its left edge at 300, a
    // move from x 250 to 260 shortens it from 50 to 40, so the pointer is on its way; a move
    // straight down is not.
    const auto getDistance = [&](LONG x) { return std::max({submenu.left - x, x - submenu.right, LONG{0}}); };
    return getDistance(desktop.x) < getDistance(m_last.x);
}

void CTracking::OnMove(POINT desktop) {
    // A small shake does not count: from x 100, 105 is still a click in place and 106 is a move.
    // Once set, the flag stays.
    m_hasMoved = m_hasMoved || std::abs(desktop.x - m_first.x) > kStaysOpen || std::abs(desktop.y - m_first.y) > kStaysOpen;
    const int line = FindLineItem(desktop);
    if (line >= 0 && line != m_lineItem) {
        OpenLineItem(line, false);
        return;
    }
    const int found = FindLevel(desktop);
    if (found < 0) {
        // An open submenu keeps its item.
        if (!m_levels.empty())
            Select(m_levels.size() - 1, -1);
        m_openAt = 0;
        return;
    }
    const auto level = static_cast<size_t>(found);
    const int item = m_levels[level]->FindItem(desktop);
    const CMenuItem* const entry = GetItem(*m_levels[level], item);
    // This and the next line must come before m_last, the marks and Select change what they
    // compare.
    const bool isNew = m_levels[level]->GetHot() != item;
    const bool isOnWay = m_openAt && IsOnWayToSubmenu(level, desktop);
    m_last = desktop;
    MarkWayTo(level);
    Select(level, entry && !entry->IsSeparator() ? item : -1);
    // A little later, so that the way to an open submenu may cross other items, however slowly.
    if (isNew || isOnWay) {
        int delay = 200;
        SystemParametersInfoW(SPI_GETMENUSHOWDELAY, 0, &delay, 0);
        // When this time comes, Run opens the submenu of the hot item or, if it has none, closes
        // the deeper levels. Each move towards the open submenu puts it off again.
        m_openAt = GetTickCount64() + static_cast<ULONGLONG>(delay);
    }
}

bool CTracking::OnPress(const MSG& message) {
    const int found = FindLevel(message.pt);
    if (found >= 0) {
        const auto level = static_cast<size_t>(found);
        const int item = m_levels[level]->FindItem(message.pt);
        const CMenuItem* const entry = GetItem(*m_levels[level], item);
        // Lets the release of this click choose, even if the pointer has not moved since the menu
        // opened.
        m_hasMoved = true;
        if (entry && entry->submenu) {
            Select(level, item);
            OpenSubmenu(level, false);
        }
        return true;
    }
    m_isOver = true;
    return FindLineItem(message.pt) >= 0;  // closes the menu that it has opened
}

// The release of the click that opened the menu comes here too. Without a move it only sets
// m_hasMoved, so the menu stays open and the next release chooses; after a drag onto an item it
// chooses at once.
void CTracking::OnRelease(POINT desktop) {
    const int found = FindLevel(desktop);
    if (found >= 0 && m_hasMoved)
        Choose(static_cast<size_t>(found), m_levels[static_cast<size_t>(found)]->FindItem(desktop));
    else if (found < 0 && m_hasMoved && FindLineItem(desktop) < 0)
        m_isOver = true;  // pressed, drawn away and let go
    m_hasMoved = true;
}

void CTracking::OnKey(UINT key) {
    // Alt and F10 close the menu when they are let go; else the release would open it again.
    m_closingKey = key == VK_MENU || key == VK_F10 ? key : 0;
    if (m_levels.empty())
        return;
    const size_t top = m_levels.size() - 1;
    // Without a line this is 0, which keeps Left and Right from changing to another menu.
    const int lineCount = m_start.line ? GetMenuItemCount(m_start.menu) : 0;
    switch (key) {
        case VK_ESCAPE:
            if (top == 0)
                m_isOver = true;
            else
                CloseTo(top);
            break;
        case VK_UP:
        case VK_DOWN:
            Select(top, GetTop().FindNext(key == VK_UP ? -1 : 1));
            break;
        case VK_HOME:
        case VK_END:
            // With no hot item, FindNext starts at an end: forwards it finds the first item,
            // backwards the last.
            Select(top, -1);
            Select(top, GetTop().FindNext(key == VK_END ? -1 : 1));
            break;
        case VK_RIGHT: {
            const CMenuItem* const item = GetItem(GetTop(), GetTop().GetHot());
            if (item && item->submenu)
                OpenSubmenu(top, true);
            else if (lineCount > 1)
                OpenLineItem((m_lineItem + 1) % lineCount, true);
            break;
        }
        // Closes one submenu, or at the first level goes to the previous menu of the line. Adding
        // lineCount keeps the number from going below 0: of three menus, 0 leads to (0 + 3 - 1) %
        // 3 = 2.
        case VK_LEFT:
            if (top > 0)
                CloseTo(top);
            else if (lineCount > 1)
                OpenLineItem((m_lineItem + lineCount - 1) % lineCount, true);
            break;
        case VK_RETURN: {
            const CMenuItem* const item = GetItem(GetTop(), GetTop().GetHot());
            if (item && item->submenu)
                OpenSubmenu(top, true);
            else
                Choose(top, GetTop().GetHot());
            break;
        }
        default:
            break;
    }
}

void CTracking::OnCharacter(wchar_t character) {
    // Enter and Escape also arrive as characters below the space, after OnKey has handled them.
    if (m_levels.empty() || character < L' ')
        return;
    const size_t top = m_levels.size() - 1;
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(GetTop().GetMenu());
    const auto wanted = static_cast<wchar_t>(towlower(static_cast<wint_t>(character)));
    // Several items may share a letter; then it goes from one to the next.
    const int count = menu ? static_cast<int>(menu->items.size()) : 0;
    int first = -1, fits = 0;
    for (int i = 1; i <= count; ++i) {
        // Starts behind the hot item and ends on it. With five items, 1 hot and the letter on 1
        // and 3, the order is 2, 3, 4, 0, 1: first is 3 and fits is 2, so item 3 is selected but
        // not chosen. The same letter again leads back to 1.
        const int at = (std::max(GetTop().GetHot(), -1) + i) % count;
        if (menu->items[static_cast<size_t>(at)].GetMnemonic() != wanted)
            continue;
        first = first < 0 ? at : first;
        ++fits;
    }
    if (first >= 0) {
        // Read before Select, whose message may let the owner change the items.
        const bool hasSubmenu = menu->items[static_cast<size_t>(first)].submenu;
        Select(top, first);
        if (fits == 1) {
            hasSubmenu ? OpenSubmenu(top, true) : Choose(top, first);
        }
        return;
    }
    // No mnemonic fits, so the owner is asked. The high word of the answer says what to do; for
    // MNC_EXECUTE and MNC_SELECT the low word is the position of an item.
    const LRESULT answer = SendMessageW(m_start.owner, WM_MENUCHAR, MAKEWPARAM(character, MF_POPUP), reinterpret_cast<LPARAM>(GetTop().GetMenu()));
    switch (HIWORD(static_cast<uintptr_t>(answer))) {
        case MNC_CLOSE:
            m_isOver = true;
            break;
        case MNC_EXECUTE:
            Choose(top, LOWORD(static_cast<uintptr_t>(answer)));
            break;
        case MNC_SELECT:
            Select(top, LOWORD(static_cast<uintptr_t>(answer)));
            break;
        default:
            MessageBeep(0);
    }
}

// A click beside the menu closes it and counts where it falls.
void PassClick(const MSG& message) {
    const HWND window = WindowFromPoint(message.pt);
    if (!window)
        return;
    const LPARAM place = MAKELPARAM(static_cast<unsigned>(message.pt.x), static_cast<unsigned>(message.pt.y));
    const LRESULT hit = SendMessageW(window, WM_NCHITTEST, 0, place);
    if (hit != HTCLIENT) {
        // The messages for the frame have the same order as the plain ones, so the difference
        // carries over: WM_RBUTTONDOWN gives 0x204 - 0x201 + 0xA1 = 0xA4, WM_NCRBUTTONDOWN. They
        // keep desktop coordinates, while those for the client area need the window's own.
        PostMessageW(window, message.message - WM_LBUTTONDOWN + WM_NCLBUTTONDOWN, static_cast<WPARAM>(hit), place);
        return;
    }
    POINT client = message.pt;
    ScreenToClient(window, &client);
    PostMessageW(window, message.message, message.wParam, MAKELPARAM(static_cast<unsigned>(client.x), static_cast<unsigned>(client.y)));
}

UINT CTracking::Run() {
    const HWND owner = m_start.owner;
    const bool notifies = !(m_start.flags & TPM_NONOTIFY);
    if (notifies) {
        SendMessageW(owner, WM_ENTERMENULOOP, !m_start.line, 0);
        SendMessageW(owner, WM_INITMENU, reinterpret_cast<WPARAM>(m_start.menu), 0);
    }
    GetCursorPos(&m_first);
    m_last = m_first;
    if (m_start.line)
        OpenLineItem(m_start.lineItem, m_start.byKey);
    else
        Open(m_start.menu, m_start.exclude, false, 0, m_start.flags);
    MSG passed{};
    while (!m_isOver && !m_levels.empty() && IsWindow(owner)) {
        if (GetCapture() != m_levels[0]->GetWindow())
            break;
        POINT pointer;
        GetCursorPos(&pointer);
        const int under = FindLevel(pointer);
        const int step = under >= 0 ? m_levels[static_cast<size_t>(under)]->GetScrollStep(pointer) : 0;
        const ULONGLONG now = GetTickCount64();
        // Over an arrow that can scroll, the loop wakes after 60 ms. Otherwise it waits until
        // m_openAt, not at all if that has passed, or without limit for input. With now at 1000
        // and m_openAt at 1200 it waits 200.
        const DWORD wait = step ? 60 : m_openAt > now ? static_cast<DWORD>(m_openAt - now) : m_openAt ? 0 : INFINITE;
        MSG message;
        if (!PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
            // Looking has served messages of other threads, which may have closed the menu.
            if (m_isOver || !IsWindow(owner) || GetCapture() != m_levels[0]->GetWindow())
                continue;
            if (MsgWaitForMultipleObjects(0, nullptr, FALSE, wait, QS_ALLINPUT) == WAIT_TIMEOUT) {
                if (step)
                    m_levels[static_cast<size_t>(under)]->Scroll(step);
                if (m_openAt && GetTickCount64() >= m_openAt && under >= 0) {
                    const auto level = static_cast<size_t>(under);
                    const CMenuItem* const item = GetItem(*m_levels[level], m_levels[level]->GetHot());
                    if (item && item->submenu)
                        OpenSubmenu(level, false);
                    else
                        CloseTo(level + 1);
                    m_openAt = 0;
                }
            }
            continue;
        }
        switch (message.message) {
            case WM_QUIT:
                // This loop has taken WM_QUIT from the loop around it, so it is posted again once
                // the menus are closed.
                m_isQuitting = m_isOver = true;
                m_exitCode = static_cast<int>(message.wParam);
                break;
            case WM_MOUSEMOVE:
            case WM_NCMOUSEMOVE:
                OnMove(message.pt);
                break;
            case WM_LBUTTONDOWN:
            case WM_RBUTTONDOWN:
            case WM_MBUTTONDOWN:
            case WM_LBUTTONDBLCLK:
            case WM_RBUTTONDBLCLK:
            case WM_NCLBUTTONDOWN:
            case WM_NCRBUTTONDOWN:
                if (!OnPress(message))
                    passed = message;
                break;
            case WM_LBUTTONUP:
            case WM_RBUTTONUP:
                OnRelease(message.pt);
                break;
            case WM_MOUSEWHEEL:
                // One notch of 120 moves 72 pixels, three items of 24. Turning the wheel up gives
                // a positive delta, hence the minus to go towards the top.
                if (under >= 0)
                    m_levels[static_cast<size_t>(under)]->Scroll(-GET_WHEEL_DELTA_WPARAM(message.wParam) * 72 / WHEEL_DELTA);
                break;
            case WM_KEYDOWN:
            case WM_SYSKEYDOWN:
                // Produces the WM_CHAR or WM_SYSCHAR that OnCharacter handles.
                TranslateMessage(&message);
                OnKey(static_cast<UINT>(message.wParam));
                break;
            case WM_CHAR:
            case WM_SYSCHAR:
                OnCharacter(static_cast<wchar_t>(message.wParam));
                break;
            case WM_KEYUP:
            case WM_SYSKEYUP:
                m_isOver = m_isOver || (m_closingKey && message.wParam == m_closingKey);
                break;
            default:
                DispatchMessageW(&message);
        }
    }
    CloseTo(0);  // gives the capture back
    SetOpenLineItem(m_start.line, -1);
    if (notifies && IsWindow(owner)) {
        // Flags of 0xFFFF with a null menu tell the owner that the menu is closed.
        SendMessageW(owner, WM_MENUSELECT, MAKEWPARAM(0, 0xFFFF), 0);
        SendMessageW(owner, WM_EXITMENULOOP, !m_start.line, 0);
    }
    // Comes after the closing, so that WindowFromPoint finds what lay under the menus' windows and
    // not one of them. Double clicks and presses on a frame end the menu but go no further.
    if (passed.message && (passed.message == WM_LBUTTONDOWN || passed.message == WM_RBUTTONDOWN || passed.message == WM_MBUTTONDOWN))
        PassClick(passed);
    if (m_isQuitting)
        PostQuitMessage(m_exitCode);
    return m_chosen;
}

}  // namespace

UINT TrackMenus(const CMenuStart& start) {
    return CTracking(start).Run();
}

BOOL TrackPopupMenu(HMENU menu, UINT flags, int x, int y, int, HWND owner, const RECT*) {
    return TrackPopupMenuEx(menu, flags, x, y, owner, nullptr);
}

BOOL TrackPopupMenuEx(HMENU menu, UINT flags, int x, int y, HWND owner, TPMPARAMS* params) {
    if (!IsMenu(menu) || !IsWindow(owner))
        return FALSE;
    CMenuStart start;
    start.menu = menu;
    start.owner = owner;
    start.flags = flags;
    start.exclude = {x, y, x, y};
    // Below what must stay free, or beside it for menus of a column.
    if (params && !(flags & TPM_VERTICAL))
        start.exclude = {x, std::min<LONG>(y, params->rcExclude.top), x, std::max<LONG>(y, params->rcExclude.top)};
    else if (params)
        start.exclude = {x, params->rcExclude.top, x, params->rcExclude.bottom};
    const UINT chosen = TrackMenus(start);
    // Here the result is the id of the chosen item, 0 for none, and nothing is posted.
    if (flags & TPM_RETURNCMD)
        return static_cast<BOOL>(chosen);
    // Posted, so the owner acts on it after this call has returned.
    if (chosen)
        PostMessageW(owner, IsSystemCommand(chosen) ? WM_SYSCOMMAND : WM_COMMAND, MAKEWPARAM(chosen, 0), 0);
    return TRUE;
}

BOOL EndMenu() {
    return CTracking::End();
}
