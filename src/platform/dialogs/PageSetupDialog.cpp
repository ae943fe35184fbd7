/*
 * Lets a person set paper, source, orientation and margins, with a small drawing of the sheet.
 * Paper, source and orientation go into m_settings as soon as they change, and the drawing
 * follows; margins are read and checked on OK. Only when they pass does the caller's structure get
 * the margins, the paper size and the device handles. The caller may bring its own template, so
 * controls can be missing and are tested before their values are used. Three units meet here:
 * tenths of a millimetre for paper, the caller's unit for margins, and pixels for the drawing.
 */
#include <algorithm>
#include <cmath>
#include <cwchar>

#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/dialogs/DialogAnswers.h"
#include "platform/dialogs/DialogWindow.h"
#include "platform/dialogs/PrinterSettings.h"
#include "platform/gdi/Look.h"

namespace {

// Ties each edit field to one side of a RECT. The member pointer serves rtMargin and rtMinMargin
// alike, so OnInit and ReadMargins need one loop for the four sides.
constexpr struct {
    int control;
    LONG RECT::*side;
} kSides[] = {{kSetupLeft, &RECT::left},
              {kSetupTop, &RECT::top},
              {kSetupRight, &RECT::right},
              {kSetupBottom, &RECT::bottom}};

// ReadChoices uses the combo box index as the row number here, so the box must keep this order.
constexpr struct {
    SHORT id;
    const wchar_t* name;
} kSources[] = {{DMBIN_AUTO, L"Automatic"}, {DMBIN_UPPER, L"Upper tray"}, {DMBIN_MANUAL, L"By hand"}};

// Whether the page-paint hook sees a sheet that stands upright or lies across, on a printer for paper.
constexpr int kPaintAcross = 0x1, kPaintUpright = 0x3;

class CPageSetupDialog : public CDialogWindow {
public:
    explicit CPageSetupDialog(PAGESETUPDLGW* data)
        : m_data(data), m_settings(data->hDevMode, data->hDevNames) {
        // Anything but thousandths of an inch means hundredths of a millimetre, and the flag is
        // set in the caller's structure to say so. Margins that were not given start at 1000, one
        // inch, or 2500, 25 mm.
        m_inches = (data->Flags & PSD_INTHOUSANDTHSOFINCHES) != 0;
        data->Flags |= m_inches ? 0 : PSD_INHUNDREDTHSOFMILLIMETERS;
        if (!(data->Flags & PSD_MARGINS)) {
            const LONG usual = m_inches ? 1000 : 2500;
            data->rtMargin = {usual, usual, usual, usual};
        }
    }
    bool Choose();

private:
    bool OnInit() override;
    void OnCommand(int id, UINT code) override;
    bool OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

    SDialogTemplate Describe() const;
    void ReadChoices();
    bool ReadMargins();
    void DrawSample(const DRAWITEMSTRUCT& item);
    // True when the caller has drawn this part and all that follows.
    bool AskPaintHook(UINT message, WPARAM wParam, const void* data);
    // Units of the margins in a millimetre or an inch.
    double GetUnits() const { return m_inches ? 1000 : 100; }

    PAGESETUPDLGW* m_data;
    CPrinterSettings m_settings;
    bool m_inches = false;
};

SDialogTemplate CPageSetupDialog::Describe() const {
    SDialogTemplate data;
    data.title = L"Page Setup";
    data.size = {260, 176};
    // In the list below, WS_GROUP on the Upright button opens a group and the one on the margin
    // frame closes it, so the arrow keys move between the two orientations alone.
    constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP, kLabel = WS_VISIBLE | SS_LEFT | SS_CENTERIMAGE,
                    kField = kStop | WS_BORDER;
    data.items = {
        {WC_STATICW, L"", kSetupSample, WS_VISIBLE | SS_OWNERDRAW, {8, 8, 84, 136}},
        {WC_STATICW, L"&Paper:", -1, kLabel, {102, 8, 40, 14}},
        {WC_COMBOBOXW, L"", kSetupPaper, kStop | CBS_DROPDOWNLIST, {144, 8, 108, 100}},
        {WC_STATICW, L"&Source:", -1, kLabel, {102, 26, 40, 14}},
        {WC_COMBOBOXW, L"", kSetupSource, kStop | CBS_DROPDOWNLIST, {144, 26, 108, 100}},
        {WC_BUTTONW, L"&Upright", kSetupUpright, kStop | WS_GROUP | BS_AUTORADIOBUTTON, {144, 46, 50, 10}},
        {WC_BUTTONW, L"&Across", kSetupLandscape, WS_VISIBLE | BS_AUTORADIOBUTTON, {200, 46, 50, 10}},
        {WC_BUTTONW,
         m_inches ? L"Margins (inches)" : L"Margins (mm)",
         -1,
         WS_VISIBLE | WS_GROUP | BS_GROUPBOX,
         {102, 66, 150, 56}},
        {WC_STATICW, L"&Left:", -1, kLabel, {110, 80, 28, 14}},
        {WC_EDITW, L"", kSetupLeft, kField, {138, 80, 34, 14}},
        {WC_STATICW, L"&Right:", -1, kLabel, {180, 80, 28, 14}},
        {WC_EDITW, L"", kSetupRight, kField, {210, 80, 34, 14}},
        {WC_STATICW, L"&Top:", -1, kLabel, {110, 100, 28, 14}},
        {WC_EDITW, L"", kSetupTop, kField, {138, 100, 34, 14}},
        {WC_STATICW, L"&Bottom:", -1, kLabel, {180, 100, 30, 14}},
        {WC_EDITW, L"", kSetupBottom, kField, {210, 100, 34, 14}},
        {WC_BUTTONW, L"Prin&ter...", kSetupPrinter, kStop, {8, 154, 56, 14}},
        {WC_BUTTONW, L"OK", IDOK, kStop | BS_DEFPUSHBUTTON, {148, 154, 50, 14}},
        {WC_BUTTONW, L"Cancel", IDCANCEL, kStop, {202, 154, 50, 14}}};
    return data;
}

bool CPageSetupDialog::Choose() {
    SDialogTemplate data = Describe();
    // The caller's template takes the place of the built-in one. When it cannot be loaded, the
    // result is the same as for Cancel.
    if ((m_data->Flags & PSD_ENABLEPAGESETUPTEMPLATE) &&
        !LoadDialogTemplate(m_data->hInstance, m_data->lpPageSetupTemplateName, &data)) {
        return false;
    }
    const auto hook = m_data->Flags & PSD_ENABLEPAGESETUPHOOK ? m_data->lpfnPageSetupHook : nullptr;
    return Run(m_data->hwndOwner, data, hook, reinterpret_cast<LPARAM>(m_data)) == IDOK;
}

bool CPageSetupDialog::OnInit() {
    // A caller's template may hold any kind of static there.
    const HWND sample = GetItem(kSetupSample);
    // Swaps the type bits alone, so a border or other style stays. Without SS_OWNERDRAW no
    // WM_DRAWITEM would come for OnMessage to pass to DrawSample.
    const LONG_PTR style = GetWindowLongPtrW(sample, GWL_STYLE);
    SetWindowLongPtrW(sample, GWL_STYLE, (style & ~LONG_PTR{SS_TYPEMASK}) | SS_OWNERDRAW);
    const DEVMODEW& mode = m_settings.GetMode();
    int chosen = 0;
    for (const CPaper& paper : GetPapers()) {
        const LRESULT place = Send(kSetupPaper, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(paper.name));
        // The index comes from the box itself. If no paper has the number in the settings, chosen
        // stays 0 and the first entry is shown.
        chosen = paper.id == mode.dmPaperSize ? static_cast<int>(place) : chosen;
    }
    Send(kSetupPaper, CB_SETCURSEL, static_cast<WPARAM>(chosen));
    chosen = 0;
    for (const auto& source : kSources) {
        const LRESULT place = Send(kSetupSource, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(source.name));
        chosen = source.id == mode.dmDefaultSource ? static_cast<int>(place) : chosen;
    }
    Send(kSetupSource, CB_SETCURSEL, static_cast<WPARAM>(chosen));
    const bool across = mode.dmOrientation == DMORIENT_LANDSCAPE;
    // Clears the buttons numbered from kSetupUpright to kSetupLandscape before checking one, so no
    // unrelated button may have a number between them.
    CheckRadioButton(m_dialog, kSetupUpright, kSetupLandscape, across ? kSetupLandscape : kSetupUpright);
    for (const auto& side : kSides) {
        wchar_t text[32];
        // %g drops needless zeros: 2500 hundredths of a millimetre show as "25", 1250 thousandths
        // of an inch as "1.25".
        std::swprintf(text, 32, L"%g", static_cast<double>(m_data->rtMargin.*side.side) / GetUnits());
        SetItemText(side.control, text);
    }
    return true;
}

void CPageSetupDialog::ReadChoices() {
    DEVMODEW& mode = m_settings.GetMode();
    const auto paper = static_cast<size_t>(Send(kSetupPaper, CB_GETCURSEL));
    // No selection is -1, which as size_t is far beyond the list and fails the test. The control
    // is tested too, since a 0 from a missing box would pass for the first paper.
    if (GetItem(kSetupPaper) && paper < GetPapers().size()) {
        mode.dmPaperSize = GetPapers()[paper].id;
        // In a DEVMODEW an explicit length or width overrides the paper number, so both the flags
        // and the values are cleared when a listed paper is chosen.
        mode.dmFields = (mode.dmFields | DM_PAPERSIZE) & ~(DM_PAPERLENGTH | DM_PAPERWIDTH);
        mode.dmPaperLength = mode.dmPaperWidth = 0;
    }
    const auto source = static_cast<size_t>(Send(kSetupSource, CB_GETCURSEL));
    if (GetItem(kSetupSource) && source < std::size(kSources)) {
        mode.dmDefaultSource = kSources[source].id;
        mode.dmFields |= DM_DEFAULTSOURCE;
    }
    if (GetItem(kSetupLandscape)) {
        mode.dmOrientation =
            IsDlgButtonChecked(m_dialog, kSetupLandscape) ? DMORIENT_LANDSCAPE : DMORIENT_PORTRAIT;
        mode.dmFields |= DM_ORIENTATION;
    }
    // No erasing is needed, as DrawSample fills the whole background first.
    InvalidateRect(GetItem(kSetupSample), nullptr, FALSE);
}

// Fields that cannot be edited keep what they had.
bool CPageSetupDialog::ReadMargins() {
    // Works on a copy, so a bad field or margins that are too wide leave the caller's rtMargin
    // untouched.
    RECT margins = m_data->rtMargin;
    for (const auto& side : kSides) {
        if (!GetItem(side.control) || !IsWindowEnabled(GetItem(side.control))) {
            continue;
        }
        std::wstring text = GetItemText(side.control);
        std::replace(text.begin(), text.end(), L',', L'.');
        wchar_t* end = nullptr;
        const double value = std::wcstod(text.c_str(), &end);
        const LONG least = m_data->Flags & PSD_MINMARGINS ? m_data->rtMinMargin.*side.side : 0;
        // Empty text needs its own test, because it would parse as 0 with nothing left over. The
        // range is written as a negated "and" so that a NaN, which fails each comparison, is
        // refused. In millimetres with a least margin of 500, "4.9" makes 490 and is refused.
        if (text.empty() || *end || !(value >= 0 && value * GetUnits() >= least && value < 10000)) {
            Ask(L"This margin is no number, or too small for the printer.", MB_OK | MB_ICONWARNING);
            Send(side.control, EM_SETSEL, 0, -1);
            SetFocus(GetItem(side.control));
            return false;
        }
        margins.*side.side = static_cast<LONG>(std::lround(value * GetUnits()));
    }
    const SIZE paper = GetPaperSize(m_settings.GetMode());  // 0.1 mm
    // Brings margins to the paper's tenths of a millimetre: a thousandth of an inch is 0.254 of
    // them, a hundredth of a millimetre 0.1. On paper 2100 wide, left and right of 10500 each add
    // up to 2100 and are refused.
    const double toPaper = m_inches ? 0.254 : 0.1;
    if ((margins.left + margins.right) * toPaper >= paper.cx ||
        (margins.top + margins.bottom) * toPaper >= paper.cy) {
        Ask(L"The margins leave no room on the paper.", MB_OK | MB_ICONWARNING);
        return false;
    }
    m_data->rtMargin = margins;
    return true;
}

void CPageSetupDialog::OnCommand(int id, UINT code) {
    switch (id) {
        case IDOK:
            // Comes before ReadMargins, which measures the margins against the paper in the
            // settings.
            ReadChoices();
            if (ReadMargins()) {
                const SIZE paper = GetPaperSize(m_settings.GetMode());
                // Turns tenths of a millimetre into the caller's unit: a width of 2100 becomes
                // 8268 thousandths of an inch or 21000 hundredths of a millimetre.
                m_data->ptPaperSize = m_inches
                                          ? POINT{MulDiv(paper.cx, 1000, 254), MulDiv(paper.cy, 1000, 254)}
                                          : POINT{paper.cx * 10, paper.cy * 10};
                m_settings.Store(&m_data->hDevMode, &m_data->hDevNames);
                End(IDOK);
            }
            return;
        case IDCANCEL:
            return End(IDCANCEL);
        case kSetupPrinter: {
            std::wstring name = m_settings.GetName();
            if (ChoosePrinter(m_dialog, &name)) {
                m_settings.SetName(name);
            }
            return;
        }
        default:
            // The code covers both combo boxes; the radio buttons are known by their numbers.
            if (code == CBN_SELCHANGE || id == kSetupUpright || id == kSetupLandscape) {
                ReadChoices();
            }
            return;
    }
}

bool CPageSetupDialog::AskPaintHook(UINT message, WPARAM wParam, const void* data) {
    return (m_data->Flags & PSD_ENABLEPAGEPAINTHOOK) && m_data->lpfnPagePaintHook &&
           m_data->lpfnPagePaintHook(m_dialog, message, wParam, reinterpret_cast<LPARAM>(data)) != 0;
}

// The sheet with its margins, as large as fits. The caller may draw each part in its own way.
void CPageSetupDialog::DrawSample(const DRAWITEMSTRUCT& item) {
    FillRect(item.hDC, &item.rcItem, GetSysColorBrush(COLOR_BTNFACE));
    const DEVMODEW& mode = m_settings.GetMode();
    const SIZE paper = GetPaperSize(mode);
    // Leaves 4 pixels free on each side, enough for the shadow, which lies 3 pixels right of and
    // below the sheet.
    const LONG width = item.rcItem.right - 8, height = item.rcItem.bottom - 8;
    if (paper.cx <= 0 || paper.cy <= 0) {
        return;
    }
    // The smaller ratio lets both sides fit. In an area of 108 by 308, paper of 2000 by 3000 gets
    // min(100 / 2000, 300 / 3000) = 0.05, so the sheet is 100 by 150 and starts at 4, 79.
    const double scale =
        std::min(static_cast<double>(width) / paper.cx, static_cast<double>(height) / paper.cy);
    const int sheetWidth = static_cast<int>(paper.cx * scale),
              sheetHeight = static_cast<int>(paper.cy * scale);
    const int left = (item.rcItem.right - sheetWidth) / 2, top = (item.rcItem.bottom - sheetHeight) / 2;
    const RECT sheet = {left, top, left + sheetWidth, top + sheetHeight};
    look::RoundBox(item.hDC, {sheet.left + 3, sheet.top + 3, sheet.right + 3, sheet.bottom + 3},
                   look::kBorder, CLR_INVALID, 0);
    look::RoundBox(item.hDC, sheet, look::kSurface, look::kBorder, 0);

    // Joins the step to paper units with the scale. At 0.05, a margin of 2500 hundredths of a
    // millimetre becomes 12.5 pixels, cut to 12.
    const double toPixels = (m_inches ? 0.254 : 0.1) * scale;
    const auto within = [&](const RECT& margins) {
        const auto inset = [&](LONG margin) { return static_cast<LONG>(margin * toPixels); };
        return RECT{sheet.left + inset(margins.left), sheet.top + inset(margins.top),
                    sheet.right - inset(margins.right), sheet.bottom - inset(margins.bottom)};
    };
    const RECT least = within(m_data->rtMinMargin), lines = within(m_data->rtMargin);
    const WPARAM context = reinterpret_cast<WPARAM>(item.hDC);
    const int orientation = mode.dmOrientation == DMORIENT_LANDSCAPE ? kPaintAcross : kPaintUpright;
    // The hook is asked in this order, and the first nonzero answer ends both the questions and
    // the drawing. The sheet is already painted by then, so the hook draws on top of it. The first
    // message carries paper and orientation, the later ones the device context and a rectangle.
    if (AskPaintHook(WM_PSD_PAGESETUPDLG, MAKELONG(mode.dmPaperSize, orientation), m_data) ||
        AskPaintHook(WM_PSD_FULLPAGERECT, context, &sheet) ||
        AskPaintHook(WM_PSD_MINMARGINRECT, context, &least) ||
        AskPaintHook(WM_PSD_MARGINRECT, context, &lines) ||
        AskPaintHook(WM_PSD_GREEKTEXTRECT, context, &lines)) {
        return;
    }
    // Stands in for text: with the margins at 12 and 40, lines fall at 16, 22, 28 and 34. Margins
    // that leave no height draw none.
    for (int y = lines.top + 4; y < lines.bottom; y += 6) {
        look::HorizontalLine(item.hDC, lines.left + 1, lines.right - 1, y, look::kBorder);
    }
}

bool CPageSetupDialog::OnMessage(UINT message, WPARAM /*wParam*/, LPARAM lParam) {
    if (message == WM_DRAWITEM && reinterpret_cast<const DRAWITEMSTRUCT*>(lParam)->CtlID == kSetupSample) {
        DrawSample(*reinterpret_cast<const DRAWITEMSTRUCT*>(lParam));
        return true;
    }
    return false;
}

}  // namespace

BOOL PageSetupDlgW(PAGESETUPDLGW* data) {
    if (!data) {
        return FALSE;
    }
    bool accept = false;
    // A prepared answer decides the result alone: no dialog opens, and the caller's structure
    // stays as it was.
    if (TakePrintAnswer(&accept)) {
        return accept;
    }
    return CPageSetupDialog(data).Choose();
}
