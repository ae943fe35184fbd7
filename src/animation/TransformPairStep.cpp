/*
 * Moves a camera by blending two pairs of scaled rigid motions and applying the product to a
 * pivot. CRigidTransform::Set checks the raw numbers first, since the blending counts on unit,
 * right-angled axes. Begin takes the eye distance from the current camera; Apply then derives
 * target, eye, up vector and view size from the combined matrix.
 */
#include "animation/TransformPairStep.h"

#include "libs/geometry/Quaternion.h"
#include "libs/store/StoreItem.h"

namespace {

constexpr float kSmallestTurn = 1e-4f;  // radians
constexpr float kAxisFault = 0.01f;     // stored numbers are rounded

CVector3 GetRow(const CMatrix4& matrix, int row) {
    return {matrix.m[4 * row], matrix.m[4 * row + 1], matrix.m[4 * row + 2]};
}

float Mix(float a, float b, float fraction) { return a + (b - a) * fraction; }

// Part of a motion: a turn about a fixed line, and a way along it.
CMatrix4 GetPart(const CMatrix4& motion, float fraction) {
    const CQuaternion turn = CQuaternion::FromMatrix(motion);
    CVector3 axis{turn.x, turn.y, turn.z};
    const float half = std::atan2(axis.Length(), turn.w);
    const CVector3 way = motion.GetTranslation();
    // Near zero the tangent below would make the fixed line run off to infinity, so such a motion
    // counts as a plain shift.
    if (half < kSmallestTurn)
        return CMatrix4::FromTranslation(way * fraction);
    axis.Normalize();
    const CVector3 along = axis * way.Dot(axis), across = way - along;
    // A quarter turn about z with a shift of (2, 0, 0) has half = 45 degrees, cross product (0, 2,
    // 0) and so the fixed point (1, 1, 0).
    const CVector3 fixed = (across + axis.GetCross(across) * (1 / std::tan(half))) * 0.5f;
    return CMatrix4::FromTranslation(-fixed) * CQuaternion::Interpolate(CQuaternion(), turn, fraction).ToMatrix() *
           CMatrix4::FromTranslation(fixed + along * fraction);
}

CMatrix4 Interpolate(const CRigidTransform& from, const CRigidTransform& to, float fraction) {
    const float scale = Mix(from.scale, to.scale, fraction);
    // Both ends skip the calculation and so stay exact.
    const CMatrix4 motion =
        fraction <= 0   ? from.motion
        : fraction >= 1 ? to.motion
                        : from.motion * GetPart(from.motion.GetInverse() * to.motion, fraction);
    return CMatrix4::FromScale({scale, scale, scale}) * motion;
}

}  // namespace

bool CRigidTransform::Set(const float numbers[13]) {
    CMatrix4 matrix;
    for (int row = 0; row < 4; ++row)
        std::copy_n(numbers + 3 * row, 3, matrix.m + 4 * row);
    const CVector3 x = GetRow(matrix, 0), y = GetRow(matrix, 1), z = GetRow(matrix, 2);
    // x cross y has to give z, so mirrored axes are refused; the negated comparison refuses a NaN
    // scale as well.
    if (!matrix.IsUsable() || !(numbers[12] > 0) || !std::isfinite(numbers[12]) ||
        std::fabs(x.Length() - 1) > kAxisFault || std::fabs(y.Length() - 1) > kAxisFault ||
        x.GetCross(y).GetDistance(z) > kAxisFault)
        return false;
    motion = matrix;
    scale = numbers[12];
    return true;
}

void CTransformPairStep::Begin() {
    CCameraAccess access;
    CStoreItem(GetItem()).GetCameraAccess(&access);
    CViewCamera camera;
    if (access.GetCamera(&camera))
        m_eyeDistance = camera.eye.GetDistance(camera.target);
}

void CTransformPairStep::Apply(float fraction) {
    const CMatrix4 matrix = Interpolate(m_from.first, m_to.first, fraction) *
                            Interpolate(m_from.second, m_to.second, fraction);
    CCameraAccess access;
    CStoreItem(GetItem()).GetCameraAccess(&access);
    CViewCamera camera;
    access.GetCamera(&camera);
    camera.target = matrix.TransformPoint(m_pivot);
    camera.eye = camera.target + GetRow(matrix, 2).GetNormalized() * m_eyeDistance;
    camera.up = GetRow(matrix, 1).GetNormalized();
    // Row lengths hold the product of both scales: with 2 and 3, a width of 12 becomes 2.
    const float scale = GetRow(matrix, 0).Length();
    camera.width = Mix(m_from.width, m_to.width, fraction) / scale;
    camera.height = Mix(m_from.height, m_to.height, fraction) / scale;
    access.Set(camera);
}
