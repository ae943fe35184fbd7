/*
 * Keeps the list of files used last, newest first, in the registry and in a menu. ReadRecentFiles
 * fills m_files once; adding or removing a path changes that list and writes it back at once. The
 * menu is rebuilt from m_files when it is about to open, and GetRecentFile turns a chosen command
 * back into a path by its distance from the first id.
 */
#include "frame/RecentFiles.h"

#include <algorithm>

#include "core/CommandIds.h"
#include "core/Options.h"
#include "libs/support/Settings.h"
#include "platform/dialogs/FolderContents.h"
#include "platform/user/Menu.h"

namespace {

constexpr const char* kKey = "Software\\Viewer\\Recent";
constexpr const char* kCount = "Count";
constexpr int kShown = 70;

// A folder name may hold what menus take for a mark.
CTextString GetLabel(size_t number, const CTextString& path) {
    const CTextString shown = ShortenPath(ToShownPath(path.GetString()), kShown);
    std::wstring text = L"&" + std::to_wstring(number) + L" ";
    for (const wchar_t c : shown.GetString())
        text += c == L'&' ? std::wstring(L"&&") : std::wstring(1, c);
    return text;
}

}  // namespace

// Keeps the start and the file name and drops the middle. With a count of 20,
// C:\data\projects\a.txt has 22 characters; its name with the separator takes 6 and the dots 3, so
// 11 remain for the start: C:\data\pro...\a.txt.
CTextString ShortenPath(const CTextString& path, int count) {
    const std::wstring& text = path.GetString();
    if (path.GetLength() <= count)
        return path;
    const size_t separator = text.find_last_of(L"\\/");
    const std::wstring name = separator == std::wstring::npos ? text : text.substr(separator);
    // At least 4, so that taking off 3 for the dots cannot go below zero.
    const auto most = static_cast<size_t>(std::max(count, 4));
    // No room for any folder, so the name itself is cut at its end.
    if (name.size() + 3 >= most)
        return name.substr(0, most - 3) + L"...";
    return text.substr(0, most - 3 - name.size()) + L"..." + name;
}

void CRecentFileMenu::ReadRecentFiles() {
    m_files.clear();
    int32_t count = 0;
    ReadRegistryNumber(HKEY_CURRENT_USER, kKey, kCount, &count);
    // A stored count above kMost is cut, and missing or empty entries are skipped. If no count can
    // be read, it stays 0 and the list is empty.
    for (int i = 1; i <= std::min<int>(count, kMost); ++i)
        if (CTextString path; ReadRegistryText(HKEY_CURRENT_USER, kKey, CombineWithKeyText("File", i), &path) && !path.IsEmpty())
            m_files.push_back(path);
}

void CRecentFileMenu::WriteRecentFiles() const {
    WriteRegistryNumber(HKEY_CURRENT_USER, kKey, kCount, static_cast<int32_t>(m_files.size()));
    // Goes through all kMost places, so entries left from a longer list are deleted.
    for (size_t i = 0; i < kMost; ++i) {
        const CTextString name = CombineWithKeyText("File", static_cast<int>(i) + 1);
        if (i < m_files.size())
            WriteRegistryEntry(HKEY_CURRENT_USER, kKey, name, m_files[i]);
        else
            DeleteRegistryEntry(HKEY_CURRENT_USER, kKey, name);
    }
}

void CRecentFileMenu::AddRecentFile(const CTextString& path) {
    // Taking the path out first moves a known file to the front instead of listing it twice.
    std::erase(m_files, path);
    m_files.insert(m_files.begin(), path);
    if (m_files.size() > kMost)
        m_files.pop_back();
    WriteRecentFiles();
}

void CRecentFileMenu::RemoveRecentFile(const CTextString& path) {
    if (std::erase(m_files, path))
        WriteRecentFiles();
}

CTextString CRecentFileMenu::GetRecentFile(UINT command) const {
    // A command below the first id wraps to a huge number, so the one comparison catches both ends
    // and gives an empty text.
    const size_t index = command - CMD_FILE_MRU_FIRST;
    return index < m_files.size() ? m_files[index] : CTextString();
}

void CRecentFileMenu::UpdateRecentFileMenu(HMENU menu) const {
    int place = 0;
    const int count = GetMenuItemCount(menu);
    // The entry with the first id marks the place. Menus without it are left alone, and so is the
    // menu when there are no files.
    while (place < count && GetMenuItemID(menu, place) != CMD_FILE_MRU_FIRST)
        ++place;
    if (place == count || m_files.empty())
        return;
    for (UINT id = CMD_FILE_MRU_FIRST; id <= CMD_FILE_MRU_LAST; ++id)
        DeleteMenu(menu, id, MF_BYCOMMAND);
    // The first file gets the first id again, so the next call finds the mark. With the mark at 5,
    // three files go to places 5, 6 and 7.
    for (size_t i = 0; i < m_files.size(); ++i)
        InsertMenuW(menu, static_cast<UINT>(place + static_cast<int>(i)), MF_BYPOSITION, CMD_FILE_MRU_FIRST + i, GetLabel(i + 1, m_files[i]).GetText());
}
