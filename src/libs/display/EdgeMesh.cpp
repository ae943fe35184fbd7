/*
 * Finds the sides of triangles worth drawing as lines. MakeEdgeMesh enters each side into a hash
 * table under its two point numbers, and reclassifies it whenever a further triangle brings the
 * same side. Sides that stay borders or turn out sharp are then written as index pairs into a new
 * mesh, which holds just the points they use.
 */
#include "libs/display/EdgeMesh.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

constexpr double kCosEdge = 0.87;  // 30 degrees

// A side starts as Border with its first triangle; a second one makes it Smooth or Sharp. Sharp is
// final, whatever further triangles bring.
struct CSide {
    uint64_t points = 0;  // both, the lower one in front; equal ones mean a free place
    uint32_t triangle = 0;
    enum : uint32_t { Border, Smooth, Sharp } kind = Border;
};

struct CNormal {
    double x, y, z, length;
};

CNormal GetNormal(const CMesh& mesh, size_t triangle) {
    const uint32_t* corners = &mesh.indices[triangle * 3];
    const float *a = mesh.vertices[corners[0]].position, *b = mesh.vertices[corners[1]].position,
                *c = mesh.vertices[corners[2]].position;
    const double u[3] = {double(b[0]) - a[0], double(b[1]) - a[1], double(b[2]) - a[2]},
                 v[3] = {double(c[0]) - a[0], double(c[1]) - a[1], double(c[2]) - a[2]};
    const CNormal n{u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0], 0};
    return {n.x, n.y, n.z, std::sqrt(n.x * n.x + n.y * n.y + n.z * n.z)};
}

}  // namespace

CMeshPointer MakeEdgeMesh(const CMesh& mesh) {
    const size_t triangles = mesh.GetTriangleCount();
    // Most sides belong to two triangles.
    std::vector<CSide> table(std::bit_ceil(triangles * 4 + 16));
    // Number of sides that are not Smooth at the moment; it later sets the size of the index
    // array, so it must follow each change of kind.
    size_t count = 0;
    for (size_t triangle = 0; triangle < triangles; ++triangle)
        for (int corner = 0; corner < 3; ++corner) {
            uint64_t a = mesh.GetPoint(mesh.indices[triangle * 3 + corner]),
                     b = mesh.GetPoint(mesh.indices[triangle * 3 + (corner + 1) % 3]);
            if (a == b)
                continue;
            if (a > b)
                std::swap(a, b);
            // Since a < b, the lower half is at least 1 and the key can't be 0, the mark of a free
            // place.
            const uint64_t points = a << 32 | b;
            uint64_t hash = points * 0x9E3779B97F4A7C15u;
            hash ^= hash >> 32;
            size_t place = hash & (table.size() - 1);
            // Ends at a free place at the latest: 100 triangles have at most 300 sides, while
            // their table has 512 places.
            while (table[place].points != 0 && table[place].points != points)
                place = (place + 1) & (table.size() - 1);
            CSide& side = table[place];
            if (side.points == 0) {
                side = {points, static_cast<uint32_t>(triangle), CSide::Border};
                ++count;
                continue;
            }
            const CNormal n = GetNormal(mesh, triangle), m = GetNormal(mesh, side.triangle);
            // Multiplying by both lengths saves a division that would fail for triangles without
            // area: these give 0 < 0, which is not sharp. Neighbours of opposite winding have
            // opposed normals, so a flat side between them counts as sharp.
            const bool isSharp = n.x * m.x + n.y * m.y + n.z * m.z < kCosEdge * n.length * m.length;
            // Takes the side out under its old kind, to be added again under the new one. Border
            // to Smooth lowers the count by one, Border to Sharp leaves it, Smooth to Sharp raises
            // it.
            count -= side.kind != CSide::Smooth;
            side.kind = isSharp || side.kind == CSide::Sharp ? CSide::Sharp : CSide::Smooth;
            count += side.kind != CSide::Smooth;
        }
    if (count == 0)
        return nullptr;
    auto edges = std::make_shared<CMesh>();
    edges->indices = CPageArray<uint32_t>(count * 2);
    // New number of a point plus one, with 0 for a point not used so far.
    std::vector<uint32_t> numbers(mesh.pointCount);
    std::vector<uint32_t> kept;
    uint32_t* next = edges->indices.data();
    for (const CSide& side : table) {
        if (side.points == 0 || side.kind == CSide::Smooth)
            continue;
        for (const uint64_t point : {side.points >> 32, side.points & 0xFFFFFFFF}) {
            if (numbers[point] == 0) {
                kept.push_back(static_cast<uint32_t>(point));
                numbers[point] = static_cast<uint32_t>(kept.size());
            }
            *next++ = numbers[point] - 1;
        }
    }
    edges->vertices = CPageArray<CMeshVertex>(kept.size());
    for (size_t index = 0; index < kept.size(); ++index)
        edges->vertices[index] = mesh.vertices[kept[index]];
    edges->pointCount = static_cast<uint32_t>(kept.size());
    std::copy_n(mesh.low, 3, edges->low);
    std::copy_n(mesh.high, 3, edges->high);
    return edges;
}
