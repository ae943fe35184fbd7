// Buttons that open the dialogs which every program needs. What was chosen is shown below.
#include <string>

#include "platform/controls/Button.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/gdi/Gdi.h"
#include "platform/user/User.h"
#include "showcase/Page.h"

namespace {

// Shows a grid of buttons, opens a system dialog for the one clicked and writes the outcome as
// text below. CreateDialogPage puts Procedure in front of the page's own window procedure;
// Procedure passes the button id to Run, which picks the dialog and waits until it closes. The ids
// from kOpen to kError must stay without gaps and in the order of the button texts, because ids
// are counted up from kOpen and checked as a range. kResult lies outside that range.
enum EItem { kOpen = 301, kSave, kFolder, kColour, kFont, kPrint, kSetup, kQuestion, kError, kResult = 320 };

std::wstring ChooseFile(HWND owner, bool saves) {
    wchar_t path[MAX_PATH] = L"";
    OPENFILENAMEW data = {};
    data.lStructSize = sizeof data;
    data.hwndOwner = owner;
    // Pairs of name and pattern, each ended by a null. The literal adds one more null, which ends
    // the list.
    data.lpstrFilter = L"Models (*.stl, *.obj)\0*.stl;*.obj\0All files\0*.*\0";
    data.lpstrFile = path;
    data.nMaxFile = MAX_PATH;
    data.lpstrDefExt = L"stl";
    data.Flags = OFN_FILEMUSTEXIST;
    // A dialog that fails to open also returns FALSE and so reads as cancelled.
    return (saves ? GetSaveFileNameW(&data) : GetOpenFileNameW(&data)) ? path : L"cancelled";
}

std::wstring ChooseColour(HWND owner) {
    // Static, so colours the user mixes are still there when the dialog opens again.
    static COLORREF own[16];
    CHOOSECOLORW data = {};
    data.lStructSize = sizeof data;
    data.hwndOwner = owner;
    data.rgbResult = RGB(31, 111, 235);
    data.lpCustColors = own;
    // Without this flag rgbResult would not be used as the first selection.
    data.Flags = CC_RGBINIT;
    // The number is decimal with red in the lowest byte: RGB(31, 111, 235) gives 15429407.
    return ChooseColorW(&data) ? std::to_wstring(data.rgbResult) : L"cancelled";
}

std::wstring ChooseFont(HWND owner) {
    LOGFONTW font = {};
    CHOOSEFONTW data = {};
    data.lStructSize = sizeof data;
    data.hwndOwner = owner;
    data.lpLogFont = &font;
    data.Flags = CF_SCREENFONTS;
    return ChooseFontW(&data) ? font.lfFaceName : L"cancelled";
}

// Nothing is printed; the result just tells how the dialog was closed. Both structures are filled,
// but one call uses one of them.
std::wstring Print(HWND owner, bool setup) {
    PRINTDLGW print = {};
    print.lStructSize = sizeof print;
    print.hwndOwner = owner;
    print.nMinPage = print.nFromPage = 1;
    print.nMaxPage = print.nToPage = 12;
    PAGESETUPDLGW page = {};
    page.lStructSize = sizeof page;
    page.hwndOwner = owner;
    return (setup ? PageSetupDlgW(&page) : PrintDlgW(&print)) ? L"accepted" : L"cancelled";
}

std::wstring Run(HWND owner, int item) {
    std::wstring folder;
    switch (item) {
        case kOpen:
        case kSave:
            return ChooseFile(owner, item == kSave);
        case kFolder:
            return BrowseForFolder(owner, L"", BIF_EDITBOX, &folder) ? folder : L"cancelled";
        case kColour:
            return ChooseColour(owner);
        case kFont:
            return ChooseFont(owner);
        case kPrint:
        case kSetup:
            return Print(owner, item == kSetup);
        case kQuestion:
            // The number is the id of the button: 6 for yes, 7 for no, 2 for cancel.
            return L"answer " +
                   std::to_wstring(MessageBoxW(owner, L"The document has changed.\r\nDo you want to save it?",
                                               L"Showcase", MB_YESNOCANCEL | MB_ICONQUESTION));
        // Procedure lets no other ids through, so this is kError.
        default:
            return L"answer " + std::to_wstring(MessageBoxW(
                                    owner, L"The file \u201Cgear.stl\u201D is damaged: it ends too early.",
                                    L"Showcase", MB_OK | MB_ICONERROR));
    }
}

WNDPROC g_pageProcedure;

LRESULT CALLBACK Procedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    const int item = LOWORD(wParam);
    // The id counts just for WM_COMMAND, as other messages use wParam differently. The check for
    // BN_CLICKED keeps out other notices from the buttons.
    if (message == WM_COMMAND && item >= kOpen && item <= kError && HIWORD(wParam) == BN_CLICKED) {
        SetDlgItemTextW(page, kResult, Run(page, item).c_str());
    }
    // Handled clicks are passed on as well, so the page's own procedure sees every message.
    return CallWindowProcW(g_pageProcedure, page, message, wParam, lParam);
}

HWND CreateDialogPage(HWND parent) {
    const HWND page = CreatePageWindow(parent);
    AddHeading(page, L"Dialogs", 20, 16);
    const wchar_t* const texts[] = {L"&Open a file",     L"&Save a file",   L"Choose a fol&der",
                                    L"Choose a &colour", L"Choose a &font", L"&Print",
                                    L"Page set&up",      L"&Question",      L"&Error"};
    for (int i = 0; i < 9; ++i) {
        // Three columns and three rows: i = 5 lands in column 2 and row 1, at (320, 74), with the
        // id kPrint.
        AddControl(page, WC_BUTTONW, texts[i], WS_TABSTOP, 20 + i % 3 * 150, 40 + i / 3 * 34, 140, 24,
                   kOpen + i);
    }
    AddControl(page, WC_STATICW, L"", SS_LEFT, 20, 150, 600, 20, kResult);
    // The returned procedure is the one Procedure must call, so it is kept before any click can
    // arrive.
    g_pageProcedure = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(page, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&Procedure)));
    return page;
}

const CPage page(L"Dialogs", 30, CreateDialogPage);

}  // namespace
