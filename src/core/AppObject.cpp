/*
 * Keeps the open documents of each viewer thread and the table of functions that make parts of the
 * viewer. The application object itself holds no documents: each call looks up the services of the
 * calling thread, so the same object gives different answers on different threads. The order of
 * m_documents matters, as its last entry is the active document.
 */
#include "core/AppObject.h"

#include <algorithm>

#include "core/EventHub.h"
#include "core/Makers.h"
#include "core/ThreadServices.h"
#include "core/ViewerModule.h"

namespace {
CThreadServices* GetServices() {
    return LookupThreadServices(GetCurrentThreadId());
}
}  // namespace

CMakers& GetMakers() {
    static CMakers makers;
    return makers;
}

CAppObject& GetAppSingleton() {
    static CAppObject object;
    return object;
}

CDocumentHolder* CAppObject::GetActiveDocumentHolder() const {
    const CThreadServices* const services = GetServices();
    return services && !services->m_documents.empty() ? services->m_documents.back() : nullptr;
}

void CAppObject::SetActiveDocumentHolder(CDocumentHolder* holder) {
    CThreadServices* const services = GetServices();
    // Moves the holder to the end: A, B, C becomes B, C, A when A is activated. Null or an
    // unlisted holder erases nothing and so is not added.
    if (services && std::erase(services->m_documents, holder))
        services->m_documents.push_back(holder);
}

std::vector<CDocumentHolder*> CAppObject::GetOpenDocuments() const {
    const CThreadServices* const services = GetServices();
    // A copy, so the caller can release documents while walking through it.
    return services ? services->m_documents : std::vector<CDocumentHolder*>();
}

CDocumentHolder* CAppObject::CreateDocumentHolder() {
    CThreadServices* const services = GetServices();
    if (!services || !GetMakers().makeDocumentHolder)
        return nullptr;
    CDocumentHolder* const holder = GetMakers().makeDocumentHolder();
    // Listed before the event, so listeners already find it as the active document.
    services->m_documents.push_back(holder);
    services->GetEventHub()->Fire(CEvent(EVT_DOCUMENT_HOLDER_CREATED, nullptr, reinterpret_cast<intptr_t>(holder)));
    return holder;
}

void CAppObject::ReleaseDocumentHolder(CDocumentHolder* holder) {
    CThreadServices* const services = GetServices();
    // Stops a second release, or one from another thread, from destroying the holder.
    if (!services || std::find(services->m_documents.begin(), services->m_documents.end(), holder) == services->m_documents.end())
        return;
    // Listeners hear of it while the holder still exists and is listed. Destruction comes last,
    // and the document before it in order becomes active if this was the last.
    services->GetEventHub()->Fire(CEvent(EVT_DOCUMENT_HOLDER_GONE, nullptr, reinterpret_cast<intptr_t>(holder)));
    std::erase(services->m_documents, holder);
    GetMakers().destroyDocumentHolder(holder);
}

CFileHandlerRegistry* CAppObject::GetFileHandlerRegistry() const {
    return GetMakers().getFileHandlerRegistry ? GetMakers().getFileHandlerRegistry() : nullptr;
}
