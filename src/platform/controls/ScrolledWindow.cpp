/*
 * Keeps a scroll offset in pixels for a derived class that measures and paints its content. Bar
 * messages, the wheel and ShowRange lead to ScrollTo, and UpdateBars then puts the offset in
 * bounds and sets both bars. The content size is stored in OnContentChanged, so a derived class
 * has to call that after a change or the bounds stay those of the old content.
 */
#include "platform/controls/ScrolledWindow.h"

#include <algorithm>

#include "platform/controls/ScrollSteps.h"
#include "platform/dialogs/Dialogs.h"

LRESULT CScrolledWindow::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS | DLGC_WANTCHARS;
        case WM_SIZE:
            UpdateBars();
            Invalidate();
            return 0;
        case WM_VSCROLL:
            OnScroll(SB_VERT, LOWORD(wParam));
            return 0;
        case WM_HSCROLL:
            OnScroll(SB_HORZ, LOWORD(wParam));
            return 0;
        case WM_MOUSEWHEEL: {
            const bool across = GetKeyState(VK_SHIFT) < 0;
            if (across ? m_content.cx <= GetView().cx : m_content.cy <= GetView().cy) {
                break;  // the parent may have something to scroll
            }
            const int way = TakeWheelSteps(&m_wheelRest, GET_WHEEL_DELTA_WPARAM(wParam)) * GetRowHeight();
            // A turn away from the user is positive and moves towards the start, so it is
            // subtracted.
            ScrollTo(m_scroll.x - (across ? way : 0), m_scroll.y - (across ? 0 : way));
            return 0;
        }
        case WM_MOUSEMOVE: {
            const LRESULT result = CControlWindow::OnMessage(message, wParam, lParam);
            SetHotRow(FindRowAt({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)}));
            return result;
        }
        case WM_MOUSELEAVE:
            SetHotRow(-1);
            break;
        case WM_SETREDRAW:
            // Set before OnContentChanged, which returns at once while drawing is off and catches
            // up on all changes when it comes back on.
            m_redraw = wParam != 0;
            CControlWindow::OnMessage(message, wParam, lParam);
            OnContentChanged();
            return 0;
        default:
            break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

SIZE CScrolledWindow::GetView() const {
    const RECT client = GetClient();
    return {client.right, std::max<LONG>(0, client.bottom - GetHeadHeight())};
}

int CScrolledWindow::FindRowAt(POINT point) const {
    RECT view = GetClient();
    view.top += GetHeadHeight();
    // With a head of 20, rows of 24 and a scroll of 30, y = 50 lies 60 into the content, in row 2.
    // GetRowRect places that row at 38 to 62.
    return PtInRect(&view, point) ? (point.y - view.top + m_scroll.y) / GetRowHeight() : -1;
}

RECT CScrolledWindow::GetRowRect(int row) const {
    const LONG top = GetHeadHeight() + row * GetRowHeight() - m_scroll.y;
    return {0, top, GetClient().right, top + GetRowHeight()};
}

void CScrolledWindow::InvalidateRow(int row) const {
    if (row >= 0) {
        Invalidate(GetRowRect(row));
    }
}

void CScrolledWindow::SetHotRow(int row) {
    if (row != m_hotRow) {
        InvalidateRow(std::exchange(m_hotRow, row));
        InvalidateRow(row);
    }
}

void CScrolledWindow::OnContentChanged() {
    if (m_redraw) {
        m_content = GetContentSize();
        UpdateBars();
        Invalidate();
    }
}

// One bar takes room from the other direction, so the sizes are looked at until nothing changes any more.
void CScrolledWindow::UpdateBars() {
    // Showing or hiding a bar resizes the client area and sends WM_SIZE from within SetBar, which
    // would enter here again.
    if (m_updating) {
        return;
    }
    m_updating = true;
    // Say bars are 17 thick, the view is 200 by 100 and the content 195 by 110. The first round
    // adds the vertical bar, the narrower view then needs the horizontal one, and the third round
    // clamps against the final 183 by 83. The limit keeps bars that toggle each other from looping
    // forever.
    for (int round = 0; round < 3; ++round) {
        const SIZE view = GetView();
        m_scroll.x = std::clamp<LONG>(m_scroll.x, 0, std::max<LONG>(0, m_content.cx - view.cx));
        m_scroll.y = std::clamp<LONG>(m_scroll.y, 0, std::max<LONG>(0, m_content.cy - view.cy));
        SetBar(m_window, SB_VERT, m_content.cy, view.cy, m_scroll.y);
        SetBar(m_window, SB_HORZ, m_content.cx, view.cx, m_scroll.x);
        const SIZE now = GetView();
        if (now.cx == view.cx && now.cy == view.cy) {
            break;
        }
    }
    m_updating = false;
}

void CScrolledWindow::ScrollTo(int x, int y) {
    const POINT old = m_scroll;
    m_scroll = {x, y};
    UpdateBars();
    // Compared after UpdateBars has clamped, so scrolling on at either end draws nothing.
    if (m_scroll.x != old.x || m_scroll.y != old.y) {
        Invalidate();
    }
}

void CScrolledWindow::ShowRange(int left, int right, int top, int bottom) {
    const SIZE view = GetView();
    const auto shift = [](int scroll, int size, int from, int to) {
        // With a view of 100, the range 120 to 144 moves a scroll of 0 to 44 and one of 200 to
        // 120, and leaves 100 alone. If the range is larger than the view, its start wins.
        return std::min<int>(std::max<int>(scroll, to - size), from);
    };
    ScrollTo(shift(m_scroll.x, view.cx, left, right), shift(m_scroll.y, view.cy, top, bottom));
}

void CScrolledWindow::OnScroll(int bar, UINT code) {
    const int target = GetScrollTarget(m_window, bar, code, GetRowHeight());
    ScrollTo(bar == SB_HORZ ? target : m_scroll.x, bar == SB_VERT ? target : m_scroll.y);
}
