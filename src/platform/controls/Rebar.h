// Holds bars in rows. Bands can be dragged to other places and rows; hidden ones keep theirs.
#pragma once

#include "platform/controls/Toolbar.h"

inline constexpr const wchar_t* REBARCLASSNAMEW = L"ReBarWindow32";
constexpr DWORD RBS_TOOLTIPS = 0x100, RBS_VARHEIGHT = 0x200, RBS_BANDBORDERS = 0x400, RBS_FIXEDORDER = 0x800,
                RBS_AUTOSIZE = 0x2000, RBS_VERTICALGRIPPER = 0x4000, RBS_DBLCLKTOGGLE = 0x8000;
constexpr UINT RBBS_BREAK = 1, RBBS_FIXEDSIZE = 2, RBBS_CHILDEDGE = 4, RBBS_HIDDEN = 8, RBBS_GRIPPERALWAYS = 0x80,
               RBBS_NOGRIPPER = 0x100, RBBS_USECHEVRON = 0x200;
// Bits for fMask in REBARBANDINFOW. They say which fields a set or insert call reads and a get
// call fills; a field whose bit is missing is ignored, so the colours can be changed without
// touching the text.
constexpr UINT RBBIM_STYLE = 1, RBBIM_COLORS = 2, RBBIM_TEXT = 4, RBBIM_IMAGE = 8, RBBIM_CHILD = 0x10,
               RBBIM_CHILDSIZE = 0x20, RBBIM_SIZE = 0x40, RBBIM_ID = 0x100, RBBIM_IDEALSIZE = 0x200, RBBIM_LPARAM = 0x400;
struct REBARINFO {
    UINT cbSize, fMask;
    HIMAGELIST himl;
};
// The caller fills in cbSize first, as the size tells the control which layout it was given. For
// RB_GETBANDINFOW, lpText is a buffer of the caller's and cch its size in characters. Order and
// types of the fields follow the Win32 layout and can't be rearranged.
struct REBARBANDINFOW {
    UINT cbSize, fMask, fStyle;
    COLORREF clrFore, clrBack;
    LPWSTR lpText;
    UINT cch;
    int iImage;
    HWND hwndChild;
    UINT cxMinChild, cyMinChild, cx;
    HBITMAP hbmBack;
    UINT wID, cyChild, cyMaxChild, cyIntegral, cxIdeal;
    LPARAM lParam;
    UINT cxHeader;
};
using REBARBANDINFO = REBARBANDINFOW;

constexpr UINT RB_DELETEBAND = 0x402, RB_GETBARINFO = 0x403, RB_SETBARINFO = 0x404, RB_GETRECT = 0x409,
               RB_INSERTBANDW = 0x40A, RB_SETBANDINFOW = 0x40B, RB_GETBANDCOUNT = 0x40C, RB_GETROWCOUNT = 0x40D,
               RB_GETROWHEIGHT = 0x40E, RB_IDTOINDEX = 0x410, RB_GETBARHEIGHT = 0x41B, RB_GETBANDINFOW = 0x41C,
               RB_MINIMIZEBAND = 0x41E, RB_MAXIMIZEBAND = 0x41F, RB_GETBANDBORDERS = 0x422, RB_SHOWBAND = 0x423,
               RB_MOVEBAND = 0x427;
constexpr int RBN_HEIGHTCHANGE = -831, RBN_LAYOUTCHANGED = -833, RBN_AUTOSIZE = -834, RBN_BEGINDRAG = -835,
              RBN_ENDDRAG = -836, RBN_CHILDSIZE = -839;
// The NMHDR has to stay first: WM_NOTIFY passes a pointer to it, which the receiver casts to this
// struct.
struct NMREBAR {
    NMHDR hdr;
    DWORD dwMask;
    UINT uBand, fStyle, wID;
    LPARAM lParam;
};
