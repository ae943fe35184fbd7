/*
 * Keeps the items of a tree as linked siblings under a hidden root and hands out checked handles
 * for them instead of pointers. Insert, Remove, Reorder and SetExpanded change the tree and either
 * keep the table of rows right or mark it stale; GetRows rebuilds a stale table by walking from
 * one shown item to the next. Callers get pointers through Find and must look them up again after
 * a removal, since Remove deletes the items.
 */
#include "platform/controls/TreeItems.h"

namespace {

// A handle holds the place in the table and how often the place was used, so that an old handle is known as
// one.
constexpr uint32_t kIndexBits = 22, kIndexMask = (1u << kIndexBits) - 1, kMostGenerations = 511;
// Places are used again late.
constexpr size_t kRestingPlaces = 1024;

}  // namespace

CTreeItems::CTreeItems() {
    // The hidden root must count as expanded, or IsShown would be false for every item.
    m_root.state = TVIS_EXPANDED;
}

CTreeItems::~CTreeItems() {
    Remove(&m_root);
}

HTREEITEM CTreeItems::MakeHandle(STreeItem* item) {
    uint32_t index;
    // More than 1024 freed places must be waiting before the oldest is used again, so one place
    // goes through its generations slowly.
    if (m_free.size() > kRestingPlaces) {
        index = m_free.front();
        m_free.pop_front();
    } else {
        index = static_cast<uint32_t>(m_slots.size());
        m_slots.emplace_back();
    }
    m_slots[index].item = item;
    return reinterpret_cast<HTREEITEM>(
        static_cast<uintptr_t>(m_slots[index].generation << kIndexBits | index));
}

void CTreeItems::FreeHandle(HTREEITEM handle) {
    const auto index = static_cast<uint32_t>(reinterpret_cast<uintptr_t>(handle)) & kIndexMask;
    SSlot& slot = m_slots[index];
    slot.item = nullptr;
    // Runs from 1 to 511 and then starts again: 511 % 511 + 1 = 1. It is never 0, so a null handle
    // matches no place.
    slot.generation = slot.generation % kMostGenerations + 1;
    m_free.push_back(index);
}

STreeItem* CTreeItems::Find(HTREEITEM handle) const {
    const auto value = reinterpret_cast<uintptr_t>(handle);
    const size_t index = value & kIndexMask;
    // Handles made here stay below bit 31, as 511 << 22 | index does. Constants such as TVI_ROOT
    // have higher bits set and end here.
    if (value >> 31 != 0 || index >= m_slots.size() || m_slots[index].generation != value >> kIndexBits) {
        return nullptr;
    }
    return m_slots[index].item;
}

STreeItem* CTreeItems::Insert(STreeItem* parent, STreeItem* after) {
    // All 4194304 places have been handed out and too few are resting.
    if (m_slots.size() > kIndexMask && m_free.size() <= kRestingPlaces) {
        return nullptr;
    }
    auto* item = new STreeItem;
    item->handle = MakeHandle(item);
    item->parent = parent;
    item->depth = parent->depth + 1;
    item->previous = after;
    item->next = after ? after->next : parent->firstChild;
    (item->previous ? item->previous->next : parent->firstChild) = item;
    (item->next ? item->next->previous : parent->lastChild) = item;
    ++m_count;
    // Filling a tree from top to bottom keeps the table of rows.
    if (m_rowsValid && IsShown(item)) {
        // The item joins the table only as its new last row. With rows A and B, an item after B
        // gets row 2, while one after A makes the table stale.
        STreeItem* above = GetPreviousShown(item);
        if (above == (m_rows.empty() ? nullptr : m_rows.back())) {
            item->row = static_cast<int>(m_rows.size());
            m_rows.push_back(item);
        } else {
            m_rowsValid = false;
        }
    }
    return item;
}

void CTreeItems::Unlink(STreeItem* item) {
    (item->previous ? item->previous->next : item->parent->firstChild) = item->next;
    (item->next ? item->next->previous : item->parent->lastChild) = item->previous;
}

std::vector<CTreeItems::SRemoved> CTreeItems::Remove(STreeItem* item) {
    std::vector<SRemoved> removed;
    if (item != &m_root) {
        Unlink(item);
    }
    // Downwards to the ends of the branches, which go first.
    STreeItem* at = item;
    // Goes without recursion, so depth costs no stack. For P with children A and B, and A1 under
    // A, the list becomes A1, A, B, P.
    while (at) {
        if (at->firstChild) {
            at = at->firstChild;
            continue;
        }
        if (at == &m_root) {
            break;
        }
        STreeItem* up = at == item ? nullptr : at->parent;
        if (up) {
            up->firstChild = at->next;
        }
        removed.push_back({at->handle, at->data});
        FreeHandle(at->handle);
        delete at;
        --m_count;
        at = up;
    }
    if (item == &m_root) {
        m_root.lastChild = nullptr;
        m_rows.clear();
        m_rowsValid = true;
    } else {
        m_rowsValid = false;
    }
    return removed;
}

void CTreeItems::Reorder(STreeItem* parent, const std::vector<STreeItem*>& order) {
    STreeItem* previous = nullptr;
    for (STreeItem* item : order) {
        item->previous = previous;
        (previous ? previous->next : parent->firstChild) = item;
        previous = item;
    }
    if (previous) {
        previous->next = nullptr;
        parent->lastChild = previous;
    }
    m_rowsValid = false;
}

void CTreeItems::SetExpanded(STreeItem* item, bool expanded) {
    if (IsExpanded(item) != expanded) {
        item->state ^= TVIS_EXPANDED;
        if (item->firstChild) {
            m_rowsValid = false;
        }
    }
}

// An item counts as under itself.
bool CTreeItems::IsUnder(const STreeItem* item, const STreeItem* ancestor) {
    while (item && item != ancestor) {
        item = item->parent;
    }
    return item != nullptr;
}

bool CTreeItems::IsShown(const STreeItem* item) const {
    for (item = item->parent; item; item = item->parent) {
        if (!IsExpanded(item)) {
            return false;
        }
    }
    return true;
}

STreeItem* CTreeItems::GetNextShown(STreeItem* item) const {
    if (item->firstChild && IsExpanded(item)) {
        return item->firstChild;
    }
    // Climbs until something has a next sibling; the root has neither sibling nor parent, so the
    // last row gives null.
    while (item && !item->next) {
        item = item->parent;
    }
    return item ? item->next : nullptr;
}

STreeItem* CTreeItems::GetPreviousShown(STreeItem* item) const {
    if (!item->previous) {
        return item->parent == &m_root ? nullptr : item->parent;
    }
    item = item->previous;
    while (item->lastChild && IsExpanded(item)) {
        item = item->lastChild;
    }
    return item;
}

const std::vector<STreeItem*>& CTreeItems::GetRows() {
    if (!m_rowsValid) {
        m_rows.clear();
        for (STreeItem* item = m_root.firstChild; item; item = GetNextShown(item)) {
            item->row = static_cast<int>(m_rows.size());
            m_rows.push_back(item);
        }
        m_rowsValid = true;
    }
    return m_rows;
}

int CTreeItems::GetRow(STreeItem* item) {
    const auto& rows = GetRows();
    // The number may be left from an earlier table, when the item was still shown, so the entry
    // must point back to the item.
    const bool inRows =
        item->row >= 0 && item->row < static_cast<int>(rows.size()) && rows[item->row] == item;
    return inRows ? item->row : -1;
}
