// The text value that is passed around everywhere: by value, between threads, as the key of a map. Wide characters
// inside; the narrow form is UTF-8 and loses nothing.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/kernel/Format.h"
#include "platform/kernel/Types.h"

class CTextString {
public:
    CTextString() = default;
    // length -1: up to the terminator. A null text is the empty one.
    CTextString(const char* text, int length = -1);
    CTextString(const wchar_t* text, int length = -1);
    CTextString(wchar_t character) : m_text(1, character) {}
    CTextString(std::wstring text) : m_text(std::move(text)) {}
    CTextString(const CTextString& other) : m_text(other.m_text) {}
    CTextString(CTextString&& other) noexcept : m_text(std::move(other.m_text)) { other.m_text.clear(); }
    CTextString& operator=(const CTextString& other) { return m_text = other.m_text, m_narrow.clear(), *this; }
    CTextString& operator=(CTextString&& other) noexcept {
        return m_text = std::move(other.m_text), other.m_text.clear(), m_narrow.clear(), *this;
    }
    void Assign(const CTextString& text, int count = -1);

    // Both stay valid while the text lives and is unchanged.
    const wchar_t* GetText() const { return m_text.c_str(); }
    const char* GetNarrowText() const;
    const std::wstring& GetString() const { return m_text; }
    int GetLength() const { return static_cast<int>(m_text.size()); }
    bool IsEmpty() const { return m_text.empty(); }
    wchar_t GetAt(int index) const {
        return index >= 0 && index < GetLength() ? m_text[static_cast<size_t>(index)] : L'\0';
    }

    // Index, or -1. FindReverse gives the last place that begins before start; -1 begins at the end.
    int Find(const CTextString& text, int start = 0) const;
    int FindReverse(const CTextString& text, int start = -1) const;

    CTextString Left(int count) const;  // -1: all of it
    CTextString Mid(int start, int count = -1) const;
    CTextString Concat(const CTextString& other) const { return m_text + other.m_text; }
    void Append(const CTextString& other);

    // Below 0, 0 or above 0. mode 1 ignores letter case.
    int Compare(const CTextString& other, int mode = 0) const;
    int CompareWith(const CTextString& other, int mode = 0) const { return Compare(other, mode); }
    bool IsEqual(const CTextString& other) const { return m_text == other.m_text; }
    bool IsDifferent(const CTextString& other) const { return m_text != other.m_text; }
    bool operator==(const CTextString& other) const { return m_text == other.m_text; }
    bool operator!=(const CTextString& other) const { return m_text != other.m_text; }
    bool operator<(const CTextString& other) const { return m_text < other.m_text; }

    int ToInt() const { return TextToInt(m_text); }
    float ToFloat() const;
    double ToDouble() const;

    void Fold();  // to lower case
    CTextString GetFolded() const;

    bool LoadFromResource(UINT id, HINSTANCE module);

private:
    std::wstring m_text;
    mutable std::string m_narrow;  // made when it is asked for
};

inline CTextString operator+(const CTextString& a, const CTextString& b) { return a.Concat(b); }

// printf's rules; arguments carry their types, and %s takes wide texts.
template <class... Arguments>
void FormatText(CTextString* out, const CTextString& format, const Arguments&... arguments);
template <class... Arguments>
CTextString FormatText(const CTextString& format, const Arguments&... arguments);

// Like the C library's tokenizer: no empty pieces.
void SplitText(const CTextString& text, const CTextString& delimiters, std::vector<CTextString>* out);
// The text, then the number in decimal.
CTextString CombineWithKeyText(const CTextString& text, int number);

namespace detail {
template <class T>
CFormatArgument ToFormatArgument(const T& value) {
    if constexpr (std::is_same_v<T, CTextString>)
        return CFormatArgument(value.GetString());
    else
        return CFormatArgument(value);
}
}  // namespace detail

template <class... Arguments>
CTextString FormatText(const CTextString& format, const Arguments&... arguments) {
    return FormatArguments(format.GetString(), {detail::ToFormatArgument(arguments)...});
}
template <class... Arguments>
void FormatText(CTextString* out, const CTextString& format, const Arguments&... arguments) {
    *out = FormatText(format, arguments...);
}
