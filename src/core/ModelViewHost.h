// What code below the view may ask the view of a document.
#pragma once

#include "core/FileRecord.h"

class CDocumentHolder;

class CModelViewHost {
public:
    virtual ~CModelViewHost() = default;

    // Reads under the context's lock, so other threads may ask too.
    CFileRecord* GetDocumentLocked() const;

    virtual CDocumentHolder* GetDocumentHolder() const = 0;
    virtual int GetViewItemId() const = 0;
    virtual int GetControlItemId() const = 0;
    // The view is drawn again at its next chance.
    virtual void RefreshViewState() = 0;

protected:
    CFileRecord* m_document = nullptr;
};
