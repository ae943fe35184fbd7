// How windows get their device contexts: the window tree knows the layer, the place and the visible part; drawing
// knows the rest.
#pragma once

#include <memory>

#include "platform/display/Layer.h"
#include "platform/kernel/Types.h"

// A context that draws into a layer. (0, 0) is at origin in the layer; nothing outside clip (layer coordinates) is
// touched. window is remembered for GetWindowFromDC. What is drawn is marked as changed in the layer.
HDC CreateSurfaceDC(std::shared_ptr<CLayer> layer, POINT origin, const CRegion& clip, HWND window);
// A context of the whole desktop; freed with DeleteDC.
HDC CreateScreenDC();
// Frees a context that came from CreateSurfaceDC.
void DeleteSurfaceDC(HDC dc);
HWND GetWindowFromDC(HDC dc);
