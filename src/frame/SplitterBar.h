// The narrow bar between two panes of the frame, which a person drags.
#pragma once

#include <functional>

#include "core/WindowObject.h"

class CSplitterBar : public CWindowObject {
public:
    static constexpr int kWidth = 5;

    // moved: gets the new place of the bar's left edge in its parent, while it is dragged.
    bool Create(HWND parent, std::function<void(int)> moved);

private:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

    std::function<void(int)> m_moved;
    int m_grip = 0;
};
