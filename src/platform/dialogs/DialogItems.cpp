// The controls of a dialog, found by number.
#include <climits>
#include <cwchar>

#include "platform/controls/Button.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/user/User.h"

LRESULT SendDlgItemMessageW(HWND dialog, int id, UINT message, WPARAM wParam, LPARAM lParam) {
    // A missing control answers 0, which the caller can't tell from a control that answers 0
    // itself.
    const HWND control = GetDlgItem(dialog, id);
    return control ? SendMessageW(control, message, wParam, lParam) : 0;
}

BOOL SetDlgItemTextW(HWND dialog, int id, LPCWSTR text) {
    return SetWindowTextW(GetDlgItem(dialog, id), text);
}

UINT GetDlgItemTextW(HWND dialog, int id, LPWSTR buffer, int size) {
    if (!buffer || size <= 0) {
        return 0;
    }
    // Emptied before the control is asked, so GetDlgItemInt below has an ended text to parse even
    // when there is no such control.
    buffer[0] = L'\0';
    return static_cast<UINT>(GetWindowTextW(GetDlgItem(dialog, id), buffer, size));
}

BOOL SetDlgItemInt(HWND dialog, int id, UINT value, BOOL isSigned) {
    // The same bits read two ways: 0xFFFFFFFF is written as "-1" when signed and as "4294967295"
    // when not.
    const std::wstring text = isSigned ? std::to_wstring(static_cast<int>(value)) : std::to_wstring(value);
    return SetDlgItemTextW(dialog, id, text.c_str());
}

UINT GetDlgItemInt(HWND dialog, int id, BOOL* translated, BOOL isSigned) {
    constexpr int kSize = 64;
    wchar_t text[kSize];
    GetDlgItemTextW(dialog, id, text, kSize);
    wchar_t* end = nullptr;
    // Read in 64 bits so that the range test below can see a number too large for 32: "4294967295"
    // passes as unsigned and fails as signed. A number beyond 64 bits is held at the limit and
    // fails both.
    const long long value = std::wcstoll(text, &end, 10);
    while (*end == L' ') {
        ++end;
    }
    const bool fits = isSigned ? value >= INT_MIN && value <= INT_MAX : value >= 0 && value <= UINT_MAX;
    const bool good = end != text && *end == L'\0' && fits;
    if (translated) {
        *translated = good;
    }
    return good ? static_cast<UINT>(value) : 0;
}

BOOL CheckDlgButton(HWND dialog, int id, UINT state) {
    const HWND control = GetDlgItem(dialog, id);
    SendMessageW(control, BM_SETCHECK, state, 0);
    return control != nullptr;
}

UINT IsDlgButtonChecked(HWND dialog, int id) {
    return static_cast<UINT>(SendDlgItemMessageW(dialog, id, BM_GETCHECK, 0, 0));
}

BOOL CheckRadioButton(HWND dialog, int first, int last, int checked) {
    for (HWND child = GetWindow(dialog, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        const int id = GetDlgCtrlID(child);
        // Only direct children with numbers from first to last are touched; the one equal to
        // checked is set and the others in the range are cleared.
        if (id >= first && id <= last) {
            SendMessageW(child, BM_SETCHECK, id == checked ? BST_CHECKED : BST_UNCHECKED, 0);
        }
    }
    return GetDlgItem(dialog, checked) != nullptr;
}
