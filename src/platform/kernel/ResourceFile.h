// The one file of all resources: how the resource compiler writes it and the loader reads it. Little-endian throughout.
#pragma once

#include <cstdint>
#include <cstring>

// "VRES", version, count of entries; then the entries, sorted by type and id; then the data.
constexpr uint32_t kResourceMark = 0x53455256, kResourceVersion = 1;

struct CResourceEntry {
    uint32_t type, id, offset, size;
};
static_assert(sizeof(CResourceEntry) == 16);
