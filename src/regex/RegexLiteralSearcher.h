// Finds the next place where a fixed text stands, in steps as long as the text allows (Horspool's method).
#pragma once

#include <array>
#include <cstdint>
#include <string>

class CRegexLiteralSearcher {
public:
    // folded: the other case form of each character, or empty when case counts. At least two characters.
    CRegexLiteralSearcher(const std::wstring& literal, const std::wstring& folded);

    // The first place in [begin, end), or end.
    const wchar_t* Find(const wchar_t* begin, const wchar_t* end) const;

private:
    // Only so many characters take part, so that a step fits a byte; the match itself looks at the rest.
    static constexpr size_t kMostUsed = 255;

    std::wstring m_literal, m_folded;
    std::array<uint8_t, 256> m_skip;  // by the low byte of the character under the literal's end
};
