/*
 * Keeps one configuration or page of a document visible by marking the others hidden in their
 * display state. The candidates are collected anew from the stored items at each call, so
 * FindShownItem and ShowItem work on the same order. ShowItem also records the current item in the
 * file record and announces the change.
 */
#include "document/ShownItem.h"

#include <algorithm>

#include "document/DocumentHolder.h"
#include "document/NamedNode.h"

namespace {

bool IsHidden(const CStoreItem& item) {
    CDisplayState access;
    CTextString state;
    item.GetDisplayState(&access);
    // An item that gives no display state counts as visible.
    return access.Get(&state) && state == STATE_HIDDEN;
}

}  // namespace

std::vector<CStoreItem> GetShowableItems(const CDocumentHolder& holder) {
    const CStoreItem& main = holder.GetMainItem();
    std::vector<CStoreItem> items;
    if (main.HasChild(CHILD_CONFIGURATIONS))
        main.GetChild(CHILD_CONFIGURATIONS).CollectItems(KIND_CONFIGURATION, &items);
    if (main.HasChild(CHILD_PAGES))
        main.GetChild(CHILD_PAGES).CollectItems(KIND_PAGE, &items);
    // Equal and missing places keep the order of the file.
    const auto getOrder = [](const CStoreItem& item) {
        CAttributeSet texts;
        item.GetAttributes(&texts);
        CTextString order;
        // A missing place counts as 0: places 2, none and 1 come out as none, 1, 2.
        return texts.GetValue(KEY_ORDER, &order) ? order.ToInt() : 0;
    };
    std::stable_sort(items.begin(), items.end(), [&](const CStoreItem& a, const CStoreItem& b) { return getOrder(a) < getOrder(b); });
    return items;
}

CStoreItem FindShownItem(const CDocumentHolder& holder) {
    const std::vector<CStoreItem> items = GetShowableItems(holder);
    // When several are visible, the first in order wins.
    const auto found = std::find_if_not(items.begin(), items.end(), IsHidden);
    return found == items.end() ? CStoreItem() : *found;
}

void ShowItem(CDocumentHolder* holder, const CStoreItem& shown) {
    for (const CStoreItem& item : GetShowableItems(*holder)) {
        CDisplayState state;
        item.GetDisplayState(&state);
        state.Set(item == shown ? "" : STATE_HIDDEN);
    }
    // Looked up before m_currentItem is overwritten in the next step, since the event has to carry
    // the page that is being left.
    CNamedNode* const previous = CNamedNode::Find(CStoreItem(holder->GetFileRecord()->m_currentItem), TAG_KIND_SSH);
    holder->GetFileRecord()->m_currentItem = shown.GetObject();
    if (scene::GetKind(shown.GetName()) == KIND_PAGE)
        CEventSender().SendEvent(CPageChangedEvent(holder, previous));
    else
        CEventSender().Send(EVT_CONFIGURATION_CHANGED, reinterpret_cast<intptr_t>(holder));
}

CTextString GetItemLabel(const CStoreItem& item) {
    CAttributeSet texts;
    item.GetAttributes(&texts);
    const CTextString name = texts.GetText(KEY_NAME);
    return name.IsEmpty() ? item.GetName() : name;
}
