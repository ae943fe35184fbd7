/*
 * Puts the viewer behind a COM object that a host program can call directly or by name. Open makes
 * a child window and starts the viewer in it; after that many calls become messages to the
 * viewer's frame. Calls that want an answer go through Ask and wait, while saving and closing a
 * document are posted and return before the work is done. News from the viewer comes back the
 * other way, through the notifier methods and Fire to the connected sinks. Both directions share
 * m_host, which Close and the window's end shut down.
 */
#include "control/ControlObject.h"

#include <memory>

#include "core/CommandIds.h"
#include "core/FrameMessages.h"
#include "core/OpenRequest.h"
#include "platform/gdi/Gdi.h"
#include "platform/ole/DispatchTable.h"

namespace {

constexpr wchar_t kVersion[] = L"1.0", kBuild[] = L"1";
std::atomic<LONG> g_locks{0};

// The ids of properties are fixed; the others follow the interface.
const CDispatchTable& GetMembers() {
    using C = IViewerControl;
    // Getter and setter of a property share one id, and the call flags tell them apart. Callers
    // may have stored the numbers, so an id must not change or be used again.
    static const CDispatchTable members{
        DispatchGetter<&C::GetDocumentPath>(L"DocumentPath", 1),
        DispatchSetter<&C::SetDocumentPath>(L"DocumentPath", 1),
        DispatchGetter<&C::GetOptionBits>(L"OptionBits", 9),
        DispatchSetter<&C::SetOptionBits>(L"OptionBits", 9),
        DispatchGetter<&C::GetColour1>(L"Colour1", 0x38),
        DispatchSetter<&C::SetColour1>(L"Colour1", 0x38),
        DispatchGetter<&C::GetColour2>(L"Colour2", 0x3F),
        DispatchSetter<&C::SetColour2>(L"Colour2", 0x3F),
        DispatchGetter<&C::GetColour3>(L"Colour3", 0x40),
        DispatchSetter<&C::SetColour3>(L"Colour3", 0x40),
        DispatchMethod<&C::OpenDocument>(L"OpenDocument", 0x100),
        DispatchMethod<&C::SaveDocument>(L"SaveDocument", 0x101),
        DispatchMethod<&C::CloseActiveDocument>(L"CloseActiveDocument", 0x102),
        DispatchMethod<&C::RunViewCommand>(L"RunViewCommand", 0x103),
        DispatchMethod<&C::SetViewPreset>(L"SetViewPreset", 0x104),
        DispatchMethod<&C::ClearSelection>(L"ClearSelection", 0x105),
        DispatchMethod<&C::GetWindowWidth>(L"GetWindowWidth", 0x106),
        DispatchMethod<&C::GetTabValue>(L"GetTabValue", 0x107),
        DispatchMethod<&C::GetTabLabel>(L"GetTabLabel", 0x108),
        DispatchMethod<&C::ShowTab>(L"ShowTab", 0x109),
        DispatchMethod<&C::GetPageCount>(L"GetPageCount", 0x10A),
        DispatchMethod<&C::GetPageLabel>(L"GetPageLabel", 0x10B),
        DispatchMethod<&C::ShowPage>(L"ShowPage", 0x10C),
        DispatchMethod<&C::GetPageIndex>(L"GetPageIndex", 0x10D),
        DispatchMethod<&C::GetWindowHeight>(L"GetWindowHeight", 0x10E),
        DispatchMethod<&C::GetVersionText>(L"GetVersionText", 0x10F),
        DispatchMethod<&C::GetBuildText>(L"GetBuildText", 0x110),
        DispatchMethod<&C::RunCommand>(L"RunCommand", 0x111),
        DispatchMethod<&C::SetOptionFlag>(L"SetOptionFlag", 0x112),
        DispatchMethod<&C::GetOptionFlag>(L"GetOptionFlag", 0x113),
    };
    return members;
}

// Gives an output a defined value before anything can fail, and reports a null pointer as false so
// that a caller can return E_POINTER.
template <class Value>
bool Clear(Value* value, Value initial = {}) {
    if (value)
        *value = initial;
    return value != nullptr;
}

}  // namespace

LONG GetModuleLockCount() { return g_locks; }

CViewerControl::CViewerControl() { ++g_locks; }

// The count drops after Close, so the module still counts as in use while the viewer and its
// window go down.
CViewerControl::~CViewerControl() {
    Close();
    --g_locks;
}

// --- Calls by name ---

HRESULT CViewerControl::GetTypeInfoCount(UINT* count) { return Clear(count) ? S_OK : E_POINTER; }

// There is no type information, as a count of 0 from GetTypeInfoCount says, so no index is valid.
HRESULT CViewerControl::GetTypeInfo(UINT, LCID, ITypeInfo** info) {
    Clear(info);
    return DISP_E_BADINDEX;
}

HRESULT CViewerControl::GetIDsOfNames(const IID&, LPOLESTR* names, UINT count, LCID, DISPID* ids) {
    return GetMembers().GetIDsOfNames(names, count, ids);
}

HRESULT CViewerControl::Invoke(DISPID id, const IID&, LCID, WORD flags, DISPPARAMS* arguments, VARIANT* result, EXCEPINFO*,
                               UINT* wrongArgument) {
    return GetMembers().Invoke(static_cast<IViewerControl*>(this), id, flags, arguments, result, wrongArgument);
}

// --- The window ---

HRESULT CViewerControl::Open(HWND parent, const RECT* place) {
    if (!IsWindow(parent))
        return E_INVALIDARG;
    // A second call leaves the first window alone and says so with S_FALSE.
    if (m_window)
        return S_FALSE;
    RECT client;
    GetClientRect(parent, &client);
    if (!MakeWindow(L"ViewerControl", 0, 0, "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, place ? *place : client, parent))
        return E_FAIL;
    // With this option the bare window is the whole result, and a pending path is not opened
    // either.
    if (m_host.GetOptions() & STATE_NO_VIEWER)
        return S_OK;
    if (!m_host.Start(m_window)) {
        Close();
        return E_FAIL;
    }
    // This takes a path set before there was a viewer. Open's result covers window and viewer, not
    // whether this document opens.
    if (!m_pendingPath.IsEmpty())
        m_host.OpenDocument(m_pendingPath);
    return S_OK;
}

HRESULT CViewerControl::GetWindow(HWND* window) { return Clear(window, m_window) ? S_OK : E_POINTER; }

// The viewer goes first, while the window it was started in still exists. DestroyWindow then sends
// WM_DESTROY, which calls Shutdown again, and the destructor calls Close once more, so both have
// to bear repeated calls.
HRESULT CViewerControl::Close() {
    m_host.Shutdown();
    if (m_window)
        DestroyWindow(m_window);
    return S_OK;
}

// WM_DESTROY also arrives when the parent window is destroyed without a call to Close, so the
// viewer is shut down here too.
LRESULT CViewerControl::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_SIZE)
        m_host.OnSize();
    else if (message == WM_DESTROY)
        m_host.Shutdown();
    else if (message == WM_SETFOCUS && m_host.GetFrameWindow())
        SetFocus(m_host.GetFrameWindow());
    return CallDefault(message, wParam, lParam);
}

// --- Documents ---

HRESULT CViewerControl::Ask(UINT message, WPARAM wParam, LPARAM lParam) {
    if (!m_host.IsViewerWindowReady())
        return S_FALSE;
    // SendMessageW returns only after the frame has handled the message, so lParam may point to a
    // caller's output or a local variable.
    return static_cast<HRESULT>(SendMessageW(m_host.GetFrameWindow(), message, wParam, lParam));
}

HRESULT CViewerControl::GetDocumentPath(BSTR* path) {
    if (!path)
        return E_POINTER;
    // Until the host has a path of its own, the one set for later is the answer.
    const CTextString& opened = m_host.GetDocumentPath();
    *path = ToBstr((opened.IsEmpty() ? m_pendingPath : opened).GetString());
    return S_OK;
}

// Nothing is loaded here: Open reads the path when it starts the viewer, so setting it later does
// not change the shown document.
HRESULT CViewerControl::SetDocumentPath(BSTR path) {
    m_pendingPath = ToText(path);
    return S_OK;
}

HRESULT CViewerControl::OpenDocument(BSTR path, VARIANT_BOOL, VARIANT_BOOL, VARIANT_BOOL, BSTR) {
    return m_host.OpenDocument(ToText(path)) ? S_OK : E_FAIL;
}

HRESULT CViewerControl::SaveDocument(BSTR path, VARIANT_BOOL saveAs, BSTR extra) {
    if (!m_host.IsViewerWindowReady())
        return S_FALSE;
    const HWND frame = m_host.GetFrameWindow();
    // saveAs wins over a given path: the frame then gets the save-as command, and path and extra
    // are left out. An empty path without saveAs means a plain save.
    if (saveAs || ToText(path).empty()) {
        PostMessageW(frame, WM_COMMAND, saveAs ? CMD_FILE_SAVE_AS : CMD_FILE_SAVE, 0);
        return S_OK;
    }
    auto request = std::make_unique<CDocumentOpenRequest>();
    request->m_path = ToText(path);
    request->m_extraText = ToText(extra);
    // Ownership moves to the receiver only if the message was queued; otherwise request frees the
    // object on return.
    if (PostMessageW(frame, FRM_SAVE_ACTIVE_AS, 0, reinterpret_cast<LPARAM>(request.get())))
        request.release();
    return S_OK;
}

HRESULT CViewerControl::CloseActiveDocument() {
    if (!m_host.WaitForFrame())
        return E_FAIL;
    PostMessageW(m_host.GetFrameWindow(), FRM_CLOSE_ACTIVE_DOCUMENT, 0, 0);
    return S_OK;
}

HRESULT CViewerControl::RunCommand(LONG command) { return SendCommand(static_cast<UINT>(command)); }

HRESULT CViewerControl::RunViewCommand(LONG command) {
    constexpr UINT commands[] = {CMD_VIEW_TRANSITION, CMD_TOOL_ROTATE, CMD_TOOL_ZOOM, CMD_TOOL_BOX_ZOOM, CMD_TOOL_PAN};
    // 0 is CMD_VIEW_TRANSITION and 4 is CMD_TOOL_PAN; 5 or -1 sends nothing and gives S_FALSE.
    return command >= 0 && command < static_cast<LONG>(std::size(commands)) ? SendCommand(commands[command]) : S_FALSE;
}

HRESULT CViewerControl::SetViewPreset(LONG preset) {
    // The order is part of the interface and does not follow the names: 2 gives
    // CMD_STANDARD_VIEW_5 and 4 gives CMD_STANDARD_VIEW_3. The last valid preset is 8.
    constexpr UINT commands[] = {CMD_STANDARD_VIEW_1, CMD_STANDARD_VIEW_2, CMD_STANDARD_VIEW_5, CMD_STANDARD_VIEW_6, CMD_STANDARD_VIEW_3,
                                 CMD_STANDARD_VIEW_4, CMD_STANDARD_VIEW_7, CMD_VIEW_RESET,      CMD_VIEW_TRANSITION};
    return preset >= 0 && preset < static_cast<LONG>(std::size(commands)) ? SendCommand(commands[preset]) : S_FALSE;
}

HRESULT CViewerControl::ClearSelection() { return Ask(FRM_CLEAR_SELECTION, 0, 0); }

// --- Tabs and pages ---

HRESULT CViewerControl::GetTabValue(LONG* count) {
    // Ask returns S_FALSE without a ready viewer, so the output is cleared first and then holds 0,
    // not garbage.
    return Clear(count) ? Ask(FRM_GET_CURRENT_TAB, 0, reinterpret_cast<LPARAM>(count)) : E_POINTER;
}

HRESULT CViewerControl::GetTabLabel(LONG index, BSTR* label) {
    return Clear(label) ? Ask(FRM_GET_TAB_LABEL, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(label)) : E_POINTER;
}

HRESULT CViewerControl::ShowTab(LONG index) { return Ask(FRM_SHOW_PAGE, static_cast<WPARAM>(index), 0); }

HRESULT CViewerControl::GetPageCount(LONG* count) {
    return Clear(count) ? Ask(FRM_GET_PAGE_COUNT, 0, reinterpret_cast<LPARAM>(count)) : E_POINTER;
}

HRESULT CViewerControl::GetPageLabel(LONG index, BSTR* label) {
    return Clear(label) ? Ask(FRM_GET_PAGE_LABEL, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(label)) : E_POINTER;
}

HRESULT CViewerControl::ShowPage(LONG index) { return Ask(FRM_SHOW_PAGE_KIND1, static_cast<WPARAM>(index), 0); }

HRESULT CViewerControl::GetPageIndex(LONG* index) {
    // Starting from -1 keeps an unanswered call apart from index 0.
    return Clear(index, LONG{-1}) ? Ask(FRM_GET_PAGE_INDEX, 0, reinterpret_cast<LPARAM>(index)) : E_POINTER;
}

// --- Itself ---

HRESULT CViewerControl::GetWindowWidth(LONG* width) {
    // A client area starts at 0, 0, so right is the width. Without a window GetClientRect fails
    // and the zeros set here give 0.
    RECT client{};
    GetClientRect(m_window, &client);
    return Clear(width, client.right) ? S_OK : E_POINTER;
}

HRESULT CViewerControl::GetWindowHeight(LONG* height) {
    RECT client{};
    GetClientRect(m_window, &client);
    return Clear(height, client.bottom) ? S_OK : E_POINTER;
}

HRESULT CViewerControl::GetVersionText(BSTR* text) {
    if (text)
        *text = SysAllocString(kVersion);
    return S_OK;
}

HRESULT CViewerControl::GetBuildText(BSTR* text) {
    if (text)
        *text = SysAllocString(kBuild);
    return S_OK;
}

HRESULT CViewerControl::GetOptionBits(LONG* bits) { return Clear(bits, static_cast<LONG>(m_host.GetOptions())) ? S_OK : E_POINTER; }

HRESULT CViewerControl::SetOptionBits(LONG bits) {
    m_host.SetOptions(static_cast<DWORD>(bits));
    return S_OK;
}

HRESULT CViewerControl::SetOptionFlag(LONG mask, VARIANT_BOOL on) {
    const DWORD bits = m_host.GetOptions(), changed = static_cast<DWORD>(mask);
    // With bits 6 and mask 3, on gives 7 and off gives 4.
    m_host.SetOptions(on ? bits | changed : bits & ~changed);
    return S_OK;
}

HRESULT CViewerControl::GetOptionFlag(LONG mask, VARIANT_BOOL* on) {
    return Clear(on, (m_host.GetOptions() & static_cast<DWORD>(mask)) ? VARIANT_TRUE : VARIANT_FALSE) ? S_OK : E_POINTER;
}

HRESULT CViewerControl::GetColour(int option, OLE_COLOR* colour) {
    return Clear(colour) ? Ask(FRM_GET_SET_OPTION, static_cast<WPARAM>(option), reinterpret_cast<LPARAM>(colour)) : E_POINTER;
}

// --- Events ---

HRESULT CViewerControl::EnumConnectionPoints(IEnumConnectionPoints** points) { return EnumeratePoints({&m_events}, points); }

HRESULT CViewerControl::FindConnectionPoint(const IID& iid, IConnectionPoint** point) {
    if (!Clear(point))
        return E_POINTER;
    if (iid != DIID_ViewerEvents)
        return CONNECT_E_NOCONNECTION;
    // The pointer handed out counts as a reference, which the caller releases.
    m_events.AddRef();
    *point = &m_events;
    return S_OK;
}

void CViewerControl::Fire(DISPID event, std::initializer_list<CVariant> arguments) {
    const CComPtr<IViewerControl> alive(this);  // a sink may let go of the control
    // Declared after alive and so ended before it: the scope refers to m_host, which may go with
    // the last reference.
    const CViewerHost::CEventScope scope(m_host);
    // DISPPARAMS wants the last argument first: OnItemClicked's text, x, y is sent as y, x, text.
    std::vector<CVariant> values(std::rbegin(arguments), std::rend(arguments));
    DISPPARAMS parameters{values.data(), nullptr, static_cast<UINT>(values.size()), 0};
    m_events.Fire(event, &parameters);
}

void CViewerControl::OnItemClicked(const CTextString& text, int x, int y) {
    Fire(EVENT_ITEM_CLICKED, {text.GetText(), LONG{x}, LONG{y}});
}
void CViewerControl::OnItemHover(const CTextString& text, int x, int y) {
    Fire(EVENT_ITEM_HOVER, {text.GetText(), LONG{x}, LONG{y}});
}
void CViewerControl::OnTextNotice(const CTextString& text) { Fire(EVENT_TEXT_NOTICE, {text.GetText()}); }
void CViewerControl::OnNotice() { Fire(EVENT_NOTICE, {}); }
void CViewerControl::OnValueNotice(const CTextString& text1, int value, const CTextString& text2) {
    Fire(EVENT_VALUE_NOTICE, {text1.GetText(), LONG{value}, text2.GetText()});
}
void CViewerControl::OnValueNotice2(const CTextString& text1, int value, const CTextString& text2) {
    Fire(EVENT_VALUE_NOTICE2, {text1.GetText(), LONG{value}, text2.GetText()});
}
void CViewerControl::OnPrintNotice(const CTextString& text) { Fire(EVENT_PRINT_NOTICE, {text.GetText()}); }
void CViewerControl::OnPrintNotice2(const CTextString& text) { Fire(EVENT_PRINT_NOTICE2, {text.GetText()}); }
void CViewerControl::OnFrameNotice() { Fire(EVENT_FRAME_NOTICE, {}); }
