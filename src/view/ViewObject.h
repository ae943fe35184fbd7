// Everything of one view of a document: its picture, its tools, what is picked in it.
#pragma once

#include <memory>

#include "document/DocumentHolder.h"
#include "view/CursorStack.h"
#include "view/ItemStates.h"
#include "view/Selection.h"
#include "view/StoredViews.h"

class CViewState;
class CViewToolStack;

class CViewObject : public CHolderComponent {
public:
    explicit CViewObject(CDocumentHolder* holder);
    ~CViewObject() override;

    // The one of a document, made when it is first asked for.
    static CViewObject* Get(CDocumentHolder* holder);

    CDocumentHolder* GetDocumentHolder() const { return m_holder; }
    CViewState* GetViewState() const { return m_viewState.get(); }
    CViewToolStack& GetViewToolStack() const { return *m_tools; }
    CSelection& GetSelection() { return m_selection; }
    CItemStates& GetItemStates() { return m_itemStates; }
    CStoredViews& GetStoredViews() { return m_storedViews; }
    CCursorStack& GetCursorStack() { return m_cursors; }

private:
    CDocumentHolder* const m_holder;
    CCursorStack m_cursors;
    std::unique_ptr<CViewState> m_viewState;
    CItemStates m_itemStates;
    CStoredViews m_storedViews{this};
    CSelection m_selection;
    std::unique_ptr<CViewToolStack> m_tools;  // goes first
};
