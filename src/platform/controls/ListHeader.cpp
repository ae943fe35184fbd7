#include "platform/controls/ListHeader.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "platform/controls/ListView.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"

namespace {

constexpr int kEdgeReach = 4, kNarrowest = 24, kPadding = 6, kArrowWidth = 14;

}  // namespace

int CListHeader::GetWidth() const {
    return GetLeft(static_cast<int>(m_columns.size()));
}

int CListHeader::GetLeft(int column) const {
    int left = 0;
    for (int i = 0; i < column; ++i) {
        left += m_columns[i].width;
    }
    return left;
}

int CListHeader::FindColumn(int x) const {
    int right = 0;
    for (size_t i = 0; i < m_columns.size(); ++i) {
        right += m_columns[i].width;
        if (x >= 0 && x < right) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

int CListHeader::FindEdge(int x) const {
    int right = GetWidth();
    for (int i = static_cast<int>(m_columns.size()) - 1; i >= 0; --i) {
        if (std::abs(x - right) <= kEdgeReach) {
            return i;
        }
        right -= m_columns[i].width;
    }
    return -1;
}

CListHeader::EHit CListHeader::Press(int x) {
    m_resized = FindEdge(x);
    if (m_resized >= 0) {
        m_grab = GetLeft(m_resized + 1) - x;
        return EHit::Resize;
    }
    m_pressed = FindColumn(x);
    return m_pressed >= 0 ? EHit::Press : EHit::None;
}

bool CListHeader::Move(int x) {
    if (m_resized >= 0) {
        m_columns[m_resized].width = std::max(kNarrowest, x + m_grab - GetLeft(m_resized));
        return true;
    }
    const int hot = FindEdge(x) >= 0 ? -1 : FindColumn(x);
    return std::exchange(m_hot, hot) != hot;
}

int CListHeader::Release(int x) {
    const int pressed = m_pressed;
    m_pressed = m_resized = -1;
    return pressed >= 0 && FindColumn(x) == pressed ? pressed : -1;
}

void CListHeader::Leave() {
    m_hot = m_pressed = m_resized = -1;
}

void CListHeader::Paint(HDC dc, int left, int right) const {
    look::RoundBox(dc, {std::min(left, 0), 0, right, kHeight}, look::kSurface, CLR_NONE, 0);
    SetTextColor(dc, look::kTextSoft);
    for (size_t i = 0; i < m_columns.size(); ++i) {
        const SListColumn& column = m_columns[i];
        const RECT cell = {left, 0, left + column.width, kHeight};
        const int index = static_cast<int>(i);
        if (index == m_pressed || index == m_hot) {
            look::RoundBox(dc, cell, index == m_pressed ? look::kPressed : look::kHot, CLR_NONE, 0);
        }
        RECT text = {cell.left + kPadding, 0, cell.right - kPadding, kHeight};
        if (column.format & (HDF_SORTUP | HDF_SORTDOWN)) {
            const RECT arrow = {text.right - kArrowWidth, 0, text.right, kHeight};
            look::Glyph(dc, arrow,
                        column.format & HDF_SORTUP ? look::EGlyph::ChevronUp : look::EGlyph::ChevronDown,
                        look::kTextSoft);
            text.right = arrow.left;
        }
        const int align = column.format & LVCFMT_JUSTIFYMASK;
        const UINT format = align == LVCFMT_RIGHT ? DT_RIGHT : align == LVCFMT_CENTER ? DT_CENTER : DT_LEFT;
        DrawTextW(dc, column.title.c_str(), -1, &text,
                  format | DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
        left = cell.right;
        look::VerticalLine(dc, left - 1, 5, kHeight - 5, look::kDivider);
    }
    look::HorizontalLine(dc, 0, right, kHeight - 1, look::kDivider);
}
