// The one look of the program: colours, sizes and small shapes that every control and bar draws with. Flat, quiet
// and legible; colour is kept for what is selected, hot or focused.
#pragma once

#include "platform/kernel/Types.h"

namespace look {

// Colours. GetSysColor answers from the same values.
constexpr COLORREF kFace = RGB(0xF4, 0xF5, 0xF7);       // bars, dialogs, everything that is not content
constexpr COLORREF kSurface = RGB(0xFF, 0xFF, 0xFF);    // lists, trees, edits, menus
constexpr COLORREF kBorder = RGB(0xCF, 0xD4, 0xDB);     // round fields, buttons and panes
constexpr COLORREF kDivider = RGB(0xE2, 0xE5, 0xEA);    // between bars, menu groups and columns
constexpr COLORREF kText = RGB(0x1F, 0x24, 0x2C);
constexpr COLORREF kTextSoft = RGB(0x5C, 0x65, 0x72);   // shortcuts, hints, status
constexpr COLORREF kTextOff = RGB(0xA3, 0xAA, 0xB5);    // disabled
constexpr COLORREF kAccent = RGB(0x1F, 0x6F, 0xEB);     // focus, default button, checked marks, progress
constexpr COLORREF kAccentHot = RGB(0x1A, 0x61, 0xD1);      // the default button under the pointer,
constexpr COLORREF kAccentPressed = RGB(0x15, 0x52, 0xB3);  // and pressed
constexpr COLORREF kAccentText = RGB(0xFF, 0xFF, 0xFF);
constexpr COLORREF kHot = RGB(0xE4, 0xEA, 0xF3);        // under the pointer
constexpr COLORREF kPressed = RGB(0xCF, 0xDB, 0xEE);    // pressed, or checked in a toolbar
constexpr COLORREF kSelected = RGB(0xD3, 0xE3, 0xFD);   // selected rows; their text stays kText
constexpr COLORREF kSelectedIdle = RGB(0xE3, 0xE6, 0xEB);  // selected in a list without the focus
constexpr COLORREF kWorkspace = RGB(0xDD, 0xE1, 0xE7);  // behind documents

// Sizes in logical pixels.
constexpr int kRadius = 3;        // corners of buttons, fields and hot marks
constexpr int kRowHeight = 22;    // menus, lists and trees
constexpr int kFieldHeight = 24;  // edits, combo boxes, buttons
constexpr int kPadding = 6;

enum class EGlyph {
    Check, Radio, Dash,                             // marks in boxes and menus
    ChevronLeft, ChevronRight, ChevronUp, ChevronDown,
    Close, Minimise, Maximise, Restore, Grip, More  // More: what does not fit into a bar
};

// A smooth filled rectangle with round corners and a border of one pixel. CLR_NONE (0xFFFFFFFF) leaves out the
// filling or the border.
void RoundBox(HDC dc, const RECT& rect, COLORREF fill, COLORREF border, int radius = kRadius);
// The mark of the keyboard focus, along the inner edge.
void FocusRing(HDC dc, const RECT& rect, int radius = kRadius);
// Centred in the rectangle, smooth, in strokes of one weight.
void Glyph(HDC dc, const RECT& rect, EGlyph glyph, COLORREF colour);
// A line of one pixel that never smears at any scale.
void HorizontalLine(HDC dc, int left, int right, int y, COLORREF colour);
void VerticalLine(HDC dc, int x, int top, int bottom, COLORREF colour);

}  // namespace look
