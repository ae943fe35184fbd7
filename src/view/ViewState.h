// One view of a document: its items in the scene, its camera, and the picture in its window.
#pragma once

#include <chrono>

#include "core/ModelViewHost.h"
#include "libs/store/StoreItem.h"
#include "libs/display/StoreViewBase.h"
#include "libs/geometry/ViewCamera.h"

class CAnimationDefinition;
class CAnimationPlayer;
class CDocumentHolder;

class CViewState : public CStoreViewBase, public CModelViewHost, private CSceneWatcher {
public:
    explicit CViewState(CDocumentHolder* holder);
    ~CViewState() override;

    CDocumentHolder* GetDocumentHolder() const override { return m_holder; }
    int GetViewItemId() const override { return GetViewItem(); }
    int GetControlItemId() const override { return GetControlItem(); }
    void RefreshViewState() override { Invalidate(); }

    void AttachWindow(HWND window);
    HWND GetWindow() const { return m_window; }
    void CaptureMouse();
    void ReleaseMouse();

    // --- Points of the window: pixels from its upper left corner ---
    CVector3 GetViewPoint(POINT pixel) const;  // -1 to 1
    // What is shown there, else the point in the plane of the camera's target.
    CVector3 GetWorldPoint(POINT pixel);
    // The point there that is as far away as another one.
    CVector3 GetPointAtDepth(POINT pixel, const CVector3& other);
    std::vector<CPickHit> GetHits(POINT pixel, float reach = 0);

    // --- Camera ---
    // While somebody moves it, frames draw what fits into their time. Counted.
    void SetInteractionMode(bool on);
    // Flies there when the options say so.
    void MoveTo(const CViewCamera& camera);
    bool IsFlying() const { return m_isFlying; }
    // Plays a document's animation once; then, or when it is stopped, everything is as it was.
    void PlayAnimation(const CAnimationDefinition& animation);
    bool IsPlaying() const { return m_player != nullptr; }
    // Flights, too.
    void StopAnimationPlayers();
    // True when the timer was the flight's or the player's.
    bool OnTimer(UINT_PTR id);
    void FitView(bool animated);
    void ShowStandardView(int view);
    // Sizes within which a person may zoom.
    bool IsExtentAllowed(float size) const;

    // Takes over what the options say of its looks.
    void UpdateFromOptions();

    // --- A rectangle that follows the pointer ---
    void ShowRubberRect(POINT from, POINT to);
    void HideRubberRect();

    // The first picture comes when the view is set up, not before.
    void ReleaseDrawingLock();
    void Draw() override;

private:
    static CParts MakeParts(CDocumentHolder* holder);
    static void AskForInput(void* self);
    // Any change of the scene asks for a picture, once until it is drawn.
    void SceneChanged(const CSceneObject& object, ESceneChange change) override;

    CDocumentHolder* const m_holder;
    HWND m_window = nullptr;
    int m_interactions = 0;
    bool m_isLocked = true, m_hasCapture = false, m_isAsked = false;
    float m_modelSize = 1;

    std::unique_ptr<CAnimationPlayer> m_player;
    bool m_isFlying = false;
    CViewCamera m_flightStart, m_flightEnd;
    std::chrono::steady_clock::time_point m_flightBegin;
    CStoreItem m_rubber;
};
