/*
 * Makes the pictures that are stored under a file name rather than a resource number. A sign is
 * set into a button shape, or a sector is drawn for the menu, once for each look wanted, and the
 * colours come from kLooks. The names come from functions and constants of PictureFiles.h. With
 * the usual field of 24 pixels a unit is a pixel, so the shapes here are measured in pixels and
 * may go far beyond 24.
 */
#include "ScreenButtons.h"

#include "core/PictureFiles.h"

using namespace sign;

namespace {

constexpr int kButton = 40, kSign = 24, kPlate = 64;

struct CLook {
    EPictureLook look;
    EColour fill, line;
};
// Every look has a fill, which the buttons and plates need in order to take a press. Hover and
// Checked share theirs and differ in the line.
constexpr CLook kLooks[] = {{EPictureLook::Normal, EColour::Paper, EColour::Soft},
                            {EPictureLook::Disabled, EColour::Face, EColour::Soft},
                            {EPictureLook::Hover, EColour::Tint, EColour::Soft},
                            {EPictureLook::Checked, EColour::Tint, EColour::Accent}};

// The whole shape is filled: where a picture is empty, a press goes to the scene.
CSign Button(const CSign& sign, const CLook& look) {
    // Copies the sign and the look, so the closure does not depend on the loop that made it.
    return [=](CCanvas& canvas) {
        canvas.RoundBox(1, 1, kButton - 1, kButton - 1, 6, look.fill, look.line);
        // (40 - 24) / 2 = 8, so the sign fills 8 to 32 at its natural size.
        constexpr double kEdge = (kButton - kSign) / 2;
        CCanvas part = canvas.Part(kEdge, kEdge, kSign);
        sign(part);
    };
}

CSign Plate(int quadrant, const CLook& look) {
    return [=](CCanvas& canvas) {
        // The centre of the sector sits in the corner that faces the middle of the menu: quadrant
        // 0 has it at (1, 63) and sweeps from -90 to 0 degrees, quadrant 2 at (63, 1) from 90 to
        // 180. Corner and angles must change together, or the sector leaves the picture.
        const double x = quadrant < 2 ? 1 : kPlate - 1, y = quadrant == 1 || quadrant == 2 ? 1 : kPlate - 1;
        canvas.Sector(x, y, 16, kPlate - 3, 90 * quadrant - 90, 90 * quadrant, look.fill, look.line);
    };
}

// Light above, darker below.
const CSign kSky = [](CCanvas& canvas) { canvas.Shade(0, 0, 512, 512, 0xEEF2F7, 0xA8B4C4); };

}  // namespace

std::vector<CPicture> MakeScreenPictures() {
    const std::pair<int, CSign> buttons[] = {
        {0x3F1, Font("magnify")},
        {0x3F2, Font("rotate-3d")},
        {0x3F3, Hand()},
        {0x3F6, Outwards()},
        {0x3F7, MagnifierOnBox()},
        {0x3F8, Hollow("home")},
        {0x3F9, All({Cube(ECube::Selected), Badge(Font("menu-down"), 10, 10, 16)})},
        {0x3FA, CubeFace(EFace::Front)},
        {0x3FB, CubeFace(EFace::Back)},
        {0x3FC, CubeFace(EFace::Left)},
        {0x3FD, CubeFace(EFace::Right)},
        {0x3FE, CubeFace(EFace::Top)},
        {0x3FF, CubeFace(EFace::Bottom)},
        {0x400, Cube(ECube::Selected)},
        {0x401, Ball()},
        {0x402, Road()},
    };
    std::vector<CPicture> pictures;
    const auto add = [&](const std::string& file, int size, const CSign& sign, double field = kSign) {
        // The id can stay 0, because GetFileName does not read it for the kind File.
        CPicture picture{CPicture::File, 0, size, size, {sign}};
        picture.field = field;
        picture.file = file;
        pictures.push_back(picture);
    };
    // Disabled is left out, so 16 buttons in 3 looks give 48 pictures; the menu plates below have
    // all four.
    for (const auto& [id, sign] : buttons)
        for (const CLook& look : kLooks)
            if (look.look != EPictureLook::Disabled)
                add(GetButtonPicture(id, look.look), kButton, Button(sign, look));
    // These three have no button shape. A field of 32 stretches the sign over the whole picture.
    add(GetButtonPicture(0x3E9), 32, Font("play", EColour::Accent), 32);
    add(GetButtonPicture(0x3EA), 32, Cube(ECube::Glass), 32);
    add(GetButtonPicture(0x3ED), 32, Font("view-carousel"), 32);
    for (int quadrant = 0; quadrant < 4; ++quadrant)
        for (const CLook& look : kLooks)
            add(GetMenuPlatePicture(quadrant, look.look), kPlate, Plate(quadrant, look));
    add(kBackgroundPicture, 512, kSky);
    return pictures;
}
