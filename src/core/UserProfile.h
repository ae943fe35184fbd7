// Who uses the viewer, and the text style and lists that they keep. All of it lives in the registry with the options.
#pragma once

#include <vector>

#include "libs/foundation/TextString.h"
#include "platform/kernel/Types.h"

// The style of texts that a person puts on a document.
struct CTextStyle {
    CTextStyle();  // the face depends on the language of the user interface

    CTextString m_faceName;
    CTextString m_text2;
    int32_t m_number1 = 0;  // 1 bold, 2 italic
    float m_size = 10.0f;
    int32_t m_number2 = 255;  // first colour
    COLORREF m_colour = 0x7F7F7F;
    int32_t m_number3 = 1;  // line width, 1 to 8
    bool m_flag = true;
};
CTextStyle DefaultTextStyle();

class CUserProfile {
public:
    CUserProfile();

    // A new id is made when there is none yet.
    CTextString GetId();
    CTextString GetLanguageFolder();
    static CTextString DefaultLanguageFolder();
    void ResetToDefaults();

    CTextString m_id;
    CTextString m_userName;
    CTextString m_text2, m_text3;
    bool m_flag = true;
    CTextString m_languageFolder;
    CTextStyle m_style;
};

class CListOptions {
public:
    void Reset() { *this = CListOptions(); }
    CTextString GetList1Text() const { return m_list1Text; }
    CTextString GetList2Text() const { return m_list2Text; }
    void SetList1FromText(const CTextString& text) { SetListFromText(text, &m_list1Text, &m_list1); }
    void SetList2FromText(const CTextString& text) { SetListFromText(text, &m_list2Text, &m_list2); }

    int32_t m_mode = 1;
    CTextString m_text;
    std::vector<CTextString> m_list1, m_list2;
    CTextString m_list1Text, m_list2Text;  // as stored

private:
    static void SetListFromText(const CTextString& text, CTextString* raw, std::vector<CTextString>* list);
};

// A list of texts in one value, with bars between them. Empty pieces vanish.
std::vector<CTextString> SplitStringList(const CTextString& text);
CTextString JoinStringList(const std::vector<CTextString>& list);
std::vector<CTextString> ReadStringList(const CTextString& key, const CTextString& valueName);
void WriteStringList(const std::vector<CTextString>& list, const CTextString& key, const CTextString& valueName);

// The folder of a module, with its last backslash.
CTextString GetModuleFolder(HMODULE module);
CTextString GetModuleFolder();
// A short text for the user's language; fellBack tells that the default was taken.
CTextString GetLanguageTag(bool* fellBack);
CTextString GetLogonName();
