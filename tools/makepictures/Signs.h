// What the signs look like. A sign draws itself on a field of 24 x 24 units.
#pragma once

#include <functional>

#include "Canvas.h"

using CSign = std::function<void(CCanvas&)>;

namespace sign {

// A sign of the icon font as it stands, or as lines around a filled shape.
CSign Font(const char* name, EColour colour = EColour::Ink);
CSign Hollow(const char* name, EColour fill = EColour::Tint);
CSign Empty();
// Several on one field, the first at the bottom.
CSign All(const std::vector<CSign>& signs);
// One in a part of the field, cut free from what lies below.
CSign Badge(const CSign& sign, double x, double y, double size);

// Cubes
enum class EFace { Front, Back, Left, Right, Top, Bottom };
enum class ECube { Part, Selected, Hidden, Glass, Plain };
CSign CubeFace(EFace face);
CSign Cube(ECube look = ECube::Part);
CSign Assembly(ECube look = ECube::Part);
CSign CubeInBox();
CSign DottedCube();
CSign OnlyCube();  // a full one between dotted ones
CSign ThreeCubes();
CSign CubeInPieces();
CSign CubeWithHandles();
CSign CubeWithEye();

// Sheets
enum class ESheet { Normal, Current, Off, Marked, MarkedOff, MarkedGlass };
CSign Sheet(ESheet look = ESheet::Normal);
CSign SheetWithMargins();
CSign SheetWithView(ESheet look);
CSign SheetInWindow();
CSign SheetWithTabs(bool current);
CSign Note(ESheet look, const CSign& content);

// Tools
CSign Hand(bool open = true);
CSign Crossed(const CSign& sign);
CSign Outwards();
CSign DashedBox();
CSign MagnifierOnBox();
CSign Ruler();
CSign Road();
CSign Ball();
CSign Digit(int digit, EColour colour = EColour::Ink);
CSign LineWidths();
CSign LetterA();
CSign Triangle(bool right);

}  // namespace sign
