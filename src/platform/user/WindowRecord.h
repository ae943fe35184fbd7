// What is known of a window. Internal to the system layer.
//
// The tree, places, styles and invalid parts may be read by any thread under the process lock, and are changed under it
// by the window's own thread. Texts, fonts and the like belong to that thread alone.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/display/Layer.h"
#include "platform/user/Queue.h"
#include "platform/user/User.h"

struct CWindowClass {
    std::wstring name;
    WNDCLASSEXW info;
    ATOM atom;
};

struct CScrollState {
    int least = 0, most = 0, position = 0, trackPosition = 0;
    UINT page = 0;
    bool shown = false, disabled = false;
};

struct CWindowRecord {
    HWND handle = nullptr;
    std::shared_ptr<CThreadRecord> thread;
    std::shared_ptr<CWindowClass> windowClass;
    WNDPROC procedure = nullptr;
    DWORD style = 0, exStyle = 0;
    LONG_PTR id = 0, userData = 0;
    HINSTANCE instance = nullptr;
    std::vector<BYTE> extra;
    std::wstring text;
    std::map<std::wstring, HANDLE> properties;
    HICON icons[2] = {};

    CWindowRecord* parent = nullptr;  // null for a top-level window
    HWND owner = nullptr;
    std::vector<CWindowRecord*> children;  // topmost first
    RECT rect{};                           // in the parent's client area, or on the desktop
    RECT inset{};                          // from the rectangle to the client area
    bool destroying = false;

    enum EState { Normal, Minimised, Maximised };
    EState state = Normal;
    RECT restored{};  // the rectangle to go back to
    bool restoreToMaximised = false;

    std::shared_ptr<CLayer> layer;        // of the whole window
    std::shared_ptr<CLayer> clientLayer;  // of an OpenGL view
    HDC ownContext = nullptr;
    CRegion invalid;  // in window coordinates: the corner of rect is 0, 0
    CRegion taken;    // what the WM_PAINT that runs now is about
    bool inPaint = false;
    bool erase = false, frameInvalid = false, redraw = true, listed = false;

    CScrollState scroll[2];
    // Of a top-level window.
    HWND focus = nullptr;      // while the window is active
    HWND lastFocus = nullptr;  // gets it back when the window is active again
    HMENU menu = nullptr;
    HMENU systemMenu = nullptr;  // made when it is first asked for
    std::vector<RECT> inverted;

    bool IsTopLevel() const { return !parent; }
    int GetWidth() const { return rect.right - rect.left; }
    int GetHeight() const { return rect.bottom - rect.top; }
    RECT GetClient() const {  // in window coordinates
        const RECT all{inset.left, inset.top, GetWidth() - inset.right, GetHeight() - inset.bottom};
        return {all.left, all.top, all.right > all.left ? all.right : all.left,
                all.bottom > all.top ? all.bottom : all.top};
    }
    bool Has(DWORD bits) const { return (style & bits) == bits; }
};

// Null for dead handles.
std::shared_ptr<CWindowRecord> FindWindowRecord(HWND window);
HWND AddWindowRecord(const std::shared_ptr<CWindowRecord>& window);
void RemoveWindowRecord(HWND window);
bool IsOfThisThread(const CWindowRecord& window);

// The top-level windows, topmost first. This and what follows: under the process lock.
std::vector<CWindowRecord*>& GetTopLevels();
CWindowRecord* GetTopLevel(CWindowRecord* window);
std::vector<CWindowRecord*>& GetSiblings(CWindowRecord& window);
bool IsShown(const CWindowRecord& window);
POINT GetWindowOrigin(const CWindowRecord& window);  // on the desktop
POINT GetClientOrigin(const CWindowRecord& window);
CWindowRecord* FindDeepestAt(CWindowRecord& window, POINT desktop, bool onlyEnabled);

// Where a window draws: the layer, its place there, and what of it can be seen.
struct CDrawingPlace {
    std::shared_ptr<CLayer> layer;
    POINT origin;     // of the window rectangle in the layer
    CRegion visible;  // in the layer
};
CDrawingPlace GetDrawingPlace(CWindowRecord& window, bool client);
enum class EBelow { None, SamePixels, All };  // children too: none, those that paint into the same layer, or all
// part is in window coordinates.
void InvalidateLocked(CWindowRecord& window, const CRegion& part, bool erase, bool frame, EBelow below);
void ForgetPainting(CWindowRecord& window);

// --- Between the files, without the lock, on the window's thread ---
LRESULT CallWindow(CWindowRecord& window, UINT message, WPARAM wParam, LPARAM lParam);
void UpdateClientArea(CWindowRecord& window, WINDOWPOS* position);
RECT GetFrameInset(DWORD style, DWORD exStyle, bool topLevel);
void FitLayers(CWindowRecord& window);
void ActivateTopLevel(HWND window, int how);
void LoseFocusAndCapture(CWindowRecord& window);
LRESULT DefaultFrameMessage(CWindowRecord& window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT CallHooks(int kind, int code, WPARAM wParam, LPARAM lParam);
void RemoveTimersOf(HWND window);
void PaintNow(CWindowRecord& window);

// Scroll bars in the frame.
int GetScrollBarSize();
RECT GetScrollBarRect(const CWindowRecord& window, int bar);  // in window coordinates
void PaintScrollBars(CWindowRecord& window, HDC dc);
void TrackScrollBar(CWindowRecord& window, int bar, POINT desktop);

// The menu line of a window.
int GetMenuLineHeight(HWND window, int width);
void PaintMenuLine(HWND window, HDC dc, const RECT& rect);
void TrackMenuLine(HWND window, POINT desktop);
void HoverMenuLine(HWND window, POINT desktop);
// letter 0: the first menu. False when there is none.
bool TrackMenuLineByKey(HWND window, wchar_t letter);
