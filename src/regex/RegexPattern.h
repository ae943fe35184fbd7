// Regular expressions over wide text, in the syntax of Perl as far as it goes here. Build a pattern once,
// then match, split or substitute. A pattern that is no pattern throws CRegexSyntaxError.
//
//   CRegexPattern pattern (L"(\\w+) = (\\d+)", 0);
//   if (pattern.Match (line)) value = pattern.Group (2);
#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

struct CRegexProgram;

enum ERegexFlags : uint32_t {
    REGEX_IGNORE_CASE = 0x1,
    REGEX_ALL_MATCHES = 0x2,        // go on after each match, to the end of the text
    REGEX_LINE_ANCHORS = 0x4,       // ^ and $ also match at line breaks
    REGEX_DOT_ALL = 0x8,            // the dot also matches a line feed
    REGEX_SCAN_BACKWARD = 0x10,     // the last possible start is tried first
    REGEX_DISCARD_GROUPS = 0x20,    // a substitution leaves no results
    REGEX_EACH_WHOLE_MATCH = 0x40,  // with all matches: keep where each one stands
    REGEX_EACH_ALL_GROUPS = 0x80,   // with all matches: keep all groups of each one
    REGEX_C_ESCAPES = 0x100,        // \a \f \n \r \t as in C; without it they are plain letters
    REGEX_FREE_SPACING = 0x200,     // blanks and comments in the pattern mean nothing
};

class CRegexSyntaxError : public std::logic_error {
public:
    CRegexSyntaxError(const char* what, size_t position);
    // Index in the pattern or substitution.
    size_t GetPosition() const { return m_position; }

private:
    size_t m_position;
};

// Where a group stood. Offsets into the text that was searched, which is always shorter than 4 GB.
struct RegexGroupRecord {
    uint32_t first = 0, second = 0;
    bool matched = false;
};

struct CRegexMatchResults {
    // Group 0 is the whole match. With all matches kept, those of each match follow each other.
    std::vector<RegexGroupRecord> records;
};

struct RegexSubstPiece {
    enum EKind { Literal, Group, CaseOperation };
    EKind kind;
    int value;      // offset in the substitution; group, or kAfterMatch, kBeforeMatch; the operation's letter
    size_t length;  // of a literal
};

// A pattern without memory of what it matched: several threads may use one at once, each with its own
// results.
class CRegexCompiledPattern {
public:
    CRegexCompiledPattern(const std::wstring& pattern, uint32_t flags);
    CRegexCompiledPattern(const std::wstring& pattern, const std::wstring& substitution, uint32_t flags);
    CRegexCompiledPattern(CRegexCompiledPattern&&) noexcept;
    CRegexCompiledPattern& operator=(CRegexCompiledPattern&&) noexcept;
    ~CRegexCompiledPattern();

    void SetSubstitution(const std::wstring& substitution);

    bool MatchRange(const wchar_t* begin, const wchar_t* end, CRegexMatchResults& results) const;
    bool MatchText(const std::wstring& text, CRegexMatchResults& results) const {
        return MatchRange(text.data(), text.data() + text.size(), results);
    }
    // Replaces the match, or all matches, by the substitution. Answers how many.
    size_t SubstituteText(std::wstring& text, CRegexMatchResults& results) const;
    // The pieces between the matches, with the groups of each match between them. Empty pieces at the end
    // vanish.
    size_t SplitText(const wchar_t* begin, const wchar_t* end, std::vector<std::wstring>& pieces) const;

private:
    void ParseSubstitution(std::wstring text);

    std::unique_ptr<const CRegexProgram> m_program;
    uint32_t m_flags;
    std::wstring m_substitution;
    std::vector<RegexSubstPiece> m_pieces;
};

class CRegexPattern : private CRegexCompiledPattern {
public:
    CRegexPattern(const std::wstring& pattern, uint32_t flags) : CRegexCompiledPattern(pattern, flags) {}
    CRegexPattern(const std::wstring& pattern, const std::wstring& substitution, uint32_t flags)
        : CRegexCompiledPattern(pattern, substitution, flags) {}

    bool Match(const std::wstring& text);
    // Of the last match; 0 before the first one.
    size_t GroupCount() const { return m_results.records.size(); }
    // Empty when the group took no part. An index from GroupCount () on throws std::out_of_range.
    std::wstring Group(size_t index) const;

    void Substitute(std::wstring& text) const;

    // Adds the pieces of a text to those of the texts before.
    void Split(const std::wstring& text);
    size_t PieceCount() const { return m_pieces.size(); }
    std::wstring Piece(size_t index) const { return m_pieces.at(index); }

private:
    CRegexMatchResults m_results;
    std::wstring m_matched;  // the part of the last text that the groups cover
    size_t m_matchedOffset = 0;
    std::vector<std::wstring> m_pieces;
};
