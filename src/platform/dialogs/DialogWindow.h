// The base of the dialogs that this folder brings along. An object runs one dialog and lies on the caller's
// stack.
#pragma once

#include "platform/dialogs/DialogTemplate.h"
#include "platform/user/User.h"

class CDialogWindow {
public:
    using FHook = UINT_PTR(CALLBACK*)(HWND, UINT, WPARAM, LPARAM);

    CDialogWindow(const CDialogWindow&) = delete;
    CDialogWindow& operator=(const CDialogWindow&) = delete;

protected:
    CDialogWindow() = default;
    virtual ~CDialogWindow() = default;

    // hook sees each message first, and WM_INITDIALOG with the given parameter.
    INT_PTR Run(HWND owner, const SDialogTemplate& data, FHook hook = nullptr, LPARAM hookParameter = 0);
    void End(INT_PTR result) { EndDialog(m_dialog, result); }

    // True when the first control shall get the focus.
    virtual bool OnInit() { return true; }
    virtual void OnCommand(int id, UINT code) = 0;
    virtual LRESULT OnNotify(const NMHDR& /*header*/) { return 0; }
    // The size of the client area.
    virtual void OnSize(int /*width*/, int /*height*/) {}
    // True when the message is done with.
    virtual bool OnMessage(UINT /*message*/, WPARAM /*wParam*/, LPARAM /*lParam*/) { return false; }

    HWND GetItem(int id) const { return GetDlgItem(m_dialog, id); }
    LRESULT Send(int id, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
        return SendMessageW(GetItem(id), message, wParam, lParam);
    }
    std::wstring GetItemText(int id) const;
    void SetItemText(int id, const std::wstring& text) const { SetWindowTextW(GetItem(id), text.c_str()); }
    void Place(int id, int left, int top, int width, int height) const;
    // Makes the client area this large, around the same middle, and no smaller than that from now on.
    void SetClientSize(int width, int height);
    // A message box over the dialog.
    int Ask(const std::wstring& text, UINT type) const;

    HWND m_dialog = nullptr;

private:
    static INT_PTR CALLBACK Procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);
    INT_PTR Handle(UINT message, WPARAM wParam, LPARAM lParam);

    FHook m_hook = nullptr;
    LPARAM m_hookParameter = 0;
    SIZE m_smallest = {0, 0};
};
