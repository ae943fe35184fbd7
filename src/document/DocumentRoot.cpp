/*
 * Ties together the node tree of one document: the definitions, the two mode branches and a
 * reference node made on demand. Get makes the root once per holder and loads it; Load points the
 * branches at the items of the scene and registers their tags. Changes mark the cached extent as
 * outdated and the document as modified, and SyncIfModified then refreshes the view once. Events
 * reach the root through a subscription on the hub of the thread that made it.
 */
#include "document/DocumentRoot.h"

#include "core/ModelViewHost.h"
#include "core/ViewerModule.h"
#include "document/ConfigurationNode.h"
#include "document/DefinitionBranch.h"
#include "document/ModeOneBranch.h"
#include "document/ModeTwoBranch.h"
#include "document/ShownItem.h"

// The branches start with the id -1 and stay without items until Load points them. Without a hub
// for this thread the root works too, but hears no events.
CDocumentRoot::CDocumentRoot(CDocumentHolder* holder)
    : CNamedNode(this, holder->GetMainItem().GetObject(), nullptr),
      m_holder(holder),
      m_definitions(std::make_unique<CDefinitionBranch>(this, -1)),
      m_modeOne(std::make_unique<CModeOneBranch>(this, -1)),
      m_modeTwo(std::make_unique<CModeTwoBranch>(this, -1)) {
    if (CEventHub* const hub = GetEventHub(GetCurrentThreadId())) {
        m_subscription = std::make_unique<CEventSubscription>(hub, this, OnEvent, false);
        for (const CEventType* type :
             {&EVT_UNREGISTER_NODE_TAGS, &EVT_REGISTER_NODE_TAGS, &EVT_PAGE_CHANGED, &EVT_CONFIGURATION_CHANGED})
            hub->Subscribe(*type, m_subscription.get());
    }
}

CDocumentRoot::~CDocumentRoot() {
    // Placed items count what they show, so they go before the definitions.
    m_modeOne = nullptr;
    m_modeTwo = nullptr;
}

CDocumentRoot* CDocumentRoot::Get(CDocumentHolder* holder) {
    if (auto* const known = holder->FindHolderComponent(COMPONENT_DOCUMENT_ROOT))
        return static_cast<CDocumentRoot*>(known);
    // The root is added to the holder before it is loaded, so a Get during the load finds this one
    // instead of making a second.
    auto made = std::make_unique<CDocumentRoot>(holder);
    CDocumentRoot* const root = made.get();
    holder->AddHolderComponent(COMPONENT_DOCUMENT_ROOT, std::move(made));
    root->Load();
    return root;
}

// A document whose root was never asked for is left alone; the first Get will load it.
void CDocumentRoot::LoadAgain(CDocumentHolder* holder) {
    if (auto* const known = holder->FindHolderComponent(COMPONENT_DOCUMENT_ROOT))
        static_cast<CDocumentRoot*>(known)->Load();
}

void CDocumentRoot::OnEvent(const CEvent& event, EEventMode mode, void* listener) {
    auto* const self = static_cast<CDocumentRoot*>(listener);
    // Events of all documents arrive here; the argument carries the holder they belong to.
    if (mode != EVENT_DISPATCH || event.m_arg != reinterpret_cast<intptr_t>(self->m_holder))
        return;
    const int id = event.GetType().id;
    // Both tag events share one call: the unregistering one passes true for remove, the other
    // false.
    if (id == EVT_UNREGISTER_NODE_TAGS.id || id == EVT_REGISTER_NODE_TAGS.id)
        self->RegisterTags(id == EVT_UNREGISTER_NODE_TAGS.id);
    else
        self->InvalidateExtent();
}

void CDocumentRoot::Load() {
    m_contentItem = FindChild(GetItem(), CHILD_CONTENT);
    // A shown item that still exists is kept through another load; only a missing one is chosen
    // anew.
    if (!CStoreItem(GetCurrentItemId()).IsValid())
        m_holder->GetFileRecord()->m_currentItem = FindShownItem(*m_holder).GetObject();
    // Definitions are loaded before the mode branches, whose placed items refer to them.
    m_definitions->PointTo(FindChild(GetItem(), CHILD_DEFINITIONS));
    m_definitions->Load();
    m_modeOne->PointTo(GetItem());
    m_modeOne->Load();
    m_modeTwo->PointTo(GetItem());
    m_modeTwo->Load();
    InvalidateExtent();
    // Comes last, when all branches point at their present items.
    RegisterTags(false);
}

void CDocumentRoot::RegisterTags(bool remove) {
    RegisterTag(remove);
    m_definitions->RegisterTags(remove);
    m_modeOne->RegisterTags(remove);
    m_modeTwo->RegisterTags(remove);
}

// Gives a place below the definitions for things that are kept out of sight, such as deleted
// nodes. The node is used again while its item is valid; otherwise a new one replaces it and the
// old pointer dies, so don't keep the result.
CNamedNode* CDocumentRoot::GetReferenceNode() {
    if (m_reference && m_reference->GetItem().IsValid())
        return m_reference.get();
    // A document without definitions gets the item for them here, excluded at once, and the branch
    // is pointed at it.
    if (!m_definitions->GetItem().IsValid()) {
        const CStoreItem definitions = GetItem().GetChild(CHILD_DEFINITIONS);
        definitions.Exclude();
        m_definitions->PointTo(definitions);
    }
    const CStoreItem place = m_definitions->GetChildHandle(CHILD_DEFINITION_REFERENCE);
    place.SetTransient(true);
    m_reference = std::make_unique<CNamedNode>(this, place.GetChild(CTextString()).GetObject(), this);
    return m_reference.get();
}

// Kind one is asked first, so it gives 2 whatever the others say. Kinds two and three share 1, and
// none of them gives 0.
int CDocumentRoot::GetMode() const {
    return IsKindOne() ? 2 : IsKindTwo() || IsKindThree() ? 1 : 0;
}

// Never null. In mode 1 an active configuration without an item of its own is replaced by its
// branch; in mode 0, or with nothing active, the root itself is returned.
CNamedNode* CDocumentRoot::GetActiveItemForMode() {
    CNamedNode* active = nullptr;
    if (GetMode() == 1) {
        active = m_modeOne->GetActiveModeOneItem();
        if (active && !active->GetItem().IsValid())
            active = m_modeOne.get();
    } else if (GetMode() == 2) {
        active = m_modeTwo->GetActiveModeTwoItem();
    }
    return active ? active : this;
}

void CDocumentRoot::CollectInstances(std::set<CInstanceNode*>* out) const {
    m_modeOne->CollectInstances(out);
    m_modeTwo->CollectInstances(out);
}

CInstanceNode* CDocumentRoot::FindItemByKey(int id) const {
    CInstanceNode* const found = m_modeOne->FindItemByKey(id);
    return found ? found : m_modeTwo->FindItemByKey(id);
}

// The reference is to the cached member, so a later recomputation changes what the caller sees
// through it.
const CBox3& CDocumentRoot::GetCachedExtent(bool recompute) {
    if (!m_isExtentValid || recompute)
        m_extent = GetExtent();
    m_isExtentValid = true;
    return m_extent;
}

// The flag is cleared also when there is no view, so a view that is set later isn't refreshed for
// earlier changes unless force is given.
void CDocumentRoot::SyncIfModified(bool force) {
    if ((m_isModified || force) && m_holder->GetViewState())
        m_holder->GetViewState()->RefreshViewState();
    m_isModified = false;
}

// Nothing is sent while the document has no view. The holder goes along as the argument, by which
// listeners can tell documents apart.
void CDocumentRoot::NotifyChanged() {
    if (m_holder->GetViewState())
        CEventSender().SendEvent(CEvent(EVT_CONTENT_CHANGED, nullptr, reinterpret_cast<intptr_t>(m_holder)));
}

// One rectangle waits at a time; a second call replaces the first.
void CDocumentRoot::SetPendingRect(float left, float bottom, float right, float top) {
    const float rect[] = {left, bottom, right, top};
    std::copy(std::begin(rect), std::end(rect), m_pendingRect);
    m_hasPendingRect = true;
}

// Without a waiting rectangle the outputs stay untouched. With consume false it stays for the next
// call, with true that call returns false.
bool CDocumentRoot::TakePendingRect(float* left, float* bottom, float* right, float* top, bool consume) {
    if (!m_hasPendingRect)
        return false;
    float* const out[] = {left, bottom, right, top};
    for (int i = 0; i < 4; ++i)
        *out[i] = m_pendingRect[i];
    m_hasPendingRect = !consume;
    return true;
}
