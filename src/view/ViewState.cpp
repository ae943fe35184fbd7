/*
 * Puts one view of a document into the scene, redraws it when the scene changes, turns window
 * pixels into scene points and moves the camera. Drawing is locked until ReleaseDrawingLock has
 * measured the model; before that Draw returns at once and MoveTo jumps instead of flying. Flights
 * and animations run on window timers that OnTimer serves. Each holds one count of
 * SetInteractionMode while it runs, and StopAnimationPlayers gives it back.
 */
#include "view/ViewState.h"

#include <atomic>
#include <cmath>

#include "animation/AnimationPlayer.h"
#include "animation/AnimationRegistry.h"
#include "core/EventHub.h"
#include "core/Options.h"
#include "core/ViewerContext.h"
#include "core/ViewerModule.h"
#include "document/DocumentHolder.h"
#include "document/ItemRecordCommand.h"
#include "libs/display/Projection.h"
#include "platform/display/Display.h"
#include "platform/user/User.h"
#include "view/CameraMath.h"

namespace {

constexpr UINT_PTR kFlightTimer = 0xEEEE, kPlayerTimer = 0xEEF1;
constexpr UINT kFlightStep = 15;        // milliseconds
constexpr float kFlightTime = 0.45f;    // seconds
constexpr COLORREF kSecondColour = RGB(195, 200, 210);  // at the lower end of a gradient
constexpr COLORREF kPlainColour = RGB(238, 241, 245), kSheetColour = RGB(250, 250, 250);
constexpr float kNearest = 1e-5f, kFarthest = 100;  // sizes of the view, measured in models

CViewCamera GetFirstCamera() {
    CViewCamera camera;
    camera.eye = {0.9f, 0.75f, 1.2f};
    camera.up = {0, 1, 0};
    camera.width = camera.height = 1;
    camera.projection = PROJECTION_PERSPECTIVE;
    return camera;
}

}  // namespace

// Static, because its result feeds the base constructor before the members of this class exist.
// The atomic counter gives each view a key of its own, 1 for the first and 2 for the next, also
// when views are made on several threads.
CStoreViewBase::CParts CViewState::MakeParts(CDocumentHolder* holder) {
    static std::atomic<int> number{0};
    const CStoreItem view(CombineWithKeyText(CTextString("/") + KIND_VIEW_ITEM + SEP_NUMBER, ++number));
    const CStoreItem content = view.GetChild(CHILD_CONTENT), control = content.GetChild(CHILD_CONTROL);
    CCameraAccess access;
    control.GetCameraAccess(&access);
    access.Set(GetFirstCamera());
    holder->GetMainItem().AddReference(control, "shown");
    CParts parts;
    parts.viewItem = view.GetObject();
    parts.contentItem = content.GetObject();
    parts.controlItem = control.GetObject();
    parts.modelItem = holder->GetMainItem().GetObject();
    return parts;
}

CViewState::CViewState(CDocumentHolder* holder) : CStoreViewBase(MakeParts(holder)), m_holder(holder) {
    m_document = holder->GetFileRecord();
    holder->SetViewState(this);
    SetInterruptCallback(AskForInput, this);
    scene::AddWatcher(this);
}

// The watcher goes first, so that deleting the view item no longer reports scene changes to a view
// that is being destroyed.
CViewState::~CViewState() {
    scene::RemoveWatcher(this);
    m_holder->SetViewState(nullptr);
    CStoreItem(GetViewItem()).Delete();
}

void CViewState::AttachWindow(HWND window) {
    m_window = window;
    Attach(window);
}

// The first change invalidates the window and sets m_isAsked; further ones find it set and cost
// nothing until Draw clears it. Without a window the flag stays false, so the first change after
// AttachWindow still asks.
void CViewState::SceneChanged(const CSceneObject&, ESceneChange) {
    if (m_window && !m_isAsked)
        InvalidateRect(m_window, nullptr, FALSE);
    m_isAsked = m_window != nullptr;
}

// A key or a click ends a long drawing; moving the mouse does not.
void CViewState::AskForInput(void* self) {
    auto* const view = static_cast<CViewState*>(self);
    if (HasQueuedInput(nullptr, WM_KEYDOWN, WM_KEYDOWN) || HasQueuedInput(nullptr, WM_LBUTTONDOWN, WM_LBUTTONDOWN) ||
        HasQueuedInput(nullptr, WM_RBUTTONDOWN, WM_RBUTTONDOWN) || HasQueuedInput(nullptr, WM_MBUTTONDOWN, WM_MBUTTONDOWN) ||
        HasQueuedInput(nullptr, WM_MOUSEWHEEL, WM_MOUSEWHEEL))
        view->AbortDrawing();
}

void CViewState::UpdateFromOptions() {
    const COptions* const options = GetOptions();
    const COptionValues defaults;
    const COptionValues& values = options ? *options : defaults;
    // Colour bytes become fractions of 1: 195 gives about 0.76.
    const auto part = [](int value) { return static_cast<float>(value) / 255; };
    const bool isSheet = m_document->GetKind() == DOC_KIND_PAGES;
    // Pages take m_colour3 if m_flag3 is set, else kSheetColour, and get no gradient. Other
    // documents take m_colour2 if m_flag1 is set, else kPlainColour. The second colour differs
    // only when m_flag1 and m_flag2 are both set; otherwise both ends are equal and the background
    // is flat.
    const COLORREF first = isSheet ? (values.m_flag3 ? values.m_colour3 : kSheetColour) : values.m_flag1 ? values.m_colour2 : kPlainColour;
    const COLORREF second = !isSheet && values.m_flag1 && values.m_flag2 ? kSecondColour : first;
    SetGradient(part(GetRValue(first)), part(GetGValue(first)), part(GetBValue(first)), part(GetRValue(second)), part(GetGValue(second)),
                part(GetBValue(second)));
    Invalidate();
}

void CViewState::ReleaseDrawingLock() {
    UpdateFromOptions();
    m_isLocked = false;
    m_modelSize = 0;
    CBox3 box;
    if (m_holder->GetMainItem().GetChild(CHILD_CONTENT).GetBox(&box))
        m_modelSize = box.GetDiagonal();
    // An empty model leaves 0 here, and IsExtentAllowed would then refuse every size.
    if (m_modelSize <= 0)
        m_modelSize = 1;
    Invalidate();
}

void CViewState::Draw() {
    const COptions* const options = GetOptions();
    if (m_isLocked || (options && options->m_flag12))
        return;
    const CContextLock lock;
    m_isAsked = true;  // what the drawing itself changes asks for nothing
    CStoreViewBase::Draw();
    m_isAsked = false;
}

// m_hasCapture notes that this call took the capture. ReleaseMouse therefore leaves alone a
// capture that was taken elsewhere or has since gone to another window.
void CViewState::CaptureMouse() {
    if (m_window && GetCapture() != m_window) {
        SetCapture(m_window);
        m_hasCapture = true;
    }
}

void CViewState::ReleaseMouse() {
    if (m_hasCapture && GetCapture() == m_window)
        ReleaseCapture();
    m_hasCapture = false;
}

CVector3 CViewState::GetViewPoint(POINT pixel) const {
    RECT client{0, 0, 1, 1};
    GetClientRect(m_window, &client);
    // Half a pixel is added to hit the pixel's centre, and y is turned to point up. In a window
    // 800 wide, pixel 0 gives -0.99875 and pixel 799 gives 0.99875. The lower limit of 1 prevents
    // a division by zero when the client area is empty.
    return {(static_cast<float>(pixel.x) + 0.5f) * 2 / static_cast<float>(std::max<LONG>(client.right, 1)) - 1,
            1 - (static_cast<float>(pixel.y) + 0.5f) * 2 / static_cast<float>(std::max<LONG>(client.bottom, 1)), 0};
}

std::vector<CPickHit> CViewState::GetHits(POINT pixel, float reach) {
    const CVector3 point = GetViewPoint(pixel);
    CPickFilter filter;
    filter.reach = reach;
    std::vector<CPickHit> hits;
    PickPoint(point.x, point.y, filter, &hits);
    return hits;
}

CVector3 CViewState::GetPointAtDepth(POINT pixel, const CVector3& other) {
    const CProjection& projection = GetProjection();
    const CVector3 point = GetViewPoint(pixel);
    float origin[3], direction[3];
    // The range from -1 to 1 is mapped back to the projection's size, with y counted from the
    // bottom: 0 becomes half the width or height.
    projection.GetRay((point.x + 1) / 2 * static_cast<float>(projection.width), (point.y + 1) / 2 * static_cast<float>(projection.height), origin, direction);
    const CVector3 from(origin[0], origin[1], origin[2]), along(direction[0], direction[1], direction[2]);
    const CVector3 forward(projection.forward[0], projection.forward[1], projection.forward[2]);
    const float slope = along.Dot(forward);
    // Cuts the ray with the plane through the other point that faces the camera. If that point
    // lies 10 ahead and the slope is 0.8, the step along the ray is 12.5. A ray that does not run
    // forward cannot meet the plane ahead, so the other point is returned and nothing is divided
    // by zero.
    return slope > 0 ? from + along * ((other - from).Dot(forward) / slope) : other;
}

CVector3 CViewState::GetWorldPoint(POINT pixel) {
    const std::vector<CPickHit> hits = GetHits(pixel);
    if (!hits.empty())
        return hits.front().point;
    CViewCamera camera;
    GetCamera(&camera);
    return GetPointAtDepth(pixel, camera.target);
}

// --- Camera ---

void CViewState::SetInteractionMode(bool on) {
    // Every call with true needs one with false. Only when the count is back at 0 does moving end
    // and a new picture get requested.
    m_interactions += on ? 1 : -1;
    SetMoving(m_interactions > 0);
    if (m_interactions == 0)
        Invalidate();
}

bool CViewState::IsExtentAllowed(float size) const {
    // For a model of size 50, sizes between 0.0005 and 5000 pass, both limits excluded.
    return size > m_modelSize * kNearest && size < m_modelSize * kFarthest;
}

void CViewState::MoveTo(const CViewCamera& camera) {
    // Comes before the camera is read, so a new flight starts where the interrupted one had got
    // to.
    StopAnimationPlayers();
    const COptions* const options = GetOptions();
    // A flight needs a window for its timer, a start camera that can be read, and an unlocked
    // view. GetCamera fills m_flightStart as part of this test. Missing options count as
    // permission to fly.
    if (!m_window || !GetCamera(&m_flightStart) || (options && !options->m_flag4) || m_isLocked) {
        CItemRecordCommand(this).SetCamera(camera, true);
        return;
    }
    m_flightEnd = camera;
    m_flightBegin = std::chrono::steady_clock::now();
    m_isFlying = true;
    SetInteractionMode(true);
    SetTimer(m_window, kFlightTimer, kFlightStep, nullptr);
}

void CViewState::PlayAnimation(const CAnimationDefinition& animation) {
    StopAnimationPlayers();
    m_player = std::make_unique<CAnimationPlayer>(this);
    animation.AddStepsToPlayer(m_player.get());
    m_player->Start();
    SetInteractionMode(true);
    SetTimer(m_window, kPlayerTimer, ANIMATION_PERIOD, nullptr);
}

// Ends the player and the flight, each only if it runs. A stopped flight leaves the camera at its
// last step and does not jump to m_flightEnd.
void CViewState::StopAnimationPlayers() {
    if (m_player) {
        KillTimer(m_window, kPlayerTimer);
        m_player->Stop();
        m_player.reset();
        SetInteractionMode(false);
    }
    if (!m_isFlying)
        return;
    m_isFlying = false;
    KillTimer(m_window, kFlightTimer);
    SetInteractionMode(false);
}

bool CViewState::OnTimer(UINT_PTR id) {
    if (id == kPlayerTimer) {
        // Tick returns true when the animation is over. A timer message still queued after a stop
        // finds no player and is claimed all the same.
        if (m_player && m_player->Tick())
            StopAnimationPlayers();
        return true;
    }
    if (id != kFlightTimer)
        return false;
    if (!m_isFlying)
        return true;
    const float time = std::chrono::duration<float>(std::chrono::steady_clock::now() - m_flightBegin).count();
    // Progress comes from the clock, not from counted timer messages, so late messages make the
    // flight coarser but not longer. A quarter of the time gives 0.25 * 0.25 * 2.5, about 0.16 of
    // the way; the limit of 1 makes it end on the goal.
    const float share = std::min(time / kFlightTime, 1.0f);
    // Slow at both ends.
    const CViewCamera camera = MixCameras(m_flightStart, m_flightEnd, share * share * (3 - 2 * share));
    // The camera is a local copy, so the flight can end first; IsFlying is already false when the
    // last camera is set.
    if (share >= 1)
        StopAnimationPlayers();
    CItemRecordCommand(this).SetCamera(camera, true);
    return true;
}

void CViewState::FitView(bool animated) {
    CViewCamera before, after;
    GetCamera(&before);
    FitCamera();
    GetCamera(&after);
    if (!animated)
        return;
    // FitCamera has already moved the camera. Without going back, MoveTo would take the goal as
    // its start and nothing would be seen to move.
    SetCamera(before);
    MoveTo(after);
}

void CViewState::ShowStandardView(int view) {
    CViewCamera before, after;
    if (!GetCamera(&before))
        return;
    // The turned camera is fitted and read, then the old one is restored for MoveTo to start from,
    // as in FitView.
    SetCamera(GetStandardView(before, view));
    FitCamera();
    GetCamera(&after);
    SetCamera(before);
    MoveTo(after);
    m_document->m_standardView = view;
}

// --- The rectangle at the pointer ---

void CViewState::ShowRubberRect(POINT from, POINT to) {
    // The item and its style are set up once; later calls replace only its lines, until
    // HideRubberRect drops it.
    if (!m_rubber.IsValid()) {
        m_rubber = CStoreItem(GetContentItem()).GetChild("dragRectangle");
        m_rubber.SetTransient(true);
        CNodeLayer layer;
        m_rubber.GetLayer(&layer);
        layer.Set(LAYER_OVER);
        CNodeFlags flags;
        m_rubber.GetNodeFlags(&flags);
        flags.Add(FLAG_NO_HIT);
        CNodeStyle style;
        m_rubber.GetStyle(&style);
        style.SetValue(STYLE_LINE_COLOUR, "0.12 0.44 0.92");
        style.SetValue(STYLE_LINE_WIDTH, "1.5");
    }
    RECT client;
    GetClientRect(m_window, &client);
    const auto scale = static_cast<float>(GetDisplayScale());
    const auto toPoint = [&](LONG x, LONG y) {
        // Window pixels count from the top, these points from the bottom. In a window 600 high, y
        // 0 becomes 599.5 and y 599 becomes 0.5, before scaling.
        return CVector3((static_cast<float>(x) + 0.5f) * scale, (static_cast<float>(client.bottom - y) - 0.5f) * scale, 0);
    };
    const CVector3 corners[4] = {toPoint(from.x, from.y), toPoint(to.x, from.y), toPoint(to.x, to.y), toPoint(from.x, to.y)};
    auto mesh = std::make_shared<CMesh>();
    mesh->pointCount = 4;
    mesh->vertices = CPageArray<CMeshVertex>(4);
    mesh->indices = CPageArray<uint32_t>(8);
    CBox3 box;
    for (uint32_t i = 0; i < 4; ++i) {
        std::copy_n(&corners[i].x, 3, mesh->vertices[i].position);
        // Each pair of indices is one edge: 0-1, 1-2, 2-3 and, through the remainder, 3-0, which
        // closes the rectangle.
        mesh->indices[i * 2] = i;
        mesh->indices[i * 2 + 1] = (i + 1) % 4;
        box.Add(corners[i]);
    }
    std::copy_n(&box.GetLow().x, 3, mesh->low);
    std::copy_n(&box.GetHigh().x, 3, mesh->high);
    // Takes out the lines of the previous call, which would otherwise stay beside the new ones.
    m_rubber.ClearContent(CStoreItem::EContent::Lines);
    m_rubber.AddMesh(mesh, ESceneKind::Lines);
    InvalidateRect(m_window, nullptr, FALSE);
}

void CViewState::HideRubberRect() {
    m_rubber.Delete();
    // An empty item is not valid, so the next ShowRubberRect sets up a new one.
    m_rubber = CStoreItem();
    InvalidateRect(m_window, nullptr, FALSE);
}
