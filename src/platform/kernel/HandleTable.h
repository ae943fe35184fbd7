// Handles are numbers: a place in a table and how often that place was used. So a dead handle is told from a
// new one, and nothing that comes from outside can pass an address.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

// kind (1 to 7) keeps the handles of different tables apart: 1 files, threads and events, 2 windows, 3 drawing,
// 5 modules, 7 dropped files. All calls may come from any thread. Handles lie
// between 0x10000000 and 0x7FFFFFFF: above all resource numbers, and never negative in an int.
template <class T, unsigned kind>
class CHandleTable {
    static_assert(kind >= 1 && kind <= 7);

public:
    // 0 when the table is full.
    uintptr_t Add(std::shared_ptr<T> object) {
        std::lock_guard lock(m_lock);
        size_t index = m_slots.size();
        // The longest unused place comes first, and only when there are many, so that a dead handle stays
        // dead.
        if (m_free.size() >= kRest || (index == kPlaces && !m_free.empty())) {
            index = m_free.front();
            m_free.pop_front();
        } else if (index == kPlaces) {
            return 0;
        } else {
            m_slots.emplace_back();
        }
        m_slots[index].object = std::move(object);
        return uintptr_t{kind} << 28 | uintptr_t{m_slots[index].use} << 16 | index;
    }
    // Null for a dead handle, or one that was never given out.
    std::shared_ptr<T> Find(uintptr_t handle) const {
        std::lock_guard lock(m_lock);
        const CSlot* slot = GetSlot(handle);
        return slot ? slot->object : nullptr;
    }
    // The object lives on as long as somebody still works with it.
    std::shared_ptr<T> Remove(uintptr_t handle) {
        std::lock_guard lock(m_lock);
        auto* slot = const_cast<CSlot*>(GetSlot(handle));
        if (!slot)
            return nullptr;
        slot->use = (slot->use + 1) & 0xFFF;
        m_free.push_back(static_cast<uint32_t>(handle & 0xFFFF));
        return std::exchange(slot->object, nullptr);
    }
    size_t GetCount() const {
        std::lock_guard lock(m_lock);
        return m_slots.size() - m_free.size();
    }

private:
    struct CSlot {
        std::shared_ptr<T> object;
        uint32_t use = 0;
    };
    static constexpr size_t kPlaces = 0x10000, kRest = 1024;

    const CSlot* GetSlot(uintptr_t handle) const {
        const size_t index = handle & 0xFFFF;
        if (handle >> 28 != kind || index >= m_slots.size())
            return nullptr;
        const CSlot& slot = m_slots[index];
        return slot.object && slot.use == (handle >> 16 & 0xFFF) ? &slot : nullptr;
    }

    mutable std::mutex m_lock;
    std::vector<CSlot> m_slots;
    std::deque<uint32_t> m_free;
};
