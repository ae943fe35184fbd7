// Many pictures of one size, drawn by their number.
#pragma once

#include "platform/gdi/Gdi.h"
#include "platform/gdi/Images.h"
#include "platform/kernel/Types.h"

constexpr COLORREF CLR_NONE = 0xFFFFFFFF;     // no mask colour, no background
constexpr COLORREF CLR_DEFAULT = 0xFF000000;  // the colour of the first pixel

constexpr int I_IMAGENONE = -2;  // in place of a number: no picture

constexpr UINT ILC_MASK = 1, ILC_COLOR = 0, ILC_COLOR4 = 4, ILC_COLOR8 = 8, ILC_COLOR16 = 0x10,
               ILC_COLOR24 = 0x18;
constexpr UINT ILC_COLOR32 = 0x20;
HIMAGELIST ImageList_Create(int width, int height, UINT flags, int initial, int grow);
BOOL ImageList_Destroy(HIMAGELIST list);
HIMAGELIST ImageList_Duplicate(HIMAGELIST list);
int ImageList_GetImageCount(HIMAGELIST list);
BOOL ImageList_GetIconSize(HIMAGELIST list, int* width, int* height);

// A strip is cut into images by the list's width. These answer the number of the first new image; -1 on
// failure.
int ImageList_Add(HIMAGELIST list, HBITMAP strip, HBITMAP mask);
int ImageList_AddMasked(HIMAGELIST list, HBITMAP strip, COLORREF mask);
int ImageList_ReplaceIcon(HIMAGELIST list, int index, HICON icon);  // index -1 adds
inline int ImageList_AddIcon(HIMAGELIST list, HICON icon) {
    return ImageList_ReplaceIcon(list, -1, icon);
}
BOOL ImageList_Replace(HIMAGELIST list, int index, HBITMAP image, HBITMAP mask);
BOOL ImageList_Remove(HIMAGELIST list, int index);  // -1: all
// A strip from the resources. mask: the colour that becomes transparent, CLR_NONE or CLR_DEFAULT.
HIMAGELIST ImageList_LoadImageW(HINSTANCE module, LPCWSTR name, int width, int grow, COLORREF mask, UINT type,
                                UINT flags);

constexpr UINT ILD_NORMAL = 0, ILD_TRANSPARENT = 1, ILD_BLEND25 = 2, ILD_FOCUS = 2, ILD_BLEND50 = 4;
constexpr UINT ILD_SELECTED = 4, ILD_MASK = 0x10, ILD_IMAGE = 0x20;
BOOL ImageList_Draw(HIMAGELIST list, int index, HDC dc, int x, int y, UINT style);
// Size 0: the list's own. background CLR_NONE: transparent. foreground: what ILD_BLEND25 and 50 mix in.
BOOL ImageList_DrawEx(HIMAGELIST list, int index, HDC dc, int x, int y, int width, int height,
                      COLORREF background, COLORREF foreground, UINT style);
// Grey and pale, as on a button that cannot be pressed.
BOOL ImageList_DrawDisabled(HIMAGELIST list, int index, HDC dc, int x, int y);
COLORREF ImageList_SetBkColor(HIMAGELIST list, COLORREF colour);
COLORREF ImageList_GetBkColor(HIMAGELIST list);
HICON ImageList_GetIcon(HIMAGELIST list, int index, UINT style);

// One image follows the pointer at a time. Points are in the window that ImageList_DragEnter names.
BOOL ImageList_BeginDrag(HIMAGELIST list, int index, int xHotSpot, int yHotSpot);
BOOL ImageList_DragEnter(HWND window, int x, int y);
BOOL ImageList_DragMove(int x, int y);
BOOL ImageList_DragShowNolock(BOOL show);  // hide it while the window below is painted
BOOL ImageList_DragLeave(HWND window);
void ImageList_EndDrag();
