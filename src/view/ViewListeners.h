// What a tool is made of: small behaviours, each for some kinds of input. True means that the input is used up.
#pragma once

#include "view/InteractionEvent.h"

class CKeyListener {
public:
    virtual ~CKeyListener() = default;
    virtual bool OnKeyDown(const CInteractionEvent& event) = 0;
    virtual bool OnKeyUp(const CInteractionEvent& event) { return false; }
};

class CHoverListener {
public:
    virtual ~CHoverListener() = default;
    // handled: a listener before this one has used the move already.
    virtual bool OnHover(const CInteractionEvent& event, bool handled) = 0;
    virtual void OnLeave(const CInteractionEvent& event) {}
};

class CWheelListener {
public:
    virtual ~CWheelListener() = default;
    virtual bool OnWheel(const CInteractionEvent& event) = 0;
};

class CClickListener {
public:
    virtual ~CClickListener() = default;
    virtual bool OnClick(const CInteractionEvent& event) = 0;
    virtual bool OnDoubleClick(const CInteractionEvent& event) { return false; }
};

class CDragListener {
public:
    virtual ~CDragListener() = default;
    virtual bool MayStartWhileDragging() const { return false; }
    virtual bool BeginDrag(const CInteractionEvent& press) = 0;
    virtual void Drag(const CInteractionEvent& event) = 0;
    virtual bool MayCancel() { return true; }  // and puts an end to what it does
    virtual void EndDrag(const CInteractionEvent& event) = 0;
};

class CReleaseListener {
public:
    virtual ~CReleaseListener() = default;
    virtual bool OnRelease(const CInteractionEvent& event) = 0;  // of the right button
};
