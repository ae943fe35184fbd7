// Narrow text is UTF-8, wide text holds whole characters. Neither depends on the locale.
#pragma once

#include <string>
#include <string_view>

std::string ToUtf8(std::wstring_view text);
// Bytes that are no UTF-8 are read as Latin-1.
std::wstring FromUtf8(std::string_view text);
