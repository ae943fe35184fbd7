/*
 * Lets a person choose a folder from a tree and, with BIF_EDITBOX, by typing a path. Choose builds
 * the template and runs the dialog, OnInit puts the places into the tree, and OnNotify reads a
 * folder when its branch opens without children. Selecting an item writes m_chosen, OnAccept may
 * replace it with the typed path, and Choose hands it out after OK. BrowseForFolder first looks
 * for a prepared answer and shows no dialog when there is one.
 */
#include <algorithm>
#include <deque>

#include "platform/controls/Button.h"
#include "platform/controls/ControlText.h"
#include "platform/controls/Edit.h"
#include "platform/controls/Static.h"
#include "platform/controls/TreeView.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/dialogs/DialogAnswers.h"
#include "platform/dialogs/DialogWindow.h"
#include "platform/dialogs/FileIcons.h"
#include "platform/dialogs/FolderContents.h"
#include "platform/dialogs/FolderTyping.h"
#include "platform/dialogs/NameDialog.h"
#include "platform/dialogs/PathField.h"
#include "platform/dialogs/TestAnswers.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"

namespace {

// The numbers begin well above IDOK and IDCANCEL, which share the same range of ids in this
// dialog.
enum EItem { kTitle = 100, kTree, kPath, kNewFolder };
constexpr int kWidth = 400, kHeight = 440, kMargin = 12, kGap = 8, kButtonWidth = 88,
              kRow = look::kFieldHeight;

class CFolderDialog : public CDialogWindow {
public:
    // A start that is not a folder is replaced by home, so m_chosen begins with something that
    // ShowPath can look for.
    CFolderDialog(std::wstring title, UINT flags, const std::wstring& start)
        : m_title(std::move(title)), m_flags(flags), m_chosen(IsFolder(start) ? start : GetHomeFolder()) {}

    bool Choose(HWND owner, std::wstring* path);

private:
    bool OnInit() override;
    void OnCommand(int id, UINT code) override;
    LRESULT OnNotify(const NMHDR& header) override;
    void OnSize(int width, int height) override;
    bool OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

    HTREEITEM AddItem(HTREEITEM parent, const std::wstring& name, const std::wstring& path, EFileIcon icon);
    void FillBranch(HTREEITEM item, const std::wstring& path);
    // The relation is one of the TVGN values. The item is null for the root and for the selected
    // item, which need no starting point.
    HTREEITEM GetNext(WPARAM relation, HTREEITEM item) const {
        return reinterpret_cast<HTREEITEM>(
            Send(kTree, TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(item)));
    }
    const std::wstring& GetPathOf(HTREEITEM item) const;
    void ShowPath(const std::wstring& path);
    void CreateNewFolder();
    void OnAccept();

    const std::wstring m_title;
    const UINT m_flags;
    // Follows the selection in the tree, and is the folder that typed text and new names are
    // relative to.
    std::wstring m_chosen;
    HIMAGELIST m_icons = nullptr;
    // A deque keeps its elements in place when it grows at the end; a vector would move them and
    // leave the items with dead pointers. Nothing is removed while the dialog lives.
    std::deque<std::wstring> m_paths;  // the items' data points into it
    CPathField m_field;
};

bool CFolderDialog::Choose(HWND owner, std::wstring* path) {
    SDialogTemplate data;
    data.title = L"Choose a Folder";
    data.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_CLIPCHILDREN;
    constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP;
    // The caller's title is a line of text above the tree, while the window's own caption is
    // fixed. An empty title keeps its control, but hidden, so OnSize can place it without asking.
    data.items.push_back({WC_STATICW, m_title, kTitle, (m_title.empty() ? 0 : WS_VISIBLE) | SS_LEFT, {}});
    data.items.push_back({WC_TREEVIEWW,
                          L"",
                          kTree,
                          kStop | WS_BORDER | TVS_HASBUTTONS | TVS_LINESATROOT | TVS_FULLROWSELECT,
                          {}});
    // The field is made even without BIF_EDITBOX and then stays hidden, so OnInit and OnNotify can
    // use it in both cases.
    data.items.push_back(
        {WC_EDITW, L"", kPath, (m_flags & BIF_EDITBOX ? kStop : 0) | WS_BORDER | ES_AUTOHSCROLL, {}});
    if (!(m_flags & BIF_NONEWFOLDERBUTTON)) {
        data.items.push_back({WC_BUTTONW, L"New &Folder", kNewFolder, kStop, {}});
    }
    data.items.push_back({WC_BUTTONW, L"OK", IDOK, kStop | BS_DEFPUSHBUTTON, {}});
    data.items.push_back({WC_BUTTONW, L"Cancel", IDCANCEL, kStop, {}});
    const bool chosen = Run(owner, data) == IDOK;
    // The tree draws from these icons while the dialog runs, so they are destroyed only after Run
    // has returned. They are still null if OnInit was never reached.
    if (m_icons) {
        ImageList_Destroy(m_icons);
    }
    *path = chosen ? m_chosen : *path;
    return chosen;
}

bool CFolderDialog::OnInit() {
    m_icons = CreateFileIcons();
    Send(kTree, TVM_SETIMAGELIST, TVSIL_NORMAL, reinterpret_cast<LPARAM>(m_icons));
    // The order is that of SPlace::EKind, whose value is the index here. A new kind needs its icon
    // at the same position.
    const EFileIcon icons[] = {EFileIcon::Home, EFileIcon::Desktop, EFileIcon::Folder, EFileIcon::Drive};
    for (const SPlace& place : GetPlaces()) {
        AddItem(TVI_ROOT, place.name, place.path, icons[static_cast<int>(place.kind)]);
    }
    // m_chosen is read at the time of each call, so the suggestions follow the selection.
    m_field.Attach(GetItem(kPath),
                   [this](const std::wstring& typed) { return SuggestFolders(m_chosen, typed); });
    SetClientSize(kWidth, kHeight);
    // The places must be in the tree by now, because the search for the path starts from them.
    ShowPath(m_chosen);
    SetFocus(GetItem(kTree));
    return false;
}

void CFolderDialog::OnSize(int width, int height) {
    // At the first width of 400, right is 388 and the tree is 376 wide. Cancel then starts at 300
    // and OK at 204, which leaves the gap of 8 between them.
    const int right = width - kMargin, titleHeight = m_title.empty() ? 0 : 2 * 16;
    const int buttonTop = height - kMargin - kRow, hasField = (m_flags & BIF_EDITBOX) != 0;
    // The layout is worked out from the bottom up and the tree gets what is left. Without the
    // field, fieldTop equals buttonTop and the tree reaches down to the buttons.
    const int fieldTop = buttonTop - (hasField ? kGap + kRow : 0), treeTop = kMargin + titleHeight;
    Place(kTitle, kMargin, kMargin, right - kMargin, titleHeight);
    Place(kTree, kMargin, treeTop, right - kMargin, fieldTop - kGap - treeTop);
    Place(kPath, kMargin, fieldTop, right - kMargin, kRow);
    Place(kNewFolder, kMargin, buttonTop, 100, kRow);
    Place(IDOK, right - 2 * kButtonWidth - kGap, buttonTop, kButtonWidth, kRow);
    Place(IDCANCEL, right - kButtonWidth, buttonTop, kButtonWidth, kRow);
}

// --- The tree ---

HTREEITEM CFolderDialog::AddItem(HTREEITEM parent, const std::wstring& name, const std::wstring& path,
                                 EFileIcon icon) {
    // The path is stored before the item is made, because the item keeps the address of this very
    // string.
    m_paths.push_back(path);
    TVINSERTSTRUCTW data = {};
    data.hParent = parent;
    data.hInsertAfter = TVI_LAST;
    data.item.mask = TVIF_TEXT | TVIF_IMAGE | TVIF_SELECTEDIMAGE | TVIF_PARAM | TVIF_CHILDREN;
    data.item.pszText = const_cast<LPWSTR>(name.c_str());
    data.item.iImage = data.item.iSelectedImage = static_cast<int>(icon);
    data.item.cChildren = 1;  // nobody looks inside before it opens
    data.item.lParam = reinterpret_cast<LPARAM>(&m_paths.back());
    return reinterpret_cast<HTREEITEM>(Send(kTree, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&data)));
}

void CFolderDialog::FillBranch(HTREEITEM item, const std::wstring& path) {
    std::vector<SFolderEntry> entries;
    // A folder that cannot be read gives an empty list and is treated below like one without
    // folders in it.
    ReadFolder(path, false, &entries);
    std::sort(entries.begin(), entries.end(), [](const SFolderEntry& a, const SFolderEntry& b) {
        return CompareWithoutCase(a.name, b.name) < 0;
    });
    bool filled = false;
    for (const SFolderEntry& entry : entries) {
        if (entry.isFolder) {
            AddItem(item, entry.name, JoinPath(path, entry.name), EFileIcon::Folder);
            filled = true;
        }
    }
    // AddItem promised children without looking. Here cChildren is zero, which takes the promise
    // back, so the item shows no button to open it.
    if (!filled) {
        TVITEMW data = {};
        data.mask = TVIF_CHILDREN;
        data.hItem = item;
        Send(kTree, TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&data));
    }
}

const std::wstring& CFolderDialog::GetPathOf(HTREEITEM item) const {
    TVITEMW data = {};
    data.mask = TVIF_PARAM;
    data.hItem = item;
    Send(kTree, TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&data));
    // The item must be one that AddItem made, since its data is taken for the address of a path
    // without a test. The reference stays good while the dialog lives.
    return *reinterpret_cast<const std::wstring*>(data.lParam);
}

// Opens the branches that lead there, from the place that is nearest above.
void CFolderDialog::ShowPath(const std::wstring& path) {
    const auto leadsTo = [&path](const std::wstring& above) {
        // The separator behind the name keeps "\home\me" from leading to "\home\meadow". The root
        // is tested separately, because it ends with a separator already.
        return path == above || above == L"\\" || path.compare(0, above.size() + 1, above + L"\\") == 0;
    };
    HTREEITEM best = nullptr;
    for (HTREEITEM item = GetNext(TVGN_ROOT, nullptr); item; item = GetNext(TVGN_NEXT, item)) {
        // The longest path wins. For "\home\me\Music" both the root and "\home\me" lead there, and
        // the search begins at "\home\me". The root is among the places, so some item is found.
        if (leadsTo(GetPathOf(item)) && (!best || GetPathOf(item).size() > GetPathOf(best).size())) {
            best = item;
        }
    }
    while (best && GetPathOf(best) != path) {
        // Expanding sends TVN_ITEMEXPANDINGW, and OnNotify fills the branch before this call
        // returns. Only then can the children be searched below.
        Send(kTree, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(best));
        HTREEITEM child = GetNext(TVGN_CHILD, best);
        while (child && !leadsTo(GetPathOf(child))) {
            child = GetNext(TVGN_NEXT, child);
        }
        // When no child leads on, as with a hidden folder that FillBranch does not list, the
        // nearest item above is selected.
        if (!child) {
            break;
        }
        best = child;
    }
    // This comes last because path can be m_chosen itself, which OnNotify overwrites when the
    // selection changes.
    Send(kTree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(best));
}

LRESULT CFolderDialog::OnNotify(const NMHDR& header) {
    if (header.idFrom != kTree) {
        return 0;
    }
    const auto& data = reinterpret_cast<const NMTREEVIEWW&>(header);
    // A branch is read only while it has no children, so opening it again neither reads the folder
    // twice nor doubles its items.
    if (header.code == TVN_ITEMEXPANDINGW && data.action == TVE_EXPAND &&
        !GetNext(TVGN_CHILD, data.itemNew.hItem)) {
        FillBranch(data.itemNew.hItem, std::wstring(GetPathOf(data.itemNew.hItem)));
    } else if (header.code == TVN_SELCHANGEDW && data.itemNew.hItem) {
        m_chosen = GetPathOf(data.itemNew.hItem);
        SetItemText(kPath, ToShownPath(m_chosen));
    }
    return 0;
}

// --- Commands ---

void CFolderDialog::CreateNewFolder() {
    std::wstring name = L"New Folder";
    if (!AskForName(m_dialog, L"New Folder", L"Name of the new &folder:", &name)) {
        return;
    }
    // The name goes through the same rules as a typed path, relative to the folder that is
    // selected.
    const std::wstring path = FromTypedPath(m_chosen, name);
    if (!MakeFolder(path)) {
        Ask(L"The folder \u201C" + name + L"\u201D could not be made here.", MB_OK | MB_ICONERROR);
        return;
    }
    const auto parent = GetNext(TVGN_CARET, nullptr);
    // With children listed, the branch would not be read again, so the new item is added by hand.
    // Without them a single added item would count as a filled branch and keep its other folders
    // from being read, so ShowPath looks for the new path instead.
    if (GetNext(TVGN_CHILD, parent)) {
        Send(kTree, TVM_SELECTITEM, TVGN_CARET,
             reinterpret_cast<LPARAM>(AddItem(parent, GetLastPart(path), path, EFileIcon::Folder)));
    } else {
        ShowPath(path);
    }
}

void CFolderDialog::OnAccept() {
    if (m_flags & BIF_EDITBOX) {
        // The text in the field wins over the tree. "Music" with "\home\me" selected means
        // "\home\me\Music", and text with a separator at the front does not depend on the
        // selection.
        const std::wstring path = FromTypedPath(m_chosen, GetItemText(kPath));
        // The dialog stays open after the message and m_chosen is unchanged, so the text can be
        // corrected.
        if (!IsFolder(path)) {
            Ask(L"There is no folder \u201C" + ToShownPath(path) + L"\u201D.", MB_OK | MB_ICONWARNING);
            return;
        }
        m_chosen = path;
    }
    End(IDOK);
}

void CFolderDialog::OnCommand(int id, UINT code) {
    if (id == IDOK) {
        OnAccept();
    } else if (id == IDCANCEL) {
        End(IDCANCEL);
    } else if (id == kNewFolder) {
        CreateNewFolder();
    } else if (id == kPath && code == EN_CHANGE) {
        m_field.OnChange();
    }
}

bool CFolderDialog::OnMessage(UINT message, WPARAM /*wParam*/, LPARAM /*lParam*/) {
    // The edit control still exists when its parent gets WM_DESTROY, so the field lets go of it
    // here and not in a destructor, which would run after the window is gone.
    if (message == WM_DESTROY) {
        m_field.Detach();
    }
    return false;
}

// Outlives the single dialogs, so answers can be added before a dialog is asked for.
CTestAnswers<std::wstring> g_answers;

}  // namespace

bool BrowseForFolder(HWND owner, const std::wstring& title, UINT flags, std::wstring* path) {
    std::wstring answer;
    // A waiting answer takes the place of the dialog. An empty one acts like Cancel: the path
    // stays as it was and the result is false.
    if (!g_answers.Take(&answer)) {
        return CFolderDialog(title, flags, *path).Choose(owner, path);
    }
    *path = answer.empty() ? *path : answer;
    return !answer.empty();
}

void AnswerFolderDialog(const std::wstring& path) {
    g_answers.Add(path);
}

int ClearFolderAnswers() {
    return g_answers.Clear();
}
