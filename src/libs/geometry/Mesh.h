// The triangles of one entity, as the screen wants them. Made once, then never changed; items, buffers and the
// pick tree share it through std::shared_ptr<const CMesh>.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "libs/geometry/PageArray.h"

struct CMeshVertex {
    float position[3];
    int16_t normal[4];  // 32767 is 1; the last one is not used
};
static_assert(sizeof(CMeshVertex) == 20);

struct CMesh {
    // The different points come first. Where a crisp edge needs several normals in one point, copies of it follow.
    CPageArray<CMeshVertex> vertices;
    uint32_t pointCount = 0;
    // For each vertex from pointCount on: the point that it copies.
    std::vector<uint32_t> copies;

    // Three a triangle, counter-clockwise from outside, in the order of the file.
    CPageArray<uint32_t> indices;

    // Either empty, or one for each vertex.
    CPageArray<float> textureCoordinates;  // two a vertex, the first row of the picture is at 1
    CPageArray<uint32_t> colours;          // bytes red, green, blue, alpha

    float low[3] = {0, 0, 0}, high[3] = {0, 0, 0};

    size_t GetTriangleCount() const { return indices.size() / 3; }
    uint32_t GetPoint(uint32_t vertex) const { return vertex < pointCount ? vertex : copies[vertex - pointCount]; }
};

using CMeshPointer = std::shared_ptr<const CMesh>;
