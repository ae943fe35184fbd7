/*
 * Sends mouse and key input through the virtual screen and checks which messages the windows log,
 * and with which coordinates and codes. Points are given for the screen, while the log holds them
 * relative to the window that got them. WaitFor uses up the log as it goes, so its calls must
 * follow the order in which the messages arrive.
 */
#include "ScreenFixture.h"

TEST_F(ScreenTest, MouseReachesTheWindowUnderThePointer) {
    const HWND window = Open({100, 100, 500, 400}, L"Frame");
    ASSERT_NE(GetScreen().WaitForWindow("Frame").id, 0u);
    // Relative to the frame's corner, so the child covers 150,150 to 250,250 on the screen.
    Open({50, 50, 150, 150}, L"", WS_CHILD, window);
    Settle();
    GetScreen().Click(110, 120);
    EXPECT_TRUE(WaitFor("down 10,20"));
    EXPECT_TRUE(WaitFor("up 10,20"));
    // 160,170 less the child's corner at 150,150 gives 10,20 again. Had the frame received it, the
    // log would say 60,70.
    GetScreen().Click(160, 170);
    EXPECT_TRUE(WaitFor("down 10,20")) << "in the child";
    GetScreen().Click(300, 300, 3);
    EXPECT_TRUE(WaitFor("right 200,200"));
    GetScreen().Wheel(300, 300, -1);
    EXPECT_TRUE(WaitFor("wheel -120"));
}

TEST_F(ScreenTest, TwoQuickClicksAreADoubleClick) {
    Open({100, 100, 500, 400}, L"Frame");
    GetScreen().WaitForWindow("Frame");
    Settle();
    GetScreen().DoubleClick(200, 200);
    EXPECT_TRUE(WaitFor("down 100,100"));
    EXPECT_TRUE(WaitFor("double 100,100"));
    // The second press must come as "double" instead of a further "down". The first "down" was
    // removed by WaitFor.
    EXPECT_FALSE(HasLogged("down 100,100"));
}

TEST_F(ScreenTest, CaptureFollowsThePointerOutOfTheWindow) {
    const HWND window = Open({300, 300, 500, 400}, L"Frame");
    GetScreen().WaitForWindow("Frame");
    SetCapture(window);
    Settle();
    GetScreen().MoveTo(200, 250);
    // The window's corner is at 300,300, so 200,250 lies at -100,-50. The coordinates must keep
    // their sign.
    EXPECT_TRUE(WaitFor("move -100,-50"));
    GetScreen().Click(10, 10);
    EXPECT_TRUE(WaitFor("down -290,-290")) << "also where other programs have their windows";
    ReleaseCapture();
    Settle();
    // Drops what the capture has logged, so that a match below could come from the new click
    // alone.
    m_log.clear();
    GetScreen().Click(20, 20);
    Settle();
    EXPECT_FALSE(HasLogged("down -280,-280"));
}

TEST_F(ScreenTest, KeysComeAsKeysAndAsCharacters) {
    Open({100, 100, 500, 400}, L"Frame");
    GetScreen().WaitForWindow("Frame");
    Settle();
    // The press gives the window the focus. Waiting for the release makes sure that this has
    // happened before the keys are sent.
    GetScreen().Click(200, 200);
    ASSERT_TRUE(WaitFor("up 100,100"));
    GetScreen().Type("aB;");
    EXPECT_TRUE(WaitFor("key 65"));
    EXPECT_TRUE(WaitFor("char a"));
    EXPECT_TRUE(WaitFor("char B"));
    EXPECT_TRUE(WaitFor("char ;"));
    GetScreen().Keys({"Delete"});
    EXPECT_TRUE(WaitFor("key 46"));
    GetScreen().Keys({"Alt_L", "x"});
    EXPECT_TRUE(WaitFor("system key 88"));
    // 61696 is 0xF100, SC_KEYMENU, and 120 is the code of the letter x.
    EXPECT_TRUE(WaitFor("system command 61696 120")) << "opens the menu with that letter";
    Settle();
    // Letting go of Alt after a letter must not also go to the menu line. That belongs to Alt
    // pressed alone, as below.
    EXPECT_FALSE(HasLogged("system command 61696 0"));
    GetScreen().Keys({"Alt_L"});
    EXPECT_TRUE(WaitFor("system command 61696 0")) << "goes to the menu line";
}

TEST_F(ScreenTest, AClickActivatesAWindow) {
    Open({100, 100, 300, 300}, L"One");
    Open({400, 100, 600, 300}, L"Two");
    GetScreen().WaitForWindow("Two");
    Settle();
    // Opening the two windows has already logged activations, which would satisfy the checks
    // below.
    m_log.clear();
    GetScreen().Click(150, 150);
    EXPECT_TRUE(WaitFor("inactive"));
    EXPECT_TRUE(WaitFor("active"));
    GetScreen().Type("q");
    EXPECT_TRUE(WaitFor("char q"));
}
