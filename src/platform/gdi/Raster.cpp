#include "platform/gdi/Raster.h"

#include <algorithm>
#include <cstring>

namespace {

// Chooses between two words, bit by bit.
inline uint32_t Choose(uint32_t selector, uint32_t whenSet, uint32_t whenClear) {
    return whenClear ^ (selector & (whenSet ^ whenClear));
}

// A fixed count, so that the compiler makes vector code of it.
constexpr int kBlock = 16;

struct CTable {
    uint32_t bits[8];  // each bit of the truth table, spread over a word

    explicit CTable(uint8_t table) {
        for (int i = 0; i < 8; ++i)
            bits[i] = table >> i & 1 ? 0xFFFFFFFFu : 0;
    }
    uint32_t Combine(uint32_t pattern, uint32_t source, uint32_t target) const {
        const uint32_t with =
            Choose(source, Choose(target, bits[7], bits[6]), Choose(target, bits[5], bits[4]));
        const uint32_t without =
            Choose(source, Choose(target, bits[3], bits[2]), Choose(target, bits[1], bits[0]));
        return Choose(0x00FFFFFF, Choose(pattern, with, without), target);
    }
};

}  // namespace

void CombineRow(uint8_t table, uint32_t* target, const uint32_t* source, const uint32_t* pattern, int count) {
    const CTable combination(table);
    uint32_t block[3][kBlock] = {};
    for (int start = 0; start < count; start += kBlock) {
        const size_t bytes = sizeof(uint32_t) * std::min(kBlock, count - start);
        std::memcpy(block[0], target + start, bytes);
        if (source)
            std::memcpy(block[1], source + start, bytes);
        if (pattern)
            std::memcpy(block[2], pattern + start, bytes);
        for (int i = 0; i < kBlock; ++i)
            block[0][i] = combination.Combine(block[2][i], block[1][i], block[0][i]);
        std::memcpy(target + start, block[0], bytes);
    }
}
