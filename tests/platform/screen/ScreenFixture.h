// Windows of this process on a virtual screen. The messages that they get are written down.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "platform/user/User.h"
#include "support/VirtualScreen.h"

class ScreenTest : public testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;

    // One for the process: the display is found once.
    static CVirtualScreen& GetScreen();

    // A window of one colour. What arrives is written to the log as "down 10,20", "char a" and so on.
    HWND Open(const RECT& rect, const wchar_t* title, DWORD style = WS_OVERLAPPEDWINDOW,
              HWND parent = nullptr);
    // A control in the window, for which Tab, Enter and letters with "&" work as in a dialog.
    HWND Add(HWND window, const wchar_t* windowClass, const wchar_t* text, DWORD style, const RECT& rect,
             int id);
    static void ClickInto(HWND window, int x, int y);
    static std::wstring GetText(HWND window);

    // Serves messages until it is true, for ten seconds at most.
    static bool RunUntil(const std::function<bool()>& isTrue);
    // Serves messages until the log holds the line. What came before it is dropped.
    bool WaitFor(const std::string& line);
    bool HasLogged(const std::string& line) const;
    // Serves messages for a moment.
    static void Settle();

    std::vector<std::string> m_log;

private:
    static LRESULT CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    void Write(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    std::vector<HWND> m_windows;
};
