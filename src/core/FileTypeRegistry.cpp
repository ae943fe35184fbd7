/*
 * Finds entries by name in a map and by address in a list; the two are filled separately.
 */
#include "core/FileTypeRegistry.h"

#include <algorithm>

CFileTypeEntry* CFileTypeRegistry::FindNamedEntry(const CTextString& name) const {
    const auto found = m_names.find(name);
    return found == m_names.end() ? nullptr : found->second;
}

bool CFileTypeRegistry::Contains(const CFileTypeEntry* entry) const {
    return std::find(m_entries.begin(), m_entries.end(), entry) != m_entries.end();
}

void CFileTypeRegistry::Remove(const CFileTypeEntry* entry) {
    // One entry can stand under several names, so the map is searched by value.
    std::erase_if(m_names, [&](const auto& name) { return name.second == entry; });
}
