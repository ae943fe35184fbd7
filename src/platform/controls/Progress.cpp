/*
 * Shows progress as a rail that fills up, or as a block running to and fro when no amount is
 * known. Messages change the range, the position or the marquee state, and Paint draws from those
 * fields alone. Limits are kept in order and the position between them, because changes to either
 * pass through SetRange or SetPosition. GetFilled turns the position into pixels for painting and
 * also decides whether a new position is worth a repaint.
 */
#include "platform/controls/Progress.h"

#include <algorithm>

#include "platform/controls/BarControls.h"
#include "platform/controls/ControlWindow.h"
#include "platform/gdi/Look.h"

namespace {

constexpr UINT_PTR kTimer = 1;
constexpr int kMarqueeStep = 25, kMarqueeRounds = 60;  // milliseconds, steps for one way

class CProgress : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override {
        // Read before anything changes, since several messages answer with the position that they
        // replace.
        const int before = m_position;
        switch (message) {
            case PBM_SETRANGE: {
                const LRESULT old = MAKELPARAM(static_cast<unsigned>(m_least), static_cast<unsigned>(m_most));
                SetRange(LOWORD(static_cast<uintptr_t>(lParam)), HIWORD(static_cast<uintptr_t>(lParam)));
                return old;
            }
            case PBM_SETRANGE32:
                SetRange(static_cast<int>(wParam), static_cast<int>(lParam));
                return 0;
            case PBM_SETPOS:
                SetPosition(static_cast<int>(wParam));
                return before;
            case PBM_DELTAPOS:
                SetPosition(m_position + static_cast<int>(wParam));
                return before;
            case PBM_SETSTEP:
                return std::exchange(m_step, static_cast<int>(wParam));
            case PBM_STEPIT:
                // A step beyond the end starts again at the lower limit and drops the surplus:
                // with 0 to 100 and a step of 10, 90 goes to 100, but 95 goes to 0.
                SetPosition(m_position + m_step > m_most ? m_least : m_position + m_step);
                return before;
            case PBM_GETPOS:
                return m_position;
            case PBM_SETMARQUEE:
                m_isMarquee = wParam != 0;
                m_isMarquee ? static_cast<void>(SetTimer(m_window, kTimer, lParam ? static_cast<UINT>(lParam) : kMarqueeStep, nullptr))
                            : static_cast<void>(KillTimer(m_window, kTimer));
                Invalidate();
                return TRUE;
            case WM_TIMER:
                // The phase runs from 0 to 119 and starts over: 60 steps there and 60 back, 3
                // seconds in all at 25 milliseconds a step.
                m_phase = (m_phase + 1) % (2 * kMarqueeRounds);
                Invalidate();
                return 0;
            default:
                return CControlWindow::OnMessage(message, wParam, lParam);
        }
    }

    void SetRange(int least, int most) {
        m_least = least;
        // std::clamp in SetPosition needs limits in order, so a range of 50 to 20 becomes 50 to
        // 50.
        m_most = std::max(least, most);
        SetPosition(m_position);
        // SetPosition compares two lengths that both use the new limits, so it can miss what the
        // new range alone has changed.
        Invalidate();
    }
    // Painted only when it can be seen.
    void SetPosition(int position) {
        const RECT client = GetClient();
        const int before = GetFilled(client);
        m_position = std::clamp(position, m_least, m_most);
        if (GetFilled(client) != before)
            Invalidate();
    }
    int GetFilled(const RECT& client) const {
        // 64 bits, because the range of two int limits, and the product below, can exceed an int.
        const int64_t length = HasStyle(PBS_VERTICAL) ? client.bottom : client.right, range = static_cast<int64_t>(m_most) - m_least;
        return range > 0 ? static_cast<int>(length * (static_cast<int64_t>(m_position) - m_least) / range) : 0;
    }

    void Paint(HDC dc, const RECT& client) override {
        const HBRUSH face = CreateSolidBrush(look::kFace);
        FillRect(dc, &client, face);
        DeleteObject(face);
        const bool isVertical = HasStyle(PBS_VERTICAL);
        // A slim rail in the middle, however high the control is.
        RECT rail = client;
        const int thickness = std::min(8, isVertical ? client.right : client.bottom);
        if (isVertical) {
            rail.left = (client.right - thickness) / 2;
            rail.right = rail.left + thickness;
        } else {
            rail.top = (client.bottom - thickness) / 2;
            rail.bottom = rail.top + thickness;
        }
        look::RoundBox(dc, rail, look::kDivider, CLR_INVALID, thickness / 2);
        RECT filled = rail;
        if (m_isMarquee) {
            // The second half of the phases counts back down: phase 90 gives 30. In a client 200
            // wide the room is 150, so the block then reaches from 75 to 125.
            const int room = client.right * 3 / 4, at = m_phase < kMarqueeRounds ? m_phase : 2 * kMarqueeRounds - m_phase;
            filled.left = room * at / kMarqueeRounds;
            filled.right = filled.left + client.right - room;
        } else if (isVertical) {
            // A vertical bar fills from the bottom up.
            filled.top = filled.bottom - GetFilled(client);
        } else {
            filled.right = filled.left + GetFilled(client);
        }
        if (filled.right > filled.left && filled.bottom > filled.top)
            look::RoundBox(dc, filled, look::kAccent, CLR_INVALID, thickness / 2);
    }

    int m_least = 0, m_most = 100, m_position = 0, m_step = 10, m_phase = 0;
    bool m_isMarquee = false;
};

}  // namespace

void RegisterProgress() {
    CControlWindow::Register<CProgress>(PROGRESS_CLASSW);
}
