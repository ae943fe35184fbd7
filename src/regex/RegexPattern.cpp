#include "regex/RegexPattern.h"

#include <algorithm>

#include "regex/RegexMatcher.h"
#include "regex/RegexParser.h"
#include "regex/RegexProgram.h"

CRegexSyntaxError::CRegexSyntaxError(const char* what, size_t position)
    : std::logic_error(std::string(what) + " (at character " + std::to_string(position + 1) + ")"),
      m_position(position) {}

CRegexCompiledPattern::CRegexCompiledPattern(const std::wstring& pattern, uint32_t flags)
    : m_program(CompilePattern(pattern, flags)), m_flags(flags) {}

CRegexCompiledPattern::CRegexCompiledPattern(const std::wstring& pattern, const std::wstring& substitution,
                                             uint32_t flags)
    : CRegexCompiledPattern(pattern, flags) {
    SetSubstitution(substitution);
}

CRegexCompiledPattern::CRegexCompiledPattern(CRegexCompiledPattern&&) noexcept = default;
CRegexCompiledPattern& CRegexCompiledPattern::operator=(CRegexCompiledPattern&&) noexcept = default;
CRegexCompiledPattern::~CRegexCompiledPattern() = default;

bool CRegexCompiledPattern::MatchRange(const wchar_t* begin, const wchar_t* end,
                                       CRegexMatchResults& results) const {
    CRegexMatcher matcher(*m_program, begin, end);
    if (!(m_flags & REGEX_ALL_MATCHES)) {
        if (matcher.Search(0, false)) {
            matcher.GetRecords(&results.records);
            return true;
        }
        results.records.assign(m_program->groupCount, {});
        return false;
    }

    results.records.clear();
    size_t start = 0;
    bool refuseEmpty = false;
    while (matcher.Search(start, refuseEmpty)) {
        const RegexGroupRecord whole = matcher.GetWhole();
        if (m_flags & REGEX_EACH_WHOLE_MATCH) {
            results.records.push_back(whole);
        } else if (m_flags & REGEX_EACH_ALL_GROUPS) {
            std::vector<RegexGroupRecord> groups;
            matcher.GetRecords(&groups);
            results.records.insert(results.records.end(), groups.begin(), groups.end());
        } else {
            matcher.GetRecords(&results.records);
        }
        start = whole.second;
        refuseEmpty = whole.first == whole.second;
    }
    return !results.records.empty();
}

size_t CRegexCompiledPattern::SplitText(const wchar_t* begin, const wchar_t* end,
                                        std::vector<std::wstring>& pieces) const {
    pieces.clear();
    CRegexMatcher matcher(*m_program, begin, end);
    const auto length = static_cast<size_t>(end - begin);
    std::vector<RegexGroupRecord> groups;
    size_t start = 0;
    bool refuseEmpty = false;
    while (matcher.Search(start, refuseEmpty)) {
        matcher.GetRecords(&groups);
        const RegexGroupRecord whole = groups[0];
        refuseEmpty = whole.first == whole.second;
        if (refuseEmpty && whole.first == 0)
            continue;
        if (refuseEmpty && start == length)
            break;
        pieces.emplace_back(begin + start, begin + whole.first);
        start = whole.second;
        for (size_t i = 1; i < groups.size(); ++i)
            pieces.emplace_back(begin + groups[i].first, begin + groups[i].second);
    }
    if (start != length)
        pieces.emplace_back(begin + start, end);
    while (!pieces.empty() && pieces.back().empty())
        pieces.pop_back();
    return pieces.size();
}

bool CRegexPattern::Match(const std::wstring& text) {
    const bool matched = MatchText(text, m_results);
    // The text may be gone when a group is asked for.
    auto first = static_cast<uint32_t>(text.size());
    uint32_t second = 0;
    for (const RegexGroupRecord& record : m_results.records)
        if (record.matched) {
            first = std::min(first, record.first);
            second = std::max(second, record.second);
        }
    m_matchedOffset = first;
    m_matched.assign(text, first, second > first ? second - first : 0);
    return matched;
}

std::wstring CRegexPattern::Group(size_t index) const {
    const RegexGroupRecord& record = m_results.records.at(index);
    return record.matched ? m_matched.substr(record.first - m_matchedOffset, record.second - record.first)
                          : std::wstring();
}

void CRegexPattern::Substitute(std::wstring& text) const {
    CRegexMatchResults results;
    SubstituteText(text, results);
}

void CRegexPattern::Split(const std::wstring& text) {
    std::vector<std::wstring> pieces;
    SplitText(text.data(), text.data() + text.size(), pieces);
    std::move(pieces.begin(), pieces.end(), std::back_inserter(m_pieces));
}
