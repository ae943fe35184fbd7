// Text that people copy and paste, also from and to other programs. Without a display it stays in the
// process.
#pragma once

#include <string>

void SetClipboardText(const std::wstring& text);
// Empty when there is none. Waits for the program that has the text, a second at most.
std::wstring GetClipboardText();
