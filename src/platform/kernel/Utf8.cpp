/*
 * Converts between UTF-8 and wide text, one whole character per wchar_t. Both directions accept
 * any input: ToUtf8 replaces what is no character by U+FFFD, FromUtf8 falls back to single bytes.
 */
#include "platform/kernel/Utf8.h"

#include <cstdint>

namespace {

constexpr bool IsCharacter(uint32_t value) {
    return value < 0x110000 && (value < 0xD800 || value > 0xDFFF);
}

// The length of the sequence at the start of the text, and its character; 0 when it is none.
size_t ReadSequence(std::string_view text, uint32_t* character) {
    const auto first = static_cast<unsigned char>(text[0]);
    if (first < 0x80) {
        *character = first;
        return 1;
    }
    const size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    // 0x80 to 0xBF only continue a sequence, 0xC0 and 0xC1 could only start overlong forms, and a
    // first byte above 0xF4 would lead past 0x10FFFF.
    if (first < 0xC2 || first > 0xF4 || text.size() < length)
        return 0;
    uint32_t value = first & (0x7Fu >> length);
    for (size_t i = 1; i < length; ++i) {
        const auto next = static_cast<unsigned char>(text[i]);
        if ((next & 0xC0) != 0x80)
            return 0;
        value = value << 6 | (next & 0x3F);
    }
    constexpr uint32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    // Refuses overlong forms: E0 80 80 gives 0, which is below the 0x800 that three bytes need.
    if (value < smallest[length] || !IsCharacter(value))
        return 0;
    *character = value;
    return length;
}

}  // namespace

std::string ToUtf8(std::wstring_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (const wchar_t letter : text) {
        uint32_t value = static_cast<uint32_t>(letter);
        if (!IsCharacter(value))
            value = 0xFFFD;
        if (value < 0x80) {
            bytes += static_cast<char>(value);
            continue;
        }
        const int more = value < 0x800 ? 1 : value < 0x10000 ? 2 : 3;
        constexpr uint32_t leads[] = {0, 0xC0, 0xE0, 0xF0};
        // 0x20AC has two more bytes: the lead is E2, then follow 82 and AC.
        bytes += static_cast<char>(leads[more] | value >> (6 * more));
        for (int i = more - 1; i >= 0; --i)
            bytes += static_cast<char>(0x80 | (value >> (6 * i) & 0x3F));
    }
    return bytes;
}

std::wstring FromUtf8(std::string_view text) {
    std::wstring wide;
    wide.reserve(text.size());
    while (!text.empty()) {
        uint32_t character = 0;
        size_t length = ReadSequence(text, &character);
        if (!length) {
            // Takes just this byte and tries again at the next: E9 20 becomes U+00E9 and a blank.
            character = static_cast<unsigned char>(text[0]);
            length = 1;
        }
        wide += static_cast<wchar_t>(character);
        text.remove_prefix(length);
    }
    return wide;
}
