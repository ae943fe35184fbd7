/*
 * Turns hits in the picture into part ids and passes them to the selection of the view. Hover and
 * click look at the first hit under the pointer; a drag stretches a rubber rectangle from m_start
 * and picks by area when it ends. BeginDrag has to run before Drag and EndDrag, as it sets that
 * corner. For documents of the model view kind, hovers and clicks on a part are also posted to the
 * window of the thread's state. An id of -1 stands for no part throughout.
 */
#include "view/PickBehaviour.h"

#include <algorithm>

#include "core/FrameMessages.h"
#include "core/ThreadState.h"
#include "core/ViewerModule.h"
#include "document/ShownItem.h"
#include "platform/user/User.h"
#include "view/ViewObject.h"
#include "view/ViewState.h"

namespace {

// The placed item nearest to what was hit.
int GetPart(const CPickHit& hit) {
    for (const int id : hit.path)
        if (const CSceneObject* const object = scene::Find(id); object && scene::GetKind(object->name) == KIND_PART)
            return id;
    return -1;
}

// "Title/Assembly/Part", as a person reads it.
CTextString GetItemTitle(const CDocumentHolder& holder, int part) {
    // Built from the inside out: every owner that is a part or configuration is put in front of
    // what is there, other kinds are passed over, and the file title comes last.
    CTextString title;
    for (CStoreItem item(part); item.IsValid() && scene::GetKind(item.GetName()) != KIND_DOCUMENT; item = item.GetOwner())
        if (const CTextString kind = scene::GetKind(item.GetName()); kind == KIND_PART || kind == KIND_CONFIGURATION)
            title = CTextString(SEP_PATH) + GetItemLabel(item) + title;
    return const_cast<CDocumentHolder&>(holder).GetFileRecord()->FileTitle() + title;
}

void TellHost(UINT message, CDocumentHolder* holder, int part, POINT pixel) {
    const CThreadState* const state = GetThreadState();
    if (!state || holder->GetFileRecord()->GetKind() != DOC_KIND_MODEL_VIEW)
        return;
    auto info = std::make_unique<CPickInfo>();
    info->host = holder->GetViewState();
    info->text = part == -1 ? CTextString() : GetItemTitle(*holder, part);
    info->x = pixel.x;
    info->y = pixel.y;
    // The message is handled after this function has returned, so the info lives on the heap. Once
    // posted it belongs to the receiver; if posting fails, the unique_ptr still frees it.
    if (PostMessageW(state->GetWindowHandle(), message, 0, reinterpret_cast<LPARAM>(info.get())))
        info.release();
}

}  // namespace

int CPickBehaviour::FindPart(const CInteractionEvent& event) const {
    const std::vector<CPickHit> hits = m_view->GetViewState()->GetHits(event.m_pixel, 3);
    // If the first hit belongs to no part the answer is -1, even when a later hit has one.
    return hits.empty() ? -1 : GetPart(hits.front());
}

bool CPickBehaviour::OnHover(const CInteractionEvent& event, bool handled) {
    // A move used by an earlier listener counts as over nothing: the highlight goes and the host
    // gets an empty text.
    const int part = handled ? -1 : FindPart(event);
    m_view->GetSelection().SetHover(part);
    TellHost(FRM_NOTIFY_ITEM_HOVER, m_view->GetDocumentHolder(), part, event.m_pixel);
    return part != -1;
}

void CPickBehaviour::OnLeave(const CInteractionEvent&) {
    m_view->GetSelection().SetHover(-1);
}

bool CPickBehaviour::OnClick(const CInteractionEvent& event) {
    const int part = FindPart(event);
    CSelection& selection = m_view->GetSelection();
    if (event.m_kind == INPUT_RIGHT_UP) {
        // The menu that opens is about what was clicked.
        if (part != -1 && !selection.Contains(part))
            selection.Set({part});
        return false;
    }
    // With Ctrl, a click beside all parts changes nothing; without it, such a click empties the
    // selection.
    if (event.m_flags & FLAG_CTRL) {
        if (part != -1)
            selection.Toggle(part);
    } else {
        selection.Set(part == -1 ? std::vector<int>() : std::vector<int>{part});
    }
    if (part != -1)
        TellHost(FRM_NOTIFY_ITEM_CLICKED, m_view->GetDocumentHolder(), part, event.m_pixel);
    return true;
}

bool CPickBehaviour::BeginDrag(const CInteractionEvent& press) {
    m_start = press.m_pixel;
    m_view->GetSelection().SetHover(-1);
    return true;
}

void CPickBehaviour::Drag(const CInteractionEvent& event) {
    m_view->GetViewState()->ShowRubberRect(m_start, event.m_pixel);
}

bool CPickBehaviour::MayCancel() {
    // The selection is not touched before EndDrag, so removing the rectangle is enough to cancel.
    m_view->GetViewState()->HideRubberRect();
    return true;
}

void CPickBehaviour::EndDrag(const CInteractionEvent& event) {
    CViewState* const view = m_view->GetViewState();
    view->HideRubberRect();
    const CVector3 a = view->GetViewPoint(m_start), b = view->GetViewPoint(event.m_pixel);
    // Sorted so that a box may be drawn in any direction: from (0.5, 0.2) to (-0.1, 0.6) gives
    // left -0.1, right 0.5, bottom 0.2 and top 0.6.
    const float left = std::min(a.x, b.x), right = std::max(a.x, b.x), bottom = std::min(a.y, b.y), top = std::max(a.y, b.y);
    std::vector<CPickHit> touched, outside;
    // Two picks, as a part can consist of several pieces: one touched piece does not show that the
    // rest lies inside. Parts with a hit in the second list are left out below.
    view->PickRect(left, bottom, right, top, false, {}, &touched);
    view->PickRect(left, bottom, right, top, true, {}, &outside);
    // With Ctrl the box adds to what is selected; the test against parts keeps an id from being
    // added twice.
    std::vector<int> parts = event.m_flags & FLAG_CTRL ? m_view->GetSelection().GetItems() : std::vector<int>();
    std::vector<int> partly;
    for (const CPickHit& hit : outside)
        partly.push_back(GetPart(hit));
    for (const CPickHit& hit : touched) {
        const int part = GetPart(hit);
        const auto has = [&](const std::vector<int>& list) { return std::find(list.begin(), list.end(), part) != list.end(); };
        if (part != -1 && !has(partly) && !has(parts))
            parts.push_back(part);
    }
    m_view->GetSelection().Set(std::move(parts));
}
