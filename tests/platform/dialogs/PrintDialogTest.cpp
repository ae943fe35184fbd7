/*
 * Operates the print and page setup dialogs from steps that run inside the dialogs' own loops,
 * then checks the structures handed back to the caller. Steps reach the controls through the
 * foreground window, so the dialog must be in front when they run. The fixture keeps the device
 * handles that come back and frees them at the end. The last test also covers a program's own
 * template and its hook for painting the sample page.
 */
#include <gmock/gmock.h>

#include "Hand.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/kernel/Files.h"
#include "platform/kernel/Memory.h"
#include "platform/kernel/Modules.h"
#include "platform/print/Print.h"

namespace {

class PrintDialogTest : public testing::Test {
protected:
    // The dialog's loop handles the input; the hand only feeds it.
    PrintDialogTest() { m_hand.SetPumping(false); }
    ~PrintDialogTest() override {
        // The fixture owns the handles that a dialog gave back last, so a test has to store them
        // here.
        GlobalFree(m_mode);
        GlobalFree(m_names);
    }
    static HWND GetDialog() { return GetForegroundWindow(); }
    // BM_CLICK is sent, not posted: the call returns after the button's command is handled,
    // including any message box that it causes.
    static void Click(int id) { SendMessageW(GetDlgItem(GetDialog(), id), BM_CLICK, 0, 0); }

    bool Print(PRINTDLGW* data, std::vector<std::function<void()>> steps) {
        // The steps must wait in the window before PrintDlgW is called, as that returns only when
        // the dialog is closed.
        m_window.Then(std::move(steps));
        data->hwndOwner = m_window.GetWindow();
        data->hDevMode = m_mode;
        data->hDevNames = m_names;
        const bool accepted = PrintDlgW(data) != 0;
        // The dialog may allocate or replace both handles, so the fixture takes over whatever the
        // structure holds afterwards.
        m_mode = data->hDevMode;
        m_names = data->hDevNames;
        return accepted;
    }

    CTestWindow m_window{600, 400};
    CHand m_hand{m_window.GetWindow()};
    HGLOBAL m_mode = nullptr, m_names = nullptr;
};

TEST_F(PrintDialogTest, AnswersPagesAndCopies) {
    PRINTDLGW data = {};
    data.nMinPage = data.nFromPage = 1;
    data.nMaxPage = data.nToPage = 9;
    data.Flags = PD_USEDEVMODECOPIES;
    AnswerMessageBox(L"1 to 9", IDOK);
    // The first step asks for pages 3 to 12 of a document with 1 to 9. OK is refused with a
    // message and the dialog stays open, so the second step can correct the end to 5.
    EXPECT_TRUE(Print(&data, {[] {
                                  Click(kPrintPages);
                                  SetDlgItemInt(GetDialog(), kPrintFrom, 3, FALSE);
                                  SetDlgItemInt(GetDialog(), kPrintTo, 12, FALSE);
                                  SetDlgItemInt(GetDialog(), kPrintCopies, 2, FALSE);
                                  Click(IDOK);
                              },
                              [] {
                                  SetDlgItemInt(GetDialog(), kPrintTo, 5, FALSE);
                                  Click(IDOK);
                              }}));
    EXPECT_EQ(ClearMessageBoxAnswers(), 0) << "there is no page 12";
    EXPECT_EQ(data.Flags & (PD_PAGENUMS | PD_SELECTION), PD_PAGENUMS);
    EXPECT_EQ(data.nFromPage, 3);
    EXPECT_EQ(data.nToPage, 5);
    // With PD_USEDEVMODECOPIES the device mode carries the number of copies: dmCopies is 2 while
    // nCopies stays 1.
    EXPECT_EQ(data.nCopies, 1);
    ASSERT_NE(data.hDevMode, nullptr);
    EXPECT_EQ(static_cast<DEVMODEW*>(GlobalLock(data.hDevMode))->dmCopies, 2);
    GlobalUnlock(data.hDevMode);
    const auto* names = static_cast<const DEVNAMES*>(GlobalLock(data.hDevNames));
    // The offsets in DEVNAMES count characters, not bytes, hence the cast before the addition. The
    // name is copied before the memory is unlocked.
    const std::wstring device = reinterpret_cast<const wchar_t*>(names) + names->wDeviceOffset;
    GlobalUnlock(data.hDevNames);
    EXPECT_EQ(device, GetPrinters()[0].name);
}

TEST_F(PrintDialogTest, CancellingChangesNothing) {
    PRINTDLGW data = {};
    data.nFromPage = data.nMinPage = 1;
    data.nToPage = data.nMaxPage = 4;
    data.Flags = PD_SELECTION;
    // The first step chooses pages, which would set PD_PAGENUMS if accepted; after Escape the
    // flags must be as the caller left them.
    EXPECT_FALSE(Print(&data, {[] { Click(kPrintPages); }, [&] { m_hand.Key(VK_ESCAPE); }}));
    EXPECT_EQ(data.Flags, PD_SELECTION);
}

TEST_F(PrintDialogTest, PageSetupAnswersPaperAndMargins) {
    PAGESETUPDLGW data = {};
    data.hwndOwner = m_window.GetWindow();
    AnswerMessageBox(L"no room", IDOK);
    // A top margin of 300 does not fit on the page, so the first OK only brings the "no room"
    // message; the second step enters 20 and closes the dialog.
    m_window.Then({[] {
                       Click(kSetupLandscape);
                       SetDlgItemTextW(GetDialog(), kSetupLeft, L"12,5");
                       SetDlgItemTextW(GetDialog(), kSetupTop, L"300");
                       Click(IDOK);
                   },
                   [] {
                       SetDlgItemTextW(GetDialog(), kSetupTop, L"20");
                       Click(IDOK);
                   }});
    ASSERT_TRUE(PageSetupDlgW(&data));
    EXPECT_EQ(ClearMessageBoxAnswers(), 0);
    // The fields take millimetres and the answer is in hundredths of them: "12,5" with a decimal
    // comma gives 1250, and "20" gives 2000.
    EXPECT_EQ(data.rtMargin.left, 1250);
    EXPECT_EQ(data.rtMargin.top, 2000);
    EXPECT_GT(data.ptPaperSize.x, data.ptPaperSize.y);
    EXPECT_EQ(static_cast<DEVMODEW*>(GlobalLock(data.hDevMode))->dmOrientation, DMORIENT_LANDSCAPE);
    // Leaves both handles to the destructor, as this test does not go through Print.
    m_mode = data.hDevMode;
    m_names = data.hDevNames;
}

std::vector<UINT> g_painted;
// A plain function without a parameter for state, so it records in a global. Zero lets the dialog
// go on with its sequence of messages; 1 says that this part is painted. For WM_PSD_MARGINRECT,
// wParam is the device context and lParam the rectangle to fill.
UINT_PTR CALLBACK PaintFromMargins(HWND, UINT message, WPARAM wParam, LPARAM lParam) {
    g_painted.push_back(message);
    if (message != WM_PSD_MARGINRECT) {
        return 0;
    }
    const HBRUSH red = CreateSolidBrush(RGB(255, 0, 0));
    FillRect(reinterpret_cast<HDC>(wParam), reinterpret_cast<const RECT*>(lParam), red);
    DeleteObject(red);
    return 1;
}

TEST_F(PrintDialogTest, CallersPaintTheSamplePageOfTheirOwnTemplate) {
    PAGESETUPDLGW data = {};
    data.hwndOwner = m_window.GetWindow();
    data.Flags = PSD_ENABLEPAGEPAINTHOOK | PSD_ENABLEPAGESETUPTEMPLATE;
    data.lpfnPagePaintHook = PaintFromMargins;
    data.hInstance = LoadLibraryW(FromNativePath(VIEWER_BINARY_DIR "/bin/pages.res").c_str());
    data.lpPageSetupTemplateName = MAKEINTRESOURCEW(203);
    // The global outlives a test, so it has to be emptied before the dialog paints.
    g_painted.clear();
    COLORREF middle = 0;
    m_window.Then({[&] {
        const HWND sample = GetDlgItem(GetDialog(), kSetupSample);
        // Paints at once; otherwise the pixel could be read before the hook has run.
        UpdateWindow(sample);
        RECT client;
        GetClientRect(sample, &client);
        const HDC dc = GetDC(sample);
        // The middle of the sample lies within the margins, so it shows the hook's red.
        middle = GetPixel(dc, client.right / 2, client.bottom / 2);
        ReleaseDC(sample, dc);
        Click(IDCANCEL);
    }});
    EXPECT_FALSE(PageSetupDlgW(&data));
    // The sample may be painted more than once, so only the first round of four messages is
    // compared. Without this check, resize would fill a shorter list with zeros.
    ASSERT_GE(g_painted.size(), 4u);
    g_painted.resize(4);
    EXPECT_EQ(g_painted, (std::vector<UINT>{WM_PSD_PAGESETUPDLG, WM_PSD_FULLPAGERECT, WM_PSD_MINMARGINRECT,
                                            WM_PSD_MARGINRECT}));
    EXPECT_EQ(middle, RGB(255, 0, 0));
}

}  // namespace
