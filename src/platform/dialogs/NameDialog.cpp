/*
 * Runs a small modal dialog with a question, one edit field and two buttons. The caller's string
 * supplies the first content of the field and receives the result, but OK alone writes to it, so
 * Cancel leaves it as it was.
 */
#include "platform/dialogs/NameDialog.h"

#include "platform/controls/Button.h"
#include "platform/controls/Edit.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/DialogWindow.h"

namespace {

constexpr int kText = 100;

class CNameDialog : public CDialogWindow {
public:
    explicit CNameDialog(std::wstring* text) : m_text(text) {}

    bool Ask(HWND owner, const std::wstring& title, const std::wstring& question) {
        SDialogTemplate data;
        data.title = title;
        data.size = {210, 66};
        constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP;
        data.items = {{WC_STATICW, question, -1, WS_VISIBLE | SS_LEFT, {8, 8, 194, 9}},
                      {WC_EDITW, *m_text, kText, kStop | WS_BORDER | ES_AUTOHSCROLL, {8, 20, 194, 14}},
                      {WC_BUTTONW, L"OK", IDOK, kStop | BS_DEFPUSHBUTTON, {98, 44, 50, 14}},
                      {WC_BUTTONW, L"Cancel", IDCANCEL, kStop, {152, 44, 50, 14}}};
        return Run(owner, data) == IDOK;
    }

private:
    void OnCommand(int id, UINT code) override {
        // The field is read before End, while the control still exists.
        if (id == IDOK) {
            *m_text = GetItemText(kText);
            End(IDOK);
        } else if (id == IDCANCEL) {
            End(IDCANCEL);
        } else if (id == kText && code == EN_CHANGE) {
            // Emptying the field greys OK, and the next character typed brings it back.
            EnableWindow(GetItem(IDOK), GetWindowTextLengthW(GetItem(kText)) > 0);
        }
    }

    // Belongs to the caller and must live until Ask returns.
    std::wstring* m_text;
};

}  // namespace

bool AskForName(HWND owner, const std::wstring& title, const std::wstring& question, std::wstring* text) {
    return CNameDialog(text).Ask(owner, title, question);
}
