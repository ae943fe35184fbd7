/*
 * Decides by content whether a file holds a model, and reads it into a document. Reading tries the
 * file as a container first and takes it as a bare stream when that fails. Both ways end in Parse,
 * which feeds the parser pieces of up to 1 MiB while it asks for more, and turns its last state
 * into a fault text that is empty on success.
 */
#include "libs/store/DocumentFile.h"

#include <cstring>

#include "libs/store/ContainerStore.h"
#include "libs/store/ModelFormat.h"
#include "platform/kernel/Files.h"

namespace {

constexpr DWORD kPiece = 1 << 20;

class CFile {
public:
    explicit CFile(const CTextString& path)
        : m_file(CreateFileW(path.GetText(), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                             OPEN_EXISTING, 0, nullptr)) {}
    ~CFile() {
        if (IsOpen())
            CloseHandle(m_file);
    }
    CFile(const CFile&) = delete;
    CFile& operator=(const CFile&) = delete;
    bool IsOpen() const { return m_file != INVALID_HANDLE_VALUE; }
    // The bytes that were read, 0 at the end, -1 when the file cannot be read.
    int Read(void* buffer, DWORD size) {
        DWORD done = 0;
        return IsOpen() && ReadFile(m_file, buffer, size, &done, nullptr) ? int(done) : -1;
    }

private:
    const HANDLE m_file;
};

// Feeds the parser with what read (buffer, size) gives.
template <class Read>
CTextString Parse(CModelParser& parser, const Read& read) {
    std::vector<BYTE> piece(kPiece);
    int state = STREAM_MORE;
    while (state == STREAM_MORE) {
        const int done = read(piece.data(), kPiece);
        // The parser stops asking for more at the end record, so reaching the end of the data here
        // means that this record never came.
        if (done <= 0) {
            parser.Cancel();
            return done < 0 ? "The file cannot be read" : "The model is cut off";
        }
        state = parser.Feed(piece.data(), size_t(done));
    }
    // STREAM_AGAIN stands for bytes that begin like a ZIP file. Opening the file as a container
    // was already tried, so here it is a fault.
    return state == STREAM_COMPLETE ? CTextString()
           : state == STREAM_AGAIN  ? "This is no model"
                                    : parser.GetFault();
}

}  // namespace

bool IsDocumentFile(const CTextString& path) {
    BYTE begin[sizeof MODEL_MARK] = {};
    // A file shorter than the mark fails here, and so does one that cannot be opened, for which
    // Read gives -1.
    if (CFile(path).Read(begin, sizeof begin) != sizeof begin)
        return false;
    if (std::memcmp(begin, MODEL_MARK, sizeof begin) == 0)
        return true;
    CContainerStore container;
    return container.Open(path) && container.HasEntry(ENTRY_MODEL);
}

bool ReadDocumentFile(const CTextString& path, const CStoreItem& main, const CRecordRegistry* registry,
                      CTextString* message) {
    CModelParser parser(main, registry);
    CContainerStore container;
    CTextString fault;
    if (!container.Open(path)) {
        CFile file(path);
        fault = file.IsOpen()
                    ? Parse(parser, [&](BYTE* buffer, DWORD size) { return file.Read(buffer, size); })
                    : CTextString("The file cannot be opened");
    } else if (!container.OpenEntry(ENTRY_MODEL)) {
        fault = "The file holds no model";
    } else {
        fault =
            Parse(parser, [&](BYTE* buffer, DWORD size) { return container.ReadEntry(buffer, int(size)); });
    }
    if (fault.IsEmpty())
        return true;
    *message = path + ": " + fault;
    return false;
}
