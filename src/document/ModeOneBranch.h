// The configurations of a document with a 3D model; one is shown at a time. A document without configurations has a
// single one, which mirrors no item and holds the document's own content.
#pragma once

#include <set>

#include "document/ConfigurationNode.h"

class CModeOneBranch : public CNamedNode {
public:
    CModeOneBranch(CDocumentRoot* root, int id);
    ~CModeOneBranch() override { m_children.DeleteAll(); }

    void Load() override;
    void RegisterTags(bool remove) override;
    uint32_t GetKindTag() const override { return TAG_KIND_SMD; }

    const CNodeList<CConfigurationNode>& GetChildren() const { return m_children; }
    CConfigurationNode* GetActiveModeOneItem() const;
    // The only one, whatever the key; else the one with that object.
    CConfigurationNode* FindChildByKey(int key) const;
    // False when it is shown already.
    bool Activate(CConfigurationNode* configuration);
    void CollectInstances(std::set<CInstanceNode*>* out) const;
    CInstanceNode* FindItemByKey(int id) const;

    // Removing deletes nothing. False when nothing changed.
    bool AddChild(CConfigurationNode* child, CNamedNode* before = nullptr);
    bool RemoveChild(CConfigurationNode* child);

private:
    CNodeList<CConfigurationNode> m_children;
};
