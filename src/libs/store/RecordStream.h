// Records of a model stream. Each is a frame: its size in 32 bits, then its bytes, the first of which is the code.
// Numbers are little-endian. CRecordStream reads or writes the fields of one record.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "libs/foundation/TextString.h"

class CRecordStream {
public:
    CRecordStream() = default;  // to write
    CRecordStream(const BYTE* bytes, size_t size) : m_data(bytes), m_size(size) {}
    virtual ~CRecordStream() = default;

    // Each answers 0 when it is done. After a failure all others fail, too, and leave their results as they are; so a
    // caller may read a few fields and ask once.
    int ReadByte(BYTE* value) { return ReadBytes(value, 1); }
    int ReadInt(int32_t* value) { return ReadInts(value, 1); }
    int ReadInts(int32_t* values, size_t count);
    int ReadFloats(float* values, size_t count);
    virtual int ReadBytes(void* bytes, size_t count);  // all other reads end here
    int ReadText(CTextString* text);                   // its length in UTF-8, then the text
    int Skip(size_t count);
    size_t GetRest() const { return m_size - m_at; }
    const BYTE* GetPlace() const { return m_data + m_at; }

    int WriteByte(BYTE value) { return WriteBytes(&value, 1); }
    int WriteInt(int32_t value) { return WriteInts(&value, 1); }
    int WriteInts(const int32_t* values, size_t count);
    int WriteFloats(const float* values, size_t count);
    virtual int WriteBytes(const void* bytes, size_t count);
    int WriteText(const CTextString& text);
    const std::vector<BYTE>& GetWritten() const { return m_written; }

    // For a record that does not hold what it should.
    int Fail(int = 0) {
        m_failed = true;
        return 1;
    }
    bool HasFailed() const { return m_failed; }

private:
    const BYTE* m_data = nullptr;
    size_t m_size = 0, m_at = 0;
    std::vector<BYTE> m_written;
    bool m_failed = false;
};

// A record that others than the store put into a model. Without operations of its own it skips its content.
class CRecordBase {
public:
    explicit CRecordBase(BYTE code) : m_code(code) {}
    virtual ~CRecordBase() = default;
    BYTE GetCode() const { return m_code; }

    // Both answer 0 when the record is complete. The code is the first byte that is written; Read begins behind it.
    virtual int Write(CRecordStream& stream) { return stream.WriteByte(m_code); }
    virtual int Read(CRecordStream&) { return 0; }

private:
    const BYTE m_code;
};

// Who reads the records of a document, by their codes.
class CRecordRegistry {
public:
    // Takes the record over; it replaces an earlier one of its code.
    void Register(BYTE code, std::unique_ptr<CRecordBase> record) { m_records[code] = std::move(record); }
    void Register(std::unique_ptr<CRecordBase> record) {
        const BYTE code = record->GetCode();
        Register(code, std::move(record));
    }
    CRecordBase* Find(BYTE code) const { return m_records[code].get(); }  // null when there is none
    void Clear() { m_records = {}; }

private:
    std::array<std::unique_ptr<CRecordBase>, 256> m_records;
};
