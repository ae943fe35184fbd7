#include "platform/controls/ComboBox.h"

#include <algorithm>

#include "platform/controls/ControlText.h"
#include "platform/controls/ControlWindow.h"
#include "platform/controls/DialogControls.h"
#include "platform/controls/DropList.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListParts.h"
#include "platform/controls/TypeAhead.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Look.h"

namespace {

constexpr int kArrowWidth = 24, kEditId = 1001;
constexpr LPCWSTR kProcedure = L"ComboBox";

class CComboBox : public CControlWindow, private CDropList::CListener {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    LRESULT OnItemMessage(UINT message, int index, LPARAM lParam);
    void Paint(HDC dc, const RECT& client) override;
    void OnFontChanged() override;
    void OnListChosen(int index) override { CloseList(true, index); }
    void OnListDismissed() override { CloseList(false, -1); }

    bool HasEdit() const { return (GetStyle() & 0x3) != CBS_DROPDOWNLIST; }
    static LRESULT CALLBACK EditProcedure(HWND edit, UINT message, WPARAM wParam, LPARAM lParam);
    void CreateEdit(LPCWSTR text);
    void PlaceEdit();
    void OpenList();
    // Takes the choice, when there is one.
    void CloseList(bool accepts, int choice);
    void Select(int index);
    void ChooseByPerson(int index);
    bool OnKey(UINT key) override;
    void OnCharacter(wchar_t character) override;

    CListTexts m_items;
    int m_selected = -1;
    HWND m_edit = nullptr;
    CDropList* m_list = nullptr;
    CTypeAhead m_typeAhead;
};

LRESULT CComboBox::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            if (HasEdit()) {
                CreateEdit(reinterpret_cast<const CREATESTRUCTW*>(lParam)->lpszName);
            }
            SetWindowPos(m_window, nullptr, 0, 0, reinterpret_cast<const CREATESTRUCTW*>(lParam)->cx,
                         look::kFieldHeight, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
            return 0;
        case WM_WINDOWPOSCHANGING:
            reinterpret_cast<WINDOWPOS*>(lParam)->cy = look::kFieldHeight;
            return 0;
        case WM_SIZE:
            PlaceEdit();
            Invalidate();
            return 0;
        case WM_DESTROY:
            if (m_list) {
                std::exchange(m_list, nullptr)->Close();
            }
            break;
        case WM_GETDLGCODE: {
            const auto* key = reinterpret_cast<const MSG*>(lParam);
            const bool ends =
                key && key->message == WM_KEYDOWN && (key->wParam == VK_RETURN || key->wParam == VK_ESCAPE);
            return DLGC_WANTARROWS | DLGC_WANTCHARS | (m_list && ends ? DLGC_WANTMESSAGE : 0);
        }
        case WM_SETFOCUS:
            if (m_edit) {
                SetFocus(m_edit);
                SendMessageW(m_edit, EM_SETSEL, 0, -1);
                return 0;
            }
            CControlWindow::OnMessage(message, wParam, lParam);
            TellCommand(CBN_SETFOCUS);
            return 0;
        case WM_KILLFOCUS:
            CloseList(false, -1);
            CControlWindow::OnMessage(message, wParam, lParam);
            if (!m_edit) {
                TellCommand(CBN_KILLFOCUS);
            }
            return 0;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            SetFocus(m_window);
            if (IsAlive()) {
                OpenList();
            }
            return 0;
        case WM_MOUSEWHEEL:
            if (!m_list && GetFocus() == m_window) {
                ChooseByPerson(
                    std::clamp(m_selected - GET_WHEEL_DELTA_WPARAM(wParam) / 120, 0, m_items.GetCount() - 1));
                return 0;
            }
            break;
        case WM_SYSKEYDOWN:  // Alt with an arrow opens the list
            if (OnKey(static_cast<UINT>(wParam))) {
                return 0;
            }
            break;
        case WM_COMMAND:
            if (m_edit && reinterpret_cast<HWND>(lParam) == m_edit) {
                switch (HIWORD(wParam)) {
                    case EN_CHANGE:
                        m_selected = m_items.Find(-1, GetTextOf(m_edit), true);
                        TellCommand(CBN_EDITCHANGE);
                        break;
                    case EN_SETFOCUS:
                    case EN_KILLFOCUS:
                        Invalidate();
                        if (HIWORD(wParam) == EN_KILLFOCUS) {
                            CloseList(false, -1);
                        }
                        if (IsAlive()) {
                            TellCommand(HIWORD(wParam) == EN_SETFOCUS ? CBN_SETFOCUS : CBN_KILLFOCUS);
                        }
                        break;
                    default:
                        break;
                }
            }
            return 0;
        case WM_SETTEXT:
        case WM_GETTEXT:
        case WM_GETTEXTLENGTH:
        case CB_LIMITTEXT:
            if (m_edit) {
                return SendMessageW(m_edit, message == CB_LIMITTEXT ? EM_LIMITTEXT : message, wParam, lParam);
            }
            if (message == WM_GETTEXT || message == WM_GETTEXTLENGTH) {
                const std::wstring text = m_selected >= 0 ? m_items.GetText(m_selected) : L"";
                return static_cast<LRESULT>(message == WM_GETTEXTLENGTH
                                                ? text.size()
                                                : CopyText(text, reinterpret_cast<LPWSTR>(lParam), wParam));
            }
            return FALSE;
        case WM_ENABLE:
            if (m_edit) {
                EnableWindow(m_edit, wParam != 0);
            }
            break;
        default:
            return OnItemMessage(message, static_cast<int>(wParam), lParam);
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

LRESULT CComboBox::OnItemMessage(UINT message, int index, LPARAM lParam) {
    const auto text = reinterpret_cast<LPCWSTR>(lParam);
    switch (message) {
        case CB_ADDSTRING:
        case CB_INSERTSTRING: {
            CloseList(false, -1);
            const int place = message == CB_ADDSTRING ? m_items.Add(text ? text : L"", HasStyle(CBS_SORT))
                                                      : m_items.Insert(index, text ? text : L"");
            m_selected += m_selected >= place ? 1 : 0;
            return place;
        }
        case CB_RESETCONTENT:
            CloseList(false, -1);
            m_items.Clear();
            Select(-1);
            return CB_OKAY;
        case CB_GETCOUNT:
            return m_items.GetCount();
        case CB_GETCURSEL:
            return m_selected;
        case CB_SETCURSEL:
            Select(m_items.Exists(index) ? index : -1);
            return m_selected;
        case CB_FINDSTRING:
        case CB_FINDSTRINGEXACT:
            return m_items.Find(index, text ? text : L"", message == CB_FINDSTRINGEXACT);
        case CB_SELECTSTRING: {
            const int found = m_items.Find(index, text ? text : L"", false);
            if (found >= 0) {
                Select(found);
            }
            return found;
        }
        case CB_SHOWDROPDOWN:
            if (index) {
                OpenList();
            } else {
                CloseList(false, -1);
            }
            return TRUE;
        case CB_GETDROPPEDSTATE:
            return m_list != nullptr;
        case CB_GETLBTEXT:
            return m_items.Exists(index) ? static_cast<LRESULT>(CopyText(m_items.GetText(index),
                                                                         reinterpret_cast<LPWSTR>(lParam),
                                                                         m_items.GetText(index).size() + 1))
                                         : CB_ERR;
        case CB_GETLBTEXTLEN:
            return m_items.Exists(index) ? static_cast<LRESULT>(m_items.GetText(index).size()) : CB_ERR;
        case CB_GETITEMDATA:
            return m_items.Exists(index) ? m_items.GetData(index) : CB_ERR;
        case CB_SETITEMDATA:
            if (!m_items.Exists(index)) {
                return CB_ERR;
            }
            m_items.SetData(index, lParam);
            return CB_OKAY;
        case CB_DELETESTRING:
            if (!m_items.Exists(index)) {
                return CB_ERR;
            }
            CloseList(false, -1);
            m_items.Remove(index);
            Select(m_selected == index ? -1 : m_selected - (m_selected > index ? 1 : 0));
            return m_items.GetCount();
        default:
            return CControlWindow::OnMessage(message, static_cast<WPARAM>(index), lParam);
    }
}

// --- The text field ---

// Keys for the list arrive at the text field, which hands them on.
LRESULT CALLBACK CComboBox::EditProcedure(HWND edit, UINT message, WPARAM wParam, LPARAM lParam) {
    const HWND combo = GetParent(edit);
    const auto procedure = reinterpret_cast<WNDPROC>(GetPropW(edit, kProcedure));
    const auto* key = reinterpret_cast<const MSG*>(lParam);
    switch (message) {
        case WM_GETDLGCODE: {
            const bool ends =
                key && key->message == WM_KEYDOWN && (key->wParam == VK_RETURN || key->wParam == VK_ESCAPE);
            const bool isOpen = SendMessageW(combo, CB_GETDROPPEDSTATE, 0, 0) != 0;
            return CallWindowProcW(procedure, edit, message, wParam, lParam) |
                   (ends && isOpen ? DLGC_WANTMESSAGE : 0);
        }
        case WM_KEYDOWN:
        case WM_SYSKEYDOWN:
            if (wParam == VK_UP || wParam == VK_DOWN || wParam == VK_PRIOR || wParam == VK_NEXT ||
                wParam == VK_F4 || wParam == VK_RETURN || wParam == VK_ESCAPE) {
                return SendMessageW(combo, message, wParam, lParam);
            }
            break;
        case WM_NCDESTROY:
            RemovePropW(edit, kProcedure);
            break;
        default:
            break;
    }
    return CallWindowProcW(procedure, edit, message, wParam, lParam);
}

void CComboBox::CreateEdit(LPCWSTR text) {
    m_edit =
        CreateWindowExW(0, WC_EDITW, text, WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL, 0, 0, 10, 10, m_window,
                        reinterpret_cast<HMENU>(static_cast<uintptr_t>(kEditId)), nullptr, nullptr);
    SetPropW(m_edit, kProcedure, reinterpret_cast<HANDLE>(GetWindowLongPtrW(m_edit, GWLP_WNDPROC)));
    SetWindowLongPtrW(m_edit, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&EditProcedure));
}

void CComboBox::PlaceEdit() {
    if (m_edit) {
        const RECT client = GetClient();
        SetWindowPos(m_edit, nullptr, 2, 2, client.right - kArrowWidth - 2, client.bottom - 4,
                     SWP_NOZORDER | SWP_NOACTIVATE);
    }
}

void CComboBox::OnFontChanged() {
    if (m_edit) {
        SendMessageW(m_edit, WM_SETFONT, reinterpret_cast<WPARAM>(GetFont()), TRUE);
    }
}

// --- The list ---

void CComboBox::OpenList() {
    if (m_list || m_items.GetCount() == 0) {
        return;
    }
    TellCommand(CBN_DROPDOWN);  // the parent may fill it now
    if (!IsAlive() || m_list || m_items.GetCount() == 0) {
        return;
    }
    RECT place;
    GetWindowRect(m_window, &place);
    m_list = CDropList::Open({m_window, place, GetFont(), &m_items, m_selected, this, true});
    Invalidate();
}

void CComboBox::CloseList(bool accepts, int choice) {
    if (!m_list) {
        return;
    }
    std::exchange(m_list, nullptr)->Close();
    Invalidate();
    TellCommand(CBN_CLOSEUP);
    if (accepts && IsAlive()) {
        ChooseByPerson(choice);
    }
}

void CComboBox::Select(int index) {
    m_selected = index;
    if (m_edit) {
        SetWindowTextW(m_edit, index >= 0 ? m_items.GetText(index).c_str() : L"");
        m_selected = index;
        SendMessageW(m_edit, EM_SETSEL, 0, -1);
    }
    Invalidate();
}

void CComboBox::ChooseByPerson(int index) {
    if (m_items.Exists(index) && index != m_selected) {
        Select(index);
        if (IsAlive()) {
            TellCommand(CBN_SELCHANGE);
        }
    }
}

bool CComboBox::OnKey(UINT key) {
    const bool alt = GetKeyState(VK_MENU) < 0;
    if (key == VK_F4 || (alt && (key == VK_DOWN || key == VK_UP))) {
        if (m_list) {
            CloseList(true, m_list->GetChoice());
        } else {
            OpenList();
        }
        return true;
    }
    const int at = m_list ? m_list->GetChoice() : m_selected;
    if (key == VK_RETURN || key == VK_ESCAPE) {
        CloseList(key == VK_RETURN, at);
        return true;
    }
    const int row = FindRowByKey(key, at, m_items.GetCount(), m_list ? m_list->GetPageSize() : 8);
    if (row >= 0 && m_list) {
        m_list->SetChoice(row);
    } else {
        ChooseByPerson(row);
    }
    return row >= 0;
}

void CComboBox::OnCharacter(wchar_t character) {
    if (character < L' ') {
        return;
    }
    const int at = m_list ? m_list->GetChoice() : m_selected;
    const bool next = m_typeAhead.Type(character, GetMessageTime());
    const int found = m_items.Find(next ? at : at - 1, m_typeAhead.GetTyped(), false);
    if (found >= 0 && m_list) {
        m_list->SetChoice(found);
    } else {
        ChooseByPerson(found);
    }
}

// --- Painting ---

void CComboBox::Paint(HDC dc, const RECT& client) {
    const bool enabled = IsWindowEnabled(m_window) != 0;
    const bool active = m_list || (m_edit ? GetFocus() == m_edit : ShowsFocusMark());
    FillRect(dc, &client, AskColours(dc, WM_CTLCOLORSTATIC));
    look::RoundBox(dc, client,
                   !enabled             ? look::kFace
                   : IsHot() && !m_edit ? look::kHot
                                        : look::kSurface,
                   active    ? look::kAccent
                   : enabled ? look::kBorder
                             : look::kDivider);
    const RECT arrow = {client.right - kArrowWidth, client.top, client.right, client.bottom};
    look::Glyph(dc, arrow, look::EGlyph::ChevronDown, enabled ? look::kTextSoft : look::kTextOff);
    if (!m_edit && m_selected >= 0) {
        CSelectedObject font(dc, GetFont());
        SetBkMode(dc, TRANSPARENT);
        SetTextColor(dc, enabled ? look::kText : look::kTextOff);
        RECT text = {client.left + look::kPadding + 1, client.top, arrow.left, client.bottom};
        DrawTextW(dc, m_items.GetText(m_selected).c_str(), -1, &text,
                  DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
}

}  // namespace

void RegisterComboBox() {
    CControlWindow::Register<CComboBox>(WC_COMBOBOXW);
}
