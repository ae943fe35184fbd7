// A framebuffer with colour, depth and stencil. Used with a context current; Free it there too.
#pragma once

#include <cstdint>

#include "platform/gl/Egl.h"

class CPixelBuffer {
public:
    CPixelBuffer() = default;
    CPixelBuffer(const CPixelBuffer&) = delete;
    CPixelBuffer& operator=(const CPixelBuffer&) = delete;

    // Keeps what is there when nothing differs. samples: 0 for one a pixel. False when it cannot be had.
    bool Make(int width, int height, int samples);
    void Free();
    GLuint GetFramebuffer() const { return m_framebuffer; }
    // Joins the samples of each pixel on the way.
    void CopyTo(GLuint target, int left, int bottom, int right, int top) const;
    // Into a picture whose first row is the top, at a place in it. Bytes blue, green, red, 255.
    void Read(uint32_t* pixels, int stride, int left, int top) const;

    static void GetSize(GLuint framebuffer, int* width, int* height);
    static void Read(GLuint framebuffer, int width, int height, uint32_t* pixels, int stride);

private:
    GLuint m_framebuffer = 0, m_colour = 0, m_depth = 0;
    int m_width = 0, m_height = 0, m_samples = 0;
};
