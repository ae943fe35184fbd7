/*
 * Measures, places, paints and hit-tests the window of one open menu; choosing an item is left to
 * the caller. The constructor lays out the items first, since their size decides where the window
 * goes, then creates the window and hands it the object's address, through which the window
 * procedure paints. Item places are kept for the whole menu, and m_offset turns them into places
 * in the window: drawing subtracts it, hit testing adds it. The items themselves are looked up by
 * the menu handle when needed, so they may differ from those that were measured.
 */
#include "platform/controls/MenuPopup.h"

#include <algorithm>

#include "platform/controls/ControlWindow.h"
#include "platform/display/Display.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"

namespace {

constexpr LPCWSTR kClass = L"#32768";
constexpr int kItemHeight = 24, kSeparatorHeight = 9, kGutter = 30, kTextGap = 24, kArrow = 22, kMargin = 4, kScrollArrow = 16;

// The bold font is made at the first call and shared by later ones, so callers must not delete
// what they get.
HFONT GetMenuFont(bool isBold) {
    static const HFONT bold = [] {
        LOGFONTW font{};
        GetObjectW(GetStockObject(DEFAULT_GUI_FONT), sizeof font, &font);
        font.lfWeight = FW_BOLD;
        return CreateFontIndirectW(&font);
    }();
    return isBold ? bold : static_cast<HFONT>(GetStockObject(DEFAULT_GUI_FONT));
}

int GetWidth(HDC dc, const std::wstring& text, UINT format) {
    RECT rect{};
    DrawTextW(dc, text.c_str(), static_cast<int>(text.size()), &rect, DT_CALCRECT | DT_SINGLELINE | format);
    return rect.right;
}

}  // namespace

void CMenuPopup::Register() {
    WNDCLASSEXW description{};
    description.cbSize = sizeof description;
    description.style = CS_SAVEBITS | CS_DROPSHADOW | CS_GLOBALCLASS;
    description.lpfnWndProc = Procedure;
    description.cbWndExtra = sizeof(LONG_PTR);
    description.lpszClassName = kClass;
    RegisterClassExW(&description);
}

CMenuPopup::CMenuPopup(HMENU menu, HWND owner, const RECT& anchor, bool beside, UINT flags) : m_menu(menu), m_owner(owner) {
    Measure();
    const RECT work = GetDesktopWorkArea();
    m_height = std::min<int>(m_size.cy, work.bottom - work.top);
    // Beside an item the window overlaps it by two pixels and starts kMargin higher. As the first
    // item lies at kMargin + 1, it comes out one pixel below the anchor's top.
    int x = beside ? anchor.right - 2 : anchor.left, y = beside ? anchor.top - kMargin : anchor.bottom;
    if (flags & TPM_RIGHTALIGN)
        x = anchor.right - m_size.cx;
    else if (flags & TPM_CENTERALIGN)
        x = (anchor.left + anchor.right - m_size.cx) / 2;
    if (flags & TPM_BOTTOMALIGN)
        y = anchor.top - m_height;
    else if (flags & TPM_VCENTERALIGN)
        y = (anchor.top + anchor.bottom - m_height) / 2;
    // On the other side when there is no room on this one.
    if (beside && x + m_size.cx > work.right && anchor.left - m_size.cx >= work.left)
        x = anchor.left - m_size.cx + 2;
    // Goes above the anchor when there is too little room below and enough above. With the work
    // area from 0 to 1000, an anchor from 900 to 920 and a height of 200, y changes from 920 to
    // 700.
    if (!beside && y + m_height > work.bottom && anchor.top - m_height >= work.top)
        y = anchor.top - m_height;
    x = std::max<int>(work.left, std::min<int>(x, work.right - m_size.cx));
    y = std::max<int>(work.top, std::min<int>(y, work.bottom - m_height));
    m_window = CreateWindowExW(WS_EX_TOPMOST | WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE, kClass, L"", WS_POPUP, x, y, m_size.cx,
                               m_height, owner, nullptr, nullptr, this);
    ShowWindow(m_window, SW_SHOWNOACTIVATE);
}

CMenuPopup::~CMenuPopup() {
    // The window may be gone already, as it dies with its owner. Otherwise the pointer is cleared
    // first, so that messages sent during the destruction no longer reach this object.
    if (IsWindow(m_window)) {
        SetWindowLongPtrW(m_window, 0, 0);
        DestroyWindow(m_window);
    }
}

// Fills m_places in the order of the items, so that an item's number finds its place, and sets
// m_size to the whole menu. A handle without a record leaves both empty.
void CMenuPopup::Measure() {
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(m_menu);
    if (!menu)
        return;
    const HDC dc = GetDC(nullptr);
    // Columns begin at items that say so.
    size_t first = 0;
    int left = 1, bottom = 0;
    // The width of a column is known only at its end; until then its items have right equal to
    // left. This widens the items from first up to end and moves on to the next column.
    const auto finishColumn = [&](size_t end, int width) {
        for (size_t i = first; i < end; ++i)
            m_places[i].right = left + width;
        left += width;
        first = end;
    };
    int y = kMargin + 1, texts = 0, widest = 0;
    m_gutter = kGutter;
    for (size_t i = 0; i < menu->items.size(); ++i) {
        const CMenuItem& item = menu->items[i];
        // The test against first keeps a break on the first item of a column from closing an empty
        // column.
        if (i > first && (item.type & (MF_MENUBREAK | MF_MENUBARBREAK))) {
            finishColumn(i, std::max(widest, texts + m_shortcuts));
            y = kMargin + 1;
            texts = widest = 0;
        }
        int height = item.IsSeparator() ? kSeparatorHeight : kItemHeight;
        if (item.type & MFT_OWNERDRAW) {
            // The owner gets the usual height as a proposal and writes its own size back. The
            // limits keep any answer within a height of 1 to 1000 and a width of 4000.
            MEASUREITEMSTRUCT measure{ODT_MENU, 0, item.id, 0, static_cast<UINT>(height), item.data};
            SendMessageW(m_owner, WM_MEASUREITEM, 0, reinterpret_cast<LPARAM>(&measure));
            height = std::clamp<int>(static_cast<int>(measure.itemHeight), 1, 1000);
            widest = std::max<int>(widest, static_cast<int>(std::min(measure.itemWidth, 4000u)));
        } else if (!item.IsSeparator()) {
            const CSelectedObject font(dc, GetMenuFont(item.state & MFS_DEFAULT));
            const std::wstring shortcut = item.GetShortcut();
            // Labels and shortcuts are measured apart, as shortcuts are aligned at the right. A
            // label of 80 and a shortcut of 40 give texts 30 + 80 + 24 = 134 and m_shortcuts 64,
            // so a width of 198.
            texts = std::max(texts, m_gutter + GetWidth(dc, item.GetLabel(), 0) + kTextGap);
            if (!shortcut.empty())
                m_shortcuts = std::max(m_shortcuts, GetWidth(dc, shortcut, DT_NOPREFIX) + kTextGap);
            else
                widest = std::max(widest, texts + kArrow);
        }
        m_places.push_back({left, y, left, y + height});
        y += height;
        bottom = std::max(bottom, y);
    }
    finishColumn(menu->items.size(), std::max({widest, texts + m_shortcuts, 120}));
    ReleaseDC(nullptr, dc);
    m_size = {left + 1, std::max(bottom, kMargin + 1 + kItemHeight / 2) + kMargin + 1};
}

void CMenuPopup::SetHot(int item) {
    if (item == m_hot)
        return;
    m_hot = item;
    if (item >= 0 && NeedsScrolling()) {
        const RECT& place = m_places[static_cast<size_t>(item)];
        // Scroll takes a distance, so the present offset is subtracted. An item at 125 with an
        // offset of 200 asks for 125 - 16 - 4 - 200 = -95; the offset becomes 105 and the item
        // shows at 20, clear of the arrow.
        if (place.top < m_offset + kScrollArrow)
            Scroll(place.top - kScrollArrow - kMargin - m_offset);
        else if (place.bottom > m_offset + m_height - kScrollArrow)
            Scroll(place.bottom - m_height + kScrollArrow + kMargin - m_offset);
    }
    InvalidateRect(m_window, nullptr, FALSE);
}

bool CMenuPopup::Contains(POINT desktop) const {
    RECT rect;
    return GetWindowRect(m_window, &rect) && PtInRect(&rect, desktop);
}

int CMenuPopup::FindItem(POINT desktop) const {
    // An arrow that can still scroll hides the items under it; once it has reached its end, they
    // can be hit again.
    if (!Contains(desktop) || GetScrollStep(desktop))
        return -1;
    ScreenToClient(m_window, &desktop);
    desktop.y += m_offset;
    for (size_t i = 0; i < m_places.size(); ++i)
        if (PtInRect(&m_places[i], desktop))
            return static_cast<int>(i);
    return -1;
}

RECT CMenuPopup::GetItemRect(int item) const {
    if (item < 0 || item >= static_cast<int>(m_places.size()))
        return {};
    RECT rect = m_places[static_cast<size_t>(item)];
    OffsetRect(&rect, 0, -m_offset);
    MapWindowPoints(m_window, nullptr, reinterpret_cast<POINT*>(&rect), 2);
    return rect;
}

// Wraps around and passes over separators, but not over disabled items. With five items and none
// hot, step 1 starts from -1 and tries 0 first, step -1 starts from 5 and tries 4. A menu of
// nothing but separators gives -1 after one round.
int CMenuPopup::FindNext(int step) const {
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(m_menu);
    const int count = menu ? static_cast<int>(menu->items.size()) : 0;
    int at = m_hot < 0 && step < 0 ? count : m_hot;
    for (int tries = 0; tries < count; ++tries) {
        at = (at + step + count) % count;
        if (!menu->items[static_cast<size_t>(at)].IsSeparator())
            return at;
    }
    return -1;
}

void CMenuPopup::Scroll(int pixels) {
    // Clamped, so callers need not know the ends: a menu of 900 seen through 600 has offsets from
    // 0 to 300.
    m_offset = std::clamp(m_offset + pixels, 0, std::max<int>(0, m_size.cy - m_height));
    InvalidateRect(m_window, nullptr, FALSE);
}

int CMenuPopup::GetScrollStep(POINT desktop) const {
    if (!NeedsScrolling() || !Contains(desktop))
        return 0;
    ScreenToClient(m_window, &desktop);
    return desktop.y < kScrollArrow && m_offset > 0                                   ? -kItemHeight
           : desktop.y >= m_height - kScrollArrow && m_offset < m_size.cy - m_height ? kItemHeight
                                                                                     : 0;
}

LRESULT CALLBACK CMenuPopup::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // CreateWindowExW sends this before it returns, when m_window is not yet set, so the object
    // comes from the creation data. Before that, and after the destructor has cleared it, popup is
    // null.
    if (message == WM_NCCREATE)
        SetWindowLongPtrW(window, 0, reinterpret_cast<LONG_PTR>(reinterpret_cast<const CREATESTRUCTW*>(lParam)->lpCreateParams));
    const auto* const popup = reinterpret_cast<const CMenuPopup*>(GetWindowLongPtrW(window, 0));
    switch (message) {
        case WM_PAINT: {
            PAINTSTRUCT paint;
            const HDC dc = BeginPaint(window, &paint);
            if (popup)
                popup->Paint(dc);
            EndPaint(window, &paint);
            return 0;
        }
        case WM_ERASEBKGND:
            // Paint fills the whole window itself; erasing first would make it flicker.
            return 1;
        case WM_MOUSEACTIVATE:
            return MA_NOACTIVATE;
        default:
            return DefWindowProcW(window, message, wParam, lParam);
    }
}

void CMenuPopup::Paint(HDC dc) const {
    const RECT all{0, 0, m_size.cx, m_height};
    const HBRUSH surface = CreateSolidBrush(look::kSurface);
    FillRect(dc, &all, surface);
    DeleteObject(surface);
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(m_menu);
    SetBkMode(dc, TRANSPARENT);
    // The places date from the opening. Items that the owner has added since then have none and
    // are left out.
    for (size_t i = 0; menu && i < menu->items.size() && i < m_places.size(); ++i) {
        RECT rect = m_places[i];
        OffsetRect(&rect, 0, -m_offset);
        if (rect.bottom > 0 && rect.top < m_height)
            PaintItem(dc, menu->items[i], rect, static_cast<int>(i) == m_hot);
    }
    // Drawn after the items, to cover those that reach under the arrows.
    if (NeedsScrolling())
        for (const bool isTop : {true, false}) {
            const RECT place{1, isTop ? 1 : m_height - kScrollArrow, m_size.cx - 1, isTop ? kScrollArrow : m_height - 1};
            const HBRUSH face = CreateSolidBrush(look::kSurface);
            FillRect(dc, &place, face);
            DeleteObject(face);
            const bool canMove = isTop ? m_offset > 0 : m_offset < m_size.cy - m_height;
            look::Glyph(dc, place, isTop ? look::EGlyph::ChevronUp : look::EGlyph::ChevronDown, canMove ? look::kText : look::kTextOff);
        }
    const HBRUSH border = CreateSolidBrush(look::kBorder);
    FrameRect(dc, &all, border);
    DeleteObject(border);
}

void CMenuPopup::PaintItem(HDC dc, const CMenuItem& item, RECT rect, bool isHot) const {
    if (item.IsSeparator()) {
        look::HorizontalLine(dc, rect.left + look::kPadding, rect.right - look::kPadding, (rect.top + rect.bottom) / 2, look::kDivider);
        return;
    }
    if (item.type & MFT_OWNERDRAW) {
        DrawByOwner(dc, item, rect, isHot);
        return;
    }
    const RECT mark{rect.left + 3, rect.top + 1, rect.right - 3, rect.bottom - 1};
    if (isHot)
        look::RoundBox(dc, mark, item.IsEnabled() ? look::kSelected : look::kFace, CLR_INVALID);
    const COLORREF colour = item.IsEnabled() ? look::kText : look::kTextOff;
    const RECT gutter{rect.left + 4, rect.top, rect.left + m_gutter - 2, rect.bottom};
    // The item's own picture goes first; without one, its state decides between the checked and
    // the unchecked picture. If that is missing too, a checked item gets a glyph.
    const HBITMAP picture = item.bitmap ? item.bitmap : item.state & MFS_CHECKED ? item.checked : item.unchecked;
    if (picture) {
        BITMAP size{};
        GetObjectW(picture, sizeof size, &size);
        if ((item.state & MFS_CHECKED) && item.bitmap)
            look::RoundBox(dc, {gutter.left, rect.top + 1, gutter.right, rect.bottom - 1}, look::kPressed, CLR_INVALID);
        DrawBitmap(dc, (gutter.left + gutter.right - size.bmWidth) / 2, (rect.top + rect.bottom - size.bmHeight) / 2, picture);
    } else if (item.state & MFS_CHECKED) {
        look::Glyph(dc, gutter, item.type & MFT_RADIOCHECK ? look::EGlyph::Radio : look::EGlyph::Check, colour);
    }
    const CSelectedObject font(dc, GetMenuFont(item.state & MFS_DEFAULT));
    RECT text{rect.left + m_gutter, rect.top, rect.right - look::kPadding, rect.bottom};
    SetTextColor(dc, colour);
    const std::wstring label = item.GetLabel(), shortcut = item.GetShortcut();
    DrawTextW(dc, label.c_str(), static_cast<int>(label.size()), &text, DT_SINGLELINE | DT_VCENTER);
    if (!shortcut.empty()) {
        text.right -= look::kPadding;
        SetTextColor(dc, item.IsEnabled() ? look::kTextSoft : look::kTextOff);
        DrawTextW(dc, shortcut.c_str(), static_cast<int>(shortcut.size()), &text, DT_SINGLELINE | DT_VCENTER | DT_RIGHT | DT_NOPREFIX);
    }
    if (item.submenu)
        look::Glyph(dc, {rect.right - kArrow, rect.top, rect.right - 4, rect.bottom}, look::EGlyph::ChevronRight, colour);
}

void CMenuPopup::DrawByOwner(HDC dc, const CMenuItem& item, const RECT& rect, bool isHot) const {
    DRAWITEMSTRUCT draw{};
    draw.CtlType = ODT_MENU;
    draw.itemID = item.id;
    draw.itemAction = ODA_DRAWENTIRE;
    draw.itemState = (isHot ? ODS_SELECTED : 0) | (item.IsEnabled() ? 0 : ODS_GRAYED | ODS_DISABLED) |
                     (item.state & MFS_CHECKED ? ODS_CHECKED : 0) | (item.state & MFS_DEFAULT ? ODS_DEFAULT : 0);
    // For menus this field carries the menu handle, not a window.
    draw.hwndItem = reinterpret_cast<HWND>(m_menu);
    draw.hDC = dc;
    draw.rcItem = rect;
    draw.itemData = item.data;
    // The owner may change fonts, colours and clipping; restoring the state keeps that from the
    // items drawn next.
    const int saved = SaveDC(dc);
    IntersectClipRect(dc, rect.left, rect.top, rect.right, rect.bottom);
    SendMessageW(m_owner, WM_DRAWITEM, 0, reinterpret_cast<LPARAM>(&draw));
    RestoreDC(dc, saved);
}
