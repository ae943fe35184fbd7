// What lists, trees and drop-down lists have in common.
#pragma once

#include <string>

#include "platform/kernel/Types.h"

struct SRowLook {
    bool selected = false, hot = false, focused = false, marked = false, enabled = true;
};
// The ground of a row: selected (paler without the focus), under the pointer, with the mark of the focus.
void DrawRowGround(HDC dc, const RECT& rect, const SRowLook& look);
// A row that is one text.
void DrawTextRow(HDC dc, const RECT& row, const std::wstring& text, const SRowLook& look);
// At the left and half-way up; nothing for a number that the list does not have.
void DrawRowImage(HDC dc, HIMAGELIST images, int index, const RECT& rect);
// Where a key leads from a row (-1: none yet); -1 when it is no key for moving. A page is that many rows.
int FindRowByKey(UINT key, int row, int count, int page);
// A press becomes a drag when the pointer has moved so far.
bool IsDragDistance(POINT from, POINT to);
