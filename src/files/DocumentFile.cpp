/*
 * Moves a document between the store and the disk. Start reads a document file at once on the
 * calling thread and leaves other models to a worker thread; either way the outcome is picked up
 * by TakeStep, which belongs in the handler of the posted message. The worker fills the model, the
 * fault and the preview mesh, and TakeStep brings them into the document. Save writes a new
 * container and carries over the entries that it doesn't produce itself.
 */
#include "files/DocumentFile.h"

#include "core/EventHub.h"
#include "core/ResourceIds.h"
#include "document/DocumentRoot.h"
#include "libs/conversion/Importer.h"
#include "libs/conversion/ModelBuilder.h"
#include "libs/foundation/ResourceLibrary.h"
#include "libs/store/ContainerStore.h"
#include "libs/store/DocumentFile.h"
#include "libs/store/ModelWriter.h"
#include "libs/support/FilePath.h"
#include "platform/user/User.h"
#include "view/ViewObject.h"
#include "view/ViewState.h"

UINT CDocumentFile::CheckPath(const CTextString& path) {
    const CFilePath file(path);
    if (path.IsEmpty() || !file.Exists() || file.IsFolder())
        return IDS_FILE_MISSING;
    if (IsDocumentFile(path) || CanImport(path))
        return OPEN_DONE;
    // A name of ours promises a document.
    return FindFileExtension(file.GetExtension()) ? IDS_FILE_DAMAGED : IDS_FILE_TYPE_UNKNOWN;
}

void CDocumentFile::Start(const CTextString& path, HWND notify, UINT message, WPARAM wParam) {
    m_path = path;
    // Posting doesn't wait for the window, so the worker can still finish while the window's
    // thread waits for it in a join.
    m_tell = [=] { PostMessageW(notify, message, wParam, 0); };
    m_isRunning = true;
    m_holder->GetFileRecord()->m_isBusy = true;
    CEventSender().Send(EVT_PROGRESS_BEGIN, reinterpret_cast<intptr_t>(m_holder));
    if (IsDocumentFile(path)) {
        m_succeeded = ReadDocumentFile(path, m_holder->GetMainItem(), nullptr, &m_fault);
        m_isRead = true;
        // Posted even though the reading is over, so that both kinds of file end in TakeStep.
        m_tell();
    } else {
        m_thread = std::thread([this, path] { Read(path); });
    }
}

void CDocumentFile::Read(const CTextString& path) {
    CImportOptions options;
    options.isCancelled = [this] { return m_isStopped.load(); };
    options.progress = [this](float share) {
        // Finer steps than the bar shows would only fill the queue.
        if (share - m_progress < 0.02f)
            return;
        // After 0.50 was reported, 0.51 returns above and 0.53 gets here.
        m_progress = share;
        m_tell();
    };
    options.preview = [this](CMeshPointer mesh, char up) {
        {
            // Held just for the hand-over; a mesh that wasn't fetched yet is replaced by the newer
            // one.
            const std::lock_guard lock(m_previewLock);
            m_previewMesh = std::move(mesh);
            m_previewUp = up;
        }
        m_tell();
    };
    m_succeeded = ReadModelFile(path, &m_model, options, &m_fault);
    // Set after the model and the outcome are stored, since TakeStep uses both once it sees this
    // flag. The message follows, so that its handler finds the flag set.
    m_isRead = true;
    m_tell();
}

void CDocumentFile::ShowPreview() {
    CMeshPointer mesh;
    {
        const std::lock_guard lock(m_previewLock);
        mesh = std::move(m_previewMesh);
        m_previewMesh = nullptr;
    }
    if (!mesh)
        return;
    CViewState* const view = CViewObject::Get(m_holder)->GetViewState();
    m_preview = CStoreItem(view->GetControlItem()).AddChild("preview");
    m_preview.SetTransient(true);
    m_preview.AddMesh(std::move(mesh));
    if (m_previewUp == 'z') {
        CNodeTransform transform;
        m_preview.GetTransform(&transform);
        transform.Rotate({1, 0, 0}, -90);
    }
    view->FitView(false);
    view->ReleaseDrawingLock();
}

CDocumentFile::EStep CDocumentFile::TakeStep() {
    if (!m_isRunning)
        return EStep::Done;
    if (!m_isRead) {
        ShowPreview();
        return EStep::Running;
    }
    if (m_thread.joinable())
        m_thread.join();
    m_isRunning = false;
    m_preview.Delete();
    // A document file has gone into the main item directly and left m_model without nodes, so
    // nothing is built for it.
    if (m_succeeded && !m_model.nodes.empty())
        BuildDocument(m_model, m_holder->GetMainItem());
    m_model = CImportedModel();
    CFileRecord* const record = m_holder->GetFileRecord();
    record->m_isBusy = false;
    CEventSender().Send(EVT_PROGRESS_END, reinterpret_cast<intptr_t>(m_holder));
    if (!m_succeeded)
        return EStep::Failed;
    record->SetFileName(m_path);
    record->SetKindIfUnset(DOC_KIND_MODEL);
    CDocumentRoot::LoadAgain(m_holder);
    return EStep::Done;
}

void CDocumentFile::Stop() {
    // The reader sees this through isCancelled. The join is needed because the thread uses this
    // object, and destroying a joinable std::thread ends the program.
    m_isStopped = true;
    if (m_thread.joinable())
        m_thread.join();
}

bool CDocumentFile::Save(const CTextString& path, bool keepName) {
    CFileRecord* const record = m_holder->GetFileRecord();
    const CFileExtension* const extension = FindFileExtension(CFilePath(path).GetExtension());
    if (!extension || !(extension->use & CFileExtension::Container)) {
        m_fault = LoadTextResource(IDS_FILE_TYPE_UNKNOWN);
        return false;
    }
    CEventSender sender;
    sender.Send(EVT_SAVE_STARTED, reinterpret_cast<intptr_t>(m_holder));
    // The old container stays open as the source of what others have put into it; it may be the target, too.
    CContainerStore source, target;
    // The record still has the old name here; it gets the new one only after the commit.
    const bool hasSource = source.Open(record->GetFileName());
    std::vector<BYTE> model;
    bool done = CModelWriter(m_holder->GetMainItem()).Write(&model) && target.BeginWrite(path) &&
                target.WriteStream(ENTRY_MODEL, std::move(model));
    // The model was written anew above, so the old one is passed over. After the first failure no
    // further entry is added.
    if (hasSource)
        for (const CTextString& name : source.ListEntries())
            done = done && (name == ENTRY_MODEL || target.AddEntry(name, source, name));
    done = done && target.Commit();
    if (!done)
        m_fault = LoadTextResource(IDS_NOT_SAVED) + L"\n" + target.GetError();
    else if (!keepName) {
        // Skipped for keepName, so the modified mark stays as well as the name.
        record->SetFileName(path);
        record->m_isModified = false;
        sender.Send(EVT_DOCUMENT_FILE_CHANGED, reinterpret_cast<intptr_t>(m_holder));
    }
    sender.Send(EVT_SAVE_FINISHED, done);
    return done;
}
