/*
 * Serves COM's requests to the viewer library: it hands out a class factory, says when the library
 * may be unloaded, and writes or removes the registration. A request for the control's class id
 * makes a factory, whose CreateInstance makes a control. The server locks are shared by all
 * factories.
 */
#include "control/Module.h"

#include <atomic>

#include "control/ControlObject.h"
#include "platform/kernel/Modules.h"
#include "platform/ole/Objects.h"

namespace {

// Belongs to the library and not to one factory, so a lock outlasts the factory that took it.
// Atomic, since factories may be called on several threads.
std::atomic<LONG> g_serverLocks{0};

class CControlFactory final : public CComObject<IClassFactory> {
public:
    HRESULT CreateInstance(IUnknown* outer, const IID& iid, void** object) override {
        if (!object)
            return E_POINTER;
        *object = nullptr;
        // An unsupported iid fails in QueryInterface, and the caller then gets its error code.
        return outer ? CLASS_E_NOAGGREGATION : MakeObject<CViewerControl>()->QueryInterface(iid, object);
    }
    HRESULT LockServer(BOOL lock) override {
        g_serverLocks += lock ? 1 : -1;
        return S_OK;
    }
};

}  // namespace

HRESULT DllGetClassObject(const CLSID& id, const IID& iid, void** object) {
    if (!object)
        return E_POINTER;
    *object = nullptr;
    return id == CLSID_ViewerControl ? MakeObject<CControlFactory>()->QueryInterface(iid, object) : CLASS_E_CLASSNOTAVAILABLE;
}

// Both counts must add up to zero: one server lock with no other use gives 1, thus S_FALSE.
HRESULT DllCanUnloadNow() { return GetModuleLockCount() + g_serverLocks == 0 ? S_OK : S_FALSE; }

HRESULT DllRegisterServer() {
    wchar_t path[4096];
    // The address of this function finds the library itself; a null module would give the path of
    // the host's program.
    GetModuleFileNameW(GetModuleOfAddress(reinterpret_cast<const void*>(&DllRegisterServer)), path, 4096);
    return WriteClassLibrary(CLSID_ViewerControl, L"Viewer control", path);
}

HRESULT DllUnregisterServer() { return RemoveClassLibrary(CLSID_ViewerControl); }
