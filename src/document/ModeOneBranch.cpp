/*
 * Holds the configurations of a document and answers which one is current and which of them
 * contains a placed item. Load builds the nodes from the scene, and Activate asks for another one
 * to be shown. Adding and removing change the child list first and then list or unlist the items
 * of that configuration, so items of a removed one are no longer found.
 */
#include "document/ModeOneBranch.h"

#include "document/DocumentRoot.h"
#include "document/ShownItem.h"

CModeOneBranch::CModeOneBranch(CDocumentRoot* root, int id) : CNamedNode(root, id, root) {}

void CModeOneBranch::Load() {
    if (!GetItem().IsValid() || GetRoot()->IsKindOne())
        return;
    // Moves this node to the container first, because CollectItems below searches from the node's
    // own item.
    if (const CStoreItem container = FindChild(GetItem(), CHILD_CONFIGURATIONS); container.IsValid())
        PointTo(container);
    std::vector<CStoreItem> items = CollectItems(KIND_CONFIGURATION);
    // The none item yields the single node without an object. On a later Load it matches that node
    // and keeps it; once real configurations appear, it is no longer among the items and the node
    // is deleted.
    if (items.empty())
        items.emplace_back();
    LoadChildren(m_children, std::move(items), [this](int id) { return new CConfigurationNode(this, id); });
}

void CModeOneBranch::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_children.RegisterTags(remove);
}

CConfigurationNode* CModeOneBranch::GetActiveModeOneItem() const {
    return FindChildByKey(GetRoot()->GetCurrentItemId());
}

CConfigurationNode* CModeOneBranch::FindChildByKey(int key) const {
    // A lone child may mirror no item and then has no id to match, so the key is ignored.
    return m_children.GetCount() == 1 ? m_children.GetFirst() : m_children.FindById(key);
}

bool CModeOneBranch::Activate(CConfigurationNode* configuration) {
    // Contains is false for null, so null is refused here too.
    if (!m_children.Contains(configuration) || configuration == GetActiveModeOneItem())
        return false;
    ShowItem(GetRoot()->GetHolder(), configuration->GetItem());
    return true;
}

void CModeOneBranch::CollectInstances(std::set<CInstanceNode*>* out) const {
    for (const CConfigurationNode* child : m_children)
        child->CollectInstances(out);
}

CInstanceNode* CModeOneBranch::FindItemByKey(int id) const {
    for (const CConfigurationNode* child : m_children)
        if (CInstanceNode* const found = child->GetItemList()->FindItemById(id))
            return found;
    return nullptr;
}

bool CModeOneBranch::AddChild(CConfigurationNode* child, CNamedNode* before) {
    if (!m_children.Insert(child, before))
        return false;
    child->GetItemList()->SetListed(true);
    return true;
}

bool CModeOneBranch::RemoveChild(CConfigurationNode* child) {
    if (!m_children.Remove(child))
        return false;
    child->GetItemList()->SetListed(false);
    return true;
}
