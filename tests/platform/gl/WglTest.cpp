/*
 * Draws with OpenGL into real windows and checks the pixels that a capture of the window then
 * shows. CView prepares a window, its device context, a pixel format and an OpenGL context in that
 * order and takes them down again. A test makes the context current, clears to a colour, calls
 * SwapBuffers and reads back with GetPixel. Other tests cover sharing between contexts, threads,
 * framebuffers and handles that outlive their window.
 */
#include "platform/gl/Wgl.h"

#include <GL/gl.h>
#include <GL/glext.h>
#include <gtest/gtest.h>

#include <thread>

#include "platform/display/Display.h"
#include "platform/user/User.h"

namespace {

// A window of 100 x 80 that OpenGL draws into.
class CView {
public:
    explicit CView(bool isVisible = true) {
        WNDCLASSEXW entry{};
        entry.cbSize = sizeof entry;
        // The window keeps one device context for its whole life, so the pixel format set below
        // stays with dc.
        entry.style = CS_OWNDC;
        entry.lpfnWndProc = DefWindowProcW;
        entry.lpszClassName = L"WglTest";
        RegisterClassExW(&entry);
        window = CreateWindowExW(0, L"WglTest", L"", WS_POPUP | (isVisible ? WS_VISIBLE : 0), 0, 0, 100, 80,
                                 nullptr, nullptr, nullptr, nullptr);
        dc = GetDC(window);
        PIXELFORMATDESCRIPTOR wanted{};
        // The format has to be set before a context can be made for dc.
        EXPECT_TRUE(SetPixelFormat(dc, ChoosePixelFormat(dc, &wanted), &wanted));
        context = wglCreateContext(dc);
    }
    ~CView() {
        // Lets go of the context before it is deleted, but only if it is the one current on this
        // thread.
        if (wglGetCurrentContext() == context)
            wglMakeCurrent(nullptr, nullptr);
        wglDeleteContext(context);
        DestroyWindow(window);
    }

    uint32_t GetPixel(int x, int y) const {
        cairo_surface_t* picture = CaptureWindow(window);
        // No captured pixel can equal this value, because the upper byte is masked off below.
        if (!picture)
            return ~0u;
        cairo_surface_flush(picture);
        const unsigned char* row =
            cairo_image_surface_get_data(picture) + y * cairo_image_surface_get_stride(picture);
        const uint32_t pixel = reinterpret_cast<const uint32_t*>(row)[x] & 0xFFFFFF;
        cairo_surface_destroy(picture);
        return pixel;
    }

    HWND window = nullptr;
    HDC dc = nullptr;
    HGLRC context = nullptr;
};

void Clear(float red, float green, float blue) {
    glClearColor(red, green, blue, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

}  // namespace

TEST(Wgl, ShowsWhatWasDrawnTheRightWayUp) {
    const CView view;
    ASSERT_TRUE(wglMakeCurrent(view.dc, view.context));
    GLint viewport[4];
    glGetIntegerv(GL_VIEWPORT, viewport);
    EXPECT_EQ(viewport[2], 100);
    EXPECT_EQ(viewport[3], 80);
    Clear(1, 0, 0);
    glEnable(GL_SCISSOR_TEST);
    // OpenGL counts rows from the bottom, so these are rows 70 to 79 of the window.
    glScissor(0, 0, 100, 10);  // the lowest rows
    Clear(0, 0, 1);
    EXPECT_NE(view.GetPixel(50, 40), 0xFF0000u) << "not before it is shown";
    ASSERT_TRUE(SwapBuffers(view.dc));
    EXPECT_EQ(view.GetPixel(50, 69), 0xFF0000u);
    EXPECT_EQ(view.GetPixel(50, 70), 0x0000FFu);
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}

TEST(Wgl, FollowsTheSizeOfTheWindowWhileTheContextStaysCurrent) {
    const CView view;
    ASSERT_TRUE(wglMakeCurrent(view.dc, view.context));
    Clear(1, 0, 0);
    SwapBuffers(view.dc);
    SetWindowPos(view.window, nullptr, 0, 0, 200, 160, SWP_NOZORDER | SWP_NOMOVE);
    EXPECT_EQ(view.GetPixel(199, 159), 0xFF0000u) << "the old picture goes on to the edge";
    // The context is not made current again; this frame has to take the new size by itself.
    Clear(0, 1, 0);
    SwapBuffers(view.dc);
    EXPECT_EQ(view.GetPixel(199, 159), 0x00FF00u);
    EXPECT_EQ(view.GetPixel(0, 0), 0x00FF00u);
}

TEST(Wgl, ContextsOfAThreadShareTheirObjectsAndThoseOfOthersDoNot) {
    const CView one, hidden(false);
    EXPECT_TRUE(wglShareLists(one.context, hidden.context));
    ASSERT_TRUE(wglMakeCurrent(one.dc, one.context));
    GLuint texture = 0;
    glGenTextures(1, &texture);
    // A name becomes a texture only when it is first bound; until then glIsTexture would give
    // false.
    glBindTexture(GL_TEXTURE_2D, texture);
    ASSERT_TRUE(wglMakeCurrent(hidden.dc, hidden.context));
    EXPECT_TRUE(glIsTexture(texture));
    // The main thread waits in join, so hidden.context stays current there all the while.
    std::thread([&] {
        EXPECT_FALSE(wglMakeCurrent(hidden.dc, hidden.context)) << "current on the other thread";
        const CView other;
        EXPECT_FALSE(wglShareLists(one.context, other.context));
        ASSERT_TRUE(wglMakeCurrent(other.dc, other.context));
        EXPECT_FALSE(glIsTexture(texture));
    }).join();
    EXPECT_EQ(wglGetCurrentContext(), hidden.context);
}

TEST(Wgl, BindingFramebufferZeroGoesBackToTheWindow) {
    const CView view;
    ASSERT_TRUE(wglMakeCurrent(view.dc, view.context));
    // Looked up only now, since the lookup needs a current context.
    const auto bind = reinterpret_cast<PFNGLBINDFRAMEBUFFERPROC>(wglGetProcAddress("glBindFramebuffer"));
    const auto create = reinterpret_cast<PFNGLGENFRAMEBUFFERSPROC>(wglGetProcAddress("glGenFramebuffers"));
    GLuint own = 0;
    create(1, &own);
    bind(GL_FRAMEBUFFER, own);
    bind(GL_FRAMEBUFFER, 0);
    // The new framebuffer has nothing attached, so clearing it would raise an error and leave the
    // window without the green.
    Clear(0, 1, 0);
    SwapBuffers(view.dc);
    EXPECT_EQ(view.GetPixel(5, 5), 0x00FF00u);
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
    EXPECT_EQ(wglGetProcAddress(nullptr), nullptr);
}

TEST(Wgl, RefusesWhatIsGone) {
    HGLRC context;
    HDC dc;
    {
        const CView view;
        context = view.context;
        dc = view.dc;
        ASSERT_TRUE(wglMakeCurrent(dc, context));
    }
    // The destructor has let go of the context, and both handles now name things that no longer
    // exist.
    EXPECT_EQ(wglGetCurrentContext(), nullptr);
    EXPECT_FALSE(wglMakeCurrent(dc, context));
    EXPECT_FALSE(wglDeleteContext(context));
    EXPECT_FALSE(SwapBuffers(dc));
    EXPECT_EQ(wglCreateContext(nullptr), nullptr);
}
