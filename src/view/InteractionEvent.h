// One piece of input as the tools of a view see it. Lives for the call that delivers it.
#pragma once

#include <optional>

#include "libs/geometry/Vector3.h"
#include "platform/kernel/Types.h"

class CViewState;

enum EInputKind {
    INPUT_LEFT_DOWN = 1, INPUT_LEFT_UP, INPUT_LEFT_DOUBLE, INPUT_MIDDLE_DOWN, INPUT_MIDDLE_UP, INPUT_MIDDLE_DOUBLE,
    INPUT_RIGHT_DOWN, INPUT_RIGHT_UP, INPUT_RIGHT_DOUBLE, INPUT_MOVE = 0xA, INPUT_WHEEL = 0xB, INPUT_TIMER = 0xE,
    INPUT_KEY_DOWN = 0xF, INPUT_KEY_UP = 0x10,
};
enum EInputFlags : UINT {
    FLAG_CTRL = 2, FLAG_SHIFT = 4, FLAG_ALT = 8, FLAG_LEFT = 0x10, FLAG_MIDDLE = 0x20, FLAG_RIGHT = 0x40,
};
// Buttons of the mouse, also together.
constexpr int BUTTON_LEFT = 1, BUTTON_MIDDLE = 2, BUTTON_RIGHT = 4;

class CInteractionEvent {
public:
    explicit CInteractionEvent(CViewState* view) : m_view(view) {}
    void SetMouse(int kind, POINT pixel, UINT flags);
    void SetKey(int kind, wchar_t character, UINT keyCode, UINT flags);

    CViewState* GetView() const { return m_view; }
    // From -1 to 1, right and up.
    CVector3 GetViewPoint() const;
    // What lies under the pointer, else the point in the plane of the camera's target. Looked for when it is first asked.
    const CVector3& GetWorldPoint() const;
    int GetHeldButtons() const {
        return (m_flags & FLAG_LEFT ? BUTTON_LEFT : 0) | (m_flags & FLAG_MIDDLE ? BUTTON_MIDDLE : 0) |
               (m_flags & FLAG_RIGHT ? BUTTON_RIGHT : 0);
    }

    int m_kind = 0;
    POINT m_pixel{};  // of the window, from the upper left corner
    UINT m_flags = 0;
    int m_wheelDelta = 0;  // only its sign counts
    wchar_t m_character = 0;
    UINT m_keyCode = 0;
    UINT_PTR m_timerId = 0;

private:
    CViewState* m_view;
    mutable std::optional<CVector3> m_worldPoint;
};
