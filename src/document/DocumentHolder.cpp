/*
 * Gives each open document a main item of its own in the scene, finds the list of placed items
 * that is shown, and owns the components that others attach. The order of adding is kept beside
 * the map, because the map is sorted by code.
 */
#include "document/DocumentHolder.h"

#include <atomic>

CDocumentHolder::CDocumentHolder() {
    // Shared by all holders and atomic, so two documents made on different threads get different
    // numbers, from 1 on.
    static std::atomic<int> number{0};
    m_main = CStoreItem(CombineWithKeyText(CTextString("/") + KIND_DOCUMENT + SEP_NUMBER, ++number));
    m_record.m_mainItem = m_main.GetObject();
}

CDocumentHolder::~CDocumentHolder() {
    // Components go while the main item still exists.
    while (!m_order.empty()) {
        m_components.erase(m_order.back());
        m_order.pop_back();
    }
    m_main.Delete();
}

CStoreItem CDocumentHolder::GetItemList() const {
    const CStoreItem shown(m_record.m_currentItem);
    const bool isConfiguration = scene::GetKind(shown.GetName()) == KIND_CONFIGURATION;
    const CStoreItem& owner = isConfiguration ? shown : m_main;
    const CTextString path = CTextString(CHILD_CONTENT) + SEP_PATH + CHILD_ITEMS + SEP_PATH + CHILD_LIST;
    // Asking makes nothing: a document that is still to be read would find the place taken.
    return owner.HasChild(path) ? owner.GetChild(CHILD_CONTENT).GetChild(CHILD_ITEMS).GetChild(CHILD_LIST) : CStoreItem();
}

CHolderComponent* CDocumentHolder::FindHolderComponent(int code) const {
    const auto found = m_components.find(code);
    return found == m_components.end() ? nullptr : found->second.get();
}

// A code that is added again counts as the newest: after 1, 2 and 1 again, the order is 2, 1. The
// component it had before is destroyed.
void CDocumentHolder::AddHolderComponent(int code, std::unique_ptr<CHolderComponent> component) {
    std::erase(m_order, code);
    m_order.push_back(code);
    m_components[code] = std::move(component);
}
