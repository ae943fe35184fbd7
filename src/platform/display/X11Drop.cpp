/*
 * Takes files dragged onto a window from other programs, by the XDND protocol of X11. Entering
 * notes who drags and whether files are offered, each move looks for a target and answers, and the
 * drop asks m_selection for the list. The list comes later, in a callback that decodes it, hands
 * the paths on and reports the end. m_source also tells whether a drag is going on, so after a
 * drop it returns to 0 only once the last answer is sent.
 */
#include "platform/display/X11Drop.h"

#include <algorithm>
#include <cstring>
#include <string_view>

#include "platform/kernel/Files.h"
#include "platform/user/DroppedFiles.h"

namespace {

constexpr const char* kFileList = "text/uri-list";

int ReadHexDigit(char digit) {
    if (digit >= '0' && digit <= '9')
        return digit - '0';
    const char small = static_cast<char>(digit | 0x20);
    return small >= 'a' && small <= 'f' ? small - 'a' + 10 : -1;
}

// False when a byte is written wrongly, or is none that a path can hold.
bool Decode(std::string_view text, std::string* path) {
    for (size_t i = 0; i < text.size(); ++i) {
        char letter = text[i];
        if (letter == '%') {
            const int high = i + 2 < text.size() ? ReadHexDigit(text[i + 1]) : -1;
            const int low = i + 2 < text.size() ? ReadHexDigit(text[i + 2]) : -1;
            if (high < 0 || low < 0)
                return false;
            // %C3 gives 12 * 16 + 3 = 195, one byte of a UTF-8 letter.
            letter = static_cast<char>(high * 16 + low);
            i += 2;
        }
        // Tested after decoding, so that a written %00 is refused as well.
        if (!letter)
            return false;
        *path += letter;
    }
    return true;
}

}  // namespace

std::vector<std::wstring> ReadFileAddresses(const std::string& list) {
    constexpr std::string_view scheme = "file://";
    std::vector<std::wstring> paths;
    for (size_t start = 0; start < list.size();) {
        // Between \r and \n lies an empty line, which the test of the scheme drops.
        const size_t end = std::min(list.find_first_of("\r\n", start), list.size());
        const std::string_view line = std::string_view(list).substr(start, end - start);
        start = end + 1;
        if (line.substr(0, scheme.size()) != scheme)
            continue;
        // The name of the computer may stand between.
        const size_t slash = line.find('/', scheme.size());
        std::string path;
        if (slash != std::string_view::npos && Decode(line.substr(slash), &path))
            paths.push_back(FromNativePath(path));
    }
    return paths;
}

bool CX11Drop::HandleMessage(const CX11Window& window, const xcb_client_message_event_t& event) {
    const auto is = [&](const char* name) { return event.type == m_connection.GetAtom(name); };
    if (is("XdndEnter"))
        HandleEnter(event);
    else if (is("XdndPosition"))
        HandlePosition(window, event);
    else if (is("XdndLeave"))
        m_source = 0;
    else if (is("XdndDrop"))
        HandleDrop(window, event.data.data32[2]);
    else
        return false;
    return true;
}

void CX11Drop::HandleEnter(const xcb_client_message_event_t& event) {
    m_source = event.data.data32[0];
    m_target = nullptr;
    std::vector<uint32_t> kinds(event.data.data32 + 2, event.data.data32 + 5);
    // The message has room for three kinds; a longer list lies in a property of the source window.
    if (event.data.data32[1] & 1)  // more than three
        kinds = m_connection.GetNumbers(m_source, "XdndTypeList");
    m_hasFiles = std::find(kinds.begin(), kinds.end(), m_connection.GetAtom(kFileList)) != kinds.end();
}

void CX11Drop::HandlePosition(const CX11Window& window, const xcb_client_message_event_t& event) {
    if (!m_source || event.data.data32[0] != m_source)
        return;
    // Both coordinates share one number, x in the upper half: 0x006400C8 is 100 and 200, or 50 and
    // 100 at a scale of 2.
    const int x = static_cast<int16_t>(event.data.data32[2] >> 16),
              y = static_cast<int16_t>(event.data.data32[2]);
    m_point = {x / m_scale, y / m_scale};
    m_target = m_hasFiles ? FindFileTarget(window.GetHandle(), m_point) : nullptr;
    constexpr uint32_t accepted = 1, everyMove = 2;
    Answer(window.GetId(), "XdndStatus", everyMove | (m_target ? accepted : 0), 0,
           m_target ? m_connection.GetAtom("XdndActionCopy") : 0);
}

void CX11Drop::HandleDrop(const CX11Window& window, xcb_timestamp_t time) {
    if (!m_source)
        return;
    const xcb_window_t id = window.GetId();
    if (!m_target) {
        Answer(id, "XdndFinished", 0, 0, 0);
        m_source = 0;
        return;
    }
    // Target and point are copied, since the list arrives after this method has returned.
    m_selection.Ask("XdndSelection", kFileList, time,
                    [this, id, target = m_target, point = m_point](const std::string& list) {
                        std::vector<std::wstring> paths = ReadFileAddresses(list);
                        // Noted before the list is moved away. A refused request gives an empty
                        // list, which is reported as not taken.
                        const bool isTaken = !paths.empty();
                        if (isTaken)
                            FeedDroppedFiles(target, point, std::move(paths));
                        Answer(id, "XdndFinished", isTaken,
                               isTaken ? m_connection.GetAtom("XdndActionCopy") : 0, 0);
                        m_source = 0;
                    });
}

// XdndStatus carries its action in the last field and XdndFinished in the third, hence the two
// parameters. The message goes to m_source, which must still be set.
void CX11Drop::Answer(xcb_window_t window, const char* message, uint32_t flags, uint32_t third,
                      uint32_t last) {
    xcb_client_message_event_t event{};
    event.response_type = XCB_CLIENT_MESSAGE;
    event.format = 32;
    event.window = m_source;
    event.type = m_connection.GetAtom(message);
    const uint32_t values[] = {window, flags, third, 0, last};
    std::copy(std::begin(values), std::end(values), event.data.data32);
    xcb_send_event(m_connection, 0, m_source, 0, reinterpret_cast<const char*>(&event));
}
