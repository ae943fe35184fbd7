// Questions to the shown scene: what lies at a point, or in a rectangle, of the view that shows an item. Each hit is a
// scene state: the object that was hit and all that lead to it.
#pragma once

#include <map>

#include "libs/display/PickEngine.h"
#include "libs/store/StoreItem.h"

// A value that may be copied and kept; what it tells of items is as they are now.
class CSceneState {
public:
    CSceneState() = default;
    explicit CSceneState(CPickHit hit) : m_hit(std::move(hit)) {}

    bool IsValid() const { return !m_hit.path.empty(); }
    // The object that was hit, and a text of it; the empty one when there is none under the key.
    CStoreItem GetItem() const { return CStoreItem(m_hit.object); }
    CTextString GetText(const CTextString& key) const;

    // From the object that was hit up to the content item of the view, through references.
    const std::vector<int>& GetPath() const { return m_hit.path; }
    int GetPathLength() const { return static_cast<int>(m_hit.path.size()); }
    // What is registered with the objects on the path. Of several under one tag the nearest to the hit counts.
    void CollectTags(std::map<int32_t, intptr_t>* tags) const;
    // From the coordinates of the path's element first to those around the last of count elements.
    CMatrix4 GetTransform(int first, int count) const;

    int GetVertex() const { return m_hit.vertex; }      // nearest point of the mesh; -1 for none
    int GetElement() const { return m_hit.triangle; }   // triangle, or line
    const CVector3& GetPoint() const { return m_hit.point; }  // in the world
    CVector3 GetRawPoint() const;                       // in the coordinates of the object that was hit

private:
    CPickHit m_hit;
};

class CSceneQuery {
public:
    // Only what lies below the scope, or is shown through it, is found.
    explicit CSceneQuery(const CStoreItem& scope) : m_scope(scope) {}

    // Pixels around the point; 0 for faces.
    void SetReach(float reach) { m_filter.reach = reach; }
    void SetKinds(int kinds) { m_filter.kinds = kinds; }
    // View coordinates: -1 to 1, right and up.
    void SetPoint(const CVector3& point);
    // Everything that the rectangle touches, or else everything that sticks out of it.
    void SetRange(const CVector3& start, const CVector3& end, bool sticksOut);
    // Asks the scene. Without it, the first step does.
    void Apply();
    // The next hit, nearest first for a point. False when there is no further one.
    bool GetNext(CSceneState* state);

private:
    const CStoreItem m_scope;
    CPickFilter m_filter;
    CVector3 m_start, m_end;
    bool m_isRange = false, m_sticksOut = false, m_isApplied = false;
    std::vector<CPickHit> m_hits;
    size_t m_next = 0;
};
