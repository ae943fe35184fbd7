// Unfolds what a view shows into a flat list: down the tree and through references, with the looks, states and
// matrices that count in the end.
#pragma once

#include "libs/display/DrawList.h"

// content: the item to show. control: its camera is the first one of the list; -1 for none. Answers false when there is
// more than can be drawn; the list then holds the beginning.
bool UnfoldScene(int content, int control, CDrawList* list);
