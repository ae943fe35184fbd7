/*
 * Keeps nodes in a doubly linked list whose links lie in the nodes themselves. A node's m_list
 * names its owner, so membership, inserting and removing take constant time.
 */
#include "document/NamedNode.h"

bool CNodeListBase::Contains(const CNamedNode* node) const { return node && node->m_list == this; }

CNamedNode* CNodeListBase::Next(const CNamedNode* node) { return node->m_next; }

bool CNodeListBase::Insert(CNamedNode* node, CNamedNode* before) {
    if (!node || node->m_list)
        return false;
    // A null or foreign before means the end. Inserting B before C in A, C links A to B and B to
    // C.
    if (!Contains(before))
        before = nullptr;
    node->m_list = this;
    node->m_next = before;
    node->m_previous = before ? before->m_previous : m_last;
    (node->m_previous ? node->m_previous->m_next : m_first) = node;
    (before ? before->m_previous : m_last) = node;
    ++m_count;
    return true;
}

bool CNodeListBase::Remove(CNamedNode* node) {
    if (!Contains(node))
        return false;
    (node->m_previous ? node->m_previous->m_next : m_first) = node->m_next;
    (node->m_next ? node->m_next->m_previous : m_last) = node->m_previous;
    // Cleared so that the node can be inserted again, here or elsewhere.
    node->m_list = nullptr;
    node->m_previous = node->m_next = nullptr;
    --m_count;
    return true;
}

void CNodeListBase::DeleteAll() {
    while (m_first)
        delete m_first;  // leaves the list by itself
}

void CNodeListBase::RegisterTags(bool remove) const {
    // The next link is read after the call, so RegisterTags must not take the node itself out of
    // the list.
    for (CNamedNode* node = m_first; node; node = node->m_next)
        node->RegisterTags(remove);
}
