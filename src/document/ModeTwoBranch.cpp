#include "document/ModeTwoBranch.h"

#include "core/ResourceIds.h"
#include "document/DocumentRoot.h"
#include "libs/foundation/ResourceLibrary.h"

namespace {
class CPageChangedEvent : public CEvent {
public:
    CPageChangedEvent(CDocumentHolder* holder, CPageNode* previous)
        : CEvent(EVT_PAGE_CHANGED, nullptr, reinterpret_cast<intptr_t>(holder)), m_previous(previous) {}
    CPageNode* m_previous;
};
}  // namespace

CModeTwoBranch::CModeTwoBranch(CDocumentRoot* root, int id) : CNamedNode(root, id, root) {}

void CModeTwoBranch::Load() {
    if (!GetItem().IsValid())
        return;
    if (const CStoreItem container = FindChild(GetItem(), CHILD_PAGES); container.IsValid())
        PointTo(container);
    LoadChildren(m_pages, CollectItems(KIND_PAGE), [this](int id) { return new CPageNode(this, id); });
    m_pages.Sort([](const CPageNode* a, const CPageNode* b) { return a->GetNameNumber() < b->GetNameNumber(); });
    if (!GetRoot()->IsKindOne() || m_pages.IsEmpty() || GetActiveModeTwoItem())
        return;
    CPageNode* shown = m_pages.GetFirst();
    for (CPageNode* page : m_pages)
        if (page->IsNotHidden()) {
            shown = page;
            break;
        }
    GetRoot()->ShowOnly(shown, m_pages);
}

void CModeTwoBranch::RegisterTags(bool remove) {
    RegisterTag(remove);
    for (CPageNode* page : m_pages)
        page->RegisterTags(remove);
}

CPageNode* CModeTwoBranch::GetActiveModeTwoItem() const { return FindPageById(GetRoot()->GetCurrentItemId()); }

CViewNode* CModeTwoBranch::FindModeTwoChild(int id) const {
    for (const CPageNode* page : m_pages)
        if (CViewNode* const view = page->FindViewById(id))
            return view;
    return nullptr;
}

bool CModeTwoBranch::Activate(CPageNode* page) {
    CPageNode* const previous = GetActiveModeTwoItem();
    if (!m_pages.Contains(page) || page == previous)
        return false;
    GetRoot()->ShowOnly(page, m_pages);
    CEventSender().SendEvent(CPageChangedEvent(GetRoot()->GetHolder(), previous));
    return true;
}

CPageNode* CModeTwoBranch::AddPage(const CTextString& name) {
    int number = 1;
    for (const CPageNode* page : m_pages)
        number = std::max(number, page->GetNameNumber() + 1);
    auto* const page = new CPageNode(this, name.IsEmpty() ? LoadTextResource(IDS_NAME_PAGE, number) : name, number);
    m_pages.Insert(page);
    page->RegisterTags(false);
    return page;
}

void CModeTwoBranch::CollectInstances(std::set<CInstanceNode*>* out) const {
    for (const CPageNode* page : m_pages)
        page->CollectInstances(out);
}

CInstanceNode* CModeTwoBranch::FindItemByKey(int id) const {
    for (const CPageNode* page : m_pages)
        for (const CViewNode* view : page->GetViews())
            if (CInstanceNode* const found = view->GetItemList()->FindItemById(id))
                return found;
    return nullptr;
}

bool CModeTwoBranch::AddChild(CPageNode* page, CNamedNode* before) {
    if (!m_pages.Insert(page, before))
        return false;
    for (CViewNode* view : page->GetViews())
        view->SetListed(true);
    return true;
}

bool CModeTwoBranch::RemoveChild(CPageNode* page) {
    if (!m_pages.Remove(page))
        return false;
    for (CViewNode* view : page->GetViews())
        view->SetListed(false);
    return true;
}
