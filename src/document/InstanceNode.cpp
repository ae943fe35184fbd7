/*
 * Builds the nodes of placed items from the scene and keeps the index of their list and the use
 * counts of definitions in step with them. SetListed switches both on or off for a whole branch,
 * and tells observers when a node leaves; Load, AddChild, RemoveChild and the destructor go
 * through it. Load makes the nested nodes first and then reads which definitions the shapes refer
 * to. Looks sit in overrides that are made on demand and dropped when the node is no longer
 * listed.
 */
#include "document/InstanceNode.h"

#include "document/ConfigurationNode.h"
#include "document/DefinitionBranch.h"
#include "document/DocumentHolder.h"
#include "document/DocumentRoot.h"
#include "document/ItemList.h"

namespace {
CNamedNode* GetOwner(CItemList* list, CInstanceNode* parent) {
    return parent ? static_cast<CNamedNode*>(parent) : list;
}
}  // namespace

CInstanceNode::CInstanceNode(CItemList* list, CInstanceNode* parent, int id)
    : CNamedNode(list->GetRoot(), id, GetOwner(list, parent)), m_list(list), m_parentInstance(parent) {}

CInstanceNode::CInstanceNode(CItemList* list, CInstanceNode* parent, CInstanceNode* source)
    : CInstanceNode(list, parent, -1) {
    const CStoreItem& place = parent ? parent->GetItem() : list->GetLinkItem();
    // The order matters: Load reads the copied content, AddChild then lists the loaded branch as a
    // whole, and RegisterTags reaches the children that Load has made.
    PointTo(place.AddChild(source->GetItem().GetName()));
    GetItem().CopyContentFrom(source->GetItem());
    Load();
    parent ? parent->AddChild(this) : list->AddChild(this);
    RegisterTags(false);
}

CInstanceNode::~CInstanceNode() {
    // Each listed child takes itself out as it is deleted, which leaves only this node for
    // SetListed.
    m_children.DeleteAll();
    if (m_isListed)
        SetListed(false);
}

void CInstanceNode::Load() {
    LoadChildren(m_children, CollectItems(KIND_PART), [this](int id) {
        // A new child takes over the state of its parent. In a branch that isn't listed yet,
        // AddChild does this later.
        auto* const instance = new CInstanceNode(m_list, this, id);
        if (m_isListed)
            instance->SetListed(true);
        return instance;
    });
    const CStoreItem own = FindChild(GetItem(), CHILD_OWN);
    // Without a CHILD_OWN the shapes lie directly in the item.
    m_definitionItem = own.IsValid() ? own : GetItem();
    ReadReferences();
}

void CInstanceNode::ReadReferences() {
    // The old ids must be counted down before they are cleared, or their uses would stay counted.
    // Going from 5, 5 to 5, 7 changes the count of 5 by -2 and +1, and that of 7 by +1.
    if (m_isListed)
        CountUses(-1);
    m_references.clear();
    std::vector<CStoreItem> shapes;
    m_definitionItem.CollectItems(KIND_SHAPE, &shapes);
    for (const CStoreItem& shape : shapes)
        m_references.push_back(shape.GetReferenceTarget().GetObject());
    if (m_isListed)
        CountUses(1);
}

void CInstanceNode::CountUses(int change) const {
    for (const int id : m_references)
        GetRoot()->GetDefinitionBranch()->ChangeUses(id, change);
}

void CInstanceNode::SetListed(bool listed) {
    // Keeps uses from being counted twice. Children share the state of their parent, so stopping
    // here skips none of them.
    if (m_isListed == listed)
        return;
    m_isListed = listed;
    if (listed) {
        m_list->m_index[GetItem().GetObject()] = this;
    } else {
        TellItLeaves();
        m_overrides = nullptr;
        // An item that was moved may have a new node already.
        if (const auto found = m_list->m_index.find(GetItem().GetObject());
            found != m_list->m_index.end() && found->second == this)
            m_list->m_index.erase(found);
    }
    CountUses(listed ? 1 : -1);
    for (CInstanceNode* child : m_children)
        child->SetListed(listed);
}

void CInstanceNode::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_children.RegisterTags(remove);
}

CInstanceNode* CInstanceNode::GetTopInstance() {
    CInstanceNode* top = this;
    while (top->m_parentInstance)
        top = top->m_parentInstance;
    return top;
}

int CInstanceNode::CountInstances() const {
    int count = 1;
    for (const CInstanceNode* child : m_children)
        count += child->CountInstances();
    return count;
}

CInstanceNode* CInstanceNode::FindById(int id) {
    if (GetItem().GetObject() == id)
        return this;
    for (CInstanceNode* child : m_children)
        if (CInstanceNode* const found = child->FindById(id))
            return found;
    return nullptr;
}

void CInstanceNode::CollectInstances(std::set<CInstanceNode*>* out) {
    out->insert(this);
    for (CInstanceNode* child : m_children)
        child->CollectInstances(out);
}

bool CInstanceNode::AddChild(CInstanceNode* instance, CNamedNode* before) {
    if (!m_children.Insert(instance, before))
        return false;
    instance->SetListed(m_isListed);
    return true;
}

bool CInstanceNode::RemoveChild(CInstanceNode* instance) {
    if (!m_children.Remove(instance))
        return false;
    // The node is taken out but not deleted. AddChild can put it back, and then its uses count
    // again.
    instance->SetListed(false);
    return true;
}

std::vector<CDefinitionNode*> CInstanceNode::GetReferences() const {
    std::vector<CDefinitionNode*> nodes;
    // An id stands here once for each shape, so a definition can appear twice. Ids without a node
    // are left out.
    for (const int id : m_references)
        if (CDefinitionNode* const node = GetRoot()->GetDefinitionBranch()->FindNodeById(id))
            nodes.push_back(node);
    return nodes;
}

CDefinitionNode* CInstanceNode::FindReference(int id) const {
    const bool isThere = std::find(m_references.begin(), m_references.end(), id) != m_references.end();
    return isThere ? GetRoot()->GetDefinitionBranch()->FindNodeById(id) : nullptr;
}

CTextString CInstanceNode::GetDisplayName() const {
    const CTextString name = GetText(KEY_NAME);
    return name.IsEmpty() ? GetItem().GetName() : name;
}

CTextString CInstanceNode::GetPathText() const {
    CTextString path;
    // Built from the inside out: for B in A, in configuration C of file F, the path grows from B
    // to A B, C A B and F C A B, with SEP_PATH before each added part.
    for (const CInstanceNode* at = this; at; at = at->m_parentInstance)
        path = CTextString(SEP_PATH) + at->GetDisplayName() + path;
    if (const CConfigurationNode* const configuration = m_list->GetConfiguration())
        if (const CTextString name = configuration->GetDisplayName(); !name.IsEmpty())
            path = CTextString(SEP_PATH) + name + path;
    return GetRoot()->GetHolder()->GetFileRecord()->FileTitle() + path;
}

CTextString CInstanceNode::GetPathTail() const {
    CTextString path;
    // Takes the names in the scene, not the display names, and has no separator in front: B in A
    // gives A, SEP_PATH, B.
    for (const CInstanceNode* at = this; at; at = at->m_parentInstance)
        path = path.IsEmpty() ? at->GetItem().GetName() : at->GetItem().GetName() + SEP_PATH + path;
    return path;
}

CTextString CInstanceNode::GetLinkedText() const {
    CAttributeSet texts;
    FindChild(GetItem(), KIND_LINK).GetAttributes(&texts);
    return texts.GetText(KEY_LINK_TEXT);
}

CMatrix4 CInstanceNode::GetPlacement() const {
    // Reads the transform of this item alone; those of the items it lies in are not multiplied in,
    // and so not in GetElementPoint either.
    CNodeTransform transform;
    GetItem().GetTransform(&transform);
    return transform.GetMatrix();
}

CVector3 CInstanceNode::GetElementPoint(const CGeometryMember* member, int index) const {
    return member ? GetPlacement().TransformPoint(member->GetEntityPoint(index)) : CVector3();
}

CDisplayOverrides& CInstanceNode::GetOverrides() {
    if (!m_overrides)
        m_overrides = std::make_unique<CDisplayOverrides>(GetItem());
    return *m_overrides;
}

bool CInstanceNode::SetDisplayOverride(const void* key, const CStoreItem& look) {
    // Taking off a look where there are no overrides changes nothing, so none are made for it and
    // the answer is false.
    return (m_overrides || look.IsValid()) && GetOverrides().SetOwnOverride(key, look);
}

bool CInstanceNode::SetMemberOverride(const CGeometryMember* member, const void* key, const CStoreItem& look) {
    return member && (m_overrides || look.IsValid()) && GetOverrides().SetElementOverride(member->GetItem(), key, look);
}

void CInstanceNode::SeparateDefinition() {
    if (!(m_definitionItem == GetItem()))
        return;
    // Gathered before the first one moves, so that moving doesn't disturb the search. The same
    // shapes stay in use, so m_references needs no new reading.
    std::vector<CStoreItem> shapes;
    GetItem().CollectItems(KIND_SHAPE, &shapes);
    m_definitionItem = GetItem().GetChild(CHILD_OWN);
    for (const CStoreItem& shape : shapes)
        shape.Move(m_definitionItem);
    // Only the items move; their nodes stay in m_children, and selections keep them.
    for (const CInstanceNode* child : m_children)
        child->GetItem().Move(m_definitionItem);
}
