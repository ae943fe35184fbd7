/*
 * Keeps the colour and depth renderbuffers of one window and copies the finished picture from
 * OpenGL to the layer. Fit must come first, since it makes the buffers that Attach hangs up and
 * sets the size that Show reads. Free sets the names to 0, after which Fit makes new ones.
 */
#include "platform/gl/OpenGlWindow.h"

#include <algorithm>
#include <atomic>

namespace {
// Starts at 1, so that 0 can stand for no window where numbers are compared.
std::atomic<uint64_t> nextNumber{1};
}

COpenGlWindow::COpenGlWindow(std::shared_ptr<CLayer> layer)
    : m_layer(std::move(layer)), m_number(nextNumber++) {}

void COpenGlWindow::Fit() {
    GLint most = 0;
    glGetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &most);
    // A window without any size still gets a buffer of one pixel.
    const int width = std::clamp(m_layer->GetWidth() * m_layer->GetScale(), 1, std::max(most, 1));
    const int height = std::clamp(m_layer->GetHeight() * m_layer->GetScale(), 1, std::max(most, 1));
    if (m_colour && width == m_width && height == m_height)
        return;
    GLint bound = 0;
    glGetIntegerv(GL_RENDERBUFFER_BINDING, &bound);
    if (!m_colour) {
        glGenRenderbuffers(1, &m_colour);
        glGenRenderbuffers(1, &m_depth);
    }
    glBindRenderbuffer(GL_RENDERBUFFER, m_colour);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glBindRenderbuffer(GL_RENDERBUFFER, m_depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
    glBindRenderbuffer(GL_RENDERBUFFER, static_cast<GLuint>(bound));
    m_width = width;
    m_height = height;
}

void COpenGlWindow::Attach() const {
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_colour);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_depth);
}

void COpenGlWindow::Show() {
    m_spare.resize(size_t(m_width) * m_height);
    glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
    // With a pack buffer bound, glReadPixels would take the pointer as an offset into it.
    glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    for (const GLenum place :
         {GL_PACK_ROW_LENGTH, GL_PACK_SKIP_ROWS, GL_PACK_SKIP_PIXELS, GL_PACK_SWAP_BYTES})
        glPixelStorei(place, 0);
    // Gives 0xAARRGGBB in each element, the bottom row first.
    glReadPixels(0, 0, m_width, m_height, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, m_spare.data());
    glPopClientAttrib();
    m_layer->ExchangePicture(m_spare, m_width, m_height);
}

void COpenGlWindow::Free() {
    glDeleteRenderbuffers(1, &m_colour);
    glDeleteRenderbuffers(1, &m_depth);
    m_colour = m_depth = 0;
}
