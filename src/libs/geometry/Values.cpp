/*
 * Compares, prints and parses vectors, and builds, multiplies, inverts and applies 4 by 4
 * matrices. Points are rows that stand before the matrix: m[12] to m[14] hold the movement, and in
 * a product the left matrix acts first. The builders fill in their own elements and leave the rest
 * of a default matrix as it is.
 */
#include <cmath>

#include "libs/geometry/Matrix4.h"
#include "libs/geometry/Vector3.h"
#include "platform/kernel/Utf8.h"

// --- CVector3 ---

namespace {

// Points that are not finite come last, all alike.
double RoundToStep(float value, int precision) {
    // With 2000 steps, 1.0002 gives 2000.4 and lands on step 2000 like 1.0, while 1.0003 gives
    // 2000.6 and lands on 2001. NaN must become a number here: it compares false with everything,
    // which would break the order that IsLess promises.
    return std::isfinite(value) ? std::nearbyint(static_cast<double>(value) * precision) : HUGE_VAL;
}

}  // namespace

bool CVector3::IsLess(const CVector3& v, int precision) const {
    const double ax = RoundToStep(x, precision), bx = RoundToStep(v.x, precision);
    if (ax != bx)
        return ax < bx;
    const double ay = RoundToStep(y, precision), by = RoundToStep(v.y, precision);
    return ay != by ? ay < by : RoundToStep(z, precision) < RoundToStep(v.z, precision);
}

bool CVector3::IsEqual(const CVector3& v, int precision) const {
    return !IsLess(v, precision) && !v.IsLess(*this, precision);
}

CTextString CVector3::ToText() const {
    return FromUtf8(NumberToText(x) + " " + NumberToText(y) + " " + NumberToText(z));
}

// Each number is read from where the one before it ended. When one cannot be read, out keeps its
// old value; when the result is not finite, out has already been overwritten.
bool CVector3::FromText(const CTextString& text, CVector3* out) {
    std::wstring_view rest = text.GetString();
    double values[3];
    for (double& value : values) {
        size_t length;
        if (!TextToNumber(rest, &value, &length))
            return false;
        rest.remove_prefix(length);
    }
    *out = {static_cast<float>(values[0]), static_cast<float>(values[1]), static_cast<float>(values[2])};
    return out->IsFinite();
}

// --- CMatrix4 ---

CMatrix4 CMatrix4::FromTranslation(const CVector3& v) {
    CMatrix4 result;
    result.m[12] = v.x;
    result.m[13] = v.y;
    result.m[14] = v.z;
    return result;
}

CMatrix4 CMatrix4::FromScale(const CVector3& v) {
    CMatrix4 result;
    result.m[0] = v.x;
    result.m[5] = v.y;
    result.m[10] = v.z;
    return result;
}

CMatrix4 CMatrix4::FromRotation(const CVector3& direction, float angle) {
    const CVector3 a = direction.GetNormalized();
    const float c = std::cos(angle), s = std::sin(angle), t = 1 - c;
    CMatrix4 result;
    // The angle is in radians. A quarter turn about z has c = 0, s = 1 and t = 1, so the first row
    // is 0, 1, 0 and x turns into y.
    const float rows[12] = {t * a.x * a.x + c,       t * a.x * a.y + s * a.z, t * a.x * a.z - s * a.y, 0,
                            t * a.x * a.y - s * a.z, t * a.y * a.y + c,       t * a.y * a.z + s * a.x, 0,
                            t * a.x * a.z + s * a.y, t * a.y * a.z - s * a.x, t * a.z * a.z + c,       0};
    std::copy(rows, rows + 12, result.m);
    return result;
}

CMatrix4 CMatrix4::operator*(const CMatrix4& next) const {
    CMatrix4 result;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) {
            float sum = 0;
            for (int i = 0; i < 4; ++i)
                sum += m[row * 4 + i] * next.m[i * 4 + column];
            result.m[row * 4 + column] = sum;
        }
    return result;
}

// Works on a copy with the identity to its right; the steps that turn the left half into the
// identity turn the right half into the inverse. m is written only at the end, so a matrix without
// an inverse stays unchanged.
bool CMatrix4::Invert() {
    // Gauss and Jordan in doubles, with the largest element of each column in front.
    double a[4][8];
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 8; ++column)
            a[row][column] = column < 4 ? m[row * 4 + column] : column - 4 == row ? 1 : 0;
    for (int column = 0; column < 4; ++column) {
        int pivot = column;
        for (int row = column + 1; row < 4; ++row)
            if (std::fabs(a[row][column]) > std::fabs(a[pivot][column]))
                pivot = row;
        // Written as a negation so that a NaN pivot is refused too.
        if (!(std::fabs(a[pivot][column]) > 1e-30))
            return false;
        std::swap(a[pivot], a[column]);
        const double factor = 1 / a[column][column];
        for (double& value : a[column])
            value *= factor;
        for (int row = 0; row < 4; ++row) {
            if (row == column)
                continue;
            const double times = a[row][column];
            for (int i = 0; i < 8; ++i)
                a[row][i] -= times * a[column][i];
        }
    }
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
            m[row * 4 + column] = static_cast<float>(a[row][column + 4]);
    return true;
}

// A matrix that cannot be inverted comes back as it is, since the result of Invert is not passed
// on.
CMatrix4 CMatrix4::GetInverse() const {
    CMatrix4 inverse = *this;
    inverse.Invert();
    return inverse;
}

CVector3 CMatrix4::TransformPoint(const CVector3& p) const {
    const float w = p.x * m[3] + p.y * m[7] + p.z * m[11] + m[15];
    const CVector3 result = TransformDirection(p) + GetTranslation();
    // Only a projection makes w differ from 1; with w = 2 the point is halved. At w = 0 there is
    // nothing to divide by, and the point stays undivided.
    return w == 1 || w == 0 ? result : result * (1 / w);
}

CVector3 CMatrix4::TransformDirection(const CVector3& d) const {
    return {d.x * m[0] + d.y * m[4] + d.z * m[8], d.x * m[1] + d.y * m[5] + d.z * m[9],
            d.x * m[2] + d.y * m[6] + d.z * m[10]};
}

// All eight corners are needed, because a rotation can make any of them the outermost. The result
// encloses the turned box and may be larger: a square of side 1 turned by 45 degrees needs about
// 1.41.
CBox3 CMatrix4::TransformBox(const CBox3& box) const {
    CBox3 result;
    for (int i = 0; i < 8 && !box.IsEmpty(); ++i)
        result.Add(TransformPoint(box.GetCorner(i)));
    return result;
}

bool CMatrix4::IsUsable() const {
    for (const float value : m)
        if (!std::isfinite(value))
            return false;
    const CVector3 x{m[0], m[1], m[2]}, y{m[4], m[5], m[6]}, z{m[8], m[9], m[10]};
    // This is the volume spanned by the first three rows. Mirroring makes it negative, which is
    // allowed; a scale of 0 on one axis makes it 0, which is not.
    return std::fabs(x.GetCross(y).Dot(z)) > 1e-30f;
}
