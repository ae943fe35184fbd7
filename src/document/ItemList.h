// The placed items that a configuration or a view shows, found by the id of their objects at any depth.
#pragma once

#include <set>
#include <unordered_map>

#include "document/InstanceNode.h"

class CConfigurationNode;
class CViewNode;

class CItemList : public CNamedNode {
public:
    CItemList(CConfigurationNode* owner, int id);
    CItemList(CViewNode* owner, int id);
    ~CItemList() override { m_children.DeleteAll(); }

    void Load() override;
    void RegisterTags(bool remove) override;
    uint32_t GetKindTag() const override { return TAG_KIND_LIST; }

    CConfigurationNode* GetConfiguration() const { return m_configuration; }
    CViewNode* GetView() const { return m_view; }
    // Holds the objects of the items.
    const CStoreItem& GetLinkItem() const { return m_linkItem; }
    const CNodeList<CInstanceNode>& GetChildren() const { return m_children; }
    CInstanceNode* FindItemById(int id) const;
    void CollectInstances(std::set<CInstanceNode*>* out) const;
    int CountInstances() const { return static_cast<int>(m_index.size()); }

    // With all below it. Removing deletes nothing. False when nothing changed.
    bool AddChild(CInstanceNode* instance, CNamedNode* before = nullptr);
    bool RemoveChild(CInstanceNode* instance);
    // All at once, when what holds the list leaves the document for a while, or returns.
    void SetListed(bool listed);

private:
    friend class CInstanceNode;  // enters and leaves the index

    CConfigurationNode* const m_configuration;
    CViewNode* const m_view;
    CStoreItem m_linkItem;
    std::unordered_map<int, CInstanceNode*> m_index;
    CNodeList<CInstanceNode> m_children;
};
