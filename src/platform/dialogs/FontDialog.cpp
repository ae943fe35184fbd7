/*
 * Lets a person pick a font and hands it back in the caller's CHOOSEFONTW. The dialog keeps the
 * choice in m_font and m_points; a change in a list or a valid size updates them and redraws the
 * sample, and OK copies them out. The size field leads: a pick in the size list only writes its
 * text there, and the field's change notice does the rest. Sizes are tenths of a point, turned
 * into pixels at 96 to the inch. An answer queued by a test replaces the window.
 */
#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>
#include <cwchar>

#include "platform/controls/Button.h"
#include "platform/controls/ControlText.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListBox.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/dialogs/DialogAnswers.h"
#include "platform/dialogs/DialogWindow.h"
#include "platform/dialogs/TestAnswers.h"
#include "platform/gdi/Gdi.h"
#include "platform/kernel/Utf8.h"

namespace {

enum EItem { kFaces = 100, kStyles, kSize, kSizes, kSample };
constexpr int kStyleTextSize = 64;

struct SStyle {
    const wchar_t* name;
    LONG weight;
    BYTE italic;
};
// The row number is 2 for bold plus 1 for italic. The style list box is unsorted, so its index is
// the same number; other row orders would break OnInit and ReadLists.
constexpr SStyle kStyleList[] = {{L"Regular", FW_NORMAL, 0},
                                 {L"Italic", FW_NORMAL, 1},
                                 {L"Bold", FW_BOLD, 0},
                                 {L"Bold Italic", FW_BOLD, 1}};
constexpr const wchar_t* kSizeList[] = {L"6",  L"7",  L"8",  L"9",  L"10", L"11", L"12", L"14", L"16",
                                        L"18", L"20", L"24", L"28", L"32", L"36", L"48", L"72"};

std::vector<std::wstring> GetFaces() {
    PangoFontFamily** families = nullptr;
    int count = 0;
    pango_font_map_list_families(pango_cairo_font_map_get_default(), &families, &count);
    std::vector<std::wstring> faces;
    faces.reserve(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i) {
        faces.push_back(FromUtf8(pango_font_family_get_name(families[i])));
    }
    // Frees the array alone; the families in it belong to Pango's font map.
    g_free(families);
    return faces;
}

std::wstring FormatPoints(int tenths) {
    return std::to_wstring(tenths / 10) + (tenths % 10 ? L"." + std::to_wstring(tenths % 10) : L"");
}

// 0 when the text is no size.
int ReadPoints(std::wstring text) {
    // A decimal comma counts as a point, so "10,5" gives 105. Empty text parses as 0, which is
    // below the least size, and letters after the number leave *end nonzero.
    std::replace(text.begin(), text.end(), L',', L'.');
    wchar_t* end = nullptr;
    const double value = std::wcstod(text.c_str(), &end);
    return *end == L'\0' && value >= 1 && value <= 999 ? static_cast<int>(std::lround(value * 10)) : 0;
}

int GetHeight(int points) {
    return MulDiv(points, 96, 720);
}

// Tenths of a point; whole points where they give the same height.
int GetPoints(LONG height) {
    const int pixels = height ? std::abs(height) : GetHeight(90);
    // 12 pixels give 9 points, which turn back into 12, so the result is 90. 14 pixels round to 11
    // points, but those make 15 pixels, so the finer 105 is returned.
    const int whole = MulDiv(pixels, 72, 96) * 10;
    return GetHeight(whole) == pixels ? whole : MulDiv(pixels, 720, 96);
}

class CFontDialog : public CDialogWindow {
public:
    explicit CFontDialog(CHOOSEFONTW* data) : m_data(data) {
        if ((data->Flags & CF_INITTOLOGFONTSTRUCT) && data->lpLogFont) {
            m_font = *data->lpLogFont;
        } else {
            GetObjectW(GetStockObject(DEFAULT_GUI_FONT), sizeof m_font, &m_font);
        }
        m_points = GetPoints(m_font.lfHeight);
    }
    ~CFontDialog() override { DeleteObject(m_sampleFont); }
    bool Choose();

private:
    bool OnInit() override;
    void OnCommand(int id, UINT code) override;
    void ReadLists();
    void ShowSample();
    int SelectText(int list, const std::wstring& text);

    CHOOSEFONTW* m_data;
    LOGFONTW m_font = {};
    int m_points = 90;  // tenths
    int m_style = 0;
    HFONT m_sampleFont = nullptr;
};

bool CFontDialog::Choose() {
    SDialogTemplate data;
    data.title = L"Font";
    data.size = {270, 190};
    constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP, kLabel = WS_VISIBLE | SS_LEFT;
    // Without LBS_NOTIFY the lists would send no LBN_SELCHANGE, and OnCommand would miss each
    // pick.
    constexpr DWORD kList = kStop | WS_BORDER | WS_VSCROLL | LBS_NOTIFY;
    data.items = {{WC_STATICW, L"&Font:", -1, kLabel, {8, 8, 116, 9}},
                  {WC_LISTBOXW, L"", kFaces, kList | LBS_SORT, {8, 19, 116, 92}},
                  {WC_STATICW, L"S&tyle:", -1, kLabel, {130, 8, 74, 9}},
                  {WC_LISTBOXW, L"", kStyles, kList, {130, 19, 74, 92}},
                  {WC_STATICW, L"&Size:", -1, kLabel, {210, 8, 52, 9}},
                  {WC_EDITW, L"", kSize, kStop | WS_BORDER | ES_AUTOHSCROLL, {210, 19, 52, 14}},
                  {WC_LISTBOXW, L"", kSizes, kList, {210, 36, 52, 75}},
                  {WC_STATICW,
                   L"AaBbYyZz 123",
                   kSample,
                   WS_VISIBLE | SS_CENTER | SS_CENTERIMAGE | SS_NOPREFIX,
                   {8, 116, 254, 44}},
                  {WC_BUTTONW, L"OK", IDOK, kStop | BS_DEFPUSHBUTTON, {158, 168, 50, 14}},
                  {WC_BUTTONW, L"Cancel", IDCANCEL, kStop, {212, 168, 50, 14}}};
    const auto hook = m_data->Flags & CF_ENABLEHOOK ? m_data->lpfnHook : nullptr;
    return Run(m_data->hwndOwner, data, hook, reinterpret_cast<LPARAM>(m_data)) == IDOK;
}

int CFontDialog::SelectText(int list, const std::wstring& text) {
    // The search from -1 covers the whole list. A text that is not there, such as "10.5" among the
    // sizes, gives LB_ERR, and LB_SETCURSEL with that value clears the selection.
    const auto index = static_cast<int>(
        Send(list, LB_FINDSTRINGEXACT, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(text.c_str())));
    Send(list, LB_SETCURSEL, static_cast<WPARAM>(index));
    return index;
}

bool CFontDialog::OnInit() {
    for (const std::wstring& face : GetFaces()) {
        Send(kFaces, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(face.c_str()));
    }
    for (const SStyle& style : kStyleList) {
        Send(kStyles, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(style.name));
    }
    for (const wchar_t* size : kSizeList) {
        Send(kSizes, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(size));
    }
    SelectText(kFaces, m_font.lfFaceName);
    // A weight of 600 with italics gives 2 + 1 = 3, Bold Italic. m_font keeps the 600 until a pick
    // in the face or style list makes ReadLists write the row's weight.
    m_style = (m_font.lfWeight > FW_MEDIUM ? 2 : 0) + (m_font.lfItalic ? 1 : 0);
    Send(kStyles, LB_SETCURSEL, static_cast<WPARAM>(m_style));
    SetItemText(kSize, FormatPoints(m_points));
    ShowSample();
    return true;
}

void CFontDialog::ReadLists() {
    // With no face selected both calls give LB_ERR, so the length test fails and m_font keeps the
    // name it came with, even one that is not installed.
    const LRESULT face = Send(kFaces, LB_GETCURSEL),
                  length = Send(kFaces, LB_GETTEXTLEN, static_cast<WPARAM>(face));
    if (length > 0) {
        std::wstring name(static_cast<size_t>(length) + 1, L'\0');
        Send(kFaces, LB_GETTEXT, static_cast<WPARAM>(face), reinterpret_cast<LPARAM>(name.data()));
        name.pop_back();  // the closing zero
        CopyText(name, m_font.lfFaceName, LF_FACESIZE);
    }
    // No selection comes back as -1 and becomes 0, Regular, so the number always fits kStyleList.
    m_style = static_cast<int>(std::clamp<LRESULT>(Send(kStyles, LB_GETCURSEL), 0, 3));
    m_font.lfWeight = kStyleList[m_style].weight;
    m_font.lfItalic = kStyleList[m_style].italic;
}

void CFontDialog::ShowSample() {
    m_font.lfHeight = -GetHeight(m_points);
    const HFONT font = CreateFontIndirectW(&m_font);
    Send(kSample, WM_SETFONT, reinterpret_cast<WPARAM>(font), TRUE);
    // The static draws with the font it was given without owning it, so the old one is deleted
    // only after the new one is in place. The destructor deletes the last.
    DeleteObject(std::exchange(m_sampleFont, font));
}

void CFontDialog::OnCommand(int id, UINT code) {
    switch (id) {
        case kFaces:
        case kStyles:
            if (code == LBN_SELCHANGE) {
                ReadLists();
                ShowSample();
            }
            return;
        case kSizes:
            if (code == LBN_SELCHANGE) {
                // Changes the field's text and nothing else; m_points and the sample follow
                // through EN_CHANGE. SelectText sends no LBN_SELCHANGE in return, so the two cases
                // do not call each other endlessly.
                SetItemText(kSize, kSizeList[Send(kSizes, LB_GETCURSEL)]);
            }
            return;
        case kSize:
            if (code == EN_CHANGE) {
                const int points = ReadPoints(GetItemText(kSize));
                // A text that is no size greys OK and leaves m_points and the sample at the last
                // good value.
                EnableWindow(GetItem(IDOK), points > 0);
                if (points > 0) {
                    m_points = points;
                    SelectText(kSizes, FormatPoints(points));
                    ShowSample();
                }
            }
            return;
        // m_font is complete at this point, since ShowSample has already put the height for
        // m_points into it.
        case IDOK:
            if (m_data->lpLogFont) {
                *m_data->lpLogFont = m_font;
            }
            m_data->iPointSize = m_points;
            CopyText(kStyleList[m_style].name, m_data->lpszStyle, kStyleTextSize);
            return End(IDOK);
        case IDCANCEL:
            return End(IDCANCEL);
        default:
            return;
    }
}

struct SAnswer {
    bool accept;
    LOGFONTW font;
};
CTestAnswers<SAnswer> g_answers;

}  // namespace

BOOL ChooseFontW(CHOOSEFONTW* data) {
    if (!data) {
        return FALSE;
    }
    SAnswer answer;
    if (!g_answers.Take(&answer)) {
        return CFontDialog(data).Choose();
    }
    // A prepared font is copied only when the caller gave a place for it; the return value tells
    // of acceptance either way.
    if (answer.accept && data->lpLogFont) {
        *data->lpLogFont = answer.font;
        data->iPointSize = GetPoints(answer.font.lfHeight);
    }
    return answer.accept;
}

void AnswerFontDialog(const LOGFONTW* font) {
    // A null font stands for Cancel. The font is stored by value, so the caller's need not live
    // on.
    g_answers.Add({font != nullptr, font ? *font : LOGFONTW{}});
}

int ClearFontAnswers() {
    return g_answers.Clear();
}
