/*
 * Checks quaternions by turning them back into matrices and comparing those, which also avoids the
 * sign question, as q and -q are the same rotation. Matrices come from axis and angle or from a
 * camera placement.
 */
#include "libs/geometry/Quaternion.h"

#include <gtest/gtest.h>

static void ExpectNear(const CMatrix4& a, const CMatrix4& b) {
    for (int i = 0; i < 16; ++i)
        EXPECT_NEAR(a.m[i], b.m[i], 1e-5f) << i;
}

TEST(Quaternion, TurnsLikeItsMatrix) {
    // The last axis is not of unit length. The angle 3.1415 lies just below half a turn, where the
    // quaternion's w is nearly zero, about 0.00005.
    const CVector3 axes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, -2, 3}};
    for (const CVector3& axis : axes)
        for (const float angle : {0.0f, 0.3f, 1.5707963f, 3.1415f, -3.0f}) {
            const CMatrix4 matrix = CMatrix4::FromRotation(axis, angle);
            ExpectNear(CQuaternion::FromMatrix(matrix).ToMatrix(), matrix);
            // Halfway, also where the other way round would be longer.
            const CQuaternion half =
                CQuaternion::Interpolate(CQuaternion(), CQuaternion::FromMatrix(matrix), 0.5f);
            ExpectNear(half.ToMatrix(), CMatrix4::FromRotation(axis, angle / 2));
        }
}

TEST(Quaternion, LooksAtItsTarget) {
    // The second eye stands straight above the target, in line with the up vector, where up gives
    // no sideways direction.
    const CVector3 target(1, 2, 3), eyes[] = {{5, 2, 3}, {1, 9, 3}, {1, 2, -7}, {0, 0, 0}};
    for (const CVector3& eye : eyes) {
        const CMatrix4 camera = MakeLookAt(target, eye, {0, 1, 0});
        const CVector3 back =
            target - CVector3(camera.m[8], camera.m[9], camera.m[10]) * target.GetDistance(eye);
        EXPECT_NEAR(back.GetDistance(eye), 0, 1e-5f);
        ExpectNear(CQuaternion::FromMatrix(camera).ToMatrix(), camera);
    }
}
