// Shows a camera once the steps of the timeline have moved what it looks at.
#pragma once

#include "animation/AnimationStep.h"
#include "libs/geometry/ViewCamera.h"

class CViewRecordStep final : public AnimationStep {
public:
    enum EWhen { AtBegin = 1, AtEnd = 2, OnlyIfLarger = 4 };  // OnlyIfLarger: never sees less than before

    // item: the one that holds the camera.
    CViewRecordStep(float start, float duration, int item, const CViewCamera& camera, int when)
        : AnimationStep(start, duration, item, STEP_AFTER), m_camera(camera), m_when(when) {}
    std::unique_ptr<AnimationStep> Clone() const override { return std::make_unique<CViewRecordStep>(*this); }

private:
    void Begin() override { Show(AtBegin); }
    void Apply(float) override {}
    void ApplyEnd() override { Show(AtEnd); }
    void OnReversed() override {}
    void Show(EWhen moment) const;

    CViewCamera m_camera;
    int m_when;
};
