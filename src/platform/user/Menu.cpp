/*
 * Implements the Win32 menu and accelerator calls in user space. Menu handles resolve through a
 * process-wide table to shared records, and a submenu is simply another handle stored in an item,
 * so trees are walked by looking handles up again. Calls that address a single item locate it with
 * FindItem, by position or by command, and then read or edit the item in place. Windows keep only
 * menu handles, in their window records. Accelerator tables live in a second handle table, and
 * translating a key consults the window's menu so that disabled commands do not fire.
 */
#include "platform/user/Menu.h"

#include <algorithm>
#include <cwctype>

#include "platform/kernel/HandleTable.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/user/MenuRecord.h"
#include "platform/user/WindowRecord.h"

namespace {

// Doubles as the "no such item" result and as a position past any real item, which is how
// AppendMenuW asks for the end.
constexpr UINT kNone = 0xFFFFFFFF;
// The state bits an item may store; TakeInfo masks the caller's fState with these.
constexpr UINT kStates = MFS_DISABLED | MFS_CHECKED | MFS_HILITE | MFS_DEFAULT;

CHandleTable<CMenuRecord, 4>& GetTable() {
    // Allocated once on first use and never deleted, so the table stays usable while other static
    // objects are being destroyed at exit.
    static auto* const table = new CHandleTable<CMenuRecord, 4>;
    return *table;
}

HMENU ToHandle(uintptr_t handle) {
    return reinterpret_cast<HMENU>(handle);
}

// Result of a lookup: the record that directly holds the item, which may be a nested submenu, and
// the index in it. The shared pointer keeps the record alive even if its handle is destroyed
// meanwhile. The index holds only until items are inserted or erased, and Get may be called only
// when the place tests true.
struct CPlace {
    std::shared_ptr<CMenuRecord> menu;
    size_t index = 0;
    explicit operator bool() const { return menu != nullptr; }
    CMenuItem& Get() const { return menu->items[index]; }
};

// By command also in the submenus.
CPlace FindItem(HMENU handle, UINT item, bool byPosition, int depth = 0) {
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(handle);
    // The depth limit ends the recursion if a menu has been made, directly or indirectly, its own
    // submenu.
    if (!menu || depth > 20)
        return {};
    if (byPosition)
        return item < menu->items.size() ? CPlace{menu, item} : CPlace{};
    // Plain commands on this level are tried first, so they win over an equal id deeper in the
    // tree.
    for (size_t i = 0; i < menu->items.size(); ++i)
        if (!menu->items[i].submenu && menu->items[i].id == item)
            return {menu, i};
    for (size_t i = 0; i < menu->items.size(); ++i) {
        if (!menu->items[i].submenu)
            continue;
        // A popup item can be found by its own id too, but not by 0, the id of a popup that was
        // never given one. Its id is tested before its contents are searched.
        if (menu->items[i].id == item && item)
            return {menu, i};
        if (const CPlace found = FindItem(menu->items[i].submenu, item, false, depth + 1))
            return found;
    }
    return {};
}

CMenuItem MakeItem(UINT flags, UINT_PTR id, LPCWSTR text) {
    CMenuItem item;
    item.type = flags & (MFT_SEPARATOR | MFT_OWNERDRAW | MF_MENUBREAK | MF_MENUBARBREAK | MFT_RADIOCHECK);
    // Grayed and disabled are kept as one state, so either flag sets MFS_DISABLED.
    item.state = (flags & MF_CHECKED ? MFS_CHECKED : 0) | (flags & (MF_GRAYED | MF_DISABLED) ? MFS_DISABLED : 0) |
                 (flags & MF_DEFAULT ? MFS_DEFAULT : 0);
    // For a popup the id argument is really a submenu handle. The item id keeps only its low 32
    // bits, while the full value goes into submenu below.
    item.id = static_cast<UINT>(id);
    if (flags & MF_POPUP)
        item.submenu = reinterpret_cast<HMENU>(id);
    // The text argument has three meanings, chosen by the flags: a bitmap handle, the owner's data
    // for an owner-drawn item, or a string to copy.
    if (flags & MF_BITMAP)
        item.bitmap = reinterpret_cast<HBITMAP>(const_cast<wchar_t*>(text));
    else if (flags & MF_OWNERDRAW)
        item.data = reinterpret_cast<ULONG_PTR>(text);
    else if (text && !item.IsSeparator())
        item.text = text;
    return item;
}

// Turns a parsed template into live menus, one record per level, and returns the handle of the top
// one.
HMENU Build(const std::vector<CMenuTemplate>& entries) {
    const HMENU handle = CreatePopupMenu();
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(handle);
    for (const CMenuTemplate& entry : entries) {
        // MF_POPUP is stripped because a template's id is a number, not a handle; MakeItem would
        // otherwise store it as the submenu. The real submenu is built recursively afterwards, and
        // is empty if the popup has no entries.
        CMenuItem item = MakeItem(entry.flags & ~MF_POPUP, static_cast<UINT>(entry.id), entry.text.c_str());
        if ((entry.flags & MF_POPUP) || !entry.items.empty())
            item.submenu = Build(entry.items);
        menu->items.push_back(std::move(item));
    }
    return handle;
}

// Copies only the fields selected by fMask, so the same code fills a new item and updates an
// existing one without disturbing the rest.
void TakeInfo(const MENUITEMINFOW& info, CMenuItem* item) {
    // The bitmap bit is not stored; GetMenuItemInfoW derives it again from an item that has a
    // bitmap and no text.
    if (info.fMask & (MIIM_TYPE | MIIM_FTYPE))
        item->type = info.fType & ~MFT_BITMAP;
    if (info.fMask & MIIM_STATE)
        item->state = info.fState & kStates;
    if (info.fMask & MIIM_ID)
        item->id = info.wID;
    if (info.fMask & MIIM_SUBMENU)
        item->submenu = info.hSubMenu;
    if (info.fMask & MIIM_CHECKMARKS) {
        item->checked = info.hbmpChecked;
        item->unchecked = info.hbmpUnchecked;
    }
    if (info.fMask & MIIM_DATA)
        item->data = info.dwItemData;
    if (info.fMask & MIIM_BITMAP)
        item->bitmap = info.hbmpItem;
    // With MIIM_TYPE and MFT_BITMAP, dwTypeData carries a bitmap handle instead of a string. It is
    // read last, so it wins over hbmpItem when both are supplied.
    const bool isPicture = (info.fMask & MIIM_TYPE) && (info.fType & MFT_BITMAP);
    if (isPicture)
        item->bitmap = reinterpret_cast<HBITMAP>(info.dwTypeData);
    else if ((info.fMask & (MIIM_TYPE | MIIM_STRING)) && !(info.fType & (MFT_OWNERDRAW | MFT_SEPARATOR)))
        item->text = info.dwTypeData ? info.dwTypeData : L"";
}

}  // namespace

std::shared_ptr<CMenuRecord> FindMenuRecord(HMENU menu) {
    return GetTable().Find(reinterpret_cast<uintptr_t>(menu));
}

// Returns the lowercased character after the first single ampersand, or 0 if there is none. A
// doubled ampersand is a literal one, and the inner increment skips both halves: "A&&B &Cut" gives
// 'c'. Stopping one short of the end keeps that increment within the text.
wchar_t CMenuItem::GetMnemonic() const {
    for (size_t i = 0; i + 1 < text.size(); ++i)
        if (text[i] == L'&' && text[++i] != L'&')
            return static_cast<wchar_t>(towlower(static_cast<wint_t>(text[i])));
    return 0;
}

HMENU CreateMenu() {
    return ToHandle(GetTable().Add(std::make_shared<CMenuRecord>()));
}

HMENU CreatePopupMenu() {
    return CreateMenu();
}

HMENU LoadMenuW(HINSTANCE module, LPCWSTR name) {
    CMenuTemplate menu;
    return ReadMenuTemplate(module, name, &menu) ? Build(menu.items) : nullptr;
}

BOOL DestroyMenu(HMENU handle) {
    // The record leaves the table before its submenus are visited, so a cycle ends when the second
    // removal finds nothing. The local pointer keeps the items alive during the loop.
    const std::shared_ptr<CMenuRecord> menu = GetTable().Remove(reinterpret_cast<uintptr_t>(handle));
    if (!menu)
        return FALSE;
    for (const CMenuItem& item : menu->items)
        if (item.submenu)
            DestroyMenu(item.submenu);
    return TRUE;
}

BOOL IsMenu(HMENU menu) {
    return FindMenuRecord(menu) != nullptr;
}

HMENU GetMenu(HWND handle) {
    const auto window = FindWindowRecord(handle);
    return window ? window->menu : nullptr;
}

BOOL SetMenu(HWND handle, HMENU menu) {
    const auto window = FindWindowRecord(handle);
    // A null menu is accepted and detaches the current one; any other handle must name a live
    // menu. The previous menu is not destroyed and stays with the caller.
    if (!window || !window->IsTopLevel() || (menu && !IsMenu(menu)))
        return FALSE;
    window->menu = menu;
    // Position, size and order stay as they are; the call exists to have the frame recalculated,
    // because a menu bar takes space from the client area.
    return SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                        SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

BOOL DrawMenuBar(HWND window) {
    return RedrawWindow(window, nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME | RDW_NOCHILDREN);
}

HMENU GetSystemMenu(HWND handle, BOOL revert) {
    const auto window = FindWindowRecord(handle);
    if (!window || !(window->style & WS_SYSMENU))
        return nullptr;
    // Reverting discards the customised menu and returns null; the next call without revert builds
    // a fresh one.
    if (revert && window->systemMenu) {
        DestroyMenu(window->systemMenu);
        window->systemMenu = nullptr;
        return nullptr;
    }
    // Built on first request, and again if the stored handle no longer names a live menu.
    if (!IsMenu(window->systemMenu)) {
        const HMENU menu = window->systemMenu = CreatePopupMenu();
        AppendMenuW(menu, MF_STRING, SC_RESTORE, L"&Restore");
        AppendMenuW(menu, MF_STRING, SC_MINIMIZE, L"Mi&nimize");
        AppendMenuW(menu, MF_STRING, SC_MAXIMIZE, L"Ma&ximize");
        AppendMenuW(menu, MF_SEPARATOR, 0, nullptr);
        AppendMenuW(menu, MF_STRING, SC_CLOSE, L"&Close\tCtrl+F4");
        SetMenuDefaultItem(menu, SC_CLOSE, FALSE);
    }
    // Enabled states are refreshed on every call, since the window may have changed since the last
    // one. A maximized window with both boxes gets Restore and Minimize enabled and Maximize
    // grayed.
    const bool isNormal = !IsIconic(handle) && !IsZoomed(handle);
    const auto enable = [&](UINT command, bool on) {
        EnableMenuItem(window->systemMenu, command, MF_BYCOMMAND | (on ? MF_ENABLED : MF_GRAYED));
    };
    enable(SC_RESTORE, !isNormal);
    enable(SC_MINIMIZE, (window->style & WS_MINIMIZEBOX) && !IsIconic(handle));
    enable(SC_MAXIMIZE, (window->style & WS_MAXIMIZEBOX) && !IsZoomed(handle));
    return window->systemMenu;
}

HMENU GetSubMenu(HMENU menu, int position) {
    // A negative position becomes a huge unsigned value and fails the range check in FindItem.
    const CPlace place = FindItem(menu, static_cast<UINT>(position), true);
    return place ? place.Get().submenu : nullptr;
}

int GetMenuItemCount(HMENU handle) {
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(handle);
    return menu ? static_cast<int>(menu->items.size()) : -1;
}

UINT GetMenuItemID(HMENU menu, int position) {
    const CPlace place = FindItem(menu, static_cast<UINT>(position), true);
    // An item that opens a submenu reports kNone, the same as a missing one.
    return place && !place.Get().submenu ? place.Get().id : kNone;
}

UINT GetMenuState(HMENU menu, UINT item, UINT flags) {
    const CPlace place = FindItem(menu, item, flags & MF_BYPOSITION);
    if (!place)
        return kNone;
    const CMenuItem& found = place.Get();
    const UINT state = (found.type & ~MFT_RADIOCHECK) | (found.state & MFS_CHECKED) | (found.state & MFS_DISABLED ? MF_GRAYED : 0u);
    // For a submenu the low byte holds the flags and the bits above it the item count: three items
    // and no other flags give 0x310, where 0x10 is MF_POPUP.
    return found.submenu ? (state & 0xFF) | MF_POPUP | static_cast<UINT>(GetMenuItemCount(found.submenu)) << 8 : state;
}

int GetMenuStringW(HMENU menu, UINT item, LPWSTR text, int size, UINT flags) {
    const CPlace place = FindItem(menu, item, flags & MF_BYPOSITION);
    if (!place)
        return 0;
    const std::wstring& found = place.Get().text;
    // Without a buffer the full length is returned, not counting the terminator.
    if (!text || size <= 0)
        return static_cast<int>(found.size());
    // One place is reserved for the terminator: "Close" with size 4 yields "Clo" and returns 3.
    const size_t length = found.copy(text, static_cast<size_t>(size) - 1);
    text[length] = L'\0';
    return static_cast<int>(length);
}

BOOL AppendMenuW(HMENU menu, UINT flags, UINT_PTR id, LPCWSTR text) {
    return InsertMenuW(menu, kNone, flags | MF_BYPOSITION, id, text);
}

// Inserts before the found item, in whichever nested menu holds it. A position past the end
// appends to the given menu, while an unknown command fails.
BOOL InsertMenuW(HMENU handle, UINT item, UINT flags, UINT_PTR id, LPCWSTR text) {
    const CPlace place = FindItem(handle, item, flags & MF_BYPOSITION);
    const std::shared_ptr<CMenuRecord> menu = place ? place.menu : FindMenuRecord(handle);
    if (!menu || (!place && !(flags & MF_BYPOSITION)))
        return FALSE;
    const auto at = menu->items.begin() + static_cast<std::ptrdiff_t>(place ? place.index : menu->items.size());
    menu->items.insert(at, MakeItem(flags, id, text));
    return TRUE;
}

BOOL InsertMenuItemW(HMENU handle, UINT item, BOOL byPosition, const MENUITEMINFOW* info) {
    const CPlace place = FindItem(handle, item, byPosition);
    const std::shared_ptr<CMenuRecord> menu = place ? place.menu : FindMenuRecord(handle);
    if (!menu || !info)
        return FALSE;
    CMenuItem made;
    TakeInfo(*info, &made);
    // When nothing is found the item goes to the end, for an unknown command as well as for a
    // position out of range.
    menu->items.insert(menu->items.begin() + static_cast<std::ptrdiff_t>(place ? place.index : menu->items.size()), made);
    return TRUE;
}

// Replaces the whole item, so earlier state, check bitmaps and data are lost unless the flags
// supply them again.
BOOL ModifyMenuW(HMENU menu, UINT item, UINT flags, UINT_PTR id, LPCWSTR text) {
    const CPlace place = FindItem(menu, item, flags & MF_BYPOSITION);
    if (!place)
        return FALSE;
    CMenuItem made = MakeItem(flags, id, text);
    // The old submenu is destroyed unless the new item carries the same handle, which must then
    // stay alive.
    if (place.Get().submenu && place.Get().submenu != made.submenu)
        DestroyMenu(place.Get().submenu);
    place.Get() = made;
    return TRUE;
}

BOOL DeleteMenu(HMENU menu, UINT item, UINT flags) {
    const CPlace place = FindItem(menu, item, flags & MF_BYPOSITION);
    if (!place)
        return FALSE;
    // The handle is read before the removal, because erasing the item makes the place's index
    // stale.
    const HMENU submenu = place.Get().submenu;
    RemoveMenu(menu, item, flags);
    if (submenu)
        DestroyMenu(submenu);
    return TRUE;
}

// Only detaches the item. A submenu it opened keeps its handle and can be used again, which is the
// difference from DeleteMenu.
BOOL RemoveMenu(HMENU menu, UINT item, UINT flags) {
    const CPlace place = FindItem(menu, item, flags & MF_BYPOSITION);
    if (!place)
        return FALSE;
    place.menu->items.erase(place.menu->items.begin() + static_cast<std::ptrdiff_t>(place.index));
    return TRUE;
}

int EnableMenuItem(HMENU menu, UINT item, UINT flags) {
    const CPlace place = FindItem(menu, item, flags & MF_BYPOSITION);
    if (!place)
        return -1;
    UINT& state = place.Get().state;
    // Returns the former state; MF_ENABLED is 0, so a missing item is told apart by -1.
    const int before = state & MFS_DISABLED ? MF_GRAYED : MF_ENABLED;
    state = flags & (MF_GRAYED | MF_DISABLED) ? state | MFS_DISABLED : state & ~MFS_DISABLED;
    return before;
}

DWORD CheckMenuItem(HMENU menu, UINT item, UINT flags) {
    const CPlace place = FindItem(menu, item, flags & MF_BYPOSITION);
    if (!place)
        return kNone;
    UINT& state = place.Get().state;
    const DWORD before = state & MFS_CHECKED;
    state = flags & MF_CHECKED ? state | MFS_CHECKED : state & ~MFS_CHECKED;
    return before;
}

BOOL CheckMenuRadioItem(HMENU menu, UINT first, UINT last, UINT checked, UINT flags) {
    bool found = false;
    // Ids or positions with no item are skipped. The kNone test stops the loop before the counter
    // could wrap to 0 when last is the largest value.
    for (UINT item = first; item <= last && item != kNone; ++item) {
        const CPlace place = FindItem(menu, item, flags & MF_BYPOSITION);
        if (!place)
            continue;
        CMenuItem& at = place.Get();
        // With first 10, last 12 and checked 11, items 10 and 12 lose their check mark and 11
        // gains one. The radio style is added to 11 but never taken from the others.
        at.state = item == checked ? at.state | MFS_CHECKED : at.state & ~MFS_CHECKED;
        at.type = item == checked ? at.type | MFT_RADIOCHECK : at.type;
        found = found || item == checked;
    }
    return found;
}

BOOL GetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, MENUITEMINFOW* info) {
    const CPlace place = FindItem(menu, item, byPosition);
    if (!place || !info)
        return FALSE;
    const CMenuItem& found = place.Get();
    if (info->fMask & (MIIM_TYPE | MIIM_FTYPE))
        info->fType = found.type | (found.bitmap && found.text.empty() ? MFT_BITMAP : 0);
    if (info->fMask & MIIM_STATE)
        info->fState = found.state;
    if (info->fMask & MIIM_ID)
        info->wID = found.id;
    if (info->fMask & MIIM_SUBMENU)
        info->hSubMenu = found.submenu;
    if (info->fMask & MIIM_CHECKMARKS) {
        info->hbmpChecked = found.checked;
        info->hbmpUnchecked = found.unchecked;
    }
    if (info->fMask & MIIM_DATA)
        info->dwItemData = found.data;
    if (info->fMask & MIIM_BITMAP)
        info->hbmpItem = found.bitmap;
    if (info->fMask & (MIIM_TYPE | MIIM_STRING)) {
        // On input cch is the buffer size including the terminator; on output it is the number of
        // characters copied. Without a buffer it receives the full length, so a caller needs to
        // allocate one more than that.
        if (info->dwTypeData && info->cch > 0) {
            const size_t length = found.text.copy(info->dwTypeData, info->cch - 1);
            info->dwTypeData[length] = L'\0';
            info->cch = static_cast<UINT>(length);
        } else {
            info->cch = static_cast<UINT>(found.text.size());
        }
    }
    return TRUE;
}

BOOL SetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFOW* info) {
    const CPlace place = FindItem(menu, item, byPosition);
    if (!place || !info)
        return FALSE;
    // Swapping the submenu here just overwrites the handle; the old submenu is not destroyed,
    // unlike in ModifyMenuW.
    TakeInfo(*info, &place.Get());
    return TRUE;
}

UINT GetMenuDefaultItem(HMENU handle, UINT byPosition, UINT) {
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(handle);
    // Looks only at this menu's own items, not into submenus; a dead handle skips the loop and
    // gives kNone.
    for (size_t i = 0; menu && i < menu->items.size(); ++i)
        if (menu->items[i].state & MFS_DEFAULT)
            return byPosition ? static_cast<UINT>(i) : menu->items[i].id;
    return kNone;
}

BOOL SetMenuDefaultItem(HMENU handle, UINT item, UINT byPosition) {
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(handle);
    if (!menu)
        return FALSE;
    // Clearing first leaves this menu with at most one default. Passing kNone therefore removes
    // the default, and counts as success.
    for (CMenuItem& each : menu->items)
        each.state &= ~MFS_DEFAULT;
    const CPlace place = FindItem(handle, item, byPosition);
    if (place)
        place.Get().state |= MFS_DEFAULT;
    return place || item == kNone;
}

// --- Accelerators ---

namespace {

struct CAcceleratorTable {
    std::vector<ACCEL> keys;
};

CHandleTable<CAcceleratorTable, 6>& GetAcceleratorTables() {
    static auto* const table = new CHandleTable<CAcceleratorTable, 6>;
    return *table;
}

// A disabled command answers to its key no more than to the mouse.
bool IsCommandEnabled(HWND window, UINT command) {
    const CPlace place = FindItem(GetMenu(window), command, false);
    // A command that appears nowhere in the window's menu counts as enabled, so accelerators work
    // without a matching item.
    return !place || place.Get().IsEnabled();
}

}  // namespace

HACCEL LoadAcceleratorsW(HINSTANCE module, LPCWSTR name) {
    std::vector<ACCEL> keys;
    // A resource with no entries also gives null, because the create call rejects a count of 0.
    return ReadAccelerators(module, name, &keys) ? CreateAcceleratorTableW(keys.data(), static_cast<int>(keys.size())) : nullptr;
}

HACCEL CreateAcceleratorTableW(const ACCEL* accelerators, int count) {
    if (!accelerators || count <= 0)
        return nullptr;
    auto table = std::make_shared<CAcceleratorTable>();
    // The entries are copied, so the caller's array need not outlive the call.
    table->keys.assign(accelerators, accelerators + count);
    return reinterpret_cast<HACCEL>(GetAcceleratorTables().Add(std::move(table)));
}

BOOL DestroyAcceleratorTable(HACCEL accelerators) {
    return GetAcceleratorTables().Remove(reinterpret_cast<uintptr_t>(accelerators)) != nullptr;
}

// Returns 1 when the message matched an entry and must not be processed further, 0 otherwise. The
// first matching entry wins.
int TranslateAcceleratorW(HWND window, HACCEL accelerators, MSG* message) {
    const bool isKey = message->message == WM_KEYDOWN || message->message == WM_SYSKEYDOWN;
    if (!isKey && message->message != WM_CHAR && message->message != WM_SYSCHAR)
        return 0;
    const auto table = GetAcceleratorTables().Find(reinterpret_cast<uintptr_t>(accelerators));
    if (!table || !IsWindow(window))
        return 0;
    // GetKeyState is negative while a key is down. The bits are those used in fVirt, so the two
    // can be compared directly.
    const BYTE held = (GetKeyState(VK_SHIFT) < 0 ? FSHIFT : 0) | (GetKeyState(VK_CONTROL) < 0 ? FCONTROL : 0) |
                      (GetKeyState(VK_MENU) < 0 ? FALT : 0);
    for (const ACCEL& key : table->keys) {
        // Virtual-key entries match key-down messages and need exactly the listed modifiers: a
        // Ctrl+S entry ignores Ctrl+Shift+S. Character entries match character messages and
        // compare only Alt, since Shift and Ctrl have already shaped the character.
        const bool fits = key.fVirt & FVIRTKEY ? isKey && (key.fVirt & (FSHIFT | FCONTROL | FALT)) == held
                                               : !isKey && ((key.fVirt ^ held) & FALT) == 0;
        if (!fits || key.key != message->wParam)
            continue;
        // A disabled command is not sent, yet the key still counts as handled. The 1 in the high
        // word tells the window that the command came from an accelerator.
        if (IsCommandEnabled(window, key.cmd))
            SendMessageW(window, IsSystemCommand(key.cmd) ? WM_SYSCOMMAND : WM_COMMAND, MAKEWPARAM(key.cmd, 1), 0);
        return 1;
    }
    return 0;
}
