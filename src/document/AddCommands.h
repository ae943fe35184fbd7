// Adding pages, and copies of views.
#pragma once

#include "document/DeleteCommands.h"

// The new page gets the size of the source, when there is one. The empty name stands for the usual one.
class CAddPageCommand : public CUndoableCommand {
public:
    CAddPageCommand(CModeTwoBranch* branch, CTextString name, CPageNode* source);
    void Do() override;
    void Undo() override;
    bool IsValid() const override { return m_branch != nullptr; }
    // Null before the first Do, and while the page is taken back.
    CPageNode* GetCreatedPage() const;

private:
    CModeTwoBranch* const m_branch;
    const CTextString m_name;
    CNodeHandle m_source, m_created;
    std::unique_ptr<CDeletePagesCommand> m_inverse;  // from the first Undo on
};

class CDuplicateViewCommand : public CUndoableCommand {
public:
    CDuplicateViewCommand(CPageNode* page, CViewNode* source, CTextString name);
    void Do() override;
    void Undo() override;
    bool IsValid() const override { return m_source.item.IsValid(); }
    CViewNode* GetCreatedView() const;

private:
    CNodeHandle m_page, m_source, m_created;
    const CTextString m_name;
    std::unique_ptr<CDeleteViewsCommand> m_inverse;
};
