/*
 * Gives memory and regular files one way to be read, by offset. Read keeps no position of its own
 * and uses pread, so threads do not disturb one another.
 */
#include "libs/conversion/InputFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

CInputFile::CInputFile(const void* bytes, size_t size)
    : m_bytes(static_cast<const uint8_t*>(bytes)), m_size(size) {}

CInputFile::CInputFile(const std::string& path) {
    struct stat status;
    // O_NONBLOCK matters before the check below: opening a pipe that has no writer would otherwise
    // wait.
    m_file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (m_file < 0)
        return;
    // A pipe or a device has no size and could keep us waiting for ever.
    if (fstat(m_file, &status) != 0 || !S_ISREG(status.st_mode)) {
        close(m_file);
        m_file = -1;
        return;
    }
    m_size = static_cast<uint64_t>(status.st_size);
}

CInputFile::~CInputFile() {
    if (m_file >= 0)
        close(m_file);
}

bool CInputFile::Read(uint64_t offset, void* target, size_t size) const {
    // Subtracting avoids the overflow that offset + size could have: of 100 bytes, offset 90
    // allows a size up to 10.
    if (offset > m_size || size > m_size - offset)
        return false;
    if (size == 0)
        return true;
    if (m_bytes) {
        std::memcpy(target, m_bytes + offset, size);
        return true;
    }
    auto* next = static_cast<char*>(target);
    while (size > 0) {
        const ssize_t count = pread(m_file, next, size, static_cast<off_t>(offset));
        if (count < 0 && errno == EINTR)
            continue;
        // 0 means that the file has become shorter since its size was taken.
        if (count <= 0)
            return false;
        next += count;
        offset += static_cast<uint64_t>(count);
        size -= static_cast<size_t>(count);
    }
    return true;
}
