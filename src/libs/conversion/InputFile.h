// Bytes to import: a file, or memory. Can be read by several threads at once.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

class CInputFile {
public:
    // Nothing is copied; the bytes must outlive the object.
    CInputFile(const void* bytes, size_t size);
    // Answers whether it could be opened by IsOpen.
    explicit CInputFile(const std::string& path);
    ~CInputFile();
    CInputFile(const CInputFile&) = delete;
    CInputFile& operator=(const CInputFile&) = delete;

    bool IsOpen() const { return m_bytes || m_file >= 0; }
    uint64_t GetSize() const { return m_size; }
    // False when not all of it can be read.
    bool Read(uint64_t offset, void* target, size_t size) const;

private:
    const uint8_t* m_bytes = nullptr;
    int m_file = -1;
    uint64_t m_size = 0;
};
