/*
 * Draws the signs that are neither cubes nor sheets, and combines signs into new ones. Each
 * function returns a closure that holds its arguments and draws on a field of 24 units when
 * called. All, Badge and Crossed take other signs and run them on the same canvas or a part of it,
 * so signs can be nested freely.
 */
#include "Signs.h"

namespace sign {

namespace {

constexpr double kLow = 2.6, kHigh = 21.4;

}  // namespace

CSign Font(const char* name, EColour colour) {
    // Copies the pointer and not the text, so the name must outlive the sign, as a string literal
    // does.
    return [=](CCanvas& canvas) { canvas.Sign(name, colour); };
}

CSign Hollow(const char* name, EColour fill) {
    return [=](CCanvas& canvas) { canvas.HollowSign(name, fill); };
}

CSign Empty() {
    // A callable that draws nothing. A default CSign in its place would throw when called.
    return [](CCanvas&) {};
}

CSign All(const std::vector<CSign>& signs) {
    return [=](CCanvas& canvas) {
        for (const CSign& sign : signs)
            sign(canvas);
    };
}

// The position may lie outside the field, as the -1 in kChoosePage does. Size is the side of the
// square: 15 draws the sign at 15 / 24 of its scale.
CSign Badge(const CSign& sign, double x, double y, double size) {
    return [=](CCanvas& canvas) {
        canvas.BeginHalo();
        CCanvas part = canvas.Part(x, y, size);
        sign(part);
        canvas.EndHalo();
    };
}

// Fingers are thick lines; a thinner light line inside leaves their edge.
CSign Hand(bool open) {
    return [open](CCanvas& canvas) {
        const std::vector<CPoints> fingers = {{{8.2, open ? 6.0 : 9.0}, {8.2, 14}},
                                              {{11.7, open ? 4.0 : 8.0}, {11.7, 14}},
                                              {{15.2, open ? 5.0 : 8.5}, {15.2, 14}},
                                              {{18.6, open ? 8.0 : 10.0}, {18.6, 14}},
                                              {{4.4, 13.4}, {8.6, 18}}};
        const CPoints palm = {{10, 14}, {16.8, 14}, {16.4, 17}, {11.5, 17}, {10, 15.5}};
        // All ink goes down before any paper. The fingers are 3.5 apart and 4.4 thick, so
        // finishing them one by one would put ink over the light inside of the one before. What
        // stays visible is an edge of (4.4 - 1.6) / 2 = 1.4.
        for (const auto& [width, palmWidth, colour] :
             {std::tuple{4.4, 8.6, EColour::Ink}, std::tuple{1.6, 5.4, EColour::Paper}}) {
            for (const CPoints& finger : fingers)
                canvas.Stroke(finger, width, colour);
            canvas.Stroke(palm, palmWidth, colour);
        }
    };
}

CSign Crossed(const CSign& sign) {
    return [=](CCanvas& canvas) {
        sign(canvas);
        // The halo belongs to the stroke alone and parts it from the sign, which must already be
        // drawn.
        canvas.BeginHalo();
        canvas.Line({{4, 4}, {20, 20}}, EColour::Alarm);
        canvas.EndHalo();
    };
}

CSign Outwards() {
    return Font("arrow-expand-all");
}

CSign DashedBox() {
    return [](CCanvas& canvas) {
        canvas.Dashes({{kLow, 4}, {kHigh, 4}, {kHigh, 20}, {kLow, 20}}, EColour::Accent);
    };
}

CSign MagnifierOnBox() {
    return [](CCanvas& canvas) {
        canvas.Dashes({{kLow, kLow}, {17, kLow}, {17, 15}, {kLow, 15}}, EColour::Accent);
        canvas.BeginHalo();
        CCanvas part = canvas.Part(6, 6, 18);
        part.Sign("magnify");
        canvas.EndHalo();
    };
}

CSign Ruler() {
    return [](CCanvas& canvas) {
        canvas.Box(kLow, 8, kHigh, 16, EColour::Tint);
        for (const double x : {7.0, 12.0, 17.0})
            canvas.Line({{x, 8}, {x, 12}});
    };
}

CSign Road() {
    return [](CCanvas& canvas) {
        canvas.Shape({{9.6, 5}, {14.4, 5}, {kHigh, 20}, {kLow, 20}}, EColour::Tint);
        // The marks grow from 2 to 3 units towards the wide end, which makes the road recede.
        canvas.Line({{12, 8}, {12, 10}}, EColour::Accent);
        canvas.Line({{12, 14}, {12, 17}}, EColour::Accent);
    };
}

CSign Ball() {
    return [](CCanvas& canvas) {
        // Each smaller disc moves to the upper left, like light from there. The outline comes last
        // so that no fill covers it.
        canvas.Circle(12, 12, 9.4, EColour::Accent, EColour::None);
        canvas.Circle(10.6, 10.6, 7, EColour::Tint, EColour::None);
        canvas.Circle(9, 9, 2.4, EColour::Paper, EColour::None);
        canvas.Circle(12, 12, 9.4, EColour::None);
    };
}

CSign Digit(int digit, EColour colour) {
    return [=](CCanvas& canvas) {
        static const CPoints kDigits[] = {{{8, 7}, {12, 4}, {12, 20}},
                                          {{7, 4}, {17, 4}, {17, 12}, {7, 12}, {7, 20}, {17, 20}},
                                          {{7, 4}, {17, 4}, {17, 12}, {10, 12}, {17, 12}, {17, 20}, {7, 20}}};
        // Digits 1 to 3 are valid; anything else reads outside the table. The 3 runs back along
        // its middle bar, so one line is enough.
        canvas.Line(kDigits[digit - 1], colour);
    };
}

CSign LineWidths() {
    return [](CCanvas& canvas) {
        // The spacing leaves equal gaps: 9.5 - 5.75 and 16.25 - 12.5 are both 3.75.
        canvas.Stroke({{4, 5}, {20, 5}}, 1.5, EColour::Ink);
        canvas.Stroke({{4, 11}, {20, 11}}, 3, EColour::Ink);
        canvas.Stroke({{4, 18.5}, {20, 18.5}}, 4.5, EColour::Ink);
    };
}

CSign LetterA() {
    return [](CCanvas& canvas) {
        canvas.Line({{5, 20}, {12, 4}, {19, 20}});
        // At height 14 the legs are at 7.6 and 16.4, so the bar ends on them.
        canvas.Line({{8, 14}, {16, 14}});
    };
}

CSign Triangle(bool right) {
    return [right](CCanvas& canvas) {
        // An open angle with its tip at 16 when it points right, or at 8 when it points left.
        const double tip = right ? 16 : 8, base = right ? 8 : 16;
        canvas.Line({{base, 5}, {tip, 12}, {base, 19}});
    };
}

}  // namespace sign
