/*
 * Keeps the list of what a view draws in step with the store, and works out which pixels differ
 * from the picture shown last. SceneChanged only notes changes; Update applies them, item by item
 * or by unfolding the scene anew, and then makes the projections. IsSeenAnew and GetChangedPixels
 * compare that with the last picture, and SetShown makes it the new base for comparison. While
 * m_isListShown is set, m_list is the shown list itself, apart from the earlier items kept in
 * m_replaced; otherwise the shown list is in m_shown.
 */
#include "libs/display/ViewScene.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "libs/display/FitCamera.h"
#include "libs/display/SceneWalk.h"

void CPixelRect::Merge(const CPixelRect& other) {
    // An empty rectangle adds nothing; its coordinates must not stretch the other one.
    if (IsEmpty())
        *this = other;
    else if (!other.IsEmpty())
        *this = {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
                 std::max(top, other.top)};
}

CViewScene::CViewScene(int content, int control) : m_content(content), m_control(control) {
    scene::AddWatcher(this);
}

CViewScene::~CViewScene() {
    scene::RemoveWatcher(this);
}

void CViewScene::SetSize(int width, int height, float scale) {
    width = std::max(width, 1);
    height = std::max(height, 1);
    // Adds to the mark and never clears it, so a change followed by a call with equal values still
    // reaches Update.
    m_isTurned = m_isTurned || width != m_width || height != m_height || scale != m_scale;
    m_width = width;
    m_height = height;
    m_scale = scale;
}

void CViewScene::SetModelRect(const float* rect) {
    std::copy_n(rect, 4, m_modelRect);
    m_isTurned = true;
}

void CViewScene::SceneChanged(const CSceneObject& object, ESceneChange change) {
    // Up to 64 noted ids are updated one by one; a further change after that makes the whole list
    // stale.
    constexpr size_t kFew = 64;
    if (m_isStale || change == ESceneChange::Text)
        return;
    const bool isInPlace =
        change == ESceneChange::Look || change == ESceneChange::Placement || change == ESceneChange::Geometry;
    // The view's own camera goes straight into the list, so turning the view doesn't unfold the
    // scene. m_shownProjections still has the old view for IsSeenAnew.
    if (change == ESceneChange::Camera && object.id == m_control && object.more && object.more->camera) {
        m_list.cameras[0].camera = *object.more->camera;
        m_isTurned = true;
    } else if (!isInPlace || m_changed.size() >= kFew) {
        m_isStale = true;
    } else if (m_changed.empty() || m_changed.back() != object.id) {
        m_changed.push_back(object.id);
    }
}

// While frozen, nothing is applied and the notes pile up for the first call afterwards. If only
// the view has turned, m_changed is empty and the list is kept.
void CViewScene::Update() {
    if (m_isFrozen || !IsStale())
        return;
    const bool isUpdated = !m_isStale && UpdateList(m_changed, m_control, &m_list, &m_replaced);
    m_changed.clear();
    if (!isUpdated) {
        m_isStale = false;
        // A part of the list may be new already; what the picture shows must be known.
        for (auto entry = m_replaced.rbegin(); entry != m_replaced.rend(); ++entry)
            m_list.items[entry->first] = std::move(entry->second);
        m_replaced.clear();
        // If m_shown already holds the shown list, m_list was never drawn and can be overwritten.
        if (m_isListShown)
            std::swap(m_list, m_shown);
        m_isListShown = false;
        UnfoldScene(m_content, m_control, &m_list);
    }
    m_isTurned = false;
    m_projections = MakeProjections(m_width, m_height, m_scale, &m_near, &m_far);
    m_arePicksStale = true;
}

std::vector<CProjection> CViewScene::MakeProjections(int width, int height, float scale) const {
    // Works on copies of the depth range, so a picture of another size doesn't disturb that of the
    // window.
    float near = m_near, far = m_far;
    return MakeProjections(width, height, scale, &near, &far);
}

std::vector<CProjection> CViewScene::MakeProjections(int width, int height, float scale, float* near,
                                                     float* far) const {
    // One projection for each camera, and a last one in plain pixels for the layer over the scene.
    std::vector<CProjection> result(m_list.cameras.size() + 1);
    for (size_t number = 0; number < m_list.cameras.size(); ++number) {
        const CDrawList::CCamera& entry = m_list.cameras[number];
        CViewCamera camera = entry.camera;
        if (!camera.IsValid())
            camera = GetFittingCamera(m_list, number, camera);
        // The camera is given in the coordinates of its entry. The up vector is a direction, so it
        // is turned but not moved.
        camera.eye = entry.matrix.TransformPoint(camera.eye);
        camera.target = entry.matrix.TransformPoint(camera.target);
        camera.up = entry.matrix.TransformDirection(camera.up);

        // From the nearest to the farthest corner, with a little room.
        const CBox3 box = m_list.GetBox(static_cast<int>(number));
        const CVector3 forward = (camera.target - camera.eye).GetNormalized();
        float nearest = box.IsEmpty() ? 0 : HUGE_VALF, farthest = box.IsEmpty() ? 1 : -HUGE_VALF;
        for (int corner = 0; corner < 8 && !box.IsEmpty(); ++corner) {
            const float depth = forward.Dot(box.GetCorner(corner) - camera.eye);
            nearest = std::min(nearest, depth);
            farthest = std::max(farthest, depth);
        }
        // One hundredth of the depth at either end: 100 to 200 becomes 99 to 201.
        const float margin = std::max(farthest - nearest, 1e-6f) * 0.01f;
        nearest -= margin;
        farthest += margin;
        if (number == 0) {
            // The main camera keeps its old range while the new one fits in and fills at least
            // half of it. With 10 to 20 kept, 12 to 18 changes nothing, but 12 to 16 replaces it.
            // Otherwise each small move of an item would change the projection, and IsSeenAnew
            // would ask for a full picture.
            if (nearest < *near || farthest > *far || farthest - nearest < (*far - *near) / 2)
                *near = nearest, *far = farthest;
            nearest = *near;
            farthest = *far;
        }

        const float* rect = number == 0 ? m_modelRect : entry.rect;
        // From -1 to 1 into pixels: 0.5 in a width of 800 is 600. Edges are rounded, not sizes, so
        // rectangles with a common edge meet without a gap.
        const auto toPixel = [](float value, int size) { return int(std::lrint((value + 1) / 2 * float(size))); };
        const int left = toPixel(rect[0], width), right = toPixel(rect[1], width), bottom = toPixel(rect[2], height),
                  top = toPixel(rect[3], height);
        result[number].Set(&camera.eye.x, &camera.target.x, &camera.up.x, camera.width, camera.height,
                           camera.IsPerspective(), std::max(right - left, 1), std::max(top - bottom, 1), nearest,
                           farthest);
        result[number].MoveTo(left, bottom);
    }
    result.back().SetPixels(width, height, scale);
    return result;
}

bool CViewScene::IsSeenAnew() const {
    // When the shown list is m_list itself, m_shown is empty and has no lights to compare with.
    // Projections of different number also count as a new view.
    if (!m_isListShown && m_list.lights != m_shown.lights)
        return true;
    return !std::equal(m_projections.begin(), m_projections.end(), m_shownProjections.begin(), m_shownProjections.end(),
                       [](const CProjection& a, const CProjection& b) { return a.IsEqual(b); });
}

CPixelRect CViewScene::GetPixels(const CDrawItem& item) const {
    const CProjection& projection = item.layer == EDrawLayer::over ? m_projections.back() : m_projections[item.camera];
    float rect[4];
    if (!projection.GetRect(item.low, item.high, rect))
        return {};
    // Room for smoothed borders, and for the width of lines and points, which reach beyond the
    // box. A plain mesh from 10.4 to 20.6 gives 8 to 23; the 1 added below makes up for cutting
    // off the fraction.
    const float border = 2 + (item.kind == EDrawKind::mesh && !item.hasEdges ? 0 : item.size * m_scale);
    const auto limit = [](float value, int most) { return int(std::clamp(value, 0.0f, float(most))); };
    return {limit(rect[0] - border, m_width), limit(rect[1] - border, m_height), limit(rect[2] + border + 1, m_width),
            limit(rect[3] + border + 1, m_height)};
}

// Old items are measured with the present projections too, so the result holds only while
// IsSeenAnew is false.
CPixelRect CViewScene::GetChangedPixels() const {
    if (!m_isListShown)
        return Compare();
    CPixelRect rect;
    for (const auto& [index, before] : m_replaced)
        if (!before.LooksLike(m_list.items[index])) {
            // The old place must be drawn again as well, or a moved item would remain there.
            rect.Merge(GetPixels(before));
            rect.Merge(GetPixels(m_list.items[index]));
        }
    return rect;
}

// The pixels in which the new list differs from the one that is shown.
CPixelRect CViewScene::Compare() const {
    CPixelRect changed;
    const std::vector<CDrawItem>&now = m_list.items, &old = m_shown.items;
    size_t same = 0;
    // Lists mostly begin alike, so items are compared in pairs until the paths part; only the rest
    // needs the table.
    for (const size_t common = std::min(now.size(), old.size()); same < common && now[same].path == old[same].path; ++same)
        if (!now[same].LooksLike(old[same])) {
            changed.Merge(GetPixels(now[same]));
            changed.Merge(GetPixels(old[same]));
        }
    if (same == now.size() && same == old.size())
        return changed;
    std::unordered_map<uint64_t, const CDrawItem*> before;
    for (size_t index = same; index < old.size(); ++index)
        before.emplace(old[index].path, &old[index]);
    for (size_t index = same; index < now.size(); ++index) {
        const auto found = before.find(now[index].path);
        // A match that looks the same leaves the table. With A B C before and A C now, C is taken
        // out and B remains. One that looks different stays in, so its old pixels are added below.
        if (found != before.end() && found->second->LooksLike(now[index]))
            before.erase(found);
        else
            changed.Merge(GetPixels(now[index]));
    }
    for (const auto& [path, item] : before)
        changed.Merge(GetPixels(*item));
    return changed;
}

// Counts whole meshes of the items replaced since the last picture, even where the look is the
// same. It is 0 after the scene was unfolded anew, as m_replaced is empty then.
size_t CViewScene::GetChangedTriangles() const {
    size_t count = 0;
    for (const auto& [index, before] : m_replaced)
        count += m_list.items[index].mesh ? m_list.items[index].mesh->GetTriangleCount() : 0;
    return count;
}

bool CViewScene::SetShown() {
    // Must be found before the lines below clear what it compares. True if the last picture used
    // meshes that the list may no longer have.
    const bool hasOldMeshes =
        !m_isListShown || std::any_of(m_replaced.begin(), m_replaced.end(), [this](const auto& entry) {
            return entry.second.mesh != m_list.items[entry.first].mesh;
        });
    m_isListShown = true;
    m_replaced.clear();
    m_shown.Clear();
    m_shownProjections = m_projections;
    return hasOldMeshes;
}

const CPickEngine& CViewScene::GetPicks() {
    Update();
    // The pick data is built only when somebody asks, not with each Update. While frozen the old
    // data is returned and the mark stays, so it is built after the thaw.
    if (m_arePicksStale && !m_isFrozen)
        m_picks.SetScene(m_list, m_projections, m_scale);
    m_arePicksStale = m_arePicksStale && m_isFrozen;
    return m_picks;
}
