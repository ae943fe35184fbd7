/*
 * Fades an item by rewriting its look and display state. Prepare already shows the start values,
 * Apply blends from them, and ApplyEnd sets the final ones. Show does the writing for all three
 * and leaves out a part that is not animated.
 */
#include "animation/Vec3PairStep.h"

#include "animation/AnimationLook.h"
#include "core/EventHub.h"

namespace {

void SetHidden(int item, bool hidden) {
    CDisplayState state;
    CStoreItem(item).GetDisplayState(&state);
    CTextString before;
    state.Get(&before);
    // A state other than hidden is left as it is when the item is to be shown.
    if ((before == STATE_HIDDEN) != hidden)
        state.Set(hidden ? STATE_HIDDEN : "");
}

}  // namespace

// With no duration, equal ends still count as a change, since the item itself may look different.
CVec3PairStep::CVec3PairStep(float start, float duration, int item, const CFadeState& from, const CFadeState& to)
    : AnimationStep(start, duration, item), m_from(from), m_to(to),
      m_animateColour(from.HasColour() && to.HasColour() && (from.colour != to.colour || duration == 0)),
      m_animateOpacity(from.opacity != to.opacity || duration == 0) {}

void CVec3PairStep::Prepare() { Show(m_from.colour, m_from.opacity); }

void CVec3PairStep::Apply(float fraction) {
    Show(m_from.colour + (m_to.colour - m_from.colour) * fraction,
         m_from.opacity + (m_to.opacity - m_from.opacity) * fraction);
}

void CVec3PairStep::ApplyEnd() {
    Show(m_to.colour, m_to.opacity);
    // Must follow Show, which may have just written the colour erased here.
    if (m_to.ownColour) {
        const CAnimationLook look(GetItem());
        CAnimationLook::Values values = look.Get();
        values.erase(STYLE_COLOUR);
        look.Set(values);
    }
}

void CVec3PairStep::TellEnd() const {
    if (m_to.opacity > 0)
        CEventSender().Send(EVT_FADE_FINISHED, GetItem());
}

void CVec3PairStep::Show(const CVector3& colour, float opacity) const {
    const CAnimationLook look(GetItem());
    CAnimationLook::Values values = look.Get();
    if (m_animateColour)
        values[STYLE_COLOUR] = colour.ToText();
    // Opacity 0.25 is stored as transparency 0.75; at 0 the item is hidden and carries none.
    if (m_animateOpacity) {
        // Who shows a hidden item later wants to see it.
        if (opacity > 0 && opacity < 1)
            values[STYLE_TRANSPARENCY] = CFloatText(1 - opacity);
        else
            values.erase(STYLE_TRANSPARENCY);
        SetHidden(GetItem(), opacity <= 0);
    }
    look.Set(values);
}
