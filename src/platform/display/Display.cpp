/*
 * Sends each call of the window tree to the X11 display if one could be started, and otherwise
 * answers from a desktop kept in memory. GetScreen makes that choice once, at the first question,
 * so whatever influences it has to be set earlier. Captures work the same in both cases: the
 * layers of a window are collected, shifted to the corner of the wanted part and composed into a
 * cairo image, which the caller owns or WritePicture turns into a PNG.
 */
#include "platform/display/Display.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <string_view>

#include "platform/display/Clipboard.h"
#include "platform/display/Composer.h"
#include "platform/display/WindowFrame.h"
#include "platform/display/X11Display.h"
#include "platform/kernel/Files.h"
#include "platform/kernel/Utf8.h"
#include "platform/user/DisplaySource.h"

namespace {

// isChosen is set by UseMemoryDisplay and outranks both environment variables.
struct CMemoryDesktop {
    bool isChosen = false;
    int width = 1920, height = 1080;  // logical pixels
    int scale = 1;
};
CMemoryDesktop memoryDesktop;

// 0 means that nothing was set. A set value is forced into 1 to 4: "9" gives 4, and text without a
// number, which atoi reads as 0, gives 1.
int ReadScaleSetting() {
    const char* text = std::getenv("VIEWER_SCALE");
    return text ? std::clamp(std::atoi(text), 1, 4) : 0;
}

// Null when the desktop exists in memory only. Found out at the first question.
CX11Display* GetScreen() {
    // The initializer of a static runs once, and other threads wait for it. A failed start is
    // therefore remembered too: the process stays in memory and does not try again.
    static const std::unique_ptr<CX11Display> screen = []() -> std::unique_ptr<CX11Display> {
        const char* wanted = std::getenv("VIEWER_DISPLAY");
        const int scale = ReadScaleSetting();
        // A scale given to UseMemoryDisplay wins over the environment.
        if (!memoryDesktop.isChosen && scale)
            memoryDesktop.scale = scale;
        if (memoryDesktop.isChosen || (wanted && std::string_view(wanted) == "memory"))
            return nullptr;
        std::unique_ptr<CX11Display> found = CX11Display::Start(scale);
        // Set after the start has succeeded; with the desktop in memory there is no thread to
        // wake, and pictures are composed on request.
        if (found)
            CLayer::SetPublishListener([] {
                if (CX11Display* display = GetScreen())  // null again when the process ends
                    display->Wake();
            });
        return found;
    }();
    return screen.get();
}

// Both coordinates in one atomic, x in the upper half and y in the lower, so that a reader cannot
// get x of one move and y of another.
std::atomic<uint64_t> pointerPosition{0};

std::mutex clipboardLock;
std::wstring clipboardText;  // without a display

// Takes logical pixels: 100 x 50 at scale 2 gives an image of 200 x 100. The caller owns it.
cairo_surface_t* CreatePicture(int width, int height) {
    return cairo_image_surface_create(CAIRO_FORMAT_RGB24, width * GetDisplayScale(),
                                      height * GetDisplayScale());
}

// Draws one window into a picture whose corner lies at (left, top) of the window.
void DrawWindow(const CTopLevelPicture& picture, int left, int top, cairo_surface_t* surface) {
    const int scale = GetDisplayScale();
    // The shift is done on a copy, so the caller's picture keeps its coordinates. With left = 20 a
    // layer at x = 0 goes to -20, and its first 20 columns fall outside the image.
    CTopLevelPicture moved = picture;
    for (CLayerPlace& place : moved.layers) {
        place.origin.x -= left;
        place.origin.y -= top;
        place.visible.Offset(-left, -top);
    }
    for (RECT& mark : moved.inverted)
        mark = {mark.left - left, mark.top - top, mark.right - left, mark.bottom - top};
    // Pixels are written past cairo here, which requires a flush before and mark_dirty after;
    // otherwise cairo may work with stale contents.
    cairo_surface_flush(surface);
    // cairo gives the stride in bytes, CPixelView wants pixels of 4 bytes.
    const CPixelView view{reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface)),
                          cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface),
                          cairo_image_surface_get_stride(surface) / 4};
    // The data is null when cairo could not create the image, for instance because of its size.
    // The part is in logical pixels, hence the division by scale.
    if (view.pixels)
        ComposePicture(moved, scale, CRegion(RECT{0, 0, view.width / scale, view.height / scale}), view);
    cairo_surface_mark_dirty(surface);
}

// Takes over the surface and destroys it whether or not writing succeeds. Null, from a window that
// is gone or hidden, gives false.
bool WritePicture(cairo_surface_t* surface, const std::wstring& path) {
    if (!surface)
        return false;
    const bool written =
        cairo_surface_write_to_png(surface, ToNativePath(path).c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(surface);
    return written;
}

}  // namespace

int GetDisplayScale() {
    const CX11Display* screen = GetScreen();
    return screen ? screen->GetScale() : memoryDesktop.scale;
}

RECT GetDesktopRect() {
    const CX11Display* screen = GetScreen();
    return screen ? screen->GetDesktopRect() : RECT{0, 0, memoryDesktop.width, memoryDesktop.height};
}

RECT GetDesktopWorkArea() {
    const CX11Display* screen = GetScreen();
    return screen ? screen->GetWorkArea() : GetDesktopRect();
}

bool IsDisplayInMemory() {
    return !GetScreen();
}

// Has to come before anything that asks GetScreen: the choice is cached there, and a later call
// could not turn a running display off.
void UseMemoryDisplay(int width, int height, int scale) {
    memoryDesktop = {true, width, height, scale};
}

void DisplayWindowChanged(HWND topLevel) {
    if (CX11Display* screen = GetScreen())
        screen->WindowChanged(topLevel);
}

void DisplayWindowDestroyed(HWND topLevel) {
    if (CX11Display* screen = GetScreen())
        screen->WindowDestroyed(topLevel);
}

void DisplayActivateWindow(HWND topLevel) {
    if (CX11Display* screen = GetScreen())
        screen->ActivateWindow(topLevel);
}

void DisplayPictureChanged(HWND topLevel) {
    if (CX11Display* screen = GetScreen())
        screen->PictureChanged(topLevel);
}

void DisplaySetCursor(HCURSOR cursor) {
    if (CX11Display* screen = GetScreen())
        screen->SetCursor(cursor);
}

void DisplaySetCapture(HWND topLevel) {
    if (CX11Display* screen = GetScreen())
        screen->SetCapture(topLevel);
}

POINT GetPointerPosition() {
    const uint64_t packed = pointerPosition;
    return {static_cast<LONG>(packed >> 32), static_cast<LONG>(packed)};
}

void SetPointerPosition(POINT desktop) {
    // The inner casts to 32 bits keep a negative y from spreading its sign into the half of x. (3,
    // 5) is stored as 0x0000000300000005.
    pointerPosition = uint64_t(static_cast<uint32_t>(desktop.x)) << 32 | static_cast<uint32_t>(desktop.y);
}

bool AttachForeignWindow(HWND topLevel, uint32_t x11Window) {
    CX11Display* screen = GetScreen();
    return screen && screen->AttachForeignWindow(topLevel, x11Window);
}

void ForeignFocusTaken(HWND topLevel) {
    if (CX11Display* screen = GetScreen())
        screen->ForeignFocusTaken(topLevel);
}

void SetClipboardText(const std::wstring& text) {
    if (CX11Display* screen = GetScreen()) {
        screen->SetClipboardText(ToUtf8(text));
        return;
    }
    // Callers may be on different threads, and a string cannot be copied while another thread
    // assigns it.
    std::lock_guard lock(clipboardLock);
    clipboardText = text;
}

std::wstring GetClipboardText() {
    if (CX11Display* screen = GetScreen())
        return FromUtf8(screen->GetClipboardText());
    std::lock_guard lock(clipboardLock);
    return clipboardText;
}

cairo_surface_t* CaptureWindow(HWND topLevel) {
    CTopLevelPicture picture;
    if (!CollectTopLevelPicture(topLevel, &picture))
        return nullptr;
    cairo_surface_t* surface =
        CreatePicture(picture.rect.right - picture.rect.left, picture.rect.bottom - picture.rect.top);
    DrawWindow(picture, 0, 0, surface);
    return surface;
}

cairo_surface_t* CaptureDesktop(const RECT& part) {
    cairo_surface_t* surface = CreatePicture(part.right - part.left, part.bottom - part.top);
    cairo_t* background = cairo_create(surface);
    cairo_set_source_rgb(background, 0.42, 0.48, 0.56);
    cairo_paint(background);
    cairo_destroy(background);
    const std::vector<HWND> windows = CollectTopLevelWindows();
    // Goes from the last window to the first, so the first in the list is painted last and ends on
    // top.
    for (auto window = windows.rbegin(); window != windows.rend(); ++window) {
        CTopLevelPicture picture;
        CTopLevelTraits traits;
        // A window can vanish or be hidden after the list was made; it is skipped and the others
        // are still drawn.
        if (!CollectTopLevelPicture(*window, &picture) || !GetTopLevelTraits(*window, &traits))
            continue;
        const CWindowFrame frame =
            IsDisplayInMemory() ? DrawWindowFrame(traits, GetDisplayScale()) : CWindowFrame();
        if (frame.layer) {
            const CRegion all(RECT{0, 0, frame.layer->GetWidth(), frame.layer->GetHeight()});
            // The frame is wrapped as a picture with a single layer, and drawn before the window
            // so that the contents land on top of it. For a frame corner at x = 99 and a part from
            // x = 0, left is -99, which moves the layer to 99.
            DrawWindow({*window, {}, {{frame.layer, {0, 0}, all}}, {}}, part.left - frame.corner.x,
                       part.top - frame.corner.y, surface);
        }
        DrawWindow(picture, part.left - picture.rect.left, part.top - picture.rect.top, surface);
    }
    return surface;
}

bool SaveWindowPicture(HWND topLevel, const std::wstring& path) {
    return WritePicture(CaptureWindow(topLevel), path);
}

bool SaveDesktopPicture(const RECT& part, const std::wstring& path) {
    return WritePicture(CaptureDesktop(part), path);
}
