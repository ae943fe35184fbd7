// Walks a program over a text. Everything it may have to come back to lies on a stack of its own, so neither
// a long text nor a deep pattern can exhaust the thread's stack.
#pragma once

#include <cstdint>
#include <vector>

#include "regex/RegexBacktrackStack.h"
#include "regex/RegexPattern.h"

struct CRegexFirst;
struct CRegexNode;
struct CRegexProgram;

class CRegexMatcher {
public:
    // The text must be shorter than 4 GB; throws std::length_error when it is not.
    CRegexMatcher(const CRegexProgram& program, const wchar_t* begin, const wchar_t* end);

    // The first match that begins at or behind start. With refuseEmpty an empty one at start does not count.
    bool Search(size_t start, bool refuseEmpty);
    // Of the last successful search.
    void GetRecords(std::vector<RegexGroupRecord>* out) const;
    RegexGroupRecord GetWhole() const { return {m_matchStart, m_matchEnd, true}; }

private:
    static constexpr uint32_t kNone = 0xFFFFFFFF;
    struct CCapture {
        uint32_t first, second;
    };
    struct CLoop {
        uint32_t rounds, previousEnd, currentEnd;
    };

    bool Attempt(const wchar_t* start, bool refuseEmpty);
    bool Backtrack();
    size_t CountAtoms(const CRegexNode& atom, const wchar_t* from, size_t most) const;
    bool MatchesAtom(const CRegexNode& atom, wchar_t c) const;
    const wchar_t* GrowLazily(const CRegexNode& repeat, const wchar_t* from, size_t more) const;
    bool IsWordAt(const wchar_t* position) const;

    bool BeginRound(uint32_t loopNode);
    bool TakeAlternative(uint32_t node, uint32_t from);
    void SaveGroups(uint32_t first, uint32_t count);
    void BeginTest(uint32_t node);
    bool BeginLookbehind(uint32_t node);
    bool EndTest(uint32_t node);
    void Recurse(uint32_t node);
    void EndRecursion();
    // Takes back everything above a frame, and the frame itself.
    void UndoFrame();
    void Undo(const CRegexRecord& record);
    uint32_t Offset(const wchar_t* position) const { return static_cast<uint32_t>(position - m_begin); }

    const CRegexProgram& m_program;
    const CRegexNode* const m_nodes;
    const wchar_t* const m_begin;
    const wchar_t* const m_end;

    // Where the walk stands.
    const wchar_t* m_at = nullptr;
    uint32_t m_node = 0;
    uint32_t m_frame = kNone;       // the running test or recursion
    uint32_t m_recursionStart = 0;  // where the present level of the pattern began
    uint32_t m_matchStart = 0, m_matchEnd = 0;

    std::vector<CCapture> m_captures;
    std::vector<uint32_t> m_starts;
    std::vector<CLoop> m_loops;
    CRegexBacktrackStack m_stack;
};
