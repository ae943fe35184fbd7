// What the parts of the dialog manager share.
#pragma once

#include "platform/kernel/Types.h"

bool IsDialogWindow(HWND window);
// Gives a control the focus; the text of a field is selected.
void FocusDialogControl(HWND control);
// The button that Enter would press now looks so.
void UpdateDefaultButton(HWND dialog);
// The top-level window above, which a dialog of the window blocks.
HWND GetDialogOwner(HWND window);
// Makes the client area this large, around the same middle. Answers the size of the whole window.
SIZE ResizeDialog(HWND dialog, int clientWidth, int clientHeight);
