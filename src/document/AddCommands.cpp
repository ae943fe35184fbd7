/*
 * Implements two undoable commands, one adding a page and one adding a view. The first Do creates
 * the node, keeps a handle to it and announces it; the first Undo builds an inverse command from
 * that node and runs it. After that, Do and Undo only drive the inverse in opposite directions, so
 * a redo restores the same node instead of creating another.
 */
#include "document/AddCommands.h"

#include "document/DocumentRoot.h"

namespace {

void TellAdded(const CEventType& type, CNamedNode* node) {
    const CNodeSet nodes{node};
    CEventSender().SendEvent(CNodesEvent(type, node->GetRoot()->GetHolder(), &nodes));
}

// The inverse owns what it has taken out, and can bring it back any number of times.
template <class Command>
void TakeBack(std::unique_ptr<Command>* inverse, const CNodeHandle& created) {
    // If Do added nothing, the handle finds nothing, no inverse is made and Undo has no effect.
    if (!*inverse && created.Find())
        *inverse = std::make_unique<Command>(CNodeSet{created.Find()});
    if (*inverse)
        (*inverse)->Do();
}

}  // namespace

CAddPageCommand::CAddPageCommand(CModeTwoBranch* branch, CTextString name, CPageNode* source)
    : m_branch(branch), m_name(std::move(name)), m_source(source ? CNodeHandle(source) : CNodeHandle()) {}

void CAddPageCommand::Do() {
    if (m_inverse) {
        m_inverse->Undo();
        return;
    }
    // A valid handle means the page was already added, so repeating Do without an Undo adds no
    // second one.
    if (!m_branch || m_created.item.IsValid())
        return;
    CPageNode* const page = m_branch->AddPage(m_name);
    // The source is optional: without one, or if it can no longer be found, the page keeps the
    // size AddPage gave it.
    if (auto* const source = static_cast<CPageNode*>(m_source.Find())) {
        float x, y, width, height;
        source->GetLayout(&x, &y, &width, &height);
        page->WriteSize(width, height);
        page->SetSecondSwitch(source->IsSecondSwitchOn());
    }
    page->SetFirstSwitch(true);
    m_created = CNodeHandle(page);
    // Sent last, so that receivers meet a page with its size and switches set.
    TellAdded(EVT_PAGES_ADDED, page);
}

void CAddPageCommand::Undo() { TakeBack(&m_inverse, m_created); }

CPageNode* CAddPageCommand::GetCreatedPage() const {
    auto* const page = static_cast<CPageNode*>(m_created.Find());
    // An undone page may still be found through its handle, so membership in the branch decides.
    return m_branch->GetPages().Contains(page) ? page : nullptr;
}

CDuplicateViewCommand::CDuplicateViewCommand(CPageNode* page, CViewNode* source, CTextString name)
    : m_name(std::move(name)) {
    // One missing argument leaves both handles empty, which turns Do into a no-op.
    if (!page || !source)
        return;
    m_page = CNodeHandle(page);
    m_source = CNodeHandle(source);
}

void CDuplicateViewCommand::Do() {
    if (m_inverse) {
        m_inverse->Undo();
        return;
    }
    auto* const page = static_cast<CPageNode*>(m_page.Find());
    auto* const source = static_cast<CViewNode*>(m_source.Find());
    if (!page || !source || m_created.item.IsValid())
        return;
    CViewNode* const view = page->AddView(source, m_name);
    m_created = CNodeHandle(view);
    TellAdded(EVT_VIEWS_ADDED, view);
}

void CDuplicateViewCommand::Undo() { TakeBack(&m_inverse, m_created); }

CViewNode* CDuplicateViewCommand::GetCreatedView() const {
    auto* const view = static_cast<CViewNode*>(m_created.Find());
    return view && view->GetPage()->GetViews().Contains(view) ? view : nullptr;
}
