/*
 * Draws a scroll bar and turns presses, drags and held presses on it into scroll messages for the
 * parent. The bar doesn't move its own position when the mouse is used: it tells the parent, and
 * the thumb moves once the parent sends a new position back through SBM_SETSCROLLINFO. Between
 * press and release the capture is held, and losing it ends the press. With a size box style the
 * same class is a resize corner instead and takes no part in scrolling.
 */
#include "platform/controls/ScrollBar.h"

#include <algorithm>

#include "platform/controls/ControlWindow.h"
#include "platform/controls/DialogControls.h"
#include "platform/display/Display.h"
#include "platform/gdi/Look.h"

namespace {

constexpr UINT_PTR kRepeatTimer = 0x7C04;
constexpr UINT kFirstDelay = 400, kNextDelay = 60;
constexpr int kShortestThumb = 24;

class CScrollBar : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;

    bool IsGrip() const { return (GetStyle() & (SBS_SIZEBOX | SBS_SIZEGRIP)) != 0; }
    bool IsVertical() const { return HasStyle(SBS_VERT); }
    int GetLength() const { return IsVertical() ? GetClient().bottom : GetClient().right; }
    int GetAlong(POINT point) const { return IsVertical() ? point.y : point.x; }
    // What the position can go through.
    int GetTravel() const {
        // The range includes both ends and a page covers part of it: 0 to 99 with a page of 10
        // leaves positions 0 to 90, so 90. A page of 0 counts as 1. The result is 0 when
        // everything fits.
        return std::max(0, m_info.nMax - m_info.nMin + 1 - std::max(1, static_cast<int>(m_info.nPage)));
    }
    struct SThumb {
        int start, length;
    };
    SThumb GetThumb() const;
    void SetInfo(const SCROLLINFO& info);
    void Press(int along);
    void Drag(int along);
    void Page();
    void Tell(UINT code, int position = 0) const;

    // Only nMin, nMax, nPage and nPos are set from outside. nTrackPos belongs to the mouse: it is
    // where a drag would lead, while nPos stays what the parent last set.
    SCROLLINFO m_info = {sizeof(SCROLLINFO), 0, 0, 100, 1, 0, 0};
    enum class EPress { None, Thumb, Track } m_press = EPress::None;
    // Both are measured along the bar: the last known pointer place, which Page aims at, and the
    // distance from the thumb's start to the point where it was gripped.
    int m_pointer = 0, m_grab = 0;
};

LRESULT CScrollBar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // Only the mouse messages have a point in lParam. For the others this value is meaningless and
    // isn't used.
    const int along = GetAlong({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
    switch (message) {
        case WM_SETCURSOR:
            if (IsGrip()) {
                SetCursor(LoadCursorW(nullptr, IDC_SIZENWSE));
                return TRUE;
            }
            break;
        case SBM_SETSCROLLINFO:
            SetInfo(*reinterpret_cast<const SCROLLINFO*>(lParam));
            return m_info.nPos;
        case SBM_GETSCROLLINFO: {
            auto& info = *reinterpret_cast<SCROLLINFO*>(lParam);
            // The whole state is copied whatever the mask asks for; the caller's mask is put back
            // so that the struct can be used again for another call.
            const UINT mask = info.fMask;
            info = m_info;
            info.fMask = mask;
            return TRUE;
        }
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            if (IsGrip()) {  // as if the window's own corner were pressed
                // The non-client message wants screen coordinates, while lParam here holds client
                // ones.
                const POINT pointer = GetPointerPosition();
                SendMessageW(GetAncestor(m_window, GA_ROOT), WM_NCLBUTTONDOWN, HTBOTTOMRIGHT,
                             MAKELPARAM(static_cast<unsigned>(pointer.x), static_cast<unsigned>(pointer.y)));
                return 0;
            }
            SetCapture(m_window);
            Press(along);
            return 0;
        case WM_MOUSEMOVE:
            CControlWindow::OnMessage(message, wParam, lParam);
            m_pointer = along;
            if (m_press == EPress::Thumb) {
                Drag(along);
            }
            return 0;
        case WM_TIMER:
            if (wParam == kRepeatTimer) {
                // Setting the same timer again replaces its interval, so the long first delay is
                // followed by short ones.
                SetTimer(m_window, kRepeatTimer, kNextDelay, nullptr);
                Page();
                return 0;
            }
            break;
        case WM_LBUTTONUP:
            if (m_press != EPress::None) {
                // ReleaseCapture brings WM_CAPTURECHANGED, which resets m_press before the call
                // returns, so the kind of press has to be read first.
                const bool dragged = m_press == EPress::Thumb;
                ReleaseCapture();
                if (dragged) {
                    Tell(SB_THUMBPOSITION, m_info.nTrackPos);
                }
                Tell(SB_ENDSCROLL);
            }
            return 0;
        case WM_CAPTURECHANGED:
            // The one place where a press ends, whether the button was released or another window
            // took the capture. The repeat timer must stop here, or paging would go on without a
            // button held.
            m_press = EPress::None;
            KillTimer(m_window, kRepeatTimer);
            Invalidate();
            return 0;
        default:
            break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

void CScrollBar::SetInfo(const SCROLLINFO& info) {
    if (info.fMask & SIF_RANGE) {
        m_info.nMin = info.nMin;
        m_info.nMax = info.nMax;
    }
    m_info.nPage = info.fMask & SIF_PAGE ? info.nPage : m_info.nPage;
    m_info.nPos = info.fMask & SIF_POS ? info.nPos : m_info.nPos;
    // Runs even when only the range or page changed, since either can leave the old position
    // outside. With 0 to 99 and a page of 10, a position of 95 becomes 90.
    m_info.nPos = std::clamp(m_info.nPos, m_info.nMin, m_info.nMin + GetTravel());
    Invalidate();
}

// The thumb's share of the bar is the page's share of the range, but not below kShortestThumb
// unless the bar itself is shorter. With length 200, range 0 to 99 and page 10 the share is 20,
// raised to 24. The 176 pixels left over stand for 90 positions, so position 45 starts at 88.
CScrollBar::SThumb CScrollBar::GetThumb() const {
    const int length = GetLength(), range = std::max(1, m_info.nMax - m_info.nMin + 1);
    const int size = std::clamp(MulDiv(length, std::max(1, static_cast<int>(m_info.nPage)), range),
                                std::min(kShortestThumb, length), length);
    const int travel = GetTravel();
    return {travel ? MulDiv(m_info.nPos - m_info.nMin, length - size, travel) : 0, size};
}

void CScrollBar::Press(int along) {
    const SThumb thumb = GetThumb();
    m_pointer = along;
    m_info.nTrackPos = m_info.nPos;
    if (along >= thumb.start && along < thumb.start + thumb.length) {
        m_press = EPress::Thumb;
        m_grab = along - thumb.start;
        Invalidate();
    } else {
        m_press = EPress::Track;
        SetTimer(m_window, kRepeatTimer, kFirstDelay, nullptr);
        Page();
    }
}

void CScrollBar::Drag(int along) {
    // The reverse of GetThumb: with 176 pixels of room and a travel of 90, a thumb start of 88
    // gives 45 again. Without room the position stays at nMin, which also avoids dividing by 0.
    const int room = GetLength() - GetThumb().length;
    const int moved = room > 0 ? MulDiv(std::clamp(along - m_grab, 0, room), GetTravel(), room) : 0;
    m_info.nTrackPos = m_info.nMin + moved;
    Tell(SB_THUMBTRACK, m_info.nTrackPos);
}

// Towards the pointer, until the thumb is there.
void CScrollBar::Page() {
    const SThumb thumb = GetThumb();
    if (m_pointer < thumb.start) {
        Tell(SB_PAGEUP);
    } else if (m_pointer >= thumb.start + thumb.length) {
        Tell(SB_PAGEDOWN);
    }
}

// The message has 16 bits for the position. A parent with a larger range reads nTrackPos through
// SBM_GETSCROLLINFO, which is why Drag stores it before telling.
void CScrollBar::Tell(UINT code, int position) const {
    SendMessageW(GetParent(m_window), IsVertical() ? WM_VSCROLL : WM_HSCROLL,
                 MAKEWPARAM(code, static_cast<unsigned>(position)), reinterpret_cast<LPARAM>(m_window));
}

void CScrollBar::Paint(HDC dc, const RECT& client) {
    if (IsGrip()) {
        FillRect(dc, &client, AskColours(dc, WM_CTLCOLORSTATIC));
        look::Glyph(dc, client, look::EGlyph::Grip, look::kTextOff);
        return;
    }
    look::RoundBox(dc, client, look::kFace, CLR_NONE, 0);
    if (GetTravel() > 0 && IsWindowEnabled(m_window)) {
        const SThumb thumb = GetThumb();
        RECT mark = client;
        (IsVertical() ? mark.top : mark.left) = thumb.start;
        (IsVertical() ? mark.bottom : mark.right) = thumb.start + thumb.length;
        // The thumb is inset more across the bar than along it, so it looks narrower than its
        // track but keeps nearly its full length.
        InflateRect(&mark, IsVertical() ? -3 : -1, IsVertical() ? -1 : -3);
        look::RoundBox(dc, mark, m_press == EPress::Thumb || IsHot() ? look::kTextSoft : look::kTextOff,
                       CLR_NONE);
    }
}

}  // namespace

void RegisterScrollBar() {
    CControlWindow::Register<CScrollBar>(WC_SCROLLBARW);
}
