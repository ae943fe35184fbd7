// Vectors, rotations and transforms in double precision. Points are rows: a transform maps p to scale * (p * R) + t.
// Each rotation is kept orthonormal when it is built, and knows whether it is the identity, so that the common case
// costs nothing.
#pragma once

#include <cstdint>

struct Vec3d {
    double x = 0, y = 0, z = 0;
};

// The zero vector when v is too short to have a direction.
Vec3d Vec3dNormalize(const Vec3d& v);
Vec3d Vec3dNormalize(double x, double y, double z);
bool Vec3dNearlyEqual(const Vec3d& a, const Vec3d& b);
bool Vec3dIsNonZero(const Vec3d& v);
inline Vec3d Vec3dNegate(const Vec3d& v) { return {-v.x, -v.y, -v.z}; }
inline Vec3d Vec3dScale(const Vec3d& v, double s) { return {v.x * s, v.y * s, v.z * s}; }
inline double Vec3dDot(const Vec3d& u, const Vec3d& v) { return u.x * v.x + u.y * v.y + u.z * v.z; }
inline Vec3d Vec3dCross(const Vec3d& u, const Vec3d& v) {
    return {u.y * v.z - u.z * v.y, u.z * v.x - u.x * v.z, u.x * v.y - u.y * v.x};
}

class Matrix3d {
public:
    Matrix3d() { SetIdentity(); }
    static Matrix3d FromRows(const Vec3d& row0, const Vec3d& row1, const Vec3d& row2);
    static Matrix3d FromElements(double m00, double m01, double m02, double m10, double m11, double m12, double m20,
                                 double m21, double m22);

    void SetIdentity();
    void Copy(const Matrix3d& other) { *this = other; }
    Matrix3d Transposed() const;
    Vec3d RotateVector(const Vec3d& v) const;

    Vec3d m_rows[3];
    int32_t m_isIdentity;
};

// Repairs rows that are no longer of length one and at right angles. Nearly right ones stay bit for bit, and a
// left-handed basis stays left-handed.
void OrthonormalizeRotation(Matrix3d& rotation);

class Transform {
public:
    Transform() = default;
    // A near-zero translation becomes zero; a scale that is no scale becomes 1.
    Transform(const Transform& other);
    Transform& operator=(const Transform& other);
    static Transform FromParts(const Matrix3d& rotation, const Vec3d& translation, double scale);

    // Sixteen floats as OpenGL loads them: three scaled rows, each followed by 0, then the translation and 1.
    void ToMatrix4f(float out[16]) const;

    Matrix3d m_rotation;
    Vec3d m_translation;
    double m_scale = 1.0;
    int32_t m_flags = 0;

private:
    void Take(const Transform& other);
};

Transform TransformInverse(const Transform& transform);
