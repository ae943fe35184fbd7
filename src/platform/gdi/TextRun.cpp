/*
 * Shapes single lines of text with Pango, measures fonts, and keeps the shorter fitted lines for
 * reuse. The free functions at the end reach a CTextShaper that belongs to the calling thread, so
 * nothing here takes a lock. Shape turns the font into a Pango description, lays the text out and
 * notes its width and places. Fitted text then leaves as copied glyphs, exact text as the layout
 * itself, and CTextRun::Draw handles both forms.
 */
#include "platform/gdi/TextRun.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <unordered_map>

#include "platform/kernel/Utf8.h"

namespace {

// Longer lines are shaped anew at each request. CTextRun::Draw also hands cairo at most this many
// glyphs at once.
constexpr size_t kLongestKept = 200;  // characters
constexpr size_t kMostKept = 4000;    // lines; a full window shows some hundred
constexpr double kDefaultHeight = 11;
constexpr double kWidest = 1000000;    // drawn pixels that a line can have; what follows is left out
constexpr double kLargestFont = 2000;  // cairo keeps a picture of each letter

// The map owns its keys, text included, while a lookup uses a CKeyView that borrows the caller's
// text and copies nothing.
struct CKey {
    uint32_t font;
    float factor;
    bool exact;
    std::wstring text;
};
struct CKeyView {
    uint32_t font;
    float factor;
    bool exact;
    std::wstring_view text;

    CKeyView(uint32_t id, CTextScale scale, std::wstring_view line)
        : font(id), factor(static_cast<float>(scale.factor)), exact(scale.exact), text(line) {}
    // Not explicit, so that a stored key turns into a view and one hash and one comparison serve
    // both types.
    CKeyView(const CKey& key)
        : font(key.font), factor(key.factor), exact(key.exact), text(key.text) {}  // NOLINT
    bool operator==(const CKeyView&) const = default;
};
struct CKeyHash {
    using is_transparent = void;
    size_t operator()(const CKeyView& key) const {
        return std::hash<std::wstring_view>()(key.text) ^ (key.font * 0x9E3779B97F4A7C15u) ^
               std::hash<float>()(key.factor) ^ size_t { key.exact };
    }
};
struct CKeyEqual {
    using is_transparent = void;
    bool operator()(const CKeyView& a, const CKeyView& b) const { return a == b; }
};

// Two generations: what was not used while one of them filled up is forgotten.
template <class T>
class CRecent {
public:
    const T* Find(const CKeyView& key) {
        if (const auto found = m_young.find(key); found != m_young.end())
            return &found->second;
        const auto found = m_old.find(key);
        if (found == m_old.end())
            return nullptr;
        // An entry of the old generation that is used again moves up and so survives the next
        // change. The node itself moves, without a copy of text or value. This can take m_young
        // past kMostKept, hence the >= in Add.
        auto node = m_old.extract(found);
        return &m_young.insert(std::move(node)).position->second;
    }
    const T& Add(const CKeyView& key, T value) {
        if (m_young.size() >= kMostKept) {
            m_old = std::move(m_young);
            // A map that was moved from may be in any state, so it is emptied expressly.
            m_young.clear();
        }
        return m_young
            .emplace(CKey{key.font, key.factor, key.exact, std::wstring(key.text)}, std::move(value))
            .first->second;
    }

private:
    using CMap = std::unordered_map<CKey, T, CKeyHash, CKeyEqual>;
    CMap m_young, m_old;
};

// Names that programs ask for although they mean "the font of this system".
bool IsSystemFace(const std::wstring& face) {
    static const wchar_t* const names[] = {
        L"",       L"System",   L"MS Shell Dlg",        L"MS Shell Dlg 2", L"MS Sans Serif",
        L"Tahoma", L"Segoe UI", L"Microsoft Sans Serif"};
    return std::any_of(std::begin(names), std::end(names), [&](const wchar_t* name) { return face == name; });
}

// Gives a list that Pango tries from left to right: the face "Courier" with FIXED_PITCH becomes
// "Courier,DejaVu Sans Mono".
std::string GetFamily(const LOGFONTW& font) {
    const bool fixed =
        (font.lfPitchAndFamily & 3) == FIXED_PITCH || (font.lfPitchAndFamily & 0xF0) == FF_MODERN;
    const char* similar = fixed                                        ? "DejaVu Sans Mono"
                          : (font.lfPitchAndFamily & 0xF0) == FF_ROMAN ? "DejaVu Serif"
                                                                       : "DejaVu Sans";
    const std::wstring face = font.lfFaceName;
    return IsSystemFace(face) ? similar : ToUtf8(face) + "," + similar;
}

}  // namespace

// What one thread needs to shape text.
class CTextShaper {
public:
    static CTextShaper& Get() {
        static thread_local CTextShaper shaper;
        return shaper;
    }

    // Exact runs and long ones bypass m_runs. The caller shares ownership of what it gets, so a
    // run stays whole after the cache has dropped it.
    std::shared_ptr<const CTextRun> GetRun(const CFont& font, CTextScale scale, std::wstring_view text) {
        const CKeyView key(font.id, scale, text);
        if (text.size() > kLongestKept || scale.exact)
            return Shape(font, scale, text);
        if (const auto* found = m_runs.Find(key))
            return *found;
        return m_runs.Add(key, Shape(font, scale, text));
    }

    CFontMeasures GetMeasures(const CFont& font, CTextScale scale) {
        const CKeyView key(font.id, scale, {});
        if (const CFontMeasures* found = m_measures.Find(key))
            return *found;
        return m_measures.Add(key, Measure(GetDescription(font, scale), scale));
    }

    // Loads the font and asks what was loaded, so a substitute shows under its own name. When
    // nothing can be loaded, the wanted name comes back.
    std::wstring GetFace(const CFont& font) {
        PangoFont* found = pango_context_load_font(GetContext(false), GetDescription(font, {}));
        if (!found)
            return font.log.lfFaceName;
        PangoFontDescription* description = pango_font_describe(found);
        const char* family = pango_font_description_get_family(description);
        std::wstring face = family ? FromUtf8(family) : L"";
        pango_font_description_free(description);
        g_object_unref(found);
        return face;
    }

private:
    CTextShaper() = default;
    // m_runs goes only after this body. Its runs hold their own references to their fonts, so the
    // contexts can be released first.
    ~CTextShaper() {
        for (const auto& [key, description] : m_descriptions)
            pango_font_description_free(description);
        for (PangoContext* context : m_contexts)
            if (context)
                g_object_unref(context);
        if (m_layout)
            g_object_unref(m_layout);
    }

    // Made at first use, one for fitted text and one for exact. Fitted text gets slight hinting,
    // whole metrics and rounded positions; exact text gets none of these, so its widths are not
    // bent to the pixel grid.
    PangoContext* GetContext(bool exact) {
        PangoContext*& context = m_contexts[exact];
        if (!context) {
            context = pango_font_map_create_context(pango_cairo_font_map_get_default());
            cairo_font_options_t* options = cairo_font_options_create();
            cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
            cairo_font_options_set_hint_style(options,
                                              exact ? CAIRO_HINT_STYLE_NONE : CAIRO_HINT_STYLE_SLIGHT);
            cairo_font_options_set_hint_metrics(options,
                                                exact ? CAIRO_HINT_METRICS_OFF : CAIRO_HINT_METRICS_ON);
            pango_cairo_context_set_font_options(context, options);
            cairo_font_options_destroy(options);
            pango_cairo_context_set_resolution(context, 96);
            pango_context_set_round_glyph_positions(context, !exact);
            pango_context_set_language(context, pango_language_get_default());
        }
        return context;
    }

    // At the size that it is drawn in.
    const PangoFontDescription* GetDescription(const CFont& font, CTextScale scale) {
        // The sign carries the exact flag: a factor of 1.5 is kept under 1.5 when fitted and under
        // -1.5 when exact.
        const auto key = std::make_pair(font.id, scale.exact ? -scale.factor : scale.factor);
        if (const auto found = m_descriptions.find(key); found != m_descriptions.end())
            return found->second;
        // All descriptions are freed at once, so a pointer from an earlier call must not be held
        // over another call of GetDescription.
        if (m_descriptions.size() >= kMostKept) {
            for (const auto& [old, description] : m_descriptions)
                pango_font_description_free(description);
            m_descriptions.clear();
        }
        PangoFontDescription* description = pango_font_description_new();
        pango_font_description_set_family(description, GetFamily(font.log).c_str());
        const LONG weight = font.log.lfWeight;
        pango_font_description_set_weight(
            description,
            static_cast<PangoWeight>(weight <= 0 ? FW_NORMAL : std::clamp<LONG>(weight, 100, 1000)));
        if (font.log.lfItalic)
            pango_font_description_set_style(description, PANGO_STYLE_ITALIC);
        // A negative height is that of the characters, a positive one that of the line, and 0
        // takes the default. -12 at a factor of 1.5 gives 18 drawn pixels.
        const double height = font.log.lfHeight ? std::abs(double(font.log.lfHeight)) : kDefaultHeight;
        double size = std::clamp(height * scale.factor, 0.1, kLargestFont);
        pango_font_description_set_absolute_size(description, size * PANGO_SCALE);
        if (font.log.lfHeight > 0) {  // the height of the line, not of the characters
            // Height 20 is first tried as the size of the characters. If the line then measures
            // 24, the size becomes 20 * 20 / 24, about 16.7. Measure is called directly, because
            // GetMeasures would come back here for the same description, not stored yet, without
            // end.
            const double line = Measure(description, scale).GetHeight();
            if (line > 0)
                pango_font_description_set_absolute_size(description, size * size / line * PANGO_SCALE);
        }
        return m_descriptions[key] = description;
    }

    CFontMeasures Measure(const PangoFontDescription* description, CTextScale scale) {
        PangoFontMetrics* metrics = pango_context_get_metrics(GetContext(scale.exact), description, nullptr);
        const auto pixels = [](int units) { return double(units) / PANGO_SCALE; };
        CFontMeasures measures;
        measures.ascent = pixels(pango_font_metrics_get_ascent(metrics));
        measures.descent = pixels(pango_font_metrics_get_descent(metrics));
        measures.averageWidth = pixels(pango_font_metrics_get_approximate_char_width(metrics));
        measures.widest = 2 * pixels(pango_font_metrics_get_approximate_digit_width(metrics));
        // Pango counts these two upwards from the baseline, CFontMeasures downwards, hence the
        // minus. A strikeout above the baseline comes out negative.
        measures.underline = -pixels(pango_font_metrics_get_underline_position(metrics));
        measures.strikeOut = -pixels(pango_font_metrics_get_strikethrough_position(metrics));
        measures.lineThickness = pixels(pango_font_metrics_get_underline_thickness(metrics));
        // Rounding up keeps the line height whole: 10.2 and 2.6 become 11 and 3, a line of 14. The
        // thickness stays at one pixel or more, so that a thin line does not vanish.
        if (!scale.exact) {
            measures.ascent = std::ceil(measures.ascent);
            measures.descent = std::ceil(measures.descent);
            measures.underline = std::round(measures.underline);
            measures.strikeOut = std::round(measures.strikeOut);
            measures.lineThickness = std::max(1.0, std::round(measures.lineThickness));
        }
        pango_font_metrics_unref(metrics);
        return measures;
    }

    std::shared_ptr<const CTextRun> Shape(const CFont& font, CTextScale scale, std::wstring_view text) {
        // Each character as one in the text below, so that places can be counted.
        const PangoFontDescription* description = GetDescription(font, scale);
        const double size = double(pango_font_description_get_size(description)) / PANGO_SCALE;
        // Pango gives extents as int in units of 1/1024 pixel, so the text is cut before it gets
        // too wide for that. At size 20, 50000 characters remain; if none is wider than the size,
        // they take at most 1024000000 units, which an int holds.
        std::wstring plain(text.substr(0, static_cast<size_t>(kWidest / std::max(size, 1.0))));
        // Tabs and line ends become one space each, so indexes into m_places still match the
        // caller's text.
        std::replace_if(
            plain.begin(), plain.end(), [](wchar_t c) { return c < L' '; }, L' ');
        const std::string bytes = ToUtf8(plain);
        PangoLayout* layout = nullptr;
        // An exact run keeps its layout and needs one of its own. Fitted text can share m_layout,
        // because its glyphs are copied out before the next text goes in.
        if (scale.exact) {
            layout = pango_layout_new(GetContext(true));
        } else {
            if (!m_layout)
                m_layout = pango_layout_new(GetContext(false));
            layout = m_layout;
        }
        pango_layout_set_single_paragraph_mode(layout, TRUE);
        pango_layout_set_font_description(layout, description);
        pango_layout_set_text(layout, bytes.data(), static_cast<int>(bytes.size()));

        std::shared_ptr<CTextRun> run(new CTextRun);
        PangoLayoutLine* line = pango_layout_get_line_readonly(layout, 0);
        PangoRectangle extents;
        pango_layout_line_get_extents(line, nullptr, &extents);
        run->m_width = double(extents.width) / PANGO_SCALE;
        FindPlaces(layout, bytes, *run);
        // The run takes over the reference from pango_layout_new, and its destructor gives it
        // back.
        if (scale.exact)
            run->m_layout = layout;
        else
            TakeGlyphs(line, *run);
        return run;
    }

    static void FindPlaces(PangoLayout* layout, const std::string& bytes, CTextRun& run) {
        // A cluster may hold several characters; they share its width.
        std::vector<int> charAt(bytes.size() + 1);
        int chars = 0;
        // Maps each byte to its character; bytes of the form 10xxxxxx continue the one before.
        // "aéb" takes four bytes and gives 0, 1, 1, 2, then 3 for the end.
        for (size_t i = 0; i < bytes.size(); ++i)
            charAt[i] = (bytes[i] & 0xC0) == 0x80 ? chars - 1 : chars++;
        charAt[bytes.size()] = chars;
        run.m_places.resize(chars);
        PangoLayoutIter* iter = pango_layout_get_iter(layout);
        struct CCluster {
            int first;
            double left, width;
        };
        std::vector<CCluster> clusters;
        do {
            // In a do loop, continue still evaluates the condition, so the iterator moves on.
            if (!pango_layout_iter_get_run_readonly(iter))
                continue;  // the end of the line
            PangoRectangle rect;
            pango_layout_iter_get_cluster_extents(iter, nullptr, &rect);
            clusters.push_back({charAt[pango_layout_iter_get_index(iter)], double(rect.x) / PANGO_SCALE,
                                double(rect.width) / PANGO_SCALE});
        } while (pango_layout_iter_next_cluster(iter));
        pango_layout_iter_free(iter);
        // Pango goes from left to right on the screen, so right-to-left text arrives with falling
        // indexes. In reading order, the start of the next cluster is the end of this one.
        std::sort(clusters.begin(), clusters.end(),
                  [](const auto& a, const auto& b) { return a.first < b.first; });
        for (size_t i = 0; i < clusters.size(); ++i) {
            const int end = i + 1 < clusters.size() ? clusters[i + 1].first : chars;
            // A ligature 12 pixels wide at character 4, with the next cluster at 7, gives three
            // places of 4 pixels at offsets 0, 4 and 8. Where clusters begin at the same
            // character, the last one written stays.
            const int count = std::max(end - clusters[i].first, 1);
            for (int k = 0; k < count && clusters[i].first + k < chars; ++k)
                run.m_places[clusters[i].first + k] = {clusters[i].left + clusters[i].width * k / count,
                                                       clusters[i].width / count};
        }
    }

    // Copies what Draw needs, since the line belongs to the shared layout and is gone with its
    // next text. The runs come in visual order, so x simply grows.
    static void TakeGlyphs(const PangoLayoutLine* line, CTextRun& run) {
        double x = 0;
        for (const GSList* item = line->runs; item; item = item->next) {
            const auto* glyphs = static_cast<const PangoGlyphItem*>(item->data);
            cairo_scaled_font_t* font =
                pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(glyphs->item->analysis.font));
            CTextRun::CPiece piece{font ? cairo_scaled_font_reference(font) : nullptr, {}};
            for (int i = 0; i < glyphs->glyphs->num_glyphs; ++i) {
                const PangoGlyphInfo& glyph = glyphs->glyphs->glyphs[i];
                // Empty and unknown glyphs have no picture in the font, but their width still
                // counts below.
                if (glyph.glyph != PANGO_GLYPH_EMPTY && !(glyph.glyph & PANGO_GLYPH_UNKNOWN_FLAG))
                    piece.glyphs.push_back({glyph.glyph,
                                            std::round(x + double(glyph.geometry.x_offset) / PANGO_SCALE),
                                            std::round(double(glyph.geometry.y_offset) / PANGO_SCALE)});
                // Only the stored places are rounded, not x, so errors do not add up: widths of
                // 7.4 put glyphs at 0, 7 and 15.
                x += double(glyph.geometry.width) / PANGO_SCALE;
            }
            // Without a font the glyphs are dropped, but x has moved past them, so what follows
            // keeps its place.
            if (piece.font)
                run.m_pieces.push_back(std::move(piece));
        }
    }

    PangoContext* m_contexts[2] = {};
    PangoLayout* m_layout = nullptr;
    CRecent<std::shared_ptr<const CTextRun>> m_runs;
    CRecent<CFontMeasures> m_measures;
    struct CPairHash {
        size_t operator()(const std::pair<uint32_t, double>& key) const {
            return key.first * 0x9E3779B97F4A7C15u ^ std::hash<double>()(key.second);
        }
    };
    std::unordered_map<std::pair<uint32_t, double>, PangoFontDescription*, CPairHash> m_descriptions;
};

CTextRun::~CTextRun() {
    for (const CPiece& piece : m_pieces)
        cairo_scaled_font_destroy(piece.font);
    if (m_layout)
        g_object_unref(m_layout);
}

void CTextRun::Draw(cairo_t* cairo, double x, double baseline) const {
    if (m_layout) {
        cairo_move_to(cairo, x, baseline);
        pango_cairo_show_layout_line(cairo, pango_layout_get_line_readonly(m_layout, 0));
        return;
    }
    // A run may be shared and its glyphs count from zero, so they are moved in a copy. The fixed
    // array takes them in portions: 450 glyphs of one piece go as 200, 200 and 50.
    cairo_glyph_t moved[kLongestKept];
    for (const CPiece& piece : m_pieces) {
        cairo_set_scaled_font(cairo, piece.font);
        for (size_t start = 0; start < piece.glyphs.size(); start += kLongestKept) {
            const size_t count = std::min(kLongestKept, piece.glyphs.size() - start);
            for (size_t i = 0; i < count; ++i) {
                const cairo_glyph_t& glyph = piece.glyphs[start + i];
                moved[i] = {glyph.index, glyph.x + x, glyph.y + baseline};
            }
            cairo_show_glyphs(cairo, moved, static_cast<int>(count));
        }
    }
}

std::shared_ptr<const CTextRun> GetTextRun(const CFont& font, CTextScale scale, std::wstring_view text) {
    return CTextShaper::Get().GetRun(font, scale, text);
}

CFontMeasures GetFontMeasures(const CFont& font, CTextScale scale) {
    return CTextShaper::Get().GetMeasures(font, scale);
}

std::wstring GetFontFace(const CFont& font) {
    return CTextShaper::Get().GetFace(font);
}
