/*
 * Joins the stored item of a view with its two lists, for values and placed items, which live
 * inside the node and are loaded and registered along with it.
 */
#include "document/ViewNode.h"

#include "document/PageNode.h"

// The lists get -1 as an id for the time being; Load points them to the children of the view's
// item.
CViewNode::CViewNode(CPageNode* page, int id)
    : CNamedNode(page->GetRoot(), id, page), m_page(page), m_valueList(this, -1), m_itemList(this, -1) {}

CViewNode::CViewNode(CPageNode* page, CViewNode* source, const CTextString& name, int number)
    : CViewNode(page,
                page->GetItem().AddChild(CombineWithKeyText(CTextString(KIND_VIEW) + SEP_NUMBER, number)).GetObject()) {
    if (source)
        GetItem().CopyContentFrom(source->GetItem());
    if (!name.IsEmpty())
        SetText(KEY_NAME, name);
    // Comes last, because the lists can be found only after the content has been copied in.
    Load();
}

void CViewNode::Load() {
    m_valueList.PointTo(FindChild(GetItem(), CHILD_VALUES));
    m_itemList.PointTo(FindChild(GetItem(), CHILD_ITEMS));
    m_valueList.Load();
    m_itemList.Load();
}

void CViewNode::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_valueList.RegisterTags(remove);
    m_itemList.RegisterTags(remove);
}

void CViewNode::SetListed(bool listed) {
    if (!listed)
        TellItLeaves();
    m_itemList.SetListed(listed);
}
