// Small bodies for pictures and picks.
#pragma once

#include "libs/geometry/MeshNormals.h"
#include "libs/store/StoreItem.h"

// Copies the points into one flat run of floats, x, y, z for each, and hands both arrays over to
// MakeMesh. Every three entries of corners make a triangle. Reading three floats from x needs y
// and z to follow it directly in CVector3.
inline CMeshPointer MakeTestMesh(const std::vector<CVector3>& points, const std::vector<uint32_t>& corners) {
    CPageArray<float> places(points.size() * 3);
    for (size_t index = 0; index < points.size(); ++index)
        std::copy_n(&points[index].x, 3, &places[index * 3]);
    CPageArray<uint32_t> indices(corners.size());
    std::copy(corners.begin(), corners.end(), indices.begin());
    return MakeMesh(std::move(places), std::move(indices));
}

// From -1 to 1 on each axis.
inline CMeshPointer MakeTestBox() {
    std::vector<CVector3> points;
    // The bits of the number choose the signs of x, y and z: 5 is binary 101 and gives (1, -1, 1).
    for (int corner = 0; corner < 8; ++corner)
        points.emplace_back(corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f);
    // Seen from outside, the corners of each triangle run counter-clockwise, so the normals point
    // outward.
    return MakeTestMesh(points, {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                                 2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5});
}

// A square from -2 to 2 in the plane z = 0, with a square hole from -1 to 1.
inline CMeshPointer MakeTestFrame() {
    return MakeTestMesh({{-2, -2, 0}, {2, -2, 0}, {2, 2, 0}, {-2, 2, 0}, {-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}},
                        {0, 1, 5, 0, 5, 4, 1, 2, 6, 1, 6, 5, 2, 3, 7, 2, 7, 6, 3, 0, 4, 3, 4, 7});
}

// Hills from -4 to 4, with twice as many triangles as squares.
inline CMeshPointer MakeTestHills(uint32_t squares) {
    std::vector<CVector3> points;
    std::vector<uint32_t> corners;
    for (uint32_t row = 0; row <= squares; ++row)
        for (uint32_t column = 0; column <= squares; ++column) {
            // Maps 0 to squares onto -4 to 4; squares must not be 0, as it is the divisor.
            const float x = float(column) / float(squares) * 8 - 4, y = float(row) / float(squares) * 8 - 4;
            points.emplace_back(x, y, std::sin(x * 3) * std::cos(y * 2));
        }
    for (uint32_t row = 0; row < squares; ++row)
        for (uint32_t column = 0; column < squares; ++column) {
            // A row has squares + 1 points, so b lies directly above a.
            const uint32_t a = row * (squares + 1) + column, b = a + squares + 1;
            corners.insert(corners.end(), {a, a + 1, b + 1, a, b + 1, b});
        }
    return MakeTestMesh(points, corners);
}
