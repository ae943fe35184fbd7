// The object behind the control's interfaces.
#pragma once

#include "control/ViewerControl.h"
#include "control/ViewerHost.h"
#include "core/FrameMessages.h"
#include "core/HostNotifier.h"
#include "core/OptionIds.h"
#include "core/WindowObject.h"
#include "platform/ole/Connections.h"

// The window and notifier bases are private, so callers reach the object only through its COM
// interfaces; window messages and viewer events arrive as overrides below.
class CViewerControl final : public CComObject<IViewerControl, IControlWindow, IConnectionPointContainer>,
                             private CWindowObject,
                             private CHostNotifier {
public:
    CViewerControl();

    // --- IDispatch ---
    HRESULT GetTypeInfoCount(UINT* count) override;
    HRESULT GetTypeInfo(UINT index, LCID locale, ITypeInfo** info) override;
    HRESULT GetIDsOfNames(const IID& reserved, LPOLESTR* names, UINT count, LCID locale, DISPID* ids) override;
    HRESULT Invoke(DISPID id, const IID& reserved, LCID locale, WORD flags, DISPPARAMS* arguments, VARIANT* result,
                   EXCEPINFO* exception, UINT* wrongArgument) override;

    // --- IViewerControl ---
    HRESULT GetDocumentPath(BSTR* path) override;
    HRESULT SetDocumentPath(BSTR path) override;
    HRESULT OpenDocument(BSTR path, VARIANT_BOOL flag1, VARIANT_BOOL flag2, VARIANT_BOOL flag3, BSTR extra) override;
    // S_OK does not mean that the document is saved: the frame does the work later.
    HRESULT SaveDocument(BSTR path, VARIANT_BOOL saveAs, BSTR extra) override;
    HRESULT CloseActiveDocument() override;
    // command is an index from 0 to 4 into a fixed list, while RunCommand takes the command id
    // itself.
    HRESULT RunViewCommand(LONG command) override;
    HRESULT SetViewPreset(LONG preset) override;
    HRESULT ClearSelection() override;
    HRESULT GetWindowWidth(LONG* width) override;
    HRESULT GetOptionBits(LONG* bits) override;
    HRESULT SetOptionBits(LONG bits) override;
    HRESULT GetTabValue(LONG* count) override;
    HRESULT GetTabLabel(LONG index, BSTR* label) override;
    HRESULT ShowTab(LONG index) override;
    HRESULT GetPageCount(LONG* count) override;
    HRESULT GetPageLabel(LONG index, BSTR* label) override;
    HRESULT ShowPage(LONG index) override;
    HRESULT GetPageIndex(LONG* index) override;
    HRESULT GetWindowHeight(LONG* height) override;
    HRESULT GetVersionText(BSTR* text) override;
    HRESULT GetBuildText(BSTR* text) override;
    HRESULT RunCommand(LONG command) override;
    HRESULT SetOptionFlag(LONG mask, VARIANT_BOOL on) override;
    // One set bit is enough: with mask 3 and option bits 2 the answer is VARIANT_TRUE.
    HRESULT GetOptionFlag(LONG mask, VARIANT_BOOL* on) override;
    // The numbers cross: Colour1 stands for OPT_COLOUR_2 and Colour2 for OPT_COLOUR_1. Getter and
    // setter of a colour have to name the same option.
    HRESULT GetColour1(OLE_COLOR* colour) override { return GetColour(OPT_COLOUR_2, colour); }
    HRESULT SetColour1(OLE_COLOR colour) override { return SetColour(OPT_COLOUR_2, colour); }
    HRESULT GetColour2(OLE_COLOR* colour) override { return GetColour(OPT_COLOUR_1, colour); }
    HRESULT SetColour2(OLE_COLOR colour) override { return SetColour(OPT_COLOUR_1, colour); }
    HRESULT GetColour3(OLE_COLOR* colour) override { return GetColour(OPT_COLOUR_3, colour); }
    HRESULT SetColour3(OLE_COLOR colour) override { return SetColour(OPT_COLOUR_3, colour); }

    // --- IControlWindow ---
    HRESULT Open(HWND parent, const RECT* place) override;
    HRESULT GetWindow(HWND* window) override;
    // Also called by the destructor and by a failed Open, so it has to work without a running
    // viewer.
    HRESULT Close() override;

    // --- IConnectionPointContainer ---
    HRESULT EnumConnectionPoints(IEnumConnectionPoints** points) override;
    HRESULT FindConnectionPoint(const IID& iid, IConnectionPoint** point) override;

private:
    // Private, so that the object cannot be deleted directly or live on the stack; its life ends
    // with the last reference.
    ~CViewerControl() override;
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

    // --- CHostNotifier, on the viewer's thread ---
    void OnItemClicked(const CTextString& text, int x, int y) override;
    void OnItemHover(const CTextString& text, int x, int y) override;
    void OnTextNotice(const CTextString& text) override;
    void OnNotice() override;
    void OnValueNotice(const CTextString& text1, int value, const CTextString& text2) override;
    void OnValueNotice2(const CTextString& text1, int value, const CTextString& text2) override;
    void OnPrintNotice(const CTextString& text) override;
    void OnPrintNotice2(const CTextString& text) override;
    void OnFrameNotice() override;
    // Takes the arguments in the order the event declares them and turns them round for the sinks.
    void Fire(DISPID event, std::initializer_list<CVariant> arguments);

    // Sends a message to the frame when a document is ready; its answer is the result.
    HRESULT Ask(UINT message, WPARAM wParam, LPARAM lParam);
    HRESULT GetColour(int option, OLE_COLOR* colour);
    HRESULT SetColour(int option, OLE_COLOR colour) {
        // The plain option number reads and the next one writes, so 1 is added here. The address
        // of the parameter will do, since Ask waits for the answer.
        return Ask(FRM_GET_SET_OPTION, static_cast<WPARAM>(option) + 1, reinterpret_cast<LPARAM>(&colour));
    }
    HRESULT SendCommand(UINT command) { return Ask(WM_COMMAND, command, 0); }

    CEventPoint m_events{this, DIID_ViewerEvents};
    // Declared after m_events and so destroyed before it: the event point still exists while the
    // host goes down.
    CViewerHost m_host{this};
    // Set by SetDocumentPath, opened by Open, and reported by GetDocumentPath while the host has
    // no path.
    CTextString m_pendingPath;
};

// Objects and locks that keep the module in use.
LONG GetModuleLockCount();
