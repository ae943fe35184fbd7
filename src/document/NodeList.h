// The children of a node, in their order, owned. Each knows its neighbours, so it leaves and returns without a search,
// however many there are. A node is in one list at most, and leaves it when it is deleted.
#pragma once

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

class CNamedNode;

class CNodeListBase {
public:
    CNodeListBase() = default;
    ~CNodeListBase() { DeleteAll(); }
    CNodeListBase(const CNodeListBase&) = delete;
    CNodeListBase& operator=(const CNodeListBase&) = delete;

    int GetCount() const { return m_count; }
    bool IsEmpty() const { return !m_first; }
    bool Contains(const CNamedNode* node) const;

    // At the end, unless before is one of the list. False when the node is in a list already.
    bool Insert(CNamedNode* node, CNamedNode* before = nullptr);
    // Takes the node out without deleting it. False when it is not in the list.
    bool Remove(CNamedNode* node);
    void DeleteAll();
    void RegisterTags(bool remove) const;  // of each, and of all below them

protected:
    friend class CNamedNode;
    static CNamedNode* Next(const CNamedNode* node);

    CNamedNode* m_first = nullptr;
    CNamedNode* m_last = nullptr;
    int m_count = 0;
};

template <class Node>
class CNodeList : public CNodeListBase {
public:
    class iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = Node*;
        using difference_type = std::ptrdiff_t;
        using pointer = Node* const*;
        using reference = Node*;

        explicit iterator(CNamedNode* at) : m_at(at) {}
        Node* operator*() const { return static_cast<Node*>(m_at); }
        iterator& operator++() { return m_at = Next(m_at), *this; }
        iterator operator++(int) { return iterator(std::exchange(m_at, Next(m_at))); }
        bool operator==(const iterator& other) const = default;

    private:
        CNamedNode* m_at;
    };
    iterator begin() const { return iterator(m_first); }
    iterator end() const { return iterator(nullptr); }

    Node* GetFirst() const { return static_cast<Node*>(m_first); }
    Node* GetLast() const { return static_cast<Node*>(m_last); }
    // Equal ones stay in their order.
    template <class Less>
    void Sort(const Less& less) {
        std::vector<Node*> nodes(begin(), end());
        if (std::is_sorted(nodes.begin(), nodes.end(), less))
            return;
        std::stable_sort(nodes.begin(), nodes.end(), less);
        for (Node* node : nodes) {
            Remove(node);
            Insert(node);
        }
    }
    Node* FindById(int id) const {
        for (Node* node : *this)
            if (node->GetItem().GetObject() == id)
                return node;
        return nullptr;
    }
};
