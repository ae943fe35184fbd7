// Stands in until the window tree is linked: its own functions take the place of these.
#include "platform/user/DisplaySource.h"

// The linker prefers an ordinary definition of the same function to a weak one, so both can be
// present without a clash over duplicate symbols.
#define UNTIL_THE_WINDOW_TREE __attribute__((weak))

// With false, CaptureWindow returns null and SaveWindowPicture false.
UNTIL_THE_WINDOW_TREE bool CollectTopLevelPicture(HWND, CTopLevelPicture*) {
    return false;
}
// An empty list leaves CaptureDesktop with just its background.
UNTIL_THE_WINDOW_TREE std::vector<HWND> CollectTopLevelWindows() {
    return {};
}
UNTIL_THE_WINDOW_TREE bool GetTopLevelTraits(HWND, CTopLevelTraits*) {
    return false;
}
UNTIL_THE_WINDOW_TREE std::shared_ptr<CLayer> GetOpenGlLayer(HWND) {
    return nullptr;
}
// Input from the devices is dropped from here on.
UNTIL_THE_WINDOW_TREE void FeedPointerMove(HWND, POINT) {}
UNTIL_THE_WINDOW_TREE void FeedPointerButton(HWND, POINT, EPointerButton, bool) {}
UNTIL_THE_WINDOW_TREE void FeedPointerWheel(HWND, POINT, int) {}
UNTIL_THE_WINDOW_TREE void FeedPointerLeave(HWND) {}
UNTIL_THE_WINDOW_TREE void FeedKey(HWND, UINT, UINT, bool, wchar_t) {}
UNTIL_THE_WINDOW_TREE void FeedActivation(HWND, bool) {}
UNTIL_THE_WINDOW_TREE void FeedPlacement(HWND, const RECT&, bool, bool) {}
UNTIL_THE_WINDOW_TREE void FeedCloseRequest(HWND) {}
