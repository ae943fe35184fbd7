// Typing into a list or tree goes to the next item that begins with what was typed. The same letter again and
// again goes through the items that begin with it.
#pragma once

#include <cstdint>
#include <string>

class CTypeAhead {
public:
    // Takes a typed character at a time in milliseconds. Tells whether the search begins behind the present
    // item (a new word) or at it (a longer one).
    bool Type(wchar_t character, int64_t time) {
        const bool goesOn = !m_typed.empty() && time - m_last < kPause;
        m_last = time;
        if (goesOn && m_typed.size() == 1 && m_typed[0] == character) {
            return true;
        }
        if (!goesOn) {
            m_typed.clear();
        }
        m_typed += character;
        return m_typed.size() == 1;
    }
    const std::wstring& GetTyped() const { return m_typed; }
    // Between two words a blank is part of the text; else it means something to the control.
    bool IsTyping(int64_t time) const { return !m_typed.empty() && time - m_last < kPause; }

private:
    static constexpr int64_t kPause = 1000;
    std::wstring m_typed;
    int64_t m_last = 0;
};
