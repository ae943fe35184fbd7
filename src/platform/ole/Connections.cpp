/*
 * Connects the sources of events with their sinks. ConnectSink and DisconnectSink find the
 * connection point through the container of the source; Advise wraps the sink in a CThreadProxy
 * and files it under a new cookie, Unadvise takes it out. Fire, RequestEdit and NotifyChanged go
 * through CallSinks, which calls the proxies in the order of their cookies. m_lock guards the list
 * of sinks and the last cookie, and is not held while a sink is called.
 */
#include "platform/ole/Connections.h"

#include <algorithm>
#include <vector>

#include "platform/ole/ThreadProxy.h"

namespace {

// These overloads let CEnumerator count references for either kind of item.
IUnknown* GetObject(IConnectionPoint* point) {
    return point;
}
IUnknown* GetObject(const CONNECTDATA& connection) {
    return connection.pUnk;
}

// Hands out a list as it was when it was asked for.
template <class Face, class Item>
class CEnumerator final : public CComObject<Face> {
public:
    // The list takes a reference to each item, which the destructor gives back; the caller keeps
    // its own.
    explicit CEnumerator(std::vector<Item> items, size_t next = 0) : m_items(std::move(items)), m_next(next) {
        for (const Item& item : m_items)
            GetObject(item)->AddRef();
    }

    // fetched may be null only when a single item is asked for. With 3 items and m_next at 2, a
    // request for 2 gives one item and S_FALSE. The caller has to release what it gets.
    HRESULT Next(ULONG count, Item* items, ULONG* fetched) override {
        if (!items || (!fetched && count != 1))
            return E_POINTER;
        const size_t given = std::min<size_t>(count, m_items.size() - m_next);
        for (size_t i = 0; i < given; ++i) {
            items[i] = m_items[m_next++];
            GetObject(items[i])->AddRef();
        }
        if (fetched)
            *fetched = static_cast<ULONG>(given);
        return given == count ? S_OK : S_FALSE;
    }
    HRESULT Skip(ULONG count) override {
        const size_t skipped = std::min<size_t>(count, m_items.size() - m_next);
        m_next += skipped;
        return skipped == count ? S_OK : S_FALSE;
    }
    HRESULT Reset() override {
        m_next = 0;
        return S_OK;
    }
    // The clone goes on from the same place, with references of its own.
    HRESULT Clone(Face** clone) override {
        if (!clone)
            return E_POINTER;
        *clone = new CEnumerator(m_items, m_next);
        return S_OK;
    }

private:
    ~CEnumerator() override {
        for (const Item& item : m_items)
            GetObject(item)->Release();
    }

    const std::vector<Item> m_items;
    size_t m_next;
};

HRESULT FindPoint(IUnknown* source, const IID& events, CComPtr<IConnectionPoint>* point) {
    if (!source)
        return E_POINTER;
    const auto container = CComPtr<IUnknown>(source).As<IConnectionPointContainer>();
    return container ? container->FindConnectionPoint(events, point->Put()) : E_NOINTERFACE;
}

}  // namespace

// The cookie counts only at the point that gave it, so DisconnectSink needs the same source and
// events.
HRESULT ConnectSink(IUnknown* source, const IID& events, IUnknown* sink, DWORD* cookie) {
    CComPtr<IConnectionPoint> point;
    const HRESULT result = FindPoint(source, events, &point);
    return FAILED(result) ? result : point->Advise(sink, cookie);
}

HRESULT DisconnectSink(IUnknown* source, const IID& events, DWORD cookie) {
    CComPtr<IConnectionPoint> point;
    const HRESULT result = FindPoint(source, events, &point);
    return FAILED(result) ? result : point->Unadvise(cookie);
}

HRESULT EnumeratePoints(std::initializer_list<IConnectionPoint*> points, IEnumConnectionPoints** result) {
    if (!result)
        return E_POINTER;
    *result = new CEnumerator<IEnumConnectionPoints, IConnectionPoint*>(points);
    return S_OK;
}

CConnectionPoint::CConnectionPoint(IConnectionPointContainer* container, const IID& iid, bool isDispatch)
    : m_container(container), m_iid(iid), m_isDispatch(isDispatch) {}

CConnectionPoint::~CConnectionPoint() = default;

// Searches by cookie instead of keeping an iterator, which an Unadvise between two calls could
// invalidate.
CComPtr<CThreadProxy> CConnectionPoint::FindNext(DWORD* cookie, DWORD last) {
    const std::lock_guard lock(m_lock);
    const auto next = m_sinks.upper_bound(*cookie);
    if (next == m_sinks.end() || next->first > last)
        return nullptr;
    *cookie = next->first;
    return next->second;
}

// Sinks may connect and disconnect during the round. With cookies 1, 2 and 4, if sink 1 removes 2
// and adds 5, then 4 comes next and 5 is left out, being above last. With untilRefused the first
// S_FALSE ends the round; other results, errors included, do not.
bool CConnectionPoint::CallSinks(const std::function<HRESULT(IUnknown*)>& call, bool untilRefused) {
    // Keeps the container should a sink release the last other reference to it during the call.
    const CComPtr<IConnectionPointContainer> alive(m_container);
    DWORD last = 0, cookie = 0;
    {
        const std::lock_guard lock(m_lock);
        last = m_lastCookie;
    }
    while (const CComPtr<CThreadProxy> sink = FindNext(&cookie, last))
        if (sink->CallThere(call) == S_FALSE && untilRefused)
            return false;
    return true;
}

void CEventPoint::Fire(DISPID event, DISPPARAMS* arguments) {
    CallSinks(
        [&](IUnknown* sink) {
            return static_cast<IDispatch*>(sink)->Invoke(
                event, IID_NULL, LOCALE_USER_DEFAULT, DISPATCH_METHOD, arguments, nullptr, nullptr, nullptr);
        },
        false);
}

// True when no sink answered S_FALSE, and so also when there is no sink.
bool CPropertyNotifyPoint::RequestEdit(DISPID property) {
    return CallSinks(
        [=](IUnknown* sink) { return static_cast<IPropertyNotifySink*>(sink)->OnRequestEdit(property); },
        true);
}

void CPropertyNotifyPoint::NotifyChanged(DISPID property) {
    CallSinks([=](IUnknown* sink) { return static_cast<IPropertyNotifySink*>(sink)->OnChanged(property); },
              false);
}

HRESULT CConnectionPoint::QueryInterface(const IID& iid, void** object) {
    if (!object)
        return E_POINTER;
    const bool has = iid == IID_IUnknown || iid == IConnectionPoint::kIid;
    *object = has ? static_cast<IConnectionPoint*>(this) : nullptr;
    if (!has)
        return E_NOINTERFACE;
    AddRef();
    return S_OK;
}

HRESULT CConnectionPoint::GetConnectionInterface(IID* iid) {
    if (!iid)
        return E_POINTER;
    *iid = m_iid;
    return S_OK;
}

HRESULT CConnectionPoint::GetConnectionPointContainer(IConnectionPointContainer** container) {
    if (!container)
        return E_POINTER;
    *container = CComPtr<IConnectionPointContainer>(m_container).Detach();
    return S_OK;
}

// A sink without the interface leaves 0 in cookie; the cookies handed out start at 1.
HRESULT CConnectionPoint::Advise(IUnknown* sink, DWORD* cookie) {
    if (!sink || !cookie)
        return E_POINTER;
    *cookie = 0;
    CComPtr<IUnknown> face;
    // Asked before m_lock is taken, as this runs the sink's own code, which may call back.
    if (FAILED(sink->QueryInterface(m_iid, face.PutVoid())))
        return CONNECT_E_CANNOTCONNECT;
    auto proxy = MakeObject<CThreadProxy>(std::move(face), m_isDispatch);
    const std::lock_guard lock(m_lock);
    *cookie = ++m_lastCookie;
    m_sinks.emplace(*cookie, std::move(proxy));
    return S_OK;
}

HRESULT CConnectionPoint::Unadvise(DWORD cookie) {
    CComPtr<CThreadProxy> sink;  // is released after the lock
    const std::lock_guard lock(m_lock);
    const auto found = m_sinks.find(cookie);
    if (found == m_sinks.end())
        return CONNECT_E_NOCONNECTION;
    // Moved out first, so that erasing the entry does not drop a last reference under the lock.
    sink = std::move(found->second);
    sink->Disconnect();
    m_sinks.erase(found);
    return S_OK;
}

HRESULT CConnectionPoint::EnumConnections(IEnumConnections** connections) {
    if (!connections)
        return E_POINTER;
    // data holds bare pointers; sinks keeps them valid until the enumerator has added its own
    // references.
    std::vector<CComPtr<IUnknown>> sinks;
    std::vector<CONNECTDATA> data;
    const std::lock_guard lock(m_lock);
    for (const auto& [cookie, sink] : m_sinks) {
        sinks.push_back(sink->GetObjectHere());
        data.push_back({sinks.back().Get(), cookie});
    }
    *connections = new CEnumerator<IEnumConnections, CONNECTDATA>(std::move(data));
    return S_OK;
}
