/*
 * Checks a bitmap header and converts rows between its packed pixels and 32-bit numbers with red
 * in bits 16 to 23, green in 8 to 15 and blue in 0 to 7. Read comes first: it settles size, masks
 * and palette, and Decode and Encode then rely on these without testing them again. Both work on
 * part of one row, which the caller finds through the row offsets of the format. The colour count
 * of a header is worked out in one place, so that the palette Read loads and the size
 * GetDibHeaderBytes answers agree.
 */
#include "platform/gdi/Dib.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <limits>

#include "platform/gdi/Raster.h"

namespace {

constexpr int kLargestSide = 32767;  // what cairo can draw into
constexpr size_t kLargestImage = size_t{1} << 30;

// A field of a 16- or 32-bit pixel as a number from 0 to 255, and back.
uint32_t ReadField(uint32_t pixel, uint32_t mask) {
    if (!mask)
        return 0;
    // The lowest set bit gives the shift, and the shifted mask is also the largest value of the
    // field. With mask 0x7C00 the shift is 10 and the largest 31, so a field of 16 becomes 16 *
    // 255 / 31 = 131. The product needs 64 bits because a field may be wide.
    const int shift = std::countr_zero(mask);
    const uint64_t largest = mask >> shift;
    return static_cast<uint32_t>(((pixel & mask) >> shift) * uint64_t{255} / largest);
}
uint32_t WriteField(uint32_t value, uint32_t mask) {
    if (!mask)
        return 0;
    const int shift = std::countr_zero(mask);
    const uint64_t largest = mask >> shift;
    // Adding 127 rounds to the nearest step, so that ReadField's result finds its way back: 131 in
    // a 5-bit field gives (4061 + 127) / 255 = 16, where plain division would give 15.
    return static_cast<uint32_t>((value * largest + 127) / 255) << shift;
}

int GetNearest(const std::vector<uint32_t>& palette, uint32_t pixel) {
    int best = 0;
    int64_t smallest = std::numeric_limits<int64_t>::max();
    for (size_t i = 0; i < palette.size(); ++i) {
        // The top byte takes no part in the comparison. An exact match ends the search at once;
        // otherwise the smallest sum of squared differences wins.
        if (((palette[i] ^ pixel) & 0xFFFFFF) == 0)
            return static_cast<int>(i);
        int64_t distance = 0;
        for (const int shift : {0, 8, 16}) {
            const int64_t difference =
                int64_t{palette[i] >> shift & 0xFF} - static_cast<int64_t>(pixel >> shift & 0xFF);
            distance += difference * difference;
        }
        // On a tie the lower index stays. An empty palette answers 0.
        if (distance < smallest) {
            smallest = distance;
            best = static_cast<int>(i);
        }
    }
    return best;
}

uint32_t GetColourCount(const BITMAPINFOHEADER& header) {
    if (header.biBitCount > 8)
        return header.biClrUsed;  // a hint for old displays
    const uint32_t all = 1u << header.biBitCount;
    // Zero or a count beyond what the depth can address means the full table: 4 bits with
    // biClrUsed 300 gives 16. This also bounds how much Read takes from the table.
    return header.biClrUsed && header.biClrUsed < all ? header.biClrUsed : all;
}

}  // namespace

std::vector<uint32_t> GetDefaultPalette(int bits) {
    if (bits == 1)
        return {0xFF000000, 0xFFFFFFFF};
    if (bits == 4)
        return {0xFF000000, 0xFF800000, 0xFF008000, 0xFF808000, 0xFF000080, 0xFF800080,
                0xFF008080, 0xFFC0C0C0, 0xFF808080, 0xFFFF0000, 0xFF00FF00, 0xFFFFFF00,
                0xFF0000FF, 0xFFFF00FF, 0xFF00FFFF, 0xFFFFFFFF};
    std::vector<uint32_t> palette;
    // Six levels for each of red, green and blue, 51 apart, with blue changing fastest. Entry 100
    // has the levels 2, 4 and 4, which is 0xFF66CCCC.
    for (uint32_t i = 0; i < 216; ++i)
        palette.push_back(0xFF000000 | (i / 36 * 51) << 16 | (i / 6 % 6 * 51) << 8 | i % 6 * 51);
    // The 40 places left up to 256 take greys from 6 to 240 in steps of 6.
    for (uint32_t i = 0; i < 40; ++i)
        palette.push_back(0xFF000000 | (i + 1) * 6 * 0x010101);
    return palette;
}

size_t GetDibHeaderBytes(const BITMAPINFOHEADER& header) {
    // Only the plain header is followed by three separate masks of 4 bytes; larger ones contain
    // them. A plain 40-byte header with 8 bits and biClrUsed 0 gives 40 + 0 + 256 * 4 = 1064.
    const size_t fields =
        header.biCompression == BI_BITFIELDS && header.biSize == sizeof(BITMAPINFOHEADER) ? 12 : 0;
    return header.biSize + fields + size_t{GetColourCount(header)} * sizeof(RGBQUAD);
}

std::optional<CDibFormat> CDibFormat::Read(const BITMAPINFO* info, UINT usage) {
    if (!info)
        return {};
    const BITMAPINFOHEADER& header = info->bmiHeader;
    // Widened before abs, because the most negative 32-bit height has no positive counterpart in
    // 32 bits.
    const int64_t height = std::abs(int64_t{header.biHeight});
    if (header.biSize < sizeof(BITMAPINFOHEADER) || header.biSize > 1024 || header.biPlanes != 1 ||
        header.biWidth <= 0 || header.biWidth > kLargestSide || height <= 0 || height > kLargestSide)
        return {};
    CDibFormat format;
    format.width = header.biWidth;
    format.height = static_cast<int>(height);
    format.bits = header.biBitCount;
    format.topDown = header.biHeight < 0;
    const int bits = format.bits;
    if (bits != 1 && bits != 4 && bits != 8 && bits != 16 && bits != 24 && bits != 32)
        return {};
    // Needed besides the limits on the sides: 32767 x 32767 pixels of 32 bits would take about 4
    // GiB.
    if (format.GetImageBytes() > kLargestImage)
        return {};

    // Used only for up to 8 bits, where BI_BITFIELDS is refused, so no masks can lie between
    // header and table. No size is passed in, so the caller must make sure that the whole table is
    // there.
    const auto* table = reinterpret_cast<const uint8_t*>(info) + header.biSize;
    if (header.biCompression == BI_BITFIELDS) {
        if (bits != 16 && bits != 32)
            return {};
        // Larger headers hold the fields themselves, at the same place.
        std::memcpy(format.masks, reinterpret_cast<const uint8_t*>(info) + sizeof(BITMAPINFOHEADER), 12);
        for (uint32_t mask : format.masks) {
            // Without its trailing zeros an unbroken field is one less than a power of two: 0x03E0
            // becomes 0x1F, and 0x1F & 0x20 is 0. A mask of 5 leaves 5 & 6 = 4 and is refused, as
            // is an empty one.
            mask >>= mask ? std::countr_zero(mask) : 0;
            if (!mask || (mask & (mask + 1)) != 0)
                return {};  // the bits of a field lie side by side
        }
    } else if (header.biCompression != BI_RGB) {
        return {};
    } else if (bits == 16) {
        format.masks[0] = 0x7C00;
        format.masks[1] = 0x03E0;
        format.masks[2] = 0x001F;
    }
    if (bits <= 8) {
        // In this mode the table holds 16-bit palette indices instead of RGBQUADs, so it is not
        // read and the default colours stand in.
        if (usage == DIB_PAL_COLORS) {
            format.palette = GetDefaultPalette(bits);
        } else {
            format.palette.resize(GetColourCount(header));
            for (size_t i = 0; i < format.palette.size(); ++i) {
                RGBQUAD colour;
                std::memcpy(&colour, table + i * sizeof colour, sizeof colour);
                format.palette[i] = 0xFF000000u | colour.rgbRed << 16 | colour.rgbGreen << 8 | colour.rgbBlue;
            }
        }
    }
    return format;
}

void CDibFormat::Decode(const uint8_t* row, int first, int count, uint32_t* pixels) const {
    switch (bits) {
        case 32:
            std::memcpy(pixels, row + size_t(first) * 4, size_t(count) * 4);
            // With the usual masks the copy is already right and keeps its top byte, which may
            // carry alpha. Other masks lead to an opaque pixel.
            if (masks[0] != 0xFF0000 || masks[1] != 0xFF00 || masks[2] != 0xFF)
                for (int i = 0; i < count; ++i)
                    pixels[i] = 0xFF000000u | ReadField(pixels[i], masks[0]) << 16 |
                                ReadField(pixels[i], masks[1]) << 8 | ReadField(pixels[i], masks[2]);
            return;
        case 24:
            row += size_t(first) * 3;
            for (int i = 0; i < count; ++i, row += 3)
                pixels[i] = 0xFF000000u | row[2] << 16 | row[1] << 8 | row[0];
            return;
        case 16:
            for (int i = 0; i < count; ++i) {
                const uint8_t* pixel = row + size_t(first + i) * 2;
                const uint32_t value = pixel[0] | pixel[1] << 8;
                pixels[i] = 0xFF000000u | ReadField(value, masks[0]) << 16 | ReadField(value, masks[1]) << 8 |
                            ReadField(value, masks[2]);
            }
            return;
        default:
            for (int i = 0; i < count; ++i) {
                const int bit = (first + i) * bits;
                // The leftmost pixel sits in the highest bits of a byte. With 4 bits, pixel 3
                // starts at bit 12: byte 1, shifted by 8 - 4 - 4 = 0, its lower half.
                const size_t value = row[bit / 8] >> (8 - bits - bit % 8) & ((1 << bits) - 1);
                // A table may be shorter than the depth allows; indices past its end become black.
                pixels[i] = value < palette.size() ? palette[value] : 0xFF000000u;
            }
    }
}

void CDibFormat::Encode(const uint32_t* pixels, int first, int count, uint8_t* row) const {
    switch (bits) {
        case 32:
            for (int i = 0; i < count; ++i) {
                uint32_t value = pixels[i];
                if (masks[0] != 0xFF0000 || masks[1] != 0xFF00 || masks[2] != 0xFF)
                    value = WriteField(value >> 16 & 0xFF, masks[0]) |
                            WriteField(value >> 8 & 0xFF, masks[1]) | WriteField(value & 0xFF, masks[2]);
                std::memcpy(row + size_t(first + i) * 4, &value, 4);
            }
            return;
        case 24:
            row += size_t(first) * 3;
            for (int i = 0; i < count; ++i, row += 3) {
                row[0] = static_cast<uint8_t>(pixels[i]);
                row[1] = static_cast<uint8_t>(pixels[i] >> 8);
                row[2] = static_cast<uint8_t>(pixels[i] >> 16);
            }
            return;
        case 16:
            for (int i = 0; i < count; ++i) {
                const uint32_t value = WriteField(pixels[i] >> 16 & 0xFF, masks[0]) |
                                       WriteField(pixels[i] >> 8 & 0xFF, masks[1]) |
                                       WriteField(pixels[i] & 0xFF, masks[2]);
                row[size_t(first + i) * 2] = static_cast<uint8_t>(value);
                row[size_t(first + i) * 2 + 1] = static_cast<uint8_t>(value >> 8);
            }
            return;
        default: {
            uint32_t last = 0;
            int lastIndex = -1;  // neighbours are often equal
            for (int i = 0; i < count; ++i) {
                // The test for -1 makes the first pixel go through the search even when it equals
                // the initial 0.
                if (lastIndex < 0 || pixels[i] != last) {
                    last = pixels[i];
                    lastIndex = GetNearest(palette, last);
                }
                const int bit = (first + i) * bits, shift = 8 - bits - bit % 8;
                const int mask = ((1 << bits) - 1) << shift;
                // Only the bits of this pixel change, so a run may start or end inside a byte
                // without harming its neighbours.
                row[bit / 8] = static_cast<uint8_t>((row[bit / 8] & ~mask) | (lastIndex << shift & mask));
            }
        }
    }
}
