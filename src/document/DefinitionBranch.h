// The definitions of a document: the geometry that its placed items show, each once, however often it is placed.
#pragma once

#include <set>
#include <unordered_map>

#include "document/DefinitionNode.h"

class CDefinitionBranch : public CNamedNode {
public:
    CDefinitionBranch(CDocumentRoot* root, int id);
    ~CDefinitionBranch() override { m_children.DeleteAll(); }

    void Load() override;
    void RegisterTags(bool remove) override;

    const CNodeList<CDefinitionNode>& GetChildren() const { return m_children; }
    CDefinitionNode* FindNodeById(int id) const;
    CGeometryMember* FindMemberById(int id) const;

    // The node of that object. A foreign one is copied into the document first.
    CDefinitionNode* ImportDefinition(int id);

    // Placed items count what they show, so that nobody has to look for what is still used.
    void ChangeUses(int id, int change);
    bool IsUsed(int id) const { return m_uses.contains(id); }
    // Moves those candidates that nothing shows any more below target, and hands them over in result.
    void ReleaseUnreferenced(const CStoreItem& target, const std::set<CDefinitionNode*>& candidates,
                             std::set<CDefinitionNode*>* result);
    // Takes them back, and empties the set.
    void AdoptDefinitions(std::set<CDefinitionNode*>* definitions);
    static void DeleteDefinitions(std::set<CDefinitionNode*>* definitions);

private:
    CNodeList<CDefinitionNode> m_children;
    std::unordered_map<int, CDefinitionNode*> m_index;
    std::unordered_map<int, int> m_uses;  // by the id of the definition's object; none is 0
};
