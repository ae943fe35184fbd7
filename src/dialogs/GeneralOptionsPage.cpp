/*
 * Moves option values into the controls of two dialog pages and back again. ShowValues fills a
 * page and ApplyPage reads it out; in between, the controls themselves hold the pending state.
 * Colours are the exception: they wait in m_colours, which OnCommand changes and OnDrawItem paints
 * from. EnableControls follows each fill and each command, so that dependent controls keep up.
 */
#include "dialogs/GeneralOptionsPage.h"

#include <ctime>

#include "core/Options.h"
#include "core/ResourceIds.h"
#include "core/ViewerModule.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/Look.h"

CGeneralOptionsPage::CGeneralOptionsPage() : COptionsPage(IDD_OPTIONS_GENERAL) {}

void CGeneralOptionsPage::ShowValues(const COptionValues& options) {
    m_colours = {{IDC_COLOUR_HIGHLIGHT, options.m_colour1}, {IDC_COLOUR_BACKGROUND, options.m_colour2}, {IDC_COLOUR_AROUND_PAGES, options.m_colour3}};
    // The buttons show their colour only by being painted, so a new value needs a repaint.
    for (const auto& [control, colour] : m_colours)
        InvalidateRect(GetDlgItem(m_page, control), nullptr, FALSE);
    Check(IDC_OWN_BACKGROUND, options.m_flag1);
    // With m_flag1 off the gradient box is shown clear even if m_flag2 is on, and accepting the
    // page then stores m_flag2 as off.
    Check(IDC_GRADIENT, options.m_flag1 && options.m_flag2);
    Check(IDC_OWN_AROUND_PAGES, options.m_flag3);
    Check(IDC_ANIMATE_VIEW, options.m_flag4);
    // The flag has the opposite sense of the box; ApplyPage turns it round again.
    Check(IDC_EXTENDED_DISPLAY, !options.m_flag5);
    CheckRadioButton(m_page, IDC_DISPLAY_FAST, IDC_DISPLAY_COMPATIBLE, options.m_flag6 ? IDC_DISPLAY_FAST : IDC_DISPLAY_COMPATIBLE);
    Check(IDC_APPLY_TO_OPEN, options.m_flag8);
    Check(IDC_REPORT_USAGE, options.m_flag13);
    Check(IDC_ADDITIONAL_MODULE, options.m_flag14);
    Check(IDC_LOOK_FOR_UPDATES, options.m_flag28);
    Check(IDC_SHOW_NEWS, options.m_flag29);
    SetDlgItemTextW(m_page, IDC_FOLDER, options.m_profile.m_languageFolder.GetText());
    EnableControls();
}

void CGeneralOptionsPage::EnableControls() const {
    const bool hasDocument = HasCurrentDocument();
    Enable(IDC_GRADIENT, IsChecked(IDC_OWN_BACKGROUND));
    // The display can be changed while no document stands on it.
    Enable(IDC_EXTENDED_DISPLAY, !hasDocument);
    Enable(IDC_DETECT_DISPLAY, !hasDocument);
    for (const int mode : {IDC_DISPLAY_FAST, IDC_DISPLAY_COMPATIBLE})
        Enable(mode, IsChecked(IDC_EXTENDED_DISPLAY));
}

void CGeneralOptionsPage::OnCommand(int control) {
    if (const auto colour = m_colours.find(control); colour != m_colours.end()) {
        // Static, so the custom colours a person mixes last from one opening of the dialog to the
        // next while the process runs.
        static COLORREF custom[16];
        CHOOSECOLORW data{};
        data.lStructSize = sizeof data;
        data.hwndOwner = m_page;
        data.rgbResult = colour->second;
        data.lpCustColors = custom;
        data.Flags = CC_RGBINIT | CC_FULLOPEN;
        // Cancelling returns zero and leaves the stored colour as it was.
        if (ChooseColorW(&data))
            colour->second = data.rgbResult;
        InvalidateRect(GetDlgItem(m_page, control), nullptr, FALSE);
    } else if (control == IDC_BROWSE_FOLDER) {
        wchar_t text[260];
        GetDlgItemTextW(m_page, IDC_FOLDER, text, 260);
        std::wstring path = text;
        if (BrowseForFolder(m_page, L"", BIF_EDITBOX | BIF_VALIDATE | BIF_NEWDIALOGSTYLE | BIF_NONEWFOLDERBUTTON, &path) && !path.empty())
            SetDlgItemTextW(m_page, IDC_FOLDER, path.c_str());
    } else if (control == IDC_OWN_BACKGROUND && !IsChecked(IDC_OWN_BACKGROUND)) {
        // EnableControls is about to disable this box, but a disabled box keeps its check mark and
        // ApplyPage would still read it.
        Check(IDC_GRADIENT, false);
    }
    EnableControls();
}

INT_PTR CGeneralOptionsPage::OnDrawItem(const DRAWITEMSTRUCT& item) {
    // The map also serves as the list of colour buttons: a control without an entry is reported as
    // not drawn.
    const auto colour = m_colours.find(static_cast<int>(item.CtlID));
    if (colour == m_colours.end())
        return 0;
    // Filling the whole rectangle first covers what an earlier draw left there, such as a focus
    // ring.
    FillRect(item.hDC, &item.rcItem, GetSysColorBrush(COLOR_3DFACE));
    look::RoundBox(item.hDC, item.rcItem, colour->second, look::kBorder);
    if (item.itemState & ODS_FOCUS)
        look::FocusRing(item.hDC, item.rcItem);
    return TRUE;
}

// ShowValues must have run first, because indexing the map with a missing key would insert a zero
// colour. The sheet ensures this by applying only pages that have been shown.
void CGeneralOptionsPage::ApplyPage(COptions* options) {
    options->m_colour1 = m_colours[IDC_COLOUR_HIGHLIGHT];
    options->m_colour2 = m_colours[IDC_COLOUR_BACKGROUND];
    options->m_colour3 = m_colours[IDC_COLOUR_AROUND_PAGES];
    options->m_flag1 = IsChecked(IDC_OWN_BACKGROUND);
    options->m_flag2 = IsChecked(IDC_GRADIENT);
    options->m_flag3 = IsChecked(IDC_OWN_AROUND_PAGES);
    options->m_flag4 = IsChecked(IDC_ANIMATE_VIEW);
    const bool isOff = !IsChecked(IDC_EXTENDED_DISPLAY), isFast = IsChecked(IDC_DISPLAY_FAST);
    // Compared before the two flags are overwritten, since afterwards no difference could be seen.
    // Accepting the page with both unchanged leaves m_flag7 alone.
    if (isOff != options->m_flag5 || isFast != options->m_flag6)
        options->m_flag7 = false;  // chosen by hand now
    options->m_flag5 = isOff;
    options->m_flag6 = isFast;
    options->m_flag8 = IsChecked(IDC_APPLY_TO_OPEN);
    options->m_flag13 = IsChecked(IDC_REPORT_USAGE);
    options->m_flag14 = IsChecked(IDC_ADDITIONAL_MODULE);
    options->m_flag28 = IsChecked(IDC_LOOK_FOR_UPDATES);
    // The time is renewed at each acceptance with the box checked, not just when it is first
    // turned on.
    if (options->m_flag28)
        options->m_timestamp = std::time(nullptr);
    options->m_flag29 = IsChecked(IDC_SHOW_NEWS);
    wchar_t folder[260];
    // The call returns 0 for an empty field, so clearing the text keeps the former folder.
    if (GetDlgItemTextW(m_page, IDC_FOLDER, folder, 260))
        options->m_profile.m_languageFolder = folder;
}

CTwoOptionPage::CTwoOptionPage() : COptionsPage(IDD_OPTIONS_STORED_ITEMS) {}

void CTwoOptionPage::ShowValues(const COptionValues& options) {
    Check(IDC_SHOW_STORED_ITEMS, options.m_flag17);
    Check(IDC_NUMBER_STORED_ITEMS, options.m_flag18);
}

// The two boxes are stored independently, so the numbering choice survives while the items are
// hidden.
void CTwoOptionPage::ApplyPage(COptions* options) {
    options->m_flag17 = IsChecked(IDC_SHOW_STORED_ITEMS);
    options->m_flag18 = IsChecked(IDC_NUMBER_STORED_ITEMS);
}
