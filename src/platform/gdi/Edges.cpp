// Edges and frame controls in the program's flat look.
#include <algorithm>

#include "platform/gdi/Blit.h"
#include "platform/gdi/Look.h"

namespace {

// One line along the chosen sides; the rectangle shrinks by them.
void DrawSides(HDC dc, RECT& rect, UINT sides, COLORREF colour) {
    // The horizontal lines come first and take the corners, because the vertical ones run over the
    // height already shortened. With all sides, {0, 0, 10, 10} gets lines at y 0 and 9, then at x
    // 0 and 9 from 1 to 9, and becomes {1, 1, 9, 9}.
    if (sides & BF_TOP)
        look::HorizontalLine(dc, rect.left, rect.right, rect.top++, colour);
    if (sides & BF_BOTTOM)
        look::HorizontalLine(dc, rect.left, rect.right, --rect.bottom, colour);
    if (sides & BF_LEFT)
        look::VerticalLine(dc, rect.left++, rect.top, rect.bottom, colour);
    if (sides & BF_RIGHT)
        look::VerticalLine(dc, --rect.right, rect.top, rect.bottom, colour);
}

void DrawButton(HDC dc, const RECT& rect, UINT state) {
    const bool off = state & DFCS_INACTIVE, pressed = state & DFCS_PUSHED, hot = state & DFCS_HOT;
    if (state & DFCS_BUTTONPUSH) {
        // Pressed and checked look the same and win over hot; an inactive button ignores all
        // three.
        const COLORREF fill = pressed || (state & DFCS_CHECKED) ? look::kPressed
                              : hot                             ? look::kHot
                                                                : look::kSurface;
        look::RoundBox(dc, rect, off ? look::kFace : fill, look::kBorder);
        return;
    }
    constexpr int kSide = 14;
    // The box is 14 wide or as large as fits, and centred: {0, 0, 20, 30} gives side 14 at left 3,
    // top 8.
    const int side = std::min<int>({kSide, rect.right - rect.left, rect.bottom - rect.top});
    const int left = (rect.left + rect.right - side) / 2, top = (rect.top + rect.bottom - side) / 2;
    const RECT box{left, top, left + side, top + side};
    const bool radio = state & DFCS_BUTTONRADIO, checked = state & DFCS_CHECKED;
    const COLORREF mark = off ? look::kTextOff : look::kAccent;
    // Half the side as radius turns the square into a circle.
    const int radius = radio ? side / 2 : look::kRadius;
    if (!checked) {
        look::RoundBox(dc, box,
                       pressed ? look::kPressed
                       : hot   ? look::kHot
                               : look::kSurface,
                       look::kTextOff, radius);
        return;
    }
    // Once checked, pressed and hot no longer change the look; only inactive does, through mark.
    look::RoundBox(dc, box, mark, mark, radius);
    look::Glyph(dc, box,
                radio                       ? look::EGlyph::Radio
                : state & DFCS_BUTTON3STATE ? look::EGlyph::Dash
                                            : look::EGlyph::Check,
                look::kAccentText);
}

void DrawMark(HDC dc, const RECT& rect, UINT state, look::EGlyph glyph, bool button) {
    // Without hot or pushed no background is painted, and what lies below the glyph stays. Pushed
    // wins over hot.
    if (button && (state & (DFCS_HOT | DFCS_PUSHED)))
        look::RoundBox(dc, rect, state & DFCS_PUSHED ? look::kPressed : look::kHot, CLR_INVALID);
    look::Glyph(dc, rect, glyph, state & DFCS_INACTIVE ? look::kTextOff : look::kText);
}

}  // namespace

BOOL DrawEdge(HDC dc, RECT* rect, UINT edge, UINT flags) {
    if (!rect || !FindContext(dc))
        return FALSE;
    const UINT outer = edge & (BDR_RAISEDOUTER | BDR_SUNKENOUTER),
               inner = edge & (BDR_RAISEDINNER | BDR_SUNKENINNER);
    // These two combine a raised with a sunken line, and only exactly these combinations take the
    // groove's colours.
    const bool groove = edge == EDGE_ETCHED || edge == EDGE_BUMP;
    // The lines are taken off a copy, so the caller's rectangle stays as it was unless BF_ADJUST
    // asks for the rest.
    RECT inside = *rect;
    if (outer)
        DrawSides(dc, inside, flags & BF_RECT, groove ? look::kDivider : look::kBorder);
    // The outer lines have already shrunk the rectangle, so these lie one pixel further in.
    // Without outer lines they are the only edge and take the border colour.
    if (inner)
        DrawSides(dc, inside, flags & BF_RECT,
                  groove                     ? look::kSurface
                  : !outer                   ? look::kBorder
                  : inner == BDR_RAISEDINNER ? GetSysColor(COLOR_3DFACE)
                                             : GetSysColor(COLOR_WINDOW));
    if (flags & BF_MIDDLE)
        FillRect(dc, &inside, GetSysColorBrush(COLOR_3DFACE));
    if (flags & BF_ADJUST)
        *rect = inside;
    return TRUE;
}

BOOL DrawFrameControl(HDC dc, RECT* rect, UINT type, UINT state) {
    using look::EGlyph;
    if (!rect || !FindContext(dc))
        return FALSE;
    // The low byte picks the picture; the flags for inactive, pushed and hot start at 0x100 and
    // must not disturb the comparisons below.
    const UINT kind = state & 0xFF;
    switch (type) {
        case DFC_BUTTON:
            DrawButton(dc, *rect, state);
            if (state & DFCS_ADJUSTRECT)
                InflateRect(rect, -2, -2);
            return TRUE;
        case DFC_CAPTION: {
            static constexpr EGlyph glyphs[] = {EGlyph::Close, EGlyph::Minimise, EGlyph::Maximise,
                                                EGlyph::Restore};
            // The table is in the order of the DFCS_CAPTION values 0 to 3, so DFCS_CAPTIONHELP,
            // which is 4, fails here.
            if (kind >= std::size(glyphs))
                return FALSE;
            DrawMark(dc, *rect, state, glyphs[kind], true);
            return TRUE;
        }
        case DFC_MENU:
            // DFCS_MENUARROWRIGHT is the arrow for menus that run from right to left, hence the
            // chevron to the left. Menu marks get no background, even when hot.
            DrawMark(dc, *rect, state,
                     kind == DFCS_MENUCHECK        ? EGlyph::Check
                     : kind == DFCS_MENUBULLET     ? EGlyph::Radio
                     : kind == DFCS_MENUARROWRIGHT ? EGlyph::ChevronLeft
                                                   : EGlyph::ChevronRight,
                     false);
            return TRUE;
        case DFC_SCROLL:
            // DFCS_SCROLLDOWN and DFCS_SCROLLCOMBOBOX both end in the last case, the chevron down.
            // The size grip is no button and shows no hot or pushed background.
            DrawMark(dc, *rect, state,
                     kind == DFCS_SCROLLUP         ? EGlyph::ChevronUp
                     : kind == DFCS_SCROLLLEFT     ? EGlyph::ChevronLeft
                     : kind == DFCS_SCROLLRIGHT    ? EGlyph::ChevronRight
                     : kind == DFCS_SCROLLSIZEGRIP ? EGlyph::Grip
                                                   : EGlyph::ChevronDown,
                     kind != DFCS_SCROLLSIZEGRIP);
            return TRUE;
        default:
            return FALSE;
    }
}

BOOL DrawFocusRect(HDC dc, const RECT* rect) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || !rect)
        return FALSE;
    // Every second pixel along the edge is inverted.
    static const HBRUSH dots = [] {
        const WORD rows[] = {0x0040, 0x0080};  // the upper bits come first in memory: 01, 10
        const HBITMAP bitmap = CreateBitmap(2, 2, 1, 1, rows);
        const HBRUSH brush = CreatePatternBrush(bitmap);
        // The brush has its own copy of the pattern, so the bitmap can go. The brush itself is
        // made once and kept for later calls.
        DeleteObject(bitmap);
        return brush;
    }();
    const std::shared_ptr<const CBrush> pattern = FindBrush(dots);
    // Working in the context's pixels keeps the line one pixel wide whatever the mapping.
    const RECT r = context->GetMapping().ToPixels(*rect);
    if (IsRectEmpty(&r) || !pattern)
        return FALSE;
    // A pattern with 1 bit a pixel is painted in the context's text and background colours. Black
    // and white make PATINVERT leave one pixel and invert the next; the caller's colours return
    // afterwards.
    const COLORREF text = std::exchange(context->state.textColour, 0);
    const COLORREF back = std::exchange(context->state.backColour, RGB(255, 255, 255));
    bool drawn = true;
    // The vertical sides leave out the first and last row, since a corner inverted twice would
    // look untouched. The call stands before the && so that a side that fails does not keep the
    // others from being drawn.
    for (const RECT& side :
         {RECT{r.left, r.top, r.right, r.top + 1}, RECT{r.left, r.bottom - 1, r.right, r.bottom},
          RECT{r.left, r.top + 1, r.left + 1, r.bottom - 1},
          RECT{r.right - 1, r.top + 1, r.right, r.bottom - 1}})
        drawn = CombineWithBrush(*context, side, PATINVERT, *pattern) && drawn;
    context->state.textColour = text;
    context->state.backColour = back;
    return drawn;
}
