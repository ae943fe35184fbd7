/*
 * Turns a camera into matrices and answers where boxes and pixels lie in its picture. Set builds
 * the view from eye, target and up direction, adds the lens and multiplies both into clip; MoveTo
 * then derives from clip the coefficients that take a world point to window pixels. GetRect bounds
 * a box with these, and GetRay goes the other way, from a pixel to a ray, by means of unit, the
 * world size of a pixel. Both need a Set that succeeded.
 */
#include "libs/display/Projection.h"

#include <algorithm>
#include <cmath>

namespace {

float Dot(const float* a, const float* b) {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

void Cross(const float* a, const float* b, float* out) {
    // Worked out before out is written, so that out may be a or b.
    const float x = a[1] * b[2] - a[2] * b[1], y = a[2] * b[0] - a[0] * b[2], z = a[0] * b[1] - a[1] * b[0];
    out[0] = x;
    out[1] = y;
    out[2] = z;
}

bool Normalize(float* v) {
    const float length = std::sqrt(Dot(v, v));
    // Written so that a length that is not a number fails too. The vector is then left as it was.
    if (!(length > 1e-30f) || !std::isfinite(length))
        return false;
    for (int axis = 0; axis < 3; ++axis)
        v[axis] /= length;
    return true;
}

}  // namespace

bool CProjection::Set(const float* eyePoint, const float* target, const float* up, float viewWidth, float viewHeight,
                      bool perspective, int windowWidth, int windowHeight, float near, float far) {
    float back[3], right[3], top[3];
    for (int axis = 0; axis < 3; ++axis) {
        eye[axis] = eyePoint[axis];
        back[axis] = eyePoint[axis] - target[axis];
    }
    distance = std::sqrt(Dot(back, back));
    if (!Normalize(back) || windowWidth < 1 || windowHeight < 1)
        return false;
    Cross(up, back, right);
    if (!Normalize(right)) {
        // Straight along its up direction a camera still has a picture.
        const float other[3] = {0, std::fabs(back[1]) < 0.9f ? 1.0f : 0.0f, std::fabs(back[1]) < 0.9f ? 0.0f : 1.0f};
        // Looking straight down with up along y, other is the z axis: right becomes (-1, 0, 0) and
        // top (0, 0, 1).
        Cross(other, back, right);
        Normalize(right);
    }
    Cross(back, right, top);
    width = windowWidth;
    height = windowHeight;
    isPerspective = perspective;
    for (int axis = 0; axis < 3; ++axis) {
        forward[axis] = -back[axis];
        view[axis * 4 + 0] = right[axis];
        view[axis * 4 + 1] = top[axis];
        view[axis * 4 + 2] = back[axis];
        view[axis * 4 + 3] = 0;
    }
    view[12] = -Dot(right, eye);
    view[13] = -Dot(top, eye);
    view[14] = -Dot(back, eye);
    view[15] = 1;

    // Width and height are always visible; the other side grows with the window's shape.
    viewWidth = std::max(std::fabs(viewWidth), 1e-20f);
    viewHeight = std::max(std::fabs(viewHeight), 1e-20f);
    // The larger wins: a view of 4 by 3 in a window of 800 by 300 gives 0.005 and 0.01, so a pixel
    // is 0.01 and 8 by 3 is visible.
    unit = std::max(viewWidth / float(width), viewHeight / float(height));
    const float halfWidth = unit * float(width) / 2, halfHeight = unit * float(height) / 2;
    float projection[16] = {};
    if (perspective) {
        // Far is settled first because near depends on it. Depth loses precision as far / near
        // grows, so near is at least 1/5000 of far: 0.2 for a far of 1000.
        far = std::max(far, distance * 1e-3f);
        near = std::max(near, far * 2e-4f);
        if (near >= far)
            near = far / 2;
        // Makes the plane through the target fill the window, so that unit holds there.
        projection[0] = distance / halfWidth;
        projection[5] = distance / halfHeight;
        projection[10] = -(far + near) / (far - near);
        projection[11] = -1;
        projection[14] = -2 * far * near / (far - near);
    } else {
        if (!(far > near))
            far = near + 1;
        projection[0] = 1 / halfWidth;
        projection[5] = 1 / halfHeight;
        projection[10] = -2 / (far - near);
        projection[14] = -(far + near) / (far - near);
        projection[15] = 1;
    }
    std::copy_n(projection, 16, lens);
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) {
            float sum = 0;
            for (int inner = 0; inner < 4; ++inner)
                sum += view[row * 4 + inner] * projection[inner * 4 + column];
            clip[row * 4 + column] = sum;
        }
    // Needs the finished clip and puts the viewport at 0, 0; a caller with another place must move
    // it after each Set.
    MoveTo(0, 0);
    // One infinite or undefined entry spoils the sum, so one test covers all six.
    return std::isfinite(clip[0] + clip[5] + clip[10] + clip[12] + clip[13] + clip[14]);
}

void CProjection::SetPixels(int windowWidth, int windowHeight, float scale) {
    *this = {};
    width = windowWidth;
    height = windowHeight;
    // With scale 2 a window of 1600 pixels is 800 units wide, and (0, 0) is its lower left corner.
    // The eye at 1e4 with far at 2e4 shows depths from 1e4 down to -1e4.
    const float ownWidth = float(width) / scale, ownHeight = float(height) / scale;
    const float middle[3] = {ownWidth / 2, ownHeight / 2, 1e4f}, target[3] = {middle[0], middle[1], 0};
    const float up[3] = {0, 1, 0};
    Set(middle, target, up, ownWidth, ownHeight, false, width, height, 0, 2e4f);
}

void CProjection::MoveTo(int newLeft, int newBottom) {
    left = newLeft;
    bottom = newBottom;
    for (int row = 0; row < 4; ++row) {
        // windowX and windowY give pixels times w and still have to be divided by it. At clip x 0
        // and w 1, width 800 and left 100 give 500.
        windowW[row] = clip[row * 4 + 3];
        windowX[row] = (clip[row * 4] + windowW[row]) * float(width) / 2 + windowW[row] * float(left);
        windowY[row] = (clip[row * 4 + 1] + windowW[row]) * float(height) / 2 + windowW[row] * float(bottom);
    }
}

bool CProjection::IsEqual(const CProjection& other) const {
    return width == other.width && height == other.height && left == other.left && bottom == other.bottom &&
           std::equal(clip, clip + 16, other.clip) && std::equal(view, view + 16, other.view);
}

bool CProjection::GetRect(const float* low, const float* high, float rect[4]) const {
    // Here w is 1 everywhere, so half sizes times absolute coefficients give the reach without a
    // visit to the corners. The rectangle is filled even when the answer is false.
    if (!isPerspective) {  // the middle, and how far the sides reach
        float x = windowX[3], y = windowY[3], halfX = 0, halfY = 0;
        for (int axis = 0; axis < 3; ++axis) {
            const float middle = (low[axis] + high[axis]) / 2, half = (high[axis] - low[axis]) / 2;
            x += windowX[axis] * middle;
            y += windowY[axis] * middle;
            halfX += std::fabs(windowX[axis]) * half;
            halfY += std::fabs(windowY[axis]) * half;
        }
        rect[0] = x - halfX;
        rect[1] = y - halfY;
        rect[2] = x + halfX;
        rect[3] = y + halfY;
        return rect[2] >= float(left) && rect[3] >= float(bottom) && rect[0] <= float(left + width) &&
               rect[1] <= float(bottom + height);
    }
    rect[0] = rect[1] = HUGE_VALF;
    rect[2] = rect[3] = -HUGE_VALF;
    for (int corner = 0; corner < 8; ++corner) {
        const float x = corner & 1 ? high[0] : low[0], y = corner & 2 ? high[1] : low[1],
                    z = corner & 4 ? high[2] : low[2];
        const float w = windowW[0] * x + windowW[1] * y + windowW[2] * z + windowW[3];
        if (w <= 1e-6f * unit) {  // beside or behind the eye: it may be anywhere
            rect[0] = float(left);
            rect[1] = float(bottom);
            rect[2] = float(left + width);
            rect[3] = float(bottom + height);
            return true;
        }
        const float px = (windowX[0] * x + windowX[1] * y + windowX[2] * z + windowX[3]) / w;
        const float py = (windowY[0] * x + windowY[1] * y + windowY[2] * z + windowY[3]) / w;
        rect[0] = std::min(rect[0], px);
        rect[1] = std::min(rect[1], py);
        rect[2] = std::max(rect[2], px);
        rect[3] = std::max(rect[3], py);
    }
    return rect[2] >= float(left) && rect[3] >= float(bottom) && rect[0] <= float(left + width) &&
           rect[1] <= float(bottom + height);
}

void CProjection::GetRay(float x, float y, float* origin, float* direction) const {
    // The offset from the middle of the window in world lengths: at unit 0.01, width 800 and left
    // 0, x 600 gives 2. Without perspective it moves the origin, with perspective it tilts the
    // direction.
    const float right = (x - float(left) - float(width) / 2) * unit, top = (y - float(bottom) - float(height) / 2) * unit;
    for (int axis = 0; axis < 3; ++axis) {
        const float aside = view[axis * 4] * right + view[axis * 4 + 1] * top;
        origin[axis] = eye[axis] + (isPerspective ? 0 : aside);
        direction[axis] = isPerspective ? aside : 0;
    }
    if (!isPerspective) {
        std::copy_n(forward, 3, direction);
        return;
    }
    // The target's plane lies where unit was measured.
    for (int axis = 0; axis < 3; ++axis)
        direction[axis] += forward[axis] * distance;
    // Length 1 makes distances along the ray world lengths.
    Normalize(direction);
}
