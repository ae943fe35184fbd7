// A set of characters: what stands between brackets in a pattern, and the predefined sets behind \d, \s and
// \w.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

// Classes of characters, as bits. Classification and case follow Unicode, whatever the locale of the process.
enum ERegexClass : uint16_t {
    REGEX_CLASS_ALNUM = 0x001,
    REGEX_CLASS_ALPHA = 0x002,
    REGEX_CLASS_BLANK = 0x004,
    REGEX_CLASS_CNTRL = 0x008,
    REGEX_CLASS_DIGIT = 0x010,
    REGEX_CLASS_GRAPH = 0x020,
    REGEX_CLASS_LOWER = 0x040,
    REGEX_CLASS_PRINT = 0x080,
    REGEX_CLASS_PUNCT = 0x100,
    REGEX_CLASS_SPACE = 0x200,
    REGEX_CLASS_UPPER = 0x400,
    REGEX_CLASS_XDIGIT = 0x800,
};
constexpr int REGEX_CLASS_COUNT = 12;

// True when the character has one of the classes.
bool RegexIsClass(wchar_t c, uint16_t classes);
wchar_t RegexToLower(wchar_t c);
wchar_t RegexToUpper(wchar_t c);

class CRegexCharSet {
public:
    void Negate() { m_negated = true; }
    void AddChar(wchar_t c) { AddRange(c, c); }
    // low must not be above high.
    void AddRange(wchar_t low, wchar_t high) { m_ranges.push_back({low, high}); }
    void AddClass(uint16_t classes) { m_classes |= classes; }
    void AddNegatedClass(uint16_t classes) { m_negatedClasses.push_back(classes); }
    // The other set lives as long as this one: one of the predefined ones.
    void AddSet(const CRegexCharSet* other) { m_nested.push_back(other); }
    // Once, when the set is complete. A set without regard to case holds both forms of each letter.
    void Seal(bool ignoreCase);

    bool Contains(wchar_t c) const {
        const auto code = static_cast<uint32_t>(c);
        return code < 256 ? (m_low[code >> 6] >> (code & 63)) & 1 : ContainsHigh(c);
    }
    // The answers for the characters below 256.
    const std::array<uint64_t, 4>& GetLowBits() const { return m_low; }
    // False when the set certainly has no character above 255.
    bool MayHaveHigh() const;

    static const CRegexCharSet& Digit();
    static const CRegexCharSet& NotDigit();
    static const CRegexCharSet& Space();
    static const CRegexCharSet& NotSpace();
    static const CRegexCharSet& Word();
    static const CRegexCharSet& NotWord();

private:
    struct CRange {
        wchar_t low, high;
    };
    bool Describes(wchar_t c) const;
    bool ContainsHigh(wchar_t c) const;

    bool m_negated = false;
    bool m_ignoreCase = false;
    uint16_t m_classes = 0;
    std::array<uint64_t, 4> m_low{};
    std::vector<CRange> m_ranges;  // sorted and joined once sealed
    std::vector<uint16_t> m_negatedClasses;
    std::vector<const CRegexCharSet*> m_nested;
};
