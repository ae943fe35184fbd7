// A document with configurations or pages shows one of them at a time.
#pragma once

#include <vector>

#include "core/EventHub.h"
#include "libs/store/StoreItem.h"

class CDocumentHolder;
class CNamedNode;

// EVT_PAGE_CHANGED with the node of the page that was shown before; null when there was none.
class CPageChangedEvent : public CEvent {
public:
    CPageChangedEvent(CDocumentHolder* holder, CNamedNode* previous)
        : CEvent(EVT_PAGE_CHANGED, nullptr, reinterpret_cast<intptr_t>(holder)), m_previous(previous) {}
    CNamedNode* const m_previous;
};

// In the order that the document gives them. None for a plain model.
std::vector<CStoreItem> GetShowableItems(const CDocumentHolder& holder);
// The one that is seen, else the none item.
CStoreItem FindShownItem(const CDocumentHolder& holder);
// Hides the others.
void ShowItem(CDocumentHolder* holder, const CStoreItem& item);
// What a person reads for it.
CTextString GetItemLabel(const CStoreItem& item);
