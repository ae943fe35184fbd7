// One open document: its state, its items in the scene, and what other rooms keep for it.
#pragma once

#include <map>
#include <memory>

#include "core/FileRecord.h"
#include "libs/store/StoreItem.h"

class CModelViewHost;

// What a higher room keeps for a document, under a code of its own. Goes with the document, the newest first.
class CHolderComponent {
public:
    virtual ~CHolderComponent() = default;
};
constexpr int COMPONENT_MARKERS = 0x65;
constexpr int COMPONENT_VIEW_OBJECT = 0x1001;
constexpr int COMPONENT_FILE_COMMANDS = 0x1002;
constexpr int COMPONENT_ANIMATIONS = 0x1010;
constexpr int COMPONENT_DOCUMENT_ROOT = 0x1101;
constexpr int COMPONENT_UNDO_MANAGER = 0x1102;

class CDocumentHolder {
public:
    CDocumentHolder();
    ~CDocumentHolder();
    CDocumentHolder(const CDocumentHolder&) = delete;
    CDocumentHolder& operator=(const CDocumentHolder&) = delete;

    CFileRecord* GetFileRecord() { return &m_record; }
    // The object of the scene that holds the document.
    const CStoreItem& GetMainItem() const { return m_main; }
    // Placed items, from the top; those of the shown configuration, if there are several. The
    // none item while there is no list.
    CStoreItem GetItemList() const;

    CHolderComponent* FindHolderComponent(int code) const;  // null when there is none
    void AddHolderComponent(int code, std::unique_ptr<CHolderComponent> component);

    CModelViewHost* GetViewState() const { return m_view; }
    void SetViewState(CModelViewHost* view) { m_view = view; }

    void MarkModified() { m_record.m_isModified = true; }

private:
    CFileRecord m_record;
    CStoreItem m_main;
    CModelViewHost* m_view = nullptr;
    std::map<int, std::unique_ptr<CHolderComponent>> m_components;
    std::vector<int> m_order;
};
