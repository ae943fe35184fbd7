// What a person can do is a command: an object that lives on the stack of whoever starts it, and is run at once.
#pragma once

class CCommandBase {
public:
    virtual ~CCommandBase() = default;
    virtual void Execute() = 0;
};

// Runs commands on the thread that it belongs to. The caller keeps the command and reads its results afterwards.
class CCommandProcessorBase {
public:
    virtual ~CCommandProcessorBase() = default;
    virtual void Execute(CCommandBase* command) { command->Execute(); }
};
