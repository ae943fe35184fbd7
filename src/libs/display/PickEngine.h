// What lies under a point or in a rectangle of a view. Answers from the list that the view draws, so that what is not
// drawn is never hit.
#pragma once

#include <vector>

#include "libs/display/BoxTree.h"
#include "libs/display/DrawList.h"
#include "libs/display/Projection.h"

struct CPickHit {
    int object = -1;         // the one that holds the geometry
    int vertex = -1;         // index of the nearest point of its mesh
    int triangle = -1;       // that was hit, or the pair of a line
    CVector3 point;          // in the world
    float distance = 0;      // from the eye
    std::vector<int> path;   // from the object up to the content item
};

struct CPickFilter {
    enum EKinds { faces = 1, lines = 2, points = 4, sprites = 8, all = 15 };
    int kinds = all;
    int scope = -1;      // only what lies below this item, or shown through it
    float reach = 0;     // pixels, for lines and points
    bool isNearestOnly = false;
};

class CPickEngine {
public:
    // Both must outlive the use. scale: pixels of the picture for one of the window. Cheap when the boxes are those of the last time.
    void SetScene(const CDrawList& list, const std::vector<CProjection>& projections, float scale);

    // Pixels from the lower left corner. All hits, nearest first; what is in front of everything comes before the rest.
    void HitPoint(float x, float y, const CPickFilter& filter, std::vector<CPickHit>* hits) const;
    // Everything that the rectangle touches; or else everything that sticks out of it. Hidden behind other things
    // counts too.
    void HitRect(float left, float bottom, float right, float top, bool sticksOut, const CPickFilter& filter,
                 std::vector<CPickHit>* hits) const;

private:
    const CProjection& GetProjection(const CDrawItem& item) const {
        return item.layer == EDrawLayer::over ? m_projections->back() : (*m_projections)[item.camera];
    }
    bool IsWanted(const CDrawItem& item, const CPickFilter& filter) const;
    bool HitMesh(const CDrawItem& item, const float* origin, const float* direction, float from, float to,
                 CPickHit* hit) const;
    bool HitThin(const CDrawItem& item, float x, float y, float reach, CPickHit* hit) const;
    bool MeetsRect(const CDrawItem& item, const float* rect, bool sticksOut) const;
    void Finish(const CDrawItem& item, CPickHit* hit) const;

    const CDrawList* m_list = nullptr;
    const std::vector<CProjection>* m_projections = nullptr;
    float m_scale = 1;
    std::vector<CTreeBox> m_boxes;
    CBoxTree m_tree;                   // of the items that the first camera shows
    std::vector<uint32_t> m_inTree, m_others;
};
