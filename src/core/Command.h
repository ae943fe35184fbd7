// A user operation that is no undoable edit: a small object that the caller builds on its stack, hands to the
// command processor of its thread, and destroys. Results stand in its fields.
#pragma once

#include "libs/support/CommandBase.h"

class CDocumentHolder;

class CCommand : public CCommandBase {
public:
    // Without a target, the active document of the calling thread.
    explicit CCommand(CDocumentHolder* target);

protected:
    CDocumentHolder* m_target;
};

class CCommandProcessor : public CCommandProcessorBase {};
