/*
 * Shapes, measures, breaks and draws text for one device context, converting between the caller's
 * units and drawn pixels. The constructor fixes the factor and the font measures, so a painter is
 * good only while the font and mapping of its context stay as they are. Widths are summed in drawn
 * pixels and turned into units at the edges, which keeps line breaking and shortening in step with
 * what Draw puts on the surface. Draw finally reports the touched area to the context.
 */
#include "platform/gdi/TextPainter.h"

#include <algorithm>
#include <cmath>

#include "platform/kernel/Utf8.h"

namespace {

constexpr wchar_t kEllipsis = L'\u2026';

// Where lines may end: before these characters.
std::vector<bool> FindBreaks(std::wstring_view text) {
    const std::string bytes = ToUtf8(text);
    // Pango wants one entry per character and one for the end of the text. The result is indexed
    // like text, which relies on each wchar_t being a whole character.
    std::vector<PangoLogAttr> attributes(text.size() + 1);
    pango_get_log_attrs(bytes.data(), static_cast<int>(bytes.size()), -1, pango_language_get_default(),
                        attributes.data(), static_cast<int>(attributes.size()));
    std::vector<bool> breaks(attributes.size());
    std::transform(attributes.begin(), attributes.end(), breaks.begin(),
                   [](const PangoLogAttr& a) { return a.is_line_break != 0; });
    return breaks;
}

std::wstring_view TrimEnd(std::wstring_view text) {
    while (!text.empty() && text.back() == L' ')
        text.remove_suffix(1);
    return text;
}

}  // namespace

// m_factor is the number of drawn pixels in a unit. Exact contexts leave out the screen scale, and
// slanted text is measured exactly as well.
CTextPainter::CTextPainter(CDeviceContext& context) : m_context(context), m_mapping(context.GetMapping()) {
    const CFont& font = *context.state.font.object;
    m_factor = std::abs(m_mapping.yFactor) * (context.IsExact() ? 1 : context.GetScale());
    m_scale = {m_factor, context.IsExact() || font.log.lfEscapement != 0};
    m_measures = GetFontMeasures(font, m_scale);
    // Line height and ascent come from the font at its unscaled size, so a layout in units does
    // not change with the scale of the screen.
    const CFontMeasures plain =
        m_scale.exact ? m_measures : GetFontMeasures(font, {std::abs(m_mapping.yFactor), false});
    const double toUnits = m_scale.exact ? m_factor : std::abs(m_mapping.yFactor);
    // The small amount taken off keeps a floating-point excess, such as 16.0000001, from becoming
    // 17.
    m_lineHeight = static_cast<int>(std::ceil(plain.GetHeight() / toUnits - 1e-6));
    m_ascent = static_cast<int>(std::ceil(plain.ascent / toUnits - 1e-6));
}

// Rounds up, so that a text is not reported narrower than it is: 31 pixels at a factor of 1.5 are
// 21 units.
int CTextPainter::ToUnits(double drawn) const {
    return static_cast<int>(std::ceil(drawn / m_factor - 1e-6));
}

void CTextPainter::Draw(const CTextRun& run, int x, int top, int mark) const {
    cairo_t* cairo = m_context.BeginCairo();
    if (!cairo)
        return;
    const LOGFONTW& font = m_context.state.font.object->log;
    const COLORREF colour = m_context.state.textColour;
    cairo_set_source_rgb(cairo, GetRValue(colour) / 255.0, GetGValue(colour) / 255.0,
                         GetBValue(colour) / 255.0);

    // From here on in drawn pixels, which have whole places on a screen.
    double left = x * m_mapping.xFactor + m_mapping.dx, upper = top * m_mapping.yFactor + m_mapping.dy;
    // Also keeps the conversions to LONG below within range.
    if (std::abs(left) > kFarthest || std::abs(upper) > kFarthest)
        return;  // no display is as large
    // Taken before the step to device pixels, because the changed area is reported without the
    // screen scale. Right and bottom follow once the size is known.
    RECT changed{static_cast<LONG>(std::floor(left)), static_cast<LONG>(std::floor(upper)), 0, 0};
    // With the matrix reset, one cairo unit is one device pixel, and rounding puts the text on
    // whole pixels.
    if (!m_context.IsExact()) {
        cairo_user_to_device(cairo, &left, &upper);
        cairo_identity_matrix(cairo);
        left = std::round(left);
        upper = std::round(upper);
    }
    const double height = m_lineHeight * m_factor;
    // The line height was rounded up in units, so the font may be smaller than its line; the
    // difference is split evenly. A line of 25.5 pixels with a font of 24 gets 0.75 above.
    double baseline = upper + (height - m_measures.GetHeight()) / 2 + m_measures.ascent;
    if (!m_scale.exact)
        baseline = std::floor(baseline + 0.5);
    // lfEscapement counts tenths of a degree counter-clockwise, while cairo turns clockwise, hence
    // the minus: 900 is a quarter turn. The text turns about its upper left corner, so the
    // baseline becomes relative to it.
    if (font.lfEscapement) {
        cairo_translate(cairo, left, upper);
        cairo_rotate(cairo, -font.lfEscapement / 1800.0 * M_PI);
        left = 0;
        baseline -= upper;
    }
    run.Draw(cairo, left, baseline);

    const auto line = [&](double from, double width, double below) {
        cairo_rectangle(cairo, left + from, baseline + below, width, m_measures.lineThickness);
        cairo_fill(cairo);
    };
    if (font.lfUnderline)
        line(0, run.GetWidth(), m_measures.underline);
    if (font.lfStrikeOut)
        line(0, run.GetWidth(), m_measures.strikeOut);
    if (mark >= 0 && mark < static_cast<int>(run.GetPlaces().size()))
        line(run.GetPlaces()[mark].left, run.GetPlaces()[mark].width, m_measures.underline);

    // Slanted letters reach a little over their width.
    const int over = static_cast<int>(std::ceil(height / 4 / std::max(1, m_context.GetScale()))) + 1;
    const int width =
        static_cast<int>(std::ceil(run.GetWidth() / (m_context.IsExact() ? 1 : m_context.GetScale())));
    const int tall = static_cast<int>(std::ceil(height / (m_context.IsExact() ? 1 : m_context.GetScale())));
    // Turned about its corner, the text can reach in any direction, but no farther than width plus
    // height.
    if (font.lfEscapement) {
        const int reach = width + tall;
        changed = {changed.left - reach, changed.top - reach, changed.left + reach, changed.top + reach};
    } else {
        changed = {changed.left - over, changed.top - over, changed.left + width + over,
                   changed.top + tall + over};
    }
    m_context.Drawn(changed);
}

// Keeps as many leading characters as fit before the ellipsis. For a path the part from the last
// separator stays too, as in "C:\do…\report.txt".
std::wstring CTextPainter::Shorten(std::wstring_view text, int width, bool path) const {
    size_t tail = text.size();  // what stays behind the ellipsis
    if (path) {
        const size_t cut = text.find_last_of(L"\\/");
        if (cut != std::wstring_view::npos && cut > 0)
            tail = cut;
    }
    const std::shared_ptr<const CTextRun> run = Shape(text);
    const std::vector<CTextRun::CPlace>& places = run->GetPlaces();
    // The room left for the beginning, after the ellipsis and the tail. If it is negative, nothing
    // is kept.
    double left = ToDrawn(width) - Shape(std::wstring_view(&kEllipsis, 1))->GetWidth();
    for (size_t i = tail; i < places.size(); ++i)
        left -= places[i].width;
    size_t kept = 0;
    while (kept < tail && kept < places.size() && left >= places[kept].width)
        left -= places[kept++].width;
    // Drops the folders and shortens the bare name. The call passes false for path, so it cannot
    // repeat.
    if (path && kept == 0 && tail < text.size())  // not even the name fits
        return Shorten(text.substr(tail + 1), width, false);
    return std::wstring(TrimEnd(text.substr(0, kept))) + kEllipsis + std::wstring(text.substr(tail));
}

// Lines are views into text, which must outlive them. A width of 0 breaks only at line ends, and
// an empty text still gives one empty line.
std::vector<std::wstring_view> CTextPainter::BreakLines(std::wstring_view text, int width,
                                                        bool breakWords) const {
    std::vector<std::wstring_view> lines;
    while (true) {
        const size_t end = text.find_first_of(L"\r\n");
        BreakParagraph(text.substr(0, end), width, breakWords, lines);
        if (end == std::wstring_view::npos)
            return lines;
        // "\r\n" counts as one line end, so it does not leave an empty line between its two
        // characters.
        text.remove_prefix(text.substr(end, 2) == L"\r\n" ? end + 2 : end + 1);
        if (text.empty())
            return lines;  // a last line end opens no new line
    }
}

void CTextPainter::BreakParagraph(std::wstring_view text, int width, bool breakWords,
                                  std::vector<std::wstring_view>& lines) const {
    const double limit = ToDrawn(width);
    const std::shared_ptr<const CTextRun> run = Shape(text);
    if (width <= 0 || run->GetWidth() <= limit) {
        lines.push_back(text);
        return;
    }
    const std::vector<CTextRun::CPlace>& places = run->GetPlaces();
    const std::vector<bool> breaks = FindBreaks(text);
    size_t start = 0, lastBreak = 0;
    double used = 0;
    for (size_t i = 0; i < text.size() && i < places.size(); ++i) {
        if (i > start && breaks[i])
            lastBreak = i;
        used += places[i].width;
        // Blanks at the end of a line need no room.
        if (used > limit && text[i] != L' ') {
            // Prefers the last permitted break; without one, breakWords cuts before the character
            // that no longer fits.
            const size_t end = lastBreak > start ? lastBreak : breakWords && i > start ? i : start;
            // used stays over the limit, so the line is cut as soon as a break comes up before a
            // character that is not a blank.
            if (end == start)
                continue;  // a word that is too long stays whole
            lines.push_back(TrimEnd(text.substr(start, end - start)));
            start = end;
            used = 0;
            // Characters from the break up to i already belong to the new line. With a limit of 6
            // and widths of 1, "aaaa bbbb" overflows at the second b, is cut before the first, and
            // goes on with used = 2.
            for (size_t k = start; k <= i; ++k)
                used += places[k].width;
        }
    }
    // The rest is never empty, since a cut lies at or before the current character.
    lines.push_back(text.substr(start));
}
