#include "platform/controls/ListParts.h"

#include <algorithm>
#include <cstdlib>

#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"
#include "platform/user/User.h"

void DrawRowGround(HDC dc, const RECT& rect, const SRowLook& state) {
    if (state.selected) {
        look::RoundBox(dc, rect, state.focused ? look::kSelected : look::kSelectedIdle, CLR_NONE);
    } else if (state.hot) {
        look::RoundBox(dc, rect, look::kHot, CLR_NONE);
    }
    if (state.marked) {
        look::FocusRing(dc, rect);
    }
}

void DrawTextRow(HDC dc, const RECT& row, const std::wstring& text, const SRowLook& state) {
    DrawRowGround(dc, {row.left + 2, row.top, row.right - 2, row.bottom}, state);
    RECT place = {row.left + look::kPadding + 1, row.top, row.right - look::kPadding, row.bottom};
    DrawTextW(dc, text.c_str(), -1, &place, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void DrawRowImage(HDC dc, HIMAGELIST images, int index, const RECT& rect) {
    int width = 0, height = 0;
    if (index >= 0 && ImageList_GetIconSize(images, &width, &height)) {
        ImageList_Draw(images, index, dc, rect.left, rect.top + (rect.bottom - rect.top - height) / 2,
                       ILD_NORMAL);
    }
}

int FindRowByKey(UINT key, int row, int count, int page) {
    const int last = count - 1;
    switch (key) {
        case VK_UP:
            return std::max(0, row - 1);
        case VK_DOWN:
            return std::min(last, row + 1);
        case VK_PRIOR:
            return std::max(0, row - page);
        case VK_NEXT:
            return std::min(last, row + page);
        case VK_HOME:
            return std::min(0, last);
        case VK_END:
            return last;
        default:
            return -1;
    }
}

bool IsDragDistance(POINT from, POINT to) {
    constexpr int kDistance = 4;
    return std::abs(to.x - from.x) >= kDistance || std::abs(to.y - from.y) >= kDistance;
}
