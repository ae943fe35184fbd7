// A tool that hands its input to listeners. The listener that was added last is asked first. Listeners belong to whoever
// adds them, and must be taken away before they go.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <vector>

#include "view/InteractionMode.h"
#include "view/ViewListeners.h"

class CViewObject;

class CViewTool : public CInteractionMode {
public:
    INTERACTION_TYPE_ID
    // cursor: a system cursor, or one of the resource library.
    explicit CViewTool(CViewObject* view, unsigned cursor = 0x7F00);
    ~CViewTool() override;

    void AddKeyListener(CKeyListener* listener);
    void AddHoverListener(CHoverListener* listener);
    void AddWheelListener(CWheelListener* listener);
    void AddReleaseListener(CReleaseListener* listener);
    // mask: the buttons that are pressed together.
    void AddClickListener(int mask, CClickListener* listener);
    void AddDragListener(int mask, CDragListener* listener);
    void RemoveKeyListener(CKeyListener* listener) { std::erase(m_keys, listener); }
    void RemoveHoverListener(CHoverListener* listener) { std::erase(m_hovers, listener); }
    void RemoveWheelListener(CWheelListener* listener) { std::erase(m_wheels, listener); }
    void RemoveReleaseListener(CReleaseListener* listener) { std::erase(m_releases, listener); }
    void RemoveClickListener(int mask, CClickListener* listener);
    void RemoveDragListener(int mask, CDragListener* listener);

    void Activate(bool active) override;
    int OnLeftDown(const CInteractionEvent& event) override { return OnButtonDown(event, BUTTON_LEFT); }
    int OnLeftUp(const CInteractionEvent& event) override { return OnButtonUp(event, BUTTON_LEFT); }
    int OnLeftDoubleClick(const CInteractionEvent& event) override { return OnButtonDoubleClick(event, BUTTON_LEFT); }
    int OnMiddleDown(const CInteractionEvent& event) override { return OnButtonDown(event, BUTTON_MIDDLE); }
    int OnMiddleUp(const CInteractionEvent& event) override { return OnButtonUp(event, BUTTON_MIDDLE); }
    int OnMiddleDoubleClick(const CInteractionEvent& event) override { return OnButtonDoubleClick(event, BUTTON_MIDDLE); }
    int OnRightDown(const CInteractionEvent& event) override { return OnButtonDown(event, BUTTON_RIGHT); }
    int OnRightUp(const CInteractionEvent& event) override;
    int OnRightDoubleClick(const CInteractionEvent& event) override { return OnButtonDoubleClick(event, BUTTON_RIGHT); }
    int OnLeftDrag(const CInteractionEvent& event) override { return OnButtonDrag(event); }
    int OnMiddleDrag(const CInteractionEvent& event) override { return OnButtonDrag(event); }
    int OnRightDrag(const CInteractionEvent& event) override { return OnButtonDrag(event); }
    int OnLeftRightDrag(const CInteractionEvent& event) override { return OnButtonDrag(event); }
    int OnHover(const CInteractionEvent& event) override;
    int OnMouseLeave(const CInteractionEvent& event) override;
    int OnKeyDown(const CInteractionEvent& event) override;
    int OnKeyUp(const CInteractionEvent& event) override;
    int OnWheel(const CInteractionEvent& event) override;

    // Ends drags whose listeners agree. False when nothing was pressed.
    bool CancelDrags();

protected:
    CViewObject* const m_view;

private:
    struct CActiveDrag {
        int mask;
        CDragListener* listener;  // null: nobody wanted it, and moves go nowhere until the button is let go
    };

    int OnButtonDown(const CInteractionEvent& event, int button);
    int OnButtonUp(const CInteractionEvent& event, int button);
    int OnButtonDoubleClick(const CInteractionEvent& event, int button);
    int OnButtonDrag(const CInteractionEvent& event);
    int GetPressedMask() const;
    void StartDrag();

    std::vector<CKeyListener*> m_keys;
    std::vector<CHoverListener*> m_hovers;
    std::vector<CWheelListener*> m_wheels;
    std::vector<CReleaseListener*> m_releases;
    std::map<int, std::vector<CClickListener*>> m_clicks;
    std::map<int, std::vector<CDragListener*>> m_drags;
    std::set<int> m_pressed;
    std::unique_ptr<CInteractionEvent> m_press;  // the last one
    std::vector<CActiveDrag> m_activeDrags;
    unsigned m_cursor;
};
