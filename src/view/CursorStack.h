// The cursor of a view: whoever set one last has it, until it is taken back, in any order.
#pragma once

#include <vector>

#include "platform/kernel/Types.h"

class CCursorStack {
public:
    // id: of a system cursor (0x7F00 and up) or of the resource library.
    void Set(const void* owner, unsigned id);
    void Remove(const void* owner);
    HCURSOR GetCurrent() const;  // null for none

private:
    struct CEntry {
        const void* owner;
        HCURSOR cursor;
    };
    std::vector<CEntry> m_entries;
};
