// The face that the main frame shows to every component of its thread. Nobody keeps a pointer to the frame: they ask
// the registry (GetThreadState) at each use. Objects that don't exist are answered with null.
#pragma once

#include "platform/kernel/Types.h"

class CModelViewHost;
class COptions;
class CPaneSet;

// What one document window answers to code below the frame.
class CDocumentWindowFace {
public:
    virtual ~CDocumentWindowFace() = default;
    virtual HWND GetWindowHandle() const = 0;
    virtual CModelViewHost* GetViewState() const = 0;
};

class CThreadState {
public:
    virtual ~CThreadState() = default;

    virtual HWND GetWindowHandle() const = 0;
    virtual COptions* GetOptions() const = 0;

    virtual CModelViewHost* GetActiveViewState() const = 0;
    virtual CDocumentWindowFace* GetActiveDocumentWindow() const = 0;
    // The document windows, topmost first; null at the end.
    virtual CDocumentWindowFace* GetFirstDocumentWindow() const = 0;
    virtual CDocumentWindowFace* GetNextDocumentWindow(CDocumentWindowFace* window) const = 0;
    // A view state is about to go: nobody may be left with it.
    virtual void ReleaseViewState(CModelViewHost* viewState) = 0;
    // A document window tells that it was activated.
    virtual void UpdateFrameState(bool activated) = 0;

    virtual CPaneSet* GetPaneSet() const = 0;
    virtual HWND GetProgressControl() const = 0;
    // Set when the person wants a long drawing to stop.
    virtual HANDLE GetFrameEvent() const = 0;
    virtual HANDLE GetInputDeviceHandle() const = 0;
    virtual void OnIdle() = 0;

    // How this viewer runs.
    virtual bool IsSingleDocumentMode() const = 0;
    virtual bool IsMaximizedMode() const = 0;         // document windows are always maximised
    virtual bool AreDocumentTabsEnabled() const = 0;  // bars and document tabs
    virtual bool IsSaveLocked() const = 0;
    virtual bool IsExtendedMode() const = 0;          // on-screen buttons
    virtual bool HidesPrintMenuEntry() const = 0;
    virtual bool SkipsViewContextMenu() const = 0;
    virtual DWORD GetStateFlags() const = 0;          // STATE_ bits

    virtual bool IsFullScreen() const = 0;
    virtual void SetFullScreenState(bool on) = 0;
    virtual void LeaveFullScreen() = 0;

    // Used by the host's own extension code.
    virtual int32_t ResolveServiceValue(int32_t value, int32_t* inOut) = 0;
};
