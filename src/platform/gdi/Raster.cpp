#include "platform/gdi/Raster.h"

#include <array>
#include <utility>

namespace {

constexpr uint32_t kColours = 0x00FFFFFF;
// A fixed count, so that the compiler makes vector code of it.
constexpr int kBlock = 16;

// Chooses between two words, bit by bit.
constexpr uint32_t Choose(uint32_t selector, uint32_t whenSet, uint32_t whenClear) {
    return whenClear ^ (selector & (whenSet ^ whenClear));
}

// The table is known when this is compiled: what it does not need falls away.
template <uint8_t table>
uint32_t CombinePixel(uint32_t pattern, uint32_t source, uint32_t target) {
    constexpr auto bit = [](int index) { return table >> index & 1 ? 0xFFFFFFFFu : 0; };
    const uint32_t with = Choose(source, Choose(target, bit(7), bit(6)), Choose(target, bit(5), bit(4)));
    const uint32_t without = Choose(source, Choose(target, bit(3), bit(2)), Choose(target, bit(1), bit(0)));
    return Choose(kColours, Choose(pattern, with, without), target);
}

template <uint8_t table>
void CombineSome(uint32_t* __restrict target, const uint32_t* __restrict source,
                 const uint32_t* __restrict pattern, int count) {
    for (int i = 0; i < count; ++i)
        target[i] = CombinePixel<table>(ReadsPattern(table) ? pattern[i] : 0,
                                        ReadsSource(table) ? source[i] : 0, target[i]);
}

template <uint8_t table>
void Combine(uint32_t* target, const uint32_t* source, const uint32_t* pattern, int count) {
    int done = 0;
    for (; done + kBlock <= count; done += kBlock)
        CombineSome<table>(target + done, source + done, pattern + done, kBlock);
    CombineSome<table>(target + done, source + done, pattern + done, count - done);
}

using CCombine = void (*)(uint32_t*, const uint32_t*, const uint32_t*, int);

template <size_t... tables>
constexpr std::array<CCombine, 256> MakeCodes(std::index_sequence<tables...>) {
    return {&Combine<tables>...};
}

}  // namespace

void CombineRow(uint8_t table, uint32_t* target, const uint32_t* source, const uint32_t* pattern, int count) {
    static constexpr std::array<CCombine, 256> codes = MakeCodes(std::make_index_sequence<256>());
    // What a code does not read may be null; any row will do.
    codes[table](target, source ? source : target, pattern ? pattern : target, count);
}
