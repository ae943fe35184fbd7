#include "platform/kernel/Memory.h"

#include "platform/kernel/KernelObject.h"

namespace {
struct CMemoryObject : CKernelObject {
    std::vector<BYTE> bytes;
};
}  // namespace

HGLOBAL GlobalAlloc(UINT, SIZE_T size) {
    auto memory = std::make_shared<CMemoryObject>();
    memory->bytes.resize(size);
    return AddKernelObject(memory);
}

HGLOBAL GlobalReAlloc(HGLOBAL handle, SIZE_T size, UINT) {
    const auto memory = FindKernelObject<CMemoryObject>(handle);
    if (!memory)
        return nullptr;
    memory->bytes.resize(size);
    return handle;
}

void* GlobalLock(HGLOBAL handle) {
    const auto memory = FindKernelObject<CMemoryObject>(handle);
    return memory ? memory->bytes.data() : nullptr;
}

BOOL GlobalUnlock(HGLOBAL) {
    return TRUE;
}

SIZE_T GlobalSize(HGLOBAL handle) {
    const auto memory = FindKernelObject<CMemoryObject>(handle);
    return memory ? memory->bytes.size() : 0;
}

HGLOBAL GlobalFree(HGLOBAL handle) {
    return FindKernelObject<CMemoryObject>(handle) && CloseHandle(handle) ? nullptr : handle;
}
