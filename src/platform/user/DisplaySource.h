// What the display asks the window tree, and the input that it hands in. Implemented by the window tree;
// called by the display thread, and by tests that feed input. Nothing here waits for a window's thread.
// Points and rectangles are logical pixels of the desktop unless said otherwise.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/display/Layer.h"
#include "platform/kernel/Types.h"

struct CLayerPlace {
    std::shared_ptr<CLayer> layer;
    POINT origin;     // of the layer, in the top-level window
    CRegion visible;  // in the top-level window: cut by its ancestors, less all windows above it
};

struct CTopLevelPicture {
    HWND window;
    RECT rect;                        // on the desktop
    std::vector<CLayerPlace> layers;  // lowest first
    std::vector<RECT> inverted;       // marks that are shown inverted over all layers (splitter ghosts)
};

// False when the window is gone or hidden.
bool CollectTopLevelPicture(HWND window, CTopLevelPicture* out);
// The visible top-level windows, topmost first.
std::vector<HWND> CollectTopLevelWindows();

// What the window manager of the desktop is told about a top-level window. It draws the title bar and the
// frame, so the pixels and the rectangle of a top-level window begin below the title.
struct CTopLevelTraits {
    RECT rect;
    std::wstring title;
    HWND owner = nullptr;  // the top-level window that this one stays above
    DWORD style = 0, exStyle = 0;
    HICON icon = nullptr;
    bool visible = false, minimised = false, maximised = false;
    bool passing =
        false;  // menus, tooltips, lists of combo boxes: no frame, no place in the task bar, no focus
    bool modal = false;          // blocks its owner
    SIZE smallest{}, largest{};  // what a person may resize it to; 0 for no limit
};
// False when the window is gone. Hidden windows answer too.
bool GetTopLevelTraits(HWND window, CTopLevelTraits* out);

// An OpenGL view needs a picture of its own. Gives the window a layer that covers its client area and follows
// its size, in the place of its part of the layer above; the same one at each call. Called on the window's
// thread, by SetPixelFormat and wglMakeCurrent. Null for a dead window.
std::shared_ptr<CLayer> GetOpenGlLayer(HWND window);

// Input of the devices. The window tree finds the window, and puts the message into the queue of its thread.
enum class EPointerButton { Left, Right, Middle };
void FeedPointerMove(HWND topLevel, POINT desktop);
void FeedPointerButton(HWND topLevel, POINT desktop, EPointerButton button, bool down);
// Steps of 120; positive when turned away from the user.
void FeedPointerWheel(HWND topLevel, POINT desktop, int delta);
void FeedPointerLeave(HWND topLevel);
// key: virtual-key number. character: what the layout gives for it with the present modifiers, 0 for none.
void FeedKey(HWND topLevel, UINT key, UINT scanCode, bool down, wchar_t character);

// What a person or the window manager did to a top-level window.
void FeedActivation(HWND topLevel, bool active);
void FeedPlacement(HWND topLevel, const RECT& rect, bool maximised, bool minimised);
void FeedCloseRequest(HWND topLevel);
