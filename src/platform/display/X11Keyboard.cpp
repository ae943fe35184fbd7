/*
 * Translates key codes of the X server into virtual-key numbers and characters, with xkbcommon
 * holding the layout. Load fetches the keymap and is run again whenever HandleEvent sees that the
 * keyboard has changed. Translate takes modifiers and layout from each event, so nothing about
 * held keys is lost by a reload; only the compose state for dead keys lives on from one press to
 * the next. Without a keymap, keys are still named by their place.
 */
#include "platform/display/X11Keyboard.h"

#include <xkbcommon/xkbcommon-keysyms.h>
#include <xkbcommon/xkbcommon-x11.h>
// The word is a C++ keyword, so it is renamed for this one header only. Headers that use the
// keyword must stay outside the pair of lines.
#define explicit explicit_  // a field of the C header
#include <xcb/xkb.h>
#undef explicit

#include <algorithm>
#include <clocale>
#include <iterator>
#include <string_view>

namespace {

struct CSymbolKey {
    xkb_keysym_t symbol;
    UINT key;
};

// Left and right Shift, Control and Alt share a number. The names that the number block has
// without Num Lock, such as KP_Home, give the same keys as the separate block. Symbols that
// KeyOfSymbol works out by ranges are not listed.
constexpr CSymbolKey kSymbolKeys[] = {
    {XKB_KEY_BackSpace, 0x08},    {XKB_KEY_Tab, 0x09},          {XKB_KEY_ISO_Left_Tab, 0x09},
    {XKB_KEY_Clear, 0x0C},        {XKB_KEY_Return, 0x0D},       {XKB_KEY_KP_Enter, 0x0D},
    {XKB_KEY_Shift_L, 0x10},      {XKB_KEY_Shift_R, 0x10},      {XKB_KEY_Control_L, 0x11},
    {XKB_KEY_Control_R, 0x11},    {XKB_KEY_Alt_L, 0x12},        {XKB_KEY_Alt_R, 0x12},
    {XKB_KEY_Meta_L, 0x12},       {XKB_KEY_Meta_R, 0x12},       {XKB_KEY_Pause, 0x13},
    {XKB_KEY_Caps_Lock, 0x14},    {XKB_KEY_Escape, 0x1B},       {XKB_KEY_space, 0x20},
    {XKB_KEY_Prior, 0x21},        {XKB_KEY_KP_Prior, 0x21},     {XKB_KEY_Next, 0x22},
    {XKB_KEY_KP_Next, 0x22},      {XKB_KEY_End, 0x23},          {XKB_KEY_KP_End, 0x23},
    {XKB_KEY_Home, 0x24},         {XKB_KEY_KP_Home, 0x24},      {XKB_KEY_Left, 0x25},
    {XKB_KEY_KP_Left, 0x25},      {XKB_KEY_Up, 0x26},           {XKB_KEY_KP_Up, 0x26},
    {XKB_KEY_Right, 0x27},        {XKB_KEY_KP_Right, 0x27},     {XKB_KEY_Down, 0x28},
    {XKB_KEY_KP_Down, 0x28},      {XKB_KEY_Print, 0x2C},        {XKB_KEY_Insert, 0x2D},
    {XKB_KEY_KP_Insert, 0x2D},    {XKB_KEY_Delete, 0x2E},       {XKB_KEY_KP_Delete, 0x2E},
    {XKB_KEY_Super_L, 0x5B},      {XKB_KEY_Super_R, 0x5C},      {XKB_KEY_Menu, 0x5D},
    {XKB_KEY_KP_Begin, 0x0C},     {XKB_KEY_KP_Multiply, 0x6A},  {XKB_KEY_KP_Add, 0x6B},
    {XKB_KEY_KP_Separator, 0x6C}, {XKB_KEY_KP_Subtract, 0x6D},  {XKB_KEY_KP_Decimal, 0x6E},
    {XKB_KEY_KP_Divide, 0x6F},    {XKB_KEY_Num_Lock, 0x90},     {XKB_KEY_Scroll_Lock, 0x91},
    {XKB_KEY_semicolon, 0xBA},    {XKB_KEY_equal, 0xBB},        {XKB_KEY_plus, 0xBB},
    {XKB_KEY_comma, 0xBC},        {XKB_KEY_minus, 0xBD},        {XKB_KEY_period, 0xBE},
    {XKB_KEY_slash, 0xBF},        {XKB_KEY_grave, 0xC0},        {XKB_KEY_bracketleft, 0xDB},
    {XKB_KEY_backslash, 0xDC},    {XKB_KEY_bracketright, 0xDD}, {XKB_KEY_apostrophe, 0xDE},
    {XKB_KEY_less, 0xE2},
};

// Rows of a keyboard with the U.S. layout, from its first key on.
struct CKeyRow {
    // Key codes within a row follow each other without a gap, so the place in the string is the
    // distance from the first: 39 is the second key of the row from 38, the S.
    xcb_keycode_t first;
    std::string_view symbols;
};
constexpr CKeyRow kKeyRows[] = {
    {10, "1234567890-="}, {24, "qwertyuiop[]"}, {38, "asdfghjkl;'`"}, {51, "\\zxcvbnm,./"}};

}  // namespace

// Letters and digits have their ASCII codes as symbols and as virtual keys, except that small
// letters become capitals. The other ranges only shift: F5 is 0x70 + 4 = 0x74. Signs that need
// Shift on a U.S. keyboard, such as the exclamation mark, mostly give 0.
UINT KeyOfSymbol(xkb_keysym_t symbol) {
    if (symbol >= XKB_KEY_a && symbol <= XKB_KEY_z)
        return symbol - XKB_KEY_a + 'A';
    if ((symbol >= XKB_KEY_A && symbol <= XKB_KEY_Z) || (symbol >= XKB_KEY_0 && symbol <= XKB_KEY_9))
        return symbol;
    if (symbol >= XKB_KEY_F1 && symbol <= XKB_KEY_F24)
        return symbol - XKB_KEY_F1 + 0x70;
    if (symbol >= XKB_KEY_KP_0 && symbol <= XKB_KEY_KP_9)
        return symbol - XKB_KEY_KP_0 + 0x60;
    const auto* found = std::find_if(std::begin(kSymbolKeys), std::end(kSymbolKeys),
                                     [symbol](const CSymbolKey& entry) { return entry.symbol == symbol; });
    return found == std::end(kSymbolKeys) ? 0 : found->key;
}

// The cast is enough to make a symbol, since symbols of ASCII characters equal their codes. Keys
// outside the rows give 0.
UINT KeyOfPlace(xcb_keycode_t code) {
    for (const CKeyRow& row : kKeyRows)
        if (code >= row.first && code < row.first + row.symbols.size())
            return KeyOfSymbol(static_cast<unsigned char>(row.symbols[code - row.first]));
    return 0;
}

CX11Keyboard::CX11Keyboard(CX11Connection& connection) : m_connection(connection) {
    m_context = xkb_context_new(XKB_CONTEXT_NO_FLAGS);
    // 0 in m_firstEvent means that the server lacks the extension. Load and HandleEvent both go by
    // it, so it must be settled before Load.
    if (!xkb_x11_setup_xkb_extension(m_connection, XKB_X11_MIN_MAJOR_XKB_VERSION,
                                     XKB_X11_MIN_MINOR_XKB_VERSION, XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS,
                                     nullptr, nullptr, &m_firstEvent, nullptr))
        m_firstEvent = 0;
    else {
        // A key that is held down repeats its press only, without a release before each.
        constexpr uint32_t quietRepeat = XCB_XKB_PER_CLIENT_FLAG_DETECTABLE_AUTO_REPEAT;
        const auto cookie = xcb_xkb_per_client_flags(m_connection, XCB_XKB_ID_USE_CORE_KBD, quietRepeat,
                                                     quietRepeat, 0, 0, 0);
        // Nobody reads this reply, so it is dropped instead of waiting in the queue.
        xcb_discard_reply(m_connection, cookie.sequence);
        constexpr uint16_t events = XCB_XKB_EVENT_TYPE_NEW_KEYBOARD_NOTIFY | XCB_XKB_EVENT_TYPE_MAP_NOTIFY;
        constexpr uint16_t parts =
            XCB_XKB_MAP_PART_KEY_TYPES | XCB_XKB_MAP_PART_KEY_SYMS | XCB_XKB_MAP_PART_MODIFIER_MAP;
        xcb_xkb_select_events(m_connection, XCB_XKB_ID_USE_CORE_KBD, events, 0, events, parts, parts,
                              nullptr);
    }
    // With nullptr the locale is only asked for, not changed. Dead keys thus follow the locale
    // that is set when this object is made.
    const char* locale = std::setlocale(LC_CTYPE, nullptr);
    m_composeTable =
        xkb_compose_table_new_from_locale(m_context, locale ? locale : "C", XKB_COMPOSE_COMPILE_NO_FLAGS);
    // Without a table m_compose stays null, and Translate leaves dead keys uncombined.
    if (m_composeTable)
        m_compose = xkb_compose_state_new(m_composeTable, XKB_COMPOSE_STATE_NO_FLAGS);
    Load();
}

CX11Keyboard::~CX11Keyboard() {
    xkb_compose_state_unref(m_compose);
    xkb_compose_table_unref(m_composeTable);
    xkb_state_unref(m_state);
    xkb_keymap_unref(m_keymap);
    xkb_context_unref(m_context);
}

// Takes the server's own keymap if it can, else the default one of xkbcommon. If both fail,
// m_state stays null, which Translate allows for.
void CX11Keyboard::Load() {
    xkb_state_unref(m_state);
    xkb_keymap_unref(m_keymap);
    m_state = nullptr;
    m_keymap = nullptr;
    const int32_t device = m_firstEvent ? xkb_x11_get_core_keyboard_device_id(m_connection) : -1;
    if (device >= 0)
        m_keymap =
            xkb_x11_keymap_new_from_device(m_context, m_connection, device, XKB_KEYMAP_COMPILE_NO_FLAGS);
    if (!m_keymap)
        m_keymap = xkb_keymap_new_from_names(m_context, nullptr, XKB_KEYMAP_COMPILE_NO_FLAGS);
    if (m_keymap)
        m_state = xkb_state_new(m_keymap);
}

bool CX11Keyboard::HandleEvent(const xcb_generic_event_t* event) {
    const uint8_t type = event->response_type & 0x7F;
    // The test for 0 matters: X errors have type 0 and would otherwise pass as keyboard events.
    if (type != XCB_MAPPING_NOTIFY && (!m_firstEvent || type != m_firstEvent))
        return false;
    Load();
    return true;
}

CKeyMeaning CX11Keyboard::Translate(xcb_keycode_t code, uint16_t state, bool down) {
    CKeyMeaning meaning;
    meaning.key = KeyOfPlace(code);
    if (!m_state)
        return meaning;
    // Bits 13 and 14 of the state hold the layout, the low eight the modifiers. 0x2004 is Control
    // with the second layout.
    const xkb_layout_index_t layout = (state >> 13) & 3;
    xkb_state_update_mask(m_state, state & 0xFF, 0, 0, 0, 0, layout);
    const xkb_keysym_t symbol = xkb_state_key_get_one_sym(m_state, code);

    const xkb_keysym_t* plain = nullptr;
    const int count =
        xkb_keymap_key_get_syms_by_level(m_keymap, code, xkb_state_key_get_layout(m_state, code), 0, &plain);
    // The digits of the number block depend on Num Lock; all other keys are named by what stands on them.
    // Digits stay digits where the layout has them on the second level.
    UINT key = KeyOfSymbol(symbol);
    // Only 0x60 to 0x6E depend on Num Lock, so that range keeps the key found with modifiers.
    // Others are looked up again on the lowest level, where Shift has no effect.
    if (key < 0x60 || key > 0x6E) {
        key = count > 0 ? KeyOfSymbol(plain[0]) : 0;
        // On a French keyboard code 15 has a minus on its first level, yet it must be the 6, so
        // the digit row goes by place. So do letters without a number of their own, as on a
        // Russian layout, where code 24 becomes Q.
        if (!key || (code >= 10 && code <= 19))
            key = KeyOfPlace(code) ? KeyOfPlace(code) : key;
    }
    meaning.key = key;

    // With Control held, xkbcommon gives the control character, such as 1 for Ctrl+A.
    uint32_t character = xkb_state_key_get_utf32(m_state, code);
    // Only presses are fed, or the release of a dead key would count as a second key. Modifiers
    // are not accepted, so Shift may be pressed between a dead key and its letter.
    if (down && m_compose && xkb_compose_state_feed(m_compose, symbol) == XKB_COMPOSE_FEED_ACCEPTED) {
        switch (xkb_compose_state_get_status(m_compose)) {
            // The dead key itself gives no character yet; an acute followed by e then gives the
            // single letter é.
            case XKB_COMPOSE_COMPOSING:
                character = 0;
                break;
            case XKB_COMPOSE_COMPOSED:
                character = xkb_keysym_to_utf32(xkb_compose_state_get_one_sym(m_compose));
                xkb_compose_state_reset(m_compose);
                break;
            // The sequence led nowhere: the dead key is lost, and this key keeps its own
            // character.
            case XKB_COMPOSE_CANCELLED:
                xkb_compose_state_reset(m_compose);
                break;
            default:
                break;
        }
    }
    // Shift+Tab has a symbol of its own, but must give the same character as Tab.
    if (symbol == XKB_KEY_ISO_Left_Tab)
        character = '\t';
    if (key == 0x2E && character == 0x7F)  // Delete is no character
        character = 0;
    meaning.character = static_cast<wchar_t>(character);
    return meaning;
}
