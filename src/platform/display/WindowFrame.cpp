/*
 * Paints a title bar and border into a layer of its own, which CaptureDesktop puts beneath the
 * window's picture. Buttons are placed from the right edge inwards, and the title gets the width
 * that they leave.
 */
#include "platform/display/WindowFrame.h"

#include "platform/gdi/Gdi.h"
#include "platform/gdi/Look.h"
#include "platform/gdi/SurfaceDC.h"
#include "platform/user/User.h"

namespace {
constexpr int kTitleHeight = 30, kButtonWidth = 34, kBorder = 1;
}  // namespace

CWindowFrame DrawWindowFrame(const CTopLevelTraits& window, int scale) {
    // WS_CAPTION consists of two bits, one of them WS_BORDER. Comparing with the full value keeps
    // windows with a mere border from getting a title bar.
    if (window.passing || (window.style & WS_CAPTION) != WS_CAPTION)
        return {};
    // A window of 200 x 100 gets a layer of 202 x 131: a border on three sides, the title on top.
    const int width = window.rect.right - window.rect.left + 2 * kBorder;
    const int height = window.rect.bottom - window.rect.top + kTitleHeight + kBorder;
    CWindowFrame frame{std::make_shared<CLayer>(width, height, scale),
                       {window.rect.left - kBorder, window.rect.top - kTitleHeight}};
    const RECT all{0, 0, width, height};
    HDC dc = CreateSurfaceDC(frame.layer, {0, 0}, CRegion(all), nullptr);
    look::RoundBox(dc, all, look::kFace, look::kBorder, 0);
    look::HorizontalLine(dc, kBorder, width - kBorder, kTitleHeight - 1, look::kDivider);
    int right = width - kBorder;
    const auto addButton = [&](DWORD style, look::EGlyph glyph) {
        if (!(window.style & style))
            return;
        look::Glyph(dc, {right - kButtonWidth, kBorder, right, kTitleHeight - 1}, glyph, look::kTextSoft);
        // Moves on only after a button was drawn, so a missing one leaves no gap.
        right -= kButtonWidth;
    };
    addButton(WS_SYSMENU, look::EGlyph::Close);
    addButton(WS_MAXIMIZEBOX, window.maximised ? look::EGlyph::Restore : look::EGlyph::Maximise);
    addButton(WS_MINIMIZEBOX, look::EGlyph::Minimise);
    RECT title{12, kBorder, right - 8, kTitleHeight - 1};
    SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, look::kText);
    DrawTextW(dc, window.title.c_str(), static_cast<int>(window.title.size()), &title,
              DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
    DeleteSurfaceDC(dc);
    // Pictures are composed from the front image, and the painting above went to the back one.
    frame.layer->Publish();
    return frame;
}
