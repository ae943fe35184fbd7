// One open document among the documents of the frame: its view, and its way from the file and back.
#pragma once

#include <memory>

#include "core/ThreadState.h"
#include "core/WindowObject.h"
#include "files/DocumentFile.h"

class CDocumentHolder;
class CDocumentView;
class CUpdateUIBase;
class CViewObject;

class CDocumentWindow : public CWindowObject, public CDocumentWindowFace {
public:
    // Deletes itself with its window.
    CDocumentWindow(CUpdateUIBase* commandUi, CDocumentHolder* holder);
    ~CDocumentWindow() override;

    bool CreateDocumentWindow(HWND client, const CTextString& title);

    HWND GetWindowHandle() const override { return GetWindow(); }
    CModelViewHost* GetViewState() const override;
    CDocumentHolder* GetDocument() const { return m_holder; }
    CDocumentView* GetView() const { return m_view.get(); }
    CDocumentFile& GetFile() { return m_file; }

    // The last step of every open, on the viewer thread: the first whole picture comes now.
    void FinishOpen();
    // Asks about changes. False: the person wants to go on with the document.
    bool MayClose();
    bool Save();
    bool SaveAs();
    // A message has told the person why when it answers false.
    bool SaveTo(const CTextString& path);

    // --- Tabs of the configurations or pages ---
    int GetTabCount() const;
    int GetCurrentTab() const;  // -1 for none
    CTextString GetTabLabel(int tab) const;
    bool SelectDocumentTab(int tab);

private:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    LRESULT CallDefault(UINT message, WPARAM wParam, LPARAM lParam) override;
    void OnWindowGone() override { delete this; }
    void UpdateCaption();

    void AddDocumentTab();
    void LayoutDocumentTabs();

    CUpdateUIBase* m_commandUi;
    CDocumentHolder* m_holder;
    CViewObject* m_viewObject;
    CDocumentFile m_file;
    std::unique_ptr<CDocumentView> m_view;
    HWND m_tabs = nullptr;
};
