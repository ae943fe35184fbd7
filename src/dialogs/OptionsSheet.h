// The options of a viewer, in pages. What a person accepts counts at once and is kept.
#pragma once

#include "platform/kernel/Types.h"

void ShowOptions(HWND owner, int page);
