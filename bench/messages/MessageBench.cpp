// A message to another thread and its answer, against a bare hand-over between two threads by condition variable: at most
// twice as long.
#include <benchmark/benchmark.h>

#include <condition_variable>
#include <mutex>
#include <thread>

#include "platform/kernel/Kernel.h"
#include "platform/user/User.h"

namespace {

// The turn goes from Here to There and back once per iteration. One condition variable is enough
// for both sides, as each waits for the other's change of turn.
void BareHandOver(benchmark::State& state) {
    std::mutex lock;
    std::condition_variable wake;
    enum { Here, There, Ended } turn = Here;
    std::thread other([&] {
        std::unique_lock held(lock);
        while (turn != Ended) {
            if (turn == There) {
                turn = Here;
                wake.notify_one();
            }
            // Waiting lets go of the lock, which the other side needs to see its answer. Ended
            // wakes this thread too, and the loop then stops.
            wake.wait(held, [&] { return turn != Here; });
        }
    });
    for (auto _ : state) {
        std::unique_lock held(lock);
        turn = There;
        wake.notify_one();
        wake.wait(held, [&] { return turn == Here; });
    }
    {
        // Changed under the lock, so the change cannot fall between the other thread's test and
        // its sleep; it would then miss the wake-up and join would never return.
        const std::lock_guard held(lock);
        turn = Ended;
    }
    wake.notify_one();
    other.join();
}
// Real time, because much of each round is spent waiting for the other thread, which the processor
// time of this one would leave out.
BENCHMARK(BareHandOver)->UseRealTime();

void MessageAndAnswer(benchmark::State& state) {
    HWND window = nullptr;
    HANDLE ready = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    DWORD threadId = 0;
    std::thread other([&] {
        WNDCLASSEXW entry{};
        entry.lpfnWndProc = DefWindowProcW;
        entry.lpszClassName = L"BenchTarget";
        RegisterClassExW(&entry);
        // A window belongs to the thread that creates it. Made here, it forces each SendMessageW
        // below to cross threads.
        window = CreateWindowExW(0, L"BenchTarget", L"", 0, 0, 0, 10, 10, nullptr, nullptr, nullptr, nullptr);
        threadId = GetCurrentThreadId();
        // Set after window and threadId are written; the first thread reads them only after its
        // wait.
        SetEvent(ready);
        for (MSG message; GetMessageW(&message, nullptr, 0, 0);)
            DispatchMessageW(&message);
    });
    WaitForSingleObject(ready, INFINITE);
    for (auto _ : state)
        benchmark::DoNotOptimize(SendMessageW(window, WM_USER, 1, 2));
    // Goes to the thread's queue and makes GetMessageW return 0, which ends the loop so that join
    // can return.
    PostThreadMessageW(threadId, WM_QUIT, 0, 0);
    other.join();
    CloseHandle(ready);
}
BENCHMARK(MessageAndAnswer)->UseRealTime();

}  // namespace

BENCHMARK_MAIN();
