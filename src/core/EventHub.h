// How components tell each other about changes. An event is a small object on the stack of whoever fires it; the hub
// hands it at once to every subscription of its kind, in the order in which they subscribed.
//
// There is one hub for each viewer thread, and it takes no lock. A worker that has something to tell copies its event
// to the heap and posts it to the frame (FRM_FIRE_POSTED_EVENT), which fires it on the viewer thread.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "core/EventIds.h"

class CEventHub;
class CEventSender;
class CEventSubscription;

class CEvent {
public:
    explicit CEvent(const CEventType& type, CEventSender* sender = nullptr, intptr_t arg = 0)
        : m_type(&type), m_sender(sender), m_arg(arg) {}
    virtual ~CEvent() = default;
    virtual const CEventType& GetType() const { return *m_type; }

    const CEventType* m_type;
    CEventSender* m_sender;
    intptr_t m_arg;  // a pointer or a number, as core/EventIds.h says
};

enum EEventMode { EVENT_DISPATCH = 0, EVENT_SUBSCRIBE = 1, EVENT_UNSUBSCRIBE = 2 };

// A listener's static function. Told to subscribe or unsubscribe, it does so for each kind that it handles; told to
// dispatch, it compares the event's id with those kinds and calls the handler.
using EventCallback = void (*)(const CEvent& event, EEventMode mode, void* listener);

// Binds a listener to a hub. Destroying it ends all it has subscribed, also in the middle of a delivery.
class CEventSubscription {
public:
    CEventSubscription(CEventHub* hub, void* listener, EventCallback callback, bool subscribeNow = true);
    virtual ~CEventSubscription();
    CEventSubscription(const CEventSubscription&) = delete;
    CEventSubscription& operator=(const CEventSubscription&) = delete;

    virtual const void* GetIdentity() const { return this; }
    virtual void Notify(const CEvent& event) { m_callback(event, EVENT_DISPATCH, m_listener); }

    void Subscribe();
    void Unsubscribe();
    CEventHub* GetHub() const { return m_hub; }

private:
    friend class CEventHub;

    CEventHub* m_hub;
    EventCallback m_callback;
    void* m_listener;
    bool m_active;
    bool m_knownToHub = false;  // the hub, or one of its deliveries, may still point here
};

class CEventHub {
public:
    CEventHub() = default;
    virtual ~CEventHub();
    CEventHub(const CEventHub&) = delete;
    CEventHub& operator=(const CEventHub&) = delete;

    // Subscribing twice, or ending what was never begun, changes nothing.
    virtual void Subscribe(const CEventType& type, CEventSubscription* subscription);
    virtual void Unsubscribe(const CEventType& type, CEventSubscription* subscription);
    // Who subscribes during a delivery hears the next event; who unsubscribes still hears this one.
    virtual void Fire(const CEvent& event);
    // Only for the subscription with that identity.
    virtual void FireTo(const void* target, const CEvent& event);

private:
    friend class CEventSubscription;

    using List = std::vector<CEventSubscription*>;
    // A list that is being delivered is never changed; changes go to a copy.
    struct CDelivery {
        CDelivery(CEventHub* hub, std::shared_ptr<List> list) : hub(hub), list(std::move(list)), outer(hub->m_running) {
            hub->m_running = this;
        }
        ~CDelivery() { hub->m_running = outer; }
        CEventHub* hub;
        std::shared_ptr<List> list;
        CDelivery* outer;
    };

    List& GetChangeableList(std::shared_ptr<List>& list);
    void Forget(CEventSubscription* subscription);

    std::map<int32_t, std::shared_ptr<List>> m_lists;
    CDelivery* m_running = nullptr;
};

// Fires on the hub of the thread that built it. Components embed one and name it as the sender of their events.
class CEventSender {
public:
    CEventSender();  // the hub of the calling thread
    explicit CEventSender(CEventHub* hub) : m_hub(hub) {}
    virtual ~CEventSender() = default;

    virtual void SendEvent(const CEvent& event);
    virtual void SendEventTo(const void* target, const CEvent& event);
    void Send(const CEventType& type, intptr_t arg = 0) { SendEvent(CEvent(type, this, arg)); }

private:
    CEventHub* m_hub;
};
