// The viewer as a control: what host programs include, besides the platform's headers.
//
// A host creates the object by its class id, opens it in one of its windows, and drives it through IViewerControl or by
// name. Every call comes back when the viewer has done it; while it waits, the host's thread goes on answering messages.
// Events come on the thread that has connected the sink.
#pragma once

#include "platform/ole/Automation.h"

inline constexpr GUID CLSID_ViewerControl{0x7A3D5C10, 0x52E4, 0x4B1F, {0x9C, 0x0E, 0x35, 0xB8, 0x61, 0xD2, 0x4A, 0x01}};
// The event interface; its calls come by the numbers below.
inline constexpr GUID DIID_ViewerEvents{0x7A3D5C12, 0x52E4, 0x4B1F, {0x9C, 0x0E, 0x35, 0xB8, 0x61, 0xD2, 0x4A, 0x01}};
constexpr DISPID EVENT_ITEM_CLICKED = 1;   // text, x, y
constexpr DISPID EVENT_ITEM_HOVER = 2;     // text, x, y
constexpr DISPID EVENT_TEXT_NOTICE = 3;    // text
constexpr DISPID EVENT_NOTICE = 4;
constexpr DISPID EVENT_VALUE_NOTICE = 5;   // text, number, text: a file that could not be opened, why, what was shown
constexpr DISPID EVENT_VALUE_NOTICE2 = 6;  // text, number, text
constexpr DISPID EVENT_PRINT_NOTICE = 7;   // text
constexpr DISPID EVENT_PRINT_NOTICE2 = 8;  // text
constexpr DISPID EVENT_FRAME_NOTICE = 9;

// S_FALSE: there is no viewer yet, or no document that could answer; results then are 0, -1 or empty.
struct IViewerControl : IDispatch {
    using Parent = IDispatch;
    static constexpr GUID kIid{0x7A3D5C11, 0x52E4, 0x4B1F, {0x9C, 0x0E, 0x35, 0xB8, 0x61, 0xD2, 0x4A, 0x01}};

    virtual HRESULT GetDocumentPath(BSTR* path) = 0;
    virtual HRESULT SetDocumentPath(BSTR path) = 0;  // is opened with the window
    virtual HRESULT OpenDocument(BSTR path, VARIANT_BOOL flag1, VARIANT_BOOL flag2, VARIANT_BOOL flag3, BSTR extra) = 0;
    // An empty path: where it came from.
    virtual HRESULT SaveDocument(BSTR path, VARIANT_BOOL saveAs, BSTR extra) = 0;
    virtual HRESULT CloseActiveDocument() = 0;
    virtual HRESULT RunViewCommand(LONG command) = 0;  // 0 home, 1 rotate, 2 zoom, 3 zoom to a box, 4 move
    virtual HRESULT SetViewPreset(LONG preset) = 0;    // 0 front, back, top, bottom, left, right, 6 isometric, 7 fit, 8 home
    virtual HRESULT ClearSelection() = 0;
    virtual HRESULT GetWindowWidth(LONG* width) = 0;
    // --- What the viewer shows: 0x10 menu, bars and side pane; 0x80000 no toolbars; 0x100000 no status bar ---
    virtual HRESULT GetOptionBits(LONG* bits) = 0;
    virtual HRESULT SetOptionBits(LONG bits) = 0;
    // --- Tabs of models, pages of page documents ---
    virtual HRESULT GetTabValue(LONG* count) = 0;
    virtual HRESULT GetTabLabel(LONG index, BSTR* label) = 0;
    virtual HRESULT ShowTab(LONG index) = 0;
    virtual HRESULT GetPageCount(LONG* count) = 0;
    virtual HRESULT GetPageLabel(LONG index, BSTR* label) = 0;
    virtual HRESULT ShowPage(LONG index) = 0;
    virtual HRESULT GetPageIndex(LONG* index) = 0;
    virtual HRESULT GetWindowHeight(LONG* height) = 0;
    virtual HRESULT GetVersionText(BSTR* text) = 0;
    virtual HRESULT GetBuildText(BSTR* text) = 0;
    virtual HRESULT RunCommand(LONG command) = 0;  // one of the program's menu
    virtual HRESULT SetOptionFlag(LONG mask, VARIANT_BOOL on) = 0;
    virtual HRESULT GetOptionFlag(LONG mask, VARIANT_BOOL* on) = 0;
    // --- Colours as 0xBBGGRR: background, highlight, around pages ---
    virtual HRESULT GetColour1(OLE_COLOR* colour) = 0;
    virtual HRESULT SetColour1(OLE_COLOR colour) = 0;
    virtual HRESULT GetColour2(OLE_COLOR* colour) = 0;
    virtual HRESULT SetColour2(OLE_COLOR colour) = 0;
    virtual HRESULT GetColour3(OLE_COLOR* colour) = 0;
    virtual HRESULT SetColour3(OLE_COLOR colour) = 0;
};

// How the control comes into a window of the host, and leaves it.
struct IControlWindow : IUnknown {
    using Parent = IUnknown;
    static constexpr GUID kIid{0x7A3D5C13, 0x52E4, 0x4B1F, {0x9C, 0x0E, 0x35, 0xB8, 0x61, 0xD2, 0x4A, 0x01}};
    virtual HRESULT Open(HWND parent, const RECT* place) = 0;
    virtual HRESULT GetWindow(HWND* window) = 0;  // null while it is closed
    // Waits until the viewer has ended, except inside one of its events.
    virtual HRESULT Close() = 0;
};
