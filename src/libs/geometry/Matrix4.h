// A transform of sixteen floats as OpenGL takes them. Points are rows: p' = p x M. The axes are elements 0 to 2, 4 to 6
// and 8 to 10, the translation 12 to 14. A x B means first A, then B.
#pragma once

#include "libs/geometry/Box3.h"
#include "libs/geometry/Vector3.h"

class CMatrix4 {
public:
    CMatrix4() = default;  // changes nothing
    explicit CMatrix4(const float* elements) { std::copy(elements, elements + 16, m); }
    static CMatrix4 FromTranslation(const CVector3& v);
    static CMatrix4 FromScale(const CVector3& v);
    // angle in radians, counter-clockwise seen from the tip of the axis.
    static CMatrix4 FromRotation(const CVector3& axis, float angle);

    CMatrix4 operator*(const CMatrix4& next) const;
    void Multiply(const CMatrix4& next) { *this = *this * next; }
    // False, and nothing changed, for a matrix that flattens everything.
    bool Invert();
    CMatrix4 GetInverse() const;
    CMatrix4 GetTranslated(const CVector3& v) const { return *this * FromTranslation(v); }

    CVector3 TransformPoint(const CVector3& p) const;
    CVector3 TransformDirection(const CVector3& d) const;
    CBox3 TransformBox(const CBox3& box) const;
    CVector3 GetTranslation() const { return {m[12], m[13], m[14]}; }

    bool IsIdentity() const { return *this == CMatrix4(); }
    // Finite, and a point comes out as a point.
    bool IsUsable() const;
    bool operator==(const CMatrix4& other) const { return std::equal(m, m + 16, other.m); }
    bool operator!=(const CMatrix4& other) const { return !(*this == other); }

    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
};
