#include "platform/controls/ControlText.h"

#include <algorithm>
#include <cwctype>

namespace {

wint_t Fold(wchar_t c) {
    return std::towlower(static_cast<wint_t>(c));
}

}  // namespace

size_t CopyText(const std::wstring& text, LPWSTR buffer, size_t size) {
    if (!buffer || size == 0) {
        return 0;
    }
    const size_t length = std::min(text.size(), size - 1);
    std::copy_n(text.data(), length, buffer);
    buffer[length] = L'\0';
    return length;
}

bool BeginsWith(const std::wstring& text, const std::wstring& start) {
    return text.size() >= start.size() && CompareWithoutCase(text.substr(0, start.size()), start) == 0;
}

int CompareWithoutCase(const std::wstring& a, const std::wstring& b) {
    const auto [x, y] = std::mismatch(a.begin(), a.end(), b.begin(), b.end(),
                                      [](wchar_t c, wchar_t d) { return Fold(c) == Fold(d); });
    if (x == a.end() || y == b.end()) {
        return static_cast<int>(y == b.end()) - static_cast<int>(x == a.end()) == 0 ? 0
                                                                                    : (x == a.end() ? -1 : 1);
    }
    return Fold(*x) < Fold(*y) ? -1 : 1;
}
