// rescomp OUT DEPENDENCIES SCRIPT...: puts texts, dialogs, menus, toolbars and pictures from resource scripts into the one
// file that the program loads. Scripts use the ordinary syntax; ids and styles come from the headers that they include.
// A wrong line ends the run with its file and number.

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "platform/kernel/ResourceFile.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/kernel/Resources.h"
#include "platform/kernel/Utf8.h"

namespace {

// Turns resource scripts into one binary file. A script is first cut into tokens, and on the way
// its quoted includes and its defines fill a table of names; then a reader that descends from
// resource to block to expression walks over the tokens. Finished resources gather in a map under
// type and id, which all scripts of a run share, so an id may be used once per type. Only when the
// last script has been read are the map and the list of opened files written, so a wrong line
// leaves no new output. Errors travel as exceptions up to main.
constexpr DWORD kChild = 0x50000000;  // WS_CHILD | WS_VISIBLE, which every control of a dialog has
constexpr DWORD kTab = 0x10000, kGroup = 0x20000, kBorder = 0x800000;
constexpr UINT kGrayed = 1, kChecked = 8, kPopup = 0x10, kSeparator = 0x800;

// The text serves both comparison and messages: a Sign holds its one character, and End holds
// wording for "found ...". The number counts only for the kind Number. The file pointer is not
// owned; it points into m_fileNames of the compiler, so a token must not outlive it.
struct CToken {
    enum EKind { End, Name, Number, Text, Sign } kind = End;
    std::string text;
    int64_t number = 0;
    const std::string* file = nullptr;
    int line = 0;
};

// m_tokens and m_next are the reading position, and nearly all methods below move it. Names,
// headers, files and resources outlive a single script and grow with each Read.
class CCompiler {
public:
    void Read(const std::string& path) {
        m_tokens = Tokenise(path);
        m_next = 0;
        // Set after Tokenise, which changes m_folder at each include. "res/app.rc" gives "res/";
        // without a slash, rfind returns npos, npos + 1 is 0, and the empty folder means the
        // current one.
        m_folder = path.substr(0, path.rfind('/') + 1);
        while (Peek().kind != CToken::End)
            ReadResource();
    }
    void Write(const std::string& path) const;
    void WriteDependencies(const std::string& path, const std::string& target) const;
    void AddFolder(const std::string& folder) { m_includeFolders.push_back(folder); }

private:
    // Needs a token that Tokenise made, since the file pointer of a default one is null.
    [[noreturn]] void Fail(const CToken& at, const std::string& what) const {
        throw std::runtime_error(*at.file + ":" + std::to_string(at.line) + ": " + what);
    }
    // An empty result means unreadable or empty, and the callers treat both as missing. Only what
    // could be opened enters m_files, so vain tries in other folders do not become dependencies.
    std::string Load(const std::string& path) {
        std::ifstream file(path, std::ios::binary);
        std::stringstream content;
        content << file.rdbuf();
        if (file)
            m_files.insert(path);
        return file ? content.str() : std::string();
    }
    // The folder of the script comes first, then the -I folders in the order given; the first
    // content that is not empty wins.
    std::string LoadNear(const CToken& at, const std::string& name) {
        std::string content = Load(m_folder + name);
        for (size_t i = 0; content.empty() && i < m_includeFolders.size(); ++i)
            content = Load(m_includeFolders[i] + "/" + name);
        if (content.empty())
            Fail(at, "cannot read " + name);
        return content;
    }

    std::vector<CToken> Tokenise(const std::string& path);
    void ReadHeader(const CToken& at, const std::string& name);

    // The last token is of kind End, and looking beyond it yields it again, so no reader has to
    // check the length. Needs at least one token.
    const CToken& Peek(size_t ahead = 0) const {
        return m_tokens[std::min(m_next + ahead, m_tokens.size() - 1)];
    }
    // m_next may run past the end; the index is held at the End token. The reference lasts only
    // until m_tokens changes.
    const CToken& Take() { return m_tokens[std::min(m_next++, m_tokens.size() - 1)]; }
    // Quoted texts never match, so a caption "END" does not close a block.
    bool Is(const char* text) const { return Peek().kind != CToken::Text && Peek().text == text; }
    bool TakeIf(const char* text) { return Is(text) && (++m_next, true); }
    void Expect(const char* text) {
        if (!TakeIf(text))
            Fail(Peek(), std::string("expected ") + text + ", found " + Peek().text);
    }
    void Begin() {
        if (!TakeIf("{"))
            Expect("BEGIN");
    }
    // Fails at the end of the file, so that an open block is reported as such and not as whatever
    // the loop around it would try to read next.
    bool TakeEnd() {
        if (Peek().kind == CToken::End)
            Fail(Peek(), "missing END");
        return TakeIf("}") || TakeIf("END");
    }

    int64_t Value();  // one number, name or bracket
    int64_t Expression(int64_t start = 0);
    // With the comma missing, a minus sign joins the numbers: "10 -5" is one expression with the
    // value 5, while "10, -5" is two.
    int NextNumber() {  // behind an optional comma
        TakeIf(",");
        return static_cast<int>(Expression());
    }
    // Neighbouring texts become one, "ab" "cd" giving abcd. The bytes are joined first and
    // converted once.
    std::wstring TakeText() {
        if (Peek().kind != CToken::Text)
            Fail(Peek(), "expected a text, found " + Peek().text);
        std::string text = Take().text;
        while (Peek().kind == CToken::Text)
            text += Take().text;
        return FromUtf8(text);
    }

    void ReadResource();
    void ReadStrings();
    void ReadMenu(CMenuTemplate* menu);
    void ReadDialog(int id);
    CDialogItemTemplate ReadControl();
    void ReadAccelerators(int id);
    void ReadToolbar(int id);
    void ReadPictureFile(int id, LPCWSTR type);
    void Add(const CToken& at, LPCWSTR type, int64_t id, std::string data);

    std::vector<std::string> m_includeFolders;
    // Where names are looked up first: the folder of the script while resources are read, that of
    // the including file while tokens are made.
    std::string m_folder;
    std::vector<CToken> m_tokens;
    size_t m_next = 0;
    // Numbers from defines and constants. A later definition of the same name replaces the earlier
    // one.
    std::map<std::string, int64_t> m_names;
    // m_files holds paths as opened, for the dependency list; m_headers holds names as written in
    // the include, to read each only once.
    std::set<std::string> m_files, m_headers;
    // Type, then id. The map is sorted, so the order in the output does not depend on the order in
    // the scripts.
    std::map<std::pair<uint32_t, uint32_t>, std::string> m_resources;
    // A set keeps the addresses of its elements when more are added; a vector would not.
    std::set<std::string> m_fileNames;  // tokens point to them
};

// Directives are dealt with here and leave no tokens. Conditions such as #ifdef are passed over,
// so what stands in both branches counts.
std::vector<CToken> CCompiler::Tokenise(const std::string& path) {
    const std::string content = Load(path);
    if (content.empty())
        throw std::runtime_error(path + ": cannot be read");
    const std::string* const file = &*m_fileNames.insert(path).first;
    std::vector<CToken> tokens;
    int line = 1;
    for (size_t at = 0; at < content.size();) {
        const char c = content[at];
        CToken token{CToken::Sign, std::string(1, c), 0, file, line};
        if (c == '\n') {
            ++line;
            ++at;
        } else if (isspace(static_cast<unsigned char>(c))) {
            ++at;
        } else if (content.compare(at, 2, "//") == 0) {
            // Stops in front of the line end, so that the branch above counts it. On the last line
            // find gives npos, and the size takes its place.
            at = std::min(content.find('\n', at), content.size());
        } else if (content.compare(at, 2, "/*") == 0) {
            // Without a closing mark, find gives npos, and size - 2 + 2 is the end of the content.
            // The subtraction cannot wrap, because the two opening characters are there.
            const size_t end = std::min(content.find("*/", at), content.size() - 2) + 2;
            line += static_cast<int>(std::count(content.begin() + static_cast<ptrdiff_t>(at),
                                                content.begin() + static_cast<ptrdiff_t>(end), '\n'));
            at = end;
        } else if (c == '#') {
            const size_t end = std::min(content.find('\n', at), content.size());
            std::stringstream words(content.substr(at + 1, end - at - 1));
            std::string word, name;
            words >> word >> name;
            token.text = name;
            // Names in angle brackets are passed over. The folder is set anew for each include, as
            // headers are sought beside the file that names them.
            if (word == "include" && name[0] == '"') {
                m_folder = path.substr(0, path.rfind('/') + 1);
                ReadHeader(token, name.substr(1, name.size() - 2));
            } else if (word == "define" && !name.empty()) {
                std::string value;
                std::getline(words, value);
                // Cut before the search for digits, or a remark such as "// 3rd" would turn a
                // define without a value into a number.
                value = value.substr(0, value.find("//"));
                // Include guards and defines that hold no digit stay out of the table.
                const bool isNumber = value.find_first_of("0123456789") != std::string::npos;
                if (isNumber)
                    m_names[name] = std::strtoll(value.c_str(), nullptr, 0);
            }
            at = end;
        } else if (c == '"') {
            token.kind = CToken::Text;
            token.text.clear();
            for (++at;; ++at) {
                if (at >= content.size() || content[at] == '\n')
                    Fail(token, "text without an end");
                // A doubled quote stands for one: in "a""b" the second quote is skipped here and
                // the third added below, giving a"b. A single one ends the text.
                if (content[at] == '"') {
                    if (at + 1 >= content.size() || content[at + 1] != '"')
                        break;
                    ++at;
                } else if (content[at] == '\\' && at + 1 < content.size()) {
                    const char next = content[++at];
                    token.text += next == 'n'   ? '\n'
                                  : next == 't' ? '\t'
                                  : next == 'r' ? '\r'
                                  : next == '0' ? '\0'
                                                : next;
                    continue;
                }
                token.text += content[at];
            }
            ++at;
            tokens.push_back(token);
        } else if (isdigit(static_cast<unsigned char>(c))) {
            char* end;
            token.kind = CToken::Number;
            // Base 0 also takes 0x10 as 16 and 010 as 8. One L or u behind the number is skipped,
            // so that 16L stays a single token.
            token.number = std::strtoll(content.c_str() + at, &end, 0);
            const auto stop = static_cast<size_t>(end - content.c_str());
            token.text = content.substr(at, stop - at);
            at = stop + (stop < content.size() && (content[stop] == 'L' || content[stop] == 'u'));
            tokens.push_back(token);
        } else if (isalpha(static_cast<unsigned char>(c)) || c == '_') {
            size_t end = at;
            while (end < content.size() &&
                   (isalnum(static_cast<unsigned char>(content[end])) || content[end] == '_'))
                ++end;
            token.kind = CToken::Name;
            token.text = content.substr(at, end - at);
            at = end;
            tokens.push_back(token);
        } else {
            ++at;
            tokens.push_back(token);
        }
    }
    // Peek and Take rely on this token being last.
    tokens.push_back({CToken::End, "the end of the file", 0, file, line});
    return tokens;
}

// Takes the numbers of a header: "#define NAME 1", and "NAME = 1" of constants.
void CCompiler::ReadHeader(const CToken& at, const std::string& name) {
    // Entered before the header is read, so two headers that include each other come to an end.
    if (!m_headers.insert(name).second)
        return;
    std::string path = m_folder + name;
    // The first try is the folder of the including file. After each failure i picks the next -I
    // folder, and when i reaches their number none is left.
    for (size_t i = 0; Load(path).empty(); ++i) {
        if (i == m_includeFolders.size())
            Fail(at, "cannot read " + name);
        path = m_includeFolders[i] + "/" + name;
    }
    // Tokenise moves m_folder when the header has includes of its own.
    const std::string folder = m_folder;
    const std::vector<CToken> tokens = Tokenise(path);
    m_folder = folder;
    // Expression reads only from m_tokens, so each value is laid there in turn. The tokens of a
    // script read earlier may still be in place and are put back afterwards.
    const auto savedTokens = std::exchange(m_tokens, {});
    const size_t savedNext = m_next;
    for (size_t i = 0; i + 2 < tokens.size(); ++i) {
        if (tokens[i].kind != CToken::Name || tokens[i + 1].text != "=")
            continue;
        // The value runs to the next comma or semicolon; what is no number is left out.
        m_tokens.clear();
        for (size_t k = i + 2; k < tokens.size() && tokens[k].text != "," && tokens[k].text != ";"; ++k)
            m_tokens.push_back(tokens[k]);
        // The End token closes the value; Peek needs one at the back.
        m_tokens.push_back(tokens.back());
        m_next = 0;
        // "kOpen = 0x10 | 2;" stores 18. In "kWide = 3 * 2;" Expression stops at the star with 3,
        // and since tokens are left, nothing is stored. An unknown name throws and is passed over;
        // only a script that uses the constant gets an error.
        try {
            const int64_t value = Expression();
            if (Peek().kind == CToken::End)
                m_names[tokens[i].text] = value;
        } catch (const std::runtime_error&) {
        }
    }
    m_tokens = savedTokens;
    m_next = savedNext;
}

// Signs bind to the next value alone: ~1 | 4 means (~1) | 4.
int64_t CCompiler::Value() {
    if (TakeIf("(")) {
        const int64_t value = Expression();
        Expect(")");
        return value;
    }
    if (TakeIf("-"))
        return -Value();
    if (TakeIf("~"))
        return ~Value();
    const CToken& token = Take();
    if (token.kind == CToken::Number)
        return token.number;
    const auto known = m_names.find(token.text);
    if (token.kind != CToken::Name || known == m_names.end())
        Fail(token, "unknown name " + token.text);
    return known->second;
}

// start: bits that are on unless NOT takes them away.
int64_t CCompiler::Expression(int64_t start) {
    int64_t value = start;
    // With the start 0x50000000, "NOT 0x10000000 | 4" first gives 0x40000000, then 0x40000004.
    // With the start 0, a leading NOT has nothing to take away.
    const auto add = [&] {
        if (TakeIf("NOT"))
            value &= ~Value();
        else
            value |= Value();
    };
    add();
    // Strictly from left to right, with no operator before another: 1 | 1 + 1 is 2 here, where C++
    // would give 3.
    for (;;) {
        if (TakeIf("|"))
            add();
        else if (TakeIf("+"))
            value += Value();
        else if (Is("-") && Peek(1).kind != CToken::End)
            ++m_next, value -= Value();
        else
            return value;
    }
}

// Ids must fit into 16 bits. A second resource with the same type and id is an error, never a
// replacement.
void CCompiler::Add(const CToken& at, LPCWSTR type, int64_t id, std::string data) {
    if (id < 0 || id > 0xFFFF)
        Fail(at, "id out of range");
    // The RT_ constants carry a small number in the pointer itself, so the pointer is the key and
    // is not followed.
    const auto key =
        std::make_pair(static_cast<uint32_t>(reinterpret_cast<uintptr_t>(type)), static_cast<uint32_t>(id));
    if (!m_resources.emplace(key, std::move(data)).second)
        Fail(at, "id " + std::to_string(id) + " is taken by another resource of this kind");
}

// The form is an id, a kind and what belongs to it; only STRINGTABLE has no id in front. The id is
// a single value, so a sum needs brackets.
void CCompiler::ReadResource() {
    const CToken start = Peek();
    if (TakeIf("STRINGTABLE")) {
        ReadStrings();
        return;
    }
    const auto id = static_cast<int>(Value());
    const CToken kind = Take();
    if (kind.text == "MENU") {
        CMenuTemplate menu;
        ReadMenu(&menu);
        Add(start, RT_MENU, id, WriteMenuTemplate(menu));
    } else if (kind.text == "DIALOG" || kind.text == "DIALOGEX") {
        ReadDialog(id);
    } else if (kind.text == "ACCELERATORS") {
        ReadAccelerators(id);
    } else if (kind.text == "TOOLBAR") {
        ReadToolbar(id);
    } else if (kind.text == "BITMAP") {
        ReadPictureFile(id, RT_BITMAP);
    } else if (kind.text == "ICON") {
        ReadPictureFile(id, RT_ICON);
    } else if (kind.text == "CURSOR") {
        ReadPictureFile(id, RT_CURSOR);
    } else if (kind.text == "RCDATA" || kind.text == "REGISTRY" || kind.text == "VERSIONINFO") {
        const LPCWSTR type = kind.text == "RCDATA"     ? RT_RCDATA
                             : kind.text == "REGISTRY" ? RT_REGISTRY
                                                       : RT_VERSION;
        // The content of the file is stored byte for byte.
        const std::string name = ToUtf8(TakeText());
        Add(start, type, id, LoadNear(start, name));
    } else {
        Fail(kind, "unknown kind of resource " + kind.text);
    }
}

// Each text becomes a resource of its own in UTF-8, under its own id; the table itself leaves no
// trace.
void CCompiler::ReadStrings() {
    Begin();
    while (!TakeEnd()) {
        const CToken start = Peek();
        const int64_t id = Expression();
        TakeIf(",");
        Add(start, RT_STRING, id, ToUtf8(TakeText()));
    }
}

// Calls itself for each POPUP, and each level takes its own BEGIN and END.
void CCompiler::ReadMenu(CMenuTemplate* menu) {
    Begin();
    const auto readFlags = [&](CMenuTemplate* item) {
        while (TakeIf(",")) {
            const CToken flag = Take();
            if (flag.text == "GRAYED" || flag.text == "INACTIVE")
                item->flags |= kGrayed;
            else if (flag.text == "CHECKED")
                item->flags |= kChecked;
            else
                Fail(flag, "unknown menu flag " + flag.text);
        }
    };
    while (!TakeEnd()) {
        CMenuTemplate item;
        if (TakeIf("POPUP")) {
            item.text = TakeText();
            // Set before the flags are read, which only add bits: a popup with GRAYED ends as 0x10
            // | 1 = 0x11. The other way round, GRAYED would be lost.
            item.flags = kPopup;
            readFlags(&item);
            ReadMenu(&item);
        } else {
            Expect("MENUITEM");
            if (TakeIf("SEPARATOR")) {
                item.flags = kSeparator;
            } else {
                item.text = TakeText();
                item.id = NextNumber();
                readFlags(&item);
            }
        }
        menu->items.push_back(std::move(item));
    }
}

void CCompiler::ReadDialog(int id) {
    const CToken start = Peek();
    CDialogTemplate dialog;
    dialog.x = NextNumber();
    dialog.y = NextNumber();
    dialog.width = NextNumber();
    dialog.height = NextNumber();
    // These statements may come in any order or not at all, and a repeated one overwrites the
    // earlier. The first token that is none of them must open the block.
    for (;;) {
        if (TakeIf("STYLE"))
            dialog.style = static_cast<DWORD>(Expression());
        else if (TakeIf("EXSTYLE"))
            dialog.exStyle = static_cast<DWORD>(Expression());
        else if (TakeIf("CAPTION"))
            dialog.title = TakeText();
        else if (TakeIf("CLASS"))
            dialog.className = TakeText();
        else if (TakeIf("MENU"))
            dialog.menu = static_cast<int32_t>(Expression());
        else if (TakeIf("FONT")) {
            dialog.fontSize = NextNumber();
            TakeIf(",");
            dialog.fontFace = TakeText();
            // Further numbers behind the font's face are read and dropped.
            while (TakeIf(","))
                Expression();
        } else
            break;
    }
    Begin();
    while (!TakeEnd())
        dialog.items.push_back(ReadControl());
    Add(start, RT_DIALOG, id, WriteDialogTemplate(dialog));
}

// LTEXT "Name:", 7, 10, 20, 40, 8 gives the text, id 7, the place 10, 20 with the size 40 by 8,
// the class Static and the style 0x50000000 | 0x20000 = 0x50020000. CONTROL spells out class and
// style instead of taking them from the table.
CDialogItemTemplate CCompiler::ReadControl() {
    // Statement, class, style, whether a text comes first.
    struct CKind {
        const char* name;
        const wchar_t* className;
        DWORD style;
        bool hasText;
    };
    static constexpr CKind kKinds[] = {{"PUSHBUTTON", L"Button", kTab, true},
                                       {"DEFPUSHBUTTON", L"Button", kTab | 1, true},
                                       {"CHECKBOX", L"Button", kTab | 2, true},
                                       {"AUTOCHECKBOX", L"Button", kTab | 3, true},
                                       {"AUTO3STATE", L"Button", kTab | 6, true},
                                       {"RADIOBUTTON", L"Button", 4, true},
                                       {"AUTORADIOBUTTON", L"Button", 9, true},
                                       {"GROUPBOX", L"Button", 7, true},
                                       {"LTEXT", L"Static", kGroup, true},
                                       {"CTEXT", L"Static", kGroup | 1, true},
                                       {"RTEXT", L"Static", kGroup | 2, true},
                                       {"ICON", L"Static", 3, true},
                                       {"EDITTEXT", L"Edit", kTab | kBorder, false},
                                       {"COMBOBOX", L"ComboBox", kTab, false},
                                       {"LISTBOX", L"ListBox", kTab | kBorder | 1, false},
                                       {"SCROLLBAR", L"ScrollBar", 0, false}};

    const CToken start = Take();
    CDialogItemTemplate item;
    // What is not quoted is the number of a picture, as in ICON 101.
    const auto readText = [&] {
        if (Peek().kind == CToken::Text)
            item.text = TakeText();
        else
            item.picture = static_cast<int32_t>(Expression());
        TakeIf(",");
    };
    const auto readPlace = [&] {
        item.x = NextNumber();
        item.y = NextNumber();
        item.width = NextNumber();
        item.height = NextNumber();
    };
    if (start.text == "CONTROL") {
        readText();
        item.id = static_cast<int32_t>(Expression());
        TakeIf(",");
        item.className = TakeText();
        TakeIf(",");
        // In CONTROL the style stands before the place, in the other statements behind it. Both
        // start from the usual bits, so that NOT can take one away.
        item.style = static_cast<DWORD>(Expression(kChild));
        readPlace();
    } else {
        const auto kind = std::find_if(std::begin(kKinds), std::end(kKinds),
                                       [&](const CKind& other) { return start.text == other.name; });
        if (kind == std::end(kKinds))
            Fail(start, "unknown control " + start.text);
        if (kind->hasText)
            readText();
        item.id = static_cast<int32_t>(Expression());
        item.className = kind->className;
        readPlace();
        item.style = kChild | kind->style;
        if (TakeIf(","))
            item.style = static_cast<DWORD>(Expression(item.style));
    }
    // In the short statements the first comma behind the place belongs to the style, so an
    // extended style needs a style before it.
    if (TakeIf(","))
        item.exStyle = static_cast<DWORD>(Expression());
    return item;
}

void CCompiler::ReadAccelerators(int id) {
    const CToken start = Peek();
    std::vector<ACCEL> accelerators;
    Begin();
    while (!TakeEnd()) {
        ACCEL accelerator{};
        if (Peek().kind == CToken::Text) {
            const std::string key = Take().text;
            const bool control = key.size() == 2 && key[0] == '^';
            // "^C" gives 0x43 & 0x1F = 3, the control character; "a" gives its code 97, and an
            // empty text 0.
            accelerator.key = static_cast<WORD>(control ? key[1] & 0x1F : key.empty() ? 0 : key[0]);
        } else {
            accelerator.key = static_cast<WORD>(Expression());
        }
        accelerator.cmd = static_cast<WORD>(NextNumber());
        while (TakeIf(",")) {
            const CToken flag = Take();
            const BYTE bit = flag.text == "VIRTKEY"   ? FVIRTKEY
                             : flag.text == "SHIFT"   ? FSHIFT
                             : flag.text == "CONTROL" ? FCONTROL
                             : flag.text == "ALT"     ? FALT
                                                      : 0;
            // ASCII and NOINVERT are accepted but set no bit; any other word without a bit is an
            // error.
            if (!bit && flag.text != "ASCII" && flag.text != "NOINVERT")
                Fail(flag, "unknown key flag " + flag.text);
            accelerator.fVirt |= bit;
        }
        accelerators.push_back(accelerator);
    }
    Add(start, RT_ACCELERATOR, id, WriteAccelerators(accelerators));
}

void CCompiler::ReadToolbar(int id) {
    const CToken start = Peek();
    CToolbarTemplate toolbar;
    toolbar.width = NextNumber();
    toolbar.height = NextNumber();
    Begin();
    while (!TakeEnd()) {
        if (TakeIf("SEPARATOR")) {
            // Command 0 marks a separator in the list, so a button with the id 0 would look the
            // same.
            toolbar.commands.push_back(0);
        } else {
            Expect("BUTTON");
            toolbar.commands.push_back(static_cast<WORD>(Expression()));
        }
    }
    Add(start, RT_TOOLBAR, id, WriteToolbarTemplate(toolbar));
}

// name.png, and name@2x.png to name@4x.png as far as there are any.
void CCompiler::ReadPictureFile(int id, LPCWSTR type) {
    const CToken start = Peek();
    const std::string name = ToUtf8(TakeText());
    CPictureTemplate picture;
    if (TakeIf(",")) {
        picture.hotX = static_cast<int>(Expression());
        picture.hotY = NextNumber();
    }
    picture.images.push_back(LoadNear(start, name));
    if (picture.images[0].compare(0, 4, "\x89PNG") != 0)
        Fail(start, name + " is no PNG picture");
    for (int scale = 2; scale <= 4; ++scale) {
        const size_t dot = name.rfind('.');
        const std::string larger = name.substr(0, dot) + "@" + std::to_string(scale) + "x" + name.substr(dot);
        std::string image = Load(m_folder + larger);
        for (size_t i = 0; image.empty() && i < m_includeFolders.size(); ++i)
            image = Load(m_includeFolders[i] + "/" + larger);
        if (image.empty())
            break;
        picture.images.push_back(std::move(image));
    }
    Add(start, type, id, WritePicture(picture));
}

// Head, table, then data. Offsets count from the start of the file, so the size of the table must
// be known before the first entry is made.
void CCompiler::Write(const std::string& path) const {
    const auto count = static_cast<uint32_t>(m_resources.size());
    const uint32_t head[3] = {kResourceMark, kResourceVersion, count};
    std::string table(reinterpret_cast<const char*>(head), sizeof(head)), data;
    const uint32_t start = sizeof(head) + count * sizeof(CResourceEntry);
    for (const auto& [key, content] : m_resources) {
        const CResourceEntry entry{key.first, key.second, start + static_cast<uint32_t>(data.size()),
                                   static_cast<uint32_t>(content.size())};
        table.append(reinterpret_cast<const char*>(&entry), sizeof(entry));
        data += content;
        // Fills up to a multiple of four: after 5 bytes the next content begins at 8, while the
        // entry still says 5.
        data.resize((data.size() + 3) & ~size_t{3});
    }
    std::ofstream file(path, std::ios::binary);
    file << table << data;
    // A file that could not be opened shows here too, since the stream stays failed.
    if (!file.flush())
        throw std::runtime_error(path + ": cannot be written");
}

// Writes a rule for make: the output depends on the scripts, headers, pictures and other files
// that were opened.
void CCompiler::WriteDependencies(const std::string& path, const std::string& target) const {
    std::ofstream file(path);
    file << target << ":";
    for (const std::string& name : m_files)
        file << " \\\n " << name;
    file << "\n";
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 4) {
        std::fprintf(stderr, "rescomp OUT DEPENDENCIES [-I FOLDER]... SCRIPT...\n");
        return 2;
    }
    try {
        CCompiler compiler;
        // Arguments work in their order, so an -I folder serves only the scripts behind it.
        for (int i = 3; i < count; ++i) {
            if (std::string(arguments[i]) == "-I" && i + 1 < count)
                compiler.AddFolder(arguments[++i]);
            else
                compiler.Read(arguments[i]);
        }
        compiler.Write(arguments[1]);
        compiler.WriteDependencies(arguments[2], arguments[1]);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
