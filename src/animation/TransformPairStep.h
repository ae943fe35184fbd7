// Moves a camera as a document describes it: by two transforms, one after the other, and the size of what is seen.
#pragma once

#include "animation/AnimationStep.h"
#include "libs/geometry/Matrix4.h"

struct CRigidTransform {
    // Nine numbers turn, three move, one scales. False, and nothing changed, for what is no such transform.
    bool Set(const float numbers[13]);

    CMatrix4 motion;
    float scale = 1;
};

struct CTransformRecord {
    CRigidTransform first, second;
    float width = 0, height = 0;
};

class CTransformPairStep final : public AnimationStep {
public:
    // pivot: what the camera looks at, before the transforms.
    CTransformPairStep(float start, float duration, int item, const CTransformRecord& from, const CTransformRecord& to,
                       const CVector3& pivot)
        : AnimationStep(start, duration, item), m_from(from), m_to(to), m_pivot(pivot) {}
    std::unique_ptr<AnimationStep> Clone() const override { return std::make_unique<CTransformPairStep>(*this); }

private:
    void Begin() override;
    void Apply(float fraction) override;
    void OnReversed() override { std::swap(m_from, m_to); }

    CTransformRecord m_from, m_to;
    CVector3 m_pivot;
    float m_eyeDistance = 1;
};
