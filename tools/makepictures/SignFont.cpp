/*
 * Turns names of icons into outlines. Load opens the font and fills a map from name to character
 * code; GetOutline looks a name up there and has ReadOutline trace the glyph at its first use.
 * Load must have succeeded before any outline is asked for, and the face stays open because glyphs
 * are read later.
 */
#include "SignFont.h"

#include <cairo-ft.h>
#include <ft2build.h>

#include <fstream>
#include <map>
#include <regex>
#include <sstream>
#include <stdexcept>

#include FT_FREETYPE_H

namespace {

constexpr double kField = 24, kPrecision = 64;

FT_Face g_face;
std::map<std::string, unsigned long> g_characters;

cairo_path_t* ReadOutline(unsigned long character) {
    // Nothing is painted; cairo merely needs a surface before it can build a path.
    cairo_surface_t* nowhere = cairo_recording_surface_create(CAIRO_CONTENT_ALPHA, nullptr);
    cairo_t* cairo = cairo_create(nowhere);
    cairo_font_face_t* face = cairo_ft_font_face_create_for_ft_face(g_face, 0);
    cairo_set_font_face(cairo, face);
    // cairo keeps paths in 256ths; a large outline loses nothing when it is made smaller.
    cairo_set_font_size(cairo, kField * kPrecision);
    // The descender is negative, so the difference is the full height. With 7 above and -1 below,
    // the baseline lies at 24 * 7 / 8 = 21.
    const double baseline = kField * g_face->ascender / (g_face->ascender - g_face->descender);
    const cairo_glyph_t glyph{FT_Get_Char_Index(g_face, character), 0, baseline * kPrecision};
    cairo_glyph_path(cairo, &glyph, 1);
    // The path stays where it is while the units grow, so the copy comes out 64 times smaller: 768
    // becomes 12.
    cairo_scale(cairo, kPrecision, kPrecision);
    cairo_path_t* outline = cairo_copy_path(cairo);
    cairo_font_face_destroy(face);
    cairo_destroy(cairo);
    cairo_surface_destroy(nowhere);
    return outline;
}

}  // namespace

void CSignFont::Load(const std::string& font, const std::string& styleSheet) {
    FT_Library library;
    if (FT_Init_FreeType(&library) || FT_New_Face(library, font.c_str(), 0, &g_face))
        throw std::runtime_error(font + ": cannot be read");
    std::stringstream text;
    // A style sheet that cannot be opened leaves the text empty, which ends in the exception
    // below.
    text << std::ifstream(styleSheet).rdbuf();
    const std::string content = text.str();
    // From .mdi-star::before { content: "\F1234" } it takes "star" and F1234, read as hexadecimal.
    const std::regex rule(R"(\.mdi-([a-z0-9-]+)::?before\s*\{\s*content:\s*"\\([0-9A-Fa-f]+)\")");
    for (std::sregex_iterator it(content.begin(), content.end(), rule), end; it != end; ++it)
        g_characters[(*it)[1]] = std::stoul((*it)[2], nullptr, 16);
    if (g_characters.empty())
        throw std::runtime_error(styleSheet + ": names no signs");
}

const cairo_path_t& CSignFont::GetOutline(const std::string& name) {
    static std::map<std::string, cairo_path_t*> outlines;
    const auto character = g_characters.find(name);
    if (character == g_characters.end())
        throw std::runtime_error("the icon font has no sign " + name);
    // A new name gets a null pointer here, filled at once. Outlines are never freed, so returned
    // references stay valid.
    cairo_path_t*& outline = outlines[name];
    if (!outline)
        outline = ReadOutline(character->second);
    return *outline;
}
