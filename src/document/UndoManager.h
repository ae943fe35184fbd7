// The edits of a document that a person can take back.
#pragma once

#include <memory>
#include <vector>

#include "document/DocumentHolder.h"

// Do and Undo alternate, beginning with Do; a call in the wrong state does nothing.
class CUndoableCommand {
public:
    virtual ~CUndoableCommand() = default;
    virtual void Do() = 0;
    virtual void Undo() = 0;
    virtual bool IsValid() const { return true; }  // false: there is nothing to do
};

class CUndoManager : public CHolderComponent {
public:
    explicit CUndoManager(CDocumentHolder* holder) : m_holder(holder) {}
    ~CUndoManager() override { Clear(); }

    // The one of a document, made when it is first asked for.
    static CUndoManager* Get(CDocumentHolder* holder);

    // Runs the command and keeps it. What was undone before can't be done again any more.
    void Submit(std::unique_ptr<CUndoableCommand> command, bool run = true);
    bool CanUndo() const { return m_done > 0; }
    bool CanRedo() const { return m_done < m_commands.size(); }
    void Undo();
    void Redo();
    void Clear();

private:
    void DropUndone();

    CDocumentHolder* const m_holder;
    std::vector<std::unique_ptr<CUndoableCommand>> m_commands;  // the oldest first
    size_t m_done = 0;                                          // the others are undone
};
