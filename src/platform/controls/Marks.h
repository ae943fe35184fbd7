// The boxes that are ticked: in check and radio buttons, lists and trees.
#pragma once

#include "platform/kernel/Types.h"

constexpr int kMarkSize = 14;

struct SMarkLook {
    bool enabled = true, hot = false, pressed = false;
};
// state: BST_UNCHECKED, BST_CHECKED or BST_INDETERMINATE. Drawn in the middle of the rectangle.
void DrawCheckMark(HDC dc, const RECT& rect, LRESULT state, const SMarkLook& look);
void DrawRadioMark(HDC dc, const RECT& rect, bool checked, const SMarkLook& look);
