#include "platform/dialogs/ColourPicker.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/controls/ControlWindow.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Look.h"

namespace {

constexpr int kBarWidth = 18, kGap = 10, kKnob = 5, kMark = 2;  // the mark reaches over the bar

struct SColour {
    double hue = 0, saturation = 0, value = 0;  // each from 0 to 1
};

COLORREF ToColour(const SColour& colour) {
    const auto channel = [&](double shift) {
        const double k = std::fmod(shift + colour.hue * 6, 6);
        const double part = colour.value * (1 - colour.saturation * std::clamp(std::min(k, 4 - k), 0.0, 1.0));
        return static_cast<unsigned>(std::lround(part * 255));
    };
    return RGB(channel(5), channel(3), channel(1));
}

SColour FromColour(COLORREF colour, const SColour& old) {
    const double r = GetRValue(colour) / 255.0, g = GetGValue(colour) / 255.0, b = GetBValue(colour) / 255.0;
    const double most = std::max({r, g, b}), range = most - std::min({r, g, b});
    if (range == 0) {  // grey has no hue, black no saturation: the marks stay where they were
        return {old.hue, most == 0 ? old.saturation : 0, most};
    }
    const double hue = most == r ? (g - b) / range : most == g ? 2 + (b - r) / range : 4 + (r - g) / range;
    return {std::fmod(hue + 6, 6) / 6, range / most, most};
}

class CColourPicker : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;

    RECT GetField() const;
    RECT GetBar() const;
    void PickAt(POINT point);
    bool OnKey(UINT key) override;
    void Change(const SColour& colour);
    template <class FColourAt>
    static void PaintArea(HDC dc, const RECT& rect, const FColourAt& colourAt);

    SColour m_colour;
    enum class EDrag { None, Field, Bar } m_drag = EDrag::None;
};

LRESULT CColourPicker::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            SetFocus(m_window);
            SetCapture(m_window);
            m_drag = point.x < GetField().right + kGap / 2 ? EDrag::Field : EDrag::Bar;
            PickAt(point);
            return 0;
        case WM_MOUSEMOVE:
            if (m_drag != EDrag::None) {
                PickAt(point);
            }
            return 0;
        case WM_LBUTTONUP:
            ReleaseCapture();
            return 0;
        case WM_CAPTURECHANGED:
            m_drag = EDrag::None;
            return 0;
        case CPM_GETCOLOUR:
            return static_cast<LRESULT>(ToColour(m_colour));
        case CPM_SETCOLOUR:
            if (static_cast<COLORREF>(wParam) != ToColour(m_colour)) {
                m_colour = FromColour(static_cast<COLORREF>(wParam), m_colour);
                Invalidate();
            }
            return 0;
        default:
            break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

RECT CColourPicker::GetField() const {
    const RECT client = GetClient();
    return {0, 0, client.right - kMark - kBarWidth - kGap, client.bottom};
}

RECT CColourPicker::GetBar() const {
    const RECT client = GetClient();
    return {client.right - kMark - kBarWidth, 0, client.right - kMark, client.bottom};
}

void CColourPicker::Change(const SColour& colour) {
    m_colour = {std::clamp(colour.hue, 0.0, 0.9999), std::clamp(colour.saturation, 0.0, 1.0),
                std::clamp(colour.value, 0.0, 1.0)};
    Invalidate();
    TellCommand(CPN_CHANGED);
}

void CColourPicker::PickAt(POINT point) {
    const RECT field = GetField();
    const double x = static_cast<double>(point.x) / std::max<LONG>(1, field.right - 1);
    const double y = 1 - static_cast<double>(point.y) / std::max<LONG>(1, field.bottom - 1);
    SColour colour = m_colour;
    if (m_drag == EDrag::Bar) {
        colour.value = y;
    } else {
        colour.hue = x;
        colour.saturation = y;
        colour.value = colour.value == 0 ? 1 : colour.value;  // else the choice would stay black
    }
    Change(colour);
}

bool CColourPicker::OnKey(UINT key) {
    constexpr double kStep = 0.02;
    SColour colour = m_colour;
    switch (key) {
        case VK_LEFT:
            colour.hue -= kStep;
            break;
        case VK_RIGHT:
            colour.hue += kStep;
            break;
        case VK_UP:
            colour.saturation += kStep;
            break;
        case VK_DOWN:
            colour.saturation -= kStep;
            break;
        case VK_PRIOR:
            colour.value += kStep;
            break;
        case VK_NEXT:
            colour.value -= kStep;
            break;
        default:
            return false;
    }
    Change(colour);
    return true;
}

// colourAt gets places from 0 to 1, upwards and to the right.
template <class FColourAt>
void CColourPicker::PaintArea(HDC dc, const RECT& rect, const FColourAt& colourAt) {
    const int width = rect.right - rect.left, height = rect.bottom - rect.top;
    if (width <= 1 || height <= 1) {
        return;
    }
    std::vector<uint32_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height));
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const COLORREF colour = ToColour(
                colourAt(static_cast<double>(x) / (width - 1), static_cast<double>(y) / (height - 1)));
            pixels[static_cast<size_t>(y) * width + x] =
                static_cast<uint32_t>(GetRValue(colour) << 16 | GetGValue(colour) << 8 | GetBValue(colour));
        }
    }
    BITMAPINFO info = {};
    info.bmiHeader = {sizeof(BITMAPINFOHEADER), width, height, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    StretchDIBits(dc, rect.left, rect.top, width, height, 0, 0, width, height, pixels.data(), &info,
                  DIB_RGB_COLORS, SRCCOPY);
    look::RoundBox(dc, rect, CLR_NONE, look::kBorder, 0);
}

void CColourPicker::Paint(HDC dc, const RECT& client) {
    FillRect(dc, &client, AskColours(dc, WM_CTLCOLORSTATIC));
    const RECT field = GetField(), bar = GetBar();
    PaintArea(dc, field, [](double x, double y) { return SColour{std::min(x, 0.9999), y, 1}; });
    PaintArea(dc, bar, [this](double, double y) { return SColour{m_colour.hue, m_colour.saturation, y}; });
    const int x = static_cast<int>(m_colour.hue * (field.right - 1));
    const int y = static_cast<int>((1 - m_colour.saturation) * (field.bottom - 1));
    const RECT knob = {x - kKnob, y - kKnob, x + kKnob + 1, y + kKnob + 1};
    look::RoundBox(dc, knob, CLR_NONE, look::kSurface, kKnob + 1);
    look::RoundBox(dc, {knob.left + 1, knob.top + 1, knob.right - 1, knob.bottom - 1}, ToColour(m_colour),
                   look::kText, kKnob);
    const int level = static_cast<int>((1 - m_colour.value) * (bar.bottom - 1));
    const RECT mark = {bar.left - kMark, level - 2, bar.right + kMark, level + 3};
    look::RoundBox(dc, mark, look::kSurface, look::kText, 2);
    if (ShowsFocusMark()) {
        look::FocusRing(dc, field);
    }
}

}  // namespace

void RegisterColourPicker() {
    CControlWindow::Register<CColourPicker>(WC_COLOURPICKERW);
}
