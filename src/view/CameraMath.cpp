/*
 * Pure camera arithmetic: each function takes its cameras or points by value or const reference
 * and returns a new result. A trackball turn takes two steps, first both pointer places through
 * TrackballPoint, then the pair through TrackballTurn. MixCameras turns both cameras into axis
 * matrices, finds the single turn between them and applies a share of it.
 */
#include "view/CameraMath.h"

#include <algorithm>
#include <cmath>

#include "libs/geometry/Matrix4.h"

namespace {

constexpr float kBall = 0.5f;
constexpr float kTurn = 1.57079633f;  // radians for one unit of view coordinates

// The axes of a camera as a matrix: right, up, back.
CMatrix4 GetAxes(const CViewCamera& camera) {
    const CVector3 back = (camera.eye - camera.target).GetNormalized();
    CVector3 right = camera.up.GetCross(back).GetNormalized();
    // With up along the line of sight the cross product vanishes, so a world axis stands in: y, or
    // z where the view itself runs close to y.
    if (right.Length() == 0)
        right = (std::fabs(back.y) < 0.9f ? CVector3(0, 1, 0) : CVector3(0, 0, 1)).GetCross(back).GetNormalized();
    const CVector3 up = back.GetCross(right);
    const float m[16] = {right.x, right.y, right.z, 0, up.x, up.y, up.z, 0, back.x, back.y, back.z, 0, 0, 0, 0, 1};
    return CMatrix4(m);
}

// Axis, as long as the angle, of the turn that a matrix of three axes stands for.
CVector3 GetTurn(const CMatrix4& turn) {
    const float* const m = turn.m;
    const float cosine = std::clamp((m[0] + m[5] + m[10] - 1) / 2, -1.0f, 1.0f), angle = std::acos(cosine);
    // The differences across the diagonal give the axis times twice the sine of the angle. They
    // vanish both at no turn and at half a turn, and the sign of the cosine tells these apart.
    CVector3 axis(m[6] - m[9], m[8] - m[2], m[1] - m[4]);
    if (axis.Length() < 1e-5f) {
        if (cosine > 0)
            return {0, 0, 0};
        // Half a turn: the axis stands in the diagonal.
        axis = {std::sqrt(std::max(0.0f, (m[0] + 1) / 2)), std::sqrt(std::max(0.0f, (m[5] + 1) / 2)), std::sqrt(std::max(0.0f, (m[10] + 1) / 2))};
        // Roots lose the signs, so they are taken relative to one component that is not small. The
        // overall sign is free, as half a turn about either direction ends the same.
        if (axis.x > 0.1f) {
            axis.y = std::copysign(axis.y, m[1] + m[4]);
            axis.z = std::copysign(axis.z, m[2] + m[8]);
        } else {
            axis.z = std::copysign(axis.z, m[6] + m[9]);
        }
    }
    return axis.GetNormalized() * angle;
}

float Mix(float from, float to, float share) {
    return from + (to - from) * share;
}

}  // namespace

CVector3 TrackballPoint(const CVector3& p) {
    // The ball reaches the root of 2 across and 1 in depth, so its rim passes through the view
    // corner (1, 1). The point (1, 0) gets z = 0.707, while (2, 0) is drawn in to (1.414, 0, 0).
    const float square = (p.x * p.x + p.y * p.y) * kBall, length = std::sqrt(square);
    return length > 1 ? CVector3(p.x / length, p.y / length, 0) : CVector3(p.x, p.y, std::sqrt(1 - square));
}

CVector3 TrackballTurn(const CVector3& from, const CVector3& to, float pointerWay) {
    // The two points give the axis alone; the angle comes from the pointer's way, 0.5 making 45
    // degrees.
    const CVector3 axis = from.GetCross(to);
    return axis.Length() > 1e-7f ? axis.GetNormalized() * (pointerWay * kTurn) : CVector3();
}

CViewCamera ZoomAbout(const CViewCamera& camera, const CVector3& point, float factor) {
    CViewCamera result = camera;
    result.width *= factor;
    result.height *= factor;
    // The point may lie far in front or behind; without a perspective only its place in the window counts.
    CVector3 centre = point;
    if (!camera.IsPerspective()) {
        const CVector3 forward = (camera.target - camera.eye).GetNormalized();
        // Moves the point into the plane through the target that faces the camera, so eye and
        // target shift only sideways. At factor 0.9, a target 10 units beside the point ends 9
        // units beside it.
        centre = point - forward * (point - camera.target).Dot(forward);
        const CVector3 offset = (camera.target - centre) * (factor - 1);
        result.eye = camera.eye + offset;
        result.target = camera.target + offset;
        return result;
    }
    result.eye = centre + (camera.eye - centre) * factor;
    result.target = centre + (camera.target - centre) * factor;
    return result;
}

CViewCamera MixCameras(const CViewCamera& from, const CViewCamera& to, float share) {
    if (share >= 1)
        return to;
    const CMatrix4 start = GetAxes(from);
    // The turn is expressed in the axes of the start, which is why it is multiplied on the right
    // below.
    const CVector3 turn = GetTurn(start.GetInverse() * GetAxes(to));
    const CMatrix4 axes = turn.Length() > 0 ? start * CMatrix4::FromRotation(turn, turn.Length() * share) : start;
    CViewCamera result = to;
    result.target = from.target + (to.target - from.target) * share;
    // Sizes grow by factors, so that a long way in does not end with a jump.
    const auto grow = [&](float a, float b) { return a > 0 && b > 0 ? a * std::pow(b / a, share) : Mix(a, b, share); };
    // Halfway from a width of 100 to 1 this gives 10, where an even mix would give 50.5. Sizes
    // that are not positive have no such factor and are mixed evenly.
    result.width = grow(from.width, to.width);
    result.height = grow(from.height, to.height);
    const float distance = grow(from.eye.GetDistance(from.target), to.eye.GetDistance(to.target));
    result.eye = result.target + CVector3(axes.m[8], axes.m[9], axes.m[10]) * distance;
    result.up = {axes.m[4], axes.m[5], axes.m[6]};
    return result;
}

CViewCamera GetStandardView(const CViewCamera& camera, int view) {
    struct CSide {
        CVector3 back, up;
    };
    // Row view - 1 belongs to each number. Every up is at right angles to its back, so top and
    // bottom cannot use the y axis and take z instead.
    static const CSide kSides[] = {
        {{0, 0, 1}, {0, 1, 0}},  {{0, 0, -1}, {0, 1, 0}}, {{-1, 0, 0}, {0, 1, 0}}, {{1, 0, 0}, {0, 1, 0}},
        {{0, 1, 0}, {0, 0, -1}}, {{0, -1, 0}, {0, 0, 1}}, {{0.57735f, 0.57735f, 0.57735f}, {-0.40825f, 0.81650f, -0.40825f}},
    };
    if (view < 1 || view > static_cast<int>(std::size(kSides)))
        return camera;
    CViewCamera result = camera;
    result.eye = camera.target + kSides[view - 1].back * camera.eye.GetDistance(camera.target);
    result.up = kSides[view - 1].up;
    return result;
}
