// The buttons of a toolbar, and where they lie.
#pragma once

#include <string>
#include <vector>

#include "platform/controls/Toolbar.h"

struct CToolbarButton {
    int image = I_IMAGENONE;  // of a separator: its width
    int command = 0;
    BYTE state = TBSTATE_ENABLED, style = 0;
    DWORD_PTR data = 0;
    std::wstring text;
    int textNumber = -1;  // among the toolbar's texts, which may come later than the button
    int width = 0;  // 0: as wide as it needs
    RECT rect{};

    bool IsSeparator() const { return style & BTNS_SEP; }
    bool IsEnabled() const { return !IsSeparator() && (state & TBSTATE_ENABLED); }
    bool IsHidden() const { return state & TBSTATE_HIDDEN; }
    bool HasArrow(DWORD exStyle) const {
        return (style & BTNS_WHOLEDROPDOWN) || ((style & BTNS_DROPDOWN) && (exStyle & TBSTYLE_EX_DRAWDDARROWS));
    }
    // The part of a split button that opens its menu.
    RECT GetArrowRect() const { return {rect.right - kArrowWidth, rect.top, rect.right, rect.bottom}; }
    static constexpr int kArrowWidth = 14;
};

struct CToolbarMetrics {
    DWORD style = 0, exStyle = 0;
    SIZE image{16, 16};        // without images: 0
    SIZE least{0, 0};          // of a button
    SIZE padding{8, 8};        // beside and above images, both sides together
    int textRows = 1;
    HFONT font = nullptr;
    int room = 0;              // where rows wrap; 0: nowhere

    bool ShowsText(const CToolbarButton& button) const {
        return textRows > 0 && !button.text.empty() &&
               (!(exStyle & TBSTYLE_EX_MIXEDBUTTONS) || !(style & TBSTYLE_LIST) || (button.style & BTNS_SHOWTEXT));
    }
};

// Sets the rectangles. Answers the size of all.
SIZE LayOutToolbar(const CToolbarMetrics& metrics, std::vector<CToolbarButton>* buttons);
