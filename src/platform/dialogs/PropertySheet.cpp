#include <algorithm>
#include <memory>

#include "platform/controls/Button.h"
#include "platform/controls/Tab.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/dialogs/DialogWindow.h"
#include "platform/dialogs/DialogWindows.h"
#include "platform/gdi/Look.h"
#include "platform/kernel/Resources.h"

namespace {

constexpr int kMargin = 12, kGap = 8, kButtonWidth = 88, kRow = look::kFieldHeight, kTabHeight = 28,
              kTextSize = 256;

struct SPage {
    PROPSHEETPAGEW data;
    SDialogTemplate dialog;
    HWND window = nullptr;  // none until it is first shown
};

class CPropertySheet : public CDialogWindow {
public:
    explicit CPropertySheet(const PROPSHEETHEADERW& header) : m_header(header) {
        for (UINT i = 0; i < header.nPages; ++i) {
            m_pages.emplace_back(reinterpret_cast<SPage*>(header.phpage[i]));
        }
    }
    ~CPropertySheet() override {
        for (const auto& page : m_pages) {
            if (page->data.dwFlags & PSP_USECALLBACK) {
                page->data.pfnCallback(nullptr, PSPCB_RELEASE, &page->data);
            }
        }
    }
    INT_PTR Choose();

private:
    bool OnInit() override;
    void OnCommand(int id, UINT code) override;
    LRESULT OnNotify(const NMHDR& header) override;
    bool OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

    SIZE GetPageSize() const;
    void ShowPage(int index);
    bool CreatePage(SPage* page);

    const PROPSHEETHEADERW& m_header;
    std::vector<std::unique_ptr<SPage>> m_pages;
    int m_current = -1;
    RECT m_pageRect = {};
};

INT_PTR CPropertySheet::Choose() {
    SDialogTemplate data;
    if (IS_INTRESOURCE(m_header.pszCaption)) {
        wchar_t text[kTextSize] = L"";
        LoadStringW(m_header.hInstance, LOWORD(reinterpret_cast<uintptr_t>(m_header.pszCaption)), text,
                    kTextSize);
        data.title = text;
    } else {
        data.title = m_header.pszCaption;
    }
    constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP;
    data.items = {{WC_TABCONTROLW, L"", ID_SHEET_TABS, kStop | WS_CLIPSIBLINGS, {}},
                  {WC_BUTTONW, L"OK", IDOK, kStop | BS_DEFPUSHBUTTON, {}},
                  {WC_BUTTONW, L"Cancel", IDCANCEL, kStop, {}}};
    if (!(m_header.dwFlags & PSH_NOAPPLYNOW)) {
        data.items.push_back({WC_BUTTONW, L"&Apply", ID_APPLY_NOW, kStop | WS_DISABLED, {}});
    }
    if (m_header.dwFlags & PSH_HASHELP) {
        data.items.push_back({WC_BUTTONW, L"Help", IDHELP, kStop, {}});
    }
    const INT_PTR result = Run(m_header.hwndParent, data);
    return result == IDOK ? 1 : result == IDCANCEL ? 0 : -1;
}

// All pages get the room of the largest.
SIZE CPropertySheet::GetPageSize() const {
    SIZE largest = {200, 100};
    for (const auto& page : m_pages) {
        largest.cx = std::max(largest.cx, page->dialog.size.cx);
        largest.cy = std::max(largest.cy, page->dialog.size.cy);
    }
    RECT rect = {0, 0, largest.cx, largest.cy};
    MapDialogRect(m_dialog, &rect);
    return {rect.right, rect.bottom};
}

bool CPropertySheet::OnInit() {
    const SIZE page = GetPageSize();
    m_pageRect = {kMargin + 4, kMargin + kTabHeight + 4, kMargin + 4 + page.cx,
                  kMargin + kTabHeight + 4 + page.cy};
    const int right = m_pageRect.right + 4, tabBottom = m_pageRect.bottom + 4, buttonTop = tabBottom + kGap;
    Place(ID_SHEET_TABS, kMargin, kMargin, right - kMargin, tabBottom - kMargin);
    int left = right;
    for (const int id : {IDHELP, ID_APPLY_NOW, static_cast<int>(IDCANCEL), static_cast<int>(IDOK)}) {
        if (GetItem(id)) {
            left -= kButtonWidth;
            Place(id, left, buttonTop, kButtonWidth, kRow);
            left -= kGap;
        }
    }
    SetClientSize(right + kMargin, buttonTop + kRow + kMargin);
    for (size_t i = 0; i < m_pages.size(); ++i) {
        TCITEMW item = {};
        item.mask = TCIF_TEXT;
        item.pszText = const_cast<LPWSTR>(m_pages[i]->dialog.title.c_str());
        Send(ID_SHEET_TABS, TCM_INSERTITEMW, i, reinterpret_cast<LPARAM>(&item));
    }
    if (m_header.dwFlags & PSH_USECALLBACK) {
        m_header.pfnCallback(m_dialog, PSCB_INITIALIZED, 0);
    }
    ShowPage(static_cast<int>(std::min<UINT>(m_header.nStartPage, m_header.nPages - 1)));
    return m_current >= 0 && !GetNextDlgTabItem(m_pages[m_current]->window, nullptr, FALSE);
}

bool CPropertySheet::CreatePage(SPage* page) {
    if ((page->data.dwFlags & PSP_USECALLBACK) &&
        !page->data.pfnCallback(nullptr, PSPCB_CREATE, &page->data)) {
        return false;
    }
    SDialogTemplate data = page->dialog;
    data.style = (data.style & ~(WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_VISIBLE)) |
                 WS_CHILD | DS_CONTROL;
    data.place = {0, 0};
    page->window = CreateDialogOf(data, page->data.hInstance, m_dialog, page->data.pfnDlgProc,
                                  reinterpret_cast<LPARAM>(&page->data));
    SetWindowPos(page->window, HWND_TOP, m_pageRect.left, m_pageRect.top, m_pageRect.right - m_pageRect.left,
                 m_pageRect.bottom - m_pageRect.top, SWP_NOACTIVATE);
    return page->window != nullptr;
}

void CPropertySheet::ShowPage(int index) {
    SPage* page = m_pages[index].get();
    if (index == m_current || (!page->window && !CreatePage(page))) {
        Send(ID_SHEET_TABS, TCM_SETCURSEL, static_cast<WPARAM>(m_current));
        return;
    }
    ShowWindow(page->window, SW_SHOW);
    if (m_current >= 0) {
        ShowWindow(m_pages[m_current]->window, SW_HIDE);
    }
    m_current = index;
    Send(ID_SHEET_TABS, TCM_SETCURSEL, static_cast<WPARAM>(index));
    EnableWindow(GetItem(IDHELP), (page->data.dwFlags & PSP_HASHELP) != 0);
    const HWND first = GetNextDlgTabItem(page->window, nullptr, FALSE);
    if (first && GetFocus() != GetItem(ID_SHEET_TABS)) {
        FocusDialogControl(first);
    }
}

void CPropertySheet::OnCommand(int id, UINT /*code*/) {
    if (id == IDOK || id == IDCANCEL) {
        End(id);
    }
}

LRESULT CPropertySheet::OnNotify(const NMHDR& header) {
    if (header.idFrom == ID_SHEET_TABS && header.code == TCN_SELCHANGE) {
        ShowPage(static_cast<int>(Send(ID_SHEET_TABS, TCM_GETCURSEL)));
    }
    return 0;
}

bool CPropertySheet::OnMessage(UINT message, WPARAM wParam, LPARAM /*lParam*/) {
    switch (message) {
        case PSM_GETCURRENTPAGEHWND:
            SetWindowLongPtrW(m_dialog, DWLP_MSGRESULT,
                              m_current < 0 ? 0 : reinterpret_cast<LONG_PTR>(m_pages[m_current]->window));
            return true;
        case PSM_SETCURSEL:
            if (wParam < m_pages.size()) {
                ShowPage(static_cast<int>(wParam));
            }
            return true;
        case PSM_CHANGED:
        case PSM_UNCHANGED:
            EnableWindow(GetItem(ID_APPLY_NOW), message == PSM_CHANGED);
            return true;
        default:
            return false;
    }
}

}  // namespace

HPROPSHEETPAGE CreatePropertySheetPageW(const PROPSHEETPAGEW* data) {
    if (!data) {
        return nullptr;
    }
    auto page = std::make_unique<SPage>();
    page->data = *data;
    if (!LoadDialogTemplate(data->hInstance, data->pszTemplate, &page->dialog)) {
        return nullptr;
    }
    if ((data->dwFlags & PSP_USETITLE) && !IS_INTRESOURCE(data->pszTitle)) {
        page->dialog.title = data->pszTitle;
    }
    return reinterpret_cast<HPROPSHEETPAGE>(page.release());
}

BOOL DestroyPropertySheetPage(HPROPSHEETPAGE page) {
    delete reinterpret_cast<SPage*>(page);
    return page != nullptr;
}

INT_PTR PropertySheetW(const PROPSHEETHEADERW* header) {
    if (!header || !header->phpage || header->nPages == 0) {
        return -1;
    }
    CPropertySheet sheet(*header);
    return sheet.Choose();
}
