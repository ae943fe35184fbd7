/*
 * Keeps the commands of one document in a single list that m_done splits: those before it are
 * done, those from it on can be redone. Submit cuts off the undone tail before it appends, and
 * Submit, Undo and Redo mark the document as modified when they act.
 */
#include "document/UndoManager.h"

#include "document/DocumentRoot.h"

namespace {
constexpr size_t kMostCommands = 200;
}

CUndoManager* CUndoManager::Get(CDocumentHolder* holder) {
    // The tree first: what was deleted and can come back goes before the tree does.
    CDocumentRoot::Get(holder);
    if (!holder->FindHolderComponent(COMPONENT_UNDO_MANAGER))
        holder->AddHolderComponent(COMPONENT_UNDO_MANAGER, std::make_unique<CUndoManager>(holder));
    return static_cast<CUndoManager*>(holder->FindHolderComponent(COMPONENT_UNDO_MANAGER));
}

void CUndoManager::Submit(std::unique_ptr<CUndoableCommand> command, bool run) {
    if (!command || !command->IsValid())
        return;
    // With five commands of which two are undone, m_done is 3; both go, and the new command
    // becomes the fourth.
    DropUndone();
    if (m_commands.size() == kMostCommands)
        m_commands.erase(m_commands.begin());
    m_commands.push_back(std::move(command));
    m_done = m_commands.size();
    // Without run the command counts as done already, so the first call it gets is Undo.
    if (run)
        m_commands.back()->Do();
    m_holder->MarkModified();
}

void CUndoManager::Undo() {
    if (!CanUndo())
        return;
    m_commands[--m_done]->Undo();
    m_holder->MarkModified();
}

void CUndoManager::Redo() {
    if (!CanRedo())
        return;
    m_commands[m_done++]->Do();
    m_holder->MarkModified();
}

void CUndoManager::DropUndone() {
    while (CanRedo())
        m_commands.pop_back();
}

void CUndoManager::Clear() {
    // Makes all commands count as undone, so that DropUndone removes them, the newest first.
    m_done = 0;
    DropUndone();
}
