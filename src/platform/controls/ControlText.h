// Small operations on the texts of controls.
#pragma once

#include <string>

#include "platform/kernel/Types.h"

// Fills a caller's buffer, cut to its size, with a closing zero. Answers the characters that were copied.
size_t CopyText(const std::wstring& text, LPWSTR buffer, size_t size);
// Both without letter case.
bool BeginsWith(const std::wstring& text, const std::wstring& start);
int CompareWithoutCase(const std::wstring& a, const std::wstring& b);
