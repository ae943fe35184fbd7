/*
 * Implements the text value on a wide string, with a UTF-8 copy that is made on demand. Functions
 * here that change the wide string also clear the copy, because an empty copy beside a text that
 * is not empty is the sign that it has to be made.
 */
#include "libs/foundation/TextString.h"

#include <cwctype>
#include <algorithm>

#include "platform/kernel/Resources.h"
#include "platform/kernel/Utf8.h"

namespace {
wchar_t FoldCharacter(wchar_t c) {
    return static_cast<wchar_t>(towlower(static_cast<wint_t>(c)));
}
}  // namespace

CTextString::CTextString(const char* text, int length) {
    if (text)
        m_text = FromUtf8(length < 0 ? std::string_view(text) : std::string_view(text, static_cast<size_t>(length)));
}

CTextString::CTextString(const wchar_t* text, int length) {
    if (text)
        length < 0 ? m_text.assign(text) : m_text.assign(text, static_cast<size_t>(length));
}

void CTextString::Assign(const CTextString& text, int count) {
    *this = text.Left(count);
}

const char* CTextString::GetNarrowText() const {
    if (m_narrow.empty() && !m_text.empty())
        m_narrow = ToUtf8(m_text);
    return m_narrow.c_str();
}

int CTextString::Find(const CTextString& text, int start) const {
    // A negative start counts as 0. A start beyond the end finds nothing, not even an empty text.
    const size_t at = m_text.find(text.m_text, static_cast<size_t>(std::max(start, 0)));
    return at == std::wstring::npos ? -1 : static_cast<int>(at);
}

int CTextString::FindReverse(const CTextString& text, int start) const {
    if (start == 0)
        return -1;
    // rfind takes the last place where a match may begin, hence start - 1: in "abab", "ab" is
    // found at 2 for start 3, but at 0 for start 2. Start 0 has left already, since 0 - 1 would
    // wrap round to npos and search the whole text.
    const size_t at = m_text.rfind(text.m_text, start < 0 ? std::wstring::npos : static_cast<size_t>(start) - 1);
    return at == std::wstring::npos ? -1 : static_cast<int>(at);
}

CTextString CTextString::Left(int count) const {
    return count < 0 ? m_text : m_text.substr(0, static_cast<size_t>(count));
}

CTextString CTextString::Mid(int start, int count) const {
    const size_t from = static_cast<size_t>(std::max(start, 0));
    // substr throws for a start beyond the end; here that gives an empty text.
    if (from >= m_text.size())
        return {};
    return m_text.substr(from, count < 0 ? std::wstring::npos : static_cast<size_t>(count));
}

void CTextString::Append(const CTextString& other) {
    m_text += other.m_text;
    m_narrow.clear();
}

int CTextString::Compare(const CTextString& other, int mode) const {
    // Any mode but 0 compares lower-case copies, which are made anew in each call.
    return mode == 0 ? m_text.compare(other.m_text) : GetFolded().m_text.compare(other.GetFolded().m_text);
}

float CTextString::ToFloat() const {
    return static_cast<float>(ToDouble());
}

double CTextString::ToDouble() const {
    double value;
    TextToNumber(m_text, &value);
    return value;
}

void CTextString::Fold() {
    std::transform(m_text.begin(), m_text.end(), m_text.begin(), FoldCharacter);
    m_narrow.clear();
}

CTextString CTextString::GetFolded() const {
    CTextString folded = *this;
    folded.Fold();
    return folded;
}

bool CTextString::LoadFromResource(UINT id, HINSTANCE module) {
    *this = LoadStringResource(module, id);
    // The former text is gone in either case; false only says that the new one is empty.
    return !IsEmpty();
}

void SplitText(const CTextString& text, const CTextString& delimiters, std::vector<CTextString>* out) {
    const std::wstring& all = text.GetString();
    // Each character of delimiters separates on its own: with ", " the text "a, b" gives "a" and
    // "b". The pieces go behind what out already holds.
    for (size_t at = all.find_first_not_of(delimiters.GetString()); at != std::wstring::npos;) {
        const size_t end = all.find_first_of(delimiters.GetString(), at);
        out->push_back(all.substr(at, end == std::wstring::npos ? end : end - at));
        at = end == std::wstring::npos ? end : all.find_first_not_of(delimiters.GetString(), end);
    }
}

CTextString CombineWithKeyText(const CTextString& text, int number) {
    return text.GetString() + std::to_wstring(number);
}
