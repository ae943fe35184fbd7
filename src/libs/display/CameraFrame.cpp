/*
 * Turns an item's camera into a frame of unit axes plus eye, and a packed colour into scaled
 * floats. The frame stays untouched until the camera has passed its checks.
 */
#include "libs/display/CameraFrame.h"

bool GetCameraFrame(const CStoreItem& item, CCameraFrame* frame) {
    CCameraAccess access;
    item.GetCameraAccess(&access);
    CViewCamera camera;
    if (!access.GetCamera(&camera) || !camera.IsValid())
        return false;
    const CVector3 forward = (camera.target - camera.eye).GetNormalized();
    CVector3 right = forward.GetCross(camera.up);
    // The length is zero when up is parallel to the view; the negated test also catches NaN.
    if (!(right.Length() > 0))
        return false;
    right.Normalize();
    // The second cross product gives an up square to the view, even when the camera's own up is
    // tilted.
    const CVector3 rows[4] = {right, right.GetCross(forward), forward, camera.eye};
    for (int row = 0; row < 4; ++row) {
        frame->matrix[row * 4] = rows[row].x;
        frame->matrix[row * 4 + 1] = rows[row].y;
        frame->matrix[row * 4 + 2] = rows[row].z;
        frame->matrix[row * 4 + 3] = row == 3 ? 1.0f : 0.0f;
    }
    frame->scale = 1;
    return true;
}

void GetLightColour(COLORREF colour, float intensity, float* out) {
    for (int part = 0; part < 3; ++part)
        out[part] = float(colour >> (8 * part) & 255) / 255 * intensity;
}
