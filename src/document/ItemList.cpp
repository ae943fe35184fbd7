/*
 * Mirrors the placed items below a configuration or a view as a tree of nodes, with an index from
 * object id to node beside it. Loading, adding and removing change the child list and call
 * SetListed on the child, which brings it into the index or takes it out. Lookup and collecting
 * read the index alone, so they reach items at any depth without walking the tree.
 */
#include "document/ItemList.h"

#include "document/ConfigurationNode.h"
#include "document/DocumentRoot.h"
#include "document/ViewNode.h"

CItemList::CItemList(CConfigurationNode* owner, int id)
    : CNamedNode(owner->GetRoot(), id, owner), m_configuration(owner), m_view(nullptr) {}

CItemList::CItemList(CViewNode* owner, int id)
    : CNamedNode(owner->GetRoot(), id, owner), m_configuration(nullptr), m_view(owner) {}

void CItemList::Load() {
    m_linkItem = FindChild(GetItem(), CHILD_LIST);
    std::vector<CStoreItem> items;
    m_linkItem.CollectItems(KIND_PART, &items);
    m_index.reserve(items.size());
    LoadChildren(m_children, std::move(items), [this](int id) {
        auto* const instance = new CInstanceNode(this, nullptr, id);
        // Runs just for items that no child mirrors yet, so a repeated Load does not list a node
        // twice.
        instance->SetListed(true);
        return instance;
    });
}

void CItemList::RegisterTags(bool remove) {
    RegisterTag(remove);
    if (remove && !GetRoot()->KeepsInstances()) {
        while (CInstanceNode* const child = m_children.GetFirst()) {
            // A copy, because GetItem refers into the node that the next line deletes. The
            // destructor unlinks the child, so GetFirst moves on and the loop ends.
            const CStoreItem item = child->GetItem();
            delete child;
            item.Delete();
        }
        return;
    }
    m_children.RegisterTags(remove);
}

CInstanceNode* CItemList::FindItemById(int id) const {
    const auto found = m_index.find(id);
    return found == m_index.end() ? nullptr : found->second;
}

void CItemList::CollectInstances(std::set<CInstanceNode*>* out) const {
    for (const auto& [id, instance] : m_index)
        out->insert(instance);
}

bool CItemList::AddChild(CInstanceNode* instance, CNamedNode* before) {
    if (!m_children.Insert(instance, before))
        return false;
    instance->SetListed(true);
    return true;
}

bool CItemList::RemoveChild(CInstanceNode* instance) {
    if (!m_children.Remove(instance))
        return false;
    instance->SetListed(false);
    return true;
}

void CItemList::SetListed(bool listed) {
    for (CInstanceNode* child : m_children)
        child->SetListed(listed);
}
