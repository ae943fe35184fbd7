/*
 * Calculates with vectors, rotations and transforms, and snaps nearly trivial values to exact
 * ones. Rotations built from numbers pass through FromRows, which repairs them and then sets the
 * identity flag. Copying a Transform goes through Take, which tidies the copy. Take and
 * TransformInverse rely on the flag and don't look at the rows, so code that writes m_rows
 * directly must keep m_isIdentity in step.
 */
#include "core/TransformMath.h"

#include <cmath>

namespace {

constexpr double kComponentTolerance = 1e-9;
constexpr double kZero = 1e-12;            // below it a component or a difference of scales counts as none
constexpr double kSquareLength = 1e-24;    // below it a vector has no direction
constexpr double kOrthonormality = 1e-12;  // the error at which a rotation is repaired
constexpr double kSmallestScale = 1e-12;
constexpr double kLargestScale = 1e12;

// Zero, negative and infinite values fail, and so does not-a-number, since its comparisons are
// false.
bool IsScale(double scale) { return scale > kSmallestScale && scale < kLargestScale; }

}  // namespace

Vec3d Vec3dNormalize(const Vec3d& v) {
    const double square = Vec3dDot(v, v);
    // The limit is on the square, so it stands for a length of 1e-12. For (3, 0, 4) the square is
    // 25 and the factor 0.2, which gives (0.6, 0, 0.8). A square that is not a number also ends in
    // the zero vector.
    return square >= kSquareLength ? Vec3dScale(v, 1.0 / std::sqrt(square)) : Vec3d{};
}

Vec3d Vec3dNormalize(double x, double y, double z) { return Vec3dNormalize({x, y, z}); }

bool Vec3dNearlyEqual(const Vec3d& a, const Vec3d& b) {
    return std::fabs(a.x - b.x) < kComponentTolerance && std::fabs(a.y - b.y) < kComponentTolerance &&
           std::fabs(a.z - b.z) < kComponentTolerance;
}

bool Vec3dIsNonZero(const Vec3d& v) {
    // Not a number counts as non-zero, so the test asks for "all small".
    return !(std::fabs(v.x) < kZero && std::fabs(v.y) < kZero && std::fabs(v.z) < kZero);
}

void Matrix3d::SetIdentity() {
    m_rows[0] = {1, 0, 0};
    m_rows[1] = {0, 1, 0};
    m_rows[2] = {0, 0, 1};
    m_isIdentity = 1;
}

Matrix3d Matrix3d::FromRows(const Vec3d& row0, const Vec3d& row1, const Vec3d& row2) {
    Matrix3d result;
    result.m_rows[0] = row0;
    result.m_rows[1] = row1;
    result.m_rows[2] = row2;
    OrthonormalizeRotation(result);
    // Judged after the repair and with a wider tolerance than the repair's, so the flag can be set
    // while the rows are still off by almost 1e-9. Take makes them exact.
    result.m_isIdentity = Vec3dNearlyEqual(result.m_rows[0], {1, 0, 0}) &&
                          Vec3dNearlyEqual(result.m_rows[1], {0, 1, 0}) &&
                          Vec3dNearlyEqual(result.m_rows[2], {0, 0, 1});
    return result;
}

Matrix3d Matrix3d::FromElements(double m00, double m01, double m02, double m10, double m11, double m12, double m20,
                                double m21, double m22) {
    return FromRows({m00, m01, m02}, {m10, m11, m12}, {m20, m21, m22});
}

Matrix3d Matrix3d::Transposed() const {
    // For orthonormal rows the transpose is the inverse, which TransformInverse builds on.
    return FromRows({m_rows[0].x, m_rows[1].x, m_rows[2].x}, {m_rows[0].y, m_rows[1].y, m_rows[2].y},
                    {m_rows[0].z, m_rows[1].z, m_rows[2].z});
}

Vec3d Matrix3d::RotateVector(const Vec3d& v) const {
    // Compares exactly and ignores the flag: rows that are merely close to the identity still turn
    // the vector.
    const bool exactIdentity = m_rows[0].x == 1 && m_rows[1].y == 1 && m_rows[2].z == 1 && m_rows[0].y == 0 &&
                               m_rows[0].z == 0 && m_rows[1].x == 0 && m_rows[1].z == 0 && m_rows[2].x == 0 &&
                               m_rows[2].y == 0;
    if (exactIdentity)
        return v;
    if (v.x == 0 && v.y == 0 && v.z == 0)
        return {};
    // The vector is a row, so the result is a sum of matrix rows weighted by its components. With
    // rows (0, 1, 0), (-1, 0, 0), (0, 0, 1), the vector (1, 0, 0) becomes (0, 1, 0).
    return {v.x * m_rows[0].x + v.y * m_rows[1].x + v.z * m_rows[2].x,
            v.x * m_rows[0].y + v.y * m_rows[1].y + v.z * m_rows[2].y,
            v.x * m_rows[0].z + v.y * m_rows[1].z + v.z * m_rows[2].z};
}

void OrthonormalizeRotation(Matrix3d& rotation) {
    Vec3d& r0 = rotation.m_rows[0];
    Vec3d& r1 = rotation.m_rows[1];
    Vec3d& r2 = rotation.m_rows[2];
    // Each e is one minus the squared length. A row of length 1.001 has e = -0.002001 and is
    // multiplied by 0.9989995, which leaves about 0.9999985: one pass suits only rows that are
    // nearly right already.
    const double e0 = 1 - Vec3dDot(r0, r0);
    const double e1 = 1 - Vec3dDot(r1, r1);
    const double e2 = 1 - Vec3dDot(r2, r2);
    const double d01 = Vec3dDot(r0, r1);
    const double error = std::fabs(e0) + std::fabs(e1) + std::fabs(e2) + std::fabs(d01) + std::fabs(Vec3dDot(r0, r2)) +
                         std::fabs(Vec3dDot(r1, r2));
    if (error < kOrthonormality)
        return;
    // First-order steps: near length one, 1 + e/2 is the division by the length.
    r0 = Vec3dScale(r0, 1 + 0.5 * e0);
    r1 = Vec3dScale(r1, 1 + 0.5 * e1);
    // Takes out of r1 its share along r0, using the r0 that has just been rescaled.
    r1 = {r1.x - d01 * r0.x, r1.y - d01 * r0.y, r1.z - d01 * r0.z};
    // The old r2 is not rescaled but replaced by the normal of the other two; it only decides the
    // side, which keeps a mirrored basis mirrored.
    const Vec3d normal = Vec3dCross(r0, r1);
    r2 = Vec3dDot(normal, r2) < 0 ? Vec3dNegate(normal) : normal;
}

void Transform::Take(const Transform& other) {
    // Writes exact ones and zeros, so that RotateVector can take its shortcut on the copy.
    if (other.m_rotation.m_isIdentity)
        m_rotation.SetIdentity();
    else
        m_rotation = other.m_rotation;
    m_translation = Vec3dIsNonZero(other.m_translation) ? other.m_translation : Vec3d{};
    m_scale = IsScale(other.m_scale) ? other.m_scale : 1.0;
    m_flags = other.m_flags;
}

Transform::Transform(const Transform& other) { Take(other); }

Transform& Transform::operator=(const Transform& other) {
    if (this != &other)
        Take(other);
    return *this;
}

Transform Transform::FromParts(const Matrix3d& rotation, const Vec3d& translation, double scale) {
    Transform result;
    result.m_rotation = rotation;
    result.m_translation = translation;
    // m_flags stays 0, so an inverse does not inherit the flags of its source.
    result.m_scale = IsScale(scale) ? scale : 1.0;
    return result;
}

void Transform::ToMatrix4f(float out[16]) const {
    for (int row = 0; row < 3; ++row) {
        // The scale goes into the rows only; the translation is added after scaling and is written
        // as it is.
        const Vec3d axis = Vec3dScale(m_rotation.m_rows[row], m_scale);
        out[row * 4] = static_cast<float>(axis.x);
        out[row * 4 + 1] = static_cast<float>(axis.y);
        out[row * 4 + 2] = static_cast<float>(axis.z);
        out[row * 4 + 3] = 0;
    }
    out[12] = static_cast<float>(m_translation.x);
    out[13] = static_cast<float>(m_translation.y);
    out[14] = static_cast<float>(m_translation.z);
    out[15] = 1;
}

Transform TransformInverse(const Transform& transform) {
    const bool rotated = !transform.m_rotation.m_isIdentity;
    const bool translated = Vec3dIsNonZero(transform.m_translation);
    const bool scaled = !(std::fabs(transform.m_scale - 1) < kZero);
    if (!rotated && !translated && !scaled)
        return {};

    // Solving q = s * (p * R) + t for p gives a scale of 1/s and a translation of -t *
    // transposed(R) / s. With s = 2, no rotation and t = (4, 0, 0), these are 0.5 and (-2, 0, 0):
    // the point (1, 0, 0) goes to (6, 0, 0) and back to 3 - 2 = 1.
    const Matrix3d rotation = rotated ? transform.m_rotation.Transposed() : Matrix3d();
    const double scale = scaled ? 1 / transform.m_scale : 1.0;
    Vec3d translation;
    if (translated) {
        translation = rotation.RotateVector(Vec3dNegate(transform.m_translation));
        if (scaled)
            translation = Vec3dScale(translation, scale);
    }
    const Transform built = Transform::FromParts(rotation, translation, scale);
    return Transform(built);  // the copy drops what is nearly zero
}
