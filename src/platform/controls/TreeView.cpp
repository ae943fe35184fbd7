/*
 * Runs a tree view window on top of CTreeItems: messages, mouse and keys come in through
 * OnMessage, OnKey and OnCharacter and end in Select, Expand or a change of the items. Those tell
 * the parent window by notifications, in which the parent may change the tree or destroy the
 * window. Items are therefore kept across such calls by handle and looked up anew, after a test of
 * IsAlive. GetPlaces is the shared source of geometry for painting, hit testing and scrolling, and
 * it also finds the width of the content as rows get measured.
 */
#include "platform/controls/TreeView.h"

#include <algorithm>
#include <cstring>

#include "platform/controls/ControlText.h"
#include "platform/controls/DialogControls.h"
#include "platform/controls/ListParts.h"
#include "platform/controls/ScrolledWindow.h"
#include "platform/controls/TreeItems.h"
#include "platform/controls/TypeAhead.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"

namespace {

constexpr int kIndent = 16, kMargin = 4, kGap = 5, kLabelPadding = 3;

class CTreeView : public CScrolledWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;
    void OnFontChanged() override;
    SIZE GetContentSize() override;
    int GetRowHeight() const override { return m_rowHeight; }
    bool OnKey(UINT key) override;
    void OnCharacter(wchar_t character) override;

    // Items by message
    LRESULT InsertItem(const TVINSERTSTRUCTW& data);
    LRESULT DeleteItem(HTREEITEM handle);
    void Store(STreeItem* item, const TVITEMW& data);
    LRESULT GetItem(TVITEMW* data);
    bool HasButton(const STreeItem* item) const;
    LRESULT GetNextItem(WPARAM relation, HTREEITEM from);
    LRESULT GetItemRect(RECT* rect, bool textOnly);
    LRESULT HitTest(TVHITTESTINFO* info);

    // Changes; each may call the parent, after which items are fetched anew
    bool Select(HTREEITEM handle, UINT cause);
    bool Expand(HTREEITEM handle, WPARAM action, bool byUser);
    LRESULT TellItem(int code, UINT action, const STreeItem* old, const STreeItem* item,
                     POINT point = {0, 0});
    void EnsureVisible(STreeItem* item);

    // Places
    struct SPlaces {
        RECT row, button, image, label;
    };
    SPlaces GetPlaces(STreeItem* item, int row);
    int GetLeftOf(const STreeItem* item) const;
    int MeasureText(STreeItem* item);
    void InvalidateItem(STreeItem* item);
    STreeItem* GetItemAt(int y);

    // Input
    void OnPress(POINT point);
    void OnRelease(POINT point);
    void OnMove(POINT point);
    void OnDoubleClick(POINT point);
    void OnRightRelease(POINT point);
    void UseBranchKey(UINT key);
    void SelectByKey(STreeItem* item);
    HTREEITEM HitLabel(POINT point, UINT* flags);

    void PaintItem(HDC dc, STreeItem* item, const SPlaces& places);

    CTreeItems m_items;
    // Handles and not pointers, so that Find gives null once the item is deleted, whoever deleted
    // it.
    HTREEITEM m_caret = nullptr;
    HTREEITEM m_pressed = nullptr;  // shown as selected until the button is let go
    POINT m_pressPoint = {0, 0};
    HIMAGELIST m_images = nullptr;
    int m_rowHeight = look::kRowHeight;
    // Widest row measured so far, in content coordinates; it only grows until all items are
    // deleted.
    int m_widest = 0;
    CTypeAhead m_typeAhead;
};

// --- Messages ---

LRESULT CTreeView::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    const auto handle = reinterpret_cast<HTREEITEM>(lParam);
    switch (message) {
        case WM_LBUTTONDOWN:
            OnPress(point);
            return 0;
        case WM_LBUTTONUP:
            OnRelease(point);
            return 0;
        case WM_LBUTTONDBLCLK:
            OnDoubleClick(point);
            return 0;
        case WM_RBUTTONDOWN:
            SetFocus(m_window);
            // Taking the focus sends messages, in which the window can be destroyed.
            if (IsAlive()) {
                UINT flags;
                m_pressed = HitLabel(point, &flags);
                Invalidate();
            }
            return 0;
        case WM_RBUTTONUP:
            OnRightRelease(point);
            return 0;
        case WM_MOUSEMOVE:
            CScrolledWindow::OnMessage(message, wParam, lParam);
            OnMove(point);
            return 0;
        // Also comes from the control's own ReleaseCapture, so whoever needs m_pressed after that
        // must copy it first.
        case WM_CAPTURECHANGED:
            m_pressed = nullptr;
            Invalidate();
            return 0;

        case TVM_INSERTITEMW:
            return InsertItem(*reinterpret_cast<const TVINSERTSTRUCTW*>(lParam));
        case TVM_DELETEITEM:
            return DeleteItem(handle);
        case TVM_GETITEMW:
            return GetItem(reinterpret_cast<TVITEMW*>(lParam));
        case TVM_SETITEMW: {
            const auto& data = *reinterpret_cast<const TVITEMW*>(lParam);
            STreeItem* item = m_items.Find(data.hItem);
            if (item) {
                Store(item, data);
                InvalidateItem(item);
            }
            return item != nullptr;
        }
        case TVM_GETNEXTITEM:
            return GetNextItem(wParam, handle);
        case TVM_SELECTITEM:
            return wParam == TVGN_CARET && Select(handle, TVC_UNKNOWN);
        case TVM_EXPAND:
            return Expand(handle, wParam, false);
        case TVM_ENSUREVISIBLE:
            if (STreeItem* item = m_items.Find(handle)) {
                EnsureVisible(item);
            }
            return 0;
        case TVM_HITTEST:
            return HitTest(reinterpret_cast<TVHITTESTINFO*>(lParam));
        case TVM_GETITEMRECT:
            return GetItemRect(reinterpret_cast<RECT*>(lParam), wParam != 0);
        case TVM_GETCOUNT:
            return m_items.GetCount();
        case TVM_SETIMAGELIST: {
            const auto old = reinterpret_cast<LRESULT>(m_images);
            m_images = reinterpret_cast<HIMAGELIST>(lParam);
            OnFontChanged();
            return old;
        }
        case TVM_GETIMAGELIST:
            return reinterpret_cast<LRESULT>(m_images);
        default:
            break;
    }
    return CScrolledWindow::OnMessage(message, wParam, lParam);
}

// --- Items by message ---

LRESULT CTreeView::InsertItem(const TVINSERTSTRUCTW& data) {
    STreeItem* parent =
        data.hParent && data.hParent != TVI_ROOT ? m_items.Find(data.hParent) : m_items.GetRoot();
    if (!parent) {
        return 0;
    }
    // The new item goes last unless a place is given: TVI_FIRST, or a handle that is a child of
    // this very parent. TVI_LAST finds no item and leaves the default.
    STreeItem* after = parent->lastChild;
    if (data.hInsertAfter == TVI_FIRST) {
        after = nullptr;
    } else if (STreeItem* given = m_items.Find(data.hInsertAfter); given && given->parent == parent) {
        after = given;
    }
    STreeItem* item = m_items.Insert(parent, after);
    if (!item) {
        return 0;
    }
    Store(item, data.item);
    OnContentChanged();
    return reinterpret_cast<LRESULT>(item->handle);
}

LRESULT CTreeView::DeleteItem(HTREEITEM handle) {
    const bool everything = !handle || handle == TVI_ROOT;
    STreeItem* item = everything ? m_items.GetRoot() : m_items.Find(handle);
    if (!item) {
        return FALSE;
    }
    // When the caret goes, its neighbour takes over.
    HTREEITEM heir = nullptr;
    const STreeItem* caret = m_items.Find(m_caret);
    const bool losesCaret = caret && CTreeItems::IsUnder(caret, item);
    if (losesCaret && !everything) {
        // For the only item of the first level this ends at the hidden root, whose handle is null,
        // so nothing is selected afterwards.
        const STreeItem* near = item->next ? item->next : item->previous ? item->previous : item->parent;
        heir = near->handle;
    }
    // The items are gone before the parent hears of them, so it meets the finished tree if it
    // calls back; handle and data come from the copies in the list.
    const auto removed = m_items.Remove(item);
    if (losesCaret) {
        m_caret = nullptr;
    }
    if (everything) {
        m_widest = 0;
    }
    OnContentChanged();
    for (const auto& one : removed) {
        NMTREEVIEWW data = {};
        data.itemOld.mask = TVIF_HANDLE | TVIF_PARAM;
        data.itemOld.hItem = one.handle;
        data.itemOld.lParam = one.data;
        TellNotify(TVN_DELETEITEMW, &data.hdr);
        if (!IsAlive()) {
            return TRUE;
        }
    }
    // The parent may have set a caret of its own during the notifications, and that one stays.
    if (heir && !m_caret) {
        Select(heir, TVC_UNKNOWN);
    }
    return TRUE;
}

void CTreeView::Store(STreeItem* item, const TVITEMW& data) {
    if (data.mask & TVIF_TEXT) {
        item->text = data.pszText ? data.pszText : L"";
        item->textWidth = -1;
    }
    item->image = data.mask & TVIF_IMAGE ? data.iImage : item->image;
    item->selectedImage = data.mask & TVIF_SELECTEDIMAGE ? data.iSelectedImage : item->selectedImage;
    item->data = data.mask & TVIF_PARAM ? data.lParam : item->data;
    item->children = data.mask & TVIF_CHILDREN ? data.cChildren : item->children;
    if (data.mask & TVIF_STATE) {
        // Bits outside stateMask survive: state 0x20 with mask 0x02 and new value 0x02 becomes
        // 0x22.
        const UINT state = (item->state & ~data.stateMask) | (data.state & data.stateMask);
        if ((state ^ item->state) & TVIS_EXPANDED) {
            // Goes through SetExpanded, which also marks the table of rows stale where needed; a
            // plain assignment would leave the old rows.
            m_items.SetExpanded(item, (state & TVIS_EXPANDED) != 0);
            OnContentChanged();
        }
        item->state = state;
    }
}

LRESULT CTreeView::GetItem(TVITEMW* data) {
    const STreeItem* item = m_items.Find(data->hItem);
    if (!item) {
        return FALSE;
    }
    data->lParam = item->data;
    data->state = item->state;
    data->iImage = item->image;
    data->iSelectedImage = item->selectedImage;
    data->cChildren = item->firstChild ? 1 : item->children;
    if ((data->mask & TVIF_TEXT) && data->pszText) {
        CopyText(item->text, data->pszText, static_cast<size_t>(std::max(0, data->cchTextMax)));
    }
    return TRUE;
}

// A null handle or TVI_ROOT stands for the hidden root, which is of use for TVGN_CHILD, as it has
// no siblings. The root itself is never given out: a first-level item answers TVGN_PARENT with 0.
LRESULT CTreeView::GetNextItem(WPARAM relation, HTREEITEM from) {
    const bool fromRoot = !from || from == TVI_ROOT;
    STreeItem* item = fromRoot ? m_items.GetRoot() : m_items.Find(from);
    STreeItem* found = nullptr;
    switch (relation) {
        case TVGN_ROOT:
            found = m_items.GetRoot()->firstChild;
            break;
        case TVGN_CARET:
            found = m_items.Find(m_caret);
            break;
        case TVGN_FIRSTVISIBLE:
            found = GetItemAt(0);
            break;
        case TVGN_CHILD:
            found = item ? item->firstChild : nullptr;
            break;
        case TVGN_NEXT:
            found = item ? item->next : nullptr;
            break;
        case TVGN_PREVIOUS:
            found = item ? item->previous : nullptr;
            break;
        case TVGN_PARENT:
            found = item && !fromRoot && item->parent != m_items.GetRoot() ? item->parent : nullptr;
            break;
        case TVGN_NEXTVISIBLE:
            found = item && !fromRoot ? m_items.GetNextShown(item) : nullptr;
            break;
        case TVGN_PREVIOUSVISIBLE:
            found = item && !fromRoot ? m_items.GetPreviousShown(item) : nullptr;
            break;
        default:
            break;
    }
    return found ? reinterpret_cast<LRESULT>(found->handle) : 0;
}

// The rectangle begins with the item's handle.
LRESULT CTreeView::GetItemRect(RECT* rect, bool textOnly) {
    HTREEITEM handle;
    // Read out before the same memory takes the answer.
    memcpy(&handle, rect, sizeof(uintptr_t));
    STreeItem* item = m_items.Find(handle);
    const int row = item ? m_items.GetRow(item) : -1;
    if (row < 0) {
        return FALSE;
    }
    const SPlaces places = GetPlaces(item, row);
    *rect = textOnly ? places.label : places.row;
    return TRUE;
}

LRESULT CTreeView::HitTest(TVHITTESTINFO* info) {
    const RECT client = GetClient();
    info->hItem = nullptr;
    info->flags = (info->pt.y < 0 ? TVHT_ABOVE : 0) | (info->pt.y >= client.bottom ? TVHT_BELOW : 0) |
                  (info->pt.x < 0 ? TVHT_TOLEFT : 0) | (info->pt.x >= client.right ? TVHT_TORIGHT : 0);
    STreeItem* item = info->flags ? nullptr : GetItemAt(info->pt.y);
    if (!item) {
        info->flags = info->flags ? info->flags : TVHT_NOWHERE;
        return 0;
    }
    const SPlaces places = GetPlaces(item, m_items.GetRow(item));
    const int x = info->pt.x;
    info->hItem = item->handle;
    // Tested from left to right, each step relying on the ones before. For an item whose image
    // starts at 36, the button spans 20 to 35, so x = 25 hits it. Without images the image is 0
    // wide and cannot be hit. With TVS_FULLROWSELECT all that lies right of the image counts as
    // label.
    info->flags = x < places.button.left    ? TVHT_ONITEMINDENT
                  : x < places.button.right ? (HasButton(item) ? TVHT_ONITEMBUTTON : TVHT_ONITEMINDENT)
                  : x < places.image.right  ? TVHT_ONITEMICON
                  : x < places.label.right || HasStyle(TVS_FULLROWSELECT) ? TVHT_ONITEMLABEL
                                                                          : TVHT_ONITEMRIGHT;
    return reinterpret_cast<LRESULT>(info->hItem);
}

bool CTreeView::HasButton(const STreeItem* item) const {
    const bool canHave = HasStyle(TVS_HASBUTTONS) && (item->depth > 0 || HasStyle(TVS_LINESATROOT));
    // A count given by the program is enough for a button, so that a branch can be filled when it
    // is first opened.
    return canHave && (item->firstChild || item->children > 0);
}

// --- Changes ---

LRESULT CTreeView::TellItem(int code, UINT action, const STreeItem* old, const STreeItem* item, POINT point) {
    const auto describe = [](const STreeItem* from, TVITEMW* to) {
        if (from) {
            to->mask = TVIF_HANDLE | TVIF_STATE | TVIF_PARAM | TVIF_IMAGE | TVIF_SELECTEDIMAGE;
            to->hItem = from->handle;
            to->state = from->state;
            to->stateMask = ~0u;
            to->lParam = from->data;
            to->iImage = from->image;
            to->iSelectedImage = from->selectedImage;
        }
    };
    NMTREEVIEWW data = {};
    data.action = action;
    data.ptDrag = point;
    describe(old, &data.itemOld);
    describe(item, &data.itemNew);
    return TellNotify(code, &data.hdr);
}

// True when the caret was moved or was already there; a null handle clears the selection. The
// parent can refuse by a nonzero answer to TVN_SELCHANGINGW.
bool CTreeView::Select(HTREEITEM handle, UINT cause) {
    const HTREEITEM before = m_caret;
    if (handle == before || (handle && !m_items.Find(handle))) {
        return handle == before;
    }
    if (TellItem(TVN_SELCHANGINGW, cause, m_items.Find(before), m_items.Find(handle)) || !IsAlive()) {
        return false;
    }
    STreeItem* item = m_items.Find(handle);
    if (m_caret != before || (handle && !item)) {
        return false;  // the parent chose otherwise
    }
    STreeItem* old = m_items.Find(before);
    if (old) {
        old->state &= ~TVIS_SELECTED;
        InvalidateItem(old);
    }
    // Set before EnsureVisible, which can open branches and so call the parent; the parent then
    // sees the new caret.
    m_caret = handle;
    if (item) {
        item->state |= TVIS_SELECTED;
        EnsureVisible(item);
        if (!IsAlive()) {
            return true;
        }
        // The pointer may be dangling after EnsureVisible; a lookup by handle gives null instead.
        InvalidateItem(m_items.Find(handle));
    }
    TellItem(TVN_SELCHANGEDW, cause, m_items.Find(before), m_items.Find(handle));
    return true;
}

// A branch that is opened for the first time is filled by the parent; later only clicks and keys tell of it.
bool CTreeView::Expand(HTREEITEM handle, WPARAM action, bool byUser) {
    STreeItem* item = m_items.Find(handle);
    if (!item) {
        return false;
    }
    const bool expanded = CTreeItems::IsExpanded(item);
    const bool opens = action == TVE_EXPAND || (action == TVE_TOGGLE && !expanded);
    const bool isFirst = opens && !(item->state & TVIS_EXPANDEDONCE);
    // Nothing to do when the branch is already as wanted. The exception is a branch marked
    // expanded that was never opened and is empty: it still asks the parent for items.
    if (opens == expanded && !(isFirst && !item->firstChild)) {
        return false;
    }
    const bool tells = byUser || isFirst;
    const UINT told = opens ? TVE_EXPAND : TVE_COLLAPSE;
    if (tells && TellItem(TVN_ITEMEXPANDINGW, told, nullptr, item)) {
        return false;
    }
    item = IsAlive() ? m_items.Find(handle) : nullptr;
    // An opening that finds no items, even after the parent was asked, leaves the state alone. On
    // a first try TVIS_EXPANDEDONCE then stays unset, so the next one asks again.
    if (!item || (opens && !item->firstChild)) {
        return false;
    }
    m_items.SetExpanded(item, opens);
    item->state |= opens ? TVIS_EXPANDEDONCE : 0;
    OnContentChanged();
    // What is selected must not vanish.
    const STreeItem* caret = m_items.Find(m_caret);
    // IsUnder counts the item itself, hence the extra test: a caret on the closing item can stay.
    if (!opens && caret && caret != item && CTreeItems::IsUnder(caret, item)) {
        Select(handle, TVC_UNKNOWN);
        item = IsAlive() ? m_items.Find(handle) : nullptr;
    }
    if (tells && item) {
        TellItem(TVN_ITEMEXPANDEDW, told, nullptr, item);
    }
    return true;
}

void CTreeView::EnsureVisible(STreeItem* item) {
    const HTREEITEM handle = item->handle;
    while (!m_items.IsShown(item)) {
        STreeItem* hidden = item->parent;  // the highest closed branch above it
        // Ends with the closed branch nearest the root. With A closed and B closed under it, the
        // first round opens A and the second B.
        for (STreeItem* above = hidden; above != m_items.GetRoot(); above = above->parent) {
            hidden = CTreeItems::IsExpanded(above) ? hidden : above;
        }
        // A refusal or an empty branch ends the attempt; otherwise the loop would try the same
        // branch for ever.
        if (!Expand(hidden->handle, TVE_EXPAND, false)) {
            return;
        }
        item = IsAlive() ? m_items.Find(handle) : nullptr;
        if (!item) {
            return;
        }
    }
    const int top = m_items.GetRow(item) * m_rowHeight;
    const SPlaces places = GetPlaces(item, m_items.GetRow(item));
    // ShowRange gets content coordinates, so the scroll position that GetPlaces took off is added
    // again.
    ShowRange(places.image.left + GetScroll().x, places.label.right + GetScroll().x, top, top + m_rowHeight);
}

// --- Places ---

void CTreeView::OnFontChanged() {
    int height = look::kRowHeight;
    if (m_images) {
        int width = 0, imageHeight = 0;
        ImageList_GetIconSize(m_images, &width, &imageHeight);
        height = std::max(height, imageHeight + 2);
    }
    m_rowHeight = height;
    for (STreeItem* item : m_items.GetRows()) {
        item->textWidth = -1;
    }
    OnContentChanged();
}

SIZE CTreeView::GetContentSize() {
    return {m_widest, static_cast<LONG>(m_items.GetRows().size()) * m_rowHeight};
}

int CTreeView::GetLeftOf(const STreeItem* item) const {
    // With both styles the first level moves in by one step to make room for its buttons: depth 0
    // starts at 4 + 16 = 20 and depth 1 at 36. Otherwise depth 0 starts at 4.
    const int levels = item->depth + (HasStyle(TVS_HASBUTTONS) && HasStyle(TVS_LINESATROOT) ? 1 : 0);
    return kMargin + levels * kIndent;
}

int CTreeView::MeasureText(STreeItem* item) {
    if (item->textWidth < 0) {
        item->textWidth = GetTextWidth(item->text);
    }
    return item->textWidth;
}

CTreeView::SPlaces CTreeView::GetPlaces(STreeItem* item, int row) {
    const POINT scroll = GetScroll();
    const LONG top = row * m_rowHeight - scroll.y, bottom = top + m_rowHeight;
    const LONG left = GetLeftOf(item) - scroll.x;
    SPlaces places;
    places.row = {0, top, GetClient().right, bottom};
    places.button = {left - kIndent, top, left, bottom};
    int imageWidth = 0, height;
    if (m_images) {
        ImageList_GetIconSize(m_images, &imageWidth, &height);
        // The label brings 3 pixels of padding itself, so 2 more make the gap of 5 between image
        // and text. An image 16 wide thus puts the label at left + 18 and its text at left + 21.
        imageWidth += kGap - kLabelPadding;
    }
    places.image = {left, top, left + imageWidth, bottom};
    places.label = {places.image.right, top, places.image.right + MeasureText(item) + 2 * kLabelPadding,
                    bottom};
    // Adding the scroll position leads back to content coordinates, so the maximum does not depend
    // on how far the window is scrolled.
    const int width = places.label.right + scroll.x + kMargin;
    m_widest = std::max(m_widest, width);
    return places;
}

void CTreeView::InvalidateItem(STreeItem* item) {
    if (item) {
        InvalidateRow(m_items.GetRow(item));
    }
}

STreeItem* CTreeView::GetItemAt(int y) {
    const auto& rows = m_items.GetRows();
    // With rows 20 high and a scroll position of 50, y = 15 gives 65 / 20 = row 3. The division
    // rounds towards zero, so a y slightly above the first row would give row 0; HitTest sorts out
    // negative values first.
    const int row = (y + GetScroll().y) / m_rowHeight;
    return row >= 0 && row < static_cast<int>(rows.size()) ? rows[row] : nullptr;
}

// --- Mouse ---

HTREEITEM CTreeView::HitLabel(POINT point, UINT* flags) {
    TVHITTESTINFO info = {point, 0, nullptr};
    HitTest(&info);
    *flags = info.flags;
    return info.flags & TVHT_ONITEM ? info.hItem : nullptr;
}

void CTreeView::OnPress(POINT point) {
    SetFocus(m_window);
    if (!IsAlive()) {
        return;
    }
    TVHITTESTINFO info = {point, 0, nullptr};
    HitTest(&info);
    // A button acts on the press and takes no capture, so OnRelease ignores the release that
    // follows.
    if (info.flags == TVHT_ONITEMBUTTON) {
        Expand(info.hItem, TVE_TOGGLE, true);
        return;
    }
    m_pressPoint = point;
    // Taken even for a press on empty ground, so that OnRelease runs and the parent hears
    // NM_CLICK.
    SetCapture(m_window);
    m_pressed = info.flags & TVHT_ONITEM ? info.hItem : nullptr;
    Invalidate();
}

void CTreeView::OnMove(POINT point) {
    STreeItem* pressed = GetCapture() == m_window ? m_items.Find(m_pressed) : nullptr;
    if (pressed && IsDragDistance(m_pressPoint, point) && !HasStyle(TVS_DISABLEDRAGDROP)) {
        const POINT start = m_pressPoint;
        // Clears m_pressed through WM_CAPTURECHANGED, which keeps the next move from starting the
        // drag again. The parent gets the point of the press, not the present one.
        ReleaseCapture();
        TellItem(TVN_BEGINDRAGW, 0, nullptr, pressed, start);
    }
}

// The parent hears of the click first, and may build the whole tree anew.
void CTreeView::OnRelease(POINT point) {
    if (GetCapture() != m_window) {
        return;
    }
    // Copied before ReleaseCapture, whose WM_CAPTURECHANGED clears the member.
    const HTREEITEM pressed = m_pressed;
    ReleaseCapture();
    UINT flags;
    const HTREEITEM released = HitLabel(point, &flags);
    // The selection moves only if press and release hit the same item and the parent did not
    // answer nonzero. Select looks the handle up again, so an item deleted meanwhile is just not
    // selected.
    if (TellNotify(NM_CLICK) || !IsAlive() || !pressed || released != pressed) {
        return;
    }
    Select(pressed, TVC_BYMOUSE);
}

void CTreeView::OnDoubleClick(POINT point) {
    UINT flags;
    const HTREEITEM item = HitLabel(point, &flags);
    // The second press arrives as a double click and not as WM_LBUTTONDOWN, so without this it
    // would not toggle the branch.
    if (flags == TVHT_ONITEMBUTTON) {  // two quick clicks on a button
        OnPress(point);
        return;
    }
    if (!TellNotify(NM_DBLCLK) && IsAlive() && item) {
        Expand(item, TVE_TOGGLE, true);
    }
}

void CTreeView::OnRightRelease(POINT point) {
    m_pressed = nullptr;
    Invalidate();
    if (!TellNotify(NM_RCLICK) && IsAlive()) {
        ClientToScreen(m_window, &point);
        // WM_CONTEXTMENU carries screen coordinates in 16 bits each. On a screen left of the main
        // one, x = -5 travels as 0xFFFB and reads as -5 again with GET_X_LPARAM.
        SendMessageW(GetParent(m_window), WM_CONTEXTMENU, reinterpret_cast<WPARAM>(m_window),
                     MAKELPARAM(static_cast<unsigned>(point.x), static_cast<unsigned>(point.y)));
    }
}

// --- Keys ---

void CTreeView::SelectByKey(STreeItem* item) {
    if (item) {
        Select(item->handle, TVC_BYKEYBOARD);
    }
}

bool CTreeView::OnKey(UINT key) {
    NMTVKEYDOWN data = {};
    data.wVKey = static_cast<WORD>(key);
    if (TellNotify(TVN_KEYDOWN, &data.hdr) || !IsAlive()) {
        return true;
    }
    const auto& rows = m_items.GetRows();
    STreeItem* caret = m_items.Find(m_caret);
    // One row less than fit, so that a row stays in view when paging, and at least 1: 200 pixels
    // with rows of 20 give 9.
    const int page = std::max<int>(1, GetClient().bottom / m_rowHeight - 1);
    const int row =
        FindRowByKey(key, caret ? m_items.GetRow(caret) : -1, static_cast<int>(rows.size()), page);
    if (row >= 0) {
        SelectByKey(rows[row]);
    } else if (caret) {
        UseBranchKey(key);
    }
    return true;
}

void CTreeView::UseBranchKey(UINT key) {
    const STreeItem* caret = m_items.Find(m_caret);
    // A branch marked expanded but empty counts as closed, so the right arrow still asks Expand to
    // fill it.
    const bool expanded = CTreeItems::IsExpanded(caret) && caret->firstChild;
    STreeItem* parent = caret->parent == m_items.GetRoot() ? nullptr : caret->parent;
    // Right opens a closed branch and then steps to its first child; left closes an open one and
    // then steps to the parent. Backspace goes to the parent at once. On the first level there is
    // no parent, and SelectByKey does nothing with null.
    if (key == VK_ADD || (key == VK_RIGHT && !expanded)) {
        Expand(m_caret, TVE_EXPAND, true);
    } else if (key == VK_SUBTRACT || (key == VK_LEFT && expanded)) {
        Expand(m_caret, TVE_COLLAPSE, true);
    } else if (key == VK_RIGHT) {
        SelectByKey(caret->firstChild);
    } else if (key == VK_LEFT || key == VK_BACK) {
        SelectByKey(parent);
    } else if (key == VK_RETURN) {
        TellNotify(NM_RETURN);
    }
}

void CTreeView::OnCharacter(wchar_t character) {
    const int64_t now = GetMessageTime();
    STreeItem* caret = m_items.Find(m_caret);
    const auto& rows = m_items.GetRows();
    // A blank counts only within a text being typed. The test for empty rows must come before the
    // division by count below.
    if (character < L' ' || (character == L' ' && !m_typeAhead.IsTyping(now)) || rows.empty()) {
        return;
    }
    const int count = static_cast<int>(rows.size());
    // If Type answers true the search starts below the caret, else at the caret itself, which may
    // match again. Without a caret start can be -1, which the loop lifts to 0.
    const int start = (caret ? m_items.GetRow(caret) : -1) + (m_typeAhead.Type(character, now) ? 1 : 0);
    for (int i = 0; i < count; ++i) {
        // Wraps round: with 5 rows and the caret on the last, start can be 5, and 5 % 5 = 0 goes
        // on at the top.
        STreeItem* item = rows[(std::max(0, start) + i) % count];
        if (BeginsWith(item->text, m_typeAhead.GetTyped())) {
            return SelectByKey(item);
        }
    }
}

// --- Painting ---

void CTreeView::Paint(HDC dc, const RECT& client) {
    RECT dirty;
    if (GetClipBox(dc, &dirty) == NULLREGION) {
        return;
    }
    const HBRUSH background = CreateSolidBrush(IsWindowEnabled(m_window) ? look::kSurface : look::kFace);
    FillRect(dc, &client, background);
    DeleteObject(background);
    CSelectedObject font(dc, GetFont());
    SetBkMode(dc, TRANSPARENT);
    const auto& rows = m_items.GetRows();
    const int first = std::max<int>(0, (dirty.top + GetScroll().y) / m_rowHeight);
    const int widest = m_widest;
    for (int row = first; row < static_cast<int>(rows.size()); ++row) {
        const SPlaces places = GetPlaces(rows[row], row);
        if (places.row.top >= dirty.bottom) {
            break;
        }
        PaintItem(dc, rows[row], places);
    }
    // GetPlaces may have measured rows wider than those before. They keep their width, so painting
    // the same rows again does not come here a second time.
    if (m_widest != widest) {
        OnContentChanged();
    }
}

void CTreeView::PaintItem(HDC dc, STreeItem* item, const SPlaces& places) {
    // The pressed item is drawn as selected before Select has run, with its selected image too.
    const bool selected = (item->state & TVIS_SELECTED) || (m_pressed && item->handle == m_pressed);
    const bool enabled = IsWindowEnabled(m_window) != 0;
    const RECT mark =
        HasStyle(TVS_FULLROWSELECT)
            ? RECT{places.row.left + 2, places.row.top, places.row.right - 2, places.row.bottom}
            : RECT{places.image.left - 2, places.row.top, places.label.right, places.row.bottom};
    if (selected) {
        look::RoundBox(dc, mark, IsFocused() || m_pressed ? look::kSelected : look::kSelectedIdle, CLR_NONE);
    } else if (IsHotRow(item->row)) {
        look::RoundBox(dc, mark, look::kHot, CLR_NONE);
    }
    if (item->handle == m_caret && ShowsFocusMark()) {
        look::FocusRing(dc, mark);
    }
    if (HasButton(item)) {
        // A branch without items points right even if it is marked expanded, as nothing is open
        // under it.
        look::Glyph(dc, places.button,
                    CTreeItems::IsExpanded(item) && item->firstChild ? look::EGlyph::ChevronDown
                                                                     : look::EGlyph::ChevronRight,
                    enabled ? look::kTextSoft : look::kTextOff);
    }
    if (m_images) {
        DrawRowImage(dc, m_images, selected ? item->selectedImage : item->image, places.image);
    }
    RECT label = places.label;
    label.left += kLabelPadding;
    SetTextColor(dc, enabled ? look::kText : look::kTextOff);
    // DT_NOPREFIX keeps an ampersand in the text from becoming an underline.
    DrawTextW(dc, item->text.c_str(), -1, &label, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_NOCLIP);
}

}  // namespace

// Ties CTreeView to the class name WC_TREEVIEWW; the rest stands in the unnamed namespace, so this
// is the only way in from other files.
void RegisterTreeView() {
    CControlWindow::Register<CTreeView>(WC_TREEVIEWW);
}
