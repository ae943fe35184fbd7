/*
 * Runs the options as a modal property sheet, from building its pages to saving the result.
 * ShowOptions keeps the sheet's data on its stack and points t_sheet at it, which is how the sheet
 * callbacks reach it. OnSheet puts SheetProcedure in front of the sheet's own procedure, so that
 * OK lets the pages write into the options before the sheet closes. COptionsPage::Procedure links
 * each page window to its object.
 */
#include "dialogs/OptionsSheet.h"

#include <array>

#include "core/FrameMessages.h"
#include "core/Options.h"
#include "core/ResourceIds.h"
#include "core/ThreadState.h"
#include "core/ViewerModule.h"
#include "dialogs/GeneralOptionsPage.h"
#include "libs/foundation/ResourceLibrary.h"
#include "libs/support/Messages.h"
#include "platform/dialogs/CommonDialogs.h"

namespace {

struct COptionsSheet {
    CGeneralOptionsPage general;
    CTwoOptionPage storedItems;
    // Points at members of this same object, so a copied sheet would still refer to the pages of
    // the first.
    std::array<COptionsPage*, 2> pages{&general, &storedItems};
    WNDPROC procedure = nullptr;
};
// Set only while a sheet is open on this thread, which also lets ShowOptions refuse a second one.
thread_local COptionsSheet* t_sheet = nullptr;

LRESULT CALLBACK SheetProcedure(HWND sheet, UINT message, WPARAM wParam, LPARAM lParam) {
    COptionsSheet& data = *t_sheet;
    COptions* const options = GetOptions();
    // Must come before CallWindowProcW, because the pages read their controls and the sheet
    // destroys those when it closes.
    if (message == WM_COMMAND && LOWORD(wParam) == IDOK && options)
        for (COptionsPage* const page : data.pages)
            if (page->IsShown())
                page->ApplyPage(options);
    // The sheet's "Apply" sets everything back instead; accepting is done by OK.
    if (message == WM_COMMAND && LOWORD(wParam) == ID_APPLY_NOW) {
        if (ShowMessageResource(sheet, IDS_RESET_OPTIONS, MB_YESNO | MB_ICONEXCLAMATION) == IDYES) {
            // The defaults go into the controls only. The options stay untouched until OK, so
            // Cancel still discards the reset.
            const COptionValues defaults;
            for (COptionsPage* const page : data.pages)
                if (page->IsShown())
                    page->ShowValues(defaults);
        }
        // Not passed on, or the sheet would carry out its own Apply as well.
        return 0;
    }
    return CallWindowProcW(data.procedure, sheet, message, wParam, lParam);
}

int CALLBACK OnSheet(HWND sheet, UINT message, LPARAM) {
    if (message != PSCB_INITIALIZED)
        return 0;
    t_sheet->procedure = reinterpret_cast<WNDPROC>(SetWindowLongPtrW(sheet, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&SheetProcedure)));
    SetDlgItemTextW(sheet, ID_APPLY_NOW, LoadTextResource(IDS_OPTIONS_DEFAULTS).GetText());
    // A property sheet keeps this button disabled until a page reports a change, so it is enabled
    // by hand.
    EnableWindow(GetDlgItem(sheet, ID_APPLY_NOW), TRUE);
    return 0;
}

// Open documents take over what has changed.
void RefreshDocuments() {
    // Expects the thread to have a state; ShowOptions has already obtained its options through it.
    const CThreadState* const state = GetThreadState();
    for (CDocumentWindowFace* window = state->GetFirstDocumentWindow(); window; window = state->GetNextDocumentWindow(window))
        SendMessageW(window->GetWindowHandle(), FRM_DOC_UPDATE_VIEW_PARTS, 0, 0);
}

}  // namespace

INT_PTR CALLBACK COptionsPage::Procedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        // For a property page, lParam is the page's description, whose own lParam carries the
        // object that ShowOptions stored.
        auto* const self = reinterpret_cast<COptionsPage*>(reinterpret_cast<const PROPSHEETPAGEW*>(lParam)->lParam);
        SetWindowLongPtrW(page, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(self));
        self->m_page = page;
        if (const COptions* const options = GetOptions())
            self->ShowValues(*options);
        return TRUE;
    }
    auto* const self = reinterpret_cast<COptionsPage*>(GetWindowLongPtrW(page, GWLP_USERDATA));
    // Some messages, such as WM_SETFONT, arrive before WM_INITDIALOG has set the link.
    if (!self)
        return 0;
    // A nonzero lParam means a control sent this, and code 0 is a button click, so edits in a text
    // field do not reach OnCommand.
    if (message == WM_COMMAND && lParam && HIWORD(wParam) == 0)
        self->OnCommand(LOWORD(wParam));
    if (message == WM_DRAWITEM)
        return self->OnDrawItem(*reinterpret_cast<const DRAWITEMSTRUCT*>(lParam));
    return 0;
}

void ShowOptions(HWND owner, int start) {
    COptions* const options = GetOptions();
    if (!options || t_sheet)
        return;
    COptionsSheet sheet;
    t_sheet = &sheet;
    std::vector<HPROPSHEETPAGE> handles;
    for (COptionsPage* const page : sheet.pages) {
        PROPSHEETPAGEW entry{};
        entry.dwSize = sizeof entry;
        entry.hInstance = GetResourceLibrary();
        entry.pszTemplate = MAKEINTRESOURCEW(page->GetDialogId());
        entry.pfnDlgProc = COptionsPage::Procedure;
        entry.lParam = reinterpret_cast<LPARAM>(page);
        if (const HPROPSHEETPAGE handle = CreatePropertySheetPageW(&entry))
            handles.push_back(handle);
    }
    PROPSHEETHEADERW header{};
    header.dwSize = sizeof header;
    // Without PSH_PROPSHEETPAGE the sheet reads phpage as an array of handles, which is what the
    // vector holds.
    header.dwFlags = PSH_USECALLBACK;
    header.hwndParent = owner;
    header.hInstance = GetResourceLibrary();
    header.pszCaption = MAKEINTRESOURCEW(IDS_OPTIONS_CAPTION);
    header.nPages = static_cast<UINT>(handles.size());
    header.nStartPage = static_cast<UINT>(start);
    header.phpage = handles.data();
    header.pfnCallback = OnSheet;
    const bool isAccepted = PropertySheetW(&header) == 1;
    // Cleared before the local sheet it points at goes out of scope.
    t_sheet = nullptr;
    if (!isAccepted)
        return;
    options->SaveOptionsToRegistry();
    RefreshDocuments();
}
