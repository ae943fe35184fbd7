/*
 * Compares pixels of the virtual screen with what windows should show while they are moved,
 * hidden, resized or put into a window of another program. The first tests look for the fixture's
 * one colour just inside and outside the expected edges. For the host case a raw XCB window stands
 * in for the other program. The last test starts a real program and counts the pixels that change
 * between two pictures.
 */
#include <cstdlib>
#include <thread>

#include "ScreenFixture.h"
#include "platform/display/Display.h"
#include "support/Program.h"

namespace {

// The same colour as the brush in ScreenTest::Open, as red, green, blue. The two must change
// together.
constexpr uint32_t kBlue = 0x2080E0;

// A window of another program, as a host has it: one with transparency, which is the harder case.
class CHostWindow {
public:
    explicit CHostWindow(CVirtualScreen& screen) : m_connection(screen.GetConnection()) {
        m_id = xcb_generate_id(m_connection);
        const xcb_visualid_t visual = FindVisual();
        const xcb_colormap_t colours = xcb_generate_id(m_connection);
        xcb_create_colormap(m_connection, XCB_COLORMAP_ALLOC_NONE, colours, screen.GetRoot(), visual);
        // The values must stand in the order of the mask's bits: background, border, colour map. A
        // window whose depth differs from its parent's needs the last two, or the server refuses
        // it.
        const uint32_t values[] = {0, 0, colours};
        xcb_create_window(m_connection, 32, m_id, screen.GetRoot(), 500, 300, 300, 200, 0,
                          XCB_WINDOW_CLASS_INPUT_OUTPUT, visual,
                          XCB_CW_BACK_PIXEL | XCB_CW_BORDER_PIXEL | XCB_CW_COLORMAP, values);
        xcb_map_window(m_connection, m_id);
        Flush();
    }
    ~CHostWindow() { Destroy(); }

    xcb_window_t GetId() const { return m_id; }
    void Resize(uint32_t width, uint32_t height) {
        const uint32_t size[] = {width, height};
        xcb_configure_window(m_connection, m_id, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
        Flush();
    }
    // May be called twice: the id is cleared, so the destructor does not destroy the window again
    // after a test has done so.
    void Destroy() {
        if (m_id)
            xcb_destroy_window(m_connection, m_id);
        m_id = 0;
        Flush();
    }

private:
    // Takes the first visual with 32 bits, which leaves 8 for transparency beside the colours.
    // Gives 0 if the screen has none.
    xcb_visualid_t FindVisual() const {
        xcb_screen_t* screen = xcb_setup_roots_iterator(xcb_get_setup(m_connection)).data;
        for (auto depth = xcb_screen_allowed_depths_iterator(screen); depth.rem; xcb_depth_next(&depth))
            if (depth.data->depth == 32 && depth.data->visuals_len)
                return xcb_depth_visuals(depth.data)->visual_id;
        return 0;
    }
    void Flush() {
        // Waits for a reply, and the server answers in order, so the requests before it have been
        // handled on return. A plain flush would just send them.
        std::free(xcb_get_input_focus_reply(m_connection, xcb_get_input_focus(m_connection), nullptr));
    }

    xcb_connection_t* m_connection;
    xcb_window_t m_id = 0;
};

}  // namespace

TEST_F(ScreenTest, TheWindowShowsWhatItPaints) {
    const HWND window = Open({100, 100, 500, 400}, L"Frame");
    GetScreen().WaitForWindow("Frame");
    // The right and bottom edges do not belong to the window, so 499,399 is its last pixel.
    EXPECT_TRUE(RunUntil([] { return GetScreen().Read().At(499, 399) == kBlue; }));
    SetWindowPos(window, nullptr, 200, 150, 300, 200, SWP_NOZORDER);
    // Moved to 200,150 with a size of 300x200, the window ends at 499,349. The pixels diagonally
    // outside two corners show that nothing of the old place is left there.
    EXPECT_TRUE(RunUntil([] {
        const CScreenPicture picture = GetScreen().Read();
        return picture.At(200, 150) == kBlue && picture.At(499, 349) == kBlue &&
               picture.At(199, 149) != kBlue && picture.At(500, 350) != kBlue;
    }));
    ShowWindow(window, SW_HIDE);
    EXPECT_TRUE(RunUntil([] { return GetScreen().Read().At(250, 250) != kBlue; }));
}

TEST_F(ScreenTest, AWindowGrowsWithoutLosingWhatItShows) {
    Open({100, 100, 300, 300}, L"Frame");
    const CScreenWindow shown = GetScreen().WaitForWindow("Frame");
    ASSERT_TRUE(RunUntil([] { return GetScreen().Read().At(150, 150) == kBlue; }));
    m_log.clear();
    // As a person drags the corner: many sizes, one after the other.
    for (uint32_t size = 210; size <= 500; size += 10) {
        const uint32_t values[] = {size, size};
        xcb_configure_window(GetScreen().GetConnection(), shown.id,
                             XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, values);
        // No message is served between the new size and this picture, so the old content has to
        // stay without a repaint. Both points lie in the first 200x200 pixels, which end at
        // 299,299.
        const CScreenPicture picture = GetScreen().Read();
        ASSERT_EQ(picture.At(150, 150), kBlue) << "at size " << size;
        ASSERT_EQ(picture.At(299, 299), kBlue) << "at size " << size;
        RunUntil([] { return true; });
    }
    EXPECT_TRUE(WaitFor("size 500x500"));
    // The final size is 500 from the corner at 100,100, so 599,599 is the last pixel and shows
    // that the new area was painted too.
    EXPECT_TRUE(RunUntil([] { return GetScreen().Read().At(599, 599) == kBlue; }));
}

TEST_F(ScreenTest, AHostsWindowHoldsOurs) {
    const HWND window = Open({0, 0, 100, 100}, L"Inside", WS_POPUP);
    CHostWindow host(GetScreen());
    ASSERT_TRUE(AttachForeignWindow(window, host.GetId()));
    // The failed attempt must leave the first attachment as it was, since the checks below still
    // rely on the host.
    EXPECT_FALSE(AttachForeignWindow(window, 0x7777777)) << "no such window";
    // Our window was opened with 100x100 and takes the host's size.
    EXPECT_TRUE(WaitFor("size 300x200"));
    EXPECT_TRUE(RunUntil([] { return GetScreen().Read().At(799, 499) == kBlue; }));
    host.Resize(400, 350);
    EXPECT_TRUE(WaitFor("size 400x350"));
    Settle();
    // The host's corner is at 500,300, so this is 10,20 inside. The click also brings the focus
    // that the key below needs.
    GetScreen().Click(510, 320);
    EXPECT_TRUE(WaitFor("down 10,20"));
    GetScreen().Type("k");
    EXPECT_TRUE(WaitFor("char k"));
    ForeignFocusTaken(window);
    EXPECT_TRUE(WaitFor("inactive"));
    host.Destroy();
    // The fixture does not act on a close, so the window itself lives until TearDown.
    EXPECT_TRUE(WaitFor("close"));
}

TEST_F(ScreenTest, AnOpenGlViewFollowsTheMouseAndNothingElseIsPainted) {
    CProgram showcase(VIEWER_BINARY_DIR "/bin/showcase", {"--page", "OpenGL"});
    const CScreenWindow frame = GetScreen().WaitForWindow("Showcase");
    ASSERT_NE(frame.id, 0u);
    // The list of pages is white, the view is not the grey of an empty window.
    ASSERT_TRUE(RunUntil([&] {
        const CScreenPicture picture = GetScreen().Read();
        return picture.At(frame.x + 60, frame.y + 600) == 0xFFFFFF &&
               picture.At(frame.x + 600, frame.y + 400) != 0xF4F5F7;
    }));
    const CScreenPicture before = GetScreen().ReadQuiet();
    GetScreen().Drag(600, 400, 700, 430);
    const CScreenPicture after = GetScreen().ReadQuiet();
    // Divides the frame at 170 pixels. The drag must change more than 10000 pixels to the right of
    // it and none to the left.
    const int viewLeft = frame.x + 170;
    EXPECT_GT(after.CountDifferences(before, viewLeft, frame.y, 990, 690), 10000);
    EXPECT_EQ(after.CountDifferences(before, 0, 0, viewLeft, 690), 0);
}
