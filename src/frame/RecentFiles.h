// The documents that were opened last, in the File menu and in the registry. Written after every change.
#pragma once

#include <vector>

#include "libs/foundation/TextString.h"

class CRecentFileMenu {
public:
    void ReadRecentFiles();
    void AddRecentFile(const CTextString& path);
    void RemoveRecentFile(const CTextString& path);
    // By the command of its menu item; empty when there is none.
    CTextString GetRecentFile(UINT command) const;
    // Puts the list into a menu that holds the place for it.
    void UpdateRecentFileMenu(HMENU menu) const;

private:
    void WriteRecentFiles() const;

    static constexpr size_t kMost = 15;
    std::vector<CTextString> m_files;  // the newest first
};

// At most count characters: parts of the folder give way to an ellipsis, the name stays as long as it can.
CTextString ShortenPath(const CTextString& path, int count);
