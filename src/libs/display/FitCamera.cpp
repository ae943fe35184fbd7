/*
 * Places a camera so that the items of one camera number fill its view, while keeping the
 * direction of the earlier one. GetOutline collects sample points in world coordinates;
 * GetFittingCamera projects them, shifts the target to the middle of what they cover, and repeats
 * this because the shift changes the perspective. The last measurement gives width and height.
 */
#include "libs/display/FitCamera.h"

#include <algorithm>
#include <cmath>

namespace {

// Points that say how large the shown things are: all corners of small meshes, some of large ones.
std::vector<CVector3> GetOutline(const CDrawList& from, size_t camera) {
    std::vector<CVector3> points;
    for (const CDrawItem& item : from.items) {
        if (item.camera != camera || item.layer == EDrawLayer::over)
            continue;
        // A count of 0 makes the item stand in with the eight corners of its box. This holds for
        // items without mesh points and for lists of 1000 items or more, where walking the
        // vertices would take too long.
        const size_t count = item.mesh && from.items.size() < 1000 ? item.mesh->vertices.size() : 0;
        const CVector3 low(item.low[0], item.low[1], item.low[2]), high(item.high[0], item.high[1], item.high[2]);
        for (int corner = 0; corner < 8 && count == 0; ++corner)
            points.push_back(CBox3(low, high).GetCorner(corner));
        // Takes at most about 5000 points of a mesh: 20000 vertices give a step of 5 and thus 4000
        // points.
        for (size_t index = 0; index < count; index += 1 + count / 5000) {
            const float* p = item.mesh->vertices[index].position;
            const float* r = item.rows;
            points.emplace_back(r[0] * p[0] + r[1] * p[1] + r[2] * p[2] + r[3],
                                r[4] * p[0] + r[5] * p[1] + r[6] * p[2] + r[7],
                                r[8] * p[0] + r[9] * p[1] + r[10] * p[2] + r[11]);
        }
    }
    return points;
}

}  // namespace

CViewCamera GetFittingCamera(const CDrawList& list, size_t number, const CViewCamera& before) {
    CViewCamera camera = before;
    CVector3 back = before.eye - before.target;
    if (!(back.Length() > 0) || !back.IsFinite()) {
        back = {0.45f, 0.49f, 0.75f};
        camera.up = {0, 1, 0};
    }
    const std::vector<CVector3> points = GetOutline(list, number);
    const CBox3 box = list.GetBox(static_cast<int>(number));
    const float size = box.IsEmpty() ? 1 : std::max(box.GetDiagonal(), 1e-6f);
    back = back.GetNormalized();
    const CVector3 right = camera.up.GetCross(back).GetNormalized(), up = back.GetCross(right);
    camera.target = box.GetCenter();
    // What the points cover, seen from there. Moving the camera aside changes it a little, near points more than far ones.
    constexpr int kMoves = 6;
    float halfWidth = 0, halfHeight = 0;
    for (int round = 0; round <= kMoves; ++round) {
        float rect[4] = {0, 0, 0, 0};
        for (size_t index = 0; index < points.size(); ++index) {
            const CVector3 offset = points[index] - camera.target;
            // Size on the plane through the target, for an eye 1.5 * size away. With size 10, a
            // point 5 nearer to the eye gets 15 / (15 - 5) = 1.5. The factor must agree with the
            // distance used for camera.eye below.
            const float scale = camera.IsPerspective() ? 1.5f * size / (1.5f * size - back.Dot(offset)) : 1;
            const float x = right.Dot(offset) * scale, y = up.Dot(offset) * scale;
            rect[0] = index ? std::min(rect[0], x) : x;
            rect[1] = index ? std::min(rect[1], y) : y;
            rect[2] = index ? std::max(rect[2], x) : x;
            rect[3] = index ? std::max(rect[3], y) : y;
        }
        // The target may still be slightly off the middle, so the wider side counts: -3 to 4 gives
        // 4.
        halfWidth = std::max(-rect[0], rect[2]);
        halfHeight = std::max(-rect[1], rect[3]);
        // The last round only measures; moving the target after it would make the half sizes out
        // of date.
        if (round < kMoves)
            camera.target = camera.target + right * ((rect[0] + rect[2]) / 2) + up * ((rect[1] + rect[3]) / 2);
    }
    camera.eye = camera.target + back * (size * 1.5f);
    // Two halves plus a margin of 6 percent. The lower bound keeps the view from shrinking to
    // nothing for a single point or a line seen end on.
    camera.width = std::max(halfWidth, size * 0.01f) * 2.12f;
    camera.height = std::max(halfHeight, size * 0.01f) * 2.12f;
    return camera;
}
