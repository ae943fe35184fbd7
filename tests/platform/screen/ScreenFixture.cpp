/*
 * Opens windows of this process on one shared virtual screen, runs their message loop and writes
 * what they receive to a log of text lines. Input goes to the X server, comes back through
 * RunUntil and is dispatched to Procedure, which passes it to Write of the running test. WaitFor
 * and HasLogged then search the log. Two globals tie the static functions to the test: SetUp and
 * Add set them, TearDown clears them.
 */
#include "ScreenFixture.h"

#include <algorithm>
#include <chrono>

#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/Images.h"
#include "platform/kernel/Utf8.h"
#include "platform/user/DroppedFiles.h"

namespace {

// The window procedure is static and finds the test through this. It is null between tests, and
// messages are then handled without being logged.
ScreenTest* current = nullptr;
// The window that Add was last called for. While it is null, keys go to the windows without dialog
// handling.
HWND dialog = nullptr;  // the window with controls

std::string AtPoint(const char* what, LPARAM lParam) {
    // These macros keep the sign, which points outside a window with capture need.
    return std::string(what) + " " + std::to_string(GET_X_LPARAM(lParam)) + "," +
           std::to_string(GET_Y_LPARAM(lParam));
}

}  // namespace

CVirtualScreen& ScreenTest::GetScreen() {
    static CVirtualScreen screen(1000, 700);
    return screen;
}

void ScreenTest::SetUp() {
    ASSERT_TRUE(GetScreen().IsRunning()) << "Xvfb is missing";
    // Has to be set before the first window opens, because the display is looked up once per
    // process.
    setenv("DISPLAY", GetScreen().GetName().c_str(), 1);
    unsetenv("VIEWER_DISPLAY");
    current = this;
    // Parks the pointer in the lower right corner, so that windows do not open beneath it and log
    // moves left over from the test before.
    GetScreen().MoveTo(990, 690);
}

void ScreenTest::TearDown() {
    // Windows with a parent are not listed, as they go with it. The test stays current until the
    // last messages are served.
    for (const HWND window : m_windows)
        DestroyWindow(window);
    Settle();
    current = nullptr;
    dialog = nullptr;
}

HWND ScreenTest::Open(const RECT& rect, const wchar_t* title, DWORD style, HWND parent) {
    static const HBRUSH brush = CreateSolidBrush(RGB(0x20, 0x80, 0xE0));
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    // Without this style a second quick press would come as another "down" and never as "double".
    entry.style = CS_DBLCLKS;
    entry.lpfnWndProc = Procedure;
    entry.hbrBackground = brush;
    entry.hCursor = LoadCursorW(nullptr, IDC_ARROW);
    entry.lpszClassName = L"ScreenTest";
    // Runs on each call. From the second on the class exists already, and the failure does no harm
    // because the entry is the same.
    RegisterClassExW(&entry);
    const HWND window =
        CreateWindowExW(0, L"ScreenTest", title, style | WS_VISIBLE, rect.left, rect.top,
                        rect.right - rect.left, rect.bottom - rect.top, parent, nullptr, nullptr, nullptr);
    if (!parent)
        m_windows.push_back(window);
    return window;
}

HWND ScreenTest::Add(HWND window, const wchar_t* windowClass, const wchar_t* text, DWORD style,
                     const RECT& rect, int id) {
    dialog = window;
    // For a child window the menu argument carries its number, which comes back in the "command"
    // and "notify" lines.
    return CreateWindowExW(0, windowClass, text, WS_CHILD | WS_VISIBLE | WS_TABSTOP | style, rect.left,
                           rect.top, rect.right - rect.left, rect.bottom - rect.top, window,
                           reinterpret_cast<HMENU>(static_cast<uintptr_t>(id)), nullptr, nullptr);
}

void ScreenTest::ClickInto(HWND window, int x, int y) {
    POINT point{x, y};
    ClientToScreen(window, &point);
    GetScreen().Click(point.x, point.y);
}

std::wstring ScreenTest::GetText(HWND window) {
    wchar_t text[200] = {};
    // Longer texts are cut to 199 characters and the closing null.
    GetWindowTextW(window, text, 200);
    return text;
}

bool ScreenTest::RunUntil(const std::function<bool()>& isTrue) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    // The condition is looked at first, so if it holds already no message is served. The time
    // limit is checked between rounds, so a handler with a loop of its own can hold it up.
    while (!isTrue()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        // Wakes after 5 ms even without a message, since a condition may depend on pixels or on
        // another thread.
        MsgWaitForMultipleObjects(0, nullptr, FALSE, 5, QS_ALLINPUT);
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
            // A message that the dialog handling has used must not be dispatched a second time.
            if (dialog && IsDialogMessageW(dialog, &message))
                continue;
            // Makes the "char" messages out of key presses. Without it just the "key" lines would
            // come.
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
    return true;
}

bool ScreenTest::WaitFor(const std::string& line) {
    const bool isFound = RunUntil([&] { return HasLogged(line); });
    // Removes the line too: from "move", "down", "up" a wait for "down" leaves "up". Later waits
    // therefore need a new line. When the wait fails the log is kept.
    if (isFound)
        m_log.erase(m_log.begin(), std::find(m_log.begin(), m_log.end(), line) + 1);
    return isFound;
}

bool ScreenTest::HasLogged(const std::string& line) const {
    // Compares whole lines, so "down 10,2" does not match "down 10,20".
    return std::find(m_log.begin(), m_log.end(), line) != m_log.end();
}

void ScreenTest::Settle() {
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(120);
    // The result does not matter: the condition comes true after 120 ms, long before the limit.
    RunUntil([end] { return std::chrono::steady_clock::now() > end; });
}

LRESULT CALLBACK ScreenTest::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (current)
        current->Write(window, message, wParam, lParam);
    // Already logged by now. The default handling would destroy the window, which is left to
    // TearDown.
    if (message == WM_CLOSE)
        return 0;
    if (message == WM_LBUTTONDOWN)
        SetFocus(window);
    return DefWindowProcW(window, message, wParam, lParam);
}

void ScreenTest::Write(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // Keeps the low byte, which is enough for ASCII letters.
    const auto letter = [wParam] { return std::string(1, static_cast<char>(wParam)); };
    switch (message) {
        case WM_LBUTTONDOWN:
            m_log.push_back(AtPoint("down", lParam));
            break;
        case WM_LBUTTONUP:
            m_log.push_back(AtPoint("up", lParam));
            break;
        case WM_LBUTTONDBLCLK:
            m_log.push_back(AtPoint("double", lParam));
            break;
        case WM_RBUTTONDOWN:
            m_log.push_back(AtPoint("right", lParam));
            break;
        case WM_MOUSEMOVE:
            m_log.push_back(AtPoint("move", lParam));
            break;
        case WM_MOUSEWHEEL:
            m_log.push_back("wheel " + std::to_string(GET_WHEEL_DELTA_WPARAM(wParam)));
            break;
        case WM_KEYDOWN:
            m_log.push_back("key " + std::to_string(wParam));
            break;
        case WM_CHAR:
            m_log.push_back("char " + letter());
            break;
        case WM_SYSKEYDOWN:
            m_log.push_back("system key " + std::to_string(wParam));
            break;
        case WM_SYSCOMMAND:
            // The low four bits are used by the system itself and are masked off, so that the
            // number can be compared.
            m_log.push_back("system command " + std::to_string(wParam & 0xFFF0) + " " +
                            std::to_string(lParam));
            break;
        case WM_COMMAND:
            m_log.push_back("command " + std::to_string(LOWORD(wParam)) + " " +
                            std::to_string(HIWORD(wParam)));
            break;
        case WM_NOTIFY: {
            const auto* header = reinterpret_cast<const NMHDR*>(lParam);
            m_log.push_back("notify " + std::to_string(header->idFrom) + " " + std::to_string(header->code));
            break;
        }
        case WM_SIZE:
            m_log.push_back("size " + std::to_string(LOWORD(lParam)) + "x" + std::to_string(HIWORD(lParam)));
            break;
        case WM_ACTIVATE:
            // The upper word tells whether the window is minimised and must not take part in the
            // comparison.
            m_log.push_back(LOWORD(wParam) == WA_INACTIVE ? "inactive" : "active");
            break;
        case WM_DROPFILES: {
            const auto drop = reinterpret_cast<HDROP>(wParam);
            POINT point;
            DragQueryPoint(drop, &point);
            // Written before the paths, so that after a wait for this line the log starts with the
            // first file.
            m_log.push_back("files at " + std::to_string(point.x) + "," + std::to_string(point.y));
            // The index 0xFFFFFFFF asks for the number of files instead of a name.
            for (UINT i = 0; i < DragQueryFileW(drop, 0xFFFFFFFF, nullptr, 0); ++i) {
                wchar_t path[200];
                DragQueryFileW(drop, i, path, 200);
                m_log.push_back(ToUtf8(path));
            }
            // Releases the list, so the handle must not be used after this.
            DragFinish(drop);
            break;
        }
        case WM_CLOSE:
            m_log.push_back("close");
            break;
        default:
            break;
    }
}
