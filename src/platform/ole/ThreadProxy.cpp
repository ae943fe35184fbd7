#include "platform/ole/ThreadProxy.h"

#include "platform/kernel/KernelObject.h"
#include "platform/user/Queue.h"

CThreadProxy::CThreadProxy(CComPtr<IUnknown> face, bool isDispatch)
    : m_thread(GetThisThreadPointer()), m_face(std::move(face)), m_isDispatch(isDispatch) {}

CThreadProxy::~CThreadProxy() {
    RunOnThread(m_thread, [this] { m_face.Release(); });
    // Where the thread has ended, the member is released here.
}

HRESULT CThreadProxy::CallThere(const std::function<HRESULT(IUnknown*)>& call) {
    HRESULT result = RPC_E_DISCONNECTED;
    RunOnThread(m_thread, [&] {
        if (m_connected)
            result = call(m_face.Get());
    });
    return result;
}

CComPtr<IUnknown> CThreadProxy::GetObjectHere() {
    if (m_thread == GetThisThreadPointer())
        return m_face;
    return CComPtr<IUnknown>(this);
}

HRESULT CThreadProxy::QueryInterface(const IID& iid, void** object) {
    if (object && !m_isDispatch && iid == IID_IDispatch) {
        *object = nullptr;
        return E_NOINTERFACE;
    }
    return CComObject::QueryInterface(iid, object);
}

template <class Call>
HRESULT CThreadProxy::CallByNumber(const Call& call) {
    return m_isDispatch ? CallThere([&](IUnknown* face) { return call(static_cast<IDispatch*>(face)); })
                        : E_NOTIMPL;
}

HRESULT CThreadProxy::GetTypeInfoCount(UINT* count) {
    return CallByNumber([&](IDispatch* object) { return object->GetTypeInfoCount(count); });
}

HRESULT CThreadProxy::GetTypeInfo(UINT index, LCID locale, ITypeInfo** info) {
    return CallByNumber([&](IDispatch* object) { return object->GetTypeInfo(index, locale, info); });
}

HRESULT CThreadProxy::GetIDsOfNames(const IID& reserved, LPOLESTR* names, UINT count, LCID locale,
                                    DISPID* ids) {
    return CallByNumber(
        [&](IDispatch* object) { return object->GetIDsOfNames(reserved, names, count, locale, ids); });
}

HRESULT CThreadProxy::Invoke(DISPID id, const IID& reserved, LCID locale, WORD flags, DISPPARAMS* arguments,
                             VARIANT* result, EXCEPINFO* exception, UINT* wrongArgument) {
    return CallByNumber([&](IDispatch* object) {
        return object->Invoke(id, reserved, locale, flags, arguments, result, exception, wrongArgument);
    });
}
