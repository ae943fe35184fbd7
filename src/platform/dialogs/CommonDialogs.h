// The dialogs that every program needs: files, folders, colours, fonts, printing, and sheets with pages.
// All of them block their owner, and answer FALSE (or null) when the person cancels.
#pragma once

#include <string>
#include <vector>

#include "platform/dialogs/Dialogs.h"
#include "platform/kernel/Types.h"

struct LOGFONTW;

// A hook procedure sees each message of the dialog first. Answer 0: the dialog does its own work too.
using LPOFNHOOKPROC = UINT_PTR(CALLBACK*)(HWND, UINT, WPARAM, LPARAM);
using LPCCHOOKPROC = LPOFNHOOKPROC;
using LPCFHOOKPROC = LPOFNHOOKPROC;
using LPPRINTHOOKPROC = LPOFNHOOKPROC;
using LPSETUPHOOKPROC = LPOFNHOOKPROC;
using LPPAGESETUPHOOK = LPOFNHOOKPROC;
using LPPAGEPAINTHOOK = LPOFNHOOKPROC;

// --- Open and save a file ---
constexpr DWORD OFN_READONLY = 0x1, OFN_OVERWRITEPROMPT = 0x2, OFN_HIDEREADONLY = 0x4, OFN_NOCHANGEDIR = 0x8;
constexpr DWORD OFN_SHOWHELP = 0x10, OFN_ENABLEHOOK = 0x20, OFN_ENABLETEMPLATE = 0x40, OFN_NOVALIDATE = 0x100;
constexpr DWORD OFN_ALLOWMULTISELECT = 0x200, OFN_EXTENSIONDIFFERENT = 0x400, OFN_PATHMUSTEXIST = 0x800;
constexpr DWORD OFN_FILEMUSTEXIST = 0x1000, OFN_CREATEPROMPT = 0x2000, OFN_NOREADONLYRETURN = 0x8000;
constexpr DWORD OFN_EXPLORER = 0x80000, OFN_ENABLESIZING = 0x800000;

struct OPENFILENAMEW {
    DWORD lStructSize;
    HWND hwndOwner;
    HINSTANCE hInstance;
    LPCWSTR lpstrFilter;  // pairs of name and patterns ("Models", "*.stl;*.obj"), each ended by 0; two end
                          // the list
    LPWSTR lpstrCustomFilter;
    DWORD nMaxCustFilter;
    DWORD nFilterIndex;  // the chosen filter, from 1
    LPWSTR lpstrFile;    // in: start name; out: path. With many files: folder, then names, each ended by 0
    DWORD nMaxFile;
    LPWSTR lpstrFileTitle;
    DWORD nMaxFileTitle;
    LPCWSTR lpstrInitialDir;
    LPCWSTR lpstrTitle;
    DWORD Flags;
    WORD nFileOffset, nFileExtension;
    LPCWSTR lpstrDefExt;  // without the dot; added to a typed name that has none
    LPARAM lCustData;
    LPOFNHOOKPROC lpfnHook;
    LPCWSTR lpTemplateName;
};
// FALSE also when the path does not fit into the buffer; CommDlgExtendedError tells the difference.
BOOL GetOpenFileNameW(OPENFILENAMEW* data);
BOOL GetSaveFileNameW(OPENFILENAMEW* data);
constexpr DWORD FNERR_BUFFERTOOSMALL = 0x3003, PDERR_NODEFAULTPRN = 0x1008, CDERR_FINDRESFAILURE = 0x0006;
// 0 when the last dialog of this thread was cancelled or went well.
DWORD CommDlgExtendedError();

// --- Choose a folder ---
constexpr UINT BIF_RETURNONLYFSDIRS = 0x1, BIF_EDITBOX = 0x10, BIF_VALIDATE = 0x20, BIF_NEWDIALOGSTYLE = 0x40;
constexpr UINT BIF_NONEWFOLDERBUTTON = 0x200;
// path: in: start folder; out: the chosen one.
bool BrowseForFolder(HWND owner, const std::wstring& title, UINT flags, std::wstring* path);

// --- Choose a colour ---
constexpr DWORD CC_RGBINIT = 0x1, CC_FULLOPEN = 0x2, CC_PREVENTFULLOPEN = 0x4, CC_ENABLEHOOK = 0x10,
                CC_ANYCOLOR = 0x100;
// The hook hears the message registered under this name when a colour is about to be taken; lParam is the
// structure. Answer not 0: the dialog stays open.
constexpr LPCWSTR COLOROKSTRINGW = L"commdlg_ColorOK";
struct CHOOSECOLORW {
    DWORD lStructSize;
    HWND hwndOwner;
    HWND hInstance;
    COLORREF rgbResult;
    COLORREF* lpCustColors;  // 16, kept by the caller
    DWORD Flags;
    LPARAM lCustData;
    LPCCHOOKPROC lpfnHook;
    LPCWSTR lpTemplateName;
};
BOOL ChooseColorW(CHOOSECOLORW* data);

// --- Choose a font ---
constexpr DWORD CF_SCREENFONTS = 0x1, CF_PRINTERFONTS = 0x2, CF_BOTH = 0x3, CF_ENABLEHOOK = 0x8;
constexpr DWORD CF_INITTOLOGFONTSTRUCT = 0x40, CF_USESTYLE = 0x80, CF_EFFECTS = 0x100, CF_LIMITSIZE = 0x2000;
struct CHOOSEFONTW {
    DWORD lStructSize;
    HWND hwndOwner;
    HDC hDC;
    LOGFONTW* lpLogFont;
    INT iPointSize;  // tenths of a point
    DWORD Flags;
    COLORREF rgbColors;
    LPARAM lCustData;
    LPCFHOOKPROC lpfnHook;
    LPCWSTR lpTemplateName;
    HINSTANCE hInstance;
    LPWSTR lpszStyle;  // 64 characters
    WORD nFontType;
    INT nSizeMin, nSizeMax;
};
BOOL ChooseFontW(CHOOSEFONTW* data);

// --- Print and page setup ---
constexpr DWORD PD_ALLPAGES = 0, PD_SELECTION = 0x1, PD_PAGENUMS = 0x2, PD_NOSELECTION = 0x4,
                PD_NOPAGENUMS = 0x8;
constexpr DWORD PD_COLLATE = 0x10, PD_PRINTTOFILE = 0x20, PD_PRINTSETUP = 0x40, PD_NOWARNING = 0x80;
constexpr DWORD PD_RETURNDC = 0x100, PD_RETURNIC = 0x200, PD_RETURNDEFAULT = 0x400;
constexpr DWORD PD_ENABLEPRINTHOOK = 0x1000, PD_ENABLESETUPHOOK = 0x2000, PD_ENABLEPRINTTEMPLATE = 0x4000;
constexpr DWORD PD_USEDEVMODECOPIES = 0x40000, PD_HIDEPRINTTOFILE = 0x100000, PD_NONETWORKBUTTON = 0x200000;
struct PRINTDLGW {
    DWORD lStructSize;
    HWND hwndOwner;
    HGLOBAL hDevMode, hDevNames;  // of GlobalAlloc; replaced by new ones
    HDC hDC;                      // the caller deletes it
    DWORD Flags;
    WORD nFromPage, nToPage, nMinPage, nMaxPage, nCopies;
    HINSTANCE hInstance;
    LPARAM lCustData;
    LPPRINTHOOKPROC lpfnPrintHook;
    LPSETUPHOOKPROC lpfnSetupHook;
    LPCWSTR lpPrintTemplateName, lpSetupTemplateName;
    HGLOBAL hPrintTemplate, hSetupTemplate;
};
BOOL PrintDlgW(PRINTDLGW* data);
// The controls that the dialog looks after, also in a caller's own template.
constexpr int kPrintAll = 0x420, kPrintSelection = 0x421, kPrintPages = 0x422, kPrintFrom = 0x480,
              kPrintTo = 0x481;
constexpr int kPrintCopies = 0x482, kPrintPrinters = 0x473, kPrintProperties = 0x401, kPrintCollate = 0x411;

constexpr DWORD PSD_MINMARGINS = 0x1, PSD_MARGINS = 0x2, PSD_INTHOUSANDTHSOFINCHES = 0x4;
constexpr DWORD PSD_INHUNDREDTHSOFMILLIMETERS = 0x8, PSD_RETURNDEFAULT = 0x400,
                PSD_ENABLEPAGESETUPHOOK = 0x2000;
constexpr DWORD PSD_ENABLEPAGESETUPTEMPLATE = 0x8000, PSD_ENABLEPAGEPAINTHOOK = 0x40000;
struct PAGESETUPDLGW {
    DWORD lStructSize;
    HWND hwndOwner;
    HGLOBAL hDevMode, hDevNames;
    DWORD Flags;
    POINT ptPaperSize;
    RECT rtMinMargin, rtMargin;
    HINSTANCE hInstance;
    LPARAM lCustData;
    LPPAGESETUPHOOK lpfnPageSetupHook;
    LPPAGEPAINTHOOK lpfnPagePaintHook;
    LPCWSTR lpPageSetupTemplateName;
    HGLOBAL hPageSetupTemplate;
};
BOOL PageSetupDlgW(PAGESETUPDLGW* data);
constexpr int kSetupLeft = 0x483, kSetupTop = 0x484, kSetupRight = 0x485, kSetupBottom = 0x486,
              kSetupPrinter = 0x402;
constexpr int kSetupPaper = 0x471, kSetupSource = 0x472, kSetupUpright = 0x420, kSetupLandscape = 0x421;
// To the page-paint hook, with the sheet's paper and direction and the structure, then with a device context
// and the part of the sample to draw. An answer other than 0 leaves the rest of the sample to the hook.
constexpr UINT WM_PSD_PAGESETUPDLG = WM_USER, WM_PSD_FULLPAGERECT = WM_USER + 1,
               WM_PSD_MINMARGINRECT = WM_USER + 2, WM_PSD_MARGINRECT = WM_USER + 3,
               WM_PSD_GREEKTEXTRECT = WM_USER + 4;
constexpr int kSetupSample = 0x438;  // the page; 0x439 and 0x43A are its shadows

// --- Sheets with pages ---
using HPROPSHEETPAGE = struct SPropertySheetPage*;
struct PROPSHEETPAGEW;
using LPFNPSPCALLBACKW = UINT(CALLBACK*)(HWND, UINT, PROPSHEETPAGEW*);
constexpr UINT PSPCB_ADDREF = 0, PSPCB_RELEASE = 1,
               PSPCB_CREATE = 2;  // an answer of 0 to CREATE makes no page
constexpr DWORD PSP_USETITLE = 0x8, PSP_HASHELP = 0x20, PSP_USECALLBACK = 0x80;
struct PROPSHEETPAGEW {
    DWORD dwSize;
    DWORD dwFlags;
    HINSTANCE hInstance;
    LPCWSTR pszTemplate;
    HICON hIcon;
    LPCWSTR pszTitle;    // with PSP_USETITLE, else the template's
    DLGPROC pfnDlgProc;  // gets the page's structure as the parameter of WM_INITDIALOG
    LPARAM lParam;
    LPFNPSPCALLBACKW pfnCallback;
    UINT* pcRefParent;
};
// Keeps a copy. Null when it has no template.
HPROPSHEETPAGE CreatePropertySheetPageW(const PROPSHEETPAGEW* page);
// Only for pages that went into no sheet; a sheet destroys its own.
BOOL DestroyPropertySheetPage(HPROPSHEETPAGE page);

using PFNPROPSHEETCALLBACK = int(CALLBACK*)(HWND, UINT, LPARAM);
constexpr UINT PSCB_INITIALIZED = 1;  // the sheet's window is there, its first page not yet
constexpr DWORD PSH_NOAPPLYNOW = 0x80, PSH_USECALLBACK = 0x100, PSH_HASHELP = 0x200;
constexpr DWORD PSH_MODELESS = 0x400;  // not offered
struct PROPSHEETHEADERW {
    DWORD dwSize;
    DWORD dwFlags;
    HWND hwndParent;
    HINSTANCE hInstance;
    HICON hIcon;
    LPCWSTR pszCaption;  // a text, or the number of one in hInstance
    UINT nPages;
    UINT nStartPage;
    HPROPSHEETPAGE* phpage;
    PFNPROPSHEETCALLBACK pfnCallback;
};
// The window of a page is made when it is first shown. Answers 1 after OK, 0 after Cancel, -1 on failure.
// WM_COMMAND of the buttons arrives at the sheet's window, where a subclass can look at it first.
INT_PTR PropertySheetW(const PROPSHEETHEADERW* header);

constexpr UINT PSM_SETCURSEL = 0x465, PSM_CHANGED = 0x468,
               PSM_UNCHANGED = 0x46D;  // the latter two: the Apply button
constexpr UINT PSM_GETCURRENTPAGEHWND = 0x476;
constexpr int ID_APPLY_NOW = 0x3021, ID_SHEET_TABS = 0x3020;

// --- For tests: the next dialog of the kind is answered at once and never shown. Each answer is used once.
// ---
void AnswerFileDialog(const std::wstring& path);    // open and save; an empty text cancels
void AnswerFolderDialog(const std::wstring& path);  // an empty text cancels
void AnswerColorDialog(bool accept, COLORREF colour);
void AnswerFontDialog(const LOGFONTW* font);  // null cancels
void AnswerPrintDialog(bool accept);          // print and page setup, with what the caller had set
// Forgets answers that were not used; tells how many there were.
int ClearCommonDialogAnswers();
