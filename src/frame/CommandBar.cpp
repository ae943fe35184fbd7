/*
 * Replaces a menu line by a toolbar with one button for each top-level item and runs the popups
 * below it. Menu position, button index and command id are the same number, so the toolbar
 * messages and GetSubMenu can take it unchanged. A click or an Alt letter ends up in Track, which
 * shows one popup after another as long as FollowPointer names a next one.
 */
#include "frame/CommandBar.h"

#include "platform/controls/Toolbar.h"
#include "platform/user/Menu.h"

namespace {
// A hook procedure gets no object pointer, so Track leaves the active bar here. The hook is set
// for the current thread alone, and the variable belongs to one thread, too.
thread_local CCommandBar* t_tracking = nullptr;
constexpr int kLongestText = 100;
}  // namespace

HWND CCommandBar::Create(HWND parent, HWND frame) {
    m_frame = frame;
    m_window = CreateWindowExW(0, TOOLBARCLASSNAMEW, L"",
                               WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | TBSTYLE_FLAT | TBSTYLE_LIST | CCS_NORESIZE |
                                   CCS_NOPARENTALIGN | CCS_NODIVIDER,
                               0, 0, 0, 0, parent, nullptr, nullptr, nullptr);
    SendMessageW(m_window, TB_SETBITMAPSIZE, 0, 0);
    return m_window;
}

bool CCommandBar::BindMenu(HMENU menu) {
    if (!IsMenu(menu))
        return false;
    m_menu = menu;
    // Binding again replaces the buttons: the first one is deleted until the message fails on an
    // empty bar.
    while (SendMessageW(m_window, TB_DELETEBUTTON, 0, 0)) {
    }
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        wchar_t text[kLongestText];
        GetMenuStringW(menu, static_cast<UINT>(i), text, kLongestText, MF_BYPOSITION);
        const TBBUTTON button{-2, i, TBSTATE_ENABLED, BTNS_DROPDOWN | BTNS_AUTOSIZE, 0, reinterpret_cast<INT_PTR>(text)};
        SendMessageW(m_window, TB_ADDBUTTONSW, 1, reinterpret_cast<LPARAM>(&button));
    }
    return true;
}

int CCommandBar::FindButton(POINT desktop) const {
    ScreenToClient(m_window, &desktop);
    return static_cast<int>(SendMessageW(m_window, TB_HITTEST, 0, reinterpret_cast<LPARAM>(&desktop)));
}

// While a menu is open, pointing at another one opens that.
LRESULT CALLBACK CCommandBar::FollowPointer(int code, WPARAM wParam, LPARAM lParam) {
    const auto* const message = reinterpret_cast<const MSG*>(lParam);
    if (code == HC_ACTION && t_tracking && message->message == WM_MOUSEMOVE) {
        const int button = t_tracking->FindButton(message->pt);
        // Only the first move onto another button counts; once m_next is set, the menu is already
        // closing.
        if (button >= 0 && button != t_tracking->m_open && t_tracking->m_next < 0) {
            t_tracking->m_next = button;
            // Makes TrackPopupMenuEx return in Track, whose loop then opens m_next.
            EndMenu();
        }
    }
    return CallNextHookEx(nullptr, code, wParam, lParam);
}

void CCommandBar::Track(int button) {
    const HHOOK hook = SetWindowsHookExW(WH_GETMESSAGE, FollowPointer, nullptr, GetCurrentThreadId());
    t_tracking = this;
    for (m_next = button; m_next >= 0;) {
        m_open = m_next;
        // Without a new choice from the hook the loop ends after this popup. Moving from button 1
        // to button 3 sets it to 3, and another round follows.
        m_next = -1;
        RECT place{};
        SendMessageW(m_window, TB_GETRECT, static_cast<WPARAM>(m_open), reinterpret_cast<LPARAM>(&place));
        // The rectangle passes as two points, since popups are placed in screen coordinates.
        MapWindowPoints(m_window, nullptr, reinterpret_cast<POINT*>(&place), 2);
        SendMessageW(m_window, TB_PRESSBUTTON, static_cast<WPARAM>(m_open), TRUE);
        // Keeps the popup off the button's own rectangle.
        TPMPARAMS free{sizeof free, place};
        TrackPopupMenuEx(GetSubMenu(m_menu, m_open), TPM_VERTICAL, place.left, place.bottom, m_frame, &free);
        SendMessageW(m_window, TB_PRESSBUTTON, static_cast<WPARAM>(m_open), FALSE);
    }
    m_open = -1;
    t_tracking = nullptr;
    UnhookWindowsHookEx(hook);
}

bool CCommandBar::OnNotify(const NMHDR* header) {
    if (!m_window || header->hwndFrom != m_window)
        return false;
    if (header->code == TBN_DROPDOWN)
        Track(reinterpret_cast<const NMTOOLBARW*>(header)->iItem);
    return true;
}

bool CCommandBar::PreTranslateMessage(const MSG& message) {
    UINT button = 0;
    // The letter is looked up only for WM_SYSCHAR; one that fits no button goes on its usual way.
    if (!m_window || message.message != WM_SYSCHAR || !SendMessageW(m_window, TB_MAPACCELERATORW, message.wParam, reinterpret_cast<LPARAM>(&button)))
        return false;
    Track(static_cast<int>(button));
    return true;
}
