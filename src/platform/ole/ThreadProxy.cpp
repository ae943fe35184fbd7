#include "platform/ole/ThreadProxy.h"

#include "platform/kernel/KernelObject.h"
#include "platform/user/Queue.h"

CThreadProxy::CThreadProxy(CComPtr<IDispatch> object)
    : m_thread(GetThisThreadPointer()), m_object(std::move(object)) {}

CThreadProxy::~CThreadProxy() {
    RunOnThread(m_thread, [this] { m_object.Release(); });
    // Where the thread has ended, the member is released here.
}

template <class Call>
HRESULT CThreadProxy::CallThere(const Call& call) {
    HRESULT result = RPC_E_DISCONNECTED;
    RunOnThread(m_thread, [&] {
        if (m_connected)
            result = call();
    });
    return result;
}

CComPtr<IUnknown> CThreadProxy::GetObjectHere() {
    if (m_thread == GetThisThreadPointer())
        return m_object;
    return CComPtr<IUnknown>(this);
}

HRESULT CThreadProxy::GetTypeInfoCount(UINT* count) {
    return CallThere([&] { return m_object->GetTypeInfoCount(count); });
}

HRESULT CThreadProxy::GetTypeInfo(UINT index, LCID locale, ITypeInfo** info) {
    return CallThere([&] { return m_object->GetTypeInfo(index, locale, info); });
}

HRESULT CThreadProxy::GetIDsOfNames(const IID& reserved, LPOLESTR* names, UINT count, LCID locale,
                                    DISPID* ids) {
    return CallThere([&] { return m_object->GetIDsOfNames(reserved, names, count, locale, ids); });
}

HRESULT CThreadProxy::Invoke(DISPID id, const IID& reserved, LCID locale, WORD flags, DISPPARAMS* arguments,
                             VARIANT* result, EXCEPINFO* exception, UINT* wrongArgument) {
    return CallThere([&] {
        return m_object->Invoke(id, reserved, locale, flags, arguments, result, exception, wrongArgument);
    });
}
