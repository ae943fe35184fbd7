/*
 * Makes the OpenGL contexts of views, on a window through WGL or without one through EGL, behind
 * one interface. Create builds an object and then opens it; when Open fails, the half-made object
 * is destroyed and the caller gets null. Open makes the context current before it asks for the
 * shared objects, since making and freeing those calls OpenGL. The bookkeeping is kept per thread,
 * so a memory context must be created and destroyed on the same thread.
 */
#include "libs/display/GlContext.h"

#include "libs/display/MeshBuffers.h"
#include "libs/display/PlainLook.h"
#include "libs/display/Textures.h"
#include "platform/gl/Wgl.h"
#include "platform/user/User.h"

CGlShare::CGlShare() : meshes(new CMeshBuffers), textures(new CTextures), programs(new CPlainProgram[CPlainProgram::kCount]) {}

// Defined here, where the three types are complete; the header only declares them, and unique_ptr
// needs the full type to delete.
CGlShare::~CGlShare() = default;

namespace {

// Contexts of windows share their objects within a thread, and so do those without one; the two groups are apart.
thread_local std::weak_ptr<CGlShare> windowShare, memoryShare;
// Later memory contexts of the thread are created against this one, so it stays alive until
// contextCount falls to 0, even when its own CMemoryContext is gone.
thread_local EGLContext firstContext = EGL_NO_CONTEXT;
thread_local int contextCount = 0;

// The weak pointer does not keep the share alive: it goes with the last context that holds it, and
// the next call makes a new one.
std::shared_ptr<CGlShare> FindShare(std::weak_ptr<CGlShare>& kept) {
    std::shared_ptr<CGlShare> share = kept.lock();
    if (!share)
        kept = share = std::make_shared<CGlShare>();
    return share;
}

class CWindowContext : public CGlContext {
public:
    explicit CWindowContext(HWND window) : m_window(window), m_dc(GetDC(window)) {}
    ~CWindowContext() override {
        if (m_context) {
            MakeCurrent();
            // Must happen while the context is current, because the last holder frees OpenGL
            // objects here.
            m_share.reset();
            wglDeleteContext(m_context);
        }
        ReleaseDC(m_window, m_dc);
    }
    bool Open() {
        const PIXELFORMATDESCRIPTOR wanted = {.nSize = sizeof wanted,
                                              .nVersion = 1,
                                              .dwFlags = PFD_DRAW_TO_WINDOW | PFD_SUPPORT_OPENGL | PFD_DOUBLEBUFFER,
                                              .iPixelType = PFD_TYPE_RGBA,
                                              .cColorBits = 32,
                                              .cDepthBits = 24,
                                              .cStencilBits = 8};
        const int format = ChoosePixelFormat(m_dc, &wanted);
        if (!format || !SetPixelFormat(m_dc, format, &wanted))
            return false;
        m_context = wglCreateContext(m_dc);
        if (!m_context || !MakeCurrent())
            return false;
        m_share = FindShare(windowShare);
        return true;
    }
    bool MakeCurrent() override { return wglMakeCurrent(m_dc, m_context); }
    void LetGo() override { wglMakeCurrent(nullptr, nullptr); }
    GLuint GetWindowBuffer() const override { return GetWindowFramebuffer(); }
    void Show() override { SwapBuffers(m_dc); }

private:
    const HWND m_window;
    const HDC m_dc;
    HGLRC m_context = nullptr;
};

class CMemoryContext : public CGlContext {
public:
    ~CMemoryContext() override {
        if (m_context == EGL_NO_CONTEXT)
            return;
        MakeCurrent();
        m_share.reset();
        eglMakeCurrent(GetEglDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        // With A opened first and B second, closing A leaves its EGL context in place; closing B
        // then brings the count to 0 and destroys both.
        if (m_context != firstContext)
            eglDestroyContext(GetEglDisplay(), m_context);
        if (--contextCount == 0) {
            eglDestroyContext(GetEglDisplay(), firstContext);
            firstContext = EGL_NO_CONTEXT;
        }
    }
    bool Open() {
        m_context = CreateEglContext(firstContext);
        if (m_context == EGL_NO_CONTEXT)
            return false;
        if (firstContext == EGL_NO_CONTEXT)
            firstContext = m_context;
        // Counted before MakeCurrent can fail, because the destructor counts down whenever
        // m_context is set.
        ++contextCount;
        if (!MakeCurrent())
            return false;
        m_share = FindShare(memoryShare);
        return true;
    }
    bool MakeCurrent() override {
        if (eglGetCurrentContext() == m_context)
            return true;
        wglMakeCurrent(nullptr, nullptr);
        // eglReleaseThread in LetGo resets the API bound to the thread, so it is bound again at
        // each switch.
        eglBindAPI(EGL_OPENGL_API);
        return eglMakeCurrent(GetEglDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, m_context);
    }
    void LetGo() override {
        eglMakeCurrent(GetEglDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglReleaseThread();
    }
    GLuint GetWindowBuffer() const override { return 0; }
    void Show() override {}

private:
    EGLContext m_context = EGL_NO_CONTEXT;
};

}  // namespace

std::unique_ptr<CGlContext> CGlContext::Create(HWND window) {
    if (window) {
        auto context = std::make_unique<CWindowContext>(window);
        if (context->Open())
            return context;
        return nullptr;
    }
    auto context = std::make_unique<CMemoryContext>();
    if (context->Open())
        return context;
    return nullptr;
}
