// The pages with what is in the viewer's resource library.
#pragma once

#include "platform/kernel/Types.h"

HMODULE GetViewerLibrary();
// The dialog that the page opens first.
void ChooseLibraryDialog(int id);
