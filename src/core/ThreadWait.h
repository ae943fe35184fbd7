// Waiting on a thread that has windows: what other threads send to them is answered meanwhile.
#pragma once

#include <vector>

#include "platform/kernel/Types.h"

// Until one of the handles is signalled; answers its index, or -1 when a handle cannot be waited for.
int WaitWithMessageLoop(const std::vector<HANDLE>& handles);
