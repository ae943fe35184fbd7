/*
 * Turns raw button, move, key and wheel input into clicks, drags and hovers for the registered
 * listeners. A press is at first only remembered in m_pressed: it becomes a drag once the pointer
 * has moved far enough, or a click if a button comes up before that. A drag then stays in
 * m_activeDrags until its button is let go, its listener is removed or CancelDrags drops it.
 */
#include "view/ViewTool.h"

#include <cmath>

#include "view/ViewObject.h"
#include "view/ViewState.h"
#include "view/ViewToolStack.h"

namespace {

constexpr double kDragThreshold = 4;  // pixels

template <class T>
void Add(std::vector<T*>* list, T* listener) {
    if (listener)
        list->push_back(listener);
}

// From the last to the first, until one has used the input. Listeners may change the list.
template <class T, class Ask>
bool AskListeners(const std::vector<T*>& listeners, const Ask& ask) {
    // The copy keeps the iterators valid when a listener adds or removes one during the call.
    const std::vector<T*> all = listeners;
    for (auto listener = all.rbegin(); listener != all.rend(); ++listener)
        if (ask(*listener))
            return true;
    return false;
}

}  // namespace

CViewTool::CViewTool(CViewObject* view, unsigned cursor) : m_view(view), m_cursor(cursor) {}

CViewTool::~CViewTool() {
    m_view->GetCursorStack().Remove(this);
}

void CViewTool::AddKeyListener(CKeyListener* listener) { Add(&m_keys, listener); }
void CViewTool::AddHoverListener(CHoverListener* listener) { Add(&m_hovers, listener); }
void CViewTool::AddWheelListener(CWheelListener* listener) { Add(&m_wheels, listener); }
void CViewTool::AddReleaseListener(CReleaseListener* listener) { Add(&m_releases, listener); }
// The key is the exact combination: a listener for the left button is not asked when left and
// right were pressed together.
void CViewTool::AddClickListener(int mask, CClickListener* listener) { Add(&m_clicks[mask], listener); }
void CViewTool::AddDragListener(int mask, CDragListener* listener) { Add(&m_drags[mask], listener); }

void CViewTool::RemoveClickListener(int mask, CClickListener* listener) {
    if (const auto found = m_clicks.find(mask); found != m_clicks.end())
        std::erase(found->second, listener);
}

void CViewTool::RemoveDragListener(int mask, CDragListener* listener) {
    if (const auto found = m_drags.find(mask); found != m_drags.end())
        std::erase(found->second, listener);
    // Running drags of this listener go too, so later moves and releases do not reach it.
    std::erase_if(m_activeDrags, [&](const CActiveDrag& drag) { return drag.listener == listener; });
}

void CViewTool::Activate(bool active) {
    if (active)
        m_view->GetCursorStack().Set(this, m_cursor);
    else
        m_view->GetCursorStack().Remove(this);
    if (!active)
        CancelDrags();
}

int CViewTool::GetPressedMask() const {
    int mask = 0;
    for (const int button : m_pressed)
        mask |= button;
    return mask;
}

int CViewTool::OnButtonDown(const CInteractionEvent& event, int button) {
    m_pressed.insert(button);
    // Kept as a copy because BeginDrag needs the place of the press, not the place where the
    // threshold was passed. A second button replaces it, and the distance then counts from there.
    m_press = std::make_unique<CInteractionEvent>(event);
    return 1;
}

// Offers the press to the listeners of the pressed combination; the first whose BeginDrag returns
// true gets the drag. While another drag runs, only listeners that allow it are asked.
void CViewTool::StartDrag() {
    const int mask = GetPressedMask();
    const bool isDragging = !m_activeDrags.empty();
    CDragListener* winner = nullptr;
    if (const auto found = m_drags.find(mask); found != m_drags.end())
        AskListeners(found->second, [&](CDragListener* listener) {
            if ((isDragging && !listener->MayStartWhileDragging()) || !listener->BeginDrag(*m_press))
                return false;
            winner = listener;
            return true;
        });
    m_activeDrags.push_back({mask, winner});
    // With nothing pressed any more, further moves do not start this drag again, and the release
    // is not taken for a click.
    m_pressed.clear();
    m_view->GetViewState()->CaptureMouse();
}

int CViewTool::OnButtonDrag(const CInteractionEvent& event) {
    if (!m_pressed.empty()) {
        const double distance = std::hypot(event.m_pixel.x - m_press->m_pixel.x, event.m_pixel.y - m_press->m_pixel.y);
        // 3 pixels across and 3 down make about 4.2 and start a drag; 2 and 3 make about 3.6 and
        // still count as a click.
        if (distance >= kDragThreshold)
            StartDrag();
    }
    // Copied after StartDrag, so the move that passed the threshold already reaches the new drag.
    const std::vector<CActiveDrag> drags = m_activeDrags;
    for (auto drag = drags.rbegin(); drag != drags.rend(); ++drag)
        if ((drag->mask & event.GetHeldButtons()) && drag->listener)
            drag->listener->Drag(event);
    return 1;
}

int CViewTool::OnButtonUp(const CInteractionEvent& event, int button) {
    if (m_pressed.contains(button)) {
        // The first button let go makes the click for the whole combination. Clearing the set
        // keeps the release of the others from making a second one.
        const int mask = GetPressedMask();
        m_pressed.clear();
        if (const auto found = m_clicks.find(mask); found != m_clicks.end())
            AskListeners(found->second, [&](CClickListener* listener) { return listener->OnClick(event); });
        return 1;
    }
    for (size_t i = m_activeDrags.size(); i-- > 0;) {
        // EndDrag may remove listeners and so shorten the list, hence the index is checked again
        // each time.
        if (i >= m_activeDrags.size() || !(m_activeDrags[i].mask & button))
            continue;
        CDragListener* const listener = m_activeDrags[i].listener;
        // Erased before EndDrag, so the listener no longer finds its drag running.
        m_activeDrags.erase(m_activeDrags.begin() + static_cast<std::ptrdiff_t>(i));
        if (listener)
            listener->EndDrag(event);
    }
    m_view->GetViewState()->ReleaseMouse();
    return 1;
}

int CViewTool::OnButtonDoubleClick(const CInteractionEvent& event, int button) {
    if (const auto found = m_clicks.find(button); found != m_clicks.end())
        AskListeners(found->second, [&](CClickListener* listener) { return listener->OnDoubleClick(event); });
    return 1;
}

int CViewTool::OnRightUp(const CInteractionEvent& event) {
    // Must be read before OnButtonUp, which erases drags. A right release during a drag reports
    // kConsumed even if no release listener used it.
    const bool wasDragging = !m_activeDrags.empty();
    OnButtonUp(event, BUTTON_RIGHT);
    const bool isUsed = AskListeners(m_releases, [&](CReleaseListener* listener) { return listener->OnRelease(event); });
    return isUsed || wasDragging ? kConsumed : 1;
}

bool CViewTool::CancelDrags() {
    if (m_activeDrags.empty() && m_pressed.empty())
        return false;
    // Drags that refuse stay in the list and go on; dropped ones get no EndDrag. The result is
    // true even if all refuse, so Escape then leaves the tool in place.
    for (size_t i = m_activeDrags.size(); i-- > 0;)
        if (!m_activeDrags[i].listener || m_activeDrags[i].listener->MayCancel())
            m_activeDrags.erase(m_activeDrags.begin() + static_cast<std::ptrdiff_t>(i));
    m_pressed.clear();
    m_view->GetViewState()->ReleaseMouse();
    return true;
}

int CViewTool::OnHover(const CInteractionEvent& event) {
    CancelDrags();  // their button was let go outside of the window
    bool handled = false;
    const std::vector<CHoverListener*> all = m_hovers;
    // Unlike AskListeners, this does not stop at the first success: every listener hears of the
    // move and learns from the flag whether another has handled it.
    for (auto listener = all.rbegin(); listener != all.rend(); ++listener)
        handled = (*listener)->OnHover(event, handled) || handled;
    return 1;
}

int CViewTool::OnMouseLeave(const CInteractionEvent& event) {
    const std::vector<CHoverListener*> all = m_hovers;
    for (auto listener = all.rbegin(); listener != all.rend(); ++listener)
        (*listener)->OnLeave(event);
    return 1;
}

int CViewTool::OnKeyDown(const CInteractionEvent& event) {
    if (AskListeners(m_keys, [&](CKeyListener* listener) { return listener->OnKeyDown(event); }))
        return 1;
    if (event.m_keyCode != 27)
        return 0;
    // Escape ends a drag first, then the tool. The tool may be gone afterwards.
    if (!CancelDrags())
        m_view->GetViewToolStack().PopTool();
    return 1;
}

int CViewTool::OnKeyUp(const CInteractionEvent& event) {
    return AskListeners(m_keys, [&](CKeyListener* listener) { return listener->OnKeyUp(event); });
}

int CViewTool::OnWheel(const CInteractionEvent& event) {
    return AskListeners(m_wheels, [&](CWheelListener* listener) { return listener->OnWheel(event); });
}
