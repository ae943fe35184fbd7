// The application as components of a viewer thread see it: its open documents, and what they share. Each thread has its
// own documents; on a thread without a viewer there are none.
#pragma once

#include <vector>

class CDocumentHolder;
class CFileHandlerRegistry;

class CAppObject {
public:
    // The document that a person works with; null when there is none.
    CDocumentHolder* GetActiveDocumentHolder() const;
    void SetActiveDocumentHolder(CDocumentHolder* holder);
    std::vector<CDocumentHolder*> GetOpenDocuments() const;

    CDocumentHolder* CreateDocumentHolder();
    void ReleaseDocumentHolder(CDocumentHolder* holder);

    CFileHandlerRegistry* GetFileHandlerRegistry() const;
};

CAppObject& GetAppSingleton();
