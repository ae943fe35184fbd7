#include "platform/dialogs/PathField.h"

#include "platform/controls/Edit.h"
#include "platform/dialogs/Dialogs.h"

namespace {

constexpr LPCWSTR kProperty = L"PathField";

}  // namespace

void CPathField::Attach(HWND edit, FSuggest suggest) {
    m_edit = edit;
    m_suggest = std::move(suggest);
    SetPropW(edit, kProperty, this);
    m_previous = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(edit, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&Procedure)));
}

void CPathField::Detach() {
    CloseList();
    if (m_edit && IsWindow(m_edit)) {
        SetWindowLongPtrW(m_edit, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(m_previous));
        RemovePropW(m_edit, kProperty);
    }
    m_edit = nullptr;
}

LRESULT CALLBACK CPathField::Procedure(HWND edit, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* self = static_cast<CPathField*>(GetPropW(edit, kProperty));
    if (!self) {
        return DefWindowProcW(edit, message, wParam, lParam);
    }
    const WNDPROC previous = self->m_previous;
    switch (message) {
        case WM_GETDLGCODE: {  // with an open list, these keys belong to it
            const auto* key = reinterpret_cast<const MSG*>(lParam);
            const bool ours = self->m_list && key && key->message == WM_KEYDOWN &&
                              (key->wParam == VK_RETURN || key->wParam == VK_ESCAPE || key->wParam == VK_TAB);
            return CallWindowProcW(previous, edit, message, wParam, lParam) | (ours ? DLGC_WANTMESSAGE : 0);
        }
        case WM_KEYDOWN:
            if (self->OnKey(static_cast<UINT>(wParam))) {
                return 0;
            }
            break;
        case WM_CHAR: {
            self->m_typing = wParam >= ' ';
            const LRESULT result = CallWindowProcW(previous, edit, message, wParam, lParam);
            if (IsWindow(edit)) {
                self->m_typing = false;
            }
            return result;
        }
        case WM_KILLFOCUS:
            self->CloseList();
            break;
        case WM_DESTROY:
            self->Detach();
            break;
        default:
            break;
    }
    return CallWindowProcW(previous, edit, message, wParam, lParam);
}

void CPathField::OnChange() {
    CloseList();
    if (!m_typing) {
        return;
    }
    wchar_t typed[MAX_PATH];
    GetWindowTextW(m_edit, typed, MAX_PATH);
    m_texts.Clear();
    for (std::wstring& text : m_suggest(typed)) {
        m_texts.Insert(-1, std::move(text));
    }
    const bool onlySame = m_texts.GetCount() == 1 && m_texts.GetText(0) == typed;
    if (m_texts.GetCount() > 0 && !onlySame) {
        RECT place;
        GetWindowRect(m_edit, &place);
        const auto font = reinterpret_cast<HFONT>(SendMessageW(m_edit, WM_GETFONT, 0, 0));
        m_list = CDropList::Open({m_edit, place, font, &m_texts, -1, this, false});
    }
}

void CPathField::CloseList() {
    if (m_list) {
        std::exchange(m_list, nullptr)->Close();
    }
}

void CPathField::OnListChosen(int index) {
    const std::wstring text = m_texts.GetText(index);
    CloseList();
    SetWindowTextW(m_edit, text.c_str());
    SendMessageW(m_edit, EM_SETSEL, text.size(), static_cast<LPARAM>(text.size()));
}

bool CPathField::OnKey(UINT key) {
    if (!m_list) {
        return false;
    }
    const int count = m_texts.GetCount(), choice = m_list->GetChoice();
    switch (key) {
        case VK_DOWN:
            m_list->SetChoice(choice + 1 < count ? choice + 1 : 0);
            return true;
        case VK_UP:
            m_list->SetChoice(choice > 0 ? choice - 1 : count - 1);
            return true;
        case VK_TAB:
            OnListChosen(choice < 0 ? 0 : choice);
            return true;
        case VK_RETURN:
            if (choice >= 0) {
                OnListChosen(choice);
                return true;
            }
            CloseList();
            PostMessageW(GetParent(m_edit), WM_COMMAND, IDOK, 0);  // what was typed counts
            return true;
        case VK_ESCAPE:
            CloseList();
            return true;
        default:
            return false;
    }
}
