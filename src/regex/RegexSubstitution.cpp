// The substitution of a pattern: its text is cut into pieces once, and put together for each match.

#include <algorithm>

#include "regex/RegexCharSet.h"
#include "regex/RegexMatcher.h"
#include "regex/RegexPattern.h"
#include "regex/RegexProgram.h"

namespace {

constexpr int kAfterMatch = -1;
constexpr int kBeforeMatch = -2;

// Replaces the C escapes by their characters. Four backslashes become two, so that one remains in the end.
void NormaliseSubstitution(std::wstring& text) {
    static constexpr wchar_t kLetters[] = L"aefnrtv";
    static constexpr wchar_t kCharacters[] = {7, 0x1B, 0x0C, 0x0A, 0x0D, 9, 0x0B};
    for (size_t at = text.find(L'\\'); at != std::wstring::npos && at + 1 < text.size();
         at = text.find(L'\\', at)) {
        const wchar_t c = text[at + 1];
        const wchar_t* const letter = std::find(kLetters, kLetters + 7, c);
        if (letter != kLetters + 7) {
            text.replace(at, 2, 1, kCharacters[letter - kLetters]);
            at += 1;
        } else if ((c >= L'0' && c <= L'7') || c == L'x' || c == L'c') {
            at += 1;
        } else {
            if (c == L'\\' && text.compare(at + 2, 2, L"\\\\") == 0)
                text.erase(at, 2);
            at += 2;
        }
    }
}

// Puts the pieces of one substitution together, with the changes of case that stand between them.
class CSubstitutionWriter {
public:
    explicit CSubstitutionWriter(std::wstring& out) : m_out(out) {}

    void Operate(wchar_t letter) {
        switch (letter) {
            case L'U':
            case L'L':
                m_all = letter;
                break;
            case L'E':
                m_all = 0;
                break;
            default:
                m_next = letter;
        }
    }
    void Write(const wchar_t* begin, const wchar_t* end) {
        const size_t start = m_out.size();
        m_out.append(begin, end);
        if (m_all)
            std::transform(m_out.begin() + static_cast<ptrdiff_t>(start), m_out.end(),
                           m_out.begin() + static_cast<ptrdiff_t>(start),
                           m_all == L'U' ? RegexToUpper : RegexToLower);
        // Behind an empty piece there is nothing of ours to change.
        if (m_next && m_out.size() > start)
            m_out[start] = m_next == L'u' ? RegexToUpper(m_out[start]) : RegexToLower(m_out[start]);
        m_next = 0;
    }

private:
    std::wstring& m_out;
    wchar_t m_all = 0, m_next = 0;
};

}  // namespace

void CRegexCompiledPattern::SetSubstitution(const std::wstring& substitution) {
    std::wstring text = substitution;
    if (m_flags & REGEX_C_ESCAPES)
        NormaliseSubstitution(text);
    ParseSubstitution(std::move(text));
}

void CRegexCompiledPattern::ParseSubstitution(std::wstring text) {
    std::vector<RegexSubstPiece> pieces;
    size_t literal = 0;  // where the pending run of plain characters begins
    size_t at = 0;
    const auto flush = [&](size_t end) {
        if (end > literal)
            pieces.push_back({RegexSubstPiece::Literal, static_cast<int>(literal), end - literal});
    };
    while (at < text.size()) {
        const size_t start = at;
        const wchar_t c = text[at++];
        if (c != L'$' && c != L'\\')
            continue;
        if (c == L'\\') {
            if (at == text.size())
                throw CRegexSyntaxError("Nothing behind the backslash", start);
            const wchar_t letter = text[at++];
            flush(start);
            literal = at;
            if (letter == L'Q') {
                const size_t close = text.find(L"\\E", at);
                flush(std::min(close, text.size()));
                at = close == std::wstring::npos ? text.size() : close + 2;
                literal = at;
                if (close != std::wstring::npos)
                    pieces.push_back({RegexSubstPiece::CaseOperation, L'E', 0});
            } else if (std::wstring_view(L"ELUlu").find(letter) != std::wstring_view::npos) {
                pieces.push_back({RegexSubstPiece::CaseOperation, letter, 0});
            } else {
                literal = at - 1;
            }
            continue;
        }
        int group = 0;
        const wchar_t next = at < text.size() ? text[at] : 0;
        if (next == L'&' || next == L'\'' || next == L'`') {
            group = next == L'&' ? 0 : next == L'\'' ? kAfterMatch : kBeforeMatch;
            ++at;
        } else {
            // Digits that lead beyond the last group are plain text.
            const int last = static_cast<int>(m_program->groupCount) - 1;
            while (at < text.size() && text[at] >= L'0' && text[at] <= L'9' &&
                   group * 10 + (text[at] - L'0') <= last)
                group = group * 10 + (text[at++] - L'0');
            if (group == 0)
                throw CRegexSyntaxError("No such group", start);
        }
        flush(start);
        literal = at;
        pieces.push_back({RegexSubstPiece::Group, group, 0});
    }
    flush(text.size());
    m_substitution = std::move(text);
    m_pieces = std::move(pieces);
}

size_t CRegexCompiledPattern::SubstituteText(std::wstring& text, CRegexMatchResults& results) const {
    const wchar_t* const begin = text.data();
    const wchar_t* const end = begin + text.size();
    CRegexMatcher matcher(*m_program, begin, end);
    std::wstring out;
    std::vector<RegexGroupRecord> groups;
    results.records.clear();
    size_t count = 0, start = 0;
    bool refuseEmpty = false;
    while (matcher.Search(start, refuseEmpty)) {
        ++count;
        matcher.GetRecords(&groups);
        const RegexGroupRecord whole = groups[0];
        out.append(begin + start, begin + whole.first);
        CSubstitutionWriter writer(out);
        for (const RegexSubstPiece& piece : m_pieces) {
            if (piece.kind == RegexSubstPiece::CaseOperation) {
                writer.Operate(static_cast<wchar_t>(piece.value));
            } else if (piece.kind == RegexSubstPiece::Literal) {
                const wchar_t* const literal = m_substitution.data() + piece.value;
                writer.Write(literal, literal + piece.length);
            } else if (piece.value == kBeforeMatch) {
                writer.Write(begin, begin + whole.first);
            } else if (piece.value == kAfterMatch) {
                writer.Write(begin + whole.second, end);
            } else {
                const RegexGroupRecord& group = groups[static_cast<size_t>(piece.value)];
                writer.Write(begin + group.first, begin + group.second);
            }
        }
        start = whole.second;
        refuseEmpty = whole.first == whole.second;

        if (!(m_flags & REGEX_DISCARD_GROUPS)) {
            if ((m_flags & REGEX_ALL_MATCHES) && (m_flags & REGEX_EACH_WHOLE_MATCH))
                results.records.push_back(whole);
            else if ((m_flags & REGEX_ALL_MATCHES) && (m_flags & REGEX_EACH_ALL_GROUPS))
                results.records.insert(results.records.end(), groups.begin(), groups.end());
            else
                results.records = groups;
        }
        if (!(m_flags & REGEX_ALL_MATCHES))
            break;
    }
    if (count) {
        out.append(begin + start, end);
        text = std::move(out);
    }
    return count;
}
