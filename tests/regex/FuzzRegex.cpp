// Any pattern, flags and text: a clear answer or a syntax error, in bounded memory.

#include <cstddef>
#include <cstdint>

#include "regex/RegexPattern.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    // Two bytes of flags, the length of the pattern, the pattern, the text. Short ones, since some patterns
    // take time that doubles with each character.
    if (size < 3 || size > 60)
        return 0;
    const uint32_t flags = static_cast<uint32_t>(data[0] | (data[1] & 3) << 8);
    const size_t length = data[2] % (size - 2);
    const std::wstring pattern(data + 3, data + 3 + length);
    const std::wstring text(data + 3 + length, data + std::min(size, length + 15));
    try {
        const CRegexCompiledPattern compiled(pattern, pattern, flags);
        CRegexMatchResults results;
        std::vector<std::wstring> pieces;
        compiled.MatchText(text, results);
        compiled.SplitText(text.data(), text.data() + text.size(), pieces);
        std::wstring changed = text;
        compiled.SubstituteText(changed, results);
    } catch (const CRegexSyntaxError&) {
    }
    return 0;
}
