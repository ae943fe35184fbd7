// A window whose messages go to an object. The object makes its window, and outlives it or ends with it.
#pragma once

#include "libs/foundation/TextString.h"
#include "platform/user/User.h"

class CWindowObject {
public:
    CWindowObject() = default;
    virtual ~CWindowObject();
    CWindowObject(const CWindowObject&) = delete;
    CWindowObject& operator=(const CWindowObject&) = delete;

    HWND GetWindow() const { return m_window; }

protected:
    // The class is registered when its first window is made.
    bool MakeWindow(const wchar_t* className, UINT classStyle, DWORD exStyle, const CTextString& title, DWORD style,
                    const RECT& place, HWND parent, UINT_PTR idOrMenu = 0);
    virtual LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) { return CallDefault(message, wParam, lParam); }
    // For what the object leaves alone.
    virtual LRESULT CallDefault(UINT message, WPARAM wParam, LPARAM lParam) {
        return DefWindowProcW(m_window, message, wParam, lParam);
    }
    // The window has got its last message, and nothing of the object runs any more: it may delete itself.
    virtual void OnWindowGone() {}

    HWND m_window = nullptr;

private:
    static LRESULT CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    int m_depth = 0;  // of messages within messages
    bool m_isGone = false;
};
