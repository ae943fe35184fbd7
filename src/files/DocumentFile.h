// Opens a file into a document and saves the document to a file. Models of other programs are read on a thread of their
// own, so that the person can go on; a large one is seen in few triangles meanwhile.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

#include "libs/conversion/ImportedModel.h"
#include "libs/store/StoreItem.h"

class CDocumentHolder;

// Answers of an open: 0, or the text that tells a person why not.
constexpr UINT OPEN_DONE = 0;

class CDocumentFile {
public:
    explicit CDocumentFile(CDocumentHolder* holder) : m_holder(holder) {}
    ~CDocumentFile() { Stop(); }
    CDocumentFile(const CDocumentFile&) = delete;
    CDocumentFile& operator=(const CDocumentFile&) = delete;

    // What can be said before anything is read: 0, or the id of a message.
    static UINT CheckPath(const CTextString& path);

    // Each step of the reading posts message with wParam to notify; TakeStep tells there what has happened.
    void Start(const CTextString& path, HWND notify, UINT message, WPARAM wParam);
    enum class EStep { Running, Done, Failed };
    EStep TakeStep();
    bool IsRunning() const { return m_isRunning; }
    float GetProgress() const { return m_progress; }
    const CTextString& GetFault() const { return m_fault; }
    void Stop();

    // False: nothing was changed, and the fault says why. The document keeps its name when keepName is set.
    bool Save(const CTextString& path, bool keepName = false);

private:
    void Read(const CTextString& path);
    void ShowPreview();

    CDocumentHolder* m_holder;
    CTextString m_path, m_fault;
    bool m_isRunning = false;

    std::thread m_thread;
    std::function<void()> m_tell;
    std::atomic<bool> m_isStopped{false}, m_isRead{false}, m_succeeded{false};
    std::atomic<float> m_progress{0};
    CImportedModel m_model;  // the thread's, until it has read it
    std::mutex m_previewLock;
    CMeshPointer m_previewMesh;
    char m_previewUp = 'z';
    CStoreItem m_preview;
};
