// The way to the X server, and the small things that every part of the display asks of it. Used on the
// display thread only, once it runs.
#pragma once

#include <xcb/xcb.h>

#include <cstdlib>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/kernel/Types.h"

// Replies and events of the server are freed with free().
struct CFree {
    void operator()(void* memory) const { std::free(memory); }
};
template <class T>
using CReply = std::unique_ptr<T, CFree>;

class CX11Connection {
public:
    // Null when there is no server, or none that shows 24 bits of colour.
    static std::unique_ptr<CX11Connection> Open();
    ~CX11Connection();
    CX11Connection(const CX11Connection&) = delete;
    CX11Connection& operator=(const CX11Connection&) = delete;

    operator xcb_connection_t*() const { return m_connection; }
    xcb_window_t GetRoot() const { return m_screen->root; }
    int GetScreenNumber() const { return m_screenNumber; }
    xcb_screen_t* GetScreen() const { return m_screen; }
    xcb_visualid_t GetVisual() const { return m_visual; }
    uint8_t GetDepth() const { return m_depth; }
    xcb_colormap_t GetColormap() const { return m_colormap; }
    bool HasSharedMemory() const { return m_hasSharedMemory; }

    xcb_atom_t GetAtom(const std::string& name);
    void SetText(xcb_window_t window, const char* property, const char* type, std::string_view text);
    void SetNumbers(xcb_window_t window, const char* property, const char* type,
                    const std::vector<uint32_t>& values);
    void SetAtoms(xcb_window_t window, const char* property, const std::vector<const char*>& names);
    // Empty when the window has no such property.
    std::vector<uint32_t> GetNumbers(xcb_window_t window, const char* property);
    std::string GetText(xcb_window_t window, const char* property);
    // Tells the window manager something about a window.
    void SendToManager(xcb_window_t window, const char* message, const std::vector<uint32_t>& values);

    // Looked up each time: managers come and go.
    bool HasWindowManager();
    // The primary monitor, in device pixels.
    RECT GetMonitor();
    // The monitor without the bars of the desktop.
    RECT GetWorkArea();
    // What the desktop says about the size of text; 96 when it says nothing.
    int GetDotsPerInch();

private:
    CX11Connection() = default;
    bool FindVisual();

    xcb_connection_t* m_connection = nullptr;
    int m_screenNumber = 0;
    xcb_screen_t* m_screen = nullptr;
    xcb_visualid_t m_visual = 0;
    uint8_t m_depth = 0;
    xcb_colormap_t m_colormap = 0;
    bool m_hasSharedMemory = false;
    std::map<std::string, xcb_atom_t> m_atoms;
};
