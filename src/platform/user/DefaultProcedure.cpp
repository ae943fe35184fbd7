// What windows do when nobody says otherwise.

#include <algorithm>

#include "platform/display/Display.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"
#include "platform/user/Menu.h"
#include "platform/user/WindowRecord.h"

namespace {

constexpr int kLeastWidth = 120, kLeastHeight = 28;  // of windows that a person can size

void SetText(CWindowRecord& window, LPCWSTR text) {
    {
        // Held just for the text and let go before the display is told or a redraw is asked for.
        // Null empties the text.
        const CProcessLock lock = LockProcess();
        window.text = text ? text : L"";
    }
    // The window manager draws the title of a top-level window, so the display is told of the
    // change; a child with a caption has to repaint its own frame.
    if (window.IsTopLevel())
        DisplayWindowChanged(window.handle);
    else if (window.Has(WS_CAPTION))
        RedrawWindow(window.handle, nullptr, nullptr, RDW_FRAME | RDW_INVALIDATE | RDW_NOCHILDREN);
}

LRESULT EraseBackground(const CWindowRecord& window, HDC dc) {
    const HBRUSH brush = window.windowClass->info.hbrBackground;
    if (!brush)
        return FALSE;
    RECT client;
    GetClientRect(window.handle, &client);
    FillRect(dc, &client, brush);
    return TRUE;
}

void PositionChanged(CWindowRecord& window, bool clientSized, const WINDOWPOS& position) {
    const HWND handle = window.handle;
    const RECT client = window.GetClient();
    // Positions are of the client area: a window at 100 whose client area begins 4 further in
    // reports 104.
    if (!(position.flags & SWP_NOMOVE))
        CallWindow(window, WM_MOVE, 0,
                   MAKELPARAM(static_cast<unsigned>(window.rect.left + client.left),
                              static_cast<unsigned>(window.rect.top + client.top)));
    // The handler of WM_MOVE may have destroyed the window.
    if (IsWindow(handle) && clientSized)
        CallWindow(window, WM_SIZE,
                   window.state == CWindowRecord::Maximised   ? SIZE_MAXIMIZED
                   : window.state == CWindowRecord::Minimised ? SIZE_MINIMIZED
                                                              : SIZE_RESTORED,
                   MAKELPARAM(static_cast<unsigned>(client.right - client.left),
                              static_cast<unsigned>(client.bottom - client.top)));
}

// Keeps a new size within what the window allows.
void LimitSize(CWindowRecord& window, WINDOWPOS* position) {
    // The limits hold for normal windows; a maximised or minimised one takes the size it is given.
    if ((position->flags & SWP_NOSIZE) || window.state != CWindowRecord::Normal)
        return;
    MINMAXINFO info{};
    const bool sizable = (window.style & WS_THICKFRAME) != 0;
    info.ptMinTrackSize = sizable ? POINT{kLeastWidth, kLeastHeight} : POINT{0, 0};
    info.ptMaxTrackSize = {0x7FFF, 0x7FFF};
    info.ptMaxSize = info.ptMaxTrackSize;
    CallWindow(window, WM_GETMINMAXINFO, 0, reinterpret_cast<LPARAM>(&info));
    // The minimum is applied last, so it wins when the two conflict: 250 with a maximum of 200 and
    // a minimum of 300 becomes 300.
    position->cx = std::max<int>(std::min<int>(position->cx, info.ptMaxTrackSize.x), info.ptMinTrackSize.x);
    position->cy = std::max<int>(std::min<int>(position->cy, info.ptMaxTrackSize.y), info.ptMinTrackSize.y);
}

LRESULT SetPointerShape(CWindowRecord& window, WPARAM wParam, LPARAM lParam) {
    // Signed, as hit codes can be negative.
    const auto hit = static_cast<SHORT>(LOWORD(static_cast<uintptr_t>(lParam)));
    // Those above are asked first; who sets a cursor says so.
    if (window.parent && SendMessageW(window.parent->handle, WM_SETCURSOR, wParam, lParam))
        return TRUE;
    // wParam names the window under the pointer. A parent that was asked on behalf of a child
    // stops here with FALSE, and the child goes on to choose its own shape.
    if (reinterpret_cast<HWND>(wParam) != window.handle)
        return FALSE;
    LPCWSTR shape = IDC_ARROW;
    switch (hit) {
        case HTCLIENT:
            // A class without a cursor leaves the shape alone and answers FALSE, so a program can
            // set its own.
            if (window.windowClass->info.hCursor)
                SetCursor(window.windowClass->info.hCursor);
            return window.windowClass->info.hCursor != nullptr;
        case HTLEFT:
        case HTRIGHT: shape = IDC_SIZEWE; break;
        case HTTOP:
        case HTBOTTOM: shape = IDC_SIZENS; break;
        case HTTOPLEFT:
        case HTBOTTOMRIGHT: shape = IDC_SIZENWSE; break;
        case HTTOPRIGHT:
        case HTBOTTOMLEFT: shape = IDC_SIZENESW; break;
        default: break;
    }
    SetCursor(LoadCursorW(nullptr, shape));
    return TRUE;
}

// For the wheel and the context menu this climbs step by step: a parent that leaves the message to
// its default procedure passes it on in turn, until a window handles it or the top is reached,
// which gives 0.
LRESULT PassToParent(const CWindowRecord& window, UINT message, WPARAM wParam, LPARAM lParam) {
    return window.parent ? SendMessageW(window.parent->handle, message, wParam, lParam) : 0;
}

// The brush has the same colour as the background set for text, so the letters stand on no visible
// patch. Edit fields and lists get the window colour, the other controls the face colour.
HBRUSH ColourControl(UINT message, HDC dc) {
    const bool field = message == WM_CTLCOLOREDIT || message == WM_CTLCOLORLISTBOX;
    SetBkColor(dc, GetSysColor(field ? COLOR_WINDOW : COLOR_3DFACE));
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    return GetSysColorBrush(field ? COLOR_WINDOW : COLOR_3DFACE);
}

}  // namespace

LRESULT DefWindowProcW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto record = FindWindowRecord(handle);
    if (!record)
        return 0;
    CWindowRecord& window = *record;
    switch (message) {
        case WM_NCCREATE: SetText(window, reinterpret_cast<CREATESTRUCTW*>(lParam)->lpszName); return TRUE;
        case WM_SETTEXT: SetText(window, reinterpret_cast<LPCWSTR>(lParam)); return TRUE;
        case WM_GETTEXTLENGTH: return static_cast<LRESULT>(window.text.size());
        case WM_GETTEXT: {
            if (!wParam)
                return 0;
            auto* const text = reinterpret_cast<LPWSTR>(lParam);
            // copy adds no zero itself. With wParam 4, "Notes" gives "Not" and 3 is returned.
            const size_t length = window.text.copy(text, wParam - 1);
            text[length] = 0;
            return static_cast<LRESULT>(length);
        }
        case WM_PAINT: {
            PAINTSTRUCT paint;
            // This empty pair marks the window as painted; without it WM_PAINT would come again
            // and again.
            BeginPaint(handle, &paint);
            EndPaint(handle, &paint);
            return 0;
        }
        case WM_ERASEBKGND: return EraseBackground(window, reinterpret_cast<HDC>(wParam));
        case WM_SETREDRAW: {
            const CProcessLock lock = LockProcess();
            window.redraw = wParam != 0;
            return 0;
        }
        case WM_CLOSE: DestroyWindow(handle); return 0;
        case WM_WINDOWPOSCHANGING: LimitSize(window, reinterpret_cast<WINDOWPOS*>(lParam)); return 0;
        case WM_WINDOWPOSCHANGED:
            // wParam tells here whether the client area changed its size, which decides about
            // WM_SIZE.
            PositionChanged(window, wParam != 0, *reinterpret_cast<const WINDOWPOS*>(lParam));
            return 0;
        case WM_MOUSEACTIVATE: {
            if (window.parent) {
                // An answer other than 0 from the parent stands; otherwise the window is
                // activated.
                const LRESULT answer = PassToParent(window, message, wParam, lParam);
                if (answer)
                    return answer;
            }
            return MA_ACTIVATE;
        }
        case WM_SETCURSOR: return SetPointerShape(window, wParam, lParam);
        case WM_MOUSEWHEEL: return PassToParent(window, message, wParam, lParam);
        case WM_RBUTTONUP: {
            POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
            // WM_CONTEXTMENU carries desktop points, while the button message came in client ones.
            ClientToScreen(handle, &point);
            SendMessageW(handle, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(handle),
                         MAKELPARAM(static_cast<unsigned>(point.x), static_cast<unsigned>(point.y)));
            return 0;
        }
        case WM_CANCELMODE:
            EndMenu();
            if (GetCapture() == window.handle)
                ReleaseCapture();
            return 0;
        case WM_CONTEXTMENU: return PassToParent(window, message, wParam, lParam);
        case WM_SYSKEYDOWN:
            // Bit 29 is set while Alt is down. The close is posted, so it runs after this key
            // message is done, and it goes to the top-level window even when a child has the
            // focus.
            if (wParam == VK_F4 && (lParam & (1 << 29)))
                PostMessageW(GetAncestor(handle, GA_ROOT), WM_SYSCOMMAND, SC_CLOSE, 0);
            return 0;
        case WM_SYSKEYUP:
            // Alt or F10 alone: nothing was pressed between down and up.
            if ((wParam == VK_MENU && GetThisQueue().altAlone) || wParam == VK_F10)
                SendMessageW(GetAncestor(handle, GA_ROOT), WM_SYSCOMMAND, SC_KEYMENU, 0);
            return 0;
        case WM_SYSCHAR:
            // Alt with a character goes to the top-level window, which can look for a menu with
            // that letter. Enter and Escape are left out; their characters, 13 and 27, equal the
            // key numbers.
            if (wParam != VK_RETURN && wParam != VK_ESCAPE)
                SendMessageW(GetAncestor(handle, GA_ROOT), WM_SYSCOMMAND, SC_KEYMENU, static_cast<LPARAM>(wParam));
            return 0;
        case WM_SETICON: {
            // The comparison gives the index: 1 for the big icon, 0 for any other type.
            HICON& icon = window.icons[wParam == ICON_BIG];
            const HICON old = std::exchange(icon, reinterpret_cast<HICON>(lParam));
            if (window.IsTopLevel())
                DisplayWindowChanged(handle);
            return reinterpret_cast<LRESULT>(old);
        }
        case WM_GETICON: return reinterpret_cast<LRESULT>(window.icons[wParam == ICON_BIG]);
        case WM_CTLCOLORMSGBOX:
        case WM_CTLCOLOREDIT:
        case WM_CTLCOLORLISTBOX:
        case WM_CTLCOLORBTN:
        case WM_CTLCOLORDLG:
        case WM_CTLCOLORSCROLLBAR:
        case WM_CTLCOLORSTATIC:
            return reinterpret_cast<LRESULT>(ColourControl(message, reinterpret_cast<HDC>(wParam)));
        case WM_CHANGEUISTATE:
            if (window.parent)
                return PassToParent(window, message, wParam, lParam);
            // The request has climbed to the top; from here WM_UPDATEUISTATE goes down to the
            // windows below.
            return SendMessageW(handle, WM_UPDATEUISTATE, wParam, 0);
        case WM_UPDATEUISTATE: {
            // Down through the tree: who shows underlines and focus marks paints itself anew.
            std::vector<HWND> children;
            // The children are collected before any is sent the message, since a handler could
            // destroy or reorder windows and break the walk from sibling to sibling.
            for (HWND child = GetWindow(handle, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
                children.push_back(child);
            for (const HWND child : children)
                SendMessageW(child, message, wParam, lParam);
            return 0;
        }
        case WM_NCCALCSIZE:
        case WM_NCHITTEST:
        case WM_NCPAINT:
        case WM_NCACTIVATE:
        case WM_NCLBUTTONDOWN:
        case WM_NCLBUTTONDBLCLK:
        case WM_NCMOUSEMOVE:
        case WM_SYSCOMMAND: return DefaultFrameMessage(window, message, wParam, lParam);
        // 0 means that nothing is hidden: underlines and focus marks are shown.
        case WM_QUERYUISTATE:
        default: return 0;
    }
}

// --- Sizes and settings ---

namespace {

std::map<int, int>& GetMetrics() {
    // The map is never deleted, so it can still be read while other statics are destroyed at exit.
    static auto* const metrics = new std::map<int, int>{
        {SM_CXVSCROLL, 12}, {SM_CYHSCROLL, 12}, {SM_CYVSCROLL, 12}, {SM_CXHSCROLL, 12},
        {SM_CYCAPTION, 26}, {SM_CXBORDER, 1}, {SM_CYBORDER, 1}, {SM_CXDLGFRAME, 1}, {SM_CYDLGFRAME, 1},
        {SM_CXICON, 32}, {SM_CYICON, 32}, {SM_CXCURSOR, 32}, {SM_CYCURSOR, 32}, {SM_CYMENU, 26}, {SM_CXMIN, 120},
        {SM_CYMIN, 28}, {SM_CXSIZE, 26}, {SM_CYSIZE, 26}, {SM_CXSIZEFRAME, 4}, {SM_CYSIZEFRAME, 4},
        {SM_CXDOUBLECLK, 4}, {SM_CYDOUBLECLK, 4}, {SM_CXEDGE, 1}, {SM_CYEDGE, 1}, {SM_CXSMICON, 16},
        {SM_CYSMICON, 16}, {SM_CYSMCAPTION, 22}, {SM_CXSMSIZE, 20}, {SM_CYSMSIZE, 20}, {SM_CXMENUSIZE, 22},
        {SM_CYMENUSIZE, 22}, {SM_CXDRAG, 4}, {SM_CYDRAG, 4}, {SM_TABLETPC, 0}};
    return *metrics;
}

// Just settings whose value is an int; SystemParametersInfoW writes them as such, and refuses what
// is missing here.
std::map<UINT, int>& GetParameters() {
    static auto* const parameters = new std::map<UINT, int>{
        {SPI_GETKEYBOARDSPEED, 31},  {SPI_GETKEYBOARDDELAY, 1}, {SPI_GETDRAGFULLWINDOWS, 1}, {SPI_GETWHEELSCROLLLINES, 3},
        {SPI_GETMENUSHOWDELAY, 200}, {SPI_GETKEYBOARDCUES, 0},  {SPI_GETFLATMENU, 1}};
    return *parameters;
}

}  // namespace

int GetSystemMetrics(int index) {
    // The screen and the work area are asked anew at each call, so they follow the display, and a
    // value stored for them by SetSystemMetric would not be seen.
    const RECT desktop = GetDesktopRect();
    if (index == SM_CXSCREEN)
        return desktop.right - desktop.left;
    if (index == SM_CYSCREEN)
        return desktop.bottom - desktop.top;
    const RECT work = GetDesktopWorkArea();
    if (index == SM_CXMAXIMIZED)
        return work.right - work.left;
    if (index == SM_CYMAXIMIZED)
        return work.bottom - work.top;
    const auto found = GetMetrics().find(index);
    return found == GetMetrics().end() ? 0 : found->second;
}

void SetSystemMetric(int index, int value) {
    GetMetrics()[index] = value;
}

BOOL SystemParametersInfoW(UINT action, UINT, void* value, UINT) {
    // The work area fills a RECT, the other actions an int, so value must point to the right type.
    if (action == SPI_GETWORKAREA) {
        *static_cast<RECT*>(value) = GetDesktopWorkArea();
        return TRUE;
    }
    const auto found = GetParameters().find(action);
    if (found == GetParameters().end())
        return FALSE;
    *static_cast<int*>(value) = found->second;
    return TRUE;
}

void SetSystemParameter(UINT action, int value) {
    GetParameters()[action] = value;
}
