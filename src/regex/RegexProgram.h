// A compiled pattern: nodes that point to each other by index. The parser writes it, the matcher walks it; it
// never changes afterwards, so several threads may match with one program.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "regex/RegexCharSet.h"
#include "regex/RegexLiteralSearcher.h"

constexpr uint32_t REGEX_UNBOUNDED = 0xFFFFFFFF;
constexpr uint32_t REGEX_NO_NODE = 0xFFFFFFFF;

enum class ERegexNode : uint8_t {
    // One character. The repetition of one of these runs without leaving its node.
    Char,        // a: character
    CharNocase,  // a, b: its two forms
    Dot,         // any but a line feed
    DotAll,
    Set,  // a: set
    // More or less than one character.
    String,        // a: offset in the literals, b: length
    StringNocase,  // the same; literals hold the lower-case form, then the upper-case form
    Backref,       // a: group
    BackrefNocase,
    BeginString,
    BeginLine,
    EndBeforeFinalNewline,
    EndLine,
    EndString,
    WordBoundary,
    NotWordBoundary,
    WordStart,
    WordEnd,
    // Choices.
    Repeat,      // a: atom, b: least, c: most, d: what can follow, e: the only character that can, or 0
    Alternate,   // a: first entry in the alternatives, b: count
    LoopBegin,   // a: loop, b: least, c: most, d: body, e: what can begin the body, then what can follow;
                 // next: exit
    LoopEnd,     // a: the LoopBegin
    GroupBegin,  // a: group
    GroupEnd,    // a: group
    // Tests that run a body of their own.
    Lookahead,    // a: body, b: first group inside, c: count of groups inside
    Lookbehind,   // the same; d: index of the body's width
    Independent,  // the same; keeps what the body has taken
    AssertEnd,    // a: the node whose body ends here
    // The rest.
    IfGroup,  // a: group, e: the other branch; next: the branch taken when the group took part
    Recurse,
    Nothing,  // joins branches; the finished program has none
    End,
};

struct CRegexNode {
    enum EFlag : uint8_t {
        Lazy = 1,
        Possessive = 2,   // no shorter repetition can help
        Negative = 4,     // of a test
        Condition = 8,    // of a test: it chooses between next and e
        NoUndoStart = 16  // of a group: nothing inside it is ever tried again
    };
    ERegexNode kind = ERegexNode::End;
    uint8_t flags = 0;
    uint32_t next = REGEX_NO_NODE;
    uint32_t a = 0, b = 0, c = 0, d = 0, e = REGEX_NO_NODE;
};

struct RegexWidth {
    uint32_t min = 0, max = 0;
};
RegexWidth operator+(const RegexWidth& a, const RegexWidth& b);
RegexWidth RegexRepeatedWidth(const RegexWidth& width, uint32_t min, uint32_t max);

// The characters with which something can begin. A filter only: whoever passes it may still fail.
struct CRegexFirst {
    std::array<uint64_t, 4> low{};
    bool high = false;   // also characters above 255
    bool atEnd = false;  // also the end of the text
    bool any = false;    // nothing is known

    bool Allows(const wchar_t* position, const wchar_t* end) const {
        if (any)
            return true;
        if (position == end)
            return atEnd;
        const auto code = static_cast<uint32_t>(*position);
        return code < 256 ? (low[code >> 6] >> (code & 63)) & 1 : high;
    }
    void Add(wchar_t c) {
        const auto code = static_cast<uint32_t>(c);
        if (code < 256)
            low[code >> 6] |= uint64_t{1} << (code & 63);
        else
            high = true;
    }
    void Add(const CRegexFirst& other) {
        for (int i = 0; i < 4; ++i)
            low[i] |= other.low[i];
        high |= other.high;
        atEnd |= other.atEnd;
        any |= other.any;
    }
    // Whether one character can be in both.
    bool Meets(const CRegexFirst& other) const {
        if (any || other.any || (high && other.high))
            return true;
        for (int i = 0; i < 4; ++i)
            if (low[i] & other.low[i])
                return true;
        return false;
    }
    // The only character it allows, or 0.
    wchar_t GetSingle() const;
};

struct CRegexAlternative {
    uint32_t node;
    CRegexFirst first;
};

struct CRegexProgram {
    std::vector<CRegexNode> nodes;
    std::vector<CRegexAlternative> alternatives;
    std::vector<CRegexFirst> firsts;  // for repetitions and loops
    std::vector<RegexWidth> widths;   // of the bodies of look-behinds
    std::vector<std::unique_ptr<CRegexCharSet>> ownSets;
    std::vector<const CRegexCharSet*> sets;
    std::wstring literals;

    uint32_t root = REGEX_NO_NODE;
    uint32_t groupCount = 1;  // capturing groups and the whole match
    uint32_t loopCount = 0;
    RegexWidth width;
    bool scanAllPositions = true;
    bool scanBackward = false;

    CRegexFirst first;  // of the whole pattern
    wchar_t firstChar = 0;
    std::unique_ptr<CRegexLiteralSearcher> searcher;  // when every match begins with one text
};
