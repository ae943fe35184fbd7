#include "panes/SidePane.h"

#include <algorithm>

#include "core/FrameMessages.h"
#include "core/ResourceIds.h"
#include "core/WindowObject.h"
#include "libs/foundation/ResourceLibrary.h"
#include "panes/ModelTree.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/Look.h"

namespace {

constexpr int kTitleHeight = 30, kTitleLeft = 10, kFoldWidth = 30;  // of the button, and of a folded pane

class CSidePane final : public CWindowObject {
public:
    bool Create(HWND frame) {
        return MakeWindow(L"SidePane", 0, 0, LoadTextResource(IDS_PANE_MODEL), WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | WS_CLIPSIBLINGS, RECT{}, frame);
    }

private:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override {
        switch (message) {
            case WM_CREATE:
                m_tree.Create(m_window);
                return 0;
            case WM_SIZE:
                MoveWindow(m_tree.GetTreeWindow(), 0, kTitleHeight, LOWORD(lParam), std::max(HIWORD(lParam) - kTitleHeight, 0), TRUE);
                ShowWindow(m_tree.GetTreeWindow(), LOWORD(lParam) > kFoldWidth ? SW_SHOWNA : SW_HIDE);
                InvalidateRect(m_window, nullptr, FALSE);
                return 0;
            case WM_LBUTTONUP: {
                RECT client;
                GetClientRect(m_window, &client);
                if (GET_X_LPARAM(lParam) >= client.right - kFoldWidth && GET_Y_LPARAM(lParam) < kTitleHeight)
                    SendMessageW(GetParent(m_window), FRM_TOGGLE_SIDE_PANE, 0, 0);
                return 0;
            }
            case WM_NOTIFY:
                return m_tree.OnNotify(reinterpret_cast<NMHDR*>(lParam));
            case WM_ERASEBKGND:
                return 1;
            case WM_PAINT:
                PaintTitle();
                return 0;
            case WM_SETFOCUS:
                SetFocus(m_tree.GetTreeWindow());
                return 0;
            default:
                return CallDefault(message, wParam, lParam);
        }
    }
    void OnWindowGone() override { delete this; }

    void PaintTitle() {
        PAINTSTRUCT paint;
        const HDC dc = BeginPaint(m_window, &paint);
        RECT title;
        GetClientRect(m_window, &title);
        FillRect(dc, &title, GetSysColorBrush(COLOR_3DFACE));
        title.bottom = kTitleHeight;
        const bool isFolded = title.right <= kFoldWidth;
        look::Glyph(dc, {title.right - kFoldWidth, 0, title.right, kTitleHeight}, isFolded ? look::EGlyph::ChevronRight : look::EGlyph::ChevronLeft,
                    look::kTextSoft);
        look::HorizontalLine(dc, title.left, title.right, kTitleHeight - 1, look::kDivider);
        SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
        SetBkMode(dc, TRANSPARENT);
        SetTextColor(dc, look::kTextSoft);
        wchar_t text[64];
        const int length = GetWindowTextW(m_window, text, 64);
        title.left += kTitleLeft;
        title.right -= kFoldWidth;
        DrawTextW(dc, text, length, &title, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
        EndPaint(m_window, &paint);
    }

    CModelTree m_tree;
};

}  // namespace

HWND MakeSidePane(HWND frame) {
    auto* const pane = new CSidePane;
    if (!pane->Create(frame)) {
        delete pane;
        return nullptr;
    }
    return pane->GetWindow();
}
