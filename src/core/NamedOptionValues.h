// Part of the options by name, for automation and dialogs. Names are whole and exact; what is unknown changes nothing and
// answers the empty text, -999 or -999.0.
#pragma once

#include "libs/foundation/TextString.h"

struct COptionValues;

class CNamedOptionValues {
public:
    static constexpr int kUnknownNumber = -999;
    static constexpr float kUnknownFloat = -999;

    virtual ~CNamedOptionValues() = default;
    virtual CTextString GetTextValueByName(const CTextString& name) const;
    virtual int GetNumericValueByName(const CTextString& name) const;
    virtual float GetFloatValueByName(const CTextString& name) const;
    virtual CTextString GetDefaultTextByName(const CTextString& name) const;
    virtual int GetDefaultNumberByName(const CTextString& name) const;
    virtual float GetDefaultFloatByName(const CTextString& name) const;
    virtual void SetTextValueByName(const CTextString& name, const CTextString& text);
    virtual void SetNumericValueByName(const CTextString& name, int value);
    virtual void SetFloatValueByName(const CTextString& name, float value);
    virtual void SaveOptions();
    virtual void LoadOptions();
};
