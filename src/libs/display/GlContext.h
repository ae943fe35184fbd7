// OpenGL for one view: with a window, whose picture it makes, or in memory only.
#pragma once

#include <memory>

#include "platform/gl/Egl.h"
#include "platform/kernel/Types.h"

class CMeshBuffers;
class CPlainProgram;
class CTextures;

// What all views of a thread share.
struct CGlShare {
    CGlShare();
    ~CGlShare();

    std::unique_ptr<CMeshBuffers> meshes;
    std::unique_ptr<CTextures> textures;
    std::unique_ptr<CPlainProgram[]> programs;
};

class CGlContext {
public:
    // Null where there is no OpenGL.
    static std::unique_ptr<CGlContext> Create(HWND window);
    virtual ~CGlContext() = default;

    // On one thread at a time. Another one may take it after LetGo, and must let go before the first one takes it back.
    virtual bool MakeCurrent() = 0;
    virtual void LetGo() = 0;
    // The framebuffer that stands for the window; 0 without one.
    virtual GLuint GetWindowBuffer() const = 0;
    // Shows the picture in the window.
    virtual void Show() = 0;
    CGlShare& GetShare() { return *m_share; }

protected:
    std::shared_ptr<CGlShare> m_share;
};
