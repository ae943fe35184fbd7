// Making objects by class id: the registry tells which library has the class, its DllGetClassObject gives the factory.
#pragma once

#include <string>

#include "platform/ole/Unknown.h"

constexpr HRESULT REGDB_E_CLASSNOTREG = MakeResult(0x80040154), CO_E_CLASSSTRING = MakeResult(0x800401F3),
                  CO_E_DLLNOTFOUND = MakeResult(0x800401F8), CO_E_ERRORINDLL = MakeResult(0x800401F9),
                  RPC_E_CHANGED_MODE = MakeResult(0x80010106);

// --- A thread that works with objects ---
// S_FALSE when the thread has begun before, RPC_E_CHANGED_MODE when it did so in the other way. Each success needs its
// CoUninitialize; objects may still be released afterwards.
constexpr DWORD COINIT_MULTITHREADED = 0, COINIT_APARTMENTTHREADED = 2;
HRESULT CoInitializeEx(void* reserved, DWORD model);
HRESULT CoInitialize(void* reserved);
void CoUninitialize();
HRESULT OleInitialize(void* reserved);
void OleUninitialize();

// --- Ids ---
std::wstring GuidToText(const GUID& id);  // with braces
// CO_E_CLASSSTRING, and GUID_NULL, when the text is no id in braces.
HRESULT CLSIDFromString(LPCWSTR text, CLSID* id);
HRESULT CoCreateGuid(GUID* id);

// --- Objects ---
constexpr DWORD CLSCTX_INPROC_SERVER = 1, CLSCTX_ALL = 0x17;
// Libraries are loaded into the process and stay there.
HRESULT CoGetClassObject(const CLSID& id, DWORD context, void* reserved, const IID& iid, void** object);
HRESULT CoCreateInstance(const CLSID& id, IUnknown* outer, DWORD context, const IID& iid, void** object);
template <class T>
HRESULT CoCreateInstance(const CLSID& id, CComPtr<T>* object) {
    return CoCreateInstance(id, nullptr, CLSCTX_ALL, T::kIid, object->PutVoid());
}

// --- Libraries with classes ---
// What such a library exports.
using LPFNGETCLASSOBJECT = HRESULT (*)(const CLSID&, const IID&, void**);
// Offers the classes of a module that the program is linked with. It is asked before the registry.
void AddClassModule(LPFNGETCLASSOBJECT getClassObject);
void RemoveClassModule(LPFNGETCLASSOBJECT getClassObject);
// What DllRegisterServer and DllUnregisterServer write and remove for a class. Both may be repeated.
HRESULT WriteClassLibrary(const CLSID& id, LPCWSTR name, LPCWSTR library);
HRESULT RemoveClassLibrary(const CLSID& id);
// Loads a library and lets it write, or remove, all its classes.
HRESULT RegisterLibrary(LPCWSTR path, bool registering);
