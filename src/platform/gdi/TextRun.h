// Single lines of text, shaped and ready to draw. Each thread keeps the lines that it drew last.
#pragma once

#include <cairo.h>
#include <pango/pangocairo.h>

#include <memory>
#include <string_view>
#include <vector>

#include "platform/gdi/Objects.h"

// How large a font is drawn, and whether it is fitted to the pixels.
struct CTextScale {
    double factor = 1;   // drawn pixels for one of the font's
    bool exact = false;  // true widths, for recordings and pages
};

// All measures are in drawn pixels.
struct CFontMeasures {
    double ascent = 0, descent = 0;
    double averageWidth = 0, widest = 0;
    double underline = 0, strikeOut = 0, lineThickness = 1;  // places below the baseline

    double GetHeight() const { return ascent + descent; }
};

class CTextRun {
public:
    ~CTextRun();
    CTextRun(const CTextRun&) = delete;
    CTextRun& operator=(const CTextRun&) = delete;

    double GetWidth() const { return m_width; }
    // For each character: its left edge and its width. The widths in reading order add up to the whole.
    struct CPlace {
        double left, width;
    };
    const std::vector<CPlace>& GetPlaces() const { return m_places; }
    // Cairo counts in drawn pixels, and its source is the colour.
    void Draw(cairo_t* cairo, double x, double baseline) const;

private:
    friend class CTextShaper;
    struct CPiece {  // glyphs of one font
        cairo_scaled_font_t* font;
        std::vector<cairo_glyph_t> glyphs;
    };
    CTextRun() = default;

    double m_width = 0;
    std::vector<CPlace> m_places;
    std::vector<CPiece> m_pieces;
    PangoLayout* m_layout = nullptr;  // of exact text, which keeps its characters on a page
};

std::shared_ptr<const CTextRun> GetTextRun(const CFont& font, CTextScale scale, std::wstring_view text);
CFontMeasures GetFontMeasures(const CFont& font, CTextScale scale);
// The family that is really used.
std::wstring GetFontFace(const CFont& font);
