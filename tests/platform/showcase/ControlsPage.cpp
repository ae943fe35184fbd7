// Buttons, fields and texts in all their states.
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/controls/Slider.h"
#include "platform/controls/Static.h"
#include "platform/controls/UpDown.h"
#include "platform/user/User.h"
#include "showcase/Page.h"

namespace {

// Fills a page with standard controls, set to show their states: normal, default, disabled,
// pressed, checked, undecided, empty and filled. CreateControlsPage makes the page window and
// hands it to four functions, which add controls at fixed places. No state is kept here, and the
// handles are used just to send first settings. The order of creation matters, because it decides
// the tab order, the radio groups, the field a label leads to and the buddy of the arrows.
constexpr DWORD kStop = WS_TABSTOP, kField = WS_TABSTOP | WS_BORDER;

void AddButtons(HWND page) {
    AddHeading(page, L"Buttons", 20, 16);
    AddControl(page, WC_BUTTONW, L"&Open", kStop, 20, 40, 88, 24, 101);
    AddControl(page, WC_BUTTONW, L"Save", kStop | BS_DEFPUSHBUTTON, 116, 40, 88, 24, 102);
    AddControl(page, WC_BUTTONW, L"Disabled", WS_DISABLED, 212, 40, 88, 24);
    // BM_SETSTATE changes the look alone, so the button appears held down without sending a click.
    SendMessageW(AddControl(page, WC_BUTTONW, L"Pressed", kStop, 308, 40, 88, 24, 103), BM_SETSTATE, TRUE, 0);
    AddControl(page, WC_BUTTONW, L"Flat", kStop | BS_FLAT, 404, 40, 88, 24, 104);
}

void AddChoices(HWND page) {
    AddControl(page, WC_BUTTONW, L"Shown as", BS_GROUPBOX, 20, 84, 180, 112);
    // WS_GROUP starts the radio group, and the next two buttons join it by lacking that style.
    // Checking one by hand clears the others in the group.
    const HWND first = AddControl(page, WC_BUTTONW, L"&Shaded", kStop | WS_GROUP | BS_AUTORADIOBUTTON, 32,
                                  108, 150, 20, 110);
    SendMessageW(first, BM_SETCHECK, BST_CHECKED, 0);
    AddControl(page, WC_BUTTONW, L"&Lines only", BS_AUTORADIOBUTTON, 32, 134, 150, 20, 111);
    AddControl(page, WC_BUTTONW, L"Paper", BS_AUTORADIOBUTTON | WS_DISABLED, 32, 160, 150, 20);

    const struct {
        const wchar_t* text;
        DWORD style;
        LRESULT check;
    } boxes[] = {{L"Hidden &edges", BS_AUTOCHECKBOX, BST_CHECKED},
                 {L"&Grid", BS_AUTOCHECKBOX, BST_UNCHECKED},
                 {L"Some &parts", BS_AUTO3STATE, BST_INDETERMINATE},
                 {L"Disabled", BS_AUTOCHECKBOX | WS_DISABLED, BST_CHECKED}};
    for (int i = 0; i < 4; ++i) {
        // WS_GROUP on the first box ends the radio group above; on the others it keeps the arrow
        // keys from moving between boxes. Rows are 26 pixels apart, so the third box has y = 144
        // and id 122.
        const HWND box = AddControl(page, WC_BUTTONW, boxes[i].text, kStop | WS_GROUP | boxes[i].style, 224,
                                    92 + 26 * i, 150, 20, 120 + i);
        // BST_INDETERMINATE needs a three-state style, which is why the third box differs in
        // style.
        SendMessageW(box, BM_SETCHECK, static_cast<WPARAM>(boxes[i].check), 0);
    }
}

void AddFields(HWND page) {
    AddHeading(page, L"Fields", 20, 216);
    // A label can't take the focus, so its access key goes to the next control that can. Each
    // label must therefore be created right before its field.
    AddControl(page, WC_STATICW, L"&Name:", SS_CENTERIMAGE, 20, 240, 70, 24);
    AddControl(page, WC_EDITW, L"Gear housing, left", kField | ES_AUTOHSCROLL, 92, 240, 200, 24, 130);
    AddControl(page, WC_STATICW, L"Pass&word:", SS_CENTERIMAGE, 20, 272, 70, 24);
    AddControl(page, WC_EDITW, L"secret", kField | ES_PASSWORD | ES_AUTOHSCROLL, 92, 272, 200, 24, 131);
    AddControl(page, WC_EDITW, L"Disabled", WS_BORDER | WS_DISABLED, 92, 304, 200, 24);
    const HWND search = AddControl(page, WC_EDITW, L"", kField | ES_AUTOHSCROLL, 92, 336, 200, 24, 132);
    // The cue shows while the field is empty, and with 0 here it disappears as soon as the field
    // has the focus.
    SendMessageW(search, EM_SETCUEBANNER, 0, reinterpret_cast<LPARAM>(L"Search"));

    // The height of 200 includes the list that drops down, not just the closed field.
    const HWND unit = AddControl(page, WC_COMBOBOXW, L"", kStop | CBS_DROPDOWNLIST, 316, 240, 150, 200, 133);
    const HWND zoom = AddControl(page, WC_COMBOBOXW, L"75 %", kStop | CBS_DROPDOWN, 316, 272, 150, 200, 134);
    for (const wchar_t* text : {L"Millimetres", L"Metres", L"Inches"}) {
        SendMessageW(unit, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text));
    }
    for (const wchar_t* text : {L"50 %", L"100 %", L"200 %"}) {
        SendMessageW(zoom, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text));
    }
    // A drop-down list accepts no typed text, so an entry is selected instead, and that works only
    // once the entries exist. The zoom box is editable and may hold 75 %, which isn't in its list.
    SendMessageW(unit, CB_SETCURSEL, 0, 0);
    AddControl(page, WC_EDITW, L"", kField | ES_NUMBER, 316, 304, 70, 24, 135);
    // UDS_AUTOBUDDY picks the window created just before, so nothing may come between the number
    // field and this call. The arrows place themselves at its right edge, hence the zero size.
    const HWND arrows = AddControl(page, UPDOWN_CLASSW, L"", UDS_AUTOBUDDY | UDS_ALIGNRIGHT | UDS_SETBUDDYINT,
                                   0, 0, 0, 0, 136);
    SendMessageW(arrows, UDM_SETRANGE32, 0, 50);
    // The position is held within the range, so the range is set first. UDS_SETBUDDYINT then
    // writes 3 into the field.
    SendMessageW(arrows, UDM_SETPOS32, 0, 3);
    const HWND slider = AddControl(page, TRACKBAR_CLASSW, L"", kStop, 310, 334, 162, 30, 137);
    SendMessageW(slider, TBM_SETTICFREQ, 20, 0);
    SendMessageW(slider, TBM_SETPOS, TRUE, 40);
}

void AddTexts(HWND page) {
    AddHeading(page, L"Texts", 500, 216);
    // Without ES_AUTOHSCROLL long lines wrap at the width of the field. The text has more lines
    // than 120 pixels can hold, which gives the scroll bar something to do, and it mixes
    // right-to-left scripts with Greek and Cyrillic.
    AddControl(
        page, WC_EDITW,
        L"Length 12.50 mm\r\nWidth 5.00 mm\r\nA line that is longer than the field is wide goes on below.\r\n"
        L"\u05E9\u05DC\u05D5\u05DD \u0645\u0631\u062D\u0628\u0627 \u03B1\u03B2\u03B3 "
        L"\u0416\r\nOne\r\nmore\r\nline\r\nand the last",
        kField | ES_MULTILINE | ES_READONLY | WS_VSCROLL, 500, 240, 220, 120, 140);
    AddControl(page, WC_STATICW, L"A text that is too long for one line goes on in the next one.", SS_LEFT,
               500, 92, 220, 34);
    AddControl(page, WC_STATICW, L"", SS_ETCHEDHORZ, 500, 136, 220, 2);
    AddControl(page, WC_STATICW, L"In the middle", SS_CENTER, 500, 146, 220, 18);
    AddControl(page, WC_STATICW, L"At the right", SS_RIGHT, 500, 166, 220, 18);
}

HWND CreateControlsPage(HWND parent) {
    const HWND page = CreatePageWindow(parent);
    AddButtons(page);
    AddChoices(page);
    AddFields(page);
    AddTexts(page);
    return page;
}

const CPage page(L"Controls", 10, CreateControlsPage);

}  // namespace
