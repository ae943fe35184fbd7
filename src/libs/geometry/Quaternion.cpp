/*
 * Converts orientations between quaternions and matrices, blends two of them, and builds the
 * matrix of a camera. Turn holds the rotation itself, and ToMatrix gets its rows by turning the
 * three axes with it; FromMatrix goes the other way. Turn counts on a quaternion of length one, so
 * Interpolate brings its sum back to that length.
 */
#include "libs/geometry/Quaternion.h"

#include <algorithm>

CQuaternion CQuaternion::FromMatrix(const CMatrix4& matrix) {
    const float* const m = matrix.m;
    // Of four ways to the same result, the one that divides by the largest number.
    const float squares[4] = {1 + m[0] - m[5] - m[10], 1 - m[0] + m[5] - m[10], 1 - m[0] - m[5] + m[10],
                              1 + m[0] + m[5] + m[10]};
    const auto largest = std::max_element(squares, squares + 4) - squares;
    // The four squares of a rotation add up to 4, so the largest is at least 1. A half turn about
    // x has m[0] = 1 and m[5] = m[10] = -1: the squares are 4, 0, 0, 0, twice is 2 and x becomes
    // 1.
    const float twice = std::sqrt(squares[largest]), part = 0.5f / twice;
    const float xy = (m[1] + m[4]) * part, yz = (m[6] + m[9]) * part, zx = (m[8] + m[2]) * part;
    const float xw = (m[6] - m[9]) * part, yw = (m[8] - m[2]) * part, zw = (m[1] - m[4]) * part;
    switch (largest) {
        case 0:
            return {twice / 2, xy, zx, xw};
        case 1:
            return {xy, twice / 2, yz, yw};
        case 2:
            return {zx, yz, twice / 2, zw};
        default:
            return {xw, yw, zw, twice / 2};
    }
}

CMatrix4 CQuaternion::ToMatrix() const {
    CMatrix4 matrix;
    const CVector3 rows[] = {Turn({1, 0, 0}), Turn({0, 1, 0}), Turn({0, 0, 1})};
    for (int row = 0; row < 3; ++row) {
        matrix.m[row * 4] = rows[row].x;
        matrix.m[row * 4 + 1] = rows[row].y;
        matrix.m[row * 4 + 2] = rows[row].z;
    }
    return matrix;
}

CVector3 CQuaternion::Turn(const CVector3& v) const {
    const CVector3 axis(x, y, z);
    const CVector3 side = axis.GetCross(v) * 2;
    return v + side * w + axis.GetCross(side);
}

CQuaternion CQuaternion::Interpolate(const CQuaternion& a, const CQuaternion& b, float fraction) {
    const float dot = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // A quaternion and its negative are the same orientation, so the angle ignores the sign of
    // dot, and b's weight is negated below to match. Rounding can lift dot above 1, where acos
    // gives NaN.
    const float angle = std::acos(std::min(std::abs(dot), 1.0f));
    float first = 1 - fraction, second = fraction;
    if (angle > 0.001f) {  // else a straight line is as good
        first = std::sin(first * angle) / std::sin(angle);
        second = std::sin(second * angle) / std::sin(angle);
    }
    if (dot < 0)
        second = -second;
    const CQuaternion sum(a.x * first + b.x * second, a.y * first + b.y * second, a.z * first + b.z * second,
                          a.w * first + b.w * second);
    const float length = std::sqrt(sum.x * sum.x + sum.y * sum.y + sum.z * sum.z + sum.w * sum.w);
    return length > 0 ? CQuaternion(sum.x / length, sum.y / length, sum.z / length, sum.w / length) : a;
}

CMatrix4 MakeLookAt(const CVector3& target, const CVector3& eye, const CVector3& up) {
    const CVector3 view = (target - eye).GetNormalized();
    if (!(view.Length() > 0))
        return CMatrix4();
    CVector3 side = up.GetNormalized().GetCross(view);
    // Both factors have length one, so this length is the sine of the angle between them. The
    // substitute is y, or z when the view runs close to y, so that the new cross product cannot
    // vanish.
    if (!(side.Length() > 1e-5f))
        side = (std::abs(view.y) < 0.9f ? CVector3(0, 1, 0) : CVector3(0, 0, 1)).GetCross(view);
    side.Normalize();
    const CVector3 top = view.GetCross(side);
    const float elements[16] = {side.x, side.y, side.z, 0, top.x, top.y, top.z, 0,
                                view.x, view.y, view.z, 0, 0,     0,     0,     1};
    return CMatrix4(elements);
}
