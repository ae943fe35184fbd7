/*
 * Reads and writes ZIP containers through libzip. An open archive is either being read or, when
 * m_temporary is not empty, being written; the methods that add entries check this first. Added
 * entries are only registered as sources, and libzip fetches their bytes when Commit closes the
 * archive, so whatever they refer to has to last until then. Commit then renames the temporary
 * file over the target, while Close drops everything. One entry at a time can be open for reading,
 * and failures leave their text in m_error.
 */
#include "libs/store/ContainerStore.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <cstdlib>
#include <cstring>

#include "platform/kernel/Files.h"

namespace {

// The step in which ReadStream lets its buffer grow, 1 MiB.
constexpr size_t kPiece = 1 << 20;

// Where a link leads, so that saving replaces the file and not the link.
std::string FindTarget(const std::string& path) {
    // realpath gives null for a file that does not exist yet; the path is then used as it came.
    char* const resolved = realpath(path.c_str(), nullptr);
    const std::string target = resolved ? resolved : path;
    free(resolved);
    return target;
}

// The contents must reach the disk before Commit renames the file. Otherwise a crash could leave
// the target's name on a file whose data was never written.
bool WriteToDisk(const std::string& path, mode_t mode) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    const bool done = file >= 0 && fchmod(file, mode) == 0 && fsync(file) == 0;
    if (file >= 0)
        close(file);
    return done;
}

}  // namespace

// Returns false so that callers can record the reason and leave in one statement.
bool CContainerStore::Fail(const char* reason) {
    m_error = reason;
    return false;
}

bool CContainerStore::Open(const CTextString& path) {
    Close();
    int error = 0;
    m_archive = zip_open(ToNativePath(path.GetString()).c_str(), ZIP_RDONLY, &error);
    if (m_archive)
        return true;
    zip_error_t text;
    zip_error_init_with_code(&text, error);
    // The text belongs to the error object, so it is taken over before zip_error_fini.
    Fail(zip_error_strerror(&text));
    zip_error_fini(&text);
    return false;
}

bool CContainerStore::Open(std::vector<BYTE> bytes) {
    Close();
    // libzip reads straight from this buffer and does not own it. It therefore lives in a member,
    // which Close clears only after the archive is gone.
    m_bytes = std::move(bytes);
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* const source = zip_source_buffer_create(m_bytes.data(), m_bytes.size(), 0, &error);
    m_archive = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    if (!m_archive) {
        Fail(zip_error_strerror(&error));
        // A successful open takes over the source; after a failed one it is still ours to free.
        if (source)
            zip_source_free(source);
    }
    zip_error_fini(&error);
    return IsValid();
}

bool CContainerStore::BeginWrite(const CTextString& path) {
    Close();
    const std::string native = ToNativePath(path.GetString());
    if (native.empty())
        return Fail("The path cannot be used");
    m_target = FindTarget(native);
    // The temporary file lies in the target's own directory, because rename works only within one
    // file system. mkstemp replaces the six X in place, so m_temporary then holds the real name.
    m_temporary = m_target + ".XXXXXX";
    const int file = mkstemp(m_temporary.data());
    if (file < 0) {
        m_temporary.clear();
        return Fail(strerror(errno));
    }
    close(file);
    int error = 0;
    // The file already exists, empty, to reserve its name. ZIP_TRUNCATE makes libzip start a new
    // archive instead of looking for one in it.
    m_archive = zip_open(m_temporary.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
    if (m_archive)
        return true;
    unlink(m_temporary.c_str());
    m_temporary.clear();
    return Fail("The file cannot be written");
}

bool CContainerStore::Commit() {
    if (!m_archive || m_temporary.empty())
        return Fail("Nothing is being written");
    CloseEntry();
    if (zip_close(m_archive) != 0) {
        Fail(zip_strerror(m_archive));
        // A failed zip_close leaves the archive open, so Close has to discard it; that also
        // removes the temporary file.
        Close();
        return false;
    }
    m_archive = nullptr;
    struct stat old;
    // The mask can only be read by setting it, so it is put back at once. A new file gets the
    // usual rights, 0644 with a mask of 022, and an existing one keeps its own; mkstemp alone
    // would leave 0600.
    const mode_t mask = umask(0);
    umask(mask);
    const mode_t mode = stat(m_target.c_str(), &old) == 0 ? old.st_mode & 07777 : 0666 & ~mask;
    const bool done = WriteToDisk(m_temporary, mode) && rename(m_temporary.c_str(), m_target.c_str()) == 0;
    if (!done) {
        Fail(strerror(errno));
        unlink(m_temporary.c_str());
    }
    m_temporary.clear();
    return done;
}

// The entry goes first, since it reads from the archive, and the archive goes before the bytes it
// may lie in. Can be called at any time, also twice.
void CContainerStore::Close() {
    CloseEntry();
    if (m_archive)
        zip_discard(m_archive);
    m_archive = nullptr;
    if (!m_temporary.empty())
        unlink(m_temporary.c_str());
    m_temporary.clear();
    m_bytes.clear();
}

std::vector<CTextString> CContainerStore::ListEntries() const {
    std::vector<CTextString> names;
    const zip_int64_t count = m_archive ? zip_get_num_entries(m_archive, 0) : 0;
    for (zip_int64_t i = 0; i < count; ++i)
        if (const char* const name = zip_get_name(m_archive, static_cast<zip_uint64_t>(i), 0))
            names.emplace_back(name);
    return names;
}

bool CContainerStore::HasEntry(const CTextString& name) const {
    return m_archive && zip_name_locate(m_archive, name.GetNarrowText(), 0) >= 0;
}

// Closes the entry that was open before, even if the new one is not found. An entry whose size is
// not recorded is refused, because ReadStream checks against it.
bool CContainerStore::OpenEntry(const CTextString& name) {
    CloseEntry();
    zip_stat_t state;
    if (!m_archive || zip_stat(m_archive, name.GetNarrowText(), 0, &state) != 0 || !(state.valid & ZIP_STAT_SIZE))
        return Fail("There is no such entry");
    m_entry = zip_fopen(m_archive, name.GetNarrowText(), 0);
    if (!m_entry)
        return Fail(zip_strerror(m_archive));
    m_entrySize = static_cast<int64_t>(state.size);
    return true;
}

int CContainerStore::ReadEntry(void* buffer, int size) {
    if (!m_entry || size < 0)
        return -1;
    const zip_int64_t done = zip_fread(m_entry, buffer, static_cast<zip_uint64_t>(size));
    if (done < 0)
        Fail(zip_file_strerror(m_entry));
    return static_cast<int>(done);
}

void CContainerStore::CloseEntry() {
    if (m_entry)
        zip_fclose(m_entry);
    m_entry = nullptr;
    m_entrySize = 0;
}

// Reads until ReadEntry returns 0. An entry of 2.5 MiB takes pieces of 1, 1 and 0.5 MiB and a last
// empty read. The target vector is replaced only when the entry is whole.
bool CContainerStore::ReadStream(const CTextString& name, std::vector<BYTE>* bytes) {
    if (!OpenEntry(name))
        return false;
    // The size in the file is a promise. Memory is taken as the bytes come.
    std::vector<BYTE> result;
    int done;
    do {
        const size_t before = result.size();
        result.resize(before + kPiece);
        done = ReadEntry(result.data() + before, kPiece);
        // Cuts off what the piece did not fill; for an error, -1, that is all of it.
        result.resize(before + static_cast<size_t>(std::max(done, 0)));
    } while (done > 0);
    // Has to come before CloseEntry, which sets m_entrySize to 0.
    const bool whole = done == 0 && static_cast<int64_t>(result.size()) == m_entrySize;
    CloseEntry();
    if (!whole)
        return m_error.IsEmpty() ? Fail("The entry is damaged") : false;
    *bytes = std::move(result);
    return true;
}

// Takes over the source in every case: the archive owns it after success, and it is freed here
// after failure. A null source means that creating it failed, and the archive holds the reason.
// isPacked marks data that is already compressed and keeps its method.
bool CContainerStore::AddSource(const CTextString& name, void* source, bool isPacked) {
    auto* const zipSource = static_cast<zip_source_t*>(source);
    if (!zipSource)
        return Fail(zip_strerror(m_archive));
    const zip_int64_t index =
        zip_file_add(m_archive, name.GetNarrowText(), zipSource, ZIP_FL_OVERWRITE | ZIP_FL_ENC_UTF_8);
    if (index >= 0) {
        // The file has a date of its own; the same content gives the same bytes.
        zip_file_set_dostime(m_archive, static_cast<zip_uint64_t>(index), 0, 0x21, 0);
        // The closest packing takes thirty times as long, for files that are hardly smaller.
        if (!isPacked)
            zip_set_file_compression(m_archive, static_cast<zip_uint64_t>(index), ZIP_CM_DEFLATE, 1);
        return true;
    }
    zip_source_free(zipSource);
    return Fail(zip_strerror(m_archive));
}

bool CContainerStore::WriteStream(const CTextString& name, std::vector<BYTE> bytes) {
    if (!m_archive || m_temporary.empty())
        return Fail("Nothing is being written");
    // The bytes are read only in Commit, when the parameter is long gone, so libzip gets a copy
    // that it can release with free. At least one byte is requested, because malloc(0) may return
    // null and would look like a lack of memory.
    void* const copy = malloc(std::max<size_t>(bytes.size(), 1));  // freed with the source
    if (!copy)
        return Fail("There is not enough memory");
    if (!bytes.empty())
        memcpy(copy, bytes.data(), bytes.size());
    zip_source_t* const source = zip_source_buffer(m_archive, copy, bytes.size(), 1);
    // Without a source nobody else owns the copy. AddSource then reports the failure.
    if (!source)
        free(copy);
    return AddSource(name, source);
}

bool CContainerStore::AddEntry(const CTextString& name, const CContainerStore& from, const CTextString& sourceName) {
    if (!m_archive || m_temporary.empty() || !from.m_archive)
        return Fail("Nothing is being written");
    const zip_int64_t index = zip_name_locate(from.m_archive, sourceName.GetNarrowText(), 0);
    zip_stat_t state;
    if (index < 0 || zip_stat_index(from.m_archive, static_cast<zip_uint64_t>(index), 0, &state) != 0)
        return Fail("There is no such entry");
    if (!AddSource(name, zip_source_zip(m_archive, from.m_archive, static_cast<zip_uint64_t>(index), ZIP_FL_COMPRESSED,
                                        0, -1), true))
        return false;
    // AddSource has just set the fixed date, so the date of the original is restored afterwards.
    // The entry is looked up by name because AddSource does not return its index.
    if (state.valid & ZIP_STAT_MTIME)
        zip_file_set_mtime(m_archive,
                           static_cast<zip_uint64_t>(zip_name_locate(m_archive, name.GetNarrowText(), 0)), state.mtime, 0);
    return true;
}

bool CContainerStore::AddEntryFromPath(const CTextString& name, const CTextString& path) {
    if (!m_archive || m_temporary.empty())
        return Fail("Nothing is being written");
    const std::string native = ToNativePath(path.GetString());
    // Checked now because the file is read only in Commit, where a failure would cost the whole
    // container.
    if (native.empty() || access(native.c_str(), R_OK) != 0)
        return Fail("The file cannot be read");
    return AddSource(name, zip_source_file(m_archive, native.c_str(), 0, -1));
}

// The entry is read completely before the file is touched, so a damaged one leaves the file at
// path as it was.
bool CContainerStore::Extract(const CTextString& name, const CTextString& path) {
    std::vector<BYTE> bytes;
    if (!ReadStream(name, &bytes))
        return false;
    return WriteWholeFile(path.GetString(), {bytes.begin(), bytes.end()}) || Fail("The file cannot be written");
}
