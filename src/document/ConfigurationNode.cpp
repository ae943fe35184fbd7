/*
 * Points the fixed part nodes of a configuration at their items in the store, loads them and
 * registers their tags, and compares itself with the branch's active one to tell whether it is
 * shown.
 */
#include "document/ConfigurationNode.h"

#include "document/ModeOneBranch.h"

CConfigurationNode::CConfigurationNode(CModeOneBranch* branch, int id)
    : CNamedNode(branch->GetRoot(), id, branch),
      m_branch(branch),
      m_valueList(this, -1),
      m_itemList(this, -1),
      m_viewNode(branch->GetRoot(), -1, this),
      m_entryList(this, -1) {}

void CConfigurationNode::Load() {
    // Without a valid item of its own, the configuration takes the content directly from the
    // branch's item.
    m_linkItem = FindChild(GetItem().IsValid() ? GetItem() : m_branch->GetItem(), CHILD_CONTENT);
    m_valueList.PointTo(FindChild(m_linkItem, CHILD_VALUES));
    m_itemList.PointTo(FindChild(m_linkItem, CHILD_ITEMS));
    m_viewNode.PointTo(FindChild(m_linkItem, CHILD_VIEW_NODE));
    // Entries lie directly below the configuration's own item, not in the content like the other
    // three parts.
    m_entryList.PointTo(FindChild(GetItem(), CHILD_ENTRIES));
    for (CNamedNode* node : std::initializer_list<CNamedNode*>{&m_valueList, &m_itemList, &m_viewNode, &m_entryList})
        node->Load();
}

void CConfigurationNode::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_valueList.RegisterTags(remove);
    m_itemList.RegisterTags(remove);
    m_viewNode.RegisterTags(remove);
}

bool CConfigurationNode::IsActive() const { return m_branch->GetActiveModeOneItem() == this; }
