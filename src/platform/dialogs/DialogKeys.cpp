// What the keyboard does in every dialog: Tab, arrows in groups, Enter, Escape and letters with "&".
#include <algorithm>
#include <cwctype>
#include <vector>

#include "platform/controls/Button.h"
#include "platform/controls/Edit.h"
#include "platform/dialogs/DialogWindows.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/user/User.h"

namespace {

LRESULT GetCode(HWND control, MSG* message = nullptr) {
    // With a message, the control can decide by the very key that was pressed; without one it
    // tells its general wishes.
    return SendMessageW(control, WM_GETDLGCODE, message ? message->wParam : 0,
                        reinterpret_cast<LPARAM>(message));
}

bool Has(HWND window, DWORD style) {
    return (static_cast<DWORD>(GetWindowLongW(window, GWL_STYLE)) & style) != 0;
}

bool TakesFocus(HWND control) {
    return Has(control, WS_VISIBLE) && !Has(control, WS_DISABLED) && !(GetCode(control) & DLGC_STATIC);
}

// Dialogs inside a dialog count with their own controls.
bool HoldsControls(HWND window) {
    return (GetWindowLongW(window, GWL_EXSTYLE) & static_cast<LONG>(WS_EX_CONTROLPARENT)) != 0 ||
           IsDialogWindow(window);
}

// Lists the controls in window order, which Tab and the letters follow. A container is replaced by
// its contents, and a hidden or disabled one is left out with all it holds. Plain controls are
// listed even when hidden or disabled, so callers must test them.
void CollectControls(HWND parent, std::vector<HWND>* controls) {
    for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (!HoldsControls(child)) {
            controls->push_back(child);
        } else if (Has(child, WS_VISIBLE) && !Has(child, WS_DISABLED)) {
            CollectControls(child, controls);
        }
    }
}

size_t FindIndex(const std::vector<HWND>& controls, HWND control) {
    // A combo box has the focus in a field of its own.
    while (control && std::find(controls.begin(), controls.end(), control) == controls.end()) {
        control = GetParent(control);
    }
    // Equals controls.size() when neither the control nor a parent of it is listed, and also for
    // null; callers compare with that.
    return static_cast<size_t>(std::find(controls.begin(), controls.end(), control) - controls.begin());
}

void ClickByKey(HWND dialog, HWND button) {
    if (button) {
        SendMessageW(button, BM_CLICK, 0, 0);
    } else {
        // Without a button the dialog still hears IDOK, with a null handle in lParam.
        SendMessageW(dialog, WM_COMMAND, MAKEWPARAM(IDOK, BN_CLICKED), 0);
    }
}

// --- Letters ---

wchar_t GetLetter(HWND control) {
    wchar_t text[256];
    const int length = GetWindowTextW(control, text, 256);
    for (int i = 0; i + 1 < length; ++i) {
        if (text[i] == L'&') {
            // A doubled "&" stands for the sign itself and is skipped as a pair: "Save && &Close"
            // gives 'c'. The loop stops one short of the end, so a lone "&" at the end names
            // nothing.
            if (text[i + 1] != L'&') {
                return static_cast<wchar_t>(std::towlower(static_cast<wint_t>(text[i + 1])));
            }
            ++i;
        }
    }
    return 0;
}

bool GoToLetter(HWND dialog, HWND focus, wchar_t letter) {
    letter = static_cast<wchar_t>(std::towlower(static_cast<wint_t>(letter)));
    std::vector<HWND> controls;
    CollectControls(dialog, &controls);
    // The search begins behind the focus and comes to the focused control last, so a letter shared
    // by several controls moves on from the current one.
    const size_t start = FindIndex(controls, focus) + 1;
    for (size_t i = 0; i < controls.size(); ++i) {
        const size_t index = (start + i) % controls.size();
        const HWND control = controls[index];
        const LRESULT code = GetCode(control);
        // The text of a field is what was typed into it, not a label, so an "&" there must not
        // count.
        if ((code & (DLGC_HASSETSEL | DLGC_WANTCHARS)) || !Has(control, WS_VISIBLE) ||
            GetLetter(control) != letter) {
            continue;
        }
        if (code & DLGC_STATIC) {  // names the control behind it
            for (size_t next = index + 1; next < controls.size(); ++next) {
                if (TakesFocus(controls[next])) {
                    FocusDialogControl(controls[next]);
                    return true;
                }
            }
        } else if (TakesFocus(control)) {
            FocusDialogControl(control);
            // Moving the focus runs other code, which may destroy the control before the click.
            if (IsWindow(control)) {
                SendMessageW(control, BM_CLICK, 0, 0);
            }
            return true;
        }
    }
    return false;
}

// --- Keys ---

void MoveInGroup(HWND dialog, HWND focus, bool back) {
    const HWND next = GetNextDlgGroupItem(dialog, focus, back);
    // GetNextDlgGroupItem hands back the same control when no other in the group takes the focus;
    // stopping here spares it a needless click.
    if (!next || next == focus) {
        return;
    }
    FocusDialogControl(next);
    // Arrows choose a radio button as they reach it; other controls only get the focus.
    if (IsWindow(next) && (GetCode(next) & DLGC_RADIOBUTTON)) {
        SendMessageW(next, BM_CLICK, 0, 0);
    }
}

// The button that Enter presses: the focused one, else the dialog's own choice.
void PressDefault(HWND dialog, HWND focus) {
    if (GetCode(focus) & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON)) {
        ClickByKey(dialog, focus);
        return;
    }
    // The low word carries the number and the high word DC_HASDEFID as proof that there is one.
    // Without that proof IDOK is tried.
    const LRESULT answer = SendMessageW(dialog, DM_GETDEFID, 0, 0);
    const HWND button = GetDlgItem(dialog, HIWORD(static_cast<uintptr_t>(answer)) == DC_HASDEFID
                                               ? LOWORD(static_cast<uintptr_t>(answer))
                                               : IDOK);
    // A disabled default button swallows Enter, whereas a missing one still lets ClickByKey send
    // IDOK.
    if (!button || !Has(button, WS_DISABLED)) {
        ClickByKey(dialog, button);
    }
}

bool OnKeyDown(HWND dialog, MSG* message) {
    const LRESULT code = GetCode(message->hwnd, message);
    // The control claims this key for itself, so it is left for IsDialogMessageW to dispatch like
    // any other message.
    if (code & DLGC_WANTMESSAGE) {
        return false;
    }
    const HWND focus = GetFocus();
    switch (message->wParam) {
        case VK_TAB:
            if ((code & DLGC_WANTTAB) || GetKeyState(VK_CONTROL) < 0) {
                return false;
            }
            if (const HWND next = GetNextDlgTabItem(dialog, focus, GetKeyState(VK_SHIFT) < 0)) {
                FocusDialogControl(next);
            }
            return true;
        case VK_LEFT:
        case VK_UP:
        case VK_RIGHT:
        case VK_DOWN:
            if (code & DLGC_WANTARROWS) {
                return false;
            }
            MoveInGroup(dialog, focus, message->wParam == VK_LEFT || message->wParam == VK_UP);
            return true;
        case VK_RETURN:
            PressDefault(dialog, focus);
            return true;
        case VK_ESCAPE:
            // Sent even when the dialog has no such button; then lParam is null. WM_CLOSE takes
            // the same path in the dialog's default handling.
            SendMessageW(dialog, WM_COMMAND, MAKEWPARAM(IDCANCEL, BN_CLICKED),
                         reinterpret_cast<LPARAM>(GetDlgItem(dialog, IDCANCEL)));
            return true;
        default:
            return false;
    }
}

// Letters are underlined from the first Alt on.
void ShowLetters(HWND parent) {
    constexpr unsigned kClear = 2, kLettersAndFocus = 3;
    for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        // Clears the flags that hide underlines and focus marks. The recursion carries it to
        // controls at every depth.
        SendMessageW(child, WM_UPDATEUISTATE, MAKEWPARAM(kClear, kLettersAndFocus), 0);
        ShowLetters(child);
    }
}

}  // namespace

HWND GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous) {
    std::vector<HWND> controls;
    CollectControls(dialog, &controls);
    const size_t count = controls.size();
    size_t at = FindIndex(controls, control);
    // With no starting point, the place is set so that the first step lands on an end: of 4
    // controls, forward starts at 3 and (3 + 1) % 4 = 0, back starts at 0 and (0 + 8 - 1) % 4 = 3.
    if (at == count) {
        at = previous ? 0 : count - 1;
    }
    // Counting up to count tries the starting control last, so it is returned when it is the only
    // stop. Adding 2 * count keeps the unsigned sum from going below zero.
    for (size_t i = 1; i <= count; ++i) {
        const HWND next = controls[previous ? (at + 2 * count - i) % count : (at + i) % count];
        if (Has(next, WS_TABSTOP) && TakesFocus(next)) {
            return next;
        }
    }
    return nullptr;
}

HWND GetNextDlgGroupItem(HWND dialog, HWND control, BOOL previous) {
    std::vector<HWND> controls;
    CollectControls(control ? GetParent(control) : dialog, &controls);
    const size_t at = FindIndex(controls, control);
    if (at == controls.size()) {
        return controls.empty() ? nullptr : controls.front();
    }
    // From the last control that begins a group up to the next one.
    size_t first = at, end = at + 1;
    while (first > 0 && !Has(controls[first], WS_GROUP)) {
        --first;
    }
    while (end < controls.size() && !Has(controls[end], WS_GROUP)) {
        ++end;
    }
    // With groups beginning at 2 and 5 and the control at 3, the group is 2 to 4 and count is 3.
    // Forward gives 2 + (1 + 1) % 3 = 4, back gives 2 + (1 + 3 - 1) % 3 = 2, and forward from 4
    // wraps to 2.
    const size_t count = end - first;
    for (size_t i = 1; i <= count; ++i) {
        const HWND next = controls[first + (previous ? at - first + count - i : at - first + i) % count];
        if (TakesFocus(next)) {
            return next;
        }
    }
    return control;
}

void FocusDialogControl(HWND control) {
    SetFocus(control);
    // The control may be gone or may have passed the focus on while SetFocus ran. Only a field
    // that kept it gets its whole text selected, so that typing replaces it.
    if (IsWindow(control) && GetFocus() == control && (GetCode(control) & DLGC_HASSETSEL)) {
        SendMessageW(control, EM_SETSEL, 0, -1);
    }
}

BOOL IsDialogMessageW(HWND dialog, MSG* message) {
    // FALSE means the message belongs elsewhere and the caller must dispatch it. After TRUE it has
    // been dealt with, and dispatching it again would deliver it twice.
    if (!message || !message->hwnd || (message->hwnd != dialog && !IsChild(dialog, message->hwnd))) {
        return FALSE;
    }
    const HWND focus = GetFocus();
    bool handled = false;
    switch (message->message) {
        case WM_KEYDOWN:
            handled = OnKeyDown(dialog, message);
            break;
        case WM_SYSKEYDOWN:
            // Not marked as handled: the key must still go through TranslateMessage, which makes
            // the WM_SYSCHAR used below.
            if (message->wParam == VK_MENU) {
                ShowLetters(dialog);
            }
            break;
        case WM_SYSCHAR:
            handled = GoToLetter(dialog, focus, static_cast<wchar_t>(message->wParam));
            break;
        case WM_CHAR:
            // A letter without Alt works only where the focused control has no use for characters.
            // Space and control characters are left to the control.
            handled = !(GetCode(message->hwnd, message) & (DLGC_WANTCHARS | DLGC_WANTMESSAGE)) &&
                      message->wParam > ' ' &&
                      GoToLetter(dialog, focus, static_cast<wchar_t>(message->wParam));
            break;
        default:
            break;
    }
    if (!handled) {
        TranslateMessage(message);
        DispatchMessageW(message);
    }
    // The message may have destroyed the dialog. If the focus moved, the mark of the default
    // button has to move with it.
    if (IsWindow(dialog) && GetFocus() != focus) {
        UpdateDefaultButton(dialog);
    }
    return TRUE;
}
