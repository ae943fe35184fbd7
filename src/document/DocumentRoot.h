// The tree of an open document as panes, selections and edits see it: definitions, configurations with their placed
// items, pages with their views. Load brings it in step with the scene; nodes of what is still there survive.
#pragma once

#include <memory>
#include <set>

#include "core/EventHub.h"
#include "document/DocumentHolder.h"
#include "document/NamedNode.h"

class CDefinitionBranch;
class CInstanceNode;
class CModeOneBranch;
class CModeTwoBranch;

class CDocumentRoot : public CHolderComponent, public CNamedNode {
public:
    explicit CDocumentRoot(CDocumentHolder* holder);
    ~CDocumentRoot() override;

    // The one of a document, made and loaded when it is first asked for.
    static CDocumentRoot* Get(CDocumentHolder* holder);

    // For whoever has changed the scene: loads the tree, unless nobody has asked for it yet.
    static void LoadAgain(CDocumentHolder* holder);

    CDocumentHolder* GetHolder() const { return m_holder; }
    void Load() override;
    void RegisterTags(bool remove) override;

    // Each exists from the beginning, and is empty before the first load.
    CDefinitionBranch* GetDefinitionBranch() const { return m_definitions.get(); }
    CModeOneBranch* GetModeOneBranch() const { return m_modeOne.get(); }
    CModeTwoBranch* GetModeTwoBranch() const { return m_modeTwo.get(); }
    // What is deleted waits here for an undo. Never seen, never saved.
    CNamedNode* GetReferenceNode();
    const CStoreItem& GetContentItem() const { return m_contentItem; }
    const CStoreItem& GetMainItem() const { return GetItem(); }

    bool IsKindOne() const { return GetKind() == DOC_KIND_PAGES; }
    bool IsKindTwo() const { return GetKind() == DOC_KIND_MODEL; }
    bool IsKindThree() const { return GetKind() == DOC_KIND_MODEL_VIEW; }
    int GetMode() const;  // 1: configurations, 2: pages, 0: not known yet
    // The shown configuration or page; this node when there is none.
    CNamedNode* GetActiveItemForMode();

    void CollectInstances(std::set<CInstanceNode*>* out) const;
    // The placed item of an object, anywhere in the document; null when there is none.
    CInstanceNode* FindItemByKey(int id) const;

    const CBox3& GetCachedExtent(bool recompute = false);
    void InvalidateExtent() { m_isExtentValid = false; }

    void MarkModified() { m_isModified = true; }
    void SyncIfModified(bool force = false);
    void NotifyChanged();

    // A rectangle that one component leaves for another.
    void SetPendingRect(float left, float bottom, float right, float top);
    bool TakePendingRect(float* left, float* bottom, float* right, float* top, bool consume = true);

    // Whether placed items stay while the tags are withdrawn. Without that, they are deleted then.
    bool KeepsInstances() const { return m_keepsInstances; }
    void SetKeepsInstances(bool keeps) { m_keepsInstances = keeps; }

    // The id of the configuration or page that is shown.
    int GetCurrentItemId() const { return m_holder->GetFileRecord()->m_currentItem; }

private:
    static void OnEvent(const CEvent& event, EEventMode mode, void* listener);
    int GetKind() const { return m_holder->GetFileRecord()->GetKind(); }

    CDocumentHolder* const m_holder;
    std::unique_ptr<CDefinitionBranch> m_definitions;
    std::unique_ptr<CNamedNode> m_reference;
    std::unique_ptr<CModeOneBranch> m_modeOne;
    std::unique_ptr<CModeTwoBranch> m_modeTwo;
    CStoreItem m_contentItem;
    CBox3 m_extent;
    bool m_isExtentValid = false, m_isModified = false, m_keepsInstances = true, m_hasPendingRect = false;
    float m_pendingRect[4] = {};
    std::unique_ptr<CEventSubscription> m_subscription;  // none on a thread without services
};
