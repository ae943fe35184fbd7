/*
 * Runs a modal property sheet with two pages from a resource file and follows when page windows
 * are made, when page callbacks come, and how a program can take over the Apply button. Each page
 * carries the address of an SPageRecord in its lParam, through which its procedure and its
 * callback report to the test. SheetCallback puts SheetProcedure in front of the sheet's own
 * procedure and keeps the window in g_sheet, which the steps then use.
 */
#include <gmock/gmock.h>

#include "Hand.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/kernel/Files.h"
#include "platform/kernel/Modules.h"

namespace {

using testing::ElementsAre;

// What a program's page remembers: its window, and what happened to it.
struct SPageRecord {
    HWND window = nullptr;
    std::vector<UINT> calls;
};

INT_PTR CALLBACK PageProcedure(HWND dialog, UINT message, WPARAM, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        // At WM_INITDIALOG a page receives its PROPSHEETPAGEW, and the lParam inside that is the
        // record; hence the two casts.
        reinterpret_cast<SPageRecord*>(reinterpret_cast<PROPSHEETPAGEW*>(lParam)->lParam)->window = dialog;
        return TRUE;
    }
    return FALSE;
}

UINT CALLBACK PageCallback(HWND, UINT code, PROPSHEETPAGEW* page) {
    // Notes PSPCB_CREATE and PSPCB_RELEASE in their order. The answer matters for PSPCB_CREATE,
    // where 0 would keep the page from being made.
    reinterpret_cast<SPageRecord*>(page->lParam)->calls.push_back(code);
    return TRUE;
}

// Globals, since the window procedure and the sheet's callback get no pointer to the fixture.
HWND g_sheet;
WNDPROC g_sheetProcedure;
std::vector<int> g_commands;

// Programs put their own procedure in front of the sheet's and look at its buttons first.
LRESULT CALLBACK SheetProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_COMMAND && HIWORD(wParam) == BN_CLICKED) {
        g_commands.push_back(LOWORD(wParam));
        // Apply ends here and never reaches the sheet; the other buttons are noted and passed on,
        // so OK and Cancel still close it.
        if (LOWORD(wParam) == ID_APPLY_NOW) {
            return 0;
        }
    }
    return CallWindowProcW(g_sheetProcedure, window, message, wParam, lParam);
}

int CALLBACK SheetCallback(HWND window, UINT code, LPARAM) {
    // Comes when the sheet's window exists, before the steps need g_sheet. The previous procedure
    // must be kept, because SheetProcedure hands on to it.
    if (code == PSCB_INITIALIZED) {
        g_sheet = window;
        g_sheetProcedure = reinterpret_cast<WNDPROC>(
            SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&SheetProcedure)));
    }
    return 0;
}

class PropertySheetTest : public testing::Test {
protected:
    PropertySheetTest() { g_commands.clear(); }

    HPROPSHEETPAGE MakePage(int index, unsigned dialog) {
        PROPSHEETPAGEW page = {};
        page.dwFlags = PSP_USECALLBACK | PSP_HASHELP;
        page.hInstance = m_module;
        page.pszTemplate = MAKEINTRESOURCEW(dialog);
        page.pfnDlgProc = PageProcedure;
        page.pfnCallback = PageCallback;
        // The page keeps this address, so the record must live until the page is released. The
        // index can be 0 or 1.
        page.lParam = reinterpret_cast<LPARAM>(&m_records[index]);
        return CreatePropertySheetPageW(&page);
    }
    INT_PTR Run(std::vector<std::function<void()>> steps) {
        HPROPSHEETPAGE pages[] = {MakePage(0, 201), MakePage(1, 202)};
        EXPECT_NE(pages[0], nullptr);
        PROPSHEETHEADERW header = {};
        // Without PSH_PROPSHEETPAGE the sheet reads phpage as an array of page handles, not of
        // structures.
        header.dwFlags = PSH_USECALLBACK | PSH_HASHELP;
        header.hwndParent = m_window.GetWindow();
        header.hInstance = m_module;
        header.pszCaption = MAKEINTRESOURCEW(1);
        header.nPages = 2;
        header.phpage = pages;
        header.pfnCallback = SheetCallback;
        m_window.Then(std::move(steps));
        // Returns when the sheet is closed: 1 after OK and 0 after Cancel in these tests.
        return PropertySheetW(&header);
    }
    static void Click(int id) { SendMessageW(GetDlgItem(g_sheet, id), BM_CLICK, 0, 0); }
    static HWND GetCurrentPage() {
        return reinterpret_cast<HWND>(SendMessageW(g_sheet, PSM_GETCURRENTPAGEHWND, 0, 0));
    }

    const HMODULE m_module = LoadLibraryW(FromNativePath(VIEWER_BINARY_DIR "/bin/pages.res").c_str());
    CTestWindow m_window{600, 400};
    SPageRecord m_records[2];
};

TEST_F(PropertySheetTest, MakesAPageWhenItIsFirstShown) {
    std::wstring title;
    EXPECT_EQ(Run({[&] {
                  title = GetText(g_sheet);
                  EXPECT_EQ(GetCurrentPage(), m_records[0].window);
                  EXPECT_TRUE(IsWindowVisible(m_records[0].window));
                  // The second page has no window yet because nobody has turned to it.
                  EXPECT_EQ(m_records[1].window, nullptr);
                  Click(IDOK);
              }}),
              1);
    EXPECT_EQ(title, L"Options");
    EXPECT_THAT(m_records[0].calls, ElementsAre(PSPCB_CREATE, PSPCB_RELEASE));
    // A page that was never shown still gets its release, so a program can free there what it
    // attached to the page.
    EXPECT_THAT(m_records[1].calls, ElementsAre(PSPCB_RELEASE)) << "never shown";
}

TEST_F(PropertySheetTest, ChangesPagesAndLetsTheProgramHandleApply) {
    EXPECT_EQ(Run({[&] {
                       SendMessageW(g_sheet, PSM_SETCURSEL, 1, 0);
                       EXPECT_EQ(GetCurrentPage(), m_records[1].window);
                       EXPECT_FALSE(IsWindowVisible(m_records[0].window));
                       EXPECT_FALSE(IsWindowEnabled(GetDlgItem(g_sheet, ID_APPLY_NOW)));
                       // Apply is disabled until a page reports a change, and the click in the
                       // next line needs it enabled.
                       SendMessageW(g_sheet, PSM_CHANGED, 0, 0);
                       // SheetProcedure swallows this command, so the sheet stays open for the
                       // second step, whose Cancel gives the result 0.
                       Click(ID_APPLY_NOW);
                   },
                   [] { Click(IDCANCEL); }}),
              0);
    EXPECT_THAT(g_commands, ElementsAre(ID_APPLY_NOW, IDCANCEL));
}

TEST_F(PropertySheetTest, APageWithoutATemplateIsNone) {
    // The module has no dialog 999, so the page already fails when it is created, not when a sheet
    // would show it.
    EXPECT_EQ(MakePage(0, 999), nullptr);
}

}  // namespace
