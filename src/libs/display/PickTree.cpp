/*
 * Answers ray queries on a mesh through a tree of boxes, each around a run of up to 64 triangles.
 * Get hands out a shared tree from a locked table and builds it when there is none. The
 * constructor keeps the mesh's own triangle order unless its runs are too scattered, and then
 * sorts an index by place in space. HitRay tests the triangles of the runs that it reaches; the
 * tree does not hold the mesh, so the caller must pass the one that it was made from.
 */
#include "libs/display/PickTree.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <numeric>
#include <unordered_map>

namespace {

struct CKeptTrees {
    struct CEntry {
        std::weak_ptr<const CMesh> mesh;
        std::shared_ptr<const CPickTree> tree;
    };
    std::mutex lock;
    std::unordered_map<const CMesh*, CEntry> entries;
    size_t cleanAt = 64;
};

CKeptTrees& GetKept() {
    static auto* kept = new CKeptTrees;
    return *kept;
}

CTreeBox GetTriangleBox(const CMesh& mesh, size_t triangle) {
    CTreeBox box;
    const uint32_t* corners = &mesh.indices[triangle * 3];
    std::copy_n(mesh.vertices[corners[0]].position, 3, box.low);
    std::copy_n(box.low, 3, box.high);
    for (int corner = 1; corner < 3; ++corner)
        for (int axis = 0; axis < 3; ++axis) {
            const float value = mesh.vertices[corners[corner]].position[axis];
            box.low[axis] = std::min(box.low[axis], value);
            box.high[axis] = std::max(box.high[axis], value);
        }
    return box;
}

// Where a ray enters a box; false when it misses it between two distances.
bool EnterBox(const CTreeBox& box, const float* origin, const float* inverse, float from, float to) {
    // On each axis a and b are the distances at which the ray crosses the two sides. What is left
    // between from and to after three axes lies in the box.
    for (int axis = 0; axis < 3; ++axis) {
        const float a = (box.low[axis] - origin[axis]) * inverse[axis], b = (box.high[axis] - origin[axis]) * inverse[axis];
        // A ray within the plane of a side gives no number, which min and max then leave out.
        from = std::max(from, std::min(a, b));
        to = std::min(to, std::max(a, b));
    }
    return from <= to + std::fabs(to) * 1e-6f;
}

}  // namespace

std::shared_ptr<const CPickTree> CPickTree::Get(const CMeshPointer& mesh) {
    CKeptTrees& kept = GetKept();
    {
        const std::lock_guard guard(kept.lock);
        const auto found = kept.entries.find(mesh.get());
        // A new mesh can get the address of one that is gone, so the address alone proves nothing;
        // the weak pointer must still lead to this mesh.
        if (found != kept.entries.end() && found->second.mesh.lock() == mesh)
            return found->second.tree;
    }
    // Built outside the lock, so that a large mesh does not hold up other threads. Two threads may
    // then build a tree for the same mesh; the later one is stored and both work.
    const std::shared_ptr<const CPickTree> tree(new CPickTree(*mesh));
    const std::lock_guard guard(kept.lock);
    // Entries of dead meshes go when the table reaches its limit. With 10 left the next cleaning
    // comes at 84, so its cost is spread over many additions.
    if (kept.entries.size() >= kept.cleanAt) {
        std::erase_if(kept.entries, [](const auto& entry) { return entry.second.mesh.expired(); });
        kept.cleanAt = kept.entries.size() * 2 + 64;
    }
    kept.entries[mesh.get()] = {mesh, tree};
    return tree;
}

CPickTree::CPickTree(const CMesh& mesh) {
    const size_t triangles = mesh.GetTriangleCount();
    std::vector<CTreeBox> boxes((triangles + kRun - 1) / kRun);
    double runs = 0, single = 0;
    const auto getSize = [](const CTreeBox& box) {
        return double(box.high[0] - box.low[0]) + double(box.high[1] - box.low[1]) + double(box.high[2] - box.low[2]);
    };
    // Can run twice: the first triangle of a run overwrites the box, so nothing of an earlier
    // order remains.
    const auto fill = [&] {
        for (size_t place = 0; place < triangles; ++place) {
            const CTreeBox box = GetTriangleBox(mesh, GetTriangle(place));
            single += getSize(box);
            if (place % kRun == 0)
                boxes[place / kRun] = box;
            else
                boxes[place / kRun].Merge(box);
        }
    };
    fill();
    for (const CTreeBox& box : boxes)
        runs += getSize(box);
    // Sixty-four triangles in a row are as long as that many; scattered ones are far longer.
    const double whole = double(mesh.high[0] - mesh.low[0]) + double(mesh.high[1] - mesh.low[1]) +
                         double(mesh.high[2] - mesh.low[2]);
    // Sorts only above 1024 triangles, when the run boxes are on average longer than 0.3 of the
    // mesh and together more than twice as long as the boxes of the single triangles.
    if (boxes.size() > 16 && runs > whole * double(boxes.size()) * 0.3 && runs > single * 2) {
        std::vector<uint32_t> codes(triangles);
        for (size_t triangle = 0; triangle < triangles; ++triangle) {
            const CTreeBox box = GetTriangleBox(mesh, triangle);
            for (int axis = 0; axis < 3; ++axis) {
                const float size = mesh.high[axis] - mesh.low[axis];
                const float part = size > 0 ? ((box.low[axis] + box.high[axis]) / 2 - mesh.low[axis]) / size : 0;
                const auto cell = uint32_t(std::clamp(part, 0.0f, 1.0f) * 1023);
                // Ten bits of each axis are interleaved, x lowest, so that triangles with close
                // codes mostly lie close in space. Cells 1, 0 and 1 give binary 101, or 5.
                for (int bit = 0; bit < 10; ++bit)
                    codes[triangle] |= (cell >> bit & 1) << (bit * 3 + axis);
            }
        }
        m_order.resize(triangles);
        std::iota(m_order.begin(), m_order.end(), 0u);
        std::sort(m_order.begin(), m_order.end(), [&](uint32_t a, uint32_t b) { return codes[a] < codes[b]; });
        fill();
    }
    m_tree.Build(std::move(boxes));
}

bool CPickTree::HitRay(const CMesh& mesh, const float* origin, const float* direction, float from, float to,
                       CHit* hit) const {
    const float inverse[3] = {1 / direction[0], 1 / direction[1], 1 / direction[2]};
    // Starts as the far limit and shrinks with each hit; on a miss it is left at that limit.
    hit->distance = to;
    bool isFound = false;
    const auto test = [&](size_t triangle) {
        const uint32_t* corners = &mesh.indices[triangle * 3];
        const float *a = mesh.vertices[corners[0]].position, *b = mesh.vertices[corners[1]].position,
                    *c = mesh.vertices[corners[2]].position;
        // In double precision, so that a ray does not slip through between two triangles.
        const double u[3] = {double(b[0]) - a[0], double(b[1]) - a[1], double(b[2]) - a[2]},
                     v[3] = {double(c[0]) - a[0], double(c[1]) - a[1], double(c[2]) - a[2]},
                     s[3] = {double(origin[0]) - a[0], double(origin[1]) - a[1], double(origin[2]) - a[2]};
        const double p[3] = {direction[1] * v[2] - direction[2] * v[1], direction[2] * v[0] - direction[0] * v[2],
                             direction[0] * v[1] - direction[1] * v[0]};
        const double determinant = u[0] * p[0] + u[1] * p[1] + u[2] * p[2];
        // Zero when the ray runs parallel to the triangle or the triangle has no area. The sign is
        // not looked at, so both sides count.
        if (determinant == 0)
            return;
        const double first = (s[0] * p[0] + s[1] * p[1] + s[2] * p[2]) / determinant;
        constexpr double kBorder = 1e-9;
        // Negated so that a value that is not a number is refused as well.
        if (!(first >= -kBorder && first <= 1 + kBorder))
            return;
        const double q[3] = {s[1] * u[2] - s[2] * u[1], s[2] * u[0] - s[0] * u[2], s[0] * u[1] - s[1] * u[0]};
        const double second = (direction[0] * q[0] + direction[1] * q[1] + direction[2] * q[2]) / determinant;
        if (!(second >= -kBorder && first + second <= 1 + kBorder))
            return;
        const auto distance = float((v[0] * q[0] + v[1] * q[1] + v[2] * q[2]) / determinant);
        if (distance >= from && distance < hit->distance) {
            *hit = {distance, uint32_t(triangle)};
            isFound = true;
        }
    };
    // The distance is read anew for each box, so a hit cuts off the boxes that lie behind it.
    m_tree.Visit([&](const CTreeBox& box) { return EnterBox(box, origin, inverse, from, hit->distance); },
                 [&](uint32_t run) {
                     // The last run may be short: with 130 triangles, run 2 covers 128 and 129.
                     const size_t last = std::min<size_t>((run + 1) * size_t(kRun), mesh.GetTriangleCount());
                     for (size_t place = run * size_t(kRun); place < last; ++place)
                         test(GetTriangle(place));
                 });
    return isFound;
}
