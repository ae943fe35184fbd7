// What the viewer's library offers to programs that load it.
#pragma once

#include "control/ViewerControl.h"

extern "C" {
HRESULT DllGetClassObject(const CLSID& id, const IID& iid, void** object);
HRESULT DllCanUnloadNow();  // S_FALSE while somebody holds an object or a lock
HRESULT DllRegisterServer();
HRESULT DllUnregisterServer();
}
