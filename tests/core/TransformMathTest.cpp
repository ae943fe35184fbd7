/*
 * Checks the double precision transform code: the inverse, the repair of a skewed basis and the
 * answers to useless input. Apply and TurnAbout supply the points and rotations that the tests
 * compare with.
 */
#include "core/TransformMath.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

namespace {

// Rotates, then scales, then moves. The inverse has to undo exactly this order.
Vec3d Apply(const Transform& transform, const Vec3d& point) {
    const Vec3d turned = Vec3dScale(transform.m_rotation.RotateVector(point), transform.m_scale);
    return {turned.x + transform.m_translation.x, turned.y + transform.m_translation.y,
            turned.z + transform.m_translation.z};
}

// The hint must not be parallel to the direction, or the cross product has no length. The second
// row needs no normalizing, as z and x are perpendicular units.
Matrix3d TurnAbout(const Vec3d& direction, const Vec3d& hint) {
    const Vec3d z = Vec3dNormalize(direction);
    const Vec3d x = Vec3dNormalize(Vec3dCross(hint, z));
    return Matrix3d::FromRows(x, Vec3dCross(z, x), z);
}

}  // namespace

TEST(TransformMath, InverseBringsPointsBack) {
    // The fixed seed repeats the same points in each run. The allowed error grows with the point:
    // about 1e-6 at a distance of 1000.
    std::mt19937 random(7);
    std::uniform_real_distribution<double> any(-1000, 1000);
    const Transform transform =
        Transform::FromParts(TurnAbout({1, 2, -3}, {0, 1, 0.2}), {120, -45, 8}, 2.5);
    const Transform inverse = TransformInverse(transform);
    for (int i = 0; i < 1000; ++i) {
        const Vec3d point{any(random), any(random), any(random)};
        const Vec3d back = Apply(inverse, Apply(transform, point));
        const double distance = std::sqrt(Vec3dDot({back.x - point.x, back.y - point.y, back.z - point.z},
                                                   {back.x - point.x, back.y - point.y, back.z - point.z}));
        ASSERT_LT(distance, 1e-9 * (1 + std::sqrt(Vec3dDot(point, point))));
    }
}

TEST(TransformMath, RepairKeepsTheHandOfASkewedBasis) {
    // The third row points against the cross product of the first two. A repair that simply
    // recomputed it would turn -1 into +1 and mirror the model.
    const Matrix3d repaired = Matrix3d::FromRows({1, 1e-4, 0}, {0, 1, 2e-4}, {0, 1e-4, -1});
    const Vec3d normal = Vec3dCross(repaired.m_rows[0], repaired.m_rows[1]);
    EXPECT_NEAR(Vec3dDot(normal, repaired.m_rows[2]), -1, 1e-6);
    EXPECT_NEAR(Vec3dDot(repaired.m_rows[0], repaired.m_rows[1]), 0, 1e-7);
}

TEST(TransformMath, WhatIsNoScaleOrNoDirectionStaysHarmless) {
    // Scales that cannot be inverted or used become 1, and a vector without length stays zero
    // instead of becoming NaN.
    for (const double scale : {0.0, -2.0, 1e300, std::nan("")})
        EXPECT_EQ(Transform::FromParts(Matrix3d(), {}, scale).m_scale, 1.0);
    const Vec3d none = Vec3dNormalize({0, 0, 0});
    EXPECT_EQ(none.x, 0);
    EXPECT_EQ(none.z, 0);
}
