/*
 * Makes the view object of a document at the first request and gives it to the holder, so later
 * requests find the same one.
 */
#include "view/ViewObject.h"

#include "view/ViewState.h"
#include "view/ViewToolStack.h"

CViewObject::CViewObject(CDocumentHolder* holder)
    : m_holder(holder),
      m_viewState(std::make_unique<CViewState>(holder)),
      m_itemStates(holder),
      m_selection(holder),
      m_tools(std::make_unique<CViewToolStack>(this)) {}

CViewObject::~CViewObject() = default;

CViewObject* CViewObject::Get(CDocumentHolder* holder) {
    if (!holder->FindHolderComponent(COMPONENT_VIEW_OBJECT))
        holder->AddHolderComponent(COMPONENT_VIEW_OBJECT, std::make_unique<CViewObject>(holder));
    // The cast relies on nothing else being stored under this key.
    return static_cast<CViewObject*>(holder->FindHolderComponent(COMPONENT_VIEW_OBJECT));
}
