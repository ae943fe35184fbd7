// One thing that an animation changes over a part of its time. A step works on one item and keeps no pointers into the
// scene: an item that is gone is left alone.
#pragma once

#include <memory>

// When a player updates a step.
enum EStepKind { STEP_TIMELINE = 0, STEP_BEFORE = 1, STEP_AFTER = 2 };

class AnimationStep {
public:
    // Times are in seconds. A step without a duration shows its end at once.
    AnimationStep(float start, float duration, int item, EStepKind kind = STEP_TIMELINE)
        : m_start(start), m_duration(duration), m_item(item), m_kind(kind) {}
    virtual ~AnimationStep() = default;
    virtual std::unique_ptr<AnimationStep> Clone() const = 0;

    // Shows what there is before the step begins.
    virtual void Prepare() {
        Begin();
        Apply(0);
    }
    void Update(float time);
    // Shows the end, unless it was shown.
    void Finish();
    // The same for a moment nobody sees; nobody is told.
    void ShowEnd();
    // Makes the step ready for another run. Backwards it lies at the mirrored place of the timeline.
    void SetReversed(bool reversed, float timelineLength);
    float Fraction(float time) const;

    float GetStart() const { return m_start; }
    float GetEnd() const { return m_start + m_duration; }
    int GetItem() const { return m_item; }
    EStepKind GetKind() const { return m_kind; }
    bool IsReversed() const { return m_reversed; }

protected:
    AnimationStep(const AnimationStep&) = default;

    virtual void Begin() {}  // before the first Apply of a run
    virtual void Apply(float fraction) = 0;
    virtual void ApplyEnd() { Apply(1); }
    virtual void TellEnd() const {}  // fires the step's event, if it has one
    virtual void OnReversed() = 0;  // start and end change places

private:
    void BeginOnce();

    bool m_begun = false, m_finished = false, m_reversed = false;
    float m_start, m_duration;
    int m_item;
    EStepKind m_kind;
};
