// Marks what a person has picked, in a colour of its own, without changing the items: it links them to looks that belong
// to the viewer only.
#pragma once

#include <map>
#include <vector>

#include "libs/store/StoreItem.h"

class CPickHighlight {
public:
    CPickHighlight();
    ~CPickHighlight();
    CPickHighlight(const CPickHighlight&) = delete;
    CPickHighlight& operator=(const CPickHighlight&) = delete;

    void Clear();
    // With items that belong to it and are marked less strongly.
    void Add(int item, int count = 0, const int* related = nullptr);
    void Remove(int item);
    bool Has(int item) const { return m_marked.count(item) > 0; }

    void SetColour(COLORREF colour);         // of faces
    void SetLineColour(COLORREF colour);     // of lines and points
    void SetRelatedColour(COLORREF colour);  // of what belongs to a picked item

private:
    CStoreItem m_look, m_relatedLook;
    std::map<int, std::vector<CStoreHandle>> m_marked;
};
