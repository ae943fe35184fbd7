// Menus: what they hold, how a person chooses from them, and the keys that stand for their commands.
//
// Tracking runs a loop of its own that goes on serving timers, painting and messages of other threads. The choice arrives
// as WM_COMMAND at the owner. Open menus are windows of the class "#32768".
#pragma once

#include "platform/user/User.h"

constexpr UINT MF_STRING = 0, MF_ENABLED = 0, MF_BYCOMMAND = 0, MF_GRAYED = 1, MF_DISABLED = 2, MF_BITMAP = 4,
               MF_CHECKED = 8, MF_UNCHECKED = 0, MF_POPUP = 0x10, MF_MENUBARBREAK = 0x20, MF_MENUBREAK = 0x40,
               MF_HILITE = 0x80, MF_OWNERDRAW = 0x100, MF_BYPOSITION = 0x400, MF_SEPARATOR = 0x800, MF_DEFAULT = 0x1000,
               MF_SYSMENU = 0x2000, MF_MOUSESELECT = 0x8000;
constexpr UINT MFT_STRING = 0, MFT_BITMAP = 4, MFT_OWNERDRAW = 0x100, MFT_RADIOCHECK = 0x200, MFT_SEPARATOR = 0x800;
constexpr UINT MFS_ENABLED = 0, MFS_GRAYED = 3, MFS_DISABLED = 3, MFS_CHECKED = 8, MFS_HILITE = 0x80, MFS_DEFAULT = 0x1000;
constexpr UINT MIIM_STATE = 1, MIIM_ID = 2, MIIM_SUBMENU = 4, MIIM_CHECKMARKS = 8, MIIM_TYPE = 0x10, MIIM_DATA = 0x20,
               MIIM_STRING = 0x40, MIIM_BITMAP = 0x80, MIIM_FTYPE = 0x100;
struct MENUITEMINFOW {
    UINT cbSize, fMask, fType, fState, wID;
    HMENU hSubMenu;
    HBITMAP hbmpChecked, hbmpUnchecked;
    ULONG_PTR dwItemData;
    LPWSTR dwTypeData;
    UINT cch;
    HBITMAP hbmpItem;  // shown in front of the text
};
using MENUITEMINFO = MENUITEMINFOW;

HMENU CreateMenu();
HMENU CreatePopupMenu();
HMENU LoadMenuW(HINSTANCE module, LPCWSTR name);
BOOL DestroyMenu(HMENU menu);  // with its submenus; one that is open closes first
BOOL IsMenu(HMENU menu);
HMENU GetMenu(HWND window);
BOOL SetMenu(HWND window, HMENU menu);
BOOL DrawMenuBar(HWND window);
HMENU GetSystemMenu(HWND window, BOOL revert);
HMENU GetSubMenu(HMENU menu, int position);
int GetMenuItemCount(HMENU menu);                   // -1 for none
UINT GetMenuItemID(HMENU menu, int position);       // 0xFFFFFFFF for a submenu
UINT GetMenuState(HMENU menu, UINT item, UINT flags);  // 0xFFFFFFFF for none
int GetMenuStringW(HMENU menu, UINT item, LPWSTR text, int size, UINT flags);
// Behind the end: at the end.
BOOL AppendMenuW(HMENU menu, UINT flags, UINT_PTR id, LPCWSTR text);
BOOL InsertMenuW(HMENU menu, UINT item, UINT flags, UINT_PTR id, LPCWSTR text);
BOOL InsertMenuItemW(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFOW* info);
BOOL ModifyMenuW(HMENU menu, UINT item, UINT flags, UINT_PTR id, LPCWSTR text);
BOOL DeleteMenu(HMENU menu, UINT item, UINT flags);
BOOL RemoveMenu(HMENU menu, UINT item, UINT flags);  // leaves the submenu alive
int EnableMenuItem(HMENU menu, UINT item, UINT flags);  // answers the state before, -1 for none
DWORD CheckMenuItem(HMENU menu, UINT item, UINT flags);
BOOL CheckMenuRadioItem(HMENU menu, UINT first, UINT last, UINT checked, UINT flags);
BOOL GetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, MENUITEMINFOW* info);
BOOL SetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFOW* info);
UINT GetMenuDefaultItem(HMENU menu, UINT byPosition, UINT flags);
BOOL SetMenuDefaultItem(HMENU menu, UINT item, UINT byPosition);

constexpr UINT TPM_LEFTBUTTON = 0, TPM_RIGHTBUTTON = 2, TPM_LEFTALIGN = 0, TPM_CENTERALIGN = 4, TPM_RIGHTALIGN = 8,
               TPM_TOPALIGN = 0, TPM_VCENTERALIGN = 0x10, TPM_BOTTOMALIGN = 0x20, TPM_HORIZONTAL = 0, TPM_VERTICAL = 0x40,
               TPM_NONOTIFY = 0x80, TPM_RETURNCMD = 0x100;
struct TPMPARAMS {
    UINT cbSize;
    RECT rcExclude;  // not to be covered, on the desktop
};
BOOL TrackPopupMenu(HMENU menu, UINT flags, int x, int y, int reserved, HWND owner, const RECT* rect);
BOOL TrackPopupMenuEx(HMENU menu, UINT flags, int x, int y, HWND owner, TPMPARAMS* params);
BOOL EndMenu();  // closes what the thread has open
// What WM_MENUCHAR answers.
constexpr LRESULT MNC_IGNORE = 0, MNC_CLOSE = 1, MNC_EXECUTE = 2, MNC_SELECT = 3;

HACCEL LoadAcceleratorsW(HINSTANCE module, LPCWSTR name);
struct ACCEL;
HACCEL CreateAcceleratorTableW(const ACCEL* accelerators, int count);
BOOL DestroyAcceleratorTable(HACCEL accelerators);
// Sends WM_COMMAND with a high word of 1 when the key is one of them.
int TranslateAcceleratorW(HWND window, HACCEL accelerators, MSG* message);

// Commands of the system menu have numbers of their own, and arrive as WM_SYSCOMMAND.
constexpr bool IsSystemCommand(UINT command) {
    return command >= 0xF000 && command < 0xF1F0;
}
