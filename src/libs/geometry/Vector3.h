// Three floats: a point, a direction, a size.
#pragma once

#include <cmath>

#include "libs/foundation/TextString.h"

// Steps for each unit of length in which points are compared: what rounds to the same step is the same.
constexpr int POINT_PRECISION = 2000;

class CVector3 {
public:
    CVector3() = default;
    CVector3(float x, float y, float z) : x(x), y(y), z(z) {}

    CVector3 operator+(const CVector3& v) const { return {x + v.x, y + v.y, z + v.z}; }
    CVector3 operator-(const CVector3& v) const { return {x - v.x, y - v.y, z - v.z}; }
    CVector3 operator-() const { return {-x, -y, -z}; }
    CVector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    bool operator==(const CVector3& v) const { return x == v.x && y == v.y && z == v.z; }
    bool operator!=(const CVector3& v) const { return !(*this == v); }

    // The form that callers use who keep their results in a place of their own.
    void Add(CVector3* out, const CVector3& v) const { *out = *this + v; }
    void Subtract(CVector3* out, const CVector3& v) const { *out = *this - v; }
    void Scale(CVector3* out, float factor) const { *out = *this * factor; }
    void Cross(CVector3* out, const CVector3& v) const { *out = GetCross(v); }

    float Dot(const CVector3& v) const { return x * v.x + y * v.y + z * v.z; }
    CVector3 GetCross(const CVector3& v) const { return {y * v.z - z * v.y, z * v.x - x * v.z, x * v.y - y * v.x}; }
    float Length() const { return std::sqrt(Dot(*this)); }
    float GetDistance(const CVector3& v) const { return (*this - v).Length(); }
    // A vector without a length stays as it is.
    void Normalize() { *this = GetNormalized(); }
    CVector3 GetNormalized() const {
        const float length = Length();
        return length > 0 && std::isfinite(length) ? *this * (1 / length) : *this;
    }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }

    // A strict weak order after rounding, so that sets and maps may rest on it; equal is what neither comes before.
    bool IsLess(const CVector3& v, int precision = POINT_PRECISION) const;
    bool IsEqual(const CVector3& v, int precision = POINT_PRECISION) const;

    // "x y z", with enough digits to come back equal.
    CTextString ToText() const;
    static bool FromText(const CTextString& text, CVector3* out);

    float x = 0, y = 0, z = 0;
};

struct CVector3Less {
    bool operator()(const CVector3& a, const CVector3& b) const { return a.IsLess(b); }
};
