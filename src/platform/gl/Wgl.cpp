/*
 * Offers the wgl functions and the pixel format calls on top of EGL contexts that have no surface.
 * Each context draws into a framebuffer object of its own; wglMakeCurrent hangs the buffers of the
 * target window into it, and SwapBuffers copies the picture from it to the window's layer. The
 * contexts of one thread form a share group that also owns those buffers. What is current is kept
 * per thread, while the table of handles and the isCurrent flags are shared between threads and
 * guarded by contextsLock.
 */
#include "platform/gl/Wgl.h"

#include <algorithm>
#include <map>
#include <memory>
#include <mutex>
#include <string_view>
#include <vector>

#include "platform/gdi/SurfaceDC.h"
#include "platform/gl/OpenGlWindow.h"
#include "platform/user/DisplaySource.h"

namespace {

constexpr int kOnlyFormat = 1;

// The contexts that one thread has made, and the buffers of its windows. They share their objects.
struct CShareGroup {
    std::vector<EGLContext> contexts;
    std::map<HWND, std::unique_ptr<COpenGlWindow>> windows;
};

struct CContext {
    EGLContext context = EGL_NO_CONTEXT;
    std::shared_ptr<CShareGroup> group;
    GLuint framebuffer = 0;
    uint64_t attached = 0;   // the window whose buffers hang in the framebuffer object
    bool isCurrent = false;  // on any thread
};

// What is current on a thread. Without letting go at its end no thread could ever take the context again.
struct CCurrent {
    HDC dc = nullptr;
    HGLRC handle = nullptr;
    std::shared_ptr<CContext> context;
    // Weak, so that the group ends with its last context and the next wglCreateContext begins a
    // new one.
    std::weak_ptr<CShareGroup> ownGroup;

    ~CCurrent();
};
thread_local CCurrent current;

std::mutex contextsLock;
// Handles are counted, not addresses, so one that was deleted is not given out again.
uintptr_t nextHandle = 0x10000;

std::map<HGLRC, std::shared_ptr<CContext>>& GetContexts() {
    static auto* contexts = new std::map<HGLRC, std::shared_ptr<CContext>>;  // outlives every thread
    return *contexts;
}

std::shared_ptr<CContext> FindContext(HGLRC handle) {
    std::lock_guard lock(contextsLock);
    const auto found = GetContexts().find(handle);
    return found == GetContexts().end() ? nullptr : found->second;
}

void LetGo() {
    if (current.context) {
        eglMakeCurrent(GetEglDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        std::lock_guard lock(contextsLock);
        current.context->isCurrent = false;
    }
    current.context = nullptr;
    current.handle = nullptr;
    current.dc = nullptr;
}

// LetGo works on current, which is this very object; its members still live while this body runs.
CCurrent::~CCurrent() {
    if (context) {
        LetGo();
        eglReleaseThread();
    }
}

// Buffers of windows that are gone go with the next chance; only now a context of their group is current.
void FreeOrphans(CShareGroup& group) {
    for (auto window = group.windows.begin(); window != group.windows.end();) {
        // Buffers that hang in the current framebuffer object stay, even when their window is
        // gone.
        const bool isUsed = current.context && current.context->attached == window->second->GetNumber();
        if (isUsed || !window->second->IsOrphan()) {
            ++window;
            continue;
        }
        window->second->Free();
        window = group.windows.erase(window);
    }
}

// Needs a context of the group current, because Free and Fit call OpenGL. Null when the window has
// no layer.
COpenGlWindow* GetOpenGlWindow(CShareGroup& group, HWND handle) {
    std::shared_ptr<CLayer> layer = GetOpenGlLayer(handle);
    if (!layer)
        return nullptr;
    std::unique_ptr<COpenGlWindow>& window = group.windows[handle];
    // A handle may come back with another layer. The old buffers go, and the new number makes
    // Attach run again.
    if (!window || window->GetLayer() != layer) {
        if (window)
            window->Free();
        window = std::make_unique<COpenGlWindow>(layer);
        // A window that grows while its context stays current gets larger buffers at once.
        layer->SetResizeListener([window = window.get(), number = window->GetNumber()] {
            // The number is compared before the pointer is used, so a resize does nothing here
            // unless these buffers hang in the context that is current on the calling thread.
            if (current.context && current.context->attached == number)
                window->Fit();
        });
    }
    window->Fit();
    return window.get();
}

// Hangs the buffers of a window into the framebuffer object that stands for windows in this context.
void Attach(CContext& context, const COpenGlWindow& window) {
    // Fit gives new storage to the same renderbuffers, so a change of size needs no new
    // attachment.
    if (context.attached == window.GetNumber())
        return;
    GLint bound = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);
    glBindFramebuffer(GL_FRAMEBUFFER, context.framebuffer);
    window.Attach();
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(bound));
    context.attached = window.GetNumber();
}

// Drawing code goes back to the window by binding 0, as everywhere.
void BindFramebuffer(GLenum target, GLuint framebuffer) {
    glBindFramebuffer(target, framebuffer ? framebuffer : GetWindowFramebuffer());
}

}  // namespace

int ChoosePixelFormat(HDC dc, const PIXELFORMATDESCRIPTOR* wanted) {
    // Colour indexes and stereo are refused; other wishes in the description are not looked at.
    if (!wanted || wanted->iPixelType != PFD_TYPE_RGBA || (wanted->dwFlags & PFD_STEREO))
        return 0;
    return GetEglDisplay() == EGL_NO_DISPLAY ? 0 : kOnlyFormat;
}

BOOL SetPixelFormat(HDC dc, int format, const PIXELFORMATDESCRIPTOR* description) {
    return format == kOnlyFormat && GetOpenGlLayer(GetWindowFromDC(dc)) != nullptr;
}

int DescribePixelFormat(HDC dc, int format, UINT size, PIXELFORMATDESCRIPTOR* description) {
    if (GetEglDisplay() == EGL_NO_DISPLAY)
        return 0;
    if (!description)
        return kOnlyFormat;
    if (format != kOnlyFormat || size < sizeof(PIXELFORMATDESCRIPTOR))
        return 0;
    *description = {};
    description->nSize = sizeof(PIXELFORMATDESCRIPTOR);
    description->nVersion = 1;
    description->dwFlags = PFD_DOUBLEBUFFER | PFD_DRAW_TO_WINDOW | PFD_SUPPORT_OPENGL;
    description->cColorBits = 32;
    description->cRedBits = description->cGreenBits = description->cBlueBits = description->cAlphaBits = 8;
    // Blue stays at shift 0 from the clearing above. Together the shifts describe 0xAARRGGBB, as
    // COpenGlWindow::Show reads it.
    description->cRedShift = 16;
    description->cGreenShift = 8;
    description->cAlphaShift = 24;
    description->cDepthBits = 24;
    description->cStencilBits = 8;
    return kOnlyFormat;
}

BOOL SwapBuffers(HDC dc) {
    if (!current.context)
        return FALSE;
    CContext& context = *current.context;
    COpenGlWindow* window = GetOpenGlWindow(*context.group, GetWindowFromDC(dc));
    // The framebuffer object holds the picture of the window that wglMakeCurrent chose last, so
    // the dc of another window is refused.
    if (!window || context.attached != window->GetNumber())
        return FALSE;
    GLint bound = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &bound);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, context.framebuffer);
    window->Show();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<GLuint>(bound));
    return TRUE;
}

HGLRC wglCreateContext(HDC dc) {
    if (!GetOpenGlLayer(GetWindowFromDC(dc)))
        return nullptr;
    std::shared_ptr<CShareGroup> group = current.ownGroup.lock();
    if (!group)
        group = std::make_shared<CShareGroup>();
    auto context = std::make_shared<CContext>();
    // Sharing with one member is enough, since it reaches the whole group.
    context->context = CreateEglContext(group->contexts.empty() ? EGL_NO_CONTEXT : group->contexts.front());
    if (context->context == EGL_NO_CONTEXT)
        return nullptr;
    group->contexts.push_back(context->context);
    context->group = group;
    current.ownGroup = group;
    std::lock_guard lock(contextsLock);
    const auto handle = reinterpret_cast<HGLRC>(nextHandle++);
    GetContexts()[handle] = std::move(context);
    return handle;
}

BOOL wglMakeCurrent(HDC dc, HGLRC handle) {
    if (!handle) {
        LetGo();
        return TRUE;
    }
    const std::shared_ptr<CContext> context = FindContext(handle);
    const HWND target = GetWindowFromDC(dc);
    if (!context || !GetOpenGlLayer(target))
        return FALSE;
    if (context != current.context) {
        // Refused when the context is current on another thread.
        eglBindAPI(EGL_OPENGL_API);
        if (!eglMakeCurrent(GetEglDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, context->context))
            return FALSE;
        // Reached only after success, so a refused call leaves the previous context current and
        // marked.
        std::lock_guard lock(contextsLock);
        if (current.context)
            current.context->isCurrent = false;
        context->isCurrent = true;
    }
    // FreeOrphans below reads current, so it must name the new context by then.
    current.context = context;
    current.handle = handle;
    current.dc = dc;
    const COpenGlWindow* window = GetOpenGlWindow(*context->group, target);
    // Renderbuffers are shared within the group, framebuffer objects are not, so each context
    // makes its own at first use. It is bound at once, since there is no surface behind 0.
    if (!context->framebuffer) {
        glGenFramebuffers(1, &context->framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, context->framebuffer);
    }
    // Making the same window current again leaves the program's viewport and scissor alone.
    // FreeOrphans comes after Attach, which has replaced the previous window's buffers, so those
    // can go too.
    if (context->attached != window->GetNumber()) {
        Attach(*context, *window);
        glViewport(0, 0, window->GetWidth(), window->GetHeight());
        glScissor(0, 0, window->GetWidth(), window->GetHeight());
        FreeOrphans(*context->group);
    }
    return TRUE;
}

BOOL wglDeleteContext(HGLRC handle) {
    const std::shared_ptr<CContext> context = FindContext(handle);
    if (!context)
        return FALSE;
    if (context == current.context) {
        FreeOrphans(*context->group);
        LetGo();
    }
    // LetGo takes this lock itself and std::mutex does not nest, so it is taken only now. A
    // context that is still marked is current on another thread and is not deleted.
    std::lock_guard lock(contextsLock);
    if (context->isCurrent)
        return FALSE;
    std::vector<EGLContext>& all = context->group->contexts;
    all.erase(std::remove(all.begin(), all.end(), context->context), all.end());
    if (all.empty())
        context->group->windows.clear();  // the driver frees the buffers with the last context
    eglDestroyContext(GetEglDisplay(), context->context);
    GetContexts().erase(handle);
    return TRUE;
}

HGLRC wglGetCurrentContext() {
    return current.handle;
}

HDC wglGetCurrentDC() {
    return current.dc;
}

BOOL wglShareLists(HGLRC first, HGLRC second) {
    const std::shared_ptr<CContext> one = FindContext(first), other = FindContext(second);
    // Contexts made on one thread share from the start. Two groups are not joined here, so
    // contexts of different groups give FALSE.
    return one && other && one->group == other->group;
}

UINT GetWindowFramebuffer() {
    return current.context ? current.context->framebuffer : 0;
}

PROC wglGetProcAddress(LPCSTR name) {
    if (!name)
        return nullptr;
    const std::string_view text = name;
    if (text == "glBindFramebuffer" || text == "glBindFramebufferEXT")
        return reinterpret_cast<PROC>(&BindFramebuffer);
    return eglGetProcAddress(name);
}
