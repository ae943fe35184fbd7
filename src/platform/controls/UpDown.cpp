#include "platform/controls/UpDown.h"

#include <algorithm>
#include <cwchar>

#include "platform/controls/ControlWindow.h"
#include "platform/controls/DialogControls.h"
#include "platform/gdi/Look.h"

namespace {

constexpr UINT_PTR kRepeatTimer = 0x7C03;
constexpr UINT kFirstDelay = 400, kNextDelay = 60;
constexpr int kWidth = 18;

class CUpDown : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;

    void SetBuddy(HWND buddy);
    int Clamp(int position) const {
        return std::clamp(position, std::min(m_first, m_last), std::max(m_first, m_last));
    }
    // False when the buddy holds no number in range; the last good one stays.
    bool ReadBuddy();
    void SetPosition(int position);
    void Step(int direction);
    void TellScroll(UINT code);
    int FindArrow(POINT point) const;  // 1: up or right, -1: the other, 0: none
    RECT GetArrow(int direction) const;

    HWND m_buddy = nullptr;
    int m_first = 100, m_last = 0, m_position = 0;
    int m_pressed = 0, m_hotArrow = 0;
};

LRESULT CUpDown::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_CREATE:
            if (HasStyle(UDS_AUTOBUDDY)) {
                SetBuddy(GetWindow(m_window, GW_HWNDPREV));
            }
            return 0;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            m_pressed = FindArrow(point);
            if (m_pressed) {
                SetCapture(m_window);
                SetTimer(m_window, kRepeatTimer, kFirstDelay, nullptr);
                if (m_buddy) {
                    SetFocus(m_buddy);
                }
                Step(m_pressed);
            }
            return 0;
        case WM_MOUSEMOVE:
            CControlWindow::OnMessage(message, wParam, lParam);
            if (std::exchange(m_hotArrow, FindArrow(point)) != FindArrow(point)) {
                Invalidate();
            }
            return 0;
        case WM_TIMER:
            if (wParam == kRepeatTimer) {
                SetTimer(m_window, kRepeatTimer, kNextDelay, nullptr);
                if (m_pressed && m_hotArrow == m_pressed) {
                    Step(m_pressed);
                }
                return 0;
            }
            break;
        case WM_LBUTTONUP:
            if (m_pressed) {
                ReleaseCapture();
                TellScroll(SB_ENDSCROLL);
            }
            return 0;
        case WM_CAPTURECHANGED:
            m_pressed = 0;
            KillTimer(m_window, kRepeatTimer);
            Invalidate();
            return 0;
        case WM_MOUSEWHEEL:
            Step(GET_WHEEL_DELTA_WPARAM(wParam) > 0 ? 1 : -1);
            return 0;

        case UDM_SETRANGE:
            m_last = static_cast<SHORT>(LOWORD(static_cast<uintptr_t>(lParam)));
            m_first = static_cast<SHORT>(HIWORD(static_cast<uintptr_t>(lParam)));
            return 0;
        case UDM_GETRANGE:
            return MAKELONG(static_cast<unsigned>(m_last), static_cast<unsigned>(m_first));
        case UDM_SETRANGE32:
            m_first = static_cast<int>(wParam);
            m_last = static_cast<int>(lParam);
            return 0;
        case UDM_SETPOS:
        case UDM_SETPOS32: {
            const int old = m_position;
            SetPosition(message == UDM_SETPOS ? static_cast<SHORT>(lParam) : static_cast<int>(lParam));
            return old;
        }
        case UDM_GETPOS: {
            const bool good = ReadBuddy();
            return MAKELONG(static_cast<unsigned>(m_position), good ? 0 : 1);
        }
        case UDM_GETPOS32: {
            const bool good = ReadBuddy();
            if (lParam) {
                *reinterpret_cast<BOOL*>(lParam) = !good;
            }
            return m_position;
        }
        case UDM_SETBUDDY: {
            const auto old = reinterpret_cast<LRESULT>(m_buddy);
            SetBuddy(reinterpret_cast<HWND>(wParam));
            return old;
        }
        case UDM_GETBUDDY:
            return reinterpret_cast<LRESULT>(m_buddy);
        default:
            break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

void CUpDown::SetBuddy(HWND buddy) {
    m_buddy = buddy;
    if (!buddy || !(GetStyle() & (UDS_ALIGNLEFT | UDS_ALIGNRIGHT))) {
        return;
    }
    RECT place;
    GetWindowRect(buddy, &place);
    MapWindowPoints(nullptr, GetParent(m_window), reinterpret_cast<POINT*>(&place), 2);
    const bool right = HasStyle(UDS_ALIGNRIGHT);
    const int height = place.bottom - place.top, width = place.right - place.left - kWidth;
    SetWindowPos(buddy, nullptr, right ? place.left : place.left + kWidth, place.top, width, height,
                 SWP_NOZORDER | SWP_NOACTIVATE);
    SetWindowPos(m_window, nullptr, right ? place.right - kWidth : place.left, place.top, kWidth, height,
                 SWP_NOZORDER | SWP_NOACTIVATE);
}

bool CUpDown::ReadBuddy() {
    if (!m_buddy || !HasStyle(UDS_SETBUDDYINT)) {
        return true;
    }
    const std::wstring text = GetTextOf(m_buddy);
    wchar_t* end = nullptr;
    const long long value = std::wcstoll(text.c_str(), &end, 10);
    if (text.empty() || *end != L'\0' || value < std::min(m_first, m_last) ||
        value > std::max(m_first, m_last)) {
        return false;
    }
    m_position = static_cast<int>(value);
    return true;
}

void CUpDown::SetPosition(int position) {
    m_position = Clamp(position);
    if (m_buddy && HasStyle(UDS_SETBUDDYINT)) {
        SetWindowTextW(m_buddy, std::to_wstring(m_position).c_str());
    }
}

void CUpDown::Step(int direction) {
    ReadBuddy();
    NMUPDOWN data = {};
    data.iPos = m_position;
    data.iDelta = m_last >= m_first ? direction : -direction;
    if (TellNotify(UDN_DELTAPOS, &data.hdr) || !IsAlive()) {
        return;
    }
    const int target = m_position + data.iDelta;
    const bool leaves = target != Clamp(target);
    SetPosition(leaves && HasStyle(UDS_WRAP) ? (direction > 0 ? m_first : m_last) : target);
    if (IsAlive()) {
        Invalidate();
        TellScroll(SB_THUMBPOSITION);
    }
}

void CUpDown::TellScroll(UINT code) {
    SendMessageW(GetParent(m_window), HasStyle(UDS_HORZ) ? WM_HSCROLL : WM_VSCROLL,
                 MAKEWPARAM(code, static_cast<unsigned>(m_position)), reinterpret_cast<LPARAM>(m_window));
}

RECT CUpDown::GetArrow(int direction) const {
    const RECT client = GetClient();
    const LONG x = client.right / 2, y = client.bottom / 2;
    if (HasStyle(UDS_HORZ)) {
        return direction > 0 ? RECT{x, 0, client.right, client.bottom} : RECT{0, 0, x, client.bottom};
    }
    return direction > 0 ? RECT{0, 0, client.right, y} : RECT{0, y, client.right, client.bottom};
}

int CUpDown::FindArrow(POINT point) const {
    const RECT up = GetArrow(1), down = GetArrow(-1);
    return PtInRect(&up, point) ? 1 : PtInRect(&down, point) ? -1 : 0;
}

void CUpDown::Paint(HDC dc, const RECT& client) {
    const bool enabled = IsWindowEnabled(m_window) != 0, across = HasStyle(UDS_HORZ);
    FillRect(dc, &client, AskColours(dc, WM_CTLCOLORBTN));
    look::RoundBox(dc, client, look::kSurface, enabled ? look::kBorder : look::kDivider);
    for (const int direction : {1, -1}) {
        RECT arrow = GetArrow(direction);
        RECT inner = arrow;
        InflateRect(&inner, -1, -1);
        if (enabled && (m_pressed == direction || (m_hotArrow == direction && IsHot()))) {
            look::RoundBox(dc, inner, m_pressed == direction ? look::kPressed : look::kHot, CLR_NONE, 2);
        }
        const auto glyph = across ? (direction > 0 ? look::EGlyph::ChevronRight : look::EGlyph::ChevronLeft)
                                  : (direction > 0 ? look::EGlyph::ChevronUp : look::EGlyph::ChevronDown);
        look::Glyph(dc, arrow, glyph, enabled ? look::kTextSoft : look::kTextOff);
    }
}

}  // namespace

void RegisterUpDown() {
    CControlWindow::Register<CUpDown>(UPDOWN_CLASSW);
}
