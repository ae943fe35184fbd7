// Dialogs from templates, and message boxes.
#pragma once

#include <string>
#include <vector>

#include "platform/user/User.h"

// A dialog procedure answers not 0 for what it has handled; its results go through DWLP_MSGRESULT.
// WM_INITDIALOG answers TRUE to leave the focus to the first control, FALSE when the procedure has set it.
using DLGPROC = INT_PTR(CALLBACK*)(HWND, UINT, WPARAM, LPARAM);

constexpr LPCWSTR WC_DIALOGW = L"#32770";

constexpr int IDOK = 1, IDCANCEL = 2, IDABORT = 3, IDRETRY = 4, IDIGNORE = 5, IDYES = 6, IDNO = 7,
              IDCLOSE = 8;
constexpr int IDHELP = 9;

// Styles of the template.
constexpr DWORD DS_ABSALIGN = 0x1, DS_SETFONT = 0x40, DS_MODALFRAME = 0x80, DS_NOIDLEMSG = 0x100;
constexpr DWORD DS_SETFOREGROUND = 0x200, DS_3DLOOK = 0x4, DS_FIXEDSYS = 0x8, DS_CONTROL = 0x400;
constexpr DWORD DS_CENTER = 0x800, DS_CENTERMOUSE = 0x1000, DS_CONTEXTHELP = 0x2000, DS_SHELLFONT = 0x48;

// --- Dialogs ---
// Templates come by number from a module's resources. A missing one makes no window: the answer is null or
// -1. A modal dialog blocks the top-level window above the owner, and answers what EndDialog was given.
INT_PTR DialogBoxParamW(HINSTANCE module, LPCWSTR name, HWND owner, DLGPROC procedure, LPARAM parameter);
HWND CreateDialogParamW(HINSTANCE module, LPCWSTR name, HWND parent, DLGPROC procedure, LPARAM parameter);
BOOL EndDialog(HWND dialog, INT_PTR result);
// Does Tab, arrows in groups, Enter, Escape and letters with "&". TRUE: the message is done with.
BOOL IsDialogMessageW(HWND dialog, MSG* message);
LRESULT DefDlgProcW(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);
// Dialog units to pixels, by the dialog's font.
BOOL MapDialogRect(HWND dialog, RECT* rect);

// WM_GETDLGCODE: what a control wants for itself.
constexpr LRESULT DLGC_WANTARROWS = 0x1, DLGC_WANTTAB = 0x2, DLGC_WANTALLKEYS = 0x4, DLGC_WANTMESSAGE = 0x4;
constexpr LRESULT DLGC_HASSETSEL = 0x8, DLGC_DEFPUSHBUTTON = 0x10, DLGC_UNDEFPUSHBUTTON = 0x20;
constexpr LRESULT DLGC_RADIOBUTTON = 0x40, DLGC_WANTCHARS = 0x80, DLGC_STATIC = 0x100, DLGC_BUTTON = 0x2000;

constexpr UINT DM_GETDEFID = 0x400, DM_SETDEFID = 0x401;
constexpr WORD DC_HASDEFID = 0x534B;

// --- Controls of a dialog ---
BOOL SetDlgItemTextW(HWND dialog, int id, LPCWSTR text);
UINT GetDlgItemTextW(HWND dialog, int id, LPWSTR buffer, int size);
BOOL SetDlgItemInt(HWND dialog, int id, UINT value, BOOL isSigned);
// *translated tells whether the whole text is a number that fits.
UINT GetDlgItemInt(HWND dialog, int id, BOOL* translated, BOOL isSigned);
BOOL CheckDlgButton(HWND dialog, int id, UINT state);
UINT IsDlgButtonChecked(HWND dialog, int id);
// Checks one radio button and clears the others between first and last.
BOOL CheckRadioButton(HWND dialog, int first, int last, int checked);
LRESULT SendDlgItemMessageW(HWND dialog, int id, UINT message, WPARAM wParam, LPARAM lParam);
HWND GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous);
HWND GetNextDlgGroupItem(HWND dialog, HWND control, BOOL previous);

// --- Message boxes ---
constexpr UINT MB_OK = 0, MB_OKCANCEL = 1, MB_ABORTRETRYIGNORE = 2, MB_YESNOCANCEL = 3, MB_YESNO = 4,
               MB_RETRYCANCEL = 5;
constexpr UINT MB_TYPEMASK = 0xF, MB_ICONHAND = 0x10, MB_ICONERROR = 0x10, MB_ICONSTOP = 0x10,
               MB_ICONQUESTION = 0x20;
constexpr UINT MB_ICONEXCLAMATION = 0x30, MB_ICONWARNING = 0x30, MB_ICONINFORMATION = 0x40,
               MB_ICONASTERISK = 0x40;
constexpr UINT MB_ICONMASK = 0xF0, MB_DEFBUTTON1 = 0, MB_DEFBUTTON2 = 0x100, MB_DEFBUTTON3 = 0x200,
               MB_DEFMASK = 0xF00;
constexpr UINT MB_APPLMODAL = 0, MB_SYSTEMMODAL = 0x1000;
constexpr UINT MB_TASKMODAL = 0x2000;  // blocks all top-level windows that hold a window of this thread
constexpr UINT MB_SETFOREGROUND = 0x10000, MB_TOPMOST = 0x40000;

// Answers the button that was chosen (IDOK, IDCANCEL, IDYES, IDNO ...).
int MessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type);

// For tests: a box whose text holds the part is answered at once and never shown. Answers are used in the
// order in which they were given, each once.
void AnswerMessageBox(const std::wstring& part, int button);
// The texts of the boxes that came since the last call, answered or shown.
std::vector<std::wstring> TakeMessageBoxTexts();
// Forgets answers that were not used; tells how many there were.
int ClearMessageBoxAnswers();
