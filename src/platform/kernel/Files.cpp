#include "platform/kernel/Files.h"

#include <dirent.h>
#include <fcntl.h>
#include <pwd.h>
#include <sys/sendfile.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <ctime>

#include "platform/kernel/KernelObject.h"
#include "platform/kernel/Utf8.h"

namespace {

constexpr ULONGLONG kFileTimeUnit = 10000000, kFileTimeEpoch = 11644473600;  // since 1601, in 100 ns

void SetErrorFromSystem() {
    switch (errno) {
        case ENOENT: SetLastError(ERROR_FILE_NOT_FOUND); break;
        case ENOTDIR: SetLastError(ERROR_PATH_NOT_FOUND); break;
        case EEXIST: SetLastError(ERROR_ALREADY_EXISTS); break;
        case ENAMETOOLONG: SetLastError(ERROR_INVALID_NAME); break;
        case ENOMEM: SetLastError(ERROR_NOT_ENOUGH_MEMORY); break;
        case ENOSPC: SetLastError(112); break;
        default: SetLastError(ERROR_ACCESS_DENIED);
    }
}

BOOL Check(bool done) {
    if (!done)
        SetErrorFromSystem();
    return done;
}

FILETIME ToFileTime(const timespec& time) {
    const ULONGLONG ticks = (static_cast<ULONGLONG>(time.tv_sec) + kFileTimeEpoch) * kFileTimeUnit +
                            static_cast<ULONGLONG>(time.tv_nsec) / 100;
    return {static_cast<DWORD>(ticks), static_cast<DWORD>(ticks >> 32)};
}

std::string FoldName(const char* name) {
    std::wstring folded = FromUtf8(name);
    std::transform(folded.begin(), folded.end(), folded.begin(), towlower);
    return ToUtf8(folded);
}

// The entry of a folder that equals a name but for letter case.
std::string FindWithoutCase(const std::string& folder, const std::string& name) {
    DIR* const listing = opendir(folder.empty() ? "/" : folder.c_str());
    if (!listing)
        return name;
    const std::string wanted = FoldName(name.c_str());
    std::string found = name;
    while (const dirent* entry = readdir(listing))
        if (FoldName(entry->d_name) == wanted) {
            found = entry->d_name;
            break;
        }
    closedir(listing);
    return found;
}

// Share modes are read locks on four bytes far behind the end of any file: who reads, who writes, who bears no other
// reader, who bears no other writer. Each open file has its own locks, so they hold within the process, too.
constexpr off_t kLockBase = 0x7FFFFFFFFFFFFF00;
enum ELockByte { kReads, kWrites, kDeniesReading, kDeniesWriting };

bool LockByte(int file, ELockByte byte) {
    struct flock lock {};
    lock.l_type = F_RDLCK;
    lock.l_start = kLockBase + byte;
    lock.l_len = 1;
    return fcntl(file, F_OFD_SETLK, &lock) == 0;
}

bool IsLockedByOthers(int file, ELockByte byte) {
    struct flock lock {};
    lock.l_type = F_WRLCK;
    lock.l_start = kLockBase + byte;
    lock.l_len = 1;
    return fcntl(file, F_OFD_GETLK, &lock) == 0 && lock.l_type != F_UNLCK;
}

bool Share(int file, DWORD access, DWORD share) {
    const bool reads = access & GENERIC_READ, writes = access & GENERIC_WRITE;
    if (reads)
        LockByte(file, kReads);
    if (writes)
        LockByte(file, kWrites);
    if (!(share & FILE_SHARE_READ))
        LockByte(file, kDeniesReading);
    if (!(share & FILE_SHARE_WRITE))
        LockByte(file, kDeniesWriting);
    return !(reads && IsLockedByOthers(file, kDeniesReading)) && !(writes && IsLockedByOthers(file, kDeniesWriting)) &&
           !(!(share & FILE_SHARE_READ) && IsLockedByOthers(file, kReads)) &&
           !(!(share & FILE_SHARE_WRITE) && IsLockedByOthers(file, kWrites));
}

struct CFileObject : CKernelObject {
    explicit CFileObject(int file) : file(file) {}
    ~CFileObject() override { close(file); }
    const int file;
};

struct CSearchObject : CKernelObject {
    std::string folder;
    std::vector<std::string> names;
    size_t next = 0;
};

bool FitsPattern(const wchar_t* pattern, const wchar_t* name) {
    const wchar_t *star = nullptr, *resume = nullptr;
    while (*name) {
        if (*pattern == L'*') {
            star = ++pattern;
            resume = name;
        } else if (*pattern == L'?' || towlower(*pattern) == towlower(*name)) {
            ++pattern;
            ++name;
        } else if (star) {
            pattern = star;
            name = ++resume;
        } else {
            return false;
        }
    }
    while (*pattern == L'*')
        ++pattern;
    return !*pattern;
}

DWORD GetAttributes(const std::string& path, const struct stat& info) {
    const DWORD kind = S_ISDIR(info.st_mode) ? FILE_ATTRIBUTE_DIRECTORY : 0;
    const DWORD readOnly = access(path.c_str(), W_OK) != 0 ? FILE_ATTRIBUTE_READONLY : 0;
    return kind | readOnly ? kind | readOnly : FILE_ATTRIBUTE_NORMAL;
}

bool FillFindData(CSearchObject& search, WIN32_FIND_DATAW* data) {
    while (search.next < search.names.size()) {
        const std::string& name = search.names[search.next++];
        const std::string path = search.folder + "/" + name;
        struct stat info;
        if (stat(path.c_str(), &info) != 0)
            continue;
        *data = {};
        data->dwFileAttributes = GetAttributes(path, info);
        data->ftCreationTime = data->ftLastWriteTime = ToFileTime(info.st_mtim);
        data->ftLastAccessTime = ToFileTime(info.st_atim);
        data->nFileSizeLow = static_cast<DWORD>(info.st_size);
        data->nFileSizeHigh = static_cast<DWORD>(static_cast<ULONGLONG>(info.st_size) >> 32);
        const std::wstring wide = FromUtf8(name);
        data->cFileName[wide.copy(data->cFileName, 259)] = 0;
        return true;
    }
    SetLastError(18);  // no more files
    return false;
}

DWORD CopyOut(const std::wstring& text, DWORD size, LPWSTR out) {
    if (text.size() + 1 > size)
        return static_cast<DWORD>(text.size() + 1);
    out[text.copy(out, text.size())] = 0;
    return static_cast<DWORD>(text.size());
}

}  // namespace

// --- Paths ---

std::string ToNativePath(const std::wstring& path) {
    if (path.size() > 1 && (path[1] == L':' || ((path[0] == L'\\' || path[0] == L'/') && path[1] == path[0])))
        return {};
    if (path.find(L'\0') != std::wstring::npos)
        return {};
    std::string native = ToUtf8(path);
    std::replace(native.begin(), native.end(), '\\', '/');
    if (native.empty() || access(native.c_str(), F_OK) == 0)
        return native;
    // Part by part, as long as the folder exists.
    std::string found;
    size_t at = 0;
    while (at < native.size()) {
        size_t end = native.find('/', at);
        end = end == std::string::npos ? native.size() : end;
        const std::string part = native.substr(at, end - at);
        if (!part.empty()) {
            const std::string exact = found + part;
            found += access(exact.c_str(), F_OK) == 0 ? part : FindWithoutCase(found.empty() ? "." : found, part);
        }
        if (end < native.size())
            found += '/';
        at = end + 1;
    }
    return found;
}

std::wstring FromNativePath(const std::string& path) {
    std::wstring wide = FromUtf8(path);
    std::replace(wide.begin(), wide.end(), L'/', L'\\');
    return wide;
}

bool ResolveInside(const std::wstring& folder, const std::wstring& name, std::wstring* path) {
    std::wstring clean;
    std::wstring part;
    const auto finishPart = [&] {
        if (part == L"..")
            return false;
        if (!part.empty() && part != L".")
            clean += L'\\' + part;
        part.clear();
        return true;
    };
    if (name.empty() || name[0] == L'/' || name[0] == L'\\')
        return false;
    for (const wchar_t c : name) {
        if (c == L':' || c < 32)
            return false;
        if (c != L'/' && c != L'\\')
            part += c;
        else if (!finishPart())
            return false;
    }
    if (!finishPart() || clean.empty())
        return false;
    *path = folder;
    while (!path->empty() && (path->back() == L'\\' || path->back() == L'/'))
        path->pop_back();
    *path += clean;
    return true;
}

DWORD GetFileAttributesW(LPCWSTR path) {
    const std::string native = ToNativePath(path);
    struct stat info;
    if (native.empty() || stat(native.c_str(), &info) != 0) {
        SetLastError(ERROR_FILE_NOT_FOUND);
        return INVALID_FILE_ATTRIBUTES;
    }
    return GetAttributes(native, info);
}

BOOL SetFileAttributesW(LPCWSTR path, DWORD attributes) {
    const std::string native = ToNativePath(path);
    struct stat info;
    if (stat(native.c_str(), &info) != 0)
        return Check(false);
    const mode_t mode = attributes & FILE_ATTRIBUTE_READONLY ? info.st_mode & ~0222u : info.st_mode | 0200;
    return Check(chmod(native.c_str(), mode) == 0);
}

BOOL CreateDirectoryW(LPCWSTR path, void*) {
    return Check(mkdir(ToNativePath(path).c_str(), 0777) == 0);
}

BOOL RemoveDirectoryW(LPCWSTR path) {
    return Check(rmdir(ToNativePath(path).c_str()) == 0);
}

BOOL DeleteFileW(LPCWSTR path) {
    return Check(unlink(ToNativePath(path).c_str()) == 0);
}

BOOL MoveFileW(LPCWSTR from, LPCWSTR to) {
    const std::string source = ToNativePath(from), target = ToNativePath(to);
    return Check(renameat2(AT_FDCWD, source.c_str(), AT_FDCWD, target.c_str(), RENAME_NOREPLACE) == 0);
}

BOOL CopyFileW(LPCWSTR from, LPCWSTR to, BOOL failIfExists) {
    if (failIfExists && GetFileAttributesW(to) != INVALID_FILE_ATTRIBUTES) {
        SetLastError(ERROR_ALREADY_EXISTS);
        return FALSE;
    }
    std::string content;
    return ReadWholeFile(from, &content) && WriteWholeFile(to, content);
}

DWORD GetCurrentDirectoryW(DWORD size, LPWSTR folder) {
    char path[MAX_PATH];
    return getcwd(path, sizeof(path)) ? CopyOut(FromNativePath(path), size, folder) : 0;
}

DWORD GetFullPathNameW(LPCWSTR path, DWORD size, LPWSTR full, LPWSTR* name) {
    std::string native = ToNativePath(path);
    char here[MAX_PATH];
    if (!native.empty() && native[0] != '/' && getcwd(here, sizeof(here)))
        native = std::string(here) + "/" + native;
    std::vector<std::string> parts;
    for (size_t at = 0; at < native.size();) {
        const size_t end = std::min(native.find('/', at), native.size());
        const std::string part = native.substr(at, end - at);
        if (part == ".." && !parts.empty())
            parts.pop_back();
        else if (!part.empty() && part != "." && part != "..")
            parts.push_back(part);
        at = end + 1;
    }
    std::string joined;
    for (const std::string& part : parts)
        joined += "/" + part;
    const DWORD length = CopyOut(FromNativePath(joined.empty() ? "/" : joined), size, full);
    if (name && length < size)
        *name = wcsrchr(full, L'\\') + 1;
    return length;
}

DWORD GetTempPathW(DWORD size, LPWSTR folder) {
    const char* const place = std::getenv("TMPDIR");
    const std::string path = std::string(place && *place ? place : "/tmp") + "/viewer-" + std::to_string(getuid()) + "/";
    mkdir(path.c_str(), 0700);
    return CopyOut(FromNativePath(path), size, folder);
}

UINT GetTempFileNameW(LPCWSTR folder, LPCWSTR prefix, UINT unique, LPWSTR path) {
    std::wstring base = folder;
    if (!base.empty() && base.back() != L'\\' && base.back() != L'/')
        base += L'\\';
    static std::atomic<UINT> last{static_cast<UINT>(getpid()) * 7 + static_cast<UINT>(time(nullptr))};
    for (int attempt = 0; attempt < 0x10000; ++attempt) {
        const UINT number = unique ? unique : (++last & 0xFFFFFF) + 1;
        const std::wstring full = base + std::wstring(prefix).substr(0, 3) + std::to_wstring(number) + L".tmp";
        if (full.size() >= MAX_PATH)
            return 0;
        path[full.copy(path, full.size())] = 0;
        if (unique)
            return unique;
        const int file = open(ToNativePath(full).c_str(), O_CREAT | O_EXCL | O_RDWR | O_CLOEXEC, 0600);
        if (file >= 0) {
            close(file);
            return number;
        }
        if (errno != EEXIST)
            break;
    }
    SetErrorFromSystem();
    return 0;
}

BOOL GetUserNameW(LPWSTR name, DWORD* size) {
    const passwd* const user = getpwuid(getuid());
    const std::wstring text = user ? FromUtf8(user->pw_name) : L"";
    const DWORD length = CopyOut(text, *size, name);
    const bool fits = length < *size;
    *size = static_cast<DWORD>(text.size() + 1);
    return fits && user;
}

// --- Open files ---

HANDLE CreateFileW(LPCWSTR path, DWORD access, DWORD share, void*, DWORD disposition, DWORD, HANDLE) {
    const std::string native = ToNativePath(path);
    if (native.empty()) {
        SetLastError(ERROR_INVALID_NAME);
        return INVALID_HANDLE_VALUE;
    }
    // Locks need a file that can be read; one that is only written is opened for both where that is allowed.
    const int mode = access & GENERIC_WRITE ? O_RDWR : O_RDONLY;
    const int creation = disposition == CREATE_NEW                                       ? O_CREAT | O_EXCL
                         : disposition == CREATE_ALWAYS || disposition == OPEN_ALWAYS ? O_CREAT
                                                                                      : 0;
    int file = open(native.c_str(), mode | creation | O_CLOEXEC, 0666);
    if (file < 0 && errno == EACCES && mode == O_RDWR && !(access & GENERIC_READ))
        file = open(native.c_str(), O_WRONLY | creation | O_CLOEXEC, 0666);
    struct stat info;
    if (file < 0 || fstat(file, &info) != 0 || S_ISDIR(info.st_mode)) {
        SetErrorFromSystem();
        if (file >= 0) {
            close(file);
            SetLastError(ERROR_ACCESS_DENIED);
        }
        return INVALID_HANDLE_VALUE;
    }
    if (!Share(file, access, share)) {
        close(file);
        SetLastError(ERROR_SHARING_VIOLATION);
        return INVALID_HANDLE_VALUE;
    }
    if ((disposition == CREATE_ALWAYS || disposition == TRUNCATE_EXISTING) && ftruncate(file, 0) != 0)
        SetErrorFromSystem();
    SetLastError(ERROR_SUCCESS);
    const HANDLE handle = AddKernelObject(std::make_shared<CFileObject>(file));
    return handle ? handle : INVALID_HANDLE_VALUE;
}

int GetFileDescriptor(HANDLE handle) {
    const auto object = FindKernelObject<CFileObject>(handle);
    return object ? object->file : -1;
}

BOOL ReadFile(HANDLE handle, void* buffer, DWORD size, DWORD* done, void*) {
    const auto object = FindKernelObject<CFileObject>(handle);
    DWORD total = 0;
    ssize_t count = object ? 1 : -1;
    while (count > 0 && total < size) {
        count = read(object->file, static_cast<char*>(buffer) + total, size - total);
        total += count > 0 ? static_cast<DWORD>(count) : 0;
    }
    if (done)
        *done = total;
    return Check(count >= 0);
}

BOOL WriteFile(HANDLE handle, const void* buffer, DWORD size, DWORD* done, void*) {
    const auto object = FindKernelObject<CFileObject>(handle);
    DWORD total = 0;
    while (object && total < size) {
        const ssize_t count = write(object->file, static_cast<const char*>(buffer) + total, size - total);
        if (count <= 0)
            break;
        total += static_cast<DWORD>(count);
    }
    if (done)
        *done = total;
    return Check(object && total == size);
}

DWORD SetFilePointer(HANDLE handle, LONG low, LONG* high, DWORD method) {
    const auto object = FindKernelObject<CFileObject>(handle);
    const off_t distance = high ? static_cast<off_t>(static_cast<ULONGLONG>(static_cast<uint32_t>(*high)) << 32 |
                                                     static_cast<uint32_t>(low))
                                : low;
    const off_t at = object ? lseek(object->file, distance, static_cast<int>(method)) : -1;
    if (at < 0) {
        SetLastError(object ? 131 : ERROR_INVALID_HANDLE);
        return INVALID_SET_FILE_POINTER;
    }
    if (high)
        *high = static_cast<LONG>(at >> 32);
    SetLastError(ERROR_SUCCESS);
    return static_cast<DWORD>(at);
}

DWORD GetFileSize(HANDLE handle, DWORD* high) {
    const auto object = FindKernelObject<CFileObject>(handle);
    struct stat info;
    if (!object || fstat(object->file, &info) != 0) {
        SetLastError(ERROR_INVALID_HANDLE);
        return INVALID_FILE_SIZE;
    }
    if (high)
        *high = static_cast<DWORD>(info.st_size >> 32);
    return static_cast<DWORD>(info.st_size);
}

BOOL SetEndOfFile(HANDLE handle) {
    const auto object = FindKernelObject<CFileObject>(handle);
    return Check(object && ftruncate(object->file, lseek(object->file, 0, SEEK_CUR)) == 0);
}

BOOL GetFileTime(HANDLE handle, FILETIME* created, FILETIME* accessed, FILETIME* written) {
    const auto object = FindKernelObject<CFileObject>(handle);
    struct stat info;
    if (!object || fstat(object->file, &info) != 0)
        return FALSE;
    if (created)
        *created = ToFileTime(info.st_ctim);
    if (accessed)
        *accessed = ToFileTime(info.st_atim);
    if (written)
        *written = ToFileTime(info.st_mtim);
    return TRUE;
}

bool ReadWholeFile(const std::wstring& path, std::string* content) {
    const int file = open(ToNativePath(path).c_str(), O_RDONLY | O_CLOEXEC);
    struct stat info;
    if (file < 0)
        return Check(false);
    bool ok = fstat(file, &info) == 0 && !S_ISDIR(info.st_mode);
    content->clear();
    char buffer[0x10000];
    while (ok) {
        const ssize_t count = read(file, buffer, sizeof(buffer));
        ok = count >= 0;
        if (count <= 0)
            break;
        content->append(buffer, static_cast<size_t>(count));
    }
    close(file);
    return ok;
}

bool WriteWholeFile(const std::wstring& path, const std::string& content) {
    const std::string target = ToNativePath(path);
    std::string beside = target + ".XXXXXX";
    const int file = target.empty() ? -1 : mkostemp(beside.data(), O_CLOEXEC);
    if (file < 0)
        return Check(false);
    struct stat info;
    const mode_t mask = umask(0);
    umask(mask);
    fchmod(file, stat(target.c_str(), &info) == 0 ? info.st_mode & 0777 : 0666 & ~mask);
    size_t done = 0;
    while (done < content.size()) {
        const ssize_t count = write(file, content.data() + done, content.size() - done);
        if (count <= 0)
            break;
        done += static_cast<size_t>(count);
    }
    const bool written = done == content.size() && close(file) == 0 && rename(beside.c_str(), target.c_str()) == 0;
    if (!written) {
        SetErrorFromSystem();
        if (done != content.size())
            close(file);
        unlink(beside.c_str());
    }
    return written;
}

// --- Search ---

HANDLE FindFirstFileW(LPCWSTR pattern, WIN32_FIND_DATAW* data) {
    const std::wstring full = pattern;
    const size_t cut = full.find_last_of(L"\\/");
    const std::wstring folder = cut == std::wstring::npos ? L"." : cut == 0 ? L"\\" : full.substr(0, cut);
    const std::wstring last = cut == std::wstring::npos ? full : full.substr(cut + 1);
    auto search = std::make_shared<CSearchObject>();
    search->folder = ToNativePath(folder);
    DIR* const listing = search->folder.empty() ? nullptr : opendir(search->folder.c_str());
    if (!listing) {
        SetLastError(ERROR_PATH_NOT_FOUND);
        return INVALID_HANDLE_VALUE;
    }
    while (const dirent* entry = readdir(listing)) {
        // An old habit of callers: "*.*" means everything.
        if (last == L"*.*" || FitsPattern(last.c_str(), FromUtf8(entry->d_name).c_str()))
            search->names.push_back(entry->d_name);
    }
    closedir(listing);
    std::sort(search->names.begin(), search->names.end());
    if (!FillFindData(*search, data)) {
        SetLastError(ERROR_FILE_NOT_FOUND);
        return INVALID_HANDLE_VALUE;
    }
    return AddKernelObject(search);
}

BOOL FindNextFileW(HANDLE handle, WIN32_FIND_DATAW* data) {
    const auto search = FindKernelObject<CSearchObject>(handle);
    return search && FillFindData(*search, data);
}

BOOL FindClose(HANDLE handle) {
    return FindKernelObject<CSearchObject>(handle) && CloseHandle(handle);
}

BOOL FileTimeToLocalFileTime(const FILETIME* time, FILETIME* local) {
    const ULONGLONG ticks = static_cast<ULONGLONG>(time->dwHighDateTime) << 32 | time->dwLowDateTime;
    const auto seconds = static_cast<time_t>(ticks / kFileTimeUnit - kFileTimeEpoch);
    tm parts;
    localtime_r(&seconds, &parts);
    const ULONGLONG moved = ticks + static_cast<ULONGLONG>(static_cast<int64_t>(parts.tm_gmtoff) *
                                                           static_cast<int64_t>(kFileTimeUnit));
    *local = {static_cast<DWORD>(moved), static_cast<DWORD>(moved >> 32)};
    return TRUE;
}

BOOL FileTimeToDosDateTime(const FILETIME* time, WORD* date, WORD* clock) {
    const ULONGLONG ticks = static_cast<ULONGLONG>(time->dwHighDateTime) << 32 | time->dwLowDateTime;
    const auto seconds = static_cast<time_t>(ticks / kFileTimeUnit - kFileTimeEpoch);
    tm parts;
    gmtime_r(&seconds, &parts);
    if (parts.tm_year < 80 || parts.tm_year > 207)
        return FALSE;
    *date = static_cast<WORD>((parts.tm_year - 80) << 9 | (parts.tm_mon + 1) << 5 | parts.tm_mday);
    *clock = static_cast<WORD>(parts.tm_hour << 11 | parts.tm_min << 5 | parts.tm_sec / 2);
    return TRUE;
}
