// The object behind the window of a control: it comes with the window's first message and goes after its
// last.
//
// Whatever a control tells its parent may end in anything: changed items, a closed dialog, this very window
// gone. So every notification is the last thing that a control does with what it knows, or it looks at
// IsAlive and fetches its items anew.
#pragma once

#include <string>
#include <utility>

#include "platform/gdi/ImageList.h"
#include "platform/user/User.h"

class CControlWindow {
public:
    CControlWindow(const CControlWindow&) = delete;
    CControlWindow& operator=(const CControlWindow&) = delete;

    template <class T>
    static void Register(LPCWSTR name, UINT classStyle = CS_DBLCLKS) {
        RegisterClassOf(name, classStyle, &Procedure<T>);
    }

protected:
    CControlWindow() = default;
    virtual ~CControlWindow() = default;

    // Answers for messages that a control does not know better.
    virtual LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam);
    // Draws everything into a context whose origin is the client area's.
    virtual void Paint(HDC dc, const RECT& client) = 0;
    virtual void OnFontChanged() {}
    // The pointer came or went.
    virtual void OnHotChanged() { Invalidate(); }
    // False when the key means nothing here.
    virtual bool OnKey(UINT /*key*/) { return false; }
    virtual void OnCharacter(wchar_t /*character*/) {}

    bool IsAlive() const { return m_window != nullptr; }
    DWORD GetStyle() const { return static_cast<DWORD>(GetWindowLongW(m_window, GWL_STYLE)); }
    bool HasStyle(DWORD bits) const { return (GetStyle() & bits) == bits; }
    int GetId() const { return GetDlgCtrlID(m_window); }
    RECT GetClient() const;
    HFONT GetFont() const { return m_font; }
    int GetTextWidth(const std::wstring& text) const;
    POINT GetPointer() const;  // in client coordinates
    bool IsFocused() const { return m_focused; }
    // The mark of the focus shows only for people who use the keyboard.
    bool ShowsFocusMark() const;
    bool IsHot() const { return m_hot; }
    // DT_HIDEPREFIX until a person has pressed Alt.
    UINT GetLetterFormat() const { return m_showsLetters ? 0 : DT_HIDEPREFIX; }
    void Invalidate() const { InvalidateRect(m_window, nullptr, FALSE); }
    void Invalidate(const RECT& rect) const { InvalidateRect(m_window, &rect, FALSE); }

    // WM_COMMAND with this notification code.
    void TellCommand(UINT code) const;
    // WM_NOTIFY; fills the header.
    LRESULT TellNotify(int code, NMHDR* header) const;
    LRESULT TellNotify(int code) const;
    // Asks the parent for colours with a WM_CTLCOLOR message: text and background colour are set in the
    // context, and the answer is the brush for the background.
    HBRUSH AskColours(HDC dc, UINT message) const;

    HWND m_window = nullptr;

private:
    using FProcedure = LRESULT(CALLBACK*)(HWND, UINT, WPARAM, LPARAM);
    static void RegisterClassOf(LPCWSTR name, UINT classStyle, FProcedure procedure);
    static LRESULT Dispatch(CControlWindow* control, HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    // Null when the object is gone already, or not there yet.
    static CControlWindow* Find(HWND window, bool* isNew);
    static void Attach(HWND window, CControlWindow* control);

    template <class T>
    static LRESULT CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        bool isNew = false;
        CControlWindow* control = Find(window, &isNew);
        if (isNew) {
            control = new T;
            Attach(window, control);
        }
        return control ? Dispatch(control, window, message, wParam, lParam)
                       : DefWindowProcW(window, message, wParam, lParam);
    }

    LRESULT OnPaint(HDC given);
    void PaintBorder() const;

    HFONT m_font = nullptr;
    int m_depth = 0;  // messages being handled
    bool m_focused = false, m_hot = false, m_showsLetters = false;
};

// The text of any window, of any length.
std::wstring GetTextOf(HWND window);

// Selects an object into a context for as long as this lives.
class CSelectedObject {
public:
    CSelectedObject(HDC dc, HGDIOBJ object) : m_dc(dc), m_previous(SelectObject(dc, object)) {}
    ~CSelectedObject() { SelectObject(m_dc, m_previous); }
    CSelectedObject(const CSelectedObject&) = delete;
    CSelectedObject& operator=(const CSelectedObject&) = delete;

private:
    HDC m_dc;
    HGDIOBJ m_previous;
};
