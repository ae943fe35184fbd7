// Asks for one line of text.
#pragma once

#include <string>

#include "platform/kernel/Types.h"

// text: in and out. False when the person cancels; the answer is never empty.
bool AskForName(HWND owner, const std::wstring& title, const std::wstring& question, std::wstring* text);
