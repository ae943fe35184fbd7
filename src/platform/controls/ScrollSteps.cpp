/*
 * Converts between pixel sizes and the units of scroll bars and wheel. SetBar writes the range
 * that GetScrollTarget later reads back from the same bar.
 */
#include "platform/controls/ScrollSteps.h"

#include <algorithm>

void SetBar(HWND window, int bar, int content, int view, int position) {
    const SCROLLINFO info = {sizeof info,
                             SIF_RANGE | SIF_PAGE | SIF_POS,
                             0,
                             std::max(0, content - 1),
                             static_cast<UINT>(std::max(0, view)),
                             position,
                             0};
    SetScrollInfo(window, bar, &info, TRUE);
}

int GetScrollTarget(HWND window, int bar, UINT code, int line) {
    SCROLLINFO info = {sizeof info, SIF_ALL, 0, 0, 0, 0, 0};
    GetScrollInfo(window, bar, &info);
    // A page keeps one line of the old view visible: 200 with lines of 24 moves by 176.
    const int page = std::max(line, static_cast<int>(info.nPage) - line);
    switch (code) {
        case SB_LINEUP:
            return info.nPos - line;
        case SB_LINEDOWN:
            return info.nPos + line;
        case SB_PAGEUP:
            return info.nPos - page;
        case SB_PAGEDOWN:
            return info.nPos + page;
        case SB_THUMBTRACK:
        case SB_THUMBPOSITION:
            return info.nTrackPos;
        case SB_TOP:
            return info.nMin;
        case SB_BOTTOM:
            return info.nMax;
        default:
            return info.nPos;
    }
}

int TakeWheelSteps(int* rest, int delta) {
    constexpr int kNotch = 120, kLinesPerNotch = 3;
    *rest += delta * kLinesPerNotch;
    // Division rounds towards 0, so both directions keep their rest: two turns of 30 give 0 lines,
    // then 1 with 60 left.
    const int lines = *rest / kNotch;
    *rest -= lines * kNotch;
    return lines;
}
