// The basic types that every call of the system layer uses. Text in memory is wchar_t with 32 bits; anything
// that may carry a pointer has pointer size; handles are numbers from a table and are never dereferenced.
#pragma once

#include <cstddef>
#include <cstdint>

using BYTE = uint8_t;
using WORD = uint16_t;
using DWORD = uint32_t;
using UINT = uint32_t;
using ULONG = uint32_t;
using INT = int32_t;
using LONG = int32_t;
using BOOL = int32_t;
using SHORT = int16_t;
using USHORT = uint16_t;
using LONGLONG = int64_t;
using ULONGLONG = uint64_t;
using DWORD_PTR = uintptr_t;
using UINT_PTR = uintptr_t;
using INT_PTR = intptr_t;
using LONG_PTR = intptr_t;
using ULONG_PTR = uintptr_t;
using SIZE_T = size_t;

using WPARAM = uintptr_t;
using LPARAM = intptr_t;
using LRESULT = intptr_t;

using CHAR = char;
using WCHAR = wchar_t;
using LPSTR = char*;
using LPCSTR = const char*;
using LPWSTR = wchar_t*;
using LPCWSTR = const wchar_t*;
using LPVOID = void*;
using LPCVOID = const void*;
using LPDWORD = DWORD*;
using COLORREF = DWORD;  // 0x00BBGGRR
using HRESULT = int32_t;
using ATOM = WORD;
using LANGID = WORD;
using LCID = DWORD;

#ifndef TRUE
#define TRUE 1
#define FALSE 0
#endif

// Calling conventions mean nothing here; the words stay where callers expect them.
#define WINAPI
#define CALLBACK
#ifndef APIENTRY  // the OpenGL header has it as well
#define APIENTRY
#endif
#define STDMETHODCALLTYPE

#define DECLARE_HANDLE_TYPE(name) \
    struct name##__;              \
    using name = name##__*
using HANDLE = void*;
DECLARE_HANDLE_TYPE(HWND);
DECLARE_HANDLE_TYPE(HMENU);
DECLARE_HANDLE_TYPE(HACCEL);
DECLARE_HANDLE_TYPE(HINSTANCE);
DECLARE_HANDLE_TYPE(HRSRC);
DECLARE_HANDLE_TYPE(HKEY);
DECLARE_HANDLE_TYPE(HHOOK);
DECLARE_HANDLE_TYPE(HDC);
DECLARE_HANDLE_TYPE(HICON);
DECLARE_HANDLE_TYPE(HGLRC);
DECLARE_HANDLE_TYPE(HIMAGELIST);
DECLARE_HANDLE_TYPE(HENHMETAFILE);
DECLARE_HANDLE_TYPE(HTREEITEM);
DECLARE_HANDLE_TYPE(HMONITOR);
DECLARE_HANDLE_TYPE(HDROP);
using HMODULE = HINSTANCE;
using HCURSOR = HICON;
using HGLOBAL = HANDLE;
// Drawing objects share one type, so that SelectObject, GetObjectW and DeleteObject take them all.
using HGDIOBJ = void*;
DECLARE_HANDLE_TYPE(HBITMAP);
DECLARE_HANDLE_TYPE(HBRUSH);
DECLARE_HANDLE_TYPE(HPEN);
DECLARE_HANDLE_TYPE(HFONT);
DECLARE_HANDLE_TYPE(HRGN);
DECLARE_HANDLE_TYPE(HPALETTE);
#undef DECLARE_HANDLE_TYPE

#define INVALID_HANDLE_VALUE (reinterpret_cast<HANDLE>(static_cast<intptr_t>(-1)))
constexpr int MAX_PATH = 4096;

struct POINT {
    LONG x, y;
};
struct SIZE {
    LONG cx, cy;
};
struct RECT {
    LONG left, top, right, bottom;
};
using LPRECT = RECT*;
using LPPOINT = POINT*;
using LPSIZE = SIZE*;

struct FILETIME {
    DWORD dwLowDateTime, dwHighDateTime;
};

struct GUID {
    uint32_t Data1;
    uint16_t Data2, Data3;
    uint8_t Data4[8];
};
inline bool operator==(const GUID& a, const GUID& b) {
    return __builtin_memcmp(&a, &b, sizeof(GUID)) == 0;
}
inline bool operator!=(const GUID& a, const GUID& b) { return !(a == b); }
inline bool operator<(const GUID& a, const GUID& b) { return __builtin_memcmp(&a, &b, sizeof(GUID)) < 0; }

constexpr WORD LOWORD(uintptr_t value) { return static_cast<WORD>(value & 0xFFFF); }
constexpr WORD HIWORD(uintptr_t value) { return static_cast<WORD>((value >> 16) & 0xFFFF); }
constexpr BYTE LOBYTE(uintptr_t value) { return static_cast<BYTE>(value & 0xFF); }
constexpr BYTE HIBYTE(uintptr_t value) { return static_cast<BYTE>((value >> 8) & 0xFF); }
constexpr DWORD MAKELONG(unsigned low, unsigned high) { return (low & 0xFFFF) | ((high & 0xFFFF) << 16); }
constexpr LPARAM MAKELPARAM(unsigned low, unsigned high) { return static_cast<LPARAM>(MAKELONG(low, high)); }
constexpr WPARAM MAKEWPARAM(unsigned low, unsigned high) { return static_cast<WPARAM>(MAKELONG(low, high)); }
// Points in lParam are signed 16-bit numbers.
constexpr int GET_X_LPARAM(LPARAM value) { return static_cast<SHORT>(LOWORD(static_cast<uintptr_t>(value))); }
constexpr int GET_Y_LPARAM(LPARAM value) { return static_cast<SHORT>(HIWORD(static_cast<uintptr_t>(value))); }
constexpr COLORREF RGB(unsigned r, unsigned g, unsigned b) {
    return (r & 0xFF) | ((g & 0xFF) << 8) | ((b & 0xFF) << 16);
}
constexpr BYTE GetRValue(COLORREF colour) { return static_cast<BYTE>(colour); }
constexpr BYTE GetGValue(COLORREF colour) { return static_cast<BYTE>(colour >> 8); }
constexpr BYTE GetBValue(COLORREF colour) { return static_cast<BYTE>(colour >> 16); }

// Resources are found by number: a pointer below 0x10000 is one.
inline LPCWSTR MAKEINTRESOURCEW(unsigned id) { return reinterpret_cast<LPCWSTR>(static_cast<uintptr_t>(id & 0xFFFF)); }
inline bool IS_INTRESOURCE(const void* name) { return reinterpret_cast<uintptr_t>(name) < 0x10000; }
