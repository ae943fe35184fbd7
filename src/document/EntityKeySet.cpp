/*
 * Keeps sorted copies of keys and shows the looks of the set on what they name. An entry observes
 * the nodes of its key and removes itself when one of them leaves. Looks are applied under the
 * address of the set, so they must be taken off before the set or the entry goes. m_current points
 * into an entry and has to be reset before that entry is erased.
 */
#include "document/EntityKeySet.h"

// The parameter has been moved from by the time nodes is filled, so this->key is read. That needs
// key to be declared before nodes.
CEntityKeySet::CEntry::CEntry(CEntityKeySet* set, std::unique_ptr<CEntityKey> key)
    : set(set), key(std::move(key)), nodes(this->key->GetNodes()) {
    for (CNamedNode* node : nodes)
        node->AddObserver(this);
}

CEntityKeySet::CEntry::~CEntry() {
    for (CNamedNode* node : nodes)
        node->RemoveObserver(this);
}

void CEntityKeySet::CEntry::NodeLeaves(CNamedNode* node) {
    // Dropped first, so that the destructor doesn't call RemoveObserver on the node that is
    // leaving.
    std::erase(nodes, node);
    // A placed item takes its looks off by itself; when only a member goes, the item is still there.
    if (!nodes.empty() && nodes[0]->GetKindTag() == TAG_KIND_SCM)
        key->Apply(set, {});
    if (set->m_current == key.get())
        set->m_current = nullptr;
    set->m_entries.erase(set->m_entries.find(*key));  // and this with it
}

CEntityKeySet::~CEntityKeySet() { SetTargets({}); }

CEntityKeySet::Entries::iterator CEntityKeySet::Add(const CEntityKey& key) {
    const auto found = m_entries.find(key);
    return found != m_entries.end() ? found : m_entries.insert(std::make_unique<CEntry>(this, key.Clone())).first;
}

void CEntityKeySet::Insert(const CEntityKey& key) {
    const CEntityKey* const own = (*Add(key))->key.get();
    if (HasTargets())
        own->Apply(this, m_looks);
    m_current = own;
}

const CEntityKey* CEntityKeySet::Find(const CEntityKey* key) const {
    const auto found = key ? m_entries.find(*key) : m_entries.end();
    return found == m_entries.end() ? nullptr : (*found)->key.get();
}

void CEntityKeySet::SetCurrent(const CEntityKey* key) {
    if (key == m_current)
        return;
    // Null, or a key that is not in the set, leaves the set without a current key.
    const CEntityKey* const own = Find(key);
    if (own && !own->Equals(*key)) {  // the same thing, picked elsewhere
        // Insert keeps an entry that is already there, so the old one has to go first. An item
        // held as picked at P, with a key picked at Q, ends up held as picked at Q.
        const std::unique_ptr<CEntityKey> picked = key->Clone();
        own->Apply(this, {});
        m_current = nullptr;
        m_entries.erase(m_entries.find(*picked));
        Insert(*picked);
        return;
    }
    m_current = own;
}

std::vector<const CEntityKey*> CEntityKeySet::GetKeys() const {
    std::vector<const CEntityKey*> keys;
    for (const auto& entry : m_entries)
        keys.push_back(entry->key.get());
    return keys;
}

bool CEntityKeySet::Clear() {
    const bool changed = ApplyAll({});
    m_current = nullptr;
    m_entries.clear();
    return changed;
}

void CEntityKeySet::Assign(const CEntityKeySet& other) {
    if (&other == this)
        return;
    Clear();
    AddAll(other);
}

void CEntityKeySet::AddAll(const CEntityKeySet& other) {
    for (const auto& entry : other.m_entries) {
        const auto own = Add(*entry->key);
        if (HasTargets())
            (*own)->key->Apply(this, m_looks);
    }
    // Keys that were here keep their own pick, except that the current one of other replaces it.
    // When other has none, this set has none afterwards.
    SetCurrent(other.m_current);
}

void CEntityKeySet::RemoveAll(const CEntityKeySet& other) {
    // The loop below would erase from the very set it walks and lose its iterator.
    if (&other == this) {
        Clear();
        return;
    }
    for (const auto& entry : other.m_entries) {
        const auto found = m_entries.find(*entry->key);
        if (found == m_entries.end())
            continue;
        (*found)->key->Apply(this, {});
        if (m_current == (*found)->key.get())
            m_current = nullptr;
        m_entries.erase(found);
    }
}

// With A and B here and B and C in other, shared adds B, otherwise A is added. Add applies no
// looks, so they are applied once at the end.
void CEntityKeySet::Select(const CEntityKeySet& other, bool shared, CEntityKeySet* out) const {
    for (const auto& entry : m_entries)
        if (other.Contains(entry->key.get()) == shared)
            out->Add(*entry->key);
    if (out->Contains(m_current))
        out->SetCurrent(m_current);
    out->ApplyAll(out->m_looks);
}

bool CEntityKeySet::HasSameKeys(const CEntityKeySet& other) const {
    // Both sets are sorted in the same way, so comparing them pair by pair is enough. Different
    // lengths give false.
    return std::equal(m_entries.begin(), m_entries.end(), other.m_entries.begin(), other.m_entries.end(),
                      [](const auto& a, const auto& b) { return CompareEntityKeys(a->key.get(), b->key.get(), false) == 0; });
}

bool CEntityKeySet::Equals(const CEntityKeySet& other, bool exact) const {
    return HasSameKeys(other) && CompareEntityKeys(m_current, other.m_current, exact) == 0;
}

bool CEntityKeySet::ApplyAll(const std::vector<CStoreItem>& looks) const {
    bool changed = false;
    for (const auto& entry : m_entries)
        changed |= entry->key->Apply(this, looks);
    return changed;
}

bool CEntityKeySet::SetTargets(std::vector<CStoreItem> looks) {
    m_looks = std::move(looks);
    return ApplyAll(m_looks);
}

std::set<CInstanceNode*> CEntityKeySet::GetNodes() const {
    std::set<CInstanceNode*> nodes;
    // Keys of members are left out, although they hold a placed item too. The type check is what
    // makes the cast valid.
    for (const auto& entry : m_entries)
        if (entry->key->GetTypeId() == CNodePickKey::GetClassTypeId())
            nodes.insert(static_cast<const CNodePickKey&>(*entry->key).GetNode());
    nodes.erase(nullptr);
    return nodes;
}

CInstanceNode* CEntityKeySet::GetCurrentNode() const {
    const bool isNode = m_current && m_current->GetTypeId() == CNodePickKey::GetClassTypeId();
    return isNode ? static_cast<const CNodePickKey*>(m_current)->GetNode() : nullptr;
}

bool CEntityKeySet::ContainsNode(CInstanceNode* node, bool upwards) const {
    for (; node; node = upwards ? node->GetParentInstance() : nullptr) {
        // A key with just the node finds an entry with any member or point, because the order of
        // the set ignores those.
        const CNodePickKey key(node);
        if (Contains(&key))
            return true;
    }
    return false;
}
