// The display thread: reads the devices, tells the window tree, and shows what has changed, at most 60 times
// a second. Calls from other threads leave a note for it and return.
#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

#include "platform/display/X11Connection.h"
#include "platform/display/X11Cursors.h"
#include "platform/display/X11Drop.h"
#include "platform/display/X11Keyboard.h"
#include "platform/display/X11Selection.h"
#include "platform/display/X11Window.h"

class CX11Display {
public:
    // Null when there is no display to show anything on. scale: 0 to follow the desktop.
    static std::unique_ptr<CX11Display> Start(int scale);
    // Ends the display thread; the windows vanish from the screen.
    ~CX11Display();

    int GetScale() const { return m_scale; }
    // Logical pixels.
    RECT GetDesktopRect() const;
    RECT GetWorkArea() const;

    // --- From any thread ---
    void WindowChanged(HWND window);
    void WindowDestroyed(HWND window);
    void ActivateWindow(HWND window);
    void PictureChanged(HWND window);
    void SetCursor(HCURSOR cursor);
    void SetCapture(HWND window);
    // Some layer was published.
    void Wake();
    // Waits for the display thread, which waits for nobody.
    bool AttachForeignWindow(HWND window, xcb_window_t host);
    void ForeignFocusTaken(HWND window);
    void SetClipboardText(std::string text);
    // Waits for the program that has the text, a second at most.
    std::string GetClipboardText();

private:
    using Clock = std::chrono::steady_clock;

    CX11Display(std::unique_ptr<CX11Connection> connection, int scale);
    void Post(std::function<void()> task);
    void Signal();

    // --- On the display thread ---
    void Run();
    void RunTasks();
    bool ReadEvents();
    void HandleEvent(const xcb_generic_event_t& event);
    void HandleMotion(const xcb_motion_notify_event_t& event);
    void HandleCrossing(const xcb_enter_notify_event_t& event, bool isInside);
    void HandleButton(const xcb_button_press_event_t& event, bool down);
    void HandleKey(const xcb_key_press_event_t& event, bool down);
    void HandleFocus(const xcb_focus_in_event_t& event, bool hasFocus);
    void HandleConfigured(const xcb_configure_notify_event_t& event, uint32_t serial);
    void HandleProperty(const xcb_property_notify_event_t& event);
    void HandleDestroyed(xcb_window_t id);
    void HandleMessage(const xcb_client_message_event_t& event);
    void HandleLost();
    void ShowPictures();
    void ReadDesktop();
    CX11Window* Find(HWND window);
    CX11Window* Find(xcb_window_t id);
    CX11Window& Get(HWND window);
    void Update(CX11Window& window);
    // Where the pointer is, in logical pixels of the desktop as the window tree sees it.
    POINT GetDesktopPoint(const CX11Window& window, int x, int y) const;
    void UpdateGrab();
    void ApplyCursor();

    const std::unique_ptr<CX11Connection> m_connection;
    const int m_scale;
    CX11Keyboard m_keyboard;
    CX11Cursors m_cursors;
    CX11Selection m_selection;
    CX11Drop m_drop;
    uint8_t m_sharedMemoryEvent = 0;

    std::vector<std::unique_ptr<CX11Window>> m_windows;
    xcb_timestamp_t m_time = XCB_CURRENT_TIME;
    xcb_cursor_t m_cursor = 0;
    HWND m_capture = nullptr;
    bool m_isGrabbed = false;
    Clock::time_point m_lastFrame;
    bool m_needsFrame = false;

    mutable std::mutex m_lock;  // guards what follows
    std::vector<std::function<void()>> m_tasks;
    RECT m_desktop{}, m_workArea{};

    std::atomic<bool> m_isSignalled{false}, m_isPublished{false}, m_isEnding{false};
    int m_signal = -1;  // wakes the thread
    std::thread m_thread;
};
