/*
 * Ties a node to its scene item in both directions: the node holds the item, and the item's tag
 * registry holds the node's address. RegisterTag keeps that address on one item at a time, PointTo
 * moves it along, and the destructor takes it back. Reconciling compares the children with the
 * scene by object id, so nodes whose items still exist survive a reload.
 */
#include "document/NamedNode.h"

#include <atomic>
#include <unordered_set>

int CNodeAttachment::NewId() {
    static std::atomic<int> next{1};
    return next++;
}

CNamedNode::~CNamedNode() {
    // Observers hear first, while the item and the list links still stand. The derived parts are
    // already destroyed here, so an observer told at this point can use the base alone.
    TellItLeaves();
    RegisterTag(true);
    if (m_list)
        m_list->Remove(this);
}

void CNamedNode::TellItLeaves() {
    while (!m_observers.empty()) {
        CNodeObserver* const observer = m_observers.back();
        // Taken out before the call, so the observer may add or remove observers meanwhile without
        // upsetting the loop.
        m_observers.pop_back();
        observer->NodeLeaves(this);
    }
}

CNamedNode* CNamedNode::Find(const CStoreItem& item, uint32_t tag) {
    CTaggedRegistry tags;
    item.GetTaggedRegistry(&tags);
    return reinterpret_cast<CNamedNode*>(tags.Get(tag));
}

void CNamedNode::RegisterTag(bool remove) {
    // The address must leave the old item before the node goes or mirrors another, or Find would
    // return a stale pointer there.
    if (m_registered.GetObject() != -1 && (remove || !(m_registered == m_item))) {
        CTaggedRegistry tags;
        m_registered.GetTaggedRegistry(&tags);
        if (tags.Get(m_tag) == reinterpret_cast<intptr_t>(this))  // another may have taken the place
            tags.Remove(m_tag);
        m_registered = CStoreItem();
    }
    if (remove || !m_item.IsValid() || GetKindTag() == TAG_NONE)
        return;
    // Remembered because removal also runs from the base destructor, where GetKindTag no longer
    // reaches the derived class and gives TAG_NONE.
    m_tag = GetKindTag();
    CTaggedRegistry tags;
    m_item.GetTaggedRegistry(&tags);
    tags.Set(m_tag, reinterpret_cast<intptr_t>(this));
    m_registered = m_item;
}

void CNamedNode::PointTo(const CStoreItem& item) {
    if (item == m_item)
        return;
    // A node that was not registered stays so. With an invalid new item the old entry is just
    // removed.
    const bool wasRegistered = m_registered.GetObject() != -1;
    m_item.Designate(item);
    if (wasRegistered)
        RegisterTag(!item.IsValid());
}

CBox3 CNamedNode::GetExtent() const {
    CBox3 box;
    m_item.GetBox(&box);
    return box;
}

bool CNamedNode::IsNotHidden() const {
    CDisplayState state;
    m_item.GetDisplayState(&state);
    CTextString text;
    return !state.Get(&text) || text != STATE_HIDDEN;
}

int CNamedNode::GetNameNumber() const {
    const CTextString name = m_item.GetName();
    return name.Mid(name.FindReverse(SEP_NUMBER) + 1).ToInt();
}

CTextString CNamedNode::GetText(const char* key) const {
    CAttributeSet texts;
    m_item.GetAttributes(&texts);
    return texts.GetText(key);
}

void CNamedNode::SetText(const char* key, const CTextString& text) const {
    CAttributeSet texts;
    m_item.GetAttributes(&texts);
    texts.SetValue(key, text);
}

void CNamedNode::Attach(std::unique_ptr<CNodeAttachment> attachment) {
    // The pointer is moved by the assignment, after GetId was read. Assigning also deletes an
    // older attachment with this id.
    if (attachment)
        m_attachments[attachment->GetId()] = std::move(attachment);
}

CNodeAttachment* CNamedNode::FindAttachment(int id) const {
    const auto found = m_attachments.find(id);
    return found == m_attachments.end() ? nullptr : found->second.get();
}

// With children 4 and 7 and items 7 and 9, child 4 is deleted, 7 stays, and items is left with 9
// for the caller to build.
void CNamedNode::ReconcileChildren(CNodeListBase& children, std::vector<CStoreItem>* items) {
    std::unordered_set<int> there, mirrored;
    for (const CStoreItem& item : *items)
        there.insert(item.GetObject());
    for (CNamedNode* child = children.m_first; child;) {
        // Read before the delete, which frees the child and its link.
        CNamedNode* const next = child->m_next;
        mirrored.insert(child->m_item.GetObject());
        if (!there.contains(child->m_item.GetObject()))
            delete child;
        child = next;
    }
    std::erase_if(*items, [&](const CStoreItem& item) { return mirrored.contains(item.GetObject()); });
}

std::vector<CStoreItem> CNamedNode::CollectItems(const char* kind) const {
    std::vector<CStoreItem> items;
    m_item.CollectItems(kind, &items);
    return items;
}

CStoreItem CNamedNode::FindChild(const CStoreItem& item, const char* name) {
    // GetChild makes a missing child, so asking first keeps a mere lookup from changing the scene.
    return item.HasChild(name) ? item.GetChild(name) : CStoreItem();
}
