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
#include "view/DocumentView.h"
#include "view/ViewObject.h"

bool CMainFrame::OnRequest(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) {
    CDocumentWindow* const document = GetActiveDocument();
    const bool isIdle = document && !document->GetDocument()->GetFileRecord()->m_isBusy;
    *result = 0;
    switch (message) {
        case FRM_OPEN_DOCUMENT: {
            const std::unique_ptr<CDocumentOpenRequest> request(reinterpret_cast<CDocumentOpenRequest*>(wParam));
            if (request)
                OpenDocument(request->m_path);
            return true;
        }
        case FRM_SAVE_ACTIVE_AS: {
            const std::unique_ptr<CDocumentOpenRequest> request(reinterpret_cast<CDocumentOpenRequest*>(lParam));
            if (request && isIdle && document->SaveTo(request->m_path))
                m_recentFiles.AddRecentFile(request->m_path);
            return true;
        }
        case FRM_CLOSE_ACTIVE_DOCUMENT:
            *result = !document || !document->MayClose();
            if (!*result)
                SendMessageW(m_client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(document->GetWindow()), 0);
            return true;
        case FRM_QUERY_DOCUMENT_STATE:
            *reinterpret_cast<int32_t*>(lParam) = !document ? 0 : isIdle ? 2 : 1;
            return true;
        case FRM_SET_STATE_FLAGS:
            m_stateFlags = static_cast<DWORD>(lParam);
            return true;
        case FRM_SET_BUTTON_LABELS:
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
            const std::unique_ptr<CPickInfo> info(reinterpret_cast<CPickInfo*>(lParam));
            if (!info || !m_notifier)
                return true;
            if (message == FRM_NOTIFY_ITEM_CLICKED)
                m_notifier->OnItemClicked(info->text, info->x, info->y);
            else if (info->text != m_lastHover)
                m_notifier->OnItemHover(m_lastHover = info->text, info->x, info->y);
            return true;
        }
        default:
            return false;
    }
}
