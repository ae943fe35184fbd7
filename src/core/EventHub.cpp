/*
 * Delivers events to subscriptions, listed by event type. A subscription does not register itself:
 * it calls its callback with EVENT_SUBSCRIBE or EVENT_UNSUBSCRIBE, which leaves the choice of
 * types to the listener. Listeners may subscribe, unsubscribe or be destroyed during a delivery,
 * so a list in use is copied before it is changed, and destroyed subscriptions are blanked out in
 * running deliveries.
 */
#include "core/EventHub.h"

#include <algorithm>

#include "core/ViewerModule.h"
#include "platform/kernel/Kernel.h"

namespace {
// Fills the event argument where the callback's second argument alone says what is wanted.
constexpr CEventType kPlaceholder{0};
}

CEventSubscription::CEventSubscription(CEventHub* hub, void* listener, EventCallback callback, bool subscribeNow)
    : m_hub(hub), m_callback(callback), m_listener(listener), m_active(subscribeNow) {
    if (subscribeNow)
        Subscribe();
}

CEventSubscription::~CEventSubscription() {
    if (m_active)
        Unsubscribe();
    // Needed even after Unsubscribe, since a running delivery may still hold the pointer.
    if (m_knownToHub)
        m_hub->Forget(this);
}

void CEventSubscription::Subscribe() { m_callback(CEvent(kPlaceholder), EVENT_SUBSCRIBE, m_listener); }

void CEventSubscription::Unsubscribe() { m_callback(CEvent(kPlaceholder), EVENT_UNSUBSCRIBE, m_listener); }

CEventHub::~CEventHub() {
    // For subscriptions that outlive the hub: with both flags cleared, their destructors touch
    // neither hub nor callback.
    for (auto& [id, list] : m_lists)
        for (CEventSubscription* subscription : *list) {
            subscription->m_knownToHub = false;
            subscription->m_active = false;
        }
}

CEventHub::List& CEventHub::GetChangeableList(std::shared_ptr<List>& list) {
    if (!list)
        list = std::make_shared<List>();
    else if (list.use_count() > 1)
        list = std::make_shared<List>(*list);
    return *list;
}

void CEventHub::Subscribe(const CEventType& type, CEventSubscription* subscription) {
    auto& list = m_lists[type.id];
    // A repeated call adds nothing, so one event is not delivered twice.
    if (list && std::find(list->begin(), list->end(), subscription) != list->end())
        return;
    GetChangeableList(list).push_back(subscription);
    subscription->m_knownToHub = true;
}

void CEventHub::Unsubscribe(const CEventType& type, CEventSubscription* subscription) {
    const auto found = m_lists.find(type.id);
    if (found == m_lists.end())
        return;
    const auto place = std::find(found->second->begin(), found->second->end(), subscription);
    if (place == found->second->end())
        return;
    // Kept as an index because GetChangeableList may put a copy in place of the list, and the
    // iterator would still point into the old one.
    const auto index = place - found->second->begin();
    List& list = GetChangeableList(found->second);
    list.erase(list.begin() + index);
}

void CEventHub::Fire(const CEvent& event) {
    const auto found = m_lists.find(event.GetType().id);
    if (found == m_lists.end())
        return;
    // Fixes who is called: a subscription added during this event waits for the next one, and one
    // that is unsubscribed but still alive is called this time.
    const CDelivery delivery(this, found->second);
    const List& list = *delivery.list;
    // A subscription that is destroyed meanwhile leaves a null behind.
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i])
            list[i]->Notify(event);
}

void CEventHub::FireTo(const void* target, const CEvent& event) {
    const auto found = m_lists.find(event.GetType().id);
    if (found == m_lists.end())
        return;
    const CDelivery delivery(this, found->second);
    const List& list = *delivery.list;
    // Null is tested first, as an earlier Notify may have destroyed a later subscription.
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i] && list[i]->GetIdentity() == target)
            list[i]->Notify(event);
}

void CEventHub::Forget(CEventSubscription* subscription) {
    for (auto& [id, list] : m_lists)
        if (std::find(list->begin(), list->end(), subscription) != list->end()) {
            List& changeable = GetChangeableList(list);
            changeable.erase(std::find(changeable.begin(), changeable.end(), subscription));
        }
    // Goes through nested deliveries from the innermost outwards. Entries become null instead of
    // being erased: if the second of three were erased during its own call, the third would move
    // to its place and be skipped.
    for (const CDelivery* delivery = m_running; delivery; delivery = delivery->outer)
        std::replace(delivery->list->begin(), delivery->list->end(), subscription,
                     static_cast<CEventSubscription*>(nullptr));
}

// The hub of the constructing thread stays the target, whichever thread sends later. Without a
// hub, sending does nothing.
CEventSender::CEventSender() : m_hub(GetEventHub(GetCurrentThreadId())) {}

void CEventSender::SendEvent(const CEvent& event) {
    if (m_hub)
        m_hub->Fire(event);
}

void CEventSender::SendEventTo(const void* target, const CEvent& event) {
    if (m_hub)
        m_hub->FireTo(target, event);
}
