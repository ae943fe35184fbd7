// Makes one point of many equal ones, on all cores: triangles come in pieces with three points each, and leave as one
// list of points with indices. The same in every run: of equal points the first one counts.
#pragma once

#include <cstdint>
#include <vector>

#include "libs/geometry/Mesh.h"

class CPointJoiner {
public:
    static constexpr size_t kMostTriangles = 20000;  // in one piece

    explicit CPointJoiner(size_t pieceCount) : m_pieces(pieceCount) {}

    // Nine floats a triangle. Triangles that are no area because two of their points are one are left out, and those
    // with a coordinate that is no number. Different pieces may be added at the same time. Answers how many were not
    // numbers.
    size_t AddPiece(size_t piece, const float* triangles, size_t count);

    // What there is so far in few triangles, long before Finish is done. Null when that would say nothing.
    CMeshPointer MakePreview() const;
    // Once, when all pieces are there.
    void Finish(CPageArray<float>* points, CPageArray<uint32_t>* indices);

private:
    struct CPiece {
        std::vector<float> points;      // three a point, each one once
        std::vector<uint16_t> corners;  // three a triangle, into points
        size_t firstPoint = 0, firstCorner = 0;
    };
    std::vector<CPiece> m_pieces;
};
