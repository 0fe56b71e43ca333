/*
 * Checks that parallel loops split their work the same way on zero, one or eight threads, and that
 * background tasks can run such loops themselves, with results read only after FinishAll.
 */
#include "engine/core/Jobs.h"
#include "engine/core/Log.h"

#include <numeric>

#include <gtest/gtest.h>

using namespace Engine;

TEST(Workers, ALoopDoesAllItsWorkInTheSameRangesOnAnyNumberOfThem) {
    for (const int threads : {0, 1, 8}) {
        Jobs::SetThreads(threads);
        std::vector<int> ranges(1000);
        Jobs::For(1000, 16, [&](int from, int to) { for (int i = from; i < to; ++i) ranges[std::size_t(i)] = from; });
        // Each index holds the start of its range: 37 gives 32, and the last range starts at 992
        // and has just eight items.
        for (int i = 0; i < 1000; ++i) ASSERT_EQ(ranges[std::size_t(i)], i / 16 * 16);
        EXPECT_THROW(Jobs::For(100, 1, [](int from, int) { if (from == 50) throw std::runtime_error("x"); }), std::runtime_error);
    }
    Jobs::SetThreads(8);
}

TEST(Workers, TasksMayUseLoopsAndPublishWhatTheyWrote) {
    std::vector<std::shared_ptr<const Jobs::Task>> tasks;
    auto sums = std::make_shared<std::array<std::int64_t, 20>>();
    for (std::size_t t = 0; t < 20; ++t)
        tasks.push_back(Jobs::Run([sums, t] {
            // Atomic because ranges of one loop may add to it from several threads; the array
            // needs no lock, as each task writes its own element.
            std::atomic<std::int64_t> sum{0};
            Jobs::For(1000, 8, [&](int from, int to) { for (int i = from; i < to; ++i) sum += i; });
            (*sums)[t] = sum;
        }));
    Jobs::FinishAll();
    for (const auto& task : tasks) EXPECT_TRUE(task->finished);
    EXPECT_EQ(std::accumulate(sums->begin(), sums->end(), std::int64_t(0)), 20 * 499'500);
    Log::Capture log;
    const auto failing = Jobs::Run([] { throw std::runtime_error("고장"); });
    Jobs::FinishAll();
    // A task that threw also counts as finished, so success has to be judged by failed.
    EXPECT_TRUE(failing->finished && failing->failed);
    EXPECT_TRUE(log.Has("고장"));
}
