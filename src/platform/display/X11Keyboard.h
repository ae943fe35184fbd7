// What a key of the X server means here: a virtual-key number, and the character that the layout gives for
// it.
#pragma once

#include <xkbcommon/xkbcommon-compose.h>
#include <xkbcommon/xkbcommon.h>

#include "platform/display/X11Connection.h"

struct CKeyMeaning {
    UINT key = 0;           // virtual-key number, 0 for a key without one
    wchar_t character = 0;  // 0 for none
};

class CX11Keyboard {
public:
    explicit CX11Keyboard(CX11Connection& connection);
    ~CX11Keyboard();
    CX11Keyboard(const CX11Keyboard&) = delete;
    CX11Keyboard& operator=(const CX11Keyboard&) = delete;

    // state: modifiers and layout as they stand in the event.
    CKeyMeaning Translate(xcb_keycode_t code, uint16_t state, bool down);
    // True when the event was about the keyboard itself.
    bool HandleEvent(const xcb_generic_event_t* event);

private:
    void Load();

    CX11Connection& m_connection;
    uint8_t m_firstEvent = 0;
    xkb_context* m_context = nullptr;
    xkb_keymap* m_keymap = nullptr;
    xkb_state* m_state = nullptr;
    xkb_compose_table* m_composeTable = nullptr;
    xkb_compose_state* m_compose = nullptr;  // dead keys
};

// The virtual-key number of a symbol as it stands on the key, without modifiers; 0 when it has none.
UINT KeyOfSymbol(xkb_keysym_t symbol);
// By the place of the key on a keyboard with the U.S. layout, for layouts with other letters.
UINT KeyOfPlace(xcb_keycode_t code);
