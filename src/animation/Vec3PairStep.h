// Fades an item from one colour and opacity to others.
#pragma once

#include "animation/AnimationStep.h"
#include "libs/geometry/Vector3.h"

struct CFadeState {
    bool HasColour() const { return colour.x >= 0 && colour.y >= 0 && colour.z >= 0; }

    CVector3 colour;
    float opacity = 1;  // 0: the item is hidden
    bool ownColour = false;  // once this is reached, the item has its own colour again
};

class CVec3PairStep final : public AnimationStep {
public:
    CVec3PairStep(float start, float duration, int item, const CFadeState& from, const CFadeState& to);
    std::unique_ptr<AnimationStep> Clone() const override { return std::make_unique<CVec3PairStep>(*this); }
    void Prepare() override;

private:
    void Apply(float fraction) override;
    void ApplyEnd() override;
    void TellEnd() const override;
    void OnReversed() override { std::swap(m_from, m_to); }
    void Show(const CVector3& colour, float opacity) const;

    CFadeState m_from, m_to;
    bool m_animateColour, m_animateOpacity;
};
