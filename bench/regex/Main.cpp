// Everyday patterns over short, middling and long texts: how long it takes to find all matches, against three
// other engines in the same run. The last column of each is the other's time divided by ours; above 1 we are
// faster.

#define PCRE2_CODE_UNIT_WIDTH 32
#include <pcre2.h>

#include <algorithm>
#include <boost/regex.hpp>
#include <chrono>
#include <cstdio>
#include <functional>
#include <random>
#include <regex>
#include <string>
#include <vector>

#include "regex/RegexPattern.h"

namespace {

// Times one full count of matches for each pattern and text length, and sets the other engines'
// times against ours. The main function builds a text, compiles a pattern for each engine and
// hands a counting function to Measure, which returns the best time of one run in seconds and
// leaves the count behind. Ours is measured first, since its time divides the other three. The
// count from PCRE2 is also compared with ours.
std::wstring MakeText(size_t length) {
    static constexpr const wchar_t* kPieces[] = {L"width = 48;\n",
                                                 L"The quick brown fox jumps over the lazy dog. ",
                                                 L"\"a quoted text\" ",
                                                 L"2026-12-22 ",
                                                 L"/* a comment */ ",
                                                 L"item_12 ",
                                                 L"3.14159 ",
                                                 L"-7e-3 ",
                                                 L"colour red, green and blue\n",
                                                 L"name: value\n",
                                                 L"# a line of remarks\n",
                                                 L"x1 y2 z3 ",
                                                 L"http://example.org/path ",
                                                 L"the the end ",
                                                 L"(1, 2, 3) "};
    // The seed is fixed and the standard lays down what mt19937 yields, so each run of the program
    // searches the same text, and a shorter text is the beginning of a longer one.
    std::mt19937 random(5);
    std::wstring text;
    while (text.size() < length)
        text += kPieces[random() % std::size(kPieces)];
    text.resize(length);
    return text;
}

// The best of several runs, each long enough to be measured.
double Measure(const std::function<size_t()>& run, size_t* matches) {
    using Clock = std::chrono::steady_clock;
    double best = 1e9;
    const auto begin = Clock::now();
    // Runs are repeated until 2 ms have passed, and their mean is one sample: 5 runs in 2.1 ms
    // give 0.42 ms. Samples are taken for at least 30 ms. Both loops test at the end, so a run
    // that takes a whole second is still measured, once.
    do {
        int rounds = 0;
        const auto start = Clock::now();
        double seconds;
        do {
            *matches = run();
            ++rounds;
            seconds = std::chrono::duration<double>(Clock::now() - start).count();
        } while (seconds < 0.002);
        best = std::min(best, seconds / rounds);
    } while (std::chrono::duration<double>(Clock::now() - begin).count() < 0.03);
    return best;
}

// Goes on from the end of the last match, passing the whole text with an offset so that \b can
// still see the character before it. A pattern must not match the empty string, or start would
// stay put and the loop never end. A negative result, be it no match or an error, ends the count.
size_t CountWithPcre(pcre2_code* code, pcre2_match_data* data, const std::wstring& text) {
    size_t count = 0, start = 0;
    // The cast needs a wchar_t of 32 bits, the width that PCRE2 is set to above.
    const auto* const subject = reinterpret_cast<PCRE2_SPTR>(text.data());
    while (pcre2_match(code, subject, text.size(), start, 0, data, nullptr) > 0) {
        ++count;
        start = pcre2_get_ovector_pointer(data)[1];
    }
    return count;
}

// Each step of the iterator searches for the next match, so the distance to the default-made end
// iterator is the count.
template <class Iterator, class Regex>
size_t CountWithIterator(const Regex& regex, const std::wstring& text) {
    return static_cast<size_t>(std::distance(Iterator(text.begin(), text.end(), regex), Iterator()));
}

}  // namespace

int main() {
    static constexpr const wchar_t* kPatterns[] = {L"colour\\s+\\w+",
                                                   L"\\d+",
                                                   L"[-+]?\\d+(?:\\.\\d+)?(?:e[-+]?\\d+)?",
                                                   L"[A-Za-z_]\\w*",
                                                   L"\"[^\"]*\"",
                                                   L"(\\w+)\\s*=\\s*(\\d+)",
                                                   L"/\\*.*?\\*/",
                                                   L"(\\d{4})-(\\d\\d)-(\\d\\d)",
                                                   L"red|green|blue",
                                                   L"\\bthe\\b",
                                                   L"(\\w+)\\s\\1",
                                                   L"\\w+:\\s*\\w+",
                                                   L"fox.*dog",
                                                   L"\\s+",
                                                   L"[aeiou]{2,}",
                                                   L"(?:item|name)_?\\d*",
                                                   L"\\(\\s*(\\d+)\\s*,\\s*(\\d+)\\s*,\\s*(\\d+)\\s*\\)",
                                                   L"https?://[^\\s/]+(/\\S*)?",
                                                   L"[xyz]\\d",
                                                   L"\\w+ing|\\w+er"};
    for (const size_t length : {size_t{100}, size_t{10000}, size_t{10000000}}) {
        const std::wstring text = MakeText(length);
        std::printf(
            "\n%zu characters                                          ours      pcre2        std      "
            "boost\n",
            length);
        std::vector<double> ratios;
        double worst = 1e9;
        for (const wchar_t* pattern : kPatterns) {
            size_t matches, others;
            // Compiling stays outside the timed part, as for the other engines. The result object
            // is made anew in each run, so its cost counts.
            const CRegexCompiledPattern ours(pattern, REGEX_ALL_MATCHES | REGEX_EACH_WHOLE_MATCH);
            const double time = Measure(
                [&] {
                    CRegexMatchResults results;
                    ours.MatchText(text, results);
                    return results.records.size();
                },
                &matches);

            int error;
            PCRE2_SIZE where;
            pcre2_code* const code = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(pattern),
                                                   PCRE2_ZERO_TERMINATED, 0, &error, &where, nullptr);
            // Sized for the groups of this pattern, so a match never returns 0 for lack of room,
            // which CountWithPcre would take for the end.
            pcre2_match_data* const data = pcre2_match_data_create_from_pattern(code, nullptr);
            const double pcre = Measure([&] { return CountWithPcre(code, data, text); }, &others) / time;
            pcre2_match_data_free(data);
            pcre2_code_free(code);
            ratios.push_back(pcre);
            if (others != matches)
                std::printf("%ls: %zu matches, not %zu\n", pattern, matches, others);

            const std::wregex standard(pattern);
            const double std =
                Measure([&] { return CountWithIterator<std::wsregex_iterator>(standard, text); }, &others) /
                time;
            // The flag no_mod_s keeps the dot from matching a line break, as PCRE2 and std::wregex
            // do by default; otherwise fox.*dog could run on over many lines.
            const boost::wregex boosted(pattern, boost::regex::perl | boost::regex::no_mod_s);
            const double boost =
                Measure([&] { return CountWithIterator<boost::wsregex_iterator>(boosted, text); }, &others) /
                time;
            // Before :: only namespaces, types and templates are looked up, so the variables std
            // and boost do not hide the namespaces of the same names.
            worst = std::min({worst, std, boost});
            std::printf("%-52ls %8.3g ms %9.2f %10.2f %10.2f\n", pattern, time * 1e3, pcre, std, boost);
        }
        std::sort(ratios.begin(), ratios.end());
        // With 20 patterns this takes the eleventh ratio in rising order, the upper of the two in
        // the middle.
        std::printf("median against pcre2: %.2f, worst against std and boost: %.2f\n",
                    ratios[ratios.size() / 2], worst);
    }
    return 0;
}
