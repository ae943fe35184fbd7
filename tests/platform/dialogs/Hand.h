// Uses windows like a person: input goes in at the display, and the messages are handled as in a program.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/user/User.h"

// Handles what waits, as a message loop with dialogs does.
void Pump();

class CHand {
public:
    explicit CHand(HWND topLevel) : m_topLevel(topLevel) {}

    // Points are in the window's client area.
    void MoveTo(HWND window, POINT point);
    void Press(HWND window, POINT point);
    void Release();
    void Click(HWND window, POINT point);
    void Click(HWND window);  // in the middle
    void DoubleClick(HWND window, POINT point);
    void RightClick(HWND window, POINT point);
    void Wheel(HWND window, int notches);

    // modifiers: VK_SHIFT, VK_CONTROL and VK_MENU, held while the key is pressed.
    void Key(UINT key, std::vector<UINT> modifiers = {});
    void Type(const std::wstring& text);
    // Leaves the handling to the loop that runs.
    void SetPumping(bool pumping) { m_pumping = pumping; }

private:
    void FeedKeyOf(UINT key, bool down, wchar_t character);

    void Handle() const {
        if (m_pumping) {
            Pump();
        }
    }

    HWND m_topLevel;
    POINT m_place = {0, 0};
    bool m_pumping = true;
};

// A top-level window with controls that writes down what they tell it.
class CTestWindow {
public:
    CTestWindow(int width, int height);
    ~CTestWindow();
    CTestWindow(const CTestWindow&) = delete;
    CTestWindow& operator=(const CTestWindow&) = delete;

    HWND GetWindow() const { return m_window; }
    HWND Add(LPCWSTR className, LPCWSTR text, DWORD style, RECT place, int id, DWORD extendedStyle = 0) const;
    // WM_COMMAND codes of a control since the last call.
    std::vector<UINT> TakeCommands(int id);
    // Codes of WM_NOTIFY since the last call.
    std::vector<int> TakeNotifications(int id);

    // Runs the steps one after the other, each when everything before it is handled; also while a dialog runs
    // its own loop.
    void Then(std::vector<std::function<void()>> steps);

    // Called in the middle of a notification; the answer goes back to the control.
    std::function<LRESULT(const NMHDR&)> onNotify;
    std::function<void(int id, UINT code)> onCommand;
    // For WM_HSCROLL and WM_VSCROLL.
    std::function<void(UINT code, int position)> onScroll;

private:
    static LRESULT CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    struct SNote {
        int id, code;
    };
    template <class T>
    static std::vector<T> Take(std::vector<SNote>* notes, int id);

    HWND m_window;
    void RunStep();

    std::vector<SNote> m_commands, m_notifications;
    std::vector<std::function<void()>> m_steps;
};

std::wstring GetText(HWND window);
