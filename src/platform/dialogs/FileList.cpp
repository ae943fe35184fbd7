/*
 * Keeps two lists of a folder's entries: those that were read, and the sorted part of them that
 * passes the patterns. Open replaces the first; new patterns or another sorting work from it
 * without reading the folder again. These changes end in Fill, which rebuilds the second list
 * together with the rows. A row number is an index into that second list, so the two must only
 * change together. Attach comes first, because Fill and the selection methods send messages to its
 * window.
 */
#include "platform/dialogs/FileList.h"

#include <algorithm>
#include <ctime>
#include <cwchar>

#include "platform/controls/ControlText.h"
#include "platform/controls/ListView.h"
#include "platform/dialogs/FileIcons.h"
#include "platform/user/User.h"

namespace {

// These are the column numbers of the list view and must follow the order of the titles in Attach.
// Fill also counts its subitem texts from kSize.
enum EColumn { kName, kSize, kTime };

std::wstring FormatSize(uint64_t bytes) {
    const wchar_t* const units[] = {L"bytes", L"KB", L"MB", L"GB", L"TB"};
    double value = static_cast<double>(bytes);
    int unit = 0;
    // Steps are 1000, not 1024, and end at TB, where the number just grows longer. 999 stays "999
    // bytes", 1500 becomes "1.5 KB" and 25000 becomes "25 KB".
    while (value >= 1000 && unit < 4) {
        value /= 1000;
        ++unit;
    }
    wchar_t text[32];
    std::swprintf(text, 32, unit > 0 && value < 10 ? L"%.1f %ls" : L"%.0f %ls", value, units[unit]);
    return text;
}

std::wstring FormatTime(std::time_t time) {
    std::tm local = {};
    wchar_t text[32] = L"";
    // A time that cannot be converted leaves the text empty.
    if (localtime_r(&time, &local)) {
        std::wcsftime(text, 32, L"%Y-%m-%d %H:%M", &local);
    }
    return text;
}

// "Part 2" comes before "Part 10".
int CompareNames(const std::wstring& a, const std::wstring& b) {
    const auto isDigit = [](wchar_t c) { return c >= L'0' && c <= L'9'; };
    size_t i = 0, j = 0;
    while (i < a.size() && j < b.size()) {
        // Two runs of digits compare as numbers without being converted, so a long run cannot
        // overflow. After the leading zeros the longer run is the greater one: 2 against 10 has
        // lengths 1 and 2, which gives -1. Only runs of the same length are compared digit by
        // digit.
        if (isDigit(a[i]) && isDigit(b[j])) {
            size_t endA = i, endB = j;
            while (endA < a.size() && isDigit(a[endA])) {
                ++endA;
            }
            while (endB < b.size() && isDigit(b[endB])) {
                ++endB;
            }
            // In a run of zeros the search goes past the end of the run or finds nothing. The
            // bound turns such a run into one of length zero.
            i = std::min(a.find_first_not_of(L'0', i), endA);
            j = std::min(b.find_first_not_of(L'0', j), endB);
            if (endA - i != endB - j) {
                return endA - i < endB - j ? -1 : 1;
            }
            if (const int order = a.compare(i, endA - i, b, j, endB - j)) {
                return order;
            }
            i = endA;
            j = endB;
        } else {
            if (const int order = CompareWithoutCase(a.substr(i, 1), b.substr(j, 1))) {
                return order;
            }
            ++i;
            ++j;
        }
    }
    // The name that has text left comes later. Names that tie up to here, such as "a1" and "A01",
    // get a fixed order from the plain comparison, so zero means the very same name.
    return i < a.size() ? 1 : j < b.size() ? -1 : a.compare(b);
}

}  // namespace

void CFileList::Attach(HWND list, HIMAGELIST icons) {
    m_list = list;
    SendMessageW(list, LVM_SETIMAGELIST, LVSIL_SMALL, reinterpret_cast<LPARAM>(icons));
    const struct {
        const wchar_t* title;
        int width, format;
    } columns[] = {{L"Name", 290, LVCFMT_LEFT | HDF_SORTUP},
                   {L"Size", 80, LVCFMT_RIGHT},
                   {L"Modified", 130, LVCFMT_LEFT}};
    for (int i = 0; i < 3; ++i) {
        LVCOLUMNW column = {LVCF_TEXT | LVCF_WIDTH | LVCF_FMT,
                            columns[i].format,
                            columns[i].width,
                            const_cast<LPWSTR>(columns[i].title),
                            0,
                            i};
        SendMessageW(list, LVM_INSERTCOLUMNW, static_cast<WPARAM>(i), reinterpret_cast<LPARAM>(&column));
    }
}

bool CFileList::Open(const std::wstring& folder) {
    std::vector<SFolderEntry> entries;
    // Reading goes into a local list, so a failure leaves m_folder, m_all and the rows untouched.
    if (!ReadFolder(folder, m_hidden, &entries)) {
        return false;
    }
    m_folder = folder;
    m_all = std::move(entries);
    Fill();
    return true;
}

void CFileList::SetPatterns(const std::wstring& patterns) {
    m_patterns = patterns;
    Fill();
}

void CFileList::ToggleHidden() {
    m_hidden = !m_hidden;
    // Hidden entries are dropped while reading and are not in m_all, so Fill alone could not bring
    // them back.
    Open(m_folder);
}

void CFileList::SortBy(int column) {
    // The same column again turns the direction round; another column starts rising. This needs
    // the old m_column, so it comes before the assignment.
    m_falling = column == m_column && !m_falling;
    m_column = column;
    for (int i = 0; i < 3; ++i) {
        const int arrow = i != column ? 0 : m_falling ? HDF_SORTDOWN : HDF_SORTUP;
        // The format is replaced as a whole, so the alignment has to be given again with the
        // arrow.
        LVCOLUMNW data = {LVCF_FMT, arrow | (i == kSize ? LVCFMT_RIGHT : LVCFMT_LEFT), 0, nullptr, 0, i};
        SendMessageW(m_list, LVM_SETCOLUMNW, static_cast<WPARAM>(i), reinterpret_cast<LPARAM>(&data));
    }
    Fill();
}

void CFileList::Fill() {
    m_shown.clear();
    std::copy_if(m_all.begin(), m_all.end(), std::back_inserter(m_shown), [this](const SFolderEntry& entry) {
        // Folders pass any pattern, so that one can still go into them.
        return entry.isFolder || MatchesPatterns(entry.name, m_patterns);
    });
    std::stable_sort(m_shown.begin(), m_shown.end(), [this](const SFolderEntry& a, const SFolderEntry& b) {
        // This is settled before m_falling is looked at, so folders stay on top in both
        // directions.
        if (a.isFolder != b.isFolder) {
            return a.isFolder;
        }
        // Swapping the two entries reverses the order, names included. Equal sizes or times fall
        // through to the name, and folders sorted by size do so as well.
        const SFolderEntry &first = m_falling ? b : a, &second = m_falling ? a : b;
        if (m_column == kSize && !a.isFolder && first.size != second.size) {
            return first.size < second.size;
        }
        if (m_column == kTime && first.time != second.time) {
            return first.time < second.time;
        }
        return CompareNames(first.name, second.name) < 0;
    });
    // Redrawing is off while the rows are replaced, and the list is painted once at the end.
    SendMessageW(m_list, WM_SETREDRAW, FALSE, 0);
    SendMessageW(m_list, LVM_DELETEALLITEMS, 0, 0);
    for (int i = 0; i < static_cast<int>(m_shown.size()); ++i) {
        const SFolderEntry& entry = m_shown[i];
        LVITEMW item = {};
        item.mask = LVIF_TEXT | LVIF_IMAGE;
        item.iItem = i;
        item.iImage = static_cast<int>(entry.isFolder ? EFileIcon::Folder : EFileIcon::File);
        item.pszText = const_cast<LPWSTR>(entry.name.c_str());
        SendMessageW(m_list, LVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&item));
        const std::wstring texts[] = {entry.isFolder ? L"" : FormatSize(entry.size), FormatTime(entry.time)};
        item.mask = LVIF_TEXT;
        for (item.iSubItem = kSize; item.iSubItem <= kTime; ++item.iSubItem) {
            item.pszText = const_cast<LPWSTR>(texts[item.iSubItem - kSize].c_str());
            SendMessageW(m_list, LVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&item));
        }
    }
    // The choice depends on m_all, not m_shown: it tells a folder without entries from one whose
    // entries the patterns hold back.
    SetWindowTextW(m_list, m_all.empty() ? L"This folder is empty" : L"No files of this type");
    SendMessageW(m_list, WM_SETREDRAW, TRUE, 0);
    InvalidateRect(m_list, nullptr, FALSE);
}

const SFolderEntry* CFileList::GetSelected() const {
    // Starting at -1 includes the first row in the search, and -1 is also the answer when no row
    // is selected. The pointer that is returned leads into m_shown and is good only until the next
    // Fill.
    const auto row =
        static_cast<int>(SendMessageW(m_list, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED));
    return row >= 0 && row < static_cast<int>(m_shown.size()) ? &m_shown[row] : nullptr;
}

void CFileList::Select(const std::wstring& name) {
    // Letter case counts here. A name that is not among the rows leaves the selection as it was.
    const auto found = std::find_if(m_shown.begin(), m_shown.end(),
                                    [&](const SFolderEntry& entry) { return entry.name == name; });
    if (found != m_shown.end()) {
        const auto row = static_cast<WPARAM>(found - m_shown.begin());
        LVITEMW item = {};
        item.state = item.stateMask = LVIS_SELECTED | LVIS_FOCUSED;
        SendMessageW(m_list, LVM_SETITEMSTATE, row, reinterpret_cast<LPARAM>(&item));
        SendMessageW(m_list, LVM_ENSUREVISIBLE, row, FALSE);
    }
}

std::vector<std::wstring> CFileList::Suggest(const std::wstring& start) const {
    std::vector<std::wstring> names;
    // Going through m_shown means that files the patterns hold back are not suggested, and that
    // the names come in the order of the rows.
    for (const SFolderEntry& entry : m_shown) {
        if (BeginsWith(entry.name, start)) {
            names.push_back(entry.isFolder ? entry.name + L"/" : entry.name);
        }
    }
    return names;
}
