// Drawing: device contexts, the objects selected into them, shapes, text and bitmaps.
//
// A device context is a window's pixels, a bitmap, a recording (metafile) or a printed page. Every call works
// on all of them, except raster codes that read what is already there: these need pixels and answer 0
// elsewhere.
//
// Coordinates are logical pixels. On a display with scale 2 a bitmap that is made compatible with a window
// holds twice as many pixels in each direction; DIB sections and the bits that GetDIBits answers always have
// scale 1. Rectangles exclude their right and bottom edge.
#pragma once

#include "platform/gdi/Rects.h"
#include "platform/kernel/Types.h"

// --- Device contexts
// --------------------------------------------------------------------------------------------- Contexts of
// windows come from BeginPaint, GetDC and GetWindowDC (platform/user), of printers from CreateDCW
// (platform/print).

// A context that draws into a bitmap; 1 x 1 black pixels until one is selected. dc may be null: the screen.
HDC CreateCompatibleDC(HDC dc);
// Only for contexts that were created. Objects selected into it stay alive with their own owners.
BOOL DeleteDC(HDC dc);

// Answers how many states lie on the stack now; 0 when it failed.
int SaveDC(HDC dc);
// state: what SaveDC answered, or -1 for the last one. States above it are dropped.
BOOL RestoreDC(HDC dc, int state);

constexpr int TECHNOLOGY = 2, HORZSIZE = 4, VERTSIZE = 6, HORZRES = 8, VERTRES = 10, BITSPIXEL = 12,
              PLANES = 14;
constexpr int NUMCOLORS = 24, CLIPCAPS = 36, RASTERCAPS = 38, LOGPIXELSX = 88, LOGPIXELSY = 90;
constexpr int PHYSICALWIDTH = 110, PHYSICALHEIGHT = 111, PHYSICALOFFSETX = 112, PHYSICALOFFSETY = 113;
constexpr int DT_RASDISPLAY = 1, DT_RASPRINTER = 2, DT_METAFILE = 5;         // answers for TECHNOLOGY
constexpr int RC_BITBLT = 1, RC_STRETCHBLT = 0x800, RC_STRETCHDIB = 0x2000;  // answers for RASTERCAPS
int GetDeviceCaps(HDC dc, int index);

// Places. The viewport is counted in the context's pixels, the window in the units that callers draw in. The
// extents count only in the mapping modes MM_ISOTROPIC and MM_ANISOTROPIC; in MM_TEXT one unit is one pixel.
constexpr int MM_TEXT = 1, MM_LOMETRIC = 2, MM_HIMETRIC = 3, MM_LOENGLISH = 4, MM_HIENGLISH = 5, MM_TWIPS = 6;
constexpr int MM_ISOTROPIC = 7, MM_ANISOTROPIC = 8;
int SetMapMode(HDC dc, int mode);
int GetMapMode(HDC dc);
BOOL SetViewportOrgEx(HDC dc, int x, int y, POINT* previous);
BOOL OffsetViewportOrgEx(HDC dc, int dx, int dy, POINT* previous);
BOOL GetViewportOrgEx(HDC dc, POINT* origin);
BOOL SetWindowOrgEx(HDC dc, int x, int y, POINT* previous);
BOOL GetWindowOrgEx(HDC dc, POINT* origin);
BOOL SetViewportExtEx(HDC dc, int width, int height, SIZE* previous);
BOOL GetViewportExtEx(HDC dc, SIZE* extent);
BOOL SetWindowExtEx(HDC dc, int width, int height, SIZE* previous);
BOOL GetWindowExtEx(HDC dc, SIZE* extent);
BOOL LPtoDP(HDC dc, POINT* points, int count);
BOOL DPtoLP(HDC dc, POINT* points, int count);

// --- Regions and clipping
// ----------------------------------------------------------------------------------------
constexpr int REGION_ERROR = 0, NULLREGION = 1, SIMPLEREGION = 2, COMPLEXREGION = 3;  // what the calls answer
constexpr int RGN_AND = 1, RGN_OR = 2, RGN_XOR = 3, RGN_DIFF = 4, RGN_COPY = 5;
HRGN CreateRectRgn(int left, int top, int right, int bottom);
HRGN CreateRectRgnIndirect(const RECT* rect);
int CombineRgn(HRGN to, HRGN a, HRGN b, int mode);
BOOL SetRectRgn(HRGN region, int left, int top, int right, int bottom);
int OffsetRgn(HRGN region, int dx, int dy);
int GetRgnBox(HRGN region, RECT* box);
BOOL PtInRegion(HRGN region, int x, int y);
BOOL RectInRegion(HRGN region, const RECT* rect);
BOOL EqualRgn(HRGN a, HRGN b);
BOOL FillRgn(HDC dc, HRGN region, HBRUSH brush);

int IntersectClipRect(HDC dc, int left, int top, int right, int bottom);
int ExcludeClipRect(HDC dc, int left, int top, int right, int bottom);
// region is in the context's pixels and is copied; null lifts what was clipped before.
int SelectClipRgn(HDC dc, HRGN region);
int ExtSelectClipRgn(HDC dc, HRGN region, int mode);
int GetClipBox(HDC dc, RECT* box);
BOOL RectVisible(HDC dc, const RECT* rect);
BOOL PtVisible(HDC dc, int x, int y);

// --- Objects
// -----------------------------------------------------------------------------------------------------
// Answers the object of the same kind that was selected before (for a region: SIMPLEREGION and so on). A
// bitmap can be selected into one memory context at a time.
HGDIOBJ SelectObject(HDC dc, HGDIOBJ object);
// Stock objects stay. An object that is still selected somewhere is freed when it is taken out.
BOOL DeleteObject(HGDIOBJ object);
// Fills LOGPEN, LOGBRUSH, LOGFONTW, BITMAP or DIBSECTION. Answers the bytes written, or needed when buffer is
// null.
int GetObjectW(HGDIOBJ object, int size, void* buffer);
constexpr DWORD OBJ_PEN = 1, OBJ_BRUSH = 2, OBJ_DC = 3, OBJ_PAL = 5, OBJ_FONT = 6, OBJ_BITMAP = 7,
                OBJ_REGION = 8;
constexpr DWORD OBJ_MEMDC = 10, OBJ_ENHMETADC = 12, OBJ_ENHMETAFILE = 13;
DWORD GetObjectType(HGDIOBJ object);  // 0 for a dead handle
HGDIOBJ GetCurrentObject(HDC dc, UINT type);

constexpr int WHITE_BRUSH = 0, LTGRAY_BRUSH = 1, GRAY_BRUSH = 2, DKGRAY_BRUSH = 3, BLACK_BRUSH = 4,
              NULL_BRUSH = 5;
constexpr int HOLLOW_BRUSH = NULL_BRUSH, WHITE_PEN = 6, BLACK_PEN = 7, NULL_PEN = 8, OEM_FIXED_FONT = 10;
constexpr int ANSI_FIXED_FONT = 11, ANSI_VAR_FONT = 12, SYSTEM_FONT = 13, DEVICE_DEFAULT_FONT = 14;
constexpr int SYSTEM_FIXED_FONT = 16, DEFAULT_GUI_FONT = 17, DC_BRUSH = 18, DC_PEN = 19;
HGDIOBJ GetStockObject(int index);

constexpr COLORREF CLR_INVALID = 0xFFFFFFFF;

// --- System colours
// ----------------------------------------------------------------------------------------------
constexpr int COLOR_SCROLLBAR = 0, COLOR_BACKGROUND = 1, COLOR_DESKTOP = 1, COLOR_ACTIVECAPTION = 2;
constexpr int COLOR_INACTIVECAPTION = 3, COLOR_MENU = 4, COLOR_WINDOW = 5, COLOR_WINDOWFRAME = 6,
              COLOR_MENUTEXT = 7;
constexpr int COLOR_WINDOWTEXT = 8, COLOR_CAPTIONTEXT = 9, COLOR_ACTIVEBORDER = 10, COLOR_INACTIVEBORDER = 11;
constexpr int COLOR_APPWORKSPACE = 12, COLOR_HIGHLIGHT = 13, COLOR_HIGHLIGHTTEXT = 14, COLOR_BTNFACE = 15;
constexpr int COLOR_3DFACE = COLOR_BTNFACE, COLOR_BTNSHADOW = 16, COLOR_3DSHADOW = COLOR_BTNSHADOW;
constexpr int COLOR_GRAYTEXT = 17, COLOR_BTNTEXT = 18, COLOR_INACTIVECAPTIONTEXT = 19,
              COLOR_BTNHIGHLIGHT = 20;
constexpr int COLOR_BTNHILIGHT = 20, COLOR_3DHIGHLIGHT = 20, COLOR_3DHILIGHT = 20, COLOR_3DDKSHADOW = 21;
constexpr int COLOR_3DLIGHT = 22, COLOR_INFOTEXT = 23, COLOR_INFOBK = 24, COLOR_HOTLIGHT = 26;
constexpr int COLOR_GRADIENTACTIVECAPTION = 27, COLOR_GRADIENTINACTIVECAPTION = 28, COLOR_MENUHILIGHT = 29;
constexpr int COLOR_MENUBAR = 30;
COLORREF GetSysColor(int index);
HBRUSH GetSysColorBrush(int index);  // a stock object
// For tests and for a person's own colours: counts for the whole process, from the next painting on.
BOOL SetSysColors(int count, const int* indices, const COLORREF* colours);

// --- Pens and brushes
// --------------------------------------------------------------------------------------------
struct LOGPEN {
    UINT lopnStyle;
    POINT lopnWidth;  // x only
    COLORREF lopnColor;
};
struct LOGBRUSH {
    UINT lbStyle;
    COLORREF lbColor;
    ULONG_PTR lbHatch;  // a hatch or a bitmap
};
constexpr int PS_SOLID = 0, PS_DASH = 1, PS_DOT = 2, PS_DASHDOT = 3, PS_DASHDOTDOT = 4, PS_NULL = 5;
constexpr int PS_INSIDEFRAME = 6;
constexpr UINT BS_SOLID = 0, BS_NULL = 1, BS_HOLLOW = 1, BS_HATCHED = 2, BS_PATTERN = 3;
constexpr int HS_HORIZONTAL = 0, HS_VERTICAL = 1, HS_FDIAGONAL = 2, HS_BDIAGONAL = 3, HS_CROSS = 4,
              HS_DIAGCROSS = 5;
HPEN CreatePen(int style, int width, COLORREF colour);  // width 0: the thinnest line
HPEN CreatePenIndirect(const LOGPEN* pen);
HBRUSH CreateSolidBrush(COLORREF colour);
HBRUSH CreateBrushIndirect(const LOGBRUSH* brush);
HBRUSH CreateHatchBrush(int hatch, COLORREF colour);
// Takes a copy. Bits of a bitmap with 1 bit a pixel get the context's text colour (0) and background colour
// (1).
HBRUSH CreatePatternBrush(HBITMAP bitmap);
BOOL SetBrushOrgEx(HDC dc, int x, int y, POINT* previous);
COLORREF SetDCBrushColor(HDC dc, COLORREF colour);
COLORREF SetDCPenColor(HDC dc, COLORREF colour);

// --- Lines and shapes
// -------------------------------------------------------------------------------------------- Outlines take
// the selected pen, insides the selected brush. A line does not draw its last pixel.
BOOL MoveToEx(HDC dc, int x, int y, POINT* previous);
BOOL LineTo(HDC dc, int x, int y);
BOOL GetCurrentPositionEx(HDC dc, POINT* position);
BOOL Polyline(HDC dc, const POINT* points, int count);
BOOL PolylineTo(HDC dc, const POINT* points, int count);
BOOL Polygon(HDC dc, const POINT* points, int count);
BOOL PolyPolygon(HDC dc, const POINT* points, const int* counts, int polygons);
BOOL PolyBezier(HDC dc, const POINT* points, DWORD count);
BOOL Rectangle(HDC dc, int left, int top, int right, int bottom);
BOOL RoundRect(HDC dc, int left, int top, int right, int bottom, int cornerWidth, int cornerHeight);
BOOL Ellipse(HDC dc, int left, int top, int right, int bottom);
// Part of an ellipse, against the clock, between the rays from its centre to two points.
BOOL Arc(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd);
BOOL Chord(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd);
BOOL Pie(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd);
constexpr int ALTERNATE = 1, WINDING = 2;
int SetPolyFillMode(HDC dc, int mode);
COLORREF SetPixel(HDC dc, int x, int y, COLORREF colour);
COLORREF GetPixel(HDC dc, int x, int y);  // CLR_INVALID outside

// brush may be a system colour: reinterpret_cast<HBRUSH>(COLOR_WINDOW + 1).
int FillRect(HDC dc, const RECT* rect, HBRUSH brush);
int FrameRect(HDC dc, const RECT* rect, HBRUSH brush);
BOOL InvertRect(HDC dc, const RECT* rect);

// How pens mix with what is there. All but R2_COPYPEN and the constant ones need pixels.
constexpr int R2_BLACK = 1, R2_NOTMERGEPEN = 2, R2_MASKNOTPEN = 3, R2_NOTCOPYPEN = 4, R2_MASKPENNOT = 5,
              R2_NOT = 6;
constexpr int R2_XORPEN = 7, R2_NOTMASKPEN = 8, R2_MASKPEN = 9, R2_NOTXORPEN = 10, R2_NOP = 11,
              R2_MERGENOTPEN = 12;
constexpr int R2_COPYPEN = 13, R2_MERGEPENNOT = 14, R2_MERGEPEN = 15, R2_WHITE = 16;
int SetROP2(HDC dc, int mode);
int GetROP2(HDC dc);

// --- Edges and frame controls
// ------------------------------------------------------------------------------------
constexpr UINT BDR_RAISEDOUTER = 1, BDR_SUNKENOUTER = 2, BDR_RAISEDINNER = 4, BDR_SUNKENINNER = 8;
constexpr UINT EDGE_RAISED = BDR_RAISEDOUTER | BDR_RAISEDINNER,
               EDGE_SUNKEN = BDR_SUNKENOUTER | BDR_SUNKENINNER;
constexpr UINT EDGE_ETCHED = BDR_SUNKENOUTER | BDR_RAISEDINNER, EDGE_BUMP = BDR_RAISEDOUTER | BDR_SUNKENINNER;
constexpr UINT BF_LEFT = 1, BF_TOP = 2, BF_RIGHT = 4, BF_BOTTOM = 8, BF_RECT = 15, BF_MIDDLE = 0x800;
constexpr UINT BF_SOFT = 0x1000, BF_ADJUST = 0x2000, BF_FLAT = 0x4000, BF_MONO = 0x8000;
// With BF_ADJUST the rectangle shrinks to what the edge leaves.
BOOL DrawEdge(HDC dc, RECT* rect, UINT edge, UINT flags);
constexpr UINT DFC_CAPTION = 1, DFC_MENU = 2, DFC_SCROLL = 3, DFC_BUTTON = 4;
constexpr UINT DFCS_CAPTIONCLOSE = 0, DFCS_CAPTIONMIN = 1, DFCS_CAPTIONMAX = 2, DFCS_CAPTIONRESTORE = 3;
constexpr UINT DFCS_CAPTIONHELP = 4, DFCS_MENUARROW = 0, DFCS_MENUCHECK = 1, DFCS_MENUBULLET = 2;
constexpr UINT DFCS_MENUARROWRIGHT = 4, DFCS_SCROLLUP = 0, DFCS_SCROLLDOWN = 1, DFCS_SCROLLLEFT = 2;
constexpr UINT DFCS_SCROLLRIGHT = 3, DFCS_SCROLLCOMBOBOX = 5, DFCS_SCROLLSIZEGRIP = 8;
constexpr UINT DFCS_BUTTONCHECK = 0, DFCS_BUTTONRADIO = 4, DFCS_BUTTON3STATE = 8, DFCS_BUTTONPUSH = 0x10;
constexpr UINT DFCS_INACTIVE = 0x100, DFCS_PUSHED = 0x200, DFCS_CHECKED = 0x400, DFCS_TRANSPARENT = 0x800;
constexpr UINT DFCS_HOT = 0x1000, DFCS_ADJUSTRECT = 0x2000, DFCS_FLAT = 0x4000, DFCS_MONO = 0x8000;
BOOL DrawFrameControl(HDC dc, RECT* rect, UINT type, UINT state);
// Drawn a second time on pixels, it goes away.
BOOL DrawFocusRect(HDC dc, const RECT* rect);

// --- Fonts and text
// ----------------------------------------------------------------------------------------------
constexpr int LF_FACESIZE = 32;
struct LOGFONTW {
    LONG lfHeight;  // negative: height of the characters, positive: of the line, 0: the default
    LONG lfWidth;
    LONG lfEscapement;  // tenths of a degree, against the clock
    LONG lfOrientation;
    LONG lfWeight;
    BYTE lfItalic, lfUnderline, lfStrikeOut, lfCharSet, lfOutPrecision, lfClipPrecision, lfQuality;
    BYTE lfPitchAndFamily;
    WCHAR lfFaceName[LF_FACESIZE];
};
constexpr LONG FW_DONTCARE = 0, FW_THIN = 100, FW_LIGHT = 300, FW_NORMAL = 400, FW_MEDIUM = 500,
               FW_SEMIBOLD = 600;
constexpr LONG FW_BOLD = 700, FW_HEAVY = 900;
constexpr BYTE ANSI_CHARSET = 0, DEFAULT_CHARSET = 1, SYMBOL_CHARSET = 2, SHIFTJIS_CHARSET = 128;
constexpr BYTE HANGUL_CHARSET = 129, GB2312_CHARSET = 134, CHINESEBIG5_CHARSET = 136, HEBREW_CHARSET = 177;
constexpr BYTE OUT_DEFAULT_PRECIS = 0, CLIP_DEFAULT_PRECIS = 0, DEFAULT_QUALITY = 0, ANTIALIASED_QUALITY = 4;
constexpr BYTE DEFAULT_PITCH = 0, FIXED_PITCH = 1, VARIABLE_PITCH = 2, FF_DONTCARE = 0, FF_ROMAN = 0x10;
constexpr BYTE FF_SWISS = 0x20, FF_MODERN = 0x30;
// An unknown face becomes a similar one; characters that a face lacks come from others.
HFONT CreateFontIndirectW(const LOGFONTW* font);
HFONT CreateFontW(int height, int width, int escapement, int orientation, int weight, DWORD italic,
                  DWORD underline, DWORD strikeOut, DWORD charSet, DWORD outPrecision, DWORD clipPrecision,
                  DWORD quality, DWORD pitchAndFamily, LPCWSTR face);

struct TEXTMETRICW {
    LONG tmHeight, tmAscent, tmDescent, tmInternalLeading, tmExternalLeading, tmAveCharWidth, tmMaxCharWidth;
    LONG tmWeight, tmOverhang, tmDigitizedAspectX, tmDigitizedAspectY;
    WCHAR tmFirstChar, tmLastChar, tmDefaultChar, tmBreakChar;
    BYTE tmItalic, tmUnderlined, tmStruckOut, tmPitchAndFamily, tmCharSet;
};
BOOL GetTextMetricsW(HDC dc, TEXTMETRICW* metrics);
int GetTextFaceW(HDC dc, int size, LPWSTR face);
BOOL GetTextExtentPoint32W(HDC dc, LPCWSTR text, int length, SIZE* size);
// How many characters fit into maxWidth, and where each of them ends. fit, ends and size may be null.
BOOL GetTextExtentExPointW(HDC dc, LPCWSTR text, int length, int maxWidth, int* fit, int* ends, SIZE* size);

COLORREF SetTextColor(HDC dc, COLORREF colour);
COLORREF GetTextColor(HDC dc);
COLORREF SetBkColor(HDC dc, COLORREF colour);
COLORREF GetBkColor(HDC dc);
constexpr int TRANSPARENT = 1, OPAQUE = 2;  // the background behind text and dashed lines; OPAQUE at first
int SetBkMode(HDC dc, int mode);
int GetBkMode(HDC dc);

constexpr UINT TA_LEFT = 0, TA_RIGHT = 2, TA_CENTER = 6, TA_TOP = 0, TA_BOTTOM = 8, TA_BASELINE = 24;
constexpr UINT TA_NOUPDATECP = 0, TA_UPDATECP = 1;
UINT SetTextAlign(HDC dc, UINT align);
UINT GetTextAlign(HDC dc);
BOOL TextOutW(HDC dc, int x, int y, LPCWSTR text, int length);
constexpr UINT ETO_OPAQUE = 2, ETO_CLIPPED = 4;
// advances: the width of each character; null for the font's own.
BOOL ExtTextOutW(HDC dc, int x, int y, UINT options, const RECT* rect, LPCWSTR text, UINT length,
                 const INT* advances);

constexpr UINT DT_TOP = 0, DT_LEFT = 0, DT_CENTER = 1, DT_RIGHT = 2, DT_VCENTER = 4, DT_BOTTOM = 8;
constexpr UINT DT_WORDBREAK = 0x10, DT_SINGLELINE = 0x20, DT_EXPANDTABS = 0x40, DT_NOCLIP = 0x100;
constexpr UINT DT_CALCRECT = 0x400, DT_NOPREFIX = 0x800, DT_EDITCONTROL = 0x2000, DT_PATH_ELLIPSIS = 0x4000;
constexpr UINT DT_END_ELLIPSIS = 0x8000, DT_WORD_ELLIPSIS = 0x40000;
constexpr UINT DT_HIDEPREFIX = 0x100000;
// length -1: up to the closing zero. Answers the height of the text. An ampersand underlines the next
// character unless DT_NOPREFIX is given; two of them show one.
int DrawTextW(HDC dc, LPCWSTR text, int length, RECT* rect, UINT format);

// a * b / c, rounded, without overflow in between; -1 when the result does not fit or c is 0.
int MulDiv(int a, int b, int c);

// --- Bitmaps
// -----------------------------------------------------------------------------------------------------
struct BITMAP {
    LONG bmType, bmWidth, bmHeight, bmWidthBytes;
    WORD bmPlanes, bmBitsPixel;
    void* bmBits;  // of a DIB section, else null
};
struct BITMAPINFOHEADER {
    DWORD biSize;
    LONG biWidth;
    LONG biHeight;  // positive: the bottom row first
    WORD biPlanes, biBitCount;
    DWORD biCompression, biSizeImage;
    LONG biXPelsPerMeter, biYPelsPerMeter;
    DWORD biClrUsed, biClrImportant;
};
struct RGBQUAD {
    BYTE rgbBlue, rgbGreen, rgbRed, rgbReserved;
};
struct BITMAPINFO {
    BITMAPINFOHEADER bmiHeader;
    RGBQUAD bmiColors[1];
};
struct DIBSECTION {
    BITMAP dsBm;
    BITMAPINFOHEADER dsBmih;
    DWORD dsBitfields[3];
    HANDLE dshSection;
    DWORD dsOffset;
};
constexpr DWORD BI_RGB = 0, BI_RLE8 = 1, BI_RLE4 = 2, BI_BITFIELDS = 3;
constexpr UINT DIB_RGB_COLORS = 0, DIB_PAL_COLORS = 1;
constexpr DWORD CBM_INIT = 4;

// 1 bit a pixel or colours. bits: rows padded to 16 bits, top row first; null for black.
HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitsPixel, const void* bits);
HBITMAP CreateBitmapIndirect(const BITMAP* bitmap);
HBITMAP CreateCompatibleBitmap(HDC dc, int width, int height);
// The caller may read and write *bits, whose rows are padded to 4 bytes, at any time.
HBITMAP CreateDIBSection(HDC dc, const BITMAPINFO* info, UINT usage, void** bits, HANDLE section,
                         DWORD offset);
HBITMAP CreateDIBitmap(HDC dc, const BITMAPINFOHEADER* header, DWORD init, const void* bits,
                       const BITMAPINFO* info, UINT usage);
// For header, colours and bits in one block that comes from outside. False when the block is too small for what the
// header says, or the header is damaged; else it is safe to hand it to the calls here.
bool FindPackedDibBits(const void* block, size_t size, const void** bits);
// A copy turned by a quarter, with all its pixels at every scale (bits that go through GetDIBits have scale 1).
HBITMAP CreateTurnedBitmap(HBITMAP bitmap, bool clockwise);
// bits null: only fills the header (all of it when biBitCount is 0, else the size of the picture). Answers
// the rows.
int GetDIBits(HDC dc, HBITMAP bitmap, UINT firstRow, UINT rows, void* bits, BITMAPINFO* info, UINT usage);
int SetDIBits(HDC dc, HBITMAP bitmap, UINT firstRow, UINT rows, const void* bits, const BITMAPINFO* info,
              UINT usage);
int SetDIBitsToDevice(HDC dc, int x, int y, DWORD width, DWORD height, int xSource, int ySource,
                      UINT firstRow, UINT rows, const void* bits, const BITMAPINFO* info, UINT usage);
int StretchDIBits(HDC dc, int x, int y, int width, int height, int xSource, int ySource, int sourceWidth,
                  int sourceHeight, const void* bits, const BITMAPINFO* info, UINT usage, DWORD rop);
UINT SetDIBColorTable(HDC dc, UINT first, UINT count, const RGBQUAD* colours);
UINT GetDIBColorTable(HDC dc, UINT first, UINT count, RGBQUAD* colours);
// After this the bits of DIB sections hold all that was drawn. They do so after every call anyway.
BOOL GdiFlush();

// Raster codes: bits 16 to 23 are the truth table of pattern, source and target.
constexpr DWORD SRCCOPY = 0x00CC0020, SRCPAINT = 0x00EE0086, SRCAND = 0x008800C6, SRCINVERT = 0x00660046;
constexpr DWORD SRCERASE = 0x00440328, NOTSRCCOPY = 0x00330008, NOTSRCERASE = 0x001100A6,
                MERGECOPY = 0x00C000CA;
constexpr DWORD MERGEPAINT = 0x00BB0226, PATCOPY = 0x00F00021, PATPAINT = 0x00FB0A09, PATINVERT = 0x005A0049;
constexpr DWORD DSTINVERT = 0x00550009, BLACKNESS = 0x00000042, WHITENESS = 0x00FF0062,
                CAPTUREBLT = 0x40000000;
BOOL PatBlt(HDC dc, int x, int y, int width, int height, DWORD rop);
BOOL BitBlt(HDC dc, int x, int y, int width, int height, HDC source, int xSource, int ySource, DWORD rop);
BOOL StretchBlt(HDC dc, int x, int y, int width, int height, HDC source, int xSource, int ySource,
                int sourceWidth, int sourceHeight, DWORD rop);
constexpr int BLACKONWHITE = 1, COLORONCOLOR = 3, HALFTONE = 4;  // HALFTONE: smooth
int SetStretchBltMode(HDC dc, int mode);
BOOL TransparentBlt(HDC dc, int x, int y, int width, int height, HDC source, int xSource, int ySource,
                    int sourceWidth, int sourceHeight, COLORREF transparent);
struct BLENDFUNCTION {
    BYTE BlendOp, BlendFlags, SourceConstantAlpha, AlphaFormat;
};
constexpr BYTE AC_SRC_OVER = 0,
               AC_SRC_ALPHA = 1;  // AC_SRC_ALPHA: the source is premultiplied, 32 bits a pixel
BOOL AlphaBlend(HDC dc, int x, int y, int width, int height, HDC source, int xSource, int ySource,
                int sourceWidth, int sourceHeight, BLENDFUNCTION blend);

// --- Metafiles
// --------------------------------------------------------------------------------------------------- A
// recording that plays at any size without loss.
struct ENHMETAHEADER {
    RECT rclBounds;  // in pixels of the reference context
    RECT rclFrame;   // in 0.01 mm
    SIZE szlDevice, szlMillimeters;
};
// reference: whose resolution counts; null for the screen. frame: in 0.01 mm; null for what is drawn. Only
// recordings in memory: file must be null.
HDC CreateEnhMetaFileW(HDC reference, LPCWSTR file, const RECT* frame, LPCWSTR description);
HENHMETAFILE CloseEnhMetaFile(HDC dc);  // ends the context
BOOL DeleteEnhMetaFile(HENHMETAFILE metafile);
HENHMETAFILE CopyEnhMetaFileW(HENHMETAFILE metafile, LPCWSTR file);
BOOL PlayEnhMetaFile(HDC dc, HENHMETAFILE metafile, const RECT* rect);
UINT GetEnhMetaFileHeader(HENHMETAFILE metafile, UINT size, ENHMETAHEADER* header);
// From the bytes of the documented record format; null when they are damaged.
HENHMETAFILE SetEnhMetaFileBits(UINT size, const BYTE* bytes);
