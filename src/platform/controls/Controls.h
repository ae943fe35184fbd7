// The controls of the layer. Their classes exist from the first window on.
#pragma once

// Called once by the window tree before it looks for the first class.
void RegisterBarControls();  // toolbar, rebar, status bar, progress, tabs, tooltips, menus, document client
void RegisterDialogControls();  // buttons, edits, texts, lists, trees, combo boxes, up-down, scroll bars, dialogs
