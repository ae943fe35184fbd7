// The images of items as OpenGL has them, shared by all views of a viewer thread.
#pragma once

#include <memory>
#include <unordered_map>

#include "platform/gl/Egl.h"

class CStoreImage;

class CTextures {
public:
    CTextures() = default;
    ~CTextures();
    CTextures(const CTextures&) = delete;
    CTextures& operator=(const CTextures&) = delete;

    // Binds it to the current texture unit. What is drawn keeps its image; a changed one is a new one.
    void Bind(const std::shared_ptr<CStoreImage>& image);
    // Gives back those whose images are gone.
    void Collect();

private:
    struct CEntry {
        std::weak_ptr<CStoreImage> image;
        GLuint texture = 0;
    };
    std::unordered_map<const CStoreImage*, CEntry> m_entries;
};
