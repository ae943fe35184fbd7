/*
 * Lays out, draws and drives a strip of tabs along any side of the control. Changes to the tabs or
 * their measures call Relayout, which merely marks the layout as stale; EnsureLayout rebuilds the
 * rectangles before they are next read, so many changes in a row cost one pass. All geometry is
 * computed as a horizontal row, and Turn swaps the axes where window coordinates come in or go
 * out. Stored rectangles already include the scroll offset. Selection passes through Select, which
 * asks and tells the parent when a person made the choice and stays silent for TCM_SETCURSEL.
 */
#include "platform/controls/Tab.h"

#include <algorithm>
#include <vector>

#include "platform/controls/BarControls.h"
#include "platform/controls/ControlText.h"
#include "platform/controls/ControlWindow.h"
#include "platform/controls/ToolTip.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"

namespace {

// kHeight is the thickness of a row, kColumn that of a column. kArrows covers both scroll arrows
// together, 18 for each.
constexpr int kHeight = 26, kColumn = 28, kArrows = 36, kImageGap = 5;

struct CTab {
    std::wstring text;
    int image = -1;
    LPARAM data = 0;
    bool isMarked = false;
    // Valid only after EnsureLayout, and already shifted by the scrolling, so left can be
    // negative.
    RECT rect{};  // lengths run along the row, also in a column
};

// A column is a row on its side, as with other bars.
class CTabControl : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;
    void OnFontChanged() override { Relayout(); }
    // Once the pointer has left, no further mouse move would clear the highlighted tab.
    void OnHotChanged() override {
        if (!IsHot())
            SetHot(-1);
    }
    bool OnKey(UINT key) override;

    bool IsVertical() const { return HasStyle(TCS_VERTICAL); }
    bool IsAtEnd() const { return HasStyle(TCS_BOTTOM); }  // below or at the right
    // Swapping the axes is its own inverse, so the same call leads into row coordinates and back:
    // {0, 10, 26, 60} becomes {10, 0, 60, 26} and returns with a second call.
    RECT Turn(const RECT& rect) const { return IsVertical() ? RECT{rect.top, rect.left, rect.bottom, rect.right} : rect; }
    POINT Turn(POINT point) const { return IsVertical() ? POINT{point.y, point.x} : point; }
    // A height from TCM_SETITEMSIZE wins over the defaults; 0 means none was set.
    int GetThickness() const { return m_fixedHeight > 0 ? m_fixedHeight : IsVertical() ? kColumn : kHeight; }

    void Relayout() {
        m_isLaidOut = false;
        Invalidate();
    }
    void EnsureLayout();
    void Show(int index);
    int FindAt(POINT point, UINT* flags = nullptr);
    void SetHot(int index);
    void Select(int index, bool byPerson);
    void Take(const TCITEMW& item, CTab* tab) const;
    RECT GetArrow(bool isForward) const;
    void UpdateTips();
    void PaintTab(HDC dc, const CTab& tab, int index);
    void PaintSideways(HDC dc, const CTab& tab, const RECT& rect, COLORREF colour, bool isBold);

    std::vector<CTab> m_tabs;
    HIMAGELIST m_images = nullptr;
    HWND m_tips = nullptr;
    // How many tools the tip was last told of, so that UpdateTips can remove those beyond the
    // present tabs.
    size_t m_tipCount = 0;
    // m_selected and m_hot are indices, -1 for none, and have to follow insertions and deletions.
    // m_offset is the scrolled distance in pixels, m_length the length of the row before
    // scrolling.
    int m_selected = -1, m_hot = -1, m_offset = 0, m_length = 0;
    // A fixed width of 0 lets text and image decide; m_least is then the lower limit.
    int m_fixedWidth = 0, m_fixedHeight = 0, m_least = 40, m_padding = 10, m_rows = 1;
    bool m_isLaidOut = false;
};

void CTabControl::EnsureLayout() {
    if (m_isLaidOut)
        return;
    // Set before the work, so that a call that comes back in while the tips are updated returns at
    // once.
    m_isLaidOut = true;
    const RECT client = Turn(GetClient());
    const int thickness = GetThickness();
    int x = 0, row = 0;
    for (CTab& tab : m_tabs) {
        int width = m_fixedWidth;
        // A text of 50 with an image of 16 and a padding of 10 gives 50 + 16 + 5 + 20 = 91. A text
        // of 8 alone gives 28 and is raised to the least width, 40 by default.
        if (width <= 0) {
            int image = 0, other = 0;
            if (m_images && tab.image >= 0)
                ImageList_GetIconSize(m_images, &image, &other);
            width = std::max(m_least, GetTextWidth(tab.text) + image + (image && !tab.text.empty() ? kImageGap : 0) + 2 * m_padding);
        }
        // In a client length of 200, the third of three tabs 90 wide would end at 270 and so
        // starts row 1. The test x > 0 keeps a tab that is wider than the control from leaving an
        // empty row before it.
        if (HasStyle(TCS_MULTILINE) && x > 0 && x + width > client.right) {
            x = 0;
            ++row;
        }
        tab.rect = {x, row * thickness, x + width, (row + 1) * thickness};
        x += width;
        // Several rows count as exactly filling the client, which switches off arrows and
        // scrolling.
        m_length = row ? client.right : x;
    }
    m_rows = row + 1;
    // The loop did not run, so the length of earlier tabs would remain.
    if (m_tabs.empty())
        m_length = 0;
    // Rows at the end of the window lie there, whatever its size.
    if (IsAtEnd()) {
        // Two rows of 26 in a client area 200 high move down by 200 - 52 = 148.
        const int shift = client.bottom - m_rows * thickness;
        for (CTab& tab : m_tabs)
            OffsetRect(&tab.rect, 0, shift);
    }
    // The arrows take their room only when the row does not fit. With a length of 500 in a client
    // of 300, room is 264 and the offset can reach 236. Callers may therefore add to m_offset
    // freely, as the clamp here corrects it. The inner max keeps the upper bound from falling
    // below 0, which std::clamp does not allow.
    const int room = client.right - (m_length > client.right ? kArrows : 0);
    m_offset = std::clamp(m_offset, 0, std::max(0, m_length - room));
    for (CTab& tab : m_tabs)
        OffsetRect(&tab.rect, -m_offset, 0);
    // Last, because the tips take over the final, scrolled rectangles.
    UpdateTips();
}

void CTabControl::UpdateTips() {
    if (!HasStyle(TCS_TOOLTIPS))
        return;
    if (!m_tips)
        m_tips = CreateWindowExW(WS_EX_TOPMOST, TOOLTIPS_CLASSW, L"", WS_POPUP, 0, 0, 0, 0, m_window, nullptr, nullptr, nullptr);
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        TOOLINFOW tool{};
        tool.cbSize = sizeof tool;
        tool.uFlags = TTF_SUBCLASS;
        tool.hwnd = m_window;
        tool.uId = i;
        tool.rect = Turn(m_tabs[i].rect);
        // The tip asks this window for the text by WM_NOTIFY, and OnMessage passes the question to
        // the parent.
        tool.lpszText = LPSTR_TEXTCALLBACKW;
        SendMessageW(m_tips, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    }
    // Nobody is asked about tabs that have gone.
    for (size_t i = m_tabs.size(); i < m_tipCount; ++i) {
        TOOLINFOW tool{};
        tool.hwnd = m_window;
        tool.uId = i;
        SendMessageW(m_tips, TTM_DELTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    }
    m_tipCount = m_tabs.size();
}

// Scrolls until all of a tab is seen.
void CTabControl::Show(int index) {
    EnsureLayout();
    // Keeps the arrows' share free, so that the tab does not end up beneath them. Adding kArrows
    // again in the test below gives the full client length.
    const int room = Turn(GetClient()).right - kArrows;
    if (index < 0 || m_length <= room + kArrows || HasStyle(TCS_MULTILINE))
        return;
    const RECT& rect = m_tabs[static_cast<size_t>(index)].rect;
    // The rectangle is already scrolled, so its overhang is the distance still to go: with room
    // 264, a tab from 250 to 330 needs 66 more. A tab cut off at the left is aligned to the left
    // first.
    const int step = rect.left < 0 ? rect.left : rect.right > room ? rect.right - room : 0;
    if (step) {
        m_offset += step;
        Relayout();
    }
}

// Takes a point in window coordinates and turns it itself. It knows nothing of the arrows, so a
// tab that runs beneath them is still found there.
int CTabControl::FindAt(POINT point, UINT* flags) {
    EnsureLayout();
    point = Turn(point);
    for (size_t i = 0; i < m_tabs.size(); ++i)
        if (PtInRect(&m_tabs[i].rect, point)) {
            if (flags)
                *flags = TCHT_ONITEMLABEL;
            return static_cast<int>(i);
        }
    if (flags)
        *flags = TCHT_NOWHERE;
    return -1;
}

void CTabControl::SetHot(int index) {
    // Mouse moves arrive in great number; only a change of tab is worth a repaint.
    if (index == m_hot)
        return;
    m_hot = index;
    Invalidate();
}

// An index of -1 clears the selection; one beyond the last tab, or the present one, does nothing.
// With byPerson the parent is asked before and told after, and a nonzero answer to TCN_SELCHANGING
// stops the change.
void CTabControl::Select(int index, bool byPerson) {
    if (index == m_selected || index >= static_cast<int>(m_tabs.size()))
        return;
    // The parent may destroy the control while it handles the question, so IsAlive is tested
    // before any member is touched.
    if (byPerson && (TellNotify(TCN_SELCHANGING) || !IsAlive()))
        return;
    // Set before TCN_SELCHANGE, so that a parent asking for TCM_GETCURSEL in its handler gets the
    // new tab. That notification stands last because the control may not outlive it.
    m_selected = index;
    Show(index);
    Invalidate();
    if (byPerson)
        TellNotify(TCN_SELCHANGE);
}

// Copies just the fields named in the mask, so TCM_SETITEMW can change the image and leave the
// text alone. A null text counts as empty.
void CTabControl::Take(const TCITEMW& item, CTab* tab) const {
    if (item.mask & TCIF_TEXT)
        tab->text = item.pszText ? item.pszText : L"";
    if (item.mask & TCIF_IMAGE)
        tab->image = item.iImage;
    if (item.mask & TCIF_PARAM)
        tab->data = item.lParam;
}

// In row coordinates, so callers turn it for painting. In a client length of 300, the back arrow
// runs from 264 to 282 and the forward one from 282 to 300.
RECT CTabControl::GetArrow(bool isForward) const {
    const RECT client = Turn(GetClient());
    const int top = IsAtEnd() ? client.bottom - GetThickness() : 0;
    const int left = client.right - (isForward ? kArrows / 2 : kArrows);
    return {left, top, left + kArrows / 2, top + GetThickness()};
}

bool CTabControl::OnKey(UINT key) {
    const int step = key == VK_LEFT || key == VK_UP ? -1 : key == VK_RIGHT || key == VK_DOWN ? 1 : 0;
    if (!step || m_tabs.empty())
        return false;
    // The clamp stops at both ends, where Select finds the same index and does nothing, yet the
    // key counts as used. With nothing selected, either direction leads to tab 0.
    Select(std::clamp(m_selected + step, 0, static_cast<int>(m_tabs.size()) - 1), true);
    return true;
}

LRESULT CTabControl::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // These three readings of the parameters are made for all messages but mean something only
    // where the message carries such a value. An index of -1 becomes a huge WPARAM and so is no
    // tab.
    const bool isTab = wParam < m_tabs.size();
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    auto* const item = reinterpret_cast<TCITEMW*>(lParam);
    switch (message) {
        case WM_GETDLGCODE:
            // Without this a dialog would use the arrow keys to move the focus, and OnKey would
            // not see them.
            return DLGC_WANTARROWS;
        case WM_SIZE:
            Relayout();
            return 0;
        case WM_MOUSEMOVE:
            SetHot(FindAt(point));
            break;
        case WM_LBUTTONDOWN: {
            const POINT turned = Turn(point);
            // Arrows are tried before tabs, because the tabs run on beneath them.
            if (m_length > Turn(GetClient()).right)
                for (const bool isForward : {false, true}) {
                    const RECT arrow = GetArrow(isForward);
                    if (PtInRect(&arrow, turned)) {
                        // May overshoot either end; the next layout clamps it.
                        m_offset += isForward ? 80 : -80;
                        Relayout();
                        return 0;
                    }
                }
            const int index = FindAt(point);
            if (index < 0)
                return 0;
            if (!HasStyle(TCS_FOCUSNEVER) && HasStyle(WS_TABSTOP))
                SetFocus(m_window);
            Select(index, true);
            // Select has notified the parent, which may have destroyed the control.
            if (IsAlive())
                TellNotify(NM_CLICK);
            return 0;
        }
        case WM_LBUTTONDBLCLK:
            TellNotify(NM_DBLCLK);
            return 0;
        case WM_RBUTTONUP:
            if (TellNotify(NM_RCLICK))
                return 0;
            break;
        case WM_MOUSEWHEEL:
            if (m_length <= Turn(GetClient()).right)
                break;
            // One notch of 120 moves 80 pixels towards the start, half a notch 40; a negative turn
            // goes the other way.
            m_offset -= GET_WHEEL_DELTA_WPARAM(wParam) * 80 / WHEEL_DELTA;
            Relayout();
            return 0;
        case WM_NOTIFY:  // what the tip asks
            return lParam ? SendMessageW(GetParent(m_window), message, wParam, lParam) : 0;
        case TCM_INSERTITEMW: {
            if (!item)
                return -1;
            CTab tab;
            Take(*item, &tab);
            // A position beyond the end appends.
            const size_t at = std::min<size_t>(wParam, m_tabs.size());
            m_tabs.insert(m_tabs.begin() + static_cast<std::ptrdiff_t>(at), tab);
            // The selection stays with its tab: with tab 1 selected, inserting at 0 makes it 2,
            // while inserting at 2 leaves it 1.
            if (m_selected >= static_cast<int>(at))
                ++m_selected;
            // The first tab is selected at once, without a notification.
            if (m_tabs.size() == 1)
                m_selected = 0;
            Relayout();
            return static_cast<LRESULT>(at);
        }
        case TCM_DELETEITEM:
            if (!isTab)
                return FALSE;
            m_tabs.erase(m_tabs.begin() + static_cast<std::ptrdiff_t>(wParam));
            // Deleting the selected tab leaves none selected; deleting one before it moves the
            // index down by one.
            if (m_selected == static_cast<int>(wParam))
                m_selected = -1;
            else if (m_selected > static_cast<int>(wParam))
                --m_selected;
            // The index may now mean another tab. The next mouse move finds the right one.
            m_hot = -1;
            Relayout();
            return TRUE;
        case TCM_DELETEALLITEMS:
            m_tabs.clear();
            m_selected = m_hot = -1;
            m_offset = 0;
            Relayout();
            return TRUE;
        case TCM_GETITEMCOUNT: return static_cast<LRESULT>(m_tabs.size());
        case TCM_GETITEMW:
            if (!isTab || !item)
                return FALSE;
            // A negative cchTextMax would turn into a huge size_t, so it is raised to 0.
            if ((item->mask & TCIF_TEXT) && item->pszText)
                CopyText(m_tabs[wParam].text, item->pszText, static_cast<size_t>(std::max(item->cchTextMax, 0)));
            if (item->mask & TCIF_IMAGE)
                item->iImage = m_tabs[wParam].image;
            if (item->mask & TCIF_PARAM)
                item->lParam = m_tabs[wParam].data;
            return TRUE;
        case TCM_SETITEMW:
            if (isTab && item)
                Take(*item, &m_tabs[wParam]);
            Relayout();
            return isTab && item;
        case TCM_GETITEMRECT:
            // The answer is in window coordinates and follows the scrolling, so it can lie outside
            // the client area.
            EnsureLayout();
            if (isTab && lParam)
                *reinterpret_cast<RECT*>(lParam) = Turn(m_tabs[wParam].rect);
            return isTab && lParam;
        case TCM_GETCURSEL:
        case TCM_GETCURFOCUS: return m_selected;
        case TCM_SETCURSEL: {
            const int before = m_selected;
            // An index that is no tab, such as -1, clears the selection. The parent is not
            // notified.
            Select(isTab ? static_cast<int>(wParam) : -1, false);
            return before;
        }
        // Unlike TCM_SETCURSEL this acts like a person's choice, so the parent can refuse it and
        // is told of it.
        case TCM_SETCURFOCUS: Select(static_cast<int>(wParam), true); return 0;
        case TCM_HITTEST: {
            auto* const hit = reinterpret_cast<TCHITTESTINFO*>(lParam);
            return hit ? FindAt(hit->pt, &hit->flags) : -1;
        }
        case TCM_ADJUSTRECT: {
            auto* const rect = reinterpret_cast<RECT*>(lParam);
            if (!rect)
                return 0;
            EnsureLayout();
            // With wParam 0 the rectangle shrinks from the whole control to the page beside the
            // tabs, otherwise it grows the other way. One row of 26 gives 27: a top of 0 becomes
            // 27, and with wParam set, 27 becomes 0. Tabs at the end move the bottom instead.
            const int size = (wParam ? -1 : 1) * (m_rows * GetThickness() + 1);
            RECT turned = Turn(*rect);
            IsAtEnd() ? turned.bottom -= size : turned.top += size;
            *rect = Turn(turned);
            return 0;
        }
        case TCM_SETITEMSIZE: {
            const LRESULT before = MAKELPARAM(static_cast<unsigned>(m_fixedWidth), static_cast<unsigned>(m_fixedHeight));
            // The width counts only with one of these styles; otherwise 0 keeps the tabs as wide
            // as their content. The former sizes were packed before this, width in the low word.
            m_fixedWidth = HasStyle(TCS_FIXEDWIDTH) || HasStyle(TCS_OWNERDRAWFIXED) ? LOWORD(static_cast<uintptr_t>(lParam)) : 0;
            m_fixedHeight = HIWORD(static_cast<uintptr_t>(lParam));
            Relayout();
            return before;
        }
        case TCM_SETPADDING: m_padding = LOWORD(static_cast<uintptr_t>(lParam)); Relayout(); return 0;
        case TCM_SETMINTABWIDTH: {
            // A negative value restores the default of 40.
            const int before = std::exchange(m_least, lParam < 0 ? 40 : static_cast<int>(lParam));
            Relayout();
            return before;
        }
        case TCM_GETROWCOUNT: EnsureLayout(); return m_rows;
        case TCM_HIGHLIGHTITEM:
            if (isTab)
                m_tabs[wParam].isMarked = LOWORD(static_cast<uintptr_t>(lParam)) != 0;
            // The mark changes only the colour, so no new layout is needed.
            Invalidate();
            return isTab;
        case TCM_SETIMAGELIST: {
            // The old list goes back to the caller and is not destroyed here. Its successor may
            // have images of another size, which changes the widths of the tabs.
            const HIMAGELIST before = std::exchange(m_images, reinterpret_cast<HIMAGELIST>(lParam));
            Relayout();
            return reinterpret_cast<LRESULT>(before);
        }
        case TCM_GETIMAGELIST: return reinterpret_cast<LRESULT>(m_images);
        // The tip window is created during the layout, so that has to happen before the handle is
        // read.
        case TCM_GETTOOLTIPS: EnsureLayout(); return reinterpret_cast<LRESULT>(m_tips);
        case TCM_SETTOOLTIPS: m_tips = reinterpret_cast<HWND>(wParam); return 0;
        default: break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

void CTabControl::Paint(HDC dc, const RECT& client) {
    EnsureLayout();
    const HBRUSH face = CreateSolidBrush(look::kFace);
    FillRect(dc, &client, face);
    DeleteObject(face);
    // The line on which the tabs stand.
    const RECT all = Turn(client);
    // The side of the strip that faces the page: one row of 26 puts the line at 25, and tabs at
    // the end have it at their upper side.
    const int edge = IsAtEnd() ? all.bottom - m_rows * GetThickness() : m_rows * GetThickness() - 1;
    if (IsVertical())
        look::VerticalLine(dc, edge, 0, client.bottom, look::kBorder);
    else
        look::HorizontalLine(dc, 0, client.right, edge, look::kBorder);
    const CSelectedObject font(dc, GetFont() ? GetFont() : GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    // Tabs scrolled wholly out of sight are left out.
    for (size_t i = 0; i < m_tabs.size(); ++i)
        if (m_tabs[i].rect.right > 0 && m_tabs[i].rect.left < all.right)
            PaintTab(dc, m_tabs[i], static_cast<int>(i));
    // Drawn after the tabs, each on a fresh ground, so that a tab running beneath does not show
    // through.
    if (m_length > all.right && !HasStyle(TCS_MULTILINE))
        for (const bool isForward : {false, true}) {
            const RECT arrow = Turn(GetArrow(isForward));
            const HBRUSH below = CreateSolidBrush(look::kFace);
            FillRect(dc, &arrow, below);
            DeleteObject(below);
            // The same limit as in EnsureLayout: 500 - 300 + 36 = 236. At either end the arrow
            // there turns grey.
            const bool canMove = isForward ? m_offset < m_length - all.right + kArrows : m_offset > 0;
            look::Glyph(dc, arrow,
                        IsVertical() ? (isForward ? look::EGlyph::ChevronDown : look::EGlyph::ChevronUp)
                                     : (isForward ? look::EGlyph::ChevronRight : look::EGlyph::ChevronLeft),
                        canMove ? look::kText : look::kTextOff);
        }
}

void CTabControl::PaintTab(HDC dc, const CTab& tab, int index) {
    const RECT rect = Turn(tab.rect);
    const bool isSelected = index == m_selected;
    if (HasStyle(TCS_OWNERDRAWFIXED)) {
        DRAWITEMSTRUCT draw{};
        draw.CtlID = static_cast<UINT>(GetId());
        draw.itemID = static_cast<UINT>(index);
        draw.itemAction = ODA_DRAWENTIRE;
        draw.itemState = isSelected ? ODS_SELECTED : 0;
        draw.hwndItem = m_window;
        draw.hDC = dc;
        draw.rcItem = rect;
        draw.itemData = static_cast<ULONG_PTR>(tab.data);
        SendMessageW(GetParent(m_window), WM_DRAWITEM, draw.CtlID, reinterpret_cast<LPARAM>(&draw));
        return;
    }
    if (isSelected || index == m_hot || tab.isMarked) {
        // Selected wins over marked, and marked over the tab under the pointer.
        const HBRUSH back = CreateSolidBrush(isSelected ? look::kSurface : tab.isMarked ? look::kSelected : look::kHot);
        FillRect(dc, &rect, back);
        DeleteObject(back);
    }
    if (isSelected) {
        // A bar of colour at the outer side, thin lines beside it.
        RECT bar = tab.rect;
        // Worked out in row coordinates and then turned, so one line serves all four sides: the
        // outer edge is the top of a row, or the bottom when the tabs stand at the end.
        IsAtEnd() ? bar.top = bar.bottom - 2 : bar.bottom = bar.top + 2;
        const RECT turned = Turn(bar);
        const HBRUSH accent = CreateSolidBrush(look::kAccent);
        FillRect(dc, &turned, accent);
        DeleteObject(accent);
        if (IsVertical()) {
            look::HorizontalLine(dc, rect.left, rect.right, rect.top, look::kBorder);
            look::HorizontalLine(dc, rect.left, rect.right, rect.bottom - 1, look::kBorder);
        } else {
            look::VerticalLine(dc, rect.left, rect.top, rect.bottom, look::kBorder);
            look::VerticalLine(dc, rect.right - 1, rect.top, rect.bottom, look::kBorder);
        }
    }
    const COLORREF colour = isSelected ? look::kText : look::kTextSoft;
    int width = 0, height = 0;
    if (m_images && tab.image >= 0)
        ImageList_GetIconSize(m_images, &width, &height);
    // In a column the image stays upright at the top and the text runs down below it. With a
    // padding of 10 and an image 16 high, the text starts 10 + 16 + 5 = 31 below the top of the
    // tab. An image without text is centred.
    if (IsVertical()) {
        if (width)
            ImageList_Draw(m_images, tab.image, dc, (rect.left + rect.right - width) / 2, rect.top + (tab.text.empty() ? (rect.bottom - rect.top - height) / 2 : m_padding), ILD_NORMAL);
        if (!tab.text.empty())
            PaintSideways(dc, tab, {rect.left, rect.top + m_padding + (width ? height + kImageGap : 0), rect.right, rect.bottom}, colour, isSelected);
        return;
    }
    RECT text{rect.left + m_padding, rect.top, rect.right - m_padding / 2, rect.bottom};
    if (width) {
        ImageList_Draw(m_images, tab.image, dc, tab.text.empty() ? (rect.left + rect.right - width) / 2 : text.left, (rect.top + rect.bottom - height) / 2, ILD_NORMAL);
        text.left += width + kImageGap;
    }
    SetTextColor(dc, colour);
    DrawTextW(dc, tab.text.c_str(), -1, &text, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
    if (isSelected && ShowsFocusMark())
        look::FocusRing(dc, rect);
}

// Read from top to bottom.
void CTabControl::PaintSideways(HDC dc, const CTab& tab, const RECT& rect, COLORREF colour, bool) {
    LOGFONTW description{};
    GetObjectW(GetFont() ? GetFont() : GetStockObject(DEFAULT_GUI_FONT), sizeof description, &description);
    // In tenths of a degree, counted anticlockwise: 270 degrees turns the writing to run
    // downwards. Escapement and orientation have to agree for GDI to turn line and letters
    // together.
    description.lfEscapement = description.lfOrientation = 2700;
    const HFONT turned = CreateFontIndirectW(&description);
    TEXTMETRICW metrics{};
    // Measured while the upright font is still selected; its height becomes the width of the
    // turned line.
    GetTextMetricsW(dc, &metrics);
    {
        // The block ends the selection before DeleteObject, since a font must not be deleted while
        // a DC holds it.
        const CSelectedObject font(dc, turned);
        SetTextColor(dc, colour);
        // The top of the turned letters points to the right, so the line extends to the left of
        // the given x. In a tab from 0 to 28 with a height of 16, x is (28 + 16) / 2 = 22 and the
        // text covers 6 to 22. Text that is too long is clipped at the tab, without an ellipsis.
        ExtTextOutW(dc, (rect.left + rect.right + metrics.tmHeight) / 2, rect.top, ETO_CLIPPED, &rect, tab.text.c_str(), static_cast<UINT>(tab.text.size()), nullptr);
    }
    DeleteObject(turned);
}

}  // namespace

void RegisterTab() {
    CControlWindow::Register<CTabControl>(WC_TABCONTROLW);
}
