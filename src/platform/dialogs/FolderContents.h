// What the file dialogs know about folders. Paths are those of the program, with backslashes; people see
// slashes.
#pragma once

#include <ctime>
#include <string>
#include <vector>

#include "platform/kernel/Types.h"

struct SFolderEntry {
    std::wstring name;
    bool isFolder = false;
    uint64_t size = 0;
    std::time_t time = 0;
};

// False when the folder cannot be read. Hidden entries only when asked for.
bool ReadFolder(const std::wstring& folder, bool hidden, std::vector<SFolderEntry>* entries);
// Several patterns are separated by ";". Without letter case.
bool MatchesPatterns(const std::wstring& name, const std::wstring& patterns);

struct SPlace {
    enum class EKind { Home, Desktop, Folder, Drive } kind;
    std::wstring name, path;
};
// The folders that people begin from: home, its usual folders, the whole system, and drives that are plugged
// in.
std::vector<SPlace> GetPlaces();
std::wstring GetHomeFolder();

bool IsFolder(const std::wstring& path);
bool IsFile(const std::wstring& path);
bool MakeFolder(const std::wstring& path);
// The folder above; the same at the top.
std::wstring GetParentFolder(const std::wstring& path);
std::wstring JoinPath(const std::wstring& folder, const std::wstring& name);
std::wstring GetLastPart(const std::wstring& path);
std::wstring ToShownPath(std::wstring path);
// What a person typed: either separator, "~" for home, or relative to the folder.
std::wstring FromTypedPath(const std::wstring& folder, std::wstring typed);
