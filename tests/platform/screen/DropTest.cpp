/*
 * Plays the source side of an XDND drag over plain XCB and checks what a window of this process
 * receives. The source owns the selection, sends enter, position and drop in one go, and hands
 * over the list later, when the target asks for it. Serve is the condition of RunUntil, so both
 * sides take turns on one thread. The same drop is made before and after the window accepts files.
 */
#include <cstdlib>
#include <memory>

#include "ScreenFixture.h"
#include "platform/user/DroppedFiles.h"

namespace {

// A file manager as the X server sees one: it owns what is dragged, tells the window below the pointer, and hands the
// list of files over when it is asked.
class CDragSource {
public:
    CDragSource(CVirtualScreen& screen, std::string files)
        : m_connection(screen.GetConnection()), m_files(files) {
        // The window is never mapped. It gives the source an identity: it owns the selection, and
        // the target sends its answers to it.
        m_window = xcb_generate_id(m_connection);
        xcb_create_window(m_connection, XCB_COPY_FROM_PARENT, m_window, screen.GetRoot(), 0, 0, 1, 1, 0,
                          XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
        xcb_set_selection_owner(m_connection, m_window, GetAtom("XdndSelection"), XCB_CURRENT_TIME);
    }
    ~CDragSource() { xcb_destroy_window(m_connection, m_window); }

    void Drop(xcb_window_t target, uint32_t x, uint32_t y) {
        // The top byte of the second value is the protocol version, 5. Its lowest bit is 0, which
        // means that the types fit into this message, so the target need not read a type list.
        Send(target, "XdndEnter", {m_window, 5u << 24, GetAtom("text/uri-list"), 0, 0});
        // The point is in root coordinates, x in the upper 16 bits: 150,170 becomes 0x009600AA.
        Send(target, "XdndPosition", {m_window, 0, x << 16 | y, 0, GetAtom("XdndActionCopy")});
        Send(target, "XdndDrop", {m_window, 0, 0, 0, 0});
    }

    // Answers what came. True when the other side has told that it is done.
    bool Serve() {
        bool isFinished = false;
        while (xcb_generic_event_t* event = xcb_poll_for_event(m_connection)) {
            // The top bit marks events that a client has sent. XdndFinished is such an event, so
            // the comparison needs that bit removed.
            const uint8_t type = event->response_type & 0x7F;
            if (type == XCB_SELECTION_REQUEST)
                GiveFiles(*reinterpret_cast<xcb_selection_request_event_t*>(event));
            if (type == XCB_CLIENT_MESSAGE)
                isFinished |=
                    reinterpret_cast<xcb_client_message_event_t*>(event)->type == GetAtom("XdndFinished");
            std::free(event);
        }
        // Tells about the events of this call alone. A finish that was read once is gone, so the
        // second drop needs an XdndFinished of its own.
        return isFinished;
    }

private:
    xcb_atom_t GetAtom(const std::string& name) {
        // Waits for the server's reply. Events that come in meanwhile stay queued in XCB for the
        // next Serve.
        const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> reply(
            xcb_intern_atom_reply(
                m_connection,
                xcb_intern_atom(m_connection, 0, static_cast<uint16_t>(name.size()), name.data()), nullptr),
            std::free);
        return reply->atom;
    }

    void Send(xcb_window_t target, const char* message, const std::vector<uint32_t>& values) {
        xcb_client_message_event_t event{};
        event.response_type = XCB_CLIENT_MESSAGE;
        event.format = 32;
        event.window = target;
        event.type = GetAtom(message);
        // A client message has room for five 32-bit values, so no longer list may be passed.
        std::copy(values.begin(), values.end(), event.data.data32);
        xcb_send_event(m_connection, 0, target, 0, reinterpret_cast<const char*>(&event));
        xcb_flush(m_connection);
    }

    void GiveFiles(const xcb_selection_request_event_t& request) {
        // The property has to be filled before the notify event goes out, because the requestor
        // may read it as soon as it is told. With format 8 the length is in bytes.
        xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, request.requestor, request.property,
                            request.target, 8, static_cast<uint32_t>(m_files.size()), m_files.data());
        xcb_selection_notify_event_t answer{};
        answer.response_type = XCB_SELECTION_NOTIFY;
        answer.requestor = request.requestor;
        answer.selection = request.selection;
        answer.target = request.target;
        answer.property = request.property;
        xcb_send_event(m_connection, 0, request.requestor, 0, reinterpret_cast<const char*>(&answer));
        xcb_flush(m_connection);
    }

    xcb_connection_t* m_connection;
    xcb_window_t m_window = 0;
    const std::string m_files;
};

}  // namespace

TEST_F(ScreenTest, DroppedFilesArriveInOrderWithTheirPaths) {
    const HWND window = Open({100, 100, 500, 400}, L"Frame");
    const CScreenWindow shown = GetScreen().WaitForWindow("Frame");
    // Two of the five lines are files that can be used. The remark, the http address and the
    // cut-off escape are left out, %C3%B6 becomes ö, %20 a space, and the host name is dropped.
    CDragSource source(GetScreen(),
                       "# a remark\r\nfile:///home/ann/Gr%C3%B6%C3%9Fe%201.stl\r\nhttp://elsewhere/a.stl\r\n"
                       "file:///broken%2\r\nfile://computer/tmp/b.obj\r\n");
    source.Drop(shown.id, 150, 170);
    // A window that takes no files must still finish the drop, or the source would wait on.
    EXPECT_TRUE(RunUntil([&] { return source.Serve(); }));
    EXPECT_FALSE(HasLogged("files at 50,70")) << "not accepted";
    DragAcceptFiles(window, TRUE);
    source.Drop(shown.id, 150, 170);
    EXPECT_TRUE(RunUntil([&] { return source.Serve(); }));
    // The pointer at 150,170 less the window's corner at 100,100 gives 50,70. WaitFor drops the
    // log up to this line, so that just the paths are left to compare.
    ASSERT_TRUE(WaitFor("files at 50,70"));
    EXPECT_EQ(m_log, (std::vector<std::string>{"\\home\\ann\\Größe 1.stl", "\\tmp\\b.obj"}));
    EXPECT_EQ(DragQueryFileW(nullptr, 0, nullptr, 0), 0u);
}
