/*
 * Finds defaults for the person and the installation, and turns lists into single registry values
 * and back. The language from the environment decides both the typeface and the language folder.
 * CUserProfile fills its id and folder when they are first asked for and then keeps them.
 */
#include "core/UserProfile.h"

#include <algorithm>
#include <clocale>
#include <cstdlib>
#include <random>

#include "libs/support/Settings.h"
#include "core/Options.h"
#include "platform/kernel/Files.h"
#include "platform/kernel/Modules.h"

namespace {

// "de_AT.UTF-8" of the user's settings.
CTextString GetUserLanguage() {
    // LC_ALL overrides the other two, and a variable that is set but empty counts as unset.
    for (const char* const name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* const value = getenv(name); value && *value)
            return value;
    return {};
}

CTextString MakeId() {
    std::random_device source;
    // Of these 128 random bits six give way to fixed ones: the digit 4, and the two top bits of
    // the fourth group, which therefore starts with 8, 9, A or B.
    uint32_t parts[4];
    std::generate_n(parts, 4, std::ref(source));
    // Version 4, as such ids are marked.
    return FormatText("{%08X-%04X-4%03X-%04X-%04X%08X}", parts[0], parts[1] >> 16, parts[1] & 0xFFF,
                      0x8000 | (parts[2] >> 16 & 0x3FFF), parts[2] & 0xFFFF, parts[3]);
}

}  // namespace

CTextStyle::CTextStyle() {
    struct CFace {
        const char* language;
        const char* face;
    };
    // The first match at the start of the language wins, so zh_TW and zh_HK must stand before zh,
    // which takes the rest, such as zh_CN.
    static constexpr CFace kFaces[] = {{"zh_TW", "Noto Sans CJK TC"}, {"zh_HK", "Noto Sans CJK TC"}, {"zh", "Noto Sans CJK SC"},
                                       {"he", "Noto Sans Hebrew"},    {"ja", "Noto Sans CJK JP"},    {"ko", "Noto Sans CJK KR"}};
    m_faceName = "Sans";
    const CTextString language = GetUserLanguage();
    for (const CFace& face : kFaces)
        if (language.Find(face.language) == 0) {
            m_faceName = face.face;
            break;
        }
}

CTextStyle DefaultTextStyle() {
    return {};
}

CTextString GetLogonName() {
    wchar_t name[256] = L"";
    // One less than the buffer, so the last element stays zero and the text always ends.
    DWORD size = 255;
    GetUserNameW(name, &size);
    return name;
}

CUserProfile::CUserProfile() : m_userName(GetLogonName()) {}

CTextString CUserProfile::GetId() {
    // Anything shorter than five characters counts as no id. The new one is only put in m_id;
    // nothing is written to the registry here.
    if (m_id.GetLength() < 5)
        m_id = MakeId();
    return m_id;
}

CTextString CUserProfile::GetLanguageFolder() {
    if (m_languageFolder.IsEmpty())
        m_languageFolder = DefaultLanguageFolder();
    return m_languageFolder;
}

CTextString CUserProfile::DefaultLanguageFolder() {
    bool fellBack;
    return GetModuleFolder() + GetLanguageTag(&fellBack);
}

void CUserProfile::ResetToDefaults() {
    // The id, m_text2, m_text3 and m_flag are left as they are.
    m_userName = GetLogonName();
    m_languageFolder = DefaultLanguageFolder();
    m_style = DefaultTextStyle();
}

void CListOptions::SetListFromText(const CTextString& text, CTextString* raw, std::vector<CTextString>* list) {
    *raw = text;
    *list = SplitStringList(text);
}

std::vector<CTextString> SplitStringList(const CTextString& text) {
    std::vector<CTextString> list;
    SplitText(text, "|", &list);
    return list;
}

CTextString JoinStringList(const std::vector<CTextString>& list) {
    CTextString text;
    // The address tells the first item, which gets no bar before it. Items must not contain a bar
    // themselves: "a|b" would be read back as two.
    for (const CTextString& item : list)
        text.Append((&item == list.data() ? CTextString() : CTextString("|")) + item);
    return text;
}

std::vector<CTextString> ReadStringList(const CTextString& key, const CTextString& valueName) {
    CTextString text;
    ReadRegistryText(HKEY_CURRENT_USER, key, valueName, &text);
    return SplitStringList(text);
}

void WriteStringList(const std::vector<CTextString>& list, const CTextString& key, const CTextString& valueName) {
    WriteRegistryEntry(HKEY_CURRENT_USER, key, valueName, JoinStringList(list));
}

CTextString GetModuleFolder(HMODULE module) {
    std::wstring path(MAX_PATH, L'\0');
    // The call answers the length without the final zero, or 0 on failure, which leaves an empty
    // path.
    path.resize(GetModuleFileNameW(module, path.data(), MAX_PATH));
    // Without a backslash the search gives npos, and npos + 1 wraps to 0, so the folder is empty.
    return path.substr(0, path.find_last_of(L'\\') + 1);
}

CTextString GetModuleFolder() {
    // Looks the module up by the address of a function from this code, which need not lie in the
    // program's own module.
    return GetModuleFolder(GetModuleOfAddress(reinterpret_cast<const void*>(&GetLogonName)));
}

CTextString GetLanguageTag(bool* fellBack) {
    static constexpr const char* kLanguages[] = {"ja", "fr", "zh_TW", "zh_CN", "de", "es", "it", "ru", "ko", "pl", "cs", "pt_BR", "tr"};
    const CTextString language = GetUserLanguage();
    // Compares beginnings: "de_AT.UTF-8" gives "lang-de", while zh_HK or a plain "pt" matches
    // nothing and ends at "lang-en".
    for (const char* const known : kLanguages)
        if (language.Find(known) == 0) {
            *fellBack = false;
            return CTextString("lang-") + known;
        }
    *fellBack = true;
    return "lang-en";
}
