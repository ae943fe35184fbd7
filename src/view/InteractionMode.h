// What a view sends its input to. One mode of a view is active at a time.
#pragma once

#include "core/EventHub.h"
#include "view/InteractionEvent.h"

class CInteractionMode : public CEventSender {
public:
    // What OnRightUp answers when no menu should open.
    static constexpr int kConsumed = 0x309;

    // Became, or is no longer, the active one.
    virtual void Activate(bool active) {}
    // Tells classes apart.
    virtual int GetTypeId() const = 0;
    virtual bool IsStackable() const { return false; }  // may stand on another that answers the same
    virtual bool IsAnnounced() const { return false; }
    virtual bool IsDismissable() const { return false; }  // goes when the view changes
    virtual void BeforeDismiss() {}

    // A move by the buttons that are held.
    virtual int OnMouseMove(const CInteractionEvent& event);
    virtual int OnMouseLeave(const CInteractionEvent& event) { return 1; }
    virtual int OnLeftDown(const CInteractionEvent& event) { return 1; }
    virtual int OnLeftUp(const CInteractionEvent& event) { return 1; }
    virtual int OnLeftDoubleClick(const CInteractionEvent& event) { return 1; }
    virtual int OnLeftDrag(const CInteractionEvent& event) { return 1; }
    virtual int OnMiddleDown(const CInteractionEvent& event) { return 1; }
    virtual int OnMiddleUp(const CInteractionEvent& event) { return 1; }
    virtual int OnMiddleDoubleClick(const CInteractionEvent& event) { return 1; }
    virtual int OnMiddleDrag(const CInteractionEvent& event) { return 1; }
    virtual int OnRightDown(const CInteractionEvent& event) { return 1; }
    virtual int OnRightUp(const CInteractionEvent& event) { return 1; }
    virtual int OnRightDoubleClick(const CInteractionEvent& event) { return 1; }
    virtual int OnRightDrag(const CInteractionEvent& event) { return 1; }
    virtual int OnLeftRightDrag(const CInteractionEvent& event) { return 1; }
    virtual int OnHover(const CInteractionEvent& event) { return 1; }
    virtual int OnTimer(const CInteractionEvent& event) { return 1; }
    virtual int OnKeyDown(const CInteractionEvent& event) { return 0; }
    virtual int OnKeyUp(const CInteractionEvent& event) { return 0; }
    virtual int OnWheel(const CInteractionEvent& event) { return 0; }

protected:
    // The number of a class, given out at its first use.
    static int MakeTypeId();
};

// GetTypeId of a concrete class.
#define INTERACTION_TYPE_ID                        \
    static int GetClassTypeId() {                  \
        static const int typeId = MakeTypeId();    \
        return typeId;                             \
    }                                              \
    int GetTypeId() const override { return GetClassTypeId(); }
