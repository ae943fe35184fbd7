// The items behind a tree view: who stands under whom, and which row shows which item.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "platform/controls/TreeView.h"

struct STreeItem {
    HTREEITEM handle = nullptr;
    STreeItem* parent =
        nullptr;  // never null for an item of the tree: the hidden root stands above the first level
    STreeItem* previous = nullptr;
    STreeItem* next = nullptr;
    STreeItem* firstChild = nullptr;
    STreeItem* lastChild = nullptr;
    int depth = -1;  // 0: first level

    std::wstring text;
    int image = -1, selectedImage = -1;  // -1: none
    int children = 0;                    // what the program says; items under it count in any case
    UINT state = 0;
    LPARAM data = 0;

    int textWidth = -1;  // measured when the row is first shown
    int row = -1;        // valid while the table of rows is
};

class CTreeItems {
public:
    CTreeItems();
    ~CTreeItems();
    CTreeItems(const CTreeItems&) = delete;
    CTreeItems& operator=(const CTreeItems&) = delete;

    STreeItem* GetRoot() { return &m_root; }
    // Null for a handle that is no item, or no longer one.
    STreeItem* Find(HTREEITEM handle) const;
    int GetCount() const { return m_count; }

    // after: null for the first place.
    STreeItem* Insert(STreeItem* parent, STreeItem* after);
    // What an item was, when it is gone.
    struct SRemoved {
        HTREEITEM handle;
        LPARAM data;
    };
    // The item with everything under it; the root: everything.
    std::vector<SRemoved> Remove(STreeItem* item);
    // Puts the children in the order of the list, which holds each of them once.
    void Reorder(STreeItem* parent, const std::vector<STreeItem*>& order);
    void SetExpanded(STreeItem* item, bool expanded);

    static bool IsExpanded(const STreeItem* item) { return (item->state & TVIS_EXPANDED) != 0; }
    static bool IsUnder(const STreeItem* item, const STreeItem* ancestor);
    // True when all items above it are expanded.
    bool IsShown(const STreeItem* item) const;
    // The item in the row below or above, among those that are shown; null at the ends.
    STreeItem* GetNextShown(STreeItem* item) const;
    STreeItem* GetPreviousShown(STreeItem* item) const;

    // All rows, from the top.
    const std::vector<STreeItem*>& GetRows();
    // -1 when the item is not shown.
    int GetRow(STreeItem* item);

private:
    struct SSlot {
        STreeItem* item = nullptr;
        uint32_t generation = 1;
    };

    HTREEITEM MakeHandle(STreeItem* item);
    void FreeHandle(HTREEITEM handle);
    void Unlink(STreeItem* item);

    STreeItem m_root;
    int m_count = 0;
    std::vector<SSlot> m_slots;
    std::deque<uint32_t> m_free;
    std::vector<STreeItem*> m_rows;
    bool m_rowsValid = true;
};
