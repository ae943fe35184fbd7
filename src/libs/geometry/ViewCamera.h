// A camera: where it stands, what it looks at, and how much it sees. Width and height are the size of the visible plane
// through the target, for both projections.
#pragma once

#include "libs/geometry/Vector3.h"

class CViewCamera {
public:
    bool IsValid() const {
        return width > 0 && height > 0 && std::isfinite(width) && std::isfinite(height) && eye.IsFinite() &&
               target.IsFinite() && (eye - target).Length() > 0 && up.Length() > 0;
    }
    bool IsPerspective() const;
    bool operator==(const CViewCamera& other) const {
        return eye == other.eye && target == other.target && up == other.up && width == other.width &&
               height == other.height && projection == other.projection;
    }

    CVector3 eye, target, up{0, 1, 0};
    float width = 0, height = 0;
    CTextString projection;  // one of the projection names; the empty one is parallel
};
