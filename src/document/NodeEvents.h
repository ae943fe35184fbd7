// Tells which nodes were added to a document, removed or moved.
#pragma once

#include <set>

#include "core/EventHub.h"

class CDocumentHolder;
class CNamedNode;

using CNodeSet = std::set<CNamedNode*>;

class CNodesEvent : public CEvent {
public:
    CNodesEvent(const CEventType& type, CDocumentHolder* holder, const CNodeSet* nodes)
        : CEvent(type, nullptr, reinterpret_cast<intptr_t>(holder)), m_nodes(nodes) {}
    const CNodeSet* const m_nodes;  // valid during the call only
    const bool m_select = false;    // whether the new nodes should be selected
};
