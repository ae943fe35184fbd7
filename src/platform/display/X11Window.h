// One top-level window on the X server: its place, what the window manager knows of it, and its picture. Used
// on the display thread only.
//
// Two sides may move and resize a window at once, the program and the person. What the server tells is fed to
// the window tree, which answers by changing its own record; that answer is recognised here and not sent
// back.
#pragma once

#include <xcb/sync.h>

#include <chrono>
#include <deque>

#include "platform/display/X11Hints.h"
#include "platform/display/X11Picture.h"
#include "platform/user/DisplaySource.h"

class CX11Window {
public:
    using Clock = std::chrono::steady_clock;

    CX11Window(CX11Connection& connection, int scale, HWND window);
    ~CX11Window();
    CX11Window(const CX11Window&) = delete;
    CX11Window& operator=(const CX11Window&) = delete;

    HWND GetHandle() const { return m_handle; }
    xcb_window_t GetId() const { return m_id; }
    const CTopLevelTraits& GetTraits() const { return m_traits; }
    bool IsMapped() const { return m_isMapped; }
    bool IsForeign() const { return m_host != 0; }

    // --- From the window tree ---
    // owner: the X11 window that this one stays above, or 0.
    void Update(const CTopLevelTraits& traits, xcb_window_t owner);
    // The picture has to be put together again.
    void SetStale() { m_isStale = true; }
    // Draws and sends what has changed. False when the server still reads the last picture.
    bool ShowPicture();
    // True while somebody waits for a picture: the window itself before it is mapped, or the window manager.
    bool IsWaitingForPicture() const { return m_wantsMap || m_sync > ESync::Asked; }
    void Activate(xcb_timestamp_t time, bool hasManager);
    // Makes the window a child of a host's one, which it fills from now on. False when there is no such
    // window.
    bool AttachTo(xcb_window_t host);
    // Gives the keyboard back to the window of the host.
    void ReturnFocusToHost();

    // --- From the server ---
    void HandleExpose(const xcb_expose_event_t& event);
    void HandleMapped(bool isMapped);
    // serial: the last request that the server knew when it sent the event.
    void HandleConfigured(const xcb_configure_notify_event_t& event, uint32_t serial);
    void HandleStateChanged() { m_isPlacementOpen = true; }
    void HandlePictureRead(xcb_shm_seg_t segment);
    void HandleFocus(bool hasFocus);
    // The window manager is about to resize, and goes on when the picture has the new size.
    void HandleSyncRequest(xcb_sync_int64_t value);
    // The window, or its host's, is gone. False when that is known already.
    bool HandleDestroyed();
    // Tells the window tree about place and state, once for all events that came together.
    void FeedOpenPlacement();
    // The corner of the window on the desktop, in device pixels.
    POINT GetOrigin() const { return {m_x, m_y}; }
    // Hosts move without telling: looks where the window is now.
    void FindOrigin();
    bool HasHost(xcb_window_t host) const { return m_host && m_host == host; }
    void HandleHostConfigured(int width, int height);

private:
    void Create(xcb_window_t parent);
    void Destroy();
    void Map();
    void Unmap();
    void Configure(const RECT& rect);
    CX11Hints GetHints() { return {m_connection, m_id, m_scale}; }
    void UpdateOnDesktop(const CTopLevelTraits& before, xcb_window_t owner, bool isNew);
    bool TakeFed(const RECT& rect);
    void FollowSyncRequest(bool isPainted);
    void AnswerSyncRequest();
    RECT GetLogicalRect() const;

    CX11Connection& m_connection;
    const int m_scale;
    const HWND m_handle;
    xcb_window_t m_id = 0;
    xcb_window_t m_host = 0;
    bool m_isLost = false;  // never made again
    xcb_gcontext_t m_context = 0;
    CTopLevelTraits m_traits;

    // As the server has it, in device pixels.
    int m_x = 0, m_y = 0, m_width = 1, m_height = 1;
    bool m_isMaximised = false, m_isMinimised = false;
    uint32_t m_lastConfigure = 0;  // serial of our own last request
    bool m_isPlacementOpen = false;
    std::deque<RECT> m_fed;

    xcb_sync_counter_t m_syncCounter = 0;
    xcb_sync_int64_t m_syncValue{};
    enum class ESync { None, Asked, Resized, Followed } m_sync = ESync::None;

    bool m_isMapped = false;
    bool m_wantsMap = false, m_wantsFocus = false;
    Clock::time_point m_shownAt, m_focusedAt, m_followedAt;

    CX11Picture m_pixels;
    CTopLevelPicture m_picture;
    bool m_isStale = true;
    CRegion m_damage;   // logical pixels that have to be drawn
    CRegion m_exposed;  // device pixels that have to be sent
};
