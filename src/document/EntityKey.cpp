/*
 * Compares keys and turns them into the nodes, points and looks behind them. Less and Equals both
 * go through CompareEntityKeys, which sorts by class and hands two keys of one class to its
 * Compare. The inexact comparison asks only which thing is meant, the exact one also where it was
 * picked. Keys hold plain node pointers and own nothing, so whoever stores them has to watch the
 * nodes from GetNodes.
 */
#include "document/EntityKey.h"

#include <atomic>

#include "document/DefinitionNode.h"
#include "document/ViewNode.h"

namespace {

constexpr int kPointPrecision = 2000;

// std::less also orders pointers into unrelated objects, which the built-in comparison does not
// promise. The order follows addresses and can differ between runs.
int ComparePointers(const void* a, const void* b) { return std::less<>()(a, b) ? -1 : a == b ? 0 : 1; }

int CompareNumbers(int a, int b) { return a < b ? -1 : a > b; }

int ComparePoints(const CVector3& a, const CVector3& b) {
    return a.IsLess(b, kPointPrecision) ? -1 : b.IsLess(a, kPointPrecision) ? 1 : 0;
}

// The first answer that tells the two apart.
int GetFirst(std::initializer_list<int> answers) {
    for (const int answer : answers)
        if (answer)
            return answer;
    return 0;
}

}  // namespace

// A class gets its number when GetClassTypeId is first called for it, so the order of the classes
// is not fixed and the numbers must not be saved.
int CEntityKey::NextKeyTypeId() {
    static std::atomic<int> next{1};
    return next++;
}

bool CEntityKey::Less(const CEntityKey& other) const { return CompareEntityKeys(this, &other, false) < 0; }

// Exact, unlike Less: two picks of one item at different points are not equal, although neither is
// less.
bool CEntityKey::Equals(const CEntityKey& other) const { return CompareEntityKeys(this, &other, true) == 0; }

int CompareEntityKeys(const CEntityKey* a, const CEntityKey* b, bool exact) {
    if (!a || !b)
        return CompareNumbers(a != nullptr, b != nullptr);
    const int types = CompareNumbers(a->GetTypeId(), b->GetTypeId());
    return types ? types : a->CompareSameType(*b, exact);
}

// The whole item gets the first look, even when a member was picked. Without looks an invalid one
// is passed on, which takes the override off.
bool CNodePickKey::Apply(const void* set, const std::vector<CStoreItem>& looks) const {
    return m_node && m_node->SetDisplayOverride(set, looks.empty() ? CStoreItem() : looks[0]);
}

// The placed item comes before the member; CEntityKeySet relies on this when it checks the first
// node that is left.
std::vector<CNamedNode*> CNodePickKey::GetNodes() const {
    std::vector<CNamedNode*> nodes;
    if (m_node)
        nodes.push_back(m_node);
    if (m_element)
        nodes.push_back(m_element);
    return nodes;
}

int CNodePickKey::Compare(const CNodePickKey& other, bool exact) const {
    // Without exact the node alone decides, so picks of two members of one item count as one key
    // in a set.
    const int nodes = ComparePointers(m_node, other.m_node);
    if (nodes || !exact)
        return nodes;
    return GetFirst({ComparePointers(m_element, other.m_element), CompareNumbers(m_level, other.m_level),
                     ComparePoints(m_point, other.m_point), CompareNumbers(m_index, other.m_index)});
}

bool CNodePickKey::GetNodeObject(int* id) const {
    if (m_node)
        *id = m_node->GetItem().GetObject();
    return m_node != nullptr;
}

bool CNodePickKey::GetElementPoint(CVector3* point) const {
    if (!m_node || !m_element)
        return false;
    *point = m_node->GetElementPoint(m_element, m_index);
    return true;
}

bool CNodePickKey::GetPickPoint(CVector3* point) const {
    if (!m_node || !m_element)
        return false;
    *point = m_point;
    return true;
}

bool CNodePickKey::Reset() {
    const bool wasSet = m_level || m_node || m_element;
    m_level = Nothing;
    m_node = nullptr;
    m_element = nullptr;
    return wasSet;
}

bool CElementPickKey::Apply(const void* set, const std::vector<CStoreItem>& looks) const {
    return m_node && m_node->SetMemberOverride(m_element, set, looks.empty() ? CStoreItem() : looks[0]);
}

std::vector<CNamedNode*> CElementPickKey::GetNodes() const {
    return CNodePickKey(m_node, m_element, m_point, m_index).GetNodes();
}

int CElementPickKey::Compare(const CElementPickKey& other, bool exact) const {
    // The node counts even without exact: one member shown by two placed items makes two keys.
    const int things = GetFirst({ComparePointers(m_element, other.m_element), ComparePointers(m_node, other.m_node)});
    if (things || !exact)
        return things;
    return GetFirst({ComparePoints(m_point, other.m_point), CompareNumbers(m_index, other.m_index)});
}

bool CElementPickKey::GetElementObject(int* id) const {
    if (m_element)
        *id = m_element->GetItem().GetObject();
    return m_element != nullptr;
}

bool CElementPickKey::GetElementPoint(CVector3* point) const {
    return CNodePickKey(m_node, m_element, m_point, m_index).GetElementPoint(point);
}

bool CElementPickKey::GetPickPoint(CVector3* point) const {
    return CNodePickKey(m_node, m_element, m_point, m_index).GetPickPoint(point);
}

bool CElementPickKey::Reset() {
    const bool wasSet = m_node || m_element;
    m_node = nullptr;
    m_element = nullptr;
    return wasSet;
}

std::vector<CNamedNode*> CObjectKey::GetNodes() const {
    return m_view ? std::vector<CNamedNode*>{m_view} : std::vector<CNamedNode*>();
}

int CObjectKey::Compare(const CObjectKey& other, bool) const { return ComparePointers(m_view, other.m_view); }
