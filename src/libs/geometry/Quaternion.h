// An orientation: how an item or a camera is turned. Four floats; matrices turn the same way as in Matrix4.h.
#pragma once

#include "libs/geometry/Matrix4.h"

class CQuaternion {
public:
    CQuaternion() = default;  // not turned
    CQuaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    // The matrix may move, but neither scale nor mirror.
    static CQuaternion FromMatrix(const CMatrix4& matrix);
    CMatrix4 ToMatrix() const;

    CVector3 Turn(const CVector3& v) const;
    // On the short way; fraction 0 is a, 1 is b.
    static CQuaternion Interpolate(const CQuaternion& a, const CQuaternion& b, float fraction);

    float x = 0, y = 0, z = 0, w = 1;
};

// The orientation of a camera: its third row is the direction of the view, the second one up; so the eye is the target
// minus the distance times the third row. An up that lies in the view's direction is replaced.
CMatrix4 MakeLookAt(const CVector3& target, const CVector3& eye, const CVector3& up);
