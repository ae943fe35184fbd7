/*
 * Finds the drawn items under a point or in a rectangle of the window. SetScene sorts the items
 * into those whose boxes go into a tree, which are the meshes of the first camera, and the others,
 * which are tested one by one. HitPoint sends a ray through the tree, adds hits from the others
 * and sorts them front to back; HitRect tests the items in list order. The list and the
 * projections are kept by pointer, so both must stay alive and unchanged until the next SetScene.
 */
#include "libs/display/PickEngine.h"

#include <algorithm>
#include <cmath>

#include "libs/display/PickTree.h"

namespace {

// Stands for no limit; rays of parallel views also start at its negative.
constexpr float kFar = 1e30f;

// The kind as a bit for the mask in the filter: a kind of value 2 gives 4. The filter's bits must
// therefore follow the order of EDrawKind.
int GetKind(const CDrawItem& item) {
    return 1 << static_cast<int>(item.kind);
}

void ToWorld(const CDrawItem& item, const float* point, float* out) {
    for (int row = 0; row < 3; ++row) {
        // Three rows of four numbers, the last of each row being the shift.
        const float* r = item.rows + row * 4;
        out[row] = r[0] * point[0] + r[1] * point[1] + r[2] * point[2] + r[3];
    }
}

// A point or a direction of the world in the item's own coordinates. False when the item is flat.
bool FromWorld(const CDrawItem& item, const float* origin, const float* direction, float* ownOrigin,
               float* ownDirection) {
    // Solves by Cramer's rule: a, b and c are the columns of the matrix, and their cross products
    // divided by the determinant are the rows of its inverse. The direction is not brought back to
    // unit length, so a distance along the ray means the same in both systems. In an item scaled
    // by 2, the direction (1, 0, 0) becomes (0.5, 0, 0), and distance 10 reaches 5 in its own
    // coordinates.
    const float* r = item.rows;
    const double a[3] = {r[0], r[4], r[8]}, b[3] = {r[1], r[5], r[9]}, c[3] = {r[2], r[6], r[10]};
    const auto cross = [](const double* u, const double* v, double* out) {
        out[0] = u[1] * v[2] - u[2] * v[1];
        out[1] = u[2] * v[0] - u[0] * v[2];
        out[2] = u[0] * v[1] - u[1] * v[0];
    };
    const auto dot = [](const double* u, const double* v) { return u[0] * v[0] + u[1] * v[1] + u[2] * v[2]; };
    double bc[3], ca[3], ab[3];
    cross(b, c, bc);
    cross(c, a, ca);
    cross(a, b, ab);
    const double determinant = dot(a, bc);
    if (determinant == 0 || !std::isfinite(determinant))
        return false;
    // The shift is taken off the origin only; a direction has none.
    const double o[3] = {double(origin[0]) - r[3], double(origin[1]) - r[7], double(origin[2]) - r[11]},
                 d[3] = {direction[0], direction[1], direction[2]};
    const double* const sides[3] = {bc, ca, ab};
    for (int axis = 0; axis < 3; ++axis) {
        ownOrigin[axis] = float(dot(sides[axis], o) / determinant);
        ownDirection[axis] = float(dot(sides[axis], d) / determinant);
    }
    return true;
}

// A corner in pixels times w, and w.
struct CCorner {
    float x, y, w;
};

// Leaves the division by w to the caller, because w may be zero or negative for points beside or
// behind the eye.
CCorner ToWindow(const CProjection& projection, const float* p) {
    const auto dot = [&](const float* row) { return row[0] * p[0] + row[1] * p[1] + row[2] * p[2] + row[3]; };
    return {dot(projection.windowX), dot(projection.windowY), dot(projection.windowW)};
}

// Cuts a shape of some corners at the sides of a rectangle; true when something is left.
bool MeetsRect(std::vector<CCorner>& shape, const float* rect) {
    // Keeps the corners where inside is not negative and adds one wherever an edge crosses zero.
    // Edges run around the shape, so a line of two corners is walked there and back and gets its
    // crossing twice, which does not change the answer.
    const auto cut = [&](const auto& inside) {
        std::vector<CCorner> left;
        for (size_t index = 0; index < shape.size(); ++index) {
            const CCorner &a = shape[index], &b = shape[(index + 1) % shape.size()];
            const float here = inside(a), next = inside(b);
            if (here >= 0)
                left.push_back(a);
            if ((here < 0) != (next < 0)) {
                // With 3 here and -1 next, the crossing lies at 3 / 4 of the edge.
                const float part = here / (here - next);
                left.push_back({a.x + (b.x - a.x) * part, a.y + (b.y - a.y) * part, a.w + (b.w - a.w) * part});
            }
        }
        shape.swap(left);
        return !shape.empty();
    };
    // The cut at w comes first: the other four compare against the rectangle times w, which holds
    // only for positive w. Each cut works on what the one before left, and an empty shape ends the
    // chain.
    return cut([](const CCorner& c) { return c.w - 1e-6f; }) && cut([&](const CCorner& c) { return c.x - rect[0] * c.w; }) &&
           cut([&](const CCorner& c) { return c.y - rect[1] * c.w; }) &&
           cut([&](const CCorner& c) { return rect[2] * c.w - c.x; }) &&
           cut([&](const CCorner& c) { return rect[3] * c.w - c.y; });
}

// A corner on the border counts as inside, one with w of zero or less as outside.
bool IsOutside(const CCorner& corner, const float* rect) {
    return corner.w <= 0 || corner.x < rect[0] * corner.w || corner.x > rect[2] * corner.w ||
           corner.y < rect[1] * corner.w || corner.y > rect[3] * corner.w;
}

}  // namespace

void CPickEngine::SetScene(const CDrawList& list, const std::vector<CProjection>& projections, float scale) {
    m_scale = scale;
    m_list = &list;
    m_projections = &projections;
    std::vector<CTreeBox> boxes;
    m_inTree.clear();
    m_others.clear();
    boxes.reserve(list.items.size());
    for (uint32_t index = 0; index < list.items.size(); ++index) {
        const CDrawItem& item = list.items[index];
        // Thin things are hit beside themselves, and other cameras have rays of their own.
        if (item.kind != EDrawKind::mesh || item.camera != 0 || item.layer == EDrawLayer::over) {
            m_others.push_back(index);
            continue;
        }
        CTreeBox& box = boxes.emplace_back();
        std::copy_n(item.low, 3, box.low);
        std::copy_n(item.high, 3, box.high);
        m_inTree.push_back(index);
    }
    // The tree knows only boxes and their numbers, so it is kept when these are unchanged.
    // m_inTree has been filled anew by then, which matters when, say, an added line shifts the
    // item indices but leaves the boxes alike.
    if (boxes == m_boxes)
        return;
    m_tree.Build(boxes);
    m_boxes = std::move(boxes);
}

// Fully transparent items are never hit. A negative scope means no limit; otherwise the item or
// one of its ancestors must be the object of the scope.
bool CPickEngine::IsWanted(const CDrawItem& item, const CPickFilter& filter) const {
    if (!item.canHit || item.colour[3] <= 0 || !(filter.kinds & GetKind(item)))
        return false;
    if (filter.scope < 0 || item.object == filter.scope)
        return true;
    // Climbs the paths by their parent numbers until a negative one, with which the chain has to
    // end.
    for (int at = item.parent; at >= 0; at = m_list->paths[at].parent)
        if (m_list->paths[at].object == filter.scope)
            return true;
    return false;
}

// The range from and to is in distances along the world ray, which FromWorld preserves. The hit is
// written only on success.
bool CPickEngine::HitMesh(const CDrawItem& item, const float* origin, const float* direction, float from, float to,
                          CPickHit* hit) const {
    float ownOrigin[3], ownDirection[3];
    CPickTree::CHit found;
    if (!FromWorld(item, origin, direction, ownOrigin, ownDirection) ||
        !CPickTree::Get(item.mesh)->HitRay(*item.mesh, ownOrigin, ownDirection, from, to, &found))
        return false;
    hit->distance = found.distance;
    hit->triangle = static_cast<int>(found.triangle);
    hit->point = CVector3(origin[0], origin[1], origin[2]) +
                 CVector3(direction[0], direction[1], direction[2]) * found.distance;
    // Picks the corner of the triangle closest to the hit. It is measured in the world, because an
    // uneven scale can make another corner the closest in the item's own coordinates.
    float nearest = HUGE_VALF;
    for (int corner = 0; corner < 3; ++corner) {
        const uint32_t vertex = item.mesh->indices[size_t(found.triangle) * 3 + corner];
        float world[3];
        ToWorld(item, item.mesh->vertices[vertex].position, world);
        const float distance = hit->point.GetDistance({world[0], world[1], world[2]});
        if (distance < nearest) {
            nearest = distance;
            hit->vertex = static_cast<int>(item.mesh->GetPoint(vertex));
        }
    }
    return true;
}

// Lines and points are hit within some pixels, sprites as whole plates.
bool CPickEngine::HitThin(const CDrawItem& item, float x, float y, float reach, CPickHit* hit) const {
    const CProjection& projection = GetProjection(item);
    // Fills the hit from a point of the world; its distance is taken from the eye along the
    // viewing direction.
    const auto take = [&](const float* world, int vertex, int number) {
        const CVector3 point(world[0], world[1], world[2]);
        hit->point = point;
        hit->vertex = vertex;
        hit->triangle = number;
        hit->distance = (point - CVector3(projection.eye[0], projection.eye[1], projection.eye[2]))
                            .Dot({projection.forward[0], projection.forward[1], projection.forward[2]});
    };
    if (item.kind == EDrawKind::sprite) {
        // A sprite has its middle at low and a size in pixels that does not depend on depth. It
        // has no vertex or triangle, hence the two -1.
        const CCorner middle = ToWindow(projection, item.low);
        if (middle.w <= 0 || std::fabs(middle.x / middle.w - x) > item.spriteWidth * m_scale / 2 ||
            std::fabs(middle.y / middle.w - y) > item.spriteHeight * m_scale / 2)
            return false;
        take(item.low, -1, -1);
        return true;
    }
    float rect[4];
    // Reach plus half the thickness, at least half a pixel, in window pixels: reach 3, size 4 and
    // scale 2 give 10.
    const float border = (reach + std::max(item.size / 2, 0.5f)) * m_scale;
    // Saves going through the mesh when the point is farther than the border from the item's box
    // in the window.
    if (!projection.GetRect(item.low, item.high, rect) || x < rect[0] - border || y < rect[1] - border ||
        x > rect[2] + border || y > rect[3] + border)
        return false;
    // Points run through the same code as lines whose two ends are one vertex; length is then 0
    // and part stays 0.
    const size_t step = item.kind == EDrawKind::lines ? 2 : 1;
    float nearest = border;
    bool isFound = false;
    for (size_t first = 0; first + step <= item.mesh->indices.size(); first += step) {
        const uint32_t a = item.mesh->indices[first], b = item.mesh->indices[first + step - 1];
        float from[3], to[3], middle[3];
        ToWorld(item, item.mesh->vertices[a].position, from);
        ToWorld(item, item.mesh->vertices[b].position, to);
        const CCorner start = ToWindow(projection, from), end = ToWindow(projection, to);
        if (start.w <= 0 || end.w <= 0)
            continue;
        const float ax = start.x / start.w, ay = start.y / start.w, dx = end.x / end.w - ax, dy = end.y / end.w - ay;
        const float length = dx * dx + dy * dy;
        const float part = length > 0 ? std::clamp(((x - ax) * dx + (y - ay) * dy) / length, 0.0f, 1.0f) : 0;
        const float distance = std::hypot(ax + dx * part - x, ay + dy * part - y);
        // nearest starts at the border, so a hit exactly on it counts, and of equally near ones
        // the last wins.
        if (distance > nearest)
            continue;
        nearest = distance;
        isFound = true;
        // Equal steps in the window are not equal in depth.
        const float along = part * start.w / (part * start.w + (1 - part) * end.w);
        // Halfway in the window between ends with w 1 and 3, along is 0.25, so the point lies
        // closer to the start.
        for (int axis = 0; axis < 3; ++axis)
            middle[axis] = from[axis] + (to[axis] - from[axis]) * along;
        // The vertex is the end nearer in the window; the number counts lines or points, not
        // indices.
        take(middle, static_cast<int>(item.mesh->GetPoint(part < 0.5f ? a : b)), static_cast<int>(first / step));
    }
    return isFound;
}

// Done last, so that paths are looked up only for hits that are handed out.
void CPickEngine::Finish(const CDrawItem& item, CPickHit* hit) const {
    hit->object = item.object;
    hit->path = m_list->GetPath(item);
}

void CPickEngine::HitPoint(float x, float y, const CPickFilter& filter, std::vector<CPickHit>* hits) const {
    hits->clear();
    if (!m_list || m_projections->empty())
        return;
    struct CFound {
        int front;  // the layer over everything, then insets, then the rest
        CPickHit hit;
        const CDrawItem* item;
    };
    std::vector<CFound> found;
    const CProjection& projection = (*m_projections)[0];
    float origin[3], direction[3];
    projection.GetRay(x, y, origin, direction);
    // A perspective ray starts at the eye, so nothing behind it is hit. A parallel view has no
    // such start and looks both ways.
    float from = projection.isPerspective ? 0 : -kFar, nearest = kFar;
    // A zero component gives infinity: a ray parallel to two sides of a box is then not limited by
    // them when it runs between them, and misses when it runs beside them.
    const float inverse[3] = {1 / direction[0], 1 / direction[1], 1 / direction[2]};
    if (filter.kinds & CPickFilter::faces)
        m_tree.Visit(
            [&](const CTreeBox& box) {
                // Cuts the ray at the three pairs of sides; what remains between enter and leave
                // lies in the box. When only the nearest hit is asked for, boxes beyond the best
                // one so far are passed over.
                float enter = from, leave = filter.isNearestOnly ? nearest : kFar;
                for (int axis = 0; axis < 3; ++axis) {
                    const float a = (box.low[axis] - origin[axis]) * inverse[axis],
                                b = (box.high[axis] - origin[axis]) * inverse[axis];
                    enter = std::max(enter, std::min(a, b));
                    leave = std::min(leave, std::max(a, b));
                }
                // The slack, 0.001 at a distance of 100, keeps rounding from losing flat boxes,
                // where both ends coincide.
                return enter <= leave + std::fabs(leave) * 1e-5f;
            },
            [&](uint32_t number) {
                // The tree counts its boxes in the order SetScene added them; m_inTree leads back
                // to the item.
                const CDrawItem& item = m_list->items[m_inTree[number]];
                CPickHit hit;
                if (!IsWanted(item, filter) ||
                    !HitMesh(item, origin, direction, from, filter.isNearestOnly ? nearest : kFar, &hit))
                    return;
                nearest = std::min(nearest, hit.distance);
                found.push_back({0, std::move(hit), &item});
            });
    for (const uint32_t index : m_others) {
        const CDrawItem& item = m_list->items[index];
        if (!IsWanted(item, filter))
            continue;
        const CProjection& own = GetProjection(item);
        // Each camera shows its items only within its own part of the window.
        if (x < float(own.left) || y < float(own.bottom) || x > float(own.left + own.width) ||
            y > float(own.bottom + own.height))
            continue;
        CPickHit hit;
        bool isHit;
        if (item.kind == EDrawKind::mesh) {
            // Overwrites the ray of the first camera, so this loop has to come after the visit of
            // the tree. The range is not limited by nearest, because an item in front by layer or
            // camera wins even when it is farther away.
            own.GetRay(x, y, origin, direction);
            isHit = HitMesh(item, origin, direction, own.isPerspective ? 0 : -kFar, kFar, &hit);
        } else {
            isHit = HitThin(item, x, y, filter.reach, &hit);
        }
        // An item of the top layer at distance 90 comes before one of camera 1 at 5, and that
        // before one of camera 0 at 1. This needs camera numbers below 0x10000.
        if (isHit)
            found.push_back({item.layer == EDrawLayer::over ? 0x10000 : item.camera, std::move(hit), &item});
    }
    // Stable, so hits at equal distance stay in the order found: those from the tree first, then
    // the others in list order.
    std::stable_sort(found.begin(), found.end(), [](const CFound& a, const CFound& b) {
        return a.front != b.front ? a.front > b.front : a.hit.distance < b.hit.distance;
    });
    if (filter.isNearestOnly && found.size() > 1)
        found.resize(1);
    for (CFound& each : found) {
        Finish(*each.item, &each.hit);
        hits->push_back(std::move(each.hit));
    }
}

// With sticksOut the question is whether some part lies outside the rectangle, without it whether
// some part lies within. The box of the item is tried first, and only when it leaves the answer
// open are lines, points or triangles looked at.
bool CPickEngine::MeetsRect(const CDrawItem& item, const float* rect, bool sticksOut) const {
    const CProjection& projection = GetProjection(item);
    if (item.kind == EDrawKind::sprite) {
        const CCorner middle = ToWindow(projection, item.low);
        // Behind the eye a sprite counts as outside.
        if (middle.w <= 0)
            return sticksOut;
        const float x = middle.x / middle.w, y = middle.y / middle.w, w = item.spriteWidth * m_scale / 2,
                    h = item.spriteHeight * m_scale / 2;
        return sticksOut ? x - w < rect[0] || y - h < rect[1] || x + w > rect[2] || y + h > rect[3]
                         : x + w >= rect[0] && y + h >= rect[1] && x - w <= rect[2] && y - h <= rect[3];
    }
    const auto project = [&](uint32_t vertex) {
        float world[3];
        ToWorld(item, item.mesh->vertices[vertex].position, world);
        return ToWindow(projection, world);
    };
    // 1: a box lies within the rectangle, -1: outside of it, 0: neither.
    const auto place = [&](const float* low, const float* high) {
        // Comparisons with w turn around when w is negative, so the counts beside a side are used
        // only when no corner is behind. All eight must be beyond the same side: four to the left
        // and four to the right give 0, since the box may cross the rectangle.
        int inside = 0, beside[4] = {}, behind = 0;
        for (int corner = 0; corner < 8; ++corner) {
            const float point[3] = {corner & 1 ? high[0] : low[0], corner & 2 ? high[1] : low[1],
                                    corner & 4 ? high[2] : low[2]};
            const CCorner at = ToWindow(projection, point);
            behind += at.w <= 0;
            beside[0] += at.x < rect[0] * at.w;
            beside[1] += at.y < rect[1] * at.w;
            beside[2] += at.x > rect[2] * at.w;
            beside[3] += at.y > rect[3] * at.w;
            inside += !IsOutside(at, rect);
        }
        return inside == 8 ? 1 : behind == 8 || (behind == 0 && *std::max_element(beside, beside + 4) == 8) ? -1 : 0;
    };
    // A box wholly inside or outside settles it for everything it holds.
    if (const int where = place(item.low, item.high))
        return sticksOut ? where < 0 : where > 0;
    if (item.kind != EDrawKind::mesh) {
        const size_t step = item.kind == EDrawKind::lines ? 2 : 1;
        for (size_t first = 0; first + step <= item.mesh->indices.size(); first += step) {
            std::vector<CCorner> shape{project(item.mesh->indices[first]), project(item.mesh->indices[first + step - 1])};
            if (sticksOut ? IsOutside(shape[0], rect) || IsOutside(shape[1], rect) : ::MeetsRect(shape, rect))
                return true;
        }
        return false;
    }
    return CPickTree::Get(item.mesh)->Search(
        *item.mesh,
        [&](const CTreeBox& box) {
            // Boxes of the tree are in the item's own coordinates. One wholly inside holds nothing
            // that sticks out, and one wholly outside nothing that meets the rectangle, so those
            // are not worth entering.
            CTreeBox world;
            item.ToWorld(box.low, box.high, world.low, world.high);
            return place(world.low, world.high) != (sticksOut ? 1 : -1);
        },
        [&](const uint32_t* corners) {
            std::vector<CCorner> shape{project(corners[0]), project(corners[1]), project(corners[2])};
            // Corners are enough to tell whether a triangle sticks out, because the rectangle is
            // convex. For meeting it they are not: a large triangle can cover the rectangle with
            // all corners outside, so it is cut instead.
            return sticksOut ? std::any_of(shape.begin(), shape.end(),
                                           [&](const CCorner& corner) { return IsOutside(corner, rect); })
                             : ::MeetsRect(shape, rect);
        });
}

void CPickEngine::HitRect(float left, float bottom, float right, float top, bool sticksOut, const CPickFilter& filter,
                          std::vector<CPickHit>* hits) const {
    hits->clear();
    if (!m_list || m_projections->empty())
        return;
    // Puts the sides in order, so the rectangle may be drawn from any corner.
    const float rect[4] = {std::min(left, right), std::min(bottom, top), std::max(left, right), std::max(bottom, top)};
    for (const CDrawItem& item : m_list->items) {
        if (!IsWanted(item, filter) || !MeetsRect(item, rect, sticksOut))
            continue;
        CPickHit hit;
        // No single place was hit, so the middle of the item's box stands in: 2 and 6 give 4 on an
        // axis.
        hit.point = CVector3(item.low[0] + item.high[0], item.low[1] + item.high[1], item.low[2] + item.high[2]) * 0.5f;
        Finish(item, &hit);
        hits->push_back(std::move(hit));
    }
}
