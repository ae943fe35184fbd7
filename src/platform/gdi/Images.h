// Icons, cursors, and the pictures of the resources.
#pragma once

#include "platform/gdi/Gdi.h"
#include "platform/kernel/Types.h"

constexpr UINT IMAGE_BITMAP = 0, IMAGE_ICON = 1, IMAGE_CURSOR = 2;
constexpr UINT LR_DEFAULTCOLOR = 0, LR_COPYDELETEORG = 8;
constexpr UINT LR_LOADTRANSPARENT = 0x20;     // the colour of the first pixel becomes COLOR_WINDOW
constexpr UINT LR_DEFAULTSIZE = 0x40;         // 32 x 32 for icons and cursors without a size
constexpr UINT LR_LOADMAP3DCOLORS = 0x1000;   // three greys become COLOR_3DSHADOW, 3DFACE and 3DLIGHT
constexpr UINT LR_CREATEDIBSECTION = 0x2000;  // pictures always keep their depth; the flag changes nothing
// Size 0: the picture's own. Null when there is no such resource.
HANDLE LoadImageW(HINSTANCE module, LPCWSTR name, UINT type, int width, int height, UINT flags);
HBITMAP LoadBitmapW(HINSTANCE module, LPCWSTR name);
// Draws a bitmap with its opacity. BitBlt copies colours only.
BOOL DrawBitmap(HDC dc, int x, int y, HBITMAP bitmap);
// These two answer the same handle at each call, and it is never destroyed.
HICON LoadIconW(HINSTANCE module, LPCWSTR name);
HCURSOR LoadCursorW(HINSTANCE module, LPCWSTR name);
// type as in LoadImageW; size 0 keeps it.
HANDLE CopyImage(HANDLE image, UINT type, int width, int height, UINT flags);

// System cursors and icons: module is null.
inline const LPCWSTR IDC_ARROW = MAKEINTRESOURCEW(0x7F00), IDC_IBEAM = MAKEINTRESOURCEW(0x7F01);
inline const LPCWSTR IDC_WAIT = MAKEINTRESOURCEW(0x7F02), IDC_CROSS = MAKEINTRESOURCEW(0x7F03);
inline const LPCWSTR IDC_SIZENWSE = MAKEINTRESOURCEW(0x7F82), IDC_SIZENESW = MAKEINTRESOURCEW(0x7F83);
inline const LPCWSTR IDC_SIZEWE = MAKEINTRESOURCEW(0x7F84), IDC_SIZENS = MAKEINTRESOURCEW(0x7F85);
inline const LPCWSTR IDC_SIZEALL = MAKEINTRESOURCEW(0x7F86), IDC_NO = MAKEINTRESOURCEW(0x7F88);
inline const LPCWSTR IDC_HAND = MAKEINTRESOURCEW(0x7F89), IDC_APPSTARTING = MAKEINTRESOURCEW(0x7F8A);
inline const LPCWSTR IDC_HELP = MAKEINTRESOURCEW(0x7F8B);
inline const LPCWSTR IDI_APPLICATION = MAKEINTRESOURCEW(0x7F00), IDI_ERROR = MAKEINTRESOURCEW(0x7F01);
inline const LPCWSTR IDI_HAND = IDI_ERROR, IDI_QUESTION = MAKEINTRESOURCEW(0x7F02);
inline const LPCWSTR IDI_WARNING = MAKEINTRESOURCEW(0x7F03), IDI_EXCLAMATION = IDI_WARNING;
inline const LPCWSTR IDI_INFORMATION = MAKEINTRESOURCEW(0x7F04), IDI_ASTERISK = IDI_INFORMATION;

struct ICONINFO {
    BOOL fIcon;  // false: a cursor, whose hot spot counts
    DWORD xHotspot, yHotspot;
    HBITMAP
    hbmMask;  // 1 where the screen shows through; without a colour bitmap twice as high: AND, then XOR
    HBITMAP hbmColor;  // 32 bits with alpha, or colours under the mask
};
// Copies the bitmaps. Null when they are missing or do not fit each other.
HICON CreateIconIndirect(const ICONINFO* info);
BOOL GetIconInfo(HICON icon, ICONINFO* info);  // the caller deletes both bitmaps
HICON CopyIcon(HICON icon);
BOOL DestroyIcon(HICON icon);  // shared ones stay
BOOL DestroyCursor(HCURSOR cursor);

constexpr UINT DI_MASK = 1, DI_IMAGE = 2, DI_NORMAL = 3, DI_DEFAULTSIZE = 8;
BOOL DrawIcon(HDC dc, int x, int y, HICON icon);
// Size 0: the icon's own. Takes the picture of the icon that fits best.
BOOL DrawIconEx(HDC dc, int x, int y, HICON icon, int width, int height, UINT step, HBRUSH flickerFree,
                UINT flags);
