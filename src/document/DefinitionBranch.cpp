/*
 * Keeps the document's definitions in a list and in an index by object id, and counts the uses of
 * each. Importing adds a node to both; releasing takes unused nodes out of both and moves their
 * items below another place, from which adopting brings them back. The counts change through
 * ChangeUses only, so whoever stops showing a definition has to give its use back before a release
 * can take it.
 */
#include "document/DefinitionBranch.h"

#include "document/DocumentRoot.h"

CDefinitionBranch::CDefinitionBranch(CDocumentRoot* root, int id) : CNamedNode(root, id, root) {}

void CDefinitionBranch::Load() {
    LoadChildren(m_children, CollectItems(KIND_DEFINITION), [this](int id) { return new CDefinitionNode(this, id); });
    m_index.clear();
    for (CDefinitionNode* child : m_children)
        m_index[child->GetItem().GetObject()] = child;
}

void CDefinitionBranch::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_children.RegisterTags(remove);
}

CDefinitionNode* CDefinitionBranch::FindNodeById(int id) const {
    const auto found = m_index.find(id);
    return found == m_index.end() ? nullptr : found->second;
}

CGeometryMember* CDefinitionBranch::FindMemberById(int id) const {
    for (CDefinitionNode* child : m_children)
        if (CGeometryMember* const member = child->FindMemberById(id))
            return member;
    return nullptr;
}

// An id that is in the index gives the existing node. For a foreign one the copy is an object of
// its own, and the node is indexed under the copy's id, not under the given one; go on with the id
// of the returned node. Null when the source or the branch has no valid item.
CDefinitionNode* CDefinitionBranch::ImportDefinition(int id) {
    if (CDefinitionNode* const known = FindNodeById(id))
        return known;
    const CStoreItem source(id);
    if (!source.IsValid() || !GetItem().IsValid())
        return nullptr;
    const CStoreItem copy = GetItem().AddChild(source.GetName());
    copy.CopyContentFrom(source);
    auto* const node = new CDefinitionNode(this, copy.GetObject());
    m_children.Insert(node);
    m_index[copy.GetObject()] = node;
    node->Load();
    node->RegisterTags(false);
    return node;
}

// IsUsed only asks whether there is an entry, so a count that reaches 0 has to be erased. From
// nothing, +1, +1 and -1 leave 1, and one more -1 removes the entry.
void CDefinitionBranch::ChangeUses(int id, int change) {
    int& count = m_uses[id];
    count += change;
    if (!count)
        m_uses.erase(id);
}

void CDefinitionBranch::ReleaseUnreferenced(const CStoreItem& target, const std::set<CDefinitionNode*>& candidates,
                                            std::set<CDefinitionNode*>* result) {
    for (CDefinitionNode* node : candidates) {
        const int id = node->GetItem().GetObject();
        if (IsUsed(id) || !m_children.Remove(node))
            continue;
        node->TellItLeaves();
        m_index.erase(id);
        node->GetItem().Move(target.GetChild(CTextString()));
        result->insert(node);
    }
}

void CDefinitionBranch::AdoptDefinitions(std::set<CDefinitionNode*>* definitions) {
    for (CDefinitionNode* node : *definitions) {
        node->GetItem().Move(GetItem());
        m_children.Insert(node);
        m_index[node->GetItem().GetObject()] = node;
    }
    definitions->clear();
}

// Only for nodes that were released and not adopted, as the branch's destructor deletes those in
// the list.
void CDefinitionBranch::DeleteDefinitions(std::set<CDefinitionNode*>* definitions) {
    for (CDefinitionNode* node : *definitions)
        delete node;
    definitions->clear();
}
