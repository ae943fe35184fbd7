/*
 * Runs a modal dialog and turns its messages into calls of virtual handlers. Run hands the object
 * over as the dialog's parameter, WM_INITDIALOG stores it with the window, and Procedure finds it
 * there for later messages. Handle offers each message to the hook before the handlers. The item
 * helpers go through m_dialog, so they need the window to exist.
 */
#include "platform/dialogs/DialogWindow.h"

#include "platform/dialogs/DialogWindows.h"

INT_PTR CDialogWindow::Run(HWND owner, const SDialogTemplate& data, FHook hook, LPARAM hookParameter) {
    m_hook = hook;
    m_hookParameter = hookParameter;
    return RunDialogOf(data, nullptr, owner, Procedure, reinterpret_cast<LPARAM>(this));
}

INT_PTR CALLBACK CDialogWindow::Procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLongPtrW(dialog, DWLP_USER, lParam);
        reinterpret_cast<CDialogWindow*>(lParam)->m_dialog = dialog;
    }
    auto* self = reinterpret_cast<CDialogWindow*>(GetWindowLongPtrW(dialog, DWLP_USER));
    // Messages that come before WM_INITDIALOG find no object and get the default handling.
    return self ? self->Handle(message, wParam, lParam) : FALSE;
}

INT_PTR CDialogWindow::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        // OnInit goes first, so the hook meets filled controls; either one can refuse the default
        // focus.
        const bool keepsFocus = OnInit();
        const bool hookAgrees = !m_hook || m_hook(m_dialog, message, wParam, m_hookParameter) != 0;
        return keepsFocus && hookAgrees;
    }
    if (m_hook) {
        if (const UINT_PTR handled = m_hook(m_dialog, message, wParam, lParam)) {
            return static_cast<INT_PTR>(handled);
        }
    }
    switch (message) {
        case WM_COMMAND:
            OnCommand(LOWORD(wParam), HIWORD(wParam));
            return TRUE;
        case WM_NOTIFY:
            // The return value only says "handled"; the control gets its answer through
            // DWLP_MSGRESULT.
            SetWindowLongPtrW(m_dialog, DWLP_MSGRESULT, OnNotify(*reinterpret_cast<const NMHDR*>(lParam)));
            return TRUE;
        case WM_SIZE:
            if (wParam != SIZE_MINIMIZED) {
                OnSize(LOWORD(static_cast<uintptr_t>(lParam)), HIWORD(static_cast<uintptr_t>(lParam)));
            }
            return TRUE;
        case WM_GETMINMAXINFO:
            // Zero until SetClientSize has run, and then there is no limit yet.
            if (m_smallest.cx) {
                reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = {m_smallest.cx, m_smallest.cy};
            }
            return TRUE;
        default:
            return OnMessage(message, wParam, lParam);
    }
}

std::wstring CDialogWindow::GetItemText(int id) const {
    const HWND item = GetItem(id);
    // One more for the terminator; the resize below cuts the string to what was copied.
    std::wstring text(static_cast<size_t>(GetWindowTextLengthW(item)) + 1, L'\0');
    text.resize(static_cast<size_t>(GetWindowTextW(item, text.data(), static_cast<int>(text.size()))));
    return text;
}

void CDialogWindow::Place(int id, int left, int top, int width, int height) const {
    SetWindowPos(GetItem(id), nullptr, left, top, width, height, SWP_NOZORDER | SWP_NOACTIVATE);
}

void CDialogWindow::SetClientSize(int width, int height) {
    m_smallest = ResizeDialog(m_dialog, width, height);
}

int CDialogWindow::Ask(const std::wstring& text, UINT type) const {
    wchar_t caption[256] = L"";
    GetWindowTextW(m_dialog, caption, 256);
    return MessageBoxW(m_dialog, text.c_str(), caption, type);
}
