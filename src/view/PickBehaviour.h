// Picks parts: a click takes one, with Ctrl one more; a box takes all that lies inside of it.
#pragma once

#include "view/ViewListeners.h"

class CViewObject;

class CPickBehaviour : public CHoverListener, public CClickListener, public CDragListener {
public:
    explicit CPickBehaviour(CViewObject* view) : m_view(view) {}

    bool OnHover(const CInteractionEvent& event, bool handled) override;
    void OnLeave(const CInteractionEvent& event) override;
    bool OnClick(const CInteractionEvent& event) override;
    bool BeginDrag(const CInteractionEvent& press) override;
    void Drag(const CInteractionEvent& event) override;
    bool MayCancel() override;
    void EndDrag(const CInteractionEvent& event) override;

private:
    int FindPart(const CInteractionEvent& event) const;

    CViewObject* const m_view;
    POINT m_start{};
};
