// One line of a script for the host program, and how it runs.
#pragma once

#include <string>
#include <vector>

#include "control/ViewerControl.h"

class CHostScript {
public:
    CHostScript();
    ~CHostScript();

    // False when the line did not work; the reason is printed.
    bool Run(const std::string& line);
    bool IsEnded() const { return m_isEnded; }
    void Serve(int milliseconds);

private:
    using CWords = std::vector<std::wstring>;
    bool Create();
    void Destroy();
    bool CallMember(const CWords& words, WORD kind);
    bool Wait(const CWords& words);
    bool Point(const CWords& words);
    void Press(const CWords& words, size_t from, POINT start, POINT end, int clicks);
    bool PressKey(const std::wstring& name);
    void Type(const std::wstring& text);
    void PrintWindows(HWND window, int level);
    void PrintItems(HWND tree);
    POINT ToDesktop(const CWords& words, size_t index) const;

    HWND m_window;
    CComPtr<IViewerControl> m_control;
    CComPtr<IDispatch> m_sink;
    DWORD m_cookie = 0;
    std::vector<std::wstring> m_events;  // that nobody has waited for
    bool m_isEnded = false;
};
