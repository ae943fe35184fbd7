// The tool that is there when no other is: look around and pick.
#pragma once

#include "view/CameraTools.h"
#include "view/PickBehaviour.h"

class CDefaultViewTool : public CCameraTool {
public:
    INTERACTION_TYPE_ID
    explicit CDefaultViewTool(CViewObject* view) : CCameraTool(view, 0x7F00), m_pick(view) {
        AddHoverListener(&m_pick);
        AddClickListener(BUTTON_LEFT, &m_pick);
        AddClickListener(BUTTON_RIGHT, &m_pick);
        AddDragListener(BUTTON_LEFT, &m_pick);
    }
    ~CDefaultViewTool() override { CancelDrags(); }

private:
    CPickBehaviour m_pick;
};
