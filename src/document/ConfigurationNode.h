// One configuration of a document: its placed items, its values, and the entries that it can show.
#pragma once

#include "document/EntryList.h"
#include "document/ItemList.h"
#include "document/ValueList.h"

class CModeOneBranch;

// The four part nodes are plain members, built with the id -1 and given their items by Load.
// Pointers to them therefore stay the same through another Load, and end with the configuration.
class CConfigurationNode : public CNamedNode {
public:
    CConfigurationNode(CModeOneBranch* branch, int id);

    void Load() override;
    void RegisterTags(bool remove) override;
    uint32_t GetKindTag() const override { return TAG_KIND_SCF; }

    CModeOneBranch* GetBranch() const { return m_branch; }
    CValueList* GetValueList() { return &m_valueList; }
    CItemList* GetItemList() { return &m_itemList; }
    const CItemList* GetItemList() const { return &m_itemList; }
    CNamedNode* GetViewNode() { return &m_viewNode; }
    CEntryList* GetEntryList() { return &m_entryList; }
    // Holds the content.
    const CStoreItem& GetLinkItem() const { return m_linkItem; }

    bool IsActive() const;
    bool HasItems() const { return !m_itemList.GetChildren().IsEmpty(); }
    bool HasEntryNames() const { return !m_entryList.GetChildren().IsEmpty(); }
    CTextString GetDisplayName() const { return GetText(KEY_NAME); }
    void SetDisplayName(const CTextString& name) const { SetText(KEY_NAME, name); }
    // Only the exact text VALUE_FALSE counts as off; whatever else the key holds counts as on.
    bool IsNotSwitchedOff() const { return GetText(KEY_SWITCH_1) != VALUE_FALSE; }
    void SetSwitch(bool on) const { SetText(KEY_SWITCH_1, on ? VALUE_TRUE : VALUE_FALSE); }
    void CollectInstances(std::set<CInstanceNode*>* out) const { m_itemList.CollectInstances(out); }

private:
    // Not owned; the constructor already asks it for the root, so it can't be null.
    CModeOneBranch* const m_branch;
    // Set by Load, so it is the none item before that.
    CStoreItem m_linkItem;
    CValueList m_valueList;
    CItemList m_itemList;
    CNamedNode m_viewNode;
    CEntryList m_entryList;
};
