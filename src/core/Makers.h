// What lower rooms need made by higher ones. The module's entry fills the table before the first viewer starts.
#pragma once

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
};

CMakers& GetMakers();
