// The state of one open document: its name, its kind, and what the viewer remembers about it while it is open. Written
// and read by the viewer thread; others reach it through CModelViewHost::GetDocumentLocked and read single values.
#pragma once

#include <map>

#include "core/FileKinds.h"
#include "core/Options.h"

class CFileRecord {
public:
    CFileRecord();

    // --- Name and kind ---
    const CTextString& GetFileName() const { return m_fileName; }
    // The ending sets the kind while there is none.
    void SetFileName(const CTextString& name);
    int GetKind() const { return m_kind; }
    void SetKindIfUnset(int kind) { m_kind = m_kind ? m_kind : kind; }
    CTextString FileNamePart() const;  // behind the last separator
    CTextString FileTitle() const;     // the same without its ending

    // --- Items of the scene ---
    int m_mainItem = -1;     // the main object
    int m_currentItem = -1;  // shown page or configuration

    // --- States ---
    bool m_isBusy = false;          // being loaded; clicks wait
    bool m_isModified = false;
    bool m_isReadOnly = false;
    bool m_isQuiet = false;         // opened without messages
    bool m_hasNoPageMenu = false;
    bool m_documentSwitch = false;
    bool m_kindFlag = true;         // false for a document without a view of its own
    int m_standardView = 0;         // 1 to 8 while the camera stands as one of them, else 0
    int m_loadState = 0;            // what the state record said: 0 as this version, 1 newer, 2 older, 3 unknown
    COLORREF m_colour1 = 0xFFFFFF, m_colour2 = 0xDBE6E6;
    float m_factors[COptionValues::kFloatCount];  // line widths in metres
    CTextString m_texts[12];

    // Series of numbers that entries of the document keep, by two keys.
    std::map<std::pair<int, int>, std::vector<float>> m_floatTable;

private:
    CTextString m_fileName;
    int m_kind = DOC_KIND_NONE;
};

// Each false on a thread without a viewer or a document.
bool IsDocumentSwitchInEffect();
