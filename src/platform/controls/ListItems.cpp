#include "platform/controls/ListItems.h"

#include <algorithm>
#include <iterator>
#include <list>

const std::wstring& CListItems::GetText(int index, int column) const {
    static const std::wstring kNone;
    const auto& texts = (*this)[index].texts;
    return column >= 0 && column < static_cast<int>(texts.size()) ? texts[static_cast<size_t>(column)]
                                                                  : kNone;
}

void CListItems::SetText(int index, int column, const std::wstring& text) {
    auto& texts = (*this)[index].texts;
    texts.resize(std::max(texts.size(), static_cast<size_t>(column) + 1));
    texts[static_cast<size_t>(column)] = text;
}

int CListItems::FindNext(int after, UINT states) const {
    for (int i = std::max(-1, after) + 1; i < GetCount(); ++i) {
        if (((*this)[i].state & states) == states) {
            return i;
        }
    }
    return -1;
}

int CListItems::CountSelected() const {
    return static_cast<int>(std::count_if(m_items.begin(), m_items.end(), [](const SListItem& item) {
        return (item.state & LVIS_SELECTED) != 0;
    }));
}

// Callers' compare functions may never answer "equal". Merging lists asks only for pairs that exist, whatever it
// is told.
void CListItems::Sort(PFNLVCOMPARE compare, LPARAM parameter) {
    std::list<SListItem> sorted(std::make_move_iterator(m_items.begin()),
                                std::make_move_iterator(m_items.end()));
    sorted.sort(
        [&](const SListItem& a, const SListItem& b) { return compare(a.data, b.data, parameter) < 0; });
    m_items.assign(std::make_move_iterator(sorted.begin()), std::make_move_iterator(sorted.end()));
}
