// Small messages from jobs to those who wait for them. Posting is possible on any thread; a listener hears on its own,
// when that takes its messages.
#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/user/User.h"

// A four-character tag, and one value under a tag of its own.
class CQueueRecord {
public:
    explicit CQueueRecord(uint32_t tag) : m_tag(tag) {}
    uint32_t GetTag() const { return m_tag; }
    void SetField(uint32_t tag, int64_t value) {
        m_fieldTag = tag;
        m_value = value;
    }
    int64_t GetField(uint32_t tag) const { return tag == m_fieldTag ? m_value : 0; }

private:
    const uint32_t m_tag;
    uint32_t m_fieldTag = 0;
    int64_t m_value = 0;
};

class CRecordListener {
public:
    virtual ~CRecordListener() = default;
    virtual void TakeRecord(const CQueueRecord& record) = 0;
};

// Lives longer than its listeners are registered.
class CRecordQueue {
public:
    void Post(std::unique_ptr<CQueueRecord> record);
    // Both on the listener's thread. Nothing comes any more once Unregister has returned.
    void Register(CRecordListener* listener, uint32_t tag, int = 0);
    void Unregister(CRecordListener* listener);

private:
    struct CEntry {
        CRecordListener* listener;
        uint32_t tag;
        HWND window;  // on the listener's thread
    };
    struct CDelivery {
        HWND window;
        CRecordListener* listener;
        std::shared_ptr<const CQueueRecord> record;
    };
    static LRESULT CALLBACK WindowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    void Deliver(HWND window);

    std::mutex m_lock;
    std::vector<CEntry> m_entries;
    std::deque<CDelivery> m_deliveries;
};
