/*
 * Plays both the person at the mouse and keyboard and the application window around the controls.
 * CHand turns gestures into raw pointer and key events for the display layer and calls Handle to
 * have them processed, while CTestWindow hosts the controls, records what they report and passes
 * it to optional callbacks. For modal dialogs, Then stores steps that a timer runs one by one
 * inside the dialog's own message loop. Pump works off the waiting messages as an application's
 * loop would.
 */
#include "Hand.h"

#include <algorithm>

#include "platform/dialogs/Dialogs.h"
#include "platform/user/DisplaySource.h"

namespace {

constexpr LPCWSTR kClass = L"TestWindow";
constexpr UINT_PTR kStepTimer = 1;
constexpr UINT kSignKey = 0xBA;  // whatever key a sign is on

}  // namespace

void Pump() {
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
        HWND top = message.hwnd;
        // IsDialogMessageW needs the dialog and not the control the message is for, so this climbs
        // until a window is no child.
        while (top && (GetWindowLongW(top, GWL_STYLE) & static_cast<LONG>(WS_CHILD))) {
            top = GetParent(top);
        }
        // A message the dialog has used must not be dispatched again, or a Tab would also reach
        // the control.
        if (!top || !IsDialogMessageW(top, &message)) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
}

void CHand::MoveTo(HWND window, POINT point) {
    ClientToScreen(window, &point);
    // Kept in screen coordinates for the button events that follow; Release takes no point and
    // lets go wherever the last move ended.
    m_place = point;
    FeedPointerMove(m_topLevel, point);
    Handle();
}

void CHand::Press(HWND window, POINT point) {
    MoveTo(window, point);
    FeedPointerButton(m_topLevel, m_place, EPointerButton::Left, true);
    Handle();
}

void CHand::Release() {
    FeedPointerButton(m_topLevel, m_place, EPointerButton::Left, false);
    Handle();
}

void CHand::Click(HWND window, POINT point) {
    Press(window, point);
    Release();
}

void CHand::Click(HWND window) {
    RECT client;
    GetClientRect(window, &client);
    Click(window, {client.right / 2, client.bottom / 2});
}

// Nothing marks the two clicks as a pair; they count as a double click only through being close in
// time and place.
void CHand::DoubleClick(HWND window, POINT point) {
    Click(window, point);
    Click(window, point);
}

void CHand::RightClick(HWND window, POINT point) {
    MoveTo(window, point);
    FeedPointerButton(m_topLevel, m_place, EPointerButton::Right, true);
    FeedPointerButton(m_topLevel, m_place, EPointerButton::Right, false);
    Handle();
}

void CHand::Wheel(HWND window, int notches) {
    MoveTo(window, {5, 5});
    // One notch is 120 units, so 2 notches feed 240; a negative number turns the wheel the other
    // way.
    FeedPointerWheel(m_topLevel, m_place, notches * 120);
    Handle();
}

void CHand::FeedKeyOf(UINT key, bool down, wchar_t character) {
    // Asked again for every event, so a dialog opened by one key receives the next.
    const HWND active = GetForegroundWindow();  // the display hands keys to what a person works in
    FeedKey(active ? active : m_topLevel, key, 0, down, character);
    Handle();
}

void CHand::Key(UINT key, std::vector<UINT> modifiers) {
    for (const UINT modifier : modifiers) {
        FeedKeyOf(modifier, true, 0);
    }
    // Only a key pressed alone or with Alt brings a character: Alt+A needs its letter to find a
    // control, while Ctrl+C must not type a c.
    const bool alone = modifiers.empty() || modifiers == std::vector<UINT>{VK_MENU};
    const bool hasCharacter = (key >= '0' && key <= 'Z') || key == VK_RETURN || key == VK_ESCAPE ||
                              key == VK_TAB || key == VK_SPACE || key == VK_BACK;
    // Key codes of letters equal the capitals, so 'A' (65) becomes 'a' (97); the other keys listed
    // have the code of their character.
    const wchar_t character = !alone || !hasCharacter ? 0 : static_cast<wchar_t>(key >= 'A' ? key + 32 : key);
    FeedKeyOf(key, true, character);
    FeedKeyOf(key, false, character);
    // Modifiers are let go in the reverse order, so the first one pressed is held longest.
    std::reverse(modifiers.begin(), modifiers.end());
    for (const UINT modifier : modifiers) {
        FeedKeyOf(modifier, false, 0);
    }
}

void CHand::Type(const std::wstring& text) {
    for (const wchar_t c : text) {
        const bool isLetter = c >= L'a' && c <= L'z', isPlain = (c >= L'0' && c <= L'9') || c == L' ';
        // The reverse of the step in Key: 'a' (97) gives key 65. Capitals and signs share one key
        // and no Shift is fed, so their text comes from the character alone.
        const UINT key = isLetter ? static_cast<UINT>(c) - 32 : isPlain ? static_cast<UINT>(c) : kSignKey;
        FeedKeyOf(key, true, c);
        FeedKeyOf(key, false, c);
    }
}

CTestWindow::CTestWindow(int width, int height) {
    WNDCLASSEXW data = {};
    data.cbSize = sizeof data;
    data.lpfnWndProc = Procedure;
    // Room for the pointer to this object, which Procedure reads back.
    data.cbWndExtra = sizeof(LONG_PTR);
    data.lpszClassName = kClass;
    // Later windows register the same class again; the result is ignored because the first
    // registration stays in force.
    RegisterClassExW(&data);
    m_window = CreateWindowExW(0, kClass, L"Test", WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, 20, 20, width,
                               height, nullptr, nullptr, nullptr, nullptr);
    // Messages sent during creation arrive before this, so Procedure has to work with a null
    // pointer.
    SetWindowLongPtrW(m_window, 0, reinterpret_cast<LONG_PTR>(this));
    FeedActivation(m_window, true);
    Pump();
}

CTestWindow::~CTestWindow() {
    // They know what the test has left behind.
    onNotify = nullptr;
    onCommand = nullptr;
    onScroll = nullptr;
    // A test may have destroyed the window itself.
    if (IsWindow(m_window)) {
        DestroyWindow(m_window);
    }
    Pump();
}

HWND CTestWindow::Add(LPCWSTR className, LPCWSTR text, DWORD style, RECT place, int id,
                      DWORD extendedStyle) const {
    // The place is given by its edges, but creation wants a size: {10, 10, 90, 34} becomes 80 by
    // 24. For a child window the menu argument carries the id.
    return CreateWindowExW(extendedStyle, className, text, style | WS_CHILD | WS_VISIBLE, place.left,
                           place.top, place.right - place.left, place.bottom - place.top, m_window,
                           reinterpret_cast<HMENU>(static_cast<uintptr_t>(id)), nullptr, nullptr);
}

LRESULT CALLBACK CTestWindow::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* self = reinterpret_cast<CTestWindow*>(GetWindowLongPtrW(window, 0));
    if (self && message == WM_COMMAND) {
        // Recorded before the callback runs, so the entry is there even if the callback destroys
        // the control.
        self->m_commands.push_back({LOWORD(wParam), HIWORD(wParam)});
        if (self->onCommand) {
            self->onCommand(LOWORD(wParam), HIWORD(wParam));
        }
        return 0;
    }
    if (self && message == WM_NOTIFY) {
        const auto& header = *reinterpret_cast<const NMHDR*>(lParam);
        self->m_notifications.push_back({static_cast<int>(header.idFrom), header.code});
        // The callback's result goes back to the control as its answer.
        return self->onNotify ? self->onNotify(header) : 0;
    }
    if (self && self->onScroll && (message == WM_HSCROLL || message == WM_VSCROLL)) {
        self->onScroll(LOWORD(wParam), HIWORD(wParam));
        return 0;
    }
    if (self && message == WM_TIMER && wParam == kStepTimer) {
        self->RunStep();
        return 0;
    }
    return DefWindowProcW(window, message, wParam, lParam);
}

// Replaces any steps left from an earlier run. There must be at least one, since RunStep takes the
// first without asking.
void CTestWindow::Then(std::vector<std::function<void()>> steps) {
    m_steps = std::move(steps);
    SetTimer(m_window, kStepTimer, 1, nullptr);
}

// A timer comes only when nothing else waits.
void CTestWindow::RunStep() {
    // The step leaves the list before it runs, because it may open a modal loop in which the timer
    // fires again; otherwise the same step would start twice. The timer is also stopped
    // beforehand, so a last step that calls Then keeps its new timer.
    const auto step = std::move(m_steps.front());
    m_steps.erase(m_steps.begin());
    if (m_steps.empty()) {
        KillTimer(m_window, kStepTimer);
    }
    step();
}

template <class T>
std::vector<T> CTestWindow::Take(std::vector<SNote>* notes, int id) {
    std::vector<T> codes;
    for (const SNote& note : *notes) {
        if (note.id == id) {
            codes.push_back(static_cast<T>(note.code));
        }
    }
    // Entries of other ids are dropped too: taking those of 5 also forgets those of 6.
    notes->clear();
    return codes;
}

std::vector<UINT> CTestWindow::TakeCommands(int id) {
    return Take<UINT>(&m_commands, id);
}

std::vector<int> CTestWindow::TakeNotifications(int id) {
    return Take<int>(&m_notifications, id);
}

std::wstring GetText(HWND window) {
    // One place more for the closing zero, which the copy writes; the returned count leaves it
    // out, so the resize cuts it off.
    std::wstring text(static_cast<size_t>(GetWindowTextLengthW(window)) + 1, L'\0');
    text.resize(static_cast<size_t>(GetWindowTextW(window, text.data(), static_cast<int>(text.size()))));
    return text;
}
