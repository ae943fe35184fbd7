/*
 * Builds the tools that put a camera movement on the left button. The common base registers one
 * controller for the middle button, wheel and keys, and the pan, rotate and zoom tools add a
 * second one with a fixed mode, so each button keeps its own drag state. The box tool is its own
 * drag listener: it shows a rectangle while dragging and computes a camera from it at the end.
 */
#include "view/CameraTools.h"

#include <algorithm>
#include <cmath>

#include "view/ViewObject.h"
#include "view/ViewState.h"

namespace {
// Cursors of the resource library.
constexpr unsigned kPanCursor = 0x136, kRotateCursor = 0x137, kBoxCursor = 0x138, kZoomCursor = 0x139;
}  // namespace

CCameraTool::CCameraTool(CViewObject* view, unsigned cursor) : CViewTool(view, cursor), m_controller(view) {
    AddDragListener(BUTTON_MIDDLE, &m_controller);
    AddKeyListener(&m_controller);
    AddWheelListener(&m_controller);
}

CCameraTool::~CCameraTool() {
    CancelDrags();
}

CPanTool::CPanTool(CViewObject* view) : CCameraTool(view, kPanCursor), m_drag(view, CCameraController::Pan) {
    AddDragListener(BUTTON_LEFT, &m_drag);
}

CRotateTool::CRotateTool(CViewObject* view) : CCameraTool(view, kRotateCursor), m_drag(view, CCameraController::Rotate) {
    AddDragListener(BUTTON_LEFT, &m_drag);
}

CZoomTool::CZoomTool(CViewObject* view) : CCameraTool(view, kZoomCursor), m_drag(view, CCameraController::Zoom) {
    AddDragListener(BUTTON_LEFT, &m_drag);
}

CBoxZoomTool::CBoxZoomTool(CViewObject* view) : CCameraTool(view, kBoxCursor) {
    AddDragListener(BUTTON_LEFT, this);
}

bool CBoxZoomTool::BeginDrag(const CInteractionEvent& press) {
    m_start = press.m_pixel;
    return true;
}

void CBoxZoomTool::Drag(const CInteractionEvent& event) {
    m_view->GetViewState()->ShowRubberRect(m_start, event.m_pixel);
}

bool CBoxZoomTool::MayCancel() {
    m_view->GetViewState()->HideRubberRect();
    return true;
}

void CBoxZoomTool::EndDrag(const CInteractionEvent& event) {
    CViewState* const view = m_view->GetViewState();
    // Comes before the checks, so a box that leads nowhere also disappears from the window.
    view->HideRubberRect();
    const POINT end = event.m_pixel;
    // A box without width or height would ask for a view of no extent.
    if (end.x == m_start.x || end.y == m_start.y)
        return;
    const CVector3 a = view->GetViewPoint(m_start), b = view->GetViewPoint(end);
    std::vector<CPickHit> hits;
    view->PickRect(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y), false, {}, &hits);
    CViewCamera camera;
    if (hits.empty() || !view->GetCamera(&camera))
        return;
    // What is nearest in the middle of the box tells how far to go.
    const POINT middle{(m_start.x + end.x) / 2, (m_start.y + end.y) / 2};
    const std::vector<CPickHit> under = view->GetHits(middle);
    // If nothing lies under the middle, as when the box surrounds a hole, the first hit of the
    // whole box gives the depth.
    const CVector3 depth = under.empty() ? hits.front().point : under.front().point;
    const CVector3 target = view->GetPointAtDepth(middle, depth);
    const CVector3 first = view->GetPointAtDepth(m_start, depth), last = view->GetPointAtDepth(end, depth);
    const CVector3 corner = view->GetPointAtDepth({end.x, m_start.y}, depth);
    // The corner shares its column with the end and its row with the start, so the two distances
    // are the box's sides in world units at that depth.
    const float width = first.GetDistance(corner), height = corner.GetDistance(last);
    if (!view->IsExtentAllowed(width) || !view->IsExtentAllowed(height))
        return;
    const CVector3 back = (camera.eye - camera.target).GetNormalized();
    // The opening of the camera stays.
    const float opening = camera.eye.GetDistance(camera.target) / std::max(camera.width, camera.height);
    camera.target = target;
    camera.width = width;
    camera.height = height;
    // The lower bound keeps the eye off the target, without which the camera would have no
    // direction.
    camera.eye = target + back * std::max(opening * std::max(width, height), 1e-6f);
    view->MoveTo(camera);
}
