#include "libs/store/RecordQueue.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

constexpr uint32_t kPart = 1, kTick = 2, kDone = 3, kOther = 4;

struct CListener : CRecordListener {
    explicit CListener(CRecordQueue& queue) : queue(queue) {}
    void TakeRecord(const CQueueRecord& record) override {
        EXPECT_EQ(std::this_thread::get_id(), home);
        values.push_back(record.GetField(kPart));
        if (values.back() == 99)
            queue.Unregister(this);
    }
    CRecordQueue& queue;
    const std::thread::id home = std::this_thread::get_id();
    std::vector<int64_t> values;
};

void Post(CRecordQueue& queue, uint32_t tag, int64_t value) {
    auto record = std::make_unique<CQueueRecord>(tag);
    record->SetField(kPart, value);
    queue.Post(std::move(record));
}

void TakeMessages() {
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
        DispatchMessageW(&message);
}

}  // namespace

TEST(RecordQueue, DeliversInOrderOnTheThreadOfTheListener) {
    CRecordQueue queue;
    CListener listener(queue);
    queue.Register(&listener, kTick);
    queue.Register(&listener, kDone);
    std::thread job([&] {
        for (int i = 0; i < 100; ++i)
            Post(queue, i == 99 ? kDone : kTick, i);
        Post(queue, kOther, 1000);
        Post(queue, kTick, 1001);  // after the listener has left
    });
    job.join();
    EXPECT_TRUE(listener.values.empty());
    TakeMessages();
    ASSERT_EQ(listener.values.size(), 100u);
    for (int i = 0; i < 100; ++i)
        EXPECT_EQ(listener.values[size_t(i)], i);
    Post(queue, kTick, 5);
    TakeMessages();
    EXPECT_EQ(listener.values.size(), 100u);
}
