// Measured values that a document carries: a number, and the two elements between which it was measured.
#pragma once

#include "document/NamedNode.h"

class CValueList;

struct CStoredValue {
    float number = 0;
    CStoreItem first, second;
};

class CValueNode : public CNamedNode {
public:
    CValueNode(CValueList* list, int id);
    void Load() override;
    bool IsLoaded() const { return m_isLoaded; }
    const CStoredValue& GetValue() const { return m_value; }
    // Shows the two elements below the value's item, or no longer.
    void Store(bool shown) const;

private:
    CStoredValue m_value;
    bool m_isLoaded = false;
};

class CValueList : public CNamedNode {
public:
    CValueList(CNamedNode* owner, int id) : CNamedNode(owner->GetRoot(), id, owner) {}
    ~CValueList() override { m_children.DeleteAll(); }
    void Load() override;  // keeps only what has a number and two elements
    void RegisterTags(bool remove) override;
    const CNodeList<CValueNode>& GetChildren() const { return m_children; }
    CValueNode* FindChildById(int id) const { return m_children.FindById(id); }
    void StoreAll(bool shown) const;

private:
    CNodeList<CValueNode> m_children;
};
