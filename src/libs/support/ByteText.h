// Bytes as text of letters and digits, for places that take text only (base 64).
#pragma once

#include <vector>

#include "libs/foundation/TextString.h"

CTextString BytesToText(const BYTE* bytes, size_t size);
// Line ends and blanks are skipped. False, and bytes unchanged, for anything that BytesToText doesn't write.
bool TextToBytes(const CTextString& text, std::vector<BYTE>* bytes);
