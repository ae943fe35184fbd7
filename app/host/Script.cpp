/*
 * Runs a script against the viewer control in a host window, one line for each call of Run, which
 * splits the line into words and picks the command by the first one. Property and method lines go
 * to the control by name through IDispatch; mouse and key lines are fed to the host window as if
 * devices had sent them. Waiting and input lines call Serve, which handles pending messages and
 * notices when the window is gone. The sink adds the control's events to m_events, where they stay
 * until a wait line takes them. The constructor makes the control, but a create line has to open
 * it in the window.
 */
#include "Script.h"

#include <cstdio>
#include <cstdlib>
#include <functional>

#include "platform/controls/TreeView.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/display/Display.h"
#include "platform/kernel/Utf8.h"
#include "platform/ole/Connections.h"
#include "platform/ole/DispatchObject.h"
#include "platform/ole/Objects.h"
#include "platform/user/DisplaySource.h"

namespace {

constexpr int kStep = 10, kUsualWait = 30;  // milliseconds, seconds
// Names are matched exactly, in lower case. Press looks up the keys held during a click here, and
// PressKey the named keys.
constexpr struct {
    const wchar_t* name;
    int code;
} kKeys[] = {{L"escape", VK_ESCAPE}, {L"enter", VK_RETURN}, {L"tab", VK_TAB},     {L"delete", VK_DELETE}, {L"left", VK_LEFT},
             {L"right", VK_RIGHT},   {L"up", VK_UP},        {L"down", VK_DOWN},   {L"ctrl", VK_CONTROL},  {L"shift", VK_SHIFT},
             {L"alt", VK_MENU},      {L"home", VK_HOME},    {L"end", VK_END},     {L"space", VK_SPACE},   {L"f1", VK_F1}};
constexpr struct {
    const wchar_t* name;
    int button;
} kAnswers[] = {{L"ok", IDOK}, {L"cancel", IDCANCEL}, {L"yes", IDYES}, {L"no", IDNO}, {L"retry", IDRETRY}};

// Flushed line by line, so that a program reading through a pipe sees each line at once and not
// when the buffer is full.
void Print(const std::wstring& text) {
    std::printf("%s\n", ToUtf8(text).c_str());
    std::fflush(stdout);
}

// A value that cannot be turned into text is shown as "-", so a strange argument never stops the
// output.
std::wstring Describe(const VARIANT& value) {
    CVariant text;
    return SUCCEEDED(VariantChangeType(&text, &value, 0, VT_BSTR)) ? ToText(text.bstrVal) : L"-";
}

// Words are parted by blanks; quotes hold one together.
std::vector<std::wstring> Split(const std::wstring& line) {
    // The line call OpenDocument "my box.stl" 0 "" gives five words: call, OpenDocument, my
    // box.stl, 0 and an empty one.
    std::vector<std::wstring> words;
    bool isQuoted = false, isWord = false;
    for (const wchar_t c : line) {
        if (c == L'"') {
            isQuoted = !isQuoted;
            // An opening quote starts a word even before any letter follows; otherwise "" would
            // give no word and the arguments after it would move up by one.
            if (isQuoted && !isWord)
                words.emplace_back();
            isWord = true;
        } else if (c == L' ' && !isQuoted) {
            // The closing quote does not end a word, only a blank does: a"b c"d is the single word
            // ab cd.
            isWord = false;
        } else {
            if (!isWord)
                words.emplace_back();
            isWord = true;
            words.back() += c;
        }
    }
    return words;
}

// Base 0 takes the prefix into account: 0x10 is 16 and 010 is 8. Text that does not start with a
// number gives 0.
int ToNumber(const std::wstring& text) { return static_cast<int>(std::wcstol(text.c_str(), nullptr, 0)); }

// Prints the control's events and notes their names for Wait. The list belongs to CHostScript, so
// the sink has to be disconnected before the script object is gone; the destructor sees to that.
class CEventSink final : public CDispatchObject {
public:
    explicit CEventSink(std::vector<std::wstring>* events) : CDispatchObject(DIID_ViewerEvents), m_events(events) {}
    HRESULT Invoke(DISPID id, const IID&, LCID, WORD, DISPPARAMS* arguments, VARIANT*, EXCEPINFO*, UINT*) override {
        static constexpr const wchar_t* names[] = {L"",              L"OnItemClicked",  L"OnItemHover",   L"OnTextNotice",   L"OnNotice",
                                                   L"OnValueNotice", L"OnValueNotice2", L"OnPrintNotice", L"OnPrintNotice2", L"OnFrameNotice"};
        // The empty name at index 0 lets the ids 1 to 9 be used as indexes directly. Other ids are
        // refused before the table is read.
        if (id < 1 || id >= static_cast<DISPID>(std::size(names)))
            return DISP_E_MEMBERNOTFOUND;
        std::wstring line = std::wstring(L"event ") + names[id];
        // Automation passes arguments last one first, so counting down prints them in the order of
        // the call. The index is unsigned, hence i - 1 inside and the stop at 0.
        for (UINT i = arguments->cArgs; i > 0; --i)
            line += L" " + Describe(arguments->rgvarg[i - 1]);
        Print(line);
        m_events->push_back(names[id]);
        return S_OK;
    }

private:
    std::vector<std::wstring>* m_events;
};

// Keeps the first child as large as the client area, whose new size WM_SIZE carries in lParam;
// before create there may be no child to move. Destroying the window posts WM_QUIT, by which Serve
// learns that the script is over.
LRESULT CALLBACK HostProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_SIZE)
        if (const HWND child = GetWindow(window, GW_CHILD))
            MoveWindow(child, 0, 0, LOWORD(lParam), HIWORD(lParam), TRUE);
    if (message == WM_DESTROY)
        PostQuitMessage(0);
    return DefWindowProcW(window, message, wParam, lParam);
}

}  // namespace

// COM has to be started before the control is asked for. If the control cannot be made, m_control
// stays null and Run refuses each command.
CHostScript::CHostScript() {
    CoInitialize(nullptr);
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    entry.lpfnWndProc = HostProcedure;
    entry.lpszClassName = L"ViewerHost";
    RegisterClassExW(&entry);
    m_window = CreateWindowExW(0, L"ViewerHost", L"Viewer host", WS_OVERLAPPEDWINDOW | WS_VISIBLE | WS_CLIPCHILDREN, 80, 60, 1000, 700, nullptr,
                               nullptr, nullptr, nullptr);
    CoCreateInstance(CLSID_ViewerControl, &m_control);
    if (m_control) {
        // The sink is connected here and not in Create, so events sent while the control opens are
        // noted as well.
        m_sink = MakeObject<CEventSink>(&m_events);
        ConnectSink(m_control.Get(), DIID_ViewerEvents, m_sink.Get(), &m_cookie);
    }
}

// The order matters: the control is closed while its host window still exists, then the sink is
// cut off. Both pointers are released by hand because the members are destroyed after this body,
// which would be after CoUninitialize.
CHostScript::~CHostScript() {
    Destroy();
    if (m_control)
        DisconnectSink(m_control.Get(), DIID_ViewerEvents, m_cookie);
    m_control.Release();
    m_sink.Release();
    // The window may be gone already, for instance when the user closed it.
    if (IsWindow(m_window))
        DestroyWindow(m_window);
    CoUninitialize();
}

// Handles messages in rounds with a sleep after each. The test is <=, so Serve(0) still does one
// round, and Serve(50) does six, at 0, 10, 20, 30, 40 and 50.
void CHostScript::Serve(int milliseconds) {
    for (int time = 0; time <= milliseconds && !m_isEnded; time += kStep) {
        for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) {
            // The flag is only ever added to, since messages taken out after WM_QUIT in the same
            // round must not clear it.
            m_isEnded |= message.message == WM_QUIT;
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
        Sleep(kStep);
    }
}

bool CHostScript::Create() {
    const CComPtr<IControlWindow> window = m_control.As<IControlWindow>();
    return window && SUCCEEDED(window->Open(m_window, nullptr));
}

void CHostScript::Destroy() {
    if (const CComPtr<IControlWindow> window = m_control.As<IControlWindow>())
        window->Close();
}

// words[1] names the member and the words after it are its arguments, handed over as they stand
// without conversion to numbers here. Run has checked that words[1] exists.
bool CHostScript::CallMember(const CWords& words, WORD kind) {
    DISPID id = 0;
    auto* name = const_cast<wchar_t*>(words[1].c_str());
    if (FAILED(m_control->GetIDsOfNames(IID_NULL, &name, 1, LOCALE_USER_DEFAULT, &id))) {
        Print(L"There is no " + words[1]);
        return false;
    }
    // Filled from the back, as DISPPARAMS wants the last argument first: call M a b gives b, a.
    std::vector<CVariant> arguments;
    for (size_t i = words.size(); i > 2; --i)
        arguments.emplace_back(words[i - 1].c_str());
    // Automation expects the new value of a property as an argument named DISPID_PROPERTYPUT; a
    // get or a call has no named arguments. Run lets set through with exactly one value.
    DISPID put = DISPID_PROPERTYPUT;
    const bool isSetting = kind == DISPATCH_PROPERTYPUT;
    DISPPARAMS parameters{arguments.data(), isSetting ? &put : nullptr, static_cast<UINT>(arguments.size()), isSetting ? 1u : 0u};
    CVariant result;
    const HRESULT answer = m_control->Invoke(id, IID_NULL, LOCALE_USER_DEFAULT, kind, &parameters, &result, nullptr, nullptr);
    // A call shows its HRESULT in decimal before the result, so S_OK appears as 0 and E_FAIL as
    // -2147467259. A get shows the value alone, and a set prints nothing.
    if (!isSetting)
        Print(words[1] + L" = " + (kind == DISPATCH_METHOD ? std::to_wstring(answer) + L" " : L"") + (result.vt ? Describe(result) : L""));
    return SUCCEEDED(answer);
}

// An event that came before the wait counts too, because it is still in m_events. The wait also
// ends early when the window is closed, and then fails.
bool CHostScript::Wait(const CWords& words) {
    const int seconds = words.size() > 2 ? ToNumber(words[2]) : kUsualWait;
    for (int time = 0; time < seconds * 1000 && !m_isEnded; time += kStep) {
        if (words[1] == L"ready" || words[1] == L"idle") {
            // Any question about the document is answered when there is one.
            LONG bits = 0;
            BSTR text = nullptr;
            const bool isReady = m_control->GetTabValue(&bits) == S_OK || m_control->GetPageCount(&bits) == S_OK;
            SysFreeString(text);
            if (isReady) {
                // Both words wait for the same condition; idle then goes on serving messages for
                // another half second, while ready does one more round.
                Serve(words[1] == L"idle" ? 500 : 0);
                Print(words[1]);
                return true;
            }
        } else if (const auto event = std::find(m_events.begin(), m_events.end(), words[1]); event != m_events.end()) {
            // Takes out one occurrence, the oldest, so two waits for the same event need it to
            // have come twice.
            m_events.erase(event);
            Print(words[1]);
            return true;
        }
        Serve(kStep);
    }
    Print(L"Waited in vain for " + words[1]);
    return false;
}

// --- Input, as the devices bring it ---

POINT CHostScript::ToDesktop(const CWords& words, size_t index) const {
    // The script's coordinates are relative to the client area of the host window, while the
    // feeding functions get desktop positions. Callers make sure that both words exist.
    POINT point{ToNumber(words[index]), ToNumber(words[index + 1])};
    ClientToScreen(m_window, &point);
    return point;
}

// The words from index from on are options: a button, or else the name of a key to hold. In click
// 300 200 right ctrl they start at index 3 and give the right button with ctrl held. A name that
// is not in kKeys is passed over.
void CHostScript::Press(const CWords& words, size_t from, POINT start, POINT end, int clicks) {
    EPointerButton button = EPointerButton::Left;
    std::vector<std::wstring> held;
    for (size_t i = from; i < words.size(); ++i) {
        if (words[i] == L"middle" || words[i] == L"right")
            button = words[i] == L"middle" ? EPointerButton::Middle : EPointerButton::Right;
        else if (words[i] != L"left")
            held.push_back(words[i]);
    }
    const auto hold = [&](bool down) {
        for (const std::wstring& name : held)
            for (const auto& key : kKeys)
                if (name == key.name)
                    FeedKey(m_window, static_cast<UINT>(key.code), 0, down, 0);
    };
    hold(true);
    constexpr int kMoves = 8;
    for (int click = 0; click < clicks; ++click) {
        FeedPointerMove(m_window, start);
        FeedPointerButton(m_window, start, button, true);
        // A drag from x 100 to 180 moves to 110, 120 and so on up to 180. Multiplying before
        // dividing makes the last step land exactly on the end. With equal ends there is no
        // movement, so a click does not turn into a drag.
        for (int i = 1; i <= kMoves && (start.x != end.x || start.y != end.y); ++i) {
            FeedPointerMove(m_window, {start.x + (end.x - start.x) * i / kMoves, start.y + (end.y - start.y) * i / kMoves});
            Serve(kStep);
        }
        FeedPointerButton(m_window, end, button, false);
    }
    // Gives the window time to handle the click while the held keys are still down.
    Serve(50);
    hold(false);
}

bool CHostScript::Point(const CWords& words) {
    const std::wstring& what = words[0];
    const POINT point = ToDesktop(words, 1);
    if (what == L"move")
        FeedPointerMove(m_window, point);
    else if (what == L"wheel" && words.size() > 3)
        for (int steps = ToNumber(words[3]), i = 0; i < std::abs(steps); ++i) {
            // The pointer is put in place before each turn. STEPS of -3 gives three separate turns
            // of -WHEEL_DELTA.
            FeedPointerMove(m_window, point);
            FeedPointerWheel(m_window, point, steps > 0 ? WHEEL_DELTA : -WHEEL_DELTA);
            Serve(kStep);
        }
    else if (what == L"drag" && words.size() > 4)
        Press(words, 5, point, ToDesktop(words, 3), 1);
    else
        Press(words, 3, point, point, what == L"double" ? 2 : 1);
    Serve(50);
    return true;
}

// A single character uses its capital as key code and goes along itself as the character: a is fed
// as code 65 with character 97. Named keys carry no character. A longer name that is not in the
// table leaves code 0, and the line fails.
bool CHostScript::PressKey(const std::wstring& name) {
    int code = name.size() == 1 ? towupper(static_cast<wint_t>(name[0])) : 0;
    for (const auto& key : kKeys)
        if (name == key.name)
            code = key.code;
    for (const bool down : {true, false})
        FeedKey(m_window, static_cast<UINT>(code), 0, down, name.size() == 1 ? name[0] : 0);
    Serve(50);
    return code != 0;
}

// The key code is the same for a and A; the character in the last argument tells them apart, so no
// shift key is fed.
void CHostScript::Type(const std::wstring& text) {
    for (const wchar_t c : text)
        for (const bool down : {true, false})
            FeedKey(m_window, static_cast<UINT>(towupper(static_cast<wint_t>(c))), 0, down, c);
    Serve(50);
}

// --- What is on the screen ---

void CHostScript::PrintWindows(HWND window, int level) {
    // Prints a window and then, two blanks further in, its children by recursion. The buffers cut
    // class names at 63 characters and titles at 127. The four numbers are left, top, right and
    // bottom on the screen.
    wchar_t className[64], text[128];
    RECT place;
    GetClassNameW(window, className, 64);
    GetWindowTextW(window, text, 128);
    GetWindowRect(window, &place);
    Print(std::wstring(static_cast<size_t>(level) * 2, L' ') + className + L" " + std::to_wstring(GetDlgCtrlID(window)) + L" \"" + text + L"\" " +
          std::to_wstring(place.left) + L"," + std::to_wstring(place.top) + L"," + std::to_wstring(place.right) + L"," +
          std::to_wstring(place.bottom) + (IsWindowVisible(window) ? L"" : L" hidden") + (IsWindowEnabled(window) ? L"" : L" disabled"));
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        PrintWindows(child, level + 1);
}

void CHostScript::PrintItems(HWND tree) {
    // Siblings are walked in the loop and children by recursion, so the depth of calls is that of
    // the tree and not its length. An std::function is used because a lambda cannot call itself by
    // name. Without a root item nothing is printed.
    const std::function<void(HTREEITEM, int)> print = [&](HTREEITEM item, int level) {
        for (; item; item = reinterpret_cast<HTREEITEM>(SendMessageW(tree, TVM_GETNEXTITEM, TVGN_NEXT, reinterpret_cast<LPARAM>(item)))) {
            wchar_t text[256] = L"";
            TVITEMW info{};
            info.mask = TVIF_TEXT | TVIF_STATE | TVIF_HANDLE;
            info.hItem = item;
            info.stateMask = TVIS_SELECTED;
            info.pszText = text;
            info.cchTextMax = 256;
            SendMessageW(tree, TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&info));
            Print(std::wstring(static_cast<size_t>(level) * 2, L' ') + text + (info.state & TVIS_SELECTED ? L" *" : L""));
            print(reinterpret_cast<HTREEITEM>(SendMessageW(tree, TVM_GETNEXTITEM, TVGN_CHILD, reinterpret_cast<LPARAM>(item))), level + 1);
        }
    };
    print(reinterpret_cast<HTREEITEM>(SendMessageW(tree, TVM_GETNEXTITEM, TVGN_ROOT, 0)), 0);
}

// Most tests include the number of words, so a known command with a wrong number falls through to
// the question at the end and fails. Blank lines and those starting with # count as worked, even
// without a control.
bool CHostScript::Run(const std::string& line) {
    const CWords words = Split(FromUtf8(line));
    if (words.empty() || words[0][0] == L'#')
        return true;
    const std::wstring& what = words[0];
    const size_t count = words.size();
    if (!m_control) {
        Print(L"The viewer's library is not registered");
        return false;
    }
    if (what == L"create")
        return Create();
    // The comma runs a function that returns nothing and then reports the line as worked.
    if (what == L"destroy")
        return Destroy(), true;
    if (what == L"quit")
        return m_isEnded = true;
    if (what == L"set" && count == 3)
        return CallMember(words, DISPATCH_PROPERTYPUT);
    if (what == L"get" && count == 2)
        return CallMember(words, DISPATCH_PROPERTYGET);
    if (what == L"call" && count > 1)
        return CallMember(words, DISPATCH_METHOD);
    if (what == L"wait" && count > 1)
        return Wait(words);
    if ((what == L"move" || what == L"click" || what == L"double" || what == L"drag" || what == L"wheel") && count > 2)
        return Point(words);
    if (what == L"key" && count == 2)
        return PressKey(words[1]);
    if (what == L"type" && count == 2)
        return Type(words[1]), true;
    // A message box holds up the line that opens it until it is closed, so the answer must stand
    // earlier in the script than that line.
    if (what == L"answer" && count == 2) {
        for (const auto& answer : kAnswers)
            if (words[1] == answer.name)
                return AnswerMessageBox(L"", answer.button), true;
        return false;
    }
    if (what == L"windows")
        return PrintWindows(m_window, 0), true;
    if (what == L"items") {
        // Searches depth first and stops at the first tree view found. The line fails when there
        // is none, for instance before create.
        std::function<HWND(HWND)> find = [&](HWND from) -> HWND {
            for (HWND child = GetWindow(from, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
                wchar_t name[64];
                GetClassNameW(child, name, 64);
                if (std::wstring(name) == WC_TREEVIEWW)
                    return child;
                if (const HWND below = find(child))
                    return below;
            }
            return nullptr;
        };
        const HWND tree = find(m_window);
        if (tree)
            PrintItems(tree);
        return tree != nullptr;
    }
    if (what == L"shot" && count == 2)
        return SaveWindowPicture(m_window, words[1]);
    Print(L"What is \"" + FromUtf8(line) + L"\"?");
    return false;
}
