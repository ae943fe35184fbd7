/*
 * Paints check and radio marks: centre a square, let DrawField colour its box by state, then put
 * the glyph or dot on top.
 */
#include "platform/controls/Marks.h"

#include "platform/controls/Button.h"
#include "platform/gdi/Look.h"

namespace {

// A side from 0 to 20 puts the mark at 3 to 17. In a side from 0 to 10 it sticks out, from -2 to
// 12.
RECT GetMarkRect(const RECT& rect) {
    const LONG left = rect.left + (rect.right - rect.left - kMarkSize) / 2;
    const LONG top = rect.top + (rect.bottom - rect.top - kMarkSize) / 2;
    return {left, top, left + kMarkSize, top + kMarkSize};
}

// Disabled outranks everything, a filled field ignores hot and pressed, and pressed outranks hot.
void DrawField(HDC dc, const RECT& rect, bool filled, const SMarkLook& state, int radius) {
    if (!state.enabled) {
        look::RoundBox(dc, rect, filled ? look::kTextOff : look::kFace, look::kTextOff, radius);
    } else if (filled) {
        look::RoundBox(dc, rect, look::kAccent, look::kAccent, radius);
    } else {
        const COLORREF fill = state.pressed ? look::kPressed : state.hot ? look::kHot : look::kSurface;
        look::RoundBox(dc, rect, fill, state.hot || state.pressed ? look::kAccent : look::kTextSoft, radius);
    }
}

}  // namespace

void DrawCheckMark(HDC dc, const RECT& rect, LRESULT checked, const SMarkLook& state) {
    const RECT box = GetMarkRect(rect);
    DrawField(dc, box, checked != BST_UNCHECKED, state, look::kRadius);
    if (checked != BST_UNCHECKED) {
        // Any value besides unchecked and checked gets the dash.
        const auto glyph = checked == BST_CHECKED ? look::EGlyph::Check : look::EGlyph::Dash;
        look::Glyph(dc, box, glyph, look::kAccentText);
    }
}

void DrawRadioMark(HDC dc, const RECT& rect, bool checked, const SMarkLook& state) {
    const RECT box = GetMarkRect(rect);
    // A radius of half the size, 7, makes the square a circle; the dot, 14 - 2 * 4 = 6 wide, uses
    // 3.
    DrawField(dc, box, checked, state, kMarkSize / 2);
    if (checked) {
        constexpr int kInset = 4;
        const RECT dot = {box.left + kInset, box.top + kInset, box.right - kInset, box.bottom - kInset};
        look::RoundBox(dc, dot, look::kAccentText, look::kAccentText, (kMarkSize - 2 * kInset) / 2);
    }
}
