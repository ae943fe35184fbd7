// A placed item: an assembly with items of its own, a part that shows definitions, or both.
#pragma once

#include <set>

#include "document/DisplayOverrides.h"
#include "document/NamedNode.h"

class CDefinitionNode;
class CGeometryMember;
class CItemList;

class CInstanceNode : public CNamedNode {
public:
    // Mirrors an item. parent is null at the top of the list.
    CInstanceNode(CItemList* list, CInstanceNode* parent, int id);
    // Places a copy of an item, under its name and a counter.
    CInstanceNode(CItemList* list, CInstanceNode* parent, CInstanceNode* source);
    ~CInstanceNode() override;

    void Load() override;
    void RegisterTags(bool remove) override;
    uint32_t GetKindTag() const override { return TAG_KIND_SCM; }
    const CStoreItem& GetContextItem() const override { return m_definitionItem; }

    CItemList* GetList() const { return m_list; }
    CInstanceNode* GetParentInstance() const { return m_parentInstance; }
    CInstanceNode* GetTopInstance();
    const CNodeList<CInstanceNode>& GetChildren() const { return m_children; }
    bool HasChildren() const { return !m_children.IsEmpty(); }
    int CountInstances() const;  // with itself
    CInstanceNode* FindById(int id);
    void CollectInstances(std::set<CInstanceNode*>* out);
    bool AddChild(CInstanceNode* instance, CNamedNode* before = nullptr);
    bool RemoveChild(CInstanceNode* instance);

    // What the item itself shows, without what lies below it.
    std::vector<CDefinitionNode*> GetReferences() const;
    CDefinitionNode* FindReference(int id) const;

    // The name that a person reads; the item's own when nobody gave it one.
    CTextString GetDisplayName() const;
    void SetDisplayName(const CTextString& name) const { SetText(KEY_NAME, name); }
    // "Title/Configuration/Assembly/Part"
    CTextString GetPathText() const;
    // The names of the items from the top of the list down to this one.
    CTextString GetPathTail() const;
    CTextString GetLinkedText() const;
    bool IsSwitchOn() const { return GetText(KEY_SWITCH_1) == VALUE_TRUE; }
    bool IsSecondSwitchOn() const { return GetText(KEY_SWITCH_2) == VALUE_TRUE; }

    CBox3 GetBox() const { return GetExtent(); }
    CMatrix4 GetPlacement() const;
    CVector3 GetElementPoint(const CGeometryMember* member, int index) const;

    // Whoever the key stands for shows the item, or one member of what it shows, in a look; the none item ends it. True
    // when something looks different now.
    bool SetDisplayOverride(const void* key, const CStoreItem& look);
    bool SetMemberOverride(const CGeometryMember* member, const void* key, const CStoreItem& look);

    // Moves what the item shows into a definition object of its own.
    void SeparateDefinition();

private:
    friend class CItemList;

    // Only what is in the list is found there, and counts as a use of its definitions.
    void SetListed(bool listed);
    void CountUses(int change) const;
    void ReadReferences();
    CDisplayOverrides& GetOverrides();

    CItemList* const m_list;
    CInstanceNode* const m_parentInstance;
    CStoreItem m_definitionItem;
    CNodeList<CInstanceNode> m_children;
    std::vector<int> m_references;  // objects of definitions
    std::unique_ptr<CDisplayOverrides> m_overrides;  // from the first one on
    bool m_isListed = false;
};
