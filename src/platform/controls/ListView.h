// The list with columns, images and check marks, and its row of column titles.
#pragma once

#include "platform/controls/TreeView.h"  // the callback values that both share
#include "platform/user/User.h"

constexpr LPCWSTR WC_LISTVIEWW = L"SysListView32";
constexpr LPCWSTR WC_HEADERW = L"SysHeader32";

// Styles.
constexpr DWORD LVS_ICON = 0, LVS_REPORT = 1, LVS_SMALLICON = 2, LVS_LIST = 3, LVS_TYPEMASK = 3;
constexpr DWORD LVS_SINGLESEL = 0x4, LVS_SHOWSELALWAYS = 0x8, LVS_SORTASCENDING = 0x10, LVS_SORTDESCENDING = 0x20;
constexpr DWORD LVS_SHAREIMAGELISTS = 0x40, LVS_NOLABELWRAP = 0x80, LVS_AUTOARRANGE = 0x100, LVS_EDITLABELS = 0x200;
constexpr DWORD LVS_OWNERDATA = 0x1000, LVS_NOSCROLL = 0x2000;
constexpr DWORD LVS_NOCOLUMNHEADER = 0x4000, LVS_NOSORTHEADER = 0x8000;
constexpr DWORD LVS_EX_GRIDLINES = 0x1, LVS_EX_SUBITEMIMAGES = 0x2, LVS_EX_CHECKBOXES = 0x4, LVS_EX_TRACKSELECT = 0x8;
constexpr DWORD LVS_EX_HEADERDRAGDROP = 0x10, LVS_EX_FULLROWSELECT = 0x20, LVS_EX_INFOTIP = 0x400;
constexpr DWORD LVS_EX_LABELTIP = 0x4000, LVS_EX_DOUBLEBUFFER = 0x10000;

// Items.
constexpr UINT LVIF_TEXT = 0x1, LVIF_IMAGE = 0x2, LVIF_PARAM = 0x4, LVIF_STATE = 0x8, LVIF_INDENT = 0x10;
constexpr UINT LVIS_FOCUSED = 0x1, LVIS_SELECTED = 0x2, LVIS_CUT = 0x4, LVIS_DROPHILITED = 0x8;
constexpr UINT LVIS_OVERLAYMASK = 0xF00, LVIS_STATEIMAGEMASK = 0xF000;  // checked: image 2; unchecked: image 1

struct LVITEMW {
    UINT mask;
    int iItem, iSubItem;
    UINT state, stateMask;
    LPWSTR pszText;
    int cchTextMax;
    int iImage;
    LPARAM lParam;
    int iIndent;
};

// Columns.
constexpr UINT LVCF_FMT = 0x1, LVCF_WIDTH = 0x2, LVCF_TEXT = 0x4, LVCF_SUBITEM = 0x8, LVCF_IMAGE = 0x10;
constexpr int LVCFMT_LEFT = 0, LVCFMT_RIGHT = 1, LVCFMT_CENTER = 2, LVCFMT_JUSTIFYMASK = 3;
constexpr int LVSCW_AUTOSIZE = -1;            // as wide as the widest text
constexpr int LVSCW_AUTOSIZE_USEHEADER = -2;  // the title too; the last column fills the list

struct LVCOLUMNW {
    UINT mask;
    int fmt;
    int cx;
    LPWSTR pszText;
    int cchTextMax;
    int iSubItem;
    int iImage, iOrder;
};

// Messages.
constexpr UINT LVM_GETBKCOLOR = 0x1000, LVM_SETBKCOLOR = 0x1001, LVM_GETIMAGELIST = 0x1002, LVM_SETIMAGELIST = 0x1003;
constexpr UINT LVM_GETITEMCOUNT = 0x1004, LVM_DELETEITEM = 0x1008, LVM_DELETEALLITEMS = 0x1009;
constexpr UINT LVM_GETNEXTITEM = 0x100C;    // wParam: after this one, -1: from the start; lParam: LVNI_*
constexpr UINT LVM_GETITEMRECT = 0x100E;    // lParam: RECT* whose left holds LVIR_*
constexpr UINT LVM_GETITEMPOSITION = 0x1010, LVM_HITTEST = 0x1012, LVM_ENSUREVISIBLE = 0x1013, LVM_SCROLL = 0x1014;
constexpr UINT LVM_REDRAWITEMS = 0x1015, LVM_GETEDITCONTROL = 0x1018;
constexpr UINT LVM_DELETECOLUMN = 0x101C, LVM_GETCOLUMNWIDTH = 0x101D, LVM_SETCOLUMNWIDTH = 0x101E;
constexpr UINT LVM_GETHEADER = 0x101F, LVM_CREATEDRAGIMAGE = 0x1021, LVM_GETTEXTCOLOR = 0x1023;
constexpr UINT LVM_SETTEXTCOLOR = 0x1024, LVM_SETTEXTBKCOLOR = 0x1026, LVM_GETTOPINDEX = 0x1027;
constexpr UINT LVM_GETCOUNTPERPAGE = 0x1028, LVM_UPDATE = 0x102A;
constexpr UINT LVM_SETITEMSTATE = 0x102B;   // wParam: item, -1: all; lParam: LVITEMW* with state and stateMask
constexpr UINT LVM_GETITEMSTATE = 0x102C, LVM_SETITEMCOUNT = 0x102F, LVM_GETSELECTEDCOUNT = 0x1032;
constexpr UINT LVM_SORTITEMS = 0x1030;      // wParam: passed on; lParam: PFNLVCOMPARE, which gets two item data
constexpr UINT LVM_SETEXTENDEDLISTVIEWSTYLE = 0x1036, LVM_GETEXTENDEDLISTVIEWSTYLE = 0x1037;
constexpr UINT LVM_GETSUBITEMRECT = 0x1038, LVM_SUBITEMHITTEST = 0x1039, LVM_GETSELECTIONMARK = 0x1042;
constexpr UINT LVM_GETITEMW = 0x104B, LVM_SETITEMW = 0x104C, LVM_INSERTITEMW = 0x104D, LVM_SORTITEMSEX = 0x1051;
constexpr UINT LVM_FINDITEMW = 0x1053, LVM_GETSTRINGWIDTHW = 0x1057;
constexpr UINT LVM_GETCOLUMNW = 0x105F, LVM_SETCOLUMNW = 0x1060, LVM_INSERTCOLUMNW = 0x1061;
constexpr UINT LVM_GETITEMTEXTW = 0x1073, LVM_SETITEMTEXTW = 0x1074, LVM_EDITLABELW = 0x1076;

constexpr LPARAM LVNI_ALL = 0, LVNI_FOCUSED = 0x1, LVNI_SELECTED = 0x2, LVNI_CUT = 0x4, LVNI_DROPHILITED = 0x8;
constexpr LPARAM LVNI_ABOVE = 0x100, LVNI_BELOW = 0x200;
constexpr WPARAM LVSIL_NORMAL = 0, LVSIL_SMALL = 1, LVSIL_STATE = 2;
constexpr int LVIR_BOUNDS = 0, LVIR_ICON = 1, LVIR_LABEL = 2, LVIR_SELECTBOUNDS = 3;
using PFNLVCOMPARE = int(CALLBACK*)(LPARAM first, LPARAM second, LPARAM sort);

struct LVHITTESTINFO {
    POINT pt;  // client coordinates
    UINT flags;
    int iItem, iSubItem;
};
constexpr UINT LVHT_NOWHERE = 0x1, LVHT_ONITEMICON = 0x2, LVHT_ONITEMLABEL = 0x4, LVHT_ONITEMSTATEICON = 0x8;
constexpr UINT LVHT_ONITEM = LVHT_ONITEMICON | LVHT_ONITEMLABEL | LVHT_ONITEMSTATEICON;
constexpr UINT LVHT_BELOW = 0x10, LVHT_TORIGHT = 0x20, LVHT_TOLEFT = 0x40;

constexpr UINT LVFI_PARAM = 0x1, LVFI_STRING = 0x2, LVFI_PARTIAL = 0x8, LVFI_WRAP = 0x20;
struct LVFINDINFOW {
    UINT flags;
    LPCWSTR psz;
    LPARAM lParam;
};

// Notifications by WM_NOTIFY.
constexpr UINT LVN_ITEMCHANGING = static_cast<UINT>(-100), LVN_ITEMCHANGED = static_cast<UINT>(-101);
constexpr UINT LVN_INSERTITEM = static_cast<UINT>(-102), LVN_DELETEITEM = static_cast<UINT>(-103);
constexpr UINT LVN_DELETEALLITEMS = static_cast<UINT>(-104), LVN_COLUMNCLICK = static_cast<UINT>(-108);
constexpr UINT LVN_BEGINDRAG = static_cast<UINT>(-109), LVN_BEGINRDRAG = static_cast<UINT>(-111);
constexpr UINT LVN_ITEMACTIVATE = static_cast<UINT>(-114), LVN_KEYDOWN = static_cast<UINT>(-155);
constexpr UINT LVN_BEGINLABELEDITW = static_cast<UINT>(-175), LVN_ENDLABELEDITW = static_cast<UINT>(-176);
constexpr UINT LVN_GETDISPINFOW = static_cast<UINT>(-177), LVN_SETDISPINFOW = static_cast<UINT>(-178);

struct NMLISTVIEW {
    NMHDR hdr;
    int iItem, iSubItem;
    UINT uNewState, uOldState, uChanged;
    POINT ptAction;
    LPARAM lParam;
};
struct NMLVDISPINFOW {
    NMHDR hdr;
    LVITEMW item;
};
// Comes with NM_CLICK, NM_DBLCLK, NM_RCLICK and LVN_ITEMACTIVATE.
struct NMITEMACTIVATE {
    NMHDR hdr;
    int iItem, iSubItem;
    UINT uNewState, uOldState, uChanged;
    POINT ptAction;
    LPARAM lParam;
    UINT uKeyFlags;
};
struct NMLVKEYDOWN {
    NMHDR hdr;
    WORD wVKey;
    UINT flags;
};

// --- The row of column titles ---
constexpr DWORD HDS_HORZ = 0, HDS_BUTTONS = 0x2, HDS_HOTTRACK = 0x4, HDS_HIDDEN = 0x8;
constexpr UINT HDI_WIDTH = 0x1, HDI_TEXT = 0x2, HDI_FORMAT = 0x4, HDI_LPARAM = 0x8;
constexpr int HDF_LEFT = 0, HDF_RIGHT = 1, HDF_CENTER = 2, HDF_JUSTIFYMASK = 3, HDF_STRING = 0x4000;
constexpr int HDF_SORTDOWN = 0x200, HDF_SORTUP = 0x400;  // the arrow of a sorted column
struct HDITEMW {
    UINT mask;
    int cxy;
    LPWSTR pszText;
    int cchTextMax;
    int fmt;
    LPARAM lParam;
};
constexpr UINT HDM_GETITEMCOUNT = 0x1200, HDM_DELETEITEM = 0x1202, HDM_GETITEMRECT = 0x1207;
constexpr UINT HDM_INSERTITEMW = 0x120A, HDM_GETITEMW = 0x120B, HDM_SETITEMW = 0x120C;
constexpr UINT HDN_ITEMCHANGEDW = static_cast<UINT>(-321), HDN_ITEMCLICKW = static_cast<UINT>(-322);
constexpr UINT HDN_DIVIDERDBLCLICKW = static_cast<UINT>(-325), HDN_ENDTRACKW = static_cast<UINT>(-327);
constexpr UINT HDN_TRACKW = static_cast<UINT>(-328);
struct NMHEADERW {
    NMHDR hdr;
    int iItem, iButton;
    HDITEMW* pitem;
};
