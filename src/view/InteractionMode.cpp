/*
 * Numbers the mode classes and sorts a mouse move, by the buttons held, into a drag or a hover.
 */
#include "view/InteractionMode.h"

#include <atomic>

int CInteractionMode::MakeTypeId() {
    static std::atomic<int> next{1};
    return next++;
}

int CInteractionMode::OnMouseMove(const CInteractionEvent& event) {
    const bool left = event.m_flags & FLAG_LEFT, right = event.m_flags & FLAG_RIGHT;
    // Tested first, since each single test below would catch both buttons too.
    if (left && right)
        return OnLeftRightDrag(event);
    if (left)
        return OnLeftDrag(event);
    if (right)
        return OnRightDrag(event);
    return event.m_flags & FLAG_MIDDLE ? OnMiddleDrag(event) : OnHover(event);
}
