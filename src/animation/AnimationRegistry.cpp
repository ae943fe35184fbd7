/*
 * Holds the animations of a document as a component of its holder, made at the first Get. Building
 * reads the main item first and then each group, and keeps a definition when its name is not yet
 * taken. Lookups walk the list in that order, so the order of reading decides which of several
 * matches is found.
 */
#include "animation/AnimationRegistry.h"

#include <algorithm>

CAnimationRegistry* CAnimationRegistry::Get(CDocumentHolder* holder) {
    if (auto* const known = holder->FindHolderComponent(COMPONENT_ANIMATIONS))
        return static_cast<CAnimationRegistry*>(known);
    auto made = std::make_unique<CAnimationRegistry>(holder);
    // The pointer is taken before ownership passes to the holder.
    CAnimationRegistry* const registry = made.get();
    holder->AddHolderComponent(COMPONENT_ANIMATIONS, std::move(made));
    return registry;
}

// The looks are cleared here and not in BuildRegistry, so reading the document again leaves the
// colours of running players in place.
CAnimationRegistry::~CAnimationRegistry() {
    for (const auto& definition : m_definitions)
        definition->ClearLooks();
}

void CAnimationRegistry::BuildRegistry() {
    m_definitions.clear();
    // Read ahead of the groups, so an animation found from the main item wins over one of the same
    // name in a group.
    BuildGroup(m_holder->GetMainItem());
    std::vector<CStoreItem> groups;
    m_holder->GetMainItem().CollectItems(KIND_GROUP, &groups);
    for (const CStoreItem& group : groups)
        BuildGroup(group);
}

// The first of two with the same name counts.
void CAnimationRegistry::BuildGroup(const CStoreItem& group) {
    std::vector<CStoreItem> items;
    group.CollectItems(KIND_ANIMATION, &items);
    for (const CStoreItem& item : items) {
        // Built before the name is compared, because the constructor settles the name, with the
        // item's own as a fallback. A duplicate is then dropped.
        auto definition = std::make_unique<CAnimationDefinition>(m_holder, group, item);
        if (!Find(definition->GetName()))
            m_definitions.push_back(std::move(definition));
    }
}

const CAnimationDefinition* CAnimationRegistry::Find(const CTextString& name) const {
    const auto found = std::find_if(m_definitions.begin(), m_definitions.end(),
                                    [&](const auto& definition) { return definition->GetName() == name; });
    return found == m_definitions.end() ? nullptr : found->get();
}

const CAnimationDefinition* CAnimationRegistry::FindFirstToggle() const {
    const auto found = std::find_if(m_definitions.begin(), m_definitions.end(),
                                    [](const auto& definition) { return definition->IsToggle(); });
    return found == m_definitions.end() ? nullptr : found->get();
}

void CAnimationRegistry::ShowToggles() const {
    for (const auto& definition : m_definitions)
        definition->ShowToggle();
}
