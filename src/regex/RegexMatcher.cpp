/*
 * Runs a finished program against one text by backtracking. Search picks the starting places worth
 * trying, and Attempt walks the nodes from there, with m_at as the position and m_node as the next
 * node. Where another way is open, or a value is about to be overwritten, a record goes on
 * m_stack; when a node fails, Backtrack takes records off, puts values back and stops at the
 * nearest untried way. Tests and recursions run in the same loop, marked by Frame records, with
 * m_frame the innermost one. GetRecords is meant for after a successful Search.
 */
#include "regex/RegexMatcher.h"

#include <algorithm>
#include <cwchar>
#include <stdexcept>

#include "regex/RegexProgram.h"

CRegexMatcher::CRegexMatcher(const CRegexProgram& program, const wchar_t* begin, const wchar_t* end)
    : m_program(program),
      m_nodes(program.nodes.data()),
      m_begin(begin),
      m_end(end),
      m_captures(program.groupCount),
      m_starts(program.groupCount),
      m_loops(program.loopCount) {
    // Positions are kept as 32-bit offsets and kNone marks a missing one, so each offset into the
    // text has to stay below it.
    if (static_cast<size_t>(end - begin) >= kNone)
        throw std::length_error("The text is too long to be searched");
}

bool CRegexMatcher::Search(size_t start, bool refuseEmpty) {
    const size_t least = m_program.width.min;
    // Also keeps last from falling before first. With 10 characters, a least width of 3 and start
    // 2, the places to try run from 2 to 7.
    if (static_cast<size_t>(m_end - m_begin) < start + least)
        return false;
    const wchar_t* const first = m_begin + start;
    const wchar_t* const last = m_end - least;
    const CRegexFirst& filter = m_program.first;

    if (!m_program.scanAllPositions)
        return filter.Allows(first, m_end) && Attempt(first, refuseEmpty);
    if (m_program.scanBackward) {
        // Goes down from the far end, so the match with the highest start wins. refuseEmpty
        // concerns the place where the search began; an empty match elsewhere is accepted.
        for (const wchar_t* at = last;; --at) {
            if (filter.Allows(at, m_end) && Attempt(at, refuseEmpty && at == first))
                return true;
            if (at == first)
                return false;
        }
    }
    for (const wchar_t* at = first;; ++at) {
        // The searcher, the first character and the filter only move at forward to a place where a
        // match might begin; Attempt still decides.
        if (m_program.searcher) {
            at = m_program.searcher->Find(at, m_end);
            if (at == m_end)
                return false;
        } else if (m_program.firstChar) {
            // last is itself a possible start, hence the one more. After a failed attempt there,
            // at lies beyond last and the null ends the search.
            at = at > last ? nullptr
                           : std::wmemchr(at, m_program.firstChar, static_cast<size_t>(last - at) + 1);
            if (!at || at == m_end)
                return false;
        } else if (!filter.any) {
            while (at <= last && !filter.Allows(at, m_end))
                ++at;
        }
        if (at > last)
            return false;
        if (Attempt(at, refuseEmpty && at == first))
            return true;
    }
}

void CRegexMatcher::GetRecords(std::vector<RegexGroupRecord>* out) const {
    out->resize(m_program.groupCount);
    (*out)[0] = GetWhole();
    // Group 0 comes from the bounds of the whole match, so the captures are read from 1 on.
    for (uint32_t i = 1; i < m_program.groupCount; ++i) {
        const CCapture& capture = m_captures[i];
        (*out)[i] = capture.first == kNone ? RegexGroupRecord()
                                           : RegexGroupRecord{capture.first, capture.second, true};
    }
}

// Places outside the text count as no word character, so the boundary tests can ask about both
// sides of m_at even at the edges.
bool CRegexMatcher::IsWordAt(const wchar_t* position) const {
    return position >= m_begin && position < m_end && CRegexCharSet::Word().Contains(*position);
}

bool CRegexMatcher::MatchesAtom(const CRegexNode& atom, wchar_t c) const {
    switch (atom.kind) {
        case ERegexNode::Char:
            return c == static_cast<wchar_t>(atom.a);
        case ERegexNode::CharNocase:
            return c == static_cast<wchar_t>(atom.a) || c == static_cast<wchar_t>(atom.b);
        case ERegexNode::Dot:
            return c != L'\n';
        case ERegexNode::DotAll:
            return true;
        // Expects a node that takes a single character: a kind not listed above is taken for a
        // set, and its a for an index into sets.
        default:
            return m_program.sets[atom.a]->Contains(c);
    }
}

size_t CRegexMatcher::CountAtoms(const CRegexNode& atom, const wchar_t* from, size_t most) const {
    // Clipped to the text that is left, so callers can pass REGEX_UNBOUNDED as it is.
    const wchar_t* const limit = from + std::min(most, static_cast<size_t>(m_end - from));
    const wchar_t* at = from;
    switch (atom.kind) {
        case ERegexNode::Char:
            while (at < limit && *at == static_cast<wchar_t>(atom.a))
                ++at;
            break;
        case ERegexNode::CharNocase:
            while (at < limit && (*at == static_cast<wchar_t>(atom.a) || *at == static_cast<wchar_t>(atom.b)))
                ++at;
            break;
        case ERegexNode::Dot: {
            const wchar_t* const stop = std::wmemchr(at, L'\n', static_cast<size_t>(limit - at));
            at = stop ? stop : limit;
            break;
        }
        case ERegexNode::DotAll:
            at = limit;
            break;
        default: {
            const CRegexCharSet& set = *m_program.sets[atom.a];
            while (at < limit && set.Contains(*at))
                ++at;
        }
    }
    return static_cast<size_t>(at - from);
}

// The next place to which a lazy repetition can grow so that what follows it can begin there, or null.
const wchar_t* CRegexMatcher::GrowLazily(const CRegexNode& repeat, const wchar_t* from, size_t more) const {
    const CRegexNode& atom = m_nodes[repeat.a];
    // repeat.e, when set, is a character that must stand right after the repetition, so wmemchr
    // can look for it instead of testing the follow set place by place.
    if (repeat.e) {
        // In growing steps, so that a character far away costs nothing where the repetition ends early.
        for (size_t step = 64; more > 0; step *= 2) {
            const size_t count = CountAtoms(atom, from, std::min(step, more));
            // The places searched are from + 1 to from + count. If the run reaches the end of the
            // text, the last of them has no character to read and is dropped.
            const size_t places = std::min(count, static_cast<size_t>(m_end - from) - (from < m_end ? 1 : 0));
            if (const wchar_t* const found =
                    places ? std::wmemchr(from + 1, static_cast<wchar_t>(repeat.e), places) : nullptr)
                return found;
            // A short count means that the run, the text or the allowance in more is used up, so
            // no later step could find anything.
            if (count < step)
                return nullptr;
            from += count;
            // The mark for no limit must stay whole; a real limit shrinks by what was taken.
            more -= more == REGEX_UNBOUNDED ? 0 : count;
        }
        return nullptr;
    }
    const CRegexFirst& follow = m_program.firsts[repeat.d];
    // The position moves before the follow set is asked, so at least one more character is taken.
    // Otherwise Backtrack would get the same place again and never finish.
    for (const wchar_t* at = from; more > 0 && at < m_end && MatchesAtom(atom, *at); --more)
        if (follow.Allows(++at, m_end))
            return at;
    return nullptr;
}

// --- Choices ---

bool CRegexMatcher::TakeAlternative(uint32_t node, uint32_t from) {
    const CRegexNode& choice = m_nodes[node];
    const CRegexAlternative* const alternatives = &m_program.alternatives[choice.a];
    // Passes over alternatives that cannot begin at m_at, and gives choice.b when none is left.
    const auto findPossible = [&](uint32_t index) {
        while (index < choice.b && !alternatives[index].first.Allows(m_at, m_end))
            ++index;
        return index;
    };
    const uint32_t taken = findPossible(from);
    if (taken == choice.b)
        return false;
    // A record is pushed only if another alternative is possible here. With three of which 0 and 2
    // are possible, 0 is taken and 2 recorded; when 2 is taken later, nothing is pushed.
    const uint32_t other = findPossible(taken + 1);
    if (other != choice.b)
        m_stack.Push(ERegexRecord::Alternate, node, Offset(m_at), other);
    m_node = alternatives[taken].node;
    return true;
}

// At the place where a loop may go round once more, or end.
bool CRegexMatcher::BeginRound(uint32_t loopNode) {
    const CRegexNode& node = m_nodes[loopNode];
    const CLoop& loop = m_loops[node.a];
    // node.b and node.c are the least and most rounds, and firsts holds the body's set at node.e
    // with that of what follows right after it. For 2 to 4 rounds, a loop with 1 done can only go
    // on, with 2 or 3 can do either, and with 4 can only stop.
    const bool canGo = loop.rounds < node.c && m_program.firsts[node.e].Allows(m_at, m_end);
    const bool canStop = loop.rounds >= node.b && m_program.firsts[node.e + 1].Allows(m_at, m_end);
    if (!canGo && !canStop)
        return false;
    const bool go = canGo && !(canStop && (node.flags & CRegexNode::Lazy));
    // The way not taken is kept as a plain node to resume at; the loop's counters are put back by
    // the records above it before that happens.
    if (canGo && canStop)
        m_stack.Push(ERegexRecord::Resume, go ? node.next : node.d, Offset(m_at));
    m_node = go ? node.d : node.next;
    return true;
}

// --- Tests and recursion ---

void CRegexMatcher::SaveGroups(uint32_t first, uint32_t count) {
    for (uint32_t i = first; i < first + count; ++i)
        m_stack.Push(ERegexRecord::Capture, i, m_captures[i].first, m_captures[i].second);
}

// The frame goes on the stack before the groups, so that they lie directly above it. EndTest
// counts on exactly node.c records there, and UndoFrame on finding them above m_frame.
void CRegexMatcher::BeginTest(uint32_t node) {
    const auto frame = static_cast<uint32_t>(m_stack.GetCount());
    m_stack.Push(ERegexRecord::Frame, node, Offset(m_at), m_frame);
    m_frame = frame;
    SaveGroups(m_nodes[node].b, m_nodes[node].c);
    m_node = m_nodes[node].a;
}

bool CRegexMatcher::BeginLookbehind(uint32_t index) {
    const CRegexNode& node = m_nodes[index];
    const RegexWidth& width = m_program.widths[node.d];
    const uint32_t before = Offset(m_at);
    // Too little text lies before this place for the body to match. That makes a negative test
    // hold, sends a condition to its other branch at node.e, and fails a plain test.
    if (width.min > before) {
        const bool holds = (node.flags & CRegexNode::Negative) != 0;
        m_node = holds ? node.next : node.e;
        return holds || (node.flags & CRegexNode::Condition);
    }
    // The furthest start comes first, and Backtrack moves it forward by one each time the body
    // fails. At position 5 with widths 2 to 4, the starts are 1, 2 and 3.
    const uint32_t start = before - std::min(width.max, before);
    const auto frame = static_cast<uint32_t>(m_stack.GetCount());
    m_stack.Push(ERegexRecord::Frame, index, before, m_frame, start);
    m_frame = frame;
    SaveGroups(node.b, node.c);
    m_at = m_begin + start;
    m_node = node.a;
    return true;
}

void CRegexMatcher::Undo(const CRegexRecord& record) {
    switch (static_cast<ERegexRecord>(record.kind)) {
        case ERegexRecord::Capture:
            m_captures[record.index] = {record.a, record.b};
            break;
        case ERegexRecord::Start:
            m_starts[record.index] = record.a;
            break;
        case ERegexRecord::Loop:
            m_loops[record.index] = {record.a, record.b, record.c};
            break;
        // Choices, frames and Nothing hold no value to put back.
        default:
            break;
    }
}

void CRegexMatcher::UndoFrame() {
    // Undone from the top down, so where a value was saved several times the oldest one is left in
    // the end. Untried choices of the body are dropped on the way.
    while (m_stack.GetCount() > m_frame + size_t{1}) {
        Undo(m_stack.GetTop());
        m_stack.Pop();
    }
    m_frame = m_stack.GetTop().b;
    m_stack.Pop();
}

// The body of a test has matched up to here.
bool CRegexMatcher::EndTest(uint32_t index) {
    const CRegexNode& node = m_nodes[index];
    const uint32_t frame = m_frame;
    // A copy, because the stack is cut below while the record is still needed.
    const CRegexRecord record = m_stack[frame];
    const bool isBehind = node.kind == ERegexNode::Lookbehind;
    // The body must end where the look-behind was asked. The frame stays, so failing here leads to
    // the body's other ways first and then to a later start.
    if (isBehind && Offset(m_at) != record.a)
        return false;
    // An independent group keeps the text it took; the other tests take none.
    if (node.kind != ERegexNode::Independent)
        m_at = m_begin + record.a;
    // The body of a negative test has matched, so the test fails: all it did is undone, and only a
    // condition has another branch to go to.
    if (node.flags & CRegexNode::Negative) {
        UndoFrame();
        m_node = node.e;
        return (node.flags & CRegexNode::Condition) != 0;
    }

    // The choices of the body are final, but its groups may have to be put back later.
    m_stack.CutTo(frame + size_t{1} + node.c);
    // Without groups nothing has to be put back, so the frame goes too. Otherwise it becomes
    // Nothing and going back merely restores the groups. A plain look-behind with groups keeps its
    // frame, because a later start may capture different text.
    if (node.c == 0)
        m_stack.CutTo(frame);
    else if (!isBehind || (node.flags & CRegexNode::Condition))
        m_stack[frame].kind = static_cast<uint32_t>(ERegexRecord::Nothing);
    m_frame = record.b;
    m_node = node.next;
    return true;
}

void CRegexMatcher::Recurse(uint32_t index) {
    const uint32_t position = Offset(m_at);
    // Going in again without having taken a character would never end, so the recursion counts as
    // an empty match.
    if (position == m_recursionStart) {
        // The pattern would begin again where it has just begun.
        m_node = m_nodes[index].next;
        return;
    }
    const auto frame = static_cast<uint32_t>(m_stack.GetCount());
    m_stack.Push(ERegexRecord::Frame, index, position, m_frame, m_recursionStart);
    m_frame = frame;
    // The inner level uses the same captures, starts and loops as the outer one. All are saved
    // here, and put back whether the recursion succeeds, through UndoFrame, or fails, through
    // Backtrack.
    SaveGroups(1, m_program.groupCount - 1);
    for (uint32_t i = 1; i < m_program.groupCount; ++i)
        m_stack.Push(ERegexRecord::Start, i, m_starts[i]);
    for (uint32_t i = 0; i < m_program.loopCount; ++i)
        m_stack.Push(ERegexRecord::Loop, i, m_loops[i].rounds, m_loops[i].previousEnd, m_loops[i].currentEnd);
    m_recursionStart = position;
    m_node = m_program.root;
}

void CRegexMatcher::EndRecursion() {
    // Copied before UndoFrame takes it off. m_at is not touched, so the text taken by the
    // recursion counts, while its captures and remaining choices are gone.
    const CRegexRecord record = m_stack[m_frame];
    UndoFrame();
    m_recursionStart = record.c;
    m_node = m_nodes[record.index].next;
}

// --- The walk ---

// Goes back to the last choice and takes its next way. False when there is none left.
bool CRegexMatcher::Backtrack() {
    while (!m_stack.IsEmpty()) {
        // The reference serves to change a record in place; the copy stays valid once the record
        // is popped or the stack grows.
        CRegexRecord& top = m_stack.GetTop();
        const CRegexRecord record = top;
        // For Capture, Start and Loop records the index is no node and may lie beyond the nodes.
        // Node 0 then fills in, and those cases do not use it.
        const CRegexNode& node = m_nodes[record.index < m_program.nodes.size() ? record.index : 0];
        switch (static_cast<ERegexRecord>(record.kind)) {
            case ERegexRecord::Resume:
                m_stack.Pop();
                m_at = m_begin + record.a;
                m_node = record.index;
                return true;
            case ERegexRecord::Alternate:
                // Popped first, as TakeAlternative pushes a new record if there is yet another
                // alternative.
                m_stack.Pop();
                m_at = m_begin + record.a;
                if (TakeAlternative(record.index, record.b))
                    return true;
                break;
            case ERegexRecord::Greedy: {
                const CRegexFirst& follow = m_program.firsts[node.d];
                const wchar_t* const least = m_begin + record.a;
                // Gives back one character, then more until what follows can begin. With least 1
                // and last 4, the places are 3, 2 and 1. The record is popped on reaching the
                // least, so b stays above a in one that remains.
                const wchar_t* at = m_begin + record.b - 1;
                while (at > least && !follow.Allows(at, m_end))
                    --at;
                if (at > least)
                    top.b = Offset(at);
                else
                    m_stack.Pop();
                // The loop above stops at the least place without having asked the follow set
                // there.
                if (at == least && !follow.Allows(at, m_end))
                    break;
                m_at = at;
                m_node = node.next;
                return true;
            }
            case ERegexRecord::Lazy: {
                const wchar_t* const at = GrowLazily(node, m_begin + record.a, record.b);
                if (!at) {
                    m_stack.Pop();
                    break;
                }
                // What remains shrinks by the distance grown: with 5 more allowed, going from 10
                // to 13 leaves 2. At 0 the record stays until the next visit, when GrowLazily
                // gives null and it is popped.
                if (record.b != REGEX_UNBOUNDED)
                    top.b = record.b - (Offset(at) - record.a);
                top.a = Offset(at);
                m_at = at;
                m_node = node.next;
                return true;
            }
            case ERegexRecord::Frame: {
                // Arriving here means that the body has no way left; the records above have
                // already put its values back.
                m_stack.Pop();
                m_frame = record.b;
                if (node.kind == ERegexNode::Recurse) {
                    m_recursionStart = record.c;
                    break;
                }
                // There is a later start that still leaves room for the least width.
                // BeginLookbehind has made sure that the subtraction does not go below zero.
                if (node.kind == ERegexNode::Lookbehind &&
                    record.c < record.a - m_program.widths[node.d].min) {
                    m_frame = static_cast<uint32_t>(m_stack.GetCount());
                    // A new frame with the same end and outer frame, and the groups saved again,
                    // as their records were taken off on the way here.
                    m_stack.Push(ERegexRecord::Frame, record.index, record.a, record.b, record.c + 1);
                    SaveGroups(node.b, node.c);
                    m_at = m_begin + record.c + 1;
                    m_node = node.a;
                    return true;
                }
                // The body failed, so a negative test holds and goes on, a condition takes its
                // other branch, and for a plain test the search for a choice continues below.
                const bool holds = (node.flags & CRegexNode::Negative) != 0;
                if (!holds && !(node.flags & CRegexNode::Condition))
                    break;
                m_at = m_begin + record.a;
                m_node = holds ? node.next : node.e;
                return true;
            }
            default:
                Undo(record);
                m_stack.Pop();
        }
    }
    return false;
}

bool CRegexMatcher::Attempt(const wchar_t* start, bool refuseEmpty) {
    // Leftovers of an earlier attempt go without being undone; the captures are cleared here, and
    // memory already allocated is used again.
    m_stack.CutTo(0);
    m_frame = kNone;
    std::fill(m_captures.begin(), m_captures.end(), CCapture{kNone, kNone});
    // With the recursion start set to the match start, a recursion before any character is taken
    // is passed over.
    m_recursionStart = m_matchStart = Offset(start);
    m_at = start;
    m_node = m_program.root;

    // A case that has set m_node itself uses continue. One that leaves with break moves to
    // node.next if ok, and otherwise has Backtrack set both m_node and m_at.
    for (;;) {
        const CRegexNode& node = m_nodes[m_node];
        bool ok = true;
        switch (node.kind) {
            case ERegexNode::Char:
                if ((ok = m_at < m_end && *m_at == static_cast<wchar_t>(node.a)))
                    ++m_at;
                break;
            case ERegexNode::CharNocase:
            case ERegexNode::Dot:
            case ERegexNode::DotAll:
            case ERegexNode::Set:
                if ((ok = m_at < m_end && MatchesAtom(node, *m_at)))
                    ++m_at;
                break;
            case ERegexNode::String:
                ok = static_cast<size_t>(m_end - m_at) >= node.b &&
                     std::wmemcmp(m_at, &m_program.literals[node.a], node.b) == 0;
                if (ok)
                    m_at += node.b;
                break;
            case ERegexNode::StringNocase: {
                ok = static_cast<size_t>(m_end - m_at) >= node.b;
                // The two case forms lie one after the other in literals: for a length of 3,
                // character 1 may equal entry 1 or entry 4.
                const wchar_t* const lower = &m_program.literals[node.a];
                for (uint32_t i = 0; ok && i < node.b; ++i)
                    ok = m_at[i] == lower[i] || m_at[i] == lower[node.b + i];
                if (ok)
                    m_at += node.b;
                break;
            }
            case ERegexNode::Backref:
            case ERegexNode::BackrefNocase: {
                const CCapture& capture = m_captures[node.a];
                const size_t length = capture.second - capture.first;
                // A group that has not matched makes the reference fail, while one that matched
                // empty text succeeds and takes nothing.
                ok = capture.first != kNone && static_cast<size_t>(m_end - m_at) >= length;
                const wchar_t* const text = m_begin + (ok ? capture.first : 0);
                if (node.kind == ERegexNode::Backref)
                    ok = ok && std::equal(text, text + length, m_at);
                else
                    ok = ok && std::equal(text, text + length, m_at, [](wchar_t a, wchar_t b) {
                             return a == b || RegexToUpper(a) == RegexToUpper(b);
                         });
                if (ok)
                    m_at += length;
                break;
            }

            case ERegexNode::BeginString:
                ok = m_at == m_begin;
                break;
            case ERegexNode::BeginLine:
                ok = m_at == m_begin || m_at[-1] == L'\n';
                break;
            case ERegexNode::EndBeforeFinalNewline:
                // In a text of two letters and a final newline, this holds at 2 and at 3.
                ok = m_at == m_end || (*m_at == L'\n' && m_at + 1 == m_end);
                break;
            case ERegexNode::EndLine:
                ok = m_at == m_end || *m_at == L'\n';
                break;
            case ERegexNode::EndString:
                ok = m_at == m_end;
                break;
            case ERegexNode::WordBoundary:
                ok = IsWordAt(m_at) != IsWordAt(m_at - 1);
                break;
            case ERegexNode::NotWordBoundary:
                ok = IsWordAt(m_at) == IsWordAt(m_at - 1);
                break;
            case ERegexNode::WordStart:
                ok = IsWordAt(m_at) && !IsWordAt(m_at - 1);
                break;
            case ERegexNode::WordEnd:
                ok = !IsWordAt(m_at) && IsWordAt(m_at - 1);
                break;

            case ERegexNode::Repeat: {
                const CRegexNode& atom = m_nodes[node.a];
                const bool lazy = (node.flags & CRegexNode::Lazy) != 0;
                // Lazy takes just the least number and greedy as many as it can, so one count also
                // shows whether the least is there.
                const size_t count = CountAtoms(atom, m_at, lazy ? node.b : node.c);
                if (count < node.b) {
                    ok = false;
                    break;
                }
                if (lazy) {
                    m_at += count;
                    const uint32_t more = node.c == REGEX_UNBOUNDED ? REGEX_UNBOUNDED : node.c - node.b;
                    // Pushed before the follow set is asked, so that a refusal there goes straight
                    // to growing the run.
                    if (more)
                        m_stack.Push(ERegexRecord::Lazy, m_node, Offset(m_at), more);
                    ok = m_program.firsts[node.d].Allows(m_at, m_end);
                    break;
                }
                // Nothing to give back at the least count, and a possessive run never gives back.
                // For 2 to 5 characters with 4 found at position 10, the record holds 12 and 14.
                if (count > node.b && !(node.flags & CRegexNode::Possessive))
                    m_stack.Push(ERegexRecord::Greedy, m_node, Offset(m_at) + node.b,
                                 Offset(m_at) + static_cast<uint32_t>(count));
                m_at += count;
                ok = m_program.firsts[node.d].Allows(m_at, m_end);
                break;
            }
            case ERegexNode::Alternate:
                if (TakeAlternative(m_node, 0))
                    continue;
                ok = false;
                break;
            case ERegexNode::LoopBegin: {
                CLoop& loop = m_loops[node.a];
                // With an empty stack there is no choice to return to, so no old value is needed.
                // Group starts and captures follow the same rule.
                if (!m_stack.IsEmpty())
                    m_stack.Push(ERegexRecord::Loop, node.a, loop.rounds, loop.previousEnd, loop.currentEnd);
                loop = {0, kNone, Offset(m_at)};
                if (BeginRound(m_node))
                    continue;
                ok = false;
                break;
            }
            case ERegexNode::LoopEnd: {
                const CRegexNode& begin = m_nodes[node.a];
                CLoop& loop = m_loops[begin.a];
                const uint32_t end = Offset(m_at);
                // Three rounds of a body that can be empty, at position 5: the first ends at 5 and
                // is counted, as there is no previous end yet. The second ends at 5 again, equal
                // to both ends, and the loop is left.
                const bool hasEnough = begin.c == REGEX_UNBOUNDED && loop.rounds + 1 >= begin.b;
                if (end == loop.currentEnd && (hasEnough || end == loop.previousEnd)) {
                    // A round that takes nothing ends a loop without a limit. Where the rounds are counted, a
                    // second one in a row does, and stands for all the others.
                    m_node = begin.next;
                    continue;
                }
                if (!m_stack.IsEmpty())
                    m_stack.Push(ERegexRecord::Loop, begin.a, loop.rounds, loop.previousEnd, loop.currentEnd);
                loop = {loop.rounds + 1, loop.currentEnd, end};
                if (BeginRound(node.a))
                    continue;
                ok = false;
                break;
            }
            case ERegexNode::GroupBegin:
                if (!(node.flags & CRegexNode::NoUndoStart) && !m_stack.IsEmpty())
                    m_stack.Push(ERegexRecord::Start, node.a, m_starts[node.a]);
                // Kept apart from the capture until the group ends, so a reference inside the
                // group still sees what the last round captured.
                m_starts[node.a] = Offset(m_at);
                break;
            case ERegexNode::GroupEnd: {
                CCapture& capture = m_captures[node.a];
                if (!m_stack.IsEmpty())
                    m_stack.Push(ERegexRecord::Capture, node.a, capture.first, capture.second);
                capture = {m_starts[node.a], Offset(m_at)};
                break;
            }

            case ERegexNode::Lookahead:
            case ERegexNode::Independent:
                BeginTest(m_node);
                continue;
            case ERegexNode::Lookbehind:
                if (BeginLookbehind(m_node))
                    continue;
                ok = false;
                break;
            case ERegexNode::AssertEnd:
                if (EndTest(node.a))
                    continue;
                ok = false;
                break;
            case ERegexNode::IfGroup: {
                // A group number beyond the captures counts as a group that has not matched.
                const bool took = node.a < m_captures.size() && m_captures[node.a].first != kNone;
                m_node = took ? node.next : node.e;
                continue;
            }
            case ERegexNode::Recurse:
                Recurse(m_node);
                continue;
            case ERegexNode::Nothing:
                break;
            case ERegexNode::End:
                // End is shared by the whole pattern and its recursions; the innermost frame is
                // taken to be the recursion that ends here.
                if (m_frame != kNone) {
                    EndRecursion();
                    continue;
                }
                // Refused as a failure rather than by giving up, so another way from the same
                // start can still give a match that is not empty.
                if (refuseEmpty && m_at == start) {
                    ok = false;
                    break;
                }
                m_matchEnd = Offset(m_at);
                return true;
        }
        if (ok)
            m_node = node.next;
        else if (!Backtrack())
            return false;
    }
}
