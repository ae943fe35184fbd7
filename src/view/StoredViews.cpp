/*
 * Reads the stored cameras anew for every step and moves the view to one of them. Play starts a
 * window timer, and OnTimer steps on until the last camera has had its time.
 */
#include "view/StoredViews.h"

#include "platform/user/User.h"
#include "view/ViewObject.h"
#include "view/ViewState.h"

namespace {
constexpr UINT kTimeOfEach = 2000;  // milliseconds, with the flight to it
}

std::vector<CViewCamera> CStoredViews::Read() const {
    std::vector<CViewCamera> cameras;
    const CStoreItem& main = m_view->GetDocumentHolder()->GetMainItem();
    if (!main.HasChild(CHILD_STORED_VIEWS))
        return cameras;
    const CStoreItem list = main.GetChild(CHILD_STORED_VIEWS);
    // Children are numbered from 0, and the first gap ends the list. Entries without a camera are
    // left out, so m_current counts cameras, not children.
    for (int i = 0; list.HasChild(CIntText(i)); ++i) {
        CCameraAccess access;
        list.GetChild(CIntText(i)).GetCameraAccess(&access);
        if (CViewCamera camera; access.GetCamera(&camera))
            cameras.push_back(camera);
    }
    return cameras;
}

void CStoredViews::Step(int direction) {
    const std::vector<CViewCamera> cameras = Read();
    if (cameras.empty())
        return;
    const int count = static_cast<int>(cameras.size());
    // Adding count keeps the remainder from going negative: with 3 views, one step back from 0
    // gives (0 - 1 + 3) % 3 = 2. Before the first step, going back starts at the last view.
    m_current = m_current < 0 ? (direction > 0 ? 0 : count - 1) : (m_current + direction + count) % count;
    m_view->GetViewState()->MoveTo(cameras[static_cast<size_t>(m_current)]);
}

void CStoredViews::Play() {
    Stop();
    // Makes Step(1) begin at the first view.
    m_current = -1;
    m_isPlaying = !IsEmpty();
    Step(1);
    if (m_isPlaying)
        SetTimer(m_view->GetViewState()->GetWindow(), kTimer, kTimeOfEach, nullptr);
}

void CStoredViews::Stop() {
    if (m_isPlaying)
        KillTimer(m_view->GetViewState()->GetWindow(), kTimer);
    m_isPlaying = false;
}

void CStoredViews::OnTimer() {
    // Tested here because Step would go round to the first view again.
    if (m_current + 1 < static_cast<int>(Read().size()))
        Step(1);
    else
        Stop();
}
