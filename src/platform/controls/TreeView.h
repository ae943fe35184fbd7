// The tree. Items are handles; a handle of a deleted item answers as gone. Several items can carry TVIS_SELECTED,
// independent of the caret. Steps to the next, previous and parent item, and to a row's neighbours, cost the same
// in a tree of any size.
#pragma once

#include "platform/user/User.h"

constexpr LPCWSTR WC_TREEVIEWW = L"SysTreeView32";

// Styles.
constexpr DWORD TVS_HASBUTTONS = 0x1, TVS_HASLINES = 0x2, TVS_LINESATROOT = 0x4, TVS_EDITLABELS = 0x8;
constexpr DWORD TVS_DISABLEDRAGDROP = 0x10, TVS_SHOWSELALWAYS = 0x20, TVS_NOTOOLTIPS = 0x80, TVS_CHECKBOXES = 0x100;
constexpr DWORD TVS_TRACKSELECT = 0x200, TVS_SINGLEEXPAND = 0x400, TVS_INFOTIP = 0x800, TVS_FULLROWSELECT = 0x1000;
constexpr DWORD TVS_NOSCROLL = 0x2000, TVS_NOHSCROLL = 0x8000;

// Items.
constexpr UINT TVIF_TEXT = 0x1, TVIF_IMAGE = 0x2, TVIF_PARAM = 0x4, TVIF_STATE = 0x8, TVIF_HANDLE = 0x10;
constexpr UINT TVIF_SELECTEDIMAGE = 0x20, TVIF_CHILDREN = 0x40;
constexpr UINT TVIS_SELECTED = 0x2, TVIS_CUT = 0x4, TVIS_DROPHILITED = 0x8, TVIS_BOLD = 0x10, TVIS_EXPANDED = 0x20;
constexpr UINT TVIS_EXPANDEDONCE = 0x40, TVIS_OVERLAYMASK = 0xF00, TVIS_STATEIMAGEMASK = 0xF000;
constexpr UINT INDEXTOSTATEIMAGEMASK(UINT index) { return index << 12; }
inline const HTREEITEM TVI_ROOT = reinterpret_cast<HTREEITEM>(static_cast<intptr_t>(-0x10000));
inline const HTREEITEM TVI_FIRST = reinterpret_cast<HTREEITEM>(static_cast<intptr_t>(-0x0FFFF));
inline const HTREEITEM TVI_LAST = reinterpret_cast<HTREEITEM>(static_cast<intptr_t>(-0x0FFFE));
inline const HTREEITEM TVI_SORT = reinterpret_cast<HTREEITEM>(static_cast<intptr_t>(-0x0FFFD));
// In place of a text, an image or a number of children: asked for with TVN_GETDISPINFOW when it is needed.
inline const LPWSTR LPSTR_TEXTCALLBACKW = reinterpret_cast<LPWSTR>(static_cast<intptr_t>(-1));
constexpr int I_IMAGECALLBACK = -1, I_IMAGENONE = -2, I_CHILDRENCALLBACK = -1;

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
    HTREEITEM hParent;
    HTREEITEM hInsertAfter;  // TVI_ROOT means last here
    TVITEMW item;
};

// Messages.
constexpr UINT TVM_DELETEITEM = 0x1101;   // lParam: item; TVI_ROOT or null: everything
constexpr UINT TVM_EXPAND = 0x1102;       // wParam: TVE_*; lParam: item
constexpr UINT TVM_GETITEMRECT = 0x1104;  // wParam: text only; lParam: RECT* that begins with the item's handle
constexpr UINT TVM_GETCOUNT = 0x1105, TVM_GETINDENT = 0x1106, TVM_SETINDENT = 0x1107;
constexpr UINT TVM_GETIMAGELIST = 0x1108, TVM_SETIMAGELIST = 0x1109;  // wParam: TVSIL_*
constexpr UINT TVM_GETNEXTITEM = 0x110A;  // wParam: TVGN_*; lParam: item
constexpr UINT TVM_SELECTITEM = 0x110B;   // wParam: TVGN_CARET, TVGN_DROPHILITE or TVGN_FIRSTVISIBLE
constexpr UINT TVM_GETEDITCONTROL = 0x110F, TVM_GETVISIBLECOUNT = 0x1110, TVM_HITTEST = 0x1111;
constexpr UINT TVM_CREATEDRAGIMAGE = 0x1112, TVM_SORTCHILDREN = 0x1113, TVM_ENSUREVISIBLE = 0x1114;
constexpr UINT TVM_SORTCHILDRENCB = 0x1115, TVM_ENDEDITLABELNOW = 0x1116, TVM_SETINSERTMARK = 0x111A;
constexpr UINT TVM_SETITEMHEIGHT = 0x111B, TVM_GETITEMHEIGHT = 0x111C;
constexpr UINT TVM_SETBKCOLOR = 0x111D, TVM_SETTEXTCOLOR = 0x111E, TVM_GETBKCOLOR = 0x111F, TVM_GETTEXTCOLOR = 0x1120;
constexpr UINT TVM_GETITEMSTATE = 0x1127;
constexpr UINT TVM_INSERTITEMW = 0x1132, TVM_GETITEMW = 0x113E, TVM_SETITEMW = 0x113F, TVM_EDITLABELW = 0x1141;

constexpr WPARAM TVE_COLLAPSE = 1, TVE_EXPAND = 2, TVE_TOGGLE = 3, TVE_COLLAPSERESET = 0x8000;
constexpr WPARAM TVGN_ROOT = 0, TVGN_NEXT = 1, TVGN_PREVIOUS = 2, TVGN_PARENT = 3, TVGN_CHILD = 4;
constexpr WPARAM TVGN_FIRSTVISIBLE = 5, TVGN_NEXTVISIBLE = 6, TVGN_PREVIOUSVISIBLE = 7, TVGN_DROPHILITE = 8;
constexpr WPARAM TVGN_CARET = 9, TVGN_LASTVISIBLE = 10;
constexpr WPARAM TVSIL_NORMAL = 0, TVSIL_STATE = 2;

struct TVHITTESTINFO {
    POINT pt;  // client coordinates
    UINT flags;
    HTREEITEM hItem;
};
constexpr UINT TVHT_NOWHERE = 0x1, TVHT_ONITEMICON = 0x2, TVHT_ONITEMLABEL = 0x4, TVHT_ONITEMINDENT = 0x8;
constexpr UINT TVHT_ONITEMBUTTON = 0x10, TVHT_ONITEMRIGHT = 0x20, TVHT_ONITEMSTATEICON = 0x40;
constexpr UINT TVHT_ONITEM = TVHT_ONITEMICON | TVHT_ONITEMLABEL | TVHT_ONITEMSTATEICON;
constexpr UINT TVHT_ABOVE = 0x100, TVHT_BELOW = 0x200, TVHT_TORIGHT = 0x400, TVHT_TOLEFT = 0x800;

// Answers less than 0 when the first belongs before the second.
struct TVSORTCB {
    HTREEITEM hParent;
    int(CALLBACK* lpfnCompare)(LPARAM first, LPARAM second, LPARAM sort);
    LPARAM lParam;
};

// Notifications by WM_NOTIFY.
constexpr UINT TVN_SELCHANGINGW = static_cast<UINT>(-450), TVN_SELCHANGEDW = static_cast<UINT>(-451);
constexpr UINT TVN_GETDISPINFOW = static_cast<UINT>(-452), TVN_SETDISPINFOW = static_cast<UINT>(-453);
constexpr UINT TVN_ITEMEXPANDINGW = static_cast<UINT>(-454), TVN_ITEMEXPANDEDW = static_cast<UINT>(-455);
constexpr UINT TVN_BEGINDRAGW = static_cast<UINT>(-456), TVN_BEGINRDRAGW = static_cast<UINT>(-457);
constexpr UINT TVN_DELETEITEMW = static_cast<UINT>(-458);
constexpr UINT TVN_BEGINLABELEDITW = static_cast<UINT>(-459), TVN_ENDLABELEDITW = static_cast<UINT>(-460);
constexpr UINT TVN_KEYDOWN = static_cast<UINT>(-412), TVN_GETINFOTIPW = static_cast<UINT>(-414);
constexpr UINT TVC_UNKNOWN = 0, TVC_BYMOUSE = 1, TVC_BYKEYBOARD = 2;  // why the selection changed

struct NMTREEVIEWW {
    NMHDR hdr;
    UINT action;  // TVE_* or TVC_*
    TVITEMW itemOld, itemNew;
    POINT ptDrag;
};
struct NMTVDISPINFOW {
    NMHDR hdr;
    TVITEMW item;
};
struct NMTVKEYDOWN {
    NMHDR hdr;
    WORD wVKey;
    UINT flags;
};
struct NMTVGETINFOTIPW {
    NMHDR hdr;
    LPWSTR pszText;
    int cchTextMax;
    HTREEITEM hItem;
    LPARAM lParam;
};
