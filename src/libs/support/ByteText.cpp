/*
 * Turns bytes into base 64 text and back, with one table of signs for both directions. Three bytes
 * make a group of 24 bits, which is cut into four signs of 6 bits each.
 */
#include "libs/support/ByteText.h"

#include <algorithm>
#include <cwchar>

static constexpr wchar_t kSigns[] = L"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

CTextString BytesToText(const BYTE* bytes, size_t size) {
    std::wstring text;
    text.reserve((size + 2) / 3 * 4);
    for (size_t at = 0; at < size; at += 3) {
        const size_t count = std::min<size_t>(3, size - at);
        uint32_t group = 0;
        for (size_t i = 0; i < 3; ++i)
            group = group << 8 | (i < count ? bytes[at + i] : 0u);
        // A short last group ends in fillers: the byte 0x41 alone makes the group 0x410000 and the
        // text "QQ==".
        for (size_t i = 0; i < 4; ++i)
            text += i <= count ? kSigns[group >> (18 - 6 * i) & 63] : L'=';
    }
    return text;
}

bool TextToBytes(const CTextString& text, std::vector<BYTE>* bytes) {
    std::vector<BYTE> result;
    uint32_t group = 0;
    int signs = 0, fillers = 0;
    for (const wchar_t sign : text.GetString()) {
        if (sign == L' ' || sign == L'\t' || sign == L'\r' || sign == L'\n')
            continue;
        // A zero character is ruled out first, because wcschr would find the closing zero of the
        // table.
        const wchar_t* const found = sign ? std::wcschr(kSigns, sign) : nullptr;
        // A filler may stand in the third or fourth place only, and nothing but a filler may
        // follow it.
        if (sign == L'=' ? signs % 4 < 2 : !found || fillers > 0)
            return false;
        fillers += sign == L'=';
        group = group << 6 | (found ? uint32_t(found - kSigns) : 0u);
        if (++signs % 4 == 0)
            for (int i = 0; i < 3 - fillers; ++i)
                result.push_back(BYTE(group >> (16 - 8 * i)));
    }
    // What a last group does not need must be zero.
    if (signs % 4 != 0 || (fillers > 0 && group & (fillers == 1 ? 0xFFu : 0xFFFFu)))
        return false;
    *bytes = std::move(result);
    return true;
}
