// The pages of a document with drawing sheets, in the order of their numbers; one is shown at a time.
#pragma once

#include <set>

#include "document/PageNode.h"

class CModeTwoBranch : public CNamedNode {
public:
    CModeTwoBranch(CDocumentRoot* root, int id);
    ~CModeTwoBranch() override { m_pages.DeleteAll(); }

    void Load() override;
    void RegisterTags(bool remove) override;
    uint32_t GetKindTag() const override { return TAG_KIND_SDR; }

    const CNodeList<CPageNode>& GetPages() const { return m_pages; }
    CPageNode* GetActiveModeTwoItem() const;
    CPageNode* FindPageById(int id) const { return m_pages.FindById(id); }
    CViewNode* FindModeTwoChild(int id) const;
    // False when it is shown already.
    bool Activate(CPageNode* page);
    // Behind the others, with the next number. The empty name stands for the usual one.
    CPageNode* AddPage(const CTextString& name);
    void CollectInstances(std::set<CInstanceNode*>* out) const;
    CInstanceNode* FindItemByKey(int id) const;

    // Removing deletes nothing. False when nothing changed.
    bool AddChild(CPageNode* page, CNamedNode* before = nullptr);
    bool RemoveChild(CPageNode* page);

private:
    CNodeList<CPageNode> m_pages;
};
