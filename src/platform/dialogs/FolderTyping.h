// What a path that a person begins to type could become.
#pragma once

#include <string>
#include <vector>

class CFileList;

// Files of the list, and of other folders when the text names one.
std::vector<std::wstring> SuggestPaths(const CFileList& files, const std::wstring& typed);
// Folders only; typed is relative to the folder when it does not begin at the top.
std::vector<std::wstring> SuggestFolders(const std::wstring& folder, const std::wstring& typed);
