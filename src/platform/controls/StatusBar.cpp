/*
 * Shows a row of parts with text, icon and tip at the lower edge of a window, or one simple text
 * in place of the whole row. OnMessage looks a part up with FindPart, changes it and invalidates;
 * Paint later walks the parts and gives each visible one to PaintPart. Parts store only their
 * right edge, so GetPartRect works out their places from the neighbour and the present client
 * area, and the tips have to be renewed after a change of size or edges. Clicks are reported with
 * the part they hit, and commands and notifications from child windows are passed up to the
 * parent.
 */
#include "platform/controls/StatusBar.h"

#include <algorithm>
#include <vector>

#include "platform/controls/BarControls.h"
#include "platform/controls/ControlText.h"
#include "platform/controls/ControlWindow.h"
#include "platform/controls/ToolTip.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"

namespace {

// The height is also the least that SB_SETMINHEIGHT can set.
constexpr int kHeight = 24, kGrip = 16;

struct CPart {
    int right = -1;  // -1: to the end
    std::wstring text, tip;
    // The SBT_ flags, as they stand in the high byte of the wParam of SB_SETTEXTW.
    UINT type = 0;
    LPARAM data = 0;  // of parts that the parent draws
    // Drawn here but not destroyed here.
    HICON icon = nullptr;
};

class CStatusBar : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;

    // Null for a number without a part. With three parts, 0 to 2 find a part, 255 finds the simple
    // text and 3 finds nothing. SB_SETPARTS allows at most 255 parts, so the last index is 254 and
    // cannot clash with SB_SIMPLEID. The pointer leads into the vector and must not be kept across
    // SB_SETPARTS.
    CPart* FindPart(size_t part) {
        return part == SB_SIMPLEID ? &m_simple : part < m_parts.size() ? &m_parts[part] : nullptr;
    }
    // Does not check the number; callers have to. With the edges 100, 200 and -1 in a client area
    // 300 wide, part 1 runs from 100 to 200 and part 2 from 200 to 300. A part that follows one
    // with -1 begins at the right end.
    RECT GetPartRect(size_t part) const {
        const RECT client = GetClient();
        const auto edge = [&](size_t i) { return m_parts[i].right < 0 ? client.right : m_parts[i].right; };
        return {part ? edge(part - 1) : 0, 0, edge(part), client.bottom};
    }
    // A maximised window cannot be resized by its corner, so the grip disappears while the top
    // window is zoomed.
    bool HasGrip() const { return HasStyle(SBARS_SIZEGRIP) && !IsZoomed(GetAncestor(m_window, GA_ROOT)); }
    void SetText(size_t part, UINT type, LPARAM text);
    void PaintPart(HDC dc, const CPart& part, size_t number, RECT rect);
    void UpdateTips();
    void Click(int code, LPARAM lParam);

    // Never empty: it starts with one part that reaches to the end, and SB_SETPARTS refuses a
    // count below 1. WM_SETTEXT relies on this when it sets part 0 without a check.
    std::vector<CPart> m_parts{CPart{}};
    CPart m_simple;
    bool m_isSimple = false;
    std::vector<HWND> m_hiddenChildren;  // while the text has the whole line
    int m_height = kHeight;
    bool m_isPlacing = false;
    HWND m_tips = nullptr;
};

LRESULT CStatusBar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // For the text messages, which pack the part into the low byte and flags into the next: 0x1002
    // is part 2 with SBT_OWNERDRAW. The other messages have the part in the whole of wParam or in
    // its low word, and read it there.
    const size_t number = LOBYTE(wParam);
    switch (message) {
        case WM_SIZE:
            // Fitting comes first, because parts that reach to the end take their rectangle, and
            // so their tip area, from the new client width.
            FitBarToParent(m_window, m_height, &m_isPlacing);
            UpdateTips();
            Invalidate();
            return 0;
        case WM_SETTEXT:
            SetText(0, 0, lParam);
            return TRUE;
        case SB_SETPARTS: {
            const auto* const edges = reinterpret_cast<const int*>(lParam);
            if (!edges || wParam < 1 || wParam > 255)
                return FALSE;
            // Parts that remain keep their text, icon and tip; added ones start empty, and those
            // cut off lose theirs.
            m_parts.resize(wParam);
            for (size_t i = 0; i < m_parts.size(); ++i)
                m_parts[i].right = edges[i];
            UpdateTips();
            Invalidate();
            return TRUE;
        }
        case SB_GETPARTS:
            // A null lParam skips the copying, so a caller can ask for the count alone. The answer
            // is the full count even when fewer edges were copied.
            for (size_t i = 0; lParam && i < std::min<size_t>(wParam, m_parts.size()); ++i)
                reinterpret_cast<int*>(lParam)[i] = m_parts[i].right;
            return static_cast<LRESULT>(m_parts.size());
        case SB_GETBORDERS: {
            auto* const borders = reinterpret_cast<int*>(lParam);
            if (borders)
                borders[0] = 0, borders[1] = 2, borders[2] = 2;
            return borders != nullptr;
        }
        case SB_SETMINHEIGHT:
            // 10 gives 24, 40 gives 40. The new height is used at the next WM_SIZE.
            m_height = std::max(kHeight, static_cast<int>(wParam));
            return 0;
        case SB_SIMPLE:
            // Only a real change may pass. Switching on twice would clear the list of hidden
            // children, find no visible ones to put back into it, and leave them hidden for good.
            if (m_isSimple != (wParam != 0)) {
                m_isSimple = wParam != 0;
                // The windows in the parts make room for the text, and come back.
                if (m_isSimple)
                    m_hiddenChildren.clear();
                // This loop runs when the mode goes on, the next one when it goes off; m_isSimple
                // in the conditions chooses between them.
                for (HWND child = GetWindow(m_window, GW_CHILD); m_isSimple && child; child = GetWindow(child, GW_HWNDNEXT))
                    if (GetWindowLongW(child, GWL_STYLE) & static_cast<LONG>(WS_VISIBLE)) {
                        // The test above reads the child's own style bit, as IsWindowVisible would
                        // also say no while the bar itself is hidden. Children that were hidden
                        // before are not listed and so do not appear later.
                        m_hiddenChildren.push_back(child);
                        ShowWindow(child, SW_HIDE);
                    }
                // A child may have been destroyed in the meantime, hence IsWindow. SW_SHOWNA
                // brings it back without activating it.
                for (const HWND child : m_hiddenChildren)
                    if (!m_isSimple && IsWindow(child))
                        ShowWindow(child, SW_SHOWNA);
                Invalidate();
            }
            return 0;
        case SB_ISSIMPLE:
            return m_isSimple;
        case SB_GETRECT:
            // GetPartRect indexes the vector unchecked, so the number is tested here.
            if (!lParam || wParam >= m_parts.size())
                return FALSE;
            *reinterpret_cast<RECT*>(lParam) = GetPartRect(wParam);
            return TRUE;
        case SB_SETTEXTW:
            if (!FindPart(number))
                return FALSE;
            // The mask takes the part number out of wParam, leaving the flags.
            SetText(number, static_cast<UINT>(wParam & 0xFF00), lParam);
            return TRUE;
        case SB_GETTEXTLENGTHW:
        case SB_GETTEXTW: {
            // The message brings no buffer size, so the caller has to provide room for the text
            // and its closing null, which SB_GETTEXTLENGTHW lets it find out. The answer has the
            // length in the low word and the flags in the high one: "abc" with SBT_NOBORDERS gives
            // 0x01000003.
            const CPart* const part = FindPart(number);
            if (!part)
                return 0;
            if (message == SB_GETTEXTW && lParam)
                CopyText(part->text, reinterpret_cast<LPWSTR>(lParam), part->text.size() + 1);
            return MAKELPARAM(static_cast<unsigned>(part->text.size()), part->type);
        }
        case SB_SETICON:
            if (CPart* const part = FindPart(wParam)) {
                part->icon = reinterpret_cast<HICON>(lParam);
                Invalidate();
                return TRUE;
            }
            return FALSE;
        case SB_GETICON: {
            const CPart* const part = FindPart(wParam);
            return part ? reinterpret_cast<LRESULT>(part->icon) : 0;
        }
        case SB_SETTIPTEXTW:
            if (CPart* const part = FindPart(wParam)) {
                part->tip = lParam ? reinterpret_cast<LPCWSTR>(lParam) : L"";
                UpdateTips();
            }
            return 0;
        case SB_GETTIPTEXTW:
            // The low word is the part, the high word the size of the buffer.
            if (const CPart* const part = FindPart(LOWORD(wParam)); part && lParam)
                CopyText(part->tip, reinterpret_cast<LPWSTR>(lParam), HIWORD(wParam));
            return 0;
        case WM_NCHITTEST:
            if (HasGrip()) {
                // The message gives screen coordinates. In a client area of 300 by 24 the corner
                // takes x from 284 to 299 over the full height of the bar.
                POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
                ScreenToClient(m_window, &point);
                const RECT client = GetClient();
                if (point.x >= client.right - kGrip && point.x < client.right && point.y >= 0 && point.y < client.bottom)
                    return HTBOTTOMRIGHT;
            }
            return HTCLIENT;
        case WM_NCLBUTTONDOWN:
            // The corner belongs to the window that it resizes.
            if (wParam == HTBOTTOMRIGHT)
                return SendMessageW(GetAncestor(m_window, GA_ROOT), message, wParam, lParam);
            break;
        case WM_LBUTTONUP:
            Click(NM_CLICK, lParam);
            return 0;
        case WM_LBUTTONDBLCLK:
            Click(NM_DBLCLK, lParam);
            return 0;
        case WM_RBUTTONUP:
            Click(NM_RCLICK, lParam);
            return 0;
        case WM_COMMAND:
        case WM_NOTIFY:
            return message == WM_COMMAND || lParam ? SendMessageW(GetParent(m_window), message, wParam, lParam) : 0;
        default:
            break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

void CStatusBar::Click(int code, LPARAM lParam) {
    // The header comes first, so the receiver of its address can read the fields behind it. The
    // layout is that of NMMOUSE.
    struct {
        NMHDR header;
        DWORD_PTR item, data;
        POINT point;
        LPARAM hit;
    } notice{};
    notice.point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    // Stays -1 when the point lies in no part.
    notice.item = static_cast<DWORD_PTR>(-1);
    for (size_t i = 0; i < m_parts.size(); ++i) {
        const RECT rect = GetPartRect(i);
        if (PtInRect(&rect, notice.point))
            notice.item = i;
    }
    TellNotify(code, &notice.header);
}

// The number must belong to a part or be SB_SIMPLEID, as the pointer from FindPart is used
// unchecked.
void CStatusBar::SetText(size_t number, UINT type, LPARAM text) {
    CPart* const part = FindPart(number);
    const auto* const wide = reinterpret_cast<LPCWSTR>(text);
    // For a part that the parent draws, lParam is any value of the caller's and must not be read
    // as a string. It is kept in data instead and handed back in WM_DRAWITEM.
    const std::wstring value = type & SBT_OWNERDRAW || !wide ? L"" : wide;
    // Setting the same text again costs no repaint. Parts drawn by the parent always go on, since
    // what their value refers to may have changed while the value did not.
    if (part->text == value && part->type == type && !(type & SBT_OWNERDRAW))
        return;
    part->text = value;
    part->type = type;
    part->data = text;
    // Repaints only what is on show: the simple text in simple mode, a part otherwise. A hidden
    // text is stored and appears when the mode changes.
    if (number == SB_SIMPLEID ? m_isSimple : !m_isSimple) {
        if (number == SB_SIMPLEID)
            Invalidate();
        else
            Invalidate(GetPartRect(number));
    }
}

void CStatusBar::UpdateTips() {
    if (!HasStyle(SBARS_TOOLTIPS))
        return;
    // Made at the first need, and kept for later calls.
    if (!m_tips)
        m_tips = CreateWindowExW(WS_EX_TOPMOST, TOOLTIPS_CLASSW, L"", WS_POPUP | TTS_ALWAYSTIP, 0, 0, 0, 0, m_window, nullptr, nullptr, nullptr);
    for (size_t i = 0; i < m_parts.size(); ++i) {
        TOOLINFOW tool{};
        tool.cbSize = sizeof tool;
        // The tip watches the bar's mouse messages itself, so OnMessage need not relay them.
        tool.uFlags = TTF_SUBCLASS;
        tool.hwnd = m_window;
        tool.uId = i;
        tool.rect = GetPartRect(i);
        tool.lpszText = const_cast<LPWSTR>(m_parts[i].tip.c_str());
        SendMessageW(m_tips, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    }
}

void CStatusBar::Paint(HDC dc, const RECT& client) {
    const HBRUSH face = CreateSolidBrush(look::kFace);
    FillRect(dc, &client, face);
    DeleteObject(face);
    look::HorizontalLine(dc, 0, client.right, 0, look::kDivider);
    SetBkMode(dc, TRANSPARENT);
    const CSelectedObject font(dc, GetFont() ? GetFont() : GetStockObject(DEFAULT_GUI_FONT));
    if (m_isSimple) {
        PaintPart(dc, m_simple, SB_SIMPLEID, client);
    } else {
        for (size_t i = 0; i < m_parts.size(); ++i) {
            const RECT rect = GetPartRect(i);
            // Leaves out parts without width, such as one behind a part that already reaches to
            // the end.
            if (rect.right <= rect.left)
                continue;
            // The line stands at the left of a part, so the first has none, and SBT_NOBORDERS
            // removes the line before the part that carries it.
            if (i > 0 && !(m_parts[i].type & SBT_NOBORDERS))
                look::VerticalLine(dc, rect.left, 5, client.bottom - 4, look::kDivider);
            PaintPart(dc, m_parts[i], i, rect);
        }
    }
    // Comes last so that it lies over the content of the last part.
    if (HasGrip())
        look::Glyph(dc, {client.right - kGrip, client.bottom - kGrip, client.right, client.bottom}, look::EGlyph::Grip, look::kTextOff);
}

void CStatusBar::PaintPart(HDC dc, const CPart& part, size_t number, RECT rect) {
    InflateRect(&rect, -look::kPadding, 0);
    // Keeps clear of the dividing line that Paint draws along y = 0.
    rect.top += 1;
    if (part.type & SBT_OWNERDRAW) {
        DRAWITEMSTRUCT draw{};
        draw.CtlID = static_cast<UINT>(GetId());
        draw.itemID = static_cast<UINT>(number);
        draw.itemAction = ODA_DRAWENTIRE;
        draw.hwndItem = m_window;
        draw.hDC = dc;
        draw.rcItem = rect;
        draw.itemData = static_cast<ULONG_PTR>(part.data);
        SendMessageW(GetParent(m_window), WM_DRAWITEM, draw.CtlID, reinterpret_cast<LPARAM>(&draw));
        return;
    }
    if (part.icon) {
        // Centred in height: with the rectangle from 1 to 24 and a size of 16, the top is (1 + 24
        // - 16) / 2 = 4. The text then starts behind the icon.
        const int size = GetSystemMetrics(SM_CXSMICON);
        DrawIconEx(dc, rect.left, (rect.top + rect.bottom - size) / 2, part.icon, size, size, 0, nullptr, DI_NORMAL);
        rect.left += size + look::kPadding;
    }
    // What stands behind the first tab is centred, behind the second it is at the right.
    std::wstring_view rest = part.text;
    SetTextColor(dc, look::kTextSoft);
    // "a\tb\tc" puts a at the left, b in the middle and c at the right. All three share one
    // rectangle, so long texts can overlap. What follows a third tab is not drawn.
    for (const UINT place : {DT_LEFT, DT_CENTER, DT_RIGHT}) {
        const size_t tab = rest.find(L'\t');
        const std::wstring_view text = rest.substr(0, tab);
        // The view is not closed by a null at the tab, so the length is passed along.
        DrawTextW(dc, text.data(), static_cast<int>(text.size()), &rect, place | DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
        if (tab == std::wstring_view::npos)
            break;
        rest.remove_prefix(tab + 1);
    }
}

}  // namespace

void RegisterStatusBar() {
    CControlWindow::Register<CStatusBar>(STATUSCLASSNAMEW);
}

HWND CreateStatusWindowW(LONG style, LPCWSTR text, HWND parent, UINT id) {
    // Created without a size, since the WM_SIZE handler fits the bar to its parent.
    const HWND bar = CreateWindowExW(0, STATUSCLASSNAMEW, text, static_cast<DWORD>(style) | CCS_BOTTOM, 0, 0, 0, 0, parent,
                                     reinterpret_cast<HMENU>(static_cast<uintptr_t>(id)), nullptr, nullptr);
    // Paint reads the texts of the parts, so the text is given to part 0 explicitly.
    if (bar && text)
        SendMessageW(bar, SB_SETTEXTW, 0, reinterpret_cast<LPARAM>(text));
    return bar;
}
