/*
 * Finds completions for a half-typed path by matching the last name in it against one folder's
 * entries. A plain name goes to the file list's own Suggest; text with a separator makes SuggestIn
 * read the folder it names. Empty text gives no suggestions.
 */
#include "platform/dialogs/FolderTyping.h"

#include <algorithm>

#include "platform/controls/ControlText.h"
#include "platform/dialogs/FileList.h"

namespace {

constexpr size_t kMost = 200;

// The typed text up to its last separator stays as it was typed.
std::vector<std::wstring> SuggestIn(const std::wstring& folder, const std::wstring& typed, bool foldersOnly) {
    // "src/ma" splits into "src/" and "ma". With no separator, npos + 1 wraps to 0, so the whole
    // text is the start of a name.
    const size_t cut = typed.find_last_of(L"\\/") + 1;
    const std::wstring before = typed.substr(0, cut), start = typed.substr(cut);
    std::vector<SFolderEntry> entries;
    ReadFolder(FromTypedPath(folder, before.empty() ? L"." : before), !start.empty() && start[0] == L'.',
               &entries);
    std::vector<std::wstring> texts;
    for (const SFolderEntry& entry : entries) {
        // The limit counts matches in the order they were read; sorting comes after it.
        if (texts.size() < kMost && (entry.isFolder || !foldersOnly) && BeginsWith(entry.name, start)) {
            texts.push_back(before + entry.name + (entry.isFolder ? L"/" : L""));
        }
    }
    std::sort(texts.begin(), texts.end(),
              [](const std::wstring& a, const std::wstring& b) { return CompareWithoutCase(a, b) < 0; });
    return texts;
}

}  // namespace

std::vector<std::wstring> SuggestPaths(const CFileList& files, const std::wstring& typed) {
    if (typed.empty()) {
        return {};
    }
    return typed.find_first_of(L"\\/") == std::wstring::npos ? files.Suggest(typed)
                                                             : SuggestIn(files.GetFolder(), typed, false);
}

std::vector<std::wstring> SuggestFolders(const std::wstring& folder, const std::wstring& typed) {
    return typed.empty() ? std::vector<std::wstring>() : SuggestIn(folder, typed, true);
}
