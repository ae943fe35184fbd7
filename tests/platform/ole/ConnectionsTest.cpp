/*
 * Connects event sinks to a source object and fires events at them, within one thread and across
 * two. CSource offers two connection points, and CSink passes each event to a lambda of the test,
 * so a test can connect and disconnect sinks in the middle of a call. The cookie that Connect
 * returns is the key that Disconnect needs. When another thread fires, the thread that connected
 * the sink has to look at its messages, or the call does not arrive.
 */
#include "platform/ole/Connections.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <thread>
#include <vector>

#include "platform/ole/DispatchObject.h"
#include "platform/user/User.h"

namespace {

constexpr IID kEvents{0x4B0E7A11, 0x52C9, 0x4D83, {0x9A, 0x6F, 0x0C, 0x71, 0xD5, 0x28, 0xB3, 0xE4}};

// An object with events.
class CSource : public CComObject<IConnectionPointContainer> {
public:
    HRESULT EnumConnectionPoints(IEnumConnectionPoints** points) override {
        return EnumeratePoints({&m_point, &m_properties}, points);
    }
    // An interface other than the two leaves *point null and gives CONNECT_E_NOCONNECTION. Detach
    // passes the reference held by found on to the caller.
    HRESULT FindConnectionPoint(const IID& iid, IConnectionPoint** point) override {
        CComPtr<IConnectionPoint> found;
        if (iid == kEvents)
            found = &m_point;
        if (iid == IPropertyNotifySink::kIid)
            found = &m_properties;
        *point = found.Detach();
        return *point ? S_OK : CONNECT_E_NOCONNECTION;
    }
    // The argument belongs to this frame, so a sink may read it only during the call.
    void Fire(DISPID event) {
        CVariant text(L"text");
        DISPPARAMS arguments{&text, nullptr, 1, 0};
        m_point.Fire(event, &arguments);
    }
    CEventPoint m_point{this, kEvents};
    CPropertyNotifyPoint m_properties{this};
};

class CSink : public CDispatchObject {
public:
    explicit CSink(std::function<void(DISPID)> action)
        : CDispatchObject(kEvents), m_action(std::move(action)) {}
    // The failing result lets the order test show that an error from one sink does not keep the
    // next one from being called.
    HRESULT Invoke(DISPID id, const IID&, LCID, WORD, DISPPARAMS* arguments, VARIANT*, EXCEPINFO*,
                   UINT*) override {
        EXPECT_EQ(ToText(arguments->rgvarg[0].bstrVal), L"text");
        m_action(id);
        return E_FAIL;
    }

private:
    const std::function<void(DISPID)> m_action;
};

// The temporary from MakeObject ends with the statement, so afterwards it is the connection that
// keeps the sink alive.
DWORD Connect(const CComPtr<CSource>& source, std::function<void(DISPID)> action) {
    DWORD cookie = 0;
    EXPECT_EQ(ConnectSink(source.Get(), kEvents, MakeObject<CSink>(std::move(action)).Get(), &cookie), S_OK);
    return cookie;
}

HRESULT Disconnect(const CComPtr<CSource>& source, DWORD cookie) {
    return DisconnectSink(source.Get(), kEvents, cookie);
}

// Runs work on another thread while this one looks at its messages.
void RunBeside(std::function<void()> work) {
    // Taken before the thread starts, because inside the lambda the same call would name the other
    // thread.
    const DWORD here = GetCurrentThreadId();
    std::thread other([&] {
        work();
        // Posted after the work is done. WM_QUIT makes GetMessageW return 0, which ends the loop
        // below.
        PostThreadMessageW(here, WM_QUIT, 0, 0);
    });
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0))
        DispatchMessageW(&message);
    other.join();
}

TEST(Connections, SinksAreCalledInTheirOrderUntilTheyAreDisconnected) {
    const auto source = MakeObject<CSource>();
    std::vector<int> calls;
    // Still 0 during the first event, so the first sink disconnects the second one only during
    // event 2. The exchange sets it back to 0, so this happens once.
    DWORD second = 0;
    Connect(source, [&](DISPID) {
        calls.push_back(1);
        if (second) {
            EXPECT_EQ(Disconnect(source, std::exchange(second, 0)), S_OK);
        }
    });
    source->Fire(1);
    second = Connect(source, [&](DISPID) { calls.push_back(2); });
    DWORD self = 0;
    // The lambda holds self by reference, since the cookie is known only after Connect has
    // returned.
    self = Connect(source, [&](DISPID) {
        calls.push_back(3);
        EXPECT_EQ(Disconnect(source, self), S_OK);
        Connect(source, [&](DISPID) { calls.push_back(4); });
    });
    // Event 2 calls sink 1, which removes sink 2, and then sink 3, which removes itself and adds
    // sink 4. A sink added during an event waits for the next one, so event 3 reaches 1 and 4.
    source->Fire(2);
    EXPECT_THAT(calls, testing::ElementsAre(1, 1, 3))
        << "the second left before its turn, the fourth came too late";
    source->Fire(3);
    EXPECT_THAT(calls, testing::ElementsAre(1, 1, 3, 1, 4));
    EXPECT_EQ(Disconnect(source, self), CONNECT_E_NOCONNECTION);
    DWORD cookie = 7;
    // The source does not implement kEvents and so cannot serve as a sink for it.
    EXPECT_EQ(ConnectSink(source.Get(), kEvents, source.Get(), &cookie), CONNECT_E_CANNOTCONNECT);
}

TEST(Connections, AreEnumerated) {
    const auto source = MakeObject<CSource>();
    const auto sink = MakeObject<CSink>([](DISPID) {});
    DWORD cookie = 0;
    ConnectSink(source.Get(), kEvents, sink.Get(), &cookie);
    CComPtr<IEnumConnectionPoints> points;
    ASSERT_EQ(source->EnumConnectionPoints(points.Put()), S_OK);
    CComPtr<IConnectionPoint> point;
    ASSERT_EQ(points->Next(1, point.Put(), nullptr), S_OK);
    CComPtr<IEnumConnections> connections;
    ASSERT_EQ(point->EnumConnections(connections.Put()), S_OK);
    CONNECTDATA found[2];
    ULONG count = 0;
    // Two are asked for and one is there, so the result is S_FALSE with a count of 1.
    EXPECT_EQ(connections->Next(2, found, &count), S_FALSE);
    ASSERT_EQ(count, 1u);
    EXPECT_EQ(found[0].dwCookie, cookie);
    EXPECT_TRUE(found[0].pUnk == static_cast<IDispatch*>(sink.Get()));
    // Next hands out a reference with each entry, and the caller has to give it back.
    found[0].pUnk->Release();
}

TEST(Connections, ASinkRunsOnItsOwnThread) {
    const auto source = MakeObject<CSource>();
    const DWORD here = GetCurrentThreadId();
    std::vector<DISPID> calls;
    DWORD cookie = 0;
    cookie = Connect(source, [&](DISPID event) {
        EXPECT_EQ(GetCurrentThreadId(), here);
        calls.push_back(event);
        if (event == 2) {
            // Fire on the other thread has not returned yet, so Disconnect must not wait for it,
            // or both threads would stand still. Event 3 then finds no sink, which leaves 1 and 2
            // in the list.
            EXPECT_EQ(Disconnect(source, cookie), S_OK) << "while the other thread waits for this call";
        }
    });
    RunBeside([&] {
        for (DISPID event = 1; event <= 3; ++event)
            source->Fire(event);
    });
    EXPECT_THAT(calls, testing::ElementsAre(1, 2));
}

TEST(Connections, ACallThatWaitsForADisconnectedSinkComesBack) {
    const auto source = MakeObject<CSource>();
    const DWORD cookie = Connect(source, [&](DISPID) { ADD_FAILURE(); });
    const DWORD here = GetCurrentThreadId();
    std::thread other([&] {
        source->Fire(1);
        PostThreadMessageW(here, WM_QUIT, 0, 0);
    });
    // The call lies in the queue; nothing here has served it.
    MsgWaitForMultipleObjects(0, nullptr, FALSE, INFINITE, QS_SENDMESSAGE);
    // The waiting Fire has to return although its sink is not run. Otherwise WM_QUIT would not be
    // posted and the loop below would not end.
    EXPECT_EQ(Disconnect(source, cookie), S_OK);
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0)) {
    }
    other.join();
}

TEST(Connections, ASinkWhoseThreadHasEndedIsPassedOver) {
    const auto source = MakeObject<CSource>();
    int calls = 0;
    // The thread is gone once join returns, but its sink is still connected, ahead of the one that
    // counts.
    std::thread([&] { Connect(source, [&](DISPID) { ADD_FAILURE(); }); }).join();
    Connect(source, [&](DISPID) { ++calls; });
    source->Fire(1);
    EXPECT_EQ(calls, 1);
    CComPtr<IEnumConnections> connections;
    source->m_point.EnumConnections(connections.Put());
    CONNECTDATA found{};
    ASSERT_EQ(connections->Next(1, &found, nullptr), S_OK);
    DISPPARAMS none{};
    // A direct call through the enumerated pointer reports the ended thread as an error and does
    // not run the sink.
    EXPECT_EQ(CComPtr<IUnknown>(found.pUnk)
                  .As<IDispatch>()
                  ->Invoke(1, IID_NULL, 0, DISPATCH_METHOD, &none, nullptr, nullptr, nullptr),
              RPC_E_DISCONNECTED);
    found.pUnk->Release();
}

TEST(Connections, ASinkMayRefuseTheChangeOfAProperty) {
    struct CWatcher : CComObject<IPropertyNotifySink> {
        HRESULT OnChanged(DISPID property) override {
            changed.push_back(property);
            return S_OK;
        }
        // S_FALSE is a success code by its value, yet here it is a refusal: RequestEdit gives
        // false for property 7 and true for 8.
        HRESULT OnRequestEdit(DISPID property) override { return property == 7 ? S_FALSE : S_OK; }
        std::vector<DISPID> changed;
    };
    const auto source = MakeObject<CSource>();
    const auto watcher = MakeObject<CWatcher>();
    DWORD cookie = 0;
    EXPECT_TRUE(source->m_properties.RequestEdit(7)) << "nobody is there";
    ASSERT_EQ(ConnectSink(source.Get(), IPropertyNotifySink::kIid, watcher.Get(), &cookie), S_OK);
    EXPECT_FALSE(source->m_properties.RequestEdit(7));
    EXPECT_TRUE(source->m_properties.RequestEdit(8));
    source->m_properties.NotifyChanged(8);
    EXPECT_THAT(watcher->changed, testing::ElementsAre(8));
}

}  // namespace
