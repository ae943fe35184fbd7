// The base of everything in the tree of an open document. A node mirrors one item of the scene; the item leads back to
// it by the tag of its kind.
#pragma once

#include <map>
#include <memory>

#include "document/KindTags.h"
#include "document/NodeList.h"
#include "libs/store/StoreItem.h"

class CDocumentRoot;

// What other rooms hang on a node. Goes with the node.
class CNodeAttachment {
public:
    explicit CNodeAttachment(int id) : m_id(id) {}
    virtual ~CNodeAttachment() = default;
    int GetId() const { return m_id; }
    static int NewId();  // on any thread

private:
    const int m_id;
};

// Hears that a node leaves the document, deleted or taken out for a while. Afterwards it is no longer told of that node.
class CNodeObserver {
public:
    virtual ~CNodeObserver() = default;
    virtual void NodeLeaves(CNamedNode* node) = 0;
};

class CNamedNode {
public:
    // id -1: a node without an item.
    CNamedNode(CDocumentRoot* root, int id, CNamedNode* parent) : m_root(root), m_parent(parent), m_item(id) {}
    virtual ~CNamedNode();
    CNamedNode(const CNamedNode&) = delete;
    CNamedNode& operator=(const CNamedNode&) = delete;

    // Whose units and placement the values of the node are read in.
    virtual const CStoreItem& GetContextItem() const { return m_item; }
    // Brings the node and all below it in step with the scene.
    virtual void Load() {}
    // Lets the items lead to their nodes, here and below, or no longer.
    virtual void RegisterTags(bool remove) { RegisterTag(remove); }
    virtual uint32_t GetKindTag() const { return TAG_NONE; }

    // The node of that kind that mirrors an item; null when there is none.
    static CNamedNode* Find(const CStoreItem& item, uint32_t tag);

    CDocumentRoot* GetRoot() const { return m_root; }
    CNamedNode* GetParent() const { return m_parent; }
    const CStoreItem& GetItem() const { return m_item; }
    // Made when there is none.
    CStoreItem GetChildHandle(const CTextString& name) const { return m_item.GetChild(name); }
    CBox3 GetExtent() const;
    bool IsNotHidden() const;
    // The number at the end of the item's name: 3 for "page#3".
    int GetNameNumber() const;
    CTextString GetText(const char* key) const;
    void SetText(const char* key, const CTextString& text) const;

    // The next in the list that holds this node.
    CNamedNode* GetNext() const { return m_next; }

    // An attachment with the same id gives way.
    void Attach(std::unique_ptr<CNodeAttachment> attachment);
    CNodeAttachment* FindAttachment(int id) const;
    void Detach(int id) { m_attachments.erase(id); }

    void AddObserver(CNodeObserver* observer) { m_observers.push_back(observer); }
    void RemoveObserver(CNodeObserver* observer) { std::erase(m_observers, observer); }
    void TellItLeaves();

    // Mirrors another item from now on. The old one no longer leads here.
    void PointTo(const CStoreItem& item);

protected:
    void RegisterTag(bool remove);
    // Deletes the children whose items are gone. Items keep those that no child mirrors yet.
    static void ReconcileChildren(CNodeListBase& children, std::vector<CStoreItem>* items);
    // The same, then makes a child for each new item, behind the others, and loads them all.
    template <class Node, class Make>
    static void LoadChildren(CNodeList<Node>& children, std::vector<CStoreItem> items, const Make& make) {
        ReconcileChildren(children, &items);
        for (const CStoreItem& item : items)
            children.Insert(make(item.GetObject()));
        for (Node* child : children)
            child->Load();
    }
    std::vector<CStoreItem> CollectItems(const char* kind) const;
    // The child of an item when it has one, else the none item.
    static CStoreItem FindChild(const CStoreItem& item, const char* name);

private:
    friend class CNodeListBase;

    CDocumentRoot* const m_root;
    CNamedNode* const m_parent;
    CStoreItem m_item;
    CStoreItem m_registered;  // leads here, by the tag
    uint32_t m_tag = TAG_NONE;
    std::map<int, std::unique_ptr<CNodeAttachment>> m_attachments;
    std::vector<CNodeObserver*> m_observers;

    CNodeListBase* m_list = nullptr;
    CNamedNode* m_previous = nullptr;
    CNamedNode* m_next = nullptr;
};
