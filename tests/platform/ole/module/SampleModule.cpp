// A library with one class.
#include "SampleModule.h"

#include "platform/kernel/Modules.h"
#include "platform/ole/Automation.h"
#include "platform/ole/Objects.h"

namespace {

struct CSample : CComObject<IUnknown> {};

struct CSampleFactory : CComObject<IClassFactory> {
    // The pointer from MakeObject is temporary, so the caller owns just the reference that
    // QueryInterface adds. If the interface is not offered, the new object is destroyed at once.
    HRESULT CreateInstance(IUnknown* outer, const IID& iid, void** object) override {
        return outer ? CLASS_E_NOAGGREGATION : MakeObject<CSample>()->QueryInterface(iid, object);
    }
    HRESULT LockServer(BOOL) override { return S_OK; }
};

}  // namespace

extern "C" {

HRESULT DllGetClassObject(const CLSID& id, const IID& iid, void** object) {
    *object = nullptr;
    return id == kSampleClass ? MakeObject<CSampleFactory>()->QueryInterface(iid, object)
                              : CLASS_E_CLASSNOTAVAILABLE;
}

HRESULT DllRegisterServer() {
    WCHAR path[MAX_PATH];
    // Looking up the address of this function gives the library that contains it, not the program
    // that loaded it.
    GetModuleFileNameW(GetModuleOfAddress(reinterpret_cast<const void*>(&DllRegisterServer)), path, MAX_PATH);
    return WriteClassLibrary(kSampleClass, L"Sample", path);
}

HRESULT DllUnregisterServer() {
    return RemoveClassLibrary(kSampleClass);
}
}
