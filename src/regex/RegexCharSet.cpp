/*
 * Decides whether a character belongs to a set built from ranges, classes and other sets. A set is
 * filled first and then sealed once: Seal joins the ranges and works out the answers below 256, so
 * that Contains reads those from a bit table and calls ContainsHigh for the rest. The predefined
 * sets are function-local statics, built on first use and kept until the process ends, so pointers
 * to them can be nested in other sets.
 */
#include "regex/RegexCharSet.h"

#include <wctype.h>

#include <algorithm>
#include <clocale>

namespace {

// The process may run in any locale; patterns must not depend on it.
locale_t GetUnicodeLocale() {
    // Made once, on the first call, and kept. Without C.UTF-8 the plain C locale stands in.
    static const locale_t locale = [] {
        const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return unicode ? unicode : newlocale(LC_CTYPE_MASK, "C", nullptr);
    }();
    return locale;
}

CRegexCharSet MakeSet(uint16_t classes, const wchar_t* extra, bool negated) {
    CRegexCharSet set;
    set.AddClass(classes);
    for (; *extra; ++extra)
        set.AddChar(*extra);
    if (negated)
        set.Negate();
    set.Seal(false);
    return set;
}

}  // namespace

bool RegexIsClass(wchar_t c, uint16_t classes) {
    using Test = int (*)(wint_t, locale_t);
    // The order follows the bits of ERegexClass: entry 4, iswdigit_l, answers for 0x010.
    static constexpr Test kTests[REGEX_CLASS_COUNT] = {iswalnum_l, iswalpha_l, iswblank_l, iswcntrl_l,
                                                       iswdigit_l, iswgraph_l, iswlower_l, iswprint_l,
                                                       iswpunct_l, iswspace_l, iswupper_l, iswxdigit_l};
    for (int i = 0; i < REGEX_CLASS_COUNT; ++i)
        if ((classes >> i) & 1 && kTests[i](static_cast<wint_t>(c), GetUnicodeLocale()))
            return true;
    return false;
}

wchar_t RegexToLower(wchar_t c) {
    return static_cast<wchar_t>(towlower_l(static_cast<wint_t>(c), GetUnicodeLocale()));
}

wchar_t RegexToUpper(wchar_t c) {
    return static_cast<wchar_t>(towupper_l(static_cast<wint_t>(c), GetUnicodeLocale()));
}

void CRegexCharSet::Seal(bool ignoreCase) {
    m_ignoreCase = ignoreCase;
    std::sort(m_ranges.begin(), m_ranges.end(),
              [](const CRange& a, const CRange& b) { return a.low < b.low; });
    size_t kept = 0;
    for (const CRange& range : m_ranges) {
        // Ranges that overlap or touch become one: a-f and g-k give a-k. The sum is taken in 64
        // bits, so it cannot overflow at the largest wchar_t.
        if (kept && static_cast<int64_t>(range.low) <= static_cast<int64_t>(m_ranges[kept - 1].high) + 1)
            m_ranges[kept - 1].high = std::max(m_ranges[kept - 1].high, range.high);
        else
            m_ranges[kept++] = range;
    }
    m_ranges.resize(kept);

    // Comes last, since ContainsHigh searches the joined ranges and already applies case and
    // negation.
    for (wchar_t c = 0; c < 256; ++c)
        if (ContainsHigh(c))
            m_low[c >> 6] |= uint64_t{1} << (c & 63);
}

bool CRegexCharSet::Describes(wchar_t c) const {
    // After joining, the upper ends rise as well, which the binary search needs. With a-f and k-m,
    // h lands on k-m and fails on its low end.
    const auto range = std::partition_point(m_ranges.begin(), m_ranges.end(),
                                            [c](const CRange& candidate) { return candidate.high < c; });
    return (range != m_ranges.end() && range->low <= c) || (m_classes && RegexIsClass(c, m_classes));
}

bool CRegexCharSet::ContainsHigh(wchar_t c) const {
    bool found = Describes(c);
    // Both forms are tried because a range may hold just one: A-Z takes q through Q.
    if (!found && m_ignoreCase)
        found = Describes(RegexToUpper(c)) || Describes(RegexToLower(c));
    for (size_t i = 0; !found && i < m_negatedClasses.size(); ++i)
        found = !RegexIsClass(c, m_negatedClasses[i]);
    for (size_t i = 0; !found && i < m_nested.size(); ++i)
        found = m_nested[i]->Contains(c);
    return found != m_negated;
}

bool CRegexCharSet::MayHaveHigh() const {
    // Of the classes, digits and hexadecimal digits have no member beyond ASCII.
    constexpr uint16_t kLowOnly = REGEX_CLASS_DIGIT | REGEX_CLASS_XDIGIT;
    // Errs towards true: a negated or nested set is not looked into.
    return m_negated || m_ignoreCase || (m_classes & ~kLowOnly) || !m_negatedClasses.empty() ||
           !m_nested.empty() || (!m_ranges.empty() && m_ranges.back().high > 255);
}

const CRegexCharSet& CRegexCharSet::Digit() {
    static const CRegexCharSet set = MakeSet(REGEX_CLASS_DIGIT, L"", false);
    return set;
}
const CRegexCharSet& CRegexCharSet::NotDigit() {
    static const CRegexCharSet set = MakeSet(REGEX_CLASS_DIGIT, L"", true);
    return set;
}
const CRegexCharSet& CRegexCharSet::Space() {
    static const CRegexCharSet set = MakeSet(REGEX_CLASS_SPACE, L"", false);
    return set;
}
const CRegexCharSet& CRegexCharSet::NotSpace() {
    static const CRegexCharSet set = MakeSet(REGEX_CLASS_SPACE, L"", true);
    return set;
}
const CRegexCharSet& CRegexCharSet::Word() {
    static const CRegexCharSet set = MakeSet(REGEX_CLASS_ALPHA | REGEX_CLASS_DIGIT, L"_", false);
    return set;
}
const CRegexCharSet& CRegexCharSet::NotWord() {
    static const CRegexCharSet set = MakeSet(REGEX_CLASS_ALPHA | REGEX_CLASS_DIGIT, L"_", true);
    return set;
}
