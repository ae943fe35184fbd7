/*
 * Arranges child windows in bands that stand in rows, and lets the user drag the bands by their
 * grippers. Messages fill or change the entries of one vector, whose order is the order on the
 * screen. Layout then breaks the entries into rows, gives each visible one a rectangle, moves the
 * children there and tells the parent if the height has changed. Painting, hit tests and dragging
 * read the rectangles of the last layout, so a changed band needs a new Layout. Notices to the
 * parent may change the bands or destroy the window before they return.
 */
#include "platform/controls/Rebar.h"

#include <algorithm>
#include <vector>

#include "platform/controls/BarControls.h"
#include "platform/controls/ControlText.h"
#include "platform/controls/ControlWindow.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"

namespace {

constexpr int kGripper = 9, kGap = 4, kRowGap = 2;

// The width is what the band would like to have, header included, and rect is what Layout gave it.
// The child is not owned: it is shown, hidden and moved, but not destroyed with the band.
struct CBand {
    int number = 0;  // never that of another band; ids may be
    UINT style = 0, id = 0;
    std::wstring text;
    int image = -1;
    HWND child = nullptr;
    int leastWidth = 0, leastHeight = 0, width = 0, ideal = 0;
    int mostHeight = 0, step = 0;
    LPARAM data = 0;
    COLORREF foreground = CLR_DEFAULT, background = CLR_DEFAULT;
    int header = -1;
    RECT rect{};  // lengths run along the bar, also in a vertical one
    int row = 0;

    bool IsHidden() const { return style & RBBS_HIDDEN; }
};

// A vertical bar is a horizontal one on its side: rectangles are turned at the border of this class.
class CRebar : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;

    bool IsVertical() const { return HasStyle(CCS_VERT); }
    // Turning swaps the axes, so the same method serves both ways: {0, 10, 30, 200} becomes {10,
    // 0, 200, 30}, and that turns back into the first.
    RECT Turn(const RECT& rect) const { return IsVertical() ? RECT{rect.top, rect.left, rect.bottom, rect.right} : rect; }
    POINT Turn(POINT point) const { return IsVertical() ? POINT{point.y, point.x} : point; }
    // RBBS_NOGRIPPER and RBBS_FIXEDSIZE win over RBBS_GRIPPERALWAYS. Otherwise the answer depends
    // on the number of bands, hidden ones included, so a second band can widen the header of the
    // first.
    bool HasGripper(const CBand& band) const {
        return !(band.style & (RBBS_NOGRIPPER | RBBS_FIXEDSIZE)) && ((band.style & RBBS_GRIPPERALWAYS) || m_bands.size() > 1);
    }
    int GetHeader(const CBand& band) const;
    // Room for the header and at least 16 pixels after it, so that a band without a least width
    // can still be seen.
    int GetLeast(const CBand& band) const { return GetHeader(band) + std::max(band.leastWidth, 16); }

    void Take(const REBARBANDINFOW& info, CBand* band);
    void Read(const CBand& band, REBARBANDINFOW* info) const;
    void Layout();
    void PlaceChildren();
    void FitToParent();
    LRESULT Tell(int code, size_t band);

    void OnPress(POINT point);
    void OnDrag(POINT point);
    void OnRelease();

    std::vector<CBand> m_bands;
    HIMAGELIST m_images = nullptr;
    int m_height = 0, m_rows = 0;
    // Indexes shift when bands are moved or deleted, so a drag remembers the number instead.
    // Numbers start at 1, which leaves -1 free for "none".
    int m_lastNumber = 0;
    int m_dragged = -1;  // number of the band that follows the pointer
    int m_grabbed = 0;   // where it was taken hold of
    bool m_hasMoved = false, m_isPlacing = false;
};

// The part before the child: gripper, text and image, each of the last two with a gap. A gripper,
// a text 40 wide and an image 16 wide make 9 + 44 + 20 = 73. Paint has to advance by the same
// amounts.
int CRebar::GetHeader(const CBand& band) const {
    if (band.header >= 0)
        return band.header;
    int width = HasGripper(band) ? kGripper : kGap / 2;
    if (!band.text.empty())
        width += GetTextWidth(band.text) + kGap;
    if (band.image >= 0 && m_images) {
        int size = 0, other = 0;
        ImageList_GetIconSize(m_images, &size, &other);
        width += size + kGap;
    }
    return width;
}

// Takes over only the fields named in the mask, so a caller can change one thing and keep the
// rest. It does not arrange anything; the callers run Layout afterwards.
void CRebar::Take(const REBARBANDINFOW& info, CBand* band) {
    // The style comes first, because the branch for the child below asks whether the band is
    // hidden now.
    if (info.fMask & RBBIM_STYLE) {
        const bool wasHidden = band->IsHidden();
        band->style = info.fStyle;
        if (wasHidden && !band->IsHidden() && band->child)
            ShowWindow(band->child, SW_SHOWNA);
    }
    if (info.fMask & RBBIM_COLORS)
        band->foreground = info.clrFore, band->background = info.clrBack;
    // A null text clears the old one; a std::wstring must not be given a null pointer.
    if (info.fMask & RBBIM_TEXT)
        band->text = info.lpText ? info.lpText : L"";
    if (info.fMask & RBBIM_IMAGE)
        band->image = info.iImage;
    if (info.fMask & RBBIM_CHILD) {
        band->child = info.hwndChild;
        if (band->child) {
            SetParent(band->child, m_window);
            if (!band->IsHidden())
                ShowWindow(band->child, SW_SHOWNA);
        }
    }
    if (info.fMask & RBBIM_CHILDSIZE) {
        band->leastWidth = static_cast<int>(info.cxMinChild);
        band->leastHeight = static_cast<int>(info.cyMinChild);
        // A caller that states a smaller structure leaves these two values as they were.
        if (info.cbSize >= sizeof(REBARBANDINFOW)) {
            band->mostHeight = static_cast<int>(info.cyMaxChild);
            band->step = static_cast<int>(info.cyIntegral);
        }
    }
    if (info.fMask & RBBIM_SIZE)
        band->width = static_cast<int>(info.cx);
    if (info.fMask & RBBIM_ID)
        band->id = info.wID;
    if (info.fMask & RBBIM_IDEALSIZE)
        band->ideal = static_cast<int>(info.cxIdeal);
    if (info.fMask & RBBIM_LPARAM)
        band->data = info.lParam;
}

void CRebar::Read(const CBand& band, REBARBANDINFOW* info) const {
    if (info->fMask & RBBIM_STYLE)
        info->fStyle = band.style;
    if (info->fMask & RBBIM_COLORS)
        info->clrFore = band.foreground, info->clrBack = band.background;
    if ((info->fMask & RBBIM_TEXT) && info->lpText)
        CopyText(band.text, info->lpText, info->cch);
    if (info->fMask & RBBIM_IMAGE)
        info->iImage = band.image;
    if (info->fMask & RBBIM_CHILD)
        info->hwndChild = band.child;
    if (info->fMask & RBBIM_CHILDSIZE) {
        info->cxMinChild = static_cast<UINT>(band.leastWidth);
        info->cyMinChild = static_cast<UINT>(band.leastHeight);
        info->cyChild = static_cast<UINT>(std::max<LONG>(0, band.rect.bottom - band.rect.top));
        info->cyMaxChild = static_cast<UINT>(band.mostHeight);
        info->cyIntegral = static_cast<UINT>(band.step);
    }
    // Answers with the width on the screen; before the first layout the rectangle is empty, and
    // the wanted width is given instead.
    if (info->fMask & RBBIM_SIZE)
        info->cx = static_cast<UINT>(band.rect.right > band.rect.left ? band.rect.right - band.rect.left : band.width);
    if (info->fMask & RBBIM_ID)
        info->wID = band.id;
    if (info->fMask & RBBIM_IDEALSIZE)
        info->cxIdeal = static_cast<UINT>(band.ideal);
    if (info->fMask & RBBIM_LPARAM)
        info->lParam = band.data;
}

// Works as if the bar were horizontal: it gathers the bands of a row, takes the tallest as the
// height of the row, shares out the width and goes on below. The wanted widths are only read, so a
// band gets its old width back when the bar grows again.
void CRebar::Layout() {
    const RECT client = Turn(GetClient());
    const int room = std::max<int>(client.right, 1);
    const int before = m_height;
    int y = IsVertical() ? 1 : 0, row = 0;  // beside the line at the left
    for (size_t first = 0; first < m_bands.size();) {
        // What stands together in a row: until a break, or until there is no room for more.
        std::vector<size_t> members;
        size_t next = first;
        int needed = 0;
        for (; next < m_bands.size(); ++next) {
            const CBand& band = m_bands[next];
            // A hidden band is passed over but keeps its place in the order. Its rect and row stay
            // those of an earlier layout, so whoever reads them must ask IsHidden first.
            if (band.IsHidden())
                continue;
            // The first band of a row is taken even if it is too wide or carries a break. Without
            // that the row would stay empty and the outer loop would not move on.
            if (!members.empty() && ((band.style & RBBS_BREAK) || needed + GetLeast(band) > room))
                break;
            members.push_back(next);
            needed += GetLeast(band);
        }
        int height = 0;
        for (const size_t i : members)
            height = std::max(height, m_bands[i].leastHeight);
        // Each gets the width that it had; the last one takes the rest.
        int x = 0, rest = room - needed;
        for (size_t i = 0; i < members.size(); ++i) {
            CBand& band = m_bands[members[i]];
            const int least = GetLeast(band);
            // With room for 400, least widths of 50 and 60 and a wanted width of 150 for the
            // first, 290 are left over: the first takes 100 of them and ends at 150, the last
            // takes 190 and ends at 400. If a single band is wider than the bar, the rest is
            // negative and counts as 0 below.
            const int extra = i + 1 == members.size() ? rest : std::clamp(band.width - least, 0, std::max(rest, 0));
            band.rect = {x, y, x + least + std::max(extra, 0), y + height};
            band.row = row;
            x = band.rect.right;
            rest -= extra;
        }
        if (!members.empty()) {
            y += height + kRowGap;
            ++row;
        }
        first = next;
    }
    m_rows = row;
    // The gap below the last row is part of the height: two rows of 22 make 48, or 49 in a
    // vertical bar, which begins at 1. With no visible band the height is 0.
    m_height = row ? y : 0;
    PlaceChildren();
    Invalidate();
    // Only a changed height goes to the parent. A parent that resizes the bar in answer causes
    // another layout, and the exchange ends once the height stays the same.
    if (m_height != before) {
        FitToParent();
        NMHDR header{};
        TellNotify(RBN_HEIGHTCHANGE, &header);
    }
}

void CRebar::PlaceChildren() {
    // A child may change the bands when it hears of its new size.
    for (size_t i = 0; i < m_bands.size(); ++i) {
        const CBand& band = m_bands[i];
        if (!band.child)
            continue;
        if (band.IsHidden()) {
            ShowWindow(band.child, SW_HIDE);
            continue;
        }
        // A copy, because MoveWindow sends messages to the child at once, and these may change the
        // vector behind the reference.
        RECT place = band.rect;
        place.left += GetHeader(band);
        // A band narrower than its header leaves a child of width 0, not a negative one.
        place.right = std::max(place.left, place.right - kGap);
        if (!HasStyle(RBS_VARHEIGHT) || band.leastHeight < place.bottom - place.top) {
            const int height = std::max<int>(band.leastHeight, 1);
            // The child is centred in its row: a child 22 high in a row of 30 starts 4 pixels
            // below the top.
            place.top += (place.bottom - place.top - height) / 2;
            place.bottom = place.top + height;
        }
        const RECT turned = Turn(place);
        MoveWindow(band.child, turned.left, turned.top, turned.right - turned.left, turned.bottom - turned.top, TRUE);
    }
}

void CRebar::FitToParent() {
    FitBarToParent(m_window, m_height, &m_isPlacing);
}

// The number here is an index. One past the end is allowed and leaves style, id and data at 0, as
// when a dragged band is no longer there on release.
LRESULT CRebar::Tell(int code, size_t number) {
    NMREBAR notice{};
    notice.uBand = static_cast<UINT>(number);
    if (number < m_bands.size()) {
        notice.fStyle = m_bands[number].style;
        notice.wID = m_bands[number].id;
        notice.lParam = m_bands[number].data;
    }
    return TellNotify(code, &notice.hdr);
}

// --- Dragging bands ---

void CRebar::OnPress(POINT point) {
    for (size_t i = 0; i < m_bands.size(); ++i) {
        const CBand& band = m_bands[i];
        // Only the header takes hold of a band, and only if the band has a gripper.
        if (band.IsHidden() || !HasGripper(band) || !PtInRect(&band.rect, point) || point.x >= band.rect.left + GetHeader(band))
            continue;
        // Kept in a local, because the notice below may change the bands and leave the reference
        // dangling.
        const int number = band.number;
        m_grabbed = point.x - band.rect.left;
        // An answer other than 0 forbids the drag. The window may also be gone by now, and then
        // its fields must not be touched.
        if (Tell(RBN_BEGINDRAG, i) || !IsAlive())
            return;
        m_dragged = number;
        m_hasMoved = false;
        SetCapture(m_window);
        return;
    }
}

// Runs for each move of the pointer and changes the order, breaks or widths at once, so the user
// sees the result while dragging. Outside the height of its row the band changes rows; inside, it
// moves along the row. A band deleted in the meantime is not found, and nothing happens.
void CRebar::OnDrag(POINT point) {
    const auto found = std::find_if(m_bands.begin(), m_bands.end(), [&](const CBand& band) { return band.number == m_dragged; });
    if (found == m_bands.end())
        return;
    const auto from = static_cast<size_t>(found - m_bands.begin());
    // Where the left edge of the band would be if it followed the pointer exactly, since the band
    // was grabbed some way in from that edge.
    const int row = found->row, left = point.x - m_grabbed;
    const bool isAbove = point.y < found->rect.top, isBelow = point.y >= found->rect.bottom;
    if (isAbove || isBelow) {
        // Into the row under the pointer, or into a new one at the end.
        size_t to = m_bands.size();
        for (size_t i = 0; i < m_bands.size(); ++i)
            if (i != from && !m_bands[i].IsHidden() && point.y >= m_bands[i].rect.top && point.y < m_bands[i].rect.bottom + kRowGap && left >= m_bands[i].rect.left)
                to = i + 1;
        const bool isNewRow = to == m_bands.size() && point.y >= m_height;
        if (to == m_bands.size() && !isNewRow && (m_bands.empty() || m_bands.back().row != row))
            return;
        // Who stood behind it in its row now begins the row.
        if (found->style & RBBS_BREAK)
            for (size_t i = from + 1; i < m_bands.size(); ++i)
                if (!m_bands[i].IsHidden()) {
                    if (m_bands[i].row == row)
                        m_bands[i].style |= RBBS_BREAK;
                    break;
                }
        // Copied before the erase, which destroys the entry and makes the iterator invalid.
        CBand band = *found;
        // Only a band that opens a new row carries a break; in an existing row it would split that
        // row.
        band.style = isNewRow ? band.style | RBBS_BREAK : band.style & ~RBBS_BREAK;
        if (isNewRow && row == m_rows - 1 && (from == 0 || m_bands[from - 1].row != row))
            return;  // it is alone in the last row already
        m_bands.erase(found);
        // The target was counted with the band still in the vector, so it moves down by one if it
        // lay behind: A of A B C with target 2 goes to index 1 and gives B A C.
        m_bands.insert(m_bands.begin() + static_cast<std::ptrdiff_t>(std::min(to > from ? to - 1 : to, m_bands.size())), band);
        m_hasMoved = true;
        Layout();
        return;
    }
    // Along the row: the neighbour before it gives or takes width, and is passed when there is no more to take.
    size_t before = from;
    // If there is no visible band before it, the last decrement wraps round to the largest size_t,
    // and the test for the size below fails.
    while (before-- > 0)
        if (!m_bands[before].IsHidden())
            break;
    if (before < m_bands.size() && m_bands[before].row == row) {
        CBand& neighbour = m_bands[before];
        // Take a neighbour at 100 with a least width of 60. Left of 130 the two change places; at
        // 140 the neighbour is held at 60; at 180 it gets 80.
        if (left < neighbour.rect.left + GetLeast(neighbour) / 2) {
            const UINT breaks = neighbour.style & RBBS_BREAK;
            // The break belongs to whoever begins the row, so it passes to the dragged band before
            // the two are swapped. If the neighbour kept it, the row would split between them.
            neighbour.style &= ~RBBS_BREAK;
            found->style |= breaks;
            std::swap(m_bands[before], m_bands[from]);
        } else {
            // Only the wanted width is set; Layout limits it to the room there is and gives the
            // rest to the last band of the row.
            neighbour.width = std::max(GetLeast(neighbour), left - static_cast<int>(neighbour.rect.left));
        }
        m_hasMoved = true;
        Layout();
        return;
    }
    // The first one of a row passes its right neighbour.
    for (size_t i = from + 1; i < m_bands.size(); ++i) {
        if (m_bands[i].IsHidden())
            continue;
        if (m_bands[i].row == row && left > m_bands[i].rect.left) {
            // After the swap index i holds the dragged band and from holds the new first one, so
            // the break goes from i to from.
            std::swap(m_bands[from], m_bands[i]);
            const UINT breaks = m_bands[i].style & RBBS_BREAK;
            m_bands[i].style &= ~RBBS_BREAK;
            m_bands[from].style |= breaks;
            m_hasMoved = true;
            Layout();
        }
        return;
    }
}

// Ends the drag and tells the parent, with a second notice only if something has moved. The index
// is looked up first, while m_dragged still names the band.
void CRebar::OnRelease() {
    const auto found = std::find_if(m_bands.begin(), m_bands.end(), [&](const CBand& band) { return band.number == m_dragged; });
    const auto number = static_cast<size_t>(found - m_bands.begin());
    const bool hasMoved = m_hasMoved;
    // Cleared before the capture is released, because ReleaseCapture sends WM_CAPTURECHANGED to
    // this window while it runs.
    m_dragged = -1;
    if (GetCapture() == m_window)
        ReleaseCapture();
    Tell(RBN_ENDDRAG, number);
    if (hasMoved && IsAlive())
        Tell(RBN_LAYOUTCHANGED, number);
}

// --- Messages ---

LRESULT CRebar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // Messages about one band carry its index in wParam. A -1 turns into a huge unsigned value and
    // so names no band.
    const bool isBand = wParam < m_bands.size();
    auto* const info = reinterpret_cast<REBARBANDINFOW*>(lParam);
    // Has a meaning only for mouse messages; with others lParam is no position, and the point is
    // not used.
    const POINT point = Turn(POINT{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
    switch (message) {
        case WM_SIZE:
            FitToParent();
            Layout();
            FitToParent();  // in the new width there may be fewer rows
            return 0;
        case WM_LBUTTONDOWN:
            OnPress(point);
            return 0;
        case WM_MOUSEMOVE:
            if (m_dragged >= 0 && GetCapture() == m_window)
                OnDrag(point);
            break;
        case WM_LBUTTONUP:
            if (m_dragged >= 0)
                OnRelease();
            return 0;
        case WM_LBUTTONDBLCLK:
            if (HasStyle(RBS_DBLCLKTOGGLE))
                for (size_t i = 0; i < m_bands.size(); ++i)
                    if (!m_bands[i].IsHidden() && PtInRect(&m_bands[i].rect, point))
                        return SendMessageW(m_window, RB_MAXIMIZEBAND, i, 0);
            return 0;
        // Also comes when another window takes the capture; the band then stays where the last
        // move put it.
        case WM_CAPTURECHANGED:
            m_dragged = -1;
            return 0;
        case WM_SETCURSOR: {
            // WM_SETCURSOR carries no position, so the pointer is asked for. Children pass this
            // message up to their parent, and the test of wParam keeps the gripper's cursor away
            // from them.
            POINT at;
            GetCursorPos(&at);
            ScreenToClient(m_window, &at);
            at = Turn(at);
            for (const CBand& band : m_bands)
                if (reinterpret_cast<HWND>(wParam) == m_window && !band.IsHidden() && HasGripper(band) && PtInRect(&band.rect, at) && at.x < band.rect.left + kGripper) {
                    SetCursor(LoadCursorW(nullptr, IDC_SIZEALL));
                    return TRUE;
                }
            break;
        }
        case WM_COMMAND:
        case WM_NOTIFY:
        case WM_DRAWITEM:
        case WM_MEASUREITEM:
            // Children send their messages to this bar, as it is their parent, but the window
            // around it is the one that handles them. All but WM_COMMAND need the structure in
            // lParam, so without one they are dropped.
            return message == WM_COMMAND || lParam ? SendMessageW(GetParent(m_window), message, wParam, lParam) : 0;
        case RB_SETBARINFO:
            if (lParam && (reinterpret_cast<const REBARINFO*>(lParam)->fMask & 1))
                m_images = reinterpret_cast<const REBARINFO*>(lParam)->himl;
            return TRUE;
        case RB_GETBARINFO:
            if (lParam)
                reinterpret_cast<REBARINFO*>(lParam)->himl = m_images;
            return lParam != 0;
        case RB_INSERTBANDW: {
            if (!info)
                return FALSE;
            CBand band;
            band.number = ++m_lastNumber;
            Take(*info, &band);
            // An index outside the bands, such as -1, appends. The header is measured only after
            // the insertion, because a second band brings grippers: a width and ideal of 200 then
            // become 200 + 9 + 4 = 213 without text or image.
            const auto inserted = m_bands.insert(isBand ? m_bands.begin() + static_cast<std::ptrdiff_t>(wParam) : m_bands.end(), band);
            // As wide as all that its child shows: then its handle comes on top.
            if (inserted->width > 0 && inserted->width == inserted->ideal)
                inserted->width += GetHeader(*inserted) + kGap;
            Layout();
            return TRUE;
        }
        case RB_DELETEBAND:
            if (!isBand)
                return FALSE;
            // The child is hidden but lives on as a child of the bar, so its owner can still use
            // it.
            if (m_bands[wParam].child)
                ShowWindow(m_bands[wParam].child, SW_HIDE);
            m_bands.erase(m_bands.begin() + static_cast<std::ptrdiff_t>(wParam));
            Layout();
            return TRUE;
        case RB_SETBANDINFOW:
            if (!isBand || !info)
                return FALSE;
            Take(*info, &m_bands[wParam]);
            Layout();
            return TRUE;
        case RB_GETBANDINFOW:
            if (isBand && info)
                Read(m_bands[wParam], info);
            return isBand && info;
        case RB_GETBANDCOUNT: return static_cast<LRESULT>(m_bands.size());
        case RB_GETROWCOUNT: return m_rows;
        case RB_GETROWHEIGHT:
            // Layout gives all bands of a row the same height, so the first visible one answers
            // for the row.
            for (const CBand& band : m_bands)
                if (!band.IsHidden() && band.row == static_cast<int>(wParam))
                    return band.rect.bottom - band.rect.top;
            return 0;
        case RB_IDTOINDEX:
            for (size_t i = 0; i < m_bands.size(); ++i)
                if (m_bands[i].id == wParam)
                    return static_cast<LRESULT>(i);
            return -1;
        case RB_GETBARHEIGHT: return m_height;
        case RB_GETRECT:
            if (isBand && lParam)
                *reinterpret_cast<RECT*>(lParam) = Turn(m_bands[wParam].rect);
            return isBand && lParam;
        case RB_GETBANDBORDERS:
            if (isBand && lParam)
                *reinterpret_cast<RECT*>(lParam) = {GetHeader(m_bands[wParam]), 0, kGap, 0};
            return 0;
        case RB_SHOWBAND:
            if (!isBand)
                return FALSE;
            m_bands[wParam].style = lParam ? m_bands[wParam].style & ~RBBS_HIDDEN : m_bands[wParam].style | RBBS_HIDDEN;
            if (m_bands[wParam].child)
                ShowWindow(m_bands[wParam].child, lParam ? SW_SHOWNA : SW_HIDE);
            Layout();
            return TRUE;
        case RB_MOVEBAND: {
            if (!isBand || lParam < 0 || static_cast<size_t>(lParam) >= m_bands.size())
                return FALSE;
            // The target is the index in the final order, so it needs no correction after the
            // erase: moving 0 to 2 in A B C gives B C A.
            const CBand band = m_bands[wParam];
            m_bands.erase(m_bands.begin() + static_cast<std::ptrdiff_t>(wParam));
            m_bands.insert(m_bands.begin() + lParam, band);
            Layout();
            return TRUE;
        }
        case RB_MAXIMIZEBAND:
        case RB_MINIMIZEBAND:
            if (isBand) {
                CBand& band = m_bands[wParam];
                // Both extremes rely on Layout: 0 is raised to the least width, and 0x7FFF is cut
                // down to the room left in the row. The ideal width is without the header, so that
                // is added.
                band.width = message == RB_MINIMIZEBAND ? 0 : lParam && band.ideal ? band.ideal + GetHeader(band) : 0x7FFF;
                Layout();
            }
            return 0;
        default:
            break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

void CRebar::Paint(HDC dc, const RECT& client) {
    const HBRUSH face = CreateSolidBrush(look::kFace);
    FillRect(dc, &client, face);
    DeleteObject(face);
    const CSelectedObject font(dc, GetFont() ? GetFont() : GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    // Starts at the first row, so lines are drawn only between rows, in the gap above each later
    // one.
    int lastRow = 0;
    for (const CBand& band : m_bands) {
        if (band.IsHidden())
            continue;
        if (HasStyle(RBS_BANDBORDERS) && band.row != lastRow) {
            // The long end only makes the rectangle valid for turning; the line itself ends at the
            // edge of the client.
            const RECT line = Turn(RECT{0, band.rect.top - 1, 0x7FFF, band.rect.top});
            IsVertical() ? look::VerticalLine(dc, line.left, line.top, client.bottom, look::kDivider)
                         : look::HorizontalLine(dc, line.left, client.right, line.top, look::kDivider);
            lastRow = band.row;
        }
        int x = band.rect.left;
        if (HasGripper(band)) {
            // Two columns of dots.
            const int middle = (band.rect.top + band.rect.bottom) / 2;
            // Seven dots in each column, 3 pixels apart, from 9 above the middle to 9 below it;
            // columns 3 and 6 lie inside the 9 pixels of the gripper.
            for (int row = -3; row <= 3; ++row)
                for (const int column : {3, 6}) {
                    const RECT dot = Turn(RECT{x + column, middle + row * 3, x + column + 1, middle + row * 3 + 1});
                    SetPixel(dc, dot.left, dot.top, look::kTextOff);
                }
            x += kGripper;
        }
        if (band.image >= 0 && m_images) {
            int width = 0, height = 0;
            ImageList_GetIconSize(m_images, &width, &height);
            ImageList_Draw(m_images, band.image, dc, x, (band.rect.top + band.rect.bottom - height) / 2, ILD_NORMAL);
            x += width + kGap;
        }
        if (!band.text.empty()) {
            RECT text = Turn(RECT{x, band.rect.top, band.rect.right, band.rect.bottom});
            SetTextColor(dc, look::kTextSoft);
            DrawTextW(dc, band.text.c_str(), -1, &text, DT_SINGLELINE | DT_VCENTER);
        }
    }
    // The edge towards the rest of the window. Layout leaves the first pixel free for it in a
    // vertical bar, and in a horizontal one it falls into the gap below the last row.
    if (IsVertical())
        look::VerticalLine(dc, 0, 0, client.bottom, look::kDivider);
    else
        look::HorizontalLine(dc, 0, client.right, client.bottom - 1, look::kDivider);
}

}  // namespace

// Has to run before the first window of this class is created.
void RegisterRebar() {
    CControlWindow::Register<CRebar>(REBARCLASSNAMEW);
}
