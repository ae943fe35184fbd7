// Files that a person drags from another program into a window. A window that accepts them gets WM_DROPFILES, whose
// wParam is the HDROP.
#pragma once

#include <string>
#include <vector>

#include "platform/kernel/Types.h"

void DragAcceptFiles(HWND window, BOOL accept);
// With index 0xFFFFFFFF the number of files; else the length of the path, which is cut at the buffer's size.
UINT DragQueryFileW(HDROP drop, UINT index, LPWSTR path, UINT size);
// Where they were let go, in the client area. False when it was outside of it.
BOOL DragQueryPoint(HDROP drop, POINT* point);
void DragFinish(HDROP drop);

// --- For the display ---
// The window at this point, or the next above it, that accepts files; null when none does.
HWND FindFileTarget(HWND topLevel, POINT desktop);
void FeedDroppedFiles(HWND target, POINT desktop, std::vector<std::wstring> paths);
