/*
 * Builds the table of pictures that the tool produces, each with its kind, number, size and signs.
 * The signs are closures over a name, colour or look, so building the table draws nothing; they
 * run when somebody hands them a canvas. Sign lists and single signs are set up first,
 * MakePictures puts them into rows, and GetPictures adds those of MakeScreenPictures and keeps the
 * result. The order inside a list is the order inside the picture, so inserting a sign shifts
 * those after it. GetFileName turns an entry into the name of its file at a given scale.
 */
#include "PictureTable.h"

#include <cstdio>

#include "ScreenButtons.h"
#include "core/ResourceIds.h"

using namespace sign;

namespace {

using CSigns = std::vector<CSign>;

// --- Bars: a sign for each button ---
const CSigns kStandard = {Hollow("folder"),   Hollow("content-save"), Hollow("printer"),
                          SheetWithMargins(), Font("tune"),           Font("help-circle-outline")};
// MakePictures uses this list twice, for a picture of 16 x 15 and one of 24 x 24, so a change of
// order here moves the signs in both.
const CSigns kTools = {Font("cursor-default-outline"),
                       Font("rotate-3d"),
                       Hand(),
                       Font("magnify"),
                       MagnifierOnBox(),
                       Outwards(),
                       Hollow("home"),
                       SheetInWindow()};
const CSigns kViews = {CubeFace(EFace::Front),        CubeFace(EFace::Back), CubeFace(EFace::Left),
                       CubeFace(EFace::Right),        CubeFace(EFace::Top),  CubeFace(EFace::Bottom),
                       Cube(ECube::Selected),         CubeInBox(),           Font("skip-previous"),
                       Font("play", EColour::Accent), Font("stop"),          Font("skip-next"),
                       Font("format-list-bulleted")};
const CSigns kModel = {
    DottedCube(), OnlyCube(),     ThreeCubes(), Cube(ECube::Glass), Cube(ECube::Selected), Road(),
    Ball(),       CubeInPieces(), Ruler()};
const CSigns kPageTree = {All({Sheet(), Badge(Font("plus", EColour::Accent), 9, 9, 17)}), CubeWithHandles(),
                          SheetInWindow()};
const CSigns kStoredItems = {Note(ESheet::Normal, Digit(1)), Note(ESheet::Normal, Digit(2)),
                             Note(ESheet::Normal, Digit(3)), Font("tune")};
const CSigns kList = {Font("arrow-up"),
                      Font("arrow-down"),
                      Font("format-list-numbers"),
                      Hollow("content-save"),
                      Font("arrow-left"),
                      All({Hollow("camera"), Badge(Font("arrow-right", EColour::Accent), 10, 9, 15)})};

// Each normal and pressed.
CSigns MakePrintModes() {
    // The plate covers the field of 24 units from edge to edge. It must come first in All, or it
    // would hide the sign.
    const CSign plate = [](CCanvas& canvas) { canvas.Fill(0, 0, 24, 24, EColour::Tint); };
    CSigns signs;
    // The pairs stand next to each other: sign n is normal at 2n and pressed at 2n + 1. The dashed
    // box, n = 2, is thus at 4 and 5, and the picture holds eight signs.
    for (const CSign& sign : {Crossed(Hand()), Hand(), DashedBox(), Font("magnify")}) {
        signs.push_back(sign);
        signs.push_back(All({plate, sign}));
    }
    return signs;
}

// --- Rows ---
const CSign kMark = [](CCanvas& canvas) { canvas.Circle(12, 15, 2.4, EColour::Warm, EColour::Warm); };
// ESheet has no look that is both current and marked, so the mark is laid over a current sheet.
// All copies kMark, which therefore has to be defined above this line, and this one above the
// lists of rows that copy it.
const CSign kMarkedCurrent = All({Sheet(ESheet::Current), kMark});
// A number in a ring. Accent also tints the inside, Soft pales the ring as well as the number, and
// other colours leave an ink ring with nothing in it. The number must be one that Digit knows, 1
// to 3.
CSign Member(int number, EColour colour) {
    return [=](CCanvas& canvas) {
        canvas.Circle(12, 12, 9.4, colour == EColour::Accent ? EColour::Tint : EColour::None,
                      colour == EColour::Soft ? EColour::Soft : EColour::Ink);
        // The digit has a field of its own, 14 units wide from 5 to 19, so it stays inside the
        // ring, which reaches from 2.6 to 21.4.
        CCanvas part = canvas.Part(5, 5, 14);
        Digit(number, colour)(part);
    };
}
// A row picks its sign by position, so the places are fixed. The four Empty signs hold places 17
// to 20; without them Member(2, ...) would slide from 21 to 17. New signs can take an empty place
// or go to the end.
const CSigns kModelRows = {Cube(),
                           Cube(ECube::Selected),
                           Cube(ECube::Hidden),
                           Assembly(),
                           Assembly(ECube::Selected),
                           Assembly(ECube::Hidden),
                           Cube(ECube::Glass),
                           Assembly(ECube::Glass),
                           Sheet(ESheet::Marked),
                           kMarkedCurrent,
                           Sheet(ESheet::MarkedOff),
                           Sheet(ESheet::MarkedGlass),
                           Member(1, EColour::Ink),
                           Member(1, EColour::Accent),
                           Member(1, EColour::Soft),
                           Hollow("folder"),
                           Hollow("folder", EColour::Accent),
                           Empty(),
                           Empty(),
                           Empty(),
                           Empty(),
                           Member(2, EColour::Ink),
                           Member(2, EColour::Accent),
                           Member(2, EColour::Soft)};
// Places are fixed here too: Empty holds place 7, and the sheets with a view at 8 to 10 repeat
// those at 2, 3 and 6 under numbers of their own.
const CSigns kPageRows = {Sheet(),
                          Sheet(ESheet::Current),
                          SheetWithView(ESheet::Normal),
                          SheetWithView(ESheet::Current),
                          Sheet(ESheet::Marked),
                          kMarkedCurrent,
                          SheetWithView(ESheet::Off),
                          Empty(),
                          SheetWithView(ESheet::Normal),
                          SheetWithView(ESheet::Current),
                          SheetWithView(ESheet::Off)};

// Makes 48 signs in a fixed order: 4 single ones, then 8 contents in 2 looks, then 7 contents in 2
// colours and 2 looks. The nesting of the loops sets the numbering, with the look changing
// fastest.
CSigns MakeStoredItemRows() {
    CSigns rows = {Sheet(), Sheet(ESheet::Current), Hollow("folder"), Hollow("folder", EColour::Accent)};
    // Content c of this list is at 4 + 2c, and one further on when current. The ruler, c = 2, is
    // at 8 and 9. One more name here would move the whole second group by two.
    for (const char* content :
         {"format-text", "arrow-top-left", "ruler", "pencil", "eye", "camera", "magnify", "star"})
        for (const ESheet look : {ESheet::Normal, ESheet::Current})
            rows.push_back(Note(look, Font(content)));
    // Content c of this list starts at 20 + 4c; accent adds 2 and current adds 1. For example
    // "play", c = 3, in accent on a current note is at 20 + 12 + 2 + 1 = 35.
    for (const char* content :
         {"cube-outline", "arrow-all", "rotate-3d", "play", "lightbulb", "texture", "filmstrip"})
        for (const EColour colour : {EColour::Ink, EColour::Accent})
            for (const ESheet look : {ESheet::Normal, ESheet::Current})
                rows.push_back(Note(look, Font(content, colour)));
    return rows;
}

// --- Single pictures ---
CSign Bar(int width) {
    // Whole-number division keeps both edges on whole pixels, since the picture's field of 24
    // makes one unit one pixel. Width 3 goes from 6 to 9 and width 8 from 3 to 11, within a height
    // of 14.
    return [=](CCanvas& canvas) { canvas.Fill(6, 7 - width / 2, 54, 7 - width / 2 + width, EColour::Ink); };
}
const CSign kPin = Hollow("map-marker", EColour::Accent);
// Centred in a picture of 400 x 300 whose units are pixels: 120 + 160 / 2 = 200 and 70 + 160 / 2 =
// 150. If the size in the table changes, these numbers must follow.
const CSign kBigCube = [](CCanvas& canvas) {
    CCanvas part = canvas.Part(120, 70, 160);
    Cube(ECube::Hidden)(part);
};
// Drawn on a field of 16 pixels, so a unit is two thirds of a pixel. The cube takes the first 24
// units, 16 pixels, and the text begins at 30 units, 20 pixels, in a picture 143 pixels wide.
const CSign kBanner = [](CCanvas& canvas) {
    Cube(ECube::Selected)(canvas);
    canvas.Text(30, 18, 16.5, "3D document viewer", EColour::Ink);
};

const CSign kPlaceView =
    All({Badge(Sheet(), 8, 7, 17), Badge(Hollow("cursor-default", EColour::Paper), 0, 0, 18)});
// The two lines cross at (8, 8), which is also the hot spot given in the table. Moving the cross
// means moving the hot spot.
const CSign kChooseItem = [](CCanvas& canvas) {
    canvas.Line({{8, 1}, {8, 15}});
    canvas.Line({{1, 8}, {15, 8}});
    CCanvas part = canvas.Part(11, 11, 13);
    Cube(ECube::Selected)(part);
};
const CSign kChoosePage =
    All({Badge(Sheet(), 10, 9, 15), Badge(Hollow("cursor-pointer", EColour::Paper), -1, 0, 20)});

// A cursor is seen on every ground.
CSign Pointer(const CSign& sign) {
    // Everything drawn between the two calls gets one light edge around it. The sign may hold
    // halos of its own, as kPlaceView does through Badge, so the pairs must be able to nest.
    return [=](CCanvas& canvas) {
        canvas.BeginHalo();
        sign(canvas);
        canvas.EndHalo(EColour::Paper);
    };
}

// Depends on the constants above being set up already, so it has to run after the static
// initialisation of this file.
std::vector<CPicture> MakePictures() {
    using enum CPicture::EKind;
    // The numbers after the signs are hot spot x and y, field and background. A field is given
    // where the width would be the wrong measure: the picture of 20 x 16 takes 16, as a field of
    // 20 would be higher than the picture. Cursors have 24 pixels for 24 units, so hot spots can
    // be read from the drawing: the lens centre 9 of "magnify" becomes 6 + 9 * 18 / 24 = 12.75 in
    // MagnifierOnBox, hence 13.
    std::vector<CPicture> pictures = {
        {Bitmap, IDR_BAR_STANDARD, 16, 15, kStandard},
        {Bitmap, IDB_STANDARD_LARGE, 24, 24, kStandard},
        {Bitmap, IDR_BAR_TOOLS, 16, 15, kTools},
        {Bitmap, IDB_TOOLS_LARGE, 24, 24, kTools},
        {Bitmap, IDR_BAR_VIEWS, 16, 15, kViews},
        {Bitmap, IDB_VIEWS_LARGE, 24, 24, kViews},
        {Bitmap, IDR_BAR_MODEL, 16, 15, kModel},
        {Bitmap, IDB_MODEL_LARGE, 24, 24, kModel},
        {Bitmap, IDR_BAR_PAGE_TREE, 16, 15, kPageTree},
        {Bitmap, IDB_PAGE_TREE_LARGE, 24, 24, kPageTree},
        {Bitmap, IDR_BAR_STORED_ITEMS, 24, 24, kStoredItems},
        {Bitmap, IDR_BAR_LIST, 24, 24, kList},
        {Bitmap, IDB_LIST_LARGE, 24, 24, kList},

        {Bitmap, IDB_PRINT_MODES, 24, 24, MakePrintModes()},

        {Bitmap, IDB_MODEL_ROWS, 16, 18, kModelRows},
        {Bitmap, IDB_PAGE_ROWS, 16, 18, kPageRows},
        {Bitmap, IDB_STORED_ITEM_ROWS, 16, 18, MakeStoredItemRows()},
        {Bitmap, IDB_PLAYER_ROWS, 16, 18, {Font("filmstrip")}},

        {Bitmap, IDB_TAB_MODEL, 16, 16, {Cube()}},
        {Bitmap, IDB_TAB_MODEL_SELECTED, 16, 16, {Cube(ECube::Selected)}},
        {Bitmap, IDB_TAB_LIST, 16, 16, {SheetWithTabs(false)}},
        {Bitmap, IDB_TAB_LIST_SELECTED, 16, 16, {SheetWithTabs(true)}},
        {Bitmap, IDB_TAB_THUMBNAILS, 16, 16, {Font("view-grid")}},
        {Bitmap, IDB_TAB_THUMBNAILS_SELECTED, 16, 16, {Font("view-grid", EColour::Accent)}},
        {Bitmap, IDB_TAB_SWITCHES, 16, 16, {Font("checkbox-marked-outline")}},
        {Bitmap, IDB_TAB_SWITCHES_SELECTED, 16, 16, {Font("checkbox-marked-outline", EColour::Accent)}},
        {Bitmap, IDB_TAB_STORED_ITEMS, 16, 16, {Note(ESheet::Normal, Empty())}},
        {Bitmap, IDB_TAB_STORED_ITEMS_SELECTED, 16, 16, {Note(ESheet::Current, Empty())}},
        {Bitmap, IDB_TAB_VIEWS, 16, 16, {Hollow("camera", EColour::Paper)}},
        {Bitmap, IDB_TAB_VIEWS_SELECTED, 16, 16, {Hollow("camera", EColour::Accent)}},
        {Bitmap, IDB_TAB_FOLDERS, 16, 16, {Hollow("folder", EColour::Paper)}},
        {Bitmap, IDB_TAB_FOLDERS_SELECTED, 16, 16, {Hollow("folder", EColour::Accent)}},
        {Bitmap, IDB_TAB_PAGES, 16, 16, {Sheet()}},
        {Bitmap, IDB_TAB_PAGES_SELECTED, 16, 16, {Sheet(ESheet::Current)}},
        {Bitmap, IDB_UNFOLD, 16, 16, {Triangle(true)}},
        {Bitmap, IDB_FOLD, 16, 16, {Triangle(false)}},

        {Bitmap, IDB_EMPTY_AREA, 400, 300, {kBigCube}, 0, 0, 24, 0x838383},
        {Bitmap, IDB_EMPTY_AREA_PLAIN, 400, 300, {Empty()}, 0, 0, 24, 0x838383},
        {Bitmap, IDB_PIN, 16, 16, {kPin}},
        {Bitmap, IDB_LINE_WIDTHS, 20, 16, {LineWidths()}, 0, 0, 16},
        {Bitmap, IDB_FONT, 20, 16, {LetterA()}, 0, 0, 16},

        {Icon, IDR_FRAME, 16, 16, {Cube(ECube::Selected)}},
        {Icon, IDR_DOCUMENT, 16, 16, {All({Sheet(), Badge(Cube(ECube::Selected), 7, 7, 17)})}},
        {Icon, IDI_OVERVIEW, 16, 16, {SheetInWindow()}},
        {Icon, IDI_PAGES, 16, 16, {Sheet()}},
        {Icon, IDI_MODEL, 16, 16, {Cube()}},
        {Icon, IDI_MODEL_VIEW, 16, 16, {CubeWithEye()}},
        {Icon, IDI_SAVABLE, 16, 16, {Font("pencil")}},
        {Icon, IDI_READ_ONLY, 16, 16, {Crossed(Font("pencil", EColour::Soft))}},
        {Icon, IDI_NO_PASSWORD, 16, 16, {Font("lock-open-outline", EColour::Soft)}},
        {Icon, IDI_PASSWORD, 16, 16, {Hollow("lock")}},
        {Icon, IDI_BANNER, 143, 16, {kBanner}, 0, 0, 16},
        {Icon, IDI_NOTE, 12, 12, {Font("information-outline", EColour::Accent)}},

        {Cursor, IDC_CURSOR_MOVE, 24, 24, {Pointer(Hand())}, 12, 12},
        {Cursor, IDC_CURSOR_ROTATE, 24, 24, {Pointer(Font("rotate-3d"))}, 12, 12},
        {Cursor, IDC_CURSOR_BOX_ZOOM, 24, 24, {Pointer(MagnifierOnBox())}, 13, 13},
        {Cursor, IDC_CURSOR_ZOOM, 24, 24, {Pointer(Font("magnify"))}, 9, 9},
        {Cursor, IDC_CURSOR_LINK, 24, 24, {Pointer(Hollow("cursor-pointer", EColour::Paper))}, 9, 2},
        {Cursor, IDC_CURSOR_PLACE_VIEW, 24, 24, {Pointer(kPlaceView)}, 3, 2},
        {Cursor, IDC_CURSOR_MOVE_VIEW, 24, 24, {Pointer(Font("cursor-move"))}, 12, 12},
        {Cursor, IDC_CURSOR_HANDLE, 24, 24, {Pointer(Hand())}, 12, 12},
        {Cursor, IDC_CURSOR_CHOOSE_ITEM, 24, 24, {Pointer(kChooseItem)}, 8, 8},
        {Cursor, IDC_CURSOR_PAGE, 24, 24, {Pointer(kChoosePage)}, 8, 2},
    };
    // Needs eight numbers in a row from IDB_LINE_WIDTH_FIRST on: width 1 takes the first, width 8
    // the first + 7.
    for (int width = 1; width <= 8; ++width)
        pictures.push_back({Bitmap, IDB_LINE_WIDTH_FIRST + width - 1, 60, 14, {Bar(width)}, 0, 0, 24});
    return pictures;
}

}  // namespace

std::string CPicture::GetFileName(int scale) const {
    // Indexed by kind, so the order must match Bitmap, Icon, Cursor in EKind. File has no entry
    // and must not get as far as the lookup.
    static constexpr const char* kKinds[] = {"bitmap", "icon", "cursor"};
    std::string name = file;
    if (kind != File) {
        char number[16];
        // The number is written in capital hexadecimal digits without leading zeros: a bitmap with
        // id 130 becomes "bitmap-82.png".
        std::snprintf(number, sizeof number, "-%X.png", static_cast<unsigned>(id));
        name = kKinds[kind] + std::string(number);
    }
    return scale == 1 ? name : name.insert(name.rfind('.'), "@" + std::to_string(scale) + "x");
}

const std::vector<CPicture>& GetPictures() {
    // Built at the first call and kept until the program ends, so callers may hold on to the
    // reference. That first call should not come from the initialisation of a global elsewhere, as
    // the sign constants may not exist yet.
    static const std::vector<CPicture> pictures = [] {
        std::vector<CPicture> all = MakePictures();
        for (CPicture& picture : MakeScreenPictures())
            all.push_back(std::move(picture));
        return all;
    }();
    return pictures;
}
