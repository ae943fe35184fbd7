// What lower rooms need made by higher ones. The module's entry fills the table before the first viewer starts.
#pragma once

#include "platform/kernel/Types.h"

class CCommandProcessor;
class CDocumentHolder;
class CEventHub;
class CFileHandlerRegistry;
class CThreadState;

struct CMakers {
    // The main frame of a viewer thread; its window is made later.
    CThreadState* (*makeFrame)(CEventHub* hub, CCommandProcessor* commands) = nullptr;
    CDocumentHolder* (*makeDocumentHolder)() = nullptr;
    void (*destroyDocumentHolder)(CDocumentHolder* holder) = nullptr;
    CFileHandlerRegistry* (*getFileHandlerRegistry)() = nullptr;
    // What stands at the left of the documents: a child of the frame that fills whatever place it is given.
    HWND (*makeSidePane)(HWND frame) = nullptr;
    // Both run until the person closes them.
    void (*showOptions)(HWND owner, int page) = nullptr;
    void (*showAbout)(HWND owner) = nullptr;
};

CMakers& GetMakers();
