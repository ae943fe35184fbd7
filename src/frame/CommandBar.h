// The menu as a row of buttons, for frames that lie inside another program's window and have no menu line of their own.
#pragma once

#include "platform/kernel/Types.h"

struct NMHDR;
struct MSG;

class CCommandBar {
public:
    // frame gets the commands.
    HWND Create(HWND parent, HWND frame);
    HWND GetWindow() const { return m_window; }
    // The menu stays the caller's.
    bool BindMenu(HMENU menu);
    // True for notifications of the bar, which it has dealt with.
    bool OnNotify(const NMHDR* header);
    // Alt with the letter of a menu opens it.
    bool PreTranslateMessage(const MSG& message);

private:
    void Track(int button);
    static LRESULT CALLBACK FollowPointer(int code, WPARAM wParam, LPARAM lParam);
    int FindButton(POINT desktop) const;

    HWND m_window = nullptr, m_frame = nullptr;
    HMENU m_menu = nullptr;
    int m_open = -1, m_next = -1;  // the button whose menu is open, and the one that follows
};
