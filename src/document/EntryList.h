// Named entries of a configuration: views of it that a person can go to.
#pragma once

#include "document/NamedNode.h"

class CConfigurationNode;

class CNamedEntry : public CNamedNode {
public:
    CNamedEntry(CConfigurationNode* configuration, int id);
    CTextString GetDisplayText() const { return GetText(KEY_NAME); }

    bool m_firstMark = false;   // was gone to last
    bool m_secondMark = false;
};

class CEntryList : public CNamedNode {
public:
    CEntryList(CConfigurationNode* configuration, int id);
    ~CEntryList() override { m_children.DeleteAll(); }
    void Load() override;
    void RegisterTags(bool remove) override;

    const CNodeList<CNamedEntry>& GetChildren() const { return m_children; }
    std::vector<CTextString> GetNames() const;
    CNamedEntry* GetFirstMarked() const;  // null when there is none
    void ClearFirstMarks();
    void ActivateEntry(CNamedEntry* entry);

private:
    CConfigurationNode* const m_configuration;
    CNodeList<CNamedEntry> m_children;
};
