/*
 * Runs an MDI child window that holds the view of one document above a strip of tabs for its
 * configurations or pages. WM_CREATE makes both children, and LayoutDocumentTabs divides the
 * client area between them. FinishOpen sets up caption, tabs, animations and tools once the
 * content is there; SelectDocumentTab then switches the shown item. The file record of the holder
 * is the shared state: its current item, name and modified mark decide over tabs, caption and
 * closing.
 */
#include "frame/DocumentWindow.h"

#include "animation/AnimationRegistry.h"
#include "core/AppObject.h"
#include "core/CommandIds.h"
#include "core/EventHub.h"
#include "core/FrameMessages.h"
#include "core/ResourceIds.h"
#include "core/ViewerModule.h"
#include "document/DocumentHolder.h"
#include "document/ShownItem.h"
#include "frame/FileFilters.h"
#include "libs/foundation/ResourceLibrary.h"
#include "libs/support/FilePath.h"
#include "libs/support/Messages.h"
#include "platform/controls/MdiClient.h"
#include "platform/controls/Tab.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/gdi/Images.h"
#include "view/CameraTools.h"
#include "view/DocumentView.h"
#include "view/ViewObject.h"
#include "view/ViewState.h"
#include "view/ViewToolStack.h"

namespace {
constexpr int kTabsId = 0x6F;
constexpr int kOffset = 26, kOffsets = 6;
}

CDocumentWindow::CDocumentWindow(CUpdateUIBase* commandUi, CDocumentHolder* holder)
    : m_commandUi(commandUi), m_holder(holder), m_viewObject(CViewObject::Get(holder)), m_file(holder) {
    m_viewObject->GetViewToolStack().PushToolIfAbsent();
}

CDocumentWindow::~CDocumentWindow() {
    // The reading thread has to be gone first, and the holder is released last because the reader
    // works on it.
    m_file.Stop();
    m_view.reset();
    GetAppSingleton().ReleaseDocumentHolder(m_holder);
}

CModelViewHost* CDocumentWindow::GetViewState() const { return m_viewObject->GetViewState(); }

bool CDocumentWindow::CreateDocumentWindow(HWND client, const CTextString& title) {
    RECT area;
    GetClientRect(client, &area);
    // Beside the ones that are there, so that each title bar can be seen.
    int offset = 0;
    // Each child that exists moves the new window by 26: two give an offset of 52, and six bring
    // it back to 0, as 6 * 26 is 156.
    for (HWND each = ::GetWindow(client, GW_CHILD); each; each = ::GetWindow(each, GW_HWNDNEXT))
        offset = (offset + kOffset) % (kOffset * kOffsets);
    return MakeWindow(L"DocumentWindow", 0, WS_EX_MDICHILD, title, WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_OVERLAPPEDWINDOW,
                      {offset, offset, offset + area.right * 3 / 4, offset + area.bottom * 3 / 4}, client);
}

LRESULT CDocumentWindow::CallDefault(UINT message, WPARAM wParam, LPARAM lParam) {
    return DefMDIChildProcW(m_window, message, wParam, lParam);
}

LRESULT CDocumentWindow::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            m_view = std::make_unique<CDocumentView>(m_commandUi, m_viewObject);
            m_view->Create(m_window, 0);
            m_tabs = CreateWindowExW(0, WC_TABCONTROLW, L"", WS_CHILD | WS_CLIPSIBLINGS | TCS_HOTTRACK | TCS_BOTTOM | TCS_FOCUSNEVER, 0, 0, 0, 0, m_window,
                                     reinterpret_cast<HMENU>(static_cast<uintptr_t>(kTabsId)), nullptr, nullptr);
            return 0;
        case WM_SIZE: {
            // DefMDIChildProcW has to see this message as well, above all for maximizing and
            // restoring.
            const LRESULT result = CallDefault(message, wParam, lParam);
            if (wParam != SIZE_MINIMIZED && m_view)
                LayoutDocumentTabs();
            return result;
        }
        // The view and the tabs cover the client area, so erasing it would only flicker.
        case WM_ERASEBKGND:
            return 1;
        case WM_SETFOCUS:
            CallDefault(message, wParam, lParam);
            SetFocus(m_view->GetWindow());
            return 0;
        case WM_MDIACTIVATE:
            // lParam is the child that becomes active. A window that loses to another document
            // takes neither branch, as the other one gets this message itself.
            if (reinterpret_cast<HWND>(lParam) == m_window) {
                GetAppSingleton().SetActiveDocumentHolder(m_holder);
                m_viewObject->GetViewState()->MakeActive();
                CEventSender().Send(EVT_DOCUMENT_WINDOW_ACTIVATED, reinterpret_cast<intptr_t>(GetViewState()));
            } else if (!lParam) {
                CEventSender().Send(EVT_NO_DOCUMENT_WINDOW_ACTIVE);
            }
            // Runs for gaining and for losing the activation; the argument tells which.
            if (CThreadState* const state = GetThreadState())
                state->UpdateFrameState(reinterpret_cast<HWND>(lParam) == m_window);
            break;
        case FRM_DOC_UPDATE_VIEW_PARTS:
            m_viewObject->GetViewState()->UpdateFromOptions();
            m_viewObject->GetSelection().UpdateLooks();
            return 0;
        case WM_NOTIFY:
            if (reinterpret_cast<const NMHDR*>(lParam)->hwndFrom == m_tabs && reinterpret_cast<const NMHDR*>(lParam)->code == TCN_SELCHANGE) {
                SelectDocumentTab(static_cast<int>(SendMessageW(m_tabs, TCM_GETCURSEL, 0, 0)));
                return 0;
            }
            break;
        case WM_CLOSE:
            if (!MayClose())
                return 0;
            // Sent while the window and its document still exist; the default handling then
            // destroys the window.
            CEventSender().Send(EVT_DOCUMENT_WINDOW_CLOSING, reinterpret_cast<intptr_t>(m_holder));
            break;
        case WM_COMMAND:
            if (LOWORD(wParam) == CMD_FILE_CLOSE || LOWORD(wParam) == CMD_WINDOW_CLOSE) {
                // Posted, so that this command is finished before the window closes, and MayClose
                // is asked as it is for the close button.
                PostMessageW(m_window, WM_CLOSE, 0, 0);
                return 0;
            }
            return SendMessageW(m_view->GetWindow(), message, wParam, lParam);
        case WM_DESTROY:
            if (CThreadState* const state = GetThreadState())
                state->ReleaseViewState(GetViewState());
            break;
        default:
            break;
    }
    return CallDefault(message, wParam, lParam);
}

void CDocumentWindow::UpdateCaption() {
    const CFileRecord* const record = m_holder->GetFileRecord();
    CTextString caption = record->FileNamePart();
    if (record->m_isReadOnly)
        caption = caption + L" " + LoadTextResource(IDS_READ_ONLY_MARK);
    SetWindowTextW(m_window, caption.GetText());
}

void CDocumentWindow::LayoutDocumentTabs() {
    // Asked anew, since the size may have changed again meanwhile.
    RECT client, tab{};
    GetClientRect(m_window, &client);
    // A single tab would offer no choice, so the view takes the whole height then. With a client
    // height of 600 and tabs 20 high, the strip gets 23 and the view 577.
    const bool hasTabs = SendMessageW(m_tabs, TCM_GETITEMCOUNT, 0, 0) > 1;
    SendMessageW(m_tabs, TCM_GETITEMRECT, 0, reinterpret_cast<LPARAM>(&tab));
    const int height = hasTabs ? tab.bottom - tab.top + 3 : 0;
    MoveWindow(m_view->GetWindow(), 0, 0, client.right, client.bottom - height, TRUE);
    MoveWindow(m_tabs, 0, client.bottom - height, client.right, height, TRUE);
    ShowWindow(m_tabs, hasTabs ? SW_SHOWNA : SW_HIDE);
}

void CDocumentWindow::AddDocumentTab() {
    // Builds the strip from nothing, so that calling this again leaves no double tabs.
    SendMessageW(m_tabs, TCM_DELETEALLITEMS, 0, 0);
    const CStoreItem shown = FindShownItem(*m_holder);
    // Has to agree with the store before a tab is chosen: SelectDocumentTab compares against it,
    // and ShowItem takes the page being left from it.
    m_holder->GetFileRecord()->m_currentItem = shown.GetObject();
    int count = 0;
    for (const CStoreItem& item : GetShowableItems(*m_holder)) {
        CTextString label = GetItemLabel(item);
        TCITEMW tab{};
        tab.mask = TCIF_TEXT | TCIF_PARAM;
        tab.pszText = const_cast<wchar_t*>(label.GetText());
        // The object of the item travels with the tab, so SelectDocumentTab needs no second list
        // by index.
        tab.lParam = item.GetObject();
        SendMessageW(m_tabs, TCM_INSERTITEMW, static_cast<WPARAM>(count), reinterpret_cast<LPARAM>(&tab));
        if (item == shown)
            SendMessageW(m_tabs, TCM_SETCURSEL, static_cast<WPARAM>(count), 0);
        ++count;
    }
    LayoutDocumentTabs();
}

int CDocumentWindow::GetTabCount() const { return static_cast<int>(SendMessageW(m_tabs, TCM_GETITEMCOUNT, 0, 0)); }

int CDocumentWindow::GetCurrentTab() const { return static_cast<int>(SendMessageW(m_tabs, TCM_GETCURSEL, 0, 0)); }

CTextString CDocumentWindow::GetTabLabel(int index) const {
    wchar_t text[512] = L"";
    TCITEMW tab{};
    tab.mask = TCIF_TEXT;
    tab.pszText = text;
    tab.cchTextMax = static_cast<int>(std::size(text));
    SendMessageW(m_tabs, TCM_GETITEMW, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&tab));
    return text;
}

bool CDocumentWindow::SelectDocumentTab(int index) {
    TCITEMW tab{};
    tab.mask = TCIF_PARAM;
    // Fails for an index without a tab, before anything is changed.
    if (!SendMessageW(m_tabs, TCM_GETITEMW, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&tab)))
        return false;
    // For a click this changes nothing, but a call from code needs it. The message causes no
    // TCN_SELCHANGE, so it doesn't lead back into this method.
    SendMessageW(m_tabs, TCM_SETCURSEL, static_cast<WPARAM>(index), 0);
    if (tab.lParam == m_holder->GetFileRecord()->m_currentItem)
        return true;
    // Selection and players belong to the item that is being left, so they end before ShowItem
    // hides it; the view is fitted to the new one afterwards.
    m_viewObject->GetSelection().Clear();
    m_viewObject->GetViewState()->StopAnimationPlayers();
    ShowItem(m_holder, CStoreItem(static_cast<int>(tab.lParam)));
    m_viewObject->GetViewState()->FitView(false);
    return true;
}

void CDocumentWindow::FinishOpen() {
    UpdateCaption();
    AddDocumentTab();
    CAnimationRegistry::Get(m_holder)->BuildRegistry();  // somebody may have asked while the file was read
    CAnimationRegistry::Get(m_holder)->ShowToggles();
    CViewState* const view = m_viewObject->GetViewState();
    // Documents of pages get no rotate tool and stay with the tools that are on the stack.
    if (m_holder->GetFileRecord()->GetKind() != DOC_KIND_PAGES)
        m_viewObject->GetViewToolStack().PushTool(std::make_unique<CRotateTool>(m_viewObject));
    view->FitView(false);
    view->ReleaseDrawingLock();
    m_view->UpdateCommandState();
    CEventSender().Send(EVT_LOAD_ENDED, reinterpret_cast<intptr_t>(GetViewState()));
    // Comes last, when caption, tabs, registry and tools are in place for whoever listens.
    CEventSender().Send(EVT_DOCUMENT_READY);
}

bool CDocumentWindow::MayClose() {
    const CFileRecord* const record = m_holder->GetFileRecord();
    if (!record->m_isModified)
        return true;
    const int answer = ShowMessageResource(GetAncestor(m_window, GA_ROOT), IDS_SAVE_CHANGES, MB_YESNOCANCEL | MB_ICONQUESTION, record->FileNamePart());
    // Cancel gives false, and so does Yes when the save fails or its file dialog is cancelled; the
    // window then stays open.
    return answer == IDNO || (answer == IDYES && Save());
}

bool CDocumentWindow::SaveTo(const CTextString& path) {
    m_viewObject->GetViewState()->StopAnimationPlayers();  // what an animation has moved is not saved
    const HCURSOR before = SetCursor(LoadCursorW(nullptr, IDC_WAIT));
    const bool done = m_file.Save(path);
    SetCursor(before);
    if (!done)
        ShowMessageText(GetAncestor(m_window, GA_ROOT), m_file.GetFault(), MB_OK | MB_ICONERROR);
    // A successful save may have given the record a new name.
    UpdateCaption();
    return done;
}

bool CDocumentWindow::Save() {
    const CTextString name = m_holder->GetFileRecord()->GetFileName();
    const CFileExtension* const extension = FindFileExtension(CFilePath(name).GetExtension());
    // A model of another program becomes a document of ours, beside it.
    return extension && (extension->use & CFileExtension::Container) ? SaveTo(name) : SaveAs();
}

bool CDocumentWindow::SaveAs() {
    const CFileRecord* const record = m_holder->GetFileRecord();
    const CTextString extension = GetDefaultExtension(record->GetKind());
    // The filter holds null characters between its parts, which a std::wstring can carry. Like
    // extension and folder it has to live until the dialog returns, as data keeps only pointers.
    const std::wstring filter = MakeSaveFilter(record->GetKind());
    std::wstring path = CFilePath(record->GetFileName()).GetTitle().GetString() + L"." + extension.GetString();
    // The dialog writes its answer over the suggestion, so the string is padded with nulls to the
    // 4096 characters that nMaxFile announces. c_str() below is then read up to the first null.
    path.resize(4096);
    const CTextString folder = CFilePath(record->GetFileName()).GetFolder();
    OPENFILENAMEW data{};
    data.lStructSize = sizeof data;
    data.hwndOwner = GetAncestor(m_window, GA_ROOT);
    data.lpstrFilter = filter.c_str();
    data.lpstrFile = path.data();
    data.nMaxFile = static_cast<DWORD>(path.size());
    data.lpstrInitialDir = folder.GetText();
    data.lpstrDefExt = extension.GetText();
    data.Flags = OFN_EXPLORER | OFN_OVERWRITEPROMPT | OFN_PATHMUSTEXIST | OFN_HIDEREADONLY;
    // A cancelled dialog gives false, and nothing is written.
    return GetSaveFileNameW(&data) && SaveTo(path.c_str());
}
