/*
 * Breaks a text into lines with CTextPainter and keeps for each line its character range, its
 * indent and the shaped run. Set fills this state, and the caret, hit test, selection and drawing
 * methods read it, so it has to come first: they index m_lines without a check for an empty list.
 * Runs measure in drawn pixels while callers use units; m_factor converts between the two. GetEdge
 * is the shared base for caret places: it turns an index within a line into an x, for either
 * reading direction.
 */
#include "platform/controls/TextLayout.h"

#include <algorithm>
#include <cmath>

#include "platform/gdi/TextPainter.h"

namespace {

// Characters that touch their successor at the left are read from right to left; so are single ones beside
// them.
bool IsRightToLeft(const std::vector<CTextRun::CPlace>& places, size_t i) {
    // Places are sums of fractions, so edges that meet are compared with a tolerance instead of
    // exactly.
    const auto touch = [](double a, double b) { return std::abs(a - b) < 0.01; };
    if (i + 1 < places.size()) {
        const auto &at = places[i], &next = places[i + 1];
        // With this character at 10 and the next at 5, 5 wide, 5 + 5 meets 10: right to left. A
        // next one without width says nothing about direction and is passed over here.
        if (touch(next.left + next.width, at.left) && next.width > 0) {
            return true;
        }
        if (touch(at.left + at.width, next.left)) {
            return false;
        }
    }
    // The last character, or one whose successor lies elsewhere, is judged by its predecessor.
    return i > 0 && touch(places[i].left + places[i].width, places[i - 1].left) && places[i].width > 0;
}

double GetEdge(const CTextRun& run, size_t index) {
    const auto& places = run.GetPlaces();
    if (places.empty()) {
        return 0;
    }
    const bool atEnd = index >= places.size();
    const size_t i = atEnd ? places.size() - 1 : index;
    // A caret stands at the leading edge of its character, and past the last one at the trailing
    // edge. Left to right with places 0 to 10 and 10 to 18, index 1 gives 10 and index 2 gives 18;
    // right to left the sides swap.
    const bool right = IsRightToLeft(places, i) != atEnd;
    return places[i].left + (right ? places[i].width : 0);
}

}  // namespace

void CTextLayout::Set(HDC dc, const std::wstring& text, int width, EAlign align) {
    m_lines.clear();
    m_width = width;
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context) {
        // Without a context the whole text becomes one line without a run, so the other methods
        // still find a line; they test run before they use it.
        m_lines.push_back({0, text.size(), 0, nullptr});
        return;
    }
    const CTextPainter painter(*context);
    m_lineHeight = painter.GetLineHeight();
    m_factor = painter.ToDrawn(1);
    std::vector<std::wstring_view> lines = painter.BreakLines(text, width, true);
    if (!text.empty() && (text.back() == L'\n' || text.back() == L'\r')) {
        // The empty view still points into the text, at its end, so the subtraction below gives a
        // valid start. The caret needs this line after a final line break.
        lines.push_back(std::wstring_view(text).substr(text.size()));
    }
    for (const std::wstring_view line : lines) {
        const auto start = static_cast<size_t>(line.data() - text.data());
        auto run = painter.Shape(line);
        const int used = painter.ToUnits(run->GetWidth());
        // A line wider than the width starts at 0 and widens m_width instead. With width 100 and
        // 60 used, 40 are free: centred starts at 20, right at 40.
        const int free = width > used ? width - used : 0;
        const int left = align == EAlign::Centre ? free / 2 : align == EAlign::Right ? free : 0;
        m_width = std::max(m_width, used);
        m_lines.push_back({start, start + line.size(), left, std::move(run)});
    }
}

int CTextLayout::ToUnits(double drawn) const {
    return static_cast<int>(std::floor(drawn / m_factor + 0.5));
}

int CTextLayout::GetLineAt(size_t position) const {
    const auto next = std::upper_bound(m_lines.begin(), m_lines.end(), position,
                                       [](size_t value, const SLine& line) { return value < line.start; });
    return std::max(0, static_cast<int>(next - m_lines.begin()) - 1);
}

RECT CTextLayout::GetCaret(size_t position) const {
    const int index = GetLineAt(position);
    const SLine& line = m_lines[index];
    // A position within the line break is drawn at the end of the visible line.
    const size_t inLine = std::min(position, line.end) - line.start;
    const int x = line.left + (line.run ? ToUnits(GetEdge(*line.run, inLine)) : 0);
    return {x, index * m_lineHeight, x, (index + 1) * m_lineHeight};
}

size_t CTextLayout::GetPosition(POINT point) const {
    // The clamp needs at least one line. Points above or below the text go to the first or last
    // line.
    const int index = std::clamp(m_lineHeight ? point.y / m_lineHeight : 0, 0, GetLineCount() - 1);
    const SLine& line = m_lines[point.y < 0 ? 0 : index];
    if (!line.run) {
        return line.start;
    }
    const double x = (point.x - line.left) * m_factor;
    double nearest = HUGE_VAL;
    size_t found = 0;
    // Tries one edge more than there are characters, for the place behind the last. At equal
    // distance the lower index stays.
    for (size_t i = 0; i <= line.run->GetPlaces().size(); ++i) {
        const double distance = std::abs(GetEdge(*line.run, i) - x);
        if (distance < nearest) {
            nearest = distance;
            found = i;
        }
    }
    return std::min(line.start + found, line.end);
}

std::vector<RECT> CTextLayout::GetAreas(size_t start, size_t end) const {
    constexpr int kLineEnd = 4;  // a selected line end shows as a small piece
    std::vector<RECT> areas;
    for (int i = GetLineAt(start); i < GetLineCount() && m_lines[i].start < end; ++i) {
        const SLine& line = m_lines[i];
        const int top = i * m_lineHeight, bottom = top + m_lineHeight;
        const size_t first = std::max(start, line.start) - line.start,
                     last = std::min(end, line.end) - line.start;
        // Neighbours become one area.
        double left = 0, right = -1;
        const auto flush = [&] {
            if (right > left) {
                areas.push_back({line.left + ToUnits(left), top, line.left + ToUnits(right), bottom});
            }
        };
        for (size_t k = first; line.run && k < last && k < line.run->GetPlaces().size(); ++k) {
            const auto& place = line.run->GetPlaces()[k];
            if (right < left) {
                left = place.left;
                right = place.left + place.width;
            } else if (std::abs(place.left - right) < 0.01) {
                // The next character can join at the right or, in text read from right to left, at
                // the left. Anything else starts a new area, so mixed directions can give several
                // in one line.
                right += place.width;
            } else if (std::abs(place.left + place.width - left) < 0.01) {
                left = place.left;
            } else {
                flush();
                left = place.left;
                right = place.left + place.width;
            }
        }
        flush();
        // Marks a selected break only where characters lie between this line and the next. A word
        // split in the middle has none, as the next line starts right at this end.
        if (end > line.end && i + 1 < GetLineCount() && m_lines[i + 1].start > line.end) {
            const int x = GetCaret(line.end).left;
            areas.push_back({x, top, x + kLineEnd, bottom});
        }
    }
    return areas;
}

void CTextLayout::Draw(HDC dc, POINT origin) const {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    RECT clip;
    if (!context || GetClipBox(dc, &clip) == NULLREGION) {
        return;
    }
    const CTextPainter painter(*context);
    for (int i = 0; i < GetLineCount(); ++i) {
        const int top = origin.y + i * m_lineHeight;
        // Lines wholly above or below the clip box are skipped.
        if (top < clip.bottom && top + m_lineHeight > clip.top && m_lines[i].run) {
            painter.Draw(*m_lines[i].run, origin.x + m_lines[i].left, top);
        }
    }
}
