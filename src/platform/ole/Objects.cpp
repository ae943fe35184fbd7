#include "platform/ole/Objects.h"

#include <algorithm>
#include <cwchar>
#include <mutex>
#include <random>
#include <vector>

#include "platform/kernel/Format.h"
#include "platform/kernel/Modules.h"
#include "platform/kernel/Registry.h"

namespace {

struct CThreadUse {
    int count = 0;
    DWORD model = 0;
};
thread_local CThreadUse threadUse;

std::mutex& GetLock() {
    static auto* const lock = new std::mutex;
    return *lock;
}

// Of the modules that the program has offered itself.
std::vector<LPFNGETCLASSOBJECT>& GetModules() {
    static auto* const modules = new std::vector<LPFNGETCLASSOBJECT>;
    return *modules;
}

std::wstring GetClassKey(const CLSID& id) {
    return L"CLSID\\" + GuidToText(id);
}

HRESULT WriteText(const std::wstring& path, LPCWSTR text) {
    HKEY key = nullptr;
    if (RegCreateKeyExW(HKEY_CLASSES_ROOT, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE, KEY_WRITE,
                        nullptr, &key, nullptr) != ERROR_SUCCESS)
        return E_ACCESSDENIED;
    const auto size = static_cast<DWORD>((std::wcslen(text) + 1) * sizeof(WCHAR));
    const LONG error = RegSetValueExW(key, nullptr, 0, REG_SZ, reinterpret_cast<const BYTE*>(text), size);
    RegCloseKey(key);
    return error == ERROR_SUCCESS ? S_OK : E_ACCESSDENIED;
}

// Empty when the class is not registered.
std::wstring FindLibrary(const CLSID& id) {
    HKEY key = nullptr;
    if (RegOpenKeyExW(HKEY_CLASSES_ROOT, (GetClassKey(id) + L"\\InprocServer32").c_str(), 0, KEY_READ,
                      &key) != ERROR_SUCCESS)
        return {};
    std::wstring path(MAX_PATH, 0);
    auto size = static_cast<DWORD>(path.size() * sizeof(WCHAR));
    DWORD type = REG_NONE;
    const LONG error =
        RegQueryValueExW(key, nullptr, nullptr, &type, reinterpret_cast<BYTE*>(path.data()), &size);
    RegCloseKey(key);
    return error == ERROR_SUCCESS && type == REG_SZ ? std::wstring(path.c_str()) : std::wstring();
}

}  // namespace

// --- Threads ---

HRESULT CoInitializeEx(void*, DWORD model) {
    model &= COINIT_APARTMENTTHREADED;
    if (threadUse.count && threadUse.model != model)
        return RPC_E_CHANGED_MODE;
    threadUse.model = model;
    return threadUse.count++ ? S_FALSE : S_OK;
}

HRESULT CoInitialize(void* reserved) {
    return CoInitializeEx(reserved, COINIT_APARTMENTTHREADED);
}

void CoUninitialize() {
    if (threadUse.count)
        --threadUse.count;
}

HRESULT OleInitialize(void* reserved) {
    return CoInitialize(reserved);
}

void OleUninitialize() {
    CoUninitialize();
}

// --- Ids ---

std::wstring GuidToText(const GUID& id) {
    std::wstring text = FormatWide(L"{%08X-%04X-%04X-", id.Data1, id.Data2, id.Data3);
    for (int i = 0; i < 8; ++i)
        text += FormatWide(i == 2 ? L"-%02X" : L"%02X", id.Data4[i]);
    return text + L"}";
}

HRESULT CLSIDFromString(LPCWSTR text, CLSID* id) {
    if (!id)
        return E_INVALIDARG;
    *id = GUID_NULL;
    static constexpr std::wstring_view kPattern = L"{00000000-0000-0000-0000-000000000000}";
    const std::wstring_view given = text ? text : L"";
    if (given.size() != kPattern.size())
        return CO_E_CLASSSTRING;
    BYTE bytes[16] = {};
    int digits = 0;
    for (size_t i = 0; i < given.size(); ++i) {
        const wchar_t c = given[i];
        if (kPattern[i] != L'0') {
            if (c != kPattern[i])
                return CO_E_CLASSSTRING;
            continue;
        }
        const int digit = c >= L'0' && c <= L'9'   ? c - L'0'
                          : c >= L'a' && c <= L'f' ? c - L'a' + 10
                          : c >= L'A' && c <= L'F' ? c - L'A' + 10
                                                   : -1;
        if (digit < 0)
            return CO_E_CLASSSTRING;
        bytes[digits / 2] = static_cast<BYTE>(bytes[digits / 2] << 4 | digit);
        ++digits;
    }
    id->Data1 = DWORD{bytes[0]} << 24 | DWORD{bytes[1]} << 16 | DWORD{bytes[2]} << 8 | bytes[3];
    id->Data2 = static_cast<WORD>(bytes[4] << 8 | bytes[5]);
    id->Data3 = static_cast<WORD>(bytes[6] << 8 | bytes[7]);
    std::copy(bytes + 8, bytes + 16, id->Data4);
    return S_OK;
}

HRESULT CoCreateGuid(GUID* id) {
    if (!id)
        return E_INVALIDARG;
    std::random_device random;
    const DWORD parts[4] = {random(), random(), random(), random()};
    static_assert(sizeof(parts) == sizeof(GUID));
    __builtin_memcpy(id, parts, sizeof(GUID));
    // The marks of an id that was drawn by lot.
    id->Data3 = static_cast<WORD>((id->Data3 & 0x0FFF) | 0x4000);
    id->Data4[0] = static_cast<BYTE>((id->Data4[0] & 0x3F) | 0x80);
    return S_OK;
}

// --- Objects ---

HRESULT CoGetClassObject(const CLSID& id, DWORD, void*, const IID& iid, void** object) {
    if (!object)
        return E_POINTER;
    *object = nullptr;
    std::vector<LPFNGETCLASSOBJECT> modules;
    {
        const std::lock_guard lock(GetLock());
        modules = GetModules();
    }
    for (const LPFNGETCLASSOBJECT getClassObject : modules) {
        const HRESULT result = getClassObject(id, iid, object);
        if (result != CLASS_E_CLASSNOTAVAILABLE)
            return result;
    }

    const std::wstring path = FindLibrary(id);
    if (path.empty())
        return REGDB_E_CLASSNOTREG;
    const HMODULE library = LoadLibraryW(path.c_str());
    if (!library)
        return CO_E_DLLNOTFOUND;
    const auto getClassObject =
        reinterpret_cast<LPFNGETCLASSOBJECT>(GetProcAddress(library, "DllGetClassObject"));
    const HRESULT result = getClassObject ? getClassObject(id, iid, object) : CO_E_ERRORINDLL;
    if (FAILED(result))
        FreeLibrary(library);
    return result;
}

HRESULT CoCreateInstance(const CLSID& id, IUnknown* outer, DWORD context, const IID& iid, void** object) {
    if (!object)
        return E_POINTER;
    *object = nullptr;
    CComPtr<IClassFactory> factory;
    const HRESULT result = CoGetClassObject(id, context, nullptr, IID_IClassFactory, factory.PutVoid());
    return FAILED(result) ? result : factory->CreateInstance(outer, iid, object);
}

// --- Libraries with classes ---

void AddClassModule(LPFNGETCLASSOBJECT getClassObject) {
    const std::lock_guard lock(GetLock());
    GetModules().push_back(getClassObject);
}

void RemoveClassModule(LPFNGETCLASSOBJECT getClassObject) {
    const std::lock_guard lock(GetLock());
    std::erase(GetModules(), getClassObject);
}

HRESULT WriteClassLibrary(const CLSID& id, LPCWSTR name, LPCWSTR library) {
    if (!name || !library)
        return E_INVALIDARG;
    const HRESULT result = WriteText(GetClassKey(id), name);
    return FAILED(result) ? result : WriteText(GetClassKey(id) + L"\\InprocServer32", library);
}

HRESULT RemoveClassLibrary(const CLSID& id) {
    const LONG error = RegDeleteKeyW(HKEY_CLASSES_ROOT, GetClassKey(id).c_str());
    return error == ERROR_SUCCESS || error == static_cast<LONG>(ERROR_FILE_NOT_FOUND) ? S_OK : E_ACCESSDENIED;
}

HRESULT RegisterLibrary(LPCWSTR path, bool registering) {
    const HMODULE library = LoadLibraryW(path);
    if (!library)
        return CO_E_DLLNOTFOUND;
    const auto entry = reinterpret_cast<HRESULT (*)()>(
        GetProcAddress(library, registering ? "DllRegisterServer" : "DllUnregisterServer"));
    const HRESULT result = entry ? entry() : CO_E_ERRORINDLL;
    FreeLibrary(library);
    return result;
}
