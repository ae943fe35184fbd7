// The list of a folder's files: sorted, filtered, with icons.
#pragma once

#include <string>
#include <vector>

#include "platform/dialogs/FolderContents.h"

class CFileList {
public:
    void Attach(HWND list, HIMAGELIST icons);
    // False when the folder cannot be read; the list stays as it is then.
    bool Open(const std::wstring& folder);
    void SetPatterns(const std::wstring& patterns);
    void ToggleHidden();
    void SortBy(int column);

    const std::wstring& GetFolder() const { return m_folder; }
    // Null when nothing is selected.
    const SFolderEntry* GetSelected() const;
    void Select(const std::wstring& name);
    // Names in the folder that begin so, folders with a separator behind them.
    std::vector<std::wstring> Suggest(const std::wstring& start) const;

private:
    void Fill();

    HWND m_list = nullptr;
    std::wstring m_folder, m_patterns;
    std::vector<SFolderEntry> m_all;
    std::vector<SFolderEntry> m_shown;  // in the order of the rows
    int m_column = 0;
    bool m_falling = false, m_hidden = false;
};
