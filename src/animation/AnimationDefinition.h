// An animation that a document carries. It reads its steps once and gives copies of them to players.
#pragma once

#include <vector>

#include "animation/AnimationStep.h"
#include "libs/store/StoreItem.h"

class CAnimationPlayer;
class CDocumentHolder;

class CAnimationDefinition {
public:
    CAnimationDefinition(CDocumentHolder* holder, const CStoreItem& group, const CStoreItem& definition);

    int GetItem() const { return m_definition.GetObject(); }
    const CTextString& GetName() const { return m_name; }
    float GetDuration() const { return m_duration; }  // seconds
    CTextString FormatDuration() const;               // "1:02:03.5"; empty when nothing takes time
    bool HasCameraSteps() const { return m_hasCameraSteps; }
    int GetStepCount() const { return static_cast<int>(m_steps.size()); }

    void AddStepsToPlayer(CAnimationPlayer* player) const;

    // Some animations lead from one lasting state to another: a door that is open or closed.
    bool IsToggle() const;
    bool IsToggledOn() const;
    void SetToggledOn(bool on) const;
    // Moves the items of a toggle that is on to their end, once for each document.
    void ShowToggle() const;
    // Takes away the colours that players left behind.
    void ClearLooks() const;

private:
    // Whatever is missing or makes no sense is left out.
    void AddCameraSteps(const CStoreItem& path);
    void AddItemSteps(const CStoreItem& entry);
    CStoreItem FindTarget(const CStoreItem& entry) const;

    CDocumentHolder* m_holder;
    CStoreItem m_group, m_definition;
    CTextString m_name;
    float m_duration = 0;
    bool m_hasCameraSteps = false;
    std::vector<std::unique_ptr<AnimationStep>> m_steps;
};
