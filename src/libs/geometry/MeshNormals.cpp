/*
 * Turns points and triangles into a mesh with normals that are smooth over gentle bends and split
 * at creases. AddUp sums the face normals around each point, FindEdges lists the corners of the
 * points where a face strays from that sum, and SplitEdges groups the faces there and plans a copy
 * of the point for each further group. Make runs them in this order, since each reads what the
 * former left in the shared arrays, and then writes vertices and renumbered indices. Pieces run on
 * several threads, but whole-number sums and sorted corners make the result independent of their
 * timing.
 */
#include "libs/geometry/MeshNormals.h"

#include <cmath>
#include <limits>

#include "libs/foundation/Parallel.h"

namespace {

// Faces that meet at a larger angle than 40 degrees have an edge between them.
constexpr float kCosCrease = 0.766f;
// A point whose faces all lie within 20 degrees of their mean has no edge.
constexpr float kCosSmooth = 0.94f;
// A full turn of faces around a point adds at most 2 pi times this, about 6.6 million, so an
// int32_t has room for some 300 turns.
constexpr float kUnit = 1 << 20;  // sums of normals are whole numbers, so their order does not matter
// Points or triangles in one call of the parallel loops. Where a loop runs over points, first /
// kPiece is also the index of the piece's own box or split, so no lock is needed.
constexpr size_t kPiece = 1 << 15;

struct CNormal {
    float x = 0, y = 0, z = 0;
};

CNormal operator-(const CNormal& a, const CNormal& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}

float Dot(const CNormal& a, const CNormal& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

// A length that is zero or not finite gives the zero vector, which later steps take as the mark of
// a face without an area.
CNormal Unit(const CNormal& n) {
    const float length = std::sqrt(Dot(n, n));
    if (!(length > 0) || !std::isfinite(length))
        return {};
    return {n.x / length, n.y / length, n.z / length};
}

// Good to 0.0001, which is more than a weight needs.
float GetAngle(float cosine) {
    // Rounding can push the cosine of two unit vectors a little past 1, where the root below has
    // no value. The polynomial serves 0 to 1; a negative cosine gets pi minus the angle of its
    // opposite.
    const float x = std::min(std::fabs(cosine), 1.0f);
    const float angle = std::sqrt(1 - x) * (1.5707288f + x * (-0.2121144f + x * (0.0742610f - 0.0187293f * x)));
    return cosine < 0 ? 3.1415927f - angle : angle;
}

class CNormalMaker {
public:
    // Keeps references, and Make moves the indices away, so one maker makes one mesh. Sums and
    // counts are added up without being cleared first, so the new arrays have to start as zeros.
    // The additional entry of m_edgeFaces ends the list of the last point.
    CNormalMaker(const CPageArray<float>& points, CPageArray<uint32_t>& indices)
        : m_points(points), m_indices(indices), m_pointCount(points.size() / 3), m_sums(m_pointCount * 3),
          m_edgeFaces(m_pointCount + 1) {}

    std::shared_ptr<CMesh> Make() {
        AddUp();
        FindEdges();
        SplitEdges();
        auto mesh = std::make_shared<CMesh>();
        size_t copyCount = 0;
        for (const CSplit& split : m_splits)
            copyCount += split.copies.size();
        // Indices have 32 bits, so a mesh with more vertices than they can number is refused as if
        // memory had run out.
        if (m_pointCount + copyCount > std::numeric_limits<uint32_t>::max())
            throw std::bad_alloc();
        mesh->pointCount = static_cast<uint32_t>(m_pointCount);
        mesh->vertices = CPageArray<CMeshVertex>(m_pointCount + copyCount);
        mesh->copies.resize(copyCount);
        std::vector<CBox> boxes((m_pointCount + kPiece - 1) / kPiece);
        ForAllPieces(m_pointCount, kPiece, [&](size_t first, size_t last) {
            CBox& box = boxes[first / kPiece];
            for (size_t point = first; point < last; ++point) {
                CMeshVertex& vertex = mesh->vertices[point];
                for (int axis = 0; axis < 3; ++axis) {
                    const float value = m_points[point * 3 + axis];
                    vertex.position[axis] = value;
                    box.low[axis] = std::min(box.low[axis], value);
                    box.high[axis] = std::max(box.high[axis], value);
                }
                // For a point with an edge, SplitEdges has replaced the sum by the normal of the
                // first group.
                SetNormal(vertex, GetSum(point));
            }
        });
        // The boxes of all pieces flow into the first one. Without points the mesh keeps its zero
        // bounds.
        if (!boxes.empty()) {
            for (const CBox& box : boxes)
                for (int axis = 0; axis < 3; ++axis) {
                    boxes[0].low[axis] = std::min(boxes[0].low[axis], box.low[axis]);
                    boxes[0].high[axis] = std::max(boxes[0].high[axis], box.high[axis]);
                }
            std::copy_n(boxes[0].low, 3, mesh->low);
            std::copy_n(boxes[0].high, 3, mesh->high);
        }
        size_t next = 0;
        for (const CSplit& split : m_splits) {
            // Copy numbers count within one piece, and next is the number of copies in the pieces
            // before: with 1000 points and 7 earlier copies, copy 2 becomes vertex 1009. This has
            // to come before the loop below, which moves next on, and after all uses of GetPoint,
            // as m_points has no entries for copies.
            for (const auto& [corner, copy] : split.corners)
                m_indices[corner] = static_cast<uint32_t>(m_pointCount + next + copy);
            for (const auto& [point, normal] : split.copies) {
                CMeshVertex& vertex = mesh->vertices[m_pointCount + next];
                vertex = mesh->vertices[point];
                SetNormal(vertex, normal);
                mesh->copies[next++] = point;
            }
        }
        mesh->indices = std::move(m_indices);
        return mesh;
    }

private:
    struct CBox {
        float low[3] = {HUGE_VALF, HUGE_VALF, HUGE_VALF}, high[3] = {-HUGE_VALF, -HUGE_VALF, -HUGE_VALF};
    };
    // What one piece of the points adds to the mesh.
    struct CSplit {
        std::vector<std::pair<uint32_t, CNormal>> copies;    // point and normal
        std::vector<std::pair<size_t, uint32_t>> corners;    // the corners that use a copy
    };

    CNormal GetPoint(size_t corner) const {
        const float* point = &m_points[size_t(m_indices[corner]) * 3];
        return {point[0], point[1], point[2]};
    }
    // The cross product of two sides, which points outwards for counter-clockwise corners:
    // (0,0,0), (1,0,0), (0,1,0) gives (0,0,1). Zero for a triangle without an area.
    CNormal GetFaceNormal(size_t triangle) const {
        const CNormal a = GetPoint(triangle * 3), u = GetPoint(triangle * 3 + 1) - a,
                      v = GetPoint(triangle * 3 + 2) - a;
        return Unit({u.y * v.z - u.z * v.y, u.z * v.x - u.x * v.z, u.x * v.y - u.y * v.x});
    }
    // How much of the surroundings of its point a face covers there.
    float GetWeight(size_t corner) const {
        // The first corner is a multiple of 3, so the remainders name the other two of the same
        // triangle: for corner 7 they are 8 and 6.
        const size_t first = corner - corner % 3;
        const CNormal here = GetPoint(corner);
        return GetAngle(Dot(Unit(GetPoint(first + (corner + 1) % 3) - here),
                            Unit(GetPoint(first + (corner + 2) % 3) - here)));
    }
    // Still scaled by kUnit and the weights; the callers use only its direction.
    CNormal GetSum(size_t point) const {
        const int32_t* sum = &m_sums[point * 3];
        return {float(sum[0]), float(sum[1]), float(sum[2])};
    }

    static void SetNormal(CMeshVertex& vertex, const CNormal& normal) {
        const CNormal unit = Unit(normal);
        vertex.normal[0] = static_cast<int16_t>(std::lrint(unit.x * 32767));
        vertex.normal[1] = static_cast<int16_t>(std::lrint(unit.y * 32767));
        vertex.normal[2] = static_cast<int16_t>(std::lrint(unit.z * 32767));
        vertex.normal[3] = 0;
    }

    // Weighting by the angle makes the sum independent of how a flat area is cut: the corner of a
    // square counts as a right angle whether one triangle covers it or two.
    void AddUp() {
        ForAllPieces(m_indices.size() / 3, kPiece, [this](size_t first, size_t last) {
            for (size_t triangle = first; triangle < last; ++triangle) {
                const CNormal a = GetPoint(triangle * 3), b = GetPoint(triangle * 3 + 1), c = GetPoint(triangle * 3 + 2);
                const CNormal ab = Unit(b - a), bc = Unit(c - b), ca = Unit(a - c);
                const CNormal normal = GetFaceNormal(triangle);
                // The sides run round the triangle, so at each corner one arrives and one leaves.
                // The minus turns the arriving one about, which gives the angle inside.
                const float angles[3] = {GetAngle(-Dot(ab, ca)), GetAngle(-Dot(ab, bc)), GetAngle(-Dot(bc, ca))};
                for (int corner = 0; corner < 3; ++corner) {
                    int32_t* sum = &m_sums[size_t(m_indices[triangle * 3 + corner]) * 3];
                    const float weight = angles[corner] * kUnit;
                    // Triangles of different pieces can share a point, hence the atomic additions.
                    // Relaxed order is enough, as ForAll joins its threads before the sums are
                    // read.
                    for (const float part : {normal.x, normal.y, normal.z})
                        std::atomic_ref(*sum++).fetch_add(static_cast<int32_t>(part * weight),
                                                          std::memory_order_relaxed);
                }
            }
        });
    }

    void FindEdges() {
        std::vector<uint8_t> hasEdge(m_pointCount);
        ForAllPieces(m_indices.size() / 3, kPiece, [&](size_t first, size_t last) {
            for (size_t triangle = first; triangle < last; ++triangle) {
                const CNormal normal = GetFaceNormal(triangle);
                // A zero normal would fail the test below wherever the sum is not zero, and mark
                // points as edges for nothing.
                if (normal.x == 0 && normal.y == 0 && normal.z == 0)
                    continue;
                for (int corner = 0; corner < 3; ++corner) {
                    const uint32_t point = m_indices[triangle * 3 + corner];
                    const CNormal sum = GetSum(point);
                    const float dot = Dot(sum, normal);
                    // Compares the cosine between sum and normal with kCosSmooth without taking a
                    // root. Squaring loses the sign, so a negative product is tested by itself.
                    if (dot < 0 || dot * dot < kCosSmooth * kCosSmooth * Dot(sum, sum))
                        std::atomic_ref(hasEdge[point]).store(1, std::memory_order_relaxed);
                }
            }
        });
        ForAllPieces(m_indices.size(), kPiece * 3, [&](size_t first, size_t last) {
            for (size_t corner = first; corner < last; ++corner)
                if (hasEdge[m_indices[corner]])
                    std::atomic_ref(m_edgeFaces[m_indices[corner]]).fetch_add(1, std::memory_order_relaxed);
        });
        // From numbers of corners to places behind the last corner of each point.
        size_t total = 0;
        // Counts of 2, 0, 3 and the closing 0 become 2, 2, 5, 5. Filling each list from its back
        // then lowers them to 0, 2, 2, 5, so the corners of a point reach from its own entry to
        // the next one; a point without an edge has an empty list.
        for (uint32_t& count : m_edgeFaces) {
            total += count;
            count = static_cast<uint32_t>(total);
        }
        m_corners = CPageArray<uint32_t>(total);
        // Each fetch_sub claims another place, so no two threads write the same entry. Which
        // corner lands where depends on timing, and SplitEdges sorts that out.
        ForAllPieces(m_indices.size(), kPiece * 3, [&](size_t first, size_t last) {
            for (size_t corner = first; corner < last; ++corner)
                if (hasEdge[m_indices[corner]])
                    m_corners[std::atomic_ref(m_edgeFaces[m_indices[corner]]).fetch_sub(1, std::memory_order_relaxed) -
                              1] = static_cast<uint32_t>(corner);
        });
        // Now they are the places of the first one.
    }

    // Around a point, faces that meet in an edge without a crease belong together and share a normal. The first group
    // keeps the point itself.
    void SplitEdges() {
        struct CFace {
            CNormal normal;
            uint32_t group;  // the first face of it
        };
        // An edge from the current point to another one, as one face has it. Sorting puts the
        // faces that share an edge next to each other.
        struct CSide {
            uint32_t point, face;
            bool operator<(const CSide& other) const {
                return point != other.point ? point < other.point : face < other.face;
            }
        };
        m_splits.resize((m_pointCount + kPiece - 1) / kPiece);
        ForAllPieces(m_pointCount, kPiece, [this](size_t first, size_t last) {
            CSplit& split = m_splits[first / kPiece];
            std::vector<CFace> faces;
            std::vector<CSide> sides;
            std::vector<CNormal> sums;
            std::vector<uint32_t> numbers;  // of the groups, by their first face
            // Follows the links to the face that stands for the group and shortens the path on the
            // way. Joining links the larger number to the smaller, so this is the first face of
            // the group.
            const auto findGroup = [&](uint32_t face) {
                while (faces[face].group != face)
                    face = faces[face].group = faces[faces[face].group].group;
                return face;
            };
            for (size_t point = first; point < last; ++point) {
                uint32_t* const begin = m_corners.data() + m_edgeFaces[point];
                uint32_t* const end = m_corners.data() + m_edgeFaces[point + 1];
                if (begin == end)
                    continue;
                // Back to the order of the file, so that group numbers and the float sums below
                // are the same in every run.
                std::sort(begin, end);
                faces.clear();
                sides.clear();
                for (const uint32_t* corner = begin; corner < end; ++corner) {
                    const auto face = static_cast<uint32_t>(corner - begin);
                    const uint32_t triangle = *corner - *corner % 3;
                    faces.push_back({GetFaceNormal(triangle / 3), face});
                    for (const uint32_t other : {(*corner + 1) % 3, (*corner + 2) % 3})
                        sides.push_back({m_indices[triangle + other], face});
                }
                std::sort(sides.begin(), sides.end());
                // Only neighbours are compared: faces 0, 2 and 5 at one edge are tested as 0 with
                // 2 and 2 with 5. Groups grow through such links, so two faces of one group may
                // differ by more than the crease angle when others lead gently from one to the
                // other.
                for (size_t side = 1; side < sides.size(); ++side) {
                    const CSide &a = sides[side - 1], &b = sides[side];
                    const CNormal &n = faces[a.face].normal, &m = faces[b.face].normal;
                    // A face without an area fits to every other.
                    if (a.point == b.point && (Dot(n, m) >= kCosCrease || Dot(n, n) == 0 || Dot(m, m) == 0)) {
                        const uint32_t one = findGroup(a.face), other = findGroup(b.face);
                        faces[std::max(one, other)].group = std::min(one, other);
                    }
                }
                sums.clear();
                numbers.assign(faces.size(), 0);
                // Copies that this piece had before this point. If there were 4, groups 1 and 2
                // become copies 4 and 5, while group 0 keeps the point.
                const auto copies = static_cast<uint32_t>(split.copies.size());
                for (uint32_t face = 0; face < faces.size(); ++face) {
                    const uint32_t group = findGroup(face);
                    // The first face of a group comes before its others, so the sum and the number
                    // exist when those need them.
                    if (group == face) {
                        numbers[face] = static_cast<uint32_t>(sums.size());
                        sums.emplace_back();
                    }
                    const uint32_t number = numbers[group];
                    const CNormal& normal = faces[face].normal;
                    const float weight = GetWeight(begin[face]);
                    sums[number] = {sums[number].x + normal.x * weight, sums[number].y + normal.y * weight,
                                    sums[number].z + normal.z * weight};
                    if (number > 0)
                        split.corners.emplace_back(begin[face], copies + number - 1);
                }
                for (size_t group = 1; group < sums.size(); ++group)
                    split.copies.emplace_back(static_cast<uint32_t>(point), sums[group]);
                // Goes back into m_sums, where Make reads the normals of all points. Only the
                // direction counts there, so unit length times kUnit will do, and it fits the
                // whole numbers.
                const CNormal kept = Unit(sums[0]);
                int32_t* sum = &m_sums[point * 3];
                for (const float part : {kept.x, kept.y, kept.z})
                    *sum++ = static_cast<int32_t>(part * kUnit);
            }
        });
    }

    const CPageArray<float>& m_points;
    CPageArray<uint32_t>& m_indices;
    const size_t m_pointCount;
    CPageArray<int32_t> m_sums;          // three a point
    CPageArray<uint32_t> m_edgeFaces;    // for each point where its corners begin in m_corners
    CPageArray<uint32_t> m_corners;
    std::vector<CSplit> m_splits;
};

}  // namespace

// The indices come in threes, each below the number of points. Both parameters outlive the maker,
// which only refers to them; the indices end up in the mesh.
std::shared_ptr<CMesh> MakeMesh(CPageArray<float> points, CPageArray<uint32_t> indices) {
    return CNormalMaker(points, indices).Make();
}
