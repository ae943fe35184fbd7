#include "panes/ModelTree.h"

#include <algorithm>

#include "core/AppObject.h"
#include "core/CommandIds.h"
#include "core/ResourceIds.h"
#include "core/ThreadState.h"
#include "core/ViewerModule.h"
#include "document/DocumentHolder.h"
#include "document/ShownItem.h"
#include "libs/foundation/ResourceLibrary.h"
#include "platform/gdi/ImageList.h"
#include "platform/user/Menu.h"
#include "view/ItemStates.h"
#include "view/ViewObject.h"

namespace {

constexpr int kPictureWidth = 16;
constexpr int kPart = 0, kPartHidden = 2, kAssembly = 3, kAssemblyHidden = 5;  // of IDB_MODEL_ROWS

std::vector<CStoreItem> GetParts(const CStoreItem& owner) {
    std::vector<CStoreItem> parts;
    owner.CollectItems(KIND_PART, &parts);
    return parts;
}

int GetPicture(const CStoreItem& item) {
    const bool isHidden = CItemStates::IsHidden(item.GetObject());
    return GetParts(item).empty() ? (isHidden ? kPartHidden : kPart) : isHidden ? kAssemblyHidden : kAssembly;
}

}  // namespace

CModelTree::CModelTree() : m_subscription(GetEventHub(GetCurrentThreadId()), this, OnEvent) {}

void CModelTree::Create(HWND pane) {
    m_tree = CreateWindowExW(0, WC_TREEVIEWW, L"", WS_CHILD | WS_VISIBLE | WS_TABSTOP | TVS_HASBUTTONS | TVS_LINESATROOT | TVS_SHOWSELALWAYS, 0, 0, 0, 0,
                             pane, reinterpret_cast<HMENU>(static_cast<uintptr_t>(IDC_TREE)), nullptr, nullptr);
    SendMessageW(m_tree, TVM_SETIMAGELIST, TVSIL_NORMAL,
                 reinterpret_cast<LPARAM>(ImageList_LoadImageW(GetResourceLibrary(), MAKEINTRESOURCEW(IDB_MODEL_ROWS), kPictureWidth, 1,
                                                               RGB(0xC0, 0xC0, 0xC0), IMAGE_BITMAP, 0)));
}

void CModelTree::OnEvent(const CEvent& event, EEventMode mode, void* listener) {
    static constexpr const CEventType* kinds[] = {
        &EVT_DOCUMENT_WINDOW_ACTIVATED, &EVT_NO_DOCUMENT_WINDOW_ACTIVE, &EVT_LOAD_ENDED,  &EVT_DOCUMENT_HOLDER_GONE, &EVT_CONFIGURATION_CHANGED,
        &EVT_PAGE_CHANGED,              &EVT_SELECTION_CHANGED,         &EVT_ITEM_HIDDEN, &EVT_ITEM_SHOWN};
    auto* const self = static_cast<CModelTree*>(listener);
    for (const CEventType* const kind : kinds) {
        if (mode == EVENT_SUBSCRIBE)
            self->m_subscription.GetHub()->Subscribe(*kind, &self->m_subscription);
        else if (mode == EVENT_UNSUBSCRIBE)
            self->m_subscription.GetHub()->Unsubscribe(*kind, &self->m_subscription);
    }
    if (mode != EVENT_DISPATCH || !self->m_tree)
        return;
    const int id = event.GetType().id;
    if (id == EVT_ITEM_HIDDEN.id || id == EVT_ITEM_SHOWN.id) {
        self->UpdateRow(static_cast<int>(event.m_arg));
    } else if (id == EVT_SELECTION_CHANGED.id) {
        if (event.m_arg == reinterpret_cast<intptr_t>(self->m_holder))
            self->ShowSelection();
    } else if (id == EVT_NO_DOCUMENT_WINDOW_ACTIVE.id || id == EVT_DOCUMENT_HOLDER_GONE.id) {
        if (id == EVT_NO_DOCUMENT_WINDOW_ACTIVE.id || event.m_arg == reinterpret_cast<intptr_t>(self->m_holder))
            self->Clear();
    } else {
        self->Refill();
    }
}

// --- Rows ---

void CModelTree::Clear() {
    m_isChanging = true;
    SendMessageW(m_tree, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(TVI_ROOT));
    m_isChanging = false;
    m_rows.clear();
    m_marked.clear();
    m_holder = nullptr;
}

void CModelTree::Refill() {
    Clear();
    m_holder = GetAppSingleton().GetActiveDocumentHolder();
    if (!m_holder || m_holder->GetFileRecord()->m_isBusy)
        return;
    m_isChanging = true;
    AddRows(TVI_ROOT, m_holder->GetItemList());
    m_isChanging = false;
    // One thing that holds all the rest is opened at once.
    if (m_rows.size() == 1)
        SendMessageW(m_tree, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(m_rows.begin()->second));
    ShowSelection();
}

void CModelTree::AddRows(HTREEITEM parent, const CStoreItem& owner) {
    for (const CStoreItem& part : GetParts(owner)) {
        CTextString label = GetItemLabel(part);
        TVINSERTSTRUCTW row{};
        row.hParent = parent;
        row.hInsertAfter = TVI_LAST;
        row.item.mask = TVIF_TEXT | TVIF_PARAM | TVIF_IMAGE | TVIF_SELECTEDIMAGE | TVIF_CHILDREN;
        row.item.pszText = const_cast<wchar_t*>(label.GetText());
        row.item.lParam = part.GetObject();
        row.item.iImage = row.item.iSelectedImage = GetPicture(part);
        row.item.cChildren = !GetParts(part).empty();
        m_rows[part.GetObject()] = reinterpret_cast<HTREEITEM>(SendMessageW(m_tree, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&row)));
    }
}

int CModelTree::GetItem(HTREEITEM row) const {
    TVITEMW item{};
    item.mask = TVIF_PARAM | TVIF_HANDLE;
    item.hItem = row;
    return row && SendMessageW(m_tree, TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&item)) ? static_cast<int>(item.lParam) : -1;
}

HTREEITEM CModelTree::FindRow(int item) {
    if (const auto found = m_rows.find(item); found != m_rows.end())
        return found->second;
    // The row above it makes its rows when it opens.
    CStoreItem above = CStoreItem(item).GetOwner();
    while (above.IsValid() && scene::GetKind(above.GetName()) != KIND_PART)
        above = above.GetOwner();
    const HTREEITEM parent = above.IsValid() ? FindRow(above.GetObject()) : nullptr;
    if (!parent)
        return nullptr;
    SendMessageW(m_tree, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(parent));
    const auto found = m_rows.find(item);
    return found == m_rows.end() ? nullptr : found->second;
}

void CModelTree::UpdateRow(int item) {
    const auto found = m_rows.find(item);
    if (found == m_rows.end())
        return;
    TVITEMW row{};
    row.mask = TVIF_IMAGE | TVIF_SELECTEDIMAGE | TVIF_HANDLE;
    row.hItem = found->second;
    row.iImage = row.iSelectedImage = GetPicture(CStoreItem(item));
    SendMessageW(m_tree, TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&row));
}

// --- Selection ---

void CModelTree::ShowSelection() {
    if (!m_holder || m_isChanging)
        return;
    const auto mark = [&](HTREEITEM row, UINT state) {
        TVITEMW item{};
        item.mask = TVIF_STATE | TVIF_HANDLE;
        item.hItem = row;
        item.state = state;
        item.stateMask = TVIS_SELECTED;
        SendMessageW(m_tree, TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&item));
    };
    m_isChanging = true;
    for (const HTREEITEM row : m_marked)
        mark(row, 0);
    m_marked.clear();
    for (const int item : CViewObject::Get(m_holder)->GetSelection().GetItems())
        if (const HTREEITEM row = FindRow(item))
            m_marked.push_back(row);
    SendMessageW(m_tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(m_marked.empty() ? nullptr : m_marked.front()));
    for (const HTREEITEM row : m_marked)
        mark(row, TVIS_SELECTED);
    if (!m_marked.empty())
        SendMessageW(m_tree, TVM_ENSUREVISIBLE, 0, reinterpret_cast<LPARAM>(m_marked.front()));
    m_isChanging = false;
}

void CModelTree::Select(int item) {
    if (!m_holder || item == -1)
        return;
    CSelection& selection = CViewObject::Get(m_holder)->GetSelection();
    if (GetKeyState(VK_CONTROL) < 0)
        selection.Toggle(item);
    else
        selection.Set({item});
}

LRESULT CModelTree::OnNotify(const NMHDR* header) {
    if (header->hwndFrom != m_tree)
        return 0;
    if (header->code == TVN_ITEMEXPANDINGW) {
        const auto* const notice = reinterpret_cast<const NMTREEVIEWW*>(header);
        const HTREEITEM row = notice->itemNew.hItem;
        if (notice->action == TVE_EXPAND && !SendMessageW(m_tree, TVM_GETNEXTITEM, TVGN_CHILD, reinterpret_cast<LPARAM>(row)))
            AddRows(row, CStoreItem(GetItem(row)));
    } else if (header->code == TVN_SELCHANGEDW && !m_isChanging) {
        Select(GetItem(reinterpret_cast<const NMTREEVIEWW*>(header)->itemNew.hItem));
    } else if (header->code == NM_RCLICK) {
        ShowMenu();
    }
    return 0;
}

void CModelTree::ShowMenu() {
    TVHITTESTINFO hit{};
    GetCursorPos(&hit.pt);
    const POINT desktop = hit.pt;
    ScreenToClient(m_tree, &hit.pt);
    const int item = GetItem(reinterpret_cast<HTREEITEM>(SendMessageW(m_tree, TVM_HITTEST, 0, reinterpret_cast<LPARAM>(&hit))));
    const CThreadState* const state = GetThreadState();
    if (!m_holder || item == -1 || !state)
        return;
    CSelection& selection = CViewObject::Get(m_holder)->GetSelection();
    if (!selection.Contains(item))
        selection.Set({item});
    const HMENU menu = CreatePopupMenu();
    const bool isHidden = CItemStates::IsHidden(item);
    AppendMenuW(menu, MF_STRING, isHidden ? CMD_SHOW_SELECTED : CMD_HIDE_SELECTED, LoadTextResource(isHidden ? IDS_ENTRY_SHOW : IDS_ENTRY_HIDE).GetText());
    AppendMenuW(menu, MF_STRING, CMD_SHOW_ONLY_SELECTED, LoadTextResource(IDS_ENTRY_SHOW_ONLY).GetText());
    AppendMenuW(menu, MF_STRING, CMD_SHOW_ALL, LoadTextResource(IDS_ENTRY_SHOW_ALL).GetText());
    AppendMenuW(menu, MF_SEPARATOR, 0, nullptr);
    AppendMenuW(menu, MF_STRING, CMD_SEE_THROUGH_ON, LoadTextResource(IDS_ENTRY_TRANSPARENT).GetText());
    AppendMenuW(menu, MF_STRING, CMD_SEE_THROUGH_OFF, LoadTextResource(IDS_ENTRY_OPAQUE).GetText());
    TrackPopupMenu(menu, TPM_RIGHTBUTTON, desktop.x, desktop.y, 0, state->GetWindowHandle(), nullptr);
    DestroyMenu(menu);
}
