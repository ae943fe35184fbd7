// What the window manager is told about one window. It draws the title bar, keeps dialogs above their owners, and
// minimises and maximises.
#pragma once

#include "platform/display/X11Connection.h"
#include "platform/user/DisplaySource.h"

class CX11Hints {
public:
    CX11Hints(CX11Connection& connection, xcb_window_t window, int scale)
        : m_connection(connection), m_window(window), m_scale(scale) {}

    void SetTitle(const std::wstring& title);
    void SetIcon(HICON icon);
    // owner: the window that this one stays above, or 0. counter: see _NET_WM_SYNC_REQUEST.
    void SetKind(const CTopLevelTraits& traits, xcb_window_t owner, uint32_t counter);
    // The place in device pixels, and what a person may resize the window to.
    void SetPlace(const CTopLevelTraits& traits, int x, int y, int width, int height);
    // Before the window is shown.
    void SetInitialState(const CTopLevelTraits& traits);
    // While it is shown: asks for what the program has changed.
    void RequestMaximised(bool isMaximised);
    void RequestMinimised(bool isMinimised);
    void RequestStates(const CTopLevelTraits& before, const CTopLevelTraits& now);

private:
    void Request(bool add, const char* first, const char* second = nullptr);

    CX11Connection& m_connection;
    const xcb_window_t m_window;
    const int m_scale;
};
