// What a host asks to be opened or saved: made by the asking thread, freed by the frame.
#pragma once

#include "libs/foundation/TextString.h"

struct CDocumentOpenRequest {
    CTextString m_path;
    CTextString m_sourceText1, m_sourceText2;
    bool m_openFlag1 = false;
    CTextString m_auxText;
    bool m_openFlag3 = false, m_openFlag2 = false;
    bool m_optionBit2 = false, m_optionBit4 = false, m_optionBit80 = false, m_optionBit100 = false;
    CTextString m_extraText;
};
