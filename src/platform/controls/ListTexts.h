// The texts behind a list box or a combo box, with what the program keeps at each.
#pragma once

#include <string>
#include <vector>

#include "platform/kernel/Types.h"

class CListTexts {
public:
    int GetCount() const { return static_cast<int>(m_items.size()); }
    bool Exists(int index) const { return index >= 0 && index < GetCount(); }
    const std::wstring& GetText(int index) const { return m_items[index].text; }
    LPARAM GetData(int index) const { return m_items[index].data; }
    void SetData(int index, LPARAM data) { m_items[index].data = data; }

    // Where the text went.
    int Add(std::wstring text, bool sorted);
    // index -1 or past the end: last.
    int Insert(int index, std::wstring text);
    void Remove(int index) { m_items.erase(m_items.begin() + index); }
    void Clear() { m_items.clear(); }

    // Without letter case, from the item behind the given one on, and around the end. -1 when there is none.
    int Find(int after, const std::wstring& text, bool whole) const;

private:
    struct SItem {
        std::wstring text;
        LPARAM data = 0;
    };
    std::vector<SItem> m_items;
};
