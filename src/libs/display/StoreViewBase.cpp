/*
 * Runs a view from the scene to the finished picture. Draw brings the scene up to date, decides
 * which pixels have to be painted and paints them, with a budget of triangles while the view
 * moves; once it rests, a timer calls Refine, which paints the same scene with several samples a
 * pixel. Pictures for memory go through the same painter in tiles. While painting, CDrawingScope
 * keeps the scene still, since the callback may call back into the view. The context is first lent
 * to a starter thread, and TakeContext waits for that thread before using it.
 */
#include "libs/display/StoreViewBase.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <thread>

#include "libs/display/FitCamera.h"
#include "libs/display/GlContext.h"
#include "libs/display/MeshBuffers.h"
#include "libs/display/PickTree.h"
#include "libs/display/PixelBuffer.h"
#include "libs/display/ScenePainter.h"
#include "libs/display/Textures.h"
#include "libs/display/ViewScene.h"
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

}  // namespace

struct CStoreViewBase::CState {
    explicit CState(const CParts& parts) : scene(parts.contentItem, parts.controlItem) {}

    CViewScene scene;
    std::unique_ptr<CGlContext> context;
    // Stands after the context, so that it is destroyed first: it holds a reference to the share
    // it got from there.
    std::unique_ptr<CScenePainter> painter;
    std::thread starter;   // makes ready what the first picture needs
    CPixelBuffer pixels;   // the picture of a view without a window
    CPixelBuffer samples;  // where smooth pictures are made

    int width = 0, height = 0;  // in pixels of the screen
    float scale = 1;            // how many of them are one of the window
    float gradient[6] = {0.86f, 0.89f, 0.93f, 0.97f, 0.98f, 0.99f};
    std::shared_ptr<CStoreImage> background;
    void (*callback)(void*) = nullptr;
    void* argument = nullptr;
    // Asked again and again while a picture is painted; each new drawing clears it.
    std::atomic<bool> isAborted{false};
    CRenderModeBase* mode = nullptr;
    std::wstring modeName;

    bool isMarked = true;  // all has to be drawn again
    bool isDrawing = false, isMoving = false, needsFull = false, hasPicture = false, isSmooth = false;
    bool isReduced = false;  // what is shown left something out
    float fraction = 0;
    int level = 1;
    size_t budget = kFirstBudget;
    CDrawStatistics statistics;

    std::thread treeMaker;  // makes what picks and turns need of large meshes, once they are shown
    std::atomic<bool> isMakingTrees{false}, isClosing{false};

    void MakePickTrees() {
        // Work in progress is not waited for, as this runs at the end of a drawing.
        if (isMakingTrees)  // what is missing then is made by the first who needs it
            return;
        std::vector<CMeshPointer> large;
        // Only neighbours are compared, so a mesh may be in the list twice if others stand
        // between.
        for (const CDrawItem& item : scene.GetList().items)
            if (item.kind == EDrawKind::mesh && item.mesh->GetTriangleCount() > 10000 &&
                (large.empty() || large.back() != item.mesh))
                large.push_back(item.mesh);
        if (large.empty())
            return;
        // The former thread is through, but a thread object has to be joined before another one
        // can be assigned to it.
        if (treeMaker.joinable())
            treeMaker.join();
        // Set before the thread starts, so that a call right after this one sees it.
        isMakingTrees = true;
        // The meshes are handed to the thread in a list of its own, because the scene's list may
        // change meanwhile.
        treeMaker = std::thread([this, large = std::move(large)] {
            // Asked before each mesh, so that closing a view waits for one mesh at most.
            for (const CMeshPointer& mesh : large)
                if (!isClosing) {
                    CMeshBuffers::GetCoarse(mesh);  // the next thing is that somebody turns the model
                    CPickTree::Get(mesh);
                }
            isMakingTrees = false;
        });
    }

    // Takes the context back from the starter.
    bool TakeContext() {
        // A context can be current in only one thread at a time, so the starter must have let go
        // of it first.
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
            // The corners are (0, 0), (1, 1) and (2, 0), which is where the bounds of 2 and 1
            // below come from.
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
            // One for the single camera and one more for the layer in front, as the painter
            // expects.
            std::vector<CProjection> plain(2);
            plain[0].Set(eye, target, up, 4, 4, false, 16, 16, 0, 10);
            plain[1].SetPixels(16, 16);
            CScenePainter(context->GetShare()).Paint(few, plain, order, &ignored);
            // Waits until the driver has really done the work, so that none of it is left for the
            // first picture.
            glFinish();
        }
        small.Free();
        // Without this the context would stay current in the starter, and the view's own thread
        // could not take it.
        context->LetGo();
    }

    // Into the bound framebuffer. What the view says of colours, details and modes is added to the order.
    bool Paint(const CDrawList& list, const std::vector<CProjection>& with, const CPixelRect& rect, CPaintOrder order) {
        const int edges[4] = {rect.left, rect.bottom, rect.right, rect.top};
        std::copy_n(edges, 4, order.rect);
        std::copy_n(gradient, 6, order.gradient);
        order.background = background;
        order.smallest = level;
        order.mode = mode;
        std::copy_n(modeName.c_str(), std::min<size_t>(modeName.size() + 1, 127), order.request.modeName);
        // Takes three columns of three from the view matrix: entries 3, 7 and 11 become 0, and
        // nothing from 12 on is copied.
        for (int entry = 0; entry < 12; ++entry)
            order.request.textureMatrix[entry] = entry % 4 < 3 ? with[0].view[entry] : 0;
        // The callback runs each time the painter asks, in the middle of a picture. It may abort
        // the drawing or call the view again.
        order.isStopped = [this] {
            if (callback)
                callback(argument);
            return isAborted.load();
        };
        return painter->Paint(list, with, order, &statistics);
    }
    bool Paint(const CPixelRect& rect, size_t triangles, bool isSmoothNow) {
        CPaintOrder order;
        order.width = width;
        order.height = height;
        order.budget = triangles;
        order.pixelScale = scale;
        order.isSmooth = isSmoothNow;
        return Paint(scene.GetList(), scene.GetProjections(), rect, order);
    }

    // As much as fits into the time, going by what the frame drew; slowly up, quickly down.
    void LearnBudget() {
        // A box counts as six triangles.
        const float drawn = float(statistics.triangles + 6 * statistics.boxes);
        // With 100000 triangles in 0.02 seconds, 140000 would fit, but a budget of 80000 rises
        // only to 96000. Had they taken 0.1 seconds, it would drop to 28000 at once. The lower
        // limit on the time avoids a division by zero.
        const float fitting = drawn * kFrameTime * 0.7f / std::max(statistics.seconds, 0.001f);
        budget = std::clamp<size_t>(size_t(std::min(fitting, float(budget) * 1.2f)), 20000, 20000000);
        // Boxes stand for items that are not really shown, so a full picture is wanted, provided a
        // fraction was set.
        needsFull = statistics.boxes > 0 && fraction > 0;
    }
};

// While it lives, the scene of the view stands still, whatever the callback lets happen.
struct CStoreViewBase::CDrawingScope {
    explicit CDrawingScope(CState& state) : state(state) {
        state.isDrawing = true;
        // An abort from before has no effect on the drawing that begins here.
        state.isAborted = false;
        state.scene.SetFrozen(true);
    }
    ~CDrawingScope() {
        state.isDrawing = false;
        state.scene.SetFrozen(false);
    }
    CState& state;
};

namespace {
// Each thread has its own list, so Find and GetActive know only views made on the calling thread,
// and a view has to be destroyed on the thread that made it.
thread_local std::vector<CStoreViewBase*> views;  // the active one stands last
}

CStoreViewBase* CStoreViewBase::Find(int itemId) {
    const CSceneObject* const object = scene::Find(itemId);
    if (!object)
        return nullptr;
    // From the back, so that the active view is preferred when several show the item.
    for (auto view = views.rbegin(); view != views.rend(); ++view) {
        const CParts& parts = (*view)->m_parts;
        for (const int id : {parts.viewItem, parts.controlItem, parts.contentItem, parts.modelItem}) {
            // Parts that are not given or no longer exist are passed over.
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
    // Taken out first, so that a view stands in the list only once.
    std::erase(views, this);
    views.push_back(this);
}

CStoreViewBase::CStoreViewBase(const CParts& parts) : m_parts(parts), m_state(new CState(parts)) {
    // At the front: a new view does not push the active one aside, but is active itself if it is
    // the only one.
    views.insert(views.begin(), this);
}

CStoreViewBase::~CStoreViewBase() {
    std::erase(views, this);
    // Set before the join, so that the thread skips the meshes it has not begun.
    m_state->isClosing = true;
    if (m_state->treeMaker.joinable())
        m_state->treeMaker.join();
    // The timer's id is the address of this view; a late call would reach an object that is gone.
    if (m_parts.window)
        KillTimer(m_parts.window, reinterpret_cast<UINT_PTR>(this));
    // Buffers can only be freed while their context is current. This also joins the starter, which
    // must not be running when its thread object is destroyed.
    if (m_state->TakeContext()) {
        m_state->pixels.Free();
        m_state->samples.Free();
    }
}

bool CStoreViewBase::Attach(HWND window) {
    CState& state = *m_state;
    // The old buffers belong to the old context and have to go before it does.
    if (state.TakeContext()) {
        state.pixels.Free();
        state.samples.Free();
    }
    // The painter first, as it refers to the context's share. If no new context can be made, both
    // stay empty and the next Draw tries again.
    state.painter.reset();
    state.context.reset();
    m_parts.window = window;
    state.context = CGlContext::Create(window);
    if (!state.context)
        return false;
    state.painter = std::make_unique<CScenePainter>(state.context->GetShare());
    // Nothing of the former picture exists in the new context.
    state.isMarked = true;
    state.hasPicture = false;
    return true;
}

void CStoreViewBase::Start() {
    CState& state = *m_state;
    if (state.context || !Attach(m_parts.window))
        return;
    // Has to happen before the thread starts, which could not make the context current otherwise.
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
    // Zero means that there is no window to draw to; the picture then goes into a buffer of the
    // view's own.
    GLuint target = state.context->GetWindowBuffer();
    int width = state.width, height = state.height;
    if (target) {
        CPixelBuffer::GetSize(target, &width, &height);
        RECT client{};
        GetClientRect(m_parts.window, &client);
        // 3000 pixels across a client area of 1500 give 2. It is rounded to whole steps and never
        // falls below 1.
        state.scale = client.right > 0 ? std::max(1.0f, std::round(float(width) / float(client.right))) : 1;
    } else if (state.pixels.Make(width, height, 0)) {
        target = state.pixels.GetFramebuffer();
    }
    if (!target || width < 1 || height < 1)
        return;
    const auto start = CClock::now();
    CViewScene& scene = state.scene;
    scene.SetSize(width, height, state.scale);
    scene.Update();
    // Needs the updated scene, and the old width and height, which are overwritten right after. A
    // picture that left something out cannot be mended in parts either.
    const bool isAll = state.isMarked || !state.hasPicture || width != state.width || height != state.height ||
                       state.isMoving || state.isReduced || scene.IsSeenAnew();
    state.width = width;
    state.height = height;
    const CPixelRect rect = isAll ? CPixelRect{0, 0, width, height} : scene.GetChangedPixels();

    // What comes in while this draws counts for the next picture.
    state.isMarked = false;
    const CDrawingScope drawing(state);
    // If nothing has changed the rectangle is empty, and the old picture counts as whole.
    const bool isWhole = rect.IsEmpty() || DrawPixels(rect, isAll, target);
    state.statistics.seconds = GetSeconds(start);
    // Keeps a mark that was set during the drawing, and marks an interrupted picture so that it is
    // drawn again.
    state.isMarked = state.isMarked || !isWhole;
    // NeedsDraw compares the two, so that one more picture, with everything in it, follows when
    // the movement ends.
    state.isReduced = state.isMoving;
    if (state.isMoving && isWhole)
        state.LearnBudget();
    state.hasPicture = state.hasPicture || isWhole;
    if (scene.SetShown()) {
        state.context->GetShare().meshes->Collect();
        state.context->GetShare().textures->Collect();
        if (isWhole)
            state.MakePickTrees();
    }
    PublishStatistics();
    if (isWhole && !state.isMoving && !state.isSmooth)
        RefineLater();
}

void CStoreViewBase::RefineLater() {
    // Setting the timer again under the same id starts it afresh, so the rest is counted from the
    // last picture.
    if (m_parts.window)
        SetTimer(m_parts.window, reinterpret_cast<UINT_PTR>(this), kRestTime, [](HWND, UINT, UINT_PTR id, DWORD) {
            // The callback gets nothing but the id, which therefore carries the view's address.
            reinterpret_cast<CStoreViewBase*>(id)->Refine();
        });
}

bool CStoreViewBase::DrawPixels(const CPixelRect& rect, bool isAll, unsigned target) {
    CState& state = *m_state;
    size_t triangles = 0;
    for (const CDrawItem& item : state.scene.GetList().items)
        triangles += item.mesh ? item.mesh->GetTriangleCount() : 0;
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    // What takes long is shown in its coarse copy first; after a turn that is there already.
    const bool isWaitedFor = !state.hasPicture || (!isAll && state.scene.GetChangedTriangles() > kCoarseFirst);
    // A first picture of 500000 triangles, for example, is painted with a budget of 80000 and
    // shown, then painted in full over it.
    if (isWaitedFor && !state.isMoving && triangles > kCoarseFirst && m_parts.window) {
        // The result can be ignored: after an abort the flag stays set, and the second painting
        // below stops as well.
        state.Paint(rect, kFirstBudget, false);
        state.context->Show();
    }
    // A part of a smooth picture is drawn smooth again, so that its border does not show.
    const bool isSmoothPart = state.isSmooth && !isAll && state.samples.Make(state.width, state.height, kSamples);
    if (isSmoothPart)
        glBindFramebuffer(GL_FRAMEBUFFER, state.samples.GetFramebuffer());
    const bool isWhole = state.Paint(rect, state.isMoving ? state.budget : 0, isSmoothPart);
    // Only the rectangle, since the rest of the sample buffer was not painted this time.
    if (isSmoothPart)
        state.samples.CopyTo(target, rect.left, rect.bottom, rect.right, rect.top);
    // Waits for the graphics card, so that the time Draw takes afterwards includes its work; the
    // budget is learned from that.
    glFinish();
    // A plain picture clears this, which lets Draw set the timer for a smooth one.
    state.isSmooth = isSmoothPart;
    state.context->Show();
    return isWhole;
}

void CStoreViewBase::PublishStatistics() const {
    const CStoreItem item(m_parts.viewItem);
    // The view's item may be gone while the view still draws.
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
    // A window timer repeats until it is stopped; this one is meant to fire once.
    if (m_parts.window)
        KillTimer(m_parts.window, reinterpret_cast<UINT_PTR>(this));
    // The cheap questions come first, so that the context and the large buffer are only fetched
    // when there is something to do. If a drawing is due, it sets the timer again itself.
    if (state.isDrawing || state.isMoving || NeedsDraw() || state.isSmooth || !state.TakeContext() ||
        !state.samples.Make(state.width, state.height, kSamples))
        return;
    const CDrawingScope drawing(state);
    glBindFramebuffer(GL_FRAMEBUFFER, state.samples.GetFramebuffer());
    // The painting went into the sample buffer, so the plain picture is still intact after an
    // interruption, and another try follows later.
    if (!state.Paint({0, 0, state.width, state.height}, 0, true)) {
        RefineLater();
        return;
    }
    const GLuint window = state.context->GetWindowBuffer();
    state.samples.CopyTo(window ? window : state.pixels.GetFramebuffer(), 0, 0, state.width, state.height);
    state.isSmooth = true;
    state.context->Show();
}

void CStoreViewBase::Invalidate() {
    m_state->isMarked = true;
    // Only asks for a paint message. FALSE leaves the old picture standing until then instead of
    // erasing it.
    if (m_parts.window)
        InvalidateRect(m_parts.window, nullptr, FALSE);
}

bool CStoreViewBase::NeedsDraw() const {
    return m_state->isMarked || m_state->scene.IsStale() || m_state->isReduced != m_state->isMoving;
}

// Without a callback a drawing can still be stopped through AbortDrawing.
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
        // Only b and c are used for this code: 800 and 600 give a view of 800 by 600. Values
        // outside 0 to 32768 are cut to that range.
        const int width = int(std::clamp(b, 0.0f, 32768.0f)), height = int(std::clamp(c, 0.0f, 32768.0f));
        m_state->isMarked = m_state->isMarked || width != m_state->width || height != m_state->height;
        m_state->width = width;
        m_state->height = height;
        m_state->scene.SetSize(width, height, m_state->scale);
    } else if (code == 6 && a < b && c < d) {
        const float rect[4] = {a, b, c, d};
        m_state->scene.SetModelRect(rect);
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
    // LearnBudget only asks whether this is above zero.
    m_state->fraction = std::clamp(fraction, 0.0f, 1.0f);
}

bool CStoreViewBase::NeedsFullRedraw() const {
    return m_state->needsFull;
}

void CStoreViewBase::ClearNeedsFullRedraw() {
    // Otherwise it stays set until the next moving frame works it out again.
    m_state->needsFull = false;
}

void CStoreViewBase::SetDetailLevel(int level) {
    // Counts only while a budget applies, thus for moving frames and the coarse first picture. It
    // does not ask for a new picture by itself.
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
    // Compared before the image is moved away in the next statement. An image without data counts
    // as none, which brings the gradient back.
    m_state->isMarked = m_state->isMarked || image != m_state->background;
    m_state->background = image && image->HasData() ? std::move(image) : nullptr;
}

void CStoreViewBase::SetCamera(const CViewCamera& camera) {
    CCameraAccess access;
    // The camera is kept by the control item and not here, so views with the same control share
    // it.
    CStoreItem(m_parts.controlItem).GetCameraAccess(&access);
    access.Set(camera);
}

bool CStoreViewBase::GetCamera(CViewCamera* camera) const {
    CCameraAccess access;
    CStoreItem(m_parts.controlItem).GetCameraAccess(&access);
    return access.GetCamera(camera);
}

void CStoreViewBase::FitCamera() {
    // The fitting goes by the list, which may be older than the latest changes.
    m_state->scene.Update();
    const CDrawList& list = m_state->scene.GetList();
    SetCamera(GetFittingCamera(list, 0, list.cameras[0].camera));
}

void CStoreViewBase::PickPoint(float x, float y, const CPickFilter& filter, std::vector<CPickHit>* hits) {
    const CState& state = *m_state;
    // From -1 to 1 into pixels: in a view 800 wide, x = 0.5 becomes 1.5 / 2 * 800 = 600.
    m_state->scene.GetPicks().HitPoint((x + 1) / 2 * float(state.width), (y + 1) / 2 * float(state.height), filter, hits);
}

void CStoreViewBase::PickRect(float x, float y, float x2, float y2, bool sticksOut, const CPickFilter& filter,
                              std::vector<CPickHit>* hits) {
    const CState& state = *m_state;
    const auto toX = [&](float value) { return (value + 1) / 2 * float(state.width); };
    const auto toY = [&](float value) { return (value + 1) / 2 * float(state.height); };
    m_state->scene.GetPicks().HitRect(toX(x), toY(y), toX(x2), toY(y2), sticksOut, filter, hits);
}

const CProjection& CStoreViewBase::GetProjection() {
    // So the projection fits the present camera, not that of the last picture.
    m_state->scene.Update();
    return m_state->scene.GetProjections()[0];
}

void CStoreViewBase::SetRenderMode(CRenderModeBase* mode, const wchar_t* name) {
    // Only the pointer is kept, so the mode must exist until it is replaced or the view is gone.
    // The name is copied.
    m_state->mode = mode;
    m_state->modeName = name ? name : L"";
    m_state->isMarked = true;
}

const CDrawnObject* CStoreViewBase::GetDrawnObject() const {
    // There is no painter before the first Attach.
    return m_state->painter ? m_state->painter->GetDrawnObject() : nullptr;
}

bool CStoreViewBase::DrawToPixels(int width, int height, std::vector<uint32_t>* pixels) {
    return DrawSceneToPixels(m_state->scene, width, height, pixels);
}

bool CStoreViewBase::DrawItemToPixels(int content, int control, int width, int height, std::vector<uint32_t>* pixels) {
    // A scene just for this call; context, background and render mode are those of this view.
    CViewScene other(content, control);
    return DrawSceneToPixels(other, width, height, pixels);
}

bool CStoreViewBase::DrawSceneToPixels(CViewScene& scene, int width, int height, std::vector<uint32_t>* pixels) {
    CState& state = *m_state;
    if (width < 1 || height < 1 || width > 32768 || height > 32768 || state.isDrawing ||
        (!state.context && !Attach(m_parts.window)) || !state.TakeContext())
        return false;
    // Lines, images and overlays grow with the picture.
    const float scale = state.height > 0 ? std::max(1.0f, float(height) / float(state.height)) * state.scale : 1;
    scene.Update();
    // For the whole picture; the tiles shift copies of them. A picture of 2160 rows from a view
    // 1080 high with scale 1 is made at scale 2.
    const std::vector<CProjection> projections = scene.MakeProjections(width, height, scale);
    pixels->assign(size_t(width) * size_t(height), 0);
    // Large pictures come in tiles, which see their part of the whole.
    constexpr int kTile = 2048;
    CPixelBuffer smooth, plain;
    bool isWhole = true;
    const CDrawingScope drawing(state);
    for (int bottom = 0; bottom < height && isWhole; bottom += kTile)
        for (int left = 0; left < width && isWhole; left += kTile) {
            // The last tiles may be smaller: a width of 5000 is made of 2048, 2048 and 904.
            const int tileWidth = std::min(kTile, width - left), tileHeight = std::min(kTile, height - bottom);
            isWhole = smooth.Make(tileWidth, tileHeight, kSamples) && plain.Make(tileWidth, tileHeight, 0);
            if (!isWhole)
                break;
            // Copied afresh for each tile, because the shift is counted from the whole picture: in
            // the tile that starts at column 2048, a left edge of 0 becomes -2048.
            std::vector<CProjection> parts = projections;
            for (CProjection& part : parts)
                part.MoveTo(part.left - left, part.bottom - bottom);
            glBindFramebuffer(GL_FRAMEBUFFER, smooth.GetFramebuffer());
            CPaintOrder order;
            order.width = tileWidth;
            order.height = tileHeight;
            order.isSmooth = true;
            order.pictureWidth = width;
            order.pictureHeight = height;
            order.firstColumn = left;
            order.firstRow = bottom;
            order.pixelScale = scale;
            isWhole = state.Paint(scene.GetList(), parts, {0, 0, tileWidth, tileHeight}, order);
            // A buffer with several samples cannot be read directly; it has to be merged into a
            // plain one first.
            smooth.CopyTo(plain.GetFramebuffer(), 0, 0, tileWidth, tileHeight);
            // Tiles run from the bottom up, the result from the top down. With 3000 rows the
            // bottom tile of 2048 starts at row 952, and the one above it, 952 high, at row 0.
            plain.Read(pixels->data(), width, left, height - bottom - tileHeight);
        }
    // Freed here, while the context is still current.
    smooth.Free();
    plain.Free();
    return isWhole;
}

// Returns the picture as it was last drawn or refined and draws nothing itself, so later changes
// of the scene are not in it.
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
