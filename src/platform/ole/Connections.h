// How an object tells others what happens: they connect a sink to the connection point of an event interface.
#pragma once

#include <functional>
#include <map>
#include <mutex>

#include "platform/ole/Automation.h"

constexpr HRESULT CONNECT_E_NOCONNECTION = MakeResult(0x80040200),
                  CONNECT_E_CANNOTCONNECT = MakeResult(0x80040202);

// Next answers S_FALSE when fewer than asked for were left.
template <class Item>
struct IEnumerator : IUnknown {
    virtual HRESULT Next(ULONG count, Item* items, ULONG* fetched) = 0;
    virtual HRESULT Skip(ULONG count) = 0;
    virtual HRESULT Reset() = 0;
};

struct CONNECTDATA {
    IUnknown* pUnk;
    DWORD dwCookie;
};
struct IEnumConnections : IEnumerator<CONNECTDATA> {
    using Parent = IUnknown;
    static constexpr GUID kIid{0xB196B287, 0xBAB4, 0x101A, {0xB6, 0x9C, 0x00, 0xAA, 0x00, 0x34, 0x1D, 0x07}};
    virtual HRESULT Clone(IEnumConnections** clone) = 0;
};
struct IConnectionPointContainer;
struct IConnectionPoint : IUnknown {
    using Parent = IUnknown;
    static constexpr GUID kIid{0xB196B286, 0xBAB4, 0x101A, {0xB6, 0x9C, 0x00, 0xAA, 0x00, 0x34, 0x1D, 0x07}};
    virtual HRESULT GetConnectionInterface(IID* iid) = 0;
    virtual HRESULT GetConnectionPointContainer(IConnectionPointContainer** container) = 0;
    virtual HRESULT Advise(IUnknown* sink, DWORD* cookie) = 0;
    virtual HRESULT Unadvise(DWORD cookie) = 0;
    virtual HRESULT EnumConnections(IEnumConnections** connections) = 0;
};
struct IEnumConnectionPoints : IEnumerator<IConnectionPoint*> {
    using Parent = IUnknown;
    static constexpr GUID kIid{0xB196B285, 0xBAB4, 0x101A, {0xB6, 0x9C, 0x00, 0xAA, 0x00, 0x34, 0x1D, 0x07}};
    virtual HRESULT Clone(IEnumConnectionPoints** clone) = 0;
};
struct IConnectionPointContainer : IUnknown {
    using Parent = IUnknown;
    static constexpr GUID kIid{0xB196B284, 0xBAB4, 0x101A, {0xB6, 0x9C, 0x00, 0xAA, 0x00, 0x34, 0x1D, 0x07}};
    virtual HRESULT EnumConnectionPoints(IEnumConnectionPoints** points) = 0;
    virtual HRESULT FindConnectionPoint(const IID& iid, IConnectionPoint** point) = 0;
};

// Connects a sink to an object that has the event interface.
HRESULT ConnectSink(IUnknown* source, const IID& events, IUnknown* sink, DWORD* cookie);
HRESULT DisconnectSink(IUnknown* source, const IID& events, DWORD cookie);

// Wants to know about the properties of an object.
struct IPropertyNotifySink : IUnknown {
    using Parent = IUnknown;
    static constexpr GUID kIid{0x9BFBBC02, 0xEFF1, 0x101A, {0x84, 0xED, 0x00, 0xAA, 0x00, 0x34, 0x1D, 0x07}};
    virtual HRESULT OnChanged(DISPID property) = 0;
    virtual HRESULT OnRequestEdit(DISPID property) = 0;  // S_FALSE: it must stay as it is
};

// --- For the object that has events ---
class CThreadProxy;

// A member of its container: both live equally long. Every call may come from any thread. Sinks are called in the order
// of connection, each on the thread that connected it, while the caller waits. One that is disconnected meanwhile is not
// called any more; one that comes meanwhile, not yet.
class CConnectionPoint : public IConnectionPoint {
public:
    HRESULT QueryInterface(const IID& iid, void** object) override;
    ULONG AddRef() override { return m_container->AddRef(); }
    ULONG Release() override { return m_container->Release(); }
    HRESULT GetConnectionInterface(IID* iid) override;
    HRESULT GetConnectionPointContainer(IConnectionPointContainer** container) override;
    HRESULT Advise(IUnknown* sink, DWORD* cookie) override;
    HRESULT Unadvise(DWORD cookie) override;
    HRESULT EnumConnections(IEnumConnections** connections) override;

protected:
    // isDispatch: sinks take their calls by number.
    CConnectionPoint(IConnectionPointContainer* container, const IID& iid, bool isDispatch);
    ~CConnectionPoint();
    // Ends early when a sink answers S_FALSE and the caller wants to know: false.
    bool CallSinks(const std::function<HRESULT(IUnknown* sink)>& call, bool untilRefused);

private:
    // The first connection after a cookie, up to another one. Null at the end.
    CComPtr<CThreadProxy> FindNext(DWORD* cookie, DWORD last);

    IConnectionPointContainer* const m_container;
    const IID m_iid;
    const bool m_isDispatch;
    std::mutex m_lock;  // never held while a sink runs
    std::map<DWORD, CComPtr<CThreadProxy>> m_sinks;
    DWORD m_lastCookie = 0;
};

// Events by number.
class CEventPoint final : public CConnectionPoint {
public:
    CEventPoint(IConnectionPointContainer* container, const IID& events)
        : CConnectionPoint(container, events, true) {}
    // What the sinks answer does not matter.
    void Fire(DISPID event, DISPPARAMS* arguments);
};

class CPropertyNotifyPoint final : public CConnectionPoint {
public:
    explicit CPropertyNotifyPoint(IConnectionPointContainer* container)
        : CConnectionPoint(container, IPropertyNotifySink::kIid, false) {}
    // False when a sink refuses the change.
    bool RequestEdit(DISPID property);
    void NotifyChanged(DISPID property);
};

// What a container answers to EnumConnectionPoints.
HRESULT EnumeratePoints(std::initializer_list<IConnectionPoint*> points, IEnumConnectionPoints** result);
