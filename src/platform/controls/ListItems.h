// The items behind a list view.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/controls/ListView.h"

struct SListItem {
    std::vector<std::wstring> texts;  // one for each column; missing ones are empty
    int image = I_IMAGENONE;
    UINT state = 0;
    LPARAM data = 0;
};

class CListItems {
public:
    int GetCount() const { return static_cast<int>(m_items.size()); }
    bool Exists(int index) const { return index >= 0 && index < GetCount(); }
    SListItem& operator[](int index) { return m_items[static_cast<size_t>(index)]; }
    const SListItem& operator[](int index) const { return m_items[static_cast<size_t>(index)]; }

    void Insert(int index, SListItem item) { m_items.insert(m_items.begin() + index, std::move(item)); }
    void Remove(int index) { m_items.erase(m_items.begin() + index); }
    // Everything, for the last time.
    std::vector<SListItem> Take() { return std::exchange(m_items, {}); }

    const std::wstring& GetText(int index, int column) const;
    void SetText(int index, int column, const std::wstring& text);
    // The next one behind an item that has all these states; -1 when there is none.
    int FindNext(int after, UINT states) const;
    int CountSelected() const;
    void Sort(PFNLVCOMPARE compare, LPARAM parameter);

private:
    std::vector<SListItem> m_items;
};
