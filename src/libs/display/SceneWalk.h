// Unfolds what a view shows into a flat list: down the tree and through references, with the looks, states and
// matrices that count in the end.
#pragma once

#include "libs/display/DrawList.h"

// content: the item to show. control: its camera is the first one of the list; -1 for none. Answers false when there is
// more than can be drawn; the list then holds the beginning.
bool UnfoldScene(int content, int control, CDrawList* list);

// Takes over what has changed about some objects: looks, placement, geometry. Far quicker than the whole way, but only for
// what leaves the list as long as it is. Then the former state of each changed entry is appended to before, with its place;
// false, and nothing said about the list, when it has to be unfolded again.
bool UpdateList(const std::vector<int>& changed, int control, CDrawList* list,
                std::vector<std::pair<size_t, CDrawItem>>* before);
