// Libraries and resource files that are loaded by name.
//
// The library loader calls a module's DllMain (module, reason, reserved) after its static construction and before
// anything else of it runs, and again before it is unloaded. Code may stay in memory when thread-local data forbids
// unloading it.
#pragma once

#include "platform/kernel/Kernel.h"
#include "platform/kernel/Types.h"

constexpr DWORD DLL_PROCESS_DETACH = 0, DLL_PROCESS_ATTACH = 1;
constexpr DWORD LOAD_LIBRARY_AS_DATAFILE = 2, LOAD_WITH_ALTERED_SEARCH_PATH = 8;
using FARPROC = void (*)();

HMODULE LoadLibraryW(LPCWSTR path);
HMODULE LoadLibraryExW(LPCWSTR path, HANDLE file, DWORD flags);
FARPROC GetProcAddress(HMODULE module, LPCSTR name);
BOOL FreeLibrary(HMODULE module);
HMODULE GetModuleHandleW(LPCWSTR name);  // null: the program
// Cut to the buffer; answers the length.
DWORD GetModuleFileNameW(HMODULE module, LPWSTR path, DWORD size);
// The module that holds an address of its own code.
HMODULE GetModuleOfAddress(const void* address);
