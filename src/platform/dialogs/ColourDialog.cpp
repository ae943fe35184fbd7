#include <algorithm>
#include <cwchar>

#include "platform/controls/Button.h"
#include "platform/controls/ControlWindow.h"
#include "platform/controls/Edit.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/ColourPicker.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/dialogs/DialogAnswers.h"
#include "platform/dialogs/DialogWindow.h"
#include "platform/dialogs/TestAnswers.h"
#include "platform/gdi/Look.h"

namespace {

enum EItem { kPicker = 100, kSample, kHex, kHexLabel, kCustomLabel, kAdd, kBasic = 200, kCustom = 300 };
constexpr int kColumns = 8, kCustomCount = 16, kSwatch = 24, kSwatchGap = 4, kMargin = 14, kGap = 12;

// Greys, then each hue light, full and dark.
constexpr COLORREF kBasicColours[] = {
    RGB(0, 0, 0),       RGB(64, 64, 64),    RGB(112, 112, 112), RGB(160, 160, 160), RGB(192, 192, 192),
    RGB(217, 217, 217), RGB(240, 240, 240), RGB(255, 255, 255), RGB(255, 179, 179), RGB(255, 209, 163),
    RGB(255, 243, 163), RGB(189, 236, 182), RGB(166, 233, 232), RGB(173, 203, 255), RGB(205, 186, 255),
    RGB(255, 184, 230), RGB(230, 25, 25),   RGB(245, 130, 20),  RGB(250, 210, 20),  RGB(40, 167, 69),
    RGB(20, 178, 178),  RGB(31, 111, 235),  RGB(122, 70, 220),  RGB(219, 39, 150),  RGB(140, 10, 10),
    RGB(153, 76, 0),    RGB(140, 112, 0),   RGB(18, 92, 36),    RGB(0, 98, 98),     RGB(14, 56, 133),
    RGB(66, 30, 130),   RGB(122, 14, 82)};
constexpr int kBasicCount = sizeof kBasicColours / sizeof *kBasicColours;

class CColourDialog : public CDialogWindow {
public:
    explicit CColourDialog(CHOOSECOLORW* data)
        : m_data(data), m_colour(data->Flags & CC_RGBINIT ? data->rgbResult : 0) {}
    bool Choose();

private:
    bool OnInit() override;
    void OnCommand(int id, UINT code) override;
    bool OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

    COLORREF GetSwatch(int id) const {
        return id >= kCustom ? m_custom[id - kCustom] : kBasicColours[id - kBasic];
    }
    void SetColour(COLORREF colour, int source);
    void DrawSwatch(const DRAWITEMSTRUCT& item) const;
    void ReadHex();

    CHOOSECOLORW* m_data;
    COLORREF m_colour;
    COLORREF m_custom[kCustomCount] = {};
    int m_nextCustom = 0;
    bool m_showing = false;
};

bool CColourDialog::Choose() {
    // Callers begin with nothing but zeros: places that wait for a colour.
    const COLORREF* own = m_data->lpCustColors;
    const bool isFilled =
        own && std::any_of(own, own + kCustomCount, [](COLORREF colour) { return colour != 0; });
    for (int i = 0; i < kCustomCount; ++i) {
        m_custom[i] = isFilled ? own[i] : look::kSurface;
    }
    SDialogTemplate data;
    data.title = L"Colour";
    constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP;
    for (int i = 0; i < kBasicCount; ++i) {
        data.items.push_back({WC_BUTTONW,
                              L"",
                              kBasic + i,
                              WS_VISIBLE | BS_OWNERDRAW | (i == 0 ? WS_TABSTOP | WS_GROUP : 0),
                              {}});
    }
    data.items.push_back({WC_STATICW, L"Own colours", kCustomLabel, WS_VISIBLE | WS_GROUP | SS_LEFT, {}});
    for (int i = 0; i < kCustomCount; ++i) {
        data.items.push_back({WC_BUTTONW,
                              L"",
                              kCustom + i,
                              WS_VISIBLE | BS_OWNERDRAW | (i == 0 ? WS_TABSTOP | WS_GROUP : 0),
                              {}});
    }
    data.items.push_back({WC_COLOURPICKERW, L"", kPicker, kStop | WS_GROUP, {}});
    data.items.push_back({WC_STATICW, L"", kSample, WS_VISIBLE | SS_OWNERDRAW, {}});
    data.items.push_back({WC_STATICW, L"&Hex:", kHexLabel, WS_VISIBLE | SS_LEFT | SS_CENTERIMAGE, {}});
    data.items.push_back({WC_EDITW, L"", kHex, kStop | WS_BORDER, {}});
    data.items.push_back({WC_BUTTONW, L"&Keep", kAdd, kStop, {}});
    data.items.push_back({WC_BUTTONW, L"OK", IDOK, kStop | BS_DEFPUSHBUTTON, {}});
    data.items.push_back({WC_BUTTONW, L"Cancel", IDCANCEL, kStop, {}});
    const auto hook = m_data->Flags & CC_ENABLEHOOK ? m_data->lpfnHook : nullptr;
    return Run(m_data->hwndOwner, data, hook, reinterpret_cast<LPARAM>(m_data)) == IDOK;
}

bool CColourDialog::OnInit() {
    constexpr int kStep = kSwatch + kSwatchGap, kPickerSize = 200, kButton = 84, kRow = look::kFieldHeight;
    const auto placeSwatches = [this](int first, int count, int top) {
        for (int i = 0; i < count; ++i) {
            Place(first + i, kMargin + i % kColumns * kStep, top + i / kColumns * kStep, kSwatch, kSwatch);
        }
        return top + (count + kColumns - 1) / kColumns * kStep;
    };
    const int labelTop = placeSwatches(kBasic, kBasicCount, kMargin) + 6;
    Place(kCustomLabel, kMargin, labelTop, kColumns * kStep, 16);
    const int leftBottom = placeSwatches(kCustom, kCustomCount, labelTop + 20);
    const int left = kMargin + kColumns * kStep + kGap, width = kPickerSize + 28, right = left + width;
    const int bottom = std::max(leftBottom, kMargin + kPickerSize + kRow + kGap);
    const int fieldTop = bottom - kRow - kSwatchGap;
    Place(kPicker, left, kMargin, width, fieldTop - kGap - kMargin);
    Place(kSample, left, fieldTop, 40, kRow);
    Place(kHexLabel, left + 50, fieldTop, 34, kRow);
    Place(kHex, left + 84, fieldTop, 72, kRow);
    Place(kAdd, right - 64, fieldTop, 64, kRow);
    const int buttonTop = bottom + kGap;
    Place(IDOK, right - 2 * kButton - 8, buttonTop, kButton, kRow);
    Place(IDCANCEL, right - kButton, buttonTop, kButton, kRow);
    SetClientSize(right + kMargin, buttonTop + kRow + kMargin);
    Send(kHex, EM_LIMITTEXT, 7);
    SetColour(m_colour, 0);
    SetFocus(GetItem(kPicker));
    return false;
}

// source: the control that shows the colour already.
void CColourDialog::SetColour(COLORREF colour, int source) {
    m_colour = colour;
    m_showing = true;
    if (source != kPicker) {
        Send(kPicker, CPM_SETCOLOUR, colour);
    }
    if (source != kHex) {
        wchar_t text[16];
        std::swprintf(text, 16, L"#%02X%02X%02X", GetRValue(colour), GetGValue(colour), GetBValue(colour));
        SetItemText(kHex, text);
    }
    m_showing = false;
    InvalidateRect(GetItem(kSample), nullptr, FALSE);
}

void CColourDialog::ReadHex() {
    std::wstring text = GetItemText(kHex);
    text.erase(0, text.compare(0, 1, L"#") == 0 ? 1 : 0);
    wchar_t* end = nullptr;
    const unsigned long value = std::wcstoul(text.c_str(), &end, 16);
    if (text.size() == 6 && !*end) {
        SetColour(RGB(value >> 16, value >> 8, value), kHex);
    }
}

void CColourDialog::OnCommand(int id, UINT code) {
    if (id >= kBasic && id < kCustom + kCustomCount) {
        if (code == BN_CLICKED || code == BN_DOUBLECLICKED) {
            SetColour(GetSwatch(id), 0);
        }
        return;
    }
    switch (id) {
        case kPicker:
            return SetColour(static_cast<COLORREF>(Send(kPicker, CPM_GETCOLOUR)), kPicker);
        case kHex:
            if (code == EN_CHANGE && !m_showing) {
                ReadHex();
            }
            return;
        case kAdd:
            m_custom[m_nextCustom] = m_colour;
            InvalidateRect(GetItem(kCustom + m_nextCustom), nullptr, FALSE);
            m_nextCustom = (m_nextCustom + 1) % kCustomCount;
            return;
        case IDOK: {
            m_data->rgbResult = m_colour;
            const bool hooked = (m_data->Flags & CC_ENABLEHOOK) && m_data->lpfnHook;
            if (hooked && m_data->lpfnHook(m_dialog, RegisterWindowMessageW(COLOROKSTRINGW), 0,
                                           reinterpret_cast<LPARAM>(m_data))) {
                return;
            }
            for (int i = 0; m_data->lpCustColors && i < kCustomCount; ++i) {
                m_data->lpCustColors[i] = m_custom[i];
            }
            return End(IDOK);
        }
        case IDCANCEL:
            return End(IDCANCEL);
        default:
            return;
    }
}

void CColourDialog::DrawSwatch(const DRAWITEMSTRUCT& item) const {
    const int id = static_cast<int>(item.CtlID);
    FillRect(item.hDC, &item.rcItem, GetSysColorBrush(COLOR_BTNFACE));
    look::RoundBox(item.hDC, item.rcItem, id == kSample ? m_colour : GetSwatch(id), look::kBorder);
    if (item.itemState & ODS_FOCUS) {
        look::FocusRing(item.hDC, item.rcItem);
    }
}

bool CColourDialog::OnMessage(UINT message, WPARAM /*wParam*/, LPARAM lParam) {
    if (message == WM_DRAWITEM) {
        DrawSwatch(*reinterpret_cast<const DRAWITEMSTRUCT*>(lParam));
        return true;
    }
    return false;
}

struct SAnswer {
    bool accept;
    COLORREF colour;
};
CTestAnswers<SAnswer> g_answers;

}  // namespace

BOOL ChooseColorW(CHOOSECOLORW* data) {
    if (!data) {
        return FALSE;
    }
    SAnswer answer;
    if (g_answers.Take(&answer)) {
        data->rgbResult = answer.accept ? answer.colour : data->rgbResult;
        return answer.accept;
    }
    RegisterColourPicker();
    const COLORREF before = data->rgbResult;
    const bool chosen = CColourDialog(data).Choose();
    data->rgbResult = chosen ? data->rgbResult : before;
    return chosen;
}

void AnswerColorDialog(bool accept, COLORREF colour) {
    g_answers.Add({accept, colour});
}

int ClearColourAnswers() {
    return g_answers.Clear();
}
