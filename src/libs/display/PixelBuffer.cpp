/*
 * Owns an offscreen framebuffer with a colour and a depth and stencil renderbuffer, and moves its
 * pixels to another framebuffer or into memory. Make has to succeed before they are copied or
 * read. Copying and reading change the framebuffer bindings, so a caller that goes on drawing must
 * bind its own target again. The static methods work on a framebuffer given by its name.
 */
#include "libs/display/PixelBuffer.h"

#include <cstddef>
#include <vector>

bool CPixelBuffer::Make(int width, int height, int samples) {
    if (m_framebuffer && width == m_width && height == m_height && samples == m_samples)
        return true;
    GLint most = 0;
    // A size that is refused here leaves the old buffer in place; a failure further down frees it.
    glGetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &most);
    if (width < 1 || height < 1 || width > most || height > most)
        return false;
    Free();
    m_width = width;
    m_height = height;
    m_samples = samples;
    glGenFramebuffers(1, &m_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glGenRenderbuffers(1, &m_colour);
    glBindRenderbuffer(GL_RENDERBUFFER, m_colour);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_colour);
    glGenRenderbuffers(1, &m_depth);
    glBindRenderbuffer(GL_RENDERBUFFER, m_depth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_depth);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE)
        return true;
    Free();
    return false;
}

void CPixelBuffer::Free() {
    // OpenGL ignores the name 0, so a second Free does no harm.
    glDeleteFramebuffers(1, &m_framebuffer);
    glDeleteRenderbuffers(1, &m_colour);
    glDeleteRenderbuffers(1, &m_depth);
    m_framebuffer = m_colour = m_depth = 0;
}

void CPixelBuffer::CopyTo(GLuint target, int left, int bottom, int right, int top) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target);
    // A scissor would cut the copy. The test stays off afterwards.
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(left, bottom, right, top, left, bottom, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, target);
}

void CPixelBuffer::Read(uint32_t* pixels, int stride, int left, int top) const {
    // The stride counts pixels: with stride 100, left 10 and top 2 the picture starts at index
    // 210.
    Read(m_framebuffer, m_width, m_height, pixels + size_t(top) * stride + left, stride);
}

void CPixelBuffer::GetSize(GLuint framebuffer, int* width, int* height) {
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    GLint colour = 0;
    glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_FRAMEBUFFER_ATTACHMENT_OBJECT_NAME,
                                          &colour);
    // The colour attachment must be a renderbuffer, since its name is looked up as one.
    glBindRenderbuffer(GL_RENDERBUFFER, GLuint(colour));
    glGetRenderbufferParameteriv(GL_RENDERBUFFER, GL_RENDERBUFFER_WIDTH, width);
    glGetRenderbufferParameteriv(GL_RENDERBUFFER, GL_RENDERBUFFER_HEIGHT, height);
}

void CPixelBuffer::Read(GLuint framebuffer, int width, int height, uint32_t* pixels, int stride) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    std::vector<uint32_t> rows(size_t(width) * height);
    glReadPixels(0, 0, width, height, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, rows.data());
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
            pixels[size_t(height - 1 - row) * stride + column] = rows[size_t(row) * width + column] | 0xFF000000;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
}
