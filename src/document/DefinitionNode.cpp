/*
 * Builds the members of a definition from the objects with a mesh that lie directly below its
 * bodies, and reads points from those meshes. The index is made anew from the list in each Load,
 * so a lookup by id knows what the last Load found.
 */
#include "document/DefinitionNode.h"

#include "document/DefinitionBranch.h"

CGeometryMember::CGeometryMember(CDefinitionNode* definition, int id, bool isSingle)
    : CNamedNode(definition->GetRoot(), id, definition), m_definition(definition) {
    if (isSingle)
        m_entityItem = GetItem().GetOwner();
}

int CGeometryMember::GetPointCount() const {
    const CMeshPointer mesh = GetItem().GetMesh();
    return mesh ? static_cast<int>(mesh->pointCount) : 0;
}

// An index is good from 0 to pointCount - 1: with 8 points, 7 gives the last vertex and 8 the zero
// point. An object without a mesh gives the zero point too.
CVector3 CGeometryMember::GetEntityPoint(int index) const {
    const CMeshPointer mesh = GetItem().GetMesh();
    if (!mesh || index < 0 || static_cast<uint32_t>(index) >= mesh->pointCount)
        return {};
    const float* const position = mesh->vertices[static_cast<size_t>(index)].position;
    return {position[0], position[1], position[2]};
}

CDefinitionNode::CDefinitionNode(CDefinitionBranch* branch, int id) : CNamedNode(branch->GetRoot(), id, branch) {}

void CDefinitionNode::Load() {
    std::vector<CStoreItem> entities;
    for (const CStoreItem& body : CollectItems(KIND_BODY))
        for (const CSceneObject* child : scene::Find(body.GetObject())->children)
            if (child->mesh)
                entities.emplace_back(child->id);
    // Counted over all bodies, and before the list is moved away. Two bodies with one mesh each
    // make 2, so neither member gets an entity item.
    const bool isSingle = entities.size() == 1;
    LoadChildren(m_members, std::move(entities), [&](int id) { return new CGeometryMember(this, id, isSingle); });
    m_index.clear();
    for (CGeometryMember* member : m_members)
        m_index[member->GetItem().GetObject()] = member;
}

void CDefinitionNode::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_members.RegisterTags(remove);
}

CGeometryMember* CDefinitionNode::FindMemberById(int id) const {
    const auto found = m_index.find(id);
    return found == m_index.end() ? nullptr : found->second;
}
