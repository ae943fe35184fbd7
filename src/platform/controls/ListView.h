// The list with columns, images and check marks. While it is empty it shows its window text.
#pragma once

#include "platform/gdi/ImageList.h"
#include "platform/user/User.h"

constexpr LPCWSTR WC_LISTVIEWW = L"SysListView32";

// Styles.
constexpr DWORD LVS_REPORT = 0x1;  // with column titles; other kinds show the same rows without them
constexpr DWORD LVS_SINGLESEL = 0x4;
constexpr DWORD LVS_SHOWSELALWAYS = 0x8;     // accepted; the selection always shows
constexpr DWORD LVS_SHAREIMAGELISTS = 0x40;  // accepted; image lists always stay the caller's
constexpr DWORD LVS_NOCOLUMNHEADER = 0x4000, LVS_NOSORTHEADER = 0x8000;
// Set with LVM_SETEXTENDEDLISTVIEWSTYLE.
constexpr DWORD LVS_EX_CHECKBOXES = 0x4, LVS_EX_FULLROWSELECT = 0x20;

// Items.
constexpr UINT LVIF_TEXT = 0x1, LVIF_IMAGE = 0x2, LVIF_PARAM = 0x4, LVIF_STATE = 0x8;
constexpr UINT LVIS_FOCUSED = 0x1, LVIS_SELECTED = 0x2;
constexpr UINT LVIS_STATEIMAGEMASK = 0xF000;  // checked: image 2 (0x2000); unchecked: image 1 (0x1000)
constexpr int I_IMAGECALLBACK = -1;           // the image is asked for with LVN_GETDISPINFOW each time

struct LVITEMW {
    UINT mask;
    int iItem, iSubItem;
    UINT state, stateMask;
    LPWSTR pszText;
    int cchTextMax;
    int iImage;
    LPARAM lParam;
};

// Columns.
constexpr UINT LVCF_FMT = 0x1, LVCF_WIDTH = 0x2, LVCF_TEXT = 0x4, LVCF_SUBITEM = 0x8;
constexpr int LVCFMT_LEFT = 0, LVCFMT_RIGHT = 1, LVCFMT_CENTER = 2, LVCFMT_JUSTIFYMASK = 3;
constexpr int HDF_SORTDOWN = 0x200, HDF_SORTUP = 0x400;  // in fmt: the arrow of the sorted column
constexpr int LVSCW_AUTOSIZE = -1;                       // as wide as the widest text
constexpr int LVSCW_AUTOSIZE_USEHEADER = -2;             // the title too; the last column fills the list

struct LVCOLUMNW {
    UINT mask;
    int fmt;
    int cx;
    LPWSTR pszText;
    int cchTextMax;
    int iSubItem;
};

// Messages.
constexpr UINT LVM_GETIMAGELIST = 0x1002, LVM_SETIMAGELIST = 0x1003;  // wParam: LVSIL_SMALL
constexpr UINT LVM_GETITEMCOUNT = 0x1004, LVM_DELETEITEM = 0x1008, LVM_DELETEALLITEMS = 0x1009;
constexpr UINT LVM_GETNEXTITEM = 0x100C;  // wParam: after this one, -1: from the start; lParam: LVNI_*
constexpr UINT LVM_GETITEMRECT = 0x100E;  // lParam: RECT* whose left holds LVIR_*
constexpr UINT LVM_HITTEST = 0x1012, LVM_ENSUREVISIBLE = 0x1013;
constexpr UINT LVM_GETCOLUMNWIDTH = 0x101D, LVM_SETCOLUMNWIDTH = 0x101E;
constexpr UINT LVM_CREATEDRAGIMAGE =
    0x1021;  // lParam: POINT* for the upper left; the caller destroys the list
constexpr UINT LVM_GETTOPINDEX = 0x1027, LVM_GETCOUNTPERPAGE = 0x1028;
constexpr UINT LVM_SETITEMSTATE = 0x102B;  // wParam: item, -1: all; lParam: LVITEMW* with state and stateMask
constexpr UINT LVM_GETITEMSTATE = 0x102C;  // lParam: the bits that are asked for
constexpr UINT LVM_SORTITEMS = 0x1030;  // wParam: passed on; lParam: PFNLVCOMPARE, which gets two item data
constexpr UINT LVM_GETSELECTEDCOUNT = 0x1032;
constexpr UINT LVM_SETEXTENDEDLISTVIEWSTYLE = 0x1036;  // wParam: the bits to change, 0: all
constexpr UINT LVM_GETEXTENDEDLISTVIEWSTYLE = 0x1037;
constexpr UINT LVM_GETITEMW = 0x104B, LVM_SETITEMW = 0x104C, LVM_INSERTITEMW = 0x104D;
constexpr UINT LVM_GETSTRINGWIDTHW = 0x1057;
constexpr UINT LVM_SETCOLUMNW = 0x1060, LVM_INSERTCOLUMNW = 0x1061;
constexpr UINT LVM_GETITEMTEXTW = 0x1073, LVM_SETITEMTEXTW = 0x1074;

constexpr LPARAM LVNI_ALL = 0, LVNI_FOCUSED = 0x1, LVNI_SELECTED = 0x2;
constexpr WPARAM LVSIL_SMALL = 1;
constexpr int LVIR_BOUNDS = 0, LVIR_ICON = 1, LVIR_LABEL = 2;
// Less than 0: the first belongs before the second. Any other answer keeps them as they are.
using PFNLVCOMPARE = int(CALLBACK*)(LPARAM first, LPARAM second, LPARAM sort);

struct LVHITTESTINFO {
    POINT pt;  // client coordinates
    UINT flags;
    int iItem;
};
constexpr UINT LVHT_NOWHERE = 0x1, LVHT_ONITEMICON = 0x2, LVHT_ONITEMLABEL = 0x4, LVHT_ONITEMSTATEICON = 0x8;
constexpr UINT LVHT_ONITEM = LVHT_ONITEMICON | LVHT_ONITEMLABEL | LVHT_ONITEMSTATEICON;

// Notifications by WM_NOTIFY, besides NM_CLICK, NM_DBLCLK, NM_RCLICK and NM_RETURN, which carry
// NMITEMACTIVATE and come when the selection has changed.
constexpr int LVN_ITEMCHANGED = -101, LVN_DELETEITEM = -103;
constexpr int LVN_COLUMNCLICK = -108, LVN_BEGINDRAG = -109;
constexpr int LVN_KEYDOWN = -155, LVN_GETDISPINFOW = -177;

struct NMLISTVIEW {
    NMHDR hdr;
    int iItem, iSubItem;
    UINT uNewState, uOldState, uChanged;
    POINT ptAction;
    LPARAM lParam;
};
struct NMITEMACTIVATE {
    NMHDR hdr;
    int iItem, iSubItem;
    UINT uNewState, uOldState, uChanged;
    POINT ptAction;
    LPARAM lParam;
    UINT uKeyFlags;
};
struct NMLVDISPINFOW {
    NMHDR hdr;
    LVITEMW item;
};
struct NMLVKEYDOWN {
    NMHDR hdr;
    WORD wVKey;
    UINT flags;
};
