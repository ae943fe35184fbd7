// A document with configurations or pages shows one of them at a time.
#pragma once

#include <vector>

#include "libs/store/StoreItem.h"

class CDocumentHolder;

// In the order that the document gives them. None for a plain model.
std::vector<CStoreItem> GetShowableItems(const CDocumentHolder& holder);
// The one that is seen, else the none item.
CStoreItem FindShownItem(const CDocumentHolder& holder);
// Hides the others.
void ShowItem(CDocumentHolder* holder, const CStoreItem& item);
// What a person reads for it.
CTextString GetItemLabel(const CStoreItem& item);
