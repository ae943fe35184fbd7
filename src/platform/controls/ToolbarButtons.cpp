/*
 * Computes where each toolbar button lies, in two passes over the same vector. The first measures
 * on the screen DC, collecting one width per button and a single height shared by all rows. The
 * second walks those widths by index, writes the rectangles and returns their total extent.
 */
#include "platform/controls/ToolbarButtons.h"

#include <algorithm>

#include "platform/controls/ControlWindow.h"

namespace {

constexpr int kSeparator = 9, kTextGap = 5, kTextSide = 4;

SIZE MeasureText(HDC dc, const CToolbarButton& button) {
    RECT rect{};
    // DT_CALCRECT draws nothing; it only grows the rectangle from the origin, so right and bottom
    // are the size.
    DrawTextW(dc, button.text.c_str(), -1, &rect, DT_CALCRECT | DT_SINGLELINE | (button.style & BTNS_NOPREFIX ? DT_NOPREFIX : 0));
    return {rect.right, rect.bottom};
}

}  // namespace

SIZE LayOutToolbar(const CToolbarMetrics& metrics, std::vector<CToolbarButton>* buttons) {
    const HDC dc = GetDC(nullptr);
    const CSelectedObject font(dc, metrics.font ? metrics.font : GetStockObject(DEFAULT_GUI_FONT));
    const bool isList = metrics.style & TBSTYLE_LIST;
    int height = std::max<int>(metrics.least.cy, metrics.image.cy + metrics.padding.cy);
    std::vector<int> widths;
    for (const CToolbarButton& button : *buttons) {
        if (button.IsSeparator()) {
            widths.push_back(button.width > 0 ? button.width : button.image > 0 ? button.image : kSeparator);
            continue;
        }
        const bool hasImage = button.image != I_IMAGENONE && metrics.image.cx > 0;
        int width = hasImage ? metrics.image.cx : 0;
        if (metrics.ShowsText(button)) {
            const SIZE text = MeasureText(dc, button);
            // With a 16 wide image and 30 wide text, a list gives 16 + 5 + 30 + 8 = 59; otherwise
            // text sits below and the wider wins, max(16, 34) = 34.
            width = isList ? width + (hasImage ? kTextGap : 0) + text.cx + 2 * kTextSide : std::max<int>(width, text.cx + kTextSide);
            height = std::max<int>(height, isList ? text.cy + metrics.padding.cy : metrics.image.cy + text.cy + metrics.padding.cy + 2);
        }
        width += metrics.padding.cx;
        if (button.HasArrow(metrics.exStyle))
            width += CToolbarButton::kArrowWidth;
        // An explicit width overrides everything measured; the least width doesn't bind autosize
        // buttons.
        widths.push_back(button.width > 0 ? button.width : std::max<int>(width, button.style & BTNS_AUTOSIZE ? 0 : metrics.least.cx));
    }
    ReleaseDC(nullptr, dc);

    const bool isColumn = metrics.style & CCS_VERT;
    SIZE all{0, 0};
    int x = 0, y = 0;
    for (size_t i = 0; i < buttons->size(); ++i) {
        CToolbarButton& button = (*buttons)[i];
        if (button.IsHidden()) {
            button.rect = {};
            continue;
        }
        // Requiring x > 0 keeps a button wider than the room from leaving an empty row. With room
        // 100 and widths of 40, the third wraps, as 80 + 40 > 100.
        const bool wraps = x > 0 && (metrics.style & TBSTYLE_WRAPABLE) && metrics.room > 0 && x + widths[i] > metrics.room && !button.IsSeparator();
        if (wraps) {
            x = 0;
            y += height;
        }
        const int own = isColumn && button.IsSeparator() ? kSeparator : height;
        button.rect = {x, y, x + widths[i], y + own};
        all.cx = std::max<LONG>(all.cx, button.rect.right);
        all.cy = std::max<LONG>(all.cy, button.rect.bottom);
        x += widths[i];
        // Hidden buttons never get here, so their wrap state breaks no row.
        if (isColumn || (button.state & TBSTATE_WRAP)) {
            x = 0;
            y += own;
        }
    }
    if (isColumn)  // one width for all
        for (CToolbarButton& button : *buttons)
            button.rect.right = button.IsHidden() ? 0 : all.cx;
    // An empty toolbar still reports one row's height, with zero width.
    all.cy = std::max<LONG>(all.cy, buttons->empty() ? height : 0);
    return all;
}
