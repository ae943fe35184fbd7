/*
 * Compares captured windows before, during and after a drag image is shown, and reads window
 * pixels through a context of the whole screen. MakeWindow opens a plain window filled with one
 * system colour, and TakePicture turns its present look into a string, so that two states can be
 * compared with one operator.
 */
#include <gtest/gtest.h>

#include <string>

#include "platform/display/Display.h"
#include "platform/gdi/ImageList.h"
#include "platform/user/User.h"

namespace {

// Handles all waiting messages first, so that pending painting is in the picture. The bytes are
// copied because the surface is destroyed here.
std::string TakePicture(HWND window) {
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
        DispatchMessageW(&message);
    cairo_surface_t* picture = CaptureWindow(window);
    const std::string pixels(
        reinterpret_cast<const char*>(cairo_image_surface_get_data(picture)),
        size_t(cairo_image_surface_get_stride(picture)) * cairo_image_surface_get_height(picture));
    cairo_surface_destroy(picture);
    return pixels;
}

HWND MakeWindow() {
    WNDCLASSEXW info{};
    info.lpfnWndProc = DefWindowProcW;
    info.lpszClassName = L"PictureTarget";
    info.hbrBackground = GetSysColorBrush(COLOR_APPWORKSPACE);
    RegisterClassExW(&info);
    return CreateWindowExW(0, L"PictureTarget", L"", WS_POPUP | WS_VISIBLE, 0, 0, 100, 60, nullptr, nullptr,
                           nullptr, nullptr);
}

TEST(DragImages, LeaveTheWindowAsItWas) {
    const HWND window = MakeWindow();
    const HIMAGELIST images = ImageList_Create(16, 16, ILC_COLOR32, 0, 0);
    ImageList_AddIcon(images, LoadIconW(nullptr, IDI_ERROR));
    const std::string before = TakePicture(window);

    EXPECT_FALSE(ImageList_BeginDrag(images, 1, 0, 0));
    ASSERT_TRUE(ImageList_BeginDrag(images, 0, 8, 8));
    ImageList_Destroy(images);  // the drag keeps its own
    EXPECT_TRUE(ImageList_DragEnter(window, 20, 20));
    const std::string first = TakePicture(window);
    EXPECT_NE(first, before);
    // The grip lies 8 pixels into the image, so its top goes to 3 - 8 = -5 and five rows fall
    // above the window.
    ImageList_DragMove(60, 3);  // partly outside
    EXPECT_NE(TakePicture(window), first);
    ImageList_DragShowNolock(FALSE);
    EXPECT_EQ(TakePicture(window), before);
    // Moved while hidden; showing it again has to draw it at the new place, just as in the first
    // picture.
    ImageList_DragMove(20, 20);
    ImageList_DragShowNolock(TRUE);
    EXPECT_EQ(TakePicture(window), first);
    EXPECT_TRUE(ImageList_DragLeave(window));
    EXPECT_EQ(TakePicture(window), before);
    ImageList_EndDrag();
    EXPECT_FALSE(ImageList_DragEnter(window, 20, 20));
    DestroyWindow(window);
}

TEST(ScreenContexts, HoldAPictureOfTheDesktop) {
    const HWND window = MakeWindow();
    // Called only to get the window painted; the picture is not needed.
    TakePicture(window);
    const HDC screen = GetDC(nullptr), memory = CreateCompatibleDC(screen);
    const HBITMAP bitmap = CreateCompatibleBitmap(screen, 20, 20);
    SelectObject(memory, bitmap);
    EXPECT_TRUE(BitBlt(memory, 0, 0, 20, 20, screen, 40, 20, SRCCOPY | CAPTUREBLT));
    // Comes from 45, 25 on the desktop, which lies inside the window of 100 x 60 at the origin.
    EXPECT_EQ(GetPixel(memory, 5, 5), GetSysColor(COLOR_APPWORKSPACE));
    ReleaseDC(nullptr, screen);
    DeleteDC(memory);
    DeleteObject(bitmap);
    DestroyWindow(window);
}

}  // namespace
