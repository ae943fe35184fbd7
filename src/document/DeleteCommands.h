// Deleting placed items, configurations, pages and views. What is deleted waits below the document's definitions, where
// it is neither seen nor saved, together with the definitions that nothing else shows.
#pragma once

#include "document/DefinitionBranch.h"
#include "document/ItemList.h"
#include "document/ModeOneBranch.h"
#include "document/ModeTwoBranch.h"
#include "document/NodeEvents.h"
#include "document/UndoManager.h"

// Means a node also when it has died and was made again since.
struct CNodeHandle {
    CNodeHandle() = default;
    explicit CNodeHandle(const CNamedNode* node) : item(node->GetItem()), tag(node->GetKindTag()) {}
    CNamedNode* Find() const { return CNamedNode::Find(item, tag); }
    CStoreItem item;
    uint32_t tag = TAG_NONE;
};

class CDeleteCommand : public CUndoableCommand {
public:
    ~CDeleteCommand() override;
    void Do() override;
    void Undo() override;
    bool IsValid() const override { return !m_nodes.empty(); }

protected:
    CDeleteCommand(const CNodeSet& nodes, const CEventType& added, const CEventType& removed);

    virtual void Prepare(const CNodeSet&) {}  // before anything is taken out
    virtual void Remove(CNamedNode* owner, CNamedNode* node) const = 0;
    virtual void Add(CNamedNode* owner, CNamedNode* node, CNamedNode* before) const = 0;
    virtual void CollectInstances(CNamedNode* node, std::set<CInstanceNode*>* out) const = 0;

private:
    struct CRemoved {
        CNamedNode* node;  // owned
        CNodeHandle owner, next;
        CStoreItem place;
        int position;
    };

    CDocumentRoot* m_root = nullptr;
    std::vector<CNodeHandle> m_nodes;
    const CEventType& m_addedEvent;
    const CEventType& m_removedEvent;
    CStoreItem m_parking;  // valid while the nodes are deleted
    std::vector<CRemoved> m_removed;
    std::set<CDefinitionNode*> m_definitions;  // owned
};

template <class Node, class Owner>
class CDeleteCommandOf : public CDeleteCommand {
protected:
    using CDeleteCommand::CDeleteCommand;
    void Remove(CNamedNode* owner, CNamedNode* node) const override {
        static_cast<Owner*>(owner)->RemoveChild(static_cast<Node*>(node));
    }
    void Add(CNamedNode* owner, CNamedNode* node, CNamedNode* before) const override {
        static_cast<Owner*>(owner)->AddChild(static_cast<Node*>(node), before);
    }
    void CollectInstances(CNamedNode* node, std::set<CInstanceNode*>* out) const override {
        static_cast<Node*>(node)->CollectInstances(out);
    }
};

// Items that lie in others of the set go with those.
class CDeleteInstancesCommand : public CDeleteCommandOf<CInstanceNode, CItemList> {
public:
    explicit CDeleteInstancesCommand(const std::set<CInstanceNode*>& instances);

protected:
    void Remove(CNamedNode* owner, CNamedNode* node) const override;
    void Add(CNamedNode* owner, CNamedNode* node, CNamedNode* before) const override;
};

// When the shown configuration goes, the first that stays is shown.
class CDeleteConfigurationsCommand : public CDeleteCommandOf<CConfigurationNode, CModeOneBranch> {
public:
    explicit CDeleteConfigurationsCommand(const CNodeSet& configurations)
        : CDeleteCommandOf(configurations, EVT_CONFIGURATIONS_ADDED, EVT_CONFIGURATIONS_REMOVED) {}

protected:
    void Prepare(const CNodeSet& nodes) override;
};

// When the shown page goes, the first that stays is shown.
class CDeletePagesCommand : public CDeleteCommandOf<CPageNode, CModeTwoBranch> {
public:
    explicit CDeletePagesCommand(const CNodeSet& pages) : CDeleteCommandOf(pages, EVT_PAGES_ADDED, EVT_PAGES_REMOVED) {}

protected:
    void Prepare(const CNodeSet& nodes) override;
};

class CDeleteViewsCommand : public CDeleteCommandOf<CViewNode, CPageNode> {
public:
    explicit CDeleteViewsCommand(const CNodeSet& views) : CDeleteCommandOf(views, EVT_VIEWS_ADDED, EVT_VIEWS_REMOVED) {}
};
