/*
 * Reads folders, tests names against patterns, finds the places to begin from and does the path
 * arithmetic of the file dialogs. FromTypedPath brings typed text and the desktop's settings into
 * one form: backslashes, one at the front and none at the end except for the root. ToShownPath
 * turns the separators back for people. GetPlaces builds on most of the other functions. Nothing
 * is kept between calls, so the answers follow the disk and the environment of that moment.
 */
#include "platform/dialogs/FolderContents.h"

#include <algorithm>
#include <cstdlib>
#include <cwctype>

#include "platform/controls/ControlText.h"
#include "platform/kernel/Files.h"
#include "platform/kernel/Utf8.h"

namespace {

constexpr wchar_t kSeparator = L'\\';

std::time_t ToSeconds(const FILETIME& time) {
    // A FILETIME counts steps of 100 nanoseconds from 1601, a time_t counts seconds from 1970.
    // 116444736000000000 ticks are 11644473600 seconds, which gives 0.
    constexpr int64_t kTicksPerSecond = 10'000'000, kSecondsTo1970 = 11'644'473'600;
    const auto ticks = static_cast<int64_t>(uint64_t{time.dwHighDateTime} << 32 | time.dwLowDateTime);
    return static_cast<std::time_t>(ticks / kTicksPerSecond - kSecondsTo1970);
}

bool MatchesPattern(const wchar_t* name, const wchar_t* pattern, const wchar_t* end) {
    // On a mismatch the last star takes one more character and the rest is tried again from there.
    // With "*.txt" and "a.b.txt" the first dot fits but "b" does not, so the star grows until it
    // holds "a.b". Earlier stars never need another try, which is why one place to return to is
    // enough.
    const wchar_t* star = nullptr;
    const wchar_t* retry = nullptr;
    while (*name) {
        const bool same =
            pattern < end && (*pattern == L'?' || std::towlower(static_cast<wint_t>(*pattern)) ==
                                                      std::towlower(static_cast<wint_t>(*name)));
        // The star is tested before the equal character, because a name can contain "*" itself and
        // would otherwise use up the star as a plain letter.
        if (pattern < end && *pattern == L'*') {
            star = pattern++;
            retry = name;
        } else if (same) {
            ++pattern;
            ++name;
        } else if (star) {
            pattern = star + 1;
            name = ++retry;
        } else {
            return false;
        }
    }
    // The name is used up, so what is left of the pattern may only be stars: "a*" fits "a", but
    // "a?" does not.
    return std::all_of(pattern, end, [](wchar_t c) { return c == L'*'; });
}

// The desktop keeps the places of the usual folders in a file of lines like XDG_MUSIC_DIR="$HOME/Music".
std::wstring ReadUserFolder(const std::string& settings, const std::string& key) {
    // Only values below $HOME are found. Another value, or one that is just "$HOME/", comes out
    // empty, and GetPlaces then takes the usual name.
    const std::string start = "XDG_" + key + "_DIR=\"$HOME/";
    const size_t at = settings.find(start);
    if (at == std::string::npos) {
        return {};
    }
    const size_t from = at + start.size();
    return FromUtf8(settings.substr(from, settings.find('"', from) - from));
}

}  // namespace

bool ReadFolder(const std::wstring& folder, bool hidden, std::vector<SFolderEntry>* entries) {
    // Clearing comes first, so a failed read leaves an empty list and not the entries of an
    // earlier folder.
    entries->clear();
    WIN32_FIND_DATAW data;
    const HANDLE search = FindFirstFileW(JoinPath(folder, L"*").c_str(), &data);
    if (search == INVALID_HANDLE_VALUE) {
        return false;
    }
    do {
        const std::wstring name = data.cFileName;
        // A dot at the front is what makes a name hidden. The entries for the folder itself and
        // its parent are dropped even when hidden ones are wanted.
        if (name != L"." && name != L".." && (hidden || name[0] != L'.')) {
            entries->push_back({name, (data.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) != 0,
                                uint64_t{data.nFileSizeHigh} << 32 | data.nFileSizeLow,
                                ToSeconds(data.ftLastWriteTime)});
        }
    } while (FindNextFileW(search, &data));
    FindClose(search);
    return true;
}

bool MatchesPatterns(const std::wstring& name, const std::wstring& patterns) {
    if (patterns.empty()) {
        return true;
    }
    // "*.txt; *.md" gives the pieces 0 to 5 and 6 to 11, and the second then starts at 7, behind
    // its space. An empty piece, as after a last ";", fits no name.
    for (size_t start = 0; start <= patterns.size();) {
        const size_t end = std::min(patterns.find(L';', start), patterns.size());
        size_t first = start;
        while (first < end && patterns[first] == L' ') {
            ++first;
        }
        // "*.*" means everything, also names without a dot.
        if (patterns.compare(first, end - first, L"*.*") == 0 ||
            (end > first && MatchesPattern(name.c_str(), patterns.data() + first, patterns.data() + end))) {
            return true;
        }
        start = end + 1;
    }
    return false;
}

std::wstring GetHomeFolder() {
    const char* home = std::getenv("HOME");
    // Without a HOME the root stands in, so the result is not empty.
    std::wstring path = home && *home ? FromUtf8(home) : L"/";
    std::replace(path.begin(), path.end(), L'/', kSeparator);
    return path;
}

std::vector<SPlace> GetPlaces() {
    const std::wstring home = GetHomeFolder();
    std::vector<SPlace> places = {{SPlace::EKind::Home, L"Home", home}};
    std::string settings;
    // The result is not needed: when no line is found, each folder below falls back to its usual
    // name.
    ReadWholeFile(JoinPath(home, L".config\\user-dirs.dirs"), &settings);
    const struct {
        const char* key;
        const wchar_t* usual;
    } folders[] = {{"DESKTOP", L"Desktop"},
                   {"DOCUMENTS", L"Documents"},
                   {"DOWNLOAD", L"Downloads"},
                   {"PICTURES", L"Pictures"},
                   {"VIDEOS", L"Videos"}};
    for (const auto& folder : folders) {
        const std::wstring own = ReadUserFolder(settings, folder.key);
        const std::wstring path = FromTypedPath(home, own.empty() ? folder.usual : own);
        // A folder that does not exist is left out, and so is one set to home itself, which is
        // already the first place.
        if (path != home && IsFolder(path)) {
            // This compares the name in the table, not the one on disk, so a desktop folder with
            // another name still gets its kind.
            const bool isDesktop = folder.usual == std::wstring(L"Desktop");
            places.push_back(
                {isDesktop ? SPlace::EKind::Desktop : SPlace::EKind::Folder, GetLastPart(path), path});
        }
    }
    places.push_back({SPlace::EKind::Drive, L"Computer", L"\\"});
    const char* user = std::getenv("USER");
    std::vector<SFolderEntry> drives;
    const std::wstring media = JoinPath(L"\\media", user ? FromUtf8(user) : L"");
    // The user name has to be there: with an empty one, media would be the folder above, and its
    // entries would be listed as drives.
    if (user && *user && ReadFolder(media, false, &drives)) {
        for (const SFolderEntry& drive : drives) {
            places.push_back({SPlace::EKind::Drive, drive.name, JoinPath(media, drive.name)});
        }
    }
    return places;
}

bool IsFolder(const std::wstring& path) {
    const DWORD attributes = GetFileAttributesW(path.c_str());
    // INVALID_FILE_ATTRIBUTES has the directory bit set too, so a missing path would pass as a
    // folder without the first test.
    return attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_DIRECTORY);
}

bool IsFile(const std::wstring& path) {
    const DWORD attributes = GetFileAttributesW(path.c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && !(attributes & FILE_ATTRIBUTE_DIRECTORY);
}

bool MakeFolder(const std::wstring& path) {
    return CreateDirectoryW(path.c_str(), nullptr) != 0;
}

std::wstring GetParentFolder(const std::wstring& path) {
    const size_t last = path.rfind(kSeparator);
    // "\home\me" gives "\home". "\home" has its only separator at 0 and gives the root, as does a
    // path without a separator.
    return last == std::wstring::npos || last == 0 ? L"\\" : path.substr(0, last);
}

std::wstring JoinPath(const std::wstring& folder, const std::wstring& name) {
    // The root ends with its separator already, so "\" and "a" give "\a" and not two separators in
    // a row.
    return !folder.empty() && folder.back() == kSeparator ? folder + name : folder + kSeparator + name;
}

std::wstring GetLastPart(const std::wstring& path) {
    // Without a separator rfind gives npos, and adding 1 wraps to 0, so the whole path comes back.
    return path.substr(path.rfind(kSeparator) + 1);
}

std::wstring ToShownPath(std::wstring path) {
    std::replace(path.begin(), path.end(), kSeparator, L'/');
    return path;
}

std::wstring FromTypedPath(const std::wstring& folder, std::wstring typed) {
    std::replace(typed.begin(), typed.end(), L'/', kSeparator);
    // The tilde counts only alone or before a separator; "~x" is an ordinary name in the folder.
    if (typed == L"~" || typed.compare(0, 2, L"~\\") == 0) {
        typed = GetHomeFolder() + typed.substr(1);
    } else if (typed.empty() || typed[0] != kSeparator) {
        // Empty text also comes here and ends up as the folder itself.
        typed = JoinPath(folder, typed);
    }
    // Without "." and "..", and without a separator at the end.
    std::vector<std::wstring> parts;
    for (size_t start = 0; start < typed.size();) {
        const size_t end = std::min(typed.find(kSeparator, start), typed.size());
        const std::wstring part = typed.substr(start, end - start);
        // In "\home\me", "../b//c/" first becomes "\home\me\..\b\\c\" and then "\home\b\c",
        // because ".." removes "me" and empty parts are skipped. A ".." at the root has nothing to
        // remove and is ignored.
        if (part == L"..") {
            if (!parts.empty()) {
                parts.pop_back();
            }
        } else if (!part.empty() && part != L".") {
            parts.push_back(part);
        }
        start = end + 1;
    }
    std::wstring path;
    for (const std::wstring& part : parts) {
        path += kSeparator + part;
    }
    return path.empty() ? L"\\" : path;
}
