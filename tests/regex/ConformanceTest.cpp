// Rows of patterns and what they match, and the same questions put to an engine that others trust.

#include <gtest/gtest.h>
// Has to stand before the include, which maps the plain pcre2 names to functions of this width.
// The patterns are passed by a cast from wchar_t, so wchar_t must have 32 bits, too.
#define PCRE2_CODE_UNIT_WIDTH 32
#include <pcre2.h>

#include <fstream>
#include <random>
#include <sstream>

#include "regex/RegexPattern.h"

namespace {

// The tables hold little beyond ASCII.
std::wstring Utf8ToWide(const std::string& text) {
    std::wstring out;
    for (size_t i = 0; i < text.size(); ++i) {
        const auto byte = static_cast<unsigned char>(text[i]);
        out +=
            byte < 0x80
                ? static_cast<wchar_t>(byte)
                : static_cast<wchar_t>((byte & 0x1F) << 6 | (static_cast<unsigned char>(text[++i]) & 0x3F));
    }
    return out;
}
// Narrows each character to one byte, which is UTF-8 as long as the text is ASCII. The spans and
// the random patterns are.
std::string WideToUtf8(const std::wstring& text) {
    return std::string(text.begin(), text.end());
}

// Knows \x with two hex digits and \n; a backslash before anything else gives a tab. A backslash
// itself is therefore written \x5C in the table.
std::wstring Unescape(const std::wstring& text) {
    std::wstring out;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != L'\\') {
            out += text[i];
        } else if (text[++i] == L'x') {
            out += static_cast<wchar_t>(std::stoi(text.substr(i + 1, 2), nullptr, 16));
            // From the x to the second digit; the loop then steps past it.
            i += 2;
        } else {
            out += text[i] == L'n' ? L'\n' : L'\t';
        }
    }
    return out;
}

// Writes "0-3 0-1 u" for a match from 0 to 3, a group from 0 to 1 and a group that took no part.
// AnswerOfPcre writes the same form, so answers are compared as strings.
std::string Spans(const CRegexMatchResults& results) {
    std::string out;
    for (const RegexGroupRecord& record : results.records)
        out += (out.empty() ? "" : " ") +
               (record.matched ? std::to_string(record.first) + "-" + std::to_string(record.second) : "u");
    return out;
}

// Gives the spans, "no" or "error". Exceptions of other types pass through and fail the test.
std::string Answer(const std::wstring& pattern, uint32_t flags, const std::wstring& text) {
    try {
        const CRegexCompiledPattern compiled(pattern, flags);
        CRegexMatchResults results;
        return compiled.MatchText(text, results) ? Spans(results) : "no";
    } catch (const CRegexSyntaxError&) {
        return "error";
    }
}

}  // namespace

TEST(Regex, AnswersEveryRowOfTheTable) {
    std::ifstream file(VIEWER_SOURCE_DIR "/tests/regex/patterns.txt");
    int rows = 0;
    for (std::string line; std::getline(file, line);) {
        // The blank belongs to the mark, so a pattern may begin with # if another character
        // follows.
        if (line.rfind("# ", 0) == 0)
            continue;
        std::vector<std::wstring> cells;
        std::wstringstream cut(Utf8ToWide(line));
        // A last cell that is empty would not be read at all, so the answer must never be empty.
        // An empty text in the third cell is fine.
        for (std::wstring cell; std::getline(cut, cell, L'\t');)
            cells.push_back(cell);
        ASSERT_EQ(cells.size(), 4u) << line;
        uint32_t flags = 0;
        // One letter for each flag, in any order. Unknown characters add nothing.
        for (const wchar_t c : cells[1])
            flags |= c == L'i'   ? REGEX_IGNORE_CASE
                     : c == L'm' ? REGEX_LINE_ANCHORS
                     : c == L's' ? REGEX_DOT_ALL
                     : c == L'x' ? REGEX_FREE_SPACING
                     : c == L'C' ? REGEX_C_ESCAPES
                     : c == L'b' ? REGEX_SCAN_BACKWARD
                     : c == L'g' ? REGEX_ALL_MATCHES | REGEX_EACH_WHOLE_MATCH
                                 : 0;
        std::string expected = WideToUtf8(cells[3]);
        EXPECT_EQ(Answer(cells[0], flags, Unescape(cells[2])), expected) << line;
        ++rows;
    }
    // Fails when the table was not found, where the loop above would have checked nothing.
    EXPECT_GT(rows, 100);
}

namespace {

// Patterns at random, over everything that both engines read alike.
class CPatternMaker {
public:
    explicit CPatternMaker(unsigned seed) : m_random(seed) {}

    // A number from 0 to count - 1.
    int Any(int count) { return static_cast<int>(m_random() % static_cast<unsigned>(count)); }

    std::wstring MakePattern() {
        m_groups = 0;
        m_behind = false;
        return MakeChoice(3);
    }
    // One to ten characters. a and b are twice as likely as c, and the A makes a difference where
    // case counts.
    std::wstring MakeText() {
        std::wstring text;
        for (int i = Any(10); i >= 0; --i)
            text += L"aabbcA"[Any(6)];
        return text;
    }

private:
    std::wstring MakeChoice(int depth) {
        std::wstring out = MakeSequence(depth);
        // Any(5) / 3 is 1 for 3 and 4 and otherwise 0, so two choices in five have a second
        // branch.
        for (int i = Any(5) / 3; i > 0; --i)
            out += L"|" + MakeSequence(depth);
        return out;
    }
    std::wstring MakeSequence(int depth) {
        std::wstring out;
        for (int i = 1 + Any(3); i > 0; --i)
            out += MakePiece(depth);
        return out;
    }
    std::wstring Quantifier() {
        static constexpr const wchar_t* kAll[] = {L"*",  L"+",   L"?",     L"*?",     L"+?",
                                                  L"??", L"{2}", L"{1,2}", L"{0,2}?", L"{2,}"};
        return Any(5) < 2 && !m_behind ? kAll[Any(10)] : L"";
    }
    std::wstring MakePiece(int depth) {
        // Kinds from 9 on nest further and pass on a smaller depth. At depth 0 the draw stops at
        // 8, which is what ends the recursion.
        const int kind = Any(depth > 0 ? 20 : 9);
        if (kind < 6)
            return std::wstring(1, L"abc"[Any(3)]) + Quantifier();
        if (kind == 6)
            return L"." + Quantifier();
        if (kind == 7)
            return L"[ab]" + Quantifier();
        // A reference needs a group that was made before it; until there is one, a plain b is
        // used.
        if (kind == 8)
            return m_groups && !m_behind ? L"\\" + std::to_wstring(1 + Any(m_groups)) : L"b";
        if (kind < 13) {
            // The body is made before the group is counted. m_groups therefore never exceeds the
            // number of parentheses opened so far, and a reference always names a group that
            // exists.
            const std::wstring body = MakeChoice(depth - 1);
            ++m_groups;
            // The group's number follows from its parenthesis; a reference inside it may name it, too.
            return L"(" + body + L")" + Quantifier();
        }
        if (kind < 15)
            return L"(?:" + MakeChoice(depth - 1) + L")" + Quantifier();
        if (kind == 15)
            return L"(?=" + MakeChoice(depth - 1) + L")";
        if (kind == 16)
            return L"(?!" + MakeChoice(depth - 1) + L")";
        if (kind == 17)
            return L"(?>" + MakeChoice(depth - 1) + L")" + Quantifier();
        if (kind == 18) {
            const wchar_t* const sign = Any(2) ? L"(?<=" : L"(?<!";
            // Each branch has a fixed length, one character or two, as PCRE2 wants it in a
            // lookbehind.
            return sign + std::wstring(1, L"abc"[Any(3)]) + (Any(2) ? L"" : L"|[ab]b") + L")";
        }
        if (!m_groups)
            return L"c";
        // MakeSequence at depth 0 cannot bring in a bar of its own. That matters, since a
        // condition may have two branches at most.
        return L"(?(" + std::to_wstring(1 + Any(m_groups)) + L")" + MakeSequence(0) + L"|" + MakeSequence(0) +
               L")";
    }

    std::mt19937 m_random;
    int m_groups = 0;
    bool m_behind = false;
};

std::string AnswerOfPcre(const std::wstring& pattern, bool nocase, const std::wstring& text) {
    int error;
    PCRE2_SIZE where;
    pcre2_code* const code =
        pcre2_compile(reinterpret_cast<PCRE2_SPTR>(pattern.data()), pattern.size(),
                      PCRE2_NO_START_OPTIMIZE | (nocase ? PCRE2_CASELESS : 0), &error, &where, nullptr);
    if (!code)
        return "error";
    pcre2_match_data* const data = pcre2_match_data_create_from_pattern(code, nullptr);
    pcre2_match_context* const context = pcre2_match_context_create(nullptr);
    pcre2_set_match_limit(context, 1000);  // leaves out the few that take for ever in every such engine
    const int count =
        pcre2_match(code, reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), 0, 0, data, context);
    // Every failure but a plain mismatch becomes "limit", and the caller leaves such patterns out.
    std::string out = count == PCRE2_ERROR_NOMATCH ? "no" : count < 0 ? "limit" : "";
    if (count > 0) {
        uint32_t groups;
        pcre2_pattern_info(code, PCRE2_INFO_CAPTURECOUNT, &groups);
        const PCRE2_SIZE* const spans = pcre2_get_ovector_pointer(data);
        // count ends with the last group that was set, so the loop goes by the number of groups in
        // the pattern. For (a)|(b) on "a" count is 2, yet the answer must be "0-1 0-1 u".
        for (uint32_t i = 0; i <= groups; ++i)
            out += (i ? " " : "") + (spans[2 * i] == PCRE2_UNSET ? "u"
                                                                 : std::to_string(spans[2 * i]) + "-" +
                                                                       std::to_string(spans[2 * i + 1]));
    }
    pcre2_match_context_free(context);
    pcre2_match_data_free(data);
    pcre2_code_free(code);
    return out;
}

}  // namespace

// Draws until 50000 pairs were compared. What PCRE2 rejects or gives up on is not counted, but an
// "error" from our engine for a pattern that PCRE2 takes is a difference.
TEST(Regex, AgreesWithAnotherEngineOnRandomPatterns) {
    CPatternMaker maker(20261222);
    int compared = 0, matched = 0, different = 0;
    while (compared < 50000) {
        const std::wstring pattern = maker.MakePattern();
        const std::wstring text = maker.MakeText();
        const bool nocase = maker.Any(4) == 0;
        const std::string expected = AnswerOfPcre(pattern, nocase, text);
        if (expected == "limit" || expected == "error")
            continue;
        const std::string actual = Answer(pattern, nocase ? uint32_t{REGEX_IGNORE_CASE} : 0, text);
        ++compared;
        matched += expected != "no";
        // The counter goes up for each difference, while only the first twelve are printed.
        if (actual != expected && ++different <= 12)
            ADD_FAILURE() << WideToUtf8(pattern) << (nocase ? "  (i)" : "") << "  on  " << WideToUtf8(text)
                          << ":  " << actual << "  instead of  " << expected;
    }
    EXPECT_EQ(different, 0);
    // Keeps the test from passing on patterns that mostly match nothing.
    EXPECT_GT(matched, 15000);
}
