// One definition, and the members that its geometry consists of.
#pragma once

#include <unordered_map>

#include "document/NamedNode.h"

class CDefinitionBranch;
class CDefinitionNode;

// A mesh, a set of lines or a set of points. Its item is the object that holds the geometry.
class CGeometryMember : public CNamedNode {
public:
    CGeometryMember(CDefinitionNode* definition, int id, bool isSingle);
    ~CGeometryMember() override { TellItLeaves(); }  // while it still can be asked

    uint32_t GetKindTag() const override { return TAG_KIND_SFC; }
    CDefinitionNode* GetDefinition() const { return m_definition; }
    // The object that holds the geometry's, when the definition has no other member; else the none item.
    const CStoreItem& GetEntityItem() const { return m_entityItem; }
    int GetPointCount() const;
    // In the definition's coordinates; the zero point for an index that isn't there.
    CVector3 GetEntityPoint(int index) const;

private:
    CDefinitionNode* const m_definition;
    CStoreItem m_entityItem;
};

class CDefinitionNode : public CNamedNode {
public:
    CDefinitionNode(CDefinitionBranch* branch, int id);
    ~CDefinitionNode() override { m_members.DeleteAll(); }

    void Load() override;
    void RegisterTags(bool remove) override;
    uint32_t GetKindTag() const override { return TAG_KIND_SBD; }

    const CNodeList<CGeometryMember>& GetMembers() const { return m_members; }
    CGeometryMember* FindMemberById(int id) const;

private:
    CNodeList<CGeometryMember> m_members;
    std::unordered_map<int, CGeometryMember*> m_index;
};
