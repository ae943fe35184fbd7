// Cameras, matrices, spaces and what lies under a point.
#include <cmath>

#include "core/SceneContext.h"
#include "libs/display/StoreViewBase.h"
#include "libs/store/CurrentItems.h"
#include "libs/support/ItemQueries.h"
#include "platform/display/Display.h"

namespace {

// Moves cameras, converts points between spaces, places items, picks what lies under a point and
// hands out meshes. Camera changes pass through ChangeCamera, which reads the current item's
// camera, alters it and writes it back. Conversions use the world as their hub: a point goes from
// its source space to the world and from there to the target space, with window pixels as a
// further stop for the spaces of a window. Queries collect hits from the view given by FindView,
// and KeepHits filters and stores them for the getters that follow.
CVector3 ToVector(const float v[3]) {
    return {v[0], v[1], v[2]};
}

void Store(const CVector3& v, float out[3]) {
    out[0] = v.x;
    out[1] = v.y;
    out[2] = v.z;
}

CVector3 ToVector(double x, double y, double z) {
    return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
}

// From an item's own coordinates to the world.
CMatrix4 GetWorldMatrix(const CSceneObject* object) {
    CMatrix4 matrix;
    // Going from the item up through its owners puts the item's own matrix leftmost, where it acts
    // first. Swapping the factors would apply the outer placements before the inner ones. Levels
    // without a matrix are passed over, and a null object adds none.
    for (; object; object = object->owner)
        if (object->matrix)
            matrix = matrix * *object->matrix;
    return matrix;
}

// Points of a window carry their distance from the plane through the target, in world lengths towards the viewer.
CVector3 WindowToWorld(const CProjection& projection, const CVector3& p) {
    // In perspective a pixel covers less world the nearer it is to the eye. With distance 10 and
    // p.z 5, depth is 5 and growth 0.5; at unit 0.01 in a window 800 wide, x 500 then lies 100 *
    // 0.01 * 0.5 = 0.5 to the right of the centre. In a parallel projection growth stays 1.
    const float depth = projection.distance - p.z;
    const float growth = projection.isPerspective ? depth / projection.distance : 1;
    const float right = (p.x - static_cast<float>(projection.width) / 2) * projection.unit * growth;
    const float up = (p.y - static_cast<float>(projection.height) / 2) * projection.unit * growth;
    CVector3 result;
    // Writing by axis number relies on x, y and z lying next to each other in CVector3. Elements
    // 0, 4 and 8 of the view matrix are the right axis in world terms, and 1, 5 and 9 the up axis.
    float* const out = &result.x;
    for (int axis = 0; axis < 3; ++axis)
        out[axis] = projection.eye[axis] + projection.forward[axis] * depth + projection.view[axis * 4] * right +
                    projection.view[axis * 4 + 1] * up;
    return result;
}

CVector3 WorldToWindow(const CProjection& projection, const CVector3& p) {
    const float* const v = projection.view;
    const float right = p.x * v[0] + p.y * v[4] + p.z * v[8] + v[12], up = p.x * v[1] + p.y * v[5] + p.z * v[9] + v[13];
    // The view looks along its negative z axis, hence the minus sign that makes depth positive in
    // front of the eye.
    const float depth = -(p.x * v[2] + p.y * v[6] + p.z * v[10] + v[14]);
    // Undoes the growth of WindowToWorld: 0.5 to the right at depth 5 of 10 gives 0.5 / 0.01 / 0.5
    // = 100 pixels from the centre. At or behind the eye growth is 1, which avoids a division by
    // zero and a mirrored result.
    const float growth = projection.isPerspective && depth > 0 ? depth / projection.distance : 1;
    return {right / projection.unit / growth + static_cast<float>(projection.width) / 2,
            up / projection.unit / growth + static_cast<float>(projection.height) / 2, projection.distance - depth};
}

// Between pixels from the lower left corner and the other spaces of a window.
CVector3 FromWindow(const CProjection& projection, const CTextString& space, const CVector3& p) {
    // SPACE_VIEW runs from -1 to 1 across the window, so x 600 of 800 becomes 0.5. SPACE_PLANE
    // holds world lengths from the centre, measured in the plane through the target. SPACE_CLIENT
    // counts scaled units down from the top: at height 600 and scale 2, y 500 becomes 50. It drops
    // the depth, so a point taken there and back ends up in the target plane. Other names leave
    // the pixels unchanged.
    const auto width = static_cast<float>(projection.width), height = static_cast<float>(projection.height);
    const auto scale = static_cast<float>(GetDisplayScale());
    if (space == SPACE_VIEW)
        return {p.x * 2 / width - 1, p.y * 2 / height - 1, p.z};
    if (space == SPACE_PLANE)
        return {(p.x - width / 2) * projection.unit, (p.y - height / 2) * projection.unit, p.z};
    if (space == SPACE_CLIENT)
        return {p.x / scale, (height - p.y) / scale, 0};
    return p;
}

// Must stay the exact counterpart of FromWindow: a change to the formula of a space there needs
// its inverse here.
CVector3 ToWindow(const CProjection& projection, const CTextString& space, const CVector3& p) {
    const auto width = static_cast<float>(projection.width), height = static_cast<float>(projection.height);
    const auto scale = static_cast<float>(GetDisplayScale());
    if (space == SPACE_VIEW)
        return {(p.x + 1) * width / 2, (p.y + 1) * height / 2, p.z};
    if (space == SPACE_PLANE)
        return {p.x / projection.unit + width / 2, p.y / projection.unit + height / 2, p.z};
    if (space == SPACE_CLIENT)
        return {p.x * scale, height - p.y * scale, p.z};
    return p;
}

}  // namespace

CStoreViewBase* CSceneContext::FindView() const {
    // The order decides which window answers: that of the current item, then that of the painted
    // item, then the active one.
    if (CStoreViewBase* const view = CStoreViewBase::Find(CCurrentItems::Get().GetId()))
        return view;
    if (CStoreViewBase* const view = CStoreViewBase::Find(m_paintedItem))
        return view;
    return CStoreViewBase::GetActive();
}

// --- Camera ---

void CSceneContext::ChangeCamera(const std::function<void(CViewCamera*)>& change) {
    // Since the whole camera is read before change runs, fields it does not touch are written back
    // as they were read. Setters that alter several fields do so in one call, which gives one Set
    // instead of several.
    CCameraAccess access;
    GetCurrent().GetCameraAccess(&access);
    CViewCamera camera;
    access.GetCamera(&camera);
    change(&camera);
    access.Set(camera);
}

void CSceneContext::SetNamedCamera(const float eye[3], const float target[3], const float up[3], double width,
                                   double height, const CTextString& projection) {
    ChangeCamera([&](CViewCamera* camera) {
        camera->eye = ToVector(eye);
        camera->target = ToVector(target);
        camera->up = ToVector(up);
        camera->width = static_cast<float>(width);
        camera->height = static_cast<float>(height);
        camera->projection = projection;
    });
}

bool CSceneContext::ReadCamera(float eye[3], float target[3], float up[3], double* width, double* height,
                               CTextString* projection) {
    CCameraAccess access;
    GetCurrent().GetCameraAccess(&access);
    CViewCamera camera;
    // The outputs are filled even when no camera is found, with what the local camera then holds.
    // Only the return value tells the two cases apart, and the single-value getters below do not
    // pass it on.
    const bool found = access.GetCamera(&camera);
    Store(camera.eye, eye);
    Store(camera.target, target);
    Store(camera.up, up);
    *width = camera.width;
    *height = camera.height;
    *projection = camera.projection;
    return found;
}

void CSceneContext::GetEyePosition(float* x, float* y, float* z) {
    float eye[3], target[3], up[3];
    double width, height;
    CTextString projection;
    ReadCamera(eye, target, up, &width, &height, &projection);
    *x = eye[0];
    *y = eye[1];
    *z = eye[2];
}

void CSceneContext::GetTarget(float* x, float* y, float* z) {
    float eye[3], target[3], up[3];
    double width, height;
    CTextString projection;
    ReadCamera(eye, target, up, &width, &height, &projection);
    *x = target[0];
    *y = target[1];
    *z = target[2];
}

void CSceneContext::GetExtents(double* width, double* height) {
    float eye[3], target[3], up[3];
    CTextString projection;
    ReadCamera(eye, target, up, width, height, &projection);
}

void CSceneContext::GetProjectionName(CTextString* name) {
    float eye[3], target[3], up[3];
    double width, height;
    ReadCamera(eye, target, up, &width, &height, name);
}

void CSceneContext::SetCameraEye(double x, double y, double z) {
    ChangeCamera([&](CViewCamera* camera) { camera->eye = ToVector(x, y, z); });
}

void CSceneContext::SetCameraTarget(double x, double y, double z) {
    ChangeCamera([&](CViewCamera* camera) { camera->target = ToVector(x, y, z); });
}

void CSceneContext::SetCameraUp(double x, double y, double z) {
    ChangeCamera([&](CViewCamera* camera) { camera->up = ToVector(x, y, z); });
}

void CSceneContext::SetCameraSize(double width, double height) {
    ChangeCamera([&](CViewCamera* camera) {
        camera->width = static_cast<float>(width);
        camera->height = static_cast<float>(height);
    });
}

void CSceneContext::ApplyViewName(const CTextString& projection) {
    ChangeCamera([&](CViewCamera* camera) { camera->projection = projection; });
}

void CSceneContext::ApplyViewPair(double aboutUp, double aboutRight) {
    ChangeCamera([&](CViewCamera* camera) {
        // Turns the eye around the target at an unchanged distance. For eye (0, 0, 10), target at
        // the origin and up (0, 1, 0), right is (1, 0, 0) and the rebuilt up is (0, 1, 0).
        // Rebuilding makes up perpendicular to the line of sight even if the stored one was
        // tilted. The stored up must not lie along that line, because the cross product would be
        // zero and give no axis.
        const CVector3 back = camera->eye - camera->target;
        const CVector3 right = camera->up.GetCross(back).GetNormalized();
        const CVector3 up = back.GetCross(right).GetNormalized();
        const CMatrix4 turn = CMatrix4::FromRotation(up, static_cast<float>(aboutUp)) *
                              CMatrix4::FromRotation(right, static_cast<float>(aboutRight));
        camera->eye = camera->target + turn.TransformDirection(back);
        camera->up = turn.TransformDirection(up);
    });
}

void CSceneContext::ApplyViewScalar(double angle) {
    ChangeCamera([&](CViewCamera* camera) {
        // Rolls the picture about the line of sight; eye and target stay where they are.
        camera->up = CMatrix4::FromRotation(camera->target - camera->eye, static_cast<float>(angle)).TransformDirection(camera->up);
    });
}

void CSceneContext::ApplyViewOffset(double x, double y, double z) {
    ChangeCamera([&](CViewCamera* camera) {
        // The offset is measured along the camera's own right, up and forward axes. With eye (0,
        // 0, 10), target at the origin and up (0, 1, 0), an offset of 1, 2, 3 is (1, 2, -3) in the
        // world, so the eye goes to (1, 2, 7) and the target to (1, 2, -3). Moving both alike
        // keeps direction and distance.
        const CVector3 forward = (camera->target - camera->eye).GetNormalized();
        const CVector3 right = forward.GetCross(camera->up).GetNormalized();
        const CVector3 offset = right * static_cast<float>(x) + right.GetCross(forward) * static_cast<float>(y) +
                                forward * static_cast<float>(z);
        camera->eye = camera->eye + offset;
        camera->target = camera->target + offset;
    });
}

float CSceneContext::GetViewAngle() {
    CCameraAccess access;
    GetCurrent().GetCameraAccess(&access);
    CViewCamera camera;
    if (!access.GetCamera(&camera) || !camera.IsValid())
        return 0;
    // The result is in radians and belongs to the longer side: width 2, height 1 and distance 1
    // give 2 * atan(1), about 1.57. The validity test above comes first because the distance is a
    // divisor.
    return 2 * std::atan(std::max(camera.width, camera.height) / 2 / camera.eye.GetDistance(camera.target));
}

// --- Geometry ---

void CSceneContext::ConvertPoint(const CTextString& reference, const CTextString& source, const float in[3],
                                 const CTextString& target, float out[3]) {
    const CVector3 point = ToVector(in);
    // Stored before anything can return, so every early exit leaves the unchanged point in out. As
    // the input has been copied by then, in and out may be the same array.
    Store(point, out);
    if (source == target)
        return;
    const CSceneObject* object = CCurrentItems::Get().GetObject();
    // A reference replaces the current object as the owner of SPACE_OBJECT; it has no effect on
    // the other spaces.
    if (!reference.IsEmpty())
        object = scene::Find(LookUpItemId(reference));
    CStoreViewBase* const view = FindView();
    const CProjection projection = view ? view->GetProjection() : CProjection();
    // A window no wider than one pixel counts as no view. World and object coordinates still
    // convert then, as they need no projection.
    const bool hasView = view && projection.width > 1;
    const auto needsView = [](const CTextString& space) { return space != SPACE_WORLD && space != SPACE_OBJECT; };
    if ((needsView(source) || needsView(target)) && !hasView)
        return;
    CVector3 world = point;
    if (source == SPACE_OBJECT)
        world = GetWorldMatrix(object).TransformPoint(point);
    else if (needsView(source))
        world = WindowToWorld(projection, ToWindow(projection, source, point));
    CVector3 result = world;
    if (target == SPACE_OBJECT)
        result = GetWorldMatrix(object).GetInverse().TransformPoint(world);
    else if (needsView(target))
        result = FromWindow(projection, target, WorldToWindow(projection, world));
    Store(result, out);
}

void CSceneContext::Normalize(const float in[3], float out[3]) {
    Store(ToVector(in).GetNormalized(), out);
}

float CSceneContext::VectorLength(const float vector[3]) {
    return ToVector(vector).Length();
}

double CSceneContext::Dot(const float a[3], const float b[3]) {
    // Each product is widened before it is formed, so the sum keeps more digits than float
    // arithmetic would.
    return static_cast<double>(a[0]) * b[0] + static_cast<double>(a[1]) * b[1] + static_cast<double>(a[2]) * b[2];
}

void CSceneContext::CrossProduct(const float a[3], const float b[3], float out[3]) {
    Store(ToVector(a).GetCross(ToVector(b)), out);
}

void CSceneContext::MultiplyMatrix(const float a[16], const float b[16], float out[16]) {
    // The product is complete before it is copied, so out may be the same array as a or b.
    std::copy_n((CMatrix4(a) * CMatrix4(b)).m, 16, out);
}

void CSceneContext::InvertMatrix(const float in[16], float out[16]) {
    std::copy_n(CMatrix4(in).GetInverse().m, 16, out);
}

// Here count is in points, three floats each. Every point is read in full before it is written, so
// in and out may be the same array, but not arrays that overlap with a shift.
void CSceneContext::TransformPoints(int count, const float* in, const float matrix[16], float* out) {
    const CMatrix4 transform(matrix);
    for (int i = 0; i < count; ++i)
        Store(transform.TransformPoint(ToVector(in + i * 3)), out + i * 3);
}

void CSceneContext::MakeRotation(const float axis[3], double angle, float out[16]) {
    std::copy_n(CMatrix4::FromRotation(ToVector(axis), static_cast<float>(angle)).m, 16, out);
}

void CSceneContext::GetObjectBox(int id, float low[3], float high[3]) {
    CBox3 box;
    CStoreItem(id).GetBox(&box);
    Store(box.IsEmpty() ? CVector3() : box.GetLow(), low);
    // An empty box yields the same default vector for both corners instead of the limits of a box
    // that holds nothing.
    Store(box.IsEmpty() ? CVector3() : box.GetHigh(), high);
}

void CSceneContext::GetCurrentPlacement(float matrix[16]) {
    CNodeTransform transform;
    GetCurrent().GetTransform(&transform);
    std::copy_n(transform.GetMatrix().m, 16, matrix);
}

// Gives the found item's own transform, whereas GetObjectMatrix multiplies in the owners as well.
void CSceneContext::GetObjectPlacement(float matrix[16]) {
    CNodeTransform transform;
    CStoreItem(m_found.item).GetTransform(&transform);
    std::copy_n(transform.GetMatrix().m, 16, matrix);
}

void CSceneContext::GetObjectMatrix(float matrix[16]) {
    std::copy_n(GetWorldMatrix(scene::Find(m_found.item)).m, 16, matrix);
}

void CSceneContext::SetItemMatrix(const float matrix[16]) {
    CNodeTransform transform;
    GetCurrent().GetTransform(&transform);
    // The change goes through the transform itself; there is no write-back like the Set in
    // ChangeCamera.
    transform.SetMatrix(CMatrix4(matrix));
}

void CSceneContext::MoveSelectedItem(double x, double y, double z) {
    CNodeTransform transform;
    GetCurrent().GetTransform(&transform);
    transform.Translate(ToVector(x, y, z));
}

void CSceneContext::ScaleItem(double x, double y, double z) {
    CNodeTransform transform;
    GetCurrent().GetTransform(&transform);
    // As the right-hand factor the scale acts after the item's own matrix, so the offset is scaled
    // as well: an offset of 2 along x with factor 3 becomes 6.
    transform.SetMatrix(transform.GetMatrix() * CMatrix4::FromScale(ToVector(x, y, z)));
}

// --- What lies under a point ---

void CSceneContext::SetQueryScope(const CTextString& name) {
    m_queryScope = name;
}

void CSceneContext::SetQueryFilter(const CTextString& kinds) {
    m_queryFilter = kinds;
}

void CSceneContext::SetQueryMode(const CTextString& name) {
    // Kept as a named value, not in a member; GetPickFilter looks it up for each query.
    SetNamedValue(KEY_QUERY_MODE, name);
}

CPickFilter CSceneContext::GetPickFilter() const {
    CPickFilter filter;
    filter.scope = CCurrentItems::Get().GetId();
    filter.reach = 4;
    CTextString mode;
    // Without a stored mode, kinds keeps the filter's default; a mode that matches none of the
    // three names means all.
    if (QueryNamedText(&mode, KEY_QUERY_MODE))
        filter.kinds = mode == QUERY_FACES    ? CPickFilter::faces
                       : mode == QUERY_LINES  ? CPickFilter::lines
                       : mode == QUERY_POINTS ? CPickFilter::points
                                              : CPickFilter::all;
    return filter;
}

int CSceneContext::KeepHits(std::vector<CPickHit> hits) {
    std::vector<CTextString> kinds;
    SplitText(m_queryFilter, " ", &kinds);
    // A hit stays if at least one item on its path is of a listed kind, so naming the kind of an
    // outer item keeps hits on what lies inside it. If the filter names no kinds, every hit stays.
    std::erase_if(hits, [&](const CPickHit& hit) {
        return !kinds.empty() && std::none_of(hit.path.begin(), hit.path.end(), [&](int id) {
            CTextString kind;
            GetItemKindName(id, &kind);
            return std::find(kinds.begin(), kinds.end(), kind) != kinds.end();
        });
    });
    m_hits = std::move(hits);
    m_hit = 0;
    return static_cast<int>(m_hits.size());
}

int CSceneContext::QueryAtPoint(const CTextString&, const CTextString&, const CTextString&, double x, double y) {
    std::vector<CPickHit> hits;
    if (CStoreViewBase* const view = FindView())
        view->PickPoint(static_cast<float>(x), static_cast<float>(y), GetPickFilter(), &hits);
    // Also runs without a view: the empty list then clears the hits of the previous query.
    return KeepHits(std::move(hits));
}

int CSceneContext::QueryInBox(double x1, double y1, double x2, double y2) {
    std::vector<CPickHit> hits;
    if (CStoreViewBase* const view = FindView())
        view->PickRect(static_cast<float>(x1), static_cast<float>(y1), static_cast<float>(x2), static_cast<float>(y2), false,
                       GetPickFilter(), &hits);
    return KeepHits(std::move(hits));
}

bool CSceneContext::NextQueryHit() {
    // Adding 1 on the left avoids size() - 1, which would wrap round for an empty list. With three
    // hits the calls move to 1 and 2, then return false and stay on 2.
    if (m_hit + 1 >= m_hits.size())
        return false;
    ++m_hit;
    return true;
}

void CSceneContext::GetQueryHit(int* id, int* vertex, int* index, int* count) {
    // Without hits the ids come back as -1, with index and count both 0.
    const bool hasHit = m_hit < m_hits.size();
    *id = hasHit ? m_hits[m_hit].object : -1;
    *vertex = hasHit ? m_hits[m_hit].vertex : -1;
    *index = static_cast<int>(m_hit);
    *count = static_cast<int>(m_hits.size());
}

void CSceneContext::GetQueryHitPoints(float points[6]) {
    std::fill_n(points, 6, 0.0f);
    if (m_hit >= m_hits.size())
        return;
    // The first one lies on the side from which it is seen.
    if (CStoreViewBase* const view = FindView()) {
        const CProjection& projection = view->GetProjection();
        const CVector3 eye(projection.eye[0], projection.eye[1], projection.eye[2]);
        const CVector3 forward(projection.forward[0], projection.forward[1], projection.forward[2]);
        // A parallel view has no single eye point, so the start is found by going back from the
        // hit: point (0, 0, 2), forward (0, 0, -1) and distance 8 give (0, 0, 10). If there is no
        // view the start stays zero, while the hit itself is still written.
        Store(projection.isPerspective ? eye : m_hits[m_hit].point - forward * m_hits[m_hit].distance, points);
    }
    Store(m_hits[m_hit].point, points + 3);
}

void CSceneContext::GetHitItemCount(int* count) {
    *count = m_hit < m_hits.size() ? static_cast<int>(m_hits[m_hit].path.size()) : 0;
}

void CSceneContext::GetHitItems(int* count, int* ids) {
    int all;
    GetHitItemCount(&all);
    *count = std::clamp(*count, 0, all);
    if (*count > 0)
        std::copy_n(m_hits[m_hit].path.begin(), *count, ids);
}

// --- Meshes ---

void CSceneContext::GetMeshSize(int id, int* vertices, int* indices) {
    // Each triangle takes four indices, a leading corner count and three corners, so 12 triangles
    // need 48. An item without a mesh reports 0 for both.
    const CMeshPointer mesh = CStoreItem(id).GetMesh();
    *vertices = mesh ? static_cast<int>(mesh->pointCount) : 0;
    *indices = mesh ? static_cast<int>(mesh->GetTriangleCount() * 4) : 0;
}

void CSceneContext::GetMeshArrays(int id, int* vertexCount, float* vertices, int* indexCount, int* indices) {
    const CMeshPointer mesh = CStoreItem(id).GetMesh();
    int allVertices, allIndices;
    // Without a mesh both sizes are 0, which keeps the loops below from using the null pointer.
    // Indices are cut to whole triangles: room for 10 gives 8, two triangles. They are not limited
    // by the vertices returned, so a caller that asks for fewer vertices can get corners beyond
    // them.
    GetMeshSize(id, &allVertices, &allIndices);
    *vertexCount = std::clamp(*vertexCount, 0, allVertices);
    *indexCount = std::clamp(*indexCount, 0, allIndices) / 4 * 4;
    for (int i = 0; i < *vertexCount; ++i)
        std::copy_n(mesh->vertices[static_cast<size_t>(i)].position, 3, vertices + i * 3);
    for (int i = 0; i < *indexCount / 4; ++i) {
        // The vertices handed out are counted by pointCount, so each corner goes through GetPoint
        // to become a point number instead of using the raw vertex index.
        indices[i * 4] = 3;
        for (int corner = 0; corner < 3; ++corner)
            indices[i * 4 + 1 + corner] = static_cast<int>(mesh->GetPoint(mesh->indices[static_cast<size_t>(i * 3 + corner)]));
    }
}
