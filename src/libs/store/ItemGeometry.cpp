/*
 * Builds meshes for faces, grids and polylines from points and adds them to an item, and gives the
 * geometry of an entity back as points and runs. The makers check their input before they call
 * AddMesh, so refused input leaves the item as it was. Faces and grids are turned into triangles
 * for MakeMesh, while a polyline fills its mesh directly. Reading back relies on a mesh that holds
 * its different points first, with GetPoint leading from a vertex to its point.
 */
#include "libs/store/ItemGeometry.h"

#include <algorithm>

#include "libs/geometry/MeshNormals.h"

namespace {

bool AreFinite(const std::vector<CVector3>& points) {
    return std::all_of(points.begin(), points.end(), [](const CVector3& point) { return point.IsFinite(); });
}

std::shared_ptr<CMesh> MakeSurface(const std::vector<CVector3>& points,
                                   const std::vector<uint32_t>& corners) {
    CPageArray<float> positions(points.size() * 3);
    CPageArray<uint32_t> indices(corners.size());
    for (size_t i = 0; i < points.size(); ++i) {
        positions[i * 3] = points[i].x;
        positions[i * 3 + 1] = points[i].y;
        positions[i * 3 + 2] = points[i].z;
    }
    std::copy(corners.begin(), corners.end(), indices.begin());
    return MakeMesh(std::move(positions), std::move(indices));
}

CVector3 GetPosition(const CMesh& mesh, size_t vertex) {
    const float* const position = mesh.vertices[vertex].position;
    return {position[0], position[1], position[2]};
}

}  // namespace

CStoreItem AddShell(const CStoreItem& item, const std::vector<CVector3>& points,
                    const std::vector<int>& runs) {
    std::vector<uint32_t> corners;
    for (size_t at = 0; at < runs.size();) {
        const int count = runs[at++];
        // The count is held against what is left of the list: in 4, 0, 1, 2 only three indices
        // follow, so nothing is made. As at never passes the end, the subtraction cannot wrap.
        if (count < 3 || size_t(count) > runs.size() - at)
            return CStoreItem();
        for (int i = 0; i < count; ++i)
            if (runs[at + size_t(i)] < 0 || size_t(runs[at + size_t(i)]) >= points.size())
                return CStoreItem();
        // Cuts the face into a fan around its first corner: 4, 0, 1, 2, 3 gives the triangles 0 1
        // 2 and 0 2 3. This fills the face only because its outline is convex.
        for (size_t i = 2; i < size_t(count); ++i)
            for (const size_t corner : {size_t(0), i - 1, i})
                corners.push_back(uint32_t(runs[at + corner]));
        at += size_t(count);
    }
    return corners.empty() || !AreFinite(points) ? CStoreItem() : item.AddMesh(MakeSurface(points, corners));
}

CStoreItem AddGrid(const CStoreItem& item, const std::vector<CVector3>& points, int rows, int columns) {
    // At least two rows and columns are needed for one cell, and they also keep the divisors rows
    // - 1 and columns - 1 below from being zero.
    if (rows < 2 || columns < 2 || size_t(rows) * size_t(columns) != points.size() || !AreFinite(points))
        return CStoreItem();
    std::vector<uint32_t> corners;
    for (int row = 0; row + 1 < rows; ++row)
        for (int column = 0; column + 1 < columns; ++column) {
            // In a grid with 3 columns, the cell at row 1, column 0 has at = 3 and below = 6,
            // which gives the triangles 3 6 4 and 4 6 7.
            const auto at = uint32_t(row * columns + column), below = at + uint32_t(columns);
            corners.insert(corners.end(), {at, below, at + 1, at + 1, below, below + 1});
        }
    const std::shared_ptr<CMesh> mesh = MakeSurface(points, corners);
    mesh->textureCoordinates = CPageArray<float>(mesh->vertices.size() * 2);
    for (size_t vertex = 0; vertex < mesh->vertices.size(); ++vertex) {
        // The mesh can hold one point as several vertices, so the place in the grid is worked out
        // from the point, not from the vertex. With 3 rows and 3 columns, point 5 lies in row 1,
        // column 2 and gets the coordinates 1 and 0.5.
        const int point = int(mesh->GetPoint(uint32_t(vertex)));
        mesh->textureCoordinates[vertex * 2] = float(point % columns) / float(columns - 1);
        mesh->textureCoordinates[vertex * 2 + 1] = 1 - float(point / columns) / float(rows - 1);
    }
    return item.AddMesh(mesh);
}

CStoreItem AddPolyline(const CStoreItem& item, const std::vector<CVector3>& points) {
    if (points.size() < 2 || !AreFinite(points))
        return CStoreItem();
    const auto mesh = std::make_shared<CMesh>();
    mesh->vertices = CPageArray<CMeshVertex>(points.size());
    // Two indices for each line between neighbours: 4 points need 6, namely 0 1 1 2 2 3.
    mesh->indices = CPageArray<uint32_t>(points.size() * 2 - 2);
    mesh->pointCount = uint32_t(points.size());
    for (size_t i = 0; i < points.size(); ++i) {
        const float position[3] = {points[i].x, points[i].y, points[i].z};
        for (int axis = 0; axis < 3; ++axis) {
            mesh->vertices[i].position[axis] = position[axis];
            mesh->low[axis] = i == 0 ? position[axis] : std::min(mesh->low[axis], position[axis]);
            mesh->high[axis] = i == 0 ? position[axis] : std::max(mesh->high[axis], position[axis]);
        }
        if (i > 0) {
            mesh->indices[i * 2 - 2] = uint32_t(i - 1);
            mesh->indices[i * 2 - 1] = uint32_t(i);
        }
    }
    return item.AddMesh(mesh, ESceneKind::Lines);
}

bool GetEntityGeometry(const CStoreItem& entity, std::vector<CVector3>* points, std::vector<int>* runs) {
    const CMeshPointer mesh = entity.GetMesh();
    const CSceneObject* const object = scene::Find(entity.GetObject());
    if (!mesh || !object)
        return false;
    // The results are cleared only now, so a call that returns false leaves them untouched.
    points->clear();
    runs->clear();
    for (size_t i = 0; i < mesh->pointCount; ++i)
        points->push_back(GetPosition(*mesh, i));
    const size_t each = object->kind == ESceneKind::Lines ? 2 : object->kind == ESceneKind::Points ? 1 : 3;
    // A count is put before each group of indices, so the triangles 0 1 2 and 2 1 3 become 3, 0,
    // 1, 2, 3, 2, 1, 3, the form that AddShell takes.
    for (size_t i = 0; i < mesh->indices.size(); ++i) {
        if (i % each == 0)
            runs->push_back(int(each));
        runs->push_back(int(mesh->GetPoint(mesh->indices[i])));
    }
    return true;
}

// The index counts vertices, so it may also name copies behind the points. Below pointCount it
// means the same point as in GetEntityGeometry.
bool GetEntityPoint(const CStoreItem& entity, int index, CVector3* point) {
    const CMeshPointer mesh = entity.GetMesh();
    if (!mesh || index < 0 || size_t(index) >= mesh->vertices.size())
        return false;
    *point = GetPosition(*mesh, size_t(index));
    return true;
}

std::vector<CStoreItem> GetEntities(const CStoreItem& item) {
    std::vector<CStoreItem> entities;
    if (const CSceneObject* const object = scene::Find(item.GetObject()))
        for (const CSceneObject* child : object->children)
            if (child->mesh)
                entities.emplace_back(child->id);
    return entities;
}
