// Stands for an object on other threads.
#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "platform/ole/Automation.h"

struct CThreadRecord;

// Calls run on the thread that made the proxy, also while that thread waits in a call of its own; it has to look at its
// messages, as every thread with windows does. When it has ended, calls answer RPC_E_DISCONNECTED. The object is released
// on its own thread, too, as long as there is one.
class CThreadProxy final : public CComObject<IDispatch> {
public:
    // face: the interface that is called. One that takes no calls by number is reached with CallThere only.
    CThreadProxy(CComPtr<IUnknown> face, bool isDispatch);

    HRESULT CallThere(const std::function<HRESULT(IUnknown* face)>& call);

    // No call begins any more. Those that wait for the thread answer RPC_E_DISCONNECTED.
    void Disconnect() { m_connected = false; }
    // On its own thread the object itself.
    CComPtr<IUnknown> GetObjectHere();

    HRESULT QueryInterface(const IID& iid, void** object) override;
    HRESULT GetTypeInfoCount(UINT* count) override;
    HRESULT GetTypeInfo(UINT index, LCID locale, ITypeInfo** info) override;
    HRESULT GetIDsOfNames(const IID& reserved, LPOLESTR* names, UINT count, LCID locale,
                          DISPID* ids) override;
    HRESULT Invoke(DISPID id, const IID& reserved, LCID locale, WORD flags, DISPPARAMS* arguments,
                   VARIANT* result, EXCEPINFO* exception, UINT* wrongArgument) override;

private:
    ~CThreadProxy() override;
    template <class Call>
    HRESULT CallByNumber(const Call& call);

    const std::shared_ptr<CThreadRecord> m_thread;
    CComPtr<IUnknown> m_face;
    const bool m_isDispatch;
    std::atomic<bool> m_connected{true};
};
