// Moves, turns and scales an item from where it is when the step begins.
#pragma once

#include "animation/AnimationStep.h"
#include "libs/geometry/Quaternion.h"

class CItemMatrixStep final : public AnimationStep {
public:
    // The matrix is what is added to the item's placement by the end.
    CItemMatrixStep(float start, float duration, int item, const CMatrix4& matrix);
    std::unique_ptr<AnimationStep> Clone() const override { return std::make_unique<CItemMatrixStep>(*this); }
    void Prepare() override {}

private:
    void Begin() override;
    void Apply(float fraction) override;
    void OnReversed() override { m_backwards = !m_backwards; }
    CMatrix4 GetPart(float fraction) const;

    CMatrix4 m_relative, m_first;
    CVector3 m_translation, m_scale;
    CQuaternion m_rotation;
    bool m_translationOnly, m_backwards = false;
};
