// The clipboard of the X server: our text for other programs, and theirs for us. Used on the display thread.
#pragma once

#include <deque>
#include <functional>
#include <string>

#include "platform/display/X11Connection.h"

class CX11Selection {
public:
    explicit CX11Selection(CX11Connection& connection);
    ~CX11Selection();
    CX11Selection(const CX11Selection&) = delete;
    CX11Selection& operator=(const CX11Selection&) = delete;

    void SetText(std::string text, xcb_timestamp_t time);
    // done is called once, at once for our own text, later for that of others; with an empty text when there
    // is none.
    void AskForText(std::function<void(const std::string&)> done);
    // The same for another selection, such as what is being dragged. Questions wait for each other.
    void Ask(const char* selection, const char* kind, xcb_timestamp_t time,
             std::function<void(const std::string&)> done);
    // True when the event was about the clipboard.
    bool HandleEvent(const xcb_generic_event_t* event);

private:
    void Answer(const xcb_selection_request_event_t& request);
    bool GiveText(const xcb_selection_request_event_t& request);
    void ReadText(const xcb_selection_notify_event_t& event);
    void ReadPart();
    void SendQuestion();
    void Finish();

    CX11Connection& m_connection;
    xcb_window_t m_window = 0;  // never shown; owns the text and receives that of others
    bool m_isOwner = false;
    std::string m_text;
    struct CQuestion {
        xcb_atom_t selection, kind;
        xcb_timestamp_t time;
        std::function<void(const std::string&)> done;
    };
    std::deque<CQuestion> m_questions;  // the first one was sent
    std::string m_received;
    bool m_comesInParts = false;
};
