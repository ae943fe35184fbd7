// Draws a flat list into the bound framebuffer: background, then layer by layer, solid things first, transparent ones
// afterwards from back to front, and insets at the end.
#pragma once

#include <functional>
#include <vector>

#include "libs/display/DrawList.h"
#include "libs/display/Projection.h"
#include "libs/display/RenderRequest.h"

struct CGlShare;
struct CDrawStatistics;
struct CMeshPlace;

struct CPaintOrder {
    int width = 0, height = 0;
    int rect[4] = {0, 0, 0, 0};  // left, bottom, right, top: only these pixels are drawn
    float gradient[6] = {};      // top, bottom
    std::shared_ptr<CStoreImage> background;  // in place of the gradient
    int pictureWidth = 0, pictureHeight = 0, firstColumn = 0, firstRow = 0;  // where this is a tile of a larger picture
    size_t budget = 0;           // triangles; 0 for all
    int smallest = 1;            // items below so many pixels are left out while there is a budget
    bool isSmooth = false;       // the framebuffer has several samples a pixel
    float pixelScale = 1;        // of line widths, for pictures with more pixels than the screen has
    std::function<bool()> isStopped;
    CRenderModeBase* mode = nullptr;
    CRenderRequest request;
};

class CScenePainter {
public:
    explicit CScenePainter(CGlShare& share) : m_share(share) {}

    // One projection for each camera of the list, and one for the layer in front of everything.
    // False when it was stopped.
    bool Paint(const CDrawList& list, const std::vector<CProjection>& projections, const CPaintOrder& order,
               CDrawStatistics* statistics);
    // What the render mode is asked about.
    const CDrawnObject* GetDrawnObject() const { return m_drawn.path ? &m_drawn : nullptr; }

private:
    enum class EDetail : uint8_t { full, coarse, box, nothing };

    void PaintBackground(const CPaintOrder& order);
    void SetLights(const CDrawList& list, const CProjection& projection);
    void ChooseDetail(const CDrawList& list, const CProjection& projection, const CPaintOrder& order);
    bool PaintItem(const CDrawItem& item, EDetail detail, const CProjection& projection);
    bool PaintMesh(const CDrawItem& item, const CMeshPointer& mesh, const CProjection& projection);
    bool PaintPart(const CDrawItem& item, const CMeshPointer& mesh, const CMeshPlace& place,
                   const CProjection& projection);
    void PaintLines(const CDrawItem& item, const CMeshPointer& lines, const float* colour,
                    const CProjection& projection);
    void PaintSprite(const CDrawItem& item, const CProjection& projection);
    bool PaintThroughMode(const CDrawList& list, const CDrawItem& item, EDetail detail, const CProjection& projection);
    void PaintBoxes(const CDrawList& list, const std::vector<CProjection>& projections);
    bool IsStopped() const { return m_order->isStopped && m_order->isStopped(); }
    void Use(int kind, const CProjection& projection);

    CGlShare& m_share;
    const CPaintOrder* m_order = nullptr;
    CDrawStatistics* m_statistics = nullptr;
    CDrawnObject m_drawn;
    std::vector<int> m_path;
    std::vector<EDetail> m_details;
    std::vector<uint32_t> m_boxes;  // those items that are drawn as boxes, from front to back
    struct CRect {
        float at[4];
        bool isInside;
    };
    std::vector<CRect> m_rects;  // the pixels of each item
    const CProjection* m_projection = nullptr;
    int m_program = -1;
    int m_calls = 0;
    int m_lightCount = -1;  // -1: the plain look has its own
    unsigned m_vertices = 0, m_indices = 0;
};
