/*
 * Builds dialog windows from loaded templates, answers the messages that their own procedures
 * leave alone, and runs modal dialogs in a loop of their own. Both ways of opening a dialog meet
 * in CreateDialogWindow, which fills the window before its procedure hears WM_INITDIALOG. Every
 * message arrives at DefDlgProcW, which asks that procedure first and falls back on OnDefault. A
 * shared state tied to the window carries the default button, and takes the result from EndDialog
 * to the waiting RunDialogOf. RegisterDialog has to run before the first dialog is made.
 */
#include <algorithm>
#include <memory>

#include "platform/controls/Button.h"
#include "platform/controls/Controls.h"
#include "platform/dialogs/DialogTemplate.h"
#include "platform/dialogs/DialogWindows.h"
#include "platform/display/Display.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"
#include "platform/user/User.h"

namespace {

// Behind the words that belong to the dialog's procedure.
constexpr int kStateOffset = 24, kExtraBytes = 32;

// Outlives the window when a loop holds a share, so the end and the result can still be read after
// the window is destroyed.
struct SDialogState {
    int defaultId = 0;
    bool modal = false, ended = false;
    bool ready = false;  // the procedure has had its say about the focus
    INT_PTR result = 0;
};

// The window holds one share; a loop that runs the dialog holds another.
using FStatePointer = std::shared_ptr<SDialogState>;

FStatePointer GetState(HWND dialog) {
    // The class is checked first because the extra bytes of another class hold something else, or
    // don't exist. The answer is a copy of the pointer and so keeps the state alive while the
    // caller uses it.
    const auto* held = IsDialogWindow(dialog)
                           ? reinterpret_cast<FStatePointer*>(GetWindowLongPtrW(dialog, kStateOffset))
                           : nullptr;
    return held ? *held : nullptr;
}

DWORD GetStyle(HWND window) {
    return static_cast<DWORD>(GetWindowLongW(window, GWL_STYLE));
}

// --- The procedure of all dialogs ---

HBRUSH GetDefaultColours(HDC dc, UINT message) {
    const bool isField = message == WM_CTLCOLOREDIT || message == WM_CTLCOLORLISTBOX;
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    SetBkColor(dc, GetSysColor(isField ? COLOR_WINDOW : COLOR_BTNFACE));
    return GetSysColorBrush(isField ? COLOR_WINDOW : COLOR_BTNFACE);
}

LRESULT OnDefault(HWND dialog, const FStatePointer& state, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_ERASEBKGND: {
            const auto dc = reinterpret_cast<HDC>(wParam);
            RECT client;
            GetClientRect(dialog, &client);
            // The brush is asked for by message, so the dialog's procedure can supply its own;
            // otherwise the default colours below answer.
            FillRect(dc, &client,
                     reinterpret_cast<HBRUSH>(
                         SendMessageW(dialog, WM_CTLCOLORDLG, wParam, reinterpret_cast<LPARAM>(dialog))));
            return 1;
        }
        case WM_CTLCOLORDLG:
        case WM_CTLCOLORSTATIC:
        case WM_CTLCOLORBTN:
        case WM_CTLCOLOREDIT:
        case WM_CTLCOLORLISTBOX:
            return reinterpret_cast<LRESULT>(GetDefaultColours(reinterpret_cast<HDC>(wParam), message));
        case WM_CLOSE:
            // Closing counts as Cancel. The window is not destroyed here; the procedure has to act
            // on the command.
            SendMessageW(dialog, WM_COMMAND, MAKEWPARAM(IDCANCEL, BN_CLICKED),
                         reinterpret_cast<LPARAM>(GetDlgItem(dialog, IDCANCEL)));
            return 0;
        case WM_SETFOCUS:
            // When the dialog itself gets the focus, it passes it to its first tab stop. Before
            // WM_INITDIALOG has been answered it must not, or it would override the procedure's
            // choice.
            if (const HWND first = state->ready ? GetNextDlgTabItem(dialog, nullptr, FALSE) : nullptr) {
                SetFocus(first);
            }
            return 0;
        case DM_GETDEFID:
            // An answer of 0 lacks DC_HASDEFID, and the Enter key then falls back on IDOK.
            return state->defaultId
                       ? static_cast<LRESULT>(MAKELONG(static_cast<unsigned>(state->defaultId), DC_HASDEFID))
                       : 0;
        case DM_SETDEFID:
            state->defaultId = static_cast<int>(wParam);
            UpdateDefaultButton(dialog);
            return TRUE;
        case WM_NEXTDLGCTL:
            // A low word other than 0 in lParam makes wParam the control itself; with 0, wParam
            // gives the direction, and anything but 0 goes back.
            FocusDialogControl(LOWORD(static_cast<uintptr_t>(lParam))
                                   ? reinterpret_cast<HWND>(wParam)
                                   : GetNextDlgTabItem(dialog, GetFocus(), wParam != 0));
            return 0;
        case WM_GETFONT:
            return reinterpret_cast<LRESULT>(GetStockObject(DEFAULT_GUI_FONT));
        default:
            return DefWindowProcW(dialog, message, wParam, lParam);
    }
}

// These answer with the procedure's own result; all others with what it put at DWLP_MSGRESULT.
bool AnswersDirectly(UINT message) {
    switch (message) {
        case WM_CTLCOLORDLG:
        case WM_CTLCOLORSTATIC:
        case WM_CTLCOLORBTN:
        case WM_CTLCOLOREDIT:
        case WM_CTLCOLORLISTBOX:
        case WM_CTLCOLORSCROLLBAR:
        case WM_INITDIALOG:
            return true;
        default:
            return false;
    }
}

// --- Creation ---

RECT GetWindowPlace(const SDialogTemplate& data, DWORD style, HWND parent) {
    const SIZE base = GetDialogBase();
    // Template units are a quarter of the base width and an eighth of the base height. With a base
    // of 7 by 14, a size of 200 by 100 units becomes 350 by 175 pixels. That is the client area;
    // the frame is added next.
    RECT place = {0, 0, MulDiv(data.size.cx, base.cx, 4), MulDiv(data.size.cy, base.cy, 8)};
    AdjustWindowRectEx(&place, style, FALSE, data.extendedStyle);
    const int width = place.right - place.left, height = place.bottom - place.top;
    int x = MulDiv(data.place.x, base.cx, 4), y = MulDiv(data.place.y, base.cy, 8);
    if (!(style & WS_CHILD)) {  // in the middle of the owner, or of the screen
        const RECT work = GetDesktopWorkArea();
        RECT around = work;
        if (parent && IsWindowVisible(parent)) {
            GetWindowRect(parent, &around);
        }
        // The upper bound is never let below the lower one, as std::clamp requires, so a dialog
        // wider than the work area starts at its left edge. For a work area from 0 to 1920, an
        // owner from 1600 to 2000 and a width of 500, the centred 1550 is pulled back to 1420.
        x = std::clamp<int>((around.left + around.right - width) / 2, work.left,
                            std::max<int>(work.left, work.right - width));
        y = std::clamp<int>((around.top + around.bottom - height) / 2, work.top,
                            std::max<int>(work.top, work.bottom - height));
    }
    return {x, y, x + width, y + height};
}

void CreateControls(const SDialogTemplate& data, HWND dialog, HINSTANCE module) {
    const SIZE base = GetDialogBase();
    const auto font = reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT));
    for (const SDialogItem& item : data.items) {
        // In an item's place, right and bottom hold the width and height, so they are scaled and
        // passed on as sizes.
        const HWND control = CreateWindowExW(
            item.extendedStyle, item.className.c_str(), item.text.c_str(), item.style | WS_CHILD,
            MulDiv(item.place.left, base.cx, 4), MulDiv(item.place.top, base.cy, 8),
            MulDiv(item.place.right, base.cx, 4), MulDiv(item.place.bottom, base.cy, 8), dialog,
            reinterpret_cast<HMENU>(static_cast<uintptr_t>(static_cast<unsigned>(item.id))), module, nullptr);
        SendMessageW(control, WM_SETFONT, font, 0);
    }
}

int FindDefaultButton(HWND dialog) {
    for (HWND child = GetWindow(dialog, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (SendMessageW(child, WM_GETDLGCODE, 0, 0) & DLGC_DEFPUSHBUTTON) {
            return GetDlgCtrlID(child);
        }
    }
    // 0 stands for no default button, as in SDialogState.
    return 0;
}

HWND CreateDialogWindow(const SDialogTemplate& data, HINSTANCE module, HWND parent, DLGPROC procedure,
                        LPARAM parameter, bool modal) {
    // WS_POPUP outweighs WS_CHILD when a template has both.
    const bool isChild = (data.style & (WS_CHILD | WS_POPUP)) == WS_CHILD;
    const HWND owner = isChild ? parent : GetDialogOwner(parent);
    // Created hidden, whatever the template says, so that nobody sees the window while its
    // controls are being added. It is shown after WM_INITDIALOG.
    const DWORD style = (data.style & ~WS_VISIBLE) | (isChild ? 0 : WS_POPUP) | WS_CLIPSIBLINGS;
    const RECT place = GetWindowPlace(data, style, owner);
    const HWND dialog = CreateWindowExW(
        data.extendedStyle | WS_EX_CONTROLPARENT, WC_DIALOGW, data.title.c_str(), style, place.left,
        place.top, place.right - place.left, place.bottom - place.top, owner, nullptr, module, nullptr);
    // DefDlgProcW makes the state at the first message during creation, so a missing state means
    // there is no window to go on with.
    const FStatePointer state = GetState(dialog);
    if (!state) {
        return nullptr;
    }
    state->modal = modal;
    CreateControls(data, dialog, module);
    state->defaultId = FindDefaultButton(dialog);
    // Set only now, so the procedure hears nothing of the creation of the window and its controls,
    // and finds all of them in place at WM_INITDIALOG.
    SetWindowLongPtrW(dialog, DWLP_DLGPROC, reinterpret_cast<LONG_PTR>(procedure));
    const HWND first = GetNextDlgTabItem(dialog, nullptr, FALSE);
    // An answer other than 0 asks for the focus to go to the first tab stop; 0 means the procedure
    // has placed it itself.
    const bool keepsFocus =
        SendMessageW(dialog, WM_INITDIALOG, reinterpret_cast<WPARAM>(first), parameter) != 0;
    // The procedure may have destroyed the window. The share held in this function keeps the state
    // valid even so.
    if (!IsWindow(dialog)) {
        return nullptr;
    }
    state->ready = true;
    // A modal dialog is shown even without WS_VISIBLE, since its owner is blocked. One that called
    // EndDialog during WM_INITDIALOG is not shown here at all.
    if (((data.style & WS_VISIBLE) || modal) && !state->ended) {
        ShowWindow(dialog, SW_SHOW);
        if (!isChild && keepsFocus && IsWindow(first)) {
            FocusDialogControl(first);
        }
    }
    if (IsWindow(dialog)) {
        UpdateDefaultButton(dialog);
    }
    return dialog;
}

// Runs until the dialog ends, or goes with its owner. WM_QUIT waits for the loop outside.
void RunDialogLoop(HWND dialog, const SDialogState& state) {
    bool quits = false;
    int exitCode = 0;
    MSG message;
    // Both tests are needed: EndDialog sets the flag and leaves the window, while destroying the
    // window leaves the flag. The caller must hold a share of the state, because the window's own
    // share goes with the window.
    while (IsWindow(dialog) && !state.ended) {
        if (!GetMessageW(&message, nullptr, 0, 0)) {
            quits = true;
            exitCode = static_cast<int>(message.wParam);
        } else if (!IsDialogMessageW(dialog, &message)) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
    if (quits) {
        // This loop has taken WM_QUIT out of the queue, so the outer loop would miss it. Posting
        // it again inside the loop would only bring it straight back here.
        PostQuitMessage(exitCode);
    }
}

}  // namespace

bool IsDialogWindow(HWND window) {
    wchar_t name[16] = L"";
    GetClassNameW(window, name, 16);
    return wcscmp(name, WC_DIALOGW) == 0;
}

HWND GetDialogOwner(HWND window) {
    // A child can't own a top-level window, so a button as parent leads to the window it sits in.
    // The desktop counts as no owner, which keeps RunDialogOf from disabling it.
    while (window && (GetStyle(window) & (WS_CHILD | WS_POPUP)) == WS_CHILD) {
        window = GetParent(window);
    }
    return window == GetDesktopWindow() ? nullptr : window;
}

SIZE ResizeDialog(HWND dialog, int clientWidth, int clientHeight) {
    RECT frame = {0, 0, clientWidth, clientHeight}, old;
    AdjustWindowRectEx(&frame, GetStyle(dialog), FALSE,
                       static_cast<DWORD>(GetWindowLongW(dialog, GWL_EXSTYLE)));
    GetWindowRect(dialog, &old);
    const int width = frame.right - frame.left, height = frame.bottom - frame.top;
    // Keeps the middle where it was: a window from 100 to 500 that becomes 300 wide goes to (600 -
    // 300) / 2 = 150 and ends at 450. The returned size includes the frame.
    SetWindowPos(dialog, nullptr, (old.left + old.right - width) / 2, (old.top + old.bottom - height) / 2,
                 width, height, SWP_NOZORDER | SWP_NOACTIVATE);
    return {width, height};
}

// A push button with the focus is the one that Enter presses.
void UpdateDefaultButton(HWND dialog) {
    const FStatePointer state = GetState(dialog);
    const HWND focus = GetFocus();
    if (!state) {
        return;
    }
    const auto isPush = [](HWND control) {
        return (SendMessageW(control, WM_GETDLGCODE, 0, 0) & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON)) !=
               0;
    };
    // Only a direct child of the dialog qualifies. With the focus anywhere else, the mark returns
    // to the button in defaultId, or to none.
    const bool focusIsPush = focus && GetParent(focus) == dialog && isPush(focus);
    const HWND wanted = focusIsPush        ? focus
                        : state->defaultId ? GetDlgItem(dialog, state->defaultId)
                                           : nullptr;
    for (HWND child = GetWindow(dialog, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (!isPush(child)) {
            continue;
        }
        const DWORD type = child == wanted ? BS_DEFPUSHBUTTON : BS_PUSHBUTTON, style = GetStyle(child);
        // Buttons that already have the right type are skipped, which spares them a redraw. For
        // the others only the type bits change and the rest of the low 16 style bits stay.
        if ((style & BS_TYPEMASK) != type) {
            SendMessageW(child, BM_SETSTYLE, (style & 0xFFFF & ~BS_TYPEMASK) | type, TRUE);
        }
    }
}

LRESULT DefDlgProcW(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    FStatePointer state = GetState(dialog);
    // The first message makes the state, and the window keeps its share on the heap. WM_NCDESTROY
    // is left out because a state made then would have no later message to free it.
    if (!state && message != WM_NCDESTROY) {
        state = std::make_shared<SDialogState>();
        SetWindowLongPtrW(dialog, kStateOffset, reinterpret_cast<LONG_PTR>(new FStatePointer(state)));
    }
    const auto procedure = reinterpret_cast<DLGPROC>(GetWindowLongPtrW(dialog, DWLP_DLGPROC));
    // Cleared before each call, so a procedure that reports a message as handled without setting a
    // result answers 0, not a leftover from an earlier message.
    SetWindowLongPtrW(dialog, DWLP_MSGRESULT, 0);
    const INT_PTR handled = procedure ? procedure(dialog, message, wParam, lParam) : 0;
    // The window's last message: its share is freed after the procedure has seen it, and the word
    // is cleared so that GetState finds nothing.
    if (message == WM_NCDESTROY) {
        delete reinterpret_cast<FStatePointer*>(GetWindowLongPtrW(dialog, kStateOffset));
        SetWindowLongPtrW(dialog, kStateOffset, 0);
        return DefWindowProcW(dialog, message, wParam, lParam);
    }
    // A destroyed window has no result word left to read. WM_INITDIALOG is passed back even when
    // 0, since that 0 tells CreateDialogWindow to leave the focus alone; a colour message answered
    // with 0 goes on to the default colours.
    if (!IsWindow(dialog) || (AnswersDirectly(message) && (handled || message == WM_INITDIALOG))) {
        return handled;
    }
    return handled ? GetWindowLongPtrW(dialog, DWLP_MSGRESULT)
                   : OnDefault(dialog, state, message, wParam, lParam);
}

SIZE GetDialogBase() {
    return {7, 14};
}

BOOL MapDialogRect(HWND dialog, RECT* rect) {
    const SIZE base = GetDialogBase();
    *rect = {MulDiv(rect->left, base.cx, 4), MulDiv(rect->top, base.cy, 8), MulDiv(rect->right, base.cx, 4),
             MulDiv(rect->bottom, base.cy, 8)};
    // The rectangle is converted in either case; the answer only tells whether the window is a
    // dialog. A left and top of 8 units become 14 pixels each.
    return IsDialogWindow(dialog);
}

HWND CreateDialogOf(const SDialogTemplate& data, HINSTANCE module, HWND parent, DLGPROC procedure,
                    LPARAM parameter) {
    return CreateDialogWindow(data, module, parent, procedure, parameter, false);
}

INT_PTR RunDialogOf(const SDialogTemplate& data, HINSTANCE module, HWND owner, DLGPROC procedure,
                    LPARAM parameter) {
    owner = GetDialogOwner(owner);
    // An owner that is already disabled, for instance by another dialog, is left as it is and is
    // not enabled at the end.
    const bool blocks = owner && IsWindowEnabled(owner);
    if (blocks) {
        EnableWindow(owner, FALSE);
    }
    const HWND dialog = CreateDialogWindow(data, module, owner, procedure, parameter, true);
    // Taken before the loop so that the result can be read after the window is gone. Without a
    // state the dialog could not be made, and the answer is -1.
    const FStatePointer state = GetState(dialog);
    if (state) {
        RunDialogLoop(dialog, *state);
    }
    if (blocks) {  // first, so that it is the owner that becomes active
        EnableWindow(owner, TRUE);
    }
    // EndDialog leaves the window standing, so it is destroyed here. It may already be gone, for
    // example together with its owner.
    if (IsWindow(dialog)) {
        DestroyWindow(dialog);
    }
    return state ? state->result : -1;
}

BOOL EndDialog(HWND dialog, INT_PTR result) {
    const FStatePointer state = GetState(dialog);
    if (!state) {
        return FALSE;
    }
    // Only notes the end, so the procedure that called it can finish its message with the window
    // still there. A second call before the loop looks replaces the result.
    state->ended = true;
    state->result = result;
    PostMessageW(dialog, WM_NULL, 0, 0);  // wakes the loop
    return TRUE;
}

// --- Templates from resources ---

HWND CreateDialogParamW(HINSTANCE module, LPCWSTR name, HWND parent, DLGPROC procedure, LPARAM parameter) {
    SDialogTemplate data;
    return LoadDialogTemplate(module, name, &data)
               ? CreateDialogOf(data, module, parent, procedure, parameter)
               : nullptr;
}

INT_PTR DialogBoxParamW(HINSTANCE module, LPCWSTR name, HWND owner, DLGPROC procedure, LPARAM parameter) {
    SDialogTemplate data;
    // The template has to last until the dialog is built; as a local it lasts until the dialog has
    // ended. A missing template gives -1, like a window that could not be made.
    return LoadDialogTemplate(module, name, &data) ? RunDialogOf(data, module, owner, procedure, parameter)
                                                   : -1;
}

void RegisterDialog() {
    WNDCLASSEXW data = {};
    data.cbSize = sizeof data;
    data.style = CS_DBLCLKS | CS_GLOBALCLASS;
    data.lpfnWndProc = DefDlgProcW;
    // Room for the dialog's own words and, at kStateOffset, the pointer to the state: 24 + 8 = 32.
    // The bytes start as zero, which GetState takes for no state yet.
    data.cbWndExtra = kExtraBytes;
    data.hCursor = LoadCursorW(nullptr, IDC_ARROW);
    data.lpszClassName = WC_DIALOGW;
    RegisterClassExW(&data);
}
