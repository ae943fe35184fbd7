// Files and paths. Every file of the program is opened through here.
//
// Paths are handed out with backslashes and begin with one; they are taken with both separators and in any letter case:
// the exact name wins, else each part is looked up without regard to case. What names a drive or a computer names
// nothing here.
#pragma once

#include <cstdio>
#include <string>
#include <vector>

#include "platform/kernel/Kernel.h"
#include "platform/kernel/Types.h"

// --- Paths ---
// The name that the operating system knows, or an empty text. What does not exist yet keeps its spelling.
std::string ToNativePath(const std::wstring& path);
std::wstring FromNativePath(const std::string& path);
// A name from a document, a package or a download, joined to a folder. False when it would lead out of it.
bool ResolveInside(const std::wstring& folder, const std::wstring& name, std::wstring* path);

constexpr DWORD FILE_ATTRIBUTE_READONLY = 1, FILE_ATTRIBUTE_HIDDEN = 2, FILE_ATTRIBUTE_DIRECTORY = 0x10,
                FILE_ATTRIBUTE_NORMAL = 0x80, FILE_ATTRIBUTE_TEMPORARY = 0x100, INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF;
DWORD GetFileAttributesW(LPCWSTR path);
BOOL SetFileAttributesW(LPCWSTR path, DWORD attributes);
BOOL CreateDirectoryW(LPCWSTR path, void* security);
BOOL RemoveDirectoryW(LPCWSTR path);
BOOL DeleteFileW(LPCWSTR path);
BOOL MoveFileW(LPCWSTR from, LPCWSTR to);  // not over an existing file
BOOL CopyFileW(LPCWSTR from, LPCWSTR to, BOOL failIfExists);
DWORD GetCurrentDirectoryW(DWORD size, LPWSTR folder);
DWORD GetFullPathNameW(LPCWSTR path, DWORD size, LPWSTR full, LPWSTR* name);
DWORD GetTempPathW(DWORD size, LPWSTR folder);  // private to the user
// unique 0: makes an empty file with a new number. Answers the number.
UINT GetTempFileNameW(LPCWSTR folder, LPCWSTR prefix, UINT unique, LPWSTR path);
BOOL GetUserNameW(LPWSTR name, DWORD* size);

// --- Open files ---
constexpr DWORD GENERIC_READ = 0x80000000, GENERIC_WRITE = 0x40000000, FILE_SHARE_READ = 1, FILE_SHARE_WRITE = 2,
                FILE_SHARE_DELETE = 4, CREATE_NEW = 1, CREATE_ALWAYS = 2, OPEN_EXISTING = 3, OPEN_ALWAYS = 4,
                TRUNCATE_EXISTING = 5, FILE_BEGIN = 0, FILE_CURRENT = 1, FILE_END = 2, INVALID_FILE_SIZE = 0xFFFFFFFF,
                INVALID_SET_FILE_POINTER = 0xFFFFFFFF;
// Share modes hold between the handles of this process and of others that use this layer. A refused open answers
// INVALID_HANDLE_VALUE with ERROR_SHARING_VIOLATION.
HANDLE CreateFileW(LPCWSTR path, DWORD access, DWORD share, void* security, DWORD disposition, DWORD flags,
                   HANDLE pattern);
BOOL ReadFile(HANDLE file, void* buffer, DWORD size, DWORD* done, void* overlapped);
BOOL WriteFile(HANDLE file, const void* buffer, DWORD size, DWORD* done, void* overlapped);
DWORD SetFilePointer(HANDLE file, LONG low, LONG* high, DWORD method);
DWORD GetFileSize(HANDLE file, DWORD* high);
BOOL SetEndOfFile(HANDLE file);
BOOL GetFileTime(HANDLE file, FILETIME* created, FILETIME* accessed, FILETIME* written);
// The descriptor behind a handle, for libraries that read by themselves; it stays the handle's. -1 for none.
int GetFileDescriptor(HANDLE file);

// --- Whole files ---
bool ReadWholeFile(const std::wstring& path, std::string* content);
// Beside the target, then over it: the old content stays until all of the new one is there.
bool WriteWholeFile(const std::wstring& path, const std::string& content);

// --- Search: "*" and "?" in the last part; "." and ".." come first, the rest by name ---
struct WIN32_FIND_DATAW {
    DWORD dwFileAttributes;
    FILETIME ftCreationTime, ftLastAccessTime, ftLastWriteTime;
    DWORD nFileSizeHigh, nFileSizeLow;
    WCHAR cFileName[260];
};
HANDLE FindFirstFileW(LPCWSTR pattern, WIN32_FIND_DATAW* data);
BOOL FindNextFileW(HANDLE search, WIN32_FIND_DATAW* data);
BOOL FindClose(HANDLE search);
BOOL FileTimeToLocalFileTime(const FILETIME* time, FILETIME* local);
BOOL FileTimeToDosDateTime(const FILETIME* time, WORD* date, WORD* clock);
