/*
 * Shows a value as a knob on a line and lets mouse, wheel and keys change it. What the user does
 * goes through MoveTo, which sets the position and tells the parent; what the program sets by
 * message goes through SetPosition alone, so the parent gets no echo of its own calls. Painting,
 * hit testing and dragging share GetPlace and its reverse, GetPositionAt, so they agree on where a
 * value lies.
 */
#include "platform/controls/Slider.h"

#include <algorithm>

#include "platform/controls/ControlWindow.h"
#include "platform/controls/DialogControls.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Look.h"

namespace {

constexpr int kKnob = 16, kTrack = 4, kTickLength = 4;

class CSlider : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;

    bool IsVertical() const { return HasStyle(TBS_VERT); }
    // Along the line, from its start.
    int GetLength() const;
    int GetPlace(int position) const;
    RECT GetKnob() const;
    int GetPositionAt(POINT point) const;
    bool OnKey(UINT key) override;
    // What a person does: the parent hears of it.
    void MoveTo(int position, int code);
    void SetPosition(int position);

    int m_smallest = 0, m_largest = 100, m_position = 0, m_line = 1, m_page = 20, m_tickStep = 0;
    bool m_dragged = false;
    // Distance from the knob's centre to the point where it was gripped, so that the knob doesn't
    // jump to the pointer when a drag begins.
    int m_grab = 0;
};

LRESULT CSlider::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    // lParam is read both as a point and as a number; each message uses the reading that fits it.
    const int value = static_cast<int>(lParam);
    switch (message) {
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK: {
            SetFocus(m_window);
            // Changing the focus runs handlers of other windows, and one of them may destroy this
            // one.
            if (!IsAlive()) {
                return 0;
            }
            const RECT knob = GetKnob();
            if (PtInRect(&knob, point)) {
                m_dragged = true;
                m_grab = (IsVertical() ? point.y : point.x) - GetPlace(m_position);
                SetCapture(m_window);
                Invalidate();
            } else {
                // A press beside the knob moves one page towards the pointer, not to the pointer.
                const bool further = GetPositionAt(point) > m_position;
                MoveTo(m_position + (further ? m_page : -m_page), further ? TB_PAGEDOWN : TB_PAGEUP);
            }
            return 0;
        }
        case WM_MOUSEMOVE:
            CControlWindow::OnMessage(message, wParam, lParam);
            if (m_dragged) {
                // The grip distance is taken from both coordinates because GetPositionAt looks at
                // only the one along the line.
                MoveTo(GetPositionAt({point.x - m_grab, point.y - m_grab}), TB_THUMBTRACK);
            }
            return 0;
        case WM_LBUTTONUP:
            if (m_dragged) {
                // Releasing first lets WM_CAPTURECHANGED clear m_dragged, so the drag is over by
                // the time the parent hears of the final position.
                ReleaseCapture();
                MoveTo(m_position, TB_THUMBPOSITION);
            }
            // The parent may destroy the slider while it handles the message before. TB_ENDTRACK
            // is also sent after a press beside the knob, where there was no drag.
            if (IsAlive()) {
                MoveTo(m_position, TB_ENDTRACK);
            }
            return 0;
        case WM_CAPTURECHANGED:
            m_dragged = false;
            Invalidate();
            return 0;
        case WM_MOUSEWHEEL: {
            const bool up = GET_WHEEL_DELTA_WPARAM(wParam) > 0;
            // Turning up raises the value, so it goes with the code for "down", which here means
            // towards the largest position, as with the right and down keys.
            MoveTo(m_position + (up ? m_line : -m_line), up ? TB_LINEDOWN : TB_LINEUP);
            return 0;
        }

        case TBM_GETPOS:
            return m_position;
        case TBM_SETPOS:
            SetPosition(value);
            return 0;
        case TBM_GETRANGEMIN:
            return m_smallest;
        case TBM_GETRANGEMAX:
            return m_largest;
        case TBM_SETRANGE:
            // The words are signed: without the cast to SHORT a smallest value of -10 would be
            // read as 65526.
            m_smallest = static_cast<SHORT>(LOWORD(static_cast<uintptr_t>(lParam)));
            m_largest = static_cast<SHORT>(HIWORD(static_cast<uintptr_t>(lParam)));
            SetPosition(m_position);
            return 0;
        case TBM_SETRANGEMIN:
        case TBM_SETRANGEMAX:
            (message == TBM_SETRANGEMIN ? m_smallest : m_largest) = value;
            // The ends may cross for a moment when they are set one by one. Going from 0..100 to
            // 200..300, the smallest is 200 while the largest is still 100; the position becomes
            // 200 and stays valid when the second message comes.
            SetPosition(m_position);
            return 0;
        case TBM_SETTICFREQ:
            m_tickStep = static_cast<int>(wParam);
            Invalidate();
            return 0;
        case TBM_SETPAGESIZE:
            return std::exchange(m_page, value);
        case TBM_SETLINESIZE:
            return std::exchange(m_line, value);
        case TBM_GETPAGESIZE:
            return m_page;
        case TBM_GETLINESIZE:
            return m_line;
        case TBM_GETTHUMBRECT:
            if (lParam) {
                *reinterpret_cast<RECT*>(lParam) = GetKnob();
            }
            return 0;
        default:
            break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

int CSlider::GetLength() const {
    const RECT client = GetClient();
    // Half a knob is kept free at each end so that the knob never sticks out. At least 1, as
    // GetPositionAt divides by it.
    return std::max<int>(1, (IsVertical() ? client.bottom : client.right) - kKnob);
}

// Gives the centre of the knob, not its edge. In a client 216 wide the line is 200 long, so 25 of
// 0..100 lies at 8 + 50 = 58. An empty range counts as 1 to avoid dividing by 0.
int CSlider::GetPlace(int position) const {
    const int range = std::max(1, m_largest - m_smallest);
    return kKnob / 2 + MulDiv(position - m_smallest, GetLength(), range);
}

RECT CSlider::GetKnob() const {
    const RECT client = GetClient();
    const int along = GetPlace(m_position) - kKnob / 2;
    const int across = ((IsVertical() ? client.right : client.bottom) - kKnob) / 2;
    return IsVertical() ? RECT{across, along, across + kKnob, along + kKnob}
                        : RECT{along, across, along + kKnob, across + kKnob};
}

int CSlider::GetPositionAt(POINT point) const {
    const int along = (IsVertical() ? point.y : point.x) - kKnob / 2;
    // The reverse of GetPlace: 58 is 50 along the line and gives 25 again. Points beyond the ends
    // count as the ends, so a drag may leave the window.
    return m_smallest + MulDiv(std::clamp(along, 0, GetLength()), m_largest - m_smallest, GetLength());
}

// True means that the key was used. Steps past an end need no check here, since SetPosition clamps
// them.
bool CSlider::OnKey(UINT key) {
    switch (key) {
        case VK_LEFT:
        case VK_UP:
            MoveTo(m_position - m_line, TB_LINEUP);
            return true;
        case VK_RIGHT:
        case VK_DOWN:
            MoveTo(m_position + m_line, TB_LINEDOWN);
            return true;
        case VK_PRIOR:
            MoveTo(m_position - m_page, TB_PAGEUP);
            return true;
        case VK_NEXT:
            MoveTo(m_position + m_page, TB_PAGEDOWN);
            return true;
        case VK_HOME:
            MoveTo(m_smallest, TB_TOP);
            return true;
        case VK_END:
            MoveTo(m_largest, TB_BOTTOM);
            return true;
        default:
            return false;
    }
}

void CSlider::SetPosition(int position) {
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp
    // doesn't allow.
    m_position = std::clamp(position, m_smallest, std::max(m_smallest, m_largest));
    Invalidate();
}

// The parent is told even if the position didn't change, as at an end of the range. It gets the
// clamped position, and only with the two thumb codes; for the others it asks with TBM_GETPOS. The
// same goes for ranges that don't fit the 16 bits in wParam. Nothing of the slider is touched
// after the call, because the parent may have destroyed it.
void CSlider::MoveTo(int position, int code) {
    SetPosition(position);
    const unsigned told =
        code == TB_THUMBTRACK || code == TB_THUMBPOSITION ? static_cast<unsigned>(m_position) : 0;
    SendMessageW(GetParent(m_window), IsVertical() ? WM_VSCROLL : WM_HSCROLL,
                 MAKEWPARAM(static_cast<unsigned>(code), told), reinterpret_cast<LPARAM>(m_window));
}

void CSlider::Paint(HDC dc, const RECT& client) {
    const bool enabled = IsWindowEnabled(m_window) != 0, vertical = IsVertical();
    FillRect(dc, &client, AskColours(dc, WM_CTLCOLORSTATIC));
    const RECT knob = GetKnob();
    const int middle = vertical ? client.right / 2 : client.bottom / 2, place = GetPlace(m_position);
    const int start = kKnob / 2, end = start + GetLength();
    const auto bar = [&](int from, int to, COLORREF colour) {
        const int near = middle - kTrack / 2, far = near + kTrack;
        look::RoundBox(dc, vertical ? RECT{near, from, far, to} : RECT{from, near, to, far}, colour, CLR_NONE,
                       kTrack / 2);
    };
    bar(start, end, look::kBorder);
    // Drawn over the full line, so the part up to the knob's centre shows the value in colour.
    bar(start, place, enabled ? look::kAccent : look::kTextOff);
    // No ticks are drawn until TBM_SETTICFREQ sets a step. A step of 0 or less must not reach the
    // loop, which would never end.
    if (m_tickStep > 0 && !HasStyle(TBS_NOTICKS)) {
        const int edge = (vertical ? knob.right : knob.bottom) + 2;
        for (int tick = m_smallest; tick <= m_largest; tick += m_tickStep) {
            if (vertical) {
                // Ticks use GetPlace too, so the knob's centre stands exactly at a tick when the
                // position is on one.
                look::HorizontalLine(dc, edge, edge + kTickLength, GetPlace(tick), look::kBorder);
            } else {
                look::VerticalLine(dc, GetPlace(tick), edge, edge + kTickLength, look::kBorder);
            }
        }
    }
    look::RoundBox(dc, knob,
                   !enabled    ? look::kFace
                   : m_dragged ? look::kPressed
                   : IsHot()   ? look::kHot
                               : look::kSurface,
                   enabled ? look::kAccent : look::kTextOff, kKnob / 2);
    if (ShowsFocusMark()) {
        look::FocusRing(dc, client);
    }
}

}  // namespace

void RegisterSlider() {
    CControlWindow::Register<CSlider>(TRACKBAR_CLASSW);
}
