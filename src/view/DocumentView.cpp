/*
 * Runs the window in which a document is drawn, translating Windows messages into interaction
 * events and menu commands into changes of the view. Mouse, key and leftover timer messages become
 * a CInteractionEvent for the active tool on the view object's tool stack. Commands arrive in
 * OnCommand, act on the view state, tools, selection, item states or stored views, and end by
 * bringing the enabled and checked marks up to date. The same refresh follows hub events that
 * concern this document. While the file record is busy, left and right clicks are kept from the
 * tools and most commands are disabled.
 */
#include "view/DocumentView.h"

#include "animation/AnimationRegistry.h"
#include "core/Command.h"
#include "core/CommandIds.h"
#include "core/FrameMessages.h"
#include "core/ResourceIds.h"
#include "core/StateFlags.h"
#include "core/ThreadState.h"
#include "core/ViewerContext.h"
#include "core/ViewerModule.h"
#include "document/ItemRecordCommand.h"
#include "libs/foundation/ResourceLibrary.h"
#include "platform/gdi/Images.h"
#include "platform/user/Menu.h"
#include "view/CameraTools.h"
#include "view/ItemStates.h"
#include "view/ViewObject.h"
#include "view/ViewState.h"
#include "view/ViewToolStack.h"

namespace {

constexpr wchar_t kClassName[] = L"DocumentView";
constexpr float kKeyZoom = 0.8f;

// The high bit of the result means down and makes the short negative. The state is the one that
// belongs to the message being handled, not that of the keyboard at this instant.
bool IsKeyDown(int key) { return GetKeyState(key) < 0; }

constexpr UINT Flag(bool on, UINT flag) { return on ? flag : 0; }

// The halves are signed: with the mouse captured, or on a monitor left of the main one,
// coordinates go below zero. Without the casts -5 would become 65531.
POINT GetPoint(LPARAM lParam) { return {static_cast<short>(LOWORD(lParam)), static_cast<short>(HIWORD(lParam))}; }

struct CMouseMessage {
    UINT message;
    int kind;
    int (CInteractionMode::*handler)(const CInteractionEvent&);
};
// Holds all nine button messages that lie between WM_MOUSEMOVE and WM_MOUSEWHEEL, the range that
// OnMessage sends to OnMouse. The order of the rows does not matter, as OnMouse compares each one.
constexpr CMouseMessage kMouseMessages[] = {
    {WM_LBUTTONDOWN, INPUT_LEFT_DOWN, &CInteractionMode::OnLeftDown},
    {WM_LBUTTONUP, INPUT_LEFT_UP, &CInteractionMode::OnLeftUp},
    {WM_LBUTTONDBLCLK, INPUT_LEFT_DOUBLE, &CInteractionMode::OnLeftDoubleClick},
    {WM_MBUTTONDOWN, INPUT_MIDDLE_DOWN, &CInteractionMode::OnMiddleDown},
    {WM_MBUTTONUP, INPUT_MIDDLE_UP, &CInteractionMode::OnMiddleUp},
    {WM_MBUTTONDBLCLK, INPUT_MIDDLE_DOUBLE, &CInteractionMode::OnMiddleDoubleClick},
    {WM_RBUTTONDOWN, INPUT_RIGHT_DOWN, &CInteractionMode::OnRightDown},
    {WM_RBUTTONUP, INPUT_RIGHT_UP, &CInteractionMode::OnRightUp},
    {WM_RBUTTONDBLCLK, INPUT_RIGHT_DOUBLE, &CInteractionMode::OnRightDoubleClick},
};

}  // namespace

// Alt has no bit among the mouse message flags, so it never comes out of here; OnMouseMove adds it
// from the keyboard state.
UINT MouseFlagsToEventFlags(UINT flags) {
    return Flag(flags & MK_LBUTTON, FLAG_LEFT) | Flag(flags & MK_RBUTTON, FLAG_RIGHT) | Flag(flags & MK_MBUTTON, FLAG_MIDDLE) |
           Flag(flags & MK_SHIFT, FLAG_SHIFT) | Flag(flags & MK_CONTROL, FLAG_CTRL);
}

CDocumentView::CDocumentView(CUpdateUIBase* commandUi, CViewObject* view)
    : m_commandUi(commandUi),
      m_viewObject(view),
      m_view(view->GetViewState()),
      m_subscription(GetEventHub(GetCurrentThreadId()), this, MainViewEventSink) {}

bool CDocumentView::Create(HWND parent, DWORD exStyle) {
    // Without CS_DBLCLKS Windows would send a second plain press in place of the double click
    // messages. CS_OWNDC gives the window one device context for its whole life.
    return MakeWindow(kClassName, CS_OWNDC | CS_DBLCLKS, exStyle, "", WS_CHILD | WS_VISIBLE, RECT{}, parent);
}

// Serves three calls of the hub: subscribing and unsubscribing run through the same list of event
// types, so the two cannot drift apart, and only a dispatch goes on to the handling below.
void CDocumentView::MainViewEventSink(const CEvent& event, EEventMode mode, void* listener) {
    static constexpr const CEventType* kinds[] = {&EVT_VIEW_CHANGED, &EVT_VIEW_POSITION_CHANGED, &EVT_ACTIVE_TOOL_CHANGED,
                                                  &EVT_SELECTION_CHANGED};
    auto* const self = static_cast<CDocumentView*>(listener);
    for (const CEventType* const kind : kinds) {
        if (mode == EVENT_SUBSCRIBE)
            self->m_subscription.GetHub()->Subscribe(*kind, &self->m_subscription);
        else if (mode == EVENT_UNSUBSCRIBE)
            self->m_subscription.GetHub()->Unsubscribe(*kind, &self->m_subscription);
    }
    if (mode != EVENT_DISPATCH)
        return;
    CFileRecord* const record = self->m_viewObject->GetDocumentHolder()->GetFileRecord();
    const int id = event.GetType().id;
    // A changed view forgets which standard view was chosen. A new position alone does so only for
    // the value 8, and leaves 1 to 7, which the commands show as checked. What remains refreshes
    // the commands only if its argument is this view's document holder, so events about another
    // document are passed over.
    if (id == EVT_VIEW_CHANGED.id)
        record->m_standardView = 0;
    else if (id == EVT_VIEW_POSITION_CHANGED.id && record->m_standardView == 8)
        record->m_standardView = 0;
    else if (event.m_arg == reinterpret_cast<intptr_t>(self->m_viewObject->GetDocumentHolder()))
        self->UpdateCommandState();
}

bool CDocumentView::IsBusy() const { return m_viewObject->GetDocumentHolder()->GetFileRecord()->m_isBusy; }

// --- Window ---

void CDocumentView::OnPaint() {
    PAINTSTRUCT paint;
    // BeginPaint marks the window as painted even though Draw is not given its device context.
    // Without it Windows would send WM_PAINT again and again.
    BeginPaint(m_window, &paint);
    m_view->Draw();
    EndPaint(m_window, &paint);
}

void CDocumentView::OnSize() {
    RECT client;
    GetClientRect(m_window, &client);
    if (EqualRect(&client, &m_lastClientRect))
        return;
    // Stored before the test for an empty area. A window that goes from 800 by 600 to nothing and
    // back thus sees a change on its return and is set up again.
    m_lastClientRect = client;
    if (client.right <= 0 || client.bottom <= 0)
        return;
    // The view state gets the new size before listeners hear of it and before the redraw is asked
    // for.
    m_view->SetRectValue(0x64, 0, static_cast<float>(client.right), static_cast<float>(client.bottom), 0);
    m_windowSender.Send(EVT_VIEW_RESIZED, reinterpret_cast<intptr_t>(&client));
    CViewToolStack& tools = m_viewObject->GetViewToolStack();
    if (tools.GetActiveTool() && tools.GetActiveTool()->IsDismissable())
        tools.PopAllTools(true);
    m_view->Invalidate();
}

// A case that returns has dealt with the message; one that breaks leaves it to the default
// handling at the end.
LRESULT CDocumentView::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            m_view->AttachWindow(m_window);
            return 0;
        case WM_DESTROY:
            // Players stop while the window is still attached, before the view state loses it.
            m_view->StopAnimationPlayers();
            m_view->AttachWindow(nullptr);
            return 0;
        case WM_PAINT:
            OnPaint();
            return 0;
        case WM_ERASEBKGND:
            // Tells Windows that the background is done, so it is not filled before each drawing,
            // which would flicker.
            return 1;
        case WM_SIZE:
            OnSize();
            return 0;
        case WM_DISPLAYCHANGE:
            m_view->AttachWindow(m_window);
            return 0;
        case WM_TIMER: {
            // Timers are offered to the view state first, then to the stored views, and last to
            // the active tool. Whether something plays is read before the tick, because the tick
            // itself may end it, and then the play and stop commands must change.
            if (const bool wasPlaying = m_view->IsPlaying(); m_view->OnTimer(wParam)) {
                if (wasPlaying != m_view->IsPlaying())
                    UpdateCommandState();
                return 0;
            }
            if (wParam == CStoredViews::kTimer) {
                m_viewObject->GetStoredViews().OnTimer();
                UpdateCommandState();
                return 0;
            }
            CInteractionEvent event(m_view);
            event.m_kind = INPUT_TIMER;
            event.m_timerId = wParam;
            // Each handler of the active tool that this class calls runs within the life of a
            // CToolInput on the same stack. A new call to a tool handler should keep to that.
            const CToolInput input(m_viewObject->GetViewToolStack());
            m_viewObject->GetViewToolStack().GetActiveTool()->OnTimer(event);
            return 0;
        }
        case WM_SETCURSOR:
            // The low word tells which part of the window the pointer is over. Borders keep their
            // own cursors through the default handling; inside, TRUE ends the search for a cursor,
            // even if the stack has none.
            if (LOWORD(lParam) != HTCLIENT)
                break;
            if (const HCURSOR cursor = m_viewObject->GetCursorStack().GetCurrent())
                SetCursor(cursor);
            return TRUE;
        case WM_MOUSEMOVE:
            OnMouseMove(wParam, lParam);
            return 0;
        case WM_MOUSELEAVE: {
            // Windows reports leaving once for each request, so the next move has to ask again.
            // The position is set to a value that no point inside the window has, or coming back
            // at the same place would pass for a repeated move.
            m_tracking = false;
            m_lastMovePos = -1;
            CInteractionEvent event(m_view);
            event.SetMouse(INPUT_MOVE, GetPoint(lParam), 0);
            const CToolInput input(m_viewObject->GetViewToolStack());
            m_viewObject->GetViewToolStack().GetActiveTool()->OnMouseLeave(event);
            return 0;
        }
        case WM_MOUSEWHEEL:
            OnWheel(wParam, lParam);
            return 0;
        case WM_KEYDOWN:
            if (OnKeyDown(wParam, lParam))
                return 0;
            break;
        case WM_KEYUP:
            if (DispatchKey(INPUT_KEY_UP, wParam, lParam))
                return 0;
            break;
        case WM_COMMAND:
            if (OnCommand(LOWORD(wParam)))
                return 0;
            break;
        default:
            if (message > WM_MOUSEMOVE && message < WM_MOUSEWHEEL)
                return OnMouse(message, wParam, lParam);
            break;
    }
    return CallDefault(message, wParam, lParam);
}

// --- Input ---

void CDocumentView::TellFrameOfClick() {
    // SendMessageW returns only after the frame has handled it, so the activation is over before
    // OnMouse passes the press to a tool.
    if (const CThreadState* const state = GetThreadState())
        SendMessageW(state->GetWindowHandle(), FRM_ACTIVATE_CHILD, reinterpret_cast<WPARAM>(GetParent(m_window)), 0);
}

LRESULT CDocumentView::OnMouse(UINT message, WPARAM wParam, LPARAM lParam) {
    // Relies on the order of the message numbers: the left button has 0x201 to 0x203, the right
    // 0x204 to 0x206 and the middle 0x207 to 0x209.
    const bool isLeft = message <= WM_LBUTTONDBLCLK, isRight = message >= WM_RBUTTONDOWN && message <= WM_RBUTTONDBLCLK;
    // In a busy document the middle button still gets through, so the camera can be dragged while
    // picking and tools on the other buttons wait.
    const bool reachesTool = !IsBusy() || (!isLeft && !isRight);
    if (message == WM_LBUTTONDOWN || message == WM_MBUTTONDOWN || (message == WM_RBUTTONDOWN && reachesTool))
        TellFrameOfClick();
    if (message == WM_LBUTTONDOWN || message == WM_MBUTTONDOWN || message == WM_RBUTTONDOWN)
        SetFocus(m_window);
    int answer = 0;
    if (reachesTool) {
        CInteractionEvent event(m_view);
        CViewToolStack& tools = m_viewObject->GetViewToolStack();
        for (const CMouseMessage& entry : kMouseMessages) {
            if (entry.message != message)
                continue;
            event.SetMouse(entry.kind, GetPoint(lParam), MouseFlagsToEventFlags(static_cast<UINT>(wParam)));
            const CToolInput input(tools);
            answer = (tools.GetActiveTool()->*entry.handler)(event);
        }
        // The flags of a release no longer contain the button let go. With left and middle held,
        // releasing the left one therefore keeps the mouse, and releasing the middle one gives it
        // back.
        if (!event.GetHeldButtons())
            m_view->ReleaseMouse();
    }
    const CThreadState* const state = GetThreadState();
    // The menu belongs to the release, not the press, so a tool that used the right button can
    // hold it back by answering kConsumed.
    if (message == WM_RBUTTONUP && answer != CInteractionMode::kConsumed && !(state && state->SkipsViewContextMenu())) {
        POINT point = GetPoint(lParam);
        ClientToScreen(m_window, &point);
        ShowContextMenu(point);
    }
    return 0;
}

void CDocumentView::OnMouseMove(WPARAM wParam, LPARAM lParam) {
    // Windows that come and go under the pointer repeat the last move.
    if (wParam == m_lastMoveFlags && lParam == m_lastMovePos)
        return;
    m_lastMoveFlags = wParam;
    m_lastMovePos = lParam;
    if (!m_tracking) {
        m_tracking = true;
        TRACKMOUSEEVENT track{sizeof track, TME_LEAVE, m_window, 0};
        TrackMouseEvent(&track);
    }
    CInteractionEvent event(m_view);
    event.SetMouse(INPUT_MOVE, GetPoint(lParam),
                   MouseFlagsToEventFlags(static_cast<UINT>(wParam)) | Flag(IsKeyDown(VK_MENU), FLAG_ALT));
    const CToolInput input(m_viewObject->GetViewToolStack());
    m_viewObject->GetViewToolStack().GetActiveTool()->OnMouseMove(event);
}

void CDocumentView::OnWheel(WPARAM wParam, LPARAM lParam) {
    POINT point = GetPoint(lParam);
    // Wheel messages carry screen coordinates, unlike the other mouse messages handled here, and
    // zooming about the pointer needs the place in the window.
    ScreenToClient(m_window, &point);
    CInteractionEvent event(m_view);
    event.SetMouse(INPUT_WHEEL, point, MouseFlagsToEventFlags(LOWORD(wParam)));
    event.m_wheelDelta = GET_WHEEL_DELTA_WPARAM(wParam);
    const CToolInput input(m_viewObject->GetViewToolStack());
    m_viewObject->GetViewToolStack().GetActiveTool()->OnWheel(event);
}

bool CDocumentView::DispatchKey(int kind, WPARAM key, LPARAM lParam) {
    BYTE keys[256];
    WORD character = 0;
    GetKeyboardState(keys);
    // Bits 16 to 23 of lParam are the scan code. Keys without a character, such as the arrows,
    // leave it at 0, so the event carries the key code as well.
    ToAscii(static_cast<UINT>(key), HIWORD(lParam) & 0xFF, keys, &character, 0);
    CInteractionEvent event(m_view);
    event.SetKey(kind, character, static_cast<UINT>(key),
                 Flag(IsKeyDown(VK_SHIFT), FLAG_SHIFT) | Flag(IsKeyDown(VK_CONTROL), FLAG_CTRL) | Flag(IsKeyDown(VK_MENU), FLAG_ALT));
    CInteractionMode* const tool = m_viewObject->GetViewToolStack().GetActiveTool();
    const CToolInput input(m_viewObject->GetViewToolStack());
    return (kind == INPUT_KEY_DOWN ? tool->OnKeyDown(event) : tool->OnKeyUp(event)) != 0;
}

// Handles F and Z before any tool sees them. F counts only without Ctrl and Shift, and with either
// it goes on to the tool. Z is taken in every case: alone it zooms in, with Shift out, and with
// Ctrl it does nothing.
bool CDocumentView::OnKeyDown(WPARAM key, LPARAM lParam) {
    const bool ctrl = IsKeyDown(VK_CONTROL), shift = IsKeyDown(VK_SHIFT);
    if (key == 'F' && !ctrl && !shift) {
        ResetView();
        return true;
    }
    if (key == 'Z') {
        if (!ctrl)
            ZoomByKey(shift);
        return true;
    }
    return DispatchKey(INPUT_KEY_DOWN, key, lParam);
}

bool CDocumentView::PreTranslateKey(const MSG& message) {
    // Only a pressed Escape is taken early; false leaves other messages to their usual path.
    // Drawing is aborted first, and then the key goes the same way as one that reaches the window.
    if (message.message != WM_KEYDOWN || message.wParam != VK_ESCAPE)
        return false;
    m_view->AbortDrawing();
    return OnKeyDown(message.wParam, message.lParam);
}

void CDocumentView::ShowContextMenu(POINT desktop) {
    UpdateCommandState();
    // Loaded anew for each showing, so the entries inserted below do not pile up.
    const HMENU menu = LoadMenuW(GetResourceLibrary(), MAKEINTRESOURCEW(IDR_VIEW_MENU));
    const HMENU shown = GetSubMenu(menu, 0);
    const CThreadState* const state = GetThreadState();
    if (!shown)
        return;
    if (const std::vector<int>& items = m_viewObject->GetSelection().GetItems(); !items.empty()) {
        // The first selected item decides for a mixed selection whether the entry offers to show
        // or to hide.
        const bool isHidden = CItemStates::IsHidden(items.front());
        InsertMenuW(shown, 0, MF_BYPOSITION, isHidden ? CMD_SHOW_SELECTED : CMD_HIDE_SELECTED,
                    LoadTextResource(isHidden ? IDS_ENTRY_SHOW : IDS_ENTRY_HIDE).GetText());
        InsertMenuW(shown, 1, MF_BYPOSITION, CMD_SHOW_ONLY_SELECTED, LoadTextResource(IDS_ENTRY_SHOW_ONLY).GetText());
        InsertMenuW(shown, 2, MF_BYPOSITION, CMD_SEE_THROUGH_ON, LoadTextResource(IDS_ENTRY_TRANSPARENT).GetText());
        InsertMenuW(shown, 3, MF_BYPOSITION, CMD_SEE_THROUGH_OFF, LoadTextResource(IDS_ENTRY_OPAQUE).GetText());
        InsertMenuW(shown, 4, MF_BYPOSITION, CMD_SHOW_ALL, LoadTextResource(IDS_ENTRY_SHOW_ALL).GetText());
        InsertMenuW(shown, 5, MF_BYPOSITION | MF_SEPARATOR, 0, nullptr);
    }
    if (state && state->HidesPrintMenuEntry()) {
        // The last entry goes first so that the other index stays right: of nine entries, 8 is
        // removed and then 7.
        const int last = GetMenuItemCount(shown) - 1;
        DeleteMenu(shown, static_cast<UINT>(last), MF_BYPOSITION);
        DeleteMenu(shown, static_cast<UINT>(last - 1), MF_BYPOSITION);
    }
    // Has to follow the insertions, or the new entries would appear without their enabled and
    // checked state.
    if (m_commandUi)
        m_commandUi->UpdateMenu(shown);
    // The owner receives the chosen command: the frame where there is one, else this window, whose
    // WM_COMMAND case passes it to OnCommand.
    const HWND owner = state ? state->GetWindowHandle() : m_window;
    TrackPopupMenu(shown, TPM_RIGHTBUTTON, desktop.x, desktop.y, 0, owner, nullptr);
    // Destroying the loaded menu also destroys its submenu, which therefore needs no call of its
    // own.
    DestroyMenu(menu);
}

// --- Commands ---

template <class Tool>
void CDocumentView::ToggleTool() {
    CViewToolStack& tools = m_viewObject->GetViewToolStack();
    // Choosing the command of the active tool a second time leaves that tool; otherwise a new one
    // goes on top of the stack.
    if (tools.IsActive(Tool::GetClassTypeId()))
        tools.PopTool();
    else
        tools.PushTool(std::make_unique<Tool>(m_viewObject));
}

const std::vector<std::unique_ptr<CAnimationDefinition>>& CDocumentView::GetAnimations() const {
    return CAnimationRegistry::Get(m_viewObject->GetDocumentHolder())->GetDefinitions();
}

void CDocumentView::ResetView() {
    m_view->StopAnimationPlayers();
    CViewToolStack& tools = m_viewObject->GetViewToolStack();
    if (tools.GetActiveTool()->IsDismissable())
        tools.PopTool();
    m_view->FitView(true);
    UpdateCommandState();
}

void CDocumentView::ZoomByKey(bool out) {
    m_view->StopAnimationPlayers();
    CItemRecordCommand command(m_view);
    // From a width of 10 zooming in gives 8 and zooming out 12.5. The two factors undo each other,
    // and the height takes the same one, so the proportions stay. The limit is tested before the
    // command is touched.
    const float factor = out ? 1 / kKeyZoom : kKeyZoom, width = command.GetRecord().GetWidth() * factor;
    if (!m_view->IsExtentAllowed(width))
        return;
    command.SetExtents(width, command.GetRecord().GetHeight() * factor, false);
    GetCommandProcessor(GetCurrentThreadId())->Execute(&command);
}

bool CDocumentView::OnCommand(UINT command) {
    CViewToolStack& tools = m_viewObject->GetViewToolStack();
    CItemStates& states = m_viewObject->GetItemStates();
    // A copy, because hiding clears the selection before it uses the list; a reference would be
    // empty by then.
    const std::vector<int> selected = m_viewObject->GetSelection().GetItems();
    switch (command) {
        case CMD_VIEW_RESET:
            // Returns at once, since ResetView refreshes the commands itself.
            ResetView();
            return true;
        case CMD_TOOL_BOX_ZOOM:
            ToggleTool<CBoxZoomTool>();
            break;
        case CMD_TOOL_ZOOM:
            ToggleTool<CZoomTool>();
            break;
        case CMD_TOOL_ROTATE:
            ToggleTool<CRotateTool>();
            break;
        case CMD_TOOL_PAN:
            ToggleTool<CPanTool>();
            break;
        case CMD_POP_ALL_TOOLS:
            tools.PopAllTools(true);
            break;
        case CMD_VIEW_TRANSITION:
            m_view->ShowStandardView(7);
            break;
        case CMD_STANDARD_VIEW_1:
        case CMD_STANDARD_VIEW_2:
        case CMD_STANDARD_VIEW_3:
        case CMD_STANDARD_VIEW_4:
        case CMD_STANDARD_VIEW_5:
        case CMD_STANDARD_VIEW_6:
        case CMD_STANDARD_VIEW_7:
            m_view->StopAnimationPlayers();
            // The seven ids must follow one another without a gap, here and in UpdateCommandState:
            // the third one gives 2 + 1 = 3.
            m_view->ShowStandardView(static_cast<int>(command - CMD_STANDARD_VIEW_1) + 1);
            break;
        case CMD_PROJECTION: {
            CItemRecordCommand change(m_view);
            const bool isParallel = change.GetRecord().GetCamera().projection == PROJECTION_PARALLEL;
            change.SetProjection(isParallel ? PROJECTION_PERSPECTIVE : PROJECTION_PARALLEL, false);
            GetCommandProcessor(GetCurrentThreadId())->Execute(&change);
            break;
        }
        case CMD_TOUR_PLAY:
            // The tour of stored views ends first, so it does not compete with an animation for
            // the camera. Animations of the document take precedence, and the stored views play
            // only if there are none.
            m_viewObject->GetStoredViews().Stop();
            if (const auto& animations = GetAnimations(); !animations.empty())
                m_view->PlayAnimation(*animations.front());
            else
                m_viewObject->GetStoredViews().Play();
            break;
        case CMD_TOUR_STOP:
            m_viewObject->GetStoredViews().Stop();
            m_view->StopAnimationPlayers();
            break;
        case CMD_TOUR_FORWARD:
        case CMD_TOUR_BACKWARD:
            m_viewObject->GetStoredViews().Stop();
            m_viewObject->GetStoredViews().Step(command == CMD_TOUR_FORWARD ? 1 : -1);
            break;
        case CMD_HIDE_SELECTED:
            m_viewObject->GetSelection().Clear();
            states.SetShown(selected, false);
            break;
        case CMD_SHOW_SELECTED:
            states.SetShown(selected, true);
            break;
        case CMD_SHOW_ONLY_SELECTED:
            // With nothing selected the item states stay as they are.
            if (!selected.empty())
                states.ShowOnly(selected);
            break;
        case CMD_SHOW_ALL:
            states.ShowAll();
            break;
        case CMD_SEE_THROUGH_ON:
        case CMD_SEE_THROUGH_OFF:
            states.SetTransparent(selected, command == CMD_SEE_THROUGH_ON);
            break;
        default:
            // Tells OnMessage to pass the unknown command to the default handling, and skips the
            // refresh.
            return false;
    }
    UpdateCommandState();
    return true;
}

void CDocumentView::UpdateCommandState() {
    if (!m_commandUi || !m_window)
        return;
    const CFileRecord& record = *m_viewObject->GetDocumentHolder()->GetFileRecord();
    const CViewToolStack& tools = m_viewObject->GetViewToolStack();
    const bool isModel = record.GetKind() != DOC_KIND_PAGES, isReady = !record.m_isBusy;
    // Sets both marks together, so a call without the last argument also removes an old check. The
    // command that pops all tools is checked while the stack is empty, when none of the tool
    // commands applies.
    const auto set = [&](UINT command, bool enabled, bool checked = false) {
        m_commandUi->UIEnable(command, enabled);
        m_commandUi->UISetCheck(command, checked);
    };
    set(CMD_VIEW_RESET, isReady);
    set(CMD_VIEW_TRANSITION, isReady && isModel);
    set(CMD_TOOL_BOX_ZOOM, isReady, tools.IsActive(CBoxZoomTool::GetClassTypeId()));
    set(CMD_TOOL_ZOOM, isReady, tools.IsActive(CZoomTool::GetClassTypeId()));
    set(CMD_TOOL_ROTATE, isReady && isModel, tools.IsActive(CRotateTool::GetClassTypeId()));
    set(CMD_TOOL_PAN, isReady, tools.IsActive(CPanTool::GetClassTypeId()));
    set(CMD_POP_ALL_TOOLS, isReady, tools.IsEmpty());
    // A stored 3 checks the third command, and 0 checks none.
    for (UINT i = 0; i < 7; ++i)
        set(CMD_STANDARD_VIEW_1 + i, isReady && isModel, record.m_standardView == static_cast<int>(i) + 1);
    // The projection is read only if GetCamera succeeds; otherwise the command stays unchecked.
    CViewCamera camera;
    set(CMD_PROJECTION, isReady && isModel, m_view->GetCamera(&camera) && camera.projection == PROJECTION_PERSPECTIVE);
    const bool hasSelection = isReady && !m_viewObject->GetSelection().GetItems().empty();
    for (const UINT command : {CMD_HIDE_SELECTED, CMD_SHOW_SELECTED, CMD_SHOW_ONLY_SELECTED, CMD_SEE_THROUGH_ON, CMD_SEE_THROUGH_OFF})
        set(command, hasSelection);
    set(CMD_SHOW_ALL, isReady);
    const CStoredViews& views = m_viewObject->GetStoredViews();
    const bool hasViews = isReady && !views.IsEmpty();
    for (const UINT command : {CMD_TOUR_FORWARD, CMD_TOUR_BACKWARD})
        set(command, hasViews);
    // Either source of movement counts. Stopping depends on this alone, so it stays possible while
    // the document is busy.
    const bool isPlaying = views.IsPlaying() || m_view->IsPlaying();
    set(CMD_TOUR_PLAY, hasViews || (isReady && !GetAnimations().empty()), isPlaying);
    set(CMD_TOUR_STOP, isPlaying);
}
