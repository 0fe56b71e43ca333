#pragma once
// Work on several processors.

#include <atomic>
#include <functional>
#include <memory>

namespace Engine::Jobs {

namespace Detail {
void For(int items, int batch, const void* work, void (*call)(const void* work, int from, int to));
}

// Runs work(from, to) for ranges of `batch` items (the last may be shorter) and returns when all is done. The caller works
// too, so it may be used inside a task. The ranges are the same on any number of processors. An error in the work is thrown here.
template <class Work> void For(int items, int batch, const Work& work) {
    Detail::For(items, batch, &work, [](const void* w, int from, int to) { (*static_cast<const Work*>(w))(from, to); });
}

// Work that goes on beside the game. It co-owns its data and may outlive whoever asked.
struct Task {
    std::atomic<bool> finished{false};  // set after all the work's writes
    std::atomic<bool> failed{false};    // it threw, which was logged
};
std::shared_ptr<const Task> Run(std::function<void()> work);
// Waits for every task; called at the end of the program.
void FinishAll();

// 0: everything runs on the caller's thread, tasks at once. Tests compare both.
void SetThreads(int threads);
// Tasks run inside the call that asks for them, so that a run repeats to the frame. Loops still use all processors.
void SetTasksAtOnce(bool atOnce);

} // namespace Engine::Jobs
