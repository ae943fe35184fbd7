/*
 * Ties the stored item of a page to the views below it and works out the area that the page takes
 * up. A page is made around an item that exists or by adding a hidden one to the branch; Load
 * builds the view nodes from the stored children. The layout is computed when first asked for and
 * kept in the node until Load or WriteSize drops it.
 */
#include "document/PageNode.h"

#include "document/ModeTwoBranch.h"
#include "platform/kernel/Format.h"

CPageNode::CPageNode(CModeTwoBranch* branch, int id) : CNamedNode(branch->GetRoot(), id, branch), m_branch(branch) {}

CPageNode::CPageNode(CModeTwoBranch* branch, const CTextString& name, int number)
    : CPageNode(branch,
                branch->GetItem().AddChild(CombineWithKeyText(CTextString(KIND_PAGE) + SEP_NUMBER, number)).GetObject()) {
    SetText(KEY_NAME, name);
    SetText(KEY_ORDER, CIntText(number));
    CDisplayState state;
    GetItem().GetDisplayState(&state);
    state.Set(STATE_HIDDEN);
}

void CPageNode::Load() {
    // Zero marks the layout as unknown, so the next GetLayout works it out anew.
    m_width = m_height = 0;
    LoadChildren(m_views, CollectItems(KIND_VIEW), [this](int id) { return new CViewNode(this, id); });
}

void CPageNode::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_views.RegisterTags(remove);
}

bool CPageNode::IsCurrent() const { return m_branch->GetActiveModeTwoItem() == this; }

void CPageNode::SetSwitch(const char* key, bool isGiven, const char* text) const {
    CAttributeSet texts;
    GetItem().GetAttributes(&texts);
    // A default is stored by leaving the key out: turning the first switch off removes its key,
    // and so does turning the second one on.
    isGiven ? texts.SetValue(key, text) : texts.Remove(key);
}

void CPageNode::ReadSize(float* width, float* height) const {
    *width = GetText(KEY_WIDTH).ToFloat();
    *height = GetText(KEY_HEIGHT).ToFloat();
}

void CPageNode::WriteSize(float width, float height) {
    SetText(KEY_WIDTH, NumberToText(width).c_str());
    SetText(KEY_HEIGHT, NumberToText(height).c_str());
    m_width = m_height = 0;
}

void CPageNode::GetLayout(float* x, float* y, float* width, float* height) {
    if (m_width == 0 || m_height == 0) {
        ReadSize(&m_width, &m_height);
        m_x = m_y = 0;
        // One missing side is enough to take the whole box: with a width of 200 and a height of 0,
        // the 200 is replaced as well, unless the box is empty.
        if (const CBox3 box = ComputeExtent(); (m_width == 0 || m_height == 0) && !box.IsEmpty()) {
            m_x = box.GetLow().x;
            m_y = box.GetLow().y;
            m_width = box.GetWidth();
            m_height = box.GetHeight();
        }
    }
    *x = m_x;
    *y = m_y;
    *width = m_width;
    *height = m_height;
}

CBox3 CPageNode::ComputeExtent() const {
    CBox3 box;
    for (const CViewNode* view : m_views)
        box.Merge(view->GetExtent());
    return box;
}

CViewNode* CPageNode::AddView(CViewNode* source, const CTextString& name) {
    int number = 1;
    // Counts past the highest number in use and leaves gaps alone: views 1 and 3 make the new one
    // 4, and an empty page begins with 1.
    for (const CViewNode* view : m_views)
        number = std::max(number, view->GetNameNumber() + 1);
    auto* const view = new CViewNode(this, source, name, number);
    m_views.Insert(view);
    view->RegisterTags(false);
    return view;
}

void CPageNode::CollectInstances(std::set<CInstanceNode*>* out) const {
    for (const CViewNode* view : m_views)
        view->CollectInstances(out);
}

bool CPageNode::AddChild(CViewNode* view, CNamedNode* before) {
    if (!m_views.Insert(view, before))
        return false;
    view->SetListed(true);
    return true;
}

bool CPageNode::RemoveChild(CViewNode* view) {
    if (!m_views.Remove(view))
        return false;
    view->SetListed(false);
    return true;
}
