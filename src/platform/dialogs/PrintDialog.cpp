#include <algorithm>

#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/controls/Static.h"
#include "platform/controls/UpDown.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/dialogs/DialogAnswers.h"
#include "platform/dialogs/DialogWindow.h"
#include "platform/dialogs/PrinterSettings.h"
#include "platform/dialogs/TestAnswers.h"
#include "platform/kernel/Memory.h"

namespace {

constexpr int kCopiesArrows = 0x500, kMostCopies = 999;

void FillPrinters(HWND list, const std::wstring& chosen) {
    for (const CPrinterName& printer : GetPrinters()) {
        const LRESULT place =
            SendMessageW(list, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(printer.name.c_str()));
        if (printer.name == chosen) {
            SendMessageW(list, CB_SETCURSEL, static_cast<WPARAM>(place), 0);
        }
    }
}

class CPrintDialog : public CDialogWindow {
public:
    explicit CPrintDialog(PRINTDLGW* data)
        : m_data(data),
          m_before(*data),
          m_settings(data->hDevMode, data->hDevNames),
          m_original(m_settings) {}
    bool Choose();

private:
    bool OnInit() override;
    void OnCommand(int id, UINT code) override;

    SDialogTemplate Describe() const;
    // The caller's hook looks at the structure while the dialog is open.
    void StoreSettings() { m_settings.Store(&m_data->hDevMode, &m_data->hDevNames); }
    void ShowProperties();
    void UpdateFields();
    bool ReadRange();
    void ReadCopies();

    PRINTDLGW* m_data;
    const PRINTDLGW m_before;
    CPrinterSettings m_settings;
    const CPrinterSettings m_original;
};

SDialogTemplate CPrintDialog::Describe() const {
    SDialogTemplate data;
    data.title = L"Print";
    data.size = {270, 138};
    constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP, kField = kStop | WS_BORDER | ES_NUMBER;
    constexpr DWORD kRadio = WS_VISIBLE | BS_AUTORADIOBUTTON, kLabel = WS_VISIBLE | SS_LEFT | SS_CENTERIMAGE;
    const DWORD noSelection = m_data->Flags & PD_NOSELECTION ? WS_DISABLED : 0,
                noPages = m_data->Flags & PD_NOPAGENUMS ? WS_DISABLED : 0;
    data.items = {{WC_STATICW, L"&Printer:", -1, kLabel, {8, 8, 40, 14}},
                  {WC_COMBOBOXW, L"", kPrintPrinters, kStop | CBS_DROPDOWNLIST, {50, 8, 140, 100}},
                  {WC_BUTTONW, L"P&roperties...", kPrintProperties, kStop, {196, 8, 66, 14}},
                  {WC_BUTTONW, L"Pages", -1, WS_VISIBLE | WS_GROUP | BS_GROUPBOX, {8, 32, 134, 74}},
                  {WC_BUTTONW, L"&All", kPrintAll, kRadio | WS_TABSTOP | WS_GROUP, {16, 46, 60, 12}},
                  {WC_BUTTONW, L"&This page", kPrintSelection, kRadio | noSelection, {16, 62, 80, 12}},
                  {WC_BUTTONW, L"&From", kPrintPages, kRadio | noPages, {16, 80, 36, 12}},
                  {WC_EDITW, L"", kPrintFrom, kField | noPages, {54, 79, 28, 14}},
                  {WC_STATICW, L"to", -1, kLabel | SS_CENTER, {84, 79, 16, 14}},
                  {WC_EDITW, L"", kPrintTo, kField | noPages, {102, 79, 28, 14}},
                  {WC_BUTTONW, L"Copies", -1, WS_VISIBLE | WS_GROUP | BS_GROUPBOX, {150, 32, 112, 74}},
                  {WC_STATICW, L"&Number:", -1, kLabel, {158, 46, 40, 14}},
                  {WC_EDITW, L"", kPrintCopies, kField, {200, 46, 50, 14}},
                  {UPDOWN_CLASSW,
                   L"",
                   kCopiesArrows,
                   WS_VISIBLE | UDS_AUTOBUDDY | UDS_ALIGNRIGHT | UDS_SETBUDDYINT,
                   {}},
                  {WC_BUTTONW, L"Co&llate", kPrintCollate, kStop | BS_AUTOCHECKBOX, {158, 66, 90, 12}},
                  {WC_BUTTONW, L"Print", IDOK, kStop | BS_DEFPUSHBUTTON, {158, 116, 50, 14}},
                  {WC_BUTTONW, L"Cancel", IDCANCEL, kStop, {212, 116, 50, 14}}};
    return data;
}

bool CPrintDialog::Choose() {
    SDialogTemplate data = Describe();
    if ((m_data->Flags & PD_ENABLEPRINTTEMPLATE) &&
        !LoadDialogTemplate(m_data->hInstance, m_data->lpPrintTemplateName, &data)) {
        return false;
    }
    StoreSettings();
    const auto hook = m_data->Flags & PD_ENABLEPRINTHOOK ? m_data->lpfnPrintHook : nullptr;
    if (Run(m_data->hwndOwner, data, hook, reinterpret_cast<LPARAM>(m_data)) != IDOK) {
        const HGLOBAL mode = m_data->hDevMode, names = m_data->hDevNames;
        *m_data = m_before;
        m_data->hDevMode = mode;
        m_data->hDevNames = names;
        m_original.Store(&m_data->hDevMode, &m_data->hDevNames);
        return false;
    }
    if (m_data->Flags & (PD_RETURNDC | PD_RETURNIC)) {
        m_data->hDC = CreateDCW(nullptr, m_settings.GetName().c_str(), nullptr, &m_settings.GetMode());
    }
    return true;
}

bool CPrintDialog::OnInit() {
    FillPrinters(GetItem(kPrintPrinters), m_settings.GetName());
    const int range = m_data->Flags & PD_PAGENUMS    ? kPrintPages
                      : m_data->Flags & PD_SELECTION ? kPrintSelection
                                                     : kPrintAll;
    CheckRadioButton(m_dialog, kPrintAll, kPrintPages, range);
    SetDlgItemInt(m_dialog, kPrintFrom, m_data->nFromPage, FALSE);
    SetDlgItemInt(m_dialog, kPrintTo, m_data->nToPage, FALSE);
    Send(kCopiesArrows, UDM_SETRANGE32, 1, kMostCopies);
    const int copies = m_data->Flags & PD_USEDEVMODECOPIES ? m_settings.GetMode().dmCopies : m_data->nCopies;
    SetDlgItemInt(m_dialog, kPrintCopies, static_cast<UINT>(std::clamp(copies, 1, kMostCopies)), FALSE);
    CheckDlgButton(m_dialog, kPrintCollate, m_data->Flags & PD_COLLATE ? BST_CHECKED : BST_UNCHECKED);
    UpdateFields();
    return true;
}

void CPrintDialog::UpdateFields() {
    const bool pages = IsDlgButtonChecked(m_dialog, kPrintPages) == BST_CHECKED;
    EnableWindow(GetItem(kPrintFrom), pages);
    EnableWindow(GetItem(kPrintTo), pages);
}

void CPrintDialog::ShowProperties() {
    PAGESETUPDLGW setup = {};
    setup.lStructSize = sizeof setup;
    setup.hwndOwner = m_dialog;
    setup.hDevMode = m_data->hDevMode;
    setup.hDevNames = m_data->hDevNames;
    if (PageSetupDlgW(&setup)) {
        m_settings = CPrinterSettings(setup.hDevMode, setup.hDevNames);
    }
    m_data->hDevMode = setup.hDevMode;
    m_data->hDevNames = setup.hDevNames;
}

bool CPrintDialog::ReadRange() {
    m_data->Flags &= ~(PD_PAGENUMS | PD_SELECTION);
    if (IsDlgButtonChecked(m_dialog, kPrintSelection)) {
        m_data->Flags |= PD_SELECTION;
    }
    if (!IsDlgButtonChecked(m_dialog, kPrintPages)) {
        return true;
    }
    const UINT from = GetDlgItemInt(m_dialog, kPrintFrom, nullptr, FALSE),
               to = GetDlgItemInt(m_dialog, kPrintTo, nullptr, FALSE);
    if (from < std::max<UINT>(1, m_data->nMinPage) || to > m_data->nMaxPage || from > to) {
        Ask(L"There are the pages " + std::to_wstring(std::max<UINT>(1, m_data->nMinPage)) + L" to " +
                std::to_wstring(m_data->nMaxPage) + L".",
            MB_OK | MB_ICONWARNING);
        SetFocus(GetItem(kPrintFrom));
        return false;
    }
    m_data->Flags |= PD_PAGENUMS;
    m_data->nFromPage = static_cast<WORD>(from);
    m_data->nToPage = static_cast<WORD>(to);
    return true;
}

void CPrintDialog::ReadCopies() {
    const auto copies = static_cast<int>(
        std::clamp<UINT>(GetDlgItemInt(m_dialog, kPrintCopies, nullptr, FALSE), 1, kMostCopies));
    const bool byPrinter = (m_data->Flags & PD_USEDEVMODECOPIES) != 0,
               collate = IsDlgButtonChecked(m_dialog, kPrintCollate) != 0;
    DEVMODEW& mode = m_settings.GetMode();
    mode.dmCopies = static_cast<SHORT>(byPrinter ? copies : 1);
    mode.dmCollate = collate;
    mode.dmFields |= DM_COPIES | DM_COLLATE;
    m_data->nCopies = static_cast<WORD>(byPrinter ? 1 : copies);
    m_data->Flags = (m_data->Flags & ~PD_COLLATE) | (collate ? PD_COLLATE : 0);
}

void CPrintDialog::OnCommand(int id, UINT code) {
    switch (id) {
        case kPrintPrinters:
            if (code == CBN_SELCHANGE) {
                m_settings.SetName(GetItemText(kPrintPrinters));
                StoreSettings();
            }
            return;
        case kPrintProperties:
            return ShowProperties();
        case kPrintAll:
        case kPrintSelection:
        case kPrintPages:
            return UpdateFields();
        case IDOK:
            if (ReadRange()) {
                ReadCopies();
                StoreSettings();
                End(IDOK);
            }
            return;
        case IDCANCEL:
            return End(IDCANCEL);
        default:
            return;
    }
}

// --- Only the printer ---

class CPrinterDialog : public CDialogWindow {
public:
    explicit CPrinterDialog(std::wstring* name) : m_name(name) {}
    bool Choose(HWND owner) {
        SDialogTemplate data;
        data.title = L"Printer";
        data.size = {200, 56};
        constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP;
        data.items = {{WC_STATICW, L"&Printer:", -1, WS_VISIBLE | SS_LEFT | SS_CENTERIMAGE, {8, 8, 40, 14}},
                      {WC_COMBOBOXW, L"", kPrintPrinters, kStop | CBS_DROPDOWNLIST, {50, 8, 142, 100}},
                      {WC_BUTTONW, L"OK", IDOK, kStop | BS_DEFPUSHBUTTON, {88, 34, 50, 14}},
                      {WC_BUTTONW, L"Cancel", IDCANCEL, kStop, {142, 34, 50, 14}}};
        return Run(owner, data) == IDOK;
    }

private:
    bool OnInit() override {
        FillPrinters(GetItem(kPrintPrinters), *m_name);
        return true;
    }
    void OnCommand(int id, UINT /*code*/) override {
        if (id == IDOK) {
            *m_name = GetItemText(kPrintPrinters);
        }
        if (id == IDOK || id == IDCANCEL) {
            End(id);
        }
    }

    std::wstring* m_name;
};

CTestAnswers<bool> g_answers;

}  // namespace

bool ChoosePrinter(HWND owner, std::wstring* name) {
    return CPrinterDialog(name).Choose(owner);
}

BOOL PrintDlgW(PRINTDLGW* data) {
    if (!data) {
        return FALSE;
    }
    bool accept = false;
    if (!TakePrintAnswer(&accept)) {
        return CPrintDialog(data).Choose();
    }
    if (accept && (data->Flags & (PD_RETURNDC | PD_RETURNIC))) {
        CPrinterSettings settings(data->hDevMode, data->hDevNames);
        settings.Store(&data->hDevMode, &data->hDevNames);
        data->hDC = CreateDCW(nullptr, settings.GetName().c_str(), nullptr, &settings.GetMode());
    }
    return accept;
}

bool TakePrintAnswer(bool* accept) {
    return g_answers.Take(accept);
}

void AnswerPrintDialog(bool accept) {
    g_answers.Add(accept);
}

int ClearPrintAnswers() {
    return g_answers.Clear();
}
