// The animations of an open document, by name.
#pragma once

#include "animation/AnimationDefinition.h"
#include "document/DocumentHolder.h"

class CAnimationRegistry final : public CHolderComponent {
public:
    // Reads the document at the first call.
    static CAnimationRegistry* Get(CDocumentHolder* holder);

    explicit CAnimationRegistry(CDocumentHolder* holder) : m_holder(holder) { BuildRegistry(); }
    ~CAnimationRegistry() override;
    // Reads the document again. Players that run are not concerned.
    void BuildRegistry();

    // In the order of the document. They last until the next BuildRegistry.
    const std::vector<std::unique_ptr<CAnimationDefinition>>& GetDefinitions() const { return m_definitions; }
    const CAnimationDefinition* Find(const CTextString& name) const;  // null when there is none
    const CAnimationDefinition* FindFirstToggle() const;
    // After a document was opened: its toggles show their states.
    void ShowToggles() const;

private:
    void BuildGroup(const CStoreItem& group);

    CDocumentHolder* m_holder;
    std::vector<std::unique_ptr<CAnimationDefinition>> m_definitions;
};
