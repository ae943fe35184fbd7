// Lets a person move the camera in almost every tool: drag the middle button to turn, with Ctrl to pan, with Shift to zoom;
// the wheel zooms at the pointer, and the arrow keys turn or pan in steps.
#pragma once

#include "libs/geometry/ViewCamera.h"
#include "view/ViewListeners.h"

class CViewObject;

class CCameraController : public CDragListener, public CWheelListener, public CKeyListener {
public:
    enum EMode { None, Rotate, Pan, Zoom, Choose };
    // Choose: by the keys that are held; else always the same.
    explicit CCameraController(CViewObject* view, EMode mode = Choose) : m_view(view), m_chosen(mode) {}

    bool BeginDrag(const CInteractionEvent& press) override;
    void Drag(const CInteractionEvent& event) override;
    bool MayCancel() override;
    void EndDrag(const CInteractionEvent& event) override { MayCancel(); }
    bool OnWheel(const CInteractionEvent& event) override;
    bool OnKeyDown(const CInteractionEvent& event) override;

private:
    void RotateStep(const CInteractionEvent& event);
    void PanStep(const CInteractionEvent& event);
    void ZoomStep(const CInteractionEvent& event);

    CViewObject* const m_view;
    const EMode m_chosen;
    EMode m_mode = None;
    CVector3 m_startView, m_startWorld, m_lastView;
    CViewCamera m_startCamera;
};
