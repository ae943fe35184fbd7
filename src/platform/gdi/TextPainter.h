// Text on a device context: the selected font in the context's units.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/gdi/DeviceContext.h"
#include "platform/gdi/TextRun.h"

class CTextPainter {
public:
    explicit CTextPainter(CDeviceContext& context);

    // In units. The height of a line is the same at every scale of the display, so places do not depend on
    // it.
    int GetLineHeight() const { return m_lineHeight; }
    int GetAscent() const { return m_ascent; }
    int ToUnits(double drawn) const;  // rounded up
    double ToDrawn(double units) const { return units * m_factor; }
    int GetWidth(std::wstring_view text) const { return ToUnits(Shape(text)->GetWidth()); }
    const CFontMeasures& GetMeasures() const { return m_measures; }

    std::shared_ptr<const CTextRun> Shape(std::wstring_view text) const {
        return GetTextRun(*m_context.state.font.object, m_scale, text);
    }
    // x and top are in units. mark: the character to underline, -1 for none.
    void Draw(const CTextRun& run, int x, int top, int mark = -1) const;

    // Cuts the text so that it fits, with an ellipsis at the end or before the last part of a path.
    std::wstring Shorten(std::wstring_view text, int width, bool path) const;
    // Cuts at line ends, and between words where a line is wider than width (0: never).
    std::vector<std::wstring_view> BreakLines(std::wstring_view text, int width, bool breakWords) const;

private:
    void BreakParagraph(std::wstring_view text, int width, bool breakWords,
                        std::vector<std::wstring_view>& lines) const;

    CDeviceContext& m_context;
    CMapping m_mapping;
    CTextScale m_scale;
    double m_factor = 1;  // drawn pixels for one unit
    CFontMeasures m_measures;
    int m_lineHeight = 0, m_ascent = 0;
};
