// The tree. Items are handles; a handle of a deleted item answers as gone. Several items can carry
// TVIS_SELECTED, independent of the caret. Steps to the next, previous and parent item, and to a row's
// neighbours, cost the same in a tree of any size.
#pragma once

#include "platform/user/User.h"

constexpr LPCWSTR WC_TREEVIEWW = L"SysTreeView32";

// Styles.
constexpr DWORD TVS_HASBUTTONS = 0x1;        // branches can be opened and closed with the mouse
constexpr DWORD TVS_HASLINES = 0x2;          // accepted; depth shows by place alone
constexpr DWORD TVS_LINESATROOT = 0x4;       // buttons on the first level too
constexpr DWORD TVS_DISABLEDRAGDROP = 0x10;  // no TVN_BEGINDRAGW
constexpr DWORD TVS_SHOWSELALWAYS = 0x20;    // accepted; the selection always shows
constexpr DWORD TVS_FULLROWSELECT = 0x1000;  // a click anywhere in the row hits the label

// Items.
constexpr UINT TVIF_TEXT = 0x1, TVIF_IMAGE = 0x2, TVIF_PARAM = 0x4, TVIF_STATE = 0x8, TVIF_HANDLE = 0x10;
constexpr UINT TVIF_SELECTEDIMAGE = 0x20, TVIF_CHILDREN = 0x40;
constexpr UINT TVIS_SELECTED = 0x2, TVIS_EXPANDED = 0x20;
constexpr UINT TVIS_EXPANDEDONCE = 0x40;  // set when a branch opens for the first time
inline const HTREEITEM TVI_ROOT = reinterpret_cast<HTREEITEM>(static_cast<intptr_t>(-0x10000));
inline const HTREEITEM TVI_FIRST = reinterpret_cast<HTREEITEM>(static_cast<intptr_t>(-0x0FFFF));
inline const HTREEITEM TVI_LAST = reinterpret_cast<HTREEITEM>(static_cast<intptr_t>(-0x0FFFE));

struct TVITEMW {
    UINT mask;
    HTREEITEM hItem;
    UINT state, stateMask;
    LPWSTR pszText;
    int cchTextMax;
    int iImage, iSelectedImage;
    int cChildren;  // 1 shows the expand button before there are children
    LPARAM lParam;
};
struct TVINSERTSTRUCTW {
    HTREEITEM hParent;       // null or TVI_ROOT: the first level
    HTREEITEM hInsertAfter;  // TVI_ROOT means last here
    TVITEMW item;
};

// Messages.
constexpr UINT TVM_DELETEITEM = 0x1101;  // lParam: item; TVI_ROOT or null: everything
constexpr UINT TVM_EXPAND = 0x1102;      // wParam: TVE_*; lParam: item
constexpr UINT TVM_GETITEMRECT =
    0x1104;  // wParam: text only; lParam: RECT* that begins with the item's handle
constexpr UINT TVM_GETCOUNT = 0x1105;
constexpr UINT TVM_GETIMAGELIST = 0x1108, TVM_SETIMAGELIST = 0x1109;  // wParam: TVSIL_NORMAL
constexpr UINT TVM_GETNEXTITEM = 0x110A;                              // wParam: TVGN_*; lParam: item
constexpr UINT TVM_SELECTITEM = 0x110B;  // wParam: TVGN_CARET; lParam: item, null for none
constexpr UINT TVM_HITTEST = 0x1111, TVM_ENSUREVISIBLE = 0x1114;
constexpr UINT TVM_INSERTITEMW = 0x1132, TVM_GETITEMW = 0x113E, TVM_SETITEMW = 0x113F;

constexpr WPARAM TVE_COLLAPSE = 1, TVE_EXPAND = 2, TVE_TOGGLE = 3;
constexpr WPARAM TVGN_ROOT = 0, TVGN_NEXT = 1, TVGN_PREVIOUS = 2, TVGN_PARENT = 3, TVGN_CHILD = 4;
constexpr WPARAM TVGN_FIRSTVISIBLE = 5, TVGN_NEXTVISIBLE = 6, TVGN_PREVIOUSVISIBLE = 7, TVGN_CARET = 9;
constexpr WPARAM TVSIL_NORMAL = 0;

struct TVHITTESTINFO {
    POINT pt;  // client coordinates
    UINT flags;
    HTREEITEM hItem;
};
constexpr UINT TVHT_NOWHERE = 0x1, TVHT_ONITEMICON = 0x2, TVHT_ONITEMLABEL = 0x4, TVHT_ONITEMINDENT = 0x8;
constexpr UINT TVHT_ONITEMBUTTON = 0x10, TVHT_ONITEMRIGHT = 0x20, TVHT_ONITEMSTATEICON = 0x40;
constexpr UINT TVHT_ONITEM = TVHT_ONITEMICON | TVHT_ONITEMLABEL | TVHT_ONITEMSTATEICON;
constexpr UINT TVHT_ABOVE = 0x100, TVHT_BELOW = 0x200, TVHT_TORIGHT = 0x400, TVHT_TOLEFT = 0x800;

// Notifications by WM_NOTIFY, besides NM_CLICK, NM_DBLCLK, NM_RCLICK and NM_RETURN. NM_CLICK comes before the
// selection changes; an answer other than 0 keeps it.
constexpr int TVN_SELCHANGINGW = -450;  // not 0: the selection stays
constexpr int TVN_SELCHANGEDW = -451;
// A branch that opens for the first time tells always, else only when a person opened or closed it.
constexpr int TVN_ITEMEXPANDINGW = -454, TVN_ITEMEXPANDEDW = -455;
constexpr int TVN_BEGINDRAGW = -456, TVN_DELETEITEMW = -458;
constexpr int TVN_KEYDOWN = -412;                                     // not 0: the key does nothing else
constexpr UINT TVC_UNKNOWN = 0, TVC_BYMOUSE = 1, TVC_BYKEYBOARD = 2;  // why the selection changed

struct NMTREEVIEWW {
    NMHDR hdr;
    UINT action;  // TVE_* or TVC_*
    TVITEMW itemOld, itemNew;
    POINT ptDrag;
};
struct NMTVKEYDOWN {
    NMHDR hdr;
    WORD wVKey;
    UINT flags;
};
