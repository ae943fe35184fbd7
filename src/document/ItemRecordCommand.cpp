/*
 * Gathers camera changes for a view in a record of its own and writes them to the view's control
 * item together. Each setter alters the record, and Change marks what was touched and runs Execute
 * at once if asked; otherwise the marks add up until the command is run. Execute writes the
 * camera, clears the marks and then tells the listeners.
 */
#include "document/ItemRecordCommand.h"

#include "core/EventHub.h"
#include "core/ModelViewHost.h"
#include "libs/store/StoreItem.h"

CItemRecordCommand::CItemRecordCommand(CModelViewHost* view)
    : CCommand(view->GetDocumentHolder()), m_view(view), m_record(view->GetControlItemId()) {}

void CItemRecordCommand::SetEye(const CVector3& eye, bool execute) {
    m_record.SetEye(eye);
    Change(Eye, execute);
}

void CItemRecordCommand::SetTarget(const CVector3& target, bool execute) {
    m_record.SetTarget(target);
    Change(Target, execute);
}

void CItemRecordCommand::SetUp(const CVector3& up, bool execute) {
    m_record.SetUp(up);
    Change(Up, execute);
}

void CItemRecordCommand::SetExtents(float width, float height, bool execute) {
    m_record.SetExtents(width, height);
    Change(Extents, execute);
}

void CItemRecordCommand::SetProjection(const CTextString& projection, bool execute) {
    m_record.SetProjection(projection);
    Change(Projection, execute);
}

void CItemRecordCommand::SetCamera(const CViewCamera& camera, bool execute) {
    m_record.SetCamera(camera);
    Change(Eye | Target | Up | Extents | Projection, execute);
}

void CItemRecordCommand::RotateView(float aboutUp, float aboutRight, float roll, bool execute) {
    // The offset from target to eye serves as the axis that points back at the viewer. With up
    // (0,1,0) and back (0,0,5), right becomes (1,0,0) and the recomputed up (0,1,0), at a right
    // angle to both even if the stored up was tilted.
    const CVector3 back = m_record.GetEyeOffset();
    const CVector3 right = m_record.GetUp().GetCross(back).GetNormalized(), up = back.GetCross(right).GetNormalized();
    const CMatrix4 turn = CMatrix4::FromRotation(up, aboutUp) * CMatrix4::FromRotation(right, aboutRight) *
                          CMatrix4::FromRotation(back, roll);
    // The target stays as the pivot. Up takes the same turn as the eye, so the two keep their
    // angle to each other.
    m_record.SetEye(m_record.GetTarget() + turn.TransformDirection(back));
    m_record.SetUp(turn.TransformDirection(up));
    Change(Eye | Up, execute);
}

void CItemRecordCommand::OffsetView(float right, float up, bool execute) {
    const CVector3 back = m_record.GetEyeOffset();
    const CVector3 x = m_record.GetUp().GetCross(back).GetNormalized(), y = back.GetCross(x).GetNormalized();
    const CVector3 offset = x * right + y * up;
    // Eye and target move by the same offset, which keeps the viewing direction and distance.
    m_record.SetEye(m_record.GetEye() + offset);
    m_record.SetTarget(m_record.GetTarget() + offset);
    Change(Eye | Target, execute);
}

void CItemRecordCommand::Execute() {
    // An invalid record keeps its marks, so a later change that makes it valid sends the earlier
    // ones too.
    if (!m_changes || !m_record.IsValid())
        return;
    CCameraAccess access;
    CStoreItem(m_view->GetControlItemId()).GetCameraAccess(&access);
    // Writes the whole camera; the marks decide just whether to write and which reasons are sent.
    access.Set(m_record.GetCamera());
    // Reasons: 2 for eye, target and up, 8 for the extents.
    const int reasons = (m_changes & (Eye | Target | Up | Projection) ? 2 : 0) | (m_changes & Extents ? 8 : 0);
    // Cleared before sending, so a listener that runs this command again finds nothing to do. Eye
    // | Up has given reason 2, Eye | Extents gives 2 | 8 = 10.
    m_changes = 0;
    CEventSender sender;
    sender.Send(EVT_VIEW_CHANGED, reasons);
    sender.Send(EVT_CAMERA_MOVED, reinterpret_cast<intptr_t>(m_view->GetDocumentHolder()));
}
