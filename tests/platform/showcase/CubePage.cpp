// An OpenGL view inside the window: a lit cube that follows the mouse.
#include "platform/display/Display.h"
#include "platform/gdi/Images.h"
#include "platform/gl/Wgl.h"
#include "platform/user/User.h"
#include "showcase/Cube.h"
#include "showcase/Page.h"

namespace {

// Hosts the cube in a child window with its own OpenGL context. CubeProcedure creates a CCubeView
// on WM_CREATE, keeps the pointer in the user data of the window and deletes it on WM_DESTROY.
// Mouse messages change the angles and invalidate the window; the drawing itself happens in Paint,
// on WM_PAINT.
constexpr wchar_t kClass[] = L"ShowcaseCube";

class CCubeView {
public:
    explicit CCubeView(HWND window) : m_window(window), m_dc(GetDC(window)) {
        PIXELFORMATDESCRIPTOR wanted{};
        wanted.dwFlags = PFD_DRAW_TO_WINDOW | PFD_SUPPORT_OPENGL | PFD_DOUBLEBUFFER;
        // The context takes over the pixel format of the device context, so the format has to be
        // set first.
        SetPixelFormat(m_dc, ChoosePixelFormat(m_dc, &wanted), &wanted);
        m_context = wglCreateContext(m_dc);
    }
    ~CCubeView() {
        wglMakeCurrent(nullptr, nullptr);
        // This also frees the framebuffer and renderbuffers, which CCube doesn't delete itself.
        wglDeleteContext(m_context);
        ReleaseDC(m_window, m_dc);
    }

    void Paint() {
        // Comes before the early return, or a failed context would bring WM_PAINT again without
        // end.
        ValidateRect(m_window, nullptr);
        if (!wglMakeCurrent(m_dc, m_context))
            return;

        RECT rect;
        GetClientRect(m_window, &rect);
        const int scale = GetDisplayScale();
        // The client size is multiplied by the display scale to get pixels: 400 x 300 at scale 2
        // draws 800 x 600.
        m_cube.Draw(rect.right * scale, rect.bottom * scale);
        SwapBuffers(m_dc);
    }

    void Press(POINT point) {
        // With the capture a drag goes on outside the window, and Move takes it as the sign that a
        // drag is under way.
        SetCapture(m_window);
        m_last = point;
    }

    void Move(POINT point) {
        if (GetCapture() != m_window)
            return;
        // Half a degree a pixel: 40 to the right turns by 20 degrees, and moving down tilts about
        // the x axis.
        m_cube.Turn(static_cast<float>(point.y - m_last.y) / 2, static_cast<float>(point.x - m_last.x) / 2);
        m_last = point;
        InvalidateRect(m_window, nullptr, FALSE);
    }

private:
    const HWND m_window;
    const HDC m_dc;
    HGLRC m_context = nullptr;
    CCube m_cube;
    POINT m_last{};
};

LRESULT CALLBACK CubeProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* view = reinterpret_cast<CCubeView*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_CREATE:
            SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(new CCubeView(window)));
            return 0;
        case WM_DESTROY:
            SetWindowLongPtrW(window, GWLP_USERDATA, 0);
            delete view;
            return 0;
        case WM_ERASEBKGND:
            // Paint covers every pixel, so erasing first would just flicker.
            return 1;
        case WM_PAINT:
            view->Paint();
            return 0;
        case WM_SIZE:
            InvalidateRect(window, nullptr, FALSE);
            return 0;
        case WM_LBUTTONDOWN:
            view->Press(point);
            return 0;
        case WM_MOUSEMOVE:
            view->Move(point);
            return 0;
        case WM_LBUTTONUP:
            ReleaseCapture();
            return 0;
        default:
            return DefWindowProcW(window, message, wParam, lParam);
    }
}

}  // namespace

HWND CreateCubeView(HWND parent) {
    WNDCLASSEXW cube{};
    cube.cbSize = sizeof cube;
    // The window keeps one device context for life, which the view holds together with its pixel
    // format.
    cube.style = CS_OWNDC;
    cube.lpfnWndProc = CubeProcedure;
    cube.hCursor = LoadCursorW(nullptr, IDC_SIZEALL);
    cube.lpszClassName = kClass;
    RegisterClassExW(&cube);  // refused when it is registered already
    return CreateWindowExW(0, kClass, L"", WS_CHILD, 0, 0, 0, 0, parent, nullptr, nullptr, nullptr);
}

static const CPage page(L"OpenGL", 90, CreateCubeView);
