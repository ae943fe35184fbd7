// Carries a camera to another place: straight on, or on the shortest arc about its target when it has to turn.
#pragma once

#include "animation/AnimationStep.h"
#include "libs/geometry/Quaternion.h"
#include "libs/geometry/ViewCamera.h"

class CRecordPairStep final : public AnimationStep {
public:
    // item: the one that holds the camera.
    CRecordPairStep(float start, float duration, int item, const CViewCamera& from, const CViewCamera& to)
        : AnimationStep(start, duration, item), m_from(from), m_to(to) {}
    std::unique_ptr<AnimationStep> Clone() const override { return std::make_unique<CRecordPairStep>(*this); }

private:
    void Begin() override;
    void Apply(float fraction) override;
    void ApplyEnd() override { Show(m_to); }
    void TellEnd() const override;
    void OnReversed() override { std::swap(m_from, m_to); }
    void Show(const CViewCamera& camera) const;

    CViewCamera m_from, m_to;
    bool m_arc = false;
    CQuaternion m_fromRotation, m_toRotation;
};
