#include "regex/RegexAnalysis.h"

#include <algorithm>
#include <utility>

#include "regex/RegexProgram.h"

RegexWidth operator+(const RegexWidth& a, const RegexWidth& b) {
    const auto sum = [](uint32_t x, uint32_t y) { return x > REGEX_UNBOUNDED - y ? REGEX_UNBOUNDED : x + y; };
    return {sum(a.min, b.min), sum(a.max, b.max)};
}

RegexWidth RegexRepeatedWidth(const RegexWidth& width, uint32_t min, uint32_t max) {
    const auto product = [](uint32_t x, uint32_t y) {
        if (x == 0 || y == 0)
            return 0u;
        const uint64_t result = uint64_t{x} * y;
        return x == REGEX_UNBOUNDED || y == REGEX_UNBOUNDED || result > REGEX_UNBOUNDED
                   ? REGEX_UNBOUNDED
                   : static_cast<uint32_t>(result);
    };
    return {product(width.min, min), product(width.max, max)};
}

wchar_t CRegexFirst::GetSingle() const {
    if (any || atEnd || high)
        return 0;
    wchar_t single = 0;
    for (int i = 0; i < 4; ++i) {
        if (!low[i])
            continue;
        if (single || (low[i] & (low[i] - 1)))
            return 0;
        single = static_cast<wchar_t>(i * 64 + __builtin_ctzll(low[i]));
    }
    return single;
}

namespace {

class CAnalyser {
public:
    explicit CAnalyser(CRegexProgram& program) : m_program(program) {}
    void Run();

private:
    CRegexNode& Node(uint32_t index) { return m_program.nodes[index]; }
    void TakeOutJoins();
    void FindFirsts();
    void FindPossessive();
    void FindSimpleGroups();
    void PrepareSearch();

    CRegexFirst GetFirst(uint32_t node) {
        CRegexFirst first;
        m_steps = 0;
        m_loops.clear();
        AddFirst(node, 0, &first);
        return first;
    }
    void AddFirst(uint32_t node, int depth, CRegexFirst* first);
    void AddAtom(const CRegexNode& node, CRegexFirst* first) const;
    bool LeadsToEnd(uint32_t node);
    bool StopsAtWordEnd(const CRegexNode& repeat);

    // Beyond these, nothing is known.
    static constexpr int kMostSteps = 400;
    static constexpr int kMostDepth = 60;

    CRegexProgram& m_program;
    int m_steps = 0;
    std::vector<uint32_t> m_loops;  // those that the present question has entered
};

void CAnalyser::Run() {
    TakeOutJoins();
    // The second round knows the answers of the first one for what comes later in the pattern.
    for (CRegexAlternative& alternative : m_program.alternatives)
        alternative.first.any = true;
    FindFirsts();
    FindFirsts();
    FindPossessive();
    FindSimpleGroups();
    PrepareSearch();
}

void CAnalyser::TakeOutJoins() {
    const auto resolve = [&](uint32_t& link) {
        uint32_t target = link;
        while (target != REGEX_NO_NODE && Node(target).kind == ERegexNode::Nothing)
            target = Node(target).next;
        // The whole chain now leads straight to its end, so that long ones are walked once.
        for (uint32_t at = link; at != target && Node(at).kind == ERegexNode::Nothing;)
            at = std::exchange(Node(at).next, target);
        link = target;
    };
    for (size_t i = 0; i < m_program.nodes.size(); ++i) {
        CRegexNode& node = m_program.nodes[i];
        resolve(node.next);
        resolve(node.e);
        if (node.kind == ERegexNode::LoopBegin)
            resolve(node.d);
        if (node.kind == ERegexNode::Lookahead || node.kind == ERegexNode::Lookbehind ||
            node.kind == ERegexNode::Independent)
            resolve(node.a);
    }
    for (CRegexAlternative& alternative : m_program.alternatives)
        resolve(alternative.node);
    resolve(m_program.root);
}

void CAnalyser::AddAtom(const CRegexNode& node, CRegexFirst* first) const {
    switch (node.kind) {
        case ERegexNode::Char:
            first->Add(static_cast<wchar_t>(node.a));
            break;
        case ERegexNode::CharNocase:
            first->Add(static_cast<wchar_t>(node.a));
            first->Add(static_cast<wchar_t>(node.b));
            break;
        case ERegexNode::Set: {
            const CRegexCharSet& set = *m_program.sets[node.a];
            for (int i = 0; i < 4; ++i)
                first->low[i] |= set.GetLowBits()[i];
            first->high |= set.MayHaveHigh();
            break;
        }
        default: {
            CRegexFirst all;
            all.low.fill(~uint64_t{0});
            all.high = true;
            if (node.kind == ERegexNode::Dot)
                all.low[0] &= ~(uint64_t{1} << L'\n');
            first->Add(all);
        }
    }
}

void CAnalyser::AddFirst(uint32_t index, int depth, CRegexFirst* first) {
    while (!first->any) {
        if (++m_steps > kMostSteps || depth > kMostDepth) {
            first->any = true;
            return;
        }
        const CRegexNode& node = Node(index);
        switch (node.kind) {
            case ERegexNode::Char:
            case ERegexNode::CharNocase:
            case ERegexNode::Dot:
            case ERegexNode::DotAll:
            case ERegexNode::Set:
                AddAtom(node, first);
                return;
            case ERegexNode::String:
                first->Add(m_program.literals[node.a]);
                return;
            case ERegexNode::StringNocase:
                first->Add(m_program.literals[node.a]);
                first->Add(m_program.literals[node.a + node.b]);
                return;
            case ERegexNode::Repeat:
                AddAtom(Node(node.a), first);
                if (node.b > 0)
                    return;
                break;
            case ERegexNode::Alternate:
                for (uint32_t i = 0; i < node.b; ++i)
                    first->Add(m_program.alternatives[node.a + i].first);
                return;
            case ERegexNode::LoopBegin:
            case ERegexNode::LoopEnd: {
                const uint32_t begin = node.kind == ERegexNode::LoopBegin ? index : node.a;
                if (std::find(m_loops.begin(), m_loops.end(), begin) == m_loops.end()) {
                    m_loops.push_back(begin);
                    AddFirst(Node(begin).d, depth + 1, first);
                    if (node.kind == ERegexNode::LoopBegin && node.b > 0)
                        return;
                }
                index = Node(begin).next;
                continue;
            }
            case ERegexNode::EndString:
                first->atEnd = true;
                return;
            case ERegexNode::EndLine:
            case ERegexNode::EndBeforeFinalNewline:
                first->atEnd = true;
                first->Add(L'\n');
                return;
            case ERegexNode::Independent:
                index = node.a;
                continue;
            case ERegexNode::Lookahead:
            case ERegexNode::Lookbehind:
                if (node.flags & CRegexNode::Condition)
                    AddFirst(node.e, depth + 1, first);
                break;
            case ERegexNode::IfGroup:
                AddFirst(node.e, depth + 1, first);
                break;
            case ERegexNode::Backref:
            case ERegexNode::BackrefNocase:
            case ERegexNode::Recurse:
            case ERegexNode::AssertEnd:  // a finished test is never asked again, so what follows it must not
                                         // choose in it
            case ERegexNode::End:
                first->any = true;
                return;
            default:
                break;  // tests at a place: what follows them begins there too
        }
        index = node.next;
    }
}

void CAnalyser::FindFirsts() {
    for (CRegexAlternative& alternative : m_program.alternatives)
        alternative.first = GetFirst(alternative.node);
    m_program.firsts.clear();
    for (size_t i = 0; i < m_program.nodes.size(); ++i) {
        const ERegexNode kind = m_program.nodes[i].kind;
        if (kind != ERegexNode::Repeat && kind != ERegexNode::LoopBegin)
            continue;
        const auto place = static_cast<uint32_t>(m_program.firsts.size());
        if (kind == ERegexNode::LoopBegin) {
            m_program.nodes[i].e = place;
            m_program.firsts.push_back(GetFirst(m_program.nodes[i].d));
        } else {
            m_program.nodes[i].d = place;
        }
        m_program.firsts.push_back(GetFirst(m_program.nodes[i].next));
        if (kind == ERegexNode::Repeat)
            m_program.nodes[i].e = static_cast<uint32_t>(m_program.firsts.back().GetSingle());
    }
}

// True when a match is certain from here.
bool CAnalyser::LeadsToEnd(uint32_t index) {
    while (Node(index).kind == ERegexNode::GroupEnd)
        index = Node(index).next;
    return Node(index).kind == ERegexNode::End;
}

void CAnalyser::FindPossessive() {
    for (CRegexNode& node : m_program.nodes) {
        if (node.kind != ERegexNode::Repeat)
            continue;
        CRegexFirst atom;
        AddAtom(Node(node.a), &atom);
        // Where no character of the repetition can be what follows, giving some back never helps. Then the
        // lazy form takes the same characters as the greedy one.
        if (!atom.Meets(m_program.firsts[node.d])) {
            node.flags |= CRegexNode::Possessive;
            node.flags &= ~CRegexNode::Lazy;
        } else if (!(node.flags & CRegexNode::Lazy) && (LeadsToEnd(node.next) || StopsAtWordEnd(node))) {
            node.flags |= CRegexNode::Possessive;
        }
    }
}

// Word characters, then the end of the word: nothing shorter ends there.
bool CAnalyser::StopsAtWordEnd(const CRegexNode& repeat) {
    const ERegexNode next = Node(repeat.next).kind;
    if (next != ERegexNode::WordBoundary && next != ERegexNode::WordEnd)
        return false;
    const CRegexNode& atom = Node(repeat.a);
    const CRegexCharSet& word = CRegexCharSet::Word();
    if (atom.kind == ERegexNode::Char)
        return word.Contains(static_cast<wchar_t>(atom.a));
    return atom.kind == ERegexNode::Set &&
           (m_program.sets[atom.a] == &word || m_program.sets[atom.a] == &CRegexCharSet::Digit());
}

void CAnalyser::FindSimpleGroups() {
    for (CRegexNode& begin : m_program.nodes) {
        if (begin.kind != ERegexNode::GroupBegin)
            continue;
        uint32_t at = begin.next;
        while (Node(at).kind < ERegexNode::Repeat ||
               (Node(at).kind == ERegexNode::Repeat && (Node(at).flags & CRegexNode::Possessive)))
            at = Node(at).next;
        if (Node(at).kind == ERegexNode::GroupEnd && Node(at).a == begin.a)
            begin.flags |= CRegexNode::NoUndoStart;
    }
}

void CAnalyser::PrepareSearch() {
    m_program.first = GetFirst(m_program.root);
    m_program.firstChar = m_program.first.GetSingle();

    uint32_t entry = m_program.root;
    while (Node(entry).kind == ERegexNode::GroupBegin)
        entry = Node(entry).next;
    const CRegexNode& node = Node(entry);
    if (node.kind == ERegexNode::String)
        m_program.searcher =
            std::make_unique<CRegexLiteralSearcher>(m_program.literals.substr(node.a, node.b), L"");
    else if (node.kind == ERegexNode::StringNocase)
        m_program.searcher = std::make_unique<CRegexLiteralSearcher>(
            m_program.literals.substr(node.a, node.b), m_program.literals.substr(node.a + node.b, node.b));

    // A pattern that begins at the start of the text, or takes everything before it, has one place to be
    // tried.
    const CRegexNode& root = Node(m_program.root);
    if (root.kind == ERegexNode::BeginString) {
        m_program.scanBackward = false;
        m_program.scanAllPositions = false;
    } else if (root.kind == ERegexNode::Repeat && Node(root.a).kind == ERegexNode::DotAll && root.b <= 1 &&
               root.c == REGEX_UNBOUNDED && !m_program.scanBackward) {
        m_program.scanAllPositions = false;
    }
}

}  // namespace

void AnalyseProgram(CRegexProgram& program) {
    CAnalyser(program).Run();
}
