// makepictures FOLDER FILES FONT STYLESHEET: draws every picture of the program at each scale, and writes the
// resource script that names them, and a sheet with all of them for people to look at. Those that are no
// resources go to the folder FILES.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <stdexcept>

#include "PictureTable.h"
#include "SignFont.h"

namespace {

// Icons are also shown larger, as in the list of windows.
int GetScales(const CPicture& picture) {
    // An icon 16 pixels wide is thus drawn at 16, 32, 48 and 64 pixels, everything else at two
    // scales.
    return picture.kind == CPicture::Icon && picture.width == 16 ? 4 : 2;
}

void Draw(cairo_t* cairo, const CPicture& picture, int scale) {
    const int width = picture.width * scale, height = picture.height * scale;
    // A field of 0 stands for one as wide as the picture, and that one is centred in the height,
    // on a whole pixel. A picture of 16 x 22 gets top 3; one of 16 x 15 would get -1, which
    // becomes 0.
    const double field = (picture.field ? picture.field : picture.width) * scale;
    // A negative background leaves the picture transparent, as a new surface is.
    if (picture.background >= 0) {
        cairo_set_source_rgb(cairo, (picture.background >> 16) / 255.0,
                             (picture.background >> 8 & 0xFF) / 255.0, (picture.background & 0xFF) / 255.0);
        cairo_paint(cairo);
    }
    // A field higher than the picture loses its lower edge, which is empty.
    const double top = picture.field ? 0 : std::max(0.0, std::floor((height - field) / 2));
    // The signs stand side by side in one strip. Each has its own clip, which the restore must
    // lift before the next is drawn.
    for (size_t i = 0; i < picture.signs.size(); ++i) {
        const double left = static_cast<double>(i) * width;
        cairo_save(cairo);
        cairo_rectangle(cairo, left, 0, width, height);
        cairo_clip(cairo);
        CCanvas canvas(cairo, left, top, field);
        picture.signs[i](canvas);
        cairo_restore(cairo);
    }
}

// Takes over the surface and destroys it once it is written. A failed write throws, which ends the
// run with exit code 1.
void Save(cairo_surface_t* surface, const std::string& path) {
    if (cairo_surface_write_to_png(surface, path.c_str()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error(path + ": cannot be written");
    cairo_surface_destroy(surface);
}

// The surface belongs to the caller, who passes it to Save or destroys it.
cairo_surface_t* DrawPicture(const CPicture& picture, int scale) {
    cairo_surface_t* surface = cairo_image_surface_create(
        CAIRO_FORMAT_ARGB32, picture.width * static_cast<int>(picture.signs.size()) * scale,
        picture.height * scale);
    cairo_t* cairo = cairo_create(surface);
    Draw(cairo, picture, scale);
    cairo_destroy(cairo);
    return surface;
}

void WriteScript(const std::string& folder) {
    // The kind of the picture is the index, so the order must be that of CPicture's kinds. File
    // has no entry and is skipped before.
    static constexpr const char* kStatements[] = {"BITMAP", "ICON", "CURSOR"};
    std::ofstream script(folder + "/Pictures.rc");
    for (const CPicture& picture : GetPictures()) {
        if (picture.kind == CPicture::File)
            continue;
        script << picture.id << " " << kStatements[picture.kind] << " \"" << picture.GetFileName(1) << "\"";
        if (picture.kind == CPicture::Cursor)
            script << ", " << picture.hotX << ", " << picture.hotY;
        script << "\n";
    }
    // Flushing brings out write errors that the buffer still hides, and a file that could not be
    // opened fails here as well.
    if (!script.flush())
        throw std::runtime_error(folder + ": cannot be written");
}

// Each picture at scale 1 and 2, below its kind and id, on the grey of the bars. Large ones are shown
// smaller.
void WriteSheet(const std::string& path) {
    // Works in two passes, because the height of the sheet has to be known before its surface can
    // be made: the first places the pictures in rows, the second draws them. Both follow the order
    // of GetPictures, so an index in places fits the picture.
    constexpr int kWidth = 1560, kMargin = 12, kText = 16, kGap = 6, kMostHeight = 80, kLeastWidth = 100;
    struct CPlace {
        int x, y;
        double size;  // of 1
    };
    std::vector<CPlace> places;
    int x = kMargin, y = kMargin, rowHeight = 0;
    for (const CPicture& picture : GetPictures()) {
        const double size = std::min(1.0, static_cast<double>(kMostHeight) / picture.height);
        const double stripWidth = picture.width * static_cast<double>(picture.signs.size());
        const int width = std::max(static_cast<int>(stripWidth * 2 * size), kLeastWidth);
        if (x + width + kMargin > kWidth) {
            x = kMargin;
            y += rowHeight + kMargin;
            rowHeight = 0;
        }
        places.push_back({x, y, size});
        x += width + kMargin;
        // Scale 1 and scale 2 stand below each other and take three heights together. A picture
        // 160 high has size 0.5 and needs 240 pixels besides the text and gap.
        rowHeight = std::max(rowHeight, kText + static_cast<int>(picture.height * 3 * size) + kGap);
    }
    cairo_surface_t* surface =
        cairo_image_surface_create(CAIRO_FORMAT_RGB24, kWidth, y + rowHeight + kMargin);
    cairo_t* cairo = cairo_create(surface);
    cairo_set_source_rgb(cairo, 0.957, 0.961, 0.969);
    cairo_paint(cairo);
    cairo_select_font_face(cairo, "DejaVu Sans", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(cairo, 10);
    for (size_t i = 0; i < places.size(); ++i) {
        const CPicture& picture = GetPictures()[i];
        const std::string name = picture.GetFileName(1);
        cairo_save(cairo);
        cairo_translate(cairo, places[i].x, places[i].y);
        cairo_set_source_rgb(cairo, 0.36, 0.4, 0.45);
        cairo_move_to(cairo, 0, 10);
        cairo_show_text(cairo, name.substr(0, name.rfind('.')).c_str());
        cairo_translate(cairo, 0, kText);
        // From here on the moves are in unshrunk pixels of the picture, so the step to the second
        // scale needs no size.
        cairo_scale(cairo, places[i].size, places[i].size);
        for (const int scale : {1, 2}) {
            cairo_surface_t* drawn = DrawPicture(picture, scale);
            cairo_set_source_surface(cairo, drawn, 0, 0);
            cairo_paint(cairo);
            cairo_surface_destroy(drawn);
            cairo_translate(cairo, 0, picture.height * scale + kGap);
        }
        cairo_restore(cairo);
    }
    cairo_destroy(cairo);
    Save(surface, path);
}

}  // namespace

int main(int count, char** arguments) {
    // The name of the program counts too. Wrong use answers 2, a failure while working 1.
    if (count != 5) {
        std::fprintf(stderr, "makepictures FOLDER FILES FONT STYLESHEET\n");
        return 2;
    }
    try {
        const std::string folder = arguments[1];
        // Has to come before the first drawing, because TraceSign gets its outlines from
        // CSignFont.
        CSignFont::Load(arguments[3], arguments[4]);
        for (const CPicture& picture : GetPictures())
            for (int scale = 1; scale <= GetScales(picture); ++scale)
                Save(DrawPicture(picture, scale), (picture.kind == CPicture::File ? arguments[2] : folder) +
                                                      "/" + picture.GetFileName(scale));
        WriteSheet(folder + "/sheet.png");
        // Comes last, so an error in any picture or the sheet leaves the script unwritten.
        WriteScript(folder);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
