// Windows, their messages, and the input that reaches them.
//
// A window belongs to the thread that made it: all its messages run there. Every call may come from any thread; what
// changes a window of another thread is carried there and waits for the answer. Handles of dead windows answer false,
// null or 0.
#pragma once

#include "platform/gdi/Rects.h"
#include "platform/kernel/Kernel.h"
#include "platform/kernel/Types.h"

using WNDPROC = LRESULT(CALLBACK*)(HWND, UINT, WPARAM, LPARAM);
using TIMERPROC = void(CALLBACK*)(HWND, UINT, UINT_PTR, DWORD);
using WNDENUMPROC = BOOL(CALLBACK*)(HWND, LPARAM);
using HOOKPROC = LRESULT(CALLBACK*)(int code, WPARAM, LPARAM);

// --- Window messages ---
constexpr UINT WM_NULL = 0, WM_CREATE = 1, WM_DESTROY = 2, WM_MOVE = 3, WM_SIZE = 5, WM_ACTIVATE = 6, WM_SETFOCUS = 7,
               WM_KILLFOCUS = 8, WM_ENABLE = 0xA, WM_SETREDRAW = 0xB, WM_SETTEXT = 0xC, WM_GETTEXT = 0xD,
               WM_GETTEXTLENGTH = 0xE, WM_PAINT = 0xF, WM_CLOSE = 0x10, WM_QUIT = 0x12, WM_ERASEBKGND = 0x14,
               WM_SYSCOLORCHANGE = 0x15, WM_SHOWWINDOW = 0x18, WM_SETTINGCHANGE = 0x1A, WM_ACTIVATEAPP = 0x1C,
               WM_CANCELMODE = 0x1F, WM_SETCURSOR = 0x20, WM_MOUSEACTIVATE = 0x21, WM_CHILDACTIVATE = 0x22,
               WM_GETMINMAXINFO = 0x24, WM_NEXTDLGCTL = 0x28, WM_DRAWITEM = 0x2B, WM_MEASUREITEM = 0x2C,
               WM_DELETEITEM = 0x2D, WM_COMPAREITEM = 0x39, WM_SETFONT = 0x30, WM_GETFONT = 0x31,
               WM_WINDOWPOSCHANGING = 0x46, WM_WINDOWPOSCHANGED = 0x47, WM_NOTIFY = 0x4E, WM_HELP = 0x53,
               WM_CONTEXTMENU = 0x7B, WM_STYLECHANGING = 0x7C, WM_STYLECHANGED = 0x7D, WM_DISPLAYCHANGE = 0x7E,
               WM_GETICON = 0x7F, WM_SETICON = 0x80, WM_NCCREATE = 0x81, WM_NCDESTROY = 0x82, WM_NCCALCSIZE = 0x83,
               WM_NCHITTEST = 0x84, WM_NCPAINT = 0x85, WM_NCACTIVATE = 0x86, WM_GETDLGCODE = 0x87,
               WM_NCMOUSEMOVE = 0xA0, WM_NCLBUTTONDOWN = 0xA1, WM_NCLBUTTONUP = 0xA2, WM_NCLBUTTONDBLCLK = 0xA3,
               WM_NCRBUTTONDOWN = 0xA4, WM_NCRBUTTONUP = 0xA5, WM_NCRBUTTONDBLCLK = 0xA6, WM_NCMBUTTONDOWN = 0xA7,
               WM_NCMBUTTONUP = 0xA8, WM_NCMBUTTONDBLCLK = 0xA9;
constexpr UINT WM_KEYFIRST = 0x100, WM_KEYDOWN = 0x100, WM_KEYUP = 0x101, WM_CHAR = 0x102, WM_SYSKEYDOWN = 0x104,
               WM_SYSKEYUP = 0x105, WM_SYSCHAR = 0x106, WM_KEYLAST = 0x109, WM_INITDIALOG = 0x110, WM_COMMAND = 0x111,
               WM_SYSCOMMAND = 0x112, WM_TIMER = 0x113, WM_HSCROLL = 0x114, WM_VSCROLL = 0x115, WM_INITMENU = 0x116,
               WM_INITMENUPOPUP = 0x117, WM_MENUSELECT = 0x11F, WM_MENUCHAR = 0x120, WM_ENTERIDLE = 0x121,
               WM_UNINITMENUPOPUP = 0x125, WM_CHANGEUISTATE = 0x127, WM_UPDATEUISTATE = 0x128, WM_QUERYUISTATE = 0x129,
               WM_CTLCOLORMSGBOX = 0x132, WM_CTLCOLOREDIT = 0x133, WM_CTLCOLORLISTBOX = 0x134, WM_CTLCOLORBTN = 0x135,
               WM_CTLCOLORDLG = 0x136, WM_CTLCOLORSCROLLBAR = 0x137, WM_CTLCOLORSTATIC = 0x138;
constexpr UINT WM_MOUSEFIRST = 0x200, WM_MOUSEMOVE = 0x200, WM_LBUTTONDOWN = 0x201, WM_LBUTTONUP = 0x202,
               WM_LBUTTONDBLCLK = 0x203, WM_RBUTTONDOWN = 0x204, WM_RBUTTONUP = 0x205, WM_RBUTTONDBLCLK = 0x206,
               WM_MBUTTONDOWN = 0x207, WM_MBUTTONUP = 0x208, WM_MBUTTONDBLCLK = 0x209, WM_MOUSEWHEEL = 0x20A,
               WM_MOUSELAST = 0x20E, WM_PARENTNOTIFY = 0x210, WM_ENTERMENULOOP = 0x211, WM_EXITMENULOOP = 0x212,
               WM_SIZING = 0x214, WM_CAPTURECHANGED = 0x215, WM_MOVING = 0x216, WM_ENTERSIZEMOVE = 0x231,
               WM_EXITSIZEMOVE = 0x232, WM_DROPFILES = 0x233, WM_MOUSELEAVE = 0x2A3, WM_CUT = 0x300, WM_COPY = 0x301,
               WM_PASTE = 0x302, WM_CLEAR = 0x303, WM_UNDO = 0x304, WM_PRINT = 0x317, WM_PRINTCLIENT = 0x318,
               WM_THEMECHANGED = 0x31A, WM_USER = 0x400, WM_APP = 0x8000;

struct MSG {
    HWND hwnd;
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
    DWORD time;
    POINT pt;  // on the desktop
};
using LPMSG = MSG*;

// --- Queues ---
// A thread's messages come in this order: sent by other threads, posted, input, WM_PAINT, WM_TIMER.
BOOL GetMessageW(MSG* message, HWND window, UINT first, UINT last);  // false for WM_QUIT
constexpr UINT PM_NOREMOVE = 0, PM_REMOVE = 1;
// For a window also finds the messages of its children. Serves sent messages, dispatches no others.
BOOL PeekMessageW(MSG* message, HWND window, UINT first, UINT last, UINT remove);
// Looks into the queue only: runs nothing, serves nothing. Fills in the first message that fits.
bool HasQueuedInput(HWND window, UINT first, UINT last, MSG* message = nullptr);
// For loops within a loop, as while something is dragged: the end of the program reaches the outer loop, too.
bool GetDragMessage(MSG* message);
BOOL TranslateMessage(const MSG* message);
LRESULT DispatchMessageW(const MSG* message);
LRESULT SendMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
BOOL SendNotifyMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
BOOL PostThreadMessageW(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam);
void PostQuitMessage(int exitCode);
UINT RegisterWindowMessageW(LPCWSTR name);
constexpr DWORD QS_KEY = 1, QS_MOUSE = 6, QS_INPUT = 7, QS_POSTMESSAGE = 8, QS_TIMER = 0x10, QS_PAINT = 0x20,
                QS_SENDMESSAGE = 0x40, QS_ALLINPUT = 0x7F;
// Also ends for messages that wait and that nobody has looked at yet.
DWORD MsgWaitForMultipleObjects(DWORD count, const HANDLE* objects, BOOL all, DWORD milliseconds, DWORD wakeMask);
BOOL WaitMessage();
LONG GetMessageTime();
DWORD GetMessagePos();
BOOL InSendMessage();

// --- Classes ---
constexpr UINT CS_VREDRAW = 1, CS_HREDRAW = 2, CS_DBLCLKS = 8, CS_OWNDC = 0x20, CS_CLASSDC = 0x40, CS_PARENTDC = 0x80,
               CS_NOCLOSE = 0x200, CS_SAVEBITS = 0x800, CS_GLOBALCLASS = 0x4000, CS_DROPSHADOW = 0x20000;
struct WNDCLASSEXW {
    UINT cbSize;
    UINT style;
    WNDPROC lpfnWndProc;
    int cbClsExtra, cbWndExtra;
    HINSTANCE hInstance;
    HICON hIcon;
    HCURSOR hCursor;
    HBRUSH hbrBackground;  // or a system colour + 1
    LPCWSTR lpszMenuName, lpszClassName;
    HICON hIconSm;
};
// Classes stay for the process. 0 when the module has a class of that name already.
ATOM RegisterClassExW(const WNDCLASSEXW* windowClass);
BOOL UnregisterClassW(LPCWSTR name, HINSTANCE instance);
// The module's own class first, then a system class.
BOOL GetClassInfoExW(HINSTANCE instance, LPCWSTR name, WNDCLASSEXW* windowClass);
int GetClassNameW(HWND window, LPWSTR name, int size);
constexpr int GCLP_HBRBACKGROUND = -10, GCLP_HCURSOR = -12, GCLP_HICON = -14, GCL_STYLE = -26, GCLP_HICONSM = -34;
ULONG_PTR GetClassLongPtrW(HWND window, int index);
ULONG_PTR SetClassLongPtrW(HWND window, int index, LONG_PTR value);

// --- Styles ---
constexpr DWORD WS_OVERLAPPED = 0, WS_POPUP = 0x80000000, WS_CHILD = 0x40000000, WS_MINIMIZE = 0x20000000,
                WS_VISIBLE = 0x10000000, WS_DISABLED = 0x8000000, WS_CLIPSIBLINGS = 0x4000000,
                WS_CLIPCHILDREN = 0x2000000, WS_MAXIMIZE = 0x1000000, WS_CAPTION = 0xC00000, WS_BORDER = 0x800000,
                WS_DLGFRAME = 0x400000, WS_VSCROLL = 0x200000, WS_HSCROLL = 0x100000, WS_SYSMENU = 0x80000,
                WS_THICKFRAME = 0x40000, WS_GROUP = 0x20000, WS_TABSTOP = 0x10000, WS_MINIMIZEBOX = 0x20000,
                WS_MAXIMIZEBOX = 0x10000, WS_OVERLAPPEDWINDOW = 0xCF0000, WS_POPUPWINDOW = 0x80880000;
constexpr DWORD WS_EX_DLGMODALFRAME = 1, WS_EX_NOPARENTNOTIFY = 4, WS_EX_TOPMOST = 8, WS_EX_ACCEPTFILES = 0x10,
                WS_EX_TRANSPARENT = 0x20, WS_EX_MDICHILD = 0x40, WS_EX_TOOLWINDOW = 0x80, WS_EX_WINDOWEDGE = 0x100,
                WS_EX_CLIENTEDGE = 0x200, WS_EX_CONTEXTHELP = 0x400, WS_EX_CONTROLPARENT = 0x10000,
                WS_EX_STATICEDGE = 0x20000, WS_EX_APPWINDOW = 0x40000, WS_EX_LAYOUTRTL = 0x400000,
                WS_EX_NOACTIVATE = 0x8000000;

// --- Making and ending windows ---
struct CREATESTRUCTW {
    void* lpCreateParams;
    HINSTANCE hInstance;
    HMENU hMenu;
    HWND hwndParent;
    int cy, cx, y, x;
    LONG style;
    LPCWSTR lpszName, lpszClass;
    DWORD dwExStyle;
};
using CREATESTRUCT = CREATESTRUCTW;
constexpr int CW_USEDEFAULT = static_cast<int>(0x80000000);
// menu: for a child its id. Null when WM_NCCREATE answers false or WM_CREATE answers -1.
HWND CreateWindowExW(DWORD exStyle, LPCWSTR className, LPCWSTR title, DWORD style, int x, int y, int width, int height,
                     HWND parent, HMENU menu, HINSTANCE instance, void* parameter);
BOOL DestroyWindow(HWND window);
LRESULT DefWindowProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT CallWindowProcW(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam);

constexpr int GWL_STYLE = -16, GWL_EXSTYLE = -20, GWL_WNDPROC = -4, GWL_ID = -12, GWLP_WNDPROC = -4,
              GWLP_HINSTANCE = -6, GWLP_HWNDPARENT = -8, GWLP_ID = -12, GWLP_USERDATA = -21, DWLP_MSGRESULT = 0,
              DWLP_DLGPROC = 8, DWLP_USER = 16;
// The bytes that the class asked for lie at 0 and up.
LONG GetWindowLongW(HWND window, int index);
LONG SetWindowLongW(HWND window, int index, LONG value);
LONG_PTR GetWindowLongPtrW(HWND window, int index);
LONG_PTR SetWindowLongPtrW(HWND window, int index, LONG_PTR value);
BOOL SetPropW(HWND window, LPCWSTR name, HANDLE value);
HANDLE GetPropW(HWND window, LPCWSTR name);
HANDLE RemovePropW(HWND window, LPCWSTR name);

// --- The tree ---
BOOL IsWindow(HWND window);
BOOL IsWindowVisible(HWND window);  // and all above it
BOOL IsWindowEnabled(HWND window);
BOOL IsChild(HWND parent, HWND window);
BOOL IsIconic(HWND window);
BOOL IsZoomed(HWND window);
BOOL EnableWindow(HWND window, BOOL enable);  // answers whether it was disabled
HWND GetParent(HWND window);                  // of a top-level window its owner
HWND SetParent(HWND window, HWND parent);
constexpr UINT GA_PARENT = 1, GA_ROOT = 2, GA_ROOTOWNER = 3;
HWND GetAncestor(HWND window, UINT which);
constexpr UINT GW_HWNDFIRST = 0, GW_HWNDLAST = 1, GW_HWNDNEXT = 2, GW_HWNDPREV = 3, GW_OWNER = 4, GW_CHILD = 5;
HWND GetWindow(HWND window, UINT which);
HWND GetTopWindow(HWND parent);
HWND GetDlgItem(HWND parent, int id);
int GetDlgCtrlID(HWND window);
HWND GetDesktopWindow();
HWND FindWindowW(LPCWSTR className, LPCWSTR title);
HWND FindWindowExW(HWND parent, HWND after, LPCWSTR className, LPCWSTR title);
BOOL EnumChildWindows(HWND parent, WNDENUMPROC callback, LPARAM argument);
BOOL EnumThreadWindows(DWORD threadId, WNDENUMPROC callback, LPARAM argument);
HWND WindowFromPoint(POINT desktop);
HWND ChildWindowFromPoint(HWND parent, POINT client);
DWORD GetWindowThreadProcessId(HWND window, DWORD* processId);
BOOL SetWindowTextW(HWND window, LPCWSTR text);
int GetWindowTextW(HWND window, LPWSTR text, int size);
int GetWindowTextLengthW(HWND window);

// --- Place and size ---
struct WINDOWPOS {
    HWND hwnd, hwndInsertAfter;
    int x, y, cx, cy;
    UINT flags;
};
struct NCCALCSIZE_PARAMS {
    RECT rgrc[3];  // in: the window; out: its client area
    WINDOWPOS* lppos;
};
struct MINMAXINFO {
    POINT ptReserved, ptMaxSize, ptMaxPosition, ptMinTrackSize, ptMaxTrackSize;
};
constexpr UINT SWP_NOSIZE = 1, SWP_NOMOVE = 2, SWP_NOZORDER = 4, SWP_NOREDRAW = 8, SWP_NOACTIVATE = 0x10,
               SWP_FRAMECHANGED = 0x20, SWP_SHOWWINDOW = 0x40, SWP_HIDEWINDOW = 0x80, SWP_NOCOPYBITS = 0x100,
               SWP_NOOWNERZORDER = 0x200, SWP_NOSENDCHANGING = 0x400;
inline const HWND HWND_TOP = nullptr, HWND_BOTTOM = reinterpret_cast<HWND>(1),
                  HWND_TOPMOST = reinterpret_cast<HWND>(-1), HWND_NOTOPMOST = reinterpret_cast<HWND>(-2);
BOOL SetWindowPos(HWND window, HWND after, int x, int y, int width, int height, UINT flags);
BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint);
// Moves of several windows; they are carried out one after the other at the end.
HANDLE BeginDeferWindowPos(int count);
HANDLE DeferWindowPos(HANDLE moves, HWND window, HWND after, int x, int y, int width, int height, UINT flags);
BOOL EndDeferWindowPos(HANDLE moves);
constexpr int SW_HIDE = 0, SW_SHOWNORMAL = 1, SW_NORMAL = 1, SW_SHOWMINIMIZED = 2, SW_SHOWMAXIMIZED = 3,
              SW_MAXIMIZE = 3, SW_SHOWNOACTIVATE = 4, SW_SHOW = 5, SW_MINIMIZE = 6, SW_SHOWMINNOACTIVE = 7,
              SW_SHOWNA = 8, SW_RESTORE = 9;
BOOL ShowWindow(HWND window, int command);  // answers whether it was visible
BOOL BringWindowToTop(HWND window);
constexpr UINT SIZE_RESTORED = 0, SIZE_MINIMIZED = 1, SIZE_MAXIMIZED = 2;
struct WINDOWPLACEMENT {
    UINT length, flags, showCmd;
    POINT ptMinPosition, ptMaxPosition;
    RECT rcNormalPosition;
};
constexpr UINT WPF_RESTORETOMAXIMIZED = 2;
BOOL GetWindowPlacement(HWND window, WINDOWPLACEMENT* placement);
BOOL SetWindowPlacement(HWND window, const WINDOWPLACEMENT* placement);
BOOL GetClientRect(HWND window, RECT* rect);
BOOL GetWindowRect(HWND window, RECT* rect);
BOOL AdjustWindowRectEx(RECT* rect, DWORD style, BOOL menu, DWORD exStyle);
int MapWindowPoints(HWND from, HWND to, POINT* points, UINT count);
BOOL ClientToScreen(HWND window, POINT* point);
BOOL ScreenToClient(HWND window, POINT* point);

// --- Focus, activation, capture ---
constexpr int WA_INACTIVE = 0, WA_ACTIVE = 1, WA_CLICKACTIVE = 2;
constexpr LRESULT MA_ACTIVATE = 1, MA_ACTIVATEANDEAT = 2, MA_NOACTIVATE = 3, MA_NOACTIVATEANDEAT = 4;
HWND SetFocus(HWND window);
HWND GetFocus();
HWND GetActiveWindow();
HWND SetActiveWindow(HWND window);
HWND GetForegroundWindow();
BOOL SetForegroundWindow(HWND window);
HWND SetCapture(HWND window);
HWND GetCapture();
BOOL ReleaseCapture();

// --- Mouse, keys, cursor ---
constexpr int HTERROR = -2, HTTRANSPARENT = -1, HTNOWHERE = 0, HTCLIENT = 1, HTCAPTION = 2, HTSYSMENU = 3, HTMENU = 5,
              HTHSCROLL = 6, HTVSCROLL = 7, HTMINBUTTON = 8, HTMAXBUTTON = 9, HTLEFT = 10, HTRIGHT = 11, HTTOP = 12,
              HTTOPLEFT = 13, HTTOPRIGHT = 14, HTBOTTOM = 15, HTBOTTOMLEFT = 16, HTBOTTOMRIGHT = 17, HTBORDER = 18,
              HTCLOSE = 20;
constexpr WPARAM MK_LBUTTON = 1, MK_RBUTTON = 2, MK_SHIFT = 4, MK_CONTROL = 8, MK_MBUTTON = 0x10;
constexpr int WHEEL_DELTA = 120;
inline int GET_WHEEL_DELTA_WPARAM(WPARAM wParam) { return static_cast<SHORT>(HIWORD(wParam)); }
constexpr int VK_LBUTTON = 1, VK_RBUTTON = 2, VK_MBUTTON = 4, VK_BACK = 8, VK_TAB = 9, VK_RETURN = 0xD, VK_SHIFT = 0x10,
              VK_CONTROL = 0x11, VK_MENU = 0x12, VK_PAUSE = 0x13, VK_CAPITAL = 0x14, VK_ESCAPE = 0x1B, VK_SPACE = 0x20,
              VK_PRIOR = 0x21, VK_NEXT = 0x22, VK_END = 0x23, VK_HOME = 0x24, VK_LEFT = 0x25, VK_UP = 0x26,
              VK_RIGHT = 0x27, VK_DOWN = 0x28, VK_INSERT = 0x2D, VK_DELETE = 0x2E, VK_APPS = 0x5D, VK_NUMPAD0 = 0x60,
              VK_MULTIPLY = 0x6A, VK_ADD = 0x6B, VK_SUBTRACT = 0x6D, VK_DECIMAL = 0x6E, VK_DIVIDE = 0x6F, VK_F1 = 0x70,
              VK_F2 = 0x71, VK_F4 = 0x73, VK_F5 = 0x74, VK_F6 = 0x75, VK_F10 = 0x79, VK_F12 = 0x7B, VK_NUMLOCK = 0x90;
// At the message that is being handled: negative when down, bit 0 for a lock that is on.
SHORT GetKeyState(int key);
SHORT GetAsyncKeyState(int key);  // now
BOOL GetKeyboardState(BYTE* keys);
// What the layout gives for a key that was just pressed or released. Answers the count of characters, 0 or 1.
int ToAscii(UINT key, UINT scanCode, const BYTE* keys, WORD* character, UINT flags);
struct TRACKMOUSEEVENT {
    DWORD cbSize, dwFlags;
    HWND hwndTrack;
    DWORD dwHoverTime;
};
constexpr DWORD TME_HOVER = 1, TME_LEAVE = 2, TME_CANCEL = 0x80000000;
BOOL TrackMouseEvent(TRACKMOUSEEVENT* event);  // one WM_MOUSELEAVE for each call
BOOL GetCursorPos(POINT* desktop);
BOOL SetCursorPos(int x, int y);
HCURSOR SetCursor(HCURSOR cursor);
HCURSOR GetCursor();
UINT GetDoubleClickTime();
BOOL DragDetect(HWND window, POINT desktop);  // true when the pointer moves away before the button is let go
BOOL MessageBeep(UINT type);

// --- Timers ---
// At most one WM_TIMER waits for each id; a running id starts anew.
UINT_PTR SetTimer(HWND window, UINT_PTR id, UINT milliseconds, TIMERPROC procedure);
BOOL KillTimer(HWND window, UINT_PTR id);

// --- Painting ---
struct PAINTSTRUCT {
    HDC hdc;
    BOOL fErase;  // the background is still to be painted
    RECT rcPaint;
};
HDC BeginPaint(HWND window, PAINTSTRUCT* paint);
BOOL EndPaint(HWND window, const PAINTSTRUCT* paint);
HDC GetDC(HWND window);  // null: the whole desktop, to measure with or to take a picture of
HDC GetWindowDC(HWND window);
constexpr DWORD DCX_WINDOW = 1, DCX_CACHE = 2, DCX_CLIPCHILDREN = 8, DCX_CLIPSIBLINGS = 0x10;
HDC GetDCEx(HWND window, HRGN clip, DWORD flags);
int ReleaseDC(HWND window, HDC dc);
HWND WindowFromDC(HDC dc);
BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase);
BOOL InvalidateRgn(HWND window, HRGN region, BOOL erase);
BOOL ValidateRect(HWND window, const RECT* rect);
BOOL GetUpdateRect(HWND window, RECT* rect, BOOL erase);
BOOL UpdateWindow(HWND window);
constexpr UINT RDW_INVALIDATE = 1, RDW_INTERNALPAINT = 2, RDW_ERASE = 4, RDW_VALIDATE = 8, RDW_NOERASE = 0x20,
               RDW_NOCHILDREN = 0x40, RDW_ALLCHILDREN = 0x80, RDW_UPDATENOW = 0x100, RDW_ERASENOW = 0x200,
               RDW_FRAME = 0x400, RDW_NOFRAME = 0x800;
BOOL RedrawWindow(HWND window, const RECT* rect, HRGN region, UINT flags);
BOOL LockWindowUpdate(HWND window);
// Marks that are shown inverted over everything in the window, as a splitter's ghost; the same call again takes the
// mark away. rect is in the window's client area.
void InvertWindowRect(HWND window, const RECT& rect);

// --- Scroll bars of windows ---
constexpr int SB_HORZ = 0, SB_VERT = 1, SB_CTL = 2, SB_BOTH = 3;
constexpr UINT SB_LINEUP = 0, SB_LINELEFT = 0, SB_LINEDOWN = 1, SB_LINERIGHT = 1, SB_PAGEUP = 2, SB_PAGELEFT = 2,
               SB_PAGEDOWN = 3, SB_PAGERIGHT = 3, SB_THUMBPOSITION = 4, SB_THUMBTRACK = 5, SB_TOP = 6, SB_LEFT = 6,
               SB_BOTTOM = 7, SB_RIGHT = 7, SB_ENDSCROLL = 8;
struct SCROLLINFO {
    UINT cbSize, fMask;
    int nMin, nMax;
    UINT nPage;
    int nPos, nTrackPos;
};
constexpr UINT SIF_RANGE = 1, SIF_PAGE = 2, SIF_POS = 4, SIF_DISABLENOSCROLL = 8, SIF_TRACKPOS = 0x10, SIF_ALL = 0x17;
constexpr UINT SBM_SETSCROLLINFO = 0xE9, SBM_GETSCROLLINFO = 0xEA;  // how SB_CTL reaches a scroll bar control
// The bar goes away when there is nothing to scroll. Answers the position.
int SetScrollInfo(HWND window, int bar, const SCROLLINFO* info, BOOL redraw);
BOOL GetScrollInfo(HWND window, int bar, SCROLLINFO* info);
int SetScrollPos(HWND window, int bar, int position, BOOL redraw);
int GetScrollPos(HWND window, int bar);
BOOL SetScrollRange(HWND window, int bar, int least, int most, BOOL redraw);
BOOL ShowScrollBar(HWND window, int bar, BOOL show);

// --- System commands ---
constexpr UINT SC_SIZE = 0xF000, SC_MOVE = 0xF010, SC_MINIMIZE = 0xF020, SC_MAXIMIZE = 0xF030, SC_NEXTWINDOW = 0xF040,
               SC_PREVWINDOW = 0xF050, SC_CLOSE = 0xF060, SC_KEYMENU = 0xF100, SC_RESTORE = 0xF120;
constexpr WPARAM ICON_SMALL = 0, ICON_BIG = 1;
constexpr WORD UIS_SET = 1, UIS_CLEAR = 2, UIS_INITIALIZE = 3, UISF_HIDEFOCUS = 1, UISF_HIDEACCEL = 2;

// --- Records that controls and their parents exchange ---
struct NMHDR {
    HWND hwndFrom;
    UINT_PTR idFrom;
    int code;
};
constexpr int NM_FIRST = 0, NM_OUTOFMEMORY = -1, NM_CLICK = -2, NM_DBLCLK = -3, NM_RETURN = -4, NM_RCLICK = -5,
              NM_RDBLCLK = -6, NM_SETFOCUS = -7, NM_KILLFOCUS = -8, NM_CUSTOMDRAW = -12, NM_HOVER = -13,
              NM_RELEASEDCAPTURE = -16;
struct DRAWITEMSTRUCT {
    UINT CtlType, CtlID, itemID, itemAction, itemState;
    HWND hwndItem;
    HDC hDC;
    RECT rcItem;
    ULONG_PTR itemData;
};
struct MEASUREITEMSTRUCT {
    UINT CtlType, CtlID, itemID, itemWidth, itemHeight;
    ULONG_PTR itemData;
};
constexpr UINT ODT_MENU = 1, ODT_LISTBOX = 2, ODT_COMBOBOX = 3, ODT_BUTTON = 4, ODT_STATIC = 5, ODA_DRAWENTIRE = 1,
               ODA_SELECT = 2, ODA_FOCUS = 4, ODS_SELECTED = 1, ODS_GRAYED = 2, ODS_DISABLED = 4, ODS_CHECKED = 8,
               ODS_FOCUS = 0x10, ODS_DEFAULT = 0x20, ODS_HOTLIGHT = 0x40, ODS_NOACCEL = 0x100;
// What a control paints of itself when it asks its parent (NM_CUSTOMDRAW).
struct NMCUSTOMDRAW {
    NMHDR hdr;
    DWORD dwDrawStage;
    HDC hdc;
    RECT rc;
    DWORD_PTR dwItemSpec;
    UINT uItemState;
    LPARAM lItemlParam;
};
constexpr DWORD CDDS_PREPAINT = 1, CDDS_POSTPAINT = 2, CDDS_PREERASE = 3, CDDS_POSTERASE = 4, CDDS_ITEM = 0x10000,
                CDDS_ITEMPREPAINT = 0x10001, CDDS_ITEMPOSTPAINT = 0x10002, CDDS_SUBITEM = 0x20000;
constexpr LRESULT CDRF_DODEFAULT = 0, CDRF_NEWFONT = 2, CDRF_SKIPDEFAULT = 4, CDRF_NOTIFYPOSTPAINT = 0x10,
                  CDRF_NOTIFYITEMDRAW = 0x20;
constexpr UINT CDIS_SELECTED = 1, CDIS_GRAYED = 2, CDIS_DISABLED = 4, CDIS_CHECKED = 8, CDIS_FOCUS = 0x10,
               CDIS_DEFAULT = 0x20, CDIS_HOT = 0x40;

// --- Hooks: of the calling thread ---
constexpr int WH_GETMESSAGE = 3, WH_CBT = 5, HCBT_CREATEWND = 3, HCBT_DESTROYWND = 4, HC_ACTION = 0;
// WH_GETMESSAGE sees each message that is taken from the queue, WH_CBT windows that come and go.
HHOOK SetWindowsHookExW(int kind, HOOKPROC procedure, HINSTANCE instance, DWORD threadId);
LRESULT CallNextHookEx(HHOOK hook, int code, WPARAM wParam, LPARAM lParam);
BOOL UnhookWindowsHookEx(HHOOK hook);

// --- Sizes and settings of the system: one table that tests can change ---
constexpr int SM_CXSCREEN = 0, SM_CYSCREEN = 1, SM_CXVSCROLL = 2, SM_CYHSCROLL = 3, SM_CYCAPTION = 4, SM_CXBORDER = 5,
              SM_CYBORDER = 6, SM_CXDLGFRAME = 7, SM_CYDLGFRAME = 8, SM_CXICON = 11, SM_CYICON = 12, SM_CXCURSOR = 13,
              SM_CYCURSOR = 14, SM_CYMENU = 15, SM_CYVSCROLL = 20, SM_CXHSCROLL = 21, SM_CXMIN = 28, SM_CYMIN = 29,
              SM_CXSIZE = 30, SM_CYSIZE = 31, SM_CXFRAME = 32, SM_CXSIZEFRAME = 32, SM_CYFRAME = 33,
              SM_CYSIZEFRAME = 33, SM_CXDOUBLECLK = 36, SM_CYDOUBLECLK = 37, SM_CXEDGE = 45, SM_CYEDGE = 46,
              SM_CXSMICON = 49, SM_CYSMICON = 50, SM_CYSMCAPTION = 51, SM_CXSMSIZE = 52, SM_CYSMSIZE = 53,
              SM_CXMENUSIZE = 54, SM_CYMENUSIZE = 55, SM_CXMAXIMIZED = 61, SM_CYMAXIMIZED = 62, SM_CXDRAG = 68,
              SM_CYDRAG = 69, SM_TABLETPC = 86;
int GetSystemMetrics(int index);
void SetSystemMetric(int index, int value);
constexpr UINT SPI_GETKEYBOARDSPEED = 10, SPI_GETKEYBOARDDELAY = 0x16, SPI_GETDRAGFULLWINDOWS = 0x26,
               SPI_GETNONCLIENTMETRICS = 0x29, SPI_GETWORKAREA = 0x30, SPI_GETWHEELSCROLLLINES = 0x68,
               SPI_GETMENUSHOWDELAY = 0x6A, SPI_GETKEYBOARDCUES = 0x100A, SPI_GETFLATMENU = 0x1022;
BOOL SystemParametersInfoW(UINT action, UINT parameter, void* value, UINT flags);
void SetSystemParameter(UINT action, int value);
