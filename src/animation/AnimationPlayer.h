// Plays one animation. Whoever owns the player calls Tick from a timer, every ANIMATION_PERIOD milliseconds, until it
// answers true.
//
//     CAnimationPlayer player(view);
//     animation->AddStepsToPlayer(&player);
//     player.Start();
//
// Stop puts everything back to what it was before the first step was added. Deleting the player keeps the end.
#pragma once

#include <functional>
#include <vector>

#include "animation/AnimationStep.h"
#include "animation/SavedItems.h"
#include "core/EventHub.h"

class CModelViewHost;

constexpr unsigned ANIMATION_PERIOD = 15;

enum EPlayMode { PLAY_ONCE = 0, PLAY_LOOP = 1, PLAY_BACK_AND_FORTH = 2 };

// m_arg is the document's holder.
class CAnimationEvent : public CEvent {
public:
    CAnimationEvent(const CEventType& type, intptr_t holder, int player) : CEvent(type, nullptr, holder), m_player(player) {}
    int m_player;
};

class CAnimationPlayer {
public:
    // Answers seconds that only grow.
    using Clock = std::function<float()>;

    explicit CAnimationPlayer(CModelViewHost* owner, int id = 0, Clock clock = GetViewerTime);
    ~CAnimationPlayer();
    CAnimationPlayer(const CAnimationPlayer&) = delete;
    CAnimationPlayer& operator=(const CAnimationPlayer&) = delete;

    void AddStep(std::unique_ptr<AnimationStep> step);
    // How long a run takes; 0: as long as its steps.
    void SetDuration(float seconds) { m_duration = seconds; }
    float GetDuration() const { return m_duration > 0 ? m_duration : m_length; }

    // position: seconds of the run that are skipped.
    void Start(float position = 0);
    // True when the animation has come to its end; the player may be deleted then.
    bool Tick();
    // Answers the position, from which another player may go on.
    float Stop();
    bool IsRunning() const { return m_running; }
    float GetPosition() const;

    // While it plays, these go on from the same place.
    void SetReverse(bool reverse);
    void SetSpeed(float factor);  // below 0: slower by that factor
    void SetPlayMode(EPlayMode mode);

    // Shows one moment of the timeline, for pictures that are taken one by one.
    void UpdateAtTime(float time);

private:
    static float GetViewerTime();
    void StartClock();
    void Update(float time);
    void Fire(const CEventType& type) const;
    void End();

    CModelViewHost* m_owner;
    int m_id;
    Clock m_clock;
    std::vector<std::unique_ptr<AnimationStep>> m_timelineSteps, m_beforeSteps, m_afterSteps;
    CSavedItems m_saved;

    float m_duration = 0, m_length = 0;
    float m_startTime = 0, m_offset = 0, m_speed = 1;
    EPlayMode m_mode = PLAY_ONCE;
    bool m_reverse = false, m_running = false, m_clockRuns = false;
};
