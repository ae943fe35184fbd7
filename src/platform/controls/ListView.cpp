#include "platform/controls/ListView.h"

#include <algorithm>
#include <string>
#include <vector>

#include "platform/controls/Button.h"
#include "platform/controls/ControlText.h"
#include "platform/controls/DialogControls.h"
#include "platform/controls/ListHeader.h"
#include "platform/controls/ListItems.h"
#include "platform/controls/ListParts.h"
#include "platform/controls/Marks.h"
#include "platform/controls/ScrolledWindow.h"
#include "platform/controls/TypeAhead.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"

namespace {

constexpr int kMargin = 4, kGap = 5, kPadding = 6, kDefaultColumn = 100;
constexpr UINT kChecked = 0x2000, kUnchecked = 0x1000;

class CListView : public CScrolledWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    LRESULT OnColumnMessage(UINT message, WPARAM wParam, LPARAM lParam);
    void Paint(HDC dc, const RECT& client) override;
    SIZE GetContentSize() override { return {m_header.GetWidth(), GetCount() * GetRowHeight()}; }
    int GetRowHeight() const override;
    bool OnKey(UINT key) override;
    void OnCharacter(wchar_t character) override;
    int GetHeadHeight() const override { return HasHeader() ? CListHeader::kHeight : 0; }

    bool HasHeader() const { return HasStyle(LVS_REPORT) && !HasStyle(LVS_NOCOLUMNHEADER); }
    bool HasChecks() const { return (m_extended & LVS_EX_CHECKBOXES) != 0; }
    int GetCount() const { return m_items.GetCount(); }
    bool Exists(int item) const { return m_items.Exists(item); }

    // Items by message
    LRESULT InsertItem(const LVITEMW& data);
    bool DeleteItem(int item);
    void DeleteAll();
    bool SetItem(const LVITEMW& data);
    bool GetItem(LVITEMW* data) const;
    void Sort(PFNLVCOMPARE compare, LPARAM parameter);
    LRESULT GetItemRect(int item, RECT* rect);
    LRESULT HitTest(LVHITTESTINFO* info);
    HIMAGELIST CreateDragImage(int item, POINT* corner);

    // Changes; each tells the parent, after which items are fetched anew
    bool SetState(int item, UINT state, UINT mask);
    void SelectOnly(int item);
    void SelectRange(int from, int to);
    void SetFocusItem(int item);
    bool TellChange(int item, UINT changed, UINT oldState, UINT newState);
    LRESULT TellMouse(int code, POINT point);

    // Places
    struct SPlaces {
        RECT row, check, image, label;
    };
    SPlaces GetPlaces(int item) const;
    int FindItemAt(POINT point) const;
    void AutosizeColumn(int column, int width);
    void EnsureVisible(int item);

    // Input
    void OnPress(POINT point, bool right);
    void OnMove(POINT point);
    void OnRelease(POINT point);
    void MoveTo(int item);

    void PaintItem(HDC dc, int item);

    CListItems m_items;
    CListHeader m_header;
    HIMAGELIST m_images = nullptr;
    DWORD m_extended = 0;
    int m_focus = -1, m_anchor = -1;
    int m_pressed = -1;  // a press that may become a drag
    bool m_selectsOnRelease = false;
    POINT m_pressPoint = {0, 0};
    CTypeAhead m_typeAhead;
};

// --- Messages ---

LRESULT CListView::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    const int item = static_cast<int>(wParam);
    switch (message) {
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
            OnPress(point, message == WM_RBUTTONDOWN);
            return 0;
        case WM_MOUSEMOVE:
            CScrolledWindow::OnMessage(message, wParam, lParam);
            OnMove(point);
            return 0;
        case WM_MOUSELEAVE:
            m_header.Leave();
            break;
        case WM_LBUTTONUP:
            OnRelease(point);
            return 0;
        case WM_RBUTTONUP:
            if (!TellMouse(NM_RCLICK, point) && IsAlive()) {
                return DefWindowProcW(m_window, message, wParam, lParam);  // asks for a context menu
            }
            return 0;
        case WM_LBUTTONDBLCLK:
            if (point.y < GetHeadHeight()) {
                OnPress(point, false);
            } else {
                TellMouse(NM_DBLCLK, point);
            }
            return 0;
        case WM_CAPTURECHANGED:
            m_pressed = -1;
            m_header.Leave();
            Invalidate();
            return 0;
        case WM_SETCURSOR:
            if (GetPointer().y < GetHeadHeight() && m_header.FindEdge(GetPointer().x + GetScroll().x) >= 0) {
                SetCursor(LoadCursorW(nullptr, IDC_SIZEWE));
                return TRUE;
            }
            break;

        case LVM_INSERTITEMW:
            return InsertItem(*reinterpret_cast<const LVITEMW*>(lParam));
        case LVM_DELETEITEM:
            return DeleteItem(item);
        case LVM_DELETEALLITEMS:
            DeleteAll();
            return TRUE;
        case LVM_GETITEMCOUNT:
            return GetCount();
        case LVM_GETITEMW:
            return GetItem(reinterpret_cast<LVITEMW*>(lParam));
        case LVM_SETITEMW:
            return SetItem(*reinterpret_cast<const LVITEMW*>(lParam));
        case LVM_SETITEMTEXTW: {
            LVITEMW data = *reinterpret_cast<const LVITEMW*>(lParam);
            data.iItem = item;
            data.mask = LVIF_TEXT;
            return SetItem(data);
        }
        case LVM_GETITEMTEXTW: {
            auto& data = *reinterpret_cast<LVITEMW*>(lParam);
            return Exists(item)
                       ? static_cast<LRESULT>(CopyText(m_items.GetText(item, data.iSubItem), data.pszText,
                                                       static_cast<size_t>(std::max(0, data.cchTextMax))))
                       : 0;
        }
        case LVM_GETITEMSTATE:
            return Exists(item) ? static_cast<LRESULT>(m_items[item].state & static_cast<UINT>(lParam)) : 0;
        case LVM_SETITEMSTATE: {
            const LVITEMW data = *reinterpret_cast<const LVITEMW*>(lParam);
            if (item != -1) {
                return SetState(item, data.state, data.stateMask);
            }
            for (int i = 0; IsAlive() && i < GetCount(); ++i) {
                SetState(i, data.state, data.stateMask);
            }
            return TRUE;
        }
        case LVM_GETNEXTITEM:
            return m_items.FindNext(item, static_cast<UINT>(lParam) & (LVIS_FOCUSED | LVIS_SELECTED));
        case LVM_GETSELECTEDCOUNT:
            return m_items.CountSelected();
        case LVM_SORTITEMS:
            Sort(reinterpret_cast<PFNLVCOMPARE>(lParam), static_cast<LPARAM>(wParam));
            return TRUE;
        case LVM_GETITEMRECT:
            return GetItemRect(item, reinterpret_cast<RECT*>(lParam));
        case LVM_HITTEST:
            return HitTest(reinterpret_cast<LVHITTESTINFO*>(lParam));
        case LVM_ENSUREVISIBLE:
            EnsureVisible(item);
            return Exists(item);
        case LVM_GETTOPINDEX:
            return GetScroll().y / GetRowHeight();
        case LVM_GETCOUNTPERPAGE:
            return (GetClient().bottom - GetHeadHeight()) / GetRowHeight();
        case LVM_CREATEDRAGIMAGE:
            return reinterpret_cast<LRESULT>(CreateDragImage(item, reinterpret_cast<POINT*>(lParam)));
        default:
            return OnColumnMessage(message, wParam, lParam);
    }
    return CScrolledWindow::OnMessage(message, wParam, lParam);
}

LRESULT CListView::OnColumnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    auto& columns = m_header.GetColumns();
    const auto index = static_cast<size_t>(wParam);
    switch (message) {
        case LVM_INSERTCOLUMNW:
        case LVM_SETCOLUMNW: {
            const auto& data = *reinterpret_cast<const LVCOLUMNW*>(lParam);
            if (message == LVM_SETCOLUMNW && index >= columns.size()) {
                return FALSE;
            }
            size_t place = index;
            if (message == LVM_INSERTCOLUMNW) {
                place = std::min(index, columns.size());
                columns.insert(columns.begin() + static_cast<ptrdiff_t>(place),
                               {L"", kDefaultColumn, LVCFMT_LEFT});
            }
            SListColumn& column = columns[place];
            column.format = data.mask & LVCF_FMT ? data.fmt : column.format;
            column.width = data.mask & LVCF_WIDTH ? data.cx : column.width;
            column.title = data.mask & LVCF_TEXT ? (data.pszText ? data.pszText : L"") : column.title;
            OnContentChanged();
            return message == LVM_SETCOLUMNW ? TRUE : static_cast<LRESULT>(place);
        }
        case LVM_GETCOLUMNWIDTH:
            return index < columns.size() ? columns[index].width : 0;
        case LVM_SETCOLUMNWIDTH:
            if (index >= columns.size()) {
                return FALSE;
            }
            AutosizeColumn(static_cast<int>(index), static_cast<int>(static_cast<SHORT>(lParam)));
            return TRUE;
        case LVM_GETSTRINGWIDTHW:
            return GetTextWidth(reinterpret_cast<LPCWSTR>(lParam));
        case LVM_SETEXTENDEDLISTVIEWSTYLE: {
            const DWORD old = m_extended, mask = wParam ? static_cast<DWORD>(wParam) : ~0u;
            m_extended = (old & ~mask) | (static_cast<DWORD>(lParam) & mask);
            Invalidate();
            return static_cast<LRESULT>(old);
        }
        case LVM_GETEXTENDEDLISTVIEWSTYLE:
            return static_cast<LRESULT>(m_extended);
        case LVM_SETIMAGELIST: {
            const auto old = reinterpret_cast<LRESULT>(m_images);
            m_images = wParam == LVSIL_SMALL ? reinterpret_cast<HIMAGELIST>(lParam) : m_images;
            OnContentChanged();
            return old;
        }
        case LVM_GETIMAGELIST:
            return reinterpret_cast<LRESULT>(m_images);
        default:
            return CScrolledWindow::OnMessage(message, wParam, lParam);
    }
}

// --- Items by message ---

LRESULT CListView::InsertItem(const LVITEMW& data) {
    const int place = std::clamp(data.iItem, 0, GetCount());
    SListItem item;
    item.texts.emplace_back(data.mask & LVIF_TEXT && data.pszText ? data.pszText : L"");
    item.image = data.mask & LVIF_IMAGE ? data.iImage : I_IMAGENONE;
    item.data = data.mask & LVIF_PARAM ? data.lParam : 0;
    m_items.Insert(place, std::move(item));
    m_focus += m_focus >= place ? 1 : 0;
    m_anchor += m_anchor >= place ? 1 : 0;
    OnContentChanged();
    const UINT state =
        (data.mask & LVIF_STATE ? data.state & data.stateMask : 0) | (HasChecks() ? kUnchecked : 0);
    if (state) {
        SetState(place, state, ~0u);
    }
    return place;
}

bool CListView::DeleteItem(int item) {
    if (!Exists(item)) {
        return false;
    }
    NMLISTVIEW data = {};
    data.iItem = item;
    data.lParam = m_items[item].data;
    m_items.Remove(item);
    for (int* index : {&m_focus, &m_anchor, &m_pressed}) {
        *index = *index == item ? -1 : *index > item ? *index - 1 : *index;
    }
    OnContentChanged();
    TellNotify(LVN_DELETEITEM, &data.hdr);
    return true;
}

void CListView::DeleteAll() {
    const std::vector<SListItem> gone = m_items.Take();
    m_focus = m_anchor = m_pressed = -1;
    OnContentChanged();
    for (int i = static_cast<int>(gone.size()) - 1; i >= 0 && IsAlive(); --i) {
        NMLISTVIEW data = {};
        data.iItem = i;
        data.lParam = gone[i].data;
        TellNotify(LVN_DELETEITEM, &data.hdr);
    }
}

bool CListView::SetItem(const LVITEMW& data) {
    if (!Exists(data.iItem)) {
        return false;
    }
    SListItem& item = m_items[data.iItem];
    if (data.mask & LVIF_TEXT) {
        const int column = std::max(0, data.iSubItem);
        if (column > static_cast<int>(m_header.GetColumns().size())) {
            return false;
        }
        m_items.SetText(data.iItem, column, data.pszText ? data.pszText : L"");
    }
    item.image = data.mask & LVIF_IMAGE ? data.iImage : item.image;
    item.data = data.mask & LVIF_PARAM ? data.lParam : item.data;
    InvalidateRow(data.iItem);
    if (data.mask & LVIF_STATE) {
        SetState(data.iItem, data.state, data.stateMask);
    }
    return true;
}

bool CListView::GetItem(LVITEMW* data) const {
    if (!Exists(data->iItem)) {
        return false;
    }
    const SListItem& item = m_items[data->iItem];
    data->iImage = data->mask & LVIF_IMAGE ? item.image : data->iImage;
    data->lParam = data->mask & LVIF_PARAM ? item.data : data->lParam;
    data->state = data->mask & LVIF_STATE ? item.state & data->stateMask : data->state;
    if ((data->mask & LVIF_TEXT) && data->pszText) {
        CopyText(m_items.GetText(data->iItem, data->iSubItem), data->pszText,
                 static_cast<size_t>(std::max(0, data->cchTextMax)));
    }
    return true;
}

void CListView::Sort(PFNLVCOMPARE compare, LPARAM parameter) {
    m_items.Sort(compare, parameter);
    m_focus = m_anchor = m_items.FindNext(-1, LVIS_FOCUSED);
    Invalidate();
}

LRESULT CListView::GetItemRect(int item, RECT* rect) {
    if (!Exists(item)) {
        return FALSE;
    }
    const SPlaces places = GetPlaces(item);
    *rect = rect->left == LVIR_ICON ? places.image : rect->left == LVIR_LABEL ? places.label : places.row;
    return TRUE;
}

LRESULT CListView::HitTest(LVHITTESTINFO* info) {
    info->iItem = FindItemAt(info->pt);
    info->flags = LVHT_NOWHERE;
    if (info->iItem >= 0) {
        const SPlaces places = GetPlaces(info->iItem);
        info->flags = info->pt.x < places.check.right   ? LVHT_ONITEMSTATEICON
                      : info->pt.x < places.image.right ? LVHT_ONITEMICON
                                                        : LVHT_ONITEMLABEL;
    }
    return info->iItem;
}

// The image and the first column's text, as they stand in the list.
HIMAGELIST CListView::CreateDragImage(int item, POINT* corner) {
    if (!Exists(item)) {
        return nullptr;
    }
    const SPlaces places = GetPlaces(item);
    const int left = places.image.left, top = places.row.top;
    const int width = std::min<int>(places.label.right, GetClient().right) - left,
              height = places.row.bottom - top;
    if (corner) {
        *corner = {left, top};
    }
    if (width <= 0) {
        return nullptr;
    }
    const HDC screen = GetDC(m_window), dc = CreateCompatibleDC(screen);
    const HBITMAP bitmap = CreateCompatibleBitmap(screen, width, height);
    ReleaseDC(m_window, screen);
    {
        CSelectedObject picture(dc, bitmap);
        const RECT all = {0, 0, width, height};
        look::RoundBox(dc, all, look::kSelected, CLR_NONE, 0);
        SetViewportOrgEx(dc, -left, -top, nullptr);
        const UINT state = std::exchange(m_items[item].state, 0);
        PaintItem(dc, item);
        m_items[item].state = state;
    }
    DeleteDC(dc);
    const HIMAGELIST list = ImageList_Create(width, height, ILC_COLOR32, 1, 1);
    ImageList_Add(list, bitmap, nullptr);
    DeleteObject(bitmap);
    return list;
}

// --- Changes ---

bool CListView::TellChange(int item, UINT changed, UINT oldState, UINT newState) {
    NMLISTVIEW data = {};
    data.iItem = item;
    data.uChanged = changed;
    data.uOldState = oldState;
    data.uNewState = newState;
    data.lParam = m_items[item].data;
    TellNotify(LVN_ITEMCHANGED, &data.hdr);
    return IsAlive();
}

bool CListView::SetState(int item, UINT state, UINT mask) {
    if (!Exists(item)) {
        return false;
    }
    const bool selects = (state & mask & LVIS_SELECTED) != 0;
    if (selects && HasStyle(LVS_SINGLESEL)) {
        for (int i = m_items.FindNext(-1, LVIS_SELECTED); i >= 0; i = m_items.FindNext(i, LVIS_SELECTED)) {
            if (i != item && (!SetState(i, 0, LVIS_SELECTED) || !IsAlive())) {
                return false;
            }
        }
    }
    if (!Exists(item)) {
        return false;
    }
    if ((state & mask & LVIS_FOCUSED) && m_focus != item) {
        const int old = std::exchange(m_focus, item);
        if (Exists(old)) {
            m_items[old].state &= ~LVIS_FOCUSED;
            InvalidateRow(old);
        }
    }
    const UINT before = m_items[item].state, after = (before & ~mask) | (state & mask);
    if (before != after) {
        m_items[item].state = after;
        InvalidateRow(item);
        TellChange(item, LVIF_STATE, before, after);
    }
    return true;
}

void CListView::SelectRange(int from, int to) {
    if (from > to) {
        std::swap(from, to);
    }
    for (int i = 0; IsAlive() && i < GetCount(); ++i) {
        SetState(i, i >= from && i <= to ? LVIS_SELECTED : 0, LVIS_SELECTED);
    }
}

void CListView::SelectOnly(int item) {
    SelectRange(item, item);
}

void CListView::SetFocusItem(int item) {
    if (IsAlive() && Exists(item)) {
        SetState(item, LVIS_FOCUSED, LVIS_FOCUSED);
        if (IsAlive()) {
            EnsureVisible(item);
        }
    }
}

LRESULT CListView::TellMouse(int code, POINT point) {
    NMITEMACTIVATE data = {};
    data.iItem = FindItemAt(point);
    data.ptAction = point;
    data.lParam = Exists(data.iItem) ? m_items[data.iItem].data : 0;
    return TellNotify(code, &data.hdr);
}

// --- Places ---

int CListView::GetRowHeight() const {
    int width = 0, height = 0;
    if (m_images) {
        ImageList_GetIconSize(m_images, &width, &height);
    }
    return std::max(look::kRowHeight, height + 2);
}

int CListView::FindItemAt(POINT point) const {
    const int item = FindRowAt(point);
    return Exists(item) ? item : -1;
}

CListView::SPlaces CListView::GetPlaces(int item) const {
    const POINT scroll = GetScroll();
    const LONG top = GetHeadHeight() + item * GetRowHeight() - scroll.y, bottom = top + GetRowHeight();
    const auto& columns = m_header.GetColumns();
    const LONG width = columns.empty() ? GetClient().right : columns[0].width;
    SPlaces places;
    places.row = {-scroll.x, top, std::max<LONG>(GetClient().right, m_header.GetWidth() - scroll.x), bottom};
    places.check = {kMargin - scroll.x, top, kMargin - scroll.x + (HasChecks() ? kMarkSize + kGap : 0),
                    bottom};
    int imageWidth = 0, height = 0;
    if (m_images) {
        ImageList_GetIconSize(m_images, &imageWidth, &height);
        imageWidth += kGap;
    }
    places.image = {places.check.right, top, places.check.right + imageWidth, bottom};
    places.label = {places.image.right, top, std::max(places.image.right, width - scroll.x), bottom};
    return places;
}

void CListView::AutosizeColumn(int column, int width) {
    if (width < 0) {
        const bool isLast = column == static_cast<int>(m_header.GetColumns().size()) - 1;
        int widest =
            width == LVSCW_AUTOSIZE_USEHEADER ? GetTextWidth(m_header.GetColumns()[column].title) : 0;
        for (int i = 0; i < GetCount(); ++i) {
            widest = std::max(widest, GetTextWidth(m_items.GetText(i, column)));
        }
        widest += 2 * kPadding + (column == 0 ? GetPlaces(0).image.right + GetScroll().x : 0);
        const int rest = static_cast<int>(GetClient().right) - m_header.GetLeft(column);
        width = width == LVSCW_AUTOSIZE_USEHEADER && isLast ? std::max(widest, rest) : widest;
    }
    m_header.GetColumns()[column].width = width;
    OnContentChanged();
}

void CListView::EnsureVisible(int item) {
    if (Exists(item)) {
        const int top = item * GetRowHeight();
        ShowRange(GetScroll().x, GetScroll().x, top, top + GetRowHeight());
    }
}

// --- Mouse ---

void CListView::OnPress(POINT point, bool right) {
    if (point.y < GetHeadHeight()) {
        if (!right && m_header.Press(point.x + GetScroll().x) != CListHeader::EHit::None) {
            SetCapture(m_window);
            Invalidate();
        }
        return;
    }
    SetFocus(m_window);
    if (!IsAlive()) {
        return;
    }
    LVHITTESTINFO hit = {point, 0, -1};
    HitTest(&hit);
    const bool shift = GetKeyState(VK_SHIFT) < 0, control = GetKeyState(VK_CONTROL) < 0;
    if (!right) {
        SetCapture(m_window);
        m_pressPoint = point;
        m_pressed = hit.iItem;
        m_selectsOnRelease = false;
    }
    if (hit.iItem < 0) {
        if (!shift && !control) {
            SelectOnly(-1);
        }
        return;
    }
    const int item = hit.iItem;
    const UINT state = m_items[item].state;
    if (!right && hit.flags == LVHT_ONITEMSTATEICON && HasChecks()) {
        m_pressed = -1;
        SetState(item, state & kChecked ? kUnchecked : kChecked, LVIS_STATEIMAGEMASK);
        return;
    }
    if (shift && !HasStyle(LVS_SINGLESEL)) {
        SelectRange(m_anchor < 0 ? item : m_anchor, item);
    } else {
        m_anchor = item;
        if (control && !right) {
            SetState(item, ~state, LVIS_SELECTED);
        } else if (!(state & LVIS_SELECTED)) {
            SelectOnly(item);
        } else {
            m_selectsOnRelease = !right;  // the whole selection may be dragged
        }
    }
    SetFocusItem(item);
}

void CListView::OnMove(POINT point) {
    if (m_header.IsResizing() || point.y < GetHeadHeight()) {
        if (m_header.Move(point.x + GetScroll().x)) {
            OnContentChanged();
        }
        return;
    }
    if (m_header.Move(-1)) {
        Invalidate();
    }
    if (Exists(m_pressed) && GetCapture() == m_window && IsDragDistance(m_pressPoint, point)) {
        NMLISTVIEW data = {};
        data.iItem = m_pressed;
        data.ptAction = m_pressPoint;
        data.lParam = m_items[m_pressed].data;
        ReleaseCapture();
        TellNotify(LVN_BEGINDRAG, &data.hdr);
    }
}

void CListView::OnRelease(POINT point) {
    if (GetCapture() != m_window) {
        return;
    }
    const int column = m_header.Release(point.x + GetScroll().x), pressed = m_pressed;
    const bool onHeader = m_pressed < 0 && m_pressPoint.y < GetHeadHeight();
    ReleaseCapture();
    if (column >= 0 && !HasStyle(LVS_NOSORTHEADER)) {
        NMLISTVIEW data = {};
        data.iItem = -1;
        data.iSubItem = column;
        TellNotify(LVN_COLUMNCLICK, &data.hdr);
        return;
    }
    if (onHeader && point.y < GetHeadHeight()) {
        return;
    }
    if (m_selectsOnRelease && Exists(pressed)) {
        SelectOnly(pressed);
    }
    if (IsAlive()) {
        TellMouse(NM_CLICK, point);
    }
}

// --- Keys ---

void CListView::MoveTo(int item) {
    const bool shift = GetKeyState(VK_SHIFT) < 0, control = GetKeyState(VK_CONTROL) < 0;
    if (shift && !HasStyle(LVS_SINGLESEL)) {
        SelectRange(m_anchor < 0 ? item : m_anchor, item);
    } else if (!control || HasStyle(LVS_SINGLESEL)) {
        m_anchor = item;
        SelectOnly(item);
    }
    SetFocusItem(item);
}

bool CListView::OnKey(UINT key) {
    NMLVKEYDOWN data = {};
    data.wVKey = static_cast<WORD>(key);
    if (TellNotify(LVN_KEYDOWN, &data.hdr) || !IsAlive()) {
        return true;
    }
    const int page = (GetClient().bottom - GetHeadHeight()) / GetRowHeight() - 1;
    const int row = FindRowByKey(key, m_focus, GetCount(), std::max(1, page));
    const bool selectsMore = GetKeyState(VK_CONTROL) < 0 && !HasStyle(LVS_SINGLESEL);
    if (row >= 0) {
        MoveTo(row);
    } else if (key == VK_SPACE && selectsMore && Exists(m_focus)) {
        m_anchor = m_focus;
        SetState(m_focus, ~m_items[m_focus].state, LVIS_SELECTED);
    } else if (key == 'A' && selectsMore) {
        SelectRange(0, GetCount() - 1);
    } else if (key == VK_RETURN) {
        TellNotify(NM_RETURN);
    } else {
        return false;
    }
    return true;
}

void CListView::OnCharacter(wchar_t character) {
    const int64_t now = GetMessageTime();
    if (character == L' ' && !m_typeAhead.IsTyping(now)) {
        if (HasChecks() && Exists(m_focus)) {
            const UINT checked = m_items[m_focus].state & kChecked;
            SetState(m_focus, checked ? kUnchecked : kChecked, LVIS_STATEIMAGEMASK);
        }
        return;
    }
    if (character < L' ' || GetCount() == 0) {
        return;
    }
    const int start = std::max(0, m_focus + (m_typeAhead.Type(character, now) ? 1 : 0));
    for (int i = 0; i < GetCount(); ++i) {
        const int item = (start + i) % GetCount();
        if (BeginsWith(m_items.GetText(item, 0), m_typeAhead.GetTyped())) {
            m_anchor = item;
            SelectOnly(item);
            return SetFocusItem(item);
        }
    }
}

// --- Painting ---

void CListView::Paint(HDC dc, const RECT& client) {
    RECT dirty;
    if (GetClipBox(dc, &dirty) == NULLREGION) {
        return;
    }
    look::RoundBox(dc, client, IsWindowEnabled(m_window) ? look::kSurface : look::kFace, CLR_NONE, 0);
    CSelectedObject font(dc, GetFont());
    SetBkMode(dc, TRANSPARENT);
    const int head = GetHeadHeight();
    const int first =
        std::max<int>(0, (std::max<int>(head, dirty.top) - head + GetScroll().y) / GetRowHeight());
    const int saved = SaveDC(dc);
    IntersectClipRect(dc, 0, head, client.right, client.bottom);
    for (int item = first; IsAlive() && Exists(item) && GetPlaces(item).row.top < dirty.bottom; ++item) {
        PaintItem(dc, item);
    }
    RestoreDC(dc, saved);
    if (GetCount() == 0) {
        RECT hint = {client.left, head + look::kRowHeight, client.right, client.bottom};
        SetTextColor(dc, look::kTextSoft);
        DrawTextW(dc, GetTextOf(m_window).c_str(), -1, &hint, DT_CENTER | DT_SINGLELINE | DT_NOPREFIX);
    }
    if (head) {
        m_header.Paint(dc, -GetScroll().x, client.right);
    }
}

void CListView::PaintItem(HDC dc, int index) {
    int image = m_items[index].image;
    if (image == I_IMAGECALLBACK && m_images) {
        NMLVDISPINFOW data = {};
        data.item.mask = LVIF_IMAGE;
        data.item.iItem = index;
        data.item.lParam = m_items[index].data;
        TellNotify(LVN_GETDISPINFOW, &data.hdr);
        if (!IsAlive() || !Exists(index)) {
            return;
        }
        image = data.item.iImage;
    }
    const SListItem& item = m_items[index];
    const SPlaces places = GetPlaces(index);
    const bool enabled = IsWindowEnabled(m_window) != 0;
    RECT mark = {std::max<LONG>(2, places.image.left - 2), places.row.top, places.row.right - 2,
                 places.row.bottom};
    if (item.state & LVIS_SELECTED) {
        look::RoundBox(dc, mark, IsFocused() ? look::kSelected : look::kSelectedIdle, CLR_NONE);
    } else if (IsHotRow(index)) {
        look::RoundBox(dc, mark, look::kHot, CLR_NONE);
    }
    if ((item.state & LVIS_FOCUSED) && ShowsFocusMark()) {
        look::FocusRing(dc, mark);
    }
    if (HasChecks()) {
        const RECT box = {places.check.left, places.check.top, places.check.right - kGap,
                          places.check.bottom};
        DrawCheckMark(dc, box, item.state & kChecked ? BST_CHECKED : BST_UNCHECKED, {enabled, false, false});
    }
    if (m_images) {
        DrawRowImage(dc, m_images, image, places.image);
    }
    SetTextColor(dc, enabled ? look::kText : look::kTextOff);
    const auto& columns = m_header.GetColumns();
    RECT cell = places.label;
    for (size_t i = 0; i < std::max<size_t>(1, columns.size()); ++i) {
        if (i > 0) {
            cell.left = m_header.GetLeft(static_cast<int>(i)) - GetScroll().x;
            cell.right = cell.left + columns[i].width;
        }
        const RECT text = {cell.left + (i > 0 ? kPadding : kGap - 2), cell.top, cell.right - 2, cell.bottom};
        const int align = columns.empty() ? LVCFMT_LEFT : columns[i].format & LVCFMT_JUSTIFYMASK;
        RECT place = text;
        place.right -= align == LVCFMT_RIGHT ? kPadding - 2 : 0;
        DrawTextW(dc, m_items.GetText(index, static_cast<int>(i)).c_str(), -1, &place,
                  (align == LVCFMT_RIGHT    ? DT_RIGHT
                   : align == LVCFMT_CENTER ? DT_CENTER
                                            : DT_LEFT) |
                      DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
}

}  // namespace

void RegisterListView() {
    CControlWindow::Register<CListView>(WC_LISTVIEWW);
}
