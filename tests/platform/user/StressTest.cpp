// Threads that send and post to each other all at once. Under the thread sanitizer the full million, else a part of it.
#include <gtest/gtest.h>

#include <atomic>
#include <random>
#include <thread>

#include "platform/kernel/Kernel.h"
#include "platform/user/User.h"

namespace {

constexpr int kThreads = 8;
#ifndef __has_feature
#define __has_feature(name) 0
#endif
#if defined(__SANITIZE_THREAD__) || __has_feature(thread_sanitizer)
constexpr int kMessages = 1000000;
#else
constexpr int kMessages = 80000;
#endif
constexpr UINT kSent = WM_USER + 1, kPosted = WM_USER + 2;

// What the window procedures have received, to be held against what the threads counted as they
// sent.
std::atomic<int> g_sent, g_posted;

LRESULT CALLBACK CountProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == kSent) {
        ++g_sent;
        // The answer depends on the question, so a sender notices when it is given the answer
        // meant for another.
        return static_cast<LRESULT>(wParam) + 1;
    }
    if (message == kPosted)
        ++g_posted;
    return DefWindowProcW(window, message, wParam, lParam);
}

// Never waits for a message. PeekMessageW also runs what other threads have sent to this one, so
// these calls free senders that wait.
void Serve() {
    for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);)
        DispatchMessageW(&message);
}

}  // namespace

TEST(Stress, NoMessageIsLostAmongThreadsThatWaitForEachOther) {
    WNDCLASSEXW entry{};
    entry.lpfnWndProc = CountProcedure;
    entry.lpszClassName = L"Stress";
    RegisterClassExW(&entry);
    g_sent = g_posted = 0;
    HWND windows[kThreads] = {};
    std::atomic<int> ready{0}, finished{0}, wrongAnswers{0}, sent{0}, posted{0};
    std::vector<std::thread> threads;
    for (int number = 0; number < kThreads; ++number)
        threads.emplace_back([&, number] {
            // A window belongs to the thread that makes it. The handle is stored before ready goes
            // up, so a thread that sees ready at 8 sees all eight handles.
            windows[number] = CreateWindowExW(0, L"Stress", L"", 0, 0, 0, 10, 10, nullptr, nullptr, nullptr, nullptr);
            ++ready;
            while (ready < kThreads)
                Serve();
            // The 1 matters: this generator turns a seed of 0 into 1, and threads 0 and 1 would
            // draw the same numbers.
            std::minstd_rand random(static_cast<unsigned>(number) + 1);
            for (int i = 0; i < kMessages / kThreads; ++i) {
                const HWND target = windows[random() % kThreads];
                // Three of four messages are posted, the fourth is sent and waited for.
                if (random() % 4) {
                    posted += PostMessageW(target, kPosted, 0, 0);
                } else {
                    ++sent;
                    wrongAnswers += SendMessageW(target, kSent, static_cast<WPARAM>(i), 0) != i + 1;
                }
                if (i % 64 == 0)
                    Serve();
            }
            ++finished;
            // Others may still be sending to this one.
            while (finished < kThreads)
                Serve();
            // Once finished is 8 nothing more is posted, so this one pass takes what is left.
            // Destroying the window earlier would lose those messages and upset the count.
            Serve();
            DestroyWindow(windows[number]);
        });
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(wrongAnswers, 0);
    EXPECT_EQ(g_sent, sent);
    EXPECT_EQ(g_posted, posted);
}

TEST(Stress, AThreadMayBeginWithAWait) {
    const HANDLE event = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    std::thread waiting([&] { EXPECT_EQ(WaitForSingleObject(event, 5000), WAIT_OBJECT_0); });
    // Gives the thread time to be waiting already. Should it be late, the event is a manual one
    // and stays set, so the wait still succeeds.
    Sleep(20);
    SetEvent(event);
    waiting.join();
    CloseHandle(event);
}
