// What a person has picked in a document, and what lies under the pointer: both shown by a look in the picture.
#pragma once

#include <vector>

#include "libs/store/StoreItem.h"

class CDocumentHolder;

class CSelection {
public:
    explicit CSelection(CDocumentHolder* holder) : m_holder(holder) {}
    ~CSelection() { Clear(); }
    CSelection(const CSelection&) = delete;
    CSelection& operator=(const CSelection&) = delete;

    const std::vector<int>& GetItems() const { return m_items; }
    bool Contains(int item) const;
    // Only the differences change in the picture. Fires EVT_SELECTION_CHANGED when something did.
    void Set(std::vector<int> items);
    void Toggle(int item);
    void Clear() { Set({}); }
    void SetHover(int item);  // -1: none
    // The colour of the options may have changed.
    static void UpdateLooks();

private:
    static CStoreItem GetLook(const char* name);

    CDocumentHolder* m_holder;
    std::vector<int> m_items;
    std::vector<CStoreHandle> m_links;
    int m_hover = -1;
    CStoreHandle m_hoverLink;
};
