// The frame of a viewer: menu, bars, the side pane and the documents. One for each viewer thread; everybody else reaches it
// through CThreadState.
#pragma once

#include <memory>
#include <vector>

#include "core/EventHub.h"
#include "core/Options.h"
#include "core/StateFlags.h"
#include "core/ThreadState.h"
#include "core/UpdateUI.h"
#include "core/WindowObject.h"
#include "frame/FrameBars.h"
#include "frame/MenuPictures.h"
#include "frame/RecentFiles.h"
#include "frame/SplitterBar.h"

class CCommandProcessor;
class CDocumentWindow;
class CHostNotifier;

// Is both the window, driven by OnMessage, and the state object other code asks. Many of the
// answers are worked out afresh from m_stateFlags and m_isEmbedded, so a change of the flags shows
// at the next question.
class CMainFrame final : public CWindowObject, public CThreadState {
public:
    CMainFrame(CEventHub* hub, CCommandProcessor* commands);
    ~CMainFrame() override;
    // For the table of makers.
    static CThreadState* Make(CEventHub* hub, CCommandProcessor* commands) { return new CMainFrame(hub, commands); }

    // parent: the window of a host program, or null for a window of its own. flags: STATE_ bits.
    bool CreateFrameWindow(HWND parent, DWORD flags);
    // The notifier is not owned and must outlive its use here. With null, OnRequest drops item
    // clicks and hovers.
    void SetHostNotifier(CHostNotifier* notifier) { m_notifier = notifier; }
    // True when the message is done with. For the thread's loop, before it dispatches.
    bool FilterMessage(MSG* message);

    // A message has told the person why when it answers false. The document may come later.
    bool OpenDocument(const CTextString& path);

    // --- CThreadState ---
    HWND GetWindowHandle() const override { return GetWindow(); }
    // Null until OnCreate has run.
    COptions* GetOptions() const override { return m_options.get(); }
    CModelViewHost* GetActiveViewState() const override;
    CDocumentWindowFace* GetActiveDocumentWindow() const override;
    CDocumentWindowFace* GetFirstDocumentWindow() const override;
    CDocumentWindowFace* GetNextDocumentWindow(CDocumentWindowFace* window) const override;
    void ReleaseViewState(CModelViewHost* viewState) override;
    void UpdateFrameState(bool activated) override;
    CPaneSet* GetPaneSet() const override { return nullptr; }
    // Null when the frame was made without a status bar, so callers must test it.
    HWND GetProgressControl() const override { return m_progressBar; }
    HANDLE GetFrameEvent() const override { return m_frameEvent; }
    HANDLE GetInputDeviceHandle() const override { return nullptr; }
    void OnIdle() override;
    bool IsSingleDocumentMode() const override { return m_isEmbedded; }
    bool IsMaximizedMode() const override { return false; }
    // A window of its own has tabs in any case, an embedded one only with STATE_BARS. OnCreate
    // uses the same answer to decide on toolbars, status bar and side pane.
    bool AreDocumentTabsEnabled() const override { return !m_isEmbedded || HasState(STATE_BARS); }
    // The flag counts only in an embedded frame; a window of its own is not locked by it.
    bool IsSaveLocked() const override { return m_isEmbedded && HasState(STATE_SAVE_LOCKED); }
    bool IsExtendedMode() const override { return HasState(STATE_EXTENDED); }
    bool HidesPrintMenuEntry() const override { return HasState(STATE_NO_PRINT_ENTRY); }
    bool SkipsViewContextMenu() const override { return HasState(STATE_NO_CONTEXT_MENU); }
    DWORD GetStateFlags() const override { return m_stateFlags; }
    bool IsFullScreen() const override { return m_isFullScreen; }
    // Just records the state; neither the window nor its layout is touched.
    void SetFullScreenState(bool on) override { m_isFullScreen = on; }
    void LeaveFullScreen() override { m_isFullScreen = false; }
    // Gives the value back as it came and leaves the pointer unused.
    int32_t ResolveServiceValue(int32_t value, int32_t*) override { return value; }

private:
    bool HasState(DWORD bit) const { return m_stateFlags & bit; }

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    LRESULT CallDefault(UINT message, WPARAM wParam, LPARAM lParam) override;
    // Static, because Windows calls it without an object. It finds the frame through the user data
    // of the client window.
    static LRESULT CALLBACK ClientProcedure(HWND client, UINT message, WPARAM wParam, LPARAM lParam);

    // False means the message is unknown, and result is then of no interest.
    bool OnRequest(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result);
    LRESULT GetSetOption(int index, LPARAM lParam);

    // --- Parts of the window ---
    void OnCreate();
    void CreateStatusBar();
    void CreateClient();
    // Call it after any change to the bars, the side pane or the number of documents. It does
    // nothing before the client exists.
    void UpdateFrameLayout();
    void PaintEmptyArea(HWND client) const;
    void SwitchMenu(bool forDocument);
    void ShowMenuHelp(UINT item, UINT flags, HMENU menu) const;
    bool GiveTooltip(NMHDR* header) const;
    void SetStatusText(const CTextString& text) const;

    // --- Documents ---
    CDocumentWindow* FindDocument(HWND window) const;
    // Null when no document is active, which callers have to expect.
    CDocumentWindow* GetActiveDocument() const;
    void OnLoadStep(HWND window);
    void UpdateTabs();
    void UpdateTitle() const;
    void CloseFrame();
    void OnDropFiles(HDROP drop);

    // --- Commands ---
    bool OnCommand(UINT command);
    void ShowOpenDialog();
    void UpdateCommandStates();

    std::unique_ptr<COptions> m_options;
    CEventSender m_eventSender;
    // Must stay declared before m_bars, which takes its address. Members are built in this order
    // and destroyed in reverse, so the bars never outlive it.
    CUpdateUIBase m_updateUI;
    CFrameBars m_bars{&m_updateUI};
    // Menus refer to these bitmaps without owning them. The destructor's body destroys the menus
    // before this member goes.
    CMenuPictures m_menuPictures;
    CRecentFileMenu m_recentFiles;
    CSplitterBar m_splitter;
    // In the order of the tabs, so a tab's index is also an index here.
    std::vector<CDocumentWindow*> m_documents;

    HWND m_client = nullptr, m_status = nullptr, m_progressBar = nullptr, m_tabs = nullptr, m_sidePane = nullptr;
    // Both live as long as the frame, but only one is attached at a time; SwitchMenu changes them.
    HMENU m_frameMenu = nullptr, m_documentMenu = nullptr;
    HACCEL m_frameKeys = nullptr, m_documentKeys = nullptr;
    HBITMAP m_emptyArea = nullptr;
    HANDLE m_frameEvent = nullptr;
    // The client's procedure from before it was replaced; ClientProcedure passes on to it what it
    // does not paint.
    WNDPROC m_clientProcedure = nullptr;
    DWORD m_stateFlags = 0;
    // The width while unfolded. The layout limits it, and it is kept while the pane is folded.
    int m_sideWidth = 250;
    bool m_isSideFolded = false;
    CHostNotifier* m_notifier = nullptr;
    // The hover text reported last, so that moving within one item does not tell the host again.
    CTextString m_lastHover;
    // m_isEmbedded is set before the window is made and decides its style, so it must not change
    // later.
    bool m_isEmbedded = false, m_isFullScreen = false, m_isStale = true;
};
