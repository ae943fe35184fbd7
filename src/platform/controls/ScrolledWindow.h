// A control whose content is larger than its window. Scroll bars come and go with the need for them.
#pragma once

#include "platform/controls/ControlWindow.h"
#include "platform/gdi/Look.h"

class CScrolledWindow : public CControlWindow {
protected:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void OnFontChanged() override { OnContentChanged(); }
    // What stands above the content and does not scroll up and down.
    virtual int GetHeadHeight() const { return 0; }

    virtual SIZE GetContentSize() = 0;
    // The step of the wheel and the arrows.
    virtual int GetRowHeight() const { return look::kRowHeight; }

    // Rows count from 0; the one that is found may lie behind the last. -1: outside the rows' part of the window.
    int FindRowAt(POINT point) const;
    RECT GetRowRect(int row) const;
    void InvalidateRow(int row) const;
    bool IsHotRow(int row) const { return IsHot() && row == m_hotRow; }
    void OnHotChanged() override {}  // only rows show the pointer

    // Measures and draws anew. Between WM_SETREDRAW 0 and 1 that waits for the end.
    void OnContentChanged();
    POINT GetScroll() const { return m_scroll; }
    void ScrollTo(int x, int y);
    // Scrolls as little as possible until this part of the content can be seen.
    void ShowRange(int left, int right, int top, int bottom);

private:
    void UpdateBars();
    void OnScroll(int bar, UINT code);
    SIZE GetView() const;
    void SetHotRow(int row);

    SIZE m_content = {0, 0};
    POINT m_scroll = {0, 0};
    int m_hotRow = -1;
    int m_wheelRest = 0;  // turns too small for a step add up
    bool m_redraw = true, m_updating = false;
};
