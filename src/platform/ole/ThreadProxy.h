// Stands for an object on other threads.
#pragma once

#include <atomic>
#include <memory>

#include "platform/ole/Automation.h"

struct CThreadRecord;

// Calls run on the thread that made the proxy, also while that thread waits in a call of its own; it has to look at its
// messages, as every thread with windows does. When it has ended, calls answer RPC_E_DISCONNECTED. The object is released
// on its own thread, too, as long as there is one.
class CThreadProxy final : public CComObject<IDispatch> {
public:
    explicit CThreadProxy(CComPtr<IDispatch> object);

    // No call begins any more. Those that wait for the thread answer RPC_E_DISCONNECTED.
    void Disconnect() { m_connected = false; }
    // On its own thread the object itself.
    CComPtr<IUnknown> GetObjectHere();

    HRESULT GetTypeInfoCount(UINT* count) override;
    HRESULT GetTypeInfo(UINT index, LCID locale, ITypeInfo** info) override;
    HRESULT GetIDsOfNames(const IID& reserved, LPOLESTR* names, UINT count, LCID locale,
                          DISPID* ids) override;
    HRESULT Invoke(DISPID id, const IID& reserved, LCID locale, WORD flags, DISPPARAMS* arguments,
                   VARIANT* result, EXCEPINFO* exception, UINT* wrongArgument) override;

private:
    ~CThreadProxy() override;
    template <class Call>
    HRESULT CallThere(const Call& call);

    const std::shared_ptr<CThreadRecord> m_thread;
    CComPtr<IDispatch> m_object;
    std::atomic<bool> m_connected{true};
};
