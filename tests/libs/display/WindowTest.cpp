/*
 * Draws a small stored scene into real windows and judges the picture by reading single pixels
 * back. The fixture builds a red box under the store's root, and a helper couples a window, a view
 * item and a view, which shows the box through a reference. Tests change the window size, the
 * display state or the box, call Draw and look at pixels again. Items hang on the shared store
 * root, so whoever adds one deletes it.
 */
#include <gtest/gtest.h>

#include "Shapes.h"
#include "libs/display/StoreViewBase.h"
#include "libs/store/FixedNames.h"
#include "platform/display/Display.h"
#include "platform/user/User.h"

namespace {

// A red box in a window, seen from the front, on white.
struct CViewWindow {
    // The running number goes into the item name, so two windows alive at once have separate view
    // items.
    explicit CViewWindow(const CStoreItem& document) : number(++count) {
        WNDCLASSEXW entry{};
        entry.cbSize = sizeof entry;
        entry.style = CS_OWNDC;
        entry.lpfnWndProc = DefWindowProcW;
        entry.lpszClassName = L"ViewTest";
        // The result is ignored: the class name is the same for each window, so a later
        // registration may fail while the first still serves.
        RegisterClassExW(&entry);
        window = CreateWindowExW(0, L"ViewTest", L"", WS_POPUP | WS_VISIBLE, 0, 0, 100, 80, nullptr, nullptr, nullptr,
                                 nullptr);
        viewItem = CStoreItem("/").AddChild(CombineWithKeyText("view#", number));
        CStoreViewBase::CParts parts;
        parts.window = window;
        parts.contentItem = viewItem.GetChild("content").GetObject();
        parts.controlItem = viewItem.GetChild("content/control").GetObject();
        // The document is hung in by reference and stays outside the view's own tree. Deleting one
        // view item therefore leaves the box for other views.
        document.AddReference(CStoreItem(parts.controlItem), "shown");
        view = std::make_unique<CStoreViewBase>(parts);
        view->SetBackground(1, 1, 1);
        CViewCamera camera;
        camera.eye = {0, 0, 20};
        camera.width = camera.height = 4;
        view->SetCamera(camera);
    }
    ~CViewWindow() {
        // The view goes first because it was built on the item and the window. Left to member
        // destruction it would outlive both, as members are destroyed after this body.
        view.reset();
        viewItem.Delete();
        DestroyWindow(window);
    }
    uint32_t GetPixel(int x, int y) const {
        cairo_surface_t* picture = CaptureWindow(window);
        // Cairo wants a flush before its pixel memory is read directly.
        cairo_surface_flush(picture);
        // The stride counts bytes, so the row is found on a byte pointer; after the cast, x counts
        // whole pixels. The mask drops the top byte and leaves 0xRRGGBB.
        const unsigned char* row = cairo_image_surface_get_data(picture) + y * cairo_image_surface_get_stride(picture);
        const uint32_t pixel = reinterpret_cast<const uint32_t*>(row)[x] & 0xFFFFFF;
        cairo_surface_destroy(picture);
        return pixel;
    }
    bool IsRed(int x, int y) const {
        const uint32_t pixel = GetPixel(x, y);
        // Shading may darken the red, so limits are used instead of one value. White, 0xFFFFFF,
        // passes the red limit with 255 but fails the green one.
        return (pixel >> 16) > 100 && (pixel >> 8 & 255) < 80;
    }

    static inline int count = 100;
    int number;
    HWND window;
    CStoreItem viewItem;
    std::unique_ptr<CStoreViewBase> view;
};

struct Window : ::testing::Test {
    Window() : document(CStoreItem("/").AddChild("doc#1")) {
        document.AddMesh(MakeTestBox());
        CNodeStyle style;
        document.GetStyle(&style);
        style.SetColour(1, 0, 0);
    }
    ~Window() override { document.Delete(); }
    CStoreItem document;
};

}  // namespace

TEST_F(Window, ShowsTheSceneAndFollowsItsSize) {
    const CViewWindow one(document);
    one.view->Start();
    one.view->Draw();
    EXPECT_TRUE(one.IsRed(50, 40));
    EXPECT_EQ(one.GetPixel(5, 5), 0xFFFFFFu);
    EXPECT_EQ(one.GetPixel(25, 40), 0xFFFFFFu);
    SetWindowPos(one.window, nullptr, 0, 0, 200, 160, SWP_NOZORDER | SWP_NOMOVE);
    one.view->Draw();
    EXPECT_TRUE(one.IsRed(100, 80));
    // This pixel proves that the picture grew: it lies 35 pixels left of the centre, while in the
    // small window 25 pixels left was already white. At double size, 35 matches 17.5 before.
    EXPECT_TRUE(one.IsRed(65, 80));
    EXPECT_EQ(one.GetPixel(10, 80), 0xFFFFFFu);
}

TEST_F(Window, TwoViewsOfOneThreadShareMeshesAndKeepTheirPictures) {
    CViewWindow one(document);
    one.view->Draw();
    {
        const CViewWindow other(document);
        other.view->Start();
        other.view->Draw();
        EXPECT_TRUE(other.IsRed(50, 40));
    }
    // The first one goes on when the second one is gone.
    CDisplayState state;
    document.GetDisplayState(&state);
    state.Set(STATE_HIDDEN);
    one.view->Draw();
    EXPECT_EQ(one.GetPixel(50, 40), 0xFFFFFFu);
    state.Reset();
    one.view->Draw();
    EXPECT_TRUE(one.IsRed(50, 40));
}

TEST_F(Window, BecomesSmoothWhenItRests) {
    CNodeTransform transform;
    document.GetTransform(&transform);
    // Turning about the viewing direction makes the box edges slanted, so smoothing has steps to
    // blend.
    transform.Rotate({0, 0, 1}, 10);
    const CViewWindow one(document);
    one.view->Draw();
    const auto countColours = [&] {
        std::set<uint32_t> colours;
        for (int x = 20; x < 80; ++x)
            for (int y = 10; y < 70; ++y)
                colours.insert(one.GetPixel(x, y));
        return colours.size();
    };
    // The first picture has hard edges: plain red and plain white.
    EXPECT_EQ(countColours(), 2u);
    // The smooth picture arrives through messages. Colours are counted before each wait, because
    // GetMessageW blocks and might wait for good once the picture has changed.
    for (MSG message; countColours() == 2 && GetMessageW(&message, nullptr, 0, 0);)
        DispatchMessageW(&message);
    EXPECT_GT(countColours(), 4u);
}
