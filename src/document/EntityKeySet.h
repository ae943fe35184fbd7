// Keys in their order, one of them the current one: what is selected, or what is highlighted. While the set has looks,
// everything in it is shown in them. A thing that leaves the document leaves the set first.
#pragma once

#include <set>

#include "document/EntityKey.h"

class CEntityKeySet {
public:
    CEntityKeySet() = default;
    virtual ~CEntityKeySet();
    CEntityKeySet(const CEntityKeySet&) = delete;
    CEntityKeySet& operator=(const CEntityKeySet&) = delete;

    // The key becomes the current one. A key of the same thing that is there already stays.
    void Insert(const CEntityKey& key);
    bool Contains(const CEntityKey* key) const { return Find(key) != nullptr; }
    const CEntityKey* Find(const CEntityKey* key) const;  // the set's own; null when there is none
    const CEntityKey* GetCurrent() const { return m_current; }
    void SetCurrent(const CEntityKey* key);
    int GetCount() const { return static_cast<int>(m_entries.size()); }
    std::vector<const CEntityKey*> GetKeys() const;
    // False when nothing looks different now.
    bool Clear();

    void Assign(const CEntityKeySet& other);
    void AddAll(const CEntityKeySet& other);
    void RemoveAll(const CEntityKeySet& other);
    // Adds to out what other lacks, or has as well.
    void Difference(const CEntityKeySet& other, CEntityKeySet* out) const { Select(other, false, out); }
    void Intersection(const CEntityKeySet& other, CEntityKeySet* out) const { Select(other, true, out); }
    bool HasSameKeys(const CEntityKeySet& other) const;
    bool HasDifferentKeys(const CEntityKeySet& other) const { return !HasSameKeys(other); }
    // Also the same current key.
    bool Equals(const CEntityKeySet& other, bool exact) const;

    // For nodes, members and the lines of a member. False when nothing looks different now.
    bool SetTargets(std::vector<CStoreItem> looks);
    bool HasTargets() const { return !m_looks.empty(); }

    // The placed items among the keys.
    std::set<CInstanceNode*> GetNodes() const;
    CInstanceNode* GetCurrentNode() const;
    // Upwards: or an item that it lies in.
    bool ContainsNode(CInstanceNode* node, bool upwards) const;

private:
    struct CEntry : CNodeObserver {
        CEntry(CEntityKeySet* set, std::unique_ptr<CEntityKey> key);
        ~CEntry() override;
        void NodeLeaves(CNamedNode* node) override;
        CEntityKeySet* const set;
        const std::unique_ptr<CEntityKey> key;
        std::vector<CNamedNode*> nodes;  // that are still there
    };
    struct CLess {
        using is_transparent = void;
        static const CEntityKey& Get(const std::unique_ptr<CEntry>& entry) { return *entry->key; }
        static const CEntityKey& Get(const CEntityKey& key) { return key; }
        template <class A, class B>
        bool operator()(const A& a, const B& b) const {
            return Get(a).Less(Get(b));
        }
    };
    using Entries = std::set<std::unique_ptr<CEntry>, CLess>;

    Entries::iterator Add(const CEntityKey& key);
    bool ApplyAll(const std::vector<CStoreItem>& looks) const;
    void Select(const CEntityKeySet& other, bool shared, CEntityKeySet* out) const;

    Entries m_entries;
    const CEntityKey* m_current = nullptr;  // one of the entries'
    std::vector<CStoreItem> m_looks;
};
