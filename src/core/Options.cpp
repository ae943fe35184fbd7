/*
 * Keeps the options of a viewer in memory and in the registry, driven by one table that ties each
 * stored name to a type, a field and flags. Loading turns registry values into text, lets the row
 * parse that text into its field and remembers the result. Saving produces the same text again and
 * writes the rows where it differs from what was remembered. A new stored option therefore needs a
 * field and a table row, but no code of its own in either path.
 */
#include "core/Options.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include "core/ThreadState.h"
#include "core/ViewerModule.h"
#include "libs/support/Settings.h"

namespace {

constexpr float kLineWidths[COptionValues::kFloatCount] = {0.00018f, 0.00025f, 0.00035f, 0.0005f, 0.0007f, 0.001f, 0.0014f, 0.002f};
constexpr float kStoredUnit = 1000;  // widths are stored in millimetres
constexpr const char* kRectSides[4] = {"Left", "Top", "Right", "Bottom"};

// The remaining three types are stored as registry numbers. Reading and writing both ask here, so
// a value is looked for in the form in which it was written.
bool IsStoredAsText(COptionEntry::EType type) {
    return type != COptionEntry::Bool && type != COptionEntry::Int && type != COptionEntry::Time;
}

// Where a value may stand, in the order in which it is looked for.
bool ReadEntry(const COptionEntry& entry, CTextString* text) {
    const CTextString key = entry.flags & COptionEntry::Shared ? REG_SHARED : REG_PRODUCT;
    for (const HKEY hive : {HKEY_CURRENT_USER, HKEY_LOCAL_MACHINE}) {
        const bool isMachine = hive == HKEY_LOCAL_MACHINE;
        // A Machine row skips the user's hive, a Shared row tries the user's and then the
        // machine's, and a row with neither flag skips the machine's. The first value found wins.
        if (entry.flags & COptionEntry::Machine ? !isMachine : isMachine && !(entry.flags & COptionEntry::Shared))
            continue;
        if (IsStoredAsText(entry.type)) {
            if (ReadRegistryText(hive, key, entry.name, text))
                return true;
            continue;
        }
        int32_t number;
        if (ReadRegistryNumber(hive, key, entry.name, &number)) {
            *text = std::to_wstring(number);
            return true;
        }
    }
    return false;
}

// Writing goes to the user's hive even for a Shared row, so the user's value then hides the
// machine's at the next reading.
void WriteEntry(const COptionEntry& entry, const CTextString& text) {
    const CTextString key = entry.flags & COptionEntry::Shared ? REG_SHARED : REG_PRODUCT;
    if (IsStoredAsText(entry.type))
        WriteRegistryEntry(HKEY_CURRENT_USER, key, entry.name, text);
    else
        WriteRegistryNumber(HKEY_CURRENT_USER, key, entry.name, text.ToInt());
}

}  // namespace

// Nothing is read from the registry here, which is why a fresh object can serve as the set of
// defaults.
COptionValues::COptionValues() : m_timestamp(time(nullptr)), m_text1("0") {
    std::copy_n(kLineWidths, kFloatCount, m_floats);
}

CTextString COptionEntry::GetText() const {
    switch (type) {
        case Bool:
            return *static_cast<const bool*>(value) ? L"1" : L"0";
        case Int:
            return std::to_wstring(*static_cast<const int32_t*>(value));
        case Time:
            // Cut to 32 bits to fit a registry number. A time of 2147483648 becomes -2147483648
            // here, and SetText turns it back by way of uint32_t.
            return std::to_wstring(static_cast<int32_t>(*static_cast<const int64_t*>(value)));
        case Float:
            return NumberToText(*static_cast<const float*>(value)).c_str();
        case Text:
            return *static_cast<const CTextString*>(value);
        case Texts:
            return JoinStringList(*static_cast<const std::vector<CTextString>*>(value));
        // Joined by single spaces and scaled to the stored unit, so a width of 0.00018 m stands as
        // about 0.18.
        case Floats: {
            std::string text;
            for (int i = 0; i < COptionValues::kFloatCount; ++i)
                text += (i ? " " : "") + NumberToText(static_cast<const float*>(value)[i] * kStoredUnit);
            return text.c_str();
        }
    }
    return {};
}

// Numeric text that cannot be read makes only the Float case fail, and the field then keeps its
// old value.
bool COptionEntry::SetText(const CTextString& text) const {
    switch (type) {
        case Bool:
            *static_cast<bool*>(value) = text.ToInt() != 0;
            return true;
        case Int:
            *static_cast<int32_t*>(value) = text.ToInt();
            return true;
        case Time:
            // Only the low half is stored.
            *static_cast<int64_t*>(value) = static_cast<uint32_t>(text.ToInt());
            return true;
        case Float: {
            double number;
            if (!TextToNumber(text.GetString(), &number))
                return false;
            *static_cast<float*>(value) = static_cast<float>(number);
            return true;
        }
        case Text:
            *static_cast<CTextString*>(value) = text;
            return true;
        case Texts:
            *static_cast<std::vector<CTextString>*>(value) = SplitStringList(text);
            return true;
        case Floats: {
            // As many as are numbers; the rest are the defaults.
            auto* const floats = static_cast<float*>(value);
            // The defaults go in first because the loop may stop early. The text "0.2 0.3" gives
            // 0.0002 and 0.0003, and the other six widths stay at 0.00035 and up.
            std::copy_n(kLineWidths, COptionValues::kFloatCount, floats);
            std::wstring_view rest = text.GetString();
            for (int i = 0; i < COptionValues::kFloatCount; ++i) {
                double number;
                size_t length;
                if (!TextToNumber(rest, &number, &length))
                    break;
                floats[i] = static_cast<float>(number / static_cast<double>(kStoredUnit));
                // Drops the number just read, so that the next round starts behind it.
                rest.remove_prefix(length);
            }
            return true;
        }
    }
    return false;
}

// The rows point into v and are valid only while it lives. Each type must match its field exactly,
// because GetText and SetText cast the untyped pointer by it: Int needs 32 bits and Floats the
// whole array. The names are also the registry names, so renaming a row loses what users have
// stored under the old one. Fields without a row, such as m_flag12 and m_real1 to m_real7, are
// neither stored nor reached by name.
std::vector<COptionEntry> GetOptionEntries(COptionValues* v) {
    using E = COptionEntry;
    constexpr unsigned kNamed = E::Named, kSame = E::SameName;
    CUserProfile& p = v->m_profile;
    CTextStyle& s = p.m_style;
    CListOptions& l = v->m_listOptions;
    return {
        {"HighlightColour", E::Int, &v->m_colour1, kSame},
        {"BackgroundColour", E::Int, &v->m_colour2, kSame},
        {"PageColour", E::Int, &v->m_colour3, kSame},
        {"UseBackgroundColour", E::Bool, &v->m_flag1, kSame},
        {"BackgroundGradient", E::Bool, &v->m_flag2, kSame},
        {"UsePageColour", E::Bool, &v->m_flag3, kSame},
        {"Colour4", E::Int, &v->m_colour4, 0},
        {"Colour5", E::Int, &v->m_colour5, 0},
        {"Colour6", E::Int, &v->m_colour6, 0},
        {"AnimateViews", E::Bool, &v->m_flag4, kNamed},
        {"DisplayModeOff", E::Bool, &v->m_flag5, kNamed},
        {"DisplayModeChoice", E::Bool, &v->m_flag6, kNamed},
        {"DisplayModeAutomatic", E::Bool, &v->m_flag7, 0},
        {"DisplayModeResult", E::Int, &v->m_number1, 0},
        {"CheckUpdates", E::Bool, &v->m_flag28, kNamed},
        {"CheckUpdatesSince", E::Time, &v->m_timestamp, 0},
        {"SwitchJ", E::Bool, &v->m_flag29, 0},
        {"ViewOption", E::Bool, &v->m_flag8, kNamed},
        {"ClipByLight", E::Bool, &v->m_flag9, 0},
        {"ClipByFraction", E::Bool, &v->m_flag10, 0},
        {"MeasureTwoPoints", E::Bool, &v->m_flag11, 0},
        {"ButtonLabels", E::Bool, &v->m_flag20, 0},
        {"LayoutMode", E::Int, &v->m_number11, E::WriteOnly},
        {"DocumentToolbarState", E::Bool, &v->m_flag15, 0},
        {"MarginLeft", E::Int, &v->m_number2, 0},
        {"MarginRight", E::Int, &v->m_number4, 0},
        {"MarginTop", E::Int, &v->m_number3, 0},
        {"MarginBottom", E::Int, &v->m_number5, 0},
        {"MinimumMargins", E::Bool, &v->m_flag21, 0},
        {"PaperOrientation", E::Int, &v->m_number6, 0},
        {"PaperSize", E::Int, &v->m_number7, 0},
        {"PaperSource", E::Int, &v->m_number8, 0},
        {"PrintDecoration1", E::Bool, &v->m_flag23, 0},
        {"PrintDecoration2", E::Bool, &v->m_flag24, 0},
        {"PrintColour", E::Int, &v->m_number9, 0},
        {"PrintFlag3", E::Bool, &v->m_flag22, 0},
        {"PrintMode", E::Int, &v->m_number10, 0},
        {"ApplicationWidths", E::Bool, &v->m_flag25, 0},
        {"LineWidths", E::Floats, v->m_floats, 0},
        {"Number12", E::Int, &v->m_number12, 0},
        {"EditMode", E::Bool, &v->m_flag27, kNamed},
        {"PaneTooltips", E::Bool, &v->m_flag26, kNamed},
        {"SupportAddOn", E::Bool, &v->m_flag14, kNamed},
        {"PageOption1", E::Bool, &v->m_flag17, 0},
        {"PageOption2", E::Bool, &v->m_flag18, 0},
        {"FullScreenPopup", E::Bool, &v->m_flag19, 0},
        {"ProfileId", E::Text, &p.m_id, 0},
        {"UserName", E::Text, &p.m_userName, kNamed},
        {"UserText2", E::Text, &p.m_text2, kNamed},
        {"UserText3", E::Text, &p.m_text3, kNamed},
        {"ProfileFlag", E::Bool, &p.m_flag, 0},
        {"LanguageFolder", E::Text, &p.m_languageFolder, kNamed},
        {"StyleFont", E::Text, &s.m_faceName, kNamed},
        {"StyleText", E::Text, &s.m_text2, 0},
        {"StyleFontFlags", E::Int, &s.m_number1, kNamed},
        {"StyleFontSize", E::Float, &s.m_size, kNamed},
        {"StyleColour1", E::Int, &s.m_number2, kNamed},
        {"StyleColour2", E::Int, &s.m_colour, kNamed},
        {"StyleLineWidth", E::Int, &s.m_number3, kNamed},
        {"StyleSwitch", E::Bool, &s.m_flag, kNamed},
        {"ListDefault", E::Int, &l.m_mode, kNamed},
        {"ListFile", E::Text, &l.m_text, kNamed},
        {"ListFolders1", E::Text, &l.m_list1Text, kNamed},
        {"ListFolders2", E::Text, &l.m_list2Text, kNamed},
        {"UsageReports", E::Bool, &v->m_flag13, E::Shared | kNamed},
        {"MachineOption", E::Bool, &v->m_flag16, E::Machine},
        {"ExtraEffects", E::Bool, &v->m_flag31, 0},
        {"Text1", E::Text, &v->m_text1, 0},
        {"HighQuality", E::Bool, &v->m_flag30, 0},
        {"TextList", E::Texts, &v->m_textList, 0},
    };
}

COptions::COptions(CThreadState* owner) : m_owner(owner) {
    LoadOptionsFromRegistry();
}

COptions::~COptions() {
    SaveOptionsToRegistry();
}

void COptions::LoadOptionsFromRegistry() {
    // What was remembered from an earlier load must not decide what the next save writes.
    m_loaded.clear();
    for (const COptionEntry& entry : GetOptionEntries(this)) {
        CTextString text;
        if (!(entry.flags & COptionEntry::WriteOnly) && ReadEntry(entry, &text))
            entry.SetText(text);
        // Remembers the text as the row itself produces it, not as the registry held it. A Bool
        // stored as 5 is remembered as "1" and so does not look changed later. Defaults are
        // remembered too, so an untouched default is not written.
        m_loaded[entry.name] = entry.GetText();
    }
    // The table fills only the texts of the two lists; the lists are split from them here, once
    // all rows are loaded.
    m_listOptions.SetList1FromText(m_listOptions.m_list1Text);
    m_listOptions.SetList2FromText(m_listOptions.m_list2Text);
}

void COptions::SaveOptionsToRegistry() {
    // While the program runs the lists are what counts, so their texts are brought up to date
    // before the rows are compared.
    m_listOptions.m_list1Text = JoinStringList(m_listOptions.m_list1);
    m_listOptions.m_list2Text = JoinStringList(m_listOptions.m_list2);
    // The default folder moves with the program, so it is not written down.
    const CTextString folder = m_profile.m_languageFolder;
    if (folder == CUserProfile::DefaultLanguageFolder())
        m_profile.m_languageFolder = CTextString();
    for (const COptionEntry& entry : GetOptionEntries(this)) {
        const CTextString text = entry.GetText();
        // A profile id of five characters or fewer is not written.
        const bool isShortId = entry.value == &m_profile.m_id && text.GetLength() <= 5;
        if ((entry.flags & COptionEntry::Machine) || isShortId || m_loaded[entry.name] == text)
            continue;
        WriteEntry(entry, text);
        // Makes this value the new point of comparison, so a second save without further changes
        // writes nothing.
        m_loaded[entry.name] = text;
    }
    // Gives the running program its folder back after the field was emptied for writing.
    m_profile.m_languageFolder = folder;
}

// An index of -1 gives the built-in 0.00018 even when the first width has been changed, while 9
// gives the present value of the last one, m_floats[7].
float COptions::GetOptionFloat(int index) const {
    return index < 0 ? DefaultOptionFloats(0) : m_floats[std::min(index, kFloatCount - 1)];
}

void COptions::SetOptionFloat(int index, float value) {
    if (index >= 0 && index < kFloatCount)
        m_floats[index] = value;
}

void COptions::GetOptionTriple(double* scale, double* offsetX, double* offsetY) const {
    *scale = m_real5;
    *offsetX = m_real6;
    *offsetY = m_real7;
}

void COptions::SetOptionTriple(double scale, double offsetX, double offsetY) {
    // The comparison also fails for a scale that is not a number, so that becomes 1 too.
    m_real5 = scale > 0 ? scale : 1;
    m_real6 = offsetX;
    m_real7 = offsetY;
}

// A negative index passed in wraps to a huge unsigned number and so ends at the first width.
float DefaultOptionFloats(unsigned index) {
    return kLineWidths[index < COptionValues::kFloatCount ? index : 0];
}

// Works on temporary values, so it can be asked before any COptions exists. A user's stored 0 wins
// over a machine's 1, because ReadEntry stops at the first value it finds.
bool ReadMachineOrUserFlag() {
    COptionValues values;
    const auto entries = GetOptionEntries(&values);
    // The row is found by the address of its field, which leaves its name and flags to the table
    // alone. It must stay in the table, since the result is used without a check.
    const auto entry = std::find_if(entries.begin(), entries.end(), [&](const COptionEntry& e) { return e.value == &values.m_flag13; });
    CTextString text;
    return ReadEntry(*entry, &text) && text.ToInt() != 0;
}

// Each side has its own number, named by the prefix and the side, such as prefix + "Left". The
// result is true only for a rectangle with some area: left 100 and right 100 give false, although
// out has been filled.
bool LoadRectFromRegistry(const CTextString& prefix, RECT* out) {
    *out = {};
    LONG* const sides[4] = {&out->left, &out->top, &out->right, &out->bottom};
    for (int i = 0; i < 4; ++i)
        ReadRegistryNumber(HKEY_CURRENT_USER, REG_PRODUCT, prefix + kRectSides[i], sides[i]);
    return out->right > out->left && out->bottom > out->top;
}

void SaveRectToRegistry(const CTextString& prefix, const RECT* rect) {
    // The order must be that of kRectSides, because names and values are paired by index.
    const LONG sides[4] = {rect->left, rect->top, rect->right, rect->bottom};
    for (int i = 0; i < 4; ++i)
        WriteRegistryNumber(HKEY_CURRENT_USER, REG_PRODUCT, prefix + kRectSides[i], sides[i]);
}

bool HasCurrentDocument() {
    const CThreadState* const state = GetThreadState();
    return state && state->GetActiveDocumentWindow();
}
