// Hides, shows and fades parts of a document in its view.
#pragma once

#include <map>
#include <vector>

#include "libs/store/StoreItem.h"

class CDocumentHolder;

class CItemStates {
public:
    explicit CItemStates(CDocumentHolder* holder) : m_holder(holder) {}

    // A part that is shown is seen, whatever lies above it.
    void SetShown(const std::vector<int>& items, bool shown);
    // Everything else is hidden; what lies above and below the items stays.
    void ShowOnly(const std::vector<int>& items);
    void ShowAll();
    void SetTransparent(const std::vector<int>& items, bool transparent);
    static bool IsHidden(int item);

private:
    void ChangeState(const CStoreItem& item, const char* state) const;
    void HideBeside(const CStoreItem& owner, const std::vector<int>& items) const;
    void ResetBelow(const CStoreItem& owner) const;

    CDocumentHolder* m_holder;
    std::map<int, CStoreHandle> m_faded;
};
