/*
 * Moves fields between a record's bytes and their types. Reads go along a cursor over bytes the
 * stream does not own, and ReadBytes and Skip check the rest before they move it; one failure
 * makes all later reads fail. Writes append to a vector of the stream's own and have no use for
 * the cursor.
 */
#include "libs/store/RecordStream.h"

#include <bit>
#include <cstring>

// Arrays are copied as they lie in memory.
static_assert(std::endian::native == std::endian::little);

int CRecordStream::ReadBytes(void* bytes, size_t count) {
    if (m_failed || count > GetRest())
        return Fail();
    if (count > 0)
        std::memcpy(bytes, GetPlace(), count);
    m_at += count;
    return 0;
}

int CRecordStream::ReadInts(int32_t* values, size_t count) {
    // Dividing the rest, not multiplying the count, keeps a huge count from wrapping around and
    // slipping past the check. With 10 bytes left 10 / 4 is 2, so three values fail.
    return count > GetRest() / 4 ? Fail() : ReadBytes(values, count * 4);
}

int CRecordStream::ReadFloats(float* values, size_t count) {
    return count > GetRest() / 4 ? Fail() : ReadBytes(values, count * 4);
}

int CRecordStream::ReadText(CTextString* text) {
    int32_t length = 0;
    if (ReadInt(&length) != 0 || length < 0 || size_t(length) > GetRest())
        return Fail();
    *text = CTextString(reinterpret_cast<const char*>(GetPlace()), length);
    return Skip(size_t(length));
}

int CRecordStream::Skip(size_t count) {
    if (m_failed || count > GetRest())
        return Fail();
    m_at += count;
    return 0;
}

int CRecordStream::WriteBytes(const void* bytes, size_t count) {
    const BYTE* const from = static_cast<const BYTE*>(bytes);
    m_written.insert(m_written.end(), from, from + count);
    return 0;
}

int CRecordStream::WriteInts(const int32_t* values, size_t count) {
    return WriteBytes(values, count * 4);
}

int CRecordStream::WriteFloats(const float* values, size_t count) {
    return WriteBytes(values, count * 4);
}

int CRecordStream::WriteText(const CTextString& text) {
    const char* const narrow = text.GetNarrowText();
    const size_t length = std::strlen(narrow);
    WriteInt(int32_t(length));
    return WriteBytes(narrow, length);
}
