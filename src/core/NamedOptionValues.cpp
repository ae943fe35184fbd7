/*
 * Reads and writes options by a text name, searching the table from GetOptionEntries for a row
 * whose name and type both fit. Present values come from GetOptions, while defaults come from a
 * temporary COptionValues that goes through the same reading helpers. The setters change values in
 * memory, and SaveOptions is what carries them to the registry.
 */
#include "core/NamedOptionValues.h"

#include "core/Options.h"
#include "core/ViewerModule.h"

namespace {

constexpr const char* kPrefix = "Option.";

// A SameName row answers to its bare name and a Named row only to the prefixed one: "PageColour"
// and "Option.AnimateViews" are found, "AnimateViews" is not. Rows with neither flag cannot be
// reached. The row copied to out still points into values, so it must not be used after they are
// gone.
bool Find(COptionValues* values, const CTextString& name, bool (*fits)(COptionEntry::EType), COptionEntry* out) {
    if (!values)
        return false;
    for (const COptionEntry& entry : GetOptionEntries(values)) {
        const bool isIt = (entry.flags & COptionEntry::SameName) ? name == entry.name
                                                                 : (entry.flags & COptionEntry::Named) && name == CTextString(kPrefix) + entry.name;
        if (isIt && fits(entry.type)) {
            *out = entry;
            return true;
        }
    }
    return false;
}

bool IsText(COptionEntry::EType type) {
    return type == COptionEntry::Text;
}
bool IsNumber(COptionEntry::EType type) {
    return type == COptionEntry::Bool || type == COptionEntry::Int;
}
bool IsFloat(COptionEntry::EType type) {
    return type == COptionEntry::Float;
}

CTextString ReadText(COptionValues* values, const CTextString& name) {
    COptionEntry entry;
    if (!Find(values, name, IsText, &entry))
        return {};
    // The raw folder field can be empty, because saving stores an empty text in place of the
    // default folder. The profile is therefore asked for the folder.
    return entry.value == &values->m_profile.m_languageFolder ? values->m_profile.GetLanguageFolder() : entry.GetText();
}

// Bool rows count as numbers too and give 1 or 0.
int ReadNumber(COptionValues* values, const CTextString& name) {
    COptionEntry entry;
    return Find(values, name, IsNumber, &entry) ? entry.GetText().ToInt() : CNamedOptionValues::kUnknownNumber;
}

float ReadFloat(COptionValues* values, const CTextString& name) {
    COptionEntry entry;
    return Find(values, name, IsFloat, &entry) ? *static_cast<const float*>(entry.value) : CNamedOptionValues::kUnknownFloat;
}

}  // namespace

CTextString CNamedOptionValues::GetTextValueByName(const CTextString& name) const {
    return ReadText(GetOptions(), name);
}

int CNamedOptionValues::GetNumericValueByName(const CTextString& name) const {
    return ReadNumber(GetOptions(), name);
}

float CNamedOptionValues::GetFloatValueByName(const CTextString& name) const {
    return ReadFloat(GetOptions(), name);
}

CTextString CNamedOptionValues::GetDefaultTextByName(const CTextString& name) const {
    COptionValues defaults;
    return ReadText(&defaults, name);
}

int CNamedOptionValues::GetDefaultNumberByName(const CTextString& name) const {
    COptionValues defaults;
    // The default for usage reports is what the registry holds for the user or the machine, not
    // the plain false of COptionValues.
    defaults.m_flag13 = ReadMachineOrUserFlag();
    // These two belong to the running program and have no default of their own.
    if (const COptions* const options = GetOptions()) {
        defaults.m_flag26 = options->m_flag26;
        defaults.m_flag27 = options->m_flag27;
    }
    return ReadNumber(&defaults, name);
}

float CNamedOptionValues::GetDefaultFloatByName(const CTextString& name) const {
    COptionValues defaults;
    return ReadFloat(&defaults, name);
}

void CNamedOptionValues::SetTextValueByName(const CTextString& name, const CTextString& text) {
    COptions* const options = GetOptions();
    COptionEntry entry;
    // Without options Find fails as well, so the pointer is not followed below.
    if (!Find(options, name, IsText, &entry))
        return;
    // Saving rebuilds both list texts from the lists themselves, so a text set alone would be
    // overwritten then.
    if (entry.value == &options->m_listOptions.m_list1Text)
        options->m_listOptions.SetList1FromText(text);
    else if (entry.value == &options->m_listOptions.m_list2Text)
        options->m_listOptions.SetList2FromText(text);
    else
        entry.SetText(text);
}

// For a Bool row any number but 0 means on, so -1 and 1 both store true.
void CNamedOptionValues::SetNumericValueByName(const CTextString& name, int value) {
    COptionEntry entry;
    if (Find(GetOptions(), name, IsNumber, &entry))
        entry.SetText(std::to_wstring(value));
}

void CNamedOptionValues::SetFloatValueByName(const CTextString& name, float value) {
    COptionEntry entry;
    if (Find(GetOptions(), name, IsFloat, &entry))
        *static_cast<float*>(entry.value) = value;
}

void CNamedOptionValues::SaveOptions() {
    if (COptions* const options = GetOptions())
        options->SaveOptionsToRegistry();
}

// A row with nothing in the registry keeps its present value.
void CNamedOptionValues::LoadOptions() {
    if (COptions* const options = GetOptions())
        options->LoadOptionsFromRegistry();
}
