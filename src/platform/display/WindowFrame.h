// Title bars for pictures of a desktop that exists in memory only. On a real one the window manager draws
// them.
#pragma once

#include <memory>

#include "platform/user/DisplaySource.h"

struct CWindowFrame {
    std::shared_ptr<CLayer> layer;  // with the window's place left free
    POINT corner;                   // on the desktop
};

// No layer for a window without a title.
CWindowFrame DrawWindowFrame(const CTopLevelTraits& window, int scale);
