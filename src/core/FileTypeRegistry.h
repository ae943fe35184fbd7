// Objects by name and in the order in which they came: the file types that a viewer knows besides its own. None is owned.
#pragma once

#include <map>
#include <vector>

#include "libs/foundation/TextString.h"

class CFileTypeEntry;

class CFileTypeRegistry {
public:
    virtual ~CFileTypeRegistry() = default;

    CFileTypeEntry* FindNamedEntry(const CTextString& name) const;  // null when there is none
    bool Contains(const CFileTypeEntry* entry) const;
    void Append(CFileTypeEntry* entry) { m_entries.push_back(entry); }
    void SetNamedEntry(const CTextString& name, CFileTypeEntry* entry) { m_names[name] = entry; }
    void Remove(const CFileTypeEntry* entry);  // all its names
    const std::vector<CFileTypeEntry*>& GetEntries() const { return m_entries; }

private:
    std::map<CTextString, CFileTypeEntry*> m_names;
    std::vector<CFileTypeEntry*> m_entries;
};
