// Cubes stand for parts and models.
#include "Signs.h"

namespace sign {

namespace {

// The two add up to 24, which keeps the margins equal. At 16 pixels with lines of 1, they are
// fitted to 1.5 and 14.5, so one pixel stays free on either side.
constexpr double kLow = 2.6, kHigh = 21.4;  // the outermost lines, on whole pixels at every size

struct CLook {
    EColour top, left, right, line;
};

CLook GetLook(ECube look) {
    switch (look) {
        case ECube::Selected:
            return {EColour::Tint, EColour::Accent, EColour::Accent, EColour::Ink};
        case ECube::Hidden:
            return {EColour::None, EColour::None, EColour::None, EColour::Soft};
        case ECube::Glass:
            return {EColour::None, EColour::None, EColour::None, EColour::Ink};
        case ECube::Plain:
            return {EColour::Paper, EColour::Paper, EColour::Paper, EColour::Ink};
        default:
            return {EColour::Paper, EColour::Tint, EColour::Tint, EColour::Ink};
    }
}

// The corners of a cube that is seen from a corner: two steps aside for each step down.
struct CCorners {
    // side is the length of an upright edge, and middle is the near corner where the three visible
    // faces meet. Around (12, 12) with side 9, top is (12, 3), upperLeft (3, 7.5), lowerLeft (3,
    // 16.5) and bottom (12, 21).
    CCorners(double x, double y, double side) {
        const double half = side / 2;
        middle = {x, y};
        top = {x, y - side};
        bottom = {x, y + side};
        upperLeft = {x - side, y - half};
        upperRight = {x + side, y - half};
        lowerLeft = {x - side, y + half};
        lowerRight = {x + side, y + half};
    }
    CPoints GetOutline() const { return {top, upperRight, lowerRight, bottom, lowerLeft, upperLeft}; }

    CPoint middle, top, bottom, upperLeft, upperRight, lowerLeft, lowerRight;
};

void FillFaces(CCanvas& canvas, const CCorners& at, const CLook& look) {
    canvas.Shape({at.upperLeft, at.middle, at.bottom, at.lowerLeft}, look.left, EColour::None);
    canvas.Shape({at.upperRight, at.middle, at.bottom, at.lowerRight}, look.right, EColour::None);
    canvas.Shape({at.top, at.upperRight, at.middle, at.upperLeft}, look.top, EColour::None);
}

void DrawCube(CCanvas& canvas, double x, double y, double radius, ECube kind) {
    // Half the side is made whole and then doubled, because CCorners uses both. At 16 pixels,
    // radius 8.8 gives a half of 3 pixels and a side of 6, which is 9 units.
    const CCorners at(x, y, 2 * canvas.Whole(radius / 2));
    const bool isGlass = kind == ECube::Glass;
    const CLook look = GetLook(kind);
    FillFaces(canvas, at, look);
    // The far corner falls on the same point as the near one, so the hidden edges start at middle
    // too. They come first, and the front edges cover them where they meet.
    if (isGlass) {
        canvas.Line({at.lowerLeft, at.middle, at.lowerRight}, EColour::Soft);
        canvas.Line({at.middle, at.top}, EColour::Soft);
    }
    canvas.Line({at.upperLeft, at.middle, at.upperRight}, look.line);
    canvas.Line({at.middle, at.bottom}, look.line);
    canvas.Shape(at.GetOutline(), EColour::None, look.line);
}

// Three in a pile, too small for lines: their faces have three tones.
void DrawPile(CCanvas& canvas, ECube top, ECube others) {
    const double side = canvas.Whole(5.2);
    const auto draw = [&](double x, double y, ECube kind) {
        const CCorners at(x, y, side);
        // Selected and Part are filled without lines. Other kinds get an outline with nothing
        // inside.
        if (kind == ECube::Selected)
            FillFaces(canvas, at, {EColour::Tint, EColour::Accent, EColour::Ink, EColour::None});
        else if (kind == ECube::Part)
            FillFaces(canvas, at, {EColour::Tint, EColour::Soft, EColour::Ink, EColour::None});
        else
            canvas.Shape(at.GetOutline(), EColour::None, kind == ECube::Glass ? EColour::Ink : EColour::Soft);
    };
    // With these offsets the cubes touch without overlapping. The lower two share the upright line
    // x = 12, and the bottom corner of the upper one lies at 12 + side / 4, just where their upper
    // corners meet. The pile reaches 1.75 sides up and down from the middle of the field.
    draw(12 - side, 12 + side * 0.75, others);
    draw(12 + side, 12 + side * 0.75, others);
    draw(12, 12 - side * 0.75, top);
}

}  // namespace

// Seen a little from the right and from above. Faces at the far side show through.
CSign CubeFace(EFace face) {
    // The face is captured by value, because the sign is drawn after this function has returned.
    return [face](CCanvas& canvas) {
        constexpr double kNear = 8, kFar = 16;
        const CPoint front[4] = {{kLow, kNear}, {kFar, kNear}, {kFar, kHigh}, {kLow, kHigh}};
        const CPoint back[4] = {{kNear, kLow}, {kHigh, kLow}, {kHigh, kFar}, {kNear, kFar}};
        // The six outer corners; front[1] and back[3] lie inside and are left out.
        const CPoints outline = {front[0], back[0], back[1], back[2], front[2], front[3]};
        const auto between = [&](int a, int b) { return CPoints{front[a], back[a], back[b], front[b]}; };
        // The value of face is the index below, so this table has to keep the order of EFace:
        // front, back, left, right, top, bottom.
        const CPoints faces[] = {{front[0], front[1], front[2], front[3]},
                                 {back[0], back[1], back[2], back[3]},
                                 between(0, 3),
                                 between(1, 2),
                                 between(0, 1),
                                 between(3, 2)};
        const bool isFar = face == EFace::Back || face == EFace::Left || face == EFace::Bottom;
        canvas.Shape(outline, EColour::Paper, EColour::None);
        canvas.Shape(faces[static_cast<int>(face)], EColour::Accent, EColour::None);
        // The three edges that meet at back[3] are hidden, and are shown when the coloured face is
        // one of those behind.
        if (isFar) {
            canvas.Line({back[0], back[3], back[2]}, EColour::Soft);
            canvas.Line({front[3], back[3]}, EColour::Soft);
        }
        canvas.Line({front[0], front[1], front[2]});
        canvas.Line({front[1], back[1]});
        canvas.Shape(outline, EColour::None);
    };
}

CSign Cube(ECube look) {
    return [look](CCanvas& canvas) { DrawCube(canvas, 12, 12, 8.8, look); };
}

CSign Assembly(ECube look) {
    return [look](CCanvas& canvas) { DrawPile(canvas, look, look); };
}

CSign CubeInBox() {
    return [](CCanvas& canvas) {
        canvas.Dashes({{kLow, kLow}, {kHigh, kLow}, {kHigh, kHigh}, {kLow, kHigh}}, EColour::Accent);
        DrawCube(canvas, 12, 12, 5.8, ECube::Part);
    };
}

CSign DottedCube() {
    return [](CCanvas& canvas) {
        // The same side as in Cube, where half of 8.8 is made whole, so both signs have one size.
        const CCorners at(12, 12, 2 * canvas.Whole(4.4));
        canvas.Line({at.upperLeft, at.middle, at.upperRight}, EColour::Soft);
        canvas.Line({at.middle, at.bottom}, EColour::Soft);
        canvas.Dots(at.GetOutline());
    };
}

CSign OnlyCube() {
    return [](CCanvas& canvas) { DrawPile(canvas, ECube::Selected, ECube::Hidden); };
}

CSign ThreeCubes() {
    return Assembly(ECube::Selected);
}

CSign CubeInPieces() {
    return [](CCanvas& canvas) {
        // The top lifted off, the two sides apart.
        canvas.Shape({{12, kLow}, {19, 5.8}, {12, 9}, {5, 5.8}}, EColour::Accent);
        // This piece and the next mirror each other about x = 12: 9.6 and 14.4 add up to 24, as
        // kLow and kHigh do. Change them together.
        canvas.Shape({{kLow, 10}, {9.6, 13.2}, {9.6, kHigh}, {kLow, 18}}, EColour::Tint);
        canvas.Shape({{kHigh, 10}, {14.4, 13.2}, {14.4, kHigh}, {kHigh, 18}}, EColour::Tint);
    };
}

CSign CubeWithHandles() {
    return [](CCanvas& canvas) {
        // The handles come before the cube, whose filled faces then cover their inner ends.
        canvas.Line({{12, 8}, {12, kLow}}, EColour::Accent);
        canvas.Line({{6, 16}, {kLow, 18.6}}, EColour::Accent);
        canvas.Line({{18, 16}, {kHigh, 18.6}}, EColour::Accent);
        DrawCube(canvas, 12, 13, 6, ECube::Part);
        for (const CPoint& end : {CPoint{12, 3.4}, CPoint{3.4, 18.6}, CPoint{20.6, 18.6}})
            canvas.Circle(end.x, end.y, 1.2, EColour::Accent, EColour::Accent);
    };
}

CSign CubeWithEye() {
    return All({Cube(), Badge(Font("eye", EColour::Accent), 8, 9, 16)});
}

}  // namespace sign
