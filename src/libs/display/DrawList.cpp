/*
 * Compares, bounds and traces the entries of a draw list. Items are compared by what shows in the
 * picture, so that two lists can be matched without regard to object ids. Paths are stored as
 * links from a part to its parent, shared by the items below, and are followed upwards by index
 * into paths.
 */
#include "libs/display/DrawList.h"

#include <cmath>
#include <cstring>

// Fields without influence on the picture, such as object, parent and canHit, are left out, and
// the line colour counts only when edges show. The memcmp calls compare bits, so 0 and -0 count as
// different.
bool CDrawItem::LooksLike(const CDrawItem& other) const {
    return path == other.path && mesh == other.mesh && image == other.image && camera == other.camera && kind == other.kind &&
           layer == other.layer && hasEdges == other.hasEdges && size == other.size && pattern == other.pattern &&
           spriteWidth == other.spriteWidth && spriteHeight == other.spriteHeight &&
           std::memcmp(colour, other.colour, sizeof colour) == 0 &&
           (!hasEdges || std::memcmp(lineColour, other.lineColour, sizeof lineColour) == 0) && std::memcmp(rows, other.rows, sizeof rows) == 0;
}

// Moves the middle of the box and adds up the half sizes with absolute factors, so mirrored axes
// still give low <= high. For a row (-2, 0, 0, 5) and an own x from 0 to 1, the middle is 4 and
// the half 1: the result runs from 3 to 5.
void CDrawItem::ToWorld(const float* ownLow, const float* ownHigh, float* worldLow, float* worldHigh) const {
    for (int row = 0; row < 3; ++row) {
        const float* r = rows + row * 4;
        float middle = r[3], half = 0;
        for (int axis = 0; axis < 3; ++axis) {
            middle += r[axis] * (ownLow[axis] + ownHigh[axis]) / 2;
            half += std::fabs(r[axis]) * (ownHigh[axis] - ownLow[axis]) / 2;
        }
        worldLow[row] = middle - half;
        worldHigh[row] = middle + half;
    }
}

bool CDrawList::CLight::operator==(const CLight& other) const {
    const CSceneLight &a = light, &b = other.light;
    return a.kind == b.kind && std::equal(a.colour, a.colour + 3, b.colour) && a.position == b.position &&
           a.direction == b.direction && a.angle == b.angle && a.followsCamera == b.followsCamera &&
           matrix == other.matrix;
}

void CDrawList::Clear() {
    items.clear();
    paths.clear();
    cameras.clear();
    lights.clear();
}

CBox3 CDrawList::GetBox(int camera) const {
    CBox3 box;
    for (const CDrawItem& item : items)
        if (item.camera == camera && item.layer != EDrawLayer::over)
            box.Merge(CBox3({item.low[0], item.low[1], item.low[2]}, {item.high[0], item.high[1], item.high[2]}));
    return box;
}

// The item's own object comes first and the topmost one last; a parent of -1 ends the walk.
std::vector<int> CDrawList::GetPath(const CDrawItem& item) const {
    std::vector<int> path{item.object};
    for (int at = item.parent; at >= 0; at = paths[at].parent)
        path.push_back(paths[at].object);
    return path;
}
