/*
 * Carries records from any thread to listeners, through one hidden window for each listener. Post
 * stores a delivery and sends the window a bare message; the window's thread then takes the
 * delivery out and calls the listener. m_lock guards both lists and is not held while a listener
 * runs.
 */
#include "libs/store/RecordQueue.h"

#include <algorithm>

static constexpr UINT kDeliver = WM_APP;

// The lock covers PostMessageW too, so Unregister cannot destroy a window between finding it here
// and posting to it. All deliveries share the one record.
void CRecordQueue::Post(std::unique_ptr<CQueueRecord> record) {
    const std::shared_ptr<const CQueueRecord> shared = std::move(record);
    const std::lock_guard guard(m_lock);
    for (const CEntry& entry : m_entries)
        if (entry.tag == shared->GetTag()) {
            m_deliveries.push_back({entry.window, entry.listener, shared});
            PostMessageW(entry.window, kDeliver, 0, 0);
        }
}

void CRecordQueue::Register(CRecordListener* listener, uint32_t tag, int) {
    HWND window = nullptr;
    {
        const std::lock_guard guard(m_lock);
        for (const CEntry& entry : m_entries)
            if (entry.listener == listener)
                window = entry.window;
    }
    if (!window) {
        WNDCLASSEXW entry{};
        entry.cbSize = sizeof entry;
        entry.lpfnWndProc = WindowProcedure;
        entry.lpszClassName = L"RecordQueue";
        // Fails once the class exists, which does no harm: later windows use the class already
        // there.
        RegisterClassExW(&entry);
        window =
            CreateWindowExW(0, L"RecordQueue", L"", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
        SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
    }
    // The entry comes last, so that no message to deliver arrives before the window knows its
    // queue.
    const std::lock_guard guard(m_lock);
    m_entries.push_back({listener, tag, window});
}

void CRecordQueue::Unregister(CRecordListener* listener) {
    HWND window = nullptr;
    {
        const std::lock_guard guard(m_lock);
        for (const CEntry& entry : m_entries)
            if (entry.listener == listener)
                window = entry.window;
        std::erase_if(m_entries, [&](const CEntry& entry) { return entry.listener == listener; });
        std::erase_if(m_deliveries, [&](const CDelivery& delivery) { return delivery.listener == listener; });
    }
    // Windows lets only the thread that created a window destroy it.
    if (window)
        DestroyWindow(window);
}

LRESULT CALLBACK CRecordQueue::WindowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != kDeliver)
        return DefWindowProcW(window, message, wParam, lParam);
    if (auto* const queue = reinterpret_cast<CRecordQueue*>(GetWindowLongPtrW(window, GWLP_USERDATA)))
        queue->Deliver(window);
    return 0;
}

// One record for each message. The listener may post, register and unregister meanwhile.
void CRecordQueue::Deliver(HWND window) {
    CDelivery delivery{};
    {
        const std::lock_guard guard(m_lock);
        const auto found = std::find_if(m_deliveries.begin(), m_deliveries.end(),
                                        [&](const CDelivery& each) { return each.window == window; });
        if (found == m_deliveries.end())
            return;
        delivery = std::move(*found);
        m_deliveries.erase(found);
    }
    // Called without the lock, as a std::mutex must not be taken twice by one thread and the
    // listener may post. The local delivery keeps the record alive meanwhile.
    delivery.listener->TakeRecord(*delivery.record);
}
