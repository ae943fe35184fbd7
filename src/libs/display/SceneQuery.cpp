/*
 * Keeps a question as plain values and asks the view only on the first GetNext, or on Apply;
 * setting a new point or range clears m_isApplied, so that the next step asks again. The hits are
 * then handed out one by one through m_next. A state holds object ids, which are looked up anew at
 * each call.
 */
#include "libs/display/SceneQuery.h"

#include "libs/display/StoreViewBase.h"

CTextString CSceneState::GetText(const CTextString& key) const {
    CAttributeSet texts;
    GetItem().GetAttributes(&texts);
    return texts.GetText(key);
}

void CSceneState::CollectTags(std::map<int32_t, intptr_t>* tags) const {
    // The path begins at the hit, and emplace keeps what is there already, so the nearest value
    // stays.
    for (const int id : m_hit.path)
        if (const CSceneObject* object = scene::Find(id); object && object->more)
            for (const auto& [tag, value] : object->more->tags)
                tags->emplace(static_cast<int32_t>(tag), value);
}

CMatrix4 CSceneState::GetTransform(int first, int count) const {
    CMatrix4 matrix;
    // Cut to the path: with four elements, first 2 and count 5 take the elements 2 and 3.
    for (int index = std::max(first, 0); index < first + count && index < GetPathLength(); ++index)
        if (const CSceneObject* object = scene::Find(m_hit.path[index]); object && object->matrix)
            matrix = matrix * *object->matrix;
    return matrix;
}

CVector3 CSceneState::GetRawPoint() const {
    return GetTransform(0, GetPathLength()).GetInverse().TransformPoint(m_hit.point);
}

void CSceneQuery::SetPoint(const CVector3& point) {
    m_start = point;
    m_isRange = m_isApplied = false;
}

void CSceneQuery::SetRange(const CVector3& start, const CVector3& end, bool sticksOut) {
    m_start = start;
    m_end = end;
    m_sticksOut = sticksOut;
    m_isRange = true;
    m_isApplied = false;
}

void CSceneQuery::Apply() {
    m_isApplied = true;
    m_hits.clear();
    m_next = 0;
    CStoreViewBase* view = CStoreViewBase::Find(m_scope.GetObject());
    if (!view)
        view = CStoreViewBase::GetActive();
    // The hits stay empty then, and GetNext answers false.
    if (!view || !m_scope.IsValid())
        return;
    m_filter.scope = m_scope.GetObject();
    if (m_isRange)
        view->PickRect(m_start.x, m_start.y, m_end.x, m_end.y, m_sticksOut, m_filter, &m_hits);
    else
        view->PickPoint(m_start.x, m_start.y, m_filter, &m_hits);
}

bool CSceneQuery::GetNext(CSceneState* state) {
    if (!m_isApplied)
        Apply();
    if (m_next == m_hits.size())
        return false;
    *state = CSceneState(m_hits[m_next++]);
    return true;
}
