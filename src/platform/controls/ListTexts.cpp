#include "platform/controls/ListTexts.h"

#include <algorithm>

#include "platform/controls/ControlText.h"

int CListTexts::Add(std::wstring text, bool sorted) {
    if (!sorted) {
        return Insert(-1, std::move(text));
    }
    const auto place = std::upper_bound(
        m_items.begin(), m_items.end(), text,
        [](const std::wstring& a, const SItem& b) { return CompareWithoutCase(a, b.text) < 0; });
    return Insert(static_cast<int>(place - m_items.begin()), std::move(text));
}

int CListTexts::Insert(int index, std::wstring text) {
    index = index < 0 ? GetCount() : std::min(index, GetCount());
    m_items.insert(m_items.begin() + index, {std::move(text), 0});
    return index;
}

int CListTexts::Find(int after, const std::wstring& text, bool whole) const {
    for (int i = 0; i < GetCount(); ++i) {
        const int index = (std::max(-1, after) + 1 + i) % GetCount();
        if (whole ? CompareWithoutCase(GetText(index), text) == 0 : BeginsWith(GetText(index), text)) {
            return index;
        }
    }
    return -1;
}
