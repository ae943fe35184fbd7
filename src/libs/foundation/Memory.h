// How the programs treat memory. Each main function begins with PrepareMemory.
#pragma once

#include <malloc.h>

inline void PrepareMemory() {
    // The software renderer takes and frees the same memory in every frame; giving it back each time costs more than the
    // frame. malloc_trim (0) does it once, after a document is closed.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    // Setting the first value freezes this one at a size that makes every piece of a file a mapping of its own, and all
    // cores wait whenever one of them is undone.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
}
