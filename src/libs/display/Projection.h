// How a camera shows points in a window. All matrices lie in memory as OpenGL takes them; points are rows.
#pragma once

struct CProjection {
    float view[16];     // world to eye: x right, y up, z towards the viewer
    float lens[16];     // eye to the cube from -1 to 1, before the division
    float clip[16];     // world to the cube from -1 to 1, before the division
    float windowX[4], windowY[4], windowW[4];  // dot products of a point (x, y, z, 1): pixels times w, and w
    float unit = 1;      // length of a pixel at the target
    float distance = 1;  // from the eye to the target
    bool isPerspective = false;
    int width = 1, height = 1;
    int left = 0, bottom = 0;  // where its part of the window begins
    float eye[3], forward[3];

    // False for a camera that looks nowhere. near and far are distances from the eye along its direction; they are
    // changed where a perspective needs it.
    bool Set(const float* eyePoint, const float* target, const float* up, float viewWidth, float viewHeight,
             bool perspective, int windowWidth, int windowHeight, float near, float far);

    // Points are pixels already, from the lower left corner; each is as large as scale pixels of the picture.
    void SetPixels(int windowWidth, int windowHeight, float scale = 1);
    void MoveTo(int newLeft, int newBottom);

    // True when all points come out the same.
    bool IsEqual(const CProjection& other) const;

    // The pixels that a box covers, from the lower left corner. False when it lies outside of the window.
    bool GetRect(const float* low, const float* high, float rect[4]) const;
    // How far in front of the eye the middle of a box lies.
    float GetDepth(const float* low, const float* high) const {
        float depth = 0;
        for (int axis = 0; axis < 3; ++axis)
            depth += forward[axis] * ((low[axis] + high[axis]) / 2 - eye[axis]);
        return depth;
    }
    // A ray through a window point: where it begins, and its direction with length 1.
    void GetRay(float x, float y, float* origin, float* direction) const;
};
