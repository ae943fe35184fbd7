// What stands at the left of the documents: a title, and below it the tree of the active document's parts.
#pragma once

#include "platform/kernel/Types.h"

// For the table of makers. The window owns all that belongs to it.
HWND MakeSidePane(HWND frame);
