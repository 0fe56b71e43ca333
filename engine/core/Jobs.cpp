#include "engine/core/Jobs.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <thread>

#include <tbb/global_control.h>
#include <tbb/parallel_for.h>
#include <tbb/task_arena.h>

namespace Engine::Jobs {
namespace {

bool alone = false, tasksAtOnce = false;
std::unique_ptr<tbb::global_control> limit;

// Tasks have workers of their own: a loop of the game never has to finish a long task first.
constexpr int TasksAtOnce = 6;
tbb::task_arena& TaskArena() {
    static tbb::task_arena& arena = *new tbb::task_arena(TasksAtOnce, 0);
    return arena;
}
std::atomic<int> unfinished{0};

void Carry(const std::function<void()>& work, Task& task) {
    try {
        work();
    } catch (const std::exception& error) {
        Log::Exception(error);
        task.failed = true;
    }
    task.finished.store(true, std::memory_order_release);
}

} // namespace

void Detail::For(int items, int batch, const void* work, void (*call)(const void* work, int from, int to)) {
    batch = std::max(batch, 1);
    const int ranges = (items + batch - 1) / batch;
    const auto run = [=](int range) { call(work, range * batch, std::min(items, (range + 1) * batch)); };
    if (alone || ranges <= 1) {
        for (int range = 0; range < ranges; ++range) run(range);
        return;
    }
    // Isolated, so that the waiting caller takes up nothing but this loop.
    tbb::this_task_arena::isolate([&] { tbb::parallel_for(0, ranges, run, tbb::simple_partitioner()); });
}

std::shared_ptr<const Task> Run(std::function<void()> work) {
    auto task = std::make_shared<Task>();
    if (alone || tasksAtOnce) {
        Carry(work, *task);
        return task;
    }
    ++unfinished;
    TaskArena().enqueue([task, own = std::make_shared<std::function<void()>>(std::move(work))] {
        Carry(*own, *task);
        *own = nullptr;  // lets go of its data before anyone stops waiting
        if (--unfinished == 0) unfinished.notify_all();
    });
    return task;
}

void FinishAll() {
    for (int left; (left = unfinished) != 0;) unfinished.wait(left);
}

void SetTasksAtOnce(bool atOnce) { tasksAtOnce = atOnce; }

void SetThreads(int threads) {
    alone = threads <= 0;
    limit = alone ? nullptr : std::make_unique<tbb::global_control>(tbb::global_control::max_allowed_parallelism, std::size_t(threads));
}

} // namespace Engine::Jobs
