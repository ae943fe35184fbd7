// Files that are dragged here from other programs. Used on the display thread.
#pragma once

#include <string>
#include <vector>

#include "platform/display/X11Selection.h"
#include "platform/display/X11Window.h"

class CX11Drop {
public:
    CX11Drop(CX11Connection& connection, CX11Selection& selection, int scale)
        : m_connection(connection), m_selection(selection), m_scale(scale) {}
    CX11Drop(const CX11Drop&) = delete;
    CX11Drop& operator=(const CX11Drop&) = delete;

    // True when the message was about a drag.
    bool HandleMessage(const CX11Window& window, const xcb_client_message_event_t& event);

private:
    void HandleEnter(const xcb_client_message_event_t& event);
    void HandlePosition(const CX11Window& window, const xcb_client_message_event_t& event);
    void HandleDrop(const CX11Window& window, xcb_timestamp_t time);
    void Answer(xcb_window_t window, const char* message, uint32_t flags, uint32_t third, uint32_t last);

    CX11Connection& m_connection;
    CX11Selection& m_selection;
    const int m_scale;
    xcb_window_t m_source = 0;
    bool m_hasFiles = false;
    HWND m_target = nullptr;
    POINT m_point{};
};

// The files of a list of addresses, one a line. Others than files are left out.
std::vector<std::wstring> ReadFileAddresses(const std::string& list);
