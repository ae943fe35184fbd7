// An array for meshes. A large one lies in whole pages of its own, which OpenGL can read where they are, so that the
// mesh exists once.
#pragma once

#include <sys/mman.h>
#include <unistd.h>

#include <cstddef>
#include <cstdlib>
#include <new>
#include <type_traits>
#include <utility>

template <class T>
class CPageArray {
    static_assert(std::is_trivially_copyable_v<T>);

public:
    CPageArray() = default;
    // Zeros. Throws std::bad_alloc.
    explicit CPageArray(size_t size) {
        if (size == 0)
            return;
        if (size > (size_t(1) << 40) / sizeof(T))
            throw std::bad_alloc();
        m_bytes = size * sizeof(T);
        if (m_bytes >= kPagesFrom) {
            const size_t page = size_t(sysconf(_SC_PAGESIZE));
            m_bytes = (m_bytes + page - 1) / page * page;
            void* data = mmap(nullptr, m_bytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
            if (data == MAP_FAILED)
                throw std::bad_alloc();
            // Fewer and larger pages are filled far quicker by several cores.
            if (m_bytes >= kLargePagesFrom)
                madvise(data, m_bytes, MADV_HUGEPAGE);
            m_data = static_cast<T*>(data);
        } else if (!(m_data = static_cast<T*>(std::calloc(1, m_bytes)))) {
            throw std::bad_alloc();
        }
        m_size = size;
    }
    CPageArray(CPageArray&& other) noexcept
        : m_data(std::exchange(other.m_data, nullptr)),
          m_size(std::exchange(other.m_size, 0)),
          m_bytes(std::exchange(other.m_bytes, 0)) {}
    CPageArray& operator=(CPageArray&& other) noexcept {
        std::swap(m_data, other.m_data);
        std::swap(m_size, other.m_size);
        std::swap(m_bytes, other.m_bytes);
        return *this;
    }
    ~CPageArray() {
        if (HasPages())
            munmap(m_data, m_bytes);
        else
            std::free(m_data);
    }

    T* data() { return m_data; }
    const T* data() const { return m_data; }
    size_t size() const { return m_size; }
    bool empty() const { return m_size == 0; }
    T& operator[](size_t index) { return m_data[index]; }
    const T& operator[](size_t index) const { return m_data[index]; }
    T* begin() { return m_data; }
    T* end() { return m_data + m_size; }
    const T* begin() const { return m_data; }
    const T* end() const { return m_data + m_size; }

    bool HasPages() const { return m_bytes >= kPagesFrom; }
    // What the array takes; whole pages when it has pages of its own.
    size_t GetByteSize() const { return m_bytes; }

private:
    static constexpr size_t kPagesFrom = 256 << 10, kLargePagesFrom = 4 << 20;

    T* m_data = nullptr;
    size_t m_size = 0, m_bytes = 0;
};
