/*
 * Takes nodes out of the document and puts them back, with the steps common to all kinds in
 * CDeleteCommand and the list handling in its subclasses. Do resolves the handles, lets the
 * subclass prepare, moves each item below a parking place, and releases the definitions that have
 * become unused. Undo walks the recorded steps backwards and then adopts the definitions. The
 * parking item is also the state: while it is valid, the deletion stands, and the command owns the
 * removed nodes and definitions.
 */
#include "document/DeleteCommands.h"

#include "document/DocumentRoot.h"

namespace {

// Walks up from each item until it meets another of the set or runs out of parents. With A holding
// B and B holding C, the set {A, C} gives only A: C's walk passes B and stops at A.
CNodeSet GetTopmost(const std::set<CInstanceNode*>& instances) {
    CNodeSet topmost;
    for (CInstanceNode* instance : instances) {
        const CInstanceNode* above = instance->GetParentInstance();
        while (above && !instances.contains(const_cast<CInstanceNode*>(above)))
            above = above->GetParentInstance();
        if (!above)
            topmost.insert(instance);
    }
    return topmost;
}

// Does nothing when the shown node stays. When all children go, none is activated.
template <class Branch, class Node>
void ShowAnother(Branch* branch, const CNodeList<Node>& children, Node* shown, const CNodeSet& going) {
    if (!going.contains(shown))
        return;
    for (Node* child : children)
        if (!going.contains(child)) {
            branch->Activate(child);
            return;
        }
}

}  // namespace

// Null nodes and those without a valid item are left out. One root is kept for all, so the nodes
// have to belong to the same document.
CDeleteCommand::CDeleteCommand(const CNodeSet& nodes, const CEventType& added, const CEventType& removed)
    : m_addedEvent(added), m_removedEvent(removed) {
    for (const CNamedNode* node : nodes)
        if (node && node->GetItem().IsValid()) {
            m_root = node->GetRoot();
            m_nodes.emplace_back(node);
        }
}

// After an Undo both collections are empty, so nodes are destroyed only if the deletion still
// stands. Removed nodes go before the definitions, since placed items count what they show.
CDeleteCommand::~CDeleteCommand() {
    for (const CRemoved& removed : m_removed)
        delete removed.node;
    CDefinitionBranch::DeleteDefinitions(&m_definitions);
    m_parking.Delete();
}

void CDeleteCommand::Do() {
    // The deletion already stands; a second run would overwrite the parking place.
    if (m_parking.IsValid())
        return;
    // Handles are resolved in each Do, since a node may have been made anew since the last one.
    // Those that find nothing drop out.
    CNodeSet nodes;
    for (const CNodeHandle& handle : m_nodes)
        if (CNamedNode* const node = handle.Find())
            nodes.insert(node);
    if (nodes.empty())
        return;
    Prepare(nodes);
    m_parking = m_root->GetReferenceNode()->GetChildHandle(CTextString());
    std::set<CDefinitionNode*> shown;
    for (CNamedNode* node : nodes) {
        std::set<CInstanceNode*> instances;
        CollectInstances(node, &instances);
        // Asked while the node is still in its place. These definitions are only candidates;
        // whether they go is decided after the loop.
        for (const CInstanceNode* instance : instances)
            for (CDefinitionNode* definition : instance->GetReferences())
                shown.insert(definition);
        // An undo takes the steps back in reverse, so each finds its neighbour and its place as they are now.
        const CStoreItem& item = node->GetItem();
        m_removed.push_back({node, CNodeHandle(node->GetParent()),
                             node->GetNext() ? CNodeHandle(node->GetNext()) : CNodeHandle(), item.GetOwner(),
                             item.GetPosition()});
        Remove(node->GetParent(), node);
        item.Move(m_parking.GetChild(CTextString()));
    }
    // Comes after the loop, so that a definition shown by several of the deleted nodes is judged
    // when all of them are out.
    m_root->GetDefinitionBranch()->ReleaseUnreferenced(m_parking, shown, &m_definitions);
    m_root->InvalidateExtent();
    m_root->MarkModified();
    CEventSender().SendEvent(CNodesEvent(m_removedEvent, m_root->GetHolder(), &nodes));
    m_root->SyncIfModified();
}

void CDeleteCommand::Undo() {
    if (!m_parking.IsValid())
        return;
    CNodeSet nodes;
    bool isOwnerNew = false;
    // Say A, B, C are siblings, and A then B were deleted: A was recorded before B, and B before
    // C. Backwards, B goes in before C first, and then A finds B there again.
    for (; !m_removed.empty(); m_removed.pop_back()) {
        const CRemoved& removed = m_removed.back();
        CNamedNode* const owner = removed.owner.Find();
        const bool hasPlace = removed.node->GetItem().Move(removed.place, removed.position);
        // The old node can be used again only if its item could be moved back and the owner found
        // now is the very node that it still names as its parent.
        if (hasPlace && owner && owner == removed.node->GetParent()) {
            Add(owner, removed.node, removed.next.Find());
            nodes.insert(removed.node);
        } else {  // the scene has changed meanwhile; the item gets a new node, unless its place is gone
            delete removed.node;
            isOwnerNew |= hasPlace;
        }
    }
    // The definitions' items lie below the parking place, so they have to move out before it is
    // deleted.
    m_root->GetDefinitionBranch()->AdoptDefinitions(&m_definitions);
    m_parking.Delete();
    // The load makes nodes for the items that came back without one. They are not in the set that
    // the event carries.
    if (isOwnerNew)
        m_root->Load();
    m_root->InvalidateExtent();
    m_root->MarkModified();
    CEventSender().SendEvent(CNodesEvent(m_addedEvent, m_root->GetHolder(), &nodes));
    m_root->SyncIfModified();
}

CDeleteInstancesCommand::CDeleteInstancesCommand(const std::set<CInstanceNode*>& instances)
    : CDeleteCommandOf(GetTopmost(instances), EVT_INSTANCES_ADDED, EVT_INSTANCES_REMOVED) {}

// An item placed inside another is in that one's child list; only those at the top are in the item
// list.
void CDeleteInstancesCommand::Remove(CNamedNode* owner, CNamedNode* node) const {
    auto* const instance = static_cast<CInstanceNode*>(node);
    if (CInstanceNode* const parent = instance->GetParentInstance())
        parent->RemoveChild(instance);
    else
        CDeleteCommandOf::Remove(owner, node);
}

void CDeleteInstancesCommand::Add(CNamedNode* owner, CNamedNode* node, CNamedNode* before) const {
    auto* const instance = static_cast<CInstanceNode*>(node);
    if (CInstanceNode* const parent = instance->GetParentInstance())
        parent->AddChild(instance, before);
    else
        CDeleteCommandOf::Add(owner, node, before);
}

// Do calls this with at least one node, so there is a first. Its branch stands for those of all
// the others.
void CDeleteConfigurationsCommand::Prepare(const CNodeSet& nodes) {
    CModeOneBranch* const branch = static_cast<CConfigurationNode*>(*nodes.begin())->GetBranch();
    ShowAnother(branch, branch->GetChildren(), branch->GetActiveModeOneItem(), nodes);
}

void CDeletePagesCommand::Prepare(const CNodeSet& nodes) {
    CModeTwoBranch* const branch = static_cast<CPageNode*>(*nodes.begin())->GetBranch();
    ShowAnother(branch, branch->GetPages(), branch->GetActiveModeTwoItem(), nodes);
}
