// A screen of its own for a test: an X server without a monitor, to which mouse and keys are sent from
// outside, as from real devices. Positions are pixels of the screen.
#pragma once

#include <sys/types.h>
#include <xcb/xcb.h>

#include <chrono>
#include <functional>
#include <string>
#include <vector>

struct CScreenPicture {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;  // 0xRRGGBB, top row first

    uint32_t At(int x, int y) const { return pixels[size_t(y) * width + x]; }
    // How many pixels of the part differ.
    int CountDifferences(const CScreenPicture& other, int left, int top, int right, int bottom) const;
    bool Save(const std::string& path) const;
};

struct CScreenWindow {
    xcb_window_t id = 0;
    std::string title;
    int x = 0, y = 0, width = 0, height = 0;
};

class CVirtualScreen {
public:
    explicit CVirtualScreen(int width = 1280, int height = 800);
    ~CVirtualScreen();
    CVirtualScreen(const CVirtualScreen&) = delete;
    CVirtualScreen& operator=(const CVirtualScreen&) = delete;

    // False when no X server could be started.
    bool IsRunning() const { return m_connection != nullptr; }
    // For DISPLAY, such as ":12".
    const std::string& GetName() const { return m_name; }
    xcb_connection_t* GetConnection() const { return m_connection; }
    xcb_window_t GetRoot() const { return m_screen->root; }

    // --- Mouse: 1 left, 2 middle, 3 right ---
    void MoveTo(int x, int y);
    void Press(int button = 1);
    void Release(int button = 1);
    void Click(int x, int y, int button = 1);
    void DoubleClick(int x, int y);
    // Moves in small steps with the button held, as a hand does.
    void Drag(int fromX, int fromY, int toX, int toY, int button = 1);
    // Positive steps turn away from the user.
    void Wheel(int x, int y, int steps);

    // --- Keys, by the names of the X server: "Return", "Tab", "a", "F10" ---
    void KeyDown(const std::string& name);
    void KeyUp(const std::string& name);
    // Presses all, and lets go in the opposite order: {"Control_L", "c"}.
    void Keys(const std::vector<std::string>& names);
    // Letters, digits and signs of the server's layout.
    void Type(const std::string& text);

    // --- What is to be seen ---
    CScreenPicture Read() const;
    uint32_t ReadPixel(int x, int y) const;  // much quicker than all
    // Windows that programs have put on the screen, lowest first.
    std::vector<CScreenWindow> GetWindows() const;
    // Waits until a window with this title is there; id 0 when none came.
    CScreenWindow WaitForWindow(const std::string& title) const;
    // Waits until the screen has not changed for a moment, and answers it.
    CScreenPicture ReadQuiet() const;

    // Asks again and again, for ten seconds at most.
    static bool WaitUntil(const std::function<bool()>& isTrue);

private:
    void Send(uint8_t type, uint8_t detail, int x = 0, int y = 0);
    // The code of the key, and whether Shift is needed.
    std::pair<xcb_keycode_t, bool> FindKey(uint32_t symbol) const;
    void PressSymbol(uint32_t symbol, bool down);

    pid_t m_server = -1;
    std::string m_name;
    xcb_connection_t* m_connection = nullptr;
    xcb_screen_t* m_screen = nullptr;
    std::vector<uint32_t> m_symbols;  // of all keys, m_symbolsPerKey each
    int m_symbolsPerKey = 0;
};
