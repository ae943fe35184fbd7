// What hosts and other threads ask the frame. Answers 0 when it was done, 1 when it cannot be done now.
#include <memory>

#include "core/CommandIds.h"
#include "core/FrameMessages.h"
#include "core/HostNotifier.h"
#include "core/OpenRequest.h"
#include "document/DocumentHolder.h"
#include "frame/DocumentWindow.h"
#include "frame/MainFrame.h"
#include "platform/controls/MdiClient.h"
#include "platform/ole/Automation.h"
#include "view/DocumentView.h"
#include "view/ViewObject.h"

namespace {

// Page documents have pages, all others have tabs.
bool HasTabs(const CDocumentWindow* document, bool ofPages) {
    // A missing document, a record that is busy and a document of the other kind all give false
    // here, so a tab request sent to a page document is answered with 1.
    const CFileRecord* const record = document ? document->GetDocument()->GetFileRecord() : nullptr;
    return record && !record->m_isBusy && (record->GetKind() == DOC_KIND_PAGES) == ofPages;
}

}  // namespace

// Returns true when the message is known here, whether or not the request could be met; that part
// of the answer is in result. Several messages carry raw pointers in wParam or lParam, so the
// sender must be in the same process.
bool CMainFrame::OnRequest(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) {
    CDocumentWindow* const document = GetActiveDocument();
    // False as well when there is no active document, so the cases below need no second null test
    // beside it.
    const bool isIdle = document && !document->GetDocument()->GetFileRecord()->m_isBusy;
    *result = 0;
    switch (message) {
        case FRM_OPEN_DOCUMENT: {
            // The request object belongs to this case from here on and is freed even when nothing
            // is opened.
            const std::unique_ptr<CDocumentOpenRequest> request(reinterpret_cast<CDocumentOpenRequest*>(wParam));
            if (request)
                OpenDocument(request->m_path);
            return true;
        }
        case FRM_SAVE_ACTIVE_AS: {
            // Here the request comes in lParam, not in wParam as above. Its path joins the recent
            // files once SaveTo has succeeded.
            const std::unique_ptr<CDocumentOpenRequest> request(reinterpret_cast<CDocumentOpenRequest*>(lParam));
            if (request && isIdle && document->SaveTo(request->m_path))
                m_recentFiles.AddRecentFile(request->m_path);
            return true;
        }
        case FRM_CLOSE_ACTIVE_DOCUMENT:
            *result = !document || !document->MayClose();
            // A zero result means that a document exists and agreed to close, so the pointer can
            // be used here.
            if (!*result)
                SendMessageW(m_client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(document->GetWindow()), 0);
            return true;
        // The state goes out through lParam: 0 without a document, 1 while its record is busy, 2
        // when it is idle.
        case FRM_QUERY_DOCUMENT_STATE:
            *reinterpret_cast<int32_t*>(lParam) = !document ? 0 : isIdle ? 2 : 1;
            return true;
        // Both answer with the number of tabs; the message decides which kind of document is
        // accepted. On failure the number written is 0.
        case FRM_GET_CURRENT_TAB:
        case FRM_GET_PAGE_COUNT:
            *result = !HasTabs(document, message == FRM_GET_PAGE_COUNT);
            *reinterpret_cast<int32_t*>(lParam) = *result ? 0 : document->GetTabCount();
            return true;
        // An index at or past the count fails, and lParam then gets an empty string.
        case FRM_GET_TAB_LABEL:
        case FRM_GET_PAGE_LABEL:
            *result = !HasTabs(document, message == FRM_GET_PAGE_LABEL) || static_cast<int>(wParam) >= document->GetTabCount();
            *reinterpret_cast<BSTR*>(lParam) = ToBstr(*result ? std::wstring() : document->GetTabLabel(static_cast<int>(wParam)).GetString());
            return true;
        case FRM_SHOW_PAGE:
        case FRM_SHOW_PAGE_KIND1:
            *result = !HasTabs(document, message == FRM_SHOW_PAGE_KIND1) || !document->SelectDocumentTab(static_cast<int>(wParam));
            return true;
        // Failure writes -1, since 0 is a valid index.
        case FRM_GET_PAGE_INDEX:
            *result = !HasTabs(document, true);
            *reinterpret_cast<int32_t*>(lParam) = *result ? -1 : document->GetCurrentTab();
            return true;
        case FRM_TOGGLE_SIDE_PANE:
        case FRM_SHOW_SIDE_PANE:
        case FRM_HIDE_SIDE_PANE:
            // Toggle flips the state; otherwise the comparison gives true for hide and false for
            // show.
            m_isSideFolded = message == FRM_TOGGLE_SIDE_PANE ? !m_isSideFolded : message == FRM_HIDE_SIDE_PANE;
            UpdateFrameLayout();
            return true;
        case FRM_GET_SET_OPTION:
            *result = GetSetOption(static_cast<int>(wParam), lParam);
            return true;
        case FRM_SET_STATE_FLAGS:
            m_stateFlags = static_cast<DWORD>(lParam);
            return true;
        case FRM_SET_BUTTON_LABELS:
            // Runs the command only when the flag differs from the wanted state, so asking for the
            // present state changes nothing.
            if (m_options->m_flag20 != (wParam != 0))
                OnCommand(CMD_BUTTON_LABELS);
            return true;
        case FRM_CLEAR_SELECTION:
            *result = !document;
            if (document)
                document->GetView()->GetViewObject()->GetSelection().Clear();
            return true;
        case FRM_NOTIFY_ITEM_CLICKED:
        case FRM_NOTIFY_ITEM_HOVER: {
            // Owned from here, so it is freed on the early return too.
            const std::unique_ptr<CPickInfo> info(reinterpret_cast<CPickInfo*>(lParam));
            if (!info || !m_notifier)
                return true;
            // Clicks are passed on each time, hovers only when the text differs from the last one,
            // which is stored in the same call.
            if (message == FRM_NOTIFY_ITEM_CLICKED)
                m_notifier->OnItemClicked(info->text, info->x, info->y);
            else if (info->text != m_lastHover)
                m_notifier->OnItemHover(m_lastHover = info->text, info->x, info->y);
            return true;
        }
        // False lets OnMessage hand the message to the default procedure.
        default:
            return false;
    }
}
