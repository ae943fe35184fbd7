/*
 * Turns drags on a thin child window into positions for its parent. A press stores the grip and
 * captures the mouse, moves under that capture report the new left edge through m_moved, and the
 * release ends it. Nothing here moves the bar itself; that is left to the receiver of the
 * callback.
 */
#include "frame/SplitterBar.h"

#include "platform/gdi/Gdi.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"

bool CSplitterBar::Create(HWND parent, std::function<void(int)> moved) {
    m_moved = std::move(moved);
    return MakeWindow(L"SplitterBar", 0, 0, "", WS_CHILD | WS_VISIBLE, RECT{}, parent);
}

LRESULT CSplitterBar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_SETCURSOR:
            SetCursor(LoadCursorW(nullptr, IDC_SIZEWE));
            return TRUE;
        case WM_LBUTTONDOWN:
            m_grip = GET_X_LPARAM(lParam);
            SetCapture(m_window);
            return 0;
        case WM_MOUSEMOVE:
            if (GetCapture() == m_window) {
                // Taking off the grip keeps the bar from jumping to the pointer: gripped at 3 with
                // the pointer now at 10, the edge goes to 7.
                POINT point{GET_X_LPARAM(lParam) - m_grip, 0};
                MapWindowPoints(m_window, GetParent(m_window), &point, 1);
                m_moved(point.x);
            }
            return 0;
        case WM_LBUTTONUP:
            ReleaseCapture();
            return 0;
        case WM_ERASEBKGND:
            return 1;
        case WM_PAINT: {
            PAINTSTRUCT paint;
            const HDC dc = BeginPaint(m_window, &paint);
            RECT client;
            GetClientRect(m_window, &client);
            FillRect(dc, &client, GetSysColorBrush(COLOR_3DFACE));
            look::VerticalLine(dc, 0, client.top, client.bottom, look::kDivider);
            EndPaint(m_window, &paint);
            return 0;
        }
        default:
            return CallDefault(message, wParam, lParam);
    }
}
