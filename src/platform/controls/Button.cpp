#include "platform/controls/Button.h"

#include "platform/controls/ControlPicture.h"
#include "platform/controls/ControlWindow.h"
#include "platform/controls/DialogControls.h"
#include "platform/controls/Marks.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"

namespace {

class CButton : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;

    DWORD GetType() const { return GetStyle() & BS_TYPEMASK; }
    bool IsPush() const { return GetType() <= BS_DEFPUSHBUTTON || HasStyle(BS_PUSHLIKE); }
    bool IsRadio() const { return GetType() == BS_RADIOBUTTON || GetType() == BS_AUTORADIOBUTTON; }
    LRESULT GetDialogCode() const;

    void SetPressed(bool pressed);
    void SetCheck(LRESULT check);
    void OnPress(bool isDouble);
    void OnRelease(POINT point);
    void Click();
    void ClearOthersInGroup();

    void DrawByParent(HDC dc, const RECT& client, UINT action);
    void PaintPush(HDC dc, const RECT& client);
    void PaintMarked(HDC dc, const RECT& client);
    void PaintGroup(HDC dc, const RECT& client);
    void PaintFace(HDC dc, RECT rect, UINT format, COLORREF colour);

    LRESULT m_check = BST_UNCHECKED;
    bool m_pressed = false;
    HGDIOBJ m_image = nullptr;
    UINT m_imageType = IMAGE_BITMAP;
};

LRESULT CButton::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            // Only the frame of a group is painted; what lies inside belongs to the parent.
            if (GetType() == BS_GROUPBOX) {
                SetWindowLongW(m_window, GWL_EXSTYLE, GetWindowLongW(m_window, GWL_EXSTYLE) | WS_EX_TRANSPARENT);
            }
            break;
        case WM_GETDLGCODE:
            return GetDialogCode();
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            OnPress(message == WM_LBUTTONDBLCLK);
            return 0;
        case WM_MOUSEMOVE:
            if (GetCapture() == m_window) {
                const RECT client = GetClient();
                const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
                SetPressed(PtInRect(&client, point));
            }
            break;
        case WM_LBUTTONUP:
            OnRelease({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            return 0;
        case WM_CAPTURECHANGED:
            SetPressed(false);
            return 0;
        case WM_KEYDOWN:
            if (wParam == VK_SPACE) {
                SetPressed(true);
                return 0;
            }
            break;
        case WM_KEYUP:
            if (wParam == VK_SPACE && m_pressed) {
                SetPressed(false);
                Click();
                return 0;
            }
            break;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            CControlWindow::OnMessage(message, wParam, lParam);
            SetPressed(false);
            if (HasStyle(BS_NOTIFY)) {
                TellCommand(message == WM_SETFOCUS ? BN_SETFOCUS : BN_KILLFOCUS);
            }
            return 0;
        case WM_SETTEXT: {
            const LRESULT result = CControlWindow::OnMessage(message, wParam, lParam);
            Invalidate();
            return result;
        }
        case BM_CLICK:
            Click();
            return 0;
        case BM_GETCHECK:
            return m_check;
        case BM_SETCHECK:
            SetCheck(static_cast<LRESULT>(wParam));
            return 0;
        case BM_GETSTATE:
            return m_check | (m_pressed ? BST_PUSHED : 0) | (IsFocused() ? BST_FOCUS : 0);
        case BM_SETSTATE:
            SetPressed(wParam != 0);
            return 0;
        case BM_SETSTYLE:
            SetWindowLongW(
                m_window, GWL_STYLE,
                static_cast<LONG>((GetStyle() & ~0xFFFFu) | (static_cast<DWORD>(wParam) & 0xFFFF)));
            Invalidate();
            return 0;
        case BM_GETIMAGE:
            return reinterpret_cast<LRESULT>(m_image);
        case BM_SETIMAGE: {
            const auto old = reinterpret_cast<LRESULT>(m_image);
            m_imageType = static_cast<UINT>(wParam);
            m_image = reinterpret_cast<HGDIOBJ>(lParam);
            Invalidate();
            return old;
        }
        default:
            break;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

LRESULT CButton::GetDialogCode() const {
    switch (GetType()) {
        case BS_PUSHBUTTON:
            return DLGC_BUTTON | DLGC_UNDEFPUSHBUTTON;
        case BS_DEFPUSHBUTTON:
            return DLGC_BUTTON | DLGC_DEFPUSHBUTTON;
        case BS_RADIOBUTTON:
        case BS_AUTORADIOBUTTON:
            return DLGC_BUTTON | DLGC_RADIOBUTTON;
        case BS_GROUPBOX:
            return DLGC_STATIC;
        default:
            return DLGC_BUTTON;
    }
}

void CButton::SetPressed(bool pressed) {
    if (m_pressed != pressed) {
        m_pressed = pressed;
        Invalidate();
    }
}

void CButton::SetCheck(LRESULT check) {
    if (IsRadio()) {  // Tab goes to the one that is chosen
        const DWORD style = check ? GetStyle() | WS_TABSTOP : GetStyle() & ~WS_TABSTOP;
        SetWindowLongW(m_window, GWL_STYLE, static_cast<LONG>(style));
    }
    if (m_check != check) {
        m_check = check;
        Invalidate();
    }
}

// --- Mouse ---

void CButton::OnPress(bool isDouble) {
    if (GetType() == BS_GROUPBOX) {
        return;
    }
    if (isDouble && (GetType() == BS_OWNERDRAW || IsRadio() || HasStyle(BS_NOTIFY))) {
        TellCommand(BN_DOUBLECLICKED);
        return;
    }
    SetCapture(m_window);
    if (GetFocus() != m_window) {
        SetFocus(m_window);  // the old field may check its text now, and show a message
    }
    if (IsAlive() && GetCapture() == m_window) {
        SetPressed(true);
    }
}

void CButton::OnRelease(POINT point) {
    if (GetCapture() != m_window) {
        return;
    }
    const RECT client = GetClient();
    const bool clicked = m_pressed && PtInRect(&client, point);
    SetPressed(false);
    ReleaseCapture();
    if (clicked && IsAlive()) {
        Click();
    }
}

void CButton::Click() {
    switch (GetType()) {
        case BS_AUTOCHECKBOX:
            SetCheck(m_check ? BST_UNCHECKED : BST_CHECKED);
            break;
        case BS_AUTO3STATE:
            SetCheck((m_check + 1) % 3);
            break;
        case BS_AUTORADIOBUTTON:
            SetCheck(BST_CHECKED);
            ClearOthersInGroup();
            break;
        default:
            break;
    }
    TellCommand(BN_CLICKED);
}

void CButton::ClearOthersInGroup() {
    const HWND parent = GetParent(m_window);
    for (HWND other = GetNextDlgGroupItem(parent, m_window, FALSE); other && other != m_window;
         other = GetNextDlgGroupItem(parent, other, FALSE)) {
        if (SendMessageW(other, WM_GETDLGCODE, 0, 0) & DLGC_RADIOBUTTON) {
            SendMessageW(other, BM_SETCHECK, BST_UNCHECKED, 0);
        }
    }
}

// --- Painting ---

void CButton::Paint(HDC dc, const RECT& client) {
    CSelectedObject font(dc, GetFont());
    SetBkMode(dc, TRANSPARENT);
    if (GetType() == BS_OWNERDRAW) {
        DrawByParent(dc, client, ODA_DRAWENTIRE);
    } else if (GetType() == BS_GROUPBOX) {
        PaintGroup(dc, client);
    } else if (IsPush()) {
        PaintPush(dc, client);
    } else {
        PaintMarked(dc, client);
    }
}

void CButton::DrawByParent(HDC dc, const RECT& client, UINT action) {
    AskColours(dc, WM_CTLCOLORBTN);
    DRAWITEMSTRUCT item = {};
    item.CtlType = ODT_BUTTON;
    item.CtlID = static_cast<UINT>(GetId());
    item.itemAction = action;
    item.itemState = (m_pressed ? ODS_SELECTED : 0) | (IsFocused() ? ODS_FOCUS : 0) |
                     (IsWindowEnabled(m_window) ? 0 : ODS_DISABLED);
    item.hwndItem = m_window;
    item.hDC = dc;
    item.rcItem = client;
    SendMessageW(GetParent(m_window), WM_DRAWITEM, item.CtlID, reinterpret_cast<LPARAM>(&item));
}

void CButton::PaintPush(HDC dc, const RECT& client) {
    FillRect(dc, &client, AskColours(dc, WM_CTLCOLORBTN));
    const bool enabled = IsWindowEnabled(m_window), down = m_pressed || m_check == BST_CHECKED;
    const bool isDefault = GetType() == BS_DEFPUSHBUTTON && !HasStyle(BS_PUSHLIKE) && enabled;
    COLORREF fill = down ? look::kPressed : IsHot() ? look::kHot : look::kSurface;
    COLORREF border = down || (IsHot() && enabled) ? look::kAccent : look::kBorder;
    COLORREF text = look::kText;
    if (isDefault) {
        fill = m_pressed ? look::kAccentPressed : IsHot() ? look::kAccentHot : look::kAccent;
        border = fill;
        text = look::kAccentText;
    } else if (!enabled) {
        fill = look::kFace;
        border = look::kDivider;
        text = look::kTextOff;
    } else if (HasStyle(BS_FLAT) && !down && !IsHot()) {
        fill = border = CLR_NONE;
    }
    look::RoundBox(dc, client, fill, border);
    RECT inner = client;
    InflateRect(&inner, -look::kPadding / 2, -2);
    PaintFace(dc, inner, DT_CENTER, text);
    if (ShowsFocusMark()) {
        look::FocusRing(dc, client);
    }
}

void CButton::PaintMarked(HDC dc, const RECT& client) {
    FillRect(dc, &client, AskColours(dc, WM_CTLCOLORSTATIC));
    const SMarkLook state = {IsWindowEnabled(m_window) != 0, IsHot(), m_pressed};
    RECT mark = client, text = client;
    if (HasStyle(BS_LEFTTEXT)) {
        mark.left = client.right - kMarkSize;
        text.right = mark.left - look::kPadding;
    } else {
        mark.right = client.left + kMarkSize;
        text.left = mark.right + look::kPadding;
    }
    if (IsRadio()) {
        DrawRadioMark(dc, mark, m_check != BST_UNCHECKED, state);
    } else {
        DrawCheckMark(dc, mark, m_check, state);
    }
    PaintFace(dc, text, DT_LEFT, state.enabled ? GetTextColor(dc) : look::kTextOff);
    if (ShowsFocusMark()) {
        look::FocusRing(dc, {text.left - 3, text.top, text.right, text.bottom});
    }
}

void CButton::PaintGroup(HDC dc, const RECT& client) {
    const HBRUSH background = AskColours(dc, WM_CTLCOLORSTATIC);
    const std::wstring title = GetTextOf(m_window);
    RECT size = {0, 0, client.right, 0};
    DrawTextW(dc, title.empty() ? L"X" : title.c_str(), -1, &size, DT_SINGLELINE | DT_CALCRECT);
    look::RoundBox(dc, {client.left, client.top + size.bottom / 2, client.right, client.bottom}, CLR_NONE,
                   look::kBorder);
    if (title.empty()) {
        return;
    }
    RECT place = {client.left + 8, client.top, client.left + 8 + size.right + 8, client.top + size.bottom};
    FillRect(dc, &place, background);
    place.left += 4;
    SetTextColor(dc, IsWindowEnabled(m_window) ? look::kTextSoft : look::kTextOff);
    DrawTextW(dc, title.c_str(), -1, &place, DT_SINGLELINE | GetLetterFormat());
}

// The picture, or the text in the place that the style gives it.
void CButton::PaintFace(HDC dc, RECT rect, UINT format, COLORREF colour) {
    const DWORD across = GetStyle() & BS_CENTER;
    if (across) {
        format = across == BS_LEFT ? DT_LEFT : across == BS_RIGHT ? DT_RIGHT : DT_CENTER;
    }
    if (m_image && (GetStyle() & (BS_ICON | BS_BITMAP))) {
        DrawControlPicture(dc, rect, m_image, m_imageType, IsWindowEnabled(m_window) != 0);
        return;
    }
    SetTextColor(dc, colour);
    const std::wstring text = GetTextOf(m_window);
    if (!HasStyle(BS_MULTILINE)) {
        DrawTextW(dc, text.c_str(), -1, &rect, format | DT_SINGLELINE | DT_VCENTER | GetLetterFormat());
        return;
    }
    RECT size = rect;
    DrawTextW(dc, text.c_str(), -1, &size, format | DT_WORDBREAK | DT_CALCRECT);
    const int height = size.bottom - size.top;
    if (!HasStyle(BS_TOP) || HasStyle(BS_VCENTER)) {
        rect.top += (rect.bottom - rect.top - height) / 2;
    }
    DrawTextW(dc, text.c_str(), -1, &rect, format | DT_WORDBREAK | GetLetterFormat());
}

}  // namespace

void RegisterButton() {
    CControlWindow::Register<CButton>(WC_BUTTONW);
}
