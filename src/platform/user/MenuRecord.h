// What a menu holds. Internal to the system layer.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/user/Menu.h"

struct CMenuItem {
    UINT type = 0;   // MFT_ bits
    UINT state = 0;  // MFS_ bits
    UINT id = 0;
    HMENU submenu = nullptr;
    HBITMAP checked = nullptr, unchecked = nullptr, bitmap = nullptr;
    ULONG_PTR data = 0;
    std::wstring text;  // with its shortcut behind a tab

    bool IsSeparator() const { return type & MFT_SEPARATOR; }
    bool IsEnabled() const { return !IsSeparator() && !(state & MFS_DISABLED); }
    std::wstring GetLabel() const { return text.substr(0, text.find(L'\t')); }
    std::wstring GetShortcut() const {
        const size_t tab = text.find(L'\t');
        return tab == std::wstring::npos ? std::wstring() : text.substr(tab + 1);
    }
    // The letter behind "&", in lower case; 0 for none.
    wchar_t GetMnemonic() const;
};

struct CMenuRecord {
    std::vector<CMenuItem> items;
};

std::shared_ptr<CMenuRecord> FindMenuRecord(HMENU menu);

// Follows the pointer and the keys through open menus. line: the window whose menu line is open, with the item to begin
// with; else null. Answers the command that was chosen; 0 for none.
struct CMenuStart {
    HMENU menu = nullptr;
    HWND owner = nullptr;
    UINT flags = 0;
    POINT point{};       // on the desktop
    RECT exclude{};      // is not covered
    HWND line = nullptr;
    int lineItem = -1;
    bool byKey = false;  // the first item is selected at once
};
UINT TrackMenus(const CMenuStart& start);
// The items of a menu line on the desktop.
std::vector<RECT> GetMenuLineRects(HWND window);
int FindMenuLineItem(HWND window, POINT desktop);  // -1: none
void SetOpenLineItem(HWND window, int item);  // -1: none
// A maximised document has no title bar: its buttons lie at the end of the frame's menu line. Null: none.
void ShowDocumentButtons(HWND frame, HWND document);
