/*
 * Keeps the named entries of a configuration in step with the scene and carries two marks on them,
 * which Load sets from texts of the list, while ActivateEntry and ClearFirstMarks change the first
 * one in between.
 */
#include "document/EntryList.h"

#include "document/ConfigurationNode.h"
#include "document/DocumentRoot.h"

CNamedEntry::CNamedEntry(CConfigurationNode* configuration, int id)
    : CNamedNode(configuration->GetRoot(), id, configuration) {}

CEntryList::CEntryList(CConfigurationNode* configuration, int id)
    : CNamedNode(configuration->GetRoot(), id, configuration), m_configuration(configuration) {}

void CEntryList::Load() {
    LoadChildren(m_children, CollectItems(KIND_ENTRY), [this](int id) { return new CNamedEntry(m_configuration, id); });
    const CTextString first = GetText(KEY_FIRST_ENTRY), second = GetText(KEY_SECOND_ENTRY);
    for (CNamedEntry* child : m_children) {
        const CTextString name = child->GetItem().GetName();
        // A load adds marks but takes none away, so one set by ActivateEntry lasts as long as the
        // node of its entry.
        child->m_firstMark |= name == first;
        child->m_secondMark |= name == second;
    }
}

void CEntryList::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_children.RegisterTags(remove);
}

std::vector<CTextString> CEntryList::GetNames() const {
    std::vector<CTextString> names;
    for (const CNamedEntry* child : m_children)
        names.push_back(child->GetDisplayText());
    return names;
}

CNamedEntry* CEntryList::GetFirstMarked() const {
    for (CNamedEntry* child : m_children)
        if (child->m_firstMark)
            return child;
    return nullptr;
}

void CEntryList::ClearFirstMarks() {
    for (CNamedEntry* child : m_children)
        child->m_firstMark = false;
}

void CEntryList::ActivateEntry(CNamedEntry* entry) {
    // Sent before the mark is set, so a listener that clears the marks while it handles the event
    // doesn't wipe the new one.
    CEventSender().SendEvent(CEvent(EVT_ENTRY_ACTIVATED, nullptr, reinterpret_cast<intptr_t>(GetRoot()->GetHolder())));
    entry->m_firstMark = true;
}
