// The column titles of a list view: their places, and what the mouse does with them.
#pragma once

#include <string>
#include <vector>

#include "platform/kernel/Types.h"

struct SListColumn {
    std::wstring title;
    int width = 0, format = 0;
};

class CListHeader {
public:
    static constexpr int kHeight = 24;

    std::vector<SListColumn>& GetColumns() { return m_columns; }
    const std::vector<SListColumn>& GetColumns() const { return m_columns; }
    int GetWidth() const;
    int GetLeft(int column) const;

    // x is relative to the first column's left edge.
    enum class EHit { None, Press, Resize };
    EHit Press(int x);
    // True when a column has a new width, or another one is under the pointer.
    bool Move(int x);
    // The column that was clicked, -1 when none was.
    int Release(int x);
    void Leave();
    bool IsResizing() const { return m_resized >= 0; }
    // The column whose right edge is there, -1 for none.
    int FindEdge(int x) const;

    void Paint(HDC dc, int left, int right) const;

private:
    int FindColumn(int x) const;

    std::vector<SListColumn> m_columns;
    int m_hot = -1, m_pressed = -1, m_resized = -1;
    int m_grab = 0;  // from the pointer to the edge that it moves
};
