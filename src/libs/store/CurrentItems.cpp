/*
 * Holds a stack of entered ids and a stack of open walks for each thread. A walk collects its ids
 * once, when it begins, and notes how deep the levels were then; Next hands the ids out one by
 * one, and EndWalk cuts the levels back to that depth. Next and GetWalkCount answer for the
 * innermost walk, so each beginning needs its EndWalk before the outer walk can go on.
 */
#include "libs/store/CurrentItems.h"

CCurrentItems& CCurrentItems::Get() {
    thread_local CCurrentItems items;
    return items;
}

void CCurrentItems::Leave() {
    if (m_levels.size() > (m_walks.empty() ? 0 : m_walks.back().depth))
        m_levels.pop_back();
}

void CCurrentItems::LeaveTo(size_t depth) {
    // Only walks that began deeper are dropped. With depth 2, one that began at 3 ends and one
    // that began at 2 stays open.
    while (!m_walks.empty() && m_walks.back().depth > depth)
        m_walks.pop_back();
    if (m_levels.size() > depth)
        m_levels.resize(depth);
}

void CCurrentItems::BeginWalk(const CTextString& kind) {
    CWalk walk{m_levels.size(), 0, {}};
    if (const CSceneObject* const object = GetObject())
        scene::CollectChildren(*object, kind, &walk.items);
    m_walks.push_back(std::move(walk));
}

void CCurrentItems::BeginContentWalk(const CTextString& kind, const CTextString& name) {
    CWalk walk{m_levels.size(), 0, {}};
    if (const CSceneObject* const object = GetObject()) {
        for (const CSceneObject* const child : object->children)
            if ((kind.IsEmpty() || scene::GetKind(child->name) == kind) && (name.IsEmpty() || child->name == name))
                walk.items.push_back(child->id);
        // A link gives the id of its look. For KIND_LINK the name is not compared, so each link of
        // the object is listed.
        for (const CSceneLink& link : object->links)
            if (kind == KIND_LINK || (kind.IsEmpty() && name.IsEmpty()))
                walk.items.push_back(link.look);
    }
    m_walks.push_back(std::move(walk));
}

bool CCurrentItems::Next(int* id) {
    if (m_walks.empty())
        return false;
    CWalk& walk = m_walks.back();
    // What was deleted since the walk began is left out.
    while (walk.next < walk.items.size()) {
        const int item = walk.items[walk.next++];
        if (scene::Find(item)) {
            *id = item;
            return true;
        }
    }
    return false;
}

int CCurrentItems::GetWalkCount() const {
    return m_walks.empty() ? 0 : static_cast<int>(m_walks.back().items.size());
}

void CCurrentItems::EndWalk() {
    if (m_walks.empty())
        return;
    // What was entered inside the walk ends with it.
    m_levels.resize(std::min(m_levels.size(), m_walks.back().depth));
    m_walks.pop_back();
}

void CCurrentItems::Reset() {
    m_levels.clear();
    m_walks.clear();
}
