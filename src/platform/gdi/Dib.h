// Device-independent bitmaps: headers that are checked before anything is read, and rows of 1 to 32 bits a
// pixel.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "platform/gdi/Gdi.h"

class CDibFormat {
public:
    // Nothing for a header that is damaged, or of a kind that is not read (packed rows).
    static std::optional<CDibFormat> Read(const BITMAPINFO* info, UINT usage);

    int width = 0, height = 0;
    int bits = 0;
    bool topDown = false;
    uint32_t masks[3] = {0xFF0000, 0xFF00, 0xFF};  // red, green, blue; for 16 and 32 bits
    std::vector<uint32_t> palette;                 // 0xFFRRGGBB; for up to 8 bits

    size_t GetRowBytes() const { return (size_t(width) * bits + 31) / 32 * 4; }
    size_t GetImageBytes() const { return GetRowBytes() * height; }
    // Where the row of the picture (0 is the top) lies in the bits.
    size_t GetRowOffset(int row) const { return GetRowBytes() * (topDown ? row : height - 1 - row); }

    // Between a row of the bits and pixels. Colours that the palette lacks become the nearest it has.
    void Decode(const uint8_t* row, int first, int count, uint32_t* pixels) const;
    void Encode(const uint32_t* pixels, int first, int count, uint8_t* row) const;
};

// Header and colour table in bytes.
size_t GetDibHeaderBytes(const BITMAPINFOHEADER& header);
// The colours that a bitmap without its own gets: black and white, the 16 of old, or an even cube of 256.
std::vector<uint32_t> GetDefaultPalette(int bits);
