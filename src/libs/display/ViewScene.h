// What a view shows of the scene, kept up to date: the flat list, how its cameras show it, which pixels differ from the
// last picture, and what lies under a point.
#pragma once

#include "libs/display/DrawList.h"
#include "libs/display/PickEngine.h"
#include "libs/display/Projection.h"

struct CPixelRect {
    int left = 0, bottom = 0, right = 0, top = 0;
    bool IsEmpty() const { return left >= right || bottom >= top; }
    void Merge(const CPixelRect& other);
};

class CViewScene : CSceneWatcher {
public:
    // The ids of what is shown, and of the item whose camera is the view's.
    CViewScene(int content, int control);
    ~CViewScene() override;
    CViewScene(const CViewScene&) = delete;
    CViewScene& operator=(const CViewScene&) = delete;

    // Pixels of the picture; scale says how many of them are one of the window. modelRect is the part that the model uses,
    // from -1 to 1: left, right, bottom, top.
    void SetSize(int width, int height, float scale);
    void SetModelRect(const float* rect);

    // True when something has changed since the last picture.
    bool IsStale() const { return m_isStale || m_isTurned || !m_changed.empty(); }
    // Brings everything up to date, unless it is frozen.
    void Update();
    void SetFrozen(bool isFrozen) { m_isFrozen = isFrozen; }
    const CDrawList& GetList() const { return m_list; }
    // One for each camera of the list, and one for what lies in front of everything.
    const std::vector<CProjection>& GetProjections() const { return m_projections; }
    // The same for a picture of another size.
    std::vector<CProjection> MakeProjections(int width, int height, float scale) const;

    // True when the last picture was seen or lit in another way, so that all pixels may differ.
    bool IsSeenAnew() const;
    CPixelRect GetChangedPixels() const;
    // Of the single items that were changed since then.
    size_t GetChangedTriangles() const;
    // The picture shows the present state. True when meshes may be gone.
    bool SetShown();

    // Up to date as well.
    const CPickEngine& GetPicks();

private:
    void SceneChanged(const CSceneObject& object, ESceneChange change) override;
    CPixelRect GetPixels(const CDrawItem& item) const;
    CPixelRect Compare() const;
    std::vector<CProjection> MakeProjections(int width, int height, float scale, float* near, float* far) const;

    const int m_content, m_control;
    int m_width = 1, m_height = 1;
    float m_scale = 1;
    float m_modelRect[4] = {-1, 1, -1, 1};

    bool m_isFrozen = false;
    bool m_isStale = true;         // the list has to be made anew
    bool m_isTurned = true;        // only the main camera or the size is another one
    std::vector<int> m_changed;    // objects whose looks, places or meshes are others than in the list
    CDrawList m_list;
    std::vector<CProjection> m_projections, m_shownProjections;
    float m_near = 0, m_far = 0;   // kept while they fit, so that one changed item does not change all pixels

    // What the last picture shows: the list but for the replaced entries, or else the former list.
    bool m_isListShown = false;
    std::vector<std::pair<size_t, CDrawItem>> m_replaced;
    CDrawList m_shown;

    CPickEngine m_picks;
    bool m_arePicksStale = true;
};
