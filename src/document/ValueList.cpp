/*
 * Reads measured values from the store and shows or hides the elements they belong to.
 * CValueList::Load makes nodes for the stored values and deletes those that did not load, so
 * StoreAll meets complete values.
 */
#include "document/ValueList.h"

CValueNode::CValueNode(CValueList* list, int id) : CNamedNode(list->GetRoot(), id, list) {}

void CValueNode::Load() {
    const CTextString number = GetText(KEY_NUMBER);
    // An absent number rejects the value; a stored 0 is kept.
    if (m_isLoaded || number.IsEmpty())
        return;
    std::vector<CStoreItem> elements;
    FindChild(GetItem(), CHILD_ELEMENTS).CollectItems(KIND_REFERENCE, &elements);
    if (elements.size() != 2)
        return;
    m_value = {number.ToFloat(), elements[0].GetReferenceTarget(), elements[1].GetReferenceTarget()};
    m_isLoaded = true;
}

void CValueNode::Store(bool shown) const {
    // The old marker goes in both cases, so showing twice leaves one marker.
    FindChild(GetItem(), CHILD_MARKER).Delete();
    if (!shown)
        return;
    const CStoreItem marker = GetChildHandle(CHILD_MARKER);
    marker.SetTransient(true);
    for (const CStoreItem& element : {m_value.first, m_value.second})
        element.AddReference(marker, KIND_REFERENCE);
}

void CValueList::Load() {
    LoadChildren(m_children, CollectItems(KIND_VALUE), [this](int id) { return new CValueNode(this, id); });
    for (CNamedNode* child = m_children.GetFirst(); child;) {
        // Read before the delete, after which child can't be asked any more.
        CNamedNode* const next = child->GetNext();
        if (!static_cast<CValueNode*>(child)->IsLoaded())
            delete child;
        child = next;
    }
}

void CValueList::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_children.RegisterTags(remove);
}

void CValueList::StoreAll(bool shown) const {
    for (const CValueNode* child : m_children)
        child->Store(shown);
}
