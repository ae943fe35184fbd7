// The frames of windows: borders, title bars of documents and tool windows, scroll bars. Top-level windows get their
// title and border from the desktop.

#include <algorithm>

#include "platform/gdi/Gdi.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"
#include "platform/user/WindowRecord.h"

namespace {

// Works out, paints and tracks what surrounds a window's client area: borders, title bar, menu
// line and scroll bars. DefaultFrameMessage is the way in for messages: WM_NCCALCSIZE cuts the
// client area out of the window, and painting and hit testing then place the bars and the menu
// line around that result. A press arrives with the code that FindHit gave and goes through
// PressFrame to a loop that holds the capture until the button is let go. The scroll functions
// change the state in the window's record, and FitBar turns it into the style bits for which
// WM_NCCALCSIZE reserves room.
constexpr int kBarThickness = 12, kLeastThumb = 24;
// Milliseconds. A press on the track pages at once, again after the longer delay, and from then on
// at the shorter interval while the button stays down.
constexpr UINT kRepeatDelay = 350, kRepeat = 40;

// For top-level windows this is false whatever their style, so no title is painted for them and
// FindHit reports their frame as HTBORDER, to which PressFrame does nothing.
bool HasCaption(const CWindowRecord& window) {
    return !window.IsTopLevel() && window.Has(WS_CAPTION);
}

struct CCaptionButton {
    int hit;
    look::EGlyph glyph;
    RECT rect;  // in window coordinates
};

// From the right end of the title bar to the left.
std::vector<CCaptionButton> GetCaptionButtons(const CWindowRecord& window) {
    std::vector<CCaptionButton> buttons;
    if (!HasCaption(window) || !(window.style & WS_SYSMENU))
        return buttons;
    const RECT frame = GetFrameInset(window.style, window.exStyle, false);
    const int border = frame.left, size = GetSystemMetrics(SM_CYCAPTION);
    // The place for the next button, which moves left only when one is added, so a missing button
    // leaves no gap. In a window 300 wide with a border of 4 and a caption of 20, the close button
    // spans 276 to 296 and the next one 256 to 276.
    RECT at{window.GetWidth() - border - size, border, window.GetWidth() - border, border + size};
    const auto add = [&](int hit, look::EGlyph glyph) {
        buttons.push_back({hit, glyph, at});
        OffsetRect(&at, -size, 0);
    };
    add(HTCLOSE, look::EGlyph::Close);
    if (window.style & WS_MAXIMIZEBOX)
        add(HTMAXBUTTON, window.state == CWindowRecord::Maximised ? look::EGlyph::Restore : look::EGlyph::Maximise);
    if (window.style & WS_MINIMIZEBOX)
        add(HTMINBUTTON, window.state == CWindowRecord::Minimised ? look::EGlyph::Restore : look::EGlyph::Minimise);
    return buttons;
}

void PaintFrame(CWindowRecord& window) {
    const HDC dc = GetWindowDC(window.handle);
    const RECT all{0, 0, window.GetWidth(), window.GetHeight()};
    const RECT client = window.GetClient();
    // Without the client area cut out of the clipping, the fill of the whole window below would
    // wipe out what the program has painted there.
    ExcludeClipRect(dc, client.left, client.top, client.right, client.bottom);
    if (HasCaption(window)) {
        // The title looks active while the focus is in this window or in one below it. Since the
        // focus decides and not the activation, several documents in one top-level window can be
        // told apart.
        const bool active = GetAncestor(GetFocus(), GA_ROOT) == GetAncestor(window.handle, GA_ROOT) &&
                            (window.handle == GetFocus() || IsChild(window.handle, GetFocus()));
        const HBRUSH face = GetSysColorBrush(COLOR_3DFACE);
        FillRect(dc, &all, face);
        const RECT frame = GetFrameInset(window.style, window.exStyle, false);
        // The top inset holds border and caption together, so the title runs from the border's
        // width down to frame.top: with a border of 4 and a caption of 20, from 4 to 24.
        RECT title{frame.left + look::kPadding, frame.left, all.right - frame.left, frame.top};
        // The buttons come from right to left, so after the loop title.right is the left edge of
        // the last one and the text is cut off before it.
        for (const CCaptionButton& button : GetCaptionButtons(window)) {
            look::Glyph(dc, button.rect, button.glyph, active ? look::kText : look::kTextSoft);
            title.right = button.rect.left;
        }
        // The window's own small icon goes before that of its class. With neither, the text starts
        // where the icon would have been.
        const HICON icon = window.icons[ICON_SMALL] ? window.icons[ICON_SMALL] : window.windowClass->info.hIconSm;
        if (icon) {
            const int size = GetSystemMetrics(SM_CXSMICON);
            DrawIconEx(dc, title.left, title.top + (title.bottom - title.top - size) / 2, icon, size, size, 0, nullptr,
                       DI_NORMAL);
            title.left += size + look::kPadding;
        }
        // The previous font is selected again below, before the DC is released.
        const HGDIOBJ font = SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
        SetBkMode(dc, TRANSPARENT);
        SetTextColor(dc, active ? look::kText : look::kTextSoft);
        DrawTextW(dc, window.text.c_str(), -1, &title, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
        SelectObject(dc, font);
    }
    if (window.inset.left > 0 || window.inset.top > 0 || window.inset.bottom > 0) {
        const bool hasBorder = (window.style & WS_BORDER) || (window.exStyle & (WS_EX_CLIENTEDGE | WS_EX_STATICEDGE)) ||
                               (HasCaption(window) && window.state != CWindowRecord::Maximised);
        if (hasBorder) {
            const HBRUSH border = CreateSolidBrush(look::kBorder);
            // Has to come after the face was filled, since that fill covers the whole window
            // including its edge.
            FrameRect(dc, &all, border);
            DeleteObject(border);
        }
    }
    // The line sits directly above the client area, in the room that WM_NCCALCSIZE makes with a
    // height from the same function.
    const int menuHeight = GetMenuLineHeight(window.handle, client.right - client.left);
    if (menuHeight > 0)
        PaintMenuLine(window.handle, dc, {client.left, client.top - menuHeight, client.right, client.top});
    PaintScrollBars(window, dc);
    ReleaseDC(window.handle, dc);
}

// The order of the tests decides where areas touch: client area, scroll bars and menu line come
// first, then the buttons of the title, then the sizing edges. What is left over is the caption.
// The point comes in desktop coordinates and is compared in window coordinates.
LRESULT FindHit(const CWindowRecord& window, POINT desktop) {
    RECT rect;
    GetWindowRect(window.handle, &rect);
    const POINT at{desktop.x - rect.left, desktop.y - rect.top};
    const RECT client = window.GetClient();
    if (PtInRect(&client, at))
        return HTCLIENT;
    const RECT all{0, 0, window.GetWidth(), window.GetHeight()};
    if (!PtInRect(&all, at))
        return HTNOWHERE;
    // A bar that the window doesn't have gives an empty rectangle, and PtInRect finds no point in
    // one.
    for (const int bar : {SB_VERT, SB_HORZ}) {
        const RECT place = GetScrollBarRect(window, bar);
        if (PtInRect(&place, at))
            return bar == SB_VERT ? HTVSCROLL : HTHSCROLL;
    }
    const int menuHeight = GetMenuLineHeight(window.handle, client.right - client.left);
    if (menuHeight > 0 && at.y >= client.top - menuHeight && at.y < client.top)
        return HTMENU;
    if (!HasCaption(window))
        return HTBORDER;
    for (const CCaptionButton& button : GetCaptionButtons(window))
        if (PtInRect(&button.rect, at))
            return button.hit;
    // Corners reach three borders along each edge, so that they are easier to hit. With a border
    // of 4, the points (8, 2) and (2, 8) are both HTTOPLEFT, (2, 50) is HTLEFT, and (8, 8) touches
    // no edge and stays caption.
    const int border = GetSystemMetrics(SM_CXSIZEFRAME), corner = 3 * border;
    if ((window.style & WS_THICKFRAME) && window.state == CWindowRecord::Normal) {
        const bool left = at.x < border, right = at.x >= all.right - border;
        const bool top = at.y < border, bottom = at.y >= all.bottom - border;
        const bool nearLeft = at.x < corner, nearRight = at.x >= all.right - corner;
        if (top || (at.y < corner && (left || right)))
            return nearLeft ? HTTOPLEFT : nearRight ? HTTOPRIGHT : HTTOP;
        if (bottom || (at.y >= all.bottom - corner && (left || right)))
            return nearLeft ? HTBOTTOMLEFT : nearRight ? HTBOTTOMRIGHT : HTBOTTOM;
        if (left || right)
            return left ? HTLEFT : HTRIGHT;
    }
    // This includes the edges of a window that can't be sized, so it can be dragged by them too.
    return HTCAPTION;
}

// Follows the pointer until the button is let go; Escape puts the window back.
void MoveOrSize(CWindowRecord& window, int hit) {
    // Messages handled inside the loop can destroy the window, so what follows the loop goes by
    // this copy and asks IsWindow first.
    const HWND handle = window.handle;
    // Each move is computed from this first rectangle and the whole distance of the pointer, not
    // from the previous step. Rounding or limits met on the way therefore don't add up, and Escape
    // gets back exactly here with a distance of zero.
    const RECT start = window.rect;
    POINT from;
    GetCursorPos(&from);
    SetCapture(handle);
    SendMessageW(handle, WM_ENTERSIZEMOVE, 0, 0);
    // The loop also ends when another window takes the capture or a handler releases it; the
    // window then stays where the last move put it.
    for (MSG message; GetCapture() == handle && GetDragMessage(&message);) {
        const bool cancelled = message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE;
        if (message.message == WM_MOUSEMOVE || cancelled) {
            const int dx = cancelled ? 0 : message.pt.x - from.x, dy = cancelled ? 0 : message.pt.y - from.y;
            RECT rect = start;
            if (hit == HTCAPTION) {
                OffsetRect(&rect, dx, dy);
            } else {
                // The moving edge stops at the least width before the opposite edge. With the
                // right edge at 400 and a least width of 100, left goes no further than 300, so
                // the window isn't pushed along to the right. The top edge does the same with the
                // height.
                if (hit == HTLEFT || hit == HTTOPLEFT || hit == HTBOTTOMLEFT)
                    rect.left = std::min(rect.left + dx, rect.right - GetSystemMetrics(SM_CXMIN));
                if (hit == HTRIGHT || hit == HTTOPRIGHT || hit == HTBOTTOMRIGHT)
                    rect.right += dx;
                if (hit == HTTOP || hit == HTTOPLEFT || hit == HTTOPRIGHT)
                    rect.top = std::min(rect.top + dy, rect.bottom - GetSystemMetrics(SM_CYMIN));
                if (hit == HTBOTTOM || hit == HTBOTTOMLEFT || hit == HTBOTTOMRIGHT)
                    rect.bottom += dy;
            }
            MoveWindow(handle, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, TRUE);
            if (cancelled)
                break;
            continue;
        }
        if (message.message == WM_LBUTTONUP)
            break;
        // Other messages have to go on to their windows, or nothing would be painted and no timer
        // would run during the drag.
        DispatchMessageW(&message);
    }
    // The capture may have gone to another window meanwhile, and ReleaseCapture would take it away
    // from that one.
    if (GetCapture() == handle)
        ReleaseCapture();
    if (IsWindow(handle))
        SendMessageW(handle, WM_EXITSIZEMOVE, 0, 0);
}

// A button of the title bar counts when the pointer is still on it as the mouse button is let go.
void TrackCaptionButton(CWindowRecord& window, int hit) {
    const HWND handle = window.handle;
    SetCapture(handle);
    // Stays false when the capture is lost before the button comes up, so an interrupted press
    // sends no command.
    bool inside = false;
    for (MSG message; GetCapture() == handle && GetDragMessage(&message);) {
        if (message.message == WM_LBUTTONUP) {
            inside = FindHit(window, message.pt) == hit;
            break;
        }
        if (message.message != WM_MOUSEMOVE)
            DispatchMessageW(&message);
    }
    if (GetCapture() == handle)
        ReleaseCapture();
    // Sent as a message instead of being carried out here, so that the program's window procedure
    // can handle or refuse the command before it reaches DefaultFrameMessage. The minimise and
    // maximise buttons turn into restore when the window is already in that state.
    if (inside && IsWindow(handle))
        SendMessageW(handle, WM_SYSCOMMAND,
                     hit == HTCLOSE       ? SC_CLOSE
                     : hit == HTMINBUTTON ? (IsIconic(handle) ? SC_RESTORE : SC_MINIMIZE)
                     : IsZoomed(handle)   ? SC_RESTORE
                                          : SC_MAXIMIZE,
                     0);
}

LRESULT PressFrame(CWindowRecord& window, int hit, LPARAM lParam) {
    const POINT desktop{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (hit) {
        case HTVSCROLL: TrackScrollBar(window, SB_VERT, desktop); return 0;
        case HTHSCROLL: TrackScrollBar(window, SB_HORZ, desktop); return 0;
        case HTMENU: TrackMenuLine(window.handle, desktop); return 0;
        case HTCLOSE:
        case HTMINBUTTON:
        case HTMAXBUTTON: TrackCaptionButton(window, hit); return 0;
        case HTCAPTION:
            // A press on the title brings the window to the top in any state, but only a window in
            // its normal state can be dragged.
            BringWindowToTop(window.handle);
            if (window.state == CWindowRecord::Normal)
                MoveOrSize(window, hit);
            return 0;
        default:
            // The codes from HTLEFT to HTBOTTOMRIGHT, 10 to 17, are the eight edges and corners.
            // HTBORDER is 18 and falls outside, so a fixed border does nothing.
            if (hit >= HTLEFT && hit <= HTBOTTOMRIGHT)
                MoveOrSize(window, hit);
            return 0;
    }
}

// --- Scroll bars ---

struct CBarGeometry {
    RECT bar;         // in window coordinates
    int from, length;  // of the thumb, along the bar
    int room;         // what the thumb can travel
};

// For a range of 0 to 99, a page of 10 and a bar 200 long, the thumb would be 200 * 10 / 100 = 20,
// which is raised to 24. That leaves a room of 176 for 90 steps, so position 45 puts the thumb at
// 45 * 176 / 90 = 88, and the last position, 90, puts it at the very end.
CBarGeometry MeasureBar(const CWindowRecord& window, int bar) {
    const CScrollState& state = window.scroll[bar];
    CBarGeometry geometry{GetScrollBarRect(window, bar), 0, 0, 0};
    const int length = bar == SB_VERT ? geometry.bar.bottom - geometry.bar.top : geometry.bar.right - geometry.bar.left;
    // In 64 bits, because a range over all of int doesn't fit into an int. A page of 0 counts as
    // 1.
    const int64_t range = static_cast<int64_t>(state.most) - state.least + 1;
    const int64_t page = std::max<int64_t>(state.page, 1);
    // The lower limit is itself cut to the bar's length; otherwise std::clamp would get limits in
    // the wrong order on a bar shorter than kLeastThumb.
    geometry.length = static_cast<int>(std::clamp<int64_t>(range > 0 ? length * page / range : length,
                                                           std::min(kLeastThumb, length), length));
    geometry.room = length - geometry.length;
    const int64_t travel = range - page;
    geometry.from = travel > 0 ? static_cast<int>((static_cast<int64_t>(state.position) - state.least) * geometry.room / travel)
                               : 0;
    return geometry;
}

void PaintBar(const CWindowRecord& window, int bar, HDC dc) {
    const CBarGeometry geometry = MeasureBar(window, bar);
    if (IsRectEmpty(&geometry.bar))
        return;
    const HBRUSH track = CreateSolidBrush(look::kFace);
    FillRect(dc, &geometry.bar, track);
    DeleteObject(track);
    RECT thumb = geometry.bar;
    if (bar == SB_VERT)
        thumb.top += geometry.from, thumb.bottom = thumb.top + geometry.length;
    else
        thumb.left += geometry.from, thumb.right = thumb.left + geometry.length;
    InflateRect(&thumb, bar == SB_VERT ? -3 : -1, bar == SB_VERT ? -1 : -3);
    // There is no room when the page covers the whole range, so a bar that is kept although
    // nothing can be scrolled shows its bare track. The colour depends on the capture, which is
    // why TrackScrollBar repaints once it has let go.
    if (geometry.room > 0)
        look::RoundBox(dc, thumb, GetCapture() == window.handle ? look::kTextSoft : RGB(0xB4, 0xBB, 0xC6), CLR_INVALID, 3);
}

void RepaintBar(CWindowRecord& window, int bar) {
    if (!IsWindowVisible(window.handle))
        return;
    const HDC dc = GetWindowDC(window.handle);
    PaintBar(window, bar, dc);
    ReleaseDC(window.handle, dc);
}

// Guards the index into the window's two scroll states; for another value, such as SB_BOTH,
// callers get null.
CScrollState* GetBar(CWindowRecord& window, int bar) {
    return bar == SB_HORZ || bar == SB_VERT ? &window.scroll[bar] : nullptr;
}

// Shows or hides a bar according to its range. With 0 to 99, a page of 100 shows everything and
// takes the bar away, while a page of 99 brings it back; a disabled bar stays in both cases. When
// the style agrees already it returns early, which saves a new frame calculation on each change of
// position.
void FitBar(CWindowRecord& window, int bar) {
    CScrollState& state = window.scroll[bar];
    const DWORD bit = bar == SB_VERT ? WS_VSCROLL : WS_HSCROLL;
    const bool needed = static_cast<int64_t>(state.most) - state.least + 1 > std::max<int64_t>(state.page, 1) || state.disabled;
    if (needed == ((window.style & bit) != 0))
        return;
    {
        const CProcessLock lock = LockProcess();
        window.style = needed ? window.style | bit : window.style & ~bit;
    }
    // SWP_FRAMECHANGED asks for a new WM_NCCALCSIZE, without which the client area would keep its
    // old size. The lock is released by now, since this sends messages.
    SetWindowPos(window.handle, nullptr, 0, 0, 0, 0,
                 SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

}  // namespace

RECT GetFrameInset(DWORD style, DWORD exStyle, bool topLevel) {
    int border = 0, above = 0;
    // WS_CAPTION consists of two bits, one of which is WS_BORDER, so both have to be compared. A
    // test for any bit would give every window with a plain border a title bar.
    if (!topLevel && (style & WS_CAPTION) == WS_CAPTION) {
        border = style & WS_THICKFRAME ? GetSystemMetrics(SM_CXSIZEFRAME) : GetSystemMetrics(SM_CXDLGFRAME);
        above = GetSystemMetrics(SM_CYCAPTION);
    } else if ((style & WS_BORDER) && !(topLevel && (style & WS_CAPTION) == WS_CAPTION)) {
        border = GetSystemMetrics(SM_CXBORDER);
    }
    // An edge style widens the frame only when there is no border yet; the two are not added
    // together.
    if ((exStyle & (WS_EX_CLIENTEDGE | WS_EX_STATICEDGE)) && border == 0)
        border = GetSystemMetrics(SM_CXEDGE);
    return {border, border + above, border, border};
}

BOOL AdjustWindowRectEx(RECT* rect, DWORD style, BOOL menu, DWORD exStyle) {
    // Without a window, its style has to tell whether it is top-level: it is when WS_CHILD is
    // missing or WS_POPUP is set. The sum undoes WM_NCCALCSIZE, with one menu line assumed and no
    // scroll bars counted.
    const RECT frame = GetFrameInset(style, exStyle, !(style & WS_CHILD) || (style & WS_POPUP));
    *rect = {rect->left - frame.left, rect->top - frame.top - (menu ? GetSystemMetrics(SM_CYMENU) : 0),
             rect->right + frame.right, rect->bottom + frame.bottom};
    return TRUE;
}

LRESULT DefaultFrameMessage(CWindowRecord& window, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_NCCALCSIZE: {
            // Good for both forms of the message, because NCCALCSIZE_PARAMS begins with the same
            // rectangle.
            RECT& rect = *reinterpret_cast<RECT*>(lParam);
            const RECT frame = GetFrameInset(window.style, window.exStyle, window.IsTopLevel());
            rect = {rect.left + frame.left, rect.top + frame.top, rect.right - frame.right, rect.bottom - frame.bottom};
            // The menu's height is asked for the width between the borders, so the sides have to
            // come off before this.
            rect.top += GetMenuLineHeight(window.handle, rect.right - rect.left);
            if (window.style & WS_VSCROLL)
                rect.right -= kBarThickness;
            if (window.style & WS_HSCROLL)
                rect.bottom -= kBarThickness;
            // In a window smaller than its frame the edges would cross; this leaves an empty
            // client area instead of a negative one.
            rect.right = std::max(rect.right, rect.left);
            rect.bottom = std::max(rect.bottom, rect.top);
            return 0;
        }
        case WM_NCHITTEST: return FindHit(window, {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
        case WM_NCPAINT: PaintFrame(window); return 0;
        case WM_NCACTIVATE:
            if (HasCaption(window))
                PaintFrame(window);
            return TRUE;
        case WM_NCLBUTTONDOWN: return PressFrame(window, static_cast<int>(wParam), lParam);
        case WM_NCMOUSEMOVE:
            HoverMenuLine(window.handle, {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            return 0;
        // Outside the client area a second quick press arrives as a double click. Unless it
        // toggles the window's size it is treated as a press, or every other click on a scroll bar
        // or a title button would be lost.
        case WM_NCLBUTTONDBLCLK:
            if (wParam == HTCAPTION && (window.style & WS_MAXIMIZEBOX))
                return SendMessageW(window.handle, WM_SYSCOMMAND, IsZoomed(window.handle) || IsIconic(window.handle) ? SC_RESTORE : SC_MAXIMIZE, 0);
            return PressFrame(window, static_cast<int>(wParam), lParam);
        case WM_SYSCOMMAND:
            // The low four bits of the command are reserved for the system and have to be masked
            // out before comparing.
            switch (wParam & 0xFFF0) {
                case SC_CLOSE: SendMessageW(window.handle, WM_CLOSE, 0, 0); break;
                case SC_MINIMIZE: ShowWindow(window.handle, SW_MINIMIZE); break;
                case SC_MAXIMIZE: ShowWindow(window.handle, SW_MAXIMIZE); break;
                case SC_RESTORE: ShowWindow(window.handle, SW_RESTORE); break;
                case SC_KEYMENU:
                    if (!TrackMenuLineByKey(window.handle, static_cast<wchar_t>(lParam)) && lParam)
                        MessageBeep(0);
                    break;
                default: break;
            }
            return 0;
        default: return 0;
    }
}

int GetScrollBarSize() {
    return kBarThickness;
}

// The bars lie outside the client area, directly to its right and below it, in the strips that
// WM_NCCALCSIZE left free.
RECT GetScrollBarRect(const CWindowRecord& window, int bar) {
    const RECT client = window.GetClient();
    if (bar == SB_VERT)
        return window.style & WS_VSCROLL ? RECT{client.right, client.top, client.right + kBarThickness, client.bottom} : RECT{};
    return window.style & WS_HSCROLL ? RECT{client.left, client.bottom, client.right, client.bottom + kBarThickness} : RECT{};
}

void PaintScrollBars(CWindowRecord& window, HDC dc) {
    PaintBar(window, SB_VERT, dc);
    PaintBar(window, SB_HORZ, dc);
    if (window.Has(WS_VSCROLL | WS_HSCROLL)) {
        const RECT client = window.GetClient();
        // The square between the ends of the two bars belongs to neither, so PaintBar doesn't
        // reach it.
        const RECT corner{client.right, client.bottom, client.right + kBarThickness, client.bottom + kBarThickness};
        FillRect(dc, &corner, GetSysColorBrush(COLOR_3DFACE));
    }
}

void TrackScrollBar(CWindowRecord& window, int bar, POINT desktop) {
    const HWND handle = window.handle;
    const UINT number = bar == SB_VERT ? WM_VSCROLL : WM_HSCROLL;
    // The message has only 16 bits for the position: 70000 arrives as 4464. Handlers with longer
    // ranges read nTrackPos through GetScrollInfo, which is why trackPosition is set before
    // SB_THUMBTRACK goes out.
    const auto notify = [&](UINT code, int position = 0) {
        SendMessageW(handle, number, MAKEWPARAM(code, static_cast<unsigned>(position)), 0);
    };
    const auto along = [&](POINT point) {
        RECT rect;
        GetWindowRect(handle, &rect);
        const RECT place = GetScrollBarRect(window, bar);
        return bar == SB_VERT ? point.y - rect.top - place.top : point.x - rect.left - place.left;
    };
    const CBarGeometry start = MeasureBar(window, bar);
    const int at = along(desktop);
    const bool onThumb = at >= start.from && at < start.from + start.length;
    const int firstPosition = window.scroll[bar].position;
    SetCapture(handle);
    if (!onThumb) {
        notify(at < start.from ? SB_PAGEUP : SB_PAGEDOWN);
        SetTimer(handle, 0x7FF1, kRepeatDelay, nullptr);
    }
    int pointer = at;
    for (MSG message; GetCapture() == handle && GetDragMessage(&message);) {
        if (message.message == WM_LBUTTONUP)
            break;
        if (message.message == WM_MOUSEMOVE) {
            pointer = along(message.pt);
            if (!onThumb)
                continue;
            // The travel is computed anew for each move, as a handler may have changed the range.
            // The distance counts from the point of the press, so the thumb doesn't jump under the
            // pointer. With a room of 176 and a travel of 90, 44 pixels give 44 * 90 / 176 = 22
            // positions.
            CScrollState& state = window.scroll[bar];
            const int64_t travel = static_cast<int64_t>(state.most) - state.least + 1 - std::max<int64_t>(state.page, 1);
            const int64_t moved = start.room > 0 ? (pointer - at) * travel / start.room : 0;
            state.trackPosition = static_cast<int>(
                std::clamp<int64_t>(firstPosition + moved, state.least, state.least + std::max<int64_t>(travel, 0)));
            notify(SB_THUMBTRACK, state.trackPosition);
        } else if (message.message == WM_TIMER && message.hwnd == handle && message.wParam == 0x7FF1) {
            // Setting a timer with the same id replaces it, which turns the first long delay into
            // the short one. The thumb is measured again on each tick, and paging pauses once it
            // lies under the pointer.
            SetTimer(handle, 0x7FF1, kRepeat, nullptr);
            const CBarGeometry now = MeasureBar(window, bar);
            if (pointer < now.from)
                notify(SB_PAGEUP);
            else if (pointer >= now.from + now.length)
                notify(SB_PAGEDOWN);
        } else {
            DispatchMessageW(&message);
        }
    }
    if (!IsWindow(handle))
        return;
    KillTimer(handle, 0x7FF1);
    if (GetCapture() == handle)
        ReleaseCapture();
    if (onThumb)
        notify(SB_THUMBPOSITION, window.scroll[bar].trackPosition);
    notify(SB_ENDSCROLL);
    // The handler of SB_ENDSCROLL may have destroyed the window, so it is asked for once more.
    if (IsWindow(handle))
        RepaintBar(window, bar);
}

int SetScrollInfo(HWND handle, int bar, const SCROLLINFO* info, BOOL redraw) {
    if (bar == SB_CTL)
        return static_cast<int>(SendMessageW(handle, SBM_SETSCROLLINFO, redraw != FALSE, reinterpret_cast<LPARAM>(info)));
    const auto window = FindWindowRecord(handle);
    CScrollState* const state = window ? GetBar(*window, bar) : nullptr;
    if (!state)
        return 0;
    if (info->fMask & SIF_RANGE)
        state->least = info->nMin, state->most = info->nMax;
    if (info->fMask & SIF_PAGE)
        state->page = info->nPage;
    if (info->fMask & SIF_POS)
        state->position = info->nPos;
    state->disabled = (info->fMask & SIF_DISABLENOSCROLL) != 0;
    // The last position is the one at which the final page just fits: for 0 to 99 and a page of 10
    // it is 90. When the page is larger than the range this falls below the least value, and the
    // inner max then pins the position to the least one.
    const int64_t last = static_cast<int64_t>(state->most) - std::max<int64_t>(static_cast<int64_t>(state->page) - 1, 0);
    state->position = static_cast<int>(std::clamp<int64_t>(state->position, state->least, std::max<int64_t>(last, state->least)));
    FitBar(*window, bar);
    if (redraw)
        RepaintBar(*window, bar);
    return state->position;
}

BOOL GetScrollInfo(HWND handle, int bar, SCROLLINFO* info) {
    if (bar == SB_CTL)
        return static_cast<BOOL>(SendMessageW(handle, SBM_GETSCROLLINFO, 0, reinterpret_cast<LPARAM>(info)));
    const auto window = FindWindowRecord(handle);
    const CScrollState* const state = window ? GetBar(*window, bar) : nullptr;
    if (!state)
        return FALSE;
    // Fills the fields whatever fMask asks for. GetScrollPos relies on that, since it passes a
    // zeroed structure.
    info->nMin = state->least;
    info->nMax = state->most;
    info->nPage = state->page;
    info->nPos = state->position;
    info->nTrackPos = state->trackPosition;
    return TRUE;
}

int SetScrollPos(HWND window, int bar, int position, BOOL redraw) {
    const int old = GetScrollPos(window, bar);
    const SCROLLINFO info{sizeof(SCROLLINFO), SIF_POS, 0, 0, 0, position, 0};
    SetScrollInfo(window, bar, &info, redraw);
    return old;
}

int GetScrollPos(HWND window, int bar) {
    SCROLLINFO info{};
    return GetScrollInfo(window, bar, &info) ? info.nPos : 0;
}

BOOL SetScrollRange(HWND window, int bar, int least, int most, BOOL redraw) {
    const SCROLLINFO info{sizeof(SCROLLINFO), SIF_RANGE, least, most, 0, 0, 0};
    SetScrollInfo(window, bar, &info, redraw);
    return IsWindow(window);
}

BOOL ShowScrollBar(HWND handle, int bar, BOOL show) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    // SB_BOTH differs from SB_HORZ and from SB_VERT, so it passes both tests and sets both bits.
    const DWORD bits = (bar != SB_HORZ ? WS_VSCROLL : 0) | (bar != SB_VERT ? WS_HSCROLL : 0);
    {
        const CProcessLock lock = LockProcess();
        window->style = show ? window->style | bits : window->style & ~bits;
    }
    return SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                        SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
}
