/*
 * Registers the window classes of the dialog controls one after the other, so that later windows
 * find them by name.
 */
#include "platform/controls/DialogControls.h"

#include "platform/controls/Controls.h"

void RegisterDialogControls() {
    RegisterButton();
    RegisterStatic();
    RegisterEdit();
    RegisterListBox();
    RegisterDropList();
    RegisterComboBox();
    RegisterTreeView();
    RegisterListView();
    RegisterUpDown();
    RegisterSlider();
    RegisterScrollBar();
    RegisterDialog();
}
