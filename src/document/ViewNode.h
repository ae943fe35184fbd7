// A view on a page, with placed items of its own.
#pragma once

#include "document/ItemList.h"
#include "document/ValueList.h"

class CPageNode;

class CViewNode : public CNamedNode {
public:
    CViewNode(CPageNode* page, int id);
    // Makes the item of a new view: a copy of the source, or an empty one.
    CViewNode(CPageNode* page, CViewNode* source, const CTextString& name, int number);

    void Load() override;
    void RegisterTags(bool remove) override;
    uint32_t GetKindTag() const override { return TAG_KIND_SVW; }

    CPageNode* GetPage() const { return m_page; }
    CValueList* GetValueList() { return &m_valueList; }
    CItemList* GetItemList() { return &m_itemList; }
    const CItemList* GetItemList() const { return &m_itemList; }
    bool HasItems() const { return !m_itemList.GetChildren().IsEmpty(); }
    CTextString GetDisplayName() const { return GetText(KEY_NAME); }
    void CollectInstances(std::set<CInstanceNode*>* out) const { m_itemList.CollectInstances(out); }

    // Whether the view is part of the document, or taken out for a while.
    void SetListed(bool listed);

private:
    CPageNode* const m_page;
    CValueList m_valueList;
    CItemList m_itemList;
};
