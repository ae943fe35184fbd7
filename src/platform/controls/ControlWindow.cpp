#include "platform/controls/ControlWindow.h"

#include "platform/controls/Edit.h"
#include "platform/controls/ListBox.h"
#include "platform/controls/ListView.h"
#include "platform/controls/TreeView.h"
#include "platform/gdi/Look.h"

namespace {

// Stands in the window's first extra bytes when the object is gone.
const LONG_PTR kGone = 1;

thread_local bool t_keyboardUsed = true;

// These bring a structure or a place for one; without it there is nothing to do.
bool LacksPointer(UINT message, LPARAM lParam) {
    switch (message) {
        case WM_WINDOWPOSCHANGING:
        case EM_GETRECT:
        case EM_GETLINE:
        case LB_GETITEMRECT:
        case SBM_SETSCROLLINFO:
        case SBM_GETSCROLLINFO:
        case TVM_GETITEMRECT:
        case TVM_HITTEST:
        case TVM_INSERTITEMW:
        case TVM_GETITEMW:
        case TVM_SETITEMW:
        case LVM_GETITEMRECT:
        case LVM_HITTEST:
        case LVM_SETITEMSTATE:
        case LVM_SORTITEMS:
        case LVM_GETITEMW:
        case LVM_SETITEMW:
        case LVM_INSERTITEMW:
        case LVM_GETSTRINGWIDTHW:
        case LVM_SETCOLUMNW:
        case LVM_INSERTCOLUMNW:
        case LVM_GETITEMTEXTW:
        case LVM_SETITEMTEXTW:
            return lParam == 0;
        default:
            return false;
    }
}

void NoteInput(UINT message) {
    if (message == WM_KEYDOWN) {
        t_keyboardUsed = true;
    } else if (message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN) {
        t_keyboardUsed = false;
    }
}

}  // namespace

void CControlWindow::RegisterClassOf(LPCWSTR name, UINT classStyle, FProcedure procedure) {
    WNDCLASSEXW data = {};
    data.cbSize = sizeof data;
    data.style = classStyle | CS_GLOBALCLASS;
    data.lpfnWndProc = procedure;
    data.cbWndExtra = sizeof(LONG_PTR);
    data.hCursor = LoadCursorW(nullptr, IDC_ARROW);
    data.lpszClassName = name;
    RegisterClassExW(&data);
}

CControlWindow* CControlWindow::Find(HWND window, bool* isNew) {
    const LONG_PTR value = GetWindowLongPtrW(window, 0);
    *isNew = value == 0;
    return value == kGone ? nullptr : reinterpret_cast<CControlWindow*>(value);
}

void CControlWindow::Attach(HWND window, CControlWindow* control) {
    control->m_window = window;
    control->m_font = static_cast<HFONT>(GetStockObject(DEFAULT_GUI_FONT));
    BOOL showsLetters = FALSE;
    SystemParametersInfoW(SPI_GETKEYBOARDCUES, 0, &showsLetters, 0);
    control->m_showsLetters = showsLetters != 0;
    SetWindowLongPtrW(window, 0, reinterpret_cast<LONG_PTR>(control));
}

LRESULT CControlWindow::Dispatch(CControlWindow* control, HWND window, UINT message, WPARAM wParam,
                                 LPARAM lParam) {
    if (LacksPointer(message, lParam)) {
        return 0;
    }
    NoteInput(message);
    ++control->m_depth;
    const LRESULT result = control->OnMessage(message, wParam, lParam);
    if (message == WM_NCDESTROY) {
        SetWindowLongPtrW(window, 0, kGone);
        control->m_window = nullptr;
    }
    if (--control->m_depth == 0 && !control->m_window) {
        delete control;
    }
    return result;
}

LRESULT CControlWindow::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_ERASEBKGND:
            return 1;  // painting covers everything
        case WM_PAINT:
            return OnPaint(reinterpret_cast<HDC>(wParam));
        case WM_PRINTCLIENT:
            Paint(reinterpret_cast<HDC>(wParam), GetClient());
            return 0;
        case WM_SETFONT:
            m_font = reinterpret_cast<HFONT>(wParam ? reinterpret_cast<HGDIOBJ>(wParam)
                                                    : GetStockObject(DEFAULT_GUI_FONT));
            OnFontChanged();
            if (LOWORD(lParam)) {
                Invalidate();
            }
            return 0;
        case WM_GETFONT:
            return reinterpret_cast<LRESULT>(m_font);
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            m_focused = message == WM_SETFOCUS;
            RedrawWindow(m_window, nullptr, nullptr, RDW_INVALIDATE | RDW_NOERASE | RDW_FRAME);
            return 0;
        case WM_NCPAINT: {
            const LRESULT result = DefWindowProcW(m_window, message, wParam, lParam);
            PaintBorder();
            return result;
        }
        case WM_ENABLE:
            m_hot = m_hot && wParam;
            Invalidate();
            return 0;
        case WM_MOUSEMOVE:
            if (!m_hot) {
                m_hot = true;
                TRACKMOUSEEVENT track = {sizeof track, TME_LEAVE, m_window, 0};
                TrackMouseEvent(&track);
                OnHotChanged();
            }
            return 0;
        case WM_MOUSELEAVE:
            m_hot = false;
            OnHotChanged();
            return 0;
        case WM_KEYDOWN:
            return OnKey(static_cast<UINT>(wParam)) || !m_window
                       ? 0
                       : DefWindowProcW(m_window, message, wParam, lParam);
        case WM_CHAR:
            OnCharacter(static_cast<wchar_t>(wParam));
            return 0;
        case WM_UPDATEUISTATE:
            m_showsLetters = true;
            Invalidate();
            return 0;
        default:
            return DefWindowProcW(m_window, message, wParam, lParam);
    }
}

// Fields and lists have round corners like buttons, and show the focus at their border.
void CControlWindow::PaintBorder() const {
    const bool hasEdge = (GetWindowLongW(m_window, GWL_EXSTYLE) & static_cast<LONG>(WS_EX_CLIENTEDGE)) != 0;
    if (!HasStyle(WS_CHILD) || !(hasEdge || HasStyle(WS_BORDER))) {
        return;
    }
    RECT all;
    GetWindowRect(m_window, &all);
    OffsetRect(&all, -all.left, -all.top);
    const HDC dc = GetWindowDC(m_window);
    const int saved = SaveDC(dc);
    ExcludeClipRect(dc, 1, 1, all.right - 1, all.bottom - 1);
    FillRect(dc, &all, AskColours(dc, WM_CTLCOLORSTATIC));
    RestoreDC(dc, saved);
    constexpr int kRadius = 2;  // a rounder corner would run through the client area
    look::RoundBox(dc, all, CLR_NONE, m_focused ? look::kAccent : look::kBorder, kRadius);
    ReleaseDC(m_window, dc);
}

LRESULT CControlWindow::OnPaint(HDC given) {
    if (given) {
        Paint(given, GetClient());
        return 0;
    }
    PAINTSTRUCT paint;
    if (const HDC dc = BeginPaint(m_window, &paint)) {
        Paint(dc, GetClient());
        EndPaint(m_window, &paint);
    }
    return 0;
}

RECT CControlWindow::GetClient() const {
    RECT client = {};
    GetClientRect(m_window, &client);
    return client;
}

int CControlWindow::GetTextWidth(const std::wstring& text) const {
    const HDC dc = GetDC(m_window);
    SIZE size = {0, 0};
    {
        CSelectedObject font(dc, m_font);
        GetTextExtentPoint32W(dc, text.c_str(), static_cast<int>(text.size()), &size);
    }
    ReleaseDC(m_window, dc);
    return size.cx;
}

POINT CControlWindow::GetPointer() const {
    POINT point = {0, 0};
    GetCursorPos(&point);
    ScreenToClient(m_window, &point);
    return point;
}

bool CControlWindow::ShowsFocusMark() const {
    return m_focused && t_keyboardUsed;
}

void CControlWindow::TellCommand(UINT code) const {
    SendMessageW(GetParent(m_window), WM_COMMAND, MAKEWPARAM(static_cast<unsigned>(GetId()), code),
                 reinterpret_cast<LPARAM>(m_window));
}

LRESULT CControlWindow::TellNotify(int code, NMHDR* header) const {
    header->hwndFrom = m_window;
    header->idFrom = static_cast<UINT_PTR>(GetId());
    header->code = code;
    return SendMessageW(GetParent(m_window), WM_NOTIFY, header->idFrom, reinterpret_cast<LPARAM>(header));
}

LRESULT CControlWindow::TellNotify(int code) const {
    NMHDR header;
    return TellNotify(code, &header);
}

HBRUSH CControlWindow::AskColours(HDC dc, UINT message) const {
    return reinterpret_cast<HBRUSH>(SendMessageW(GetParent(m_window), message, reinterpret_cast<WPARAM>(dc),
                                                 reinterpret_cast<LPARAM>(m_window)));
}

std::wstring GetTextOf(HWND window) {
    std::wstring text(static_cast<size_t>(GetWindowTextLengthW(window)) + 1, L'\0');
    text.resize(static_cast<size_t>(GetWindowTextW(window, text.data(), static_cast<int>(text.size()))));
    return text;
}
