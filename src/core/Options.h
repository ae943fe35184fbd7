// The user's options of one viewer thread. The main frame makes them while its window is created, which loads them,
// and deletes them at its end, which saves what has changed. Everybody else asks GetOptions () at each use.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "core/UserProfile.h"
#include "libs/foundation/TextString.h"
#include "platform/kernel/Types.h"

class CThreadState;

constexpr const char* REG_PRODUCT = "Software\\Viewer";
constexpr const char* REG_SHARED = "Software\\Viewer\\Shared";  // also read from the machine's settings

// All options with their defaults.
struct COptionValues {
    static constexpr int kFloatCount = 8;
    COptionValues();

    // --- Colours ---
    COLORREF m_colour1 = 0x00FF00;  // selection and highlight
    COLORREF m_colour2 = 0xAA9687;  // background, while m_flag1 is on
    COLORREF m_colour3 = 0xDBE6E6;  // pages, while m_flag3 is on
    bool m_flag1 = true;            // own background colour
    bool m_flag2 = true;            // gradient
    bool m_flag3 = false;           // own page colour
    COLORREF m_colour4 = 0x0000FF;
    COLORREF m_colour5 = 0x00FF00;
    COLORREF m_colour6 = 0xFF0000;
    // --- Views ---
    bool m_flag4 = true;     // view changes are animated
    bool m_flag5 = true;     // display mode off
    bool m_flag6 = false;    // which display mode
    bool m_flag7 = true;     // display mode chosen automatically
    int32_t m_number1 = 0;   // last result of the display probe
    bool m_flag8 = true;     // view option
    bool m_flag9 = true;     // cutting planes follow the light
    bool m_flag10 = true;    // cutting planes follow the fraction
    bool m_flag11 = false;   // scale measured from two points
    bool m_flag12 = false;   // drawing suspended; never stored
    // --- Program ---
    bool m_flag13 = false;   // usage reports
    bool m_flag14 = false;   // support add-on
    bool m_flag15 = false;   // document toolbar
    bool m_flag16 = false;   // set by an administrator, read only
    bool m_flag17 = true;
    bool m_flag18 = false;
    bool m_flag19 = true;    // full screen in a popup window
    bool m_flag20 = false;   // texts on toolbar buttons
    // --- Printing ---
    double m_real1 = 0, m_real2 = 0, m_real3 = 0, m_real4 = 0;  // area: left, top, right, bottom
    int32_t m_number2 = 250, m_number3 = 250, m_number4 = 250, m_number5 = 250;  // margins, thousandths of an inch
    int32_t m_number6 = 0, m_number7 = 0, m_number8 = 0;  // orientation, paper size, source
    bool m_flag21 = true;    // minimum margins
    double m_real5 = 1, m_real6 = 0, m_real7 = 0;  // scale and offsets
    bool m_flag22 = false;
    bool m_flag23 = false, m_flag24 = false;  // decorations
    int32_t m_number9 = 0;   // 1: colour
    int32_t m_number10 = 0;  // print mode
    bool m_flag25 = false;   // the eight widths below, else those of the document
    float m_floats[kFloatCount];  // line widths in metres
    // --- Panes and layout ---
    bool m_flag26 = true;    // tooltips of side tabs
    bool m_flag27 = false;   // edit mode
    int32_t m_number11 = 2;  // layout mode; every start begins with 2
    // --- Updates ---
    bool m_flag28 = true;    // look for updates
    int64_t m_timestamp;     // since when
    bool m_flag29 = true;
    // --- Quality ---
    bool m_flag30 = true;    // high quality
    bool m_flag31 = true;    // extra effects
    CTextString m_text1;
    std::vector<CTextString> m_textList;
    CUserProfile m_profile;
    CListOptions m_listOptions;
    int32_t m_number12 = 0;
};

class COptions : public COptionValues {
public:
    explicit COptions(CThreadState* owner);
    ~COptions();
    COptions(const COptions&) = delete;
    COptions& operator=(const COptions&) = delete;

    void LoadOptionsFromRegistry();
    // Writes only what has changed since it was loaded, so that another program's changes to the rest survive.
    void SaveOptionsToRegistry();

    // An index outside gives the first or the last one; such a write does nothing.
    float GetOptionFloat(int index) const;
    void SetOptionFloat(int index, float value);
    void GetOptionTriple(double* scale, double* offsetX, double* offsetY) const;
    void SetOptionTriple(double scale, double offsetX, double offsetY);  // a scale of 0 or less becomes 1

private:
    CThreadState* m_owner;
    std::map<CTextString, CTextString> m_loaded;  // each value as it was stored
};

// One row of the table that loading, saving and the options by name are driven from.
struct COptionEntry {
    enum EType { Bool, Int, Float, Text, Floats, Texts, Time };
    enum EFlag : unsigned {
        Shared = 1,     // below REG_SHARED, first the user's, then the machine's
        Machine = 2,    // the machine's only, never written
        WriteOnly = 4,  // every start begins with the default
        Named = 8,      // reached as "Option." and its name
        SameName = 16,  // reached by the name alone
    };
    const char* name;
    EType type;
    void* value;
    unsigned flags;

    CTextString GetText() const;  // as it is stored
    bool SetText(const CTextString& text) const;
};
std::vector<COptionEntry> GetOptionEntries(COptionValues* values);

// The width that stands at an index when nobody has changed it; the first one for any index outside.
float DefaultOptionFloats(unsigned index);
// The user's own setting for usage reports, else the machine's, else false.
bool ReadMachineOrUserFlag();

bool LoadRectFromRegistry(const CTextString& prefix, RECT* out);
void SaveRectToRegistry(const CTextString& prefix, const RECT* rect);

// False on a thread without a viewer.
bool HasCurrentDocument();
