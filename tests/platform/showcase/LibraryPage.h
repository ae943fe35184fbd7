// The page with the dialogs of the viewer's resource library.
#pragma once

// The dialog that the page opens first.
void ChooseLibraryDialog(int id);
