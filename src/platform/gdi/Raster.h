// Pixels in memory and the raster codes that combine them.
#pragma once

#include <cstdint>

#include "platform/gdi/Gdi.h"

// 32 bits a pixel: 0xAARRGGBB. stride counts pixels and is negative when the bottom row comes first.
struct CPixels {
    uint32_t* data = nullptr;
    int width = 0, height = 0;
    ptrdiff_t stride = 0;

    uint32_t* Row(int y) const { return data + y * stride; }
    RECT GetRect() const { return {0, 0, width, height}; }
    explicit operator bool() const { return data != nullptr; }
};

constexpr uint32_t ToPixel(COLORREF colour) {
    return 0xFF000000u | (colour & 0xFF) << 16 | (colour & 0xFF00) | (colour >> 16 & 0xFF);
}
constexpr COLORREF ToColour(uint32_t pixel) {
    return (pixel & 0xFF) << 16 | (pixel & 0xFF00) | (pixel >> 16 & 0xFF);
}

// The truth table of a raster code: bit 4 * pattern + 2 * source + target.
constexpr uint8_t GetTruthTable(DWORD rop) {
    return static_cast<uint8_t>(rop >> 16);
}
constexpr bool ReadsTarget(uint8_t table) {
    return (table >> 1 & 0x55) != (table & 0x55);
}
constexpr bool ReadsSource(uint8_t table) {
    return (table >> 2 & 0x33) != (table & 0x33);
}
constexpr bool ReadsPattern(uint8_t table) {
    return table >> 4 != (table & 0x0F);
}

// Combines a row with others, which lie elsewhere. Only the colours change; the upper 8 bits of the target stay.
void CombineRow(uint8_t table, uint32_t* target, const uint32_t* source, const uint32_t* pattern, int count);
