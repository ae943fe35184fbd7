/*
 * Opens a popup list beside a field and reports to a listener what the mouse does in it. Open
 * works out a place on the screen and creates the window; WM_CREATE then takes items, font and
 * choice from the SOpening before the window shows. The choice follows the pointer or SetChoice,
 * and Paint draws the rows in view. A release on a row goes to OnListChosen, a press outside or a
 * lost capture to OnListDismissed.
 */
#include "platform/controls/DropList.h"

#include <algorithm>

#include "platform/controls/DialogControls.h"
#include "platform/controls/ListParts.h"
#include "platform/display/Display.h"
#include "platform/gdi/Look.h"

namespace {

constexpr LPCWSTR kClass = L"ComboLBox";
constexpr int kMostRows = 12, kBorder = 1;

// Below the field, or above it where there is more room.
RECT FindPlace(const RECT& field, int rows) {
    // With 200 pixels wanted, 150 below and 400 above, the list opens upwards at full height. With
    // only 100 above it stays below and shrinks to 150, and the other rows are reached by
    // scrolling.
    const RECT work = GetDesktopWorkArea();
    const int below = work.bottom - field.bottom, above = field.top - work.top;
    const int wanted = std::clamp(rows, 1, kMostRows) * look::kRowHeight + 2 * kBorder;
    const bool opensUp = wanted > below && above > below;
    const int height = std::min(wanted, opensUp ? above : below);
    const int top = opensUp ? field.top - height : field.bottom;
    return {field.left, top, field.right, top + height};
}

}  // namespace

CDropList* CDropList::Open(const SOpening& opening) {
    const RECT place = FindPlace(opening.place, opening.items->GetCount());
    // WM_CREATE arrives inside CreateWindowExW, so both structures may live on the stack. The
    // handler writes the object's address to list, which stays null if it never runs.
    SCreation creation = {&opening, nullptr};
    CreateWindowExW(WS_EX_TOOLWINDOW | WS_EX_TOPMOST, kClass, L"", WS_POPUP | WS_BORDER | WS_CLIPSIBLINGS,
                    place.left, place.top, place.right - place.left, place.bottom - place.top, opening.field,
                    nullptr, nullptr, &creation);
    return creation.list;
}

void CDropList::Close() {
    // The listener goes first: giving up the capture sends WM_CAPTURECHANGED, which would
    // otherwise report a dismissal while the list is closing already.
    m_listener = nullptr;
    if (GetCapture() == m_window) {
        ReleaseCapture();
    }
    DestroyWindow(m_window);
}

int CDropList::GetPageSize() const {
    // One row less than fits, so that a row of the old page stays in view, but at least one, or
    // paging would stand still.
    return std::max<int>(1, GetClient().bottom / look::kRowHeight - 1);
}

void CDropList::SetChoice(int choice) {
    m_choice = choice;
    if (choice >= 0) {
        ShowRange(0, 0, choice * look::kRowHeight, (choice + 1) * look::kRowHeight);
    }
    Invalidate();
}

int CDropList::FindRow(POINT point) const {
    const int row = FindRowAt(point);
    return m_items->Exists(row) ? row : -1;
}

LRESULT CDropList::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_CREATE: {
            const auto& data = *reinterpret_cast<const CREATESTRUCTW*>(lParam);
            auto& creation = *static_cast<SCreation*>(data.lpCreateParams);
            const SOpening& opening = *creation.opening;
            creation.list = this;
            m_items = opening.items;
            m_listener = opening.listener;
            m_holdsMouse = opening.holdsMouse;
            SendMessageW(m_window, WM_SETFONT, reinterpret_cast<WPARAM>(opening.font), 0);
            OnContentChanged();
            SetChoice(opening.choice);
            ShowWindow(m_window, SW_SHOWNA);
            if (m_holdsMouse) {
                SetCapture(m_window);
            }
            return 0;
        }
        case WM_MOUSEACTIVATE:
            return MA_NOACTIVATE;
        case WM_MOUSEMOVE:
            if (const int row = FindRow(point); row >= 0 && row != m_choice) {
                m_choice = row;
                Invalidate();
            }
            return 0;
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
            OnPress(point);
            return 0;
        case WM_LBUTTONUP:
            if (const int row = FindRow(point); row >= 0 && m_listener) {
                m_listener->OnListChosen(row);
            }
            return 0;
        case WM_CAPTURECHANGED:
            if (m_holdsMouse && m_listener && !m_scrolling) {
                m_listener->OnListDismissed();
            }
            return 0;
        default:
            return CScrolledWindow::OnMessage(message, wParam, lParam);
    }
}

// With the mouse held, a press on the scroll bar arrives like one in the client area.
void CDropList::OnPress(POINT point) {
    const RECT client = GetClient();
    if (PtInRect(&client, point)) {
        return;
    }
    RECT window;
    GetWindowRect(m_window, &window);
    POINT screen = point;
    ClientToScreen(m_window, &screen);
    if (PtInRect(&window, screen)) {
        // The scroll bar takes the capture while it is dragged, and m_scrolling keeps
        // WM_CAPTURECHANGED from dismissing the list meanwhile. Afterwards the capture is taken
        // back, or clicks elsewhere would go unheard.
        m_scrolling = true;
        SendMessageW(m_window, WM_NCLBUTTONDOWN, HTVSCROLL,
                     MAKELPARAM(static_cast<unsigned>(screen.x), static_cast<unsigned>(screen.y)));
        if (IsAlive()) {
            m_scrolling = false;
            SetCapture(m_holdsMouse ? m_window : nullptr);
        }
    } else if (m_listener) {
        m_listener->OnListDismissed();
    }
}

void CDropList::Paint(HDC dc, const RECT& client) {
    look::RoundBox(dc, client, look::kSurface, CLR_NONE, 0);
    CSelectedObject font(dc, GetFont());
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, look::kText);
    // Starts with the first row in view; when that row is partly scrolled out, its top is
    // negative.
    for (int i = GetScroll().y / look::kRowHeight; m_items->Exists(i); ++i) {
        const LONG top = i * look::kRowHeight - GetScroll().y;
        if (top >= client.bottom) {
            break;
        }
        DrawTextRow(dc, {0, top, client.right, top + look::kRowHeight}, m_items->GetText(i),
                    {i == m_choice, false, true});
    }
}

void RegisterDropList() {
    CControlWindow::Register<CDropList>(kClass);
}
