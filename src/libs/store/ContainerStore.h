// A file that holds named entries: the form in which documents are stored. It is an ordinary ZIP file, and entries that
// this program does not know are kept as they are.
//
// Writing goes to a new file beside the target, which takes its place when everything is there. So the old file may stay
// open as the source of entries that are copied, also when it is the target.
#pragma once

#include <memory>
#include <vector>

#include "libs/foundation/TextString.h"

struct zip;
struct zip_file;

class CContainerStore {
public:
    CContainerStore() = default;
    ~CContainerStore() { Close(); }
    CContainerStore(const CContainerStore&) = delete;
    CContainerStore& operator=(const CContainerStore&) = delete;

    // --- Reading ---
    bool Open(const CTextString& path);
    bool Open(std::vector<BYTE> bytes);
    // --- Writing: nothing changes before Commit ---
    bool BeginWrite(const CTextString& path);
    bool Commit();  // false: the target is as it was
    void Close();   // without Commit, what was written is dropped
    bool IsValid() const { return m_archive != nullptr; }
    // Why the last call failed, in the words of the system.
    const CTextString& GetError() const { return m_error; }

    // In the order of the file.
    std::vector<CTextString> ListEntries() const;
    bool HasEntry(const CTextString& name) const;

    // Whole entries. A second one of the same name takes the place of the first.
    bool ReadStream(const CTextString& name, std::vector<BYTE>* bytes);
    bool WriteStream(const CTextString& name, std::vector<BYTE> bytes);
    // Copies an entry as it is stored. The source must stay open until Commit.
    bool AddEntry(const CTextString& name, const CContainerStore& source, const CTextString& sourceName);
    bool AddEntryFromPath(const CTextString& name, const CTextString& path);
    bool Extract(const CTextString& name, const CTextString& path);

    // One entry in pieces.
    bool OpenEntry(const CTextString& name);
    int64_t GetEntrySize() const { return m_entrySize; }
    int ReadEntry(void* buffer, int size);  // the bytes that were read, 0 at the end, -1 for damaged data
    void CloseEntry();

private:
    bool Fail(const char* reason);
    bool AddSource(const CTextString& name, void* source, bool isPacked = false);

    zip* m_archive = nullptr;
    zip_file* m_entry = nullptr;
    int64_t m_entrySize = 0;
    std::string m_target, m_temporary;  // while writing
    std::vector<BYTE> m_bytes;          // of a container in memory
    CTextString m_error;
};
