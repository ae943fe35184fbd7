/*
 * Turns the text of a pattern into a graph of nodes in a single pass, with no syntax tree in
 * between. Parse takes one atom after another; each becomes a piece with an entry and an open
 * tail, which Append hangs on the current branch of the innermost group in m_open. Plain
 * characters wait in that group's literal until something else forces them out as one node.
 * Closing a group joins its branches into one piece, reads a quantifier where one may stand, and
 * hands the piece to the group around it. Nodes name each other by index, and m_flags holds the
 * switches in force at m_at. A syntax error leaves as CRegexSyntaxError with an offset into the
 * pattern.
 */
#include "regex/RegexParser.h"

#include <algorithm>
#include <utility>

#include "regex/RegexAnalysis.h"
#include "regex/RegexPattern.h"
#include "regex/RegexProgram.h"

namespace {

constexpr wchar_t kEscape = 0x1B;
constexpr uint32_t kMostBackref = 999;

bool IsOctal(wchar_t c) {
    return c >= L'0' && c <= L'7';
}
bool IsDigit(wchar_t c) {
    return c >= L'0' && c <= L'9';
}
// -1 for anything that is no hex digit, so callers test for >= 0. Setting bit 0x20 folds capitals:
// F is 0x46, becomes 0x66 and gives 15.
int HexValue(wchar_t c) {
    if (IsDigit(c))
        return c - L'0';
    const wchar_t lower = c | 0x20;
    return lower >= L'a' && lower <= L'f' ? lower - L'a' + 10 : -1;
}
// Only a to z are raised to capitals before bit 0x40 is flipped: both c and C give 3, and [ (0x5B)
// gives 0x1B.
wchar_t ControlCharacter(wchar_t c) {
    return (c >= L'a' && c <= L'z' ? c - L'a' + L'A' : c) ^ 0x40;
}
// \a \f \n \r \t and, inside sets, \v; 0 for any other letter.
wchar_t CEscape(wchar_t letter) {
    // \v is left to ParseSetEscape. 0 can mean "none" because no letter here stands for the null
    // character.
    switch (letter) {
        case L'a':
            return 7;
        case L'f':
            return 0x0C;
        case L'n':
            return 0x0A;
        case L'r':
            return 0x0D;
        case L't':
            return 9;
        default:
            return 0;
    }
}

// A piece of the graph: it is entered at one node and left through the next of another.
struct CPiece {
    // The tail's next stays open until the piece is put in place. Entry and tail are the same node
    // when that node's own next is the way out.
    uint32_t entry = REGEX_NO_NODE, tail = REGEX_NO_NODE;
    // Least and most characters the piece can take up.
    RegexWidth width;
    bool IsEmpty() const { return entry == REGEX_NO_NODE; }
};

// Whole is the pattern itself at the bottom of the stack. IfGroup chooses by a group's number,
// IfTest by a look-around.
enum class EGroup { Whole, Capture, Plain, Independent, Lookahead, Lookbehind, IfGroup, IfTest };

// What must be remembered about a group between its opening and its closing parenthesis.
struct COpenGroup {
    EGroup kind = EGroup::Whole;
    size_t position = 0;      // of the opening parenthesis
    uint32_t outerFlags = 0;  // in force again after the group
    uint32_t number = 0;      // of a capturing group, or the one that a condition asks for
    // The group count at the opening. Subtracted from the count at the close, it tells how many
    // captures lie inside.
    uint32_t groupsBefore = 0;
    bool negative = false;
    bool isCondition = false;  // the test of the group around it
    // For IfTest: the look-around's node, put here by CloseGroup when the test closes.
    uint32_t condition = REGEX_NO_NODE;
    // Finished branches in the order written; the one being read is in current.
    std::vector<CPiece> alternatives;
    CPiece current;
    // Plain characters that are not yet a node.
    std::wstring literal;
    // Holds for the whole literal, so AddCharacter flushes before a character with another setting
    // joins.
    bool literalNocase = false;
};

// Good for one pattern: Parse gives the program away at its end.
class CParser {
public:
    // Keeps pointers into the pattern, which must outlive the parser.
    CParser(const std::wstring& pattern, uint32_t flags)
        : m_begin(pattern.data()), m_at(m_begin), m_end(m_begin + pattern.size()), m_flags(flags) {}

    std::unique_ptr<const CRegexProgram> Parse();

private:
    // Without a position the error is reported at m_at.
    [[noreturn]] void Fail(const char* what, const wchar_t* where = nullptr) const {
        throw CRegexSyntaxError(what, static_cast<size_t>((where ? where : m_at) - m_begin));
    }
    bool Has(uint32_t flag) const { return (m_flags & flag) != 0; }
    bool AtEnd() const { return m_at == m_end; }
    bool Take(wchar_t c) {
        if (AtEnd() || *m_at != c)
            return false;
        ++m_at;
        return true;
    }
    void SkipFreeSpace();
    uint32_t ParseDecimal(uint32_t limit);

    // The reference is lost once Open pushes another group, since m_open may then move.
    COpenGroup& Group() { return m_open.back(); }
    // The reference is good only until the next AddNode, which may move the nodes. Indexes stay
    // valid, so those are what gets stored.
    CRegexNode& Node(uint32_t index) { return m_program->nodes[index]; }
    uint32_t AddNode(ERegexNode kind, uint32_t a = 0, uint32_t b = 0);
    CPiece Single(uint32_t node, uint32_t width) { return {node, node, {width, width}}; }
    void Append(const CPiece& piece);
    void FlushLiteral();
    uint32_t AddSet(const CRegexCharSet& predefined);
    uint32_t AddOwnSet(std::unique_ptr<CRegexCharSet> set);

    void ParseAtom();
    void ParseEscape();
    void ParseQuoted();
    void ParseSet();
    wchar_t ParseSetEscape(const wchar_t* open);
    void AddCharacter(wchar_t c);
    void AddAssertion(ERegexNode kind) { Append(Single(AddNode(kind), 0)); }

    void OpenGroup();
    void Open(EGroup kind, const wchar_t* position, uint32_t outerFlags);
    void OpenCondition(const wchar_t* open, uint32_t outerFlags);
    void CloseAlternative();
    void CloseGroup();
    uint32_t JoinAlternatives(COpenGroup& group, uint32_t end, RegexWidth* width);
    uint32_t MergeIntoSet(const COpenGroup& group, uint32_t end);

    bool ParseQuantifier(uint32_t* min, uint32_t* max, bool* lazy);
    CPiece Quantify(CPiece piece);

    const wchar_t* const m_begin;
    const wchar_t* m_at;
    const wchar_t* const m_end;
    uint32_t m_flags;
    std::unique_ptr<CRegexProgram> m_program = std::make_unique<CRegexProgram>();
    std::vector<COpenGroup> m_open;
    // Indexed by a capture's number, with slot 0 for the whole pattern. Open adds an entry just as
    // it hands out a number, which keeps both in step.
    std::vector<RegexWidth> m_groupWidths{{0, REGEX_UNBOUNDED}};  // unknown while a group is open
    uint32_t m_highestBackref = 0;
    const wchar_t* m_highestBackrefAt = nullptr;
};

std::unique_ptr<const CRegexProgram> CParser::Parse() {
    m_open.emplace_back();
    // An open group keeps the loop going at the end of the text, so that the missing parenthesis
    // is reported below.
    while (!AtEnd() || m_open.size() > 1) {
        if (Has(REGEX_FREE_SPACING))
            SkipFreeSpace();
        // Must follow the skipping, which can use up the rest of the text; ParseAtom reads a
        // character without asking.
        if (AtEnd()) {
            if (m_open.size() > 1)
                Fail("Missing closing parenthesis", m_begin + Group().position);
            break;
        }
        ParseAtom();
    }
    // The last branch has no | behind it to close it. This also gives an empty pattern its one
    // branch, which JoinAlternatives relies on.
    CloseAlternative();
    COpenGroup whole = std::move(Group());
    const uint32_t end = AddNode(ERegexNode::End);
    m_program->root = JoinAlternatives(whole, end, &m_program->width);
    // Can only be checked now, as a reference may come before its group: \2(a)(b) is fine because
    // the count ends at 3, with the whole pattern as number 0, whereas \3 fails.
    if (m_highestBackref >= m_program->groupCount)
        Fail("Reference to a group that does not exist", m_highestBackrefAt);
    m_program->scanBackward = Has(REGEX_SCAN_BACKWARD);
    // Comes last, once the root is set and the nodes are linked.
    AnalyseProgram(*m_program);
    return std::move(m_program);
}

// A comment runs to the end of its line; the newline itself is left for the next round of the
// loop.
void CParser::SkipFreeSpace() {
    while (!AtEnd()) {
        if (RegexIsClass(*m_at, REGEX_CLASS_SPACE)) {
            ++m_at;
        } else if (*m_at == L'#') {
            while (!AtEnd() && *m_at != L'\n')
                ++m_at;
        } else {
            return;
        }
    }
}

// Reads digits as long as the value stays within the limit; a digit that leads beyond is left.
uint32_t CParser::ParseDecimal(uint32_t limit) {
    // 64 bits, so that ten times a value within the 32-bit limit plus a digit can't overflow. With
    // no digit at all the result is 0.
    uint64_t value = 0;
    for (; !AtEnd() && IsDigit(*m_at); ++m_at) {
        const uint64_t next = value * 10 + static_cast<uint64_t>(*m_at - L'0');
        if (next > limit) {
            // With this limit a number that is too large counts as unbounded and is read to its
            // last digit. With any other limit reading stops: 1234 under 999 gives 123 and leaves
            // the 4.
            if (limit == REGEX_UNBOUNDED) {
                while (!AtEnd() && IsDigit(*m_at))
                    ++m_at;
                return REGEX_UNBOUNDED;
            }
            break;
        }
        value = next;
    }
    return static_cast<uint32_t>(value);
}

uint32_t CParser::AddNode(ERegexNode kind, uint32_t a, uint32_t b) {
    CRegexNode node;
    node.kind = kind;
    node.a = a;
    node.b = b;
    m_program->nodes.push_back(node);
    return static_cast<uint32_t>(m_program->nodes.size() - 1);
}

void CParser::Append(const CPiece& piece) {
    // Pending characters stand before this piece in the pattern, so they must enter the graph
    // first.
    FlushLiteral();
    CPiece& current = Group().current;
    if (current.IsEmpty()) {
        current = piece;
        return;
    }
    Node(current.tail).next = piece.entry;
    current.tail = piece.tail;
    current.width = current.width + piece.width;
}

void CParser::FlushLiteral() {
    COpenGroup& group = Group();
    // The literal is emptied before the node is appended. Append calls this method again, and that
    // call must find nothing to do.
    const std::wstring text = std::exchange(group.literal, {});
    if (text.empty())
        return;
    std::wstring lower = text, upper = text;
    if (group.literalNocase) {
        std::transform(text.begin(), text.end(), lower.begin(), RegexToLower);
        std::transform(text.begin(), text.end(), upper.begin(), RegexToUpper);
    }
    // Text without letters that differ in case gets the plain node even when case is ignored.
    const bool nocase = lower != upper;
    const auto length = static_cast<uint32_t>(text.size());
    uint32_t node;
    if (length == 1) {
        node =
            nocase ? AddNode(ERegexNode::CharNocase, lower[0], upper[0]) : AddNode(ERegexNode::Char, text[0]);
    } else {
        // The offset is where the text is about to be added, so it must be read before literals
        // grows below.
        node = AddNode(nocase ? ERegexNode::StringNocase : ERegexNode::String,
                       static_cast<uint32_t>(m_program->literals.size()), length);
        // A case-blind string is stored twice, first lower and then upper: Ab has length 2 but
        // adds abAB. The node's length counts one copy.
        m_program->literals += nocase ? lower + upper : text;
    }
    Append(Single(node, length));
}

// For the predefined sets. They are told apart by address, so \d used five times takes one entry.
uint32_t CParser::AddSet(const CRegexCharSet& set) {
    auto& sets = m_program->sets;
    const auto known = std::find(sets.begin(), sets.end(), &set);
    if (known != sets.end())
        return static_cast<uint32_t>(known - sets.begin());
    sets.push_back(&set);
    return static_cast<uint32_t>(sets.size() - 1);
}

// ownSets keeps the set alive, and sets holds a bare pointer to it beside the predefined ones. The
// set itself stays put when either list grows.
uint32_t CParser::AddOwnSet(std::unique_ptr<CRegexCharSet> set) {
    m_program->ownSets.push_back(std::move(set));
    m_program->sets.push_back(m_program->ownSets.back().get());
    return static_cast<uint32_t>(m_program->sets.size() - 1);
}

// --- Atoms ---

void CParser::ParseAtom() {
    // The caller makes sure that a character is left.
    const wchar_t* const start = m_at;
    const wchar_t c = *m_at++;
    switch (c) {
        case L'(':
            OpenGroup();
            return;
        // Only the whole pattern is open at size 1, and that one has no parenthesis to close.
        case L')':
            if (m_open.size() == 1)
                Fail("Closing parenthesis without an opening one", start);
            CloseGroup();
            return;
        case L'|':
            CloseAlternative();
            return;
        // Assertions are appended without looking for a quantifier, so a * behind one ends up at
        // "Nothing to repeat", as does a second * behind a finished repetition.
        case L'^':
            AddAssertion(Has(REGEX_LINE_ANCHORS) ? ERegexNode::BeginLine : ERegexNode::BeginString);
            return;
        case L'$':
            AddAssertion(Has(REGEX_LINE_ANCHORS) ? ERegexNode::EndLine : ERegexNode::EndBeforeFinalNewline);
            return;
        case L'.':
            Append(Quantify(Single(AddNode(Has(REGEX_DOT_ALL) ? ERegexNode::DotAll : ERegexNode::Dot), 1)));
            return;
        case L'[':
            ParseSet();
            return;
        case L'\\':
            ParseEscape();
            return;
        case L'*':
        case L'+':
        case L'?':
            Fail("Nothing to repeat", start);
        default:
            AddCharacter(c);
    }
}

// Looks ahead for a quantifier before it lets the character join the literal. In abc+ the a and b
// are pooled, and c gets a node of its own that Append puts behind ab.
void CParser::AddCharacter(wchar_t c) {
    uint32_t min, max;
    bool lazy;
    const wchar_t* const behind = m_at;
    COpenGroup& group = Group();
    // When there is none, ParseQuantifier has put m_at back itself. When there is one, m_at is
    // reset here so that Quantify can read it again.
    if (ParseQuantifier(&min, &max, &lazy)) {
        // Only this character is repeated, not the run before it.
        m_at = behind;
        const bool nocase = Has(REGEX_IGNORE_CASE) && RegexToLower(c) != RegexToUpper(c);
        Append(Quantify(Single(nocase ? AddNode(ERegexNode::CharNocase, RegexToLower(c), RegexToUpper(c))
                                      : AddNode(ERegexNode::Char, c),
                               1)));
        return;
    }
    // A switch such as (?i) adds no piece and so flushes nothing. In ab(?i)cd it is the c that
    // pushes ab out as a case-sensitive string.
    if (!group.literal.empty() && group.literalNocase != Has(REGEX_IGNORE_CASE))
        FlushLiteral();
    group.literalNocase = Has(REGEX_IGNORE_CASE);
    group.literal += c;
}

void CParser::ParseEscape() {
    // A lone backslash at the very end stands for itself.
    if (AtEnd()) {
        AddCharacter(L'\\');
        return;
    }
    const wchar_t* const start = m_at;
    const wchar_t c = *m_at++;
    const CRegexCharSet* set = nullptr;
    switch (c) {
        case L'd':
            set = &CRegexCharSet::Digit();
            break;
        case L'D':
            set = &CRegexCharSet::NotDigit();
            break;
        case L's':
            set = &CRegexCharSet::Space();
            break;
        case L'S':
            set = &CRegexCharSet::NotSpace();
            break;
        case L'w':
            set = &CRegexCharSet::Word();
            break;
        case L'W':
            set = &CRegexCharSet::NotWord();
            break;
        case L'A':
            AddAssertion(ERegexNode::BeginString);
            return;
        case L'Z':
            AddAssertion(ERegexNode::EndBeforeFinalNewline);
            return;
        case L'z':
            AddAssertion(ERegexNode::EndString);
            return;
        case L'b':
            AddAssertion(ERegexNode::WordBoundary);
            return;
        case L'B':
            AddAssertion(ERegexNode::NotWordBoundary);
            return;
        case L'<':
            AddAssertion(ERegexNode::WordStart);
            return;
        case L'>':
            AddAssertion(ERegexNode::WordEnd);
            return;
        case L'Q':
            ParseQuoted();
            return;
        case L'E':
            Fail("\\E without \\Q", start);
        case L'e':
            AddCharacter(kEscape);
            return;
        case L'c':
            if (AtEnd())
                Fail("Nothing behind \\c");
            AddCharacter(ControlCharacter(*m_at++));
            return;
        // At most two digits are taken, and none at all gives character 0. \x414 is A followed by
        // a plain 4.
        case L'x': {
            wchar_t value = 0;
            for (int i = 0; i < 2 && !AtEnd() && HexValue(*m_at) >= 0; ++i)
                value = value * 16 + HexValue(*m_at++);
            AddCharacter(value);
            return;
        }
        default:
            break;
    }
    if (set) {
        Append(Quantify(Single(AddNode(ERegexNode::Set, AddSet(*set)), 1)));
        return;
    }
    // A letter without a meaning of its own stands for itself.
    if (!IsDigit(c)) {
        const wchar_t special = Has(REGEX_C_ESCAPES) ? CEscape(c) : 0;
        AddCharacter(special ? special : c);
        return;
    }

    // Back to the first digit, since the whole number decides between a reference and an octal
    // character.
    m_at = start;
    if (c != L'0') {
        const uint32_t number = ParseDecimal(kMostBackref);
        // One digit other than 0 is a reference even if its group is still to come. A longer
        // number is one only if that many groups have been opened: \12 needs twelve, and is
        // otherwise octal 12, a newline.
        if (number < 10 || number < m_program->groupCount) {
            // Only the highest number is kept, with its place, for Parse to check against the
            // final count.
            if (number > m_highestBackref) {
                m_highestBackref = number;
                m_highestBackrefAt = start;
            }
            const uint32_t node =
                AddNode(Has(REGEX_IGNORE_CASE) ? ERegexNode::BackrefNocase : ERegexNode::Backref, number);
            // A group that is still open or not yet met has an unknown width, so the widest range
            // is assumed.
            const RegexWidth width =
                number < m_groupWidths.size() ? m_groupWidths[number] : RegexWidth{0, REGEX_UNBOUNDED};
            Append(Quantify({node, node, width}));
            return;
        }
        m_at = start;
    }
    // 8 and 9 can't begin an octal number. \89 without 89 groups is a plain 8, and the 9 is read
    // next.
    if (!IsOctal(c)) {
        ++m_at;
        AddCharacter(c);
        return;
    }
    // Up to three octal digits: \101 is A, and \0 with no octal digit behind it is the null
    // character.
    wchar_t value = 0;
    for (int i = 0; i < 3 && !AtEnd() && IsOctal(*m_at); ++i)
        value = value * 8 + (*m_at++ - L'0');
    AddCharacter(value);
}

void CParser::ParseQuoted() {
    static constexpr wchar_t kClose[] = L"\\E";
    // Without \E the quoted text runs to the end of the pattern.
    const wchar_t* const close = std::search(m_at, m_end, kClose, kClose + 2);
    if (close != m_at) {
        // The assignment below replaces the literal, so what is pending must go out first.
        FlushLiteral();
        Group().literal.assign(m_at, close);
        Group().literalNocase = Has(REGEX_IGNORE_CASE);
        // Flushed at once, so later characters don't join it. A quantifier behind \E finds nothing
        // to repeat.
        FlushLiteral();
    }
    m_at = close == m_end ? m_end : close + 2;
}

// --- Sets ---

wchar_t CParser::ParseSetEscape(const wchar_t* open) {
    // A set must still be closed behind any escape, so running out of text here is reported at the
    // opening bracket.
    const auto demandMore = [&] {
        if (AtEnd())
            Fail("Missing closing bracket", open);
    };
    demandMore();
    const wchar_t c = *m_at++;
    if (Has(REGEX_C_ESCAPES)) {
        if (c == L'v')
            return 0x0B;
        if (const wchar_t special = CEscape(c))
            return special;
    }
    uint32_t value = 0;
    // Inside a set digits are never a reference, and any number of them is read. The mask keeps
    // the value from overflowing, and the cast then keeps what fits a wchar_t.
    if (IsOctal(c)) {
        --m_at;
        for (; !AtEnd() && IsOctal(*m_at); ++m_at)
            value = (value * 8 + static_cast<uint32_t>(*m_at - L'0')) & 0x7FFFFFFF;
        demandMore();
        return static_cast<wchar_t>(value);
    }
    // \b is a backspace here, not the word boundary it is outside sets.
    switch (c) {
        case L'b':
            return 8;
        case L'e':
            return kEscape;
        case L'c':
            demandMore();
            return ControlCharacter(*m_at++);
        case L'x':
            for (; !AtEnd() && HexValue(*m_at) >= 0; ++m_at)
                value = (value * 16 + static_cast<uint32_t>(HexValue(*m_at))) & 0x7FFFFFFF;
            demandMore();
            return static_cast<wchar_t>(value);
        default:
            return c;
    }
}

void CParser::ParseSet() {
    // The position of a name is the number of its class bit, because the class is formed as 1 <<
    // i. The order must match the REGEX_CLASS_ bits.
    static constexpr const wchar_t* kNames[REGEX_CLASS_COUNT] = {L"alnum", L"alpha", L"blank", L"cntrl",
                                                                 L"digit", L"graph", L"lower", L"print",
                                                                 L"punct", L"space", L"upper", L"xdigit"};
    const wchar_t* const open = m_at - 1;
    auto set = std::make_unique<CRegexCharSet>();
    // Taken before the first element, so that ] counts as a plain character in both []a] and
    // [^]a].
    if (Take(L'^'))
        set->Negate();

    // What the next element is: a character, or something that is added at once and can't be the end of a
    // range.
    enum class EElement { End, Character, Added };
    wchar_t character = 0;
    // Leaves a single character in the variable above, for the caller to add alone or as one end
    // of a range.
    const auto takeElement = [&](bool first) {
        if (AtEnd())
            Fail("Missing closing bracket", open);
        const wchar_t c = *m_at++;
        if (c == L']' && !first)
            return EElement::End;
        // When no class name fits, the bracket falls through and is a plain character.
        if (c == L'[' && !AtEnd() && *m_at == L':') {
            const bool negated = m_end - m_at > 1 && m_at[1] == L'^';
            for (int i = 0; i < REGEX_CLASS_COUNT; ++i) {
                const std::wstring name = std::wstring(negated ? L":^" : L":") + kNames[i] + L":]";
                // The length is compared first so that the comparison can't run past the end of
                // the pattern.
                if (static_cast<size_t>(m_end - m_at) < name.size() ||
                    !std::equal(name.begin(), name.end(), m_at))
                    continue;
                m_at += name.size();
                auto classes = static_cast<uint16_t>(1 << i);
                // When case is ignored, either of the two classes must take letters of both cases.
                if (Has(REGEX_IGNORE_CASE) && (classes & (REGEX_CLASS_LOWER | REGEX_CLASS_UPPER)))
                    classes = REGEX_CLASS_LOWER | REGEX_CLASS_UPPER;
                negated ? set->AddNegatedClass(classes) : set->AddClass(classes);
                return EElement::Added;
            }
        }
        if (c != L'\\') {
            character = c;
            return EElement::Character;
        }
        // At the end of the text 0 matches no letter, and ParseSetEscape then reports the missing
        // bracket.
        const wchar_t letter = AtEnd() ? 0 : *m_at;
        const CRegexCharSet* predefined = letter == L'd'   ? &CRegexCharSet::Digit()
                                          : letter == L'D' ? &CRegexCharSet::NotDigit()
                                          : letter == L's' ? &CRegexCharSet::Space()
                                          : letter == L'S' ? &CRegexCharSet::NotSpace()
                                          : letter == L'w' ? &CRegexCharSet::Word()
                                          : letter == L'W' ? &CRegexCharSet::NotWord()
                                                           : nullptr;
        if (predefined) {
            ++m_at;
            set->AddSet(predefined);
            return EElement::Added;
        }
        character = ParseSetEscape(open);
        return EElement::Character;
    };

    // Each round starts with an element already read. Only a single character can begin a range.
    for (EElement element = takeElement(true); element != EElement::End;) {
        if (element == EElement::Added) {
            element = takeElement(false);
            continue;
        }
        // Copied, because reading the other end of the range overwrites it.
        const wchar_t low = character;
        const wchar_t* const dash = m_at;
        if (!Take(L'-')) {
            set->AddChar(low);
            element = takeElement(false);
            continue;
        }
        // What follows the dash decides: [a-c] is a range, while in [a-] and [a-\d] both a and the
        // dash are added as characters. In the latter the digits are already in the set, and the
        // loop goes on from there.
        element = takeElement(false);
        if (element == EElement::Character) {
            if (character < low)
                Fail("Range whose end comes before its start", dash);
            set->AddRange(low, character);
            element = takeElement(false);
        } else {
            set->AddChar(low);
            set->AddChar(L'-');
        }
    }
    // Seal follows the last addition. Case is settled here for the set as a whole, not for each
    // character.
    set->Seal(Has(REGEX_IGNORE_CASE));
    Append(Quantify(Single(AddNode(ERegexNode::Set, AddOwnSet(std::move(set))), 1)));
}

// --- Groups ---

void CParser::Open(EGroup kind, const wchar_t* position, uint32_t outerFlags) {
    COpenGroup group;
    group.kind = kind;
    group.position = static_cast<size_t>(position - m_begin);
    group.outerFlags = outerFlags;
    // Read before a capturing group takes its own number.
    group.groupsBefore = m_program->groupCount;
    if (kind == EGroup::Capture) {
        // Numbers go by opening parentheses: in ((a)b) the outer group is 1 and the inner one 2.
        group.number = m_program->groupCount++;
        m_groupWidths.push_back({0, REGEX_UNBOUNDED});
    }
    m_open.push_back(std::move(group));
}

void CParser::OpenGroup() {
    const wchar_t* const open = m_at - 1;
    // Saved before any letter below can change m_flags, so that (?i:a) has the old flags back
    // behind it.
    const uint32_t outerFlags = m_flags;
    if (Has(REGEX_FREE_SPACING))
        SkipFreeSpace();
    if (!Take(L'?')) {
        Open(EGroup::Capture, open, outerFlags);
        return;
    }
    if (Has(REGEX_FREE_SPACING))
        SkipFreeSpace();
    if (AtEnd())
        Fail("Nothing behind (?", open);
    const auto openTest = [&](EGroup kind, bool negative) {
        Open(kind, open, outerFlags);
        // Group() is the group just opened, so this must follow Open.
        Group().negative = negative;
    };
    const wchar_t c = *m_at++;
    switch (c) {
        case L':':
            Open(EGroup::Plain, open, outerFlags);
            return;
        case L'=':
            openTest(EGroup::Lookahead, false);
            return;
        case L'!':
            openTest(EGroup::Lookahead, true);
            return;
        case L'>':
            Open(EGroup::Independent, open, outerFlags);
            return;
        case L'<':
            if (Take(L'='))
                openTest(EGroup::Lookbehind, false);
            else if (Take(L'!'))
                openTest(EGroup::Lookbehind, true);
            else
                Fail("Unknown kind of group", open);
            return;
        case L'#':
            // The comment ends at the first closing parenthesis; a backslash before it does not
            // help.
            m_at = std::find(m_at, m_end, L')');
            if (AtEnd())
                Fail("Comment without an end", open);
            ++m_at;
            return;
        case L'R':
            if (!Take(L')'))
                Fail("Missing closing parenthesis behind (?R", open);
            {
                const uint32_t node = AddNode(ERegexNode::Recurse);
                // The width of the whole pattern isn't known yet, hence the widest range. No
                // quantifier is looked for here.
                Append({node, node, {0, REGEX_UNBOUNDED}});
            }
            return;
        case L'(':
            OpenCondition(open, outerFlags);
            return;
        default:
            break;
    }

    // Letters that switch flags, to the end of this group or of the one around it.
    --m_at;
    for (bool on = true; !AtEnd(); ++m_at) {
        uint32_t flag = 0;
        switch (*m_at) {
            case L'i':
                flag = REGEX_IGNORE_CASE;
                break;
            case L'm':
                flag = REGEX_LINE_ANCHORS;
                break;
            case L's':
                flag = REGEX_DOT_ALL;
                break;
            case L'x':
                flag = REGEX_FREE_SPACING;
                break;
            case L'-':
                // Letters behind the dash switch off: (?i-s) sets one flag and clears another. A
                // second dash is an error.
                if (on) {
                    on = false;
                    continue;
                }
                break;
            case L':': {
                ++m_at;
                Open(EGroup::Plain, open, outerFlags);
                return;
            }
            // No group is opened, so the new flags last until the group around this one closes and
            // restores its own.
            case L')':
                ++m_at;
                return;
            default:
                break;
        }
        // Any other character leaves the loop and ends in the error below, as does running out of
        // text.
        if (!flag)
            break;
        m_flags = on ? m_flags | flag : m_flags & ~flag;
    }
    Fail("Unknown kind of group", open);
}

// Entered just behind the second parenthesis of (?( with either a group's number or a look-around
// to follow.
void CParser::OpenCondition(const wchar_t* open, uint32_t outerFlags) {
    const wchar_t* const test = m_at - 1;
    const uint32_t number = ParseDecimal(REGEX_UNBOUNDED);
    if (number && Take(L')')) {
        Open(EGroup::IfGroup, open, outerFlags);
        Group().number = number;
        return;
    }
    // Whatever was read as a number is given back before a look-around is tried.
    m_at = test + 1;
    const bool behind = m_end - m_at > 2 && m_at[0] == L'?' && m_at[1] == L'<';
    // The sign is the second character in ?= and the third in ?<=. The lengths are checked before
    // either is read.
    const wchar_t sign = m_end - m_at > (behind ? 2 : 1) && m_at[0] == L'?' ? m_at[behind ? 2 : 1] : 0;
    if (sign != L'=' && sign != L'!')
        Fail("A condition is a group's number or a look-around", open);
    m_at += behind ? 3 : 2;
    // Two groups open at once, with the test innermost. Its parenthesis closes only the test, and
    // the branches that follow belong to the IfTest beneath.
    Open(EGroup::IfTest, open, outerFlags);
    Open(behind ? EGroup::Lookbehind : EGroup::Lookahead, test, m_flags);
    Group().negative = sign == L'!';
    Group().isCondition = true;
}

void CParser::CloseAlternative() {
    FlushLiteral();
    COpenGroup& group = Group();
    // An empty branch, as in (a|), gets a node that matches nothing, so each branch has an entry
    // and a tail to link.
    if (group.current.IsEmpty()) {
        const uint32_t nothing = AddNode(ERegexNode::Nothing);
        group.current = Single(nothing, 0);
    }
    // Leaves current empty for the next branch.
    group.alternatives.push_back(std::exchange(group.current, {}));
    const bool chooses = group.kind == EGroup::IfGroup || group.kind == EGroup::IfTest;
    if (chooses && group.alternatives.size() > 2)
        Fail("A condition has at most two branches", m_begin + group.position);
}

// Alternatives that are one character each are one set.
uint32_t CParser::MergeIntoSet(const COpenGroup& group, uint32_t end) {
    for (const CPiece& piece : group.alternatives) {
        const ERegexNode kind = Node(piece.entry).kind;
        if (piece.entry != piece.tail ||
            (kind != ERegexNode::Char && kind != ERegexNode::CharNocase && kind != ERegexNode::Set))
            return REGEX_NO_NODE;
    }
    auto set = std::make_unique<CRegexCharSet>();
    for (const CPiece& piece : group.alternatives) {
        const CRegexNode& node = Node(piece.entry);
        if (node.kind == ERegexNode::Set) {
            set->AddSet(m_program->sets[node.a]);
        } else {
            set->AddChar(static_cast<wchar_t>(node.a));
            if (node.kind == ERegexNode::CharNocase)
                set->AddChar(static_cast<wchar_t>(node.b));
        }
    }
    // No case folding here: a case-blind character has added both its forms, and the sets among
    // the branches were sealed with their own setting.
    set->Seal(false);
    const uint32_t merged = AddNode(ERegexNode::Set, AddOwnSet(std::move(set)));
    // The new node takes the place of the branches and needs its own link; theirs are no longer
    // reached.
    Node(merged).next = end;
    return merged;
}

// Leads all branches to the same end and returns the node to enter. The width spans them all: ab|c
// gives 1 to 2. Needs at least one branch, which CloseAlternative provides.
uint32_t CParser::JoinAlternatives(COpenGroup& group, uint32_t end, RegexWidth* width) {
    *width = group.alternatives.front().width;
    for (const CPiece& piece : group.alternatives) {
        Node(piece.tail).next = end;
        width->min = std::min(width->min, piece.width.min);
        width->max = std::max(width->max, piece.width.max);
    }
    // A single branch needs no choice node.
    if (group.alternatives.size() == 1)
        return group.alternatives.front().entry;
    const uint32_t merged = MergeIntoSet(group, end);
    if (merged != REGEX_NO_NODE)
        return merged;
    // The node names its branches as a first index and a count, so they must lie side by side.
    // They do, because inner groups have added theirs by the time this one closes.
    const uint32_t choice =
        AddNode(ERegexNode::Alternate, static_cast<uint32_t>(m_program->alternatives.size()),
                static_cast<uint32_t>(group.alternatives.size()));
    for (const CPiece& piece : group.alternatives)
        m_program->alternatives.push_back({piece.entry, {}});
    return choice;
}

void CParser::CloseGroup() {
    CloseAlternative();
    // Moved out and popped first, so that Append and Group() below mean the group around this one.
    COpenGroup group = std::move(Group());
    m_open.pop_back();
    // Restored before the quantifier is read, because a quantifier behind the parenthesis follows
    // the outer free-spacing switch.
    m_flags = group.outerFlags;

    CPiece piece;
    switch (group.kind) {
        // Not reached from ParseAtom, which refuses a parenthesis when only the whole pattern is
        // open.
        case EGroup::Whole:
            return;
        case EGroup::Capture: {
            piece.entry = AddNode(ERegexNode::GroupBegin, group.number);
            piece.tail = AddNode(ERegexNode::GroupEnd, group.number);
            const uint32_t body = JoinAlternatives(group, piece.tail, &piece.width);
            Node(piece.entry).next = body;
            // From here on a reference to this group gets its real width.
            m_groupWidths[group.number] = piece.width;
            break;
        }
        case EGroup::Plain:
            // Gives all branches one common tail, whose next is still open.
            piece.tail = AddNode(ERegexNode::Nothing);
            piece.entry = JoinAlternatives(group, piece.tail, &piece.width);
            break;
        case EGroup::Independent:
        case EGroup::Lookahead:
        case EGroup::Lookbehind: {
            const ERegexNode kind = group.kind == EGroup::Independent ? ERegexNode::Independent
                                    : group.kind == EGroup::Lookahead ? ERegexNode::Lookahead
                                                                      : ERegexNode::Lookbehind;
            const uint32_t test = AddNode(kind);
            // The body hangs off the test through a and ends in a node that points back to the
            // test. The test's own next remains the way onward.
            const uint32_t end = AddNode(ERegexNode::AssertEnd, test);
            const uint32_t body = JoinAlternatives(group, end, &piece.width);
            // Taken only after the last AddNode of this case, which could have moved the nodes.
            CRegexNode& node = Node(test);
            node.a = body;
            // The captures inside, as first number and count: in (a)(?=(b)(c)) that is 2 and 2.
            node.b = group.groupsBefore;
            node.c = m_program->groupCount - group.groupsBefore;
            node.flags =
                (group.negative ? CRegexNode::Negative : 0) | (group.isCondition ? CRegexNode::Condition : 0);
            // Saves the body's own width before it is set to zero below, as a look-around takes up
            // no text.
            if (group.kind == EGroup::Lookbehind) {
                node.d = static_cast<uint32_t>(m_program->widths.size());
                m_program->widths.push_back(piece.width);
            }
            piece.entry = piece.tail = test;
            if (group.kind != EGroup::Independent)
                piece.width = {0, 0};
            // Not appended to a branch: CloseGroup uses this node as the entry of the condition
            // once its branches are closed.
            if (group.isCondition) {
                Group().condition = test;
                return;
            }
            if (group.kind != EGroup::Independent) {
                Append(piece);
                return;
            }
            break;
        }
        case EGroup::IfGroup:
        case EGroup::IfTest: {
            piece.tail = AddNode(ERegexNode::Nothing);
            // The entry's next leads to the first branch and its e to the second. For IfTest the
            // look-around's node itself does the branching.
            piece.entry =
                group.kind == EGroup::IfGroup ? AddNode(ERegexNode::IfGroup, group.number) : group.condition;
            const CPiece& yes = group.alternatives.front();
            Node(yes.tail).next = piece.tail;
            Node(piece.entry).next = yes.entry;
            // With no second branch a failed condition passes on without text, so the least is 0.
            piece.width = {0, yes.width.max};
            if (group.alternatives.size() == 2) {
                const CPiece& no = group.alternatives.back();
                Node(no.tail).next = piece.tail;
                Node(piece.entry).e = no.entry;
                piece.width = {std::min(yes.width.min, no.width.min), std::max(yes.width.max, no.width.max)};
            } else {
                Node(piece.entry).e = piece.tail;
            }
            break;
        }
    }
    Append(Quantify(piece));
}

// --- Quantifiers ---

// False, and nothing taken, when no quantifier stands here. An unfinished { is a plain character.
bool CParser::ParseQuantifier(uint32_t* min, uint32_t* max, bool* lazy) {
    const wchar_t* const start = m_at;
    if (Has(REGEX_FREE_SPACING))
        SkipFreeSpace();
    // Moves m_at even when it fails; the caller puts it back.
    const auto isQuantifier = [&] {
        if (AtEnd())
            return false;
        switch (*m_at++) {
            case L'*':
                *min = 0, *max = REGEX_UNBOUNDED;
                return true;
            case L'+':
                *min = 1, *max = REGEX_UNBOUNDED;
                return true;
            case L'?':
                *min = 0, *max = 1;
                return true;
            case L'{':
                break;
            default:
                return false;
        }
        *min = ParseDecimal(REGEX_UNBOUNDED);
        *max = *min;
        // {3} is exactly 3, {3,} has no upper limit, and {,5} is 0 to 5 because a missing number
        // reads as 0.
        if (Take(L',')) {
            const bool bounded = !AtEnd() && IsDigit(*m_at);
            *max = bounded ? ParseDecimal(REGEX_UNBOUNDED) : REGEX_UNBOUNDED;
        }
        return Take(L'}');
    };
    if (!isQuantifier()) {
        m_at = start;
        return false;
    }
    if (*max < *min)
        Fail("Repetition whose most is below its least", start);
    const wchar_t* const behind = m_at;
    // Free spacing allows blanks between a quantifier and its question mark. If no question mark
    // follows, the blanks are given back.
    if (Has(REGEX_FREE_SPACING))
        SkipFreeSpace();
    *lazy = Take(L'?');
    if (!*lazy)
        m_at = behind;
    return true;
}

// Wraps the piece in whatever repeats it and returns the new piece, or the same one if no
// quantifier follows. The nodes made here refer to the old piece, so it must not have been
// appended yet.
CPiece CParser::Quantify(CPiece piece) {
    uint32_t min, max;
    bool lazy;
    // {1} is read but changes nothing.
    if (!ParseQuantifier(&min, &max, &lazy) || (min == 1 && max == 1))
        return piece;
    const RegexWidth width = RegexRepeatedWidth(piece.width, min, max);
    const uint8_t flags = lazy ? CRegexNode::Lazy : 0;
    // Nothing of the piece can match, so an empty node replaces it. Captures inside keep their
    // numbers.
    if (max == 0) {
        const uint32_t nothing = AddNode(ERegexNode::Nothing);
        return {nothing, nothing, {0, 0}};
    }

    // Relies on the one-character kinds coming first in ERegexNode, up to Set. The second form is
    // a plain group around one character: (?:a) is a Char followed by a Nothing.
    const bool isOneCharacter = Node(piece.entry).kind <= ERegexNode::Set &&
                                (piece.entry == piece.tail || (Node(piece.entry).next == piece.tail &&
                                                               Node(piece.tail).kind == ERegexNode::Nothing));
    if (isOneCharacter) {
        // The repeated node is named by a and not linked through next, so Repeat is entry and tail
        // at once.
        const uint32_t node = AddNode(ERegexNode::Repeat, piece.entry, min);
        Node(node).c = max;
        Node(node).flags = flags;
        return {node, node, width};
    }

    // An optional piece needs no loop counter, just a choice between the piece and the node behind
    // it. The first entry is the preferred one, so a lazy ? puts the way round the piece first.
    if (min == 0 && max == 1) {
        const uint32_t join = AddNode(ERegexNode::Nothing);
        Node(piece.tail).next = join;
        const uint32_t choice =
            AddNode(ERegexNode::Alternate, static_cast<uint32_t>(m_program->alternatives.size()), 2);
        m_program->alternatives.push_back({lazy ? join : piece.entry, {}});
        m_program->alternatives.push_back({lazy ? piece.entry : join, {}});
        return {choice, join, width};
    }

    // The body starts at d and runs into LoopEnd, which names LoopBegin. The way out is
    // LoopBegin's own next, so that node is both entry and tail of the new piece.
    const uint32_t begin = AddNode(ERegexNode::LoopBegin, m_program->loopCount++, min);
    const uint32_t end = AddNode(ERegexNode::LoopEnd, begin);
    Node(begin).c = max;
    Node(begin).d = piece.entry;
    Node(begin).flags = flags;
    Node(piece.tail).next = end;
    return {begin, begin, width};
}

}  // namespace

// The parser lives only for this call. The program keeps its own copy of the literals, so the
// pattern may go away afterwards.
std::unique_ptr<const CRegexProgram> CompilePattern(const std::wstring& pattern, uint32_t flags) {
    return CParser(pattern, flags).Parse();
}
