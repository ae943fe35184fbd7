// Outlines of the signs in the icon font.
#pragma once

#include <cairo.h>

#include <string>

class CSignFont {
public:
    // Reads the font, and the names of its signs from the style sheet that comes with it. Throws when one is
    // missing.
    static void Load(const std::string& font, const std::string& styleSheet);

    // The outline on a field of 24 units. Throws when there is no such sign.
    static const cairo_path_t& GetOutline(const std::string& name);
};
