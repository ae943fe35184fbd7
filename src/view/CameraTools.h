// Tools that move the camera with the left button. The middle button, the wheel and the arrow keys go on as everywhere.
#pragma once

#include "view/CameraController.h"
#include "view/ViewTool.h"

class CCameraTool : public CViewTool {
public:
    CCameraTool(CViewObject* view, unsigned cursor);
    ~CCameraTool() override;

private:
    CCameraController m_controller;
};

class CPanTool : public CCameraTool {
public:
    INTERACTION_TYPE_ID
    explicit CPanTool(CViewObject* view);

private:
    CCameraController m_drag;
};

class CRotateTool : public CCameraTool {
public:
    INTERACTION_TYPE_ID
    explicit CRotateTool(CViewObject* view);

private:
    CCameraController m_drag;
};

class CZoomTool : public CCameraTool {
public:
    INTERACTION_TYPE_ID
    explicit CZoomTool(CViewObject* view);

private:
    CCameraController m_drag;
};

// A rectangle that becomes the whole view. Over empty space nothing happens.
class CBoxZoomTool : public CCameraTool, private CDragListener {
public:
    INTERACTION_TYPE_ID
    explicit CBoxZoomTool(CViewObject* view);

private:
    bool BeginDrag(const CInteractionEvent& press) override;
    void Drag(const CInteractionEvent& event) override;
    bool MayCancel() override;
    void EndDrag(const CInteractionEvent& event) override;

    POINT m_start{};
};
