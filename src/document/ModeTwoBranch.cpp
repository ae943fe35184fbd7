/*
 * Holds the pages of a document in the order of their numbers and finds pages, views and placed
 * items in them. Load mirrors the scene and then sorts; AddPage makes a page and puts it last.
 * Each view has an item list of its own, so searching for an item, or listing and unlisting a
 * page, goes through all views of the page.
 */
#include "document/ModeTwoBranch.h"

#include "core/ResourceIds.h"
#include "document/DocumentRoot.h"
#include "document/ShownItem.h"
#include "libs/foundation/ResourceLibrary.h"

CModeTwoBranch::CModeTwoBranch(CDocumentRoot* root, int id) : CNamedNode(root, id, root) {}

void CModeTwoBranch::Load() {
    if (!GetItem().IsValid())
        return;
    if (const CStoreItem container = FindChild(GetItem(), CHILD_PAGES); container.IsValid())
        PointTo(container);
    LoadChildren(m_pages, CollectItems(KIND_PAGE), [this](int id) { return new CPageNode(this, id); });
    // Needed after each load, because new pages are put behind the existing ones. Numbers are
    // compared, not text, so 10 comes after 2.
    m_pages.Sort([](const CPageNode* a, const CPageNode* b) { return a->GetNameNumber() < b->GetNameNumber(); });
}

void CModeTwoBranch::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_pages.RegisterTags(remove);
}

// Null when the current item is not one of the pages.
CPageNode* CModeTwoBranch::GetActiveModeTwoItem() const { return FindPageById(GetRoot()->GetCurrentItemId()); }

CViewNode* CModeTwoBranch::FindModeTwoChild(int id) const {
    for (const CPageNode* page : m_pages)
        if (CViewNode* const view = page->FindViewById(id))
            return view;
    return nullptr;
}

bool CModeTwoBranch::Activate(CPageNode* page) {
    // Contains comes first: it turns null away before page is used.
    if (!m_pages.Contains(page) || page->IsCurrent())
        return false;
    ShowItem(GetRoot()->GetHolder(), page->GetItem());
    return true;
}

CPageNode* CModeTwoBranch::AddPage(const CTextString& name) {
    // One above the highest number in use; gaps are not filled. Pages 1 and 3 give 4, no pages
    // give 1.
    int number = 1;
    for (const CPageNode* page : m_pages)
        number = std::max(number, page->GetNameNumber() + 1);
    auto* const page = new CPageNode(this, name.IsEmpty() ? LoadTextResource(IDS_NAME_PAGE, number) : name, number);
    m_pages.Insert(page);
    // Insert does not register anything, so the new page needs this for its item to lead back to
    // it.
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
    // Done after the insert succeeded, so a page that is refused does not get its items listed.
    for (CViewNode* view : page->GetViews())
        view->SetListed(true);
    return true;
}

bool CModeTwoBranch::RemoveChild(CPageNode* page) {
    if (!m_pages.Remove(page))
        return false;
    // The page and its views live on; their items just stop being found and counted as uses.
    for (CViewNode* view : page->GetViews())
        view->SetListed(false);
    return true;
}
