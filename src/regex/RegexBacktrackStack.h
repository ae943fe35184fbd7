// What a match may have to come back to: choices not yet tried, and values to put back on the way. One piece
// of memory that grows by doubling; a match that has no choices allocates nothing.
#pragma once

#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <new>

enum class ERegexRecord : uint8_t {
    // Places to go on from. index: node
    Resume,     // a: position
    Alternate,  // a: position, b: next alternative
    Greedy,     // a: least position, b: position that was tried last
    Lazy,       // a: position that was tried last, b: how many more
    // A test or recursion that is running. index: node, a: position, b: the frame around it, c: of a
    // look-behind, the
    // start that is being tried; of a recursion, where the level around it began
    Frame,
    // Values to put back. index: which one
    Capture,  // a: first, b: second
    Start,    // a: where the group began
    Loop,     // a: rounds done, b, c: the last two ends
    Nothing,
};

struct CRegexRecord {
    uint32_t kind : 4;
    uint32_t index : 28;
    uint32_t a, b, c;
};

class CRegexBacktrackStack {
public:
    CRegexBacktrackStack() = default;
    ~CRegexBacktrackStack() {
        if (m_records != m_own)
            std::free(m_records);
    }
    CRegexBacktrackStack(const CRegexBacktrackStack&) = delete;
    CRegexBacktrackStack& operator=(const CRegexBacktrackStack&) = delete;

    void Push(ERegexRecord kind, uint32_t index, uint32_t a, uint32_t b = 0, uint32_t c = 0) {
        if (m_count == m_capacity)
            Grow();
        m_records[m_count++] = {static_cast<uint32_t>(kind), index, a, b, c};
    }
    bool IsEmpty() const { return m_count == 0; }
    size_t GetCount() const { return m_count; }
    CRegexRecord& GetTop() { return m_records[m_count - 1]; }
    CRegexRecord& operator[](size_t index) { return m_records[index]; }
    void Pop() { --m_count; }
    void CutTo(size_t count) { m_count = count; }

private:
    static constexpr size_t kOwnCount = 48;

    void Grow() {
        const size_t capacity = m_capacity * 2;
        void* const grown =
            std::realloc(m_records == m_own ? nullptr : m_records, capacity * sizeof(CRegexRecord));
        if (!grown)
            throw std::bad_alloc();
        if (m_records == m_own)
            std::memcpy(grown, m_own, sizeof(m_own));
        m_records = static_cast<CRegexRecord*>(grown);
        m_capacity = capacity;
    }

    CRegexRecord m_own[kOwnCount];
    CRegexRecord* m_records = m_own;
    size_t m_count = 0;
    size_t m_capacity = kOwnCount;
};
