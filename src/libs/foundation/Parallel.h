// Work on all cores, without a pool that would have to be kept.
#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

// Calls work (0) to work (count - 1), in any order and on several threads. Returns when all are done; throws what the
// first failed call threw.
template <class Work>
void ForAll(size_t count, const Work& work) {
    const size_t threads = std::min<size_t>(count, std::clamp(std::thread::hardware_concurrency(), 1u, 16u));
    std::atomic<size_t> next{0};
    std::exception_ptr fault;
    std::mutex lock;
    const auto run = [&] {
        try {
            for (size_t index = next++; index < count; index = next++)
                work(index);
        } catch (...) {
            next = count;
            std::lock_guard guard(lock);
            if (!fault)
                fault = std::current_exception();
        }
    };
    std::vector<std::thread> others;
    try {
        while (others.size() + 1 < threads)
            others.emplace_back(run);
    } catch (const std::system_error&) {
        // Fewer threads do it as well.
    }
    run();
    for (std::thread& other : others)
        other.join();
    if (fault)
        std::rethrow_exception(fault);
}

// Calls work (first, last) for pieces of a range.
template <class Work>
void ForAllPieces(size_t size, size_t piece, const Work& work) {
    ForAll((size + piece - 1) / piece,
           [&](size_t index) { work(index * piece, std::min(size, (index + 1) * piece)); });
}
