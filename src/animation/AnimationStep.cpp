/*
 * Leads a step through one run: it waits for its start, begins once, applies fractions of its
 * change and finishes once. Update goes on to Finish when the fraction reaches 1, and SetReversed
 * clears both flags for the next run.
 */
#include "animation/AnimationStep.h"

#include <algorithm>
#include <cmath>

void AnimationStep::BeginOnce() {
    if (m_begun)
        return;
    m_begun = true;
    Begin();
}

void AnimationStep::Update(float time) {
    if (time < m_start || m_finished)
        return;
    const float fraction = Fraction(time);
    if (fraction >= 1) {
        Finish();
        return;
    }
    // A step that is passed over between two updates does not get here, but Finish begins it too
    // before showing its end.
    BeginOnce();
    Apply(fraction);
}

void AnimationStep::Finish() {
    if (m_finished)
        return;
    ShowEnd();
    m_finished = true;
    TellEnd();
}

void AnimationStep::ShowEnd() {
    BeginOnce();
    ApplyEnd();
}

void AnimationStep::SetReversed(bool reversed, float timelineLength) {
    // Cleared even when the direction stays the same, since the player calls this to make steps
    // ready.
    m_begun = m_finished = false;
    if (reversed == m_reversed)
        return;
    m_reversed = reversed;
    // On a timeline of 10, a step from 2 to 5 then starts at 5 and ends at 8. Mirroring it again
    // gives 2.
    m_start = timelineLength - (m_start + m_duration);
    OnReversed();
}

float AnimationStep::Fraction(float time) const {
    // A step without a duration is complete at once, which also avoids dividing by 0.
    return m_duration > 0 ? std::min(std::fabs(time - m_start) / m_duration, 1.0f) : 1;
}
