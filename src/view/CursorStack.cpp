/*
 * Keeps at most one cursor for each owner, in the order of setting, with the last entry on show.
 */
#include "view/CursorStack.h"

#include "libs/foundation/ResourceLibrary.h"
#include "platform/gdi/Images.h"

void CCursorStack::Set(const void* owner, unsigned id) {
    // Setting again moves the owner to the end instead of adding a second entry.
    Remove(owner);
    const HCURSOR cursor = LoadCursorW(id >= 0x7F00 ? nullptr : GetResourceLibrary(), MAKEINTRESOURCEW(id));
    m_entries.push_back({owner, cursor ? cursor : LoadCursorW(nullptr, IDC_ARROW)});
}

void CCursorStack::Remove(const void* owner) {
    std::erase_if(m_entries, [&](const CEntry& entry) { return entry.owner == owner; });
}

HCURSOR CCursorStack::GetCurrent() const {
    return m_entries.empty() ? nullptr : m_entries.back().cursor;
}
