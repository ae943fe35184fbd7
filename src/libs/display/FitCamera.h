// Finds a camera that shows everything.
#pragma once

#include "libs/display/DrawList.h"

// Looks at all that one camera of the list shows, from the same side as before, or from above the front corner when it
// looked nowhere.
CViewCamera GetFittingCamera(const CDrawList& list, size_t number, const CViewCamera& before);
