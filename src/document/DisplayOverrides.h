// Shows an item, or single members of what it places, in the looks that others ask for: highlighted, selected. Who asked
// last wins; when that one withdraws, the look of the one before returns. Everything goes with this object.
#pragma once

#include <unordered_map>
#include <vector>

#include "libs/store/StoreItem.h"

// Who asks for which look, in the order of the asking.
class COverrideStack {
public:
    // The none item withdraws. True when another look is on top now.
    bool Update(const void* key, const CStoreItem& look);
    CStoreItem GetTop() const { return m_entries.empty() ? CStoreItem() : m_entries.back().second; }
    bool IsEmpty() const { return m_entries.empty(); }

private:
    std::vector<std::pair<const void*, CStoreItem>> m_entries;
};

class CDisplayOverrides {
public:
    explicit CDisplayOverrides(const CStoreItem& item) : m_item(item) {}
    ~CDisplayOverrides() { SetShown(false); }
    CDisplayOverrides(const CDisplayOverrides&) = delete;
    CDisplayOverrides& operator=(const CDisplayOverrides&) = delete;

    // Each true when something looks different now.
    bool SetOwnOverride(const void* key, const CStoreItem& look);
    // The element holds geometry that many items may show. It changes its looks in this one only.
    bool SetElementOverride(const CStoreItem& element, const void* key, const CStoreItem& look);
    bool SetShown(bool shown);

    CStoreItem GetTop() const { return m_own.stack.GetTop(); }

private:
    struct CShown {
        COverrideStack stack;
        CStoreHandle link;
    };
    // Links with this name count only on the way through the item.
    CTextString GetName() const { return CombineWithKeyText(PREFIX_VIEWER, m_item.GetObject()); }
    void MarkItem(bool marked) const;

    const CStoreItem m_item;
    CShown m_own;
    std::unordered_map<int, CShown> m_elements;  // those with a look
    bool m_isShown = true;
};
