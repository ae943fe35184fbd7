/*
 * Implements the tooltip window class: a list of tools, each a rectangle in a window or a whole
 * window, and one popup that shows the text of the tool under the pointer. Pointer messages come
 * in as TTM_RELAYEVENT, sent by the owner or by Watch from a window it has hooked. OnPointer finds
 * the tool, notes it in m_under and starts a timer; the timer leads to Show, which gets the text,
 * places the window and starts the timer for Hide. Tracking messages call Show directly, without
 * the delay.
 */
#include "platform/controls/ToolTip.h"

#include <algorithm>
#include <map>
#include <vector>

#include "platform/controls/BarControls.h"
#include "platform/controls/ControlText.h"
#include "platform/controls/ControlWindow.h"
#include "platform/display/Display.h"
#include "platform/gdi/Look.h"
#include "platform/kernel/Resources.h"
#include "platform/kernel/Utf8.h"

namespace {

constexpr UINT_PTR kShowTimer = 1, kHideTimer = 2;
// In milliseconds; TTM_SETDELAYTIME can replace them for a single tip.
constexpr UINT kDelay = 500, kNextDelay = 80, kStay = 8000;
// The width at which text wraps unless TTM_SETMAXTIPWIDTH set another, and the distance that keeps
// the tip clear of the pointer above it.
constexpr int kWidest = 400, kPointerHeight = 22;

// Windows whose messages a tip looks at by itself.
struct CWatched {
    // The procedure the window had before Watch took its place; Watch passes messages on to it.
    WNDPROC procedure;
    std::vector<HWND> tips;
};
// A window's procedure runs on the thread that made the window, so the map needs no lock as long
// as the tip and the watched window share that thread.
thread_local std::map<HWND, CWatched> watched;

bool IsPointerMessage(UINT message) {
    // The last two messages have numbers outside the range from WM_MOUSEFIRST to WM_MOUSELAST.
    return (message >= WM_MOUSEFIRST && message <= WM_MOUSELAST) || message == WM_MOUSELEAVE || message == WM_NCMOUSEMOVE;
}

LRESULT CALLBACK Watch(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto found = watched.find(window);
    if (found == watched.end())
        return DefWindowProcW(window, message, wParam, lParam);
    // Copied, because relaying can run code that changes the map, and the entry is gone after
    // WM_NCDESTROY while the old procedure must still get that message.
    const WNDPROC procedure = found->second.procedure;
    if (IsPointerMessage(message)) {
        MSG relayed{window, message, wParam, lParam, 0, {}};
        // Relayed messages carry the pointer in desktop coordinates, which is what OnPointer
        // compares with CTool::GetArea.
        GetCursorPos(&relayed.pt);
        // Goes through a copy of the list, since a tip's answer may lead to StartWatching and make
        // the list grow.
        for (const HWND tip : std::vector<HWND>(found->second.tips))
            SendMessageW(tip, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&relayed));
    }
    if (message == WM_NCDESTROY)
        watched.erase(window);
    return CallWindowProcW(procedure, window, message, wParam, lParam);
}

void StartWatching(HWND window, HWND tip) {
    CWatched& entry = watched[window];
    // The procedure is replaced once per window. A second time would store Watch as its own
    // predecessor, and it would call itself without end.
    if (!entry.procedure)
        entry.procedure = reinterpret_cast<WNDPROC>(SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&Watch)));
    // Several tools of one tip may sit in the same window; the tip is still told once per message.
    if (std::find(entry.tips.begin(), entry.tips.end(), tip) == entry.tips.end())
        entry.tips.push_back(tip);
}

struct CTool {
    TOOLINFOW info;
    std::wstring text;

    // The window and the number together identify a tool, in all messages that name one.
    bool Is(const TOOLINFOW& other) const { return info.hwnd == other.hwnd && info.uId == other.uId; }
    // With TTF_IDISHWND the number is itself the handle of the window that the tool covers, and
    // info.hwnd is the one that gets the notifications.
    HWND GetTarget() const { return info.uFlags & TTF_IDISHWND ? reinterpret_cast<HWND>(info.uId) : info.hwnd; }
    RECT GetArea() const {  // on the desktop
        RECT rect = info.rect;
        // Such a tool covers the whole client area, read anew each time, so it follows the
        // window's size.
        if (info.uFlags & TTF_IDISHWND)
            GetClientRect(GetTarget(), &rect);
        MapWindowPoints(GetTarget(), nullptr, reinterpret_cast<POINT*>(&rect), 2);
        return rect;
    }
};

class CToolTip : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;

    // The pointer leads into m_tools and is invalid once a tool is added or removed.
    CTool* Find(const TOOLINFOW& info) {
        const auto found = std::find_if(m_tools.begin(), m_tools.end(), [&](const CTool& tool) { return tool.Is(info); });
        return found == m_tools.end() ? nullptr : &*found;
    }
    void TakeText(CTool* tool, const TOOLINFOW& info);
    std::wstring AskText(CTool& tool);
    void OnPointer(const MSG& message);
    void Show(CTool& tool, const POINT* at);
    void Hide();

    std::vector<CTool> m_tools;
    std::wstring m_text;
    int m_widest = 0;
    bool m_isActive = true;
    UINT m_delays[3] = {kNextDelay, kStay, kDelay};  // to the next one, staying, to the first
    TOOLINFOW m_under{};   // the tool under the pointer; no window: none
    bool m_isTracked = false;
    POINT m_trackPoint{};
    // The tick count at the last real hiding; OnPointer uses it to pick the short delay.
    ULONGLONG m_hiddenAt = 0;
};

// Resolves the text when it is handed over, so the caller's buffer need not outlive the message. A
// text to be asked for stays empty here; AskText gets it when the tip is shown.
void CToolTip::TakeText(CTool* tool, const TOOLINFOW& info) {
    tool->info.lpszText = info.lpszText;
    tool->info.hinst = info.hinst;
    if (info.lpszText == LPSTR_TEXTCALLBACKW || !info.lpszText)
        tool->text.clear();
    else if (IS_INTRESOURCE(info.lpszText))
        tool->text = LoadStringResource(info.hinst, static_cast<UINT>(reinterpret_cast<uintptr_t>(info.lpszText)));
    else
        tool->text = info.lpszText;
}

// The window is asked for wide text first, then for narrow text.
std::wstring CToolTip::AskText(CTool& tool) {
    if (tool.info.lpszText != LPSTR_TEXTCALLBACKW)
        return tool.text;
    const HWND window = tool.info.hwnd;
    // A copy, because the window may add or remove tools while it answers; tool is not touched
    // after the first message.
    const TOOLINFOW info = tool.info;
    NMTTDISPINFOW wide{};
    wide.hdr = {m_window, info.uId, TTN_GETDISPINFOW};
    // The window may write into szText or point lpszText at a text of its own or at a string
    // number.
    wide.lpszText = wide.szText;
    wide.uFlags = info.uFlags;
    wide.lParam = info.lParam;
    SendMessageW(window, WM_NOTIFY, info.uId, reinterpret_cast<LPARAM>(&wide));
    std::wstring text;
    if (IS_INTRESOURCE(wide.lpszText))
        text = wide.lpszText ? LoadStringResource(wide.hinst, static_cast<UINT>(reinterpret_cast<uintptr_t>(wide.lpszText))) : L"";
    else
        text = wide.lpszText;
    // Narrow text is asked for when the wide answer was empty, and is read as UTF-8.
    if (text.empty()) {
        NMTTDISPINFOA narrow{};
        narrow.hdr = {m_window, info.uId, TTN_GETDISPINFOA};
        narrow.lpszText = narrow.szText;
        narrow.uFlags = info.uFlags;
        narrow.lParam = info.lParam;
        SendMessageW(window, WM_NOTIFY, info.uId, reinterpret_cast<LPARAM>(&narrow));
        if (!IS_INTRESOURCE(narrow.lpszText))
            text = FromUtf8(narrow.lpszText);
    }
    // The window wants the text to be kept. With lpszText no longer the callback mark, the next
    // AskText returns the stored text without asking. The tool is searched again, as the list may
    // have changed.
    if (wide.uFlags & TTF_DI_SETITEM)
        if (CTool* const kept = Find(info)) {
            kept->text = text;
            kept->info.lpszText = nullptr;
        }
    return text;
}

void CToolTip::OnPointer(const MSG& message) {
    if (message.message != WM_MOUSEMOVE && message.message != WM_NCMOUSEMOVE) {
        // A click or the way out: the tip has said what it had to say.
        Hide();
        KillTimer(m_window, kShowTimer);
        // After leaving, coming back counts as a new visit. After a click m_under stays, so the
        // tip does not return while the pointer remains on the same tool.
        if (message.message == WM_MOUSELEAVE)
            m_under = {};
        return;
    }
    const auto found = std::find_if(m_tools.begin(), m_tools.end(), [&](const CTool& tool) {
        const RECT area = tool.GetArea();
        return message.hwnd == tool.GetTarget() && PtInRect(&area, message.pt);
    });
    // Same tool as before, or none both times: the running timer or the visible tip is left alone.
    const bool isSame = found != m_tools.end() ? found->Is(m_under) && m_under.hwnd : !m_under.hwnd;
    if (isSame)
        return;
    // Moving from tool to tool is meant to be quick: if a tip is visible or was hidden less than
    // 300 ms ago, the next one waits 80 ms by default instead of 500.
    const bool wasShown = IsWindowVisible(m_window) || GetTickCount64() - m_hiddenAt < 300;
    // Comes before m_under is cleared, because Hide sends TTN_POP to the window noted there.
    Hide();
    KillTimer(m_window, kShowTimer);
    m_under = {};
    if (found == m_tools.end() || !m_isActive)
        return;
    m_under = found->info;
    TRACKMOUSEEVENT leave{sizeof leave, TME_LEAVE, message.hwnd, 0};
    // Windows sends WM_MOUSELEAVE only on request, one request for one message.
    TrackMouseEvent(&leave);
    SetTimer(m_window, kShowTimer, m_delays[wasShown ? 0 : 2], nullptr);
}

// With at the tip goes to that corner and gets no new hide timer; without it the place follows
// from the pointer or the tool.
void CToolTip::Show(CTool& tool, const POINT* at) {
    // The area and the info are taken before AskText, which may change the list that tool lies in.
    const RECT area = tool.GetArea();
    const bool isCentred = tool.info.uFlags & TTF_CENTERTIP;
    const TOOLINFOW info = tool.info;
    m_text = AskText(tool);
    // The window that was asked may also have destroyed this tip.
    if (m_text.empty() || !IsAlive())
        return;
    const HDC dc = GetDC(m_window);
    const CSelectedObject font(dc, GetFont() ? GetFont() : GetStockObject(DEFAULT_GUI_FONT));
    RECT text{0, 0, m_widest > 0 ? m_widest : kWidest, 0};
    DrawTextW(dc, m_text.c_str(), -1, &text, DT_CALCRECT | DT_WORDBREAK | DT_NOPREFIX);
    ReleaseDC(m_window, dc);
    // Room for the margins that Paint leaves: 8 at each side, 4 above and below.
    const int width = text.right + 16, height = text.bottom + 8;
    POINT pointer;
    GetCursorPos(&pointer);
    // Centred under an area from 100 to 140, a tip 60 wide starts at (240 - 60) / 2 = 90 and ends
    // at 150.
    POINT place = at ? *at : isCentred ? POINT{(area.left + area.right - width) / 2, area.bottom + 4} : POINT{pointer.x, pointer.y + kPointerHeight};
    const RECT work = GetDesktopWorkArea();
    // No room below: the tip goes above the tool or the pointer.
    if (!at && place.y + height > work.bottom)
        place.y = (isCentred ? area.top : pointer.y) - height - 4;
    // The left border wins over the right one, so a tip wider than the work area shows its
    // beginning.
    place.x = std::max<LONG>(work.left, std::min<LONG>(place.x, work.right - width));
    place.y = std::max<LONG>(work.top, place.y);
    SetWindowPos(m_window, HWND_TOPMOST, place.x, place.y, width, height, SWP_NOACTIVATE | SWP_SHOWWINDOW);
    Invalidate();
    if (!at)
        SetTimer(m_window, kHideTimer, m_delays[1], nullptr);
    NMHDR header{m_window, info.uId, TTN_SHOW};
    SendMessageW(info.hwnd, WM_NOTIFY, info.uId, reinterpret_cast<LPARAM>(&header));
}

void CToolTip::Hide() {
    KillTimer(m_window, kHideTimer);
    // A tip that isn't visible sends no TTN_POP and leaves m_hiddenAt as it was.
    if (!IsWindowVisible(m_window))
        return;
    ShowWindow(m_window, SW_HIDE);
    m_hiddenAt = GetTickCount64();
    const TOOLINFOW info = m_under;
    NMHDR header{m_window, info.uId, TTN_POP};
    if (info.hwnd)
        SendMessageW(info.hwnd, WM_NOTIFY, info.uId, reinterpret_cast<LPARAM>(&header));
}

LRESULT CToolTip::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    auto* const info = reinterpret_cast<TOOLINFOW*>(lParam);
    switch (message) {
        case WM_MOUSEACTIVATE:
            return MA_NOACTIVATE;
        case WM_NCHITTEST:
            // Lets the pointer through to the window beneath, so the tip doesn't interrupt the
            // moves over its tool.
            return HTTRANSPARENT;
        case WM_TIMER:
            // Windows timers repeat until killed; both are needed once.
            KillTimer(m_window, wParam);
            if (wParam == kHideTimer)
                Hide();
            else if (CTool* const tool = m_under.hwnd ? Find(m_under) : nullptr; tool && IsWindow(tool->GetTarget()))
                Show(*tool, nullptr);
            return 0;
        case TTM_ACTIVATE:
            m_isActive = wParam != 0;
            if (!m_isActive)
                Hide();
            return 0;
        case TTM_SETDELAYTIME: {
            // 0: all from the first one, 1: to the next, 2: staying, 3: to the first.
            const UINT time = LOWORD(static_cast<uintptr_t>(lParam));
            if (wParam == 0)
                m_delays[0] = time / 5, m_delays[1] = time * 10, m_delays[2] = time;
            else if (wParam <= 3)
                m_delays[wParam - 1] = time;
            return 0;
        }
        case TTM_RELAYEVENT:
            if (lParam)
                OnPointer(*reinterpret_cast<const MSG*>(lParam));
            return 0;
        case TTM_GETTOOLCOUNT:
            return static_cast<LRESULT>(m_tools.size());
        case TTM_SETMAXTIPWIDTH:
            return std::exchange(m_widest, static_cast<int>(lParam));
        case TTM_POP:
            Hide();
            return 0;
        case TTM_UPDATE:
            Invalidate();
            return 0;
        case TTM_ADDTOOLW: {
            if (!info)
                return FALSE;
            // Adding a known tool replaces it. The toolbar relies on this when it adds its buttons
            // again after a layout.
            CTool* tool = Find(*info);
            if (!tool)
                tool = &m_tools.emplace_back();
            tool->info = *info;
            TakeText(tool, *info);
            if ((info->uFlags & TTF_SUBCLASS) && IsWindow(tool->GetTarget()))
                StartWatching(tool->GetTarget(), m_window);
            return TRUE;
        }
        case TTM_DELTOOLW:
            if (info)
                std::erase_if(m_tools, [&](const CTool& tool) { return tool.Is(*info); });
            return 0;
        case TTM_NEWTOOLRECTW:
            if (CTool* const tool = info ? Find(*info) : nullptr)
                tool->info.rect = info->rect;
            return 0;
        case TTM_GETTOOLINFOW:
            if (const CTool* const tool = info ? Find(*info) : nullptr) {
                // The caller's buffer is named in the very struct that is about to be overwritten.
                const LPWSTR buffer = info->lpszText;
                *info = tool->info;
                info->lpszText = buffer;
                if (buffer)
                    CopyText(tool->text, buffer, 80);
                return TRUE;
            }
            return FALSE;
        case TTM_SETTOOLINFOW:
        case TTM_UPDATETIPTEXTW:
            if (CTool* const tool = info ? Find(*info) : nullptr) {
                if (message == TTM_SETTOOLINFOW)
                    tool->info = *info;
                TakeText(tool, *info);
                // A visible tip takes the new text at once and keeps its upper left corner.
                if (IsWindowVisible(m_window) && tool->Is(m_under)) {
                    RECT place;
                    GetWindowRect(m_window, &place);
                    const POINT corner{place.left, place.top};
                    Show(*tool, &corner);
                }
            }
            return 0;
        case TTM_GETTEXTW:
            if (const CTool* const tool = info ? Find(*info) : nullptr; tool && info->lpszText)
                CopyText(tool->text, info->lpszText, wParam ? wParam : 80);
            return 0;
        case TTM_TRACKPOSITION:
            // Kept even while not tracking, as the owner may give the place before it activates
            // the tip.
            m_trackPoint = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
            if (m_isTracked)
                SetWindowPos(m_window, nullptr, m_trackPoint.x, m_trackPoint.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
            return 0;
        case TTM_TRACKACTIVATE:
            m_isTracked = wParam != 0;
            if (CTool* const tool = info ? Find(*info) : nullptr; tool && m_isTracked) {
                // Noted so that Hide can tell the right window later.
                m_under = tool->info;
                Show(*tool, &m_trackPoint);
            } else {
                Hide();
                m_under = {};
            }
            return 0;
        default:
            return CControlWindow::OnMessage(message, wParam, lParam);
    }
}

void CToolTip::Paint(HDC dc, const RECT& client) {
    look::RoundBox(dc, client, look::kSurface, look::kBorder, 0);
    const CSelectedObject font(dc, GetFont() ? GetFont() : GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, look::kText);
    // One pixel wider than measured, so the lines break as in Show: text 100 wide gives a window
    // of 116 and room from 8 to 109.
    RECT text{8, 4, client.right - 7, client.bottom};
    DrawTextW(dc, m_text.c_str(), -1, &text, DT_WORDBREAK | DT_NOPREFIX);
}

}  // namespace

void RegisterToolTip() {
    // Has to run before the first window of this class is created, such as the toolbar's own tip.
    CControlWindow::Register<CToolTip>(TOOLTIPS_CLASSW, CS_SAVEBITS | CS_DROPSHADOW);
}
