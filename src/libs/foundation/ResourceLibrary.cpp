/*
 * Holds one shared handle in an atomic, so threads read and swap it without a lock.
 */
#include "libs/foundation/ResourceLibrary.h"

#include <atomic>

namespace {
std::atomic<HINSTANCE> library{nullptr};
}

HINSTANCE GetResourceLibrary() {
    return library;
}

HINSTANCE ExchangeResourceLibrary(HINSTANCE newLibrary) {
    return library.exchange(newLibrary);
}
