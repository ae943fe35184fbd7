#include "libs/display/StoreViewBase.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <thread>
#include <unordered_map>

#include "libs/display/GlContext.h"
#include "libs/display/MeshBuffers.h"
#include "libs/display/PickTree.h"
#include "libs/display/PixelBuffer.h"
#include "libs/display/ScenePainter.h"
#include "libs/display/SceneWalk.h"
#include "libs/display/Textures.h"
#include "libs/store/StoreImage.h"
#include "libs/store/StoreItem.h"
#include "platform/kernel/Format.h"
#include "platform/user/User.h"

namespace {

constexpr size_t kFirstBudget = 80000;   // triangles of the first moving frame
constexpr float kFrameTime = 0.04f;      // seconds that a moving frame may take
constexpr size_t kCoarseFirst = 400000;  // from so many triangles on, the first picture is a coarse one
constexpr UINT kRestTime = 300;          // milliseconds until the picture is made smooth
constexpr int kSamples = 4;

using CClock = std::chrono::steady_clock;

float GetSeconds(CClock::time_point since) {
    return std::chrono::duration<float>(CClock::now() - since).count();
}

struct CPixelRect {
    int left = 0, bottom = 0, right = 0, top = 0;
    bool IsEmpty() const { return left >= right || bottom >= top; }
    void Merge(const CPixelRect& other) {
        if (IsEmpty())
            *this = other;
        else if (!other.IsEmpty())
            *this = {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
                     std::max(top, other.top)};
    }
};

}  // namespace

struct CStoreViewBase::CState : CSceneWatcher {
    std::unique_ptr<CGlContext> context;
    std::unique_ptr<CScenePainter> painter;
    std::thread starter;   // makes ready what the first picture needs
    CPixelBuffer pixels;   // the picture of a view without a window
    CPixelBuffer samples;  // where smooth pictures are made

    int width = 0, height = 0;  // in pixels of the screen
    float scale = 1;            // how many of them are one of the window
    float modelRect[4] = {-1, 1, -1, 1};
    float gradient[6] = {0.86f, 0.89f, 0.93f, 0.97f, 0.98f, 0.99f};
    std::shared_ptr<CStoreImage> background;
    void (*callback)(void*) = nullptr;
    void* argument = nullptr;
    std::atomic<bool> isAborted{false};
    CRenderModeBase* mode = nullptr;
    std::wstring modeName;

    bool isStale = true;   // the scene has changed since list was made
    bool isTurned = false;     // the main camera is another one
    bool isListShown = false;  // the picture shows list; else it shows the former one
    bool arePicksStale = true;
    bool isMarked = true;  // all has to be drawn again
    bool isDrawing = false, isMoving = false, needsFull = false, hasPicture = false, isSmooth = false;
    bool isReduced = false;  // what is shown left something out
    float fraction = 0;
    int level = 1;
    size_t budget = kFirstBudget;
    CDrawStatistics statistics;

    CDrawList list, shown;
    std::vector<int> changed;  // objects whose looks, places or meshes are others than in the list
    std::vector<std::pair<size_t, CDrawItem>> replaced;  // entries of the list as the picture still shows them
    int control = -1;
    std::vector<CProjection> projections, shownProjections;
    float near = 0, far = 0;  // kept while they fit, so that one changed item does not change all pixels

    CPickEngine picks;
    std::thread treeMaker;  // makes what picks and turns need of large meshes, after the first picture
    std::atomic<bool> isClosing{false};

    // Brings the list up to date. False when it was.
    bool Unfold(const CParts& parts) {
        if (!isStale && changed.empty())
            return false;
        const bool isUpdated = !isStale && UpdateList(changed, parts.controlItem, &list, &replaced);
        changed.clear();
        if (isUpdated)
            return true;
        isStale = false;
        // A part of the list may be new already; what the picture shows must be known.
        for (auto entry = replaced.rbegin(); entry != replaced.rend(); ++entry)
            list.items[entry->first] = std::move(entry->second);
        replaced.clear();
        if (isListShown)
            std::swap(list, shown);
        isListShown = false;
        UnfoldScene(parts.contentItem, parts.controlItem, &list);
        return true;
    }

    // The list and the projections as the scene is now, for picks between two pictures.
    void Update(const CParts& parts) {
        if (Unfold(parts)) {
            projections = MakeProjections(list, std::max(width, 1), std::max(height, 1), scale);
            arePicksStale = true;
        } else if (isTurned || projections.empty() || projections[0].width != lrint((modelRect[1] - modelRect[0]) / 2 * width)) {
            projections = MakeProjections(list, std::max(width, 1), std::max(height, 1), scale);
            arePicksStale = true;
        }
        if (arePicksStale)
            picks.SetScene(list, projections);
        arePicksStale = false;
    }

    void MakePickTrees() {
        std::vector<CMeshPointer> large;
        for (const CDrawItem& item : list.items)
            if (item.kind == EDrawKind::mesh && item.mesh->GetTriangleCount() > 10000 &&
                (large.empty() || large.back() != item.mesh))
                large.push_back(item.mesh);
        if (treeMaker.joinable())
            treeMaker.join();
        treeMaker = std::thread([this, large = std::move(large)] {
            for (const CMeshPointer& mesh : large)
                if (!isClosing) {
                    CMeshBuffers::GetCoarse(mesh);  // the next thing is that somebody turns the model
                    CPickTree::Get(mesh);
                }
        });
    }

    void SceneChanged(const CSceneObject& object, ESceneChange change) override {
        constexpr size_t kFew = 64;
        if (isStale || change == ESceneChange::Text)
            return;
        const bool isInPlace = change == ESceneChange::Look || change == ESceneChange::Placement ||
                               change == ESceneChange::Geometry;
        if (change == ESceneChange::Camera && object.id == control && object.more && object.more->camera) {
            list.cameras[0].camera = *object.more->camera;
            isTurned = true;
        } else if (!isInPlace || changed.size() >= kFew) {
            isStale = true;
        } else if (changed.empty() || changed.back() != object.id) {
            changed.push_back(object.id);
        }
    }

    // Takes the context back from the starter.
    bool TakeContext() {
        if (starter.joinable())
            starter.join();
        return context && context->MakeCurrent();
    }

    // A driver compiles a program when it first draws with it. One triangle in each of the usual ways does that before
    // anybody waits for it.
    void WarmUp() {
        if (!context->MakeCurrent())
            return;
        auto triangle = std::make_shared<CMesh>();
        triangle->vertices = CPageArray<CMeshVertex>(3);
        triangle->indices = CPageArray<uint32_t>(3);
        for (int corner = 0; corner < 3; ++corner) {
            triangle->vertices[corner] = {{float(corner), float(corner % 2), 0}, {0, 0, 32767, 0}};
            triangle->indices[corner] = uint32_t(corner);
        }
        triangle->pointCount = 3;
        triangle->high[0] = 2;
        triangle->high[1] = 1;
        CDrawList few;
        few.cameras.resize(1);
        CDrawItem item;
        item.mesh = triangle;
        item.high[0] = 2;
        item.high[1] = 1;
        few.items.push_back(item);
        item.rows[0] = 2;  // stretched: that is drawn as large meshes are
        few.items.push_back(item);
        CPixelBuffer small;
        if (small.Make(16, 16, 0)) {
            CPaintOrder order;
            order.width = order.height = order.rect[2] = order.rect[3] = 16;
            CDrawStatistics ignored;
            const float eye[3] = {1, 0.5f, 5}, target[3] = {1, 0.5f, 0}, up[3] = {0, 1, 0};
            std::vector<CProjection> plain(2);
            plain[0].Set(eye, target, up, 4, 4, false, 16, 16, 0, 10);
            plain[1].SetPixels(16, 16);
            CScenePainter(context->GetShare()).Paint(few, plain, order, &ignored);
            glFinish();
        }
        small.Free();
        context->LetGo();
    }

    void GetDepths(const CDrawList& from, size_t number, const CViewCamera& camera, float* nearest, float* farthest) {
        const CBox3 box = from.GetBox(static_cast<int>(number));
        const CVector3 forward = (camera.target - camera.eye).GetNormalized();
        *nearest = std::numeric_limits<float>::max();
        *farthest = -std::numeric_limits<float>::max();
        for (int corner = 0; corner < 8 && !box.IsEmpty(); ++corner) {
            const float depth = forward.Dot(box.GetCorner(corner) - camera.eye);
            *nearest = std::min(*nearest, depth);
            *farthest = std::max(*farthest, depth);
        }
        if (box.IsEmpty())
            *nearest = 0, *farthest = 1;
        const float margin = std::max(*farthest - *nearest, 1e-6f) * 0.01f;
        *nearest -= margin;
        *farthest += margin;
    }

    std::vector<CProjection> MakeProjections(const CDrawList& from, int newWidth, int newHeight, float newScale) {
        std::vector<CProjection> result(from.cameras.size() + 1);
        for (size_t number = 0; number < from.cameras.size(); ++number) {
            const CDrawList::CCamera& entry = from.cameras[number];
            CViewCamera camera = entry.camera;
            if (!camera.IsValid())
                camera = GetFitting(from, number, camera);
            camera.eye = entry.matrix.TransformPoint(camera.eye);
            camera.target = entry.matrix.TransformPoint(camera.target);
            camera.up = entry.matrix.TransformDirection(camera.up);
            const float* rect = number == 0 ? modelRect : entry.rect;
            const int left = int(std::lrint((rect[0] + 1) / 2 * float(newWidth))),
                      right = int(std::lrint((rect[1] + 1) / 2 * float(newWidth))),
                      bottom = int(std::lrint((rect[2] + 1) / 2 * float(newHeight))),
                      top = int(std::lrint((rect[3] + 1) / 2 * float(newHeight)));
            float nearest, farthest;
            GetDepths(from, number, camera, &nearest, &farthest);
            if (number == 0) {
                if (nearest < near || farthest > far || farthest - nearest < (far - near) / 2)
                    near = nearest, far = farthest;
                nearest = near;
                farthest = far;
            }
            result[number].Set(&camera.eye.x, &camera.target.x, &camera.up.x, camera.width, camera.height,
                               camera.IsPerspective(), std::max(right - left, 1), std::max(top - bottom, 1), nearest,
                               farthest);
            result[number].MoveTo(left, bottom);
        }
        result.back().SetPixels(newWidth, newHeight, newScale);
        return result;
    }

    // Points that say how large the shown things are: all corners of small meshes, some of large ones.
    static std::vector<CVector3> GetOutline(const CDrawList& from, size_t camera) {
        std::vector<CVector3> points;
        for (const CDrawItem& item : from.items) {
            if (item.camera != camera || item.layer == EDrawLayer::over)
                continue;
            const size_t count = item.mesh && from.items.size() < 1000 ? item.mesh->vertices.size() : 0;
            const CVector3 low(item.low[0], item.low[1], item.low[2]), high(item.high[0], item.high[1], item.high[2]);
            for (int corner = 0; corner < 8 && count == 0; ++corner)
                points.push_back(CBox3(low, high).GetCorner(corner));
            for (size_t index = 0; index < count; index += 1 + count / 5000) {
                const float* p = item.mesh->vertices[index].position;
                const float* r = item.rows;
                points.emplace_back(r[0] * p[0] + r[1] * p[1] + r[2] * p[2] + r[3],
                                    r[4] * p[0] + r[5] * p[1] + r[6] * p[2] + r[7],
                                    r[8] * p[0] + r[9] * p[1] + r[10] * p[2] + r[11]);
            }
        }
        return points;
    }

    // From the same side as before, or from above the front corner.
    static CViewCamera GetFitting(const CDrawList& from, size_t number, const CViewCamera& before) {
        CViewCamera camera = before;
        CVector3 back = before.eye - before.target;
        if (!(back.Length() > 0) || !back.IsFinite()) {
            back = {0.45f, 0.49f, 0.75f};
            camera.up = {0, 1, 0};
        }
        const std::vector<CVector3> points = GetOutline(from, number);
        const CBox3 box = from.GetBox(static_cast<int>(number));
        const float size = box.IsEmpty() ? 1 : std::max(box.GetDiagonal(), 1e-6f);
        back = back.GetNormalized();
        const CVector3 right = camera.up.GetCross(back).GetNormalized(), up = back.GetCross(right);
        camera.target = box.GetCenter();
        // What the points cover, seen from there; twice, as moving the camera aside changes it a little.
        float halfWidth = 0, halfHeight = 0;
        for (int round = 0; round < 2; ++round) {
            float rect[4] = {0, 0, 0, 0};
            for (size_t index = 0; index < points.size(); ++index) {
                const CVector3 offset = points[index] - camera.target;
                const float scale = camera.IsPerspective() ? 1.5f * size / (1.5f * size - back.Dot(offset)) : 1;
                const float x = right.Dot(offset) * scale, y = up.Dot(offset) * scale;
                rect[0] = index ? std::min(rect[0], x) : x;
                rect[1] = index ? std::min(rect[1], y) : y;
                rect[2] = index ? std::max(rect[2], x) : x;
                rect[3] = index ? std::max(rect[3], y) : y;
            }
            camera.target = camera.target + right * ((rect[0] + rect[2]) / 2) + up * ((rect[1] + rect[3]) / 2);
            halfWidth = (rect[2] - rect[0]) / 2;
            halfHeight = (rect[3] - rect[1]) / 2;
        }
        camera.eye = camera.target + back * (size * 1.5f);
        camera.width = std::max(halfWidth, size * 0.01f) * 2.12f;
        camera.height = std::max(halfHeight, size * 0.01f) * 2.12f;
        return camera;
    }

    CPixelRect GetPixels(const CDrawItem& item) const {
        const CProjection& projection = item.layer == EDrawLayer::over ? projections.back() : projections[item.camera];
        float rect[4];
        if (!projection.GetRect(item.low, item.high, rect))
            return {};
        const float border = 2 + (item.kind == EDrawKind::mesh ? 0 : item.size * scale);
        const auto limit = [](float value, int most) { return int(std::clamp(value, 0.0f, float(most))); };
        return {limit(rect[0] - border, width), limit(rect[1] - border, height), limit(rect[2] + border + 1, width),
                limit(rect[3] + border + 1, height)};
    }

    bool HasNewMeshes() const {
        return std::any_of(replaced.begin(), replaced.end(), [this](const auto& entry) {
            return entry.second.mesh != list.items[entry.first].mesh;
        });
    }

    size_t GetChangedTriangles() const {
        size_t count = 0;
        for (const auto& [index, before] : replaced)
            count += list.items[index].mesh ? list.items[index].mesh->GetTriangleCount() : 0;
        return count;
    }

    CPixelRect GetReplaced() const {
        CPixelRect rect;
        for (const auto& [index, before] : replaced)
            if (!before.LooksLike(list.items[index])) {
                rect.Merge(GetPixels(before));
                rect.Merge(GetPixels(list.items[index]));
            }
        return rect;
    }

    // The pixels in which the new list differs from the one that is shown.
    CPixelRect Compare() const {
        CPixelRect changed;
        size_t same = 0;
        const size_t common = std::min(list.items.size(), shown.items.size());
        for (; same < common && list.items[same].path == shown.items[same].path; ++same)
            if (!list.items[same].LooksLike(shown.items[same])) {
                changed.Merge(GetPixels(list.items[same]));
                changed.Merge(GetPixels(shown.items[same]));
            }
        if (same == list.items.size() && same == shown.items.size())
            return changed;
        std::unordered_map<uint64_t, const CDrawItem*> before;
        for (size_t index = same; index < shown.items.size(); ++index)
            before.emplace(shown.items[index].path, &shown.items[index]);
        for (size_t index = same; index < list.items.size(); ++index) {
            const auto found = before.find(list.items[index].path);
            if (found != before.end() && found->second->LooksLike(list.items[index])) {
                before.erase(found);
                continue;
            }
            changed.Merge(GetPixels(list.items[index]));
        }
        for (const auto& [path, item] : before)
            changed.Merge(GetPixels(*item));
        return changed;
    }

    // Into the bound framebuffer. What order says of sizes, colours and modes comes from here.
    bool Paint(const CDrawList& from, const std::vector<CProjection>& with, int newWidth, int newHeight,
               const CPixelRect& rect, size_t triangles, CPaintOrder order = {}) {
        order.width = newWidth;
        order.height = newHeight;
        const int edges[4] = {rect.left, rect.bottom, rect.right, rect.top};
        std::copy_n(edges, 4, order.rect);
        std::copy_n(gradient, 6, order.gradient);
        order.background = background;
        order.budget = triangles;
        order.smallest = level;
        order.mode = mode;
        std::copy_n(modeName.c_str(), std::min<size_t>(modeName.size() + 1, 127), order.request.modeName);
        for (int entry = 0; entry < 12; ++entry)
            order.request.textureMatrix[entry] = entry % 4 < 3 ? with[0].view[entry] : 0;
        order.isStopped = [this] {
            if (callback)
                callback(argument);
            return isAborted.load();
        };
        return painter->Paint(from, with, order, &statistics);
    }
};

namespace {
thread_local std::vector<CStoreViewBase*> views;  // the active one stands last
}

CStoreViewBase* CStoreViewBase::Find(int itemId) {
    const CSceneObject* const object = scene::Find(itemId);
    if (!object)
        return nullptr;
    for (auto view = views.rbegin(); view != views.rend(); ++view) {
        const CParts& parts = (*view)->m_parts;
        for (const int id : {parts.viewItem, parts.controlItem, parts.contentItem, parts.modelItem}) {
            const CSceneObject* const part = scene::Find(id);
            if (part && (part == object || object->IsBelow(*part)))
                return *view;
        }
    }
    return nullptr;
}

CStoreViewBase* CStoreViewBase::GetActive() {
    return views.empty() ? nullptr : views.back();
}

void CStoreViewBase::MakeActive() {
    std::erase(views, this);
    views.push_back(this);
}

CStoreViewBase::CStoreViewBase(const CParts& parts) : m_parts(parts), m_state(new CState) {
    views.insert(views.begin(), this);
    m_state->control = parts.controlItem;
    scene::AddWatcher(m_state.get());
}

CStoreViewBase::~CStoreViewBase() {
    std::erase(views, this);
    scene::RemoveWatcher(m_state.get());
    m_state->isClosing = true;
    if (m_state->treeMaker.joinable())
        m_state->treeMaker.join();
    if (m_parts.window)
        KillTimer(m_parts.window, reinterpret_cast<UINT_PTR>(this));
    if (m_state->TakeContext()) {
        m_state->pixels.Free();
        m_state->samples.Free();
    }
}

bool CStoreViewBase::Attach(HWND window) {
    CState& state = *m_state;
    if (state.TakeContext()) {
        state.pixels.Free();
        state.samples.Free();
    }
    state.painter.reset();
    state.context.reset();
    m_parts.window = window;
    state.context = CGlContext::Create(window);
    if (!state.context)
        return false;
    state.painter = std::make_unique<CScenePainter>(state.context->GetShare());
    state.isMarked = true;
    state.hasPicture = false;
    return true;
}

void CStoreViewBase::Start() {
    CState& state = *m_state;
    if (state.context || !Attach(m_parts.window))
        return;
    state.context->LetGo();
    state.starter = std::thread([&state] { state.WarmUp(); });
}

void CStoreViewBase::Draw() {
    CState& state = *m_state;
    if (state.isDrawing) {  // from within the callback: later
        state.isMarked = true;
        return;
    }
    if ((!state.context && !Attach(m_parts.window)) || !state.TakeContext())
        return;
    struct CScope {
        bool& flag;
        explicit CScope(bool& flag) : flag(flag) { flag = true; }
        ~CScope() { flag = false; }
    } scope(state.isDrawing);
    const auto start = CClock::now();
    state.isAborted = false;

    GLuint target = state.context->GetWindowBuffer();
    int width = state.width, height = state.height;
    if (target) {
        CPixelBuffer::GetSize(target, &width, &height);
        RECT client{};
        GetClientRect(m_parts.window, &client);
        state.scale = client.right > 0 ? std::max(1.0f, std::round(float(width) / float(client.right))) : 1;
    } else if (!state.pixels.Make(width, height, 0))
        return;
    else
        target = state.pixels.GetFramebuffer();
    if (width < 1 || height < 1)
        return;
    bool isAll = state.isMarked || !state.hasPicture || width != state.width || height != state.height;
    state.width = width;
    state.height = height;

    state.Unfold(m_parts);
    state.projections = state.MakeProjections(state.list, width, height, state.scale);
    state.arePicksStale = true;
    const std::vector<CProjection>& before = state.shownProjections;
    isAll = isAll || before.size() != state.projections.size();
    for (size_t number = 0; !isAll && number < before.size(); ++number)
        isAll = !before[number].IsEqual(state.projections[number]);
    isAll = isAll || (!state.isListShown && state.list.lights != state.shown.lights);
    isAll = isAll || state.isReduced != state.isMoving || state.isMoving;

    const CPixelRect all{0, 0, width, height};
    const CPixelRect rect = isAll ? all : state.isListShown ? state.GetReplaced() : state.Compare();
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    bool isWhole = true;
    if (!rect.IsEmpty()) {
        size_t triangles = 0;
        for (const CDrawItem& item : state.list.items)
            triangles += item.mesh ? item.mesh->GetTriangleCount() : 0;
        // What takes long is shown in its coarse copy first; after a turn that is there already.
        const bool isWaitedFor = !state.hasPicture || (!isAll && state.GetChangedTriangles() > kCoarseFirst);
        if (isWaitedFor && !state.isMoving && triangles > kCoarseFirst && m_parts.window) {
            state.Paint(state.list, state.projections, width, height, rect, kFirstBudget);
            state.context->Show();
        }
        // A part of a smooth picture is drawn smooth again, so that its border does not show.
        const bool isSmoothPart = state.isSmooth && !isAll && state.samples.Make(width, height, kSamples);
        if (isSmoothPart)
            glBindFramebuffer(GL_FRAMEBUFFER, state.samples.GetFramebuffer());
        CPaintOrder order;
        order.pixelScale = state.scale;
        order.isSmooth = isSmoothPart;
        isWhole =
            state.Paint(state.list, state.projections, width, height, rect, state.isMoving ? state.budget : 0, order);
        if (isSmoothPart)
            state.samples.CopyTo(target, rect.left, rect.bottom, rect.right, rect.top);
        glFinish();
        state.statistics.seconds = GetSeconds(start);
        if (isAll)
            state.isSmooth = false;
        state.context->Show();
    }
    PublishStatistics();
    if (state.isMoving && isWhole) {
        // As much as fits into the time, going by what the frame drew; slowly up, quickly down.
        const float drawn = float(state.statistics.triangles + 6 * state.statistics.boxes);
        const float fitting = drawn * kFrameTime * 0.7f / std::max(state.statistics.seconds, 0.001f);
        state.budget = std::clamp<size_t>(size_t(std::min(fitting, float(state.budget) * 1.2f)), 20000, 20000000);
        state.needsFull = state.statistics.boxes > 0 && state.fraction > 0;
    }
    if (!state.hasPicture && isWhole)
        state.MakePickTrees();
    state.hasPicture = state.hasPicture || isWhole;
    state.isReduced = state.isMoving;
    state.isMarked = !isWhole;
    // Nobody needs what the former picture showed.
    const bool hasOldMeshes = !state.isListShown || state.HasNewMeshes();
    state.isListShown = true;
    state.isTurned = false;
    state.replaced.clear();
    state.shown.Clear();
    if (hasOldMeshes) {
        state.context->GetShare().meshes->Collect();
        state.context->GetShare().textures->Collect();
    }
    state.shownProjections = state.projections;
    if (isWhole && !state.isMoving && !state.isSmooth && m_parts.window)
        SetTimer(m_parts.window, reinterpret_cast<UINT_PTR>(this), kRestTime, [](HWND, UINT, UINT_PTR id, DWORD) {
            reinterpret_cast<CStoreViewBase*>(id)->Refine();
        });
}

void CStoreViewBase::PublishStatistics() const {
    const CStoreItem item(m_parts.viewItem);
    if (!item.IsValid())
        return;
    CAttributeSet texts;
    item.GetAttributes(&texts);
    const CDrawStatistics& statistics = m_state->statistics;
    texts.SetValue(KEY_FRAME_TIME, NumberToText(statistics.seconds).c_str());
    texts.SetValue(KEY_FRAME_TRIANGLES, NumberToText(double(statistics.triangles)).c_str());
    texts.SetValue(KEY_FRAME_COARSE, NumberToText(double(statistics.coarse)).c_str());
    texts.SetValue(KEY_FRAME_BOXES, NumberToText(double(statistics.boxes)).c_str());
}

void CStoreViewBase::Refine() {
    CState& state = *m_state;
    if (m_parts.window)
        KillTimer(m_parts.window, reinterpret_cast<UINT_PTR>(this));
    if (state.isDrawing || state.isMoving || NeedsDraw() || state.isSmooth || !state.TakeContext() ||
        !state.samples.Make(state.width, state.height, kSamples))
        return;
    state.isDrawing = true;
    state.isAborted = false;
    glBindFramebuffer(GL_FRAMEBUFFER, state.samples.GetFramebuffer());
    const CPixelRect all{0, 0, state.width, state.height};
    CPaintOrder order;
    order.pixelScale = state.scale;
    order.isSmooth = true;
    if (state.Paint(state.list, state.projections, state.width, state.height, all, 0, order)) {
        const GLuint window = state.context->GetWindowBuffer();
        state.samples.CopyTo(window ? window : state.pixels.GetFramebuffer(), 0, 0, state.width, state.height);
        state.isSmooth = true;
        state.context->Show();
    }
    state.isDrawing = false;
}

void CStoreViewBase::Invalidate() {
    m_state->isMarked = true;
    if (m_parts.window)
        InvalidateRect(m_parts.window, nullptr, FALSE);
}

bool CStoreViewBase::NeedsDraw() const {
    return m_state->isMarked || m_state->isStale || m_state->isTurned || !m_state->changed.empty() || m_state->isReduced != m_state->isMoving;
}

void CStoreViewBase::SetInterruptCallback(void (*callback)(void*), void* argument) {
    m_state->callback = callback;
    m_state->argument = argument;
}

void CStoreViewBase::AbortDrawing() {
    m_state->isAborted = true;
}

void CStoreViewBase::SetRectValue(int code, float a, float b, float c, float d) {
    if (code == 0x64) {
        if (m_parts.window && m_state->hasPicture)  // it knows its own size
            return;
        const int width = int(std::clamp(b, 0.0f, 32768.0f)), height = int(std::clamp(c, 0.0f, 32768.0f));
        m_state->isMarked = m_state->isMarked || width != m_state->width || height != m_state->height;
        m_state->width = width;
        m_state->height = height;
    } else if (code == 6 && a < b && c < d) {
        const float rect[4] = {a, b, c, d};
        std::copy_n(rect, 4, m_state->modelRect);
        m_state->isMarked = true;
    }
}

int CStoreViewBase::GetWidth() const {
    return m_state->width;
}

int CStoreViewBase::GetHeight() const {
    return m_state->height;
}

void CStoreViewBase::SetMoving(bool isMoving) {
    m_state->isMoving = isMoving;
}

void CStoreViewBase::SetProgressiveFraction(float fraction) {
    m_state->fraction = std::clamp(fraction, 0.0f, 1.0f);
}

bool CStoreViewBase::NeedsFullRedraw() const {
    return m_state->needsFull;
}

void CStoreViewBase::ClearNeedsFullRedraw() {
    m_state->needsFull = false;
}

void CStoreViewBase::SetDetailLevel(int level) {
    m_state->level = std::clamp(level, 1, 200);
}

const CDrawStatistics& CStoreViewBase::GetStatistics() const {
    return m_state->statistics;
}

void CStoreViewBase::SetBackground(float red, float green, float blue, float unused) {
    SetGradient(red, green, blue, red, green, blue, unused);
}

void CStoreViewBase::SetGradient(float red, float green, float blue, float red2, float green2, float blue2,
                                 float unused) {
    const float colours[6] = {red, green, blue, red2, green2, blue2};
    m_state->isMarked = m_state->isMarked || !std::equal(colours, colours + 6, m_state->gradient);
    std::copy_n(colours, 6, m_state->gradient);
}

void CStoreViewBase::SetBackgroundImage(std::shared_ptr<CStoreImage> image) {
    m_state->isMarked = m_state->isMarked || image != m_state->background;
    m_state->background = image && image->HasData() ? std::move(image) : nullptr;
}

void CStoreViewBase::SetCamera(const CViewCamera& camera) {
    CCameraAccess access;
    CStoreItem(m_parts.controlItem).GetCameraAccess(&access);
    access.Set(camera);
}

bool CStoreViewBase::GetCamera(CViewCamera* camera) const {
    CCameraAccess access;
    CStoreItem(m_parts.controlItem).GetCameraAccess(&access);
    return access.GetCamera(camera);
}

void CStoreViewBase::FitCamera() {
    CDrawList list;
    UnfoldScene(m_parts.contentItem, m_parts.controlItem, &list);
    SetCamera(CState::GetFitting(list, 0, list.cameras[0].camera));
}

void CStoreViewBase::PickPoint(float x, float y, const CPickFilter& filter, std::vector<CPickHit>* hits) {
    CState& state = *m_state;
    state.Update(m_parts);
    state.picks.HitPoint((x + 1) / 2 * float(state.width), (y + 1) / 2 * float(state.height), filter, hits);
}

void CStoreViewBase::PickRect(float x, float y, float x2, float y2, bool sticksOut, const CPickFilter& filter,
                              std::vector<CPickHit>* hits) {
    CState& state = *m_state;
    state.Update(m_parts);
    const auto toX = [&](float value) { return (value + 1) / 2 * float(state.width); };
    const auto toY = [&](float value) { return (value + 1) / 2 * float(state.height); };
    state.picks.HitRect(toX(x), toY(y), toX(x2), toY(y2), sticksOut, filter, hits);
}

const CProjection& CStoreViewBase::GetProjection() {
    m_state->Update(m_parts);
    return m_state->projections[0];
}

void CStoreViewBase::SetRenderMode(CRenderModeBase* mode, const wchar_t* name) {
    m_state->mode = mode;
    m_state->modeName = name ? name : L"";
    m_state->isMarked = true;
}

const CDrawnObject* CStoreViewBase::GetDrawnObject() const {
    return m_state->painter ? m_state->painter->GetDrawnObject() : nullptr;
}

bool CStoreViewBase::DrawToPixels(int width, int height, std::vector<uint32_t>* pixels) {
    CState& state = *m_state;
    if (width < 1 || height < 1 || width > 32768 || height > 32768 || state.isDrawing ||
        (!state.context && !Attach(m_parts.window)) || !state.TakeContext())
        return false;
    CDrawList list;
    UnfoldScene(m_parts.contentItem, m_parts.controlItem, &list);
    const float near = state.near, far = state.far;
    // Lines, images and overlays grow with the picture.
    const float scale = state.height > 0 ? std::max(1.0f, float(height) / float(state.height)) * state.scale : 1;
    const std::vector<CProjection> projections = state.MakeProjections(list, width, height, scale);
    state.near = near;
    state.far = far;
    pixels->assign(size_t(width) * size_t(height), 0);
    // Large pictures come in tiles, which see their part of the whole.
    constexpr int kTile = 2048;
    CPixelBuffer smooth, plain;
    bool isWhole = true;
    state.isDrawing = true;
    state.isAborted = false;
    for (int bottom = 0; bottom < height && isWhole; bottom += kTile)
        for (int left = 0; left < width && isWhole; left += kTile) {
            const int tileWidth = std::min(kTile, width - left), tileHeight = std::min(kTile, height - bottom);
            isWhole = smooth.Make(tileWidth, tileHeight, kSamples) && plain.Make(tileWidth, tileHeight, 0);
            if (!isWhole)
                break;
            std::vector<CProjection> parts = projections;
            for (CProjection& part : parts)
                part.MoveTo(part.left - left, part.bottom - bottom);
            glBindFramebuffer(GL_FRAMEBUFFER, smooth.GetFramebuffer());
            CPaintOrder order;
            order.isSmooth = true;
            order.pictureWidth = width;
            order.pictureHeight = height;
            order.firstColumn = left;
            order.firstRow = bottom;
            order.pixelScale = scale;
            isWhole = state.Paint(list, parts, tileWidth, tileHeight, {0, 0, tileWidth, tileHeight}, 0, order);
            smooth.CopyTo(plain.GetFramebuffer(), 0, 0, tileWidth, tileHeight);
            plain.Read(pixels->data(), width, left, height - bottom - tileHeight);
        }
    smooth.Free();
    plain.Free();
    state.isDrawing = false;
    return isWhole;
}

bool CStoreViewBase::ReadPixels(std::vector<uint32_t>* pixels) const {
    const CState& state = *m_state;
    if (!state.hasPicture || !state.context->MakeCurrent())
        return false;
    pixels->assign(size_t(state.width) * size_t(state.height), 0);
    const GLuint window = state.context->GetWindowBuffer();
    CPixelBuffer::Read(window ? window : state.pixels.GetFramebuffer(), state.width, state.height, pixels->data(),
                       state.width);
    return true;
}
