/*
 * Keeps a stack of requested looks for the item and one for each changed element, and a link in
 * the scene for the top of each stack. A request first changes the stack; only if the top is
 * another now, and the object is shown, is the link replaced. Hiding removes the links but keeps
 * the stacks, so showing again can make the links from them.
 */
#include "document/DisplayOverrides.h"

// Asking again moves a key to the top. If A asks and then B, B's look is on top; A withdrawing
// then gives false, while B withdrawing first brings A's look back and gives true.
bool COverrideStack::Update(const void* key, const CStoreItem& look) {
    const CStoreItem before = GetTop();
    std::erase_if(m_entries, [&](const auto& entry) { return entry.first == key; });
    if (look.IsValid())
        m_entries.emplace_back(key, look);
    return !(GetTop() == before);
}

bool CDisplayOverrides::SetOwnOverride(const void* key, const CStoreItem& look) {
    if (!m_own.stack.Update(key, look))
        return false;
    if (m_isShown) {
        m_own.link.Delete();
        m_own.link = m_item.AddLink(GetTop());
    }
    return true;
}

bool CDisplayOverrides::SetElementOverride(const CStoreItem& element, const void* key, const CStoreItem& look) {
    const int id = element.GetObject();
    // Keeps a withdrawal for an unknown element from making an empty entry below.
    if (!look.IsValid() && !m_elements.contains(id))
        return false;
    const bool wasEmpty = m_elements.empty();
    CShown& shown = m_elements[id];
    const bool changed = shown.stack.Update(key, look);
    if (changed && m_isShown) {
        shown.link.Delete();
        shown.link = element.AddLink(shown.stack.GetTop(), GetName());
    }
    // Comes after the link is updated, as the reference shown dies with the entry.
    if (shown.stack.IsEmpty())
        m_elements.erase(id);
    // The item is marked with the first element and unmarked with the last. Going from 1 element
    // to 2 changes nothing here.
    if (m_isShown && wasEmpty != m_elements.empty())
        MarkItem(wasEmpty);
    return changed;
}

bool CDisplayOverrides::SetShown(bool shown) {
    if (shown == m_isShown)
        return false;
    m_isShown = shown;
    const auto change = [&](CShown& each, const CStoreItem& item, const CTextString& name) {
        each.link.Delete();
        each.link = shown ? item.AddLink(each.stack.GetTop(), name) : CStoreHandle();
    };
    change(m_own, m_item, CTextString());
    for (auto& [id, element] : m_elements)
        change(element, CStoreItem(id), GetName());
    if (!m_elements.empty())
        MarkItem(shown);
    return !m_own.stack.IsEmpty() || !m_elements.empty();
}

// The name in the item's set matches the one that the element links carry. The scene is notified
// after the set has changed.
void CDisplayOverrides::MarkItem(bool marked) const {
    CSceneObject* const object = scene::Find(m_item.GetObject());
    if (!object)
        return;
    if (marked)
        object->GetMore().names.insert(GetName());
    else
        object->GetMore().names.erase(GetName());
    scene::Notify(*object, ESceneChange::Look);
}
