// Moves an item along a line of points, always at the same speed.
#pragma once

#include <vector>

#include "animation/AnimationStep.h"
#include "libs/geometry/Vector3.h"

class CPathFollowStep final : public AnimationStep {
public:
    // The points lie in the space of the item's owner.
    CPathFollowStep(float start, float duration, int item, std::vector<CVector3> points)
        : AnimationStep(start, duration, item), m_points(std::move(points)) {}
    std::unique_ptr<AnimationStep> Clone() const override { return std::make_unique<CPathFollowStep>(*this); }

private:
    void Apply(float fraction) override;
    void OnReversed() override;

    std::vector<CVector3> m_points;
};
