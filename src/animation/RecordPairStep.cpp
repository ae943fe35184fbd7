/*
 * Blends one camera into another and writes the result through the item's camera access. Begin
 * chooses the way once for the whole step; Apply then either moves the eye in a straight line or
 * rebuilds it from interpolated axes. ApplyEnd shows the end camera itself, free of rounding.
 */
#include "animation/RecordPairStep.h"

#include "core/EventHub.h"
#include "libs/store/StoreItem.h"

namespace {
constexpr float kSameDirection = 1e-4f;  // between unit vectors

float Mix(float a, float b, float fraction) { return a + (b - a) * fraction; }
}  // namespace

void CRecordPairStep::Begin() {
    const CVector3 from = (m_from.target - m_from.eye).GetNormalized(), to = (m_to.target - m_to.eye).GetNormalized();
    // Distance does not count here: a camera that only comes nearer along the same line, with the
    // same up vector, goes straight.
    m_arc = from.GetDistance(to) >= kSameDirection ||
            m_from.up.GetNormalized().GetDistance(m_to.up.GetNormalized()) >= kSameDirection;
    if (m_arc) {
        m_fromRotation = CQuaternion::FromMatrix(MakeLookAt(m_from.target, m_from.eye, m_from.up));
        m_toRotation = CQuaternion::FromMatrix(MakeLookAt(m_to.target, m_to.eye, m_to.up));
    }
}

void CRecordPairStep::Apply(float fraction) {
    CViewCamera camera = m_from;
    camera.target = m_from.target + (m_to.target - m_from.target) * fraction;
    camera.width = Mix(m_from.width, m_to.width, fraction);
    camera.height = Mix(m_from.height, m_to.height, fraction);
    if (m_arc) {
        const CMatrix4 axes = CQuaternion::Interpolate(m_fromRotation, m_toRotation, fraction).ToMatrix();
        const float distance =
            Mix(m_from.eye.GetDistance(m_from.target), m_to.eye.GetDistance(m_to.target), fraction);
        // The third row points from eye to target. Halfway between distances 10 and 20 the eye
        // stands 15 behind the new target.
        camera.eye = camera.target - CVector3(axes.m[8], axes.m[9], axes.m[10]) * distance;
        camera.up = {axes.m[4], axes.m[5], axes.m[6]};
    } else {
        camera.eye = m_from.eye + (m_to.eye - m_from.eye) * fraction;
    }
    Show(camera);
}

void CRecordPairStep::TellEnd() const {
    if (m_to.IsValid())
        CEventSender().Send(EVT_CAMERA_TRANSITION_DONE);
}

void CRecordPairStep::Show(const CViewCamera& camera) const {
    CCameraAccess access;
    CStoreItem(GetItem()).GetCameraAccess(&access);
    access.Set(camera);
}
