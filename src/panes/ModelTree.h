// The parts of the active document as a tree. What is picked in the picture is selected here, and the other way round.
#pragma once

#include <unordered_map>

#include "core/EventHub.h"
#include "libs/store/StoreItem.h"
#include "platform/controls/TreeView.h"

class CDocumentHolder;

class CModelTree {
public:
    CModelTree();
    CModelTree(const CModelTree&) = delete;
    CModelTree& operator=(const CModelTree&) = delete;

    void Create(HWND pane);
    HWND GetTreeWindow() const { return m_tree; }
    LRESULT OnNotify(const NMHDR* header);

private:
    static void OnEvent(const CEvent& event, EEventMode mode, void* listener);

    void Refill();
    void Clear();
    // Rows are made when their branch opens: a document may hold tens of thousands.
    void AddRows(HTREEITEM parent, const CStoreItem& owner);
    HTREEITEM FindRow(int item);  // opens what lies above it
    int GetItem(HTREEITEM row) const;
    void ShowSelection();
    void Select(int item);
    void ShowMenu();
    void UpdateRow(int item);

    HWND m_tree = nullptr;
    CDocumentHolder* m_holder = nullptr;
    std::unordered_map<int, HTREEITEM> m_rows;
    std::vector<HTREEITEM> m_marked;
    bool m_isChanging = false;  // by this program, not by the person
    CEventSubscription m_subscription;
};
