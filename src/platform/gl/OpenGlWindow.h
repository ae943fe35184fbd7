// The buffers that stand for one window in OpenGL: colour, depth and stencil in the size of the window, and
// the way of the finished picture into its layer. Used on the window's thread, with a context of its share
// group current.
#pragma once

#include <memory>
#include <vector>

#include "platform/display/Layer.h"
#include "platform/gl/Egl.h"

class COpenGlWindow {
public:
    explicit COpenGlWindow(std::shared_ptr<CLayer> layer);
    COpenGlWindow(const COpenGlWindow&) = delete;
    COpenGlWindow& operator=(const COpenGlWindow&) = delete;

    // Never used again in this process.
    uint64_t GetNumber() const { return m_number; }
    // True when the window is gone and nobody else holds its layer.
    bool IsOrphan() const { return m_layer.use_count() == 1; }
    const std::shared_ptr<CLayer>& GetLayer() const { return m_layer; }
    // Device pixels.
    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }

    // Makes the buffers as large as the window. What was drawn is lost when the size has changed.
    void Fit();
    // Hangs the buffers into the bound framebuffer object.
    void Attach() const;
    // Reads the bound framebuffer object, and shows it in the window.
    void Show();
    // Gives the buffers back.
    void Free();

private:
    const std::shared_ptr<CLayer> m_layer;
    const uint64_t m_number;
    GLuint m_colour = 0, m_depth = 0;
    int m_width = 0, m_height = 0;
    std::vector<uint32_t> m_spare;  // exchanged with the picture that the layer shows
};
