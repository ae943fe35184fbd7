#include "platform/kernel/Format.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <cmath>

#include "platform/kernel/Utf8.h"

namespace {

struct CField {
    bool left = false, zero = false, plus = false, blank = false, alternate = false;
    int width = 0, precision = -1;
    wchar_t conversion = 0;
};

void Pad(const CField& field, std::wstring text, std::wstring* out, bool number) {
    const auto width = static_cast<size_t>(std::clamp(field.width, 0, 4096));
    const size_t missing = text.size() < width ? width - text.size() : 0;
    if (field.left) {
        *out += text + std::wstring(missing, L' ');
    } else if (field.zero && number) {
        const size_t sign = !text.empty() && (text[0] == L'-' || text[0] == L'+' || text[0] == L' ') ? 1 : 0;
        *out += text.substr(0, sign) + std::wstring(missing, L'0') + text.substr(sign);
    } else {
        *out += std::wstring(missing, L' ') + text;
    }
}

std::wstring Sign(const CField& field, bool negative) {
    return negative ? L"-" : field.plus ? L"+" : field.blank ? L" " : L"";
}

std::wstring FormatInteger(const CField& field, int64_t value, size_t bytes) {
    const bool isSigned = field.conversion == L'd' || field.conversion == L'i';
    const uint64_t mask = bytes >= 8 ? ~uint64_t{0} : (uint64_t{1} << (bytes * 8)) - 1;
    const bool negative = isSigned && value < 0;
    const uint64_t magnitude = negative ? ~static_cast<uint64_t>(value) + 1 : static_cast<uint64_t>(value) & mask;
    const int base = field.conversion == L'x' || field.conversion == L'X' || field.conversion == L'p' ? 16
                     : field.conversion == L'o'                                                       ? 8
                                                                                                      : 10;
    char digits[72];
    const auto end = std::to_chars(digits, digits + sizeof(digits), magnitude, base).ptr;
    std::wstring text(digits, end);
    if (field.conversion == L'X')
        std::transform(text.begin(), text.end(), text.begin(), [](wchar_t c) { return c >= L'a' ? c - 32 : c; });
    if (field.precision > static_cast<int>(text.size()))
        text.insert(0, static_cast<size_t>(std::min(field.precision, 4096)) - text.size(), L'0');
    if (field.alternate && base == 16 && magnitude)
        text.insert(0, field.conversion == L'X' ? L"0X" : L"0x");
    return Sign(field, negative) + text;
}

std::wstring FormatReal(const CField& field, double value) {
    const wchar_t lower = field.conversion | 0x20;
    const auto kind = lower == L'f'   ? std::chars_format::fixed
                      : lower == L'e' ? std::chars_format::scientific
                                      : std::chars_format::general;
    std::string buffer(512, 0);
    const int precision = std::min(field.precision < 0 ? 6 : field.precision, 100);
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), std::fabs(value), kind, precision).ptr;
    std::wstring text(buffer.data(), end);
    if (field.conversion < L'a')
        std::transform(text.begin(), text.end(), text.begin(), [](wchar_t c) { return c >= L'a' && c <= L'z' ? c - 32 : c; });
    return Sign(field, std::signbit(value)) + text;
}

template <class Text>
bool ParseNumber(Text text, double* value, size_t* length) {
    size_t at = 0;
    const auto is = [&](size_t i, auto test) { return i < text.size() && test(text[i]); };
    const auto isDigit = [](auto c) { return c >= '0' && c <= '9'; };
    const auto isBlank = [](auto c) { return c == ' ' || (c >= 9 && c <= 13); };
    *value = 0;
    if (length)
        *length = 0;
    while (is(at, isBlank))
        ++at;
    std::string number;
    const auto take = [&] { number += static_cast<char>(text[at++]); };
    if (is(at, [](auto c) { return c == '-' || c == '+'; })) {
        if (text[at] == '-')
            number = "-";
        ++at;
    }
    size_t digits = 0;
    for (; is(at, isDigit); ++digits)
        take();
    if (is(at, [](auto c) { return c == '.'; }) && (digits || is(at + 1, isDigit)))
        for (take(); is(at, isDigit); ++digits)
            take();
    if (!digits)
        return false;
    size_t exponent = at;
    if (is(exponent, [](auto c) { return c == 'e' || c == 'E'; })) {
        ++exponent;
        if (is(exponent, [](auto c) { return c == '-' || c == '+'; }))
            ++exponent;
        if (is(exponent, isDigit)) {
            number += 'e';
            for (++at; at < exponent; ++at)
                if (text[at] == '-')
                    number += '-';
            while (is(at, isDigit))
                take();
        }
    }
    const auto result = std::from_chars(number.data(), number.data() + number.size(), *value);
    if (result.ec == std::errc::result_out_of_range)
        *value = number.find("e-") != std::string::npos ? 0 : number[0] == '-' ? -HUGE_VAL : HUGE_VAL;
    if (length)
        *length = at;
    return true;
}

template <class Real>
std::string ShortestText(Real value) {
    char text[64];
    return std::string(text, std::to_chars(text, text + sizeof(text), value).ptr);
}

}  // namespace

CFormatArgument::CFormatArgument(const char* text) : m_kind(Text), m_text(text ? FromUtf8(text) : L"(null)") {}

std::wstring FormatArguments(std::wstring_view format, const std::vector<CFormatArgument>& arguments) {
    std::wstring out;
    size_t next = 0;
    const auto takeArgument = [&]() -> const CFormatArgument* {
        return next < arguments.size() ? &arguments[next++] : nullptr;
    };
    const auto takeNumber = [&](size_t* at) {
        int value = 0;
        if (*at < format.size() && format[*at] == L'*') {
            ++*at;
            const CFormatArgument* const argument = takeArgument();
            return argument ? static_cast<int>(argument->m_integer) : 0;
        }
        for (; *at < format.size() && format[*at] >= L'0' && format[*at] <= L'9'; ++*at)
            value = std::min(value * 10 + static_cast<int>(format[*at] - L'0'), 100000);
        return value;
    };
    for (size_t at = 0; at < format.size(); ++at) {
        if (format[at] != L'%') {
            out += format[at];
            continue;
        }
        CField field;
        for (++at; at < format.size(); ++at) {
            const wchar_t c = format[at];
            if (c == L'-') field.left = true;
            else if (c == L'0') field.zero = true;
            else if (c == L'+') field.plus = true;
            else if (c == L' ') field.blank = true;
            else if (c == L'#') field.alternate = true;
            else break;
        }
        field.width = takeNumber(&at);
        if (field.width < 0)
            field.left = true, field.width = -field.width;
        if (at < format.size() && format[at] == L'.') {
            ++at;
            field.precision = takeNumber(&at);
        }
        // Sizes say nothing new: the arguments know their own.
        while (at < format.size() && std::wstring_view(L"hlLqjzt").find(format[at]) != std::wstring_view::npos)
            ++at;
        if (format.substr(std::min(at, format.size()), 3) == L"I64" || format.substr(std::min(at, format.size()), 3) == L"I32")
            at += 3;
        if (at >= format.size())
            break;
        field.conversion = format[at];
        if (field.conversion == L'%') {
            out += L'%';
            continue;
        }
        if (field.conversion == L'n')
            continue;
        const CFormatArgument* const argument = takeArgument();
        if (!argument)
            continue;
        using Kind = CFormatArgument::EKind;
        switch (field.conversion) {
            case L'd': case L'i': case L'u': case L'x': case L'X': case L'o': case L'p':
                if (argument->m_kind == Kind::Integer || argument->m_kind == Kind::Character)
                    Pad(field, FormatInteger(field, argument->m_integer, argument->m_bytes), &out, true);
                else if (argument->m_kind == Kind::Real)
                    Pad(field, FormatInteger(field, static_cast<int64_t>(argument->m_real), 8), &out, true);
                break;
            case L'f': case L'F': case L'e': case L'E': case L'g': case L'G':
                if (argument->m_kind != Kind::Text)
                    Pad(field, FormatReal(field, argument->m_kind == Kind::Real ? argument->m_real
                                                                               : static_cast<double>(argument->m_integer)),
                        &out, true);
                break;
            case L'c': case L'C':
                Pad(field, std::wstring(1, static_cast<wchar_t>(argument->m_integer)), &out, false);
                break;
            case L's': case L'S': {
                std::wstring text = argument->m_kind == Kind::Text        ? argument->m_text
                                    : argument->m_kind == Kind::Character ? std::wstring(1, static_cast<wchar_t>(argument->m_integer))
                                    : argument->m_kind == Kind::Integer   ? std::to_wstring(argument->m_integer)
                                                                          : FromUtf8(NumberToText(argument->m_real));
                if (field.precision >= 0 && text.size() > static_cast<size_t>(field.precision))
                    text.resize(static_cast<size_t>(field.precision));
                Pad(field, text, &out, false);
                break;
            }
            default: break;
        }
    }
    return out;
}

std::string NumberToText(double value) {
    return ShortestText(value);
}

std::string NumberToText(float value) {
    return ShortestText(value);
}

bool TextToNumber(std::string_view text, double* value, size_t* length) {
    return ParseNumber(text, value, length);
}

bool TextToNumber(std::wstring_view text, double* value, size_t* length) {
    return ParseNumber(text, value, length);
}

int TextToInt(std::wstring_view text) {
    size_t at = 0;
    while (at < text.size() && (text[at] == L' ' || (text[at] >= 9 && text[at] <= 13)))
        ++at;
    const bool negative = at < text.size() && text[at] == L'-';
    if (at < text.size() && (text[at] == L'-' || text[at] == L'+'))
        ++at;
    int64_t value = 0;
    for (; at < text.size() && text[at] >= L'0' && text[at] <= L'9'; ++at)
        value = std::min<int64_t>(value * 10 + (text[at] - L'0'), int64_t{INT_MAX} + 1);
    value = negative ? -value : value;
    return static_cast<int>(std::clamp<int64_t>(value, INT_MIN, INT_MAX));
}
