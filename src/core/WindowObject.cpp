/*
 * Ties a Win32 window to a C++ object. MakeWindow leaves the object in a thread-local pointer, the
 * first message to reach Procedure moves it into the window's user data, and later messages find
 * it there. Procedure also counts nested messages, so that OnWindowGone waits for the outermost
 * one to finish.
 */
#include "core/WindowObject.h"

#include <utility>

#include "platform/gdi/Images.h"

namespace {
thread_local CWindowObject* t_beingMade = nullptr;
}

CWindowObject::~CWindowObject() {
    if (!m_window)
        return;
    // The derived part is already destroyed here, so the messages sent by DestroyWindow must find
    // no object and go to DefWindowProcW.
    SetWindowLongPtrW(m_window, GWLP_USERDATA, 0);
    DestroyWindow(m_window);
}

bool CWindowObject::MakeWindow(const wchar_t* className, UINT classStyle, DWORD exStyle, const CTextString& title, DWORD style,
                               const RECT& place, HWND parent, UINT_PTR idOrMenu) {
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    if (!GetClassInfoExW(nullptr, className, &entry)) {
        entry.style = classStyle;
        entry.lpfnWndProc = Procedure;
        entry.hCursor = LoadCursorW(nullptr, IDC_ARROW);
        entry.lpszClassName = className;
        RegisterClassExW(&entry);
    }
    t_beingMade = this;
    CreateWindowExW(exStyle, className, title.GetText(), style, place.left, place.top, place.right - place.left, place.bottom - place.top,
                    parent, reinterpret_cast<HMENU>(idOrMenu), nullptr, nullptr);
    t_beingMade = nullptr;
    return m_window != nullptr;
}

LRESULT CALLBACK CWindowObject::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* object = reinterpret_cast<CWindowObject*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    if (!object && t_beingMade) {
        // Emptied before OnMessage runs, so that a child window made by that handler cannot claim
        // the same object.
        object = std::exchange(t_beingMade, nullptr);
        object->m_window = window;
        object->m_isGone = false;
        SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(object));
    }
    if (!object)
        return DefWindowProcW(window, message, wParam, lParam);
    ++object->m_depth;
    const LRESULT result = object->OnMessage(message, wParam, lParam);
    object->m_isGone |= message == WM_NCDESTROY;
    // If a handler destroys its window, WM_NCDESTROY runs at depth 2 and only sets the flag; the
    // handler's own return to 0 calls OnWindowGone. The object may be deleted there, so only the
    // local result is used afterwards.
    if (--object->m_depth == 0 && object->m_isGone) {
        object->m_window = nullptr;
        object->OnWindowGone();
    }
    return result;
}
