// A tree, a list with columns, one with check marks, and a simple one.
#include <string>

#include "platform/controls/ListBox.h"
#include "platform/controls/ListView.h"
#include "platform/controls/TreeView.h"
#include "platform/dialogs/FileIcons.h"
#include "platform/user/User.h"
#include "showcase/Page.h"

namespace {

constexpr DWORD kList = WS_TABSTOP | WS_BORDER;

// Adds an item behind its siblings and returns its handle, which serves as the parent for items
// below it.
HTREEITEM AddItem(HWND tree, HTREEITEM parent, const std::wstring& text, EFileIcon icon, UINT state = 0) {
    TVINSERTSTRUCTW data = {};
    data.hParent = parent;
    data.hInsertAfter = TVI_LAST;
    data.item.mask = TVIF_TEXT | TVIF_IMAGE | TVIF_SELECTEDIMAGE | TVIF_STATE;
    data.item.pszText = const_cast<LPWSTR>(text.c_str());
    // Without the second image, a selected item would change to the list's first icon.
    data.item.iImage = data.item.iSelectedImage = static_cast<int>(icon);
    // The state is its own mask, so just the given bits are set, and 0 leaves the state alone.
    data.item.state = data.item.stateMask = state;
    return reinterpret_cast<HTREEITEM>(
        SendMessageW(tree, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&data)));
}

void AddTree(HWND page, HIMAGELIST icons) {
    AddHeading(page, L"Tree", 20, 16);
    const HWND tree =
        AddControl(page, WC_TREEVIEWW, L"", kList | TVS_HASBUTTONS | TVS_LINESATROOT, 20, 40, 240, 340, 201);
    SendMessageW(tree, TVM_SETIMAGELIST, TVSIL_NORMAL, reinterpret_cast<LPARAM>(icons));
    // The expanded state is given at the insertion, before there are children to show.
    const HTREEITEM gearbox = AddItem(tree, TVI_ROOT, L"Gearbox", EFileIcon::Folder, TVIS_EXPANDED);
    const HTREEITEM housing = AddItem(tree, gearbox, L"Housing", EFileIcon::Folder, TVIS_EXPANDED);
    const HTREEITEM left = AddItem(tree, housing, L"Left half", EFileIcon::File);
    // This sets the look of a selected item through its state bit. The real selection goes to the
    // left half at the end.
    AddItem(tree, housing, L"Right half", EFileIcon::File, TVIS_SELECTED);
    const HTREEITEM bolts = AddItem(tree, gearbox, L"Bolts", EFileIcon::Folder);
    // A large branch under a closed parent: the bolts are in the tree but take up no lines. Those
    // open at first are 25: five for the gearbox, the housing, its halves and the bolts, and 20
    // shafts.
    for (int i = 1; i <= 10000; ++i) {
        AddItem(tree, bolts, L"Bolt " + std::to_wstring(i), EFileIcon::File);
    }
    for (int i = 1; i <= 20; ++i) {
        AddItem(tree, gearbox, L"Shaft " + std::to_wstring(i), EFileIcon::File);
    }
    SendMessageW(tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(left));
}

// The values follow the order of the structure: mask, format, width, text, text length, and the
// subitem. The length matters only when a text is read back.
void AddColumn(HWND list, int place, const wchar_t* title, int width, int format) {
    LVCOLUMNW column = {LVCF_TEXT | LVCF_WIDTH | LVCF_FMT, format, width,
                        const_cast<LPWSTR>(title),         0,      place};
    SendMessageW(list, LVM_INSERTCOLUMNW, static_cast<WPARAM>(place), reinterpret_cast<LPARAM>(&column));
}

// Column 0 creates the row and carries its icon, the other columns fill in a row that exists. So
// column 0 has to be set first for each row, and the image is ignored elsewhere.
void SetCell(HWND list, int row, int column, const std::wstring& text, int image) {
    LVITEMW item = {};
    item.mask = LVIF_TEXT | (column == 0 ? LVIF_IMAGE : 0);
    item.iItem = row;
    item.iSubItem = column;
    item.iImage = image;
    item.pszText = const_cast<LPWSTR>(text.c_str());
    SendMessageW(list, column == 0 ? LVM_INSERTITEMW : LVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&item));
}

void AddTable(HWND page, HIMAGELIST icons) {
    AddHeading(page, L"Columns", 280, 16);
    const HWND list = AddControl(page, WC_LISTVIEWW, L"", kList | LVS_REPORT, 280, 40, 440, 180, 202);
    SendMessageW(list, LVM_SETIMAGELIST, LVSIL_SMALL, reinterpret_cast<LPARAM>(icons));
    // HDF_SORTUP is a flag of the header and is passed along in the column's format. It does not
    // sort the rows.
    AddColumn(list, 0, L"Name", 200, LVCFMT_LEFT | HDF_SORTUP);
    AddColumn(list, 1, L"Size", 80, LVCFMT_RIGHT);
    AddColumn(list, 2, L"Changed", 130, LVCFMT_LEFT);
    for (int i = 0; i < 30; ++i) {
        SetCell(list, i, 0, L"part " + std::to_wstring(i + 1),
                static_cast<int>(i < 2 ? EFileIcon::Folder : EFileIcon::File));
        // Sizes from 5 KB to 29 * 37 + 5 = 1078 KB, so that the alignment at the right can be
        // seen.
        SetCell(list, i, 1, std::to_wstring(i * 37 + 5) + L" KB", 0);
        SetCell(list, i, 2, L"today", 0);
    }
    // The row is given by the message, here 2 for "part 3". The structure only has to hold the
    // state and its mask.
    LVITEMW state = {};
    state.state = state.stateMask = LVIS_SELECTED | LVIS_FOCUSED;
    SendMessageW(list, LVM_SETITEMSTATE, 2, reinterpret_cast<LPARAM>(&state));
}

void AddSmallLists(HWND page) {
    AddHeading(page, L"Check marks", 280, 236);
    const HWND checks =
        AddControl(page, WC_LISTVIEWW, L"", kList | LVS_REPORT | LVS_NOCOLUMNHEADER, 280, 260, 210, 120, 203);
    // A mask of 0 means that the extended styles are replaced as a whole.
    SendMessageW(checks, LVM_SETEXTENDEDLISTVIEWSTYLE, 0, LVS_EX_CHECKBOXES | LVS_EX_FULLROWSELECT);
    AddColumn(checks, 0, L"", 190, LVCFMT_LEFT);
    int row = 0;
    for (const wchar_t* text : {L"Covers", L"Wiring", L"Fasteners"}) {
        SetCell(checks, row++, 0, text, I_IMAGENONE);
    }
    LVITEMW state = {};
    // The bits under LVIS_STATEIMAGEMASK hold the number of the state image, counted from 1: 1 is
    // an empty box and 2 a checked one, and 2 << 12 is 0x2000. The message below goes to row 1,
    // "Wiring".
    state.state = 0x2000;
    state.stateMask = LVIS_STATEIMAGEMASK;
    SendMessageW(checks, LVM_SETITEMSTATE, 1, reinterpret_cast<LPARAM>(&state));

    AddHeading(page, L"Texts", 510, 236);
    const HWND texts = AddControl(page, WC_LISTBOXW, L"", kList | LBS_NOTIFY, 510, 260, 210, 120, 204);
    for (int i = 1; i <= 12; ++i) {
        SendMessageW(texts, LB_ADDSTRING, 0,
                     reinterpret_cast<LPARAM>((L"Folder " + std::to_wstring(i)).c_str()));
    }
    // Rows count from 0, so this selects "Folder 2".
    SendMessageW(texts, LB_SETCURSEL, 1, 0);
}

// The tree and the table share one set of icons, chosen by the values of EFileIcon. The controls
// have the ids 201 to 204, by which their notifications can be told apart in the output.
HWND CreateListsPage(HWND parent) {
    const HWND page = CreatePageWindow(parent);
    const HIMAGELIST icons = CreateFileIcons();  // for as long as the program runs
    AddTree(page, icons);
    AddTable(page, icons);
    AddSmallLists(page);
    return page;
}

const CPage page(L"Lists", 20, CreateListsPage);

}  // namespace
