/*
 * Opens one EGL display for the whole process and makes desktop OpenGL contexts on it.
 * CreateEglContext goes through GetEglDisplay, so the display is open before the first context is
 * made.
 */
#include "platform/gl/Egl.h"

#include <EGL/eglext.h>

#include <cstring>

namespace {

EGLDisplay OpenDisplay() {
    const char* extensions = eglQueryString(EGL_NO_DISPLAY, EGL_EXTENSIONS);
    const auto getDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    if (!extensions || !getDisplay)
        return EGL_NO_DISPLAY;
    // The default display needs an X server; these two need nothing.
    EGLDisplay display = EGL_NO_DISPLAY;
    if (std::strstr(extensions, "EGL_MESA_platform_surfaceless"))
        display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr))
        return display;
    if (std::strstr(extensions, "EGL_EXT_platform_device"))
        display = getDisplay(EGL_PLATFORM_DEVICE_EXT, EGL_DEFAULT_DISPLAY, nullptr);
    return display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr) ? display : EGL_NO_DISPLAY;
}

}  // namespace

EGLDisplay GetEglDisplay() {
    // Opened by the first caller, on whichever thread; a failure is kept as well and not tried
    // again.
    static const EGLDisplay display = OpenDisplay();
    return display;
}

EGLContext CreateEglContext(EGLContext shared) {
    const EGLDisplay display = GetEglDisplay();
    // Asked for on every thread; the default is OpenGL ES.
    if (display == EGL_NO_DISPLAY || !eglBindAPI(EGL_OPENGL_API))
        return EGL_NO_CONTEXT;
    // By default EGL_SURFACE_TYPE asks for configs that can draw to windows; 0 drops that demand.
    const EGLint wanted[] = {EGL_SURFACE_TYPE, 0, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    // Without a matching config the context is still tried, with none named.
    if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0)
        config = EGL_NO_CONFIG_KHR;
    return eglCreateContext(display, config, shared, nullptr);
}
