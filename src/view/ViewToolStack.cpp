/*
 * Decides which tool gets the input of a view: the top of the stack, or the base tool when the
 * stack is empty. A change deactivates the old tool before it activates the next. PushToolIfAbsent
 * or SetBaseTool must have provided a base tool before the first push, because PushTool uses the
 * active tool without a check.
 */
#include "view/ViewToolStack.h"

#include <algorithm>

#include "view/DefaultViewTool.h"
#include "view/ViewObject.h"

CInteractionMode* CViewToolStack::GetActiveTool() const {
    return m_tools.empty() ? m_baseTool : m_tools.back().get();
}

CInteractionMode* CViewToolStack::FindTool(int typeId) const {
    const auto found = std::find_if(m_tools.begin(), m_tools.end(), [&](const auto& tool) { return tool->GetTypeId() == typeId; });
    return found == m_tools.end() ? nullptr : found->get();
}

// Outside of input the tool is destroyed when this returns. During input it is kept, as it may be
// the caller: Escape reaches PopTool while the tool's own OnKeyDown is still running.
void CViewToolStack::Retire(std::unique_ptr<CInteractionMode> tool) {
    if (m_inputDepth > 0)
        m_retired.push_back(std::move(tool));
}

void CViewToolStack::Announce() {
    CEventSender sender;
    sender.Send(EVT_ACTIVE_TOOL_CHANGED, reinterpret_cast<intptr_t>(m_view->GetDocumentHolder()));
}

bool CViewToolStack::PushTool(std::unique_ptr<CInteractionMode> tool) {
    if (!tool)
        return false;
    // The default tool is not stacked; asking for its type uncovers the base tool instead.
    if (m_defaultTool && tool->GetTypeId() == m_defaultTool->GetTypeId()) {
        PopAllTools(true);
        return true;
    }
    GetActiveTool()->Activate(false);
    if (!m_tools.empty()) {
        // A dismissable top or a new tool that is not stackable empties the stack. PopAllTools
        // activates the base tool, hence the second deactivation. Otherwise a stackable top is
        // replaced, while one that is not stackable waits below the new tool.
        if (m_tools.back()->IsDismissable() || !tool->IsStackable()) {
            PopAllTools(false);
            GetActiveTool()->Activate(false);
        } else if (m_tools.back()->IsStackable()) {
            Retire(std::move(m_tools.back()));
            m_tools.pop_back();
        }
    }
    m_tools.push_back(std::move(tool));
    m_tools.back()->Activate(true);
    Announce();
    return true;
}

void CViewToolStack::PopTool() {
    if (m_tools.empty())
        return;
    m_tools.back()->Activate(false);
    Retire(std::move(m_tools.back()));
    m_tools.pop_back();
    GetActiveTool()->Activate(true);
    Announce();
}

void CViewToolStack::PopAllTools(bool notify) {
    if (m_tools.empty())
        return;
    m_tools.back()->Activate(false);
    while (!m_tools.empty()) {
        Retire(std::move(m_tools.back()));
        m_tools.pop_back();
    }
    GetActiveTool()->Activate(true);
    if (notify)
        Announce();
}

bool CViewToolStack::PopToTool(int typeId) {
    if (!FindTool(typeId))
        return false;
    if (m_tools.back()->GetTypeId() == typeId)
        return true;
    m_tools.back()->Activate(false);
    // Cannot run past the bottom, since FindTool has found the type.
    while (m_tools.back()->GetTypeId() != typeId) {
        Retire(std::move(m_tools.back()));
        m_tools.pop_back();
    }
    m_tools.back()->Activate(true);
    Announce();
    return true;
}

void CViewToolStack::RemoveToolsOfType(int typeId) {
    if (m_tools.empty())
        return;
    if (m_tools.back()->GetTypeId() == typeId) {
        PopTool();
        return;
    }
    // Tools below the top are inactive, so nothing is activated or announced. Moving them out
    // leaves null entries, which are erased afterwards.
    for (auto& tool : m_tools)
        if (tool->GetTypeId() == typeId)
            Retire(std::move(tool));
    std::erase(m_tools, nullptr);
}

void CViewToolStack::SetBaseTool(std::unique_ptr<CInteractionMode> tool) {
    CInteractionMode* const next = tool ? tool.get() : m_defaultTool.get();
    if (next == m_baseTool)
        return;
    // With tools on the stack the base tool is covered and inactive, so it is exchanged silently.
    if (m_tools.empty() && m_baseTool)
        m_baseTool->Activate(false);
    if (m_ownBase)
        Retire(std::move(m_ownBase));
    m_ownBase = std::move(tool);
    m_baseTool = next;
    if (m_tools.empty() && next) {
        next->Activate(true);
        Announce();
    }
}

void CViewToolStack::PushToolIfAbsent() {
    if (!m_defaultTool) {
        m_defaultTool = std::make_unique<CDefaultViewTool>(m_view);
        CEventSender sender;
        sender.Send(EVT_DEFAULT_TOOL_CREATED, reinterpret_cast<intptr_t>(m_view->GetDocumentHolder()));
    }
    // Null selects the default tool, and nothing happens if that is already the base.
    SetBaseTool(nullptr);
}

void CViewToolStack::Clear() {
    m_tools.clear();
    m_retired.clear();
    // Set to null before the tools it may point to are destroyed.
    m_baseTool = nullptr;
    m_ownBase.reset();
    m_defaultTool.reset();
}
