// Sheets stand for pages and documents.
#include "Signs.h"

namespace sign {

namespace {

// The two mirror each other about the middle of the field: 24 - 2.6 = 21.4.
constexpr double kLow = 2.6, kHigh = 21.4;

void DrawSheet(CCanvas& canvas, EColour fill, EColour line) {
    // The upper right corner is cut from (14, 2.6) to (19.6, 8). The second shape folds it inwards
    // and has no fill, so the sheet's own colour shows through.
    canvas.Shape({{4.4, kLow}, {14, kLow}, {19.6, 8}, {19.6, kHigh}, {4.4, kHigh}}, fill, line);
    canvas.Shape({{14, kLow}, {19.6, 8}, {14, 8}}, EColour::None, line);
}

void DrawSheet(CCanvas& canvas, ESheet look) {
    // Both off looks lose their fill and get a soft line. MarkedGlass loses the fill but keeps the
    // ink line, and Normal and Marked are plain paper.
    const bool isOff = look == ESheet::Off || look == ESheet::MarkedOff;
    const EColour fill = look == ESheet::Current                ? EColour::Tint
                         : isOff || look == ESheet::MarkedGlass ? EColour::None
                                                                : EColour::Paper;
    DrawSheet(canvas, fill, isOff ? EColour::Soft : EColour::Ink);
}

}  // namespace

CSign Sheet(ESheet look) {
    return [look](CCanvas& canvas) {
        DrawSheet(canvas, look);
        const EColour mark = look == ESheet::MarkedOff ? EColour::Soft : EColour::Warm;
        // Relies on the marked looks being last in ESheet; a new look without a mark has to go
        // before Marked. The mark is a warm disc, a soft one for MarkedOff, and a bare warm ring
        // for MarkedGlass.
        if (look >= ESheet::Marked)
            canvas.Circle(12, 15, 2.4, look == ESheet::MarkedGlass ? EColour::None : mark, mark);
    };
}

CSign SheetWithMargins() {
    return [](CCanvas& canvas) {
        canvas.Box(4, kLow, 20, kHigh, EColour::Paper);
        canvas.Dashes({{8, 7}, {16, 7}, {16, 17}, {8, 17}}, EColour::Accent);
    };
}

// Tells apart Current and Off; any other look, marked ones included, is drawn as Normal. For
// Current the accent goes to the view while the sheet stays paper, unlike Sheet, which tints the
// page.
CSign SheetWithView(ESheet look) {
    return [look](CCanvas& canvas) {
        const bool isOff = look == ESheet::Off;
        const EColour line = isOff ? EColour::Soft : EColour::Ink;
        canvas.Box(kLow, 4, kHigh, 20, isOff ? EColour::None : EColour::Paper, line);
        canvas.Shape({{6, 16.5}, {10, 10}, {13, 14}, {15, 12}, {18, 16.5}},
                     look == ESheet::Current ? EColour::Accent
                     : isOff                 ? EColour::None
                                             : EColour::Tint,
                     look == ESheet::Current ? EColour::Accent : line);
    };
}

CSign SheetInWindow() {
    return [](CCanvas& canvas) {
        canvas.Box(kLow, 4, kHigh, 20, EColour::Paper);
        canvas.Line({{kLow, 8}, {kHigh, 8}});
        canvas.Box(13, 12, 18, 17, EColour::Accent, EColour::Accent);
    };
}

// The second tab stays paper either way; current shows in the body, which turns from paper to
// tint, and in the first tab, which turns from tint to accent.
CSign SheetWithTabs(bool current) {
    return [current](CCanvas& canvas) {
        canvas.Shape({{kLow, 8}, {kHigh, 8}, {kHigh, 20}, {kLow, 20}},
                     current ? EColour::Tint : EColour::Paper);
        canvas.Box(kLow, 4, 9, 8, current ? EColour::Accent : EColour::Tint);
        canvas.Box(9, 4, 15, 8, EColour::Paper);
    };
}

// The look colours the note alone. The content keeps the colour it was made with, so a caller who
// wants it paler must pass it so.
CSign Note(ESheet look, const CSign& content) {
    return [=](CCanvas& canvas) {
        const bool isOff = look == ESheet::Off;
        const EColour line = isOff ? EColour::Soft : EColour::Ink;
        canvas.Shape({{kLow, kLow}, {kHigh, kLow}, {kHigh, 16}, {16, kHigh}, {kLow, kHigh}},
                     look == ESheet::Current ? EColour::Tint
                     : isOff                 ? EColour::None
                                             : EColour::Paper,
                     line);
        canvas.Shape({{kHigh, 16}, {16, kHigh}, {16, 16}}, EColour::None, line);
        // Shrinks the content to 13 / 24. A sign that ends at 21.4 then ends at 4 + 21.4 * 13 / 24
        // = 15.6, just short of the fold that starts at 16.
        CCanvas inside = canvas.Part(4, 4, 13);
        content(inside);
    };
}

}  // namespace sign
