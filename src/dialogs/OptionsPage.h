// A page of the options. It begins with the values as they are and gives them back when the person accepts.
#pragma once

#include "platform/dialogs/Dialogs.h"

class COptions;
struct COptionValues;

class COptionsPage {
public:
    explicit COptionsPage(int dialogId) : m_dialogId(dialogId) {}
    virtual ~COptionsPage() = default;

    int GetDialogId() const { return m_dialogId; }
    bool IsShown() const { return m_page != nullptr; }  // pages that nobody has looked at change nothing

    virtual void ShowValues(const COptionValues& options) = 0;
    virtual void ApplyPage(COptions* options) = 0;
    virtual void OnCommand(int control) {}
    // Answers not 0 when it has drawn the control.
    virtual INT_PTR OnDrawItem(const DRAWITEMSTRUCT& item) { return 0; }

    static INT_PTR CALLBACK Procedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

protected:
    bool IsChecked(int control) const { return IsDlgButtonChecked(m_page, control) == 1; }
    void Check(int control, bool on) const { CheckDlgButton(m_page, control, on); }
    void Enable(int control, bool on) const { EnableWindow(GetDlgItem(m_page, control), on); }

    HWND m_page = nullptr;

private:
    const int m_dialogId;
};
