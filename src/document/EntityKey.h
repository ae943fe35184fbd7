// A key names one thing of the document that can be picked. Keys are small values that compare with each other, also
// across classes.
#pragma once

#include <functional>
#include <memory>

#include "document/InstanceNode.h"

class CViewNode;

class CEntityKey {
public:
    virtual ~CEntityKey() = default;
    virtual int GetTypeId() const = 0;  // one for each class, for the life of the process
    virtual std::unique_ptr<CEntityKey> Clone() const = 0;
    // Shows the thing in the looks that set gives it, or no longer when there are none. True when something changed.
    virtual bool Apply(const void* set, const std::vector<CStoreItem>& looks) const = 0;
    virtual void Assign(const CEntityKey& other) = 0;  // of the same class
    // Below 0, 0 or above 0. Exact: also where the thing was picked.
    virtual int CompareSameType(const CEntityKey& other, bool exact) const = 0;
    // The nodes without which the key means nothing.
    virtual std::vector<CNamedNode*> GetNodes() const = 0;

    bool Less(const CEntityKey& other) const;
    bool Equals(const CEntityKey& other) const;
    bool Differs(const CEntityKey& other) const { return !Equals(other); }

protected:
    static int NextKeyTypeId();
};

// Orders all keys; null comes first.
int CompareEntityKeys(const CEntityKey* a, const CEntityKey* b, bool exact);

// What every class of keys has in the same way.
template <class Key>
class CEntityKeyOf : public CEntityKey {
public:
    static int GetClassTypeId() {
        static const int id = NextKeyTypeId();
        return id;
    }
    int GetTypeId() const override { return GetClassTypeId(); }
    std::unique_ptr<CEntityKey> Clone() const override { return std::make_unique<Key>(static_cast<const Key&>(*this)); }
    void Assign(const CEntityKey& other) override { static_cast<Key&>(*this) = static_cast<const Key&>(other); }
    int CompareSameType(const CEntityKey& other, bool exact) const override {
        return static_cast<const Key&>(*this).Compare(static_cast<const Key&>(other), exact);
    }
};

// A placed item, and perhaps the member of its definition that was picked. A set holds one for each item.
class CNodePickKey : public CEntityKeyOf<CNodePickKey> {
public:
    enum ELevel { Nothing, Node, Element };

    CNodePickKey() = default;
    explicit CNodePickKey(CInstanceNode* node) : m_node(node) {}
    CNodePickKey(CInstanceNode* node, CGeometryMember* element, const CVector3& point, int index)
        : m_level(element ? Element : Node), m_node(node), m_element(element), m_point(point), m_index(index) {}

    bool Apply(const void* set, const std::vector<CStoreItem>& looks) const override;
    std::vector<CNamedNode*> GetNodes() const override;
    int Compare(const CNodePickKey& other, bool exact) const;

    int GetLevel() const { return m_level; }
    CInstanceNode* GetNode() const { return m_node; }
    CGeometryMember* GetElement() const { return m_element; }
    const CVector3& GetPoint() const { return m_point; }
    // Each false, and nothing written, when the key doesn't say.
    bool GetNodeObject(int* id) const;
    bool GetElementPoint(CVector3* point) const;
    bool GetPickPoint(CVector3* point) const;
    bool Reset();  // false when nothing was picked

private:
    int m_level = Nothing;
    CInstanceNode* m_node = nullptr;
    CGeometryMember* m_element = nullptr;
    CVector3 m_point;
    int m_index = -1;
};

// A member of a definition, as one placed item shows it.
class CElementPickKey : public CEntityKeyOf<CElementPickKey> {
public:
    CElementPickKey() = default;
    CElementPickKey(CInstanceNode* node, CGeometryMember* element, const CVector3& point = {}, int index = -1)
        : m_node(node), m_element(element), m_point(point), m_index(index) {}

    bool Apply(const void* set, const std::vector<CStoreItem>& looks) const override;
    std::vector<CNamedNode*> GetNodes() const override;
    int Compare(const CElementPickKey& other, bool exact) const;

    CInstanceNode* GetNode() const { return m_node; }
    CGeometryMember* GetElement() const { return m_element; }
    const CVector3& GetPoint() const { return m_point; }
    bool GetElementObject(int* id) const;
    bool GetElementPoint(CVector3* point) const;
    bool GetPickPoint(CVector3* point) const;
    bool Reset();

private:
    CInstanceNode* m_node = nullptr;
    CGeometryMember* m_element = nullptr;
    CVector3 m_point;
    int m_index = -1;
};

// A view on a page.
class CObjectKey : public CEntityKeyOf<CObjectKey> {
public:
    explicit CObjectKey(CViewNode* view = nullptr) : m_view(view) {}
    // Views have no look of their own yet.
    bool Apply(const void*, const std::vector<CStoreItem>&) const override { return false; }
    std::vector<CNamedNode*> GetNodes() const override;
    int Compare(const CObjectKey& other, bool exact) const;
    CViewNode* GetView() const { return m_view; }

private:
    CViewNode* m_view;
};
