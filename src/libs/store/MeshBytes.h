// The arrays of a mesh as one run of bytes, in the order in which a model stream holds them.
#pragma once

#include <array>
#include <span>

#include "libs/geometry/Mesh.h"

// For a mesh that may be changed, the bytes may be, too.
template <class Mesh>
auto GetMeshBytes(Mesh& mesh) {
    const auto bytes = [](auto& array) {
        if constexpr (std::is_const_v<Mesh>)
            return std::as_bytes(std::span(array.data(), array.size()));
        else
            return std::as_writable_bytes(std::span(array.data(), array.size()));
    };
    return std::array{bytes(mesh.vertices), bytes(mesh.indices), bytes(mesh.textureCoordinates),
                      bytes(mesh.colours), bytes(mesh.copies)};
}

// Calls what (bytes) for each part of a range of that run.
template <class Mesh, class What>
void ForMeshBytes(Mesh& mesh, size_t from, size_t count, const What& what) {
    for (const auto& bytes : GetMeshBytes(mesh)) {
        if (from >= bytes.size()) {
            from -= bytes.size();
            continue;
        }
        const size_t here = std::min(count, bytes.size() - from);
        if (here == 0)
            return;
        what(bytes.subspan(from, here));
        count -= here;
        from = 0;
    }
}

template <class Mesh>
size_t CountMeshBytes(Mesh& mesh) {
    size_t size = 0;
    for (const auto& bytes : GetMeshBytes(mesh))
        size += bytes.size();
    return size;
}
