// A drawing sheet and the views on it.
#pragma once

#include "document/ViewNode.h"

class CModeTwoBranch;

class CPageNode : public CNamedNode {
public:
    CPageNode(CModeTwoBranch* branch, int id);
    // Makes the item of a new page. It stays hidden until it is activated.
    CPageNode(CModeTwoBranch* branch, const CTextString& name, int number);
    ~CPageNode() override { m_views.DeleteAll(); }

    void Load() override;
    void RegisterTags(bool remove) override;
    uint32_t GetKindTag() const override { return TAG_KIND_SSH; }

    CModeTwoBranch* GetBranch() const { return m_branch; }
    const CNodeList<CViewNode>& GetViews() const { return m_views; }
    bool IsCurrent() const;
    CTextString GetDisplayName() const { return GetText(KEY_NAME); }
    bool IsFirstSwitchOn() const { return GetText(KEY_PAGE_SHARED) == VALUE_TRUE; }
    void SetFirstSwitch(bool on) const { SetSwitch(KEY_PAGE_SHARED, on, VALUE_TRUE); }
    bool IsSecondSwitchOn() const { return GetText(KEY_PAGE_SWITCH_2) != VALUE_FALSE; }
    void SetSecondSwitch(bool on) const { SetSwitch(KEY_PAGE_SWITCH_2, !on, VALUE_FALSE); }

    // In mm; 0 when the page has no size of its own.
    void ReadSize(float* width, float* height) const;
    void WriteSize(float width, float height);
    // Its size, or what its views take up.
    void GetLayout(float* x, float* y, float* width, float* height);
    CBox3 ComputeExtent() const;

    CViewNode* FindViewById(int id) const { return m_views.FindById(id); }
    // A copy with the next number; of nothing when source is null.
    CViewNode* AddView(CViewNode* source, const CTextString& name);
    void CollectInstances(std::set<CInstanceNode*>* out) const;

    // Removing deletes nothing. False when nothing changed.
    bool AddChild(CViewNode* view, CNamedNode* before = nullptr);
    bool RemoveChild(CViewNode* view);

private:
    // The text when it is given, else no text.
    void SetSwitch(const char* key, bool isGiven, const char* text) const;

    CModeTwoBranch* const m_branch;
    CNodeList<CViewNode> m_views;
    float m_x = 0, m_y = 0, m_width = 0, m_height = 0;  // once they are asked for
};
