/*
 * Lets a person choose a file to open or save, or takes a queued test answer instead. Run shows
 * the dialog and Answer copies the path into the caller's OPENFILENAMEW. Inside, OpenFolder
 * changes the folder and keeps the path field, the Up button and the places list in step with it.
 * OnAccept leads to a folder change, a new pattern or AcceptFile, which checks the path and ends
 * the dialog. The last folder is shared between threads under a lock, while the error code is kept
 * per thread.
 */
#include <algorithm>
#include <cstring>

#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListView.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/dialogs/DialogAnswers.h"
#include "platform/dialogs/DialogWindow.h"
#include "platform/dialogs/FileIcons.h"
#include "platform/dialogs/FileList.h"
#include "platform/dialogs/FolderTyping.h"
#include "platform/dialogs/NameDialog.h"
#include "platform/dialogs/PathField.h"
#include "platform/dialogs/TestAnswers.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"

namespace {

enum EItem { kUp = 100, kPath, kNewFolder, kPlaces, kFiles, kNameLabel, kName, kFilterLabel, kFilter };
constexpr int kWidth = 760, kHeight = 480, kMargin = 12, kGap = 8, kPlacesWidth = 150, kLabelWidth = 76;
constexpr int kButtonWidth = 88, kRow = look::kFieldHeight;

thread_local DWORD t_error = 0;
std::mutex g_lastFolderLock;
std::wstring g_lastFolder;  // where the last file was chosen

struct SFilter {
    std::wstring name, patterns;
};

// Splits a list of name and pattern pairs that ends with an empty name: "Text\0*.txt\0All\0*\0\0"
// gives two filters. Null or empty text gives none, so check for that before indexing m_filters.
std::vector<SFilter> ReadFilters(const wchar_t* text) {
    std::vector<SFilter> filters;
    while (text && *text) {
        const std::wstring name = text;
        text += name.size() + 1;
        const std::wstring patterns = text;
        // After an empty pattern, text already stands on the final null; one more step would read
        // beyond the list.
        text += patterns.size() + (patterns.empty() ? 0 : 1);
        filters.push_back({name, patterns});
    }
    return filters;
}

class CFileDialog : public CDialogWindow {
public:
    CFileDialog(const OPENFILENAMEW& data, bool saves)
        : m_data(data), m_saves(saves), m_filters(ReadFilters(data.lpstrFilter)) {}

    // An empty path when the person cancels.
    std::wstring Choose();
    DWORD GetFilterIndex() const { return static_cast<DWORD>(m_filter + 1); }

private:
    bool OnInit() override;
    void OnCommand(int id, UINT code) override;
    LRESULT OnNotify(const NMHDR& header) override;
    void OnSize(int width, int height) override;
    bool OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

    SDialogTemplate Describe() const;
    void FillPlaces();
    std::wstring FindStartFolder(std::wstring* name) const;
    bool OpenFolder(const std::wstring& folder);
    void OpenParent();
    void ShowSelectedName();
    void SetFilter(int filter);
    void CreateNewFolder();
    void OnAccept();
    void AcceptTyped(const std::wstring& typed);
    void AcceptFile(std::wstring path);
    std::wstring AddExtension(const std::wstring& path) const;

    // The caller's own structure, not a copy: it has to outlive this object, and the hook gets its
    // address with WM_INITDIALOG.
    const OPENFILENAMEW& m_data;
    const bool m_saves;
    const std::vector<SFilter> m_filters;
    int m_filter = 0;
    HIMAGELIST m_icons = nullptr;
    CFileList m_files;
    std::vector<SPlace> m_places;
    CPathField m_nameField, m_pathField;
    std::wstring m_chosen;
};

// The rectangles stay empty because OnSize places every control. The order of the items is the Tab
// order, and each label stands right before its field so that its "&" letter leads there. The name
// field is the first tab stop.
SDialogTemplate CFileDialog::Describe() const {
    SDialogTemplate data;
    data.title = m_data.lpstrTitle && *m_data.lpstrTitle ? m_data.lpstrTitle
                 : m_saves                               ? L"Save File"
                                                         : L"Open File";
    data.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_CLIPCHILDREN;
    constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP;
    constexpr DWORD kList = kStop | WS_BORDER | WS_VSCROLL | LVS_SINGLESEL;
    data.items = {
        {WC_STATICW, L"File &name:", kNameLabel, WS_VISIBLE | SS_LEFT | SS_CENTERIMAGE, {}},
        {WC_EDITW, L"", kName, kStop | WS_BORDER | ES_AUTOHSCROLL, {}},
        {WC_STATICW, L"&Type:", kFilterLabel, WS_VISIBLE | SS_LEFT | SS_CENTERIMAGE, {}},
        {WC_COMBOBOXW, L"", kFilter, kStop | CBS_DROPDOWNLIST, {}},
        {WC_BUTTONW, m_saves ? L"&Save" : L"&Open", IDOK, kStop | BS_DEFPUSHBUTTON, {}},
        {WC_BUTTONW, L"Cancel", IDCANCEL, kStop | BS_PUSHBUTTON, {}},
        {WC_BUTTONW, L"U&p", kUp, kStop | BS_PUSHBUTTON, {}},
        {WC_EDITW, L"", kPath, kStop | WS_BORDER | ES_AUTOHSCROLL, {}},
        {WC_BUTTONW, L"New &Folder", kNewFolder, kStop | BS_PUSHBUTTON, {}},
        {WC_LISTVIEWW, L"", kPlaces, kList, {}},
        {WC_LISTVIEWW, L"", kFiles, kList | LVS_REPORT | WS_HSCROLL, {}},
    };
    return data;
}

std::wstring CFileDialog::Choose() {
    const INT_PTR result =
        Run(m_data.hwndOwner, Describe(), m_data.Flags & OFN_ENABLEHOOK ? m_data.lpfnHook : nullptr,
            reinterpret_cast<LPARAM>(&m_data));
    if (m_icons) {
        ImageList_Destroy(m_icons);
    }
    return result == IDOK ? m_chosen : std::wstring();
}

// --- Start ---

bool CFileDialog::OnInit() {
    m_icons = CreateFileIcons();
    m_files.Attach(GetItem(kFiles), m_icons);
    FillPlaces();
    for (const SFilter& filter : m_filters) {
        Send(kFilter, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(filter.name.c_str()));
    }
    m_nameField.Attach(GetItem(kName),
                       [this](const std::wstring& typed) { return SuggestPaths(m_files, typed); });
    m_pathField.Attach(GetItem(kPath), [this](const std::wstring& typed) {
        return SuggestFolders(m_files.GetFolder(), typed);
    });
    SetClientSize(kWidth, kHeight);
    // Turns the index that counts from 1 into a valid one from 0: with three filters, 2 gives 1, 0
    // gives 0 and 9 gives 2. The names must be in the box by now, or there is nothing to select.
    SetFilter(std::clamp(static_cast<int>(m_data.nFilterIndex) - 1, 0,
                         std::max(0, static_cast<int>(m_filters.size()) - 1)));
    std::wstring name;
    if (!OpenFolder(FindStartFolder(&name))) {
        OpenFolder(GetHomeFolder());
    }
    SetItemText(kName, name);
    m_files.Select(name);
    return true;
}

void CFileDialog::FillPlaces() {
    m_places = GetPlaces();
    Send(kPlaces, LVM_SETIMAGELIST, LVSIL_SMALL, reinterpret_cast<LPARAM>(m_icons));
    LVCOLUMNW column = {LVCF_WIDTH, 0, kPlacesWidth - 2, nullptr, 0, 0};
    Send(kPlaces, LVM_INSERTCOLUMNW, 0, reinterpret_cast<LPARAM>(&column));
    // Indexed by the number of the place's kind, so the order must follow that enumeration and a
    // new kind needs an entry.
    const EFileIcon icons[] = {EFileIcon::Home, EFileIcon::Desktop, EFileIcon::Folder, EFileIcon::Drive};
    for (size_t i = 0; i < m_places.size(); ++i) {
        LVITEMW item = {};
        item.mask = LVIF_TEXT | LVIF_IMAGE;
        // Rows keep the order of m_places; OnNotify and OpenFolder use the row number as its
        // index.
        item.iItem = static_cast<int>(i);
        item.iImage = static_cast<int>(icons[static_cast<int>(m_places[i].kind)]);
        item.pszText = const_cast<LPWSTR>(m_places[i].name.c_str());
        Send(kPlaces, LVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&item));
    }
}

// The folder of the given file, else the given folder, else the last one that was used.
std::wstring CFileDialog::FindStartFolder(std::wstring* name) const {
    const std::wstring file = m_data.lpstrFile ? m_data.lpstrFile : L"";
    std::wstring folder = m_data.lpstrInitialDir ? m_data.lpstrInitialDir : L"";
    // Only text with a separator names a folder; a bare "a.txt" just fills the name field. Text
    // that is itself a folder opens it and leaves the name empty.
    if (file.find_first_of(L"\\/") != std::wstring::npos) {
        const std::wstring path = FromTypedPath(GetHomeFolder(), file);
        *name = IsFolder(path) ? L"" : GetLastPart(path);
        return IsFolder(path) ? path : GetParentFolder(path);
    }
    *name = file;
    if (folder.empty()) {
        std::lock_guard lock(g_lastFolderLock);
        folder = g_lastFolder;
    }
    return folder.empty() ? GetHomeFolder() : FromTypedPath(GetHomeFolder(), folder);
}

// The lists take up the spare height; the path, the file list and the fields take up the width. At
// width 760, right is 748, the files start at 12 + 150 + 8 = 170 and are 578 wide, and the fields
// are 748 - 88 - 8 - 170 = 482 wide.
void CFileDialog::OnSize(int width, int height) {
    const int right = width - kMargin, bottom = height - kMargin;
    const int listTop = kMargin + kRow + kGap, typeTop = bottom - kRow, nameTop = typeTop - kRow - kGap;
    const int listHeight = nameTop - kMargin - listTop, filesLeft = kMargin + kPlacesWidth + kGap;
    Place(kUp, kMargin, kMargin, 56, kRow);
    Place(kNewFolder, right - 100, kMargin, 100, kRow);
    Place(kPath, kMargin + 56 + kGap, kMargin, right - 100 - kGap - (kMargin + 56 + kGap), kRow);
    Place(kPlaces, kMargin, listTop, kPlacesWidth, listHeight);
    Place(kFiles, filesLeft, listTop, right - filesLeft, listHeight);
    const int fieldLeft = filesLeft, fieldWidth = right - kButtonWidth - kGap - fieldLeft;
    Place(kNameLabel, fieldLeft - kGap - kLabelWidth, nameTop, kLabelWidth, kRow);
    Place(kName, fieldLeft, nameTop, fieldWidth, kRow);
    Place(kFilterLabel, fieldLeft - kGap - kLabelWidth, typeTop, kLabelWidth, kRow);
    Place(kFilter, fieldLeft, typeTop, fieldWidth, kRow);
    Place(IDOK, right - kButtonWidth, nameTop, kButtonWidth, kRow);
    Place(IDCANCEL, right - kButtonWidth, typeTop, kButtonWidth, kRow);
}

// --- Moving about ---

bool CFileDialog::OpenFolder(const std::wstring& folder) {
    // This comes first, so that after a failure the path field and the marked place still show the
    // old folder.
    if (!m_files.Open(folder)) {
        return false;
    }
    SetItemText(kPath, ToShownPath(folder));
    EnableWindow(GetItem(kUp), folder != L"\\");
    for (size_t i = 0; i < m_places.size(); ++i) {
        LVITEMW item = {};
        // Rows are cleared as well as set, so a folder that is not a place leaves none marked.
        // OnNotify ignores the LVN_ITEMCHANGED that this causes in the places list.
        item.state = m_places[i].path == folder ? LVIS_SELECTED : 0;
        item.stateMask = LVIS_SELECTED;
        Send(kPlaces, LVM_SETITEMSTATE, i, reinterpret_cast<LPARAM>(&item));
    }
    return true;
}

void CFileDialog::OpenParent() {
    // Kept from before the move, so that the folder just left gets selected in its parent: going
    // up from \home\docs shows \home with docs selected.
    const std::wstring left = m_files.GetFolder();
    OpenFolder(GetParentFolder(left));
    m_files.Select(GetLastPart(left));
}

// With filters present, the index must be valid, as it is used unchecked. CB_SETCURSEL sends no
// CBN_SELCHANGE, so this does not come back through OnCommand.
void CFileDialog::SetFilter(int filter) {
    m_filter = filter;
    Send(kFilter, CB_SETCURSEL, static_cast<WPARAM>(filter));
    m_files.SetPatterns(m_filters.empty() ? L"" : m_filters[filter].patterns);
}

void CFileDialog::ShowSelectedName() {
    const SFolderEntry* entry = m_files.GetSelected();
    if (entry && !entry->isFolder) {
        SetItemText(kName, entry->name);
    }
}

void CFileDialog::CreateNewFolder() {
    std::wstring name = L"New Folder";
    // Looks for a free name to propose: with "New Folder" and "New Folder 2" present it offers
    // "New Folder 3".
    for (int i = 2; IsFolder(JoinPath(m_files.GetFolder(), name)); ++i) {
        name = L"New Folder " + std::to_wstring(i);
    }
    if (!AskForName(m_dialog, L"New Folder", L"Name of the new &folder:", &name)) {
        return;
    }
    const std::wstring path = FromTypedPath(m_files.GetFolder(), name);
    if (!MakeFolder(path)) {
        Ask(L"The folder \u201C" + name + L"\u201D could not be made here.", MB_OK | MB_ICONERROR);
        return;
    }
    OpenFolder(path);
    SetFocus(GetItem(kName));
}

// --- Messages ---

void CFileDialog::OnCommand(int id, UINT code) {
    switch (id) {
        case IDOK:
            return OnAccept();
        case IDCANCEL:
            return End(IDCANCEL);
        case kUp:
            return OpenParent();
        case kNewFolder:
            return CreateNewFolder();
        case kFilter:
            if (code == CBN_SELCHANGE) {
                SetFilter(static_cast<int>(Send(kFilter, CB_GETCURSEL)));
            }
            return;
        case kName:
            if (code == EN_CHANGE) {
                m_nameField.OnChange();
            }
            return;
        case kPath:
            if (code == EN_CHANGE) {
                m_pathField.OnChange();
            }
            return;
        default:
            return;
    }
}

LRESULT CFileDialog::OnNotify(const NMHDR& header) {
    const bool isPlaces = header.idFrom == kPlaces;
    // The row is taken from the selection, not from the notification, because OnAccept also passes
    // a bare NMHDR here. -1 means that nothing is selected.
    if (header.code == NM_CLICK && isPlaces) {
        const auto place =
            static_cast<int>(Send(kPlaces, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED));
        if (place >= 0) {
            OpenFolder(m_places[place].path);
        }
    } else if (header.code == LVN_ITEMCHANGED && !isPlaces) {
        ShowSelectedName();
    } else if (header.code == NM_DBLCLK && !isPlaces) {
        PostMessageW(m_dialog, WM_COMMAND, IDOK, 0);  // the list still works on the click
    } else if (header.code == LVN_COLUMNCLICK) {
        m_files.SortBy(reinterpret_cast<const NMLISTVIEW&>(header).iSubItem);
    } else if (header.code == LVN_KEYDOWN && !isPlaces) {
        const WORD key = reinterpret_cast<const NMLVKEYDOWN&>(header).wVKey;
        if (key == VK_BACK) {
            OpenParent();
            return 1;
        }
        if (key == 'H' && GetKeyState(VK_CONTROL) < 0) {
            m_files.ToggleHidden();
            return 1;
        }
    }
    return 0;
}

bool CFileDialog::OnMessage(UINT message, WPARAM /*wParam*/, LPARAM /*lParam*/) {
    // WM_DESTROY reaches the dialog before its children are destroyed, so the controls still exist
    // while the fields detach. Answering false leaves the message to the default handling.
    if (message == WM_DESTROY) {
        m_nameField.Detach();
        m_pathField.Detach();
    }
    return false;
}

// --- The choice ---

void CFileDialog::OnAccept() {
    // The focus decides what accepting means: the path field, the places list and a folder
    // selected in the file list each have their own way. Otherwise, as after a click on Open, the
    // name field counts, which ShowSelectedName fills from a selected file.
    const HWND focus = GetFocus();
    const SFolderEntry* selected = m_files.GetSelected();
    if (focus == GetItem(kPath)) {
        const std::wstring folder = FromTypedPath(m_files.GetFolder(), GetItemText(kPath));
        if (IsFile(folder)) {
            AcceptFile(folder);
        } else if (!OpenFolder(folder)) {
            Ask(L"There is no folder \u201C" + ToShownPath(folder) + L"\u201D.", MB_OK | MB_ICONWARNING);
        }
    } else if (focus == GetItem(kPlaces)) {
        NMHDR click = {GetItem(kPlaces), kPlaces, NM_CLICK};
        OnNotify(click);
    } else if (focus == GetItem(kFiles) && selected && selected->isFolder) {
        OpenFolder(JoinPath(m_files.GetFolder(), selected->name));
    } else {
        AcceptTyped(GetItemText(kName));
    }
}

void CFileDialog::AcceptTyped(const std::wstring& typed) {
    if (typed.empty()) {
        return;
    }
    // A typed pattern such as "*.png" filters the list and leaves the dialog open. m_filter does
    // not change, so AddExtension still goes by the type field.
    if (typed.find_first_of(L"*?") != std::wstring::npos) {
        m_files.SetPatterns(typed);
        return;
    }
    const std::wstring path = FromTypedPath(m_files.GetFolder(), typed);
    if (IsFolder(path)) {
        OpenFolder(path);
        SetItemText(kName, L"");
        return;
    }
    AcceptFile(path);
}

std::wstring CFileDialog::AddExtension(const std::wstring& path) const {
    // Only the last part is searched for a dot: "my.dir\report" can still get an extension,
    // "report.txt" keeps its own. Without lpstrDefExt nothing is added, whatever the filter says.
    const std::wstring name = GetLastPart(path);
    if (!m_data.lpstrDefExt || !*m_data.lpstrDefExt || name.find(L'.') != std::wstring::npos) {
        return path;
    }
    // The chosen filter knows better when it stands for one kind of file.
    const std::wstring patterns = m_filters.empty() ? L"" : m_filters[m_filter].patterns;
    // One kind means "*." followed by no wildcard, semicolon or space. With "*.png" the name "a"
    // becomes "a.png"; "*.*" and "*.jpg;*.jpeg" fall back to lpstrDefExt.
    const bool isOneKind = patterns.size() > 2 && patterns.compare(0, 2, L"*.") == 0 &&
                           patterns.find_first_of(L"*?; ", 2) == std::wstring::npos;
    return path + L"." + (isOneKind ? patterns.substr(2) : std::wstring(m_data.lpstrDefExt));
}

void CFileDialog::AcceptFile(std::wstring path) {
    // When opening, an existing "notes" is taken as it is, and only a missing one is tried as
    // "notes.txt". When saving, the extension is added first, so that the checks below see the
    // final name.
    if (m_saves || !IsFile(path)) {
        path = AddExtension(path);
    }
    const std::wstring name = GetLastPart(path);
    if (!IsFolder(GetParentFolder(path))) {
        Ask(L"There is no folder \u201C" + ToShownPath(GetParentFolder(path)) + L"\u201D.",
            MB_OK | MB_ICONWARNING);
        return;
    }
    if (!m_saves && (m_data.Flags & OFN_FILEMUSTEXIST) && !IsFile(path)) {
        Ask(L"There is no file \u201C" + name + L"\u201D in this folder.", MB_OK | MB_ICONWARNING);
        return;
    }
    // Asked whatever the flags say. No is the default button, and any answer but Yes returns to
    // the open dialog.
    if (m_saves && IsFile(path) &&
        Ask(L"There is a file \u201C" + name + L"\u201D already. Replace it?",
            MB_YESNO | MB_ICONWARNING | MB_DEFBUTTON2) != IDYES) {
        return;
    }
    m_chosen = path;
    {
        std::lock_guard lock(g_lastFolderLock);
        g_lastFolder = GetParentFolder(path);
    }
    End(IDOK);
}

// --- For callers ---

CTestAnswers<std::wstring> g_answers;

// An empty path stands for a cancel and sets no error. For "C:\docs\a.txt", 13 characters,
// nMaxFile must be at least 14 to hold the terminator; nFileOffset becomes 8 and nFileExtension
// 10.
BOOL Answer(OPENFILENAMEW* data, const std::wstring& path) {
    if (path.empty()) {
        return FALSE;
    }
    if (!data->lpstrFile || path.size() >= data->nMaxFile) {
        t_error = FNERR_BUFFERTOOSMALL;
        return FALSE;
    }
    std::wmemcpy(data->lpstrFile, path.c_str(), path.size() + 1);
    const std::wstring name = GetLastPart(path);
    const size_t dot = path.rfind(L'.');
    data->nFileOffset = static_cast<WORD>(path.size() - name.size());
    // A dot before the name belongs to a folder, as in "\my.dir\a", and does not start an
    // extension.
    data->nFileExtension =
        static_cast<WORD>(dot == std::wstring::npos || dot < data->nFileOffset ? 0 : dot + 1);
    if (data->lpstrFileTitle && name.size() < data->nMaxFileTitle) {
        std::wmemcpy(data->lpstrFileTitle, name.c_str(), name.size() + 1);
    }
    return TRUE;
}

// The error is cleared first, so that a cancel, FALSE with error 0, differs from a buffer that is
// too small. A queued answer replaces the dialog and leaves nFilterIndex alone; an empty one acts
// as a cancel.
BOOL Run(OPENFILENAMEW* data, bool saves) {
    t_error = 0;
    if (!data) {
        return FALSE;
    }
    std::wstring path;
    if (!g_answers.Take(&path)) {
        CFileDialog dialog(*data, saves);
        path = dialog.Choose();
        data->nFilterIndex = path.empty() ? data->nFilterIndex : dialog.GetFilterIndex();
    }
    return Answer(data, path);
}

}  // namespace

BOOL GetOpenFileNameW(OPENFILENAMEW* data) {
    return Run(data, false);
}

BOOL GetSaveFileNameW(OPENFILENAMEW* data) {
    return Run(data, true);
}

DWORD CommDlgExtendedError() {
    return t_error;
}

void AnswerFileDialog(const std::wstring& path) {
    g_answers.Add(path);
}

int ClearFileAnswers() {
    return g_answers.Clear();
}
