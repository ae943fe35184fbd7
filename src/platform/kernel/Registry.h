// Values that outlive the program, by key and name. The user's lie in text files in the configuration folder;
// VIEWER_REGISTRY moves them, for tests. The machine's are only read.
//
// A write changes its own value and nothing else, also when several programs write at once, and a program that is killed
// while it writes leaves the old file. A missing value leaves the caller's alone.
#pragma once

#include <string>
#include <vector>

#include "platform/kernel/Kernel.h"
#include "platform/kernel/Types.h"

inline const HKEY HKEY_CLASSES_ROOT = reinterpret_cast<HKEY>(0x80000000u), HKEY_CURRENT_USER = reinterpret_cast<HKEY>(0x80000001u),
                  HKEY_LOCAL_MACHINE = reinterpret_cast<HKEY>(0x80000002u);
constexpr DWORD REG_NONE = 0, REG_SZ = 1, REG_EXPAND_SZ = 2, REG_BINARY = 3, REG_DWORD = 4;
constexpr DWORD KEY_READ = 0x20019, KEY_WRITE = 0x20006, KEY_ALL_ACCESS = 0xF003F, REG_OPTION_NON_VOLATILE = 0,
                REG_CREATED_NEW_KEY = 1, REG_OPENED_EXISTING_KEY = 2;
constexpr LONG ERROR_MORE_DATA = 234, ERROR_NO_MORE_ITEMS = 259;

// All answer ERROR_SUCCESS or an error. Sizes are bytes with the closing zero.
LONG RegCreateKeyExW(HKEY key, LPCWSTR path, DWORD reserved, LPWSTR windowClass, DWORD options, DWORD access,
                     void* security, HKEY* result, DWORD* disposition);
LONG RegOpenKeyExW(HKEY key, LPCWSTR path, DWORD options, DWORD access, HKEY* result);
LONG RegCloseKey(HKEY key);
LONG RegQueryValueExW(HKEY key, LPCWSTR name, DWORD* reserved, DWORD* type, BYTE* data, DWORD* size);
LONG RegQueryValueExA(HKEY key, LPCSTR name, DWORD* reserved, DWORD* type, BYTE* data, DWORD* size);
LONG RegSetValueExW(HKEY key, LPCWSTR name, DWORD reserved, DWORD type, const BYTE* data, DWORD size);
LONG RegSetValueExA(HKEY key, LPCSTR name, DWORD reserved, DWORD type, const BYTE* data, DWORD size);
LONG RegDeleteValueW(HKEY key, LPCWSTR name);
LONG RegDeleteKeyW(HKEY key, LPCWSTR path);  // with all below it
LONG RegEnumKeyExW(HKEY key, DWORD index, LPWSTR name, DWORD* size, DWORD* reserved, LPWSTR windowClass,
                   DWORD* classSize, FILETIME* written);
LONG RegEnumValueW(HKEY key, DWORD index, LPWSTR name, DWORD* nameSize, DWORD* reserved, DWORD* type, BYTE* data,
                   DWORD* size);
