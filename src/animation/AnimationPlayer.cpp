/*
 * Plays steps against a clock: Tick turns the time that has passed into a place on the timeline
 * and updates the steps that come before, on and after it, in that order. Start merely marks the
 * player as running, and the first Tick starts the clock. A running player whose clock stands
 * still is about to begin a run from m_offset, which is how loops and changes of direction are
 * made. AddStep saves each item first, so that every run and Stop can go back to that state.
 */
#include "animation/AnimationPlayer.h"

#include <algorithm>
#include <cmath>

#include "core/ModelViewHost.h"
#include "core/ViewerContext.h"
#include "core/ViewerModule.h"

namespace {
constexpr float kSlowStart = 0.05f;  // seconds
}

CAnimationPlayer::CAnimationPlayer(CModelViewHost* owner, int id, Clock clock)
    : m_owner(owner), m_id(id), m_clock(std::move(clock)) {}

CAnimationPlayer::~CAnimationPlayer() {
    if (!m_running)
        return;
    // Deleting a running player brings each step to its end, also those whose time had not come.
    for (auto* const steps : {&m_beforeSteps, &m_timelineSteps, &m_afterSteps})
        for (const auto& step : *steps)
            step->Finish();
    End();
}

float CAnimationPlayer::GetViewerTime() {
    float seconds = 0;
    if (CViewerContext* const context = GetViewerContext())
        context->GetTime(&seconds);
    return seconds;
}

void CAnimationPlayer::AddStep(std::unique_ptr<AnimationStep> step) {
    // Saved before the step can change anything, and before the pointer is moved away.
    m_saved.Save(step->GetItem());
    if (step->GetKind() != STEP_TIMELINE) {
        (step->GetKind() == STEP_AFTER ? m_afterSteps : m_beforeSteps).push_back(std::move(step));
        return;
    }
    m_length = std::max(m_length, step->GetEnd());
    // Keeps the timeline sorted by start, with a new step behind those that start at the same
    // moment. AnimationDefinition relies on this for its starting matrices.
    const auto place = std::upper_bound(
        m_timelineSteps.begin(), m_timelineSteps.end(), step,
        [](const auto& a, const auto& b) { return a->GetStart() < b->GetStart(); });
    m_timelineSteps.insert(place, std::move(step));
}

void CAnimationPlayer::Start(float position) {
    m_offset = position;
    m_clockRuns = false;
    m_running = true;
    Fire(EVT_ANIMATION_STARTED);
}

// Every run begins from the same state, however the one before it ended.
void CAnimationPlayer::StartClock() {
    m_saved.Restore();
    for (const auto* const steps : {&m_beforeSteps, &m_timelineSteps, &m_afterSteps})
        for (const auto& step : *steps)
            step->SetReversed(false, m_length);
    // Prepared from the last to the first, so that where several steps change one item, the start
    // of the earliest is what remains visible.
    std::for_each(m_timelineSteps.rbegin(), m_timelineSteps.rend(), [](const auto& step) { step->Prepare(); });
    // A backward run begins at the end. The steps are first brought there in forward order, as
    // each may build on what the one before left, and are then mirrored, which also makes them
    // ready to begin again.
    if (m_reverse) {
        for (const auto& step : m_timelineSteps)
            step->ShowEnd();
        for (const auto& step : m_timelineSteps)
            step->SetReversed(true, m_length);
    }
    m_startTime = m_clock();
    m_clockRuns = true;
}

// The offset counts in seconds of the run, already scaled by the speed: with an offset of 2 and a
// speed of 0.5, four seconds on the clock give 4.
float CAnimationPlayer::GetPosition() const {
    return m_clockRuns ? (m_clock() - m_startTime) * m_speed + m_offset : m_offset;
}

void CAnimationPlayer::Update(float time) {
    for (const auto& step : m_beforeSteps)
        step->Update(time);
    // Backwards the later steps act first, so that the earlier one has the last word on an item
    // they share.
    if (m_reverse)
        std::for_each(m_timelineSteps.rbegin(), m_timelineSteps.rend(), [&](const auto& step) { step->Update(time); });
    else
        for (const auto& step : m_timelineSteps)
            step->Update(time);
    for (const auto& step : m_afterSteps)
        step->Update(time);
}

bool CAnimationPlayer::Tick() {
    // Without timeline steps there is nothing to wait for. The player stays marked as running, so
    // steps of the other kinds are finished when it is deleted.
    if (!m_running || m_timelineSteps.empty())
        return true;
    const bool isFirst = !m_clockRuns;
    if (isFirst)
        StartClock();
    const float position = GetPosition(), duration = GetDuration();
    const bool isDone = position >= duration;
    // A set duration stretches or squeezes the timeline: with a duration of 10 and steps that end
    // at 4, position 5 shows moment 2. At the end the exact length is passed, so rounding cannot
    // leave the last step short.
    Update(isDone ? m_length : position / duration * m_length);
    // What has to be loaded for the first picture takes nothing from the animation.
    if (isFirst && m_clock() - m_startTime > kSlowStart)
        m_startTime = m_clock();
    if (m_owner)
        m_owner->RefreshViewState();
    if (!isDone)
        return false;
    if (m_mode == PLAY_ONCE) {
        Fire(EVT_ANIMATION_FINISHED);
        return true;
    }
    m_reverse ^= m_mode == PLAY_BACK_AND_FORTH;
    // Makes the next Tick call StartClock, which restores the items and begins the next round.
    m_clockRuns = false;
    m_offset = 0;
    return false;
}

float CAnimationPlayer::Stop() {
    // Read before End stops the clock, since GetPosition would then answer the offset alone.
    const float position = std::clamp(GetPosition(), 0.0f, GetDuration());
    if (!m_running)
        return position;
    m_saved.Restore();
    End();
    // Positions count in the direction of play. A backward run of 10 seconds stopped after 3
    // answers 7, the place seen from the front.
    return m_reverse ? GetDuration() - position : position;
}

void CAnimationPlayer::End() {
    m_running = m_clockRuns = false;
    if (m_owner)
        m_owner->RefreshViewState();
    Fire(EVT_ANIMATION_FINISHED);
}

void CAnimationPlayer::SetReverse(bool reverse) {
    if (m_reverse == reverse)
        return;
    // The same picture lies at the mirrored position: 3 of 10 seconds become 7. The next Tick then
    // sets the run up anew in the other direction.
    if (m_clockRuns)
        m_offset = std::max(GetDuration() - GetPosition(), 0.0f);
    m_clockRuns = false;
    m_reverse = reverse;
}

void CAnimationPlayer::SetSpeed(float factor) {
    if (factor == 0 || !std::isfinite(factor))
        return;
    // What was played so far is put into the offset at the old speed. Otherwise the new factor
    // would apply to it as well and the picture would jump.
    if (m_clockRuns) {
        m_offset = GetPosition();
        m_startTime = m_clock();
    }
    // A factor of -4 becomes 0.25, so the speed stays above 0.
    m_speed = factor > 0 ? factor : -1 / factor;
}

void CAnimationPlayer::SetPlayMode(EPlayMode mode) {
    // The player may be on its way back just now. Other modes do not turn round by themselves, so
    // it is set forward here.
    if (m_mode == PLAY_BACK_AND_FORTH && mode != m_mode)
        SetReverse(false);
    m_mode = mode;
}

// The time is a moment of the timeline itself, not scaled by a set duration, and the clock plays
// no part.
void CAnimationPlayer::UpdateAtTime(float time) {
    for (const auto& step : m_timelineSteps)
        step->Update(time);
    if (m_owner)
        m_owner->RefreshViewState();
}

void CAnimationPlayer::Fire(const CEventType& type) const {
    const auto holder = m_owner ? reinterpret_cast<intptr_t>(m_owner->GetDocumentHolder()) : 0;
    CEventSender().SendEvent(CAnimationEvent(type, holder, m_id));
}
