// A lit cube, drawn with the fixed functions of OpenGL and with smooth edges.
#pragma once

#include "platform/user/User.h"

#include <GL/gl.h>

class CCube {
public:
    // Degrees.
    void Turn(float aroundX, float aroundY);
    // Draws into the current framebuffer object, which holds width x height pixels.
    void Draw(int width, int height);

private:
    void Fit(int width, int height);

    float m_aroundX = 24, m_aroundY = -32;
    // Several samples a pixel, brought together at the end.
    GLuint m_framebuffer = 0, m_colour = 0, m_depth = 0;
    int m_width = 0, m_height = 0;
};

// An OpenGL view that shows a cube and lets the mouse turn it.
HWND CreateCubeView(HWND parent);
