// OpenGL without a window surface: the driver is asked for contexts only, and they draw into framebuffer
// objects.
#pragma once

#include <EGL/egl.h>
#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

// Null where there is no OpenGL.
EGLDisplay GetEglDisplay();
// A context with the fixed functions. shared may be EGL_NO_CONTEXT. EGL_NO_CONTEXT when it cannot be made.
EGLContext CreateEglContext(EGLContext shared);
