/*
 * Fills in an event for mouse or keyboard and turns its pixel into view or world coordinates
 * through the view state.
 */
#include "view/InteractionEvent.h"

#include "view/ViewState.h"

void CInteractionEvent::SetMouse(int kind, POINT pixel, UINT flags) {
    m_kind = kind;
    m_pixel = pixel;
    m_flags = flags;
}

void CInteractionEvent::SetKey(int kind, wchar_t character, UINT keyCode, UINT flags) {
    m_kind = kind;
    m_character = character;
    m_keyCode = keyCode;
    m_flags = flags;
}

CVector3 CInteractionEvent::GetViewPoint() const {
    return m_view->GetViewPoint(m_pixel);
}

const CVector3& CInteractionEvent::GetWorldPoint() const {
    // Kept after the first call: a later change of m_pixel would not move the point.
    if (!m_worldPoint)
        m_worldPoint = m_view->GetWorldPoint(m_pixel);
    return *m_worldPoint;
}
