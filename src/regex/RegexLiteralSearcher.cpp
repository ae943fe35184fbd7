/*
 * Looks at the character under the literal's last place and, on a mismatch, moves on by the
 * distance the table holds for its low byte.
 */
#include "regex/RegexLiteralSearcher.h"

#include <algorithm>

CRegexLiteralSearcher::CRegexLiteralSearcher(const std::wstring& literal, const std::wstring& folded)
    : m_literal(literal, 0, kMostUsed), m_folded(folded, 0, kMostUsed) {
    const size_t last = m_literal.size() - 1;
    m_skip.fill(static_cast<uint8_t>(m_literal.size()));
    for (size_t i = 0; i < last; ++i) {
        const auto shift = static_cast<uint8_t>(last - i);
        // Later places overwrite earlier ones with shorter steps: for abcab, a ends at 1, b at 3,
        // c at 2. The last character is left out, as its step would be 0.
        m_skip[m_literal[i] & 0xFF] = shift;
        if (!m_folded.empty()) {
            uint8_t& other = m_skip[m_folded[i] & 0xFF];
            other = std::min(other, shift);
        }
    }
}

const wchar_t* CRegexLiteralSearcher::Find(const wchar_t* begin, const wchar_t* end) const {
    const size_t length = m_literal.size();
    const size_t last = length - 1;
    if (static_cast<size_t>(end - begin) < length)
        return end;
    // One past the last start that fits: 10 characters and a literal of 4 give 7.
    const wchar_t* const finish = end - last;
    const wchar_t lastChar = m_literal[last];
    if (m_folded.empty()) {
        for (const wchar_t* at = begin; at < finish;) {
            const wchar_t c = at[last];
            if (c == lastChar && std::equal(m_literal.begin(), m_literal.end() - 1, at))
                return at;
            at += m_skip[c & 0xFF];
        }
        return end;
    }
    for (const wchar_t* at = begin; at < finish;) {
        size_t i = last;
        while (at[i] == m_literal[i] || at[i] == m_folded[i]) {
            if (i == 0)
                return at;
            --i;
        }
        at += m_skip[at[last] & 0xFF];
    }
    return end;
}
