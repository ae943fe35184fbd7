/*
 * Keeps one OpenGL texture for each image and uploads it when Bind first meets the image. The
 * table is keyed by address, with a weak pointer beside it, so a texture doesn't keep its image
 * alive. Collect and Bind need a current context.
 */
#include "libs/display/Textures.h"

#include <cstring>
#include <vector>

#include "libs/store/StoreImage.h"

CTextures::~CTextures() {
    // Texture names can be deleted only while a context is current on this thread.
    if (eglGetCurrentContext() != EGL_NO_CONTEXT)
        for (const auto& [image, entry] : m_entries)
            glDeleteTextures(1, &entry.texture);
}

void CTextures::Bind(const std::shared_ptr<CStoreImage>& image) {
    CEntry& entry = m_entries[image.get()];
    // A new image may lie at the address of one that is gone; the weak pointer tells them apart,
    // and the old texture name is filled again.
    if (entry.texture && entry.image.lock() == image) {
        glBindTexture(GL_TEXTURE_2D, entry.texture);
        return;
    }
    if (!entry.texture)
        glGenTextures(1, &entry.texture);
    entry.image = image;
    glBindTexture(GL_TEXTURE_2D, entry.texture);
    GLint most = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
    CStoreImage smaller;
    const CStoreImage* source = image.get();
    if (source->GetWidth() > most || source->GetHeight() > most) {
        smaller = *source;
        // Each side is limited by itself: with a limit of 4096, 8192 x 1000 becomes 4096 x 1000.
        smaller.Resize(std::min(source->GetWidth(), most), std::min(source->GetHeight(), most));
        source = &smaller;
    }
    // OpenGL begins with the lowest row.
    const size_t stride = size_t(source->GetWidth()) * 4;
    std::vector<BYTE> rows(stride * size_t(source->GetHeight()));
    for (int row = 0; row < source->GetHeight(); ++row)
        std::memcpy(&rows[stride * size_t(source->GetHeight() - 1 - row)], source->GetPixels() + stride * size_t(row), stride);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, source->GetWidth(), source->GetHeight(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 rows.data());
    glGenerateMipmap(GL_TEXTURE_2D);
}

void CTextures::Collect() {
    for (auto next = m_entries.begin(); next != m_entries.end();) {
        // Steps on before the erase, which invalidates only the erased iterator.
        const auto here = next++;
        if (!here->second.image.expired())
            continue;
        glDeleteTextures(1, &here->second.texture);
        m_entries.erase(here);
    }
}
