// The frame's documents: how they come, and which is the active one.
#include <algorithm>

#include "core/AppObject.h"
#include "core/CommandIds.h"
#include "core/FrameMessages.h"
#include "core/Makers.h"
#include "core/ResourceIds.h"
#include "document/DocumentHolder.h"
#include "frame/DocumentWindow.h"
#include "frame/FileFilters.h"
#include "frame/MainFrame.h"
#include "libs/foundation/ResourceLibrary.h"
#include "libs/support/FilePath.h"
#include "libs/support/Messages.h"
#include "platform/controls/MdiClient.h"
#include "platform/controls/Progress.h"
#include "platform/controls/Tab.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/dialogs/FolderContents.h"
#include "platform/kernel/Files.h"
#include "platform/user/DroppedFiles.h"
#include "view/DocumentView.h"

namespace {

// Turns the loader's fraction into a bar position: 0.25 becomes 25.
constexpr int kProgressSteps = 100;

// Makes a path absolute, after taking off a pair of quotes around it. If Windows can't resolve it,
// the path comes back as it was, without the quotes.
CTextString GetFullPath(CTextString path) {
    if (path.GetLength() > 1 && path.GetAt(0) == L'"' && path.GetAt(path.GetLength() - 1) == L'"')
        path = path.Mid(1, path.GetLength() - 2);
    const DWORD size = GetFullPathNameW(path.GetText(), 0, nullptr, nullptr);
    std::wstring full(size, L'\0');
    // The first call counts the closing zero and the second does not, so this resize also cuts the
    // spare character off.
    full.resize(GetFullPathNameW(path.GetText(), size, full.data(), nullptr));
    return full.empty() ? path : CTextString(full);
}

// What the menus and bars offer, but this program does not do yet.
constexpr UINT kNotOffered[] = {
    CMD_FILE_OPEN_WITH_OPTIONS, CMD_OPEN_IN_VIEW, CMD_NEW_WINDOW_FOR_DOCUMENT, CMD_DOCUMENT_PASSWORD, CMD_SEND_DOCUMENT, CMD_FILE_PRINT,
    CMD_FILE_PRINT_SETUP, CMD_BOX_ITEM, CMD_PLACE_SELECTED_VIEW, CMD_MANIPULATOR, CMD_OPEN_LINK, CMD_MEASURE_REPORT, CMD_SHOW_VIEW_LIST, CMD_VIEW_MODE, CMD_VIEW_MODE_DETAIL, CMD_DOCUMENT_VIEW_SWITCH,
    CMD_TOGGLE_SETTINGS_PANEL, CMD_TOGGLE_DOCUMENT_TOOLBAR, CMD_LAYOUT_MODE_1, CMD_LAYOUT_MODE_2, CMD_STANDARD_VIEW_8, CMD_SHOW_REFERENCE_A,
    CMD_SHOW_REFERENCE_B, CMD_CHECK_FOR_UPDATES};
// These follow whether a document is active; UpdateCommandStates then narrows the two for saving
// further.
constexpr UINT kOfDocuments[] = {
    CMD_FILE_SAVE, CMD_FILE_SAVE_AS, CMD_WINDOW_CLOSE, CMD_WINDOW_CLOSE_ALL, CMD_WINDOW_NEXT, CMD_WINDOW_PREVIOUS, CMD_WINDOW_CASCADE,
    CMD_WINDOW_TILE_HORZ, CMD_WINDOW_ARRANGE};
// UpdateCommandStates only switches these off, when there is no document. With one, it leaves
// their state as it finds it.
constexpr UINT kOfViews[] = {CMD_TOUR_PLAY, CMD_TOUR_STOP, CMD_TOUR_FORWARD, CMD_TOUR_BACKWARD};

}  // namespace

// Handles that belong to no document give nullptr, so callers may pass whatever window the MDI
// client reports.
CDocumentWindow* CMainFrame::FindDocument(HWND window) const {
    const auto found = std::find_if(m_documents.begin(), m_documents.end(), [&](const CDocumentWindow* each) { return each->GetWindow() == window; });
    return found == m_documents.end() ? nullptr : *found;
}

CDocumentWindow* CMainFrame::GetActiveDocument() const {
    // The client is missing while the frame is still being built, hence the check.
    return m_client ? FindDocument(reinterpret_cast<HWND>(SendMessageW(m_client, WM_MDIGETACTIVE, 0, 0))) : nullptr;
}

CDocumentWindowFace* CMainFrame::GetActiveDocumentWindow() const { return GetActiveDocument(); }

CModelViewHost* CMainFrame::GetActiveViewState() const {
    const CDocumentWindow* const document = GetActiveDocument();
    return document ? document->GetViewState() : nullptr;
}

// The walk with GetNextDocumentWindow follows the stacking order from the top, not the order of
// m_documents, so activating a window in the middle of a walk changes what comes next.
CDocumentWindowFace* CMainFrame::GetFirstDocumentWindow() const { return FindDocument(::GetWindow(m_client, GW_CHILD)); }

CDocumentWindowFace* CMainFrame::GetNextDocumentWindow(CDocumentWindowFace* window) const {
    return FindDocument(::GetWindow(window->GetWindowHandle(), GW_HWNDNEXT));
}

void CMainFrame::ReleaseViewState(CModelViewHost* viewState) {
    // Only the pointer leaves the list. The document is not deleted here, because it deletes
    // itself when its window is gone; left in the list, it would be used by UpdateTabs after its
    // end.
    std::erase_if(m_documents, [&](const CDocumentWindow* each) { return each->GetViewState() == viewState; });
    UpdateTabs();
}

void CMainFrame::UpdateFrameState(bool) {
    const bool hasDocument = GetActiveDocument() != nullptr;
    // The menu and bars are switched before the view and the frame set command states, so that
    // those states reach what is now shown.
    SwitchMenu(hasDocument);
    m_bars.ShowBars();
    UpdateTabs();
    if (const CDocumentWindow* const document = GetActiveDocument())
        document->GetView()->UpdateCommandState();
    UpdateCommandStates();
}

// Brings the tab control in line with m_documents, where a tab's index equals the document's
// index. Existing tabs are rewritten, missing ones inserted and surplus ones deleted: with 3 tabs
// and 2 documents, tabs 0 and 1 get new titles and tab 2 goes.
void CMainFrame::UpdateTabs() {
    const auto count = static_cast<size_t>(SendMessageW(m_tabs, TCM_GETITEMCOUNT, 0, 0));
    const CDocumentWindow* const active = GetActiveDocument();
    for (size_t i = 0; i < m_documents.size(); ++i) {
        wchar_t title[256];
        GetWindowTextW(m_documents[i]->GetWindow(), title, 256);
        TCITEMW item{};
        item.mask = TCIF_TEXT;
        item.pszText = title;
        SendMessageW(m_tabs, i < count ? TCM_SETITEMW : TCM_INSERTITEMW, i, reinterpret_cast<LPARAM>(&item));
        if (m_documents[i] == active)
            SendMessageW(m_tabs, TCM_SETCURSEL, i, 0);
    }
    // From the end backwards, so that the indices still to be deleted don't shift.
    for (size_t i = count; i > m_documents.size(); --i)
        SendMessageW(m_tabs, TCM_DELETEITEM, i - 1, 0);
    UpdateTitle();
    // The last document has just gone, so the frame is laid out again without tabs. The opposite
    // case is handled in OpenDocument.
    if (count > 0 && m_documents.empty())
        UpdateFrameLayout();
}

// Lists of windows, as that of the desktop, show what is open.
void CMainFrame::UpdateTitle() const {
    const CDocumentWindow* const active = GetActiveDocument();
    CTextString title = LoadTextResource(IDR_FRAME);
    if (active) {
        wchar_t name[256];
        GetWindowTextW(active->GetWindow(), name, 256);
        title = name + (L" - " + title);
    }
    wchar_t shown[512];
    GetWindowTextW(m_window, shown, 512);
    // An embedded frame leaves its window text alone. Comparing first spares a repaint of the
    // caption when nothing has changed.
    if (!m_isEmbedded && title != shown)
        SetWindowTextW(m_window, title.GetText());
}

// --- Opening ---

bool CMainFrame::OpenDocument(const CTextString& name) {
    // The full form comes first, because the search for an open document and the recent files both
    // work with this text.
    const CTextString path = GetFullPath(name);
    // A result other than 0 is the resource id of the message to show.
    if (const UINT fault = CDocumentFile::CheckPath(path)) {
        ShowMessageResource(m_window, fault, MB_OK | MB_ICONERROR, ToShownPath(path.GetString()));
        m_recentFiles.RemoveRecentFile(path);
        return false;
    }
    for (const CDocumentWindow* const each : m_documents) {
        const CFileRecord* const record = each->GetDocument()->GetFileRecord();
        if (record->GetFileName() != path)
            continue;
        if (ShowMessageResource(m_window, IDS_ALREADY_OPEN, MB_YESNO | MB_ICONQUESTION, record->FileNamePart()) == IDYES)
            SendMessageW(m_client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(each->GetWindow()), 0);
        // True even if the answer was no: the document is open, so nothing has failed.
        return true;
    }
    SetStatusText(LoadTextResource(IDS_OPENING) + ToShownPath(path.GetString()).c_str());
    BOOL isMaximised = FALSE;
    // Asked before the new window exists, since that window would otherwise become the active one.
    // The first document is shown maximised, and later ones take over the state of the one active
    // until now.
    const bool isFirst = !SendMessageW(m_client, WM_MDIGETACTIVE, 0, reinterpret_cast<LPARAM>(&isMaximised));
    auto* const document = new CDocumentWindow(&m_updateUI, GetAppSingleton().CreateDocumentHolder());
    // The name must be set before the window is created, because the window's title is taken from
    // it.
    document->GetDocument()->GetFileRecord()->SetFileName(path);
    m_documents.push_back(document);
    UpdateFrameLayout();  // makes room for the tabs, before the document takes what there is
    if (!document->CreateDocumentWindow(m_client, document->GetDocument()->GetFileRecord()->FileNamePart())) {
        // Without a window nothing would delete the document, so it is done by hand. It was pushed
        // last, so pop_back removes the right entry.
        m_documents.pop_back();
        delete document;
        return false;
    }
    ShowWindow(document->GetWindow(), isFirst || isMaximised ? SW_SHOWMAXIMIZED : SW_SHOWNORMAL);
    UpdateTabs();
    SendMessageW(m_progressBar, PBM_SETPOS, 0, 0);
    ShowWindow(m_progressBar, SW_SHOWNA);
    // The load reports back through FRM_LOAD_STEP with the window's handle. The true below
    // therefore means that loading has begun, not that it has succeeded; OnLoadStep deals with the
    // outcome.
    document->GetFile().Start(path, m_window, FRM_LOAD_STEP, reinterpret_cast<WPARAM>(document->GetWindow()));
    UpdateCommandStates();
    return true;
}

void CMainFrame::OnLoadStep(HWND window) {
    // The document is looked up by handle, because its window may have been closed while the
    // message was waiting. Messages that arrive after the load has ended are dropped as well.
    CDocumentWindow* const document = FindDocument(window);
    if (!document || !document->GetFile().IsRunning())
        return;
    // A copy, because on failure the document is gone before the path is used.
    const CTextString path = document->GetDocument()->GetFileRecord()->GetFileName();
    const CDocumentFile::EStep step = document->GetFile().TakeStep();
    SendMessageW(m_progressBar, PBM_SETPOS, static_cast<WPARAM>(document->GetFile().GetProgress() * kProgressSteps), 0);
    if (step == CDocumentFile::EStep::Running)
        return;
    ShowWindow(m_progressBar, SW_HIDE);
    SetStatusText(LoadTextResource(IDS_READY));
    if (step == CDocumentFile::EStep::Done) {
        // The picture is finished before the file enters the recent list, so only files that
        // loaded get there from here.
        document->FinishOpen();
        m_recentFiles.AddRecentFile(path);
        UpdateTabs();
        UpdateCommandStates();
        return;
    }
    // The text is fetched before WM_MDIDESTROY, which ends the window and with it the document and
    // its file.
    const CTextString fault = document->GetFile().GetFault();
    SendMessageW(m_client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(window), 0);
    m_recentFiles.RemoveRecentFile(path);
    ShowMessageText(m_window, LoadTextResource(IDS_FILE_DAMAGED) + L"\n\n" + fault, MB_OK | MB_ICONERROR);
}

void CMainFrame::ShowOpenDialog() {
    const std::wstring filter = MakeOpenFilter();
    // All zeros, because the dialog reads this buffer as the name to start with. It must be large
    // enough for the result, which ends at the first zero.
    std::wstring path(4096, L'\0');
    OPENFILENAMEW data{};
    data.lStructSize = sizeof data;
    data.hwndOwner = m_window;
    data.lpstrFilter = filter.c_str();
    data.lpstrFile = path.data();
    data.nMaxFile = static_cast<DWORD>(path.size());
    // The dialog starts in the folder of the first recent file. The text is held in a variable
    // because the dialog only gets a pointer to it.
    const CTextString folder = CFilePath(m_recentFiles.GetRecentFile(CMD_FILE_MRU_FIRST)).GetFolder();
    data.lpstrInitialDir = folder.GetText();
    data.Flags = OFN_EXPLORER | OFN_FILEMUSTEXIST | OFN_PATHMUSTEXIST | OFN_HIDEREADONLY;
    if (GetOpenFileNameW(&data))
        OpenDocument(path.c_str());
}

void CMainFrame::OnDropFiles(HDROP drop) {
    const UINT count = DragQueryFileW(drop, 0xFFFFFFFF, nullptr, 0);
    std::vector<CTextString> paths;
    for (UINT i = 0; i < count; ++i) {
        // The length comes without the closing zero, so one character is added for it.
        std::wstring path(DragQueryFileW(drop, i, nullptr, 0) + 1, L'\0');
        DragQueryFileW(drop, i, path.data(), static_cast<UINT>(path.size()));
        paths.emplace_back(path.c_str());
    }
    // The names are copied and the drop is released first, since OpenDocument can stop at a
    // message box.
    DragFinish(drop);
    for (const CTextString& path : paths)
        OpenDocument(path);
}

// --- Commands ---

bool CMainFrame::OnCommand(UINT command) {
    if (command >= CMD_FILE_MRU_FIRST && command <= CMD_FILE_MRU_LAST) {
        // An empty place in the recent list does nothing but still counts as handled.
        if (const CTextString path = m_recentFiles.GetRecentFile(command); !path.IsEmpty())
            OpenDocument(path);
        return true;
    }
    CDocumentWindow* const document = GetActiveDocument();
    const auto active = reinterpret_cast<WPARAM>(document ? document->GetWindow() : nullptr);
    switch (command) {
        case CMD_FILE_OPEN:
            ShowOpenDialog();
            return true;
        case CMD_FILE_SAVE:
        case CMD_FILE_SAVE_AS:
            // After saving under a new name, the recent files and the tab titles have to follow. A
            // save that failed or was given up changes neither.
            if (document && (command == CMD_FILE_SAVE ? document->Save() : document->SaveAs())) {
                m_recentFiles.AddRecentFile(document->GetDocument()->GetFileRecord()->GetFileName());
                UpdateTabs();
            }
            return true;
        case CMD_APP_EXIT:
            // Posted, so that this command is finished before the frame starts to close.
            PostMessageW(m_window, WM_CLOSE, 0, 0);
            return true;
        case CMD_APP_ABOUT:
            if (GetMakers().showAbout)
                GetMakers().showAbout(m_window);
            return true;
        case CMD_OPTIONS:
            if (GetMakers().showOptions)
                GetMakers().showOptions(m_window, 0);
            return true;
        case CMD_BUTTON_LABELS:
            m_options->m_flag20 = !m_options->m_flag20;
            // The new buttons all start enabled and may differ in height, so command states and
            // layout must both be done again afterwards.
            m_bars.BuildToolbars(m_options->m_flag20);
            UpdateCommandStates();
            UpdateFrameLayout();
            return true;
        case CMD_VIEW_STATUS_BAR: {
            const bool isShown = IsWindowVisible(m_status);
            ShowWindow(m_status, isShown ? SW_HIDE : SW_SHOWNA);
            m_updateUI.UISetCheck(CMD_VIEW_STATUS_BAR, !isShown);
            UpdateFrameLayout();
            return true;
        }
        case CMD_WINDOW_NEXT:
        case CMD_WINDOW_PREVIOUS:
            // A last parameter other than 0 goes to the previous window.
            SendMessageW(m_client, WM_MDINEXT, active, command == CMD_WINDOW_PREVIOUS);
            return true;
        case CMD_WINDOW_CASCADE:
            SendMessageW(m_client, WM_MDICASCADE, 0, 0);
            return true;
        case CMD_WINDOW_TILE_HORZ:
            SendMessageW(m_client, WM_MDITILE, MDITILE_VERTICAL, 0);
            return true;
        case CMD_WINDOW_ARRANGE:
            SendMessageW(m_client, WM_MDIICONARRANGE, 0, 0);
            return true;
        case CMD_WINDOW_CLOSE_ALL: {
            // Handles are collected first, because closing a window changes m_documents. The loop
            // goes on with the others even if one document stays open.
            std::vector<HWND> windows;
            for (const CDocumentWindow* const each : m_documents)
                windows.push_back(each->GetWindow());
            for (const HWND window : windows)
                SendMessageW(window, WM_CLOSE, 0, 0);
            return true;
        }
        default:
            // Commands that are not offered count as handled, though nothing happens; unknown ones
            // answer false.
            return std::find(std::begin(kNotOffered), std::end(kNotOffered), command) != std::end(kNotOffered);
    }
}

void CMainFrame::UpdateCommandStates() {
    const CDocumentWindow* const document = GetActiveDocument();
    // False without a document and while its file is busy, so saving can't meet a half-loaded
    // document.
    const bool isIdle = document && !document->GetDocument()->GetFileRecord()->m_isBusy;
    for (const UINT command : kNotOffered)
        m_updateUI.UIEnable(command, false);
    for (const UINT command : kOfDocuments)
        m_updateUI.UIEnable(command, document != nullptr);
    for (const UINT command : kOfViews)
        if (!document)
            m_updateUI.UIEnable(command, false);
    // Has to come after the loop over kOfDocuments, which has just enabled saving for any active
    // document: while it is busy, true there becomes false here.
    m_updateUI.UIEnable(CMD_FILE_SAVE, isIdle && !IsSaveLocked());
    m_updateUI.UIEnable(CMD_FILE_SAVE_AS, isIdle && !IsSaveLocked());
    m_updateUI.UIEnable(CMD_FILE_OPEN, !IsSingleDocumentMode());
    m_updateUI.UIEnable(CMD_APP_EXIT, !IsSingleDocumentMode());
    m_updateUI.UISetCheck(CMD_BUTTON_LABELS, m_options->m_flag20);
    m_isStale = false;
}

void CMainFrame::OnIdle() {
    // Several changes marked by m_isStale are answered with one update, which also clears the
    // mark.
    if (m_isStale)
        UpdateCommandStates();
}
