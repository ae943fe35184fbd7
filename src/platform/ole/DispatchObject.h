// An object that takes calls by number and has no names or descriptions for them.
#pragma once

#include "platform/ole/Automation.h"

// Derive from it for a sink, and answer Invoke. It also has the id of the event interface that it is for.
class CDispatchObject : public CComObject<IDispatch> {
public:
    explicit CDispatchObject(const IID& iid = IID_IDispatch) : m_iid(iid) {}

    HRESULT GetTypeInfoCount(UINT* count) override {
        if (!count)
            return E_POINTER;
        *count = 0;
        return S_OK;
    }
    HRESULT GetTypeInfo(UINT, LCID, ITypeInfo** info) override {
        if (info)
            *info = nullptr;
        return DISP_E_BADINDEX;
    }
    HRESULT GetIDsOfNames(const IID&, LPOLESTR*, UINT count, LCID, DISPID* ids) override {
        for (UINT i = 0; ids && i < count; ++i)
            ids[i] = DISPID_UNKNOWN;
        return DISP_E_UNKNOWNNAME;
    }

protected:
    void* FindInterface(const IID& iid) override {
        return iid == m_iid ? static_cast<IDispatch*>(this) : nullptr;
    }

private:
    const IID m_iid;
};
