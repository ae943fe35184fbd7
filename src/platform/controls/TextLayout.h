// Text laid out for a person who edits it: lines, the place of the caret, and which character is where.
// Belongs to the thread that made it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/kernel/Types.h"

class CTextRun;

class CTextLayout {
public:
    enum class EAlign { Left, Centre, Right };
    // Measures with the font that is selected into the context. width: where lines break, 0 for nowhere.
    void Set(HDC dc, const std::wstring& text, int width, EAlign align);

    SIZE GetSize() const { return {m_width, GetLineCount() * m_lineHeight}; }
    int GetLineHeight() const { return m_lineHeight; }
    int GetLineCount() const { return static_cast<int>(m_lines.size()); }
    int GetLineAt(size_t position) const;
    size_t GetLineStart(int line) const { return m_lines[line].start; }
    // Without what ends the line.
    size_t GetLineEnd(int line) const { return m_lines[line].end; }

    // Places are relative to the upper left of the text.
    RECT GetCaret(size_t position) const;
    size_t GetPosition(POINT point) const;
    // The areas of a selection, one or more for each line.
    std::vector<RECT> GetAreas(size_t start, size_t end) const;
    // In the context's font and text colour.
    void Draw(HDC dc, POINT origin) const;

private:
    struct SLine {
        size_t start, end;
        int left;
        std::shared_ptr<const CTextRun> run;
    };
    int ToUnits(double drawn) const;

    std::vector<SLine> m_lines;
    int m_width = 0, m_lineHeight = 0;
    double m_factor = 1;  // drawn pixels for one unit
};
