// What renderers ask of cameras and lights.
#pragma once

#include "libs/store/StoreItem.h"

struct CCameraFrame {
    // Rows: right, up, view direction, eye.
    float matrix[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    float scale = 1;
};

// Of the item's camera. False, and nothing changed, when it has none.
bool GetCameraFrame(const CStoreItem& item, CCameraFrame* frame);

// Three floats from 0 up.
void GetLightColour(COLORREF colour, float intensity, float* out);
