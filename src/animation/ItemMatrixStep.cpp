/*
 * Moves an item by a matrix relative to where it stands when the step begins. The constructor
 * splits the matrix into scale, rotation and translation, because blending its numbers directly
 * would distort a turn. Begin notes the first matrix, and Apply combines it with the part reached
 * so far.
 */
#include "animation/ItemMatrixStep.h"

#include "libs/store/StoreItem.h"

CItemMatrixStep::CItemMatrixStep(float start, float duration, int item, const CMatrix4& matrix)
    : AnimationStep(start, duration, item), m_relative(matrix), m_translation(matrix.GetTranslation()),
      m_translationOnly(matrix == CMatrix4::FromTranslation(matrix.GetTranslation())) {
    const auto getAxis = [&](int row) { return CVector3(matrix.m[4 * row], matrix.m[4 * row + 1], matrix.m[4 * row + 2]); };
    m_scale = {getAxis(0).Length(), getAxis(1).Length(), getAxis(2).Length()};
    // With rows (-1,0,0), (0,1,0) and (0,0,1) the product is negative and all three scales become
    // -1. Dividing by them leaves a half turn about x, which a quaternion can hold.
    if (getAxis(0).GetCross(getAxis(1)).Dot(getAxis(2)) < 0)
        m_scale = -m_scale;  // mirrored; what is left is a rotation
    CMatrix4 rotation;
    for (int row = 0; row < 3; ++row) {
        const CVector3 axis = getAxis(row) * (1 / (row == 0 ? m_scale.x : row == 1 ? m_scale.y : m_scale.z));
        rotation.m[4 * row] = axis.x;
        rotation.m[4 * row + 1] = axis.y;
        rotation.m[4 * row + 2] = axis.z;
    }
    m_rotation = CQuaternion::FromMatrix(rotation);
}

void CItemMatrixStep::Begin() {
    CNodeTransform transform;
    CStoreItem(GetItem()).GetTransform(&transform);
    m_first = transform.GetMatrix();
    // Backwards the item already stands at the end, so the relative matrix is taken off to find
    // the start.
    if (m_backwards)
        m_first.Multiply(m_relative.GetInverse());
}

void CItemMatrixStep::Apply(float fraction) {
    CNodeTransform transform;
    CStoreItem(GetItem()).GetTransform(&transform);
    // Worked out from the first matrix each time, so updates do not add up.
    transform.SetMatrix(m_first * GetPart(m_backwards ? 1 - fraction : fraction));
}

CMatrix4 CItemMatrixStep::GetPart(float fraction) const {
    // The exact matrix at the end, without rounding from putting the parts together.
    if (fraction >= 1)
        return m_relative;
    const CMatrix4 translation = CMatrix4::FromTranslation(m_translation * fraction);
    if (m_translationOnly)
        return translation;
    const CVector3 one(1, 1, 1);
    // Scale grows from 1, so a scale of 3 is 2 at the half, and the turn grows from no rotation.
    return CMatrix4::FromScale(one + (m_scale - one) * fraction) *
           CQuaternion::Interpolate(CQuaternion(), m_rotation, fraction).ToMatrix() * translation;
}
