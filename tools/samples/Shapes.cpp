/*
 * Builds closed bodies as triangle meshes. Each maker adds its corner points to a collector, then
 * names them by index, four to a face, and the collector copies both lists into page arrays for
 * MakeMesh. The faces count on the order in which the points went in.
 */
#include "Shapes.h"

#include "libs/geometry/MeshNormals.h"

namespace {

// Faces with four corners, counter-clockwise from outside.
class CFaces {
public:
    uint32_t AddPoint(const CVector3& p) {
        m_points.insert(m_points.end(), {p.x, p.y, p.z});
        return uint32_t(m_points.size() / 3 - 1);
    }
    // Splits the face along a-c; both triangles keep its winding.
    void Add(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
        m_indices.insert(m_indices.end(), {a, b, c, a, c, d});
    }
    CMeshPointer Make() const {
        CPageArray<float> points(m_points.size());
        CPageArray<uint32_t> indices(m_indices.size());
        std::copy(m_points.begin(), m_points.end(), points.begin());
        std::copy(m_indices.begin(), m_indices.end(), indices.begin());
        return MakeMesh(std::move(points), std::move(indices));
    }

private:
    std::vector<float> m_points;
    std::vector<uint32_t> m_indices;
};

}  // namespace

CMeshPointer MakeBox(const CVector3& low, const CVector3& high) {
    CFaces faces;
    // Bits 0, 1 and 2 of i pick high x, y and z: corner 5 is binary 101, so high x, low y, high z.
    for (int i = 0; i < 8; ++i)
        faces.AddPoint({i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z});
    faces.Add(0, 4, 6, 2);
    faces.Add(1, 3, 7, 5);
    faces.Add(0, 1, 5, 4);
    faces.Add(2, 6, 7, 3);
    faces.Add(0, 2, 3, 1);
    faces.Add(4, 5, 7, 6);
    return faces.Make();
}

CMeshPointer MakeTube(float low, float high, float outer, float inner) {
    constexpr uint32_t kSides = 48;
    CFaces faces;
    // Four rings; without a hole the inner ones are nearly a point.
    const float hole = inner > 0 ? inner : outer * 0.001f;
    for (uint32_t side = 0; side < kSides; ++side) {
        const float angle = 6.2831853f * float(side) / kSides, y = std::cos(angle), z = std::sin(angle);
        faces.AddPoint({low, y * outer, z * outer});
        faces.AddPoint({high, y * outer, z * outer});
        faces.AddPoint({high, y * hole, z * hole});
        faces.AddPoint({low, y * hole, z * hole});
    }
    for (uint32_t side = 0; side < kSides; ++side) {
        // The remainder closes the tube: for side 47, next is 48 % 48 * 4 = 0, the first points
        // again.
        const uint32_t here = side * 4, next = (side + 1) % kSides * 4;
        // Ring 0 gives the outer wall, 1 the end at high, 2 the wall of the hole and 3, wrapping
        // to 0, the end at low.
        for (uint32_t ring = 0; ring < 4; ++ring)
            faces.Add(here + ring, next + ring, next + (ring + 1) % 4, here + (ring + 1) % 4);
    }
    return faces.Make();
}
