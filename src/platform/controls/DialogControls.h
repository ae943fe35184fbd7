// The classes of this folder that dialogs are made of; RegisterDialogControls calls them all.
#pragma once

void RegisterButton();
void RegisterStatic();
void RegisterEdit();
void RegisterListBox();
void RegisterComboBox();
void RegisterTreeView();
void RegisterListView();
void RegisterDropList();
void RegisterUpDown();
void RegisterSlider();
void RegisterScrollBar();
void RegisterDialog();
