// The table of system colours and the brushes that follow it.
#include <array>
#include <atomic>

#include "platform/gdi/Look.h"
#include "platform/gdi/Objects.h"

namespace {

constexpr int kCount = COLOR_MENUBAR + 1;

std::array<std::atomic<COLORREF>, kCount> colours{
    look::kFace,       // scroll bar
    look::kWorkspace,  // desktop
    look::kFace,       // active caption
    look::kFace,       // inactive caption
    look::kSurface,    // menu
    look::kSurface,    // window
    look::kBorder,     // window frame
    look::kText,       // menu text
    look::kText,       // window text
    look::kText,       // caption text
    look::kBorder,     // active border
    look::kBorder,     // inactive border
    look::kWorkspace,  // application workspace
    look::kSelected,   // highlight
    look::kText,       // highlight text
    look::kFace,       // button face
    look::kBorder,     // button shadow
    look::kTextOff,    // grey text
    look::kText,       // button text
    look::kTextSoft,   // inactive caption text
    look::kSurface,    // button highlight
    look::kTextOff,    // dark shadow
    look::kDivider,    // 3D light
    look::kText,       // tip text
    look::kSurface,    // tip background
    look::kFace,       // unused
    look::kAccent,     // links
    look::kFace,       // gradient of the active caption
    look::kFace,       // gradient of the inactive caption
    look::kHot,        // menu highlight
    look::kFace,       // menu bar
};

std::array<HBRUSH, kCount> MakeBrushes() {
    std::array<HBRUSH, kCount> brushes{};
    for (int index = 0; index < kCount; ++index) {
        auto brush = std::make_shared<CBrush>(BS_SOLID, 0);
        brush->systemColour = index;
        brush->stock = true;
        brushes[index] = static_cast<HBRUSH>(AddGdiObject(std::move(brush)));
    }
    return brushes;
}

}  // namespace

COLORREF GetSysColor(int index) {
    return index >= 0 && index < kCount ? colours[index].load(std::memory_order_relaxed) : 0;
}

HBRUSH GetSysColorBrush(int index) {
    static const std::array<HBRUSH, kCount> brushes = MakeBrushes();
    return index >= 0 && index < kCount ? brushes[index] : nullptr;
}

BOOL SetSysColors(int count, const int* indices, const COLORREF* values) {
    if (count <= 0 || !indices || !values)
        return FALSE;
    for (int i = 0; i < count; ++i)
        if (indices[i] >= 0 && indices[i] < kCount)
            colours[indices[i]] = values[i] & 0xFFFFFF;
    return TRUE;
}
