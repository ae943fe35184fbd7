/*
 * Tests the regular expressions through the classes a caller uses: groups after a match,
 * substitution, splitting, the place of syntax errors, very deep or long input, and use from
 * several threads. Replace and Split wrap a CRegexPattern for one call each, so most checks are
 * one line with the text and what must come of it.
 */
#include "regex/RegexPattern.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

std::wstring Replace(const wchar_t* pattern, const wchar_t* substitution, std::wstring text,
                     uint32_t flags = 0) {
    CRegexPattern(pattern, substitution, flags).Substitute(text);
    return text;
}

// Feeds the texts to one pattern object, whose pieces add up from call to call, and collects them
// at the end.
std::vector<std::wstring> Split(const wchar_t* pattern, std::initializer_list<const wchar_t*> texts) {
    CRegexPattern compiled(pattern, 0);
    for (const wchar_t* text : texts)
        compiled.Split(text);
    std::vector<std::wstring> pieces;
    for (size_t i = 0; i < compiled.PieceCount(); ++i)
        pieces.push_back(compiled.Piece(i));
    return pieces;
}

using Pieces = std::vector<std::wstring>;

}  // namespace

TEST(Regex, GroupsOutliveTheText) {
    CRegexPattern pattern(L"(\\w+)\\s*=\\s*(\\d+)(;)?", 0);
    EXPECT_EQ(pattern.GroupCount(), 0u);
    // The text is a temporary and is gone after this line, so the groups read below must not
    // depend on it.
    ASSERT_TRUE(pattern.Match(std::wstring(L"  width = 48")));
    ASSERT_EQ(pattern.GroupCount(), 4u);
    EXPECT_EQ(pattern.Group(1), L"width");
    EXPECT_EQ(pattern.Group(2), L"48");
    // A group that took no part reads as empty, while a number past the last group throws.
    EXPECT_EQ(pattern.Group(3), L"");
    EXPECT_THROW(pattern.Group(4), std::out_of_range);
    EXPECT_FALSE(pattern.Match(L"nothing"));
    // A failed match clears the groups of the one before.
    EXPECT_EQ(pattern.Group(0), L"");
}

TEST(Regex, Substitutes) {
    constexpr uint32_t all = REGEX_ALL_MATCHES;
    EXPECT_EQ(Replace(L"(a)(b)", L"$2$1", L"xaby"), L"xbay");
    // There is no group 12, so this reads as $1 followed by a 2.
    EXPECT_EQ(Replace(L"(a)(b)(c)(d)(e)", L"$12", L"abcde"), L"a2");
    // The empty match is found at 0, 1, 2 and 3, the end included.
    EXPECT_EQ(Replace(L"x*", L"-", L"abc", all), L"-a-b-c-");
    EXPECT_EQ(Replace(L"(\\w+)", L"\\u$1 \\U$1\\E \\Q$1\\E \\$ \\\\", L"ab"), L"Ab AB $1 $ \\");
    EXPECT_EQ(Replace(L"b", L"[$`|$&|$']", L"abc"), L"a[a|b|c]c");
    // The text that was already replaced is not looked at again.
    EXPECT_EQ(Replace(L"(?<=x)a", L"x", L"xaa", all | REGEX_DISCARD_GROUPS), L"xxa");
    // A change of case never reaches beyond the piece that was put in.
    EXPECT_EQ(Replace(L"(b)?a", L"\\u$1", L"axy"), L"xy");
    // The four backslashes are halved twice, once as C escapes and once as escapes of the
    // substitution.
    EXPECT_EQ(Replace(L"a", L"\\n\\\\\\\\", L"a", REGEX_C_ESCAPES), L"\n\\");
    // $3 is bad because the pattern has two groups; the last two break off after their sign.
    for (const wchar_t* bad : {L"$0", L"$3", L"$", L"\\"})
        EXPECT_THROW(CRegexPattern(L"(a)(b)", bad, 0), CRegexSyntaxError) << bad;
}

TEST(Regex, Splits) {
    // An empty piece in the middle stays, those at the end of a text are dropped.
    EXPECT_EQ(Split(L",", {L"a,b,,c", L"d,,"}), (Pieces{L"a", L"b", L"", L"c", L"d"}));
    EXPECT_EQ(Split(L"", {L"abc"}), (Pieces{L"a", L"b", L"c"}));
    // The group's text follows the piece before it, and is empty where the semicolon matched.
    EXPECT_EQ(Split(L"(,)|;", {L",a;b"}), (Pieces{L"", L",", L"a", L"", L"b"}));
    EXPECT_EQ(Split(L"x", {L"", L"whole"}), (Pieces{L"whole"}));
}

// Positions count from 0. An unclosed bracket is reported where it opens, so "ab(c" gives 2, and
// "a**" gives 2 for the second star.
TEST(Regex, SaysWhatIsWrongAndWhere) {
    const struct {
        const wchar_t* pattern;
        size_t position;
    } rows[] = {{L"ab(c", 2},  {L"ab)", 2},    {L"a[b", 1},    {L"a**", 2},
                {L"[z-a]", 2}, {L"a(?Px)", 1}, {L"(a)\\2", 4}, {L"a{3,1}", 1}};
    for (const auto& row : rows) {
        try {
            CRegexPattern(row.pattern, 0);
            ADD_FAILURE() << row.pattern;
        } catch (const CRegexSyntaxError& error) {
            EXPECT_EQ(error.GetPosition(), row.position) << row.pattern << ": " << error.what();
        }
    }
}

// An engine that used the call stack for each level or each repetition could run out of it here.
TEST(Regex, NoPatternIsTooDeepAndNoTextTooLong) {
    constexpr size_t deep = 200000;
    CRegexPattern nested(std::wstring(deep, L'(') + L"a" + std::wstring(deep, L')'), 0);
    EXPECT_TRUE(nested.Match(L"ba"));
    EXPECT_EQ(nested.Group(deep), L"a");
    EXPECT_THROW(CRegexPattern(std::wstring(deep, L'('), 0), CRegexSyntaxError);

    std::wstring text(3000000, L'a');
    // Puts a b at every third place, so the group keeps changing between its branches.
    for (size_t i = 0; i < text.size(); i += 3)
        text[i] = L'b';
    CRegexPattern either(L"(a|b)*", 0);
    ASSERT_TRUE(either.Match(text));
    EXPECT_EQ(either.Group(0).size(), text.size());
    CRegexPattern recursive(L"\\((?:a|(?R))*\\)", 0);
    EXPECT_TRUE(recursive.Match(std::wstring(100000, L'(') + std::wstring(100000, L')')));
}

TEST(Regex, ThreadsCompileAndMatchAtOnce) {
    // One compiled pattern for all threads, while each round has its own results.
    const CRegexCompiledPattern shared(L"(\\w+)\\s\\1", REGEX_IGNORE_CASE);
    std::vector<std::thread> threads;
    std::atomic<int> right{0};
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (int round = 0; round < 200; ++round) {
                CRegexMatchResults results;
                // "The the" matches only because case is ignored, and it starts at 3.
                right += shared.MatchText(L"so The the end", results) && results.records[0].first == 3;
                right += CRegexPattern(L"[[:upper:]\\D]+\\b", REGEX_IGNORE_CASE).Match(L"12ab");
            }
        });
    for (std::thread& thread : threads)
        thread.join();
    // Four threads, 200 rounds, two points a round.
    EXPECT_EQ(right, 1600);
}
