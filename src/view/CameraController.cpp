/*
 * Turns pointer, wheel and arrow key events into camera changes. A drag records its starting state
 * in BeginDrag, goes through Drag to one of the step methods and ends in MayCancel, which EndDrag
 * calls too. Drag steps and the wheel put the new camera straight into an item record command,
 * while the arrow keys fill a command and let the thread's command processor run it. Drags, wheel
 * turns and arrow steps first stop the animation players, since both would move the same camera.
 */
#include "view/CameraController.h"

#include <cmath>

#include "core/Command.h"
#include "core/ViewerModule.h"
#include "document/ItemRecordCommand.h"
#include "view/CameraMath.h"
#include "view/ViewObject.h"
#include "view/ViewState.h"
#include "view/ViewToolStack.h"

namespace {
constexpr float kWheelFactor = 0.9f, kMostZoom = 0.95f;
constexpr float kKeyTurn = 0.2617994f, kKeyTurnLarge = 1.57079633f;  // 15 and 90 degrees
constexpr float kKeyPan = 0.1f;                                      // of the view
}  // namespace

bool CCameraController::BeginDrag(const CInteractionEvent& press) {
    CViewState* const view = m_view->GetViewState();
    view->StopAnimationPlayers();
    view->SetInteractionMode(true);
    m_startView = m_lastView = press.GetViewPoint();
    m_startWorld = press.GetWorldPoint();
    view->GetCamera(&m_startCamera);
    const bool isSheet = view->GetDocumentLocked()->GetKind() == DOC_KIND_PAGES;
    m_mode = m_chosen;
    // Documents of pages do not turn here: a free choice gives pan or, with Shift, zoom, and a
    // fixed Rotate becomes Pan. Elsewhere Ctrl is asked before Shift, so both together pan.
    if (m_chosen == Choose)
        m_mode = isSheet ? (press.m_flags & FLAG_SHIFT ? Zoom : Pan) : press.m_flags & FLAG_CTRL ? Pan : press.m_flags & FLAG_SHIFT ? Zoom : Rotate;
    else if (isSheet && m_chosen == Rotate)
        m_mode = Pan;
    return true;
}

void CCameraController::Drag(const CInteractionEvent& event) {
    if (m_mode == Rotate)
        RotateStep(event);
    else if (m_mode == Pan)
        PanStep(event);
    else if (m_mode == Zoom)
        ZoomStep(event);
}

void CCameraController::RotateStep(const CInteractionEvent& event) {
    const CVector3 point = event.GetViewPoint();
    const CVector3 turn = TrackballTurn(TrackballPoint(m_lastView), TrackballPoint(point), (point - m_lastView).Length());
    m_lastView = point;
    // The model follows the pointer, so the camera goes the other way.
    if (turn.Length() > 0)
        CItemRecordCommand(m_view->GetViewState()).RotateView(-turn.y, -turn.x, -turn.z, true);
}

void CCameraController::PanStep(const CInteractionEvent& event) {
    CViewState* const view = m_view->GetViewState();
    // Asked again at every step, with the camera as it now stands. If the grabbed point is at x =
    // 5 and the pointer is over x = 7, eye and target both move by -2, which brings the point back
    // under the pointer.
    const CVector3 offset = view->GetPointAtDepth(event.m_pixel, m_startWorld) - m_startWorld;
    CItemRecordCommand command(view);
    command.SetEye(command.GetRecord().GetEye() - offset, false);
    command.SetTarget(command.GetRecord().GetTarget() - offset, true);
}

void CCameraController::ZoomStep(const CInteractionEvent& event) {
    const float way = event.GetViewPoint().y - m_startView.y;
    // The way counts from the press and scales the camera of the press, so steps do not add up: a
    // way of 0.5 halves the width. The limit keeps the factor at 0.05 or more, as zero or less
    // would collapse or flip the view.
    if (way > kMostZoom)
        return;
    const CViewCamera camera = ZoomAbout(m_startCamera, m_startCamera.target, 1 - way);
    if (m_view->GetViewState()->IsExtentAllowed(camera.width))
        CItemRecordCommand(m_view->GetViewState()).SetCamera(camera, true);
}

bool CCameraController::MayCancel() {
    // A second call finds None and leaves the interaction mode alone.
    if (m_mode != None)
        m_view->GetViewState()->SetInteractionMode(false);
    m_mode = None;
    return true;
}

bool CCameraController::OnWheel(const CInteractionEvent& event) {
    CViewState* const view = m_view->GetViewState();
    CInteractionMode* const tool = m_view->GetViewToolStack().GetActiveTool();
    if (tool->IsDismissable())
        tool->BeforeDismiss();
    view->StopAnimationPlayers();
    CViewCamera camera;
    if (!view->GetCamera(&camera))
        return true;
    // Towards the person comes nearer. Back again, the same point stands still, so the old view returns.
    const CViewCamera next = ZoomAbout(camera, event.GetWorldPoint(), event.m_wheelDelta < 0 ? kWheelFactor : 1 / kWheelFactor);
    if (view->IsExtentAllowed(next.width))
        CItemRecordCommand(view).SetCamera(next, true);
    if (tool->IsDismissable())
        m_view->GetViewToolStack().PopAllTools(true);
    return true;
}

bool CCameraController::OnKeyDown(const CInteractionEvent& event) {
    if (event.m_keyCode < 0x25 || event.m_keyCode > 0x28)
        return false;
    const bool shift = event.m_flags & FLAG_SHIFT, ctrl = event.m_flags & FLAG_CTRL;
    if (shift && ctrl)
        return true;
    // Left, up, right, down.
    const UINT key = event.m_keyCode - 0x25;
    // The right arrow, 0x27, gives key 2 and direction (1, 0, 0); with Ctrl and a width of 50 the
    // view is offset by -5. The width also sets the step for up and down.
    const CVector3 direction(key == 0 ? -1.0f : key == 2 ? 1.0f : 0.0f, key == 1 ? 1.0f : key == 3 ? -1.0f : 0.0f, 0);
    CViewState* const view = m_view->GetViewState();
    view->StopAnimationPlayers();
    CItemRecordCommand command(view);
    if (ctrl) {
        const float step = command.GetRecord().GetWidth() * kKeyPan;
        command.OffsetView(-direction.x * step, -direction.y * step, false);
    } else if (view->GetDocumentLocked()->GetKind() != DOC_KIND_PAGES) {
        const float step = shift ? kKeyTurnLarge : kKeyTurn;
        command.RotateView(-direction.x * step, direction.y * step, 0, false);
    }
    GetCommandProcessor(GetCurrentThreadId())->Execute(&command);
    return true;
}
