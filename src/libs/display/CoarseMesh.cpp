/*
 * Thins out a mesh by laying a grid over its box and merging the points of each grid cell into
 * one. MakeCoarseMesh runs Cluster once with a fixed grid and, if the triangle count misses the
 * wanted range, once more with a grid size worked out from that first count. Within Cluster,
 * triangles are sorted out in parallel, then numbered and copied on one thread.
 */
#include "libs/display/CoarseMesh.h"

#include <algorithm>
#include <cmath>

#include "libs/foundation/Parallel.h"

namespace {

constexpr int kCells = 90;  // along the longest side
constexpr size_t kFewest = 40000, kMost = 100000;
constexpr size_t kPiece = 1 << 16;

// The first point of a cell stands for all points in it; triangles with three different cells stay.
std::shared_ptr<CMesh> Cluster(const CMesh& mesh, float cells) {
    float size = 0;
    for (int axis = 0; axis < 3; ++axis)
        size = std::max(size, mesh.high[axis] - mesh.low[axis]);
    const float scale = cells / size;
    // A mesh without extent has size 0, which makes the scale infinite; it ends here, before the
    // casts to int below.
    if (!std::isfinite(scale))
        return nullptr;
    int counts[3];
    // The far face of the box falls exactly on the cell number cells, hence the extra one. With at
    // most 300 cells asked for, an axis has up to 301 and the grid about 27 million, so a cell
    // number fits into 32 bits.
    for (int axis = 0; axis < 3; ++axis)
        counts[axis] = std::min(int((mesh.high[axis] - mesh.low[axis]) * scale), int(cells)) + 1;
    const auto getCell = [&](uint32_t vertex) {
        const float* point = mesh.vertices[vertex].position;
        size_t cell = 0;
        for (int axis = 0; axis < 3; ++axis)
            cell = cell * counts[axis] +
                   std::clamp(int((point[axis] - mesh.low[axis]) * scale), 0, counts[axis] - 1);
        return static_cast<uint32_t>(cell);
    };

    const size_t triangles = mesh.GetTriangleCount();
    // One list for each piece, picked by first / kPiece, lets the threads write without a lock.
    // Joining the lists in piece order keeps the result independent of which thread ends first.
    std::vector<std::vector<uint32_t>> kept((triangles + kPiece - 1) / kPiece);
    ForAllPieces(triangles, kPiece, [&](size_t first, size_t last) {
        std::vector<uint32_t>& mine = kept[first / kPiece];
        for (size_t triangle = first; triangle < last; ++triangle) {
            const uint32_t* corners = &mesh.indices[triangle * 3];
            const uint32_t a = getCell(corners[0]), b = getCell(corners[1]), c = getCell(corners[2]);
            if (a != b && b != c && c != a)
                mine.insert(mine.end(), {corners[0], corners[1], corners[2], a, b, c});
        }
    });
    size_t count = 0;
    for (const auto& piece : kept)
        count += piece.size() / 6;

    // Holds the new vertex number plus one for each cell; 0 means that the cell has no vertex yet.
    // The first corner to arrive in a cell supplies its vertex, and later ones reuse the number.
    std::vector<uint32_t> places(size_t(counts[0]) * counts[1] * counts[2]);
    std::vector<CMeshVertex> vertices;
    auto coarse = std::make_shared<CMesh>();
    coarse->indices = CPageArray<uint32_t>(count * 3);
    uint32_t* next = coarse->indices.data();
    for (const auto& piece : kept)
        for (size_t triangle = 0; triangle < piece.size(); triangle += 6)
            for (int corner = 0; corner < 3; ++corner) {
                uint32_t& place = places[piece[triangle + 3 + corner]];
                if (place == 0) {
                    vertices.push_back(mesh.vertices[piece[triangle + corner]]);
                    place = static_cast<uint32_t>(vertices.size());
                }
                *next++ = place - 1;
            }
    coarse->vertices = CPageArray<CMeshVertex>(vertices.size());
    std::copy(vertices.begin(), vertices.end(), coarse->vertices.begin());
    coarse->pointCount = static_cast<uint32_t>(vertices.size());
    std::copy_n(mesh.low, 3, coarse->low);
    std::copy_n(mesh.high, 3, coarse->high);
    return coarse;
}

}  // namespace

CMeshPointer MakeCoarseMesh(const CMesh& mesh) {
    std::shared_ptr<CMesh> coarse = Cluster(mesh, kCells);
    if (!coarse)
        return nullptr;
    const size_t count = coarse->GetTriangleCount();
    if (count < kFewest || count > kMost) {
        // The number grows with the square of the cells, as long as the mesh is a surface.
        const float factor = std::sqrt(70000.0f / float(std::max<size_t>(count, 100)));
        // With 280000 triangles the factor is sqrt(0.25) = 0.5, so the second try uses 45 cells.
        // The lower bound of 100 on the count avoids a division by zero when no triangle was left.
        coarse = Cluster(mesh, std::clamp(kCells * factor, 20.0f, 300.0f));
    }
    // A copy that keeps three quarters of the triangles or more is not worth its memory.
    return coarse && coarse->GetTriangleCount() > 0 && coarse->GetTriangleCount() < mesh.GetTriangleCount() * 3 / 4
               ? coarse
               : nullptr;
}
