// Texts, dialogs, menus and pictures that lie beside the program in one file. Its handle comes from LoadLibraryW, like
// any module's. What is missing or damaged answers null, 0 or an empty text.
#pragma once

#include <string>

#include "platform/kernel/Types.h"

inline const LPCWSTR RT_CURSOR = MAKEINTRESOURCEW(1), RT_BITMAP = MAKEINTRESOURCEW(2), RT_ICON = MAKEINTRESOURCEW(3),
                     RT_MENU = MAKEINTRESOURCEW(4), RT_DIALOG = MAKEINTRESOURCEW(5), RT_STRING = MAKEINTRESOURCEW(6),
                     RT_ACCELERATOR = MAKEINTRESOURCEW(9), RT_RCDATA = MAKEINTRESOURCEW(10),
                     RT_VERSION = MAKEINTRESOURCEW(16), RT_TOOLBAR = MAKEINTRESOURCEW(0xF1),
                     RT_REGISTRY = MAKEINTRESOURCEW(0x1F0);  // registration scripts

// Resources are found by number, each type having its own.
HRSRC FindResourceW(HMODULE module, LPCWSTR name, LPCWSTR type);
HGLOBAL LoadResource(HMODULE module, HRSRC resource);
void* LockResource(HGLOBAL resource);
DWORD SizeofResource(HMODULE module, HRSRC resource);
// The same in one step.
bool GetResourceBytes(HMODULE module, unsigned id, LPCWSTR type, const BYTE** data, size_t* size);

// Cut to the buffer; answers the length.
int LoadStringW(HINSTANCE module, UINT id, LPWSTR text, int size);
int LoadStringA(HINSTANCE module, UINT id, LPSTR text, int size);
std::wstring LoadStringResource(HINSTANCE module, UINT id);
