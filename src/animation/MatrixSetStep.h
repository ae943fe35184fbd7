// Places an item at one moment. Backwards it puts the item back to where it was.
#pragma once

#include "animation/AnimationStep.h"
#include "libs/geometry/Matrix4.h"

class CMatrixSetStep final : public AnimationStep {
public:
    CMatrixSetStep(float start, int item, const CMatrix4& matrix) : AnimationStep(start, 0, item), m_target(matrix) {}
    std::unique_ptr<AnimationStep> Clone() const override { return std::make_unique<CMatrixSetStep>(*this); }
    void Prepare() override {}

private:
    void Begin() override;
    void Apply(float) override {}
    void ApplyEnd() override;
    void OnReversed() override { m_restoreSaved = !m_restoreSaved; }

    bool m_restoreSaved = false;
    CMatrix4 m_target, m_saved;
};
