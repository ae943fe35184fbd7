/*
 * Exchanges text with other programs through X11 selections: it offers our own text on the
 * clipboard and asks others for theirs, or for the list of a drop. Questions wait in m_questions
 * and go out one at a time, since all answers arrive in the same property of one hidden window. An
 * answer runs from HandleEvent through ReadText and ReadPart to Finish, which calls back and sends
 * the next question. Long answers come in parts, collected in m_received while m_comesInParts is
 * set.
 */
#include "platform/display/X11Selection.h"

#include <utility>

namespace {
constexpr const char* kPlace = "VIEWER_CLIPBOARD";  // the property that others write their text to
constexpr size_t kMostText = size_t{64} << 20;      // of another program; more is no text
}  // namespace

CX11Selection::CX11Selection(CX11Connection& connection) : m_connection(connection) {
    m_window = xcb_generate_id(m_connection);
    // Without this mask the parts of a long answer would go unnoticed. The selection events
    // themselves need no mask.
    const uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_create_window(m_connection, XCB_COPY_FROM_PARENT, m_window, m_connection.GetRoot(), -10, -10, 1, 1, 0,
                      XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
}

CX11Selection::~CX11Selection() {
    xcb_destroy_window(m_connection, m_window);
}

// Nothing is sent to others yet: the text is kept here and handed out at each request, until
// another program takes the clipboard.
void CX11Selection::SetText(std::string text, xcb_timestamp_t time) {
    m_text = std::move(text);
    m_isOwner = true;
    xcb_set_selection_owner(m_connection, m_window, m_connection.GetAtom("CLIPBOARD"), time);
}

// With our own text the callback runs within this call, otherwise later out of HandleEvent.
// Callers must cope with both.
void CX11Selection::AskForText(std::function<void(const std::string&)> done) {
    if (m_isOwner)
        done(m_text);
    else
        Ask("CLIPBOARD", "UTF8_STRING", XCB_CURRENT_TIME, std::move(done));
}

void CX11Selection::Ask(const char* selection, const char* kind, xcb_timestamp_t time,
                        std::function<void(const std::string&)> done) {
    m_questions.push_back(
        {m_connection.GetAtom(selection), m_connection.GetAtom(kind), time, std::move(done)});
    // A question stays in the queue until it is answered, so a length of 1 means that none was
    // under way. Otherwise Finish sends this one in its turn.
    if (m_questions.size() == 1)
        SendQuestion();
}

void CX11Selection::SendQuestion() {
    const CQuestion& question = m_questions.front();
    m_received.clear();
    m_comesInParts = false;
    xcb_convert_selection(m_connection, m_window, question.selection, question.kind,
                          m_connection.GetAtom(kPlace), question.time);
}

bool CX11Selection::HandleEvent(const xcb_generic_event_t* event) {
    // The mask removes the mark of events sent by other clients, which is how XCB_SELECTION_NOTIFY
    // normally arrives.
    switch (event->response_type & 0x7F) {
        case XCB_SELECTION_REQUEST:
            Answer(*reinterpret_cast<const xcb_selection_request_event_t*>(event));
            return true;
        case XCB_SELECTION_CLEAR:
            m_isOwner = false;
            m_text.clear();
            return true;
        case XCB_SELECTION_NOTIFY:
            ReadText(*reinterpret_cast<const xcb_selection_notify_event_t*>(event));
            return true;
        case XCB_PROPERTY_NOTIFY: {
            const auto* property = reinterpret_cast<const xcb_property_notify_event_t*>(event);
            if (property->window != m_window)
                return false;
            // Taking the property away raises an event as well, so only new values count. The
            // value that first announces the parts comes before the flag is set and is read
            // through ReadText.
            if (m_comesInParts && property->state == XCB_PROPERTY_NEW_VALUE)
                ReadPart();
            return true;
        }
        default:
            return false;
    }
}

// Replies in every case, because the other program waits for it. No property in the reply means a
// refusal.
void CX11Selection::Answer(const xcb_selection_request_event_t& request) {
    xcb_selection_notify_event_t answer{};
    answer.response_type = XCB_SELECTION_NOTIFY;
    answer.time = request.time;
    answer.requestor = request.requestor;
    answer.selection = request.selection;
    answer.target = request.target;
    answer.property = GiveText(request) ? request.property : xcb_atom_t{XCB_NONE};
    xcb_send_event(m_connection, 0, request.requestor, 0, reinterpret_cast<const char*>(&answer));
}

bool CX11Selection::GiveText(const xcb_selection_request_event_t& request) {
    if (!m_isOwner || request.property == XCB_NONE)
        return false;
    const xcb_atom_t utf8 = m_connection.GetAtom("UTF8_STRING");
    // Comes before the test of the size, as the list of kinds is short whatever the text. The
    // count of 3 must match the array.
    if (request.target == m_connection.GetAtom("TARGETS")) {
        const xcb_atom_t targets[] = {request.target, utf8, m_connection.GetAtom("text/plain;charset=utf-8")};
        xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, request.requestor, request.property,
                            XCB_ATOM_ATOM, 32, 3, targets);
        return true;
    }
    // What one request cannot hold is refused rather than cut.
    const bool fits = m_text.size() / 4 + 16 < xcb_get_maximum_request_length(m_connection);
    if (!fits ||
        (request.target != utf8 && request.target != m_connection.GetAtom("text/plain;charset=utf-8")))
        return false;
    // The property gets the kind that was asked for, though both kinds hold the same UTF-8 bytes.
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, request.requestor, request.property,
                        request.target, 8, static_cast<uint32_t>(m_text.size()), m_text.data());
    return true;
}

void CX11Selection::ReadText(const xcb_selection_notify_event_t& event) {
    // Refused, or nobody owns the selection. m_received was emptied with the question, so the
    // callback gets an empty text.
    if (event.property == XCB_NONE) {
        Finish();
        return;
    }
    ReadPart();
}

// Takes the property away, which asks the other program for the next part. An empty part is the last.
void CX11Selection::ReadPart() {
    const CReply<xcb_get_property_reply_t> reply(
        xcb_get_property_reply(m_connection,
                               xcb_get_property(m_connection, 1, m_window, m_connection.GetAtom(kPlace),
                                                XCB_ATOM_ANY, 0, kMostText / 4),
                               nullptr));
    // The sender announces that parts will follow. Having taken this value away is the sign for it
    // to start.
    if (reply && reply->type == m_connection.GetAtom("INCR")) {
        m_comesInParts = true;
        return;
    }
    const int size = reply && reply->format == 8 ? xcb_get_property_value_length(reply.get()) : 0;
    // A part that would exceed the limit is left out, but reading goes on to the empty part, so
    // the sender is not left waiting.
    if (size > 0 && m_received.size() + size <= kMostText)
        m_received.append(static_cast<const char*>(xcb_get_property_value(reply.get())),
                          static_cast<size_t>(size));
    // A whole answer ends after one reading, an answer in parts only with an empty one.
    if (!m_comesInParts || size == 0)
        Finish();
}

void CX11Selection::Finish() {
    m_comesInParts = false;
    // An answer that nobody asked for ends here.
    if (m_questions.empty())
        return;
    // Moved out first, since pop_front destroys the question along with its callback.
    const auto done = std::move(m_questions.front().done);
    m_questions.pop_front();
    done(m_received);
    // Only after the callback, because SendQuestion empties m_received, which the callback reads
    // by reference.
    if (!m_questions.empty())
        SendQuestion();
}
