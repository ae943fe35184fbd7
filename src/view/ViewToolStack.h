// The tools of one view. The top one is active; without any, the base tool, which lets a person pick and look around.
#pragma once

#include <memory>
#include <vector>

#include "view/InteractionMode.h"

class CViewObject;

class CViewToolStack {
public:
    explicit CViewToolStack(CViewObject* view) : m_view(view) {}
    ~CViewToolStack() { Clear(); }
    CViewToolStack(const CViewToolStack&) = delete;
    CViewToolStack& operator=(const CViewToolStack&) = delete;

    CInteractionMode* GetActiveTool() const;
    bool IsEmpty() const { return m_tools.empty(); }
    CInteractionMode* FindTool(int typeId) const;  // the lowest one; null for none
    bool IsActive(int typeId) const { return GetActiveTool() && GetActiveTool()->GetTypeId() == typeId; }

    // False for no tool. Tools that may not stand on others clear the stack first.
    bool PushTool(std::unique_ptr<CInteractionMode> tool);
    void PopTool();
    void PopAllTools(bool notify);
    bool PopToTool(int typeId);  // false when there is none
    void RemoveToolsOfType(int typeId);
    // Null: the default one.
    void SetBaseTool(std::unique_ptr<CInteractionMode> tool);
    // Makes sure that the view's default tool exists and is the base.
    void PushToolIfAbsent();
    void Clear();

private:
    void Announce();
    // Tools may end themselves while they handle input, so they are deleted when nothing of them runs any more.
    void Retire(std::unique_ptr<CInteractionMode> tool);

    CViewObject* m_view;
    std::unique_ptr<CInteractionMode> m_defaultTool, m_ownBase;
    CInteractionMode* m_baseTool = nullptr;
    std::vector<std::unique_ptr<CInteractionMode>> m_tools, m_retired;

    friend class CToolInput;
    int m_inputDepth = 0;
};

// Held while a tool handles input.
class CToolInput {
public:
    explicit CToolInput(CViewToolStack& stack) : m_stack(stack) { ++m_stack.m_inputDepth; }
    ~CToolInput() {
        if (--m_stack.m_inputDepth == 0)
            m_stack.m_retired.clear();
    }
    CToolInput(const CToolInput&) = delete;
    CToolInput& operator=(const CToolInput&) = delete;

private:
    CViewToolStack& m_stack;
};
