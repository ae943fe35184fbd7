// The window in which one document is seen: it draws it, hands mouse and keys to the active tool, and runs the commands of
// the view.
#pragma once

#include <memory>
#include <vector>

#include "core/EventHub.h"
#include "core/UpdateUI.h"
#include "core/WindowObject.h"

class CAnimationDefinition;
class CInteractionEvent;
class CInteractionMode;
class CViewObject;
class CViewState;

class CDocumentView : public CWindowObject {
public:
    // commandUi: where the view says which of its commands can be chosen; null for a view without menus.
    CDocumentView(CUpdateUIBase* commandUi, CViewObject* view);

    bool Create(HWND parent, DWORD exStyle);
    // Escape stops a long drawing, wherever the focus is. True when the key was used up.
    bool PreTranslateKey(const MSG& message);
    void UpdateCommandState();
    CViewObject* GetViewObject() const { return m_viewObject; }

protected:
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    static void MainViewEventSink(const CEvent& event, EEventMode mode, void* listener);

    // --- Input ---
    LRESULT OnMouse(UINT message, WPARAM wParam, LPARAM lParam);
    void OnMouseMove(WPARAM wParam, LPARAM lParam);
    void OnWheel(WPARAM wParam, LPARAM lParam);
    bool OnKeyDown(WPARAM key, LPARAM lParam);
    bool DispatchKey(int kind, WPARAM key, LPARAM lParam);
    void ShowContextMenu(POINT desktop);
    void TellFrameOfClick();
    bool IsBusy() const;

    // --- Window ---
    void OnPaint();
    void OnSize();

    // --- Commands ---
    bool OnCommand(UINT command);
    template <class Tool>
    void ToggleTool();
    const std::vector<std::unique_ptr<CAnimationDefinition>>& GetAnimations() const;
    void ResetView();
    void ZoomByKey(bool out);

    CUpdateUIBase* const m_commandUi;
    CViewObject* const m_viewObject;
    CViewState* const m_view;
    CEventSender m_windowSender;
    CEventSubscription m_subscription;
    RECT m_lastClientRect{};
    bool m_tracking = false;  // the pointer is inside, and its leaving will be told
    WPARAM m_lastMoveFlags = 0;
    LPARAM m_lastMovePos = -1;
};

// Of MK_ bits.
UINT MouseFlagsToEventFlags(UINT flags);
