// Pictures that buttons and statics show: icons and bitmaps, which stay their caller's.
#pragma once

#include "platform/kernel/Types.h"

SIZE GetControlPictureSize(HGDIOBJ picture, UINT type);
// In the middle of the rectangle; type is IMAGE_ICON or IMAGE_BITMAP.
void DrawControlPicture(HDC dc, const RECT& rect, HGDIOBJ picture, UINT type, bool enabled);
// Templates give the number of a picture in place of a text; 0 when the text is none.
unsigned GetResourceNumber(LPCWSTR text);
