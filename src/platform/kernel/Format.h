// Texts from numbers and numbers from texts, the same in every locale, and a formatter that cannot read what was not
// given to it: arguments come by value with their types.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

class CFormatArgument {
public:
    template <class T, std::enable_if_t<std::is_integral_v<T> || std::is_enum_v<T>, int> = 0>
    CFormatArgument(T value)
        : m_kind(std::is_same_v<T, wchar_t> || std::is_same_v<T, char> ? Character : Integer),
          m_integer(static_cast<int64_t>(value)),
          m_bytes(sizeof(T)) {}
    CFormatArgument(double value) : m_kind(Real), m_real(value) {}
    CFormatArgument(float value) : m_kind(Real), m_real(static_cast<double>(value)) {}
    CFormatArgument(const wchar_t* text) : m_kind(Text), m_text(text ? text : L"(null)") {}
    CFormatArgument(const std::wstring& text) : m_kind(Text), m_text(text) {}
    CFormatArgument(const char* text);  // UTF-8
    CFormatArgument(const std::string& text) : CFormatArgument(text.c_str()) {}

private:
    friend std::wstring FormatArguments(std::wstring_view, const std::vector<CFormatArgument>&);
    enum EKind { Integer, Character, Real, Text };
    EKind m_kind;
    int64_t m_integer = 0;
    size_t m_bytes = 8;
    double m_real = 0;
    std::wstring m_text;
};

// Follows printf. What is missing prints nothing, and %n is refused.
std::wstring FormatArguments(std::wstring_view format, const std::vector<CFormatArgument>& arguments);

template <class... Arguments>
std::wstring FormatWide(std::wstring_view format, const Arguments&... arguments) {
    return FormatArguments(format, {CFormatArgument(arguments)...});
}

// Enough digits to come back equal: 9 for a float, 17 for a double, and no more than needed.
std::string NumberToText(double value);
std::string NumberToText(float value);
// The longest start of the text that is a number, after blanks. False, and 0, when there is none; "inf", "nan" and
// hexadecimal are none.
bool TextToNumber(std::string_view text, double* value, size_t* length = nullptr);
bool TextToNumber(std::wstring_view text, double* value, size_t* length = nullptr);
// Blanks, a sign, digits; 0 when there are none. Stays within the range of int.
int TextToInt(std::wstring_view text);
