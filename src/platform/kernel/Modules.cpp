#include "platform/kernel/Modules.h"

#include <dlfcn.h>

#include <algorithm>
#include <cstring>
#include <mutex>

#include "platform/kernel/Files.h"
#include "platform/kernel/HandleTable.h"
#include "platform/kernel/ResourceFile.h"
#include "platform/kernel/Resources.h"
#include "platform/kernel/Utf8.h"

namespace {

using CDllMain = BOOL (*)(HINSTANCE, DWORD, void*);

struct CModule {
    std::wstring path;
    void* library = nullptr;
    int uses = 1;
    // Of a resource file.
    std::string data;
    const CResourceEntry* entries = nullptr;
    uint32_t count = 0;
};

std::recursive_mutex& GetLock() {
    static auto* const lock = new std::recursive_mutex;
    return *lock;
}

CHandleTable<CModule, 5>& GetTable() {
    static auto* const table = new CHandleTable<CModule, 5>;
    return *table;
}

std::vector<std::pair<HMODULE, std::shared_ptr<CModule>>>& GetLoaded() {
    static auto* const loaded = new std::vector<std::pair<HMODULE, std::shared_ptr<CModule>>>;
    return *loaded;
}

HMODULE Add(std::shared_ptr<CModule> module) {
    const auto handle = reinterpret_cast<HMODULE>(GetTable().Add(module));
    GetLoaded().emplace_back(handle, std::move(module));
    return handle;
}

std::shared_ptr<CModule> Find(HMODULE handle) {
    return GetTable().Find(reinterpret_cast<uintptr_t>(handle));
}

std::wstring GetFullPath(const std::wstring& path) {
    std::wstring full(MAX_PATH, 0);
    full.resize(GetFullPathNameW(path.c_str(), MAX_PATH, full.data(), nullptr));
    return full;
}

// Checks every place and size once, so that look-ups need not.
bool ReadResources(CModule& module) {
    const std::string& data = module.data;
    uint32_t head[3];
    if (data.size() < sizeof(head))
        return false;
    std::memcpy(head, data.data(), sizeof(head));
    if (head[0] != kResourceMark || head[1] != kResourceVersion ||
        head[2] > (data.size() - sizeof(head)) / sizeof(CResourceEntry))
        return false;
    module.entries = reinterpret_cast<const CResourceEntry*>(data.data() + sizeof(head));
    module.count = head[2];
    return std::all_of(module.entries, module.entries + module.count, [&](const CResourceEntry& entry) {
        return entry.offset <= data.size() && entry.size <= data.size() - entry.offset;
    });
}

}  // namespace

HMODULE LoadLibraryExW(LPCWSTR path, HANDLE, DWORD flags) {
    const std::lock_guard lock(GetLock());
    const std::wstring full = wcschr(path, L'\\') || wcschr(path, L'/') ? GetFullPath(path) : path;
    for (auto& [handle, module] : GetLoaded())
        if (module->path == full) {
            ++module->uses;
            return handle;
        }
    auto module = std::make_shared<CModule>();
    module->path = full;
    const std::string native = ToNativePath(full);
    if (ReadWholeFile(full, &module->data) && module->data.compare(0, 4, "VRES") == 0) {
        if (!ReadResources(*module)) {
            SetLastError(ERROR_INVALID_DATA);
            return nullptr;
        }
        return Add(module);
    }
    module->data = std::string();
    if (flags & LOAD_LIBRARY_AS_DATAFILE) {
        SetLastError(ERROR_INVALID_DATA);
        return nullptr;
    }
    module->library = dlopen(native.c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!module->library) {
        SetLastError(GetFileAttributesW(path) == INVALID_FILE_ATTRIBUTES ? ERROR_FILE_NOT_FOUND : 193);
        return nullptr;
    }
    const HMODULE handle = Add(module);
    const auto entry = reinterpret_cast<CDllMain>(dlsym(module->library, "DllMain"));
    if (entry && !entry(handle, DLL_PROCESS_ATTACH, nullptr)) {
        FreeLibrary(handle);
        return nullptr;
    }
    return handle;
}

HMODULE LoadLibraryW(LPCWSTR path) {
    return LoadLibraryExW(path, nullptr, 0);
}

FARPROC GetProcAddress(HMODULE handle, LPCSTR name) {
    const auto module = Find(handle);
    return module && module->library ? reinterpret_cast<FARPROC>(dlsym(module->library, name)) : nullptr;
}

BOOL FreeLibrary(HMODULE handle) {
    const std::lock_guard lock(GetLock());
    const auto module = Find(handle);
    if (!module)
        return FALSE;
    if (--module->uses > 0)
        return TRUE;
    if (module->library) {
        if (const auto entry = reinterpret_cast<CDllMain>(dlsym(module->library, "DllMain")))
            entry(handle, DLL_PROCESS_DETACH, nullptr);
        dlclose(module->library);
    }
    GetTable().Remove(reinterpret_cast<uintptr_t>(handle));
    std::erase_if(GetLoaded(), [&](const auto& loaded) { return loaded.first == handle; });
    return TRUE;
}

HMODULE GetModuleHandleW(LPCWSTR name) {
    const std::lock_guard lock(GetLock());
    static const HMODULE program = [] {
        auto module = std::make_shared<CModule>();
        module->path = GetFullPath(L"\\proc\\self\\exe");
        char path[MAX_PATH];
        if (realpath("/proc/self/exe", path))
            module->path = FromNativePath(path);
        module->library = dlopen(nullptr, RTLD_NOW);
        return Add(module);
    }();
    if (!name)
        return program;
    const std::wstring full = GetFullPath(name);
    for (const auto& [handle, module] : GetLoaded())
        if (module->path == full || module->path.substr(module->path.rfind(L'\\') + 1) == name)
            return handle;
    return nullptr;
}

HMODULE GetModuleOfAddress(const void* address) {
    Dl_info info;
    char path[MAX_PATH];
    if (!dladdr(address, &info) || !realpath(info.dli_fname, path))
        return nullptr;
    const std::lock_guard lock(GetLock());
    const std::wstring full = FromNativePath(path);
    for (const auto& [handle, module] : GetLoaded())
        if (module->path == full)
            return handle;
    // Linked to the program, not loaded by name.
    auto module = std::make_shared<CModule>();
    module->path = full;
    module->library = dlopen(path, RTLD_NOW | RTLD_NOLOAD);
    return module->library ? Add(module) : GetModuleHandleW(nullptr);
}

DWORD GetModuleFileNameW(HMODULE handle, LPWSTR path, DWORD size) {
    const auto module = Find(handle ? handle : GetModuleHandleW(nullptr));
    if (!module || size == 0)
        return 0;
    const size_t length = std::min<size_t>(module->path.size(), size - 1);
    path[module->path.copy(path, length)] = 0;
    return static_cast<DWORD>(length);
}

// --- Resources ---

HRSRC FindResourceW(HMODULE handle, LPCWSTR name, LPCWSTR type) {
    const auto module = Find(handle);
    if (!module || !module->entries || !IS_INTRESOURCE(name) || !IS_INTRESOURCE(type))
        return nullptr;
    const CResourceEntry wanted{static_cast<uint32_t>(reinterpret_cast<uintptr_t>(type)),
                                static_cast<uint32_t>(reinterpret_cast<uintptr_t>(name)), 0, 0};
    const CResourceEntry* const end = module->entries + module->count;
    const CResourceEntry* const found =
        std::lower_bound(module->entries, end, wanted, [](const CResourceEntry& a, const CResourceEntry& b) {
            return a.type != b.type ? a.type < b.type : a.id < b.id;
        });
    const bool exists = found != end && found->type == wanted.type && found->id == wanted.id;
    return exists ? reinterpret_cast<HRSRC>(found - module->entries + 0x10000) : nullptr;
}

HGLOBAL LoadResource(HMODULE handle, HRSRC resource) {
    const auto module = Find(handle);
    const size_t index = reinterpret_cast<uintptr_t>(resource) - 0x10000;
    if (!module || !resource || index >= module->count)
        return nullptr;
    return const_cast<char*>(module->data.data() + module->entries[index].offset);
}

void* LockResource(HGLOBAL resource) {
    return resource;
}

DWORD SizeofResource(HMODULE handle, HRSRC resource) {
    const auto module = Find(handle);
    const size_t index = reinterpret_cast<uintptr_t>(resource) - 0x10000;
    return module && resource && index < module->count ? module->entries[index].size : 0;
}

bool GetResourceBytes(HMODULE module, unsigned id, LPCWSTR type, const BYTE** data, size_t* size) {
    const HRSRC resource = FindResourceW(module, MAKEINTRESOURCEW(id), type);
    *data = static_cast<const BYTE*>(LockResource(LoadResource(module, resource)));
    *size = SizeofResource(module, resource);
    return *data != nullptr;
}

std::wstring LoadStringResource(HINSTANCE module, UINT id) {
    const BYTE* data;
    size_t size;
    return GetResourceBytes(module, id, RT_STRING, &data, &size)
               ? FromUtf8({reinterpret_cast<const char*>(data), size})
               : std::wstring();
}

int LoadStringW(HINSTANCE module, UINT id, LPWSTR text, int size) {
    if (size <= 0)
        return 0;
    const std::wstring full = LoadStringResource(module, id);
    const size_t length = full.copy(text, static_cast<size_t>(size) - 1);
    text[length] = 0;
    return static_cast<int>(length);
}

int LoadStringA(HINSTANCE module, UINT id, LPSTR text, int size) {
    if (size <= 0)
        return 0;
    const std::string full = ToUtf8(LoadStringResource(module, id));
    size_t length = std::min(full.size(), static_cast<size_t>(size) - 1);
    // Never half a character.
    while (length < full.size() && length > 0 && (full[length] & 0xC0) == 0x80)
        --length;
    text[full.copy(text, length)] = 0;
    return static_cast<int>(length);
}
