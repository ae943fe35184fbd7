/*
 * Shows a message with an optional icon and one to three buttons, and returns the number of the
 * one pressed. MessageBoxW gathers text, type and buttons in an SBox, Describe makes a template
 * without positions from it, and BoxProcedure places the controls once a window exists to measure
 * the text in. The SBox stays on MessageBoxW's stack and is reached by pointer, so it must outlive
 * the dialog. Texts are recorded for tests, and an answer prepared by a test is returned before a
 * window opens.
 */
#include <algorithm>

#include "platform/controls/Button.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/DialogTemplate.h"
#include "platform/dialogs/DialogWindows.h"
#include "platform/dialogs/TestAnswers.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"
#include "platform/user/DisplaySource.h"
#include "platform/user/User.h"

namespace {

struct SButton {
    int id;
    LPCWSTR text;
};

std::vector<SButton> GetButtons(UINT type) {
    const SButton ok = {IDOK, L"OK"}, cancel = {IDCANCEL, L"Cancel"}, yes = {IDYES, L"&Yes"},
                  no = {IDNO, L"&No"};
    const SButton abort = {IDABORT, L"&Abort"}, retry = {IDRETRY, L"&Retry"}, ignore = {IDIGNORE, L"&Ignore"};
    switch (type & MB_TYPEMASK) {
        case MB_OKCANCEL:
            return {ok, cancel};
        case MB_ABORTRETRYIGNORE:
            return {abort, retry, ignore};
        case MB_YESNOCANCEL:
            return {yes, no, cancel};
        case MB_YESNO:
            return {yes, no};
        case MB_RETRYCANCEL:
            return {retry, cancel};
        // MB_OK and types without a case of their own end here, so the result is never empty;
        // BoxProcedure relies on that when it takes size() - 1.
        default:
            return {ok};
    }
}

LPCWSTR GetIconName(UINT type) {
    switch (type & MB_ICONMASK) {
        case MB_ICONERROR:
            return IDI_ERROR;
        case MB_ICONQUESTION:
            return IDI_QUESTION;
        case MB_ICONWARNING:
            return IDI_WARNING;
        case MB_ICONINFORMATION:
            return IDI_INFORMATION;
        default:
            return nullptr;
    }
}

// --- Answers of tests ---

struct SAnswer {
    std::wstring part;
    int button;
};
CTestAnswers<SAnswer> g_answers;
CTestAnswers<std::wstring> g_texts;
constexpr int kMostTexts = 200;

// Records the text whether or not an answer waits. An answer fits when its part occurs in the
// text, so an empty part fits any message. 0 tells MessageBoxW to open the window, so a prepared
// button must not be 0.
int TakeAnswer(const std::wstring& text) {
    g_texts.Add(text, kMostTexts);
    SAnswer answer;
    const bool found = g_answers.Take(
        &answer, [&](const SAnswer& one) { return text.find(one.part) != std::wstring::npos; });
    return found ? answer.button : 0;
}

// --- The window ---

constexpr int kMargin = 20, kGap = 14, kIcon = 32, kButtonWidth = 88, kButtonGap = 8, kWidestText = 460,
              kNarrowest = 240;
// These must differ from the button numbers, because BoxProcedure takes any other control in the
// box for a button.
constexpr int kTextId = 0xFFFF, kIconId = 20;

struct SBox {
    std::wstring text;
    UINT type;
    std::vector<SButton> buttons;
};

SIZE MeasureText(HWND window, const std::wstring& text) {
    const HDC dc = GetDC(window);
    const HGDIOBJ old = SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
    RECT rect = {0, 0, kWidestText, 0};
    // The flags have to suit the static that shows the text: DT_NOPREFIX goes with SS_NOPREFIX, so
    // an ampersand is measured as a visible character. Lines break at kWidestText.
    DrawTextW(dc, text.c_str(), -1, &rect, DT_CALCRECT | DT_WORDBREAK | DT_NOPREFIX | DT_EXPANDTABS);
    SelectObject(dc, old);
    ReleaseDC(window, dc);
    return {rect.right, rect.bottom};
}

// Everything takes its place from the text.
void Arrange(HWND dialog, const SBox& box) {
    const SIZE text = MeasureText(dialog, box.text);
    const bool hasIcon = GetIconName(box.type) != nullptr;
    const int textLeft = kMargin + (hasIcon ? kIcon + kGap : 0);
    const int count = static_cast<int>(box.buttons.size());
    // Two buttons take 2 * 88 + 8 = 184 pixels. With margins that is 224, so a short text leaves
    // the box at 240, and the row starts at 240 - 20 - 184 = 36.
    const int buttons = count * kButtonWidth + (count - 1) * kButtonGap;
    const int width = std::max<int>({kNarrowest, textLeft + text.cx + 1 + kMargin, buttons + 2 * kMargin});
    const int body = std::max<int>(text.cy, hasIcon ? kIcon : 0);
    const int buttonTop = kMargin + body + kMargin;
    const int height = buttonTop + look::kFieldHeight + kMargin - 4;

    ResizeDialog(dialog, width, height);
    // A text lower than the icon is centred beside it: 16 pixels next to 32 start 8 below the
    // margin. The extra pixel of width is also counted in the width of the box.
    MoveWindow(GetDlgItem(dialog, kTextId), textLeft, kMargin + (body - text.cy) / 2, text.cx + 1, text.cy,
               FALSE);
    if (hasIcon) {
        MoveWindow(GetDlgItem(dialog, kIconId), kMargin, kMargin, kIcon, kIcon, FALSE);
    }
    int left = width - kMargin - buttons;
    for (const SButton& button : box.buttons) {
        MoveWindow(GetDlgItem(dialog, button.id), left, buttonTop, kButtonWidth, look::kFieldHeight, FALSE);
        left += kButtonWidth + kButtonGap;
    }
}

INT_PTR CALLBACK BoxProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_INITDIALOG: {
            const auto& box = *reinterpret_cast<const SBox*>(lParam);
            // Kept for WM_COMMAND, which does not bring the pointer along.
            SetWindowLongPtrW(dialog, DWLP_USER, lParam);
            if (const LPCWSTR icon = GetIconName(box.type)) {
                SendMessageW(GetDlgItem(dialog, kIconId), STM_SETICON,
                             reinterpret_cast<WPARAM>(LoadIconW(nullptr, icon)), 0);
            }
            Arrange(dialog, box);
            // MB_DEFBUTTON2 is 0x100 and gives index 1. A number past the end falls to the last
            // button: MB_DEFBUTTON3 with Yes and No picks No.
            const size_t chosen = std::min<size_t>((box.type & MB_DEFMASK) >> 8, box.buttons.size() - 1);
            SendMessageW(dialog, DM_SETDEFID, static_cast<WPARAM>(box.buttons[chosen].id), 0);
            SetFocus(GetDlgItem(dialog, box.buttons[chosen].id));
            // FALSE keeps the focus just set; TRUE would let the dialog move it to the first
            // control that takes it.
            return FALSE;
        }
        case WM_COMMAND: {
            const auto& box = *reinterpret_cast<const SBox*>(GetWindowLongPtrW(dialog, DWLP_USER));
            const int id = LOWORD(wParam);
            // Escape arrives as IDCANCEL even when no such button exists. A lone button then
            // answers for it, while a Yes/No box ignores it and stays open.
            if (GetDlgItem(dialog, id) && id != kTextId && id != kIconId) {
                EndDialog(dialog, id);
            } else if (id == IDCANCEL && box.buttons.size() == 1) {
                EndDialog(dialog, box.buttons[0].id);  // Escape says "seen"
            }
            return TRUE;
        }
        default:
            return FALSE;
    }
}

SDialogTemplate Describe(const SBox& box, const wchar_t* caption) {
    SDialogTemplate data;
    data.title = caption ? caption : L"Error";
    data.extendedStyle = box.type & (MB_TOPMOST | MB_SYSTEMMODAL) ? WS_EX_TOPMOST : 0;
    if (GetIconName(box.type)) {
        data.items.push_back({WC_STATICW, L"", kIconId, WS_VISIBLE | SS_ICON | SS_CENTERIMAGE, {}});
    }
    data.items.push_back({WC_STATICW, box.text, kTextId, WS_VISIBLE | SS_LEFT | SS_NOPREFIX, {}});
    // The order here is both the tab order and the order from left to right in Arrange. The empty
    // rectangles are filled in there.
    for (const SButton& button : box.buttons) {
        data.items.push_back(
            {WC_BUTTONW, button.text, button.id, WS_VISIBLE | WS_TABSTOP | BS_PUSHBUTTON, {}});
    }
    return data;
}

// Looks through the whole tree, because a top-level window of another thread can hold children of
// this one.
bool HoldsWindowOf(DWORD thread, HWND window) {
    if (GetWindowThreadProcessId(window, nullptr) == thread) {
        return true;
    }
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (HoldsWindowOf(thread, child)) {
            return true;
        }
    }
    return false;
}

std::vector<HWND> DisableThreadWindows() {
    std::vector<HWND> disabled;
    for (const HWND window : CollectTopLevelWindows()) {
        // Windows that were already disabled are left out of the list, so MessageBoxW does not
        // enable them afterwards.
        if (IsWindowEnabled(window) && HoldsWindowOf(GetCurrentThreadId(), window)) {
            EnableWindow(window, FALSE);
            disabled.push_back(window);
        }
    }
    return disabled;
}

}  // namespace

int MessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type) {
    const SBox box = {text ? text : L"", type, GetButtons(type)};
    if (const int answer = TakeAnswer(box.text)) {
        return answer;
    }
    // Must come before the dialog is created, or the box itself would be among the disabled
    // windows.
    const std::vector<HWND> disabled = type & MB_TASKMODAL ? DisableThreadWindows() : std::vector<HWND>();
    const INT_PTR result =
        RunDialogOf(Describe(box, caption), nullptr, owner, BoxProcedure, reinterpret_cast<LPARAM>(&box));
    for (const HWND window : disabled) {
        EnableWindow(window, TRUE);
    }
    // A failed dialog gives 0 or less, and the caller sees 0.
    return result > 0 ? static_cast<int>(result) : 0;
}

void AnswerMessageBox(const std::wstring& part, int button) {
    g_answers.Add({part, button});
}

// Empties the record: a second call returns only texts shown since the first.
std::vector<std::wstring> TakeMessageBoxTexts() {
    std::vector<std::wstring> texts;
    for (std::wstring text; g_texts.Take(&text);) {
        texts.push_back(text);
    }
    return texts;
}

int ClearMessageBoxAnswers() {
    return g_answers.Clear();
}
