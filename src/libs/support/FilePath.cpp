/*
 * Takes paths, file names and web addresses apart as plain texts, and finds or makes the folders
 * that the program uses. Folder, file name, title and extension all rest on one search for the
 * last separator. Title and extension start from the file name, so a dot in the name of a folder
 * is not taken for an ending.
 */
#include "libs/support/FilePath.h"

#include <algorithm>
#include <cstdlib>

#include "platform/kernel/Files.h"
#include "platform/kernel/Modules.h"
#include "platform/kernel/Utf8.h"

namespace {

int FindLastSeparator(const CTextString& path) {
    return std::max(path.FindReverse(L'\\'), path.FindReverse(L'/'));
}

int FindExtension(const CTextString& name) {
    const int dot = name.FindReverse(L'.');
    return dot > 0 ? dot : -1;  // ".config" is a name, not an ending
}

// "%41" is A; what is no escape stays.
std::string UndoEscapes(const std::string& text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        // Both digits must lie inside the text, so "%4" at the end is copied as it stands. After
        // this test stoi cannot throw.
        const bool isEscape = text[i] == '%' && i + 2 < text.size() && isxdigit(static_cast<unsigned char>(text[i + 1])) &&
                              isxdigit(static_cast<unsigned char>(text[i + 2]));
        result += isEscape ? static_cast<char>(std::stoi(text.substr(i + 1, 2), nullptr, 16)) : text[i];
        i += isEscape ? 2 : 0;
    }
    return result;
}

}  // namespace

// An empty path gets no separator in front, so a relative part stays relative. Both "a" and "a\"
// with the part "b" give "a\b".
void CFilePath::AppendPart(const CTextString& part) {
    const wchar_t last = m_path.GetAt(m_path.GetLength() - 1);
    if (!m_path.IsEmpty() && last != L'\\' && last != L'/')
        m_path.Append(L'\\');
    m_path.Append(part);
}

bool CFilePath::Exists() const {
    return GetFileAttributesW(m_path.GetText()) != INVALID_FILE_ATTRIBUTES;
}

bool CFilePath::IsFolder() const {
    const DWORD attributes = GetFileAttributesW(m_path.GetText());
    // INVALID_FILE_ATTRIBUTES has all bits set, the folder bit too, so it must be ruled out as
    // well.
    return attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_DIRECTORY);
}

CTextString CFilePath::GetFolder() const {
    const int separator = FindLastSeparator(m_path);
    return separator < 0 ? CTextString() : m_path.Left(separator);
}

CTextString CFilePath::GetFileName() const {
    return m_path.Mid(FindLastSeparator(m_path) + 1);
}

CTextString CFilePath::GetTitle() const {
    const CTextString name = GetFileName();
    return name.Left(FindExtension(name));
}

CTextString CFilePath::GetExtension() const {
    const CTextString name = GetFileName();
    const int dot = FindExtension(name);
    return dot < 0 ? CTextString() : name.Mid(dot + 1).GetFolded();
}

void GetBaseDirectory(CTextString* out) {
    *out = GetBaseDirectory();
}

CTextString GetBaseDirectory() {
    std::wstring path(MAX_PATH, L'\0');
    path.resize(GetModuleFileNameW(nullptr, path.data(), MAX_PATH));
    // Without a separator npos + 1 wraps to 0 and the answer is empty.
    return path.substr(0, path.find_last_of(L"\\/") + 1);
}

CTextString GetCacheDirectory() {
    const char* const cache = getenv("XDG_CACHE_HOME");
    const char* const home = getenv("HOME");
    // A variable that is set but empty counts as not set.
    const std::string base = cache && *cache ? cache : std::string(home ? home : "") + "/.cache";
    const CTextString folder = FromNativePath(base + "/viewer");
    // The parent comes first, since CreateDirectoryW makes one level only. It also fails for a
    // folder that exists already, so the path is returned whatever the two calls answer.
    CreateDirectoryW(FromNativePath(base).c_str(), nullptr);
    CreateDirectoryW(folder.GetText(), nullptr);
    return folder;
}

CTextString MakeTemporaryFolder() {
    std::wstring base(MAX_PATH, L'\0');
    base.resize(GetTempPathW(MAX_PATH, base.data()));
    std::string pattern = ToNativePath(base) + "/viewer-XXXXXX";
    // mkdtemp writes the name it chose over the X signs, so pattern then holds the real folder.
    // The empty text tells of a failure.
    return mkdtemp(pattern.data()) ? CTextString(FromNativePath(pattern)) : CTextString();
}

CTextString CleanFileName(const CTextString& name) {
    std::wstring clean;
    for (const wchar_t c : name.GetString())
        clean += c < 0x20 || wcschr(L"\\/:*?\"<>|", c) ? L'_' : c;
    // A name of nothing but dots and blanks becomes empty here, as npos + 1 is 0. " a?b. " ends as
    // "a_b".
    clean.erase(clean.find_last_not_of(L". ") + 1);
    clean.erase(0, clean.find_first_not_of(L' '));
    return clean;
}

std::wstring MakeFilterText(const CTextString& text) {
    std::wstring filter = text.GetString();
    std::replace(filter.begin(), filter.end(), L'|', L'\0');
    return filter + std::wstring(2, L'\0');
}

// When a test after the scheme fails, parts is already partly filled, so read it only after true.
bool SplitUrl(const CTextString& url, CUrlParts* parts) {
    const int colon = url.Find("://");
    if (colon <= 0)
        return false;
    *parts = {};
    parts->scheme = url.Left(colon).GetFolded();
    for (const wchar_t c : parts->scheme.GetString())
        if (!(c >= L'a' && c <= L'z') && !(c >= L'0' && c <= L'9') && !wcschr(L"+-.", c))
            return false;
    const CTextString rest = url.Mid(colon + 3);
    int slash = rest.Find("/");
    if (slash < 0)
        slash = rest.GetLength();
    CTextString host = rest.Left(slash);
    // A user name before the last @ is dropped; without one, -1 + 1 keeps the host whole.
    const int user = host.FindReverse(L'@');
    host = host.Mid(user + 1);
    const int port = host.FindReverse(L':');
    // A colon inside brackets belongs to the address: "[::1]" has its bracket behind the last
    // colon and no port, "[::1]:80" has the port 80.
    if (port >= 0 && host.Find("]", port) < 0) {
        parts->port = host.Mid(port + 1).ToInt();
        host = host.Left(port);
        if (parts->port < 0 || parts->port > 65535)
            return false;
    }
    parts->host = host.GetFolded();
    parts->path = rest.Mid(slash);
    if (parts->scheme == "file") {
        if (!parts->host.IsEmpty() && parts->host != "localhost")
            return false;
        parts->isLocal = true;
        // Escapes stand for bytes, and several may make up one letter, so they are undone before
        // the text is made wide.
        parts->path = FromNativePath(UndoEscapes(parts->path.GetNarrowText()));
        return true;
    }
    return !parts->host.IsEmpty();
}
